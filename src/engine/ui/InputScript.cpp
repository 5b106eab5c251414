/*
 * Feeds scripted or random input into a world's InputQueue. Press, Click and Tilt turn texts such
 * as "Escape@30" into steps that belong to a frame, and throw std::invalid_argument if they can't
 * read one. Play pushes the events of the steps whose frame is exactly the given one, so a frame
 * that is left out loses its input, and one that is played twice repeats it. The target of a click
 * is looked up only while playing, since it may not exist earlier. If `improvising` is set, random
 * actions come before the steps.
 */
#include "engine/ui/InputScript.h"

#include <stdexcept>

#include "engine/base/EnumNames.h"
#include "engine/base/Format.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Screen.h"
#include "engine/world/World.h"

namespace Engine {
namespace {

constexpr int ScriptedGamepad = 1;

/// Parses an input with its first and last frame: "what@30-90".
struct TimedText {
    explicit TimedText(std::string_view text) {
        // Looks for the dash only behind the "@", because the input itself may contain one:
        // "LeftStick/-1,0@30-90" gives "LeftStick/-1,0", 30 and 90. Without an "@", no frame is
        // found and the constructor throws. Without a dash, the last frame equals the first.
        size_t at = text.rfind('@'), dash = text.find('-', std::min(at, text.size()));
        what = text.substr(0, at);
        if (at != text.npos) first = ParseInteger(text.substr(at + 1, dash == text.npos ? dash : dash - at - 1));
        last = dash == text.npos ? first : ParseInteger(text.substr(dash + 1));
        if (what.empty() || !first || !last || *first < 1 || *last < *first) {
            throw std::invalid_argument("\"" + std::string(text) + "\" needs a frame, as in \"Escape@30\"");
        }
    }
    // Points into the parsed text, which must outlive this object.
    std::string_view what;
    std::optional<int> first, last;
};

std::optional<Vector2> ParsePoint(std::string_view text) {
    size_t comma = text.find(',');
    if (comma == text.npos) return std::nullopt;
    auto x = ParseNumber(text.substr(0, comma)), y = ParseNumber(text.substr(comma + 1));
    return x && y ? std::optional(Vector2{float(*x), float(*y)}) : std::nullopt;
}

/// Returns the text that the key types. Empty for keys without a character.
std::string TextOf(Key key) {
    if (key == Key::Space) return " ";
    // Relies on the letters being the first keys, in alphabetical order. They are typed in lower
    // case.
    if (key <= Key::Z) return std::string(1, char('a' + int(key)));
    if (key >= Key::Digit0 && key <= Key::Digit9) return std::string(1, char('0' + int(key) - int(Key::Digit0)));
    return {};
}

// Searches depth first, a parent before its children, and returns the first match. Inactive
// entities are left out along with everything below them.
Entity* FindShown(Entity& entity, std::string_view name) {
    if (!entity.ActiveInHierarchy()) return nullptr;
    if (entity.Name() == name && RectTransform::Find(entity)) return &entity;
    for (int i = 0; i < entity.ChildCount(); ++i) {
        if (Entity* found = FindShown(entity.Child(i), name)) return found;
    }
    return nullptr;
}

Entity* FindShown(World& world, std::string_view name) {
    for (Canvas* canvas : world.FindAll<Canvas>()) {
        if (Entity* found = FindShown(canvas->Owner(), name)) return found;
    }
    return nullptr;
}

Vector2 PlaceOf(Entity& widget) {
    RectTransform& rect = RectTransform::Of(widget);
    auto corners = rect.WorldCorners();
    Vector3 middle = (corners[0] + corners[2]) * 0.5f;
    const Canvas& canvas = rect.GetCanvas()->Outermost();
    // The corners on an overlay canvas are used as screen positions directly; those on other
    // canvases must first be projected by the camera that shows them.
    const Camera* camera = canvas.GetMode() == Canvas::Mode::Overlay ? nullptr : canvas.ShownBy();
    if (camera) middle = camera->WorldToScreen(middle);
    return {middle.x, middle.y};
}

Vector2 PlaceOf(World& world, const std::string& clicked) {
    // Scripts count y from the top, the input from the bottom: on a screen 1080 high, "100,80" is
    // the point 100, 1000. Anything that isn't a pair of numbers is taken as a widget's name.
    if (auto point = ParsePoint(clicked)) return {point->x, Screen::Of(world).Height() - point->y};
    Entity* widget = FindShown(world, clicked);
    if (!widget) throw std::runtime_error("There is no " + clicked + " to click on");
    return PlaceOf(*widget);
}

}  // namespace

void InputScript::Press(std::string_view text) {
    TimedText timed(text);
    size_t slash = timed.what.find('/');
    std::string_view device = slash == timed.what.npos ? "Keyboard" : timed.what.substr(0, slash);
    std::string_view name = slash == timed.what.npos ? timed.what : timed.what.substr(slash + 1);
    auto key = device == "Keyboard" ? EnumFromName<Key>(name) : std::nullopt;
    auto mouse = device == "Mouse" ? EnumFromName<MouseButton>(name) : std::nullopt;
    auto button = device == "Gamepad" ? EnumFromName<GamepadButton>(name) : std::nullopt;
    // The input is held throughout its last frame, so "Space@30-90" is released in frame 91 and
    // "Space@30" in frame 31.
    const int end = *timed.last + 1;
    if (key) {
        Add(*timed.first, {KeyChange{*key, true}});
        // The letter belongs to the same step as the key's press, so this must come before the
        // release is added.
        if (std::string typed = TextOf(*key); !typed.empty()) steps.back().events.push_back(TypedText{typed});
        Add(end, {KeyChange{*key, false}});
    } else if (mouse) {
        Add(*timed.first, {MouseButtonChange{*mouse, true}});
        Add(end, {MouseButtonChange{*mouse, false}});
    } else if (button) {
        usesGamepad = true;
        Add(*timed.first, {GamepadButtonChange{ScriptedGamepad, *button, 1}});
        Add(end, {GamepadButtonChange{ScriptedGamepad, *button, 0}});
    } else {
        throw std::invalid_argument("There is no key or button \"" + std::string(timed.what) + "\"");
    }
}

void InputScript::Click(std::string_view text) {
    TimedText timed(text);
    // Stores the target's name without any event; Play finds the place and presses the button
    // there.
    steps.push_back({*timed.first, {}, std::string(timed.what)});
    Add(*timed.last + 1, {MouseButtonChange{MouseButton::Left, false}});
}

void InputScript::Tilt(std::string_view text) {
    TimedText timed(text);
    size_t slash = timed.what.find('/');
    auto stick =
        slash == timed.what.npos ? GamepadStick::LeftStick : EnumFromName<GamepadStick>(timed.what.substr(0, slash));
    auto value = ParsePoint(slash == timed.what.npos ? timed.what : timed.what.substr(slash + 1));
    if (!stick || !value) throw std::invalid_argument("\"" + std::string(timed.what) + "\" isn't a stick position");
    usesGamepad = true;
    Add(*timed.first, {GamepadStickMove{ScriptedGamepad, *stick, *value}});
    // Lets the stick return to its centre.
    Add(*timed.last + 1, {GamepadStickMove{ScriptedGamepad, *stick, {}}});
}

void InputScript::Improvise(World& world, int frame) {
    if (frame < nextImprovisation) return;
    Random& random = *improvising;
    // Two times out of three, the next action follows within 39 frames; otherwise the pause can
    // last up to 399, which gives longer processes time to finish.
    nextImprovisation = frame + random.Range(1, random.Range(0, 3) > 0 ? 40 : 400);
    auto note = [&](const std::string& what) { Log(LogLevel::Info, "Frame " + std::to_string(frame) + ": " + what); };
    InputQueue& queue = Input::Of(world).Queue();
    auto press = [&](auto down, auto up) {
        queue.Push(down);
        queue.Push(up);
    };
    // Of the 30 equally likely values, three press Escape, 3 to 5 have one action each, and the
    // other 24 click on a control.
    const int choice = random.Range(0, 30);
    if (choice < 3) {
        note("Escape");
        press(KeyChange{Key::Escape, true}, KeyChange{Key::Escape, false});
    } else if (choice == 3) {
        const auto button = GamepadButton(random.Range(0, int(GamepadButton::Count)));
        note("the gamepad's " + std::string(EnumName(button)));
        usesGamepad = true;
        press(GamepadButtonChange{ScriptedGamepad, button, 1}, GamepadButtonChange{ScriptedGamepad, button, 0});
    } else if (choice == 4) {
        note("no gamepad");
        // With both flags cleared, Play doesn't connect the gamepad again until another action
        // uses it.
        usesGamepad = hasGamepad = false;
        queue.Push(GamepadRemoved{ScriptedGamepad});
    } else if (choice == 5) {
        note("away and back");
        for (bool away : {true, false}) {
            world.OnFocus(!away);
            world.OnPause(away);
        }
    } else {
        auto controls = world.FindAll<Control>();
        // Controls that are disabled or inactive aren't clicked on.
        std::erase_if(controls, [](Control* one) { return !one->IsActiveAndEnabled(); });
        if (controls.empty()) return;
        Entity& chosen = controls[size_t(random.Range(0, int(controls.size())))]->Owner();
        note("a click on " + chosen.Path());
        InterfaceInput::Of(world).Click(PlaceOf(chosen));
    }
}

void InputScript::Play(World& world, int frame) {
    if (improvising) Improvise(world, frame);
    InputQueue& queue = Input::Of(world).Queue();
    if (world.Time().FrameCount() == 0) hasGamepad = false;  // a restarted game must detect it again
    // The exchange connects the gamepad just once, ahead of the events of this frame's steps.
    if (usesGamepad && !std::exchange(hasGamepad, true)) {
        queue.Push(GamepadAdded{{.id = ScriptedGamepad, .family = GamepadFamily::Xbox, .name = "Gamepad"}});
    }
    for (const Step& step : steps) {
        if (step.frame != frame) continue;
        for (const InputEvent& event : step.events) queue.Push(event);
        if (step.clicked.empty()) continue;
        // The pointer must move first, so that the press happens over the widget.
        queue.Push(MouseMove{PlaceOf(world, step.clicked)});
        queue.Push(MouseButtonChange{MouseButton::Left, true});
    }
}

}  // namespace Engine
