/*
 * Translates SDL events into entries of the world's input queue. Handle first notes which device
 * the player uses, then drops events that IsInvented recognises, and passes the others to a
 * handler for their kind. Keys and text take a detour through InputMethodKeys, which a system
 * flushes before input is polled; the same system applies the movement of a captured mouse once
 * per frame. Positions leave here in pixels with the origin at the bottom, while SDL counts from
 * the top. Open gamepads are kept by SDL's instance id, and the motor for Haptics looks them up
 * there.
 */
#include "engine/input/HardwareInput.h"

#include <SDL.h>

#include "engine/base/Text.h"
#include "engine/input/GamepadLayouts.h"
#include "engine/input/Haptics.h"
#include "engine/input/RawKeys.h"

namespace Engine {
namespace {
/// Keys with signs on US keyboards. Some layouts have letters there.
constexpr std::pair<SDL_Scancode, Key> signs[] = {{SDL_SCANCODE_MINUS, Key::Minus},
                                                  {SDL_SCANCODE_EQUALS, Key::Equals},
                                                  {SDL_SCANCODE_LEFTBRACKET, Key::LeftBracket},
                                                  {SDL_SCANCODE_RIGHTBRACKET, Key::RightBracket},
                                                  {SDL_SCANCODE_BACKSLASH, Key::Backslash},
                                                  {SDL_SCANCODE_SEMICOLON, Key::Semicolon},
                                                  {SDL_SCANCODE_APOSTROPHE, Key::Quote},
                                                  {SDL_SCANCODE_GRAVE, Key::Backquote},
                                                  {SDL_SCANCODE_COMMA, Key::Comma},
                                                  {SDL_SCANCODE_PERIOD, Key::Period},
                                                  {SDL_SCANCODE_SLASH, Key::Slash}};

/// Returns the letter or sign that a key types in the player's layout. Empty for other keys, and for all keys if the
/// layout has no Latin letters: such keyboards also have the letters of US keyboards printed on them.
std::string LabelInLayout(Key key) {
    const auto typed = [](SDL_Scancode code) { return SDL_GetKeyFromScancode(code); };
    // One Latin letter on the 26 letter keys is enough. A French layout types "a" on the key that
    // is Q on US keyboards, so Key::Q gets the label "A"; a Russian layout types none and gets no
    // labels.
    bool hasLatin = false;
    for (int code = SDL_SCANCODE_A; code <= SDL_SCANCODE_Z; ++code) {
        const SDL_Keycode letter = typed(SDL_Scancode(code));
        hasLatin |= letter >= 'a' && letter <= 'z';
    }
    if (!hasLatin) return "";
    SDL_Scancode code = SDL_SCANCODE_UNKNOWN;
    // Relies on the letters being the first values of Key, in the order of SDL's scancodes. Keys
    // that are neither letters nor in the table of signs stay unknown and end up without a label.
    if (key <= Key::Z) code = SDL_Scancode(SDL_SCANCODE_A + int(key));
    for (auto& [sign, known] : signs) {
        if (known == key) code = sign;
    }
    // Below the range lie control characters, the space and 0 for an unknown key. Keys that type
    // no character have SDL keycodes far above it.
    constexpr SDL_Keycode FirstSign = '!', EndOfLatin = 0x250;
    const SDL_Keycode letter = typed(code);
    return letter >= FirstSign && letter < EndOfLatin ? ToUpper(SDL_GetKeyName(letter)) : "";
}

std::optional<Key> KeyOf(SDL_Scancode code) {
    // Digit0 stands here because SDL places 0 after 9, so it can't be part of the range that
    // starts at Digit1. Several scancodes may share a key, such as both Enter keys.
    static constexpr std::pair<SDL_Scancode, Key> others[] = {
        {SDL_SCANCODE_0, Key::Digit0},          {SDL_SCANCODE_ESCAPE, Key::Escape},
        {SDL_SCANCODE_AC_BACK, Key::Escape},    {SDL_SCANCODE_MENU, Key::Menu},
        {SDL_SCANCODE_APPLICATION, Key::Menu},  {SDL_SCANCODE_RETURN, Key::Enter},
        {SDL_SCANCODE_KP_ENTER, Key::Enter},    {SDL_SCANCODE_SPACE, Key::Space},
        {SDL_SCANCODE_TAB, Key::Tab},           {SDL_SCANCODE_BACKSPACE, Key::Backspace},
        {SDL_SCANCODE_DELETE, Key::Delete},     {SDL_SCANCODE_INSERT, Key::Insert},
        {SDL_SCANCODE_HOME, Key::Home},         {SDL_SCANCODE_END, Key::End},
        {SDL_SCANCODE_PAGEUP, Key::PageUp},     {SDL_SCANCODE_PAGEDOWN, Key::PageDown},
        {SDL_SCANCODE_LEFT, Key::LeftArrow},    {SDL_SCANCODE_RIGHT, Key::RightArrow},
        {SDL_SCANCODE_UP, Key::UpArrow},        {SDL_SCANCODE_DOWN, Key::DownArrow},
        {SDL_SCANCODE_LSHIFT, Key::LeftShift},  {SDL_SCANCODE_RSHIFT, Key::RightShift},
        {SDL_SCANCODE_LCTRL, Key::LeftControl}, {SDL_SCANCODE_RCTRL, Key::RightControl},
        {SDL_SCANCODE_LALT, Key::LeftAlt},      {SDL_SCANCODE_RALT, Key::RightAlt},
    };
    for (auto& [known, key] : signs) {
        if (known == code) return key;
    }
    // Maps a block of scancodes by its distance from the first one, so the values of Key must be
    // consecutive in the same order. SDL_SCANCODE_C lies 2 after SDL_SCANCODE_A and becomes the
    // key 2 after Key::A.
    auto range = [code](SDL_Scancode first, SDL_Scancode last, Key key) -> std::optional<Key> {
        if (code < first || code > last) return std::nullopt;
        return Key(int(key) + code - first);
    };
    if (auto letter = range(SDL_SCANCODE_A, SDL_SCANCODE_Z, Key::A)) return letter;
    if (auto digit = range(SDL_SCANCODE_1, SDL_SCANCODE_9, Key::Digit1)) return digit;
    if (auto function = range(SDL_SCANCODE_F1, SDL_SCANCODE_F12, Key::F1)) return function;
    for (auto& [known, key] : others) {
        if (known == code) return key;
    }
    return std::nullopt;
}

std::optional<GamepadButton> ButtonOf(int button) {
    // Names the buttons by their place on the gamepad. The triggers are missing because SDL
    // reports them as axes, which MoveAxis turns into buttons. Others, such as the guide button,
    // give an empty result, and Handle pushes nothing for them.
    switch (button) {
        case SDL_CONTROLLER_BUTTON_A:
            return GamepadButton::South;
        case SDL_CONTROLLER_BUTTON_B:
            return GamepadButton::East;
        case SDL_CONTROLLER_BUTTON_X:
            return GamepadButton::West;
        case SDL_CONTROLLER_BUTTON_Y:
            return GamepadButton::North;
        case SDL_CONTROLLER_BUTTON_DPAD_UP:
            return GamepadButton::Up;
        case SDL_CONTROLLER_BUTTON_DPAD_DOWN:
            return GamepadButton::Down;
        case SDL_CONTROLLER_BUTTON_DPAD_LEFT:
            return GamepadButton::Left;
        case SDL_CONTROLLER_BUTTON_DPAD_RIGHT:
            return GamepadButton::Right;
        case SDL_CONTROLLER_BUTTON_LEFTSHOULDER:
            return GamepadButton::LeftShoulder;
        case SDL_CONTROLLER_BUTTON_RIGHTSHOULDER:
            return GamepadButton::RightShoulder;
        case SDL_CONTROLLER_BUTTON_LEFTSTICK:
            return GamepadButton::LeftStickPress;
        case SDL_CONTROLLER_BUTTON_RIGHTSTICK:
            return GamepadButton::RightStickPress;
        case SDL_CONTROLLER_BUTTON_START:
            return GamepadButton::Start;
        case SDL_CONTROLLER_BUTTON_BACK:
            return GamepadButton::Select;
        default:
            return std::nullopt;
    }
}

GamepadFamily FamilyOf(SDL_GameController* gamepad) {
    switch (SDL_GameControllerGetType(gamepad)) {
        case SDL_CONTROLLER_TYPE_XBOX360:
        case SDL_CONTROLLER_TYPE_XBOXONE:
            return GamepadFamily::Xbox;
        case SDL_CONTROLLER_TYPE_PS3:
        case SDL_CONTROLLER_TYPE_PS4:
        case SDL_CONTROLLER_TYPE_PS5:
            return GamepadFamily::Playstation;
        case SDL_CONTROLLER_TYPE_NINTENDO_SWITCH_PRO:
        case SDL_CONTROLLER_TYPE_NINTENDO_SWITCH_JOYCON_PAIR:
            return GamepadFamily::Switch;
        // Single Joy-Cons also end up here, as only the pair counts as a Switch gamepad.
        default:
            return GamepadFamily::Generic;
    }
}

/// Removes the dead zones: worn sticks don't return exactly to the centre, and don't reach the edge.
Vector2 WithoutDeadZone(Vector2 stick) {
    // Rescales the length between the two limits and keeps the direction. A stick at (0.525, 0)
    // gives (0.525 - 0.125) / 0.8, so (0.5, 0). The early result for short lengths also avoids a
    // division by zero at the exact centre.
    constexpr float Rest = 0.125f, Edge = 0.925f;
    float length = Length(stick);
    return length <= Rest ? Vector2() : stick * (InverseLerp(Rest, Edge, length) / length);
}

/// Size of a window in pixels, and the number of pixels per unit of its own coordinates.
struct WindowArea {
    explicit WindowArea(Uint32 id) {
        SDL_Window* window = SDL_GetWindowFromID(id);
        int pointsX = 0, pointsY = 0, pixelsX = 0, pixelsY = 0;
        // The window may already be gone when its event is handled. The size then stays 0 and the
        // scale 1.
        if (!window) return;
        SDL_GetWindowSize(window, &pointsX, &pointsY);
        SDL_GetWindowSizeInPixels(window, &pixelsX, &pixelsY);
        pixels = {float(pixelsX), float(pixelsY)};
        // On a screen with high density, a window of 800 units may have 1600 pixels, which gives a
        // scale of 2. The check avoids a division by zero.
        if (pointsX > 0) scale = pixels.x / float(pointsX);
    }
    Vector2 FromTop(float x, float y) const { return {x, pixels.y - y}; }

