/*
 * Places the chase camera behind a jet and adjusts its field of view, blur and cloud cover. Both
 * the match clock's late tick and the drawn frame call Move, and the unsynced flag in the jet's
 * CameraComponent decides which of the two takes effect. Move updates the position first and then
 * the zoom. The swing is kept in that same component, as are the axes that the camera is held by.
 * Once the jet has no lives left, the position comes from the dead cameras instead.
 */
#include "match/jets/player/CameraSystem.h"

#include "core/preferences/Settings.h"
#include "data/RemoteConfigCollection.h"
#include "data/match/JetCameraData.h"
#include "match/jets/flight/PhysicsSystem.h"
#include "match/jets/player/SmoothMotion.h"
#include "match/jets/scene/Easing.h"
#include "match/jets/state/WeaponComponents.h"
#include "match/jets/targeting/JetTargetableSystem.h"

namespace Stratolance::Match {

using Engine::Entity;
using Engine::Vector3;

const Engine::RegisterComponents<CameraSystem> registered;

void CameraSystem::Describe(Engine::Fields& fields) {
    fields("jet", jet)("shown", shown)("followOffset", followOffset)("fovRange", fovRange);
    fields("radialBlurLengthRange", radialBlurLengthRange)("radialBlurSpeedRange", radialBlurSpeedRange);
}

// A magnitude of zero, as in an update with no time passed, gives 0 instead of a division by zero.
float CameraSystem::Normalize(float value, float magnitude) {
    return magnitude > 0 ? Engine::Clamp(value / magnitude, -1.0f, 1.0f) : 0;
}

void CameraSystem::OnCreate() {
    cameraData = &MatchConfigs().PlayerCamera();
    baseFov = camera->fieldOfView;
    HaltPostProcess();
}

void CameraSystem::OnEnable() {
    if (!jet) throw std::logic_error("CameraSystem has no jet");
    // The jet must have the first three components, as they are used without a check. The machine
    // gun may be null.
    watched = {.camera = jet->Get<CameraComponent>(),
               .physics = jet->Get<PhysicsComponent>(),
               .health = jet->healthComponent.Get(),
               .machineGun = jet->Get<MachineGunComponent>()};
    subscriptions +=
        MatchClock().OnLateTick.Subscribe([this](int deltaTick) { Move(true, float(deltaTick) * Clock::DeltaTime); });
    subscriptions += watched->health->OnDestroyed.Subscribe([this](const DamageSource*) { HaltPostProcess(); });
    subscriptions += watched->health->OnRevived.Subscribe([this] { InitializePostProcess(); });
    auto takeOffset = [this] { jetSpecificOffset = jet->GameplayAircraftVisuals()->GetCameraZOffset(); };
    subscriptions += jet->OnInitialized.Subscribe(takeOffset);
    // A jet that is already initialized won't report it again to this new subscriber, so its
    // offset is taken at once.
    if (jet->Initialized()) takeOffset();
}

void CameraSystem::OnStart() {
    auto& motions = ComponentsContainer<SmoothMotion>::ListIterator();
    if (shown && !motions.empty()) motions.front()->Add(Owner(), shown->Owner());
    for (DeadCameraComponent* spot : ComponentsContainer<DeadCameraComponent>::ListIterator()) {
        deadCameraComponents.emplace_back(spot);
    }
}

void CameraSystem::InitializePostProcess() {
    if (!effects) return;
    effects->SetVignette(true);
    if (Settings::RadialBlurOn) effects->SetRadialBlur(true);
}
void CameraSystem::HaltPostProcess() {
    if (!effects) return;
    effects->SetRadialBlur(false);
    effects->SetVignette(false);
}

void CameraSystem::OnLateFrame() {
    Move(false, GetWorld().Time().Delta());
    // Also after the match, when its clock no longer moves this camera out of a cloud.
    if (playerHud && shown && !shown->Enabled()) playerHud->SetBlind(false);
}

// With unsynced false, the tick's call moves the camera and the frame's call returns; with true,
// it is the other way round. Without this check the camera would advance twice for the same time.
void CameraSystem::Move(bool synced, float seconds) {
    if (!jet || watched->camera->unsynced == synced) return;
    UpdatePosition(seconds);
    UpdateZoom(seconds);
}

void CameraSystem::UpdatePosition(float seconds) {
    if (!jet) return;
    if (watched->health->lives < 1) return FollowDeadCameras();
    CameraComponent& held = *watched->camera;
    const Entity& aircraft = jet->Owner();
    const Vector3 nose = aircraft.Forward();

    // Compare the nose's turn since the last update with the turn that swings the camera all the way
    constexpr float FullYaw = 20, FullPitch = 80;  // degrees per second
    // The camera was turned fully to the nose in the last update, so its direction still shows
    // where the nose was then. In an update of 0.025 seconds, full yaw is 20 * 0.025 = 0.5
    // degrees, so a turn of 0.25 degrees gives half the swing.
    const Vector3 forward = Owner().Forward();
    const float pitch = PhysicsSystem::GetAngle(forward, nose, Owner().Right());
    const float yaw = PhysicsSystem::GetAngle(forward, nose, Owner().Up());
    const auto swing = float(Settings::BankingIntensity.Get());
    const Vector3 target{Normalize(yaw, FullYaw * seconds) * swing, Normalize(-pitch, FullPitch * seconds) * swing,
                         -2 * watched->physics->thrust};
    constexpr float Share = 0.025f;  // part of the remaining distance per tick
    // The time is passed in ticks because Share is per tick. It can be a fraction when frames move
    // the camera.
    held.displacement = Lerp(held.displacement, target, ShareAfter(seconds / Clock::DeltaTime, Share));

    const auto rotation = Engine::Quaternion::LookRotation(nose, held.up);
    // With the default offsets, no extra distance, level flight straight ahead and a settled
    // thrust of 1, the camera is 24 + 2 = 26 metres behind the jet and 6 above it.
    const Vector3 behind = aircraft.Position() + held.right * followOffset.x + held.up * followOffset.y +
                           nose * (followOffset.z + jetSpecificOffset) + rotation * held.displacement;
    const Vector3 position = AboveGround(GetWorld(), behind, aircraft.Position());
    Owner().SetPlace(position, rotation);

    if (!playerHud) return;
    auto& clouds = ComponentsContainer<CloudComponent>::ListIterator();
    const bool watches = !shown || shown->Enabled();  // false during cutscenes and while another jet's camera is used
    playerHud->SetBlind(watches && !clouds.empty() && clouds.front()->Contains(position).value_or(false));
}

void CameraSystem::JumpToJet() {
    if (!jet) return;
    // Clears the swing so that it isn't carried over to the new place. The update is called
    // directly, so it works whichever clock drives the camera.
    watched->camera->displacement = {};
    UpdatePosition(Clock::DeltaTime);
}

void CameraSystem::UpdateZoom(float seconds) {
    const PhysicsComponent& physics = *watched->physics;
    // The lower limit of 1 avoids dividing by zero for a jet without a top speed.
    const float speed = Engine::Clamp01(Length(physics.velocity) / std::max(physics.speedMax, 1.0f));
    const JetCameraConfig& config = cameraData->RemoteConfig();
    watched->camera->zoomTimer = config.zoomOutDelay;
    // At half the top speed, a base of 60 and a range of 1.25 give 67.5 degrees. The order of the
    // next lines matters: shooting replaces this value, and a delay of zero or less overrides both
    // and returns to the base.
    float target = Engine::LerpUnclamped(baseFov, baseFov * fovRange, speed);
    if (watched->machineGun && watched->machineGun->shooting) target = config.zoomedInFov;
    if (config.zoomOutDelay <= 0) target = baseFov;
    if (effects) {
        effects->SetRadialBlurStrength(Engine::LerpUnclamped(radialBlurLengthRange.x, radialBlurLengthRange.y, speed),
                                       Engine::LerpUnclamped(radialBlurSpeedRange.x, radialBlurSpeedRange.y, speed));
    }
    // A share outside 0 to 1 would overshoot the target or move away from it.
    const float share = Engine::Clamp01(config.zoomLerpAnimationFactor);
    camera->fieldOfView = Engine::Lerp(camera->fieldOfView, target, ShareAfter(seconds / Clock::DeltaTime, share));
}

void CameraSystem::FollowDeadCameras() {
    if (playerHud) playerHud->SetBlind(false);
    // The index is kept between calls, so the camera stays at one spot until that spot is gone,
    // and then moves on to the next usable one. If none is left, the camera stays where it is.
    for (; deadCameraIndex < deadCameraComponents.size(); ++deadCameraIndex) {
        auto& spot = deadCameraComponents[deadCameraIndex];
        if (!spot || !spot->cameraPosition) continue;
        Owner().SetPlace(spot->cameraPosition->Position(), spot->cameraPosition->Rotation());
        return;
    }
}

}  // namespace Stratolance::Match
