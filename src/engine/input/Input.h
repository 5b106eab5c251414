#pragma once

#include <array>
#include <span>

#include "engine/base/Event.h"
#include "engine/input/InputEvents.h"
#include "engine/world/World.h"

namespace Engine {

class Input;
class InputActions;

/// A finger on the screen. It is listed from the frame in which it came down to the one in which it was lifted, which
/// are never the same.
struct Touch {
    int finger = 0;
    TouchPhase phase = TouchPhase::Began;
    Vector2 position, delta;
    float pressure = 1;
    /// Seconds since its last change.
    float deltaTime = 0;
};

struct Gamepad {
    GamepadInfo info;
    std::array<float, size_t(GamepadButton::Count)> buttons{};
    /// The most that each button was pressed since the last frame.
    std::array<float, size_t(GamepadButton::Count)> peaks{};
    std::array<Vector2, size_t(GamepadStick::Count)> sticks{};
};

struct MouseState {
    Vector2 position, delta, scroll;
    std::array<bool, size_t(MouseButton::Count)> buttons{};
};

/// A mouse that code moves, such as a cursor driven by a gamepad. It works on the interface like a real one while Input
/// has it.
class VirtualMouse {
public:
    const MouseState& State() const { return state; }
    void Move(Vector2 position, Vector2 delta);
    void Scroll(Vector2 steps);
    /// Position and buttons take effect at the beginning of the next frame, after those queued before.
    void Queue(const MouseState& value) { queued.push_back(value); }

private:
    friend class Input;
    MouseState state;
    std::vector<MouseState> queued;
    /// Null and 0 while it is not in use.
    Input* input = nullptr;
    int number = 0;
};

/// The input devices of a world as they are in this frame: what is held, and what has changed since the last one.
class Input {
public:
    explicit Input(World& world);

    static Input& Of(World& world);
    static Input& Current() { return Of(World::Current()); }

    InputQueue& Queue() { return queue; }

    /// Pressed and released: since the last frame, perhaps both.
    bool Pressed(Key key) const { return keysPressed[size_t(key)]; }
    bool Held(Key key) const { return keysHeld[size_t(key)]; }
    bool Released(Key key) const { return keysReleased[size_t(key)]; }
    bool Pressed(MouseButton button) const { return mousePressed[size_t(button)]; }
    bool Held(MouseButton button) const { return mouse.buttons[size_t(button)]; }
    bool Released(MouseButton button) const { return mouseReleased[size_t(button)]; }

    /// Whoever uses a press keeps it from the player's actions, such as the interface: they don't see it until the next
    /// one.
    void Take(Key key) { keysTaken[size_t(key)] = true; }
    void Take(MouseButton button) { mouseTaken[size_t(button)] = true; }

    const MouseState& Mouse() const { return mouse; }
    /// While no finger touches the screen, the left mouse button is finger 0.
    std::span<const Touch> Touches() const { return touches; }
    /// Of the screen; 0 when unknown.
    float DotsPerInch() const { return dotsPerInch; }
    void SetDotsPerInch(float value) { dotsPerInch = value; }

    /// In units of gravity; zero until a device reports it.
    Vector3 Acceleration() const { return sensors[size_t(Sensor::Accelerometer)]; }

    /// In order of connection.
    std::span<const Gamepad> Gamepads() const { return gamepads; }
    /// The one used last; null when there is none.
    const Gamepad* CurrentGamepad() const;

    /// Does nothing when it is there already.
    void Add(VirtualMouse& mouse);
    void Remove(VirtualMouse& mouse);
    bool Has(const VirtualMouse& mouse) const { return mouse.input == this; }

    /// Each event when it takes effect, for whoever needs their order, such as the interface. Those of virtual mice
    /// too.
    Event<const InputEvent&> OnEvent;
    /// After everything is up to date, also the actions.
    Event<> OnUpdated;

    /// The frame loop calls it.
    void Update();

private:
    friend class InputActions;
    friend class VirtualMouse;
    using KeySet = std::array<bool, size_t(Key::Count)>;
    using ButtonSet = std::array<bool, size_t(MouseButton::Count)>;

    void BeginFrame();
    void Handle(const KeyChange& change);
    void Handle(const TypedText&) {}
    void Handle(const MouseMove& move);
    void Handle(const MouseButtonChange& change);
    void Handle(const MouseScroll& scroll);
    void Handle(const TouchChange& change);
    void Handle(const GamepadAdded& added);
    void Handle(const GamepadRemoved& removed);
    void Handle(const GamepadButtonChange& change);
    void Handle(const GamepadStickMove& move);
    void Handle(const SensorReading& reading) { sensors[size_t(reading.sensor)] = reading.value; }
    void Handle(const FocusLost&);
    Gamepad* FindGamepad(int id);
    void Apply(VirtualMouse& virtualMouse, const MouseState& state);

    World& world;
    InputQueue queue;
    std::vector<InputEvent> current;
    KeySet keysPressed{}, keysHeld{}, keysReleased{}, keysTaken{};
    ButtonSet mousePressed{}, mouseReleased{}, mouseTaken{};
    MouseState mouse;
    std::vector<Touch> touches;
    /// Came too early for this frame.
    std::vector<TouchChange> waiting, due;
    bool mouseIsFinger = false;
    std::array<Vector3, size_t(Sensor::Count)> sensors{};
    std::vector<Gamepad> gamepads;
    int lastGamepad = 0;
    std::vector<VirtualMouse*> virtualMice;
    int lastMouse = 0;
    std::vector<InputActions*> actions;
    float dotsPerInch = 0;
};

}  // namespace Engine
