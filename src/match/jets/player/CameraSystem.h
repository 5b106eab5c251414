#pragma once

#include <vector>

#include "match/jets/JetSystemsController.h"
#include "match/jets/player/Cameras.h"
#include "match/jets/player/PlayerDisplay.h"
#include "match/jets/state/PhysicsComponent.h"

namespace Stratolance {
class JetCameraData;
}

namespace Stratolance::Match {

class MachineGunComponent;

/// Screen effects that show speed. A component next to the camera; exists only if the match is drawn.
class ICameraEffects {
public:
    virtual ~ICameraEffects() = default;
    virtual void SetRadialBlur(bool on) = 0;
    virtual void SetVignette(bool on) = 0;
    virtual void SetRadialBlurStrength(float start, float speed) = 0;
};

/// The chase camera behind the player's jet. It swings into turns, falls back with the throttle and widens its view
/// with the speed. Its entity has a Camera, but another camera can draw the scene instead, see `shown`.
class CameraSystem : public Engine::Component {
public:
    /// The jet to follow. Set it before the system is enabled.
    Engine::Ref<JetSystemsController> jet;

    void Initialize(IPlayerDisplay* display) { playerHud = display; }
    /// Moves the camera once, as if this many seconds had passed.
    void UpdatePosition(float seconds);
    /// Moves the camera to the jet without a transition. Call it after the jet was placed somewhere else.
    void JumpToJet();
    void InitializePostProcess();
    void HaltPostProcess();
    /// Returns value / magnitude, limited to -1 … 1.
    static float Normalize(float value, float magnitude);

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnEnable() override;
    void OnStart() override;
    void OnLateFrame() override;
    void OnDisable() override { subscriptions.Clear(); }

private:
    /// The jet's components that the camera follows.
    struct Watched {
        CameraComponent* camera;
        PhysicsComponent* physics;
        HealthComponent* health;
        const MachineGunComponent* machineGun;
    };

    void Move(bool synced, float seconds);
    void UpdateZoom(float seconds);
    void FollowDeadCameras();

    Companion<Engine::Camera> camera{this};
    /// The camera that draws the scene, moving smoothly between ticks. If it is null, the camera on this entity draws
    /// the scene.
    Engine::Ref<Engine::Camera> shown;
    Companion<ICameraEffects> effects{this};
    std::optional<Watched> watched;
    const JetCameraData* cameraData = nullptr;
    IPlayerDisplay* playerHud = nullptr;

    /// Position relative to the jet: along the camera's right, the camera's up and the jet's nose.
    Engine::Vector3 followOffset{0, 6, -24};
    Engine::Vector2 radialBlurLengthRange{1, 0.6f}, radialBlurSpeedRange{0, 1};
    /// The field of view is multiplied by this factor at top speed.
    float fovRange = 1.25f;
    float baseFov = 60;
    /// Extra distance for this aircraft.
    float jetSpecificOffset = 0;
    std::vector<Engine::Ref<DeadCameraComponent>> deadCameraComponents;
    size_t deadCameraIndex = 0;
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance::Match
