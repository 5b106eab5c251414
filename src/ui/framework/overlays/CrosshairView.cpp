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
/// Whether the last CrosshairView used jumps. The next one takes it over.
const Engine::WorldLocal<bool> wasJumping;

/// Seconds in which a new screen appears with all its parts.
constexpr float UntilScreensStand = 0.4f;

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
    auto manager = ControllerInputManager::Instance();
    if (!manager) return;
    Engine::Input::Of(GetWorld()).Add(virtualMouse);
    virtualMouse.Move(Engine::Screen::Of(GetWorld()).Size() / 2, {});
    jumping = wasJumping.Get(GetWorld());
    mouseBefore = Engine::Input::Of(GetWorld()).Mouse().position;

    auto& actions = manager->PlayerInputActions().Metagame;
    using Action = const Engine::InputAction&;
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
        if (direction != Engine::Vector2{}) HandleDirection(button->value > 0.5f ? direction : Engine::Vector2{});
        const bool isGone =
            std::holds_alternative<Engine::GamepadRemoved>(event) || std::holds_alternative<Engine::FocusLost>(event);
        if (isGone) HandleDirection({}), holdsSelect = false;
        // A player who types on a keyboard doesn't need the letter board.
        if (std::holds_alternative<Engine::TypedText>(event)) letters->Close();
    });
    inputs += actions.Back.OnPerformed.Subscribe([this](Action) { OnBackClicked(); });
}

void CrosshairView::OnDisable() {
    RegularView::OnDisable();
    inputs.End();
    Engine::Input::Of(GetWorld()).Remove(virtualMouse);
}

void CrosshairView::DisableCrosshair() {
    crosshair->Owner().SetActive(false);
    letters->Close();
}

void CrosshairView::Press(bool down) {
    if (down && HasPressableFocus()) {  // the control may have moved since it got the focus
        Engine::InterfaceInput::Of(GetWorld()).EndSettling();
        const Engine::Vector2 place = KeyNavigation::CenterOf(*focused);
        virtualMouse.Move(place, place - virtualMouse.State().position);
    }
    Engine::MouseState state = virtualMouse.State();
    state.buttons[size_t(Engine::MouseButton::Left)] = down;
    virtualMouse.Queue(state);
    // Drop the focus after each purchase, so that pressing again doesn't buy again. The click still arrives.
    if (!down && focused && TakesPayment::Is(*focused)) focused = nullptr;
}

void CrosshairView::HandleSelect(bool down) {
    constexpr float UntilFirstRepeat = 0.4f;
    holdsSelect = down;
    untilRepeat = UntilFirstRepeat;
    if (letters->IsOpen()) {
        if (down) letters->WriteChosen();
        return;
    }
    if (down && !pointing && !HasPressableFocus() && FocusInsteadOfPressing()) return;
    Press(down);
    if (!down) framesToOpenLetters = 3;
}

void CrosshairView::HandleKey(const Engine::KeyEvent& key) {
    using enum Engine::KeyEvent::Key;
    auto manager = ControllerInputManager::Instance();
    if (manager && manager->CurrentActionMap() == ActionMap::Dialogue) return;  // the keys control the dialogue
    if (key.key == Enter) {
        if (enterHeld) return;
        if (!HasPressableFocus()) return void(FocusInsteadOfPressing());
        enterHeld = true;
        return Press(true);
    }
    const std::tuple<Engine::KeyEvent::Key, Engine::Key, Engine::Vector2> arrows[] = {
        {Left, Engine::Key::LeftArrow, {-1, 0}},
        {Right, Engine::Key::RightArrow, {1, 0}},
        {Up, Engine::Key::UpArrow, {0, 1}},
        {Down, Engine::Key::DownArrow, {0, -1}}};
    for (auto& [arrow, held, direction] : arrows) {
        if (key.key == arrow) Jump(direction, !Engine::Input::Of(GetWorld()).Pressed(held));
    }
}

void CrosshairView::HandleDirection(Engine::Vector2 direction) {
    constexpr float UntilFirstRepeat = 0.4f;
    const bool isRepeated = direction != Engine::Vector2{} && heldDirection == direction;
    heldDirection = direction;
    untilRepeat = UntilFirstRepeat;
    // In a match, the buttons show which key presses them, so there is no focus.
    if (direction == Engine::Vector2{} || !IsInMenu()) return;
    letters->IsOpen() ? letters->Move(direction) : Jump(direction, isRepeated);
}

