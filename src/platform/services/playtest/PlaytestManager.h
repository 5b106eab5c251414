#pragma once

#include "platform/core/applicationevents/PlatformApplicationEvents.h"
#include "platform/services/playtest/IPlaytest.h"
#include "platform/services/playtest/PlaytestAnalyticsTrigger.h"
#include "platform/services/playtest/PlaytestOptions.h"
#include "platform/services/playtest/recording/ExperimentRecorder.h"
#include "platform/services/playtest/uploading/ExperimentUploader.h"

namespace Harrowen::Platform::Playtest {

/// Records what testers do in the experiments of the play-test service: the screen, their fingers, how fast the game is
/// and its analytics events. Recordings are uploaded when they are complete, or at a later start. Tells the analytics
/// what it does. Main thread only.
class PlaytestManager final : public IPlaytest, public Engine::Object {
public:
    struct Services {
        std::shared_ptr<IAnalytics> Analytics;
        const PlatformDeviceInfo& DeviceInfo;
        const PlatformIdentification& Identification;
        const TrackingTransparencyService& TrackingTransparency;
        const PlatformLogger& Logger;
        const PlatformNetworking& Networking;
        PlatformApplicationEvents& ApplicationEvents;
    };
    /// Recordings wait in the folder.
    PlaytestManager(const Services& services, const PlaytestOptions& options, std::filesystem::path folder);
    ~PlaytestManager() override;

private:
    /// Once the device has told its advertising id.
    void Begin();
    Engine::Task<> LoadExperiments();
    Engine::Task<> UploadCachedRecordings();

    void Start(const RawActiveExperiment& experiment, const std::string& eventName);
    void Stop(const std::string& eventName);
    void Abort(const std::string& eventName);
    void AppBackground();
    void OnCompleteRecording(ExperimentResult result);
    /// For good.
    void Cleanup();

    bool MayUpload(const ExperimentMetadata& metadata) const;
    std::shared_ptr<ExperimentUploader> MakeUploader(std::shared_ptr<ExperimentMetadata> metadata) const;
    void SendEvent(const std::string& name, const AnalyticsParameters& parameters = {}) const;

    const Services services;
    const PlatformLogger logger;
    const PlaytestServer server;
    DeviceInformation deviceInfo;
    std::shared_ptr<RecordingPipeline> pipeline;
    /// None after Cleanup.
    std::unique_ptr<PlaytestAnalyticsTrigger> trigger;

    std::shared_ptr<ExperimentMetadata> currentMetadata;
    std::shared_ptr<ExperimentUploader> currentUpload, cachedUpload;
    /// The last one has ended in a call of its own, so it stays until the next one.
    std::shared_ptr<ExperimentRecorder> currentRecording, lastRecording;
    Engine::Subscriptions subscriptions;
};

}  // namespace Harrowen::Platform::Playtest
