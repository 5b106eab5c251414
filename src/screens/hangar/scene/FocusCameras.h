#pragma once

#include <optional>

#include "engine/base/Curve.h"
#include "engine/render/Camera.h"
#include "screens/hangar/scene/HangarJet.h"
#include "screens/hangar/scene/TouchDrag.h"

namespace Stratolance {

/// Everything about the camera that a view decides.
struct Viewpoint {
    /// The eye, in world space.
    Engine::Vector3 position;
    Engine::Quaternion rotation;
    /// Vertical, in degrees.
    float fieldOfView = 60;
    float nearPlane = 0.3f;

    static Viewpoint Of(const Engine::Camera& camera);
    void ApplyTo(Engine::Camera& camera) const;
    /// Moves the eye so that everything it sees appears shifted by `offset`, in camera space.
    Viewpoint WithPictureShifted(Engine::Vector3 offset) const;
};
Viewpoint Lerp(const Viewpoint& a, const Viewpoint& b, float t);

/// One view of the hangar. CameraFocusManager enables one at a time, which then drives the camera.
class IFocusableCamera {
public:
    virtual ~IFocusableCamera() = default;
    /// Shifts the picture, in camera space.
    virtual Engine::Vector3 Offset() const { return {}; }
    virtual float NearClipPlane() const = 0;
    /// True while the camera flies back to this view. The player can't turn it until it has arrived.
    bool Transitioning = false;
};

/// Base of all views. While enabled, it keeps the camera at Goal(), or on the way there. All views stand on the
/// camera's own object.
class MovableCamera : public Engine::Component, public IFocusableCamera {
public:
    float nearPlane = 1.25f;
    /// Seconds that a move takes.
    float delta = 0.6f;
    Engine::Curve animationCurve = Engine::Curve::EaseInOut();
    Engine::Vector3 camOffset;
    /// The aircraft on display: the view steps back if it is long. May be null.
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
    /// Returns where this view wants the camera now. Called every frame.
    virtual Viewpoint Goal() const = 0;
    /// Returns the viewpoint of an object in the scene, shifted by Offset(). If `place` is null, the camera stays
    /// where it is.
    Viewpoint SeenFrom(const Engine::Ref<Engine::Entity>& place, float fieldOfView) const;

    Engine::Ref<Engine::Camera> cameraObject;
    /// Metres by which the aircraft is longer than the views were made for. Eases to a new value if the aircraft
    /// changes.
    float jetLongerBy = 0;

private:
    struct Move {
        Viewpoint from;
        float duration = 0, time = 0;
    };

    void FollowJet();

    std::optional<Move> move;
    bool knowsJet = false;
};

/// Circles around a target, between limits of height and distance.
class OrbitableCamera : public MovableCamera {
public:
    float distanceMin = 1, distanceMax = 5;
    float yMinLimit = 10, yMaxLimit = 45, yMinOffset = 0;
    /// How fast it follows, per second.
    float drag = 4;
    /// The higher it stands, the farther away it is.
    bool zoom = true;
    Engine::Vector3 posOffset, visualOffset;

    void SetTarget(Engine::Entity& newTarget);
    /// Begins where the other one looks from.
    void CopyOrbitableParams(const OrbitableCamera& other);

    Engine::Vector3 Offset() const override { return visualOffset; }
    void Describe(Engine::Fields& fields) override;
    void OnLateFrame() override;

protected:
    Viewpoint Goal() const override;
    /// The field of view that the player chose, in degrees.
    virtual float Fov() const { return cameraObject->fieldOfView; }
    /// Metres by which the camera stands farther away than its limits say.
    virtual float StepBack() const { return 0; }
    float ClampPitch(float pitch) const;
    void SetOrbit(float yaw, float pitch);

    float targetPitch = 0, targetYaw = 0, currentPitch = 0, currentYaw = 0;

private:
    Engine::Ref<Engine::Entity> target;
};

/// The free look at the aircraft: turned by finger, mouse or stick, and by itself when nobody does.
class HangarCamera : public OrbitableCamera {
public:
    float initialCamRotation = 240, initialCamHeight = 12.6f;
    Engine::Ref<TouchDrag> touchDrag;
    Engine::Ref<Engine::Entity> cameraTarget;
    float fovMin = 30, fovMax = 45, deltaTimeToTransition = 0.8f;
    bool allowAutoOrbit = true;
    float autoOrbitDelay = 8;

    float Fov() const override { return fov; }
    /// Back to the wide view.
    void ResetFov();
    /// Makes room on the screen for what stands beside the aircraft.
    void ChangeVisualState(Engine::Vector3 to);

    void Describe(Engine::Fields& fields) override;
    void OnStart() override;
    void OnLateFrame() override;

protected:
    /// Comes nearer if the hall's wall is in the way, and then sees as much with a wider field of view.
    Viewpoint Goal() const override;
    float StepBack() const override;

    float fov = 45;

private:
    void Pinch(const TouchDrag::Finger& first, const TouchDrag::Finger& second);
    /// With the mouse wheel; more is nearer.
    void Zoom(float steps);
    void Turn(Engine::Vector2 delta);
    void FollowPlayer();
    Engine::Routine EaseFov();
    Engine::Routine EaseOffset(Engine::Vector3 to);

    float idleTimer = 0;
    Engine::RoutineHandle fovChange, offsetChange;
};

/// The same for pictures to share. It begins with what the hangar's shows, and turns from there.
class ScreenshotCamera final : public HangarCamera {
public:
    void GoOnFrom(const HangarCamera& other);

    void OnStart() override {}
};

/// Flies to the part of the aircraft that is to be improved.
class UpgradeCamera final : public MovableCamera {
public:
    /// Added to the offset as screens get narrower, where the list and its panel leave less room: whole at 16:9.
    Engine::Vector3 narrowOffset;
    float fov = 42;

    void Describe(Engine::Fields& fields) override;
    Engine::Vector3 Offset() const override;
    /// "Cockpit", "Wings" and so on, as the scene's view positions are named.
    void SetPartView(const std::string& partName);

private:
    Viewpoint Goal() const override { return SeenFrom(part, fov); }

    Engine::Ref<Engine::Entity> part, currentExtraPart;
};

/// Shows where decals and paint lie.
class CustomizationsCamera final : public MovableCamera {
public:
    Engine::Ref<Engine::Entity> targetDecals, targetPaintJobs;
    /// The same for who reads from the right, and has the panel there.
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

/// Shows the shelf with the player's boxes; wider screens see as much of it as narrow ones.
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
