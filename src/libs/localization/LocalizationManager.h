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

/// A component that shows localized texts. It and all below it hear "OnLocalizationManagerStringsLoaded" and
/// "OnLocalizationManagerLanguageChanged" when the manager's broadcasts are called.
class ILocalizedText {
public:
    virtual ~ILocalizedText() = default;
};

/// The game's texts by key, in the player's language and, where that lacks one, in English:
///     LocalizationManager::GetLocalizedString("playersOnline", count)
/// The texts stand in content/localization/en-US/ and beside it; any file there may add keys.
///
/// One object of the content carries it. Without it, and until its tables are loaded, every text is its key.
class LocalizationManager : public Manager<LocalizationManager> {
public:
    static constexpr const char* KeyLocalizationSelectedLanguage = "Localization.SelectedLanguage";

    // Texts. A key that English lacks too is answered as it stands.
    /// With "{0}", "{0:N0}"… replaced by the arguments; "{{" and "}}" are braces.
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
    /// As it stands in the table.
    static std::string GetRawString(std::string_view key);
    static std::string GetLocalizedStringWithoutPreprocessing(std::string_view key) { return GetRawString(key); }
    static bool ContainsKey(std::string_view key);

    // The language
    /// Its id, such as "pt-BR"; kept between runs.
    const std::string& SelectedLanguage() const;
    /// Only notes it; StartSetPreferredLanguage also loads its texts.
    void SetSelectedLanguage(const std::string& langId);
    /// Null when the build has no such language.
    const LocalizationLanguage* SelectedLocalizationLanguage() const;
    static bool IsSelectedLanguageLeftToRight();
    const std::vector<LocalizationLanguage>& BuildTimeLanguages() const { return buildTimeLanguages; }
    /// What the device's language comes to among those of the build; null when that lacks English too.
    const LocalizationLanguage* GetSystemLanguage() const;

    // Loading. The callbacks run once the texts are there; they may be empty.
    /// Selects a language, at first English, and reads which ones there are.
    void Initialize(const std::optional<std::string>& langId = {});
    bool Initialized() const { return englishStrings.has_value(); }
    void StartLoadLanguageStrings(std::function<void()> onComplete);
    /// Until the new texts are there, English answers.
    void StartSetPreferredLanguage(const std::string& languageId, std::function<void()> onComplete);
    /// Replaces texts by newer ones of a server, now and in later runs. The callback doesn't run when the player
    /// changes the language meanwhile.
    using DownloadCallback = std::function<void(const RemoteAssetsClient::Outcome&)>;
    void DownloadStrings(const RemoteAssetsClient& client, DownloadCallback onComplete,
                         Engine::TimeSpan requestTimeout);

    /// Null while the selected language's texts are being loaded.
    const StringTable* GetCurrentLanguageStrings() const;
    /// A language's texts with all that was downloaded, whatever its version. None, for other languages than English,
    /// before Initialize.
    std::optional<StringTable> LoadMergedLocalAndRemoteStrings(const std::string& langId) const;
    const std::string& GetLocalLocalizationVersion() const { return files.version; }

    /// Other texts are there, perhaps of another language.
    static Engine::Event<>& OnTextsChanged();
    /// Tell the texts on the screen, which don't follow by themselves, and raise that.
    static void BroadcastStringsLoadedMessage();
    static void BroadcastLanguageChangedMessage();

    static std::string PreprocessString(std::string_view text, LocalizationPreprocess preprocess,
                                        std::string_view culture);
    /// <color="#ffffff"> becomes <color=#ffffff>.
    static std::string RemoveUnnecessaryHtmlQuotes(std::string_view text);

private:
    /// Those that answer, in this order; empty ones for those that are not there.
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
