#pragma once

#include "platform/api/Reply.h"
#include "platform/core/networking/PlatformNetworking.h"
#include "platform/services/playtest/ExperimentMetadata.h"

namespace Harrowen::Platform::Playtest {

struct ResponseErrorArgs {
    /// Same values as PlatformResponse::StatusCode.
    int StatusCode = 0;
    std::string Message;
};

/// Sends requests to the play-test service. Running requests still get their answer after this object was destroyed.
class PlaytestAPIRouter {
public:
    PlaytestAPIRouter(const PlatformNetworking& networking, const PlatformLogger& logger)
        : networking(networking), logger(logger) {}

    template <class Value>
    using Answer = Engine::Task<Reply<Value, ResponseErrorArgs>>;
    /// Returns the experiments that this device takes part in.
    Answer<std::vector<RawActiveExperiment>> GetConfig(const DeviceInformation& device) const;
    Answer<RawRecording> GetRecording(const ExperimentMetadata& metadata) const;
    Answer<RawRecording> CreateRecording(const ExperimentMetadata& metadata) const;
    Engine::Task<PlatformResponse> UpdateRecording(const ExperimentMetadata& metadata) const;
    /// Returns the URL that a file of the recording must be uploaded to. Empty if the service sends none.
    Engine::Task<std::string> GetUploadLink(const ExperimentMetadata& metadata, std::string_view fileName) const;

private:
    std::string UrlOf(const ExperimentMetadata& metadata) const;
    Engine::Task<PlatformResponse> SendRecording(std::string url, const char* method,
                                                 const ExperimentMetadata& metadata) const;

    const PlatformNetworking networking;
    const PlatformLogger logger;
};

}  // namespace Harrowen::Platform::Playtest
