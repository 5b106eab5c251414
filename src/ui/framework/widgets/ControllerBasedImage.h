#pragma once

#include "core/input/ControllerInputManager.h"
#include "engine/ui/Image.h"

namespace Stratolance {

/// Base class of components that depend on the player's gamepad.
class ControllerFollower : public Engine::Component {
public:
    void OnEnable() override;
    void OnDisable() override { changes.Clear(); }

protected:
    /// Called when the component is enabled and when a gamepad is connected or disconnected. wanted is true if there is
    /// a gamepad and the player wants to see its buttons.
    virtual void Update(bool wanted) = 0;

private:
    void Refresh();

    Engine::Subscriptions changes;
};

/// Shows the symbol of a gamepad button, as it is marked on the player's type of gamepad:
///     {"type": "ControllerBasedImage", "button": "South"}
/// Hidden if the player has switched the symbols off.
class ControllerBasedImage final : public ControllerFollower {
public:
    void Describe(Engine::Fields& fields) override;

private:
    void Update(bool wanted) override;

    Engine::GamepadButton button = Engine::GamepadButton::South;
};

/// Enables another component while a gamepad is connected and the player wants to see its buttons.
class ControllerBasedBehaviour final : public ControllerFollower {
public:
    void Describe(Engine::Fields& fields) override;

private:
    void Update(bool wanted) override;

    Engine::Ref<Engine::Component> component;
};

}  // namespace Stratolance
