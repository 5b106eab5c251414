#pragma once

#include <array>
#include <span>

#include "engine/base/Format.h"
#include "libs/localization/LocalizationFiles.h"
#include "libs/localization/LocalizationPreprocess.h"
#include "libs/localization/RemoteAssetsClient.h"
#include "libs/settings/ModuleData.h"
#include "libs/singletons/SingleInstance.h"

namespace Dravo {

struct LocalizationData : ModuleData<LocalizationData> {
    std::string englishLangId = "en-US";
    void Describe(Engine::Fields& fields);

    static const std::string& EnglishLangId() { return Data().englishLangId; }
};

/// A component that shows localized texts. When the manager's Broadcast functions are called, its entity and all
/// entities below it get the message "OnLocalizationManagerStringsLoaded" or "OnLocalizationManagerLanguageChanged".
class ILocalizedText {
public:
    virtual ~ILocalizedText() = default;
};

/// The game's texts by key, in the player's language. Texts that are missing there are shown in English.
///     LocalizationManager::GetLocalizedString("playersOnline", count)
/// The texts are in content/localization, in a folder for each language; any file there may add keys. One entity in the
/// content has this component. Until it exists and has loaded its texts, each key is returned unchanged.
class LocalizationManager : public Manager<LocalizationManager> {
public:
    static constexpr const char* KeyLocalizationSelectedLanguage = "Localization.SelectedLanguage";

    // Texts. If a key is missing in English, too, the key itself is returned.
    /// Placeholders such as "{0}" or "{0:N0}" are replaced by the arguments. Write "{{" and "}}" for braces.
    template <class... Args>
    static std::string GetLocalizedString(std::string_view key, const Args&... arguments) {
        return GetLocalizedStringWithPreprocessing(key, LocalizationPreprocess::None, arguments...);
    }
    template <class... Args>
    static std::string GetLocalizedStringWithPreprocessing(std::string_view key, LocalizationPreprocess preprocess,
                                                           const Args&... arguments) {
        if constexpr (sizeof...(Args) == 0) {
            return GetString(key, preprocess, {});
        } else {
            const Engine::FormatValue values[] = {Engine::FormatValue(arguments)...};
            return GetString(key, preprocess, values);
        }
    }
    static std::string GetString(std::string_view key, LocalizationPreprocess preprocess,
                                 std::span<const Engine::FormatValue> arguments);
    /// Returns the text exactly as it is in the file, with its placeholders.
    static std::string GetRawString(std::string_view key);
    static std::string GetLocalizedStringWithoutPreprocessing(std::string_view key) { return GetRawString(key); }
    static bool ContainsKey(std::string_view key);

    // The language
    /// Id of the language, such as "pt-BR". Stored between runs.
    const std::string& SelectedLanguage() const;
    /// Only stores the id. Use StartSetPreferredLanguage to load the texts, too.
    void SetSelectedLanguage(const std::string& langId);
    /// Null if the build doesn't contain the language.
    const LocalizationLanguage* SelectedLocalizationLanguage() const;
    static bool IsSelectedLanguageLeftToRight();
    const std::vector<LocalizationLanguage>& BuildTimeLanguages() const { return buildTimeLanguages; }
    /// Returns the build's language that matches the device's, or else English. Null if the build doesn't contain
    /// either.
    const LocalizationLanguage* GetSystemLanguage() const;

    // Loading. The callbacks are called when the texts have been loaded, and may be empty.
    /// Reads the list of available languages and selects one, by default English. Doesn't load any texts yet.
    void Initialize(const std::optional<std::string>& langId = {});
    bool Initialized() const { return englishStrings.has_value(); }
    void StartLoadLanguageStrings(std::function<void()> onComplete);
    /// Loads the texts of another language. Until that is done, all texts are in English.
    void StartSetPreferredLanguage(const std::string& languageId, std::function<void()> onComplete);
    /// Downloads newer texts if the server has any. They are used immediately and in later runs. The callback isn't
    /// called if the player changes the language during the download.
    using DownloadCallback = std::function<void(const RemoteAssetsClient::Outcome&)>;
    void DownloadStrings(const RemoteAssetsClient& client, DownloadCallback onComplete,
                         Engine::TimeSpan requestTimeout);

    /// Null while the texts of the selected language are being loaded.
    const StringTable* GetCurrentLanguageStrings() const;
    /// Returns the language's texts. Downloaded texts replace those of the build even if they are older. Null for
    /// languages other than English until Initialize has been called.
    std::optional<StringTable> LoadMergedLocalAndRemoteStrings(const std::string& langId) const;
    const std::string& GetLocalLocalizationVersion() const { return files.version; }

    /// Raised when texts have been loaded or the language has changed.
    static Engine::Event<>& OnTextsChanged();
    /// Notify all ILocalizedText components and raise OnTextsChanged. Call them after texts were loaded or the language
    /// was changed, because visible texts don't update by themselves.
    static void BroadcastStringsLoadedMessage();
    static void BroadcastLanguageChangedMessage();

    static std::string PreprocessString(std::string_view text, LocalizationPreprocess preprocess,
                                        std::string_view culture);
    /// Turns <color="#ffffff"> into <color=#ffffff>.
    static std::string RemoveUnnecessaryHtmlQuotes(std::string_view text);

private:
    /// Returns the tables in the order in which keys are looked up: the selected language, then English. Tables that
    /// aren't loaded are empty.
    static std::array<const StringTable*, 2> Tables();
    bool EnglishSelected() const { return SelectedLanguage() == LocalizationData::EnglishLangId(); }
    Engine::Task<StringTable> ReadStrings(const std::string& langId) const;
    Engine::Task<StringTable> ReadDownloadedLanguageAsync(const std::string& langId) const;
    Engine::Routine LoadLanguageStrings(std::function<void()> onComplete);
    Engine::Routine LoadOtherStrings(std::function<void()> onComplete);
    Engine::Routine Download(Engine::Task<RemoteAssetsClient::Outcome> download, DownloadCallback onComplete);

    LocalizationFiles files;
    std::vector<LocalizationLanguage> buildTimeLanguages;
    mutable std::string selectedLanguage;
    mutable std::optional<const LocalizationLanguage*> selectedRecord;
    std::optional<StringTable> englishStrings, otherLanguageStrings;
};

}  // namespace Dravo

namespace Stratolance {
using Dravo::LocalizationManager;
using Dravo::LocalizationPreprocess;
}  // namespace Stratolance
