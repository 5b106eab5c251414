/*
 * Polls F12 each frame and hands a press to the current run of the game.
 */
#include "game/DebugConsoleKey.h"

#include "engine/input/Input.h"
#include "engine/world/World.h"
#include "game/AppDelegate.h"

namespace Stratolance {

void DebugConsoleKey::OnFrame() {
    if (!Engine::Input::Of(GetWorld()).Pressed(Engine::Key::F12)) return;
    auto* app = GetWorld().FindFirst<AppDelegate>();
    // Without a current run, as before the first scenes are loaded, the press is dropped.
    if (app && app->Game()) app->Game()->ShowDebugConsole();
}

}  // namespace Stratolance