void CrosshairView::RepeatHeld(float seconds) {
    constexpr float Interval = 0.1f;
    const bool deletes = holdsSelect && letters->IsOpen() && letters->ChoosesDelete();
    if ((heldDirection == Engine::Vector2{} && !deletes) || (untilRepeat -= seconds) > 0) return;
    if (deletes) letters->WriteChosen();
    if (heldDirection != Engine::Vector2{}) HandleDirection(heldDirection);
    untilRepeat = Interval;
}

bool CrosshairView::HasPressableFocus() const {
    return focused && wasReachable && KeyNavigation::CanBePressed(*focused);
}

bool CrosshairView::FocusInsteadOfPressing() {
    if (jumping && sinceReachable < UntilScreensStand) return true;  // the focus frame is about to appear
    if (Engine::Control* next = FindPlace()) return JumpTo(*next), true;
    // The pointer is invisible and may be on a button of the bar by chance, so don't press that.
    const Engine::Entity* under = Engine::InterfaceRaycaster::Top(virtualMouse.State().position);
    const auto* control = under ? under->GetInParents<Engine::Control>() : nullptr;
    return control && control->CanInteract();
}

void CrosshairView::Jump(Engine::Vector2 direction, bool isRepeated) {
    const bool stands = HasPressableFocus();
    if (!stands && !pointing) return JumpToFirst(direction);
    // The control may have moved since it got the focus.
    const Engine::Vector2 from = stands ? KeyNavigation::CenterOf(*focused) : virtualMouse.State().position;
    Engine::Control* next = KeyNavigation::FindNext(GetWorld(), from, direction, stands ? focused.Get() : nullptr);
    Engine::ScrollArea* list = stands ? KeyNavigation::FindListThatGoesOn(*focused, direction) : nullptr;
    if (list && (!next || !next->Owner().IsChildOf(list->Owner()))) {
        KeyNavigation::Scroll(*list, direction);
        listDirection = direction;
        movedList = list;
        framesToGoOn = 2;
        return;
    }
    if (isRepeated && stands && next && !KeyNavigation::AreTogether(*focused, *next)) return;
    // The player may be on a popup somewhere else on the screen. Take the nearest control in any direction.
    if (!next && !stands) next = KeyNavigation::FindNearest(GetWorld(), from, nullptr, true);
    if (next) return JumpTo(*next);
    if (auto* beside = KeyNavigation::FindScrollable(GetWorld(), from, direction)) {
        KeyNavigation::Scroll(*beside, direction);
    }
}

void CrosshairView::JumpToFirst(Engine::Vector2 direction) {
    constexpr float UntilNothingElseComes = 2;
    const Engine::Vector2 from = virtualMouse.State().position;
    Engine::Control* next = FindPlace(true);
    if (!next) next = KeyNavigation::FindNearest(GetWorld(), from, nullptr, true);
    // On a page that has only its bar
    if (!next && sinceReachable > UntilNothingElseComes) next = KeyNavigation::FindNext(GetWorld(), from, direction);
    if (next) return JumpTo(*next);
    if (auto* list = KeyNavigation::FindScrollable(GetWorld(), from, direction)) {
        KeyNavigation::Scroll(*list, direction);
    }
}

void CrosshairView::ContinueInList() {
    if (framesToGoOn == 0 || --framesToGoOn > 0 || !movedList || !HasPressableFocus()) return;
    Engine::Control* next =
        KeyNavigation::FindNext(GetWorld(), KeyNavigation::CenterOf(*focused), listDirection, focused.Get());
    if (next && next->Owner().IsChildOf(movedList->Owner())) JumpTo(*next);
}

void CrosshairView::JumpTo(Engine::Control& next) {
    pointing = false;
    wasReachable = true;
    SetJumping(true);
    focused = &next;
    focusedTakesPayment = TakesPayment::Is(next);
    // Ends text input, and closes a menu that is open elsewhere.
    Engine::InterfaceInput::Of(GetWorld()).Select(next.Owner().Get<Engine::IKeyFocus>() ? nullptr : &next.Owner());
    KeyNavigation::ScrollIntoView(next);
    mouseBefore = Engine::Input::Of(GetWorld()).Mouse().position;
    const Engine::Vector2 place = KeyNavigation::CenterOf(next);
    virtualMouse.Move(place, place - virtualMouse.State().position);
}

