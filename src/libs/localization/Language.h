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

/// A language that the game supports or has texts in.
struct LocalizationLanguage {
    Dravo::Language language = Dravo::Language::Unknown;
    /// Name in the language itself, such as "Deutsch".
    std::string displayName;
    /// Matches all ids of this language: "pt" and "pt-BR" are both Portuguese.
    Engine::Expression regex;
    /// Culture whose rules for letter case, numbers and dates apply.
    std::string cultureInfo;
    /// Id of the language's texts, such as "pt-BR". Empty in KnownLanguages.
    std::string id;

    static const std::vector<LocalizationLanguage>& KnownLanguages();
    /// Returns the known language to which the id belongs, or else a new record with the id as its name. Throws
    /// std::invalid_argument if langId isn't a valid id.
    static LocalizationLanguage OfId(const std::string& langId);
};

/// Return the first match in the list. Null if there is none.
const LocalizationLanguage* FindLocalizationLanguageById(const std::vector<LocalizationLanguage>& languages,
                                                         std::string_view langId);
const LocalizationLanguage* FindLocalizationLanguageByLanguage(const std::vector<LocalizationLanguage>& languages,
                                                               Language language);

/// True if the text has the form of a language id, such as "pt-BR". Only such texts are safe to use in file names.
bool IsLanguageId(std::string_view text);
/// Returns the part before the first "-", such as "pt" for "pt-BR".
std::string GetCultureName(std::string_view langId);
bool IsLeftToRightLanguage(Language language);

}  // namespace Dravo
