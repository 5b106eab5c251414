#pragma once

#include <string>

#include "core/audio/FeedbackManager.h"
#include "engine/base/Text.h"
#include "engine/device/Device.h"
#include "libs/localization/LocalizationManager.h"

namespace Stratolance {

/// The address of a page on the web that comes in several languages.
inline std::string InPlayersLanguage(const std::string& address) {
    const auto* texts = Dravo::LocalizationManager::Instance();
    return address + "?fl=" + Engine::ToLower(texts ? texts->SelectedLanguage() : "en");
}

/// After a click on "Terms of service" and the like.
inline void OpenLegalPage(const std::string& address) {
    FeedbackManager::PlayGeneralButton();
    Engine::Device::Current().OpenUrl(InPlayersLanguage(address));
}

}  // namespace Stratolance
