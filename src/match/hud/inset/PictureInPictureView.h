#pragma once

#include <unordered_map>

#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Tween.h"
#include "engine/ui/text/Text.h"
#include "match/jets/state/TargetComponent.h"
#include "match/jets/weapons/JetMissileSystem.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/ViewController.h"

namespace Engine {
class Camera;
}
namespace Stratolance {
class RemoteConfigCollection;
}

namespace Stratolance::Match {

/// The camera that looks at the player's target from near by. One in a match that is seen.
class PictureInPictureCameraComponent final : public GameComponent<PictureInPictureCameraComponent> {
public:
    Engine::Entity* Anchor() const { return anchor.Get(); }
    /// It rides on the anchor; null switches it off.
    void SetAnchor(Engine::Entity* value);
    Engine::Camera* Camera() const { return camera.Get(); }
    void Describe(Engine::Fields& fields) override { fields("camera", camera); }
    void OnLateFrame() override;

private:
    Engine::Ref<Engine::Camera> camera;
    Engine::Ref<Engine::Entity> anchor;
    bool isNew = false;
};

/// Which way something flies, as its viewer sees it.
class DirectionArrowView final : public Engine::Component {
public:
    /// The viewer.
    Engine::Ref<Engine::Entity> reference;
    void DirectionUpdate(Engine::Vector3 direction);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::RectTransform> arrow, axis;
    float arrowMinSize = 18, arrowMaxSize = 44;
};

/// A second picture in a corner: the target, with its name, speed and direction.
class PictureInPictureView final : public RegularView {
public:
    PictureInPictureView() { fadesIn = touchable = false; }
    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }

    void Setup(Engine::Entity& reference, const std::string& targetAircraftName, TargetableComponent& target,
               bool showPhysicsUI);
    /// Forgets how the target moves.
    void Unset() { targetPhysicsComponent = nullptr; }
    bool Showing() const { return insetGroup && insetGroup->Owner().ActiveInHierarchy(); }
    void Show();
    Engine::Task<> Hide();
    /// Shows what the camera sees.
    void SetPicture(Engine::Camera& camera);

    void Describe(Engine::Fields& fields) override;
    void OnFixedStep() override;

private:
    Engine::Ref<Engine::CanvasGroup> insetGroup;
    Engine::Ref<Engine::RawImage> picture;
    Engine::Ref<Engine::Text> planeModelName, speedText;
    Engine::Ref<DirectionArrowView> directionArrowView;
    // Seconds
    float speedUpdateInterval = 0.2f, hideDelay = 0.3f;
    bool showPhysicsUI = false;
    Engine::Ref<PhysicsComponent> targetPhysicsComponent;
    float elapsed = 0;
    Engine::Tween fading;
};

/// Shows the target that the player is locked on, or that his missile follows.
class PictureInPictureViewController final : public ViewControllerImplementation<PictureInPictureView> {
public:
    PictureInPictureViewController(PictureInPictureCameraComponent& pipCamera, TargetComponent& target,
                                   JetMissileSystem& missileSystem, HealthComponent& health,
                                   RemoteConfigCollection& configs, bool showPhysicsUI);
    Engine::Task<> Hide();

private:
    void Present() override;
    void Dismiss() override;
    bool ShouldShowTarget(TargetableComponent* target) const;
    void TryShowTarget(TargetableComponent* target);
    void SetTarget(TargetableComponent* target);
    /// Something has changed that decides what is shown.
    void Update();
    Engine::Task<> HideAndLookOn();

    Engine::Ref<PictureInPictureCameraComponent> pipCamera;
    Engine::Ref<TargetComponent> targetComponent;
    Engine::Ref<JetMissileSystem> missileSystem;
    Engine::Ref<HealthComponent> healthComponent;
    bool enabled, showPhysicsUI;
    Engine::Ref<TargetableComponent> targetShown;
    Engine::Subscription targetDestroyed;
    bool hiding = false;
    /// Of the missiles that the player has fired; they are few, and fired again and again.
    std::unordered_map<const MissileComponent*, Engine::Subscriptions> missileEvents;
};

}  // namespace Stratolance::Match
