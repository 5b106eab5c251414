#pragma once

#include "engine/input/Input.h"

namespace Engine {

enum class ActionType : uint8_t { Value, Button };

/// A control that works an action: "Gamepad/LeftStick", "Xbox/South", "Keyboard/W" or "Mouse/Left". Gamepads are named
/// by GamepadFamily; "Gamepad" is any. Four paths of buttons can stand in for a stick.
struct InputBinding {
    std::string path;
    std::string up, down, left, right;
    std::string group;

    void Describe(Fields& fields);
};

/// Something the player can do, whatever the device. A value is performed whenever it changes, a button when it goes
/// down; either is cancelled when it is back at rest or its map is disabled.
class InputAction {
public:
    const std::string& Name() const { return name; }
    ActionType Type() const { return type; }
    /// In x for buttons.
    Vector2 Value() const { return value; }
    bool InProgress() const { return inProgress; }
    /// Group of the binding that Value comes from, which tells the device. Empty at rest.
    std::string_view Group() const { return source ? std::string_view(source->group) : std::string_view(); }

    Event<const InputAction&> OnStarted, OnPerformed, OnCancelled;

    void Describe(Fields& fields);

private:
    friend class InputActions;
    friend class InputActionMap;

    /// What a path of a binding stands for.
    struct Control {
        enum class Kind : uint8_t { Key, MouseButton, GamepadButton, GamepadStick };
        Kind kind;
        int index;
        /// Absent for any gamepad.
        std::optional<GamepadFamily> family;
        /// Where a button points.
        Vector2 direction;
        const InputBinding* binding;
        bool enabled = false;
    };
    struct Reading {
        Vector2 value;
        /// The most since the last frame, for buttons that are released again.
        float peak = 0;
        const InputBinding* source = nullptr;
    };

    void FindControls();
    void AddControl(const std::string& path, const InputBinding& binding, Vector2 direction);
    void Update(const Reading& reading);
    void Cancel();

    std::string name, id;
    ActionType type = ActionType::Button;
    /// Whether what is held while the map is enabled counts at once, or only when pressed anew.
    bool initialStateCheck = false;
    std::vector<InputBinding> bindings;
    std::vector<Control> controls;
    Vector2 value;
    const InputBinding* source = nullptr;
    bool inProgress = false;
    bool waitsForRest = false;
};

/// Actions that are enabled together, such as those of the menus.
class InputActionMap {
public:
    const std::string& Name() const { return name; }
    const std::vector<InputAction>& Actions() const { return actions; }
    /// Null when there is none.
    InputAction* Find(std::string_view action);
    bool Enabled() const { return enabled; }
    void Enable();
    void Disable();
    /// Only the bindings of one group, such as those of gamepads.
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

/// The player's actions in maps, made from a JSON description: {"name", "maps": [{"name", "actions": [{"name", "type",
/// "initialStateCheck", "bindings": [{"path", "group"}]}]}]}. All maps are disabled at first.
class InputActions {
public:
    /// Throws JsonError for a description that can't be read or names an unknown control.
    InputActions(Input& input, const Json& description);
    ~InputActions();
    InputActions(const InputActions&) = delete;
    InputActions& operator=(const InputActions&) = delete;

    const std::string& Name() const { return name; }
    const std::vector<InputActionMap>& Maps() const { return maps; }
    /// Null when there is none.
    InputActionMap* FindMap(std::string_view map);
    /// By name, or by "Map/Action" where several maps have one.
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
