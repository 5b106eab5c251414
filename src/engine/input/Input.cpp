/*
 * Turns the raw events of keyboards, mice, touches and gamepads into the state of the current
 * frame. Update drives it: BeginFrame clears what lasted one frame and replays touch changes that
 * were held back, then each queued event goes to the Handle overload for its type and on to the
 * listeners of OnEvent. Queued states of virtual mice follow, and the actions come after them, so
 * they read finished state. Virtual mice raise events under their own number but leave the state
 * of the real mouse alone.
 */
#include "engine/input/Input.h"

#include "engine/base/EnumNames.h"
#include "engine/input/Haptics.h"
#include "engine/input/InputActions.h"

namespace Engine {
namespace {
const WorldLocal<Input> inputs;

// Ignores a report that matches the held state, so a repeated key down is no new press. Down and
// up within one frame set both pressed and released, while held ends as false.
template <class Set>
void Change(bool down, size_t index, Set& pressed, Set& held, Set& released) {
    if (held[index] == down) return;
    held[index] = down;
    (down ? pressed : released)[index] = true;
}

bool Ends(TouchPhase phase) {
    return phase == TouchPhase::Ended || phase == TouchPhase::Cancelled;
}
}  // namespace

void InputQueue::Push(InputEvent event) {
    events.push_back(std::move(event));
}

Input::Input(World& world) : world(world) {
    LoopSystem* system = FindSystem(world.Loop(), typeid(Phase::PollInput));
    // The loop keeps a pointer to this object, so it must stay at its address for as long as the
    // loop can call it.
    if (system) system->update = [this] { Update(); };
}

Input& Input::Of(World& world) {
    return inputs.Get(world);
}

void Input::Update() {
    BeginFrame();
    // Events that handlers push from here on land in the other vector, so they wait for the next
    // frame and don't disturb the loop.
    std::swap(current, queue.events);
    for (const InputEvent& event : current) {
        // State changes first, so a listener that asks Input already sees the effect of the event.
        std::visit([this](auto& one) { Handle(one); }, event);
        OnEvent(event);
    }
    current.clear();
    // These loops use indices and read the size anew in each round because listeners may add mice
    // or queue states, which can reallocate the vectors.
    for (size_t i = 0; i < virtualMice.size(); ++i) {
        VirtualMouse& virtualMouse = *virtualMice[i];
        for (size_t state = 0; state < virtualMouse.queued.size(); ++state) {
            // Apply gets a copy, since a listener that queues another state could move the
            // original in memory.
            Apply(virtualMouse, MouseState(virtualMouse.queued[state]));
        }
        virtualMouse.queued.clear();
    }
    for (size_t i = 0; i < actions.size(); ++i) actions[i]->Update();
    Haptics::Of(world).Update();
    OnUpdated();
}

void Input::BeginFrame() {
    keysPressed = keysReleased = {};
    mousePressed = mouseReleased = {};
    mouse.delta = mouse.scroll = {};
    // Starts from the present value, so a held button keeps its peak without new events. A trigger
    // that falls from 0.8 to 0 still has a peak of 0.8 in that frame and 0 in the next.
    for (Gamepad& gamepad : gamepads) gamepad.peaks = gamepad.buttons;

    // Ended touches go before the waiting changes are replayed; otherwise a new touch of the same
    // finger would be held back again.
    std::erase_if(touches, [](const Touch& touch) { return Ends(touch.phase); });
    for (Touch& touch : touches) {
        // The time restarts in the frame after a change and then adds up: with frames of 0.02
        // seconds, it is 0.02, then 0.04.
        if (touch.phase != TouchPhase::Stationary) touch.deltaTime = 0;
        touch.deltaTime += world.Time().UnscaledDelta();
        touch.phase = TouchPhase::Stationary;
        touch.delta = {};
    }
    // Handle may put changes back into waiting, so the loop needs a list of its own. Replaying
    // them before the new events keeps each finger's changes in order.
    std::swap(waiting, due);
    for (const TouchChange& change : due) Handle(change);
    due.clear();
}

std::string Input::LabelOf(Key key) const {
    const std::string label = layout ? layout(key) : "";
    return label.empty() ? std::string(EnumName(key)) : label;
}

void Input::Handle(const KeyChange& change) {
    // Must run before Change, which updates the held state. A repeated key down thus doesn't make
    // a taken key available again.
    if (change.down && !Held(change.key)) keysTaken[size_t(change.key)] = false;
    Change(change.down, size_t(change.key), keysPressed, keysHeld, keysReleased);
}

// Mouse and touch

void Input::Handle(const MouseMove& move) {
    if (move.mouse) return;
    // Adds up, so several moves in one frame give the whole distance.
    mouse.delta += move.position - mouse.position;
    mouse.position = move.position;
    if (mouseIsFinger) Handle(TouchChange{0, TouchPhase::Moved, mouse.position});
}

void Input::Handle(const MouseButtonChange& change) {
    if (change.mouse) return;
    if (change.down) mouseTaken[size_t(change.button)] = false;
    Change(change.down, size_t(change.button), mousePressed, mouse.buttons, mouseReleased);
    if (change.button != MouseButton::Left) return;
    // A press becomes finger 0 only while no touch is listed. The release ends that finger only if
    // the press began it.
    if (change.down ? touches.empty() : mouseIsFinger) {
        mouseIsFinger = change.down;
        Handle(TouchChange{0, change.down ? TouchPhase::Began : TouchPhase::Ended, mouse.position});
    }
}

void Input::Handle(const MouseScroll& scroll) {
    if (!scroll.mouse) mouse.scroll += scroll.steps;
}

// Two quick taps that arrive in one frame are spread over four: the first frame shows Began, the
// second Ended, the third the new Began and the fourth its Ended.
void Input::Handle(const TouchChange& change) {
    auto sameFinger = [&](auto& other) { return other.finger == change.finger; };
    auto touch = std::find_if(touches.begin(), touches.end(), sameFinger);
    bool known = touch != touches.end();
    // A touch can't begin and end in the same frame: the end waits for the next one, and so do all later changes.
    if (std::any_of(waiting.begin(), waiting.end(), sameFinger) ||
        (known && (Ends(touch->phase) || (touch->phase == TouchPhase::Began && Ends(change.phase))))) {
        waiting.push_back(change);
        return;
    }
    if (!known) {
        if (change.phase == TouchPhase::Began) {
            touches.push_back({change.finger, change.phase, change.position, {}, change.pressure, 0});
        }
        // Moves and ends of a finger that isn't listed are dropped.
        return;
    }
    touch->delta += change.position - touch->position;
    touch->position = change.position;
    touch->pressure = change.pressure;
    // A new touch stays Began for its whole first frame even if it moves, but its position and
    // delta follow.
    if (touch->phase != TouchPhase::Began) touch->phase = change.phase;
}

void Input::Handle(const FocusLost&) {
    // Going through Handle marks held keys as released in this frame; those not held are
    // unaffected.
    for (size_t key = 0; key < keysHeld.size(); ++key) Handle(KeyChange{Key(key), false});
    for (size_t button = 0; button < mouse.buttons.size(); ++button) {
        Handle(MouseButtonChange{MouseButton(button), false});
    }
    for (size_t i = touches.size(); i-- > 0;) {
        Touch touch = touches[i];
        Handle(TouchChange{touch.finger, TouchPhase::Cancelled, touch.position, touch.pressure});
    }
    for (Gamepad& gamepad : gamepads) {
        gamepad.buttons = {};
        gamepad.sticks = {};
    }
}

// Gamepads

Gamepad* Input::FindGamepad(int id) {
    // The result points into the vector, so it is valid only until a gamepad is added or removed.
    auto found = std::find_if(gamepads.begin(), gamepads.end(), [id](Gamepad& one) { return one.info.id == id; });
    return found == gamepads.end() ? nullptr : &*found;
}

const Gamepad* Input::CurrentGamepad() const {
    const Gamepad* last = const_cast<Input*>(this)->FindGamepad(lastGamepad);
    // If the last used gamepad is gone, the one connected most recently takes its place.
    return last || gamepads.empty() ? last : &gamepads.back();
}

void Input::Handle(const GamepadAdded& added) {
    if (FindGamepad(added.info.id)) return;
    gamepads.push_back({added.info});
    lastGamepad = added.info.id;
}

void Input::Handle(const GamepadRemoved& removed) {
    std::erase_if(gamepads, [&](Gamepad& gamepad) { return gamepad.info.id == removed.id; });
}

void Input::Handle(const GamepadButtonChange& change) {
    Gamepad* gamepad = FindGamepad(change.id);
    if (!gamepad) return;
    gamepad->buttons[size_t(change.button)] = change.value;
    float& peak = gamepad->peaks[size_t(change.button)];
    peak = std::max(peak, change.value);
    lastGamepad = change.id;
}

void Input::Handle(const GamepadStickMove& move) {
    Gamepad* gamepad = FindGamepad(move.id);
    if (!gamepad) return;
    gamepad->sticks[size_t(move.stick)] = move.value;
    lastGamepad = move.id;
}

// Virtual mice

void Input::Add(VirtualMouse& virtualMouse) {
    if (virtualMouse.input) return;
    virtualMouse.input = this;
    // Numbers start at 1, as 0 is the real mouse. A mouse that is added again gets a new one.
    virtualMouse.number = ++lastMouse;
    virtualMice.push_back(&virtualMouse);
    OnEvent(MouseMove{virtualMouse.state.position, virtualMouse.number, false});
}

// The order matters: Rest does nothing while a button is down or states are queued, and it needs
// input to raise its event. So buttons are released and the queue is emptied first, and input is
// cleared last.
void Input::Remove(VirtualMouse& virtualMouse) {
    if (!Has(virtualMouse)) return;
    MouseState atRest = virtualMouse.state;
    atRest.buttons = {};
    Apply(virtualMouse, atRest);
    std::erase(virtualMice, &virtualMouse);
    virtualMouse.queued.clear();
    virtualMouse.Rest();
    virtualMouse.input = nullptr;
}

// Moves before it changes buttons, so that a click happens at the new position. The delta follows
// from the positions; delta and scroll of the given state are ignored.
void Input::Apply(VirtualMouse& virtualMouse, const MouseState& state) {
    if (state.position != virtualMouse.state.position) {
        virtualMouse.Move(state.position, state.position - virtualMouse.state.position);
    }
    for (size_t i = 0; i < state.buttons.size(); ++i) {
        if (std::exchange(virtualMouse.state.buttons[i], state.buttons[i]) == state.buttons[i]) continue;
        virtualMouse.points = true;
        OnEvent(MouseButtonChange{MouseButton(i), state.buttons[i], virtualMouse.number});
    }
}

void VirtualMouse::Move(Vector2 position, Vector2 delta) {
    state.position = position;
    state.delta = delta;
    // Set only while connected, because Rest uses input without a check once points is true.
    points = input != nullptr;
    if (input) input->OnEvent(MouseMove{position, number});
}

void VirtualMouse::Rest() {
    // Queued states count as a press, since they are still to be applied.
    const bool isPressed = !queued.empty() || std::ranges::find(state.buttons, true) != state.buttons.end();
    if (!points || isPressed) return;
    points = false;
    input->OnEvent(MouseMove{state.position, number, false});
}

void VirtualMouse::Scroll(Vector2 steps) {
    state.scroll = steps;
    // Zero steps reset the stored scroll without raising an event.
    if (input && steps != Vector2()) input->OnEvent(MouseScroll{steps, number});
}

}  // namespace Engine
