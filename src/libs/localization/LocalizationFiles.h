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
/// Adds the newer texts to the table and replaces those with the same keys.
void Overlay(StringTable& table, const StringTable& newer);

/// Parses a version of two to four numbers, such as "1.4". Throws std::invalid_argument for other texts. Compared as
/// vectors, 1.4 is lower than 1.4.0.
std::vector<int> ParseTableVersion(const std::string& text);

/// Reads the files with the game's texts. The build's files are in one folder: localization_metadata.json lists the
/// languages, and the texts of a language are in the file <id>.json. Downloaded texts are in another folder, in files
/// with the same names. Problems are logged, and everything that is readable is used. The functions can be called on
/// any thread.
struct LocalizationFiles {
    std::filesystem::path stringsPath, downloadedStringsPath;
    /// Version of the build's texts.
    std::string version;

    /// Returns the build's languages in the order in which players see them. Also sets `version`.
    std::vector<LocalizationLanguage> ReadLocalizationMetadata();
    StringTable ReadLocalLanguageJson(const std::string& langId) const;
    /// Null if the file is missing or can't be read.
    std::optional<StringTable> ReadDownloadedLanguageJson(const std::string& langId) const;
    /// Returns the build's texts. Downloaded texts replace them if their version is newer.
    StringTable ReadLocalAndDownloadedLanguages(const std::string& langId) const;
};

/// Writes the message to the log, after "[Dravo.LocalizationManager]".
void LogLocalization(Engine::LogLevel level, std::string_view message);

}  // namespace Dravo
