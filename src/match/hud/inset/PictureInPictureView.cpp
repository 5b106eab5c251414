/*
 * Shows one target at a time in a small picture, drawn into a texture by a second camera that
 * follows the target's anchor. The controller listens to locks, shots, misses and destructions,
 * and ShouldShowTarget decides whether a target qualifies. TryShowTarget then connects camera and
 * view, and Hide fades the view out before releasing both. While targetShown is set, other targets
 * have to wait.
 */
#include "match/hud/inset/PictureInPictureView.h"

#include "core/preferences/Settings.h"
#include "data/RemoteConfigCollection.h"
#include "data/match/PictureInPictureData.h"
#include "engine/render/Camera.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/Texture.h"
#include "match/hud/units/UnitUtils.h"
#include "match/jets/state/PhysicsComponent.h"

namespace Stratolance::Match {

using Engine::Vector3;

namespace {
const Engine::RegisterComponents<PictureInPictureCameraComponent, DirectionArrowView, PictureInPictureView> registered;
constexpr float Shortest = 0.00001f;
}  // namespace

// The camera and the arrow

void PictureInPictureCameraComponent::SetAnchor(Engine::Entity* value) {
    anchor = value;
    // Targets are locked after this component's OnLateFrame, but the picture is drawn in the same frame.
    if (value) Owner().SetPlace(value->Position(), value->Rotation());
    camera->SetEnabled(value != nullptr);
    // isNew keeps the next OnLateFrame from skipping. An anchor set after this frame's OnLateFrame
    // is drawn in this frame and the next, skipped in the third and drawn again in the fourth.
    camera->drawsAlone = isNew = true;
}

void PictureInPictureCameraComponent::OnLateFrame() {
    if (!anchor) return;
    Owner().SetPlace(anchor->Position(), anchor->Rotation());
    // Renders every other frame, which is smooth enough for a small picture and halves its cost.
    camera->drawsAlone = std::exchange(isNew, false) || !camera->drawsAlone;
}

void DirectionArrowView::Describe(Engine::Fields& fields) {
    fields("arrow", arrow)("axis", axis)("arrowMinSize", arrowMinSize)("arrowMaxSize", arrowMaxSize);
}

void DirectionArrowView::DirectionUpdate(Vector3 direction) {
    if (!reference) return;
    const Vector3 way = Normalized(direction), forward = reference->Forward();
    // What remains after taking away the part along forward. Its length is the sine of the angle
    // between flight and view: 30 degrees gives 0.5, so with the default sizes of 18 and 44 the
    // arrow becomes 31 by 31.
    const Vector3 across = way - forward * Dot(way, forward);
    const float share = Length(across);
    // Straight along the view there is no sideways direction to measure an angle to, so axis keeps
    // its last rotation.
    if (share < Shortest) return arrow->SetSize({arrowMaxSize, arrowMinSize});
    // Measured from the viewer's own up, so the arrow also turns when the viewer rolls.
    axis->Owner().SetLocalRotation(
        Engine::Quaternion::AngleAxis(Engine::SignedAngle(reference->Up(), across, forward), Vector3::Forward));
    // Long and narrow for a target flying across the view, short and wide for one flying along it
    arrow->SetSize(
        {Engine::Lerp(arrowMinSize, arrowMaxSize, 1 - share), Engine::Lerp(arrowMinSize, arrowMaxSize, share)});
}

// PictureInPictureView

void PictureInPictureView::Describe(Engine::Fields& fields) {
    fields("insetGroup", insetGroup)("picture", picture)("planeModelName", planeModelName)("speedText", speedText);
    fields("directionArrowView", directionArrowView)("speedUpdateInterval", speedUpdateInterval)("hideDelay",
                                                                                                 hideDelay);
}

void PictureInPictureView::Setup(Engine::Entity& reference, const std::string& targetAircraftName,
                                 TargetableComponent& target, bool showPhysics) {
    directionArrowView->reference = &reference;
    planeModelName->SetText(targetAircraftName);
    targetPhysicsComponent = target.physicsComponent.Get();
    showPhysicsUI = showPhysics;
    // OnFixedStep adds its step to this and so passes the interval at once. reference must be set
    // by then, or the arrow isn't updated.
    elapsed = speedUpdateInterval;
    OnFixedStep();  // shows speed and direction from the first frame
}

void PictureInPictureView::SetPicture(Engine::Camera& camera) {
    if (!camera.target) {
        // Renders at about one and a half times the size on the screen.
        constexpr float ShareOfHeight = 0.27f, Aspect = 272.0f / 196;
        const float height = ShareOfHeight * float(Engine::GraphicsDevice::Current().Display().height);
        Engine::TextureOptions options;
        // A display height of 1080 gives 291.6 and a texture of 403 by 291. A height of 2160 would
        // give 583.2, which is held at 400, so the texture is 555 by 400.
        options.height = int(Engine::Clamp(height, 150.0f, 400.0f));
        options.width = int(float(options.height) * Aspect);
        options.format = Engine::TextureFormat::Rgba8;
        options.target = true;
        camera.target = Engine::Texture::Create(options);
    }
    picture->SetTexture(camera.target);
}

void PictureInPictureView::Show() {
    // A fade-out still running would go on lowering the alpha set below.
    fading.Kill();
    insetGroup->SetAlpha(1);
    insetGroup->Owner().SetActive(true);
}

// With the default hideDelay the fade ends 0.8 seconds after the call. insetGroup stays active
// until then, so Showing() remains true and TryShowTarget turns new targets down.
Engine::Task<> PictureInPictureView::Hide() {
    constexpr float Seconds = 0.5f;
    fading = Engine::Fade(*insetGroup, 0, Seconds);
    fading.SetEase(Engine::Ease::InCubic).SetDelay(hideDelay).OnComplete([group = insetGroup] {
        if (group) group->Owner().SetActive(false);
    });
    return fading.Finished();
}

void PictureInPictureView::OnFixedStep() {
    if (!targetPhysicsComponent || !showPhysicsUI) {
        if (!speedText->GetText().empty()) speedText->SetText("");
        elapsed = 0;
        return;
    }
    elapsed += GetWorld().Time().FixedDelta();
    if (elapsed > speedUpdateInterval) {
        elapsed = 0;
        speedText->SetText(UnitUtils::FormatSpeed(Settings::DistanceUnit, targetPhysicsComponent->velocity));
    }
    // The arrow follows the target's Forward(), not its velocity, and is updated on every step,
    // not just when the speed is.
    directionArrowView->DirectionUpdate(targetPhysicsComponent->Owner().Forward());
}

// PictureInPictureViewController

PictureInPictureViewController::PictureInPictureViewController(PictureInPictureCameraComponent& camera,
                                                               TargetComponent& target, JetMissileSystem& missiles,
                                                               HealthComponent& health, RemoteConfigCollection& configs,
                                                               bool showPhysics)
    : pipCamera(&camera),
      targetComponent(&target),
      missileSystem(&missiles),
      healthComponent(&health),
      enabled(configs.PictureInPicture().Enabled()),
      showPhysicsUI(showPhysics) {
    view->SetPicture(*camera.Camera());
}

void PictureInPictureViewController::Present() {
    // Targets are picked only in response to the events below, so without the subscriptions no
    // picture appears.
    if (!enabled) return;
    subscriptions += healthComponent->OnDestroyed.Subscribe([this](const DamageSource*) { Hide(); });
    subscriptions += targetComponent->Locked.Subscribe([this](TargetableComponent* target) { TryShowTarget(target); });
    subscriptions += targetComponent->LockLost.Subscribe([this] { Update(); });
    subscriptions += missileSystem->OnShot.Subscribe([this](MissileComponent& missile, int32_t) {
        TryShowTarget(missile.Target());
        Engine::Subscriptions& events = missileEvents[&missile];
        // A reused missile still has the handlers of its earlier shot, and without this they would
        // pile up.
        events.Clear();
        events += missile.OnExplosionFinished.Subscribe([this] { Update(); });
        events += missile.OnMissed.Subscribe([this](TargetableComponent*, bool) { Update(); });
    });
}

void PictureInPictureViewController::Dismiss() {
    missileEvents.clear();
    SetTarget(nullptr);
}

bool PictureInPictureViewController::ShouldShowTarget(TargetableComponent* target) const {
    if (!target || !target->pictureInPictureAnchor) return false;
    if (targetComponent->CurrentTarget() == target && targetComponent->LockedIn()) return true;
    // A lock can end while a missile is still on its way, so a target also qualifies while it is
    // followed by a missile whose shooter is missileSystem's owner.
    auto missiles = target->TargetingMissiles();
    return std::any_of(missiles.begin(), missiles.end(), [this](const MissileComponent* missile) {
        return missile->shooter.Get() == &missileSystem->Owner();
    });
}

void PictureInPictureViewController::TryShowTarget(TargetableComponent* target) {
    if (targetShown || !ShouldShowTarget(target) || !view || view->Showing()) return;
    SetTarget(target);
    const NameComponent* name = target->nameComponent.Get();
    view->Setup(targetComponent->Owner(), name ? name->aircraftName : "", *target, showPhysicsUI);
    view->Show();
}

void PictureInPictureViewController::SetTarget(TargetableComponent* target) {
    // Drops the previous target's subscription first, so that its destruction can't hide the
    // picture of the next one.
    targetDestroyed.Reset();
    targetShown = target;
    if (pipCamera) pipCamera->SetAnchor(target ? target->pictureInPictureAnchor.Get() : nullptr);
    if (!target || !target->healthComponent) return;
    targetDestroyed = target->healthComponent->OnDestroyed.Subscribe([this](const DamageSource*) { HideAndLookOn(); });
}

Engine::Task<> PictureInPictureViewController::Hide() {
    // A second call would end later and remove the next target's picture.
    if (std::exchange(hiding, true)) co_return;
    if (view && view->Showing()) {
        co_await view->Hide();
    }
    hiding = false;
    // Done after the fade, so that speed, arrow and camera keep following the target while they
    // are visible.
    if (view) view->Unset();
    SetTarget(nullptr);
}

Engine::Task<> PictureInPictureViewController::HideAndLookOn() {
    co_await Hide();
    // Picks up a lock gained during the fade, which TryShowTarget turned down at the time. If
    // another Hide is still running, targetShown is set and this does nothing.
    if (targetComponent) TryShowTarget(targetComponent->CurrentTarget());
}

void PictureInPictureViewController::Update() {
    // If the lock is lost but a missile still follows the target, the target qualifies, and
    // TryShowTarget leaves the picture as it is.
    if (targetShown && !ShouldShowTarget(targetShown.Get())) {
        HideAndLookOn();
    } else if (targetComponent) {
        TryShowTarget(targetComponent->CurrentTarget());
    }
}

}  // namespace Stratolance::Match
