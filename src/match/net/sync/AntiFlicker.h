#pragma once

#include "engine/world/Entity.h"

namespace SyncKit {

/// Hides the jump when a synchronised object is corrected: its visible model stays in place, then glides to the
/// object's true position.
class AntiFlicker : public Engine::Component {
public:
    /// Returns the position at which the model is shown.
    Engine::Vector3 SmoothPosition() const;
    Engine::Quaternion SmoothRotation() const { return offsetRotate * Owner().Rotation(); }

    /// Remembers where the model is shown. Call it just before a correction.
    void SuppressFlicker();
    /// Starts to hide the correction. Call it just after the correction.
    void EncloseFlicker();

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnFixedStep() override;
    void OnFrame() override;

private:
    Engine::Ref<Engine::Entity> model;
    /// Fraction of an offset that remains after each fixed step.
    float translateSmoothing = 0.95f;
    float rotateSmoothing = 0.95f;
    /// Corrections over a longer distance are visible at once.
    float maxTranslationOffset = 3;

    Engine::Vector3 snapshotPosition;
    Engine::Quaternion snapshotRotation;
    bool snapshot = false;
    /// Remaining offsets of the last correction, of the one before it, and of all earlier ones together.
    Engine::Vector3 offsetTranslate, offsetTranslate2nd, offsetTranslate3rd;
    Engine::Quaternion offsetRotate;
};

}  // namespace SyncKit
