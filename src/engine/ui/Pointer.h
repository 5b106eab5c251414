#pragma once

#include <deque>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/input/InputEvents.h"
#include "engine/ui/RectTransform.h"

namespace Engine {

/// Input from the mouse or a finger. Positions are in pixels from the lower left corner of the screen.
struct PointerEvent {
    enum class Kind : uint8_t { Move, Down, Up, Scroll, Cancel };
    Kind kind = Kind::Move;
    Vector2 position;
    /// 0 for the mouse and for the first finger.
    int pointer = 0;
    /// Steps of the mouse wheel, to the right and upwards. Only used by Kind::Scroll.
    Vector2 scroll;
    /// True for a mouse, which has a position even if no button is pressed. False for a finger.
    bool hovers = true;
};

/// A key press or typed text for the widget that has the focus.
struct KeyEvent {
    enum class Key : uint8_t {
        Text,
        Composing,
        Backspace,
        Delete,
        Left,
        Right,
        Up,
        Down,
        Home,
        End,
        Enter,
        Tab,
        BackTab,
        Back,
        SelectAll,
        Copy,
        Cut,
        Paste
    };
    Key key = Key::Text;
    /// Typed characters in UTF-8. Only used by Key::Text, and by Key::Composing for characters that an input method may
    /// still change.
    std::string text;
};

/// The state of a pointer, as passed to widgets.
struct PointerData {
    int pointer = 0;
    Vector2 position;
    /// Movement since the last event.
    Vector2 delta;
    /// Position at which the pointer was pressed.
    Vector2 pressPosition;
    Vector2 scroll;
    bool dragging = false;
    /// Entities of the topmost graphics under the pointer, now and when it was pressed. Null if there was none.
    Ref<Entity> over, pressed;
};

// Components implement these interfaces to receive pointer input on their entity. They also receive input on anything
// below it that doesn't handle the input itself.
class IPointerHover {
public:
    virtual ~IPointerHover() = default;
    virtual void OnPointerEnter(const PointerData& pointer) = 0;
    virtual void OnPointerExit(const PointerData& pointer) = 0;
};
class IPointerPress {
public:
    virtual ~IPointerPress() = default;
    virtual void OnPointerDown(const PointerData& pointer) = 0;
    /// Called even if the pointer is released outside the widget.
    virtual void OnPointerUp(const PointerData& pointer) = 0;
};
/// Receives clicks: the pointer was pressed and released on the same widget, without a drag in between.
class IPointerClick {
public:
    virtual ~IPointerClick() = default;
    virtual void OnPointerClick(const PointerData& pointer) = 0;
};
class IPointerDrag {
public:
    virtual ~IPointerDrag() = default;
    /// Called when a pointer is pressed on the widget or on anything below it. A drag may follow.
    virtual void OnTouched(const PointerData& pointer) { (void)pointer; }
    /// Return false to let a parent widget handle the drag.
    virtual bool WantsDrag(const PointerData& pointer) { return (void)pointer, true; }
    virtual void OnBeginDrag(const PointerData& pointer) { (void)pointer; }
    virtual void OnDrag(const PointerData& pointer) = 0;
    virtual void OnEndDrag(const PointerData& pointer) { (void)pointer; }
};
class IPointerScroll {
public:
    virtual ~IPointerScroll() = default;
    virtual void OnScroll(const PointerData& pointer) = 0;
};
/// For widgets that accept keyboard input.
class IKeyFocus {
public:
    virtual ~IKeyFocus() = default;
    virtual void OnFocus() {}
    virtual void OnFocusLost() {}
    /// Return false if the widget doesn't use the key.
    virtual bool OnKey(const KeyEvent& key) = 0;
    /// Returns the area of the caret in screen pixels. Empty if the widget doesn't accept typed text, only keys.
    virtual std::optional<Rect> Caret() const { return {}; }
};

/// Provides the pointer input of its entity as events, for code that isn't a component.
class PointerTrigger final : public Component,
                             public IPointerHover,
                             public IPointerPress,
                             public IPointerClick,
                             public IPointerDrag {
public:
    Event<const PointerData&> OnEnter, OnExit, OnDown, OnUp, OnClick, OnDragBegun, OnDragged, OnDragEnded;

private:
    void OnPointerEnter(const PointerData& pointer) override { OnEnter(pointer); }
    void OnPointerExit(const PointerData& pointer) override { OnExit(pointer); }
    void OnPointerDown(const PointerData& pointer) override { OnDown(pointer); }
    void OnPointerUp(const PointerData& pointer) override { OnUp(pointer); }
    void OnPointerClick(const PointerData& pointer) override { OnClick(pointer); }
    bool WantsDrag(const PointerData&) override {
        return OnDragBegun.HasHandlers() || OnDragged.HasHandlers() || OnDragEnded.HasHandlers();
    }
    void OnBeginDrag(const PointerData& pointer) override { OnDragBegun(pointer); }
    void OnDrag(const PointerData& pointer) override { OnDragged(pointer); }
    void OnEndDrag(const PointerData& pointer) override { OnDragEnded(pointer); }
};

/// A graphic under a point of the screen.
struct InterfaceHit {
    Entity* entity = nullptr;
    Canvas* canvas = nullptr;
};

/// Finds the graphics under a point of the screen.
class InterfaceRaycaster {
public:
    /// Returns all graphics that block pointers at this point, topmost first.
    static std::vector<InterfaceHit> At(Vector2 screenPoint);
    /// Returns the entity of the topmost graphic at this point, or null if there is none.
    static Entity* Top(Vector2 screenPoint);
};

/// Passes pointer and keyboard input to the widgets of a world. Events from the world's Input and from Push are queued,
/// and processed at the beginning of the next frame.
class InterfaceInput {
public:
    static InterfaceInput& Current();
    static InterfaceInput& Of(World& world);

