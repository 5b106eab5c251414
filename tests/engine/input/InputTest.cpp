/*
 * Tests the way of input from the devices to the game. Changes come from a test's pushes into the
 * queue or from SDL events given to HardwareInput. World::RunFrame applies what is queued, after
 * which Input answers for the new frame and InputActions report to their subscribers. Tests
 * therefore push, run a frame and then compare. Many keep a text to which callbacks append, so
 * that one comparison covers both what arrived and in which order. Each test creates its own World
 * before it asks for the current Input or Haptics.
 */
#include "engine/input/Input.h"

#include <SDL.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/input/Haptics.h"
#include "engine/input/HardwareInput.h"
#include "engine/input/InputActions.h"

using namespace Engine;
using testing::ElementsAre;

namespace {
// Two tests share these bindings. Steer has initialStateCheck, so it reports a control that is
// already held when its map is enabled; Fire and Select lack it. Fire names the right shoulder for
// Switch only, so the same button of an Xbox gamepad must not trigger it.
const char* const Description = R"({"name": "Test", "maps": [
    {"name": "Menu", "actions": [
        {"name": "Select", "type": "Button", "bindings": [{"path": "Gamepad/South"}, {"path": "Xbox/South"}]}]},
    {"name": "Flight", "actions": [
        {"name": "Steer", "type": "Value", "initialStateCheck": true, "bindings": [
            {"path": "Gamepad/LeftStick", "group": "Gamepad"},
            {"up": "Keyboard/W", "down": "Keyboard/S", "left": "Keyboard/A", "right": "Keyboard/D"}]},
        {"name": "Fire", "type": "Button", "bindings": [
            {"path": "Gamepad/RightTrigger", "group": "Gamepad"}, {"path": "Switch/RightShoulder", "group": "Gamepad"},
            {"path": "Mouse/Left"}]}]}],
    "controlSchemes": [{"name": "Gamepad", "bindingGroup": "Gamepad", "devices": ["Gamepad"]}]})";

// Gives finger and phase of each touch in the order of Touches, such as "0Began", so that a check
// also covers the order of the list.
std::vector<std::string> Phases(const Input& input) {
    std::vector<std::string> phases;
    for (auto& touch : input.Touches())
        phases.push_back(std::to_string(touch.finger) + std::string(EnumName(touch.phase)));
    return phases;
}

/// Records what an action reports.
class Heard {
public:
    // The callbacks hold a pointer to this object, so it must stay where it was created. A
    // performed action adds its value, such as "+0.5,0.0", and a cancelled one adds "-".
    explicit Heard(InputAction& action) {
        subscriptions += action.OnPerformed.Subscribe(
            [this](auto& a) { text += fmt::format("+{:.1f},{:.1f}", a.Value().x, a.Value().y); });
        subscriptions += action.OnCancelled.Subscribe([this](auto&) { text += "-"; });
    }
    // Empties the record, so that each check sees just what came since the last one.
    std::string Take() { return std::exchange(text, ""); }

private:
    std::string text;
    Subscriptions subscriptions;
};
}  // namespace

TEST(Input, KeysChangeAtMostOncePerFrame) {
    World world;
    Input& input = Input::Current();
    auto state = [&](Key key) { return std::array{input.Pressed(key), input.Held(key), input.Released(key)}; };
    input.Queue().Push(KeyChange{Key::Escape, true});
    input.Queue().Push(KeyChange{Key::Menu, true});
    // Press and release fall into one frame, and neither gets lost: Menu counts as pressed and as
    // released, though it isn't held when the frame is over.
    input.Queue().Push(KeyChange{Key::Menu, false});
    // Queued changes have no effect before the next frame.
    EXPECT_THAT(state(Key::Escape), ElementsAre(false, false, false));
    world.RunFrame();
    EXPECT_THAT(state(Key::Escape), ElementsAre(true, true, false));
    EXPECT_THAT(state(Key::Menu), ElementsAre(true, false, true));
    // A held key that is reported as down again, as happens while it repeats, isn't pressed a
    // second time.
    input.Queue().Push(KeyChange{Key::Escape, true, true});
    world.RunFrame();
    EXPECT_THAT(state(Key::Escape), ElementsAre(false, true, false));
    // Once the focus is lost, the release of a key goes to another window. Escape has to be let go
    // here, or it would stay held.
    input.Queue().Push(FocusLost{});
    world.RunFrame();
    EXPECT_THAT(state(Key::Escape), ElementsAre(false, false, true));
    world.RunFrame();
    EXPECT_THAT(state(Key::Escape), ElementsAre(false, false, false));
}