void CrosshairView::SetJumping(bool value) {
    jumping = value;
    wasJumping.Get(GetWorld()) = value;
}

bool CrosshairView::IsInMenu() {
    auto manager = ControllerInputManager::Instance();
    return manager && manager->CurrentActionMap() == ActionMap::Metagame;
}

void CrosshairView::FindFocusAgain() {
    if (Engine::Control* next = FindPlace()) JumpTo(*next);
}

void CrosshairView::FollowHighlight() {
    Engine::Control* next = KeyNavigation::FindHighlighted(GetWorld());
    const bool isNew = std::exchange(highlighted, next) != next;
    if (next && isNew && next != focused) JumpTo(*next);
}

void CrosshairView::GuideFocus(bool isLost) {
    if (!jumping || !IsInMenu() || enterHeld || IsWriting()) return;
    sinceGuided += GetWorld().Time().UnscaledDelta();
    if (sinceGuided < UntilScreensStand) return;
    sinceGuided = 0;
    isLost ? FindFocusAgain() : FollowHighlight();
}

Engine::Control* CrosshairView::FindPlace(bool isOwnStep) {
    Engine::Control* first = KeyNavigation::FindFirst(GetWorld());
    highlighted = KeyNavigation::FindHighlighted(GetWorld());
    if (first && first == highlighted) return first;
    const auto stoodThere = [](const KnownPlace& place) {
        return place.control && KeyNavigation::CanBePressed(*place.control);
    };
    if (isOwnStep && !places.empty() && stoodThere(places.back())) return places.back().control.Get();
    if (!first) return nullptr;
    const View* screen = KeyNavigation::ScreenOf(*first);
    const auto known = FindKnown(screen);
    if (known == places.end()) return first;
    if (stoodThere(*known) && !TakesPayment::Is(*known->control)) return known->control.Get();
    Engine::Control* nearest = KeyNavigation::FindNearest(GetWorld(), known->point, screen);
    return nearest ? nearest : first;
}

std::vector<CrosshairView::KnownPlace>::iterator CrosshairView::FindKnown(const View* screen) {
    return std::ranges::find_if(places, [&](const KnownPlace& place) {
        if (!screen || place.screen.Get() == screen) return screen != nullptr;
        // Some screens are created again when the player returns to them. A popup, however, asks a new question each
        // time.
        const bool cameBack = &place != &places.back() && !place.screen;
        return cameBack && screen->GetCompositionMode() == CompositionMode::Fullscreen &&
               place.screenName == screen->Owner().Name();
    });
}

void CrosshairView::RememberPlace() {
    View* screen = KeyNavigation::ScreenOf(*focused);
    if (!screen) return;
    places.erase(FindKnown(screen), places.end());
    places.push_back({screen->Owner().Name(), screen, focused, KeyNavigation::CenterOf(*focused)});
}

bool CrosshairView::IsWriting() const {
    const Engine::InterfaceInput& input = Engine::InterfaceInput::Of(GetWorld());
    return input.WantsText() && input.Selected()->Get<Engine::InputField>();
}

bool CrosshairView::IsInTheWay() const {
    constexpr float UntilGone = 1;
    if (resting < UntilGone) return false;
    const Engine::Entity* under = Engine::InterfaceRaycaster::Top(virtualMouse.State().position);
    return under && under->GetInParents<HidesRestingCursor>();
}

