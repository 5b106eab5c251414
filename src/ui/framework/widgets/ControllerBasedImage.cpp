#include "ui/framework/widgets/ControllerBasedImage.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<ControllerBasedImage, ControllerBasedBehaviour> registered;
}

void ControllerFollower::OnEnable() {
    auto controllerInputManager = ControllerInputManager::Instance();
    auto update = [this, controllerInputManager] {
        Update(Settings::DisplayButtonsDuringGameplay && controllerInputManager->HasControllerConnected());
    };
    if (!controllerInputManager) return Update(false);
    changes += controllerInputManager->OnControllerConnected.Subscribe(update);
    changes += controllerInputManager->OnControllerDisconnected.Subscribe(update);
    update();
}

void ControllerBasedImage::Update(bool wanted) {
    ControllerType type = Settings::PreferredControllerType;
    auto& image = Owner().GetOrAdd<Engine::Image>();
    image.SetEnabled(wanted && type != ControllerType::None && type != ControllerType::Unsupported);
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
