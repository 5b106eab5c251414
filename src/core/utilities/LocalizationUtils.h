#pragma once

#include <string>
#include <string_view>
#include <vector>

/// The languages that players can choose from, and keys of texts that depend on an amount.
namespace Stratolance::LocalizationUtils {

/// Names of the languages, in the order in which players see them.
std::vector<std::string> GetSupportedLanguagesTitles();
/// Ids of the languages, in the same order.
std::vector<std::string> GetSupportedLanguages();
std::string GetCurrentLanguageTitle();

/// Returns "item_singular" if the amount is 1, otherwise "item".
std::string GetKeyPluralized(std::string_view key, int64_t amount);

}  // namespace Stratolance::LocalizationUtils
