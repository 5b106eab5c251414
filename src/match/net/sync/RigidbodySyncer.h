#pragma once

#include "engine/physics/RigidBody.h"
#include "match/net/sync/AutoSyncer.h"

namespace SyncKit {

/// Shares the movement of a rigid body, at first the one beside it.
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
    /// Moves the body on by the time that its state was under way.
    bool extrapolatedPrediction = false;
};

}  // namespace SyncKit
