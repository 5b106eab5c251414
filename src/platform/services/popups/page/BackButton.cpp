#include "platform/services/popups/page/BackButton.h"

#include "engine/world/World.h"

namespace Harrowen::Platform::Popups {
namespace {
const Engine::RegisterComponents<BackButton> registered;
}

void BackButton::OnFrame() {
    Engine::InterfaceInput& input = Engine::InterfaceInput::Of(GetWorld());
    if (input.Selected() != &Owner()) input.Select(&Owner());
}

bool BackButton::OnKey(const Engine::KeyEvent& key) {
    if (key.key != Engine::KeyEvent::Key::Back) return false;
    clicked();
    return true;
}

}  // namespace Harrowen::Platform::Popups
