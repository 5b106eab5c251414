/*
 * Keeps the back key directed at the page by selecting its own entity while nothing covers the
 * page, and hands the selection back when the page is disabled.
 */
#include "platform/services/popups/page/BackButton.h"

#include "engine/ui/Screen.h"
#include "engine/world/World.h"

namespace Harrowen::Platform::Popups {
namespace {
const Engine::RegisterComponents<BackButton> registered;
}

bool BackButton::IsOnPage(const Engine::Entity& entity) const {
    return &entity == &Owner() || entity.IsChildOf(Owner());
}

bool BackButton::IsCovered() const {
    // Tests only the centre of the screen; no hit there counts as uncovered.
    const Engine::Entity* top = Engine::InterfaceRaycaster::Top(Engine::Screen::Of(GetWorld()).Size() / 2);
    return top && !IsOnPage(*top);
}

void BackButton::OnFrame() {
    Engine::InterfaceInput& input = Engine::InterfaceInput::Of(GetWorld());
    const Engine::Entity* selected = input.Selected();
    const bool isSelected = selected == &Owner();
    // Continues only to select while uncovered, or to deselect while covered.
    if (isSelected != IsCovered()) return;
    if (!before && selected && !IsOnPage(*selected)) before = selected->Get<Engine::Control>();
    input.Select(isSelected ? nullptr : &Owner());
}

void BackButton::OnDisable() {
    Engine::InterfaceInput& input = Engine::InterfaceInput::Of(GetWorld());
    // A selection outside the page belongs to another screen and stays.
    if (!input.Selected() || !IsOnPage(*input.Selected())) return;
    input.Select(before && before->CanInteract() ? &before->Owner() : nullptr);
}

bool BackButton::OnKey(const Engine::KeyEvent& key) {
    if (key.key != Engine::KeyEvent::Key::Back) return false;
    clicked();
    return true;
}

}  // namespace Harrowen::Platform::Popups