TEST(Input, TouchesReportEachPhaseInAFrameOfItsOwn) {
    World world;
    Input& input = Input::Current();
    auto touch = [&](int finger, TouchPhase phase, Vector2 position = {}) {
        input.Queue().Push(TouchChange{finger, phase, position, 0.5f});
    };
    // A tap and the next touch of the same finger arrive in one frame. They are reported over three frames.
    touch(0, TouchPhase::Began, {10, 10});
    touch(0, TouchPhase::Moved, {14, 10});
    touch(0, TouchPhase::Ended, {14, 10});
    touch(0, TouchPhase::Began, {50, 50});
    touch(1, TouchPhase::Began);
    world.RunFrame(0.1);
    // Began takes in the movement that follows it, so the position is already (14, 10). Ended and
    // the second Began of finger 0 wait for frames of their own, which doesn't hold up finger 1.
    EXPECT_THAT(Phases(input), ElementsAre("0Began", "1Began"));
    EXPECT_EQ(input.Touches()[0].position, Vector2(14, 10));
    EXPECT_EQ(input.Touches()[0].pressure, 0.5f);
    touch(1, TouchPhase::Moved, {3, 4});
    world.RunFrame(0.1);
    EXPECT_THAT(Phases(input), ElementsAre("0Ended", "1Moved"));
    EXPECT_EQ(input.Touches()[1].delta, Vector2(3, 4));
    world.RunFrame(0.1);
    // Finger 0 left the list when its first touch ended, so its next touch stands behind finger 1.
    // Touches()[0] is now finger 1, whose delta is zero again because it didn't move in this
    // frame.
    EXPECT_THAT(Phases(input), ElementsAre("1Stationary", "0Began"));
    EXPECT_EQ(input.Touches()[0].delta, Vector2());
    touch(1, TouchPhase::Cancelled);
    touch(0, TouchPhase::Ended);
    world.RunFrame(0.1);
    EXPECT_THAT(Phases(input), ElementsAre("1Cancelled", "0Ended"));
    // A touch that has ended or was cancelled is listed for one frame and then disappears.
    world.RunFrame(0.1);
    EXPECT_THAT(Phases(input), ElementsAre());

    // A pressed left mouse button also appears in Touches, as finger 0 at the position of the
    // mouse.
    input.Queue().Push(MouseMove{{7, 8}});
    input.Queue().Push(MouseButtonChange{MouseButton::Left, true});
    world.RunFrame(0.1);
    EXPECT_THAT(Phases(input), ElementsAre("0Began"));
    EXPECT_EQ(input.Touches()[0].position, Vector2(7, 8));
    EXPECT_TRUE(input.Held(MouseButton::Left));
    input.Queue().Push(MouseButtonChange{MouseButton::Left, false});
    world.RunFrame(0.1);
    EXPECT_THAT(Phases(input), ElementsAre("0Ended"));
}

