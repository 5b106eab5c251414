#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Expression.h"

namespace Dravo {

enum class Language {
    English,
    Portuguese,
    ChineseSimplified,
    ChineseTraditional,
    Japanese,
    Spanish,
    Korean,
    Italian,
    Turkish,
    French,
    German,
    Russian,
    Arabic,
    Romanian,
    Ukrainian,
    Unknown,
};

/// A language that the game knows, or one that it has texts in.
struct LocalizationLanguage {
    Dravo::Language language = Dravo::Language::Unknown;
    /// In the language itself.
    std::string displayName;
    /// Fits the ids that belong to it.
    Engine::Expression regex;
    /// Its rules for letter case, numbers and dates.
    std::string cultureInfo;
    /// Of its texts ("pt-BR"); empty while it has none.
    std::string id;

    static const std::vector<LocalizationLanguage>& KnownLanguages();
    /// The known language that an id belongs to; for any other id a record of its own, named by that id. Throws
    /// std::invalid_argument when the id names no culture.
    static LocalizationLanguage OfId(const std::string& langId);
};

/// The first one of a list that fits; null when there is none.
const LocalizationLanguage* FindLocalizationLanguageById(const std::vector<LocalizationLanguage>& languages,
                                                         std::string_view langId);
const LocalizationLanguage* FindLocalizationLanguageByLanguage(const std::vector<LocalizationLanguage>& languages,
                                                               Language language);

/// Whether a text has the form of an id, such as "pt-BR": it may then name a file.
bool IsLanguageId(std::string_view text);
/// The part before the first "-".
std::string GetCultureName(std::string_view langId);
bool IsLeftToRightLanguage(Language language);

}  // namespace Dravo