    Vector2 pixels;
    float scale = 1;
};
}  // namespace

/// Tells SDL whether Ctrl is held before it passes a key to the input method. SDL itself doesn't know if the input
/// method for Korean has taken Ctrl, and Ctrl+A would type a letter.
static int RepairControl(void*, SDL_Event* event) {
    const auto press = RawPressOf(*event);
    const int known = SDL_GetModState();
    // Steps in only if the raw press and SDL disagree about Ctrl. Other events give no press and
    // leave the state alone.
    if (!press || press->holdsControl == bool(known & KMOD_CTRL)) return 0;
    // Setting adds the left Ctrl, as the press doesn't tell the side; clearing removes both sides.
    // The other modifiers keep their state. SDL ignores what a watch returns.
    SDL_SetModState(SDL_Keymod(press->holdsControl ? known | KMOD_LCTRL : known & ~KMOD_CTRL));
    return 0;
}

HardwareInput::HardwareInput(World& world)
    : keys(std::make_shared<InputMethodKeys>(Input::Of(world))), world(world), input(Input::Of(world)) {
    // The system stays in the loop when this object is destroyed. That is why it holds a weak
    // pointer to the keys and checks it before it touches any member.
    InsertSystem(world.Loop(), typeid(Phase::PollInput), LoopPlace::Before,
                 {typeid(HardwareInput),
                  [this, exists = std::weak_ptr(keys)] {
                      if (exists.expired()) return;
                      keys->Flush();
                      MoveCapturedMouse();
                  },
                  {}});
    // SDL keeps the function until the destructor removes it with the same arguments.
    SDL_AddEventWatch(RepairControl, nullptr);
    // Otherwise SDL would add mouse events for touches and touches for mouse events, and one
    // action would arrive twice.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");  // input methods may compose whole sentences
    // Report buttons by their place, also those of Nintendo gamepads, where A and B have changed places.
    SDL_SetHint(SDL_HINT_GAMECONTROLLER_USE_BUTTON_LABELS, "0");
    input.SetLayout(LabelInLayout);
    // SDL has to know them before it guesses the layouts of connected gamepads and reads those that the player has
    // given it, which replace them.
    for (const char* layout : MissingLayouts) SDL_GameControllerAddMapping(layout);
    // A failure costs only the gamepads. Keyboard, mouse and touch don't depend on this subsystem.
    if (SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER) != 0) {
        Log(LogLevel::Warning, std::string("Gamepads aren't available: ") + SDL_GetError());
    }
    float dots = 0;
    // Without SDL's video subsystem there is no display to ask. If the question fails, the input
    // keeps the value it had.
    if (SDL_WasInit(SDL_INIT_VIDEO) && SDL_GetDisplayDPI(0, &dots, nullptr, nullptr) == 0) input.SetDotsPerInch(dots);
}

