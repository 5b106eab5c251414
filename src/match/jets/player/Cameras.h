#pragma once

#include "engine/render/Camera.h"
#include "match/jets/scene/GameComponent.h"

namespace Stratolance::Match {

/// Where a camera behind a jet goes so that it never looks from below land or sea, as when the jet climbs off them.
Engine::Vector3 AboveGround(Engine::World& world, Engine::Vector3 camera, Engine::Vector3 jet);

/// Marks the match's own camera.
class MainCameraComponent : public GameComponent<MainCameraComponent> {
public:
    /// Nobody may switch it.
    bool lockCamera = false;

    Engine::Camera* Camera() const { return camera.Get(); }
    void SetCameraEnabled(bool value) {
        if (camera && !lockCamera) camera->SetEnabled(value);
    }
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Camera> camera;
};

/// Shows a jet from behind to those whom it has shot down. On every jet.
class DeathCameraComponent : public GameComponent<DeathCameraComponent> {
public:
    Engine::Camera* Camera() const { return camera.Get(); }
    bool CameraEnabled() const { return camera && camera->Enabled(); }
    void SetCameraEnabled(bool value) {
        if (camera) camera->SetEnabled(value);
    }
    /// What it follows: the jet's model.
    void SetCameraReference(Engine::Entity& value) { reference = &value; }

    void Describe(Engine::Fields& fields) override;
    void OnLateFrame() override;

private:
    Engine::Ref<Engine::Camera> camera;
    Engine::Ref<Engine::Entity> reference;
    /// As the jet sees it.
    Engine::Vector3 offset{0, 5, -26};
};

/// A scenic spot for the camera of a player who is out of the match.
class DeadCameraComponent : public GameComponent<DeadCameraComponent> {
public:
    Engine::Ref<Engine::Entity> cameraPosition;
    void Describe(Engine::Fields& fields) override;
};

}  // namespace Stratolance::Match
