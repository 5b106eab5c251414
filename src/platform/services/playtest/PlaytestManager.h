#pragma once

#include "platform/core/applicationevents/PlatformApplicationEvents.h"
#include "platform/core/playerconsent/PlatformPlayerConsent.h"
#include "platform/services/playtest/IPlaytest.h"
#include "platform/services/playtest/PlaytestAnalyticsTrigger.h"
#include "platform/services/playtest/PlaytestOptions.h"
#include "platform/services/playtest/recording/ExperimentRecorder.h"
#include "platform/services/playtest/uploading/ExperimentUploader.h"

namespace Harrowen::Platform::Playtest {

/// Records testers during the experiments of the play-test service: the screen, touches, performance and analytics
/// events. Uploads a recording when it is complete, or at a later start. Sends analytics events about each step. Does
/// nothing without the player's consent to the collection of data. Main thread only.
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
        PlatformPlayerConsent& Consent;
    };
    /// `folder` stores the recordings until they are uploaded.
    PlaytestManager(const Services& services, const PlaytestOptions& options, std::filesystem::path folder);
    ~PlaytestManager() override { End(); }
    void End() override;

private:
    /// Fetches the experiments once the device's advertising id is known and the player has consented.
    void Begin();
    void HandleConsent(DataCollectionConsentStatus decision);
    bool HasConsent() const;
    Engine::Task<> LoadExperiments();
    Engine::Task<> UploadCachedRecordings();

    void Start(const RawActiveExperiment& experiment, const std::string& eventName);
    void Stop(const std::string& eventName);
    void Abort(const std::string& eventName);
    void AppBackground();
    void OnCompleteRecording(ExperimentResult result);
    /// Ends all recordings for good. Recordings of earlier runs are still uploaded.
    void Cleanup();

    bool MayUpload(const ExperimentMetadata& metadata) const;
    std::shared_ptr<ExperimentUploader> MakeUploader(std::shared_ptr<ExperimentMetadata> metadata,
                                                     std::shared_ptr<CacheManager> cache);
    /// Stops the uploads of all recordings, each after its current file.
    void CancelUploads() const;
    void SendEvent(const std::string& name, const AnalyticsParameters& parameters = {}) const;

    const Services services;
    const PlatformLogger logger;
    const PlaytestServer server;
    DeviceInformation deviceInfo;
    bool isTrackingKnown = false, hasBegun = false;
    /// True after End(). The platform's services may be gone then.
    bool hasEnded = false;
    /// Null after Cleanup().
    std::shared_ptr<RecordingPipeline> pipeline;
    /// Null after Cleanup().
    std::unique_ptr<PlaytestAnalyticsTrigger> trigger;

    std::shared_ptr<ExperimentMetadata> currentMetadata;
    std::shared_ptr<ExperimentUploader> currentUpload;
    /// Uploads of all recordings. Those of earlier ones may still be running when the next one begins.
    std::vector<std::weak_ptr<ExperimentUploader>> uploads;
    /// The last recording is kept until the next one ends, because its own code is still running when it reports its
    /// end.
    std::shared_ptr<ExperimentRecorder> currentRecording, lastRecording;
    Engine::Subscriptions subscriptions;
    /// Lasts until End(), because the player may withdraw the consent during an upload.
    Engine::Subscription consentUpdates;
};

}  // namespace Harrowen::Platform::Playtest
