#pragma once

#include <vector>

#include "engine/base/Event.h"
#include "engine/render/Camera.h"
#include "ui/framework/View.h"

namespace Stratolance::Match {

class CameraStackOverlay;

/// A camera that takes part in a stack, beside it.
class CameraStackCommon : public Engine::Component {
public:
    Engine::Camera* CameraRef() { return Get<Engine::Camera>(); }
};

/// The camera that shows a scene, and on top of it the newest of the overlays that came. While a full-screen view
/// covers the screen, no overlay is drawn.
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
    /// The newest last.
    std::vector<Engine::Ref<Engine::Camera>> cameraStack;
    State currentState = State::Normal;
    Engine::Subscription shown, hidden;
};

/// Is drawn over the scene's base camera for as long as it is switched on.
class CameraStackOverlay : public CameraStackCommon {
public:
    void OnEnable() override;
    void OnDisable() override;
};

/// The stack of the scenes that are loaded. Without a base camera there nothing happens.
class CameraStack {
public:
    static CameraStackBase* Current();
    static void Register(CameraStackOverlay& overlay);
    static void UnRegister(CameraStackOverlay& overlay);
    static void PushView(View& view);
    static void PopView(View& view);
};

}  // namespace Stratolance::Match
