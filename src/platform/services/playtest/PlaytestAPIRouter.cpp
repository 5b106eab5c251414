#include "platform/services/playtest/PlaytestAPIRouter.h"

namespace Harrowen::Platform::Playtest {
namespace {

struct UploadResponse {
    std::string url;
    void Describe(Engine::Fields& fields) { fields("url", url); }
};

/// Returns one member of the service's answer. If it is missing or unreadable, the error has the message `missing`.
template <class T>
PlaytestAPIRouter::Answer<T> Receive(Engine::Task<PlatformResponse> sent, const char* member,
                                     T (*read)(const Engine::Json&), const char* missing) {
    const PlatformResponse response = co_await sent;
    Reply<T, ResponseErrorArgs> reply;
    if (response.Error) {
        reply.error = ResponseErrorArgs{response.StatusCode, *response.Error};
        co_return reply;
    }
    try {
        const Engine::Json body = Engine::ParseJson(response.RawData);
        const auto found = body.find(member);
        if (found != body.end() && !found->is_null()) reply.value = read(*found);
    } catch (const Engine::JsonError&) {
        // Treat an unreadable answer like a missing member
    }
    if (!reply.value) reply.error = ResponseErrorArgs{response.StatusCode, missing};
    co_return reply;
}

PlaytestAPIRouter::Answer<RawRecording> ReceiveRecording(Engine::Task<PlatformResponse> sent) {
    return Receive(std::move(sent), "recordings", RawRecording::ReadFirst, "No recording data found");
}

Engine::Task<std::string> ReceiveLink(PlatformLogger logger,
                                      Engine::Task<PlatformNetworkResponse<UploadResponse>> sent) {
    const PlatformNetworkResponse<UploadResponse> response = co_await sent;
    if (response.Data && !response.Error) co_return response.Data->url;
    logger.LogError("Error: " + response.Error.value_or("No upload URL found"));
    co_return std::string();
}

}  // namespace

std::string PlaytestAPIRouter::UrlOf(const ExperimentMetadata& metadata) const {
    return ServiceUrl(networking.Hosts().PlaytestHost,
                      {"experiments", metadata.ExperimentId, "recordings", metadata.RecordingId});
}

PlaytestAPIRouter::Answer<std::vector<RawActiveExperiment>> PlaytestAPIRouter::GetConfig(
    const DeviceInformation& device) const {
    PlatformRequest request{ServiceUrl(networking.Hosts().PlaytestHost, {"config"}), "GET", {}, {}, {}};
    request.QueryParameters = {{"adid", device.AdvertisingId},
                               {"tenant_id", device.TenantId},
                               {"lib_v", device.SDKVersion},
                               {"ios_v", device.OSVersion},  // used on every system, despite its name
                               {"game_v", device.AppVersion},
                               {"region", device.RegionCode},
                               {"locale", device.LanguageCode},
                               {"device_model", device.DeviceModel},
                               {"activation_date", device.ActivationDate},
                               {"platform", device.Platform}};
    return Receive(networking.Send(std::move(request)), "experiments", RawActiveExperiment::ReadList,
                   "No experiments data found");
}

PlaytestAPIRouter::Answer<RawRecording> PlaytestAPIRouter::GetRecording(const ExperimentMetadata& metadata) const {
    return ReceiveRecording(networking.Send({UrlOf(metadata), "GET", {}, {}, {}}));
}

Engine::Task<PlatformResponse> PlaytestAPIRouter::SendRecording(std::string url, const char* method,
                                                                const ExperimentMetadata& metadata) const {
    const Engine::Json recording = Engine::ToJson(metadata.ToRawRecording(), {.omitNull = true});
    return networking.Send({std::move(url), method, {}, Engine::JsonText({{"recording", recording}}), {}});
}

PlaytestAPIRouter::Answer<RawRecording> PlaytestAPIRouter::CreateRecording(const ExperimentMetadata& metadata) const {
    return ReceiveRecording(
        SendRecording(ServiceUrl(networking.Hosts().PlaytestHost, {"experiments", metadata.ExperimentId, "recordings"}),
                      "POST", metadata));
}

Engine::Task<PlatformResponse> PlaytestAPIRouter::UpdateRecording(const ExperimentMetadata& metadata) const {
    return SendRecording(UrlOf(metadata), "PUT", metadata);
}

Engine::Task<std::string> PlaytestAPIRouter::GetUploadLink(const ExperimentMetadata& metadata,
                                                           std::string_view fileName) const {
    const std::string url =
        ServiceUrl(networking.Hosts().PlaytestHost,
                   {"experiments", metadata.ExperimentId, "recordings", metadata.RecordingId, "url", fileName});
    return ReceiveLink(logger, networking.SendRequest<UploadResponse>({url, "GET", {}, {}, {}}));
}

}  // namespace Harrowen::Platform::Playtest
