#pragma once

#include "core/input/ControllerInputManager.h"
#include "engine/ui/Image.h"

namespace Stratolance {

/// Base of what follows the player's gamepads.
class ControllerFollower : public Engine::Component {
public:
    void OnEnable() override;
    void OnDisable() override { changes.Clear(); }
    void OnFrame() override;

protected:
    /// At first, whenever a gamepad comes or goes, and when the player chooses other signs. wanted: there is a gamepad,
    /// and the player wants to see its buttons.
    virtual void Update(bool wanted) = 0;

private:
    void Refresh();

    /// What the player has chosen, as last shown.
    bool showsButtons = false;
    ControllerType shownType = ControllerType::None;
    Engine::Subscriptions changes;
};

/// Shows a button of the player's gamepad as that kind of gamepad marks it:
///     {"type": "ControllerBasedImage", "button": "South"}
class ControllerBasedImage final : public ControllerFollower {
public:
    void Describe(Engine::Fields& fields) override;

private:
    void Update(bool wanted) override;

    Engine::GamepadButton button = Engine::GamepadButton::South;
};

/// Switches another component on while there is a gamepad.
class ControllerBasedBehaviour final : public ControllerFollower {
public:
    void Describe(Engine::Fields& fields) override;

private:
    void Update(bool wanted) override;

    Engine::Ref<Engine::Component> component;
};

}  // namespace Stratolance
