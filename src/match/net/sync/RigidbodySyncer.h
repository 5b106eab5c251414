#pragma once

#include "engine/physics/RigidBody.h"
#include "match/net/sync/AutoSyncer.h"

namespace SyncKit {

/// Synchronises the movement of a rigid body, by default the one on the same entity.
class RigidbodySyncer : public AutoSyncer {
public:
    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnStartOnline() override;
    void OnSerialize(Scheme& scheme, bool isSpawning, uint64_t syncerId, std::optional<SyncFilter>& filter) override;
    void OnReceivedSync(float delay) override;

private:
    void Extrapolate(float delay);

    bool periodicPositionSync = true, periodicRotationSync = true, periodicVelocitySync = true,
         periodicAngularVelocitySync = true;
    std::optional<CustomVectorCompression> positionCompression, rotationCompression, velocityCompresion,
        angularVelocityCompresion;
    Engine::Ref<Engine::RigidBody> rigidbody;
    /// If true, received state is moved forward by the time since it was sent.
    bool extrapolatedPrediction = false;
};

}  // namespace SyncKit
