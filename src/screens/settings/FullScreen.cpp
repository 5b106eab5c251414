/*
 * Switches the window to full screen and back. F11 and the stored choice at the start both go
 * through Set, which changes the window, stores the choice as 1 or 0 and then tells the listeners.
 */
#include "screens/settings/FullScreen.h"

#include "engine/input/Input.h"
#include "engine/render/DisplayWindow.h"
#include "engine/world/World.h"

namespace Stratolance {
namespace {
constexpr const char* FullScreenKey = "FullScreen";
const Engine::WorldLocal<Engine::Event<>> changed;

Engine::DisplayWindow* Window() {
    return Engine::DisplayWindow::Of(Engine::World::Current());
}
}  // namespace

bool FullScreen::Supported() {
    return Window() != nullptr;
}

bool FullScreen::IsOn() {
    return Supported() && Window()->FullScreen();
}

void FullScreen::Set(bool value) {
    if (!Supported()) return;
    Window()->SetFullScreen(value);
    Engine::World::Current().GetPreferences().SetInt(FullScreenKey, value);
    OnChanged()();
}

Engine::Event<>& FullScreen::OnChanged() {
    return *changed;
}

void FullScreen::OnCreate() {
    const bool wanted = GetWorld().GetPreferences().GetInt(FullScreenKey, 0) != 0;
    // Set is skipped if the window is already as wanted, so that nothing is written and no event
    // is raised.
    if (Supported() && wanted != IsOn()) Set(wanted);
}

void FullScreen::OnFrame() {
    if (Engine::Input::Of(GetWorld()).Pressed(Engine::Key::F11)) Set(!IsOn());
}

}  // namespace Stratolance
