#pragma once

#include "libs/localization/LocalizationManager.h"

namespace Dravo {

/// Returns the text with a colon behind it, for a value that follows. Some languages put a space between the two.
inline std::string WithColon(const std::string& text) {
    return LocalizationManager::GetLocalizedString("textWithColon", text);
}

}  // namespace Dravo