HardwareInput::~HardwareInput() {
    SDL_DelEventWatch(RepairControl, nullptr);
    input.SetLayout({});
    // The motor's function holds a pointer to this object, so it must not outlive it. The gamepads
    // are closed next, while their subsystem still runs.
    Haptics::Of(world).SetMotor({});
    for (auto& [id, gamepad] : gamepads) SDL_GameControllerClose(static_cast<SDL_GameController*>(gamepad.handle));
    SDL_QuitSubSystem(SDL_INIT_GAMECONTROLLER);
}

static bool IsTrigger(int axis) {
    return axis == SDL_CONTROLLER_AXIS_TRIGGERLEFT || axis == SDL_CONTROLLER_AXIS_TRIGGERRIGHT;
}

/// Highest value of a trigger that nobody touches. If SDL doesn't know a gamepad, it may take a stick for a trigger,
/// which then seems half pressed, or a little more if the stick is worn.
constexpr float TriggerAtRest = 0.6f;

/// Returns true for a gamepad, false for keyboard and mouse. Empty if the event doesn't show what the player is using.
static std::optional<bool> ComesFromGamepad(const SDL_Event& event) {
    constexpr int Drift = 8000;  // highest value of a stick that nobody touches
    switch (event.type) {
        case SDL_KEYDOWN:
        case SDL_MOUSEBUTTONDOWN:
            return false;
        case SDL_CONTROLLERBUTTONDOWN:
            return true;
        case SDL_CONTROLLERAXISMOTION: {
            // For triggers the limit is 19660 of 32767, for sticks 8000. Smaller values give an
            // empty result instead of false, so a resting gamepad doesn't change which device
            // counts as used.
            const int atRest = IsTrigger(event.caxis.axis) ? int(TriggerAtRest * 32767) : Drift;
            return std::abs(int(event.caxis.value)) > atRest ? std::optional(true) : std::nullopt;
        }
        default:
            return {};
    }
}

