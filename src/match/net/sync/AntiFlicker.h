#pragma once

#include "engine/world/Entity.h"

namespace SyncKit {

/// Hides the jump when a synchronised object is corrected: its displayed model stays where it was and then glides to
/// the object's true place.
class AntiFlicker : public Engine::Component {
public:
    /// Where the model is shown.
    Engine::Vector3 SmoothPosition() const;
    Engine::Quaternion SmoothRotation() const { return offsetRotate * Owner().Rotation(); }

    /// Just before a correction.
    void SuppressFlicker();
    /// Just after it.
    void EncloseFlicker();

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnFixedStep() override;
    void OnFrame() override;

private:
    Engine::Ref<Engine::Entity> model;
    /// What is left of the offsets after a fixed step.
    float translateSmoothing = 0.95f;
    float rotateSmoothing = 0.95f;
    /// A longer way is not hidden.
    float maxTranslationOffset = 3;

    Engine::Vector3 snapshotPosition;
    Engine::Quaternion snapshotRotation;
    bool snapshot = false;
    /// The last correction's, the one's before, and those of all earlier ones.
    Engine::Vector3 offsetTranslate, offsetTranslate2nd, offsetTranslate3rd;
    Engine::Quaternion offsetRotate;
};

}  // namespace SyncKit
