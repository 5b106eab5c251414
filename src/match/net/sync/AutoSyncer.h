#pragma once

#include "match/net/sync/AntiFlicker.h"
#include "match/net/sync/CustomVectorCompression.h"
#include "match/net/sync/SyncBehaviour.h"

namespace SyncKit {

/// Sends its owner's state by itself: while it changes often to those nearby and now and then to all, once it rests a
/// last time to all, and from then on rarely.
class AutoSyncer : public SyncBehaviour {
public:
    /// In the object's own world: seconds since the state was sent.
    Engine::Event<float> onReceivedSync;

    void StartAutoSync();
    void StopAutoSync();

    void Describe(Engine::Fields& fields) override;
    void OnReceivedSync(float delay) override;
    void OnFrame() override;

protected:
    /// Before received state is put in place.
    void BeginCorrection(Scheme& scheme);

private:
    bool HasChanges();
    void AutoSyncCall();

    float autoSyncInterval = 0.1f;  // seconds
    float autoSyncRadius = 15;
    int autoSyncSkip = 5;  // every so many changes, one goes to everybody
    Engine::Ref<AntiFlicker> antiFlicker;

    std::optional<double> nextCall;
    uint32_t autosyncCount = 0;
    std::optional<std::string> lastState;
    bool stableState = false;
};

/// Shares the place, and if wanted the scale, of its entity.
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
