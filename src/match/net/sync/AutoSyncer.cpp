/*
 * Decides at a fixed pace whether an object's state is sent, and to whom. OnFrame watches the
 * clock and AutoSyncCall picks the receivers, after HasChanges has compared the serialized state
 * with that of the previous call. TransformSyncer supplies the state, and its OnSerialize serves
 * for sending, receiving and comparing alike. Received state passes through BeginCorrection, the
 * setters and then OnReceivedSync, so that the AntiFlicker can hide the jump.
 */
#include "match/net/sync/AutoSyncer.h"

#include "engine/world/World.h"
#include "match/net/sync/SyncManager.h"

namespace SyncKit {

const Engine::RegisterComponents<TransformSyncer> registered;

void AutoSyncer::StartAutoSync() {
    StopAutoSync();
    nextCall = GetWorld().Time().Now() + double(autoSyncInterval);
}

void AutoSyncer::StopAutoSync() {
    nextCall.reset();
    lastState.reset();
}

void AutoSyncer::OnFrame() {
    const double now = GetWorld().Time().Now();
    if (!nextCall || now < *nextCall) return;
    // Keeps the rhythm after a small delay but doesn't catch up on missed calls: if 10.0 was due
    // with an interval of 0.1, a frame at 10.03 gives 10.1, and one at 10.5 gives 10.5. This is
    // set before AutoSyncCall, which may clear it.
    nextCall = std::max(now, *nextCall + double(autoSyncInterval));
    AutoSyncCall();
}

bool AutoSyncer::HasChanges() {
    SchemeWriter writer;
    std::optional<SyncFilter> none;
    OnSerialize(writer, false, SyncManager::Current().LocalPeerId(), none);
    // Without an earlier state this is false, so the first call after a start never counts as a
    // change.
    const bool changed = lastState && *lastState != writer.Bytes();
    lastState = writer.ToBinary();
    return changed;
}

void AutoSyncer::AutoSyncCall() {
    // Ends the automatic calls until StartAutoSync is called again.
    if (!IsOwnedByLocalPeer()) return nextCall.reset();
    const uint32_t skip = uint32_t(std::max(1, autoSyncSkip));
    if (HasChanges()) {
        // With a skip of 5, counts 0, 5 and 10 go to all peers.
        if (autosyncCount++ % skip == 0) {
            Sync();
        } else {
            Sync(Unreliable, SyncFilter::Around(Owner().Position(), autoSyncRadius));
        }
        stableState = false;
    } else if (!stableState || autosyncCount++ % (skip * skip) == 0) {
        stableState = true;
        Sync();
    }
}

void AutoSyncer::BeginCorrection(Scheme& scheme) {
    if (scheme.IsReading() && antiFlicker) antiFlicker->SuppressFlicker();
}

void AutoSyncer::OnReceivedSync(float delay) {
    if (antiFlicker) antiFlicker->EncloseFlicker();
    onReceivedSync(delay);
}

void AutoSyncer::Describe(Engine::Fields& fields) {
    fields("autoSyncInterval", autoSyncInterval)("autoSyncRadius", autoSyncRadius)("autoSyncSkip", autoSyncSkip)(
        "antiFlicker", antiFlicker);
}

// Transforms

void TransformSyncer::OnStartOnline() {
    if (periodicPositionSync || periodicRotationSync || periodicScaleSync) StartAutoSync();
}

void TransformSyncer::OnSerialize(Scheme& scheme, bool isSpawning, uint64_t, std::optional<SyncFilter>&) {
    BeginCorrection(scheme);
    Engine::Entity& entity = Owner();
    // No flags are written for the parts that follow, so both sides need the same periodic
    // settings, or the reader would take one part's bytes for another's.
    if (isSpawning || periodicPositionSync) {
        Engine::Vector3 position = entity.Position();
        Process(positionCompression, scheme, position);
        if (scheme.IsReading()) entity.SetPosition(position);
    }
    if (isSpawning || periodicRotationSync) {
        Engine::Quaternion rotation = entity.Rotation();
        Process(rotationCompression, scheme, rotation);
        if (scheme.IsReading()) entity.SetRotation(rotation);
    }
    if (isSpawning || periodicScaleSync) {
        Engine::Vector3 scale = entity.LocalScale();
        Process(scaleCompression, scheme, scale);
        if (scheme.IsReading()) entity.SetLocalScale(scale);
    }
}

void TransformSyncer::Describe(Engine::Fields& fields) {
    AutoSyncer::Describe(fields);
    fields("periodicPositionSync", periodicPositionSync)("periodicRotationSync", periodicRotationSync)(
        "periodicScaleSync", periodicScaleSync)("positionCompression", positionCompression)(
        "rotationCompression", rotationCompression)("scaleCompression", scaleCompression);
}

}  // namespace SyncKit