bool HardwareInput::Handle(const SDL_Event& event) {
    gamepadIsHeld = ComesFromGamepad(event).value_or(gamepadIsHeld);
    // Clears the announcement with every event, so that only the event directly after it can be
    // matched with it. Any other event in between makes it void.
    const std::optional<RawPress> lastAnnounced = std::exchange(announced, std::nullopt);
    // Has to come before the switch and run for each event, because it remembers whether this one
    // was a finger.
    if (IsInvented(event)) return true;
    InputQueue& queue = input.Queue();
    switch (event.type) {
        case SDL_SYSWMEVENT:
            announced = RawPressOf(event);
            if (announced) keys->Press(*announced);
            return true;
        case SDL_KEYDOWN:
        case SDL_KEYUP:
            HandleKey(event, lastAnnounced);
            return true;
        case SDL_TEXTINPUT:
            // With layouts such as Russian, Ctrl+A also types a letter.
            keys->Push(TypedText{event.text.text}, holdsControl);
            return true;
        case SDL_TEXTEDITING:
            keys->Push(ComposedText{event.edit.text});
            return true;
        case SDL_TEXTEDITING_EXT:
            keys->Push(ComposedText{event.editExt.text});
            // SDL allocates this longer text and leaves it to the receiver to free. Passing the
            // same event to Handle twice would free it twice.
            SDL_free(event.editExt.text);
            return true;
        case SDL_MOUSEMOTION:
            HandleMouseMotion(event);
            return true;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            HandleMouseButton(event);
            return true;
        case SDL_MOUSEWHEEL:
            // The precise values keep the fractions of a step that touchpads and smooth wheels
            // report.
            queue.Push(MouseScroll{{event.wheel.preciseX, event.wheel.preciseY}});
            return true;
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP:
            HandleFinger(event);
            return true;
        case SDL_WINDOWEVENT:
            // Window events return false even if they put something into the queue here, so the
            // caller still treats them as its own. When the mouse leaves, its last known position
            // is sent again.
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) queue.Push(FocusLost{});
            if (event.window.event == SDL_WINDOWEVENT_LEAVE) queue.Push(MouseMove{mouse, 0, false});
            return false;
        case SDL_CONTROLLERDEVICEADDED:
            // For this event, SDL's number is the index of the device, which changes as devices
            // come and go. On removal and in the events of buttons and axes it is the instance id,
            // which is the key of the map.
            AddGamepad(event.cdevice.which);
            return true;
        case SDL_CONTROLLERDEVICEREMOVED:
            RemoveGamepad(event.cdevice.which);
            return true;
        case SDL_CONTROLLERBUTTONDOWN:
        case SDL_CONTROLLERBUTTONUP:
            if (auto button = ButtonOf(event.cbutton.button)) {
                // The strength is 1 or 0 here. MoveAxis sends the same kind of change with values
                // in between for the triggers.
                queue.Push(GamepadButtonChange{event.cbutton.which, *button, event.cbutton.state ? 1.0f : 0.0f});
            }
            return true;
        case SDL_CONTROLLERAXISMOTION:
            // SDL's axes reach from -32768 to 32767, so the lowest value would give slightly less
            // than -1.
            MoveAxis(event.caxis.which, event.caxis.axis, std::max(float(event.caxis.value) / 32767, -1.0f));
            return true;
        default:
            return false;
    }
}

