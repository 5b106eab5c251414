/*
 * Turns device events into calls on the widgets under a pointer and on the selected widget.
 * Receive translates events as they arrive and queues them; Process handles the queues once per
 * frame, pointers through Handle and keys through Type. Handle finds the topmost entity and leads
 * to Hover, Press, Drag and Release, which search upwards from it for components with the matching
 * interface. Presses that probably weren't meant for what is now under the pointer are ignored,
 * based on timers that Settle runs down after the events.
 */
#include "engine/ui/Pointer.h"

#include "engine/input/Input.h"
#include "engine/ui/InterfaceTree.h"
#include "engine/ui/OnlyLeadsOn.h"
#include "engine/ui/PressSeries.h"
#include "engine/ui/Screen.h"
#include "engine/world/Desktop.h"
#include "engine/world/World.h"

namespace Engine {
namespace {
const RegisterComponents<PointerTrigger, OnlyLeadsOn> registered;
const WorldLocal<InterfaceInput> inputs;

/// First pointer number of virtual mice. Lower numbers belong to fingers.
constexpr int FirstVirtualMouse = 100;
/// The pointer also moves between quick clicks. They count as clicks in the same place if they are less than this many
/// times DragDistance() apart.
constexpr float Unsteadiness = 3;
// Mouse 0 shares its number with the first finger, while mouse 2 becomes pointer 102.
int PointerOfMouse(int mouse) {
    return mouse == 0 ? 0 : FirstVirtualMouse + mouse;
}

// Gives null for an empty reference as well as for a component without the interface, so callers
// need a single check even if a handler has destroyed the component.
template <class Receiver>
Receiver* ReceiverAs(const Ref<Component>& component) {
    return component ? dynamic_cast<Receiver*>(component.Get()) : nullptr;
}

/// Returns the innermost component, on the entity or above it, that implements the interface and accepts the input.
/// Null if there is none.
template <class Receiver, class Accepts>
Component* FindReceiver(Entity* entity, Accepts accepts) {
    for (; entity; entity = entity->Parent()) {
        for (auto& component : entity->Components()) {
            if (!component->IsActiveAndEnabled()) continue;
            auto receiver = dynamic_cast<Receiver*>(component.get());
            // The predicate may act on the receiver. If it returns false every time, the search
            // visits all active receivers up to the root, which Press and Hover use to notify a
            // whole chain.
            if (receiver && accepts(*receiver)) return component.get();
        }
    }
    return nullptr;
}
template <class Receiver>
Component* FindReceiver(Entity* entity) {
    return FindReceiver<Receiver>(entity, [](Receiver&) { return true; });
}

/// Returns the command of a key that is pressed together with Ctrl.
std::optional<KeyEvent::Key> ControlKey(std::string_view label) {
    if (label == "A") return KeyEvent::Key::SelectAll;
    if (label == "C") return KeyEvent::Key::Copy;
    if (label == "X") return KeyEvent::Key::Cut;
    if (label == "V") return KeyEvent::Key::Paste;
    return std::nullopt;
}

// Returns nothing for keys that only produce characters, since those arrive separately as
// TypedText.
std::optional<KeyEvent::Key> EditingKey(Key key, bool shift) {
    switch (key) {
        case Key::Backspace:
            return KeyEvent::Key::Backspace;
        case Key::Delete:
            return KeyEvent::Key::Delete;
        case Key::LeftArrow:
            return KeyEvent::Key::Left;
        case Key::RightArrow:
            return KeyEvent::Key::Right;
        case Key::UpArrow:
            return KeyEvent::Key::Up;
        case Key::DownArrow:
            return KeyEvent::Key::Down;
        case Key::Home:
            return KeyEvent::Key::Home;
        case Key::End:
            return KeyEvent::Key::End;
        case Key::Enter:
            return KeyEvent::Key::Enter;
        case Key::Tab:
            return shift ? KeyEvent::Key::BackTab : KeyEvent::Key::Tab;
        case Key::Escape:
            return KeyEvent::Key::Back;
        default:
            return std::nullopt;
    }
}
}  // namespace

std::vector<InterfaceHit> InterfaceRaycaster::At(Vector2 screenPoint) {
    std::vector<InterfaceHit> hits;
    InterfaceTree::Of(World::Current()).VisitHits(screenPoint, [&](const InterfaceHit& hit) {
        hits.push_back(hit);
        return true;
    });
    return hits;
}

Entity* InterfaceRaycaster::Top(Vector2 screenPoint) {
    Entity* top = nullptr;
    InterfaceTree::Of(World::Current()).VisitHits(screenPoint, [&](const InterfaceHit& hit) {
        top = hit.entity;
        // False ends the visit at the first hit, whereas At returns true to collect them all.
        return false;
    });
    return top;
}

InterfaceInput& InterfaceInput::Current() {
    return *inputs;
}
InterfaceInput& InterfaceInput::Of(World& world) {
    return inputs.Get(world);
}

InterfaceInput::InterfaceInput(World& world) : world(world) {
    devices = Input::Of(world).OnEvent.Subscribe([this](const InputEvent& event) { Receive(event); });
    LoopSystem system{typeid(InterfaceInput), [this] { Process(); }, {}};
    // Running right after the input is polled lets events reach the widgets in the frame in which
    // they arrive.
    InsertSystem(world.Loop(), typeid(Phase::PollInput), LoopPlace::After, std::move(system));
}

void InterfaceInput::SetMouseIgnored(bool value) {
    // Cancels only when the setting changes to true, so that a press in progress ends without a
    // click. Its release would no longer get through.
    if (std::exchange(mouseIgnored, value) != value && value) Push({PointerEvent::Kind::Cancel, {}, 0});
}

void InterfaceInput::Receive(const InputEvent& event) {
    using Kind = PointerEvent::Kind;
    // Event types without a mouse number count as not from the mouse. Virtual mice have other
    // numbers than 0 and still work while the mouse is ignored.
    const bool fromMouse = std::visit(
        [](const auto& one) {
            if constexpr (requires { one.mouse; }) return one.mouse == 0;
            return false;
        },
        event);
    if (fromMouse && mouseIgnored) return;
    TakeFromGame(event);
    if (auto move = std::get_if<MouseMove>(&event)) {
        Push({Kind::Move, move->position, PointerOfMouse(move->mouse), {}, move->points});
    } else if (auto button = std::get_if<MouseButtonChange>(&event); button && button->button == MouseButton::Left) {
        int pointer = PointerOfMouse(button->mouse);
        // Button events carry no position, so the pointer's latest one is used.
        Push({button->down ? Kind::Down : Kind::Up, PositionOf(pointer), pointer});
    } else if (auto scroll = std::get_if<MouseScroll>(&event)) {
        int pointer = PointerOfMouse(scroll->mouse);
        Push({Kind::Scroll, PositionOf(pointer), pointer, scroll->steps});
    } else if (auto touch = std::get_if<TouchChange>(&event)) {
        // Indexed by the touch's phase, so the order must match that enum.
        static constexpr Kind kinds[] = {Kind::Down, Kind::Move, Kind::Move, Kind::Up, Kind::Cancel};
        Push({kinds[size_t(touch->phase)], touch->position, touch->finger, {}, false});
    } else if (auto text = std::get_if<TypedText>(&event)) {
        // Text that EndComposing has already kept is dropped if it arrives once more. The exchange
        // clears it in either case, so the same text typed a second time gets through.
        if (text->text != std::exchange(keptText, {})) Push(KeyEvent{KeyEvent::Key::Text, text->text});
    } else if (auto composed = std::get_if<ComposedText>(&event)) {
        // A new composition or a key press means that the next text is new input, even if it
        // equals the kept one.
        if (!composed->text.empty()) keptText.clear();
        Push(KeyEvent{KeyEvent::Key::Composing, composed->text});
    } else if (auto key = std::get_if<KeyChange>(&event); key && key->down) {
        keptText.clear();
        auto& input = Input::Of(world);
        const bool control = input.Held(Key::LeftControl) || input.Held(Key::RightControl);
        const bool shift = input.Held(Key::LeftShift) || input.Held(Key::RightShift);
        // Shortcuts go by the label of the key, not its position, so they follow the keyboard
        // layout. Ctrl with any other key falls through to EditingKey, so Ctrl and an arrow still
        // moves.
        auto editing = control ? ControlKey(input.LabelOf(key->key)) : std::nullopt;
        if (!editing) editing = EditingKey(key->key, shift);
        if (editing) Push(KeyEvent{*editing, {}});
    } else if (std::holds_alternative<FocusLost>(event)) {
        for (const Pointer& pointer : pointers) {
            // The releases may go to another window, so each pointer's press is ended here without
            // a click.
            Push({Kind::Cancel, pointer.data.position, pointer.data.pointer, {}, pointer.hovers});
        }
    }
}

/// Prevents the game from reacting to presses on widgets and to keys typed into them.
void InterfaceInput::TakeFromGame(const InputEvent& event) {
    auto& input = Input::Of(world);
    if (auto button = std::get_if<MouseButtonChange>(&event); button && button->down && button->mouse == 0) {
        if (InterfaceRaycaster::Top(input.Mouse().position)) input.Take(button->button);
    } else if (auto key = std::get_if<KeyChange>(&event); key && key->down && WantsText()) {
        input.Take(key->key);
    }
}

/// Returns the pointer's position after all queued events.
Vector2 InterfaceInput::PositionOf(int pointer) const {
    // Searches from the newest event back. If a move to (10, 5) and a press arrive in the same
    // frame, the press gets (10, 5), although Handle hasn't seen the move yet.
    for (size_t i = pointerQueue.size(); i-- > 0;) {
        if (pointerQueue[i].pointer == pointer) return pointerQueue[i].position;
    }
    for (const Pointer& known : pointers) {
        if (known.data.pointer == pointer) return known.data.position;
    }
    return {};
}

// Only queues the events. The click takes effect in Process and can be ignored as accidental like
// any other.
void InterfaceInput::Click(Vector2 screenPoint) {
    Push({PointerEvent::Kind::Move, screenPoint});
    Push({PointerEvent::Kind::Down, screenPoint});
    Push({PointerEvent::Kind::Up, screenPoint});
}

void InterfaceInput::Process() {
    uint32_t version = InterfaceTree::Of(world).Version();
    if (pointerQueue.empty() && version != lookVersion) {
        // Another widget may have moved under a resting mouse.
        for (const Pointer& pointer : pointers) {
            if (pointer.hovers) Push({PointerEvent::Kind::Move, pointer.data.position, pointer.data.pointer});
        }
    }
    // Holds the version from before the events, so changes that handlers make now lead to another
    // hover check in the next frame.
    lookVersion = version;
    // Events that handlers push are processed in the next frame.
    std::swap(pointerQueue, pointersNow);
    for (const PointerEvent& event : pointersNow) Handle(event);
    pointersNow.clear();
    // Keys come after pointers, so text typed in the frame of a click goes to the field that the
    // click has selected.
    std::swap(keyQueue, keysNow);
    for (const KeyEvent& key : keysNow) Type(key);
    keysNow.clear();
    if (auto* desktop = Desktop::Current()) {
        desktop->SetCaret(WantsText() ? selected->Get<IKeyFocus>()->Caret() : std::nullopt);
    }
    // Comes last, so that this frame's presses are judged before its time is deducted.
    Settle(world.Time().UnscaledDelta());
}

// Lifts all three reasons for ignoring a press at once: new widgets, the general block on second
// presses and each pointer's recent click.
void InterfaceInput::EndSettling() {
    newcomers.clear();
    secondPressIgnored = 0;
    for (Pointer& pointer : pointers) pointer.clickSecondsLeft = 0;
}

void InterfaceInput::Settle(float seconds) {
    // Counts long frames only in part: the player sees a new screen at their end, and a press may be as old as a frame.
    constexpr float LongestFrame = 0.15f;
    // A frame of 0.4 seconds counts as 0.15, so a timer with 0.5 seconds left keeps 0.35. Timers
    // may fall below zero, as they are only tested for being positive.
    seconds = std::min(seconds, LongestFrame);
    secondPressIgnored -= seconds;
    for (Pointer& pointer : pointers) pointer.clickSecondsLeft -= seconds;
    for (Newcomer& one : newcomers) one.secondsLeft -= seconds;
    std::erase_if(newcomers, [](const Newcomer& one) { return !one.entity || one.secondsLeft <= 0; });
}

bool InterfaceInput::IsAccidental(const Pointer& pointer) const {
    // Press stores the press position only after this check, so it still belongs to the last
    // accepted press. Ignored presses don't shift it.
    const float distance = Distance(pointer.data.position, pointer.data.pressPosition);
    const bool isSecond = distance < DragDistance() * Unsteadiness;
    if (isSecond && (secondPressIgnored > 0 || WouldHitAnotherWidget(pointer))) return true;
    return pointer.data.over && IsSettling(*pointer.data.over);
}

// Detects the second half of a double click whose first half has changed the screen, for example
// by closing a popup: the press would now reach a button that was behind it. A press that reaches
// no clickable widget, or the same one again, is harmless and returns false.
bool InterfaceInput::WouldHitAnotherWidget(const Pointer& pointer) const {
    if (pointer.clickSecondsLeft <= 0) return false;
    const Component* reached = FindReceiver<IPointerClick>(pointer.data.over.Get());
    if (!reached || reached == pointer.clicked.Get()) return false;
    // If the clicked widget is still in its place, the player has moved on to a neighbour.
    return !pointer.clicked ||
           FindReceiver<IPointerClick>(InterfaceRaycaster::Top(pointer.data.pressPosition)) != pointer.clicked.Get();
}

// A newcomer covers everything below it, so the search climbs from the entity through its parents.
// Without newcomers it ends at once.
bool InterfaceInput::IsSettling(const Entity& entity) const {
    for (const Entity* at = &entity; at && !newcomers.empty(); at = at->Parent()) {
        if (std::ranges::any_of(newcomers, [at](const Newcomer& one) { return one.entity == at; })) return true;
    }
    return false;
}

/// Returns the distance in pixels that a pointer must move before a press becomes a drag.
float InterfaceInput::DragDistance() const {
    // Scales with the screen's height, so a screen of 2160 pixels needs twice the distance of one
    // with 1080.
    return dragThreshold * Screen::Of(world).Height() / 1080;
}

void InterfaceInput::Handle(const PointerEvent& event) {
    auto known = std::find_if(pointers.begin(), pointers.end(),
                              [&](const Pointer& one) { return one.data.pointer == event.pointer; });
    bool isNew = known == pointers.end();
    // A mouse that moves meanwhile, for example because the game has set it free, doesn't move the first finger.
    if (!isNew && known->down && !known->hovers && event.hovers && event.kind == PointerEvent::Kind::Move) return;
    Pointer& pointer = isNew ? pointers.emplace_back() : *known;
    PointerData& data = pointer.data;
    data.pointer = event.pointer;
    // A finger that was lifted at one place and touches another hasn't moved between them, so its
    // delta is zero. A mouse does move between presses and keeps its delta.
    data.delta = isNew || (!event.hovers && !pointer.down) ? Vector2() : event.position - data.position;
    data.position = event.position;
    data.scroll = event.scroll;
    // A scroll says nothing about whether the pointer hovers, so the known state stays.
    if (event.kind != PointerEvent::Kind::Scroll) pointer.hovers = event.hovers;
    Entity* over = InterfaceRaycaster::Top(event.position);
    data.over = over;

    switch (event.kind) {
        case PointerEvent::Kind::Move:
            // A finger that isn't down is over nothing, even if the event has a position above a
            // widget.
            Hover(pointer, pointer.hovers || pointer.down ? over : nullptr);
            if (pointer.down) Drag(pointer);
            break;
        case PointerEvent::Kind::Down:
            Hover(pointer, over);
            Press(pointer);
            break;
        case PointerEvent::Kind::Up:
        case PointerEvent::Kind::Cancel:
            Release(pointer, event.kind == PointerEvent::Kind::Cancel);
            // A lifted finger leaves its widgets, while a mouse stays over them. This follows
            // Release, so OnPointerExit comes after OnPointerUp and the click.
            if (!pointer.hovers) Hover(pointer, nullptr);
            break;
        case PointerEvent::Kind::Scroll:
            if (Component* receiver = FindReceiver<IPointerScroll>(over)) {
                dynamic_cast<IPointerScroll&>(*receiver).OnScroll(data);
            }
            break;
    }
}

void InterfaceInput::Press(Pointer& pointer) {
    PointerData& data = pointer.data;
    // A second press without a release in between first ends the earlier one as cancelled, so that
    // its widget still gets OnPointerUp.
    if (pointer.down) Release(pointer, true);
    auto& series = PressSeries::Of(world);
    // Counted before the check below, so ignored presses also keep the series going.
    series.CountPress(data.pointer, data.position, DragDistance() * Unsteadiness);
    if (IsAccidental(pointer)) {
        // Returns before the timers are prolonged, so pressing such a button on and on doesn't
        // extend the wait.
        if (data.over && data.over->GetInParents<OnlyLeadsOn>()) return;
        // While the player clicks on and on, the half second begins again with each press.
        const auto prolong = [&](float& secondsLeft) {
            constexpr double AFewFrames = 0.1;
            // Works out when this timer last started. With 0.2 of 0.5 seconds left at time 10,
            // that was 9.7, and the timer restarts only if the series has gone on since 9.8.
            const double begin = world.Time().UnscaledNow() - double(SettlingSeconds - secondsLeft);
            if (secondsLeft > 0 && series.GoesOnSince(begin + AFewFrames, data.pointer)) secondsLeft = SettlingSeconds;
        };
        prolong(secondPressIgnored);
        prolong(pointer.clickSecondsLeft);
        for (Newcomer& one : newcomers) prolong(one.secondsLeft);
        // The pointer isn't marked as down, so the moves and the release that follow cause neither
        // a drag nor a click.
        return;
    }
    pointer.down = true;
    data.dragging = false;
    data.pressPosition = data.position;
    data.pressed = data.over;
    Entity* entity = data.over.Get();
    pointer.press = FindReceiver<IPointerPress>(entity);
    pointer.click = FindReceiver<IPointerClick>(entity);
    // Refusing each receiver lets all draggable widgets around the pressed one learn of the touch,
    // not just the innermost.
    FindReceiver<IPointerDrag>(entity, [&](IPointerDrag& receiver) {
        receiver.OnTouched(data);
        return false;
    });
    Component* focus = FindReceiver<IKeyFocus>(entity);
    // Prefers a widget that takes keys, then the clickable one. A press on neither clears the
    // selection, which takes the focus from a text field.
    Select(focus ? &focus->Owner() : pointer.click ? &pointer.click->Owner() : nullptr);
    if (auto receiver = ReceiverAs<IPointerPress>(pointer.press)) receiver->OnPointerDown(data);
}

void InterfaceInput::Drag(Pointer& pointer) {
    PointerData& data = pointer.data;
    if (!data.dragging) {
        if (Distance(data.position, data.pressPosition) < DragDistance()) return;
        // Searches from where the press began, not from where the pointer is now. A receiver can
        // decline and leave the drag to one further out; if all decline, the next move asks again
        // and the click stays possible.
        pointer.drag = FindReceiver<IPointerDrag>(data.pressed.Get(),
                                                  [&](IPointerDrag& receiver) { return receiver.WantsDrag(data); });
        if (!pointer.drag) return;
        data.dragging = true;
        // A drag cancels the click. It also ends the press, unless the same widget handles both.
        pointer.click = nullptr;
        // Compares entities because the press and the drag may be handled by different components
        // of the same one.
        if (pointer.press && &pointer.press->Owner() != &pointer.drag->Owner()) {
            if (auto press = ReceiverAs<IPointerPress>(pointer.press)) press->OnPointerUp(data);
            pointer.press = nullptr;
        }
        if (auto drag = ReceiverAs<IPointerDrag>(pointer.drag)) drag->OnBeginDrag(data);
    }
    // Also runs for the move that starts the drag, so OnBeginDrag is followed by OnDrag with the
    // same data.
    if (auto drag = ReceiverAs<IPointerDrag>(pointer.drag)) drag->OnDrag(data);
}

void InterfaceInput::Release(Pointer& pointer, bool cancelled) {
    if (!pointer.down) return;
    pointer.down = false;
    PressSeries::Of(world).CountRelease(pointer.data.pointer);
    PointerData& data = pointer.data;
    // Emptied before any handler runs, so the pointer keeps nothing of this press afterwards.
    Ref<Component> click = std::move(pointer.click), drag = std::move(pointer.drag);
    // A click needs the pointer to be over the widget that was pressed. This is decided before
    // OnPointerUp, whose handler may change what the widgets look like.
    bool clicked = !cancelled && click && FindReceiver<IPointerClick>(data.over.Get()) == click.Get();
    if (auto press = ReceiverAs<IPointerPress>(std::exchange(pointer.press, {}))) press->OnPointerUp(data);
    if (auto dragged = ReceiverAs<IPointerDrag>(drag)) dragged->OnEndDrag(data);
    data.dragging = false;
    if (auto receiver = clicked ? ReceiverAs<IPointerClick>(click) : nullptr) {
        pointer.clicked = click;
        // Set before the handler runs, so that a call of EndSettling from it can still reset the
        // timer.
        pointer.clickSecondsLeft = SettlingSeconds;
        receiver->OnPointerClick(data);
    }
    data.pressed = nullptr;
}

// Keeps a list of all hover receivers from the innermost outwards. When the pointer goes from one
// child of a button to another, the button stays in the list and gets neither an exit nor an
// enter. Widgets that have been disabled count as left.
void InterfaceInput::Hover(Pointer& pointer, Entity* over) {
    auto& hovered = pointer.hovered;
    if (hovered.empty() && !over) return;
    auto isOver = [&](const Component* component) {
        for (Entity* at = over; at; at = at->Parent()) {
            if (component && &component->Owner() == at) return component->IsActiveAndEnabled();
        }
        return false;
    };
    for (size_t i = 0; i < hovered.size();) {
        if (isOver(hovered[i].Get())) {
            ++i;
            continue;
        }
        Ref<Component> left = hovered[i];
        // Removed before the call, so the list is already up to date when the handler runs.
        hovered.erase(hovered.begin() + ptrdiff_t(i));
        if (auto receiver = ReceiverAs<IPointerHover>(left)) receiver->OnPointerExit(pointer.data);
    }
    FindReceiver<IPointerHover>(over, [&](IPointerHover& receiver) {
        Ref<Component> entered = dynamic_cast<Component*>(&receiver);
        if (std::find(hovered.begin(), hovered.end(), entered) != hovered.end()) return false;
        hovered.push_back(entered);
        receiver.OnPointerEnter(pointer.data);
        return false;
    });
}

// Keys

void InterfaceInput::Select(Entity* entity) {
    // Selecting the same entity again does nothing, so MenuLayer can do it every frame without
    // repeated focus events.
    if (selected == entity) return;
    Ref<Entity> before = std::exchange(selected, entity);
    if (auto focus = before ? before->Get<IKeyFocus>() : nullptr) focus->OnFocusLost();
    if (auto focus = selected ? selected->Get<IKeyFocus>() : nullptr) focus->OnFocus();
    OnSelected(selected.Get());
}

// For a widget that has taken over the composed text itself. Receive then ignores that text if the
// system delivers it as typed.
void InterfaceInput::EndComposing(const std::string& text) {
    keptText = text;
    if (auto* desktop = Desktop::Current()) desktop->SetCaret({});
}

// An inactive entity stays selected but gets no keys until it is active again.
bool InterfaceInput::WantsText() const {
    return selected && selected->ActiveInHierarchy() && selected->Get<IKeyFocus>();
}

void InterfaceInput::Type(const KeyEvent& key) {
    auto focus = WantsText() ? selected->Get<IKeyFocus>() : nullptr;
    // Keys that the focused widget refuses and keys without a focused widget both go to
    // OnUnusedKey.
    if (!focus || !focus->OnKey(key)) OnUnusedKey(key);
}

}  // namespace Engine
