#pragma once

#include <deque>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/input/InputEvents.h"
#include "engine/ui/RectTransform.h"

namespace Engine {

/// Something that a finger or the mouse did. Positions are pixels of the screen from its lower left corner.
struct PointerEvent {
    enum class Kind : uint8_t { Move, Down, Up, Scroll, Cancel };
    Kind kind = Kind::Move;
    Vector2 position;
    /// 0 is the mouse or the first finger.
    int pointer = 0;
    /// For Scroll: steps to the right and up.
    Vector2 scroll;
    /// A finger is nowhere between its touches; a mouse hovers.
    bool hovers = true;
};

/// A key or typed text for the widget that has the focus.
struct KeyEvent {
    enum class Key : uint8_t {
        Text,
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
    /// For Key::Text, in UTF-8.
    std::string text;
};

/// A pointer as widgets see it.
struct PointerData {
    int pointer = 0;
    Vector2 position;
    /// Since the last event.
    Vector2 delta;
    /// Where it went down.
    Vector2 pressPosition;
    Vector2 scroll;
    bool dragging = false;
    /// The graphic's entity that it is over, and the one that it went down on; null for none.
    Ref<Entity> over, pressed;
};

// Components receive what a pointer does to them, or to anything below them that doesn't want it itself, by deriving
// from these beside Component.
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
    /// Wherever it is released.
    virtual void OnPointerUp(const PointerData& pointer) = 0;
};
/// Pressed and released on the same widget, with no drag between.
class IPointerClick {
public:
    virtual ~IPointerClick() = default;
    virtual void OnPointerClick(const PointerData& pointer) = 0;
};
class IPointerDrag {
public:
    virtual ~IPointerDrag() = default;
    /// A pointer went down here or below and may be about to drag.
    virtual void OnTouched(const PointerData& pointer) { (void)pointer; }
    /// False leaves the drag to a widget above.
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
/// For widgets that typed text goes to.
class IKeyFocus {
public:
    virtual ~IKeyFocus() = default;
    virtual void OnFocus() {}
    virtual void OnFocusLost() {}
    /// False when it has no use for the key.
    virtual bool OnKey(const KeyEvent& key) = 0;
};

/// Raises what a pointer does to its entity as events, for code that is no component.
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

/// Finds what lies under a point of the screen.
class InterfaceRaycaster {
public:
    /// Everything that stops pointers there, the top-most first.
    static std::vector<InterfaceHit> At(Vector2 screenPoint);
    /// The top-most; null when there is none.
    static Entity* Top(Vector2 screenPoint);
};

/// Brings pointers and keys to the widgets of a world. What the world's Input reports and what is pushed here goes
/// through one queue, which is worked off in the next frame, before anything else runs.
class InterfaceInput {
public:
    static InterfaceInput& Current();
    static InterfaceInput& Of(World& world);

    void Push(PointerEvent event) { pointerQueue.push_back(event); }
    void Push(KeyEvent event) { keyQueue.push_back(std::move(event)); }
    /// A press and a release.
    void Click(Vector2 screenPoint);

    /// The entity that was touched or focused last; typed text goes to it.
    Entity* Selected() const { return selected.Get(); }
    void Select(Entity* entity);
    /// Something has the focus that wants typed text; a phone shows its keyboard meanwhile.
    bool WantsText() const;
    /// Keys that no widget used, such as Back.
    Event<const KeyEvent&> OnUnusedKey;
    Event<Entity*> OnSelected;

    /// What the real mouse does is no matter of the interface's; for games that steer with it.
    void SetMouseIgnored(bool value);

    // A click that comes while the screen changes was meant for what stood there before, such as the second one of a
    // double click.

    /// It has just come up, or stands for something else from now on, such as a list's row for which the next has moved
    /// up: presses on it and on what is in it do nothing for half a second.
    void LetSettle(Entity& entity) { newcomers.push_back({&entity, SettlingSeconds}); }
    /// For those who take keys and a gamepad's buttons by themselves.
    bool IsSettling(const Entity& entity) const;
    /// Something has gone: for as long, a second press at the same place does nothing. After every click, neither does
    /// one that would reach another widget there.
    void IgnoreSecondPress() { secondPressIgnored = SettlingSeconds; }
    /// Whoever went to a widget by keys means that one.
    void EndSettling();

    /// Pixels that a pointer may slip before a press becomes a drag, on a screen of 1080 lines.
    float dragThreshold = 12;

    explicit InterfaceInput(World& world);

private:
    struct Pointer {
        PointerData data;
        bool down = false, hovers = false;
        Ref<Component> press, click, drag;
        /// The innermost first.
        std::vector<Ref<Component>> hovered;
        /// By the last click; a press at the same place is meant for it for so many seconds.
        Ref<Component> clicked;
        float clickSecondsLeft = 0;
    };

    void Receive(const InputEvent& event);
    void TakeFromGame(const InputEvent& event);
    Vector2 PositionOf(int pointer) const;
    void Process();
    void Handle(const PointerEvent& event);
    void Press(Pointer& pointer);
    bool WasMeantForBefore(const Pointer& pointer) const;
    bool WasMeantForAnother(const Pointer& pointer) const;
    void Settle(float seconds);
    float Slip() const;
    void Drag(Pointer& pointer);
    void Release(Pointer& pointer, bool cancelled);
    void Hover(Pointer& pointer, Entity* over);
    void Type(const KeyEvent& key);

    World& world;
    std::vector<PointerEvent> pointerQueue, pointersNow;
    std::vector<KeyEvent> keyQueue, keysNow;
    std::deque<Pointer> pointers;
    static constexpr float SettlingSeconds = 0.5f;
    struct Newcomer {
        Ref<Entity> entity;
        float secondsLeft;
    };
    std::vector<Newcomer> newcomers;
    float secondPressIgnored = 0;
    /// Of the interface when pointers last looked at it.
    uint32_t lookVersion = 0;
    bool mouseIgnored = false;
    Ref<Entity> selected;
    Subscription devices;
};

}  // namespace Engine
