/*
 * Keeps components in step with the gamepad. ControllerFollower subscribes while it is enabled and
 * passes each change through Refresh to the Update of the derived class, which switches an image
 * or another component.
 */
#include "ui/framework/widgets/ControllerBasedImage.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<ControllerBasedImage, ControllerBasedBehaviour> registered;
}

void ControllerFollower::OnEnable() {
    auto manager = ControllerInputManager::Instance();
    changes += manager->OnControllerConnected.Subscribe([this] { Refresh(); });
    changes += manager->OnControllerDisconnected.Subscribe([this] { Refresh(); });
    // The events report only later changes, so the present state has to be applied here.
    Refresh();
}

void ControllerFollower::Refresh() {
    Update(Settings::DisplayButtonsDuringGameplay && ControllerInputManager::Instance()->HasControllerConnected());
}

void ControllerBasedImage::Update(bool wanted) {
    ControllerType type = Settings::PreferredControllerType;
    auto& image = Owner().GetOrAdd<Engine::Image>();
    image.SetEnabled(wanted && type != ControllerType::None && type != ControllerType::Unsupported);
    // For the South button, the sprite's name is "gamepad-", the name of the controller type, then
    // "-South".
    image.SetPicture("gamepad-" + std::string(Engine::EnumName(type)) + "-" + std::string(Engine::EnumName(button)));
}

void ControllerBasedBehaviour::Update(bool wanted) {
    if (component) component->SetEnabled(wanted);
}

void ControllerBasedImage::Describe(Engine::Fields& fields) {
    fields("button", button);
}
void ControllerBasedBehaviour::Describe(Engine::Fields& fields) {
    fields("component", component);
}

}  // namespace Stratolance
