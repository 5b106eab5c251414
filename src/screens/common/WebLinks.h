#pragma once

#include <string>

#include "core/audio/FeedbackManager.h"
#include "engine/base/Text.h"
#include "engine/device/Device.h"
#include "libs/localization/LocalizationManager.h"

namespace Stratolance {

/// Adds the player's language to the address of a web page that exists in several languages.
inline std::string InPlayersLanguage(const std::string& address) {
    const auto* texts = Dravo::LocalizationManager::Instance();
    return address + "?fl=" + Engine::ToLower(texts ? texts->SelectedLanguage() : "en");
}

/// Opens the terms of service or a similar page in the browser, with the sound of a click.
inline void OpenLegalPage(const std::string& address) {
    FeedbackManager::PlayGeneralButton();
    Engine::Device::Current().OpenUrl(InPlayersLanguage(address));
}

}  // namespace Stratolance
