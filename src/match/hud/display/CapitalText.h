#pragma once

#include "libs/localization/LocalizationManager.h"

namespace Stratolance::Match {

/// The text of a key in capitals, as most of the display writes.
template <class... Args>
std::string CapitalText(std::string_view key, const Args&... arguments) {
    if (key.empty()) return "";
    return LocalizationManager::GetLocalizedStringWithPreprocessing(key, LocalizationPreprocess::AllUpperCase,
                                                                    arguments...);
}

}  // namespace Stratolance::Match
