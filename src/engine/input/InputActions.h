#pragma once

#include "engine/input/Input.h"

namespace Engine {

enum class ActionType : uint8_t { Value, Button };

/// The control that triggers an action, such as "Gamepad/LeftStick", "Xbox/South", "Keyboard/W" or "Mouse/Left".
/// "Gamepad" means any gamepad; names of a GamepadFamily mean only gamepads of that kind. Instead of path, you can
/// assign one button each to up, down, left and right: together, they work like a stick.
struct InputBinding {
    std::string path;
    std::string up, down, left, right;
    /// Name of a group of bindings that can be enabled and disabled together, such as those for gamepads.
    std::string group;

    void Describe(Fields& fields);
};

/// Something that the player can do, independent of the device. An action of type Value is performed whenever its value
/// changes, one of type Button when the button is pressed. Both are cancelled when the control returns to rest or the
/// action's map is disabled.
class InputAction {
public:
    const std::string& Name() const { return name; }
    ActionType Type() const { return type; }
    /// For buttons, x is the value and y is 0.
    Vector2 Value() const { return value; }
    bool InProgress() const { return inProgress; }
    /// Returns the group of the binding that Value comes from, which shows the kind of device. Empty while no control
    /// is used.
    std::string_view Group() const { return source ? std::string_view(source->group) : std::string_view(); }

    Event<const InputAction&> OnStarted, OnPerformed, OnCancelled;

    void Describe(Fields& fields);

private:
    friend class InputActions;
    friend class InputActionMap;

    /// A binding's path, resolved to a control of a device.
    struct Control {
        enum class Kind : uint8_t { Key, MouseButton, GamepadButton, GamepadStick };
        Kind kind;
        int index;
        /// Empty if any gamepad will do.
        std::optional<GamepadFamily> family;
        /// Direction in which a button moves the value, if several buttons replace a stick.
        Vector2 direction;
        const InputBinding* binding;
        bool enabled = false;
    };
    struct Reading {
        Vector2 value;
        /// The highest value since the last frame. Shows buttons that were pressed and released in between.
        float peak = 0;
        const InputBinding* source = nullptr;
    };

    void FindControls();
    void AddControl(const std::string& path, const InputBinding& binding, Vector2 direction);
    void Update(const Reading& reading);
    void Cancel();

    std::string name, id;
    ActionType type = ActionType::Button;
    /// If true, a control that is held when the map is enabled triggers the action at once. If false, it must be
    /// released and used again.
    bool initialStateCheck = false;
    std::vector<InputBinding> bindings;
    std::vector<Control> controls;
    Vector2 value;
    const InputBinding* source = nullptr;
    bool inProgress = false;
    /// True while the action ignores a control that was already held when the map was enabled.
    bool waitsForRest = false;
};

/// A group of actions that are enabled and disabled together, such as those of the menus.
class InputActionMap {
public:
    const std::string& Name() const { return name; }
    const std::vector<InputAction>& Actions() const { return actions; }
    /// Returns null if the map has no such action.
    InputAction* Find(std::string_view action);
    bool Enabled() const { return enabled; }
    void Enable();
    void Disable();
    /// Enables or disables only the bindings of one group, such as those for gamepads.
    void Enable(std::string_view group);
    void Disable(std::string_view group);

    void Describe(Fields& fields);

private:
    friend class InputActions;

    template <class Choice>
    void SetEnabled(bool value, Choice isMeant);

    std::string name, id;
    std::vector<InputAction> actions;
    InputActions* owner = nullptr;
    bool enabled = false;
};

/// The player's actions, grouped into maps. Created from JSON: {"name", "maps": [{"name", "actions": [{"name", "type",
/// "initialStateCheck", "bindings": [{"path", "group"}]}]}]}. All maps are disabled until Enable is called.
class InputActions {
public:
    /// Throws JsonError if the description is invalid or names an unknown control.
    InputActions(Input& input, const Json& description);
    ~InputActions();
    InputActions(const InputActions&) = delete;
    InputActions& operator=(const InputActions&) = delete;

    const std::string& Name() const { return name; }
    const std::vector<InputActionMap>& Maps() const { return maps; }
    /// Returns null if there is no such map.
    InputActionMap* FindMap(std::string_view map);
    /// Returns an action by its name, or by "Map/Action" if several maps have an action of that name. Null if there is
    /// no such action.
    InputAction* FindAction(std::string_view path);
    void Enable();
    void Disable();

private:
    friend class Input;
    friend class InputActionMap;

    void Update();
    InputAction::Reading Read(const InputAction& action) const;
    InputAction::Reading Read(const InputAction::Control& control) const;

    Input& input;
    std::string name;
    std::vector<InputActionMap> maps;
};

}  // namespace Engine
