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

/// The pictures' effects of speed, a component beside the camera where they can be drawn.
class ICameraEffects {
public:
    virtual ~ICameraEffects() = default;
    virtual void SetRadialBlur(bool on) = 0;
    virtual void SetVignette(bool on) = 0;
    virtual void SetRadialBlurStrength(float start, float speed) = 0;
};

/// The chase camera behind the player's jet. It swings ahead into turns, falls back with the throttle and widens its
/// view with the speed. Beside a Camera, which may leave the drawing to another one.
class CameraSystem : public Engine::Component {
public:
    /// Match control sets it and the display.
    Engine::Ref<JetSystemsController> jet;

    void Initialize(IPlayerDisplay* display) { playerHud = display; }
    /// Once, as if that many seconds had passed.
    void UpdatePosition(float seconds);
    /// The jet has been put somewhere else.
    void JumpToJet();
    void InitializePostProcess();
    void HaltPostProcess();
    /// To -1 … 1.
    static float Normalize(float value, float magnitude);

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnEnable() override;
    void OnStart() override;
    void OnLateFrame() override;
    void OnDisable() override { subscriptions.Clear(); }

private:
    /// What it looks at on the jet.
    struct Watched {
        CameraComponent* camera;
        PhysicsComponent* physics;
        HealthComponent* health;
        const MachineGunComponent* machineGun;
    };

    void Move(bool synced, float seconds);
    void UpdateZoom();
    void FollowDeadCameras();

    Companion<Engine::Camera> camera{this};
    /// Follows it, moving evenly between ticks; may be absent.
    Engine::Ref<Engine::Camera> shown;
    Companion<ICameraEffects> effects{this};
    std::optional<Watched> watched;
    const JetCameraData* cameraData = nullptr;
    IPlayerDisplay* playerHud = nullptr;

    /// Along the camera's right and up and the jet's nose.
    Engine::Vector3 followOffset{0, 6, -24};
    Engine::Vector2 radialBlurLengthRange{1, 0.6f}, radialBlurSpeedRange{0, 1};
    /// Factor of the field of view at top speed.
    float fovRange = 1.25f;
    float baseFov = 60;
    /// Of this aircraft.
    float jetSpecificOffset = 0;
    std::vector<Engine::Ref<DeadCameraComponent>> deadCameraComponents;
    size_t deadCameraIndex = 0;
    /// When the camera leaves the last jet of a player who has no other one.
    double wreckIsSeenUntil = 0;
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance::Match
