#pragma once

#include <filesystem>
#include <functional>
#include <optional>
#include <string>

#include "engine/base/Describe.h"
#include "engine/base/OrderedMap.h"
#include "engine/world/Task.h"

namespace Dravo {

/// The server's description of a file with texts.
struct LocalizationInfo {
    std::string url, language;
    int64_t version = 0;
    int64_t assetSize = 0;  // bytes
    Engine::OrderedMap<std::string, std::string> metadata;

    void Describe(Engine::Fields& fields);
};

/// Downloads newer texts from the remote-assets service.
class RemoteAssetsClient {
public:
    static constexpr const char* Platform = "android";

    enum class LocalizationStatus {
        SameLanguageDownloaded,
        DifferentLanguageDownloaded,
        Latest,
        UserCancel,
        NotFound,
        ServerError,
        NetworkError,
        DownloadS3Error,
    };
    struct DownloadInfo {
        std::filesystem::path path;
        std::string language;
    };
    struct Outcome {
        LocalizationStatus status = LocalizationStatus::ServerError;
        /// Null if nothing was downloaded.
        std::optional<DownloadInfo> info;
    };

    RemoteAssetsClient(std::string apiUrl, std::string projectName, int64_t buildNumber)
        : apiUrl(std::move(apiUrl)), projectName(std::move(projectName)), buildNumber(buildNumber) {}

    std::string GetLocalizationUrl(std::string_view language) const;
    /// Downloads <language>.json into the folder if the server has a newer version than the last download. onInfo gets
    /// the file's description and can return false to cancel.
    Engine::Task<Outcome> DownloadLocalizationFile(std::string language, std::filesystem::path downloadDirectory,
                                                   std::function<bool(const LocalizationInfo&)> onInfo,
                                                   Engine::TimeSpan requestTimeout) const;

private:
    std::string apiUrl, projectName;
    int64_t buildNumber;
};

}  // namespace Dravo
