/*
 * Maps language ids such as "de-AT" to the languages the program knows. Each known language has a
 * pattern that is tested against the id, and the first entry that fits wins. OfId builds on this
 * search and makes up an entry for ids that fit no pattern.
 */
#include "libs/localization/Language.h"

#include <algorithm>
#include <stdexcept>

namespace Dravo {
namespace {

// Leaves the id empty; OfId fills it in on its copy.
LocalizationLanguage Known(Language language, const char* name, const char* pattern, const char* culture) {
    return {language, name, Engine::Expression(pattern, Engine::Expression::IgnoreCase), culture, {}};
}

// Returns a pointer into the given list, so it is valid only as long as that list lives and isn't
// changed.
template <class Fits>
const LocalizationLanguage* FindFirst(const std::vector<LocalizationLanguage>& languages, Fits fits) {
    auto found = std::find_if(languages.begin(), languages.end(), fits);
    return found == languages.end() ? nullptr : &*found;
}

}  // namespace

const std::vector<LocalizationLanguage>& LocalizationLanguage::KnownLanguages() {
    // Built once and never changed, so pointers into it stay valid. The two Chinese patterns
    // exclude each other: zh-Hans-TW is rejected by the simplified one and accepted by the
    // traditional one because of its region.
    static const std::vector<LocalizationLanguage> languages{
        Known(Language::German, "Deutsch", "^de", "de"),
        Known(Language::English, "English", "^en", "en"),
        Known(Language::Spanish, "Español", "^es", "es"),
        Known(Language::French, "Français", "^fr", "fr"),
        Known(Language::Italian, "Italiano", "^it", "it"),
        Known(Language::Portuguese, "Português", "^pt", "pt"),
        Known(Language::Russian, "Pусский", "^ru", "ru"),
        Known(Language::Turkish, "Türkçe", "^tr", "tr"),
        Known(Language::Arabic, "العربية", "^ar", "ar"),
        Known(Language::Japanese, "日本語", "^ja", "ja"),
        Known(Language::ChineseSimplified, "简体中文", "^zh-Hans(?!(-TW)|(-HK)|(-MO))", "zh-Hans"),
        Known(Language::ChineseTraditional, "繁體中文", "^zh-(Hant|.*TW|.*HK|.*MO)", "zh-Hant"),
        Known(Language::Korean, "한국어", "^ko", "ko"),
        Known(Language::Romanian, "Română", "^ro", "ro"),
        Known(Language::Ukrainian, "Українська", "^uk", "uk"),
    };
    return languages;
}

// For "de-AT" the result is the German entry with "de-AT" as its id. For "sv-SE", which isn't in
// the list, it is an Unknown language with the name "sv-SE" and the culture "sv".
LocalizationLanguage LocalizationLanguage::OfId(const std::string& langId) {
    if (auto known = FindLocalizationLanguageById(KnownLanguages(), langId)) {
        LocalizationLanguage language = *known;
        language.id = langId;
        return language;
    }
    // Must come before the id is put into a pattern: it lets through only letters, digits and
    // hyphens, which have no special meaning there. An empty id ends here, too.
    if (!IsLanguageId(langId)) throw std::invalid_argument("\"" + langId + "\" names no culture");
    return {Language::Unknown, langId, Engine::Expression("^" + langId, Engine::Expression::IgnoreCase),
            GetCultureName(langId), langId};
}

bool IsLanguageId(std::string_view text) {
    // \z matches only at the very end, whereas $ can also match before a final line break.
    static const Engine::Expression form("^[A-Za-z]{2,8}(-[A-Za-z0-9]{1,8})*\\z");
    return form.Fits(text);
}

const LocalizationLanguage* FindLocalizationLanguageById(const std::vector<LocalizationLanguage>& languages,
                                                         std::string_view langId) {
    if (langId.empty()) return nullptr;
    return FindFirst(languages, [&](auto& language) { return language.regex.Fits(langId); });
}

const LocalizationLanguage* FindLocalizationLanguageByLanguage(const std::vector<LocalizationLanguage>& languages,
                                                               Language language) {
    return FindFirst(languages, [&](auto& one) { return one.language == language; });
}

std::string GetCultureName(std::string_view langId) {
    // Without a hyphen, find returns npos and the whole id is kept.
    return std::string(langId.substr(0, langId.find('-')));
}

bool IsLeftToRightLanguage(Language language) {
    return language != Language::Arabic;
}

}  // namespace Dravo