/// Returns true if the finger is still on the screen. X11 reports a second finger's touch twice while the mouse is
/// captured, and SDL then believes that the finger was lifted in between.
static bool OnlySeemsLifted(const SDL_TouchFingerEvent& end) {
    // Looks at the next waiting event without removing it. If the same finger touches exactly the
    // same spot again, it was never lifted. IsInvented then drops the lift, the finger keeps its
    // place in the list, and the touch that follows is dropped because the finger is already
    // known.
    SDL_Event next;
    return SDL_PeepEvents(&next, 1, SDL_PEEKEVENT, SDL_FIRSTEVENT, SDL_LASTEVENT) == 1 && next.type == SDL_FINGERDOWN &&
           next.tfinger.fingerId == end.fingerId && next.tfinger.x == end.x && next.tfinger.y == end.y;
}

bool HardwareInput::IsInvented(const SDL_Event& event) {
    // Read before the next line overwrites it. After a finger's movement, a mouse movement is
    // dropped and resets the flag, so a second mouse movement in a row counts as real.
    const bool repeatsFinger = fingerMoved;
    if (event.type != SDL_WINDOWEVENT) fingerMoved = event.type == SDL_FINGERDOWN || event.type == SDL_FINGERMOTION;
    switch (event.type) {
        case SDL_MOUSEMOTION:
        case SDL_MOUSEBUTTONDOWN:
            return repeatsFinger;
        case SDL_FINGERDOWN:
            return std::ranges::find(fingers, event.tfinger.fingerId) != fingers.end();
        case SDL_FINGERUP:
            return OnlySeemsLifted(event.tfinger);
        default:
            return false;
    }
}

