/*
 * Reads the text tables of the build and of earlier downloads from disk and decides which texts
 * win. ReadLocalizationMetadata has to run before ReadLocalAndDownloadedLanguages, because it
 * stores the build's version, with which the version inside a downloaded table is compared.
 * Exceptions from reading or parsing a file end in the log, and the caller gets what could be read
 * up to then, down to an empty or null table.
 */
#include "libs/localization/LocalizationFiles.h"

#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "engine/base/Text.h"

namespace Dravo {
namespace {

using Engine::Format;
using Engine::LogLevel;

constexpr const char* VersionKey = "dravo_i18n_version";

// Throws for a missing file, so that ReadLocalizationMetadata handles it in the same catch block
// as malformed JSON.
std::string Text(const std::filesystem::path& path) {
    auto text = Engine::ReadFile(path);
    if (!text) throw std::runtime_error("There is no such file");
    return *text;
}

const Engine::Json& Member(const Engine::Json& metadata, const char* name) {
    auto member = metadata.find(name);
    if (member == metadata.end())
        throw std::runtime_error(Format("localization_metadata.json is incomplete (missing {0})", name));
    return *member;
}

}  // namespace

void Overlay(StringTable& table, const StringTable& newer) {
    for (auto& [key, text] : newer) table[key] = text;
}

void LogLocalization(LogLevel level, std::string_view message) {
    Engine::Log(level, "[Dravo.LocalizationManager] " + std::string(message));
}

std::vector<int> ParseTableVersion(const std::string& text) {
    std::vector<int> version;
    for (auto& part : Engine::Split(text, ".")) {
        auto number = Engine::ParseInteger(part);
        if (!number || *number < 0) throw std::invalid_argument("\"" + text + "\" is no version");
        version.push_back(*number);
    }
    // "1.4.2" becomes {1, 4, 2}, while "7" and "1.2.3.4.5" are rejected for their number of parts.
    if (version.size() < 2 || version.size() > 4) throw std::invalid_argument("\"" + text + "\" is no version");
    return version;
}

std::vector<LocalizationLanguage> LocalizationFiles::ReadLocalizationMetadata() {
    std::vector<LocalizationLanguage> languages;
    try {
        Engine::Json metadata = Engine::ParseJson(Text(stringsPath / "localization_metadata.json"));
        auto ids = Engine::FromJson<std::vector<std::string>>(Member(metadata, "build_time_languages"));
        version = Engine::FromJson<std::string>(Member(metadata, VersionKey));
        // Only the presence of this key matters. If it is missing, Member throws before any
        // language is added.
        Member(metadata, "using_keep_file");
        // OfId throws for an invalid id. The languages before that id stay in the list, but those
        // after it are lost and the version is reset below.
        for (auto& id : ids) languages.push_back(LocalizationLanguage::OfId(id));
    } catch (const std::exception& error) {
        LogLocalization(LogLevel::Warning, Format("Failed to load localization_metadata.json: {0}", error.what()));
        // Parses as {0, 0}, the lowest version that ParseTableVersion can return, so a downloaded
        // table with any higher version replaces the build's texts.
        version = "0.0";
    }
    return languages;
}

StringTable LocalizationFiles::ReadLocalLanguageJson(const std::string& langId) const {
    const std::filesystem::path file = stringsPath / (langId + ".json");
    try {
        // A missing file is no error here: the result is an empty table, without a log entry.
        if (auto text = Engine::ReadFile(file)) return Engine::FromJson<StringTable>(*text);
    } catch (const std::exception& error) {
        LogLocalization(LogLevel::Error,
                        Format("Failed to load local localization at {0}: {1}", file.string(), error.what()));
    }
    return {};
}

std::optional<StringTable> LocalizationFiles::ReadDownloadedLanguageJson(const std::string& langId) const {
    std::filesystem::path file = downloadedStringsPath / (langId + ".json");
    try {
        if (auto text = Engine::ReadFile(file)) return Engine::FromJson<StringTable>(*text);
    } catch (const std::exception& error) {
        LogLocalization(LogLevel::Warning,
                        Format("Failed to read downloaded file in {0}: {1}", file.string(), error.what()));
    }
    return std::nullopt;
}

StringTable LocalizationFiles::ReadLocalAndDownloadedLanguages(const std::string& langId) const {
    StringTable table = ReadLocalLanguageJson(langId);
    try {
        auto text = Engine::ReadFile(downloadedStringsPath / (langId + ".json"));
        if (!text) return table;
        const auto downloaded = Engine::FromJson<StringTable>(*text);
        const std::string* remote = downloaded.Find(VersionKey);
        if (!remote) {
            // The numbers are compared, not the characters: {1, 4} is lower than {1, 10}, so a
            // remote "1.10" replaces a local "1.4". With equal versions the build's texts stay. If
            // either version can't be parsed, the exception skips the overlay and the table keeps
            // the build's texts.
            LogLocalization(LogLevel::Error, "Downloaded strings do not contain dravo_i18n_version, ignoring");
        } else if (ParseTableVersion(version) < ParseTableVersion(*remote)) {
            Overlay(table, downloaded);
        } else {
            LogLocalization(LogLevel::Info,
                            Format("No need to load remote strings (remote = {0}, local = {1})", *remote, version));
        }
    } catch (const std::exception& error) {
        LogLocalization(LogLevel::Error, Format("Failed to load downloaded language: {0}", error.what()));
    }
    return table;
}

}  // namespace Dravo
