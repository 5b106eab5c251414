#pragma once

#include <optional>

#include "engine/base/Curve.h"
#include "engine/render/Camera.h"
#include "screens/hangar/scene/HangarJet.h"
#include "screens/hangar/scene/TouchDrag.h"

namespace Stratolance {

/// The camera settings that a view determines.
struct Viewpoint {
    /// Position of the camera, in world space.
    Engine::Vector3 position;
    Engine::Quaternion rotation;
    /// Vertical angle in degrees.
    float fieldOfView = 60;
    float nearPlane = 0.3f;

    static Viewpoint Of(const Engine::Camera& camera);
    void ApplyTo(Engine::Camera& camera) const;
    /// Moves the camera so that everything it sees appears shifted by `offset`, in camera space.
    Viewpoint WithPictureShifted(Engine::Vector3 offset) const;
};
/// The signs of the two quaternions determine which way the camera turns: the shorter one if their dot product is
/// positive.
Viewpoint Lerp(const Viewpoint& a, const Viewpoint& b, float t);

/// One view of the hangar. CameraFocusManager enables one at a time, which then drives the camera.
class IFocusableCamera {
public:
    virtual ~IFocusableCamera() = default;
    /// Returns by how much the picture is shifted, in camera space.
    virtual Engine::Vector3 Offset() const { return {}; }
    virtual float NearClipPlane() const = 0;
    /// True while the camera flies back to this view. The player can't turn it until it has arrived.
    bool Transitioning = false;
};

/// Base class of all views. An enabled view keeps the camera at Goal(), or moves it there. All views must be on the
/// camera's entity.
class MovableCamera : public Engine::Component, public IFocusableCamera {
public:
    float nearPlane = 1.25f;
    /// Seconds that a move takes.
    float delta = 0.6f;
    Engine::Curve animationCurve = Engine::Curve::EaseInOut();
    Engine::Vector3 camOffset;
    /// The aircraft on display. The view moves back if it is long. May be null.
    Engine::Ref<HangarJet> jet;

    /// Starts a move from what the player sees now to Goal(), which may change on the way. Replaces a move that is
    /// still running.
    void MoveCamera(float seconds);

    Engine::Vector3 Offset() const override { return camOffset; }
    float NearClipPlane() const override { return nearPlane; }
    void Describe(Engine::Fields& fields) override;
    void OnCreate() override { cameraObject = Get<Engine::Camera>(); }
    void OnEnable() override { knowsJet = false; }
    void OnDisable() override { move.reset(); }
    void OnLateFrame() override;

protected:
    /// Returns the viewpoint that this view wants now. Called every frame.
    virtual Viewpoint Goal() const = 0;
    /// Returns the viewpoint of an object in the scene, shifted by Offset(). If `place` is null, the camera stays
    /// where it is.
    Viewpoint SeenFrom(const Engine::Ref<Engine::Entity>& place, float fieldOfView) const;

    Engine::Ref<Engine::Camera> cameraObject;
    /// Metres by which the aircraft is longer than those for which the views were designed. Eases to a new value if the
    /// aircraft changes.
    float jetLongerBy = 0;

private:
    struct Move {
        Viewpoint from;
        /// Rotation of the goal in the last frame.
        Engine::Quaternion goal;
        float duration = 0, time = 0;
        /// True if the camera moves around the aircraft. Decided in the first frame.
        std::optional<bool> isAround;
    };

    /// Returns the viewpoint after that share of the current move. If the aircraft is in view at both ends, it stays in
    /// view: the straight way could lead through it.
    Viewpoint OnTheWay(const Viewpoint& goal, float share);
    void FollowJet();

    std::optional<Move> move;
    bool knowsJet = false;
};

/// Orbits a target, within limits of height and distance.
class OrbitableCamera : public MovableCamera {
public:
    float distanceMin = 1, distanceMax = 5;
    float yMinLimit = 10, yMaxLimit = 45, yMinOffset = 0;
    /// How quickly the camera follows the input. Higher values follow faster.
    float drag = 4;
    /// If true, the camera is farther away the higher it is.
    bool zoom = true;
    Engine::Vector3 posOffset, visualOffset;

    void SetTarget(Engine::Entity& newTarget);
    /// Takes over the target and the current direction of another camera.
    void CopyOrbitableParams(const OrbitableCamera& other);

    Engine::Vector3 Offset() const override { return visualOffset; }
    void Describe(Engine::Fields& fields) override;
    void OnLateFrame() override;

protected:
    Viewpoint Goal() const override;
    /// Returns the field of view that the player has chosen, in degrees.
    virtual float Fov() const { return cameraObject->fieldOfView; }
    /// Returns how many metres to add to the camera's distance from the target.
    virtual float StepBack() const { return 0; }
    float ClampPitch(float pitch) const;
    void SetOrbit(float yaw, float pitch);