/// Returns true if X11 hasn't announced the key that was pressed, because an input method has it and may send it back.
static bool IsAtInputMethod(std::optional<Key> key, const std::optional<RawPress>& announced) {
    // For a key that KeyOf doesn't know, any announcement counts, since there is nothing to
    // compare. Without a match, CanKeysComeBack decides whether the press has to wait.
    const bool wasAnnounced = announced && (!key || announced->CanBe(*key));
    return !wasAnnounced && CanKeysComeBack();
}

void HardwareInput::HandleKey(const SDL_Event& event, const std::optional<RawPress>& lastAnnounced) {
    const SDL_Keysym& pressed = event.key.keysym;
    // On some systems, AltGr also reports Ctrl.
    holdsControl = (pressed.mod & KMOD_CTRL) && !(pressed.mod & (KMOD_RALT | KMOD_MODE));
    // Some players swap Escape and Caps Lock.
    const std::optional<Key> key = pressed.sym == SDLK_ESCAPE ? Key::Escape : KeyOf(pressed.scancode);
    const bool isDown = event.type == SDL_KEYDOWN;
    // Only presses can be withheld. A release always goes to the keys by way of Push.
    const bool isWithheld = isDown && IsAtInputMethod(key, lastAnnounced);
    // Must come before the check for an unknown key: such a press also shows that the input method
    // hasn't taken what was announced.
    if (isDown && !isWithheld) keys->NotTaken();
    if (!key) return;
    const KeyChange change{*key, isDown, event.key.repeat != 0};
    isWithheld ? keys->Withhold(change) : keys->Push(change);
}

void HardwareInput::HandleMouseMotion(const SDL_Event& event) {
    const SDL_MouseMotionEvent& motion = event.motion;
    // While the mouse is free, its position counts and is queued at once. While it is captured,
    // only movements count, and they are added up until MoveCapturedMouse runs. The window is
    // remembered because its scale is needed then.
    if (!SDL_GetRelativeMouseMode()) return MoveMouse(motion.windowID, motion.x, motion.y);
    capturingWindow = motion.windowID;
    reportedMovement += Vector2{float(motion.xrel), float(motion.yrel)};
}

void HardwareInput::HandleMouseButton(const SDL_Event& event) {
    const SDL_MouseButtonEvent& change = event.button;
    // At the start, the mouse's position is unknown until it moves, so use that of the click.
    if (!SDL_GetRelativeMouseMode()) MoveMouse(change.windowID, change.x, change.y);
    const bool down = event.type == SDL_MOUSEBUTTONDOWN;
    InputQueue& queue = input.Queue();
    // The move was queued before the button, so whoever reads the queue finds the press at the
    // right place. Further buttons, such as those on the side, are ignored.
    if (change.button == SDL_BUTTON_LEFT) queue.Push(MouseButtonChange{MouseButton::Left, down});
    if (change.button == SDL_BUTTON_RIGHT) queue.Push(MouseButtonChange{MouseButton::Right, down});
    if (change.button == SDL_BUTTON_MIDDLE) queue.Push(MouseButtonChange{MouseButton::Middle, down});
}

void HardwareInput::HandleFinger(const SDL_Event& event) {
    const SDL_TouchFingerEvent& touch = event.tfinger;
    const WindowArea area(touch.windowID);
    // SDL gives touches as shares of the window from 0 to 1. In a window 1000 pixels high, a y of
    // 0.25 is 250 pixels from the top and becomes 750.
    const Vector2 position = area.FromTop(touch.x * area.pixels.x, touch.y * area.pixels.y);
    const TouchPhase phase = event.type == SDL_FINGERDOWN ? TouchPhase::Began
                             : event.type == SDL_FINGERUP ? TouchPhase::Ended
                                                          : TouchPhase::Moved;
    const int finger = FingerOf(touch.fingerId);
    input.Queue().Push(TouchChange{finger, phase, position, touch.pressure});
    // Frees the place only after the end was queued with its number. The list doesn't shrink, so
    // the other fingers keep theirs.
    if (phase == TouchPhase::Ended) fingers[size_t(finger)] = NoFinger;
}

