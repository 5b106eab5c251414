#pragma once

#include "libs/localization/LocalizationManager.h"

namespace Dravo {

/// Returns the localized text of a key in capitals, as titles and buttons show it. Empty if the key is empty.
template <class... Args>
std::string CapitalText(std::string_view key, const Args&... arguments) {
    if (key.empty()) return "";
    return LocalizationManager::GetLocalizedStringWithPreprocessing(key, LocalizationPreprocess::AllUpperCase,
                                                                    arguments...);
}

}  // namespace Dravo

namespace Stratolance {
using Dravo::CapitalText;
}  // namespace Stratolance
