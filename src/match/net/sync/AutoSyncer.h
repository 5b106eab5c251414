#pragma once

#include "match/net/sync/AntiFlicker.h"
#include "match/net/sync/CustomVectorCompression.h"
#include "match/net/sync/SyncBehaviour.h"

namespace SyncKit {

/// Sends its own state automatically. While the state changes, peers nearby get it often, and all peers now and then.
/// When it stops changing, all peers get it once more, and rarely after that.
class AutoSyncer : public SyncBehaviour {
public:
    /// Raised after received state was applied. Passes the seconds since it was sent.
    Engine::Event<float> onReceivedSync;

    void StartAutoSync();
    void StopAutoSync();

    void Describe(Engine::Fields& fields) override;
    void OnReceivedSync(float delay) override;
    void OnFrame() override;

protected:
    /// Prepares the AntiFlicker for a correction. Call it before received state is applied.
    void BeginCorrection(Scheme& scheme);

private:
    /// Returns whether the state has changed since the previous call. Also stores the state for the next call.
    bool HasChanges();
    void AutoSyncCall();

    float autoSyncInterval = 0.1f;  // seconds
    float autoSyncRadius = 15;
    int autoSyncSkip = 5;  // one in this many changes is sent to all peers
    Engine::Ref<AntiFlicker> antiFlicker;

    std::optional<double> nextCall;
    uint32_t autosyncCount = 0;
    std::optional<std::string> lastState;
    bool stableState = false;
};

/// Synchronises the position and rotation of its entity, and optionally the scale.
class TransformSyncer : public AutoSyncer {
public:
    void Describe(Engine::Fields& fields) override;
    void OnStartOnline() override;
    void OnSerialize(Scheme& scheme, bool isSpawning, uint64_t syncerId, std::optional<SyncFilter>& filter) override;

private:
    bool periodicPositionSync = true, periodicRotationSync = true, periodicScaleSync = false;
    std::optional<CustomVectorCompression> positionCompression, rotationCompression, scaleCompression;
};

}  // namespace SyncKit