void CrosshairView::ShowFocus() {
    if (enterHeld && !Engine::Input::Of(GetWorld()).Held(Engine::Key::Enter)) {
        enterHeld = false;
        Press(false);
    }
    const bool mouseMoved = Engine::Input::Of(GetWorld()).Mouse().position != mouseBefore;
    if (mouseMoved) SetJumping(false);
    if (focused && (mouseMoved || !focused->Owner().ActiveInHierarchy())) focused = nullptr;
    // A button that was free when it got the focus, such as a finished upgrade, may now sell the next one.
    if (focused && !focusedTakesPayment && TakesPayment::Is(*focused)) focused = nullptr;
    // A popup may cover the control for a while.
    const bool reachable = focused && KeyNavigation::CanBePressed(*focused);
    focusRing->Owner().SetActive(reachable);
    // The cursor would cover the control's text. In a match, no stick moves it.
    const bool hidden = reachable || jumping || !IsInMenu() || IsInTheWay();
    crosshair->Owner().SetLocalScale(hidden ? Engine::Vector3{} : Engine::Vector3{1, 1, 1});
    if (std::exchange(wasReachable, reachable) != reachable) sinceGuided = 0;
    sinceReachable = reachable ? 0 : sinceReachable + GetWorld().Time().UnscaledDelta();
    GuideFocus(!reachable);
    if (!reachable) return;
    RememberPlace();
    const auto corners = focused->GetRect().WorldCorners();
    const Engine::RectTransform& space = *focusRing->ParentRect();
    const Engine::Vector2 low = space.FromScreen({corners[0].x, corners[0].y}),
                          high = space.FromScreen({corners[2].x, corners[2].y});
    constexpr float Margin = 16;
    focusRing->SetSize(high - low + Engine::Vector2{Margin, Margin});
    const Engine::Vector2 center = KeyNavigation::CenterOf(*focused);
    focusRing->Owner().SetPosition({center.x, center.y, 0});
}

void CrosshairView::Scroll(Engine::Vector2 steps) {
    const Engine::Vector2 place = virtualMouse.State().position;
    const Engine::Entity* under = Engine::InterfaceRaycaster::Top(place);
    auto* list = under ? under->GetInParents<Engine::ScrollArea>() : nullptr;
    // Compensates the list's own sensitivity, so that the stick scrolls all lists at the same speed.
    if (list) return virtualMouse.Scroll(steps * (Engine::ScrollArea::UsualSensitivity / list->scrollSensitivity));
    // The cursor may be on a button beside a list. Then scroll that list.
    const bool isAcross = std::abs(steps.x) > std::abs(steps.y);
    list = KeyNavigation::FindScrollable(GetWorld(), place,
                                         isAcross ? Engine::Vector2{steps.x, 0} : Engine::Vector2{0, steps.y});
    if (!list) return virtualMouse.Scroll(steps);
    Engine::PointerData wheel;
    wheel.scroll = steps * (Engine::ScrollArea::UsualSensitivity / list->scrollSensitivity);
    list->OnScroll(wheel);
}

void CrosshairView::OnFrame() {
    if (!Engine::Input::Of(GetWorld()).Has(virtualMouse)) return;
    RepeatHeld(GetWorld().Time().UnscaledDelta());
    ContinueInList();
    if (letters->IsOpen()) {
        letters->Follow(movementValue, GetWorld().Time().UnscaledDelta());
        return ShowFocus();
    }
    if (framesToOpenLetters > 0) {
        --framesToOpenLetters;
        if (IsWriting()) {
            framesToOpenLetters = 0;
            letters->Open();
            // The screen may have opened another field than the one that was pressed.
            focused = Engine::InterfaceInput::Of(GetWorld()).Selected()->Get<Engine::Control>();
            mouseBefore = Engine::Input::Of(GetWorld()).Mouse().position;
            return ShowFocus();
        }
    }
    resting += GetWorld().Time().UnscaledDelta();
    if (movementValue != Engine::Vector2{}) {
        resting = 0;
        focused = nullptr;
        pointing = true;
        SetJumping(false);
    }
    ShowFocus();
    float seconds = GetWorld().Time().UnscaledDelta();
    Engine::Vector2 screen = Engine::Screen::Of(GetWorld()).Size(), before = virtualMouse.State().position;
    Engine::Vector2 place = before + movementValue * (crosshairSpeed * seconds);
    place = {Engine::Clamp(place.x, 0.0f, screen.x), Engine::Clamp(place.y, 0.0f, screen.y)};
    if (place != before) virtualMouse.Move(place, place - before);
    if (scrollValue != Engine::Vector2{}) Scroll(scrollValue * (scrollSpeed * seconds));
    crosshair->Owner().SetPosition({place.x, place.y, 0});
}

void CrosshairViewController::Present() {
    subscriptions += view->OnBackClicked.Subscribe([this] { HandleBack(); });
    auto manager = ControllerInputManager::Instance();
    if (!manager) return;
    subscriptions += manager->OnControllerConnected.Subscribe([this] { FollowControllers(); });
    subscriptions += manager->OnControllerDisconnected.Subscribe([this] { FollowControllers(); });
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
    if (auto top = sceneWireframe.TopMostViewController()) top->OnAppBackKeyPressed();
}

}  // namespace Stratolance
