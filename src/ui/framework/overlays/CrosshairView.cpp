/*
 * Lets a gamepad or the keyboard operate menus by feeding a virtual mouse into the input system.
 * Event handlers press, move the focus or store stick values, and OnFrame turns the stored values
 * into cursor movement, scrolling and repeats. The free cursor and the focus ring press through
 * the same virtual mouse, while an open letter board takes over directions and Select. OnEnable
 * registers the mouse and OnDisable removes it; OnFrame does nothing without it.
 * CrosshairViewController shows or hides the cursor as gamepads come and go, and passes on the
 * back button.
 */
#include "ui/framework/overlays/CrosshairView.h"

#include <tuple>

#include "engine/ui/Pointer.h"
#include "engine/ui/Screen.h"
#include "engine/ui/ScrollArea.h"
#include "ui/framework/SceneWireframe.h"
#include "ui/framework/overlays/KeyNavigation.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<CrosshairView> registered;

// Returns zero for all other buttons, which the caller takes as "not a direction". Up is positive
// y.
Engine::Vector2 DirectionOf(Engine::GamepadButton button) {
    using enum Engine::GamepadButton;
    return button == Left    ? Engine::Vector2{-1, 0}
           : button == Right ? Engine::Vector2{1, 0}
           : button == Up    ? Engine::Vector2{0, 1}
           : button == Down  ? Engine::Vector2{0, -1}
                             : Engine::Vector2{};
}
}  // namespace

CrosshairView::CrosshairView() {
    fadesIn = touchable = false;
    sortingOrder = OverlayOrder::Cursor;
}

void CrosshairView::Describe(Engine::Fields& fields) {
    fields("focusRing", focusRing)("crosshair", crosshair)("letters", letters);
    fields("crosshairSpeed", crosshairSpeed)("scrollSpeed", scrollSpeed);
}

void CrosshairView::OnEnable() {
    RegularView::OnEnable();
    // Starts in the middle, at (960, 540) on a screen of 1920 x 1080, before the mouse is
    // registered, so that its first known position is on the screen.
    virtualMouse.Move(Engine::Screen::Of(GetWorld()).Size() / 2, {});
    Engine::Input::Of(GetWorld()).Add(virtualMouse);
    focusRing->Begin(virtualMouse);

    auto& actions = ControllerInputManager::Instance()->PlayerInputActions().Metagame;
    using Action = const Engine::InputAction&;
    // Only stores the value. OnFrame applies it in every frame, scaled by time, until OnCancelled
    // sets it back to zero.
    inputs += actions.MoveCrosshair.OnPerformed.Subscribe([this](Action stick) { movementValue = stick.Value(); });
    inputs += actions.MoveCrosshair.OnCancelled.Subscribe([this](Action) { movementValue = {}; });
    inputs += actions.Scroll.OnPerformed.Subscribe([this](Action stick) { scrollValue = stick.Value(); });
    inputs += actions.Scroll.OnCancelled.Subscribe([this](Action) { scrollValue = {}; });
    inputs += actions.Select.OnPerformed.Subscribe([this](Action) { HandleSelect(true); });
    inputs += actions.Select.OnCancelled.Subscribe([this](Action) { HandleSelect(false); });
    inputs += Engine::InterfaceInput::Of(GetWorld()).OnUnusedKey.Subscribe([this](const Engine::KeyEvent& key) {
        HandleKey(key);
    });
    inputs += Engine::Input::Of(GetWorld()).OnEvent.Subscribe([this](const Engine::InputEvent& event) {
        auto* button = std::get_if<Engine::GamepadButtonChange>(&event);
        const Engine::Vector2 direction = button ? DirectionOf(button->button) : Engine::Vector2{};
        // A value above 0.5 counts as pressed. A release passes zero, which ends the repeating.
        if (direction != Engine::Vector2{}) HandleDirection(button->value > 0.5f ? direction : Engine::Vector2{});
        const bool isGone =
            std::holds_alternative<Engine::GamepadRemoved>(event) || std::holds_alternative<Engine::FocusLost>(event);
        // After an unplugged gamepad or a lost focus, the release may never arrive, and the held
        // direction or Select would repeat forever.
        if (isGone) HandleDirection({}), holdsSelect = false;
        // A player who types on a keyboard doesn't need the letter board.
        if (std::holds_alternative<Engine::TypedText>(event)) letters->Close();
    });
    inputs += actions.Back.OnPerformed.Subscribe([this](Action) { OnBackClicked(); });
}

