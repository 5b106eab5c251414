#include "platform/services/popups/page/BackButton.h"

#include "engine/ui/Screen.h"
#include "engine/world/World.h"

namespace Harrowen::Platform::Popups {
namespace {
const Engine::RegisterComponents<BackButton> registered;
}

bool BackButton::IsCovered() const {
    const Engine::Entity* top = Engine::InterfaceRaycaster::Top(Engine::Screen::Of(GetWorld()).Size() / 2);
    return top && top != &Owner() && !top->IsChildOf(Owner());
}

void BackButton::OnFrame() {
    Engine::InterfaceInput& input = Engine::InterfaceInput::Of(GetWorld());
    const bool isSelected = input.Selected() == &Owner();
    if (isSelected == IsCovered()) input.Select(isSelected ? nullptr : &Owner());
}

bool BackButton::OnKey(const Engine::KeyEvent& key) {
    if (key.key != Engine::KeyEvent::Key::Back) return false;
    clicked();
    return true;
}

}  // namespace Harrowen::Platform::Popups
