#pragma once

#include <vector>

#include "engine/base/Event.h"
#include "engine/render/Camera.h"
#include "ui/framework/View.h"

namespace Stratolance::Match {

class CameraStackOverlay;

/// Base class for the components of cameras in a stack. The camera is on the same entity.
class CameraStackCommon : public Engine::Component {
public:
    Engine::Camera* CameraRef() { return Get<Engine::Camera>(); }
};

/// The camera that shows a scene, with the newest overlay camera drawn on top. While a full-screen view is open, no
/// overlay is drawn.
class CameraStackBase : public CameraStackCommon {
public:
    enum class State { Normal, Paused, Disabled };

    void Push(CameraStackOverlay& overlay);
    void Pop(CameraStackOverlay& overlay);
    void PushView(View& view);
    void PopView(View& view);
    State CurrentState() const { return currentState; }

    void OnCreate() override;

private:
    void ShowTop();

    std::vector<View*> viewStack;
    /// Overlay cameras, newest last.
    std::vector<Engine::Ref<Engine::Camera>> cameraStack;
    State currentState = State::Normal;
    Engine::Subscription shown, hidden;
};

/// Draws its camera on top of the scene's base camera while enabled.
class CameraStackOverlay : public CameraStackCommon {
public:
    void OnEnable() override;
    void OnDisable() override;
};

/// Access to the camera stack of the loaded scenes. The functions do nothing if there is no base camera.
class CameraStack {
public:
    static CameraStackBase* Current();
    static void Register(CameraStackOverlay& overlay);
    static void UnRegister(CameraStackOverlay& overlay);
    static void PushView(View& view);
    static void PopView(View& view);
};

}  // namespace Stratolance::Match