TEST(Input, ActionsWorkOnlyWhileTheirMapIsEnabled) {
    World world;
    Input& input = Input::Current();
    InputQueue& queue = input.Queue();
    InputActions actions(input, ParseJson(Description));
    Heard steer(*actions.FindAction("Steer")), fire(*actions.FindAction("Flight/Fire")),
        select(*actions.FindAction("Select"));
    GamepadInfo info;
    info.id = 3;
    info.family = GamepadFamily::Xbox;
    queue.Push(GamepadAdded{info});
    queue.Push(GamepadStickMove{3, GamepadStick::LeftStick, {0.5f, 0}});
    queue.Push(GamepadButtonChange{3, GamepadButton::RightTrigger, 1});
    queue.Push(GamepadButtonChange{3, GamepadButton::South, 1});
    world.RunFrame();
    // All three controls are held, but no map is enabled yet.
    EXPECT_EQ(steer.Take() + fire.Take() + select.Take(), "");

    // When a map is enabled, held controls report their value at once, but buttons only when pressed again.
    actions.FindMap("Flight")->Enable();
    world.RunFrame();
    EXPECT_EQ(steer.Take(), "+0.5,0.0");
    EXPECT_EQ(fire.Take(), "");
    queue.Push(GamepadButtonChange{3, GamepadButton::RightTrigger, 0});
    world.RunFrame();
    // The trigger was released in the frame before, so this is a new press. Pull and release in
    // one frame still give both reports, with the value 0.7 in between.
    queue.Push(GamepadButtonChange{3, GamepadButton::RightTrigger, 0.7f});
    queue.Push(GamepadButtonChange{3, GamepadButton::RightTrigger, 0});
    world.RunFrame();
    EXPECT_EQ(fire.Take(), "+0.7,0.0-");
    EXPECT_EQ(steer.Take(), "");
    // Fire's binding for this button is meant for Switch, and gamepad 3 belongs to the family
    // Xbox.
    queue.Push(GamepadButtonChange{3, GamepadButton::RightShoulder, 1});
    world.RunFrame();
    EXPECT_EQ(fire.Take(), "");

    queue.Push(KeyChange{Key::W, true});
    queue.Push(KeyChange{Key::D, true});
    world.RunFrame();
    // W and D together make (1, 1), which is shortened to length 1: 1 / √2 ≈ 0.7 for each part.
    // The keys win over the stick, which is still held at 0.5.
    EXPECT_EQ(steer.Take(), "+0.7,0.7");
    // With an argument, this switches off just a part of the map. The keys no longer count, while
    // the stick does and takes over with its 0.5.
    actions.FindMap("Flight")->Disable("");
    world.RunFrame();
    EXPECT_EQ(steer.Take(), "+0.5,0.0");
    queue.Push(GamepadRemoved{3});
    world.RunFrame();
    // The stick was the last control that moved Steer, so the action is cancelled when its gamepad
    // disappears.
    EXPECT_EQ(steer.Take(), "-");
    actions.FindMap("Flight")->Enable("");
    world.RunFrame();
    // W and D are still held, so Steer reports them without a new press.
    EXPECT_EQ(steer.Take(), "+0.7,0.7");
    // This cancels what is active at once, without waiting for a frame.
    actions.Disable();
    EXPECT_EQ(steer.Take(), "-");
    EXPECT_EQ(select.Take(), "");

    // A path that names no known control fails when the actions are read, not later when somebody
    // plays.
    EXPECT_THROW(
        InputActions(input, ParseJson(R"({"maps": [{"actions": [{"bindings": [{"path": "Gamepad/Nose"}]}]}]})")),
        JsonError);
}

