/*
 * Turns triggers from the analytics events into recordings, and hands each recording to an
 * uploader. The constructor wires up callbacks. Begin() then fetches the experiments and uploads
 * what earlier runs left in the cache. A trigger leads to Start(), then Stop() or Abort(), and the
 * recorder reports back through OnCompleteRecording(), which frees the slot for the next
 * recording. Cleanup() ends this for good and leaves pipeline and trigger null, so code that
 * resumes after a wait must check for that.
 */
#include "platform/services/playtest/PlaytestManager.h"

#include "engine/device/MachineInfo.h"
#include "platform/services/playtest/recording/AnalyticsRecorder.h"
#include "platform/services/playtest/recording/FrameRecorders.h"
#include "platform/services/playtest/recording/MetricsRecorder.h"

namespace Harrowen::Platform::Playtest {
namespace {

constexpr int JpegQuality = 75;
constexpr const char* EnteredBackground = "ApplicationEnteredBackground";

std::vector<std::unique_ptr<IDataRecorder>> MakeDataRecorders(const std::shared_ptr<IAnalytics>& analytics,
                                                              const PlaytestOptions& options) {
    std::vector<std::unique_ptr<IDataRecorder>> recorders;
    recorders.push_back(std::make_unique<TimestampRecorder>());
    recorders.push_back(std::make_unique<MetricsRecorder>());
    recorders.push_back(std::make_unique<TouchRecorder>());
    if (options.RecordAnalytics) recorders.push_back(std::make_unique<AnalyticsRecorder>(analytics));
    return recorders;
}

}  // namespace

// The initializers read the members services and logger, so both must stay declared before server,
// pipeline and trigger.
PlaytestManager::PlaytestManager(const Services& given, const PlaytestOptions& options, std::filesystem::path folder)
    : services(given),
      logger(services.Logger.Extend("[Playtest]")),
      server{{services.Networking, logger}, {services.Networking, logger}},
      pipeline(new RecordingPipeline{MakeDataRecorders(services.Analytics, options),
                                     {*services.Analytics, logger, services.DeviceInfo},
                                     {JpegQuality, logger},
                                     std::make_shared<CacheManager>(std::move(folder), logger)}),
      trigger(std::make_unique<PlaytestAnalyticsTrigger>(services.Analytics)) {
    subscriptions += trigger->OnTriggered.Subscribe(
        [this](const RawActiveExperiment& experiment, const std::string& event) { Start(experiment, event); });
    subscriptions += trigger->OnAborted.Subscribe([this](const std::string& event) { Abort(event); });
    subscriptions += trigger->OnStopped.Subscribe([this](const std::string& event) { Stop(event); });
    subscriptions += services.ApplicationEvents.LowMemoryWarningReceived.Subscribe([this](int level) {
        // Send the event before Cleanup(), which may end with the game destroying this object.
        SendEvent("Playtest:FinishedPlaytestByLowMemoryWarning", {{"level", std::to_string(level)}});
        Cleanup();
    });
    subscriptions += services.ApplicationEvents.ApplicationEnteredBackground.Subscribe([this] { AppBackground(); });
    subscriptions += pipeline->Cache->OnCacheFailed.Subscribe([this] {
        SendEvent("Playtest:CacheFailed");
        Cleanup();
    });
    subscriptions += services.TrackingTransparency.OnStatusResolved([this](TrackingTransparencyStatus) {
        isTrackingKnown = true;
        Begin();
    });
    consentUpdates = services.Consent.OnConsentStatusUpdated([this](auto decision) { HandleConsent(decision); });
}

// May run twice: if the game destroys this object in OnAbort(), the destructor calls it while the
// first Cleanup() is still on the stack. The second Cleanup() then finds no trigger and returns at
// once.
void PlaytestManager::End() {
    hasEnded = true;
    consentUpdates.Reset();
    CancelUploads();  // the next platform would upload the same files
    Cleanup();
}

// A request that is still open counts as no consent. Once no request is required, every status
// except Denied counts as consent.
bool PlaytestManager::HasConsent() const {
    return !services.Consent.IsConsentRequestRequired() &&
           services.Consent.ConsentStatus() != DataCollectionConsentStatus::Denied;
}

// A denial leaves the trigger and hasBegun as they are. If the player consents again, Begin() does
// nothing more, but Start() asks HasConsent() anew and can record again.
void PlaytestManager::HandleConsent(DataCollectionConsentStatus decision) {
    if (decision != DataCollectionConsentStatus::Denied) return Begin();
    CancelUploads();
    Abort("ConsentDenied");  // must come last, because the game may destroy this object now
}

void PlaytestManager::CancelUploads() const {
    for (const auto& one : uploads) {
        if (const auto upload = one.lock()) upload->Cancel();
    }
}

// Called when the tracking status is resolved and after each consent that isn't a denial, in
// either order. The call that finds both conditions met does the work, and hasBegun prevents a
// second round.
void PlaytestManager::Begin() {
    if (!trigger || !isTrackingKnown || hasBegun || !HasConsent()) return;
    hasBegun = true;
    deviceInfo = DeviceInformation(services.DeviceInfo, services.Identification, services.TrackingTransparency);
    LoadExperiments();
    UploadCachedRecordings();
}

Engine::Task<> PlaytestManager::LoadExperiments() {
    const auto experiments = co_await server.Api.GetConfig(deviceInfo);
    // Cleanup() may have run during the request.
    if (!trigger) co_return;
    if (experiments) {
        trigger->AddExperiments(*experiments);
    } else {
        logger.LogWarning("No experiments: " + experiments.error->Message);
    }
}

Engine::Task<> PlaytestManager::UploadCachedRecordings() {
    // Holds the cache itself, because Cleanup() moves the pipeline away while this task may be
    // waiting.
    const std::shared_ptr<CacheManager> cache = pipeline->Cache;
    const CacheManager::Recordings recordings = co_await cache->TryGetCachedRecordings();
    for (const std::shared_ptr<ExperimentMetadata>& recording : recordings) {
        // Checked again for each recording, because the consent may be withdrawn or the platform
        // ended during the previous upload.
        if (hasEnded || !HasConsent()) co_return;
        if (!MayUpload(*recording)) continue;
        // Keep the player's id, because the recording may be another player's.
        const std::string player = std::exchange(recording->DeviceInfo, deviceInfo).PlayerId;
        // An empty id means that none was stored. The id in the current deviceInfo then remains.
        if (!player.empty()) recording->DeviceInfo.PlayerId = player;
        co_await MakeUploader(recording, cache)->UploadDataAsync();
    }
}

// The current members are set after everything that can throw. A failed start therefore leaves
// currentRecording null, and a later trigger can try again.
void PlaytestManager::Start(const RawActiveExperiment& experiment, const std::string& eventName) {
    if (currentRecording) return;  // its last pictures are still being processed
    if (!HasConsent()) return trigger->ClearOngoingExperiment();
    try {
        const auto metadata = std::make_shared<ExperimentMetadata>(experiment);
        deviceInfo.PlayerId = services.Identification.Player().AccountId();  // another player may have logged in
        metadata->DeviceInfo = deviceInfo;
        const auto recording = std::make_shared<ExperimentRecorder>(metadata, *pipeline);
        recording->OnComplete.Add([this](ExperimentResult result) { OnCompleteRecording(result); });
        recording->StartRecording();
        // Must follow StartRecording(), because the state isn't saved unless the recording's
        // folder exists.
        pipeline->Cache->SaveExperimentState(*metadata);  // in case the game is terminated
        currentMetadata = metadata;
        currentRecording = recording;
    } catch (const std::exception& error) {
        logger.LogWarning("Can't record the experiment " + experiment.Id + ": " + error.what());
        return trigger->ClearOngoingExperiment();
    }
    // Made at the start, so that OnCompleteRecording() and Cleanup() have an uploader however the
    // recording ends.
    currentUpload = MakeUploader(currentMetadata, pipeline->Cache);
    SendEvent("Playtest:RecordingStarted", {{"event_name", eventName}});
    OnStart();
}

// Leaves currentRecording set. It is emptied in OnCompleteRecording(), and until then Start()
// refuses new recordings.
void PlaytestManager::Stop(const std::string& eventName) {
    if (!currentRecording) return;
    currentRecording->StopRecording();
    SendEvent("Playtest:RecordingStopped", {{"event_name", eventName}});
    OnStop();
}

void PlaytestManager::Abort(const std::string& eventName) {
    if (!currentRecording) return;
    currentRecording->AbortRecording();
    SendEvent("Playtest:RecordingAborted", {{"event_name", eventName}});
    OnAbort();
}

void PlaytestManager::AppBackground() {
    if (!currentRecording) return;
    // Start() sets currentMetadata before currentRecording, so it is never null here.
    if (currentMetadata->DiscardOnBackground) {
        Abort(EnteredBackground);
    } else {
        Stop(EnteredBackground);
    }
}

void PlaytestManager::OnCompleteRecording(ExperimentResult result) {
    if (trigger) trigger->ClearOngoingExperiment();
    // The move empties currentRecording, which lets Start() accept the next experiment.
    lastRecording = std::move(currentRecording);
    // Save the state even if the recording was discarded, because the service must be informed of that.
    pipeline->Cache->SaveExperimentState(*currentMetadata);
    if (result != ExperimentResult::Completed) return currentUpload->FinishUpload();
    // If either check fails, the files and the saved state stay in the cache for
    // UploadCachedRecordings() at a later start. Consent is tested first, because MayUpload()
    // sends an event when it refuses.
    if (HasConsent() && MayUpload(*currentMetadata)) currentUpload->UploadDataAsync();
}

void PlaytestManager::Cleanup() {
    if (!trigger) return;
    // Comes first, so that the steps below can't cause another call through these subscriptions.
    subscriptions.End();
    if (currentRecording) currentRecording->FinishProcessing();
    // Read after FinishProcessing(): if that completes a stopped recording, OnCompleteRecording()
    // has emptied currentRecording, and nothing is left to abort.
    const bool isAborted = currentRecording != nullptr;
    if (isAborted) currentRecording->AbortRecording();
    if (currentUpload) currentUpload->FinishUpload();
    trigger.reset();
    // Destroy these in the next frame, because one of them may have called this function.
    Engine::World::Current().Post([ended = std::pair(std::move(pipeline), std::move(lastRecording))] {});
    if (isAborted) OnAbort();  // must come last, because the game may destroy this object now
}

/// Returns whether the recording may be uploaded now. Data over a mobile network may cost the player money.
bool PlaytestManager::MayUpload(const ExperimentMetadata& metadata) const {
    const Engine::NetworkKind network = Engine::MachineInfo::Network();
    if (metadata.UploadWithoutWiFi || network == Engine::NetworkKind::Local) return true;
    // UploadWithoutWiFi is always false here, hence the fixed text.
    SendEvent("Playtest:RecordingNotUploaded",
              {{"InternetReachability", std::string(Engine::EnumName(network))}, {"UploadWithoutWiFi", "False"}});
    return false;
}

// The list holds weak pointers, so the caller must keep the result alive during the upload.
// Expired entries are removed here, or the list would grow with each recording.
std::shared_ptr<ExperimentUploader> PlaytestManager::MakeUploader(std::shared_ptr<ExperimentMetadata> metadata,
                                                                  std::shared_ptr<CacheManager> cache) {
    const auto upload = ExperimentUploader::Make(std::move(metadata), server, std::move(cache), logger);
    std::erase_if(uploads, [](const auto& one) { return one.expired(); });
    uploads.push_back(upload);
    return upload;
}

void PlaytestManager::SendEvent(const std::string& name, const AnalyticsParameters& parameters) const {
    AnalyticsParameters all;
    if (currentMetadata) {
        all = {{"experiment_id", currentMetadata->ExperimentId}, {"recording_id", currentMetadata->RecordingId}};
    }
    // Added last, so that a given parameter replaces an id with the same key.
    for (const auto& [key, value] : parameters) all[key] = value;
    services.Analytics->SendEvent(name, all, false);
}

}  // namespace Harrowen::Platform::Playtest
