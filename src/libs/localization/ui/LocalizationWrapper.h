#pragma once

#include <functional>
#include <string>

namespace Stratolance {

/// The game's choice of its language: the player's, if there ever was one, otherwise the device's.
class LocalizationWrapper {
public:
    /// Loads the texts at start-up.
    static void Initialize(std::function<void()> onComplete);
    static std::string GetInitializeSelectedLanguage();

    /// The player's choice, kept for all later runs.
    static void SetSelectedLanguage(const std::string& language, std::function<void()> onComplete = {});
    static bool HasPlayerChangedLanguage();
    static void SetPlayerHasChangedLanguage(bool value);

    static bool IsChineseLanguage() { return GetInitializeSelectedLanguage().starts_with("zh"); }
    /// Among the languages of the build.
    static std::string GetSystemLanguage();
};

}  // namespace Stratolance
