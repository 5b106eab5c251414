/*
 * Shows a model at its entity's place plus offsets that shrink with each fixed step.
 * SuppressFlicker stores the shown place, the caller moves the entity, and EncloseFlicker turns
 * the difference into offsets. OnFrame then places the model.
 */
#include "match/net/sync/AntiFlicker.h"

namespace SyncKit {

using Engine::Quaternion;
using Engine::Vector3;

const Engine::RegisterComponents<AntiFlicker> registered;

Vector3 AntiFlicker::SmoothPosition() const {
    return Owner().Position() + offsetTranslate + offsetTranslate2nd + offsetTranslate3rd;
}

void AntiFlicker::SuppressFlicker() {
    snapshotPosition = SmoothPosition();
    snapshotRotation = SmoothRotation();
    snapshot = true;
}

void AntiFlicker::EncloseFlicker() {
    if (!std::exchange(snapshot, false)) return;
    const Vector3 correction = snapshotPosition - SmoothPosition();
    // Each offset must move on before its slot is overwritten. The sum grows by exactly the
    // correction, so the shown position equals the snapshot again.
    offsetTranslate3rd += offsetTranslate2nd;
    offsetTranslate2nd = offsetTranslate;
    offsetTranslate = correction;
    offsetRotate = snapshotRotation * Inverse(SmoothRotation()) * offsetRotate;
}

void AntiFlicker::OnEnable() {
    offsetTranslate = {};
    offsetRotate = {};
}

void AntiFlicker::OnFixedStep() {
    const float s = translateSmoothing;
    // Older offsets fade faster: at 0.95, about 0.95, 0.90 and 0.86 of them remain per step.
    offsetTranslate *= s;
    offsetTranslate2nd *= s * s;
    offsetTranslate3rd *= s * s * s;
    offsetRotate = Lerp(Quaternion::Identity, offsetRotate, rotateSmoothing);
}

void AntiFlicker::OnFrame() {
    // Completes a correction that is still open. Without a snapshot this does nothing.
    EncloseFlicker();
    if (Length(offsetTranslate) > maxTranslationOffset) {
        offsetTranslate = {};
        offsetRotate = {};
    }
    if (model) model->SetPlace(SmoothPosition(), SmoothRotation());
}

void AntiFlicker::Describe(Engine::Fields& fields) {
    fields("model", model)("translateSmoothing", translateSmoothing)("rotateSmoothing", rotateSmoothing)(
        "maxTranslationOffset", maxTranslationOffset);
}

}  // namespace SyncKit
