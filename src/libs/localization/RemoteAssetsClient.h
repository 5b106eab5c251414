#pragma once

#include <filesystem>
#include <functional>
#include <optional>
#include <string>

#include "engine/base/Describe.h"
#include "engine/base/OrderedMap.h"
#include "engine/world/Task.h"

namespace Dravo {

/// What the server says of a table of texts.
struct LocalizationInfo {
    std::string url, language;
    int64_t version = 0;
    int64_t assetSize = 0;  // bytes
    Engine::OrderedMap<std::string, std::string> metadata;

    void Describe(Engine::Fields& fields);
};

/// Asks the remote-assets service for newer texts.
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
        /// Only after a download.
        std::optional<DownloadInfo> info;
    };

    RemoteAssetsClient(std::string apiUrl, std::string projectName, int64_t buildNumber)
        : apiUrl(std::move(apiUrl)), projectName(std::move(projectName)), buildNumber(buildNumber) {}

    std::string GetLocalizationUrl(std::string_view language) const;
    /// Puts <language>.json into the folder when the server has a newer one than the last. onInfo may refuse it.
    Engine::Task<Outcome> DownloadLocalizationFile(std::string language, std::filesystem::path downloadDirectory,
                                                   std::function<bool(const LocalizationInfo&)> onInfo,
                                                   Engine::TimeSpan requestTimeout) const;

private:
    std::string apiUrl, projectName;
    int64_t buildNumber;
};

}  // namespace Dravo
