/*
 * Lists the languages that the localization manager offers and picks keys for texts with an
 * amount. Without a manager the lists and the title are empty.
 */
#include "core/utilities/LocalizationUtils.h"

#include "libs/localization/LocalizationManager.h"

namespace Stratolance {
namespace {

// The member pointer selects the field to collect. Titles and ids come from the same loop, so an
// index into one list fits the other.
std::vector<std::string> OfAllLanguages(std::string Dravo::LocalizationLanguage::* member) {
    std::vector<std::string> texts;
    const LocalizationManager* manager = LocalizationManager::Instance();
    if (!manager) return texts;
    for (auto& language : manager->BuildTimeLanguages()) texts.push_back(language.*member);
    return texts;
}

}  // namespace

std::vector<std::string> LocalizationUtils::GetSupportedLanguagesTitles() {
    return OfAllLanguages(&Dravo::LocalizationLanguage::displayName);
}
std::vector<std::string> LocalizationUtils::GetSupportedLanguages() {
    return OfAllLanguages(&Dravo::LocalizationLanguage::id);
}

std::string LocalizationUtils::GetCurrentLanguageTitle() {
    const LocalizationManager* manager = LocalizationManager::Instance();
    auto language = manager ? manager->SelectedLocalizationLanguage() : nullptr;
    return language ? language->displayName : "";
}

std::string LocalizationUtils::GetKeyPluralized(std::string_view key, int64_t amount) {
    // Only exactly 1 is singular; 0 and negative amounts use the plain key.
    return std::string(key) + (amount == 1 ? "_singular" : "");
}

}  // namespace Stratolance