    void Push(PointerEvent event) { pointerQueue.push_back(event); }
    void Push(KeyEvent event) { keyQueue.push_back(std::move(event)); }
    /// Simulates a press and a release.
    void Click(Vector2 screenPoint);

    /// Returns the entity that was touched or focused last. It receives typed text.
    Entity* Selected() const { return selected.Get(); }
    void Select(Entity* entity);
    /// Returns true if the selected widget accepts typed text. A phone then shows its keyboard.
    bool WantsText() const;
    /// Makes the input method forget what the player is composing. Call it if a field keeps this text when it loses the
    /// focus. Otherwise the input method would go on with it in the next field.
    void EndComposing(const std::string& keptText);
    /// Called for keys that no widget has used, such as Back.
    Event<const KeyEvent&> OnUnusedKey;
    Event<Entity*> OnSelected;

    /// Makes the UI ignore the real mouse, for games that steer with it.
    void SetMouseIgnored(bool value);

    // The next functions prevent accidental clicks. If the screen changes just before a click, such as the second one
    // of a double click, the player meant the widget that was there before.

    /// Ignores presses on an entity and everything below it for half a second. Call it when a widget has just appeared
    /// or changed its meaning, like a list row after a row above it was removed.
    void LetSettle(Entity& entity) { newcomers.push_back({&entity, SettlingSeconds}); }
    /// Returns true if presses on the entity are ignored at the moment. For code that handles keys or gamepad buttons
    /// itself.
    bool IsSettling(const Entity& entity) const;
    /// Ignores a second press at the same position for half a second. Call it when a widget has disappeared. After a
    /// click, this happens automatically for presses that would hit another widget.
    void IgnoreSecondPress() { secondPressIgnored = SettlingSeconds; }
    /// Accepts all presses again. Call it when they can't be accidental, for example because the player has selected a
    /// widget by keyboard.
    void EndSettling();

    /// Distance that a pointer must move before a press becomes a drag, in pixels on a screen that is 1080 pixels high.
    float dragThreshold = 12;

    explicit InterfaceInput(World& world);

private:
    struct Pointer {
        PointerData data;
        bool down = false, hovers = false;
        Ref<Component> press, click, drag;
        /// Components under the pointer, innermost first.
        std::vector<Ref<Component>> hovered;
        /// Component that received the last click. While `clickSecondsLeft` is positive, presses at the same position
        /// are ignored if they would hit another component.
        Ref<Component> clicked;
        float clickSecondsLeft = 0;
    };

    void Receive(const InputEvent& event);
    void TakeFromGame(const InputEvent& event);
    Vector2 PositionOf(int pointer) const;
    void Process();
    void Handle(const PointerEvent& event);
    void Press(Pointer& pointer);
    bool IsAccidental(const Pointer& pointer) const;
    bool WouldHitAnotherWidget(const Pointer& pointer) const;
    void Settle(float seconds);
    float DragDistance() const;
    void Drag(Pointer& pointer);
    void Release(Pointer& pointer, bool cancelled);
    void Hover(Pointer& pointer, Entity* over);
    void Type(const KeyEvent& key);

    World& world;
    std::vector<PointerEvent> pointerQueue, pointersNow;
    std::vector<KeyEvent> keyQueue, keysNow;
    std::deque<Pointer> pointers;
    static constexpr float SettlingSeconds = 0.5f;
    /// An entity on which presses are ignored for a while; see LetSettle.
    struct Newcomer {
        Ref<Entity> entity;
        float secondsLeft;
    };
    std::vector<Newcomer> newcomers;
    float secondPressIgnored = 0;
    /// InterfaceTree::Version() when pointers were last processed. If it has changed, another widget may have moved
    /// under a resting mouse.
    uint32_t lookVersion = 0;
    bool mouseIgnored = false;
    Ref<Entity> selected;
    /// Text from EndComposing. The input method may still send it, although it is in the field already.
    std::string keptText;
    Subscription devices;
};

}  // namespace Engine