void CrosshairView::OnDisable() {
    RegularView::OnDisable();
    // The handlers capture this, so they must not outlive the time in which the view is enabled.
    inputs.End();
    Engine::Input::Of(GetWorld()).Remove(virtualMouse);
}

void CrosshairView::DisableCrosshair() {
    // The view itself stays enabled, so the keyboard can still move the focus ring.
    crosshair->Owner().SetActive(false);
    letters->Close();
}

void CrosshairView::Press(bool down) {
    if (down && focusRing->CanPress()) {
        Engine::InterfaceInput::Of(GetWorld()).EndSettling();
        // Comes before the state is read below, so that the queued press contains whatever Aim
        // changed in the mouse.
        focusRing->Aim();
    }
    // Changes a copy of the whole state, so that the position and the other buttons stay as they
    // are.
    Engine::MouseState state = virtualMouse.State();
    state.buttons[size_t(Engine::MouseButton::Left)] = down;
    virtualMouse.Queue(state);
    if (!down) focusRing->EndPress();  // the click still arrives
}

void CrosshairView::HandleSelect(bool down) {
    constexpr float UntilFirstRepeat = 0.4f;
    // Remembered for RepeatHeld, which goes on deleting letters while Select is held.
    holdsSelect = down;
    untilRepeat = UntilFirstRepeat;
    if (letters->IsOpen()) {
        if (down) letters->WriteChosen();
        // The release is swallowed, too, because the press went to the letter board and not to the
        // mouse.
        return;
    }
    const bool hasTarget = focusRing->IsPointing() || focusRing->CanPress();
    // With nothing to press, the focus ring may use the press to select something instead. If it
    // doesn't, the press goes to the mouse as usual.
    if (down && !hasTarget && focusRing->SelectInsteadOfPressing()) return;
    Press(down);
    // The click was only queued and may select a text field a little later. OnFrame therefore
    // looks for one in the next three frames.
    if (!down) framesToOpenLetters = 3;
}

void CrosshairView::HandleKey(const Engine::KeyEvent& key) {
    using enum Engine::KeyEvent::Key;
    const ActionMap map = ControllerInputManager::Instance()->CurrentActionMap();
    if (map == ActionMap::Dialogue) return;  // the keys control the dialogue
    if (key.key == Enter) {
        // A key that is held since the last page must not press anything here.
        if (enterHeld || !Engine::Input::Of(GetWorld()).Pressed(Engine::Key::Enter)) return;
        if (!focusRing->CanPress()) return void(focusRing->SelectInsteadOfPressing());
        // Stays set until ShowFocus notices that the key was let go and sends the release. Until
        // then, further Enter events are ignored.
        enterHeld = true;
        return Press(true);
    }
    const std::tuple<Engine::KeyEvent::Key, Engine::Key, Engine::Vector2> arrows[] = {
        {Left, Engine::Key::LeftArrow, {-1, 0}},
        {Right, Engine::Key::RightArrow, {1, 0}},
        {Up, Engine::Key::UpArrow, {0, 1}},
        {Down, Engine::Key::DownArrow, {0, -1}}};
    for (auto& [arrow, held, direction] : arrows) {
        // An event for a key that wasn't pressed just now comes from holding it. The second
        // argument says so, as in HandleDirection.
        if (key.key == arrow) focusRing->Move(direction, !Engine::Input::Of(GetWorld()).Pressed(held));
    }
}

