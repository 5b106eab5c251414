#pragma once

#include <array>
#include <functional>
#include <span>

#include "engine/base/Event.h"
#include "engine/input/InputEvents.h"
#include "engine/world/World.h"

namespace Engine {

class Input;
class InputActions;

/// A finger on the screen. It is listed from the frame in which it touches the screen to the one in which it is lifted.
/// These are always different frames, even for the quickest tap.
struct Touch {
    int finger = 0;
    TouchPhase phase = TouchPhase::Began;
    Vector2 position, delta;
    float pressure = 1;
    /// Seconds since the touch last changed.
    float deltaTime = 0;
};

struct Gamepad {
    GamepadInfo info;
    std::array<float, size_t(GamepadButton::Count)> buttons{};
    /// The highest value of each button since the last frame. Shows buttons that were pressed and released in between.
    std::array<float, size_t(GamepadButton::Count)> peaks{};
    std::array<Vector2, size_t(GamepadStick::Count)> sticks{};
};

struct MouseState {
    Vector2 position, delta, scroll;
    std::array<bool, size_t(MouseButton::Count)> buttons{};
};

/// A mouse that is controlled in code, such as a cursor that a gamepad moves. After Input::Add, the UI reacts to it as
/// to a real mouse.
class VirtualMouse {
public:
    const MouseState& State() const { return state; }
    void Move(Vector2 position, Vector2 delta);
    void Scroll(Vector2 steps);
    /// Ends hovering until the mouse is moved or pressed. Call it while nobody uses the mouse. Does nothing during a
    /// press.
    void Rest();
    /// Sets position and buttons at the beginning of the next frame. Several queued states are applied in order.
    void Queue(const MouseState& value) { queued.push_back(value); }

private:
    friend class Input;
    MouseState state;
    std::vector<MouseState> queued;
    bool points = false;
    /// Null and 0 unless Input::Add was called.
    Input* input = nullptr;
    int number = 0;
};

/// The state of a world's input devices in the current frame: what is held, and what has changed since the last frame.
class Input {
public:
    explicit Input(World& world);

    static Input& Of(World& world);
    static Input& Current() { return Of(World::Current()); }

    InputQueue& Queue() { return queue; }

    /// Pressed and Released return true if the key or button was pressed or released since the last frame. Both can be
    /// true at once.
    bool Pressed(Key key) const { return keysPressed[size_t(key)]; }
    bool Held(Key key) const { return keysHeld[size_t(key)]; }
    bool Released(Key key) const { return keysReleased[size_t(key)]; }
    bool Pressed(MouseButton button) const { return mousePressed[size_t(button)]; }
    bool Held(MouseButton button) const { return mouse.buttons[size_t(button)]; }
    bool Released(MouseButton button) const { return mouseReleased[size_t(button)]; }

    /// Returns what is printed on a key, in capitals: "A" for Key::Q on a French keyboard. Keyboards for other
    /// alphabets have Latin letters, too, in the usual places.
    std::string LabelOf(Key key) const;
    /// Sets the function that knows the player's keyboard layout. It returns an empty string for keys without a label.
    void SetLayout(std::function<std::string(Key)> labels) { layout = std::move(labels); }

    /// Marks a press as used, for example by the UI. The player's actions then ignore the key or button until it is
    /// pressed again.
    void Take(Key key) { keysTaken[size_t(key)] = true; }
    void Take(MouseButton button) { mouseTaken[size_t(button)] = true; }

    const MouseState& Mouse() const { return mouse; }
    /// Returns the fingers on the screen. If there are none, a pressed left mouse button is reported as finger 0.
    std::span<const Touch> Touches() const { return touches; }
    /// Resolution of the screen; 0 if unknown.
    float DotsPerInch() const { return dotsPerInch; }
    void SetDotsPerInch(float value) { dotsPerInch = value; }

    /// Returns the device's acceleration in multiples of gravity. Zero if no device reports it.
    Vector3 Acceleration() const { return sensors[size_t(Sensor::Accelerometer)]; }

    /// Returns the gamepads in the order in which they were connected.
    std::span<const Gamepad> Gamepads() const { return gamepads; }
    /// Returns the gamepad that was used last; null if there is none.
    const Gamepad* CurrentGamepad() const;

    /// Connects a virtual mouse. Does nothing if it is already connected.
    void Add(VirtualMouse& mouse);
    void Remove(VirtualMouse& mouse);
    bool Has(const VirtualMouse& mouse) const { return mouse.input == this; }

    /// Raised for every event, in order, including those of virtual mice. Use it if the order matters, as for the UI.
    Event<const InputEvent&> OnEvent;
    /// Raised once per frame, after all state and the actions have been updated.
    Event<> OnUpdated;

    /// Called by the frame loop.
    void Update();

private:
    friend class InputActions;
    friend class VirtualMouse;
    using KeySet = std::array<bool, size_t(Key::Count)>;
    using ButtonSet = std::array<bool, size_t(MouseButton::Count)>;

    void BeginFrame();
    void Handle(const KeyChange& change);
    void Handle(const TypedText&) {}
    void Handle(const ComposedText&) {}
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
    /// Touch changes that must wait for the next frame, and those that are being handled now.
    std::vector<TouchChange> waiting, due;
    /// True while the left mouse button is reported as a finger.
    bool mouseIsFinger = false;
    std::array<Vector3, size_t(Sensor::Count)> sensors{};
    std::vector<Gamepad> gamepads;
    int lastGamepad = 0;
    std::vector<VirtualMouse*> virtualMice;
    int lastMouse = 0;
    std::vector<InputActions*> actions;
    float dotsPerInch = 0;
    std::function<std::string(Key)> layout;
};

}  // namespace Engine
