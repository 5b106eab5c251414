#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "libs/localization/Language.h"

namespace Dravo {

/// Texts by key.
using StringTable = Engine::OrderedMap<std::string, std::string>;
/// Adds the newer texts and puts them in the place of those with the same keys.
void Overlay(StringTable& table, const StringTable& newer);

/// The version of a table: two to four numbers with dots between them. Throws std::invalid_argument for other texts. A
/// missing number is less than 0, as std::vector compares.
std::vector<int> ParseTableVersion(const std::string& text);

/// The files with the game's texts. Those of the build stand in one folder: localization_metadata.json names the
/// languages, and a language's table is the file <id>.json together with all files of the folder <id>, so that every
/// part of the game keeps its texts apart. Newer tables that were downloaded lie in another folder, one file each.
/// Problems are logged, and what can be read is. Any thread may read.
struct LocalizationFiles {
    std::filesystem::path stringsPath, downloadedStringsPath;
    /// Of the build's tables.
    std::string version;

    /// The languages of the build, in the order in which players see them. Also reads the version.
    std::vector<LocalizationLanguage> ReadLocalizationMetadata();
    StringTable ReadLocalLanguageJson(const std::string& langId) const;
    /// None when there is no readable one.
    std::optional<StringTable> ReadDownloadedLanguageJson(const std::string& langId) const;
    /// The build's table, with the downloaded one laid over it if that is newer.
    StringTable ReadLocalAndDownloadedLanguages(const std::string& langId) const;
};

/// The line "[Dravo.LocalizationManager] …" in the log.
void LogLocalization(Engine::LogLevel level, std::string_view message);

}  // namespace Dravo
