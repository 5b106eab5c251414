#include "ui/framework/overlays/CrosshairView.h"

#include "engine/ui/Pointer.h"
#include "engine/ui/Screen.h"
#include "ui/framework/SceneWireframe.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<CrosshairView> registered;
}

CrosshairView::CrosshairView() {
    fadesIn = touchable = false;
    sortingOrder = OverlayOrder::Cursor;
}

void CrosshairView::Describe(Engine::Fields& fields) {
    fields("crosshair", crosshair)("crosshairSpeed", crosshairSpeed)("scrollSpeed", scrollSpeed);
}

void CrosshairView::OnEnable() {
    RegularView::OnEnable();
    auto manager = ControllerInputManager::Instance();
    if (!manager) return;
    Engine::Input::Of(GetWorld()).Add(virtualMouse);
    virtualMouse.Move(Engine::Screen::Of(GetWorld()).Size() / 2, {});

    auto& actions = manager->PlayerInputActions().Metagame;
    using Action = const Engine::InputAction&;
    inputs += actions.MoveCrosshair.OnPerformed.Subscribe([this](Action stick) { movementValue = stick.Value(); });
    inputs += actions.MoveCrosshair.OnCancelled.Subscribe([this](Action) { movementValue = {}; });
    inputs += actions.Scroll.OnPerformed.Subscribe([this](Action stick) {
        scrollValue = {-stick.Value().x, stick.Value().y};
    });
    inputs += actions.Scroll.OnCancelled.Subscribe([this](Action) { scrollValue = {}; });
    inputs += actions.Select.OnPerformed.Subscribe([this](Action) { Press(true); });
    inputs += actions.Select.OnCancelled.Subscribe([this](Action) { Press(false); });
    inputs += actions.Back.OnPerformed.Subscribe([this](Action) { OnBackClicked(); });
}

void CrosshairView::OnDisable() {
    RegularView::OnDisable();
    inputs.End();
    Engine::Input::Of(GetWorld()).Remove(virtualMouse);
}

void CrosshairView::Press(bool down) {
    Engine::MouseState state = virtualMouse.State();
    state.buttons[size_t(Engine::MouseButton::Left)] = down;
    virtualMouse.Queue(state);
    if (!down) Engine::InterfaceInput::Of(GetWorld()).Select(nullptr);
}

void CrosshairView::OnFrame() {
    if (!Engine::Input::Of(GetWorld()).Has(virtualMouse)) return;
    float seconds = GetWorld().Time().Delta();
    Engine::Vector2 screen = Engine::Screen::Of(GetWorld()).Size(), before = virtualMouse.State().position;
    Engine::Vector2 place = before + movementValue * (crosshairSpeed * seconds);
    place = {Engine::Clamp(place.x, 0.0f, screen.x), Engine::Clamp(place.y, 0.0f, screen.y)};
    if (place != before) virtualMouse.Move(place, place - before);
    virtualMouse.Scroll(scrollValue * (scrollSpeed * seconds));
    crosshair->Owner().SetPosition({place.x, place.y, 0});
}

void CrosshairViewController::Present() {
    subscriptions += view->OnBackClicked.Subscribe([this] { HandleBack(); });
    auto manager = ControllerInputManager::Instance();
    if (!manager) return;
    subscriptions += manager->OnControllerConnected.Subscribe([this] { FollowControllers(); });
    subscriptions += manager->OnControllerDisconnected.Subscribe([this] { FollowControllers(); });
    FollowControllers();
}

void CrosshairViewController::FollowControllers() {
    if (ControllerInputManager::Instance()->HasControllerConnected()) {
        view->EnableCrosshair();
    } else {
        view->DisableCrosshair();
    }
}

void CrosshairViewController::HandleBack() {
    if (auto top = sceneWireframe.TopMostViewController()) top->OnAppBackKeyPressed();
}

}  // namespace Stratolance
