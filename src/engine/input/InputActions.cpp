/*
 * Maps controls of any device to named actions, as described in JSON. The constructor reads the
 * maps, resolves binding paths to controls and registers with Input, whose Update then calls this
 * one once per frame. For each action of an enabled map, Read combines its controls into one
 * reading, and InputAction::Update turns that into a value and events. Enabling works on single
 * controls, and a map counts as enabled while at least one of its controls is.
 */
#include "engine/input/InputActions.h"

namespace Engine {
namespace {
/// Value of a button from which it counts as pressed.
constexpr float PressPoint = 0.5f;
}  // namespace

void InputBinding::Describe(Fields& fields) {
    fields("path", path)("up", up)("down", down)("left", left)("right", right)("group", group);
}

// Actions

void InputAction::Describe(Fields& fields) {
    fields("name", name)("id", id)("type", type)("initialStateCheck", initialStateCheck)("bindings", bindings);
}

// Adds the controls of one binding in a row, which InputActions::Read relies on to combine them. A
// button given as path points along x, where button actions look for their value. Controls keep
// pointers to their bindings, so the list of bindings must not change afterwards.
void InputAction::FindControls() {
    for (const InputBinding& binding : bindings) {
        AddControl(binding.path, binding, {1, 0});
        AddControl(binding.up, binding, {0, 1});
        AddControl(binding.down, binding, {0, -1});
        AddControl(binding.left, binding, {-1, 0});
        AddControl(binding.right, binding, {1, 0});
    }
}

void InputAction::AddControl(const std::string& path, const InputBinding& binding, Vector2 direction) {
    if (path.empty()) return;
    // Without a slash, the whole path is the device and the name is empty. Both limits keep substr
    // within the string.
    size_t slash = std::min(path.find('/'), path.size());
    std::string_view device = std::string_view(path).substr(0, slash);
    std::string_view name = std::string_view(path).substr(std::min(slash + 1, path.size()));
    auto add = [&](Control::Kind kind, auto control, std::optional<GamepadFamily> family = {}) {
        // A wrong name fails while loading instead of leaving an action that never reacts.
        if (!control) throw JsonError("action " + this->name + ": there is no control \"" + path + "\"");
        controls.push_back({kind, int(*control), family, direction, &binding});
    };
    if (device == "Keyboard") return add(Control::Kind::Key, EnumFromName<Key>(name));
    if (device == "Mouse") return add(Control::Kind::MouseButton, EnumFromName<MouseButton>(name));
    // "Xbox/South" is limited to one family. "Gamepad" names no family, so the limit stays empty
    // and every gamepad matches.
    auto family = EnumFromName<GamepadFamily>(device);
    if (!family && device != "Gamepad")
        throw JsonError("action " + this->name + ": there is no device \"" + path + "\"");
    if (auto stick = EnumFromName<GamepadStick>(name)) return add(Control::Kind::GamepadStick, stick, family);
    add(Control::Kind::GamepadButton, EnumFromName<GamepadButton>(name), family);
}

// A button starts when its peak reaches 0.5 and is cancelled when its value is below that. A key
// tapped between two frames has peak 1 and value 0, so all three events are raised in this one
// call. A Value action looks only at the current value, so it doesn't notice such a tap.
void InputAction::Update(const Reading& reading) {
    bool isButton = type == ActionType::Button;
    bool atRest = isButton ? reading.value.x < PressPoint : reading.value == Vector2();
    if (waitsForRest) {
        waitsForRest = !atRest;
        // Also returns in the frame in which rest is reached, because the peak of a trigger may
        // still be high then and would start the action.
        return;
    }
    source = reading.source;
    bool begins = !inProgress && (isButton ? reading.peak >= PressPoint : !atRest);
    if (begins || (!isButton && !atRest && reading.value != value)) {
        // Set before the events, so handlers can read it. A button keeps the value it started
        // with: a trigger caught at 0.6 stays at 0.6 when pulled further.
        value = isButton ? Vector2{reading.peak, 0} : reading.value;
        inProgress = true;
        if (begins) OnStarted(*this);
        OnPerformed(*this);
    }
    if (atRest) Cancel();
}

void InputAction::Cancel() {
    // Handlers of OnCancelled already see the value zero and no progress. An idle action raises
    // nothing.
    value = {};
    source = nullptr;
    if (std::exchange(inProgress, false)) OnCancelled(*this);
}

// Maps

void InputActionMap::Describe(Fields& fields) {
    fields("name", name)("id", id)("actions", actions);
}

InputAction* InputActionMap::Find(std::string_view action) {
    for (auto& one : actions) {
        if (one.name == action) return &one;
    }
    return nullptr;
}

// Switches the controls that isMeant selects, then derives the map's state from all of them.
// Disabling the gamepad group thus leaves a map enabled if its keyboard controls still are.
template <class Choice>
void InputActionMap::SetEnabled(bool value, Choice isMeant) {
    enabled = false;
    for (auto& action : actions) {
        bool anew = false;
        for (auto& control : action.controls) {
            // The exchange stands before the "or" so that it runs for every control, even when an
            // earlier one has already changed.
            if (isMeant(control)) anew = std::exchange(control.enabled, value) != value || anew;
            enabled = enabled || control.enabled;
        }
        if (anew && value && !action.inProgress && !action.initialStateCheck) {
            // Runs after the loop over the controls, since disabled ones read as nothing. Asks for
            // the peak, so a press earlier in this frame counts as held, too.
            action.waitsForRest = owner->Read(action).peak >= PressPoint;
        }
    }
    // An action whose controls were disabled in a map that stays enabled isn't cancelled here: its
    // reading is now zero, so the next Update does it.
    if (enabled) return;
    for (auto& action : actions) action.Cancel();
}

void InputActionMap::Enable() {
    SetEnabled(true, [](auto&) { return true; });
}
void InputActionMap::Disable() {
    SetEnabled(false, [](auto&) { return true; });
}
// The group must match exactly; an empty name selects the bindings without a group.
void InputActionMap::Enable(std::string_view group) {
    SetEnabled(true, [group](auto& control) { return control.binding->group == group; });
}
void InputActionMap::Disable(std::string_view group) {
    SetEnabled(false, [group](auto& control) { return control.binding->group == group; });
}

// All maps together

InputActions::InputActions(Input& input, const Json& description) : input(input) {
    JsonReader().ReadObject(description, [this](Fields& fields) { fields("name", name)("maps", maps); });
    // Comes after all maps are read, because owners and controls are linked by pointers into these
    // vectors, which must not grow any more.
    for (auto& map : maps) {
        map.owner = this;
        for (auto& action : map.actions) action.FindControls();
    }
    // Comes last, so a description that throws leaves no pointer to a half-built object in Input.
    input.actions.push_back(this);
}

InputActions::~InputActions() {
    // Uses input, which must therefore outlive this object.
    std::erase(input.actions, this);
}

InputActionMap* InputActions::FindMap(std::string_view map) {
    for (auto& one : maps) {
        if (one.name == map) return &one;
    }
    return nullptr;
}

InputAction* InputActions::FindAction(std::string_view path) {
    size_t slash = path.find('/');
    if (slash != path.npos) {
        InputActionMap* map = FindMap(path.substr(0, slash));
        return map ? map->Find(path.substr(slash + 1)) : nullptr;
    }
    // Without a map name, the first map that has such an action wins.
    for (auto& map : maps) {
        if (InputAction* action = map.Find(path)) return action;
    }
    return nullptr;
}

void InputActions::Enable() {
    for (auto& map : maps) map.Enable();
}
void InputActions::Disable() {
    for (auto& map : maps) map.Disable();
}

void InputActions::Update() {
    for (auto& map : maps) {
        for (auto& action : map.actions) {
            // An event handler may disable the map.
            if (map.enabled) action.Update(Read(action));
        }
    }
}

// Adds up the controls of each binding and returns the value and source of the strongest binding;
// on a tie, the earlier one. The peak is the highest of all bindings, so it may come from another
// than the value. Left and right held together cancel out to zero, but still have peak 1.
InputAction::Reading InputActions::Read(const InputAction& action) const {
    InputAction::Reading strongest, binding;
    for (size_t i = 0; i < action.controls.size(); ++i) {
        const InputAction::Control& control = action.controls[i];
        const InputAction::Reading reading = control.enabled ? Read(control) : InputAction::Reading();
        binding.value += reading.value;
        binding.peak = std::max(binding.peak, reading.peak);
        // More controls of the same binding follow, so its sum isn't complete yet.
        if (i + 1 < action.controls.size() && action.controls[i + 1].binding == control.binding) continue;
        // Two keys pressed together, such as up and left, don't give a higher value than one.
        float length = Length(binding.value);
        // Up and right give (1, 1) with length 1.41, which becomes about (0.71, 0.71). Shorter
        // values, as of a stick moved halfway, stay as they are.
        if (length > 1) binding.value = binding.value * (1 / length);
        if (length > Length(strongest.value)) {
            strongest.value = binding.value;
            strongest.source = control.binding;
        }
        strongest.peak = std::max(strongest.peak, binding.peak);
        binding = {};
    }
    return strongest;
}

InputAction::Reading InputActions::Read(const InputAction::Control& control) const {
    using Kind = InputAction::Control::Kind;
    size_t index = size_t(control.index);
    auto button = [&](bool held, bool pressed, bool taken) {
        // A taken press gives neither value nor peak, so an action already in progress is
        // cancelled as well.
        if (taken) return InputAction::Reading();
        return InputAction::Reading{.value = control.direction * (held ? 1.0f : 0.0f),
                                    .peak = held || pressed ? 1.0f : 0.0f};
    };
    if (control.kind == Kind::Key) {
        return button(input.keysHeld[index], input.keysPressed[index], input.keysTaken[index]);
    }
    if (control.kind == Kind::MouseButton) {
        return button(input.mouse.buttons[index], input.mousePressed[index], input.mouseTaken[index]);
    }
    InputAction::Reading strongest;
    // If several gamepads match, the strongest one counts; their values aren't added. The source
    // stays null here, as the caller fills it in.
    for (const Gamepad& gamepad : input.gamepads) {
        if (control.family && *control.family != gamepad.info.family) continue;
        bool isStick = control.kind == Kind::GamepadStick;
        // A stick brings its own direction, so the one of the control is used only for buttons.
        Vector2 value = isStick ? gamepad.sticks[index] : control.direction * gamepad.buttons[index];
        if (Length(value) > Length(strongest.value)) strongest.value = value;
        strongest.peak = std::max(strongest.peak, isStick ? Length(value) : gamepad.peaks[index]);
    }
    return strongest;
}

}  // namespace Engine
