/*
 * Chooses a language, sets it for the fonts and the LocalizationManager, and tells listeners when
 * texts are loaded or the language has changed. A flag in the world's preferences decides the
 * choice at the start: if it is set, the manager's selected language stays, otherwise the device's
 * languages are matched with those of the build. A scene must have a LocalizationManager before
 * most of these methods are called, or they throw.
 */
#include "libs/localization/ui/LocalizationWrapper.h"

#include <algorithm>

#include "engine/ui/text/Font.h"
#include "libs/installation/DeviceInfo.h"
#include "libs/localization/LocalizationManager.h"

namespace Stratolance {
namespace {

constexpr const char* KeyPlayerHasChangedLanguage =
    "stratolance.localization.localizationwrapper.playerhaschangedlanguage";

using Pair = std::pair<const char*, const char*>;
/// Chinese variants by region.
constexpr Pair chineseLanguageFallbacks[] = {
    {"TW", "zh-TW"}, {"HK", "zh-TW"}, {"MO", "zh-TW"}, {"SG", "zh-CN"}, {"CN", "zh-CN"}};
// Compared with the beginning of the code, so longer codes such as "zh-Hant-XX" fit too.
constexpr Pair languageFallbacks[] = {{"zh-Hans", "zh-CN"}, {"zh-Hant", "zh-TW"}};
constexpr const char* defaultLanguage = "en-US";

LocalizationManager& Manager() {
    if (auto manager = LocalizationManager::Instance()) return *manager;
    throw std::logic_error("No scene has a LocalizationManager");
}

Engine::Preferences& Store() {
    return Engine::World::Current().GetPreferences();
}

/// Selects the language of the texts and the fonts, because some letters are drawn differently for each language.
void Select(const std::string& language, std::function<void()> onComplete) {
    Engine::Fonts::Current().SetLanguage(language);
    Manager().StartSetPreferredLanguage(language, std::move(onComplete));
}

}  // namespace

void LocalizationWrapper::Initialize(std::function<void()> onComplete) {
    LocalizationManager& manager = Manager();
    manager.Initialize(manager.SelectedLanguage());
    manager.StartLoadLanguageStrings([onComplete = std::move(onComplete)] {
        LocalizationManager::BroadcastStringsLoadedMessage();
        if (onComplete) onComplete();
    });
    // The callback is empty because onComplete belongs to the loading of the texts above. It
    // doesn't wait for this selection.
    Select(GetInitializeSelectedLanguage(), {});
}

std::string LocalizationWrapper::GetInitializeSelectedLanguage() {
    return HasPlayerChangedLanguage() ? Manager().SelectedLanguage() : GetSystemLanguage();
}

void LocalizationWrapper::SetSelectedLanguage(const std::string& language, std::function<void()> onComplete) {
    // Must be set for the choice to last: without it, the next Initialize would go back to the
    // device's language. The preferences are saved only when the selection is complete.
    SetPlayerHasChangedLanguage(true);
    Select(language, [onComplete = std::move(onComplete)] {
        Store().Save();
        LocalizationManager::BroadcastLanguageChangedMessage();
        if (onComplete) onComplete();
    });
}

bool LocalizationWrapper::HasPlayerChangedLanguage() {
    return Store().GetInt(KeyPlayerHasChangedLanguage) == 1;
}
void LocalizationWrapper::SetPlayerHasChangedLanguage(bool value) {
    Store().SetInt(KeyPlayerHasChangedLanguage, value);
}

/// Returns the build's language that fits a code such as "pt-BR" or "pt" best. Empty if there is none.
static std::string FindLanguage(const std::string& wish) {
    const std::string code = wish.substr(0, wish.find('-'));
    // A code without a region gets the device's: "pt" becomes "pt-BR" if the region is "BR".
    // "pt-PT" stays as it is.
    const std::string candidate = wish == code ? code + "-" + Dravo::Region::Id() : wish;
    const auto& languages = Manager().BuildTimeLanguages();
    auto find = [&](auto fits) -> std::string {
        auto found =
            std::find_if(languages.begin(), languages.end(), [&](auto& language) { return fits(language.id); });
        return found == languages.end() ? "" : found->id;
    };
    auto has = [&](std::string_view id) { return !find([&](auto& one) { return one == id; }).empty(); };

    if (has(candidate)) return candidate;
    if (code == "zh") {
        // The region may stand anywhere in the code: "zh-Hant-HK" contains "HK" and gives "zh-TW".
        // The table of prefixes below decides only if no region here leads to a language of the
        // build.
        for (auto& [region, id] : chineseLanguageFallbacks) {
            if (candidate.find(region) != candidate.npos && has(id)) return id;
        }
    }
    for (auto& [prefix, id] : languageFallbacks) {
        if (candidate.starts_with(prefix) && has(id)) return id;
    }
    // As a last resort, the language alone has to fit: "es-MX" gives "es-ES" if that is the first
    // Spanish entry in the build's list.
    return find([&](auto& id) { return id.starts_with(code); });
}

std::string LocalizationWrapper::GetSystemLanguage() {
    std::vector<std::string> wishes = Dravo::Region::Locales();
    if (wishes.empty()) wishes = {Dravo::Region::Locale()};
    // Each wish goes through all its fallbacks before the next one is tried. With "de-AT" before
    // "fr-FR" and a build that has "de-DE" and "fr-FR", the result is "de-DE".
    for (const std::string& wish : wishes) {
        if (wish.empty() && wishes.size() > 1) continue;
        if (const std::string found = FindLanguage(wish); !found.empty()) return found;
    }
    return defaultLanguage;
}

}  // namespace Stratolance
