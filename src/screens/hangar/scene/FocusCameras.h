#pragma once

#include <map>
#include <optional>

#include "engine/base/Curve.h"
#include "engine/render/Camera.h"
#include "screens/hangar/scene/HangarJet.h"
#include "screens/hangar/scene/TouchDrag.h"

namespace Stratolance {

/// One view of the hangar, of which CameraFocusManager lets a single one drive the camera. All stand on the camera's
/// own object.
class IFocusableCamera {
public:
    virtual ~IFocusableCamera() = default;
    /// Of the picture, as the camera sees it.
    virtual Engine::Vector3 Offset() const { return {}; }
    virtual float NearClipPlane() const = 0;
    /// The manager is moving the camera for this view, which leaves it alone meanwhile.
    bool Transitioning = false;
};

/// Moves the camera between two places.
class MovableCamera : public Engine::Component {
public:
    float nearPlane = 1.25f;
    /// Seconds that a move takes.
    float delta = 0.6f;
    Engine::Curve animationCurve = Engine::Curve::EaseInOut();
    Engine::Vector3 camOffset;
    /// From which it steps back when it is long; may be absent.
    Engine::Ref<HangarJet> jet;

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override { cameraObject = Get<Engine::Camera>(); }

    /// Where the camera stands: a place, and how the picture is shifted.
    static void Place(Engine::Camera& camera, Engine::Vector3 position, Engine::Quaternion rotation,
                      Engine::Vector3 offset);

protected:
    Engine::Routine MoveCamera(Engine::Ref<Engine::Entity> to);
    Engine::Routine ChangeCameraFov(float to);
    /// Metres of aircraft for which the places and limits leave no room.
    float JetLongerBy() const;

    Engine::Ref<Engine::Camera> cameraObject;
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

    void Describe(Engine::Fields& fields) override;
    void OnLateFrame() override { FollowOrbit(); }

protected:
    void FollowOrbit();
    float ClampPitch(float pitch) const;
    void SetOrbit(float yaw, float pitch);

    float targetPitch = 0, targetYaw = 0, currentPitch = 0, currentYaw = 0;
    /// Metres by which it stands farther away than its limits say.
    float stepBack = 0;

private:
    Engine::Ref<Engine::Entity> target;
};

/// The free look at the aircraft: turned by finger, mouse or stick, and by itself when nobody does.
class HangarCamera : public OrbitableCamera, public IFocusableCamera {
public:
    float initialCamRotation = 240, initialCamHeight = 12.6f;
    Engine::Ref<TouchDrag> touchDrag;
    Engine::Ref<Engine::Entity> cameraTarget;
    float fovMin = 30, fovMax = 45, deltaTimeToTransition = 0.8f;
    bool allowAutoOrbit = true;
    float autoOrbitDelay = 8;

    Engine::Vector3 Offset() const override { return visualOffset; }
    float NearClipPlane() const override { return nearPlane; }
    float Fov() const { return fov; }
    /// Back to the wide view.
    void ResetFov();
    /// Makes room on the screen for what stands beside the aircraft.
    void ChangeVisualState(Engine::Vector3 to);

    void Describe(Engine::Fields& fields) override;
    void OnStart() override;
    void OnEnable() override { fov = cameraObject->fieldOfView; }
    void OnLateFrame() override;

protected:
    /// As the player has chosen it. Walls in the way can make the camera's own wider.
    float fov = 45;

private:
    void Pinch(const TouchDrag::Finger& first, const TouchDrag::Finger& second);
    /// With the mouse wheel; more is nearer.
    void Zoom(float steps);
    void Turn(Engine::Vector2 delta);
    void MakeRoomForJet();
    /// Comes nearer where a wall is in its way, and sees as much with a wider view.
    void StayInTheHall();
    Engine::Routine EaseFov();
    Engine::Routine EaseOffset(Engine::Vector3 to);

    float idleTimer = 0;
    bool hasSeenJet = false;
    Engine::RoutineHandle fovChange, offsetChange;
};

/// The same for pictures to share. It begins with what the hangar's shows, and turns from there.
class ScreenshotCamera final : public HangarCamera {
public:
    void GoOnFrom(const HangarCamera& other);

    void OnStart() override {}
    void OnEnable() override {}
};

/// Flies to the part of the aircraft that is to be improved.
class UpgradeCamera final : public MovableCamera, public IFocusableCamera {
public:
    /// Added to the offset as screens get narrower, where the list and its panel leave less room: whole at 16:9.
    Engine::Vector3 narrowOffset;

    void Describe(Engine::Fields& fields) override;
    float NearClipPlane() const override { return nearPlane; }
    /// "Cockpit", "Wings" and so on, as the scene's view positions are named.
    void SetPartView(const std::string& partName);

private:
    Engine::RoutineHandle move;
    Engine::Ref<Engine::Entity> currentExtraPart;
    std::optional<Engine::Vector3> wideOffset;
};

/// Shows where decals and paint lie.
class CustomizationsCamera final : public MovableCamera, public IFocusableCamera {
public:
    Engine::Ref<Engine::Entity> targetDecals, targetPaintJobs;
    /// The same for who reads from the right, and has the panel there.
    Engine::Ref<Engine::Entity> decalsBesideRightPanel, paintJobsBesideRightPanel;
    float fov = 40;

    float NearClipPlane() const override { return nearPlane; }
    void SetupCameraDecal() { Show(targetDecals, decalsBesideRightPanel); }
    void SetupCameraPaintJob() { Show(targetPaintJobs, paintJobsBesideRightPanel); }
    void Describe(Engine::Fields& fields) override;

private:
    void Show(Engine::Ref<Engine::Entity> besideLeftPanel, Engine::Ref<Engine::Entity> besideRightPanel);
    Engine::RoutineHandle move, fovChange;
};

/// Shows the shelf with the player's boxes; wider screens see as much of it as narrow ones.
class LootboxInventoryCamera final : public MovableCamera, public IFocusableCamera {
public:
    Engine::Ref<Engine::Entity> target;
    float fieldOfViewMultiplier = 55;

    float NearClipPlane() const override { return nearPlane; }
    float FieldOfView() const;
    void SetupCamera();
    void Describe(Engine::Fields& fields) override;

private:
    Engine::RoutineHandle move, fovChange;
};

}  // namespace Stratolance