TEST(Input, VirtualMiceActLikeRealOnes) {
    World world;
    Input& input = Input::Current();
    std::string heard;
    auto subscription = input.OnEvent.Subscribe([&](const InputEvent& event) {
        if (auto move = std::get_if<MouseMove>(&event)) {
            heard += move->points ? fmt::format("move {}; ", move->position.x) : "rest; ";
        }
        if (auto button = std::get_if<MouseButtonChange>(&event)) heard += button->down ? "down; " : "up; ";
    });
    VirtualMouse mouse;
    input.Add(mouse);
    mouse.Move({100, 50}, {100, 50});
    MouseState state = mouse.State();
    state.buttons[0] = true;
    // Queue keeps a copy of the state, so the same variable can be changed and queued again for
    // the release.
    mouse.Queue(state);
    state.buttons[0] = false;
    mouse.Queue(state);
    // Move reports at once, whereas the queued states wait for the next frame.
    EXPECT_EQ(std::exchange(heard, ""), "rest; move 100; ");
    world.RunFrame();
    EXPECT_EQ(std::exchange(heard, ""), "down; up; ");
    // A virtual mouse sends events but leaves the position of the real mouse alone.
    EXPECT_EQ(input.Mouse().position, Vector2());
    state.buttons[0] = true;
    mouse.Queue(state);
    world.RunFrame();
    mouse.Rest();
    EXPECT_EQ(std::exchange(heard, ""), "down; ") << "a pressed mouse doesn't rest";
    input.Remove(mouse);
    // Removing a mouse releases the button that it holds, which nobody could lift afterwards.
    // States that are queued later have no effect.
    EXPECT_EQ(std::exchange(heard, ""), "up; rest; ");
    EXPECT_FALSE(input.Has(mouse));
    mouse.Queue(state);
    world.RunFrame();
    EXPECT_EQ(heard, "");
}

TEST(Input, HapticsPlayPatterns) {
    World world;
    std::string felt;
    Haptics& haptics = Haptics::Current();
    EXPECT_FALSE(haptics.Supported());
    // There is no motor yet, so this pattern is dropped. It isn't made up for when the motor
    // arrives.
    haptics.Play(HapticPreset::Success);
    haptics.SetMotor([&](float amplitude, float, float) { felt += amplitude > 0 ? "*" : "."; });
    haptics.Play(HapticPreset::Success);
    // The "." stops the motor before a new pattern, and "*" is its first pulse. The second pulse
    // follows while the world runs on.
    EXPECT_EQ(std::exchange(felt, ""), ".*");
    Input::Current();
    world.RunFor(1);
    EXPECT_EQ(std::exchange(felt, ""), "*");
    haptics.PlayConstant(0.35f, 1, 10);
    haptics.Stop();
    EXPECT_EQ(std::exchange(felt, ""), "*.");

    haptics.PlayConstant(0.35f, 1, 10);
    haptics.Play(HapticPreset::HeavyImpact);
    // The impact interrupts the constant vibration, which comes back by itself once the impact is
    // over.
    EXPECT_EQ(std::exchange(felt, ""), "*.*");
    world.RunFor(1);
    EXPECT_EQ(std::exchange(felt, ""), "*") << "the constant vibration continues";
    haptics.Play(HapticPreset::HeavyImpact);
    // This ends the constant vibration that waits behind the impact. The impact itself runs out
    // without a further call of the motor, and nothing comes back after it.
    haptics.Stop();
    world.RunFor(1);
    EXPECT_EQ(felt, ".*") << "only the short impact was left";
}

TEST(Input, AClickAlsoUpdatesTheMousePosition) {
    World world;
    HardwareInput hardware(world);
    // No movement comes before this event, so the position can only stem from the click.
    SDL_Event click{};
    click.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_LEFT, .x = 30, .y = 40};
    hardware.Handle(click);
    world.RunFrame();
    // The height is negated, because there is no window to measure it from.
    EXPECT_EQ(Input::Current().Mouse().position, Vector2(30, -40));
}

