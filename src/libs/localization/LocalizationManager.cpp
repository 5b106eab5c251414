/*
 * Looks up texts by key in two tables, that of the selected language and the English one, and
 * fills these tables in routines that leave the file access to workers. Initialize comes first: it
 * sets the folders, reads the list of languages and creates the empty English table by which
 * Initialized recognizes that it has run. Loading then replaces the tables, and a finished
 * download is laid over the current one. Since a player can switch languages while a routine
 * waits, the routines compare the id again before they store a result. None of them notifies
 * visible texts; callers do that with the Broadcast functions.
 */
#include "libs/localization/LocalizationManager.h"

#include "engine/base/Text.h"
#include "libs/installation/DeviceInfo.h"

namespace Dravo {
namespace {

using Engine::Format;
using Engine::LogLevel;
using Status = RemoteAssetsClient::LocalizationStatus;

const Engine::RegisterComponents<LocalizationManager> registered;

const Engine::WorldLocal<Engine::Event<>> textsChanged;

void Broadcast(std::string_view message) {
    for (auto text : Engine::World::Current().FindAll<ILocalizedText>()) {
        // ILocalizedText isn't derived from Component, so this casts across to the other base of
        // the object. A class that implements the interface without being a component makes the
        // cast throw std::bad_cast.
        dynamic_cast<Engine::Component&>(*text).Owner().SendMessage(message, {}, true);
    }
    textsChanged->Raise();
}

/// True if the server's texts are newer than the build's and should be downloaded.
bool IsNewerTable(const LocalizationInfo& info, const std::string& local) {
    const std::string* remote = info.metadata.Find("dravo_i18n_version");
    if (!remote) {
        LogLocalization(LogLevel::Error,
                        "File metadata does not contain the dravo_i18n_version key, it means it was "
                        "updated without the i18n command line tool, ignoring download");
        return false;
    }
    // Failed reading of the metadata doesn't lead here, because it leaves "0.0" as the version.
    if (local.empty()) {
        LogLocalization(LogLevel::Warning,
                        "Local language version was not found, this implies that the language is not available locally "
                        "or it is incomplete (.localization.keep), will download it from the server.");
        return true;
    }
    try {
        // With remote "1.10" and local "1.9", {1, 10} is greater than {1, 9} and the download goes
        // ahead. Equal or lower remote versions fall through to the false at the end, as do texts
        // that are no versions.
        auto order = ParseTableVersion(*remote) <=> ParseTableVersion(local);
        if (order > 0) return true;
        LogLocalization(LogLevel::Info,
                        order == 0
                            ? Format("Remote version is the same as local one, ignoring download (version: {0})", local)
                            : Format("Remote version is the SMALLER than local one, ignoring download (local: {0}, "
                                     "remote: {1})",
                                     local, *remote));
    } catch (const std::invalid_argument& error) {
        LogLocalization(
            LogLevel::Error,
            Format("Failed to create version objects from strings {0} and {1}, ignoring remote download: {2}", local,
                   *remote, error.what()));
    }
    return false;
}

/// Waits for the task, but at least one frame.
template <class T>
Engine::Routine Completion(Engine::Task<T> task) {
    do {
        co_await Engine::NextFrame();
    } while (!task.Done());
}

}  // namespace

// Texts

std::array<const StringTable*, 2> LocalizationManager::Tables() {
    // Stands in for tables that don't exist, so that callers can use both pointers without a null
    // check. It is static because the pointers outlive this call.
    static const StringTable none;
    const LocalizationManager* manager = Instance();
    if (!manager) return {&none, &none};
    auto orNone = [](const std::optional<StringTable>& table) { return table ? &*table : &none; };
    return {orNone(manager->otherLanguageStrings), orNone(manager->englishStrings)};
}

std::string LocalizationManager::GetString(std::string_view key, LocalizationPreprocess preprocess,
                                           std::span<const Engine::FormatValue> arguments) {
    for (const StringTable* table : Tables()) {
        const std::string* text = table->Find(key);
        if (!text) continue;
        std::string problem;
        // Instance() can't be null here: without a manager both tables are empty and no text is
        // found. The selected language determines the number format even if the text comes from
        // the English table.
        const Engine::NumberCulture& numbers = Engine::NumberCulture::Of(Instance()->SelectedLanguage());
        std::string formatted = Engine::FormatList(*text, arguments, numbers, &problem);
        // A text whose placeholders don't fit the arguments is logged and skipped. A broken
        // translation thus falls back to the English text, and if that fails too, to the key.
        if (problem.empty()) {
            const LocalizationLanguage* language = Instance()->SelectedLocalizationLanguage();
            return PreprocessString(formatted, preprocess, language ? language->cultureInfo : "");
        }
        LogLocalization(LogLevel::Error, Format("Format exception: {0} in \"{1}\"", problem, key));
    }
    return std::string(key);
}

std::string LocalizationManager::GetRawString(std::string_view key) {
    for (const StringTable* table : Tables()) {
        if (const std::string* text = table->Find(key)) return *text;
    }
    return std::string(key);
}

bool LocalizationManager::ContainsKey(std::string_view key) {
    auto [other, english] = Tables();
    return other->contains(key) || english->contains(key);
}

std::string LocalizationManager::PreprocessString(std::string_view text, LocalizationPreprocess preprocess,
                                                  std::string_view culture) {
    std::string clean = RemoveUnnecessaryHtmlQuotes(text);
    switch (preprocess) {
        case LocalizationPreprocess::None:
            return clean;
        case LocalizationPreprocess::AllUpperCase:
            return Engine::ToUpper(clean, culture);
        case LocalizationPreprocess::AllLowerCase:
            return Engine::ToLower(clean, culture);
        case LocalizationPreprocess::FirstUpperCase:
            // Lowering comes first because FirstToUpper is meant for the first letter only: "PLAY
            // NOW" becomes "play now" and then "Play now".
            return Engine::FirstToUpper(Engine::ToLower(clean, culture), culture);
        // An empty culture, which GetString passes for a language outside the build's list, is
        // treated like English: "PLAY NOW" becomes "Play Now". With "fr" the text keeps its letter
        // case.
        case LocalizationPreprocess::CamelCase:
            // Other languages don't write names With A Capital In Every Word.
            return culture.empty() || culture.starts_with("en")
                       ? Engine::ToTitle(Engine::ToLower(clean, culture), culture)
                       : clean;
    }
    throw std::out_of_range("There is no such preprocessing");
}

std::string LocalizationManager::RemoveUnnecessaryHtmlQuotes(std::string_view text) {
    constexpr std::string_view Quoted = "<color=\"#";
    std::string clean;
    for (size_t tag; (tag = text.find(Quoted)) != text.npos;) {
        size_t end = text.find('>', tag);
        // A tag that is never closed ends the loop, and the rest of the text is appended
        // unchanged.
        if (end == text.npos) break;
        clean += text.substr(0, tag);
        clean += Engine::Replace(text.substr(tag, end - tag), "\"", "");
        // Leaves the closing bracket at the front of the rest, so it is copied with the next
        // piece. Only the part from the tag's start to that bracket loses its quotes; quotes in
        // the visible text stay.
        text.remove_prefix(end);
    }
    return clean += text;
}

// The language

const std::string& LocalizationManager::SelectedLanguage() const {
    // The preference is read on first use and then cached, so this also works before Initialize.
    // The returned reference is to the cache and changes with the next SetSelectedLanguage; code
    // that waits in between needs a copy.
    if (selectedLanguage.empty()) {
        selectedLanguage = GetWorld().GetPreferences().GetString(KeyLocalizationSelectedLanguage);
        if (selectedLanguage.empty()) selectedLanguage = LocalizationData::EnglishLangId();
    }
    return selectedLanguage;
}

void LocalizationManager::SetSelectedLanguage(const std::string& langId) {
    if (langId == selectedLanguage) return;
    GetWorld().GetPreferences().SetString(KeyLocalizationSelectedLanguage, langId);
    selectedLanguage = langId;
    // The cached record belongs to the previous id and is looked up again when it is next needed.
    selectedRecord.reset();
}

const LocalizationLanguage* LocalizationManager::SelectedLocalizationLanguage() const {
    // The optional tells "not looked up yet" from "looked up, but not in the build", which is a
    // null pointer inside it, so a failed search isn't repeated either. The pointer leads into
    // buildTimeLanguages and becomes invalid when that list is replaced.
    if (!selectedRecord) selectedRecord = FindLocalizationLanguageById(buildTimeLanguages, SelectedLanguage());
    return *selectedRecord;
}

bool LocalizationManager::IsSelectedLanguageLeftToRight() {
    const LocalizationLanguage* language = Instance() ? Instance()->SelectedLocalizationLanguage() : nullptr;
    // Without a manager or a known language, left to right is assumed.
    return !language || IsLeftToRightLanguage(language->language);
}

const LocalizationLanguage* LocalizationManager::GetSystemLanguage() const {
    std::string code = Region::Locale();
    // A locale "pt" and a region "BR" are looked up as "pt-BR". If nothing matches, "zh" leads to
    // Simplified Chinese and every other locale to English.
    if (auto language = FindLocalizationLanguageById(buildTimeLanguages, code + "-" + Region::Id())) return language;
    return FindLocalizationLanguageByLanguage(buildTimeLanguages,
                                              code == "zh" ? Language::ChineseSimplified : Language::English);
}

// Loading

void LocalizationManager::Initialize(const std::optional<std::string>& langId) {
    const Engine::WorldOptions& folders = GetWorld().Options();
    files.stringsPath = folders.content / "localization";
    files.downloadedStringsPath = folders.data / "RemoteLocalization";
    buildTimeLanguages = files.ReadLocalizationMetadata();
    // Needed even if the language stays the same, because the new list has invalidated the cached
    // pointer and SetSelectedLanguage returns early for an unchanged id.
    selectedRecord.reset();
    // Without an id, English replaces a choice stored in an earlier run. Pass the stored id to
    // keep it.
    SetSelectedLanguage(langId.value_or(LocalizationData::EnglishLangId()));
    // Makes Initialized true. The table is empty until loading is done, so lookups return their
    // keys; calling Initialize again discards English texts that were already loaded.
    englishStrings.emplace();
}

const StringTable* LocalizationManager::GetCurrentLanguageStrings() const {
    // English gives an empty table rather than null between Initialize and the end of loading.
    const std::optional<StringTable>& table = EnglishSelected() ? englishStrings : otherLanguageStrings;
    return table ? &*table : nullptr;
}

void LocalizationManager::StartLoadLanguageStrings(std::function<void()> onComplete) {
    StartRoutine(LoadLanguageStrings(std::move(onComplete)));
}

Engine::Task<StringTable> LocalizationManager::ReadStrings(const std::string& langId) const {
    // The worker gets its own copies of the paths, version and id, so it doesn't touch members
    // that the manager may change meanwhile.
    return Engine::RunOnWorker([files = files, langId] { return files.ReadLocalAndDownloadedLanguages(langId); });
}

Engine::Task<StringTable> LocalizationManager::ReadDownloadedLanguageAsync(const std::string& langId) const {
    return Engine::RunOnWorker(
        [files = files, langId] { return files.ReadDownloadedLanguageJson(langId).value_or(StringTable()); });
}

Engine::Routine LocalizationManager::LoadLanguageStrings(std::function<void()> onComplete) {
    LogLocalization(LogLevel::Info, "Loading language strings for " + SelectedLanguage());
    // English is loaded whatever language is selected, because it is the fallback for missing keys
    // and broken translations.
    Engine::Task<StringTable> english = ReadStrings(LocalizationData::EnglishLangId());
    co_await Completion(english);
    englishStrings = english.Result();
    co_await LoadOtherStrings(std::move(onComplete));
}

Engine::Routine LocalizationManager::LoadOtherStrings(std::function<void()> onComplete) {
    if (!EnglishSelected()) {
        // This has to be a copy. A reference would follow the selection, and the comparison after
        // the wait would always find the ids equal.
        std::string langId = SelectedLanguage();
        Engine::Task<StringTable> other = ReadStrings(langId);
        co_await Completion(other);
        // Otherwise the player has selected another language meanwhile, whose texts are being loaded.
        if (langId == SelectedLanguage()) otherLanguageStrings = other.Result();
    }
    // Also called if the result was dropped because of a newer selection.
    if (onComplete) onComplete();
}

void LocalizationManager::StartSetPreferredLanguage(const std::string& languageId, std::function<void()> onComplete) {
    if (Initialized() && languageId != SelectedLanguage()) {
        LogLocalization(LogLevel::Info, "Selecting language " + languageId);
        // Has to precede the routine, which takes the language to load from SelectedLanguage.
        SetSelectedLanguage(languageId);
        otherLanguageStrings.reset();
        StartRoutine(LoadOtherStrings(std::move(onComplete)));
        return;
    }
    if (!Initialized()) LogLocalization(LogLevel::Error, "Cannot set language before initializing the lib.");
    // If there is nothing to load, the callback runs before this function returns, not in a later
    // frame.
    if (onComplete) onComplete();
}

std::optional<StringTable> LocalizationManager::LoadMergedLocalAndRemoteStrings(const std::string& langId) const {
    if (!Initialized() && langId != LocalizationData::EnglishLangId()) {
        LogLocalization(LogLevel::Error, "Cannot load language strings, instance was not initialized");
        return std::nullopt;
    }
    // Reads both files on the calling thread, unlike ReadStrings. Keys that only the build has are
    // kept, and without a readable download the build's table is returned alone.
    StringTable table = files.ReadLocalLanguageJson(langId);
    if (auto downloaded = files.ReadDownloadedLanguageJson(langId)) Overlay(table, *downloaded);
    return table;
}

// Newer texts from a server

void LocalizationManager::DownloadStrings(const RemoteAssetsClient& client, DownloadCallback onComplete,
                                          Engine::TimeSpan requestTimeout) {
    LogLocalization(LogLevel::Info, "Requesting download for " + SelectedLanguage());
    // The client calls this after its own check of the record's version number. Returning false
    // ends the download with the status UserCancel. The version is copied because the call comes
    // later, while the routine is waiting.
    auto wanted = [version = files.version](const LocalizationInfo& info) { return IsNewerTable(info, version); };
    StartRoutine(Download(
        client.DownloadLocalizationFile(SelectedLanguage(), files.downloadedStringsPath, wanted, requestTimeout),
        std::move(onComplete)));
}

Engine::Routine LocalizationManager::Download(Engine::Task<RemoteAssetsClient::Outcome> download,
                                              DownloadCallback onComplete) {
    co_await Completion(download);
    const RemoteAssetsClient::Outcome& outcome = download.Result();
    LogLocalization(LogLevel::Info, Format("Download finished: {0}", Engine::EnumName(outcome.status)));
    // Texts of a different language are on disk by now, but they don't belong in the current
    // table. That outcome, like the failures, is only passed to the callback.
    if (outcome.status == Status::SameLanguageDownloaded) {
        std::string langId = outcome.info->language;
        Engine::Task<StringTable> table = ReadDownloadedLanguageAsync(langId);
        co_await Completion(table);
        if (langId != SelectedLanguage()) {
            LogLocalization(LogLevel::Warning, "The language was changed before it was finished being downloaded!");
            // The downloaded file stays in its folder, where ReadStrings finds it when that
            // language is loaded again.
            co_return;
        }
        std::optional<StringTable>& current = EnglishSelected() ? englishStrings : otherLanguageStrings;
        // The table of a language other than English may not be loaded yet, and Overlay needs one
        // to write to.
        if (!current) current.emplace();
        Overlay(*current, table.Result());
    }
    if (onComplete) onComplete(outcome);
}

Engine::Event<>& LocalizationManager::OnTextsChanged() {
    return *textsChanged;
}
void LocalizationManager::BroadcastStringsLoadedMessage() {
    Broadcast("OnLocalizationManagerStringsLoaded");
}
void LocalizationManager::BroadcastLanguageChangedMessage() {
    Broadcast("OnLocalizationManagerLanguageChanged");
}

void LocalizationData::Describe(Engine::Fields& fields) {
    fields("englishLangId", englishLangId);
}

}  // namespace Dravo