void CrosshairView::HandleDirection(Engine::Vector2 direction) {
    constexpr float UntilFirstRepeat = 0.4f;
    // RepeatHeld passes the held direction again, so it is equal and counts as repeated. A new
    // press follows a release, which has stored zero, so it doesn't.
    const bool isRepeated = direction != Engine::Vector2{} && heldDirection == direction;
    heldDirection = direction;
    untilRepeat = UntilFirstRepeat;
    // In a match, the buttons show which key presses them, so there is no focus.
    if (direction == Engine::Vector2{} || !IsInMenu()) return;
    letters->IsOpen() ? letters->Move(direction) : focusRing->Move(direction, isRepeated);
}

void CrosshairView::RepeatHeld(float seconds) {
    constexpr float Interval = 0.1f;
    const bool deletes = holdsSelect && letters->IsOpen() && letters->ChoosesDelete();
    // The time is counted down only while something is held, because the first condition returns
    // before the subtraction. A held direction moves at once, again after 0.4 seconds and then
    // about every 0.1 seconds.
    if ((heldDirection == Engine::Vector2{} && !deletes) || (untilRepeat -= seconds) > 0) return;
    if (deletes) letters->WriteChosen();
    if (heldDirection != Engine::Vector2{}) HandleDirection(heldDirection);
    // Must come last, because HandleDirection sets the time back to the longer first delay.
    untilRepeat = Interval;
}

bool CrosshairView::IsInMenu() {
    return ControllerInputManager::Instance()->CurrentActionMap() == ActionMap::Metagame;
}

bool CrosshairView::IsWriting() const {
    const Engine::InterfaceInput& input = Engine::InterfaceInput::Of(GetWorld());
    // Relies on something being selected whenever WantsText is true. The order of the two
    // conditions matters for that reason.
    return input.WantsText() && input.Selected()->Get<Engine::InputField>();
}

bool CrosshairView::IsInTheWay() const {
    constexpr float UntilGone = 1;
    // Also saves the raycast while the cursor is moving or has rested for less than a second.
    if (resting < UntilGone) return false;
    const Engine::Entity* under = Engine::InterfaceRaycaster::Top(virtualMouse.State().position);
    return under && under->GetInParents<HidesRestingCursor>();
}

void CrosshairView::ShowFocus() {
    // Second half of the Enter press begun in HandleKey. The release is found by polling the key,
    // once per frame.
    if (enterHeld && !Engine::Input::Of(GetWorld()).Held(Engine::Key::Enter)) {
        enterHeld = false;
        Press(false);
    }
    focusRing->Update(IsInMenu() && !enterHeld && !IsWriting());
    // The cursor would cover the control's text. In a match, no stick moves it.
    const bool hidden = focusRing->Owner().ActiveSelf() || focusRing->IsInUse() || !IsInMenu() || IsInTheWay();
    // A scale of zero hides the cursor without touching its active state, which DisableCrosshair
    // uses for a missing gamepad.
    crosshair->Owner().SetLocalScale(hidden ? Engine::Vector3{} : Engine::Vector3{1, 1, 1});
}

void CrosshairView::Scroll(Engine::Vector2 steps) {
    const Engine::Vector2 place = virtualMouse.State().position;
    const Engine::Entity* under = Engine::InterfaceRaycaster::Top(place);
    auto* list = under ? under->GetInParents<Engine::ScrollArea>() : nullptr;
    // Compensates the list's own sensitivity, so that the stick scrolls all lists at the same speed.
    if (list) return virtualMouse.Scroll(steps * (Engine::ScrollArea::UsualSensitivity / list->scrollSensitivity));
    // The cursor may be on a button beside a list. Then scroll that list.
    const bool isAcross = std::abs(steps.x) > std::abs(steps.y);
    // Searches only along the stronger axis: steps of (0.2, -1) look for a list that can scroll by
    // (0, -1).
    list = KeyNavigation::FindScrollable(GetWorld(), place,
                                         isAcross ? Engine::Vector2{steps.x, 0} : Engine::Vector2{0, steps.y});
    // Without such a list, the wheel still goes to whatever is under the cursor.
    if (!list) return virtualMouse.Scroll(steps);
    Engine::PointerData wheel;
    wheel.scroll = steps * (Engine::ScrollArea::UsualSensitivity / list->scrollSensitivity);
    // Called directly, because a wheel event of the mouse would go to what is under the cursor and
    // miss this list.
    list->OnScroll(wheel);
}