void HardwareInput::MoveMouse(uint32_t window, int x, int y) {
    const WindowArea area(window);
    // With a scale of 2 and a height of 1200 pixels, the point (300, 100) becomes (600, 1000).
    mouse = area.FromTop(float(x) * area.scale, float(y) * area.scale);
    input.Queue().Push(MouseMove{mouse});
}

void HardwareInput::MoveCapturedMouse() {
    // Emptied even if the mouse is no longer captured. Otherwise, leftover movement would make the
    // mouse jump at the next capture.
    const Vector2 reported = std::exchange(reportedMovement, Vector2());
    if (!SDL_GetRelativeMouseMode()) return capturedMouse.Release();
    int x = 0, y = 0;
    SDL_GetGlobalMouseState(&x, &y);
    // Gets both SDL's reported movement and the position on the desktop, and works out from them
    // how far the mouse went.
    const Vector2 way = capturedMouse.Move(reported, {float(x), float(y)});
    if (way == Vector2()) return;
    // SDL's y grows downwards, so it changes its sign. A way of (3, 5) at a scale of 2 moves the
    // mouse by (6, -10). The position isn't limited to the window.
    mouse += Vector2{way.x, -way.y} * WindowArea(capturingWindow).scale;
    input.Queue().Push(MouseMove{mouse});
}

int HardwareInput::FingerOf(int64_t id) {
    auto known = std::find(fingers.begin(), fingers.end(), id);
    // Takes a free place before adding a new one, so numbers stay small. If fingers 7, 8 and 9
    // have the numbers 0, 1 and 2 and 8 is lifted, the next new finger gets 1.
    if (known == fingers.end()) known = std::find(fingers.begin(), fingers.end(), NoFinger);
    if (known == fingers.end()) known = fingers.insert(known, id);
    *known = id;
    return int(known - fingers.begin());
}

/// Opens a gamepad and returns null if that fails. If SDL doesn't know the gamepad, corrects the guessed layout first:
/// later, SDL would already take one end of the right stick for its rest, and miss the first full push.
static SDL_GameController* OpenWithLayout(int index) {
    // SDL allocates the text, so it has to be freed with SDL_free. The joystick is opened just to
    // count axes and buttons; SDL counts how often a device is open, so closing it at the end
    // doesn't close the gamepad.
    const std::unique_ptr<char, decltype(&SDL_free)> layout(SDL_GameControllerMappingForDeviceIndex(index), SDL_free);
    const std::unique_ptr<SDL_Joystick, decltype(&SDL_JoystickClose)> joystick(SDL_JoystickOpen(index),
                                                                               SDL_JoystickClose);
    if (layout && joystick) {
        const char* fromPlayer = SDL_GetHint(SDL_HINT_GAMECONTROLLERCONFIG);
        const auto corrected =
            CorrectGuessedLayout(layout.get(), SDL_JoystickNumAxes(joystick.get()),
                                 SDL_JoystickNumButtons(joystick.get()), fromPlayer ? fromPlayer : "");
        if (corrected) SDL_GameControllerAddMapping(corrected->c_str());
    }
    return SDL_GameControllerOpen(index);
}

