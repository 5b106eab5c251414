#include "store/fakes/IAPPopup.h"

#include "engine/world/ComponentType.h"
#include "engine/world/World.h"

namespace Harrowen::Store::Fakes {
namespace {
const Engine::RegisterComponents<IAPPopup> registered;
}

Engine::Task<bool> IAPPopup::Confirm(std::string productName, std::string productPrice) {
    Engine::Entity& entity = Engine::Entity::Create("IAPPopup");
    Engine::World::Current().GetScenes().Keep(entity);
    auto& popup = entity.Add<IAPPopup>();
    popup.productName = std::move(productName);
    popup.productPrice = std::move(productPrice);
    return popup.answer.GetTask();
}

void IAPPopup::Answer(bool yes) {
    answer.Complete(yes);
    Owner().Destroy();
}

void IAPPopup::OnPanel(Engine::DebugWidgets& gui) {
    using Engine::Side;
    constexpr float FontSize = 36;
    const Engine::Vector2 screen = gui.ScreenSize();
    gui.Box({0, 0, screen.x, screen.y}, {0, 0, 0, 0.3f});
    gui.BeginFitted({1024, 768});
    gui.Box({262, 134, 500, 500}, {0.1f, 0.12f, 0.16f, 1});
    gui.Label({282, 154, 460, 110}, "Confirm your In-App Purchase",
              {.fontSize = FontSize, .align = Side::Center, .bold = true, .wraps = true});
    gui.Label({282, 274, 460, 230}, "Do you want to buy one " + productName + " for " + productPrice + "?",
              {.fontSize = FontSize, .align = Side::Center, .wraps = true});
    const bool no = gui.Button({272, 524, 235, 100}, "No", {.fontSize = FontSize, .align = Side::Center});
    const bool yes = gui.Button({517, 524, 235, 100}, "Yes", {.fontSize = FontSize, .align = Side::Center});
    gui.End();
    if (yes || no) Answer(yes);
}

}  // namespace Harrowen::Store::Fakes