TEST(Input, AFingerIsNoMouse) {
    World world;
    HardwareInput hardware(world);
    std::string heard;
    const auto subscription = Input::Current().OnEvent.Subscribe([&](const InputEvent& event) {
        if (auto touch = std::get_if<TouchChange>(&event)) {
            heard += fmt::format("{}{} ", touch->finger, EnumName(touch->phase));
        }
        if (auto button = std::get_if<MouseButtonChange>(&event)) heard += button->down ? "press " : "release ";
        if (std::holds_alternative<MouseMove>(event)) heard += "move ";
    });
    const auto push = [](SDL_Event event) { SDL_PushEvent(&event); };
    const auto finger = [&](Uint32 type, int id, float x) {
        SDL_Event event{};
        event.tfinger = {.type = type, .fingerId = id, .x = x, .y = 0.7f};
        push(event);
    };
    // The field "which" stays 0 instead of SDL_TOUCH_MOUSEID, so nothing in such an event tells
    // that it repeats a touch. Only its place among the other events shows it.
    const auto mouse = [&](Uint32 type) {
        SDL_Event event{};
        if (type == SDL_MOUSEMOTION) event.motion = {.type = type};
        if (type != SDL_MOUSEMOTION) event.button = {.type = type, .button = SDL_BUTTON_LEFT};
        push(event);
    };
    const auto hear = [&] {
        SDL_Event event;
        while (SDL_PollEvent(&event)) hardware.Handle(event);
        world.RunFrame();
        return std::exchange(heard, "");
    };
    // Takes away what was queued earlier, so that the first check hears just the events below.
    hear();
    // These are the events of X11 if two fingers touch the screen while the mouse is captured.
    finger(SDL_FINGERDOWN, 4, 0.2f);
    mouse(SDL_MOUSEBUTTONDOWN);
    finger(SDL_FINGERDOWN, 5, 0.8f);
    finger(SDL_FINGERUP, 5, 0.8f);
    finger(SDL_FINGERDOWN, 5, 0.8f);
    // SDL's fingers 4 and 5 become 0 and 1. The press is left out because it repeats the first
    // touch, and finger 5 leaves no trace of being lifted and put back within one frame.
    EXPECT_EQ(hear(), "0Began 1Began ");
    finger(SDL_FINGERMOTION, 4, 0.3f);
    mouse(SDL_MOUSEMOTION);
    finger(SDL_FINGERUP, 5, 0.8f);
    finger(SDL_FINGERUP, 4, 0.3f);
    mouse(SDL_MOUSEBUTTONUP);
    // While a finger is down, the motion of the mouse is swallowed as well. The release comes
    // after both fingers are gone and is passed on, although its press was not.
    EXPECT_EQ(hear(), "0Moved 1Ended 0Ended move release ");

    finger(SDL_FINGERDOWN, 4, 0.2f);
    finger(SDL_FINGERUP, 4, 0.2f);
    mouse(SDL_MOUSEBUTTONDOWN);
    mouse(SDL_MOUSEBUTTONUP);
    // The finger was lifted before the press, so this is a real click. Each button event also
    // brings a move to its own position.
    EXPECT_EQ(hear(), "0Began 0Ended move press move release ") << "a click after a touch";

    // Between the touch and its repetition, GNOME reports that the mouse has left the window.
    finger(SDL_FINGERDOWN, 4, 0.2f);
    SDL_Event leave{};
    leave.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_LEAVE};
    push(leave);
    mouse(SDL_MOUSEBUTTONDOWN);
    finger(SDL_FINGERUP, 4, 0.2f);
    mouse(SDL_MOUSEBUTTONUP);
    // The event in between doesn't turn the repetition into a real click: no "press" is heard.
    EXPECT_EQ(hear(), "0Began move 0Ended move release ");

    // The mouse goes on working even if the system never reports that the finger was lifted.
    mouse(SDL_MOUSEBUTTONDOWN);
    finger(SDL_FINGERDOWN, 6, 0.2f);
    mouse(SDL_MOUSEBUTTONUP);
    mouse(SDL_MOUSEMOTION);
    mouse(SDL_MOUSEBUTTONDOWN);
    // The first press came before the touch, so it can't repeat it. Once the button is up again,
    // the mouse is heard although finger 6 is still down.
    EXPECT_EQ(hear(), "move press 0Began move release move move press ");
}