void HardwareInput::AddGamepad(int index) {
    SDL_GameController* gamepad = OpenWithLayout(index);
    if (!gamepad) return Log(LogLevel::Warning, std::string("A gamepad can't be used: ") + SDL_GetError());
    int id = SDL_JoystickInstanceID(SDL_GameControllerGetJoystick(gamepad));
    // The same gamepad can be reported more than once. SDL then returns the one that is already
    // open and counts one more use, which this call gives back.
    if (!gamepads.emplace(id, OpenGamepad{gamepad, {}}).second) return SDL_GameControllerClose(gamepad);

    GamepadInfo info;
    info.id = id;
    info.family = FamilyOf(gamepad);
    const char* name = SDL_GameControllerName(gamepad);
    info.name = info.product = name ? name : "Gamepad";
    // Four hexadecimal digits with leading zeros: 1118 becomes "045e". The version below is
    // decimal.
    info.manufacturer = fmt::format("{:04x}", SDL_GameControllerGetVendor(gamepad));
    info.deviceClass = "Gamepad";
    info.version = std::to_string(SDL_GameControllerGetProductVersion(gamepad));
    info.interfaceName = "SDL";
    input.Queue().Push(GamepadAdded{std::move(info)});

    // Set again for each new gamepad, which changes nothing: the function looks up the current
    // gamepad whenever it runs, not the one that was just added.
    Haptics::Of(world).SetMotor([this](float amplitude, float frequency, float seconds) {
        // An amplitude of 0 passes, so that a running vibration can be stopped after the player
        // has changed to the keyboard.
        if (!gamepadIsHeld && amplitude > 0) return;
        const Gamepad* current = input.CurrentGamepad();
        auto open = gamepads.find(current ? current->info.id : -1);
        if (open == gamepads.end()) return;
        // A gamepad has a heavy, slow motor and a light, fast one.
        auto strength = [amplitude](float share) { return Uint16(amplitude * share * 65535); };
        // A frequency of 0 uses only the heavy motor, at full share. A frequency of 1 uses the
        // light one fully and the heavy one at half. The limit of 60 seconds keeps the
        // milliseconds within the range of the integer.
        SDL_GameControllerRumble(static_cast<SDL_GameController*>(open->second.handle), strength(1 - frequency / 2),
                                 strength(frequency), Uint32(std::min(seconds, 60.0f) * 1000));
    });
}

void HardwareInput::RemoveGamepad(int id) {
    const auto gamepad = gamepads.find(id);
    // Also reached for a gamepad that couldn't be opened, as it was never added to the map.
    if (gamepad == gamepads.end()) return;
    SDL_GameControllerClose(static_cast<SDL_GameController*>(gamepad->second.handle));
    gamepads.erase(gamepad);
    // Without a motor, Supported returns false. As long as another gamepad is open, the motor
    // stays, since it isn't tied to the removed one.
    if (gamepads.empty()) Haptics::Of(world).SetMotor({});
    input.Queue().Push(GamepadRemoved{id});
}

void HardwareInput::MoveAxis(int id, int axis, float value) {
    auto gamepad = gamepads.find(id);
    if (gamepad == gamepads.end()) return;
    if (IsTrigger(axis)) {
        auto button =
            axis == SDL_CONTROLLER_AXIS_TRIGGERLEFT ? GamepadButton::LeftTrigger : GamepadButton::RightTrigger;
        // Values up to 0.6 count as released, and higher ones are passed on without rescaling: 0.5
        // becomes 0, but 0.7 stays 0.7.
        return input.Queue().Push(GamepadButtonChange{id, button, value > TriggerAtRest ? value : 0.0f});
    }
    bool isLeft = axis == SDL_CONTROLLER_AXIS_LEFTX || axis == SDL_CONTROLLER_AXIS_LEFTY;
    // SDL reports one axis per event, but the dead zone depends on the length of both together. So
    // the raw values of each stick are kept here, and the dead zone is removed only from the copy
    // that is sent.
    Vector2& stick = gamepad->second.sticks[isLeft ? 0 : 1];
    if (axis == SDL_CONTROLLER_AXIS_LEFTX || axis == SDL_CONTROLLER_AXIS_RIGHTX) {
        stick.x = value;
    } else {
        // SDL's axis grows downwards, while up is positive here.
        stick.y = -value;
    }
    input.Queue().Push(
        GamepadStickMove{id, isLeft ? GamepadStick::LeftStick : GamepadStick::RightStick, WithoutDeadZone(stick)});
}

}  // namespace Engine
