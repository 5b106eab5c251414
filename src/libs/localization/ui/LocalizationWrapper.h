#pragma once

#include <functional>
#include <string>

namespace Stratolance {

/// Selects the game's language: the one that the player has chosen, or else the device's.
class LocalizationWrapper {
public:
    /// Selects the language and loads its texts. Call it at the start of the game.
    static void Initialize(std::function<void()> onComplete);
    static std::string GetInitializeSelectedLanguage();

    /// Changes the language and stores it as the player's choice.
    static void SetSelectedLanguage(const std::string& language, std::function<void()> onComplete = {});
    static bool HasPlayerChangedLanguage();
    static void SetPlayerHasChangedLanguage(bool value);

    static bool IsChineseLanguage() { return GetInitializeSelectedLanguage().starts_with("zh"); }
    /// Returns the build's language that best matches the device's language, or else "en-US".
    static std::string GetSystemLanguage();
};

}  // namespace Stratolance
