/*
 * Asks a server for a record about the texts of one language and downloads the table that it
 * names. The record must pass three checks in turn: its form, its version against the record
 * stored by the last download, and the caller's callback. Only after the table has arrived is the
 * new record stored beside it, and the next call compares against that. Each way out has its own
 * status or shares one with similar failures, so callers don't have to handle exceptions from the
 * file steps.
 */
#include "libs/localization/RemoteAssetsClient.h"

#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/net/WebAddress.h"
#include "engine/net/WebRequest.h"
#include "libs/localization/Language.h"

namespace Dravo {
namespace {

using Engine::Format;
using Engine::LogLevel;
using Status = RemoteAssetsClient::LocalizationStatus;

void LogLine(LogLevel level, std::string_view message) {
    Engine::Log(level, "[RemoteAssetsClient] " + std::string(message));
}

/// The server's answer decides which file is written and which address is read. Accepts only web addresses and valid
/// language ids, so that no other files are touched.
bool IsSound(const LocalizationInfo& info) {
    return Engine::IsWebAddress(info.url) && IsLanguageId(info.language);
}

std::optional<LocalizationInfo> ReadInfo(const std::string& answer) {
    try {
        auto info = Engine::FromJson<LocalizationInfo>(answer);
        // A record that parses but has an unacceptable address or language id is treated like a
        // malformed one, and the caller reports ServerError for both.
        if (IsSound(info)) return info;
        LogLine(LogLevel::Error, "Failed to parse json from server");
    } catch (const Engine::JsonError& error) {
        LogLine(LogLevel::Error, Format("Failed to deserialize localization metadata: {0}", error.what()));
        LogLine(LogLevel::Error, answer);
    }
    return std::nullopt;
}

/// Compares the version with that of the last download. True if there was none.
bool IsNewer(const LocalizationInfo& info, const std::filesystem::path& metaFile) {
    try {
        auto text = Engine::ReadFile(metaFile);
        if (!text) return true;
        // The file holds an earlier answer of the server, so it is parsed as the same type. With a
        // stored version 7, a remote 8 is downloaded, while 7 and 6 are skipped.
        int64_t local = Engine::FromJson<LocalizationInfo>(*text).version;
        if (info.version > local) return true;
        LogLine(LogLevel::Info, info.version == local ? "Local version is the same as the remote, skipping download"
                                                      : "Local version is larger than the remote, skipping download");
    } catch (const std::exception& error) {
        LogLine(LogLevel::Error, Format("Failed to read metadata file in: {0}: {1}", metaFile.string(), error.what()));
        std::error_code ignored;
        // This call still returns false, but without the unreadable file the next one finds no
        // earlier download and returns true. The overload with an error code doesn't throw if the
        // removal fails.
        std::filesystem::remove(metaFile, ignored);
    }
    return false;
}

}  // namespace

std::string RemoteAssetsClient::GetLocalizationUrl(std::string_view language) const {
    // Language and project name are escaped so that a character such as "&" in them can't begin
    // another parameter.
    return Format("{0}/api/url/localization?language={1}&platform={2}&buildNumber={3}&projectName={4}", apiUrl,
                  Engine::EscapeUrl(language), Platform, buildNumber, Engine::EscapeUrl(projectName));
}

// The parameters are taken by value because the coroutine uses them after its waits, when the
// caller's own objects may be gone.
Engine::Task<RemoteAssetsClient::Outcome> RemoteAssetsClient::DownloadLocalizationFile(
    std::string language, std::filesystem::path downloadDirectory, std::function<bool(const LocalizationInfo&)> onInfo,
    Engine::TimeSpan requestTimeout) const {
    Engine::WebRequest question;
    question.url = GetLocalizationUrl(language);
    question.timeout = requestTimeout;
    Engine::WebResponse answer = co_await question.Send();
    // Tested before the general protocol error, so that a language without remote texts gets its
    // own status and no error in the log.
    if (answer.status == 404) co_return Outcome{Status::NotFound, {}};
    if (answer.result == Engine::WebResult::ProtocolError) {
        LogLine(LogLevel::Error, Format("Unknown error from server ({0}): {1}", answer.status, answer.error));
        co_return Outcome{Status::ServerError, {}};
    }
    if (!answer.Ok()) {
        LogLine(LogLevel::Error, Format("Failed to get info from remote assets: {0}", answer.error));
        co_return Outcome{Status::NetworkError, {}};
    }

    std::optional<LocalizationInfo> info = ReadInfo(answer.body);
    if (!info) co_return Outcome{Status::ServerError, {}};
    // Files are named after the language in the answer, not the requested one. If "pt-BR" is
    // requested and the answer says "pt", the files are pt_meta.json and pt.json, and the final
    // status is DifferentLanguageDownloaded.
    std::filesystem::path metaFile = downloadDirectory / (info->language + "_meta.json");
    if (!IsNewer(*info, metaFile)) co_return Outcome{Status::Latest, {}};
    // Comes after the version check, so the callback is asked only about records that are newer
    // than the stored one.
    if (onInfo && !onInfo(*info)) co_return Outcome{Status::UserCancel, {}};

    DownloadInfo written{downloadDirectory / (info->language + ".json"), info->language};
    std::string problem;
    try {
        std::filesystem::create_directories(downloadDirectory);
        Engine::WebRequest table;
        table.url = info->url;
        table.file = written.path;
        Engine::WebResponse download = co_await table.Send();
        problem = download.error;
        // Stored only once the table has arrived. If it were written earlier, a failed download
        // would look up to date and wouldn't be tried again.
        if (download.Ok()) Engine::ReplaceFile(metaFile, answer.body);
    } catch (const std::exception& error) {
        problem = error.what();
    }
    // Covers both a failed request and an exception from the file system, which end in the same
    // status.
    if (!problem.empty()) {
        LogLine(LogLevel::Info, Format("Failed to download from S3: {0}", problem));
        co_return Outcome{Status::DownloadS3Error, {}};
    }
    Status status = info->language == language ? Status::SameLanguageDownloaded : Status::DifferentLanguageDownloaded;
    co_return Outcome{status, written};
}

void LocalizationInfo::Describe(Engine::Fields& fields) {
    fields("url", url)("language", language)("version", version)("assetSize", assetSize)("metadata", metadata);
}

}  // namespace Dravo