    float targetPitch = 0, targetYaw = 0, currentPitch = 0, currentYaw = 0;

private:
    Engine::Ref<Engine::Entity> target;
};

/// Lets the player look around the aircraft with finger, mouse or stick. Turns by itself if they don't for a while.
class HangarCamera : public OrbitableCamera {
public:
    float initialCamRotation = 240, initialCamHeight = 12.6f;
    Engine::Ref<TouchDrag> touchDrag;
    Engine::Ref<Engine::Entity> cameraTarget;
    float fovMin = 30, fovMax = 45, deltaTimeToTransition = 0.8f;
    bool allowAutoOrbit = true;
    float autoOrbitDelay = 8;

    float Fov() const override { return fov; }
    /// Zooms out smoothly to the widest field of view.
    void ResetFov();
    /// Shifts the picture smoothly, to make room on the screen for a panel beside the aircraft.
    void ChangeVisualState(Engine::Vector3 to);

    void Describe(Engine::Fields& fields) override;
    void OnStart() override;
    void OnLateFrame() override;

protected:
    /// Moves the camera closer if the hall's wall is in the way. A wider field of view then shows as much as before.
    Viewpoint Goal() const override;
    float StepBack() const override;
    /// Returns the direction of the held keys that turn the view. By default, none do, because the arrow keys select
    /// buttons.
    virtual Engine::Vector2 HeldKeys() const { return {}; }

    float fov = 45;

private:
    void Pinch(const TouchDrag::Finger& first, const TouchDrag::Finger& second);
    /// Zooms by steps of the mouse wheel. Positive steps zoom in.
    void Zoom(float steps);
    void Turn(Engine::Vector2 delta);
    void FollowPlayer();
    Engine::Routine EaseFov();
    Engine::Routine EaseOffset(Engine::Vector3 to);

    float idleTimer = 0;
    Engine::RoutineHandle fovChange, offsetChange;
};

/// A HangarCamera for pictures that the player shares. Starts with what the hangar's own camera shows.
class ScreenshotCamera final : public HangarCamera {
public:
    void GoOnFrom(const HangarCamera& other);

    void OnStart() override {}

private:
    Engine::Vector2 HeldKeys() const override;
};

/// Shows the part of the aircraft that the player wants to upgrade.
class UpgradeCamera final : public MovableCamera {
public:
    /// Shift that is added to the offset on narrow screens, where the panels leave less room: in full at 16:9, not at
    /// all from 20:9.
    Engine::Vector3 narrowOffset;
    float fov = 42;

    void Describe(Engine::Fields& fields) override;
    Engine::Vector3 Offset() const override;
    /// Moves the camera to a part of the aircraft: "Cockpit", "Wings" and so on, like the names of the view positions
    /// in the scene.
    void SetPartView(const std::string& partName);

private:
    Viewpoint Goal() const override { return SeenFrom(part, fov); }

    Engine::Ref<Engine::Entity> part, currentExtraPart;
};

/// Shows the aircraft from where decals or paint are best visible.
class CustomizationsCamera final : public MovableCamera {
public:
    Engine::Ref<Engine::Entity> targetDecals, targetPaintJobs;
    /// Used in languages that are read from right to left, where the panel is on the right.
    Engine::Ref<Engine::Entity> decalsBesideRightPanel, paintJobsBesideRightPanel;
    float fov = 40;

    Engine::Vector3 Offset() const override;
    void SetupCameraDecal() { Show(targetDecals, decalsBesideRightPanel); }
    void SetupCameraPaintJob() { Show(targetPaintJobs, paintJobsBesideRightPanel); }
    void Describe(Engine::Fields& fields) override;

private:
    void Show(const Engine::Ref<Engine::Entity>& besideLeftPanel, const Engine::Ref<Engine::Entity>& besideRightPanel);
    Viewpoint Goal() const override { return SeenFrom(target, fov); }

    Engine::Ref<Engine::Entity> target;
};

/// Shows the shelf with the player's lootboxes. Its visible width is the same on wide and narrow screens.
class LootboxInventoryCamera final : public MovableCamera {
public:
    Engine::Ref<Engine::Entity> target;
    float fieldOfViewMultiplier = 55;

    float FieldOfView() const { return fieldOfViewMultiplier / cameraObject->Aspect(); }
    void Describe(Engine::Fields& fields) override;

private:
    Viewpoint Goal() const override { return SeenFrom(target, FieldOfView()); }
};

}  // namespace Stratolance
