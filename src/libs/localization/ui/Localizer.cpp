/*
 * Looks up a text, prepares it for the kind of widget that will show it and writes it there. The
 * language travels with the text through all steps, because it decides on letter shaping and
 * direction. The prepared text also carries the kind of widget, and applying it to another kind is
 * refused. Problems are logged and don't throw here.
 */
#include "libs/localization/ui/Localizer.h"

#include "engine/base/Text.h"
#include "libs/localization/ui/LocalizationSupport.h"

namespace Dravo {
namespace {

using FormattedFor = FormattedLocalizedString::EFormattedFor;

void LogError(const std::string& message) {
    Engine::Log(Engine::LogLevel::Error, "[Dravo.Modules.Localization.Localizer] " + message);
}

FormattedFor KindOf(const Engine::Text& target) {
    return dynamic_cast<const Engine::BasicText*>(&target) ? FormattedFor::Text : FormattedFor::RichText;
}

}  // namespace

LocalizedString Localizer::Localize(const LocalizationArguments& arguments) {
    if (Engine::Trim(arguments.key).empty()) return {"", Language::English};
    const LocalizationManager* manager = LocalizationManager::Instance();
    if (!manager) {
        LogError("Cannot localize without an instance of LocalizationManager present.");
        // The key itself is shown, so the place of the missing text can be recognized.
        return {arguments.key, Language::English};
    }
    return {LocalizationManager::GetString(arguments.key, arguments.preprocess, arguments.tokens),
            GetLanguage(manager->SelectedLanguage())};
}

Language Localizer::GetLanguage(std::string_view langId) {
    const LocalizationManager* manager = LocalizationManager::Instance();
    auto language = manager ? FindLocalizationLanguageById(manager->BuildTimeLanguages(), langId) : nullptr;
    return language ? language->language : Language::English;
}

FormattedLocalizedString Localizer::Format(const Engine::Text& target, const LocalizedString& localized) {
    FormattedFor kind = KindOf(target);
    // The kind is filled in even for an unchanged text, because ApplyLocalization compares it with
    // the widget.
    if (!LocalizationSupport::Enabled()) return {localized.text, localized.language, kind};
    bool turned = LocalizationSupport::IsRightToLeft(localized.language);
    // In visual order a sentence begins at the right end of the string. A widget that wraps it
    // from the left puts the sentence's end on the first line. The text is still formatted after
    // this message.
    if (kind == FormattedFor::Text && turned && target.Wraps()) {
        LogError("The Text component does not support RTL word-wrap, the text will not be correctly word-wrapped. " +
                 target.Owner().Path());
    }
    bool forRTL = kind == FormattedFor::RichText && turned;
    std::string text = LocalizationSupport::ApplyLanguageSupport(localized.text, localized.language, forRTL);
    return {text, localized.language, kind};
}

FormattedLocalizedString Localizer::Format(const Engine::Entity& target, const LocalizedString& localized) {
    if (auto text = target.Get<Engine::Text>()) return Format(*text, localized);
    LogError("There is no text component on " + target.Path());
    // None matches no widget, so this result can't be applied to one later.
    return {localized.text, localized.language, FormattedFor::None};
}

void Localizer::ApplyLocalization(Engine::Text& target, const FormattedLocalizedString& formatted) {
    FormattedFor kind = KindOf(target);
    if (formatted.formattedFor != kind) return LogError("The text was formatted for another type of component.");
    if (LocalizationSupport::Enabled() && kind == FormattedFor::RichText) {
        // Also set to false for other languages, so a widget that showed Arabic before is turned
        // back.
        target.SetRightToLeft(LocalizationSupport::IsRightToLeft(formatted.language));
    }
    target.SetText(formatted.text);
}

void Localizer::ApplyLocalization(Engine::Entity& target, const FormattedLocalizedString& formatted) {
    auto text = target.Get<Engine::Text>();
    if (!text) return LogError("The Localizer does not know how to Apply the text.");
    ApplyLocalization(*text, formatted);
}

}  // namespace Dravo
