#pragma once

#include "engine/render/Camera.h"
#include "match/jets/scene/GameComponent.h"

namespace Stratolance::Match {

/// Returns the position for a camera behind a jet, raised if necessary so that it isn't below ground or water.
Engine::Vector3 AboveGround(Engine::World& world, Engine::Vector3 camera, Engine::Vector3 jet);

/// Marks the match's main camera.
class MainCameraComponent : public GameComponent<MainCameraComponent> {
public:
    /// If true, SetCameraEnabled does nothing.
    bool lockCamera = false;

    Engine::Camera* Camera() const { return camera.Get(); }
    void SetCameraEnabled(bool value) {
        if (camera && !lockCamera) camera->SetEnabled(value);
    }
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Camera> camera;
};

/// Shows a jet from behind to players whom it has shot down. Every jet has one.
class DeathCameraComponent : public GameComponent<DeathCameraComponent> {
public:
    Engine::Camera* Camera() const { return camera.Get(); }
    bool CameraEnabled() const { return camera && camera->Enabled(); }
    void SetCameraEnabled(bool value) {
        if (camera) camera->SetEnabled(value);
    }
    /// Sets the entity that the camera follows: the jet's model.
    void SetCameraReference(Engine::Entity& value) { reference = &value; }

    void Describe(Engine::Fields& fields) override;
    void OnLateFrame() override;

private:
    Engine::Ref<Engine::Camera> camera;
    Engine::Ref<Engine::Entity> reference;
    /// Position relative to the followed entity.
    Engine::Vector3 offset{0, 5, -26};
};

/// A scenic position for the camera of a player who is out of the match.
class DeadCameraComponent : public GameComponent<DeadCameraComponent> {
public:
    Engine::Ref<Engine::Entity> cameraPosition;
    void Describe(Engine::Fields& fields) override;
};

}  // namespace Stratolance::Match
