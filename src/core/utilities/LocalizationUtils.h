#pragma once

#include <string>
#include <string_view>
#include <vector>

/// The languages that players can choose, and texts that depend on an amount.
namespace Stratolance::LocalizationUtils {

/// In the order of the list that players see.
std::vector<std::string> GetSupportedLanguagesTitles();
/// Their ids in the same order.
std::vector<std::string> GetSupportedLanguages();
std::string GetCurrentLanguageTitle();

/// "item_singular" for one, otherwise "item".
std::string GetKeyPluralized(std::string_view key, int64_t amount);

}  // namespace Stratolance::LocalizationUtils
