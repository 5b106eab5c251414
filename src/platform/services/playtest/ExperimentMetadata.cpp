#include "platform/services/playtest/ExperimentMetadata.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/base/Uuid.h"
#include "engine/render/GraphicsDevice.h"
#include "platform/core/utilities/FileNames.h"

namespace Harrowen::Platform::Playtest {
namespace {

int64_t Now() {
    return Engine::World::Current().Time().UtcNow().ToUnixMilliseconds();
}

int PositiveOr(int value, int otherwise) {
    return value < 1 ? otherwise : value;
}

/// Returns a member of the stored state, or `otherwise` if it is missing or has the wrong type.
template <class T>
T StateValue(const Engine::Json& state, const char* key, T otherwise) {
    const auto found = state.find(key);
    if (found == state.end() || found->is_null()) return otherwise;
    if (found->is_boolean() != std::is_same_v<T, bool>) return otherwise;
    try {
        return Engine::FromJson<T>(*found);
    } catch (const Engine::JsonError&) {
        return otherwise;
    }
}

}  // namespace

ExperimentMetadata::ExperimentMetadata(const RawActiveExperiment& experiment)
    : ExperimentId(experiment.Id),
      RecordingId(experiment.RecordingId.empty() ? Engine::NewUuid() : experiment.RecordingId),
      MinDuration(float(experiment.Attributes.MinDuration)),
      MaxDuration(float(experiment.Attributes.MaxDuration)),
      TargetResolution(PositiveOr(experiment.Attributes.TargetResolution, DefaultTargetResolution)),
      ChunkSize(PositiveOr(experiment.Attributes.ChunkLength, DefaultChunkSize)),
      FrameRate(PositiveOr(experiment.Attributes.Fps, DefaultFrameRate)),
      DiscardOnMaxDuration(experiment.Attributes.DiscardOnMaxDuration),
      DiscardOnBackground(experiment.Attributes.DiscardOnBackground),
      UploadWithoutWiFi(experiment.Attributes.UploadWithoutWiFi) {
    CheckIds();
}

ExperimentMetadata::ExperimentMetadata(std::string experimentId, std::string recordingId)
    : ExperimentId(std::move(experimentId)), RecordingId(std::move(recordingId)) {
    CheckIds();
    SetStartTime();
}

ExperimentMetadata::ExperimentMetadata(std::string experimentId, std::string recordingId, const Engine::Json& state)
    : ExperimentId(std::move(experimentId)),
      RecordingId(std::move(recordingId)),
      MinDuration(StateValue(state, "MinDuration", 0.0f)),
      MaxDuration(StateValue(state, "MaxDuration", std::numeric_limits<float>::max())),
      TargetResolution(StateValue(state, "TargetResolution", DefaultTargetResolution)),
      ChunkSize(StateValue(state, "ChunkSize", DefaultChunkSize)),
      FrameRate(StateValue(state, "FrameRate", DefaultFrameRate)),
      DiscardOnMaxDuration(StateValue(state, "DiscardOnMaxDuration", false)),
      UploadWithoutWiFi(StateValue(state, "UploadWithoutWiFi", false)),
      Interrupted(StateValue(state, "Interrupted", std::optional<std::string>())),
      StartTime(StateValue(state, "StartTime", Now())),
      FinishTime(StateValue(state, "FinishTime", StartTime)),
      Rejected(StateValue(state, "Rejected", false)),
      Finished(StateValue(state, "Finished", false)) {
    DeviceInfo.PlayerId = StateValue(state, "PlayerId", std::string());
    CheckIds();
}

void ExperimentMetadata::CheckIds() const {
    for (const auto& [id, kind] : {std::pair(&ExperimentId, "Experiment"), {&RecordingId, "Recording"}}) {
        if (!IsPlainName(*id)) {
            throw std::invalid_argument(std::string("Cannot create an Experiment Metadata without a valid ") + kind +
                                        " Id");
        }
    }
}

void ExperimentMetadata::SetStartTime() {
    StartTime = FinishTime = Now();
}

void ExperimentMetadata::SetFinishTime() {
    FinishTime = Now();
}

void ExperimentMetadata::CompleteExperiment(ExperimentResult result) {
    Finished = true;
    if (result == ExperimentResult::Aborted) Rejected = true;
    // "max_duration" is the only reason that the service accepts.
    if (result == ExperimentResult::Discarded) Interrupted = "max_duration";
}

void ExperimentMetadata::UpdateFromRecording(const RawRecording& recording) {
    if (recording.Id.empty()) return;
    if (recording.Metadata) {
        if (recording.Metadata->StartTime > 0) StartTime = recording.Metadata->StartTime;
        if (recording.Metadata->FinishTime > 0) FinishTime = recording.Metadata->FinishTime;
    }
    Finished = recording.Finished;
    Rejected = recording.Rejected;
    Interrupted = recording.Interrupted;
}

Engine::Json ExperimentMetadata::ToState() const {
    Engine::Json state{{"Finished", Finished}, {"Rejected", Rejected}};
    if (Interrupted) state["Interrupted"] = *Interrupted;
    state.update({{"StartTime", StartTime},
                  {"FinishTime", FinishTime},
                  {"MinDuration", MinDuration},
                  {"MaxDuration", MaxDuration},
                  {"DiscardOnMaxDuration", DiscardOnMaxDuration},
                  {"UploadWithoutWiFi", UploadWithoutWiFi},
                  {"TargetResolution", TargetResolution},
                  {"ChunkSize", ChunkSize},
                  {"FrameRate", FrameRate},
                  {"PlayerId", DeviceInfo.PlayerId}});
    return state;
}

RawRecording ExperimentMetadata::ToRawRecording() const {
    const Engine::DisplayFacts& screen = Engine::GraphicsDevice::Current().Display();
    RawRecordingMetadata details{StartTime,
                                 FinishTime,
                                 screen.width,
                                 screen.height,
                                 CalculateRescalingFactor(screen.width, screen.height, TargetResolution),
                                 {DeviceInfo.OSVersion, DeviceInfo.DeviceModel, DeviceInfo.AppVersion,
                                  DeviceInfo.LanguageCode, DeviceInfo.RegionCode},
                                 FrameRate,
                                 TargetResolution};
    return {RecordingId,
            DeviceInfo.AdvertisingId,
            DeviceInfo.TenantId,
            DeviceInfo.Platform,
            DeviceInfo.PlayerId,
            DeviceInfo.FirstInstallId,
            DeviceInfo.SDKVersion,
            int(FinishTime - StartTime),
            std::move(details),
            Finished,
            Rejected,
            Interrupted};
}

float ExperimentMetadata::CalculateRescalingFactor(int width, int height, int targetResolution) {
    const int shorter = std::min(width, height);
    if (shorter <= 0) return 1;
    return std::floor(float(std::min(targetResolution, shorter)) / float(shorter) * 100) / 100;
}

}  // namespace Harrowen::Platform::Playtest
