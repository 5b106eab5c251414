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

/// Camera that shows the player's target close up. There is one in each match that is displayed.
class PictureInPictureCameraComponent final : public GameComponent<PictureInPictureCameraComponent> {
public:
    Engine::Entity* Anchor() const { return anchor.Get(); }
    /// Attaches the camera to this entity. Null switches it off.
    void SetAnchor(Engine::Entity* value);
    Engine::Camera* Camera() const { return camera.Get(); }
    void Describe(Engine::Fields& fields) override { fields("camera", camera); }
    void OnLateFrame() override;

private:
    Engine::Ref<Engine::Camera> camera;
    Engine::Ref<Engine::Entity> anchor;
    bool isNew = false;
};

/// Arrow that shows the direction in which an object flies, relative to the viewer.
class DirectionArrowView final : public Engine::Component {
public:
    /// Entity of the viewer. The arrow shows directions relative to it.
    Engine::Ref<Engine::Entity> reference;
    void DirectionUpdate(Engine::Vector3 direction);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::RectTransform> arrow, axis;
    float arrowMinSize = 18, arrowMaxSize = 44;
};

/// Inset picture of the target, with its name, speed and direction.
class PictureInPictureView final : public RegularView {
public:
    PictureInPictureView() { fadesIn = touchable = false; }
    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }

    void Setup(Engine::Entity& reference, const std::string& targetAircraftName, TargetableComponent& target,
               bool showPhysicsUI);
    /// Stops showing the target's speed and direction.
    void Unset() { targetPhysicsComponent = nullptr; }
    bool Showing() const { return insetGroup && insetGroup->Owner().ActiveInHierarchy(); }
    void Show();
    Engine::Task<> Hide();
    /// Shows the camera's picture. If the camera has no render target yet, creates one.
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

/// Shows the target that the player has locked on to, or that one of their missiles follows.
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
    /// Checks whether the target should still be shown.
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
    /// Subscriptions to missiles that the player has fired. There are few, since the match reuses missiles.
    std::unordered_map<const MissileComponent*, Engine::Subscriptions> missileEvents;
};

}  // namespace Stratolance::Match
