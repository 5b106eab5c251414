#pragma once

#include <optional>

#include "engine/base/Json.h"
#include "platform/api/IAnalytics.h"

namespace Harrowen::Platform::Playtest {

// Experiments and recordings in the format of the play-test service

struct RawExperimentAttributes {
    int MinDuration = 0, MaxDuration = 0;  // seconds
    int ChunkLength = 0;                   // bytes
    int Fps = 0;
    int TargetResolution = 0;
    bool DiscardOnMaxDuration = false, DiscardOnBackground = false, UploadWithoutWiFi = false;

    void Describe(Engine::Fields& fields) {
        fields("min_duration", MinDuration)("max_duration", MaxDuration)("chunk_length", ChunkLength)("fps", Fps);
        fields("target_resolution", TargetResolution)("discard_tmax", DiscardOnMaxDuration);
        fields("discard_bg", DiscardOnBackground)("upload_without_wifi", UploadWithoutWiFi);
    }
};

struct RawActiveExperiment {
    /// Maps the names of analytics events to the parameters that an event must have to match.
    using EventRules = Engine::OrderedMap<std::string, AnalyticsParameters>;

    std::string Id;
    EventRules Triggers, Stoppers, Aborters;
    RawExperimentAttributes Attributes;
    /// Id for the recording. Empty to generate one.
    std::string RecordingId;

    void Describe(Engine::Fields& fields) {
        fields("id", Id)("triggers", Triggers)("stoppers", Stoppers)("aborters", Aborters)("attrs", Attributes);
        fields("RecordingId", RecordingId);
    }
    /// Throws Engine::JsonError if an experiment lacks a required member.
    static std::vector<RawActiveExperiment> ReadList(const Engine::Json& json);
};

struct RawDeviceInfo {
    std::string SystemVersion, DeviceModel, AppVersion, Language, Country;

    void Describe(Engine::Fields& fields) {
        fields("os_version", SystemVersion)("device_model", DeviceModel)("app_version", AppVersion);
        fields("lang", Language)("country", Country);
    }
};

struct RawRecordingMetadata {
    int64_t StartTime = 0, FinishTime = 0;  // Unix milliseconds
    int OriginalWidth = 0, OriginalHeight = 0;
    float Rescaling = 0;
    RawDeviceInfo DeviceInfo;
    int Fps = 0, TargetResolution = 0;

    void Describe(Engine::Fields& fields) {
        fields("start_time", StartTime)("finish_time", FinishTime)("original_width", OriginalWidth);
        fields("original_height", OriginalHeight)("rescaling", Rescaling)("device_info", DeviceInfo)("fps", Fps);
        fields("target_resolution", TargetResolution);
    }
};

struct RawRecording {
    std::string Id, AdId, TenantId, Platform, PlayerId, FirstInstallId, PlaytestVersion;
    int TotalTime = 0;  // milliseconds
    std::optional<RawRecordingMetadata> Metadata;
    bool Finished = false, Rejected = false;
    std::optional<std::string> Interrupted;

    void Describe(Engine::Fields& fields) {
        fields("id", Id)("adid", AdId)("tenant_id", TenantId)("platform", Platform)("playerID", PlayerId);
        fields("firstInstallID", FirstInstallId)("ptaas_version", PlaytestVersion)("total_time", TotalTime);
        fields("metadata", Metadata)("finished", Finished)("rejected", Rejected)("interrupted", Interrupted);
    }
    /// Reads the first recording of a list. Throws Engine::JsonError if the list is empty.
    static RawRecording ReadFirst(const Engine::Json& json);
};

}  // namespace Harrowen::Platform::Playtest
