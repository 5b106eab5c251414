/*
 * Overlay cameras register through the static CameraStack, which forwards to the current world's
 * base. The base keeps a list of overlay cameras and a list of open views, and ShowTop derives
 * from them and the state which camera is drawn on top. View changes arrive through the UI
 * framework's events.
 */
#include "match/render/cameras/CameraStack.h"

#include "engine/world/World.h"
#include "ui/framework/Framework.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<CameraStackBase, CameraStackOverlay> registered;
static const Engine::WorldLocal<Engine::Ref<CameraStackBase>> currentCameraStack;

// The UI framework doesn't know cameras, so the stack subscribes to the framework's events.
void CameraStackBase::OnCreate() {
    Framework& framework = Framework::Current();
    shown = framework.OnViewShown.Subscribe([this](View& view) {
        // Each base subscribes, but only the current one may react, or several bases would all
        // track the same view.
        if (CameraStack::Current() == this) PushView(view);
    });
    hidden = framework.OnViewHidden.Subscribe([this](View& view) {
        if (CameraStack::Current() == this) PopView(view);
    });
}

void CameraStackBase::ShowTop() {
    Engine::Camera* base = CameraRef();
    if (!base) return;
    const bool any = currentState == State::Normal && !cameraStack.empty();
    base->overlay = any ? cameraStack.back() : Engine::Ref<Engine::Camera>();
}

void CameraStackBase::Push(CameraStackOverlay& overlay) {
    Engine::Camera* camera = overlay.CameraRef();
    if (!camera) return;
    // The overlay is drawn through the base camera from now on, so it must not draw by itself as
    // well.
    camera->drawsAlone = false;
    cameraStack.emplace_back(camera);
    ShowTop();
}

void CameraStackBase::Pop(CameraStackOverlay& overlay) {
    // Searches the whole list, because overlays can be disabled in any order, and drops references
    // to cameras that are gone.
    std::erase_if(cameraStack, [camera = overlay.CameraRef()](auto& one) { return !one || one.Get() == camera; });
    ShowTop();
}

void CameraStackBase::PushView(View& view) {
    const CompositionMode mode = view.GetCompositionMode();
    if (mode == CompositionMode::Overlay) return;
    if (mode == CompositionMode::Fullscreen && viewStack.empty()) {
        currentState = State::Disabled;
        ShowTop();
    }
    viewStack.push_back(&view);
}

void CameraStackBase::PopView(View& view) {
    std::erase(viewStack, &view);
    // Overlays return only after the last view has left the list. Closing a window above a
    // full-screen view therefore keeps them hidden.
    if (view.GetCompositionMode() == CompositionMode::Overlay || !viewStack.empty()) return;
    currentState = State::Normal;
    ShowTop();
}

void CameraStackOverlay::OnEnable() {
    CameraStack::Register(*this);
}
void CameraStackOverlay::OnDisable() {
    CameraStack::UnRegister(*this);
}

CameraStackBase* CameraStack::Current() {
    Engine::Ref<CameraStackBase>& current = *currentCameraStack;
    // Searches only while the stored reference is empty, for example before the first use.
    if (!current) current = Engine::World::Current().FindFirst<CameraStackBase>();
    return current.Get();
}
void CameraStack::Register(CameraStackOverlay& overlay) {
    // An overlay isn't remembered if there is no base, so the base must exist before the overlay
    // is enabled.
    if (CameraStackBase* base = Current()) base->Push(overlay);
}
void CameraStack::UnRegister(CameraStackOverlay& overlay) {
    if (CameraStackBase* base = Current()) base->Pop(overlay);
}
void CameraStack::PushView(View& view) {
    if (CameraStackBase* base = Current()) base->PushView(view);
}
void CameraStack::PopView(View& view) {
    if (CameraStackBase* base = Current()) base->PopView(view);
}

}  // namespace Stratolance::Match