void CrosshairView::OnFrame() {
    if (!Engine::Input::Of(GetWorld()).Has(virtualMouse)) return;
    // Unscaled time, so that the cursor also moves at its usual speed while the game time is
    // slowed or stopped.
    const float seconds = GetWorld().Time().UnscaledDelta();
    RepeatHeld(seconds);
    if (letters->IsOpen()) letters->Follow(movementValue, seconds);
    // OpenLetters is called only while the board is closed, and each call uses up one of its
    // frames.
    const bool isWithLetters = letters->IsOpen() || OpenLetters();
    // The stick moves either the choice on the letter board or the cursor, never both in one
    // frame.
    const bool movesCursor = !isWithLetters && movementValue != Engine::Vector2{};
    resting = movesCursor ? 0 : resting + seconds;
    if (movesCursor) focusRing->GiveWay();
    ShowFocus();
    if (!isWithLetters) MoveCursor(seconds);
}

bool CrosshairView::OpenLetters() {
    if (framesToOpenLetters == 0) return false;
    // After a release of Select, the counter goes from 3 to 0 in three calls. If no text field was
    // selected by then, the board stays closed until the next click.
    --framesToOpenLetters;
    if (!IsWriting()) return false;
    framesToOpenLetters = 0;
    letters->Open();
    // The screen may have opened another field than the one that was pressed.
    focusRing->FollowInput(*Engine::InterfaceInput::Of(GetWorld()).Selected()->Get<Engine::Control>());
    return true;
}

void CrosshairView::MoveCursor(float seconds) {
    const Engine::Vector2 screen = Engine::Screen::Of(GetWorld()).Size(), before = virtualMouse.State().position;
    // With the stick fully to the right, a speed of 600 and a frame of 1/60 second, the cursor
    // moves by 10.
    Engine::Vector2 place = before + movementValue * (crosshairSpeed * seconds);
    place = {Engine::Clamp(place.x, 0.0f, screen.x), Engine::Clamp(place.y, 0.0f, screen.y)};
    // Compared after clamping, so a stick that pushes against the edge of the screen sends no
    // movement, and the reported distance is the real one.
    if (place != before) virtualMouse.Move(place, place - before);
    if (scrollValue != Engine::Vector2{}) Scroll(scrollValue * (scrollSpeed * seconds));
    // Set even if the stick is at rest, so that the picture follows the virtual mouse wherever
    // else it was moved.
    crosshair->Owner().SetPosition({place.x, place.y, 0});
}

void CrosshairViewController::Present() {
    subscriptions += view->OnBackClicked.Subscribe([this] { HandleBack(); });
    auto manager = ControllerInputManager::Instance();
    subscriptions += manager->OnControllerConnected.Subscribe([this] { FollowControllers(); });
    subscriptions += manager->OnControllerDisconnected.Subscribe([this] { FollowControllers(); });
    // The events only report changes, so a gamepad that was connected earlier has to be looked up
    // once.
    FollowControllers();
}

void CrosshairViewController::FollowControllers() {
    if (ControllerInputManager::Instance()->HasControllerConnected()) {
        view->EnableCrosshair();
    } else {
        view->DisableCrosshair();
    }
}

void CrosshairViewController::HandleBack() {
    // An open text field or device dialog gets the back key first.
    Engine::InterfaceInput& input = Engine::InterfaceInput::Current();
    if (input.WantsText()) return input.Push({Engine::KeyEvent::Key::Back, {}});
    // Without a controller on the screen, the press is dropped.
    if (auto top = sceneWireframe.TopMostViewController()) top->OnAppBackKeyPressed();
}

}  // namespace Stratolance