TEST(Input, ShortcutsTypeNoLettersAndInputMethodsComposeText) {
    World world;
    HardwareInput hardware(world);
    std::string heard;
    const auto subscription = Input::Current().OnEvent.Subscribe([&](const InputEvent& event) {
        if (auto typed = std::get_if<TypedText>(&event)) heard += typed->text;
        if (auto composed = std::get_if<ComposedText>(&event)) heard += "(" + composed->text + ")";
    });
    // With layouts such as Russian, the system reports a letter even if Ctrl is held.
    const auto type = [&](const char* letter, int modifiers) {
        // The key goes first, as SDL sends it, because its modifiers decide whether the text that
        // follows counts as typed.
        SDL_Event key{}, text{};
        key.key = {.type = SDL_KEYDOWN, .keysym = {.scancode = SDL_SCANCODE_A, .mod = Uint16(modifiers)}};
        text.text.type = SDL_TEXTINPUT;
        std::strcpy(text.text.text, letter);
        hardware.Handle(key);
        hardware.Handle(text);
    };
    type("ф", KMOD_LCTRL);
    type("ы", 0);
    type("@", KMOD_LCTRL | KMOD_RALT);  // AltGr
    SDL_Event sentence{};
    // The text has 11 characters of 3 bytes each. These 33 bytes don't fit into the 32 of a plain
    // SDL_TEXTEDITING event, hence the extended one. Its receiver has to release the text with
    // SDL_free, so it must be a copy on the heap and not a literal.
    sentence.editExt = {.type = SDL_TEXTEDITING_EXT, .text = SDL_strdup("ありがとうございました")};
    hardware.Handle(sentence);
    world.RunFrame();
    EXPECT_EQ(heard, "ы@(ありがとうございました)");
}

TEST(Input, EscapeCanLieOnAnotherKey) {
    World world;
    HardwareInput hardware(world);
    SDL_Event swapped{};
    // The scancode tells where the key lies and sym what the layout makes of it. Here sym decides,
    // so Caps Lock acts as Escape.
    swapped.key = {.type = SDL_KEYDOWN, .keysym = {.scancode = SDL_SCANCODE_CAPSLOCK, .sym = SDLK_ESCAPE}};
    hardware.Handle(swapped);
    world.RunFrame();
    EXPECT_TRUE(Input::Current().Held(Key::Escape));
    // The type lies at the same place in each member of the union, so this turns the whole event
    // into the release of the same key.
    swapped.key.type = SDL_KEYUP;
    hardware.Handle(swapped);
    world.RunFrame();
    EXPECT_FALSE(Input::Current().Held(Key::Escape));
}

// SDL simulates a gamepad, which is connected, used and disconnected.
TEST(Input, ReadsGamepadsOfTheMachine) {
    // The test has no window with the focus, and SDL would otherwise keep back the events of the
    // joystick.
    SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1");
    World world;
    Input& input = Input::Current();
    HardwareInput hardware(world);
    int index = SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, SDL_CONTROLLER_AXIS_MAX,
                                          SDL_CONTROLLER_BUTTON_MAX, 0);
    ASSERT_GE(index, 0) << SDL_GetError();
    SDL_Joystick* joystick = SDL_JoystickOpen(index);
    auto run = [&] {
        SDL_Event event;
        while (SDL_PollEvent(&event)) hardware.Handle(event);
        world.RunFrame();
    };
    run();
    ASSERT_EQ(input.Gamepads().size(), 1u);
    // Refers into the list of gamepads, so it may be used only while the gamepad is connected.
    // After the removal, the test asks the list itself.
    const Gamepad& gamepad = input.Gamepads()[0];
    SDL_JoystickSetVirtualButton(joystick, SDL_CONTROLLER_BUTTON_B, 1);
    SDL_JoystickSetVirtualAxis(joystick, SDL_CONTROLLER_AXIS_LEFTY, -32768);
    // 2000 of 32767 is about 0.06. A stick that is so close to its centre counts as resting, so it
    // reports exactly zero.
    SDL_JoystickSetVirtualAxis(joystick, SDL_CONTROLLER_AXIS_RIGHTX, 2000);
    SDL_JoystickSetVirtualAxis(joystick, SDL_CONTROLLER_AXIS_TRIGGERLEFT, 32767);
    run();
    EXPECT_EQ(gamepad.buttons[size_t(GamepadButton::East)], 1);
    EXPECT_EQ(gamepad.buttons[size_t(GamepadButton::LeftTrigger)], 1);
    // SDL's vertical axes point down and those of the game point up, so -32768 becomes 1.
    EXPECT_EQ(gamepad.sticks[0], Vector2(0, 1));
    EXPECT_EQ(gamepad.sticks[1], Vector2());
    // The gamepad serves as the motor, so support for haptics comes and goes with it.
    EXPECT_TRUE(Haptics::Current().Supported());
    SDL_JoystickClose(joystick);
    SDL_JoystickDetachVirtual(index);
    run();
    EXPECT_TRUE(input.Gamepads().empty());
    EXPECT_FALSE(Haptics::Current().Supported());
}

