#pragma once

#include <string>
#include <vector>

#include "engine/ui/text/Text.h"
#include "libs/localization/LocalizationManager.h"

namespace Dravo {

/// Key and arguments of a text. String arguments in `tokens` aren't copied, so they must outlive this object.
struct LocalizationArguments {
    std::string key;
    LocalizationPreprocess preprocess = LocalizationPreprocess::None;
    std::vector<Engine::FormatValue> tokens;
};

struct LocalizedString {
    std::string text;
    Dravo::Language language = Dravo::Language::Unknown;
};

/// A text prepared for one type of widget: Engine::Text (RichText) or Engine::BasicText (Text).
struct FormattedLocalizedString {
    enum class EFormattedFor { None, RichText, Text };
    std::string text;
    Dravo::Language language = Dravo::Language::Unknown;
    EFormattedFor formattedFor = EFormattedFor::None;
};

/// Shows localized texts in widgets. This can be done in three steps (Localize, Format, ApplyLocalization) or in one:
///     Localizer::ApplyLocalization(title, LocalizationArguments{"settings"});
class Localizer {
public:
    static LocalizedString Localize(const LocalizationArguments& arguments);
    /// Returns the language with this id, or English if the build doesn't include it.
    static Language GetLanguage(std::string_view langId);

    static FormattedLocalizedString Format(const Engine::Text& target, const LocalizedString& localized);
    /// Formats the text for the text widget on the entity.
    static FormattedLocalizedString Format(const Engine::Entity& target, const LocalizedString& localized);

    static void ApplyLocalization(Engine::Text& target, const FormattedLocalizedString& formatted);
    static void ApplyLocalization(Engine::Entity& target, const FormattedLocalizedString& formatted);

    template <class Target>
    static void ApplyLocalization(Target& target, const LocalizedString& localized) {
        ApplyLocalization(target, Format(target, localized));
    }
    template <class Target>
    static void ApplyLocalization(Target& target, const LocalizationArguments& arguments) {
        ApplyLocalization(target, LocalizeAndFormat(target, arguments));
    }
    template <class Target>
    static FormattedLocalizedString LocalizeAndFormat(const Target& target, const LocalizationArguments& arguments) {
        return Format(target, Localize(arguments));
    }
};

}  // namespace Dravo
