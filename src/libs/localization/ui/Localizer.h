#pragma once

#include <string>
#include <vector>

#include "engine/ui/text/Text.h"
#include "libs/localization/LocalizationManager.h"

namespace Dravo {

/// Which text is wanted. Texts among the tokens must live as long as it does.
struct LocalizationArguments {
    std::string key;
    LocalizationPreprocess preprocess = LocalizationPreprocess::None;
    std::vector<Engine::FormatValue> tokens;
};

struct LocalizedString {
    std::string text;
    Dravo::Language language = Dravo::Language::Unknown;
};

/// A text in the form that one kind of widget needs: Engine::Text (RichText) or Engine::BasicText (Text).
struct FormattedLocalizedString {
    enum class EFormattedFor { None, RichText, Text };
    std::string text;
    Dravo::Language language = Dravo::Language::Unknown;
    EFormattedFor formattedFor = EFormattedFor::None;
};

/// Puts localized texts into widgets, in three steps or at once:
///     Localizer::ApplyLocalization(title, LocalizationArguments{"settings"});
class Localizer {
public:
    static LocalizedString Localize(const LocalizationArguments& arguments);
    /// Of the build's languages; English for an id that is none of theirs.
    static Language GetLanguage(std::string_view langId);

    static FormattedLocalizedString Format(const Engine::Text& target, const LocalizedString& localized);
    /// For the entity's text widget.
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