// SDL takes a stick of some gamepads for a trigger.
TEST(Input, AStickThatSeemsToBeATriggerDisturbsNobody) {
    SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1");
    World world;
    HardwareInput hardware(world);
    int vibrations = 0;
    SDL_VirtualJoystickDesc description{};
    description.version = SDL_VIRTUAL_JOYSTICK_DESC_VERSION;
    description.type = SDL_JOYSTICK_TYPE_GAMECONTROLLER;
    description.naxes = SDL_CONTROLLER_AXIS_MAX;
    description.nbuttons = SDL_CONTROLLER_BUTTON_MAX;
    description.userdata = &vibrations;
    // SDL also calls this with two zeros to end a vibration, so only the starts are counted. SDL
    // wants a plain function pointer, which rules out captures; the counter comes in through
    // userdata instead.
    description.Rumble = [](void* count, Uint16 heavy, Uint16 light) {
        if (heavy || light) ++*static_cast<int*>(count);
        return 0;
    };
    const int index = SDL_JoystickAttachVirtualEx(&description);
    ASSERT_GE(index, 0) << SDL_GetError();
    SDL_Joystick* joystick = SDL_JoystickOpen(index);
    InputActions actions(Input::Current(), ParseJson(Description));
    actions.Enable();
    Heard fire(*actions.FindAction("Fire"));
    // Moves the axis, runs a frame and then tries a vibration. The result tells whether the
    // gamepad vibrated, which it does only if it seems to be in use.
    const auto pull = [&](int trigger) {
        SDL_JoystickSetVirtualAxis(joystick, SDL_CONTROLLER_AXIS_TRIGGERRIGHT, Sint16(trigger));
        SDL_Event event;
        while (SDL_PollEvent(&event)) hardware.Handle(event);
        world.RunFrame();
        Haptics::Current().Play(HapticPreset::HeavyImpact);
        return std::exchange(vibrations, 0) > 0;
    };
    const auto click = [&](Uint32 type) {
        SDL_Event event{};
        event.button = {.type = type, .button = SDL_BUTTON_LEFT};
        hardware.Handle(event);
    };
    // SDL maps the whole range of the axis to 0 … 1, so a centred stick looks like a trigger that
    // is pulled halfway. The 2000 below becomes (2000 + 32768) / 65535 ≈ 0.53.
    pull(0);
    click(SDL_MOUSEBUTTONDOWN);
    EXPECT_FALSE(pull(2000)) << "the gamepad lies on the table";
    // The value 1.0 comes from the mouse button. A trigger at 0.53 would otherwise have kept Fire
    // busy.
    EXPECT_EQ(fire.Take(), "+1.0,0.0");
    EXPECT_EQ(Input::Current().Gamepads()[0].buttons[size_t(GamepadButton::RightTrigger)], 0);
    click(SDL_MOUSEBUTTONUP);
    pull(-2000);
    EXPECT_EQ(fire.Take(), "-");
    // 12000 becomes about 0.68, far enough from the centre to count as a pull. Fire rounds it to
    // 0.7 in the record, and the gamepad vibrates again.
    EXPECT_TRUE(pull(12000));
    EXPECT_EQ(fire.Take(), "+0.7,0.0");
    // Near the centre, the trigger counts as released although its value is still about 0.53.
    pull(2000);
    EXPECT_EQ(fire.Take(), "-");
    SDL_JoystickClose(joystick);
    SDL_JoystickDetachVirtual(index);
}
