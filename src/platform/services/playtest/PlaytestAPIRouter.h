#pragma once

#include "platform/api/Reply.h"
#include "platform/core/networking/PlatformNetworking.h"
#include "platform/services/playtest/ExperimentMetadata.h"

namespace Harrowen::Platform::Playtest {

struct ResponseErrorArgs {
    /// As in PlatformResponse.
    int StatusCode = 0;
    std::string Message;
};

/// Asks the play-test service. Requests under way outlive it.
class PlaytestAPIRouter {
public:
    PlaytestAPIRouter(const PlatformNetworking& networking, const PlatformLogger& logger)
        : networking(networking), logger(logger) {}

    template <class Value>
    using Answer = Engine::Task<Reply<Value, ResponseErrorArgs>>;
    /// The experiments in which this device takes part.
    Answer<std::vector<RawActiveExperiment>> GetConfig(const DeviceInformation& device) const;
    Answer<RawRecording> GetRecording(const ExperimentMetadata& metadata) const;
    Answer<RawRecording> CreateRecording(const ExperimentMetadata& metadata) const;
    Engine::Task<PlatformResponse> UpdateRecording(const ExperimentMetadata& metadata) const;
    /// Where a file of the recording goes; empty when the service doesn't tell.
    Engine::Task<std::string> GetUploadLink(const ExperimentMetadata& metadata, std::string_view fileName) const;

private:
    std::string UrlOf(const ExperimentMetadata& metadata) const;
    Engine::Task<PlatformResponse> SendRecording(std::string url, const char* method,
                                                 const ExperimentMetadata& metadata) const;

    const PlatformNetworking networking;
    const PlatformLogger logger;
};

}  // namespace Harrowen::Platform::Playtest
