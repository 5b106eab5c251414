#pragma once

#include <string>

#include "engine/base/Text.h"
#include "libs/localization/LocalizationManager.h"

namespace Stratolance {

/// The address of a page on the web that comes in several languages.
inline std::string InPlayersLanguage(const std::string& address) {
    const auto* texts = Dravo::LocalizationManager::Instance();
    return address + "?fl=" + Engine::ToLower(texts ? texts->SelectedLanguage() : "en");
}

}  // namespace Stratolance
