#include "ui/framework/overlays/FocusFrame.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/ScrollArea.h"
#include "ui/framework/overlays/KeyNavigation.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<FocusFrame> registered;
/// Whether the last scene's frame was in use.
const Engine::WorldLocal<bool> wasInUse;

/// Seconds in which a new screen appears with all its parts.
constexpr float UntilScreensStand = 0.4f;
}  // namespace

void FocusFrame::Begin(Engine::VirtualMouse& value) {
    mouse = &value;
    isInUse = wasInUse.Get(GetWorld());
    realMouse = Engine::Input::Of(GetWorld()).Mouse().position;
}

bool FocusFrame::CanPress() const {
    return selected && couldPress && KeyNavigation::CanBePressed(*selected);
}

// Moving

void FocusFrame::Move(Engine::Vector2 direction, bool isRepeated) {
    const bool stands = CanPress();
    if (!stands && !isPointing) return MoveToFirst(direction);
    // The control may have moved since it was selected.
    const Engine::Vector2 from = stands ? KeyNavigation::CenterOf(*selected) : mouse->State().position;
    Engine::Control* next = KeyNavigation::FindNext(GetWorld(), from, direction, stands ? selected.Get() : nullptr);
    Engine::ScrollArea* list = stands ? KeyNavigation::FindListThatGoesOn(*selected, direction) : nullptr;
    if (list && (!next || !next->Owner().IsChildOf(list->Owner()))) {
        KeyNavigation::Scroll(*list, direction);
        listDirection = direction;
        movedList = list;
        framesToGoOn = 2;
        return;
    }
    if (isRepeated && stands && next && !KeyNavigation::AreTogether(*selected, *next)) return;
    // The player may be on a popup somewhere else on the screen. Take the nearest control in any direction.
    if (!next && !stands) next = KeyNavigation::FindNearest(GetWorld(), from, nullptr, true);
    if (next) return MoveTo(*next);
    if (auto* beside = KeyNavigation::FindScrollable(GetWorld(), from, direction)) {
        return KeyNavigation::Scroll(*beside, direction);
    }
    if (isRepeated || !stands) return;
    // The player may have just read a list beside the frame to its end, and wouldn't expect to leave this place.
    if (KeyNavigation::FindScrollable(GetWorld(), from, direction * -1)) return;
    if (Engine::Control* other = KeyNavigation::FindOnOtherPart(GetWorld(), direction, *selected)) MoveTo(*other);
}

void FocusFrame::MoveToFirst(Engine::Vector2 direction) {
    constexpr float UntilNothingElseComes = 2;
    const Engine::Vector2 from = mouse->State().position;
    Engine::Control* next = FindPlace(true);
    if (!next) next = KeyNavigation::FindNearest(GetWorld(), from, nullptr, true);
    // On a page that has only its bar
    if (!next && sinceCouldPress > UntilNothingElseComes) next = KeyNavigation::FindNext(GetWorld(), from, direction);
    if (next) return MoveTo(*next);
    if (auto* list = KeyNavigation::FindScrollable(GetWorld(), from, direction)) {
        KeyNavigation::Scroll(*list, direction);
    }
}

void FocusFrame::ContinueInList() {
    if (framesToGoOn == 0 || --framesToGoOn > 0 || !movedList || !CanPress()) return;
    Engine::Control* next =
        KeyNavigation::FindNext(GetWorld(), KeyNavigation::CenterOf(*selected), listDirection, selected.Get());
    if (next && next->Owner().IsChildOf(movedList->Owner())) MoveTo(*next);
}

void FocusFrame::MoveTo(Engine::Control& next) {
    isPointing = false;
    couldPress = true;
    SetInUse(true);
    Select(next);
    // Ends text input, and closes a menu that is open elsewhere.
    Engine::InterfaceInput::Of(GetWorld()).Select(next.Owner().Get<Engine::IKeyFocus>() ? nullptr : &next.Owner());
    KeyNavigation::ScrollIntoView(next);
    Aim();
}

void FocusFrame::FollowInput(Engine::Control& field) {
    Select(field);
}

void FocusFrame::Select(Engine::Control& next) {
    selected = &next;
    markedThen = KeyNavigation::FindMarked(GetWorld());
    tookPayment = TakesPayment::Is(next);
    realMouse = Engine::Input::Of(GetWorld()).Mouse().position;
}

void FocusFrame::GiveWay() {
    selected = nullptr;
    isPointing = true;
    SetInUse(false);
}

void FocusFrame::SetInUse(bool value) {
    isInUse = value;
    wasInUse.Get(GetWorld()) = value;
}

// Pressing

bool FocusFrame::SelectInsteadOfPressing() {
    if (isInUse && sinceCouldPress < UntilScreensStand) return true;  // the frame is about to appear
    if (Engine::Control* next = FindPlace()) return MoveTo(*next), true;
    // The mouse is invisible and may be on a button of the bar by chance, so don't press that.
    const Engine::Entity* under = Engine::InterfaceRaycaster::Top(mouse->State().position);
    const auto* control = under ? under->GetInParents<Engine::Control>() : nullptr;
    return control && control->CanInteract();
}

void FocusFrame::Aim() {
    const Engine::Vector2 place = KeyNavigation::CenterOf(*selected);
    mouse->Move(place, place - mouse->State().position);
}

void FocusFrame::EndPress() {
    if (selected && selected->Owner().Get<EndsChoice>() && places.size() > 1) {
        KnownPlace& pageBefore = places[places.size() - 2];
        pageBefore.control = pageBefore.marked;
    }
    if (selected && TakesPayment::Is(*selected)) selected = nullptr;
}

// Where the frame stands

void FocusFrame::Update(bool mayMove) {
    ContinueInList();
    const Engine::Vector2 mouseNow = Engine::Input::Of(GetWorld()).Mouse().position;
    const bool mouseMoved = std::exchange(realMouse, mouseNow) != mouseNow;
    if (mouseMoved) SetInUse(false);
    if (selected && (mouseMoved || !selected->Owner().ActiveInHierarchy())) selected = nullptr;
    // A button that was free when it was selected, such as a finished upgrade, may now sell the next one.
    if (selected && !tookPayment && TakesPayment::Is(*selected)) selected = nullptr;
    // A popup may cover the control for a while.
    const bool canPress = selected && KeyNavigation::CanBePressed(*selected);
    Owner().SetActive(canPress);
    if (std::exchange(couldPress, canPress) != canPress) sinceGuided = 0;
    const float seconds = GetWorld().Time().UnscaledDelta();
    sinceCouldPress = canPress ? 0 : sinceCouldPress + seconds;
    // An invisible mouse must not light up what is under it.
    if (mouseMoved || (!canPress && !isPointing)) mouse->Rest();
    if (isInUse && mayMove && (sinceGuided += seconds) >= UntilScreensStand) {
        sinceGuided = 0;
        MoveByItself(!canPress);
    }
    if (!canPress) return;
    RememberPlace();
    Fit();
}

void FocusFrame::MoveByItself(bool isLost) {
    if (!isLost) return FollowHighlight();
    if (Engine::Control* next = FindPlace()) MoveTo(*next);
}

void FocusFrame::FollowHighlight() {
    Engine::Control* next = KeyNavigation::FindHighlighted(GetWorld());
    const bool isNew = std::exchange(highlighted, next) != next;
    if (next && isNew && next != selected) MoveTo(*next);
}

void FocusFrame::Fit() {
    constexpr float Margin = 16;
    Engine::RectTransform& frame = Engine::RectTransform::Of(Owner());
    const auto corners = selected->GetRect().WorldCorners();
    const Engine::RectTransform& space = *frame.ParentRect();
    const Engine::Vector2 low = space.FromScreen({corners[0].x, corners[0].y}),
                          high = space.FromScreen({corners[2].x, corners[2].y});
    frame.SetSize(high - low + Engine::Vector2{Margin, Margin});
    const Engine::Vector2 center = KeyNavigation::CenterOf(*selected);
    Owner().SetPosition({center.x, center.y, 0});
    // Popups fade out with their buttons, so the frame must not stay behind. An invisible button has no frame, either.
    float opacity = 1;
    for (const Engine::Entity* at = &selected->Owner(); at; at = at->Parent()) {
        const auto* group = at->Get<Engine::CanvasGroup>();
        if (group && (group->Alpha() == 0 || at->Get<Engine::Canvas>())) opacity *= group->Alpha();
    }
    Owner().GetOrAdd<Engine::CanvasGroup>().SetAlpha(opacity);
}

Engine::Control* FocusFrame::FindPlace(bool isOwnStep) {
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
    // The popup asks another question now. A screen that was created again has a new mark, too, but is the same.
    Engine::Control* marked = KeyNavigation::FindMarked(GetWorld());
    if (known->screen && marked && marked != known->marked) return marked;
    Engine::Control* nearest = KeyNavigation::FindNearest(GetWorld(), known->point, screen);
    return nearest ? nearest : first;
}

std::vector<FocusFrame::KnownPlace>::iterator FocusFrame::FindKnown(const View* screen) {
    return std::ranges::find_if(places, [&](const KnownPlace& place) {
        if (!screen || place.screen.Get() == screen) return screen != nullptr;
        // Some screens are created again when the player returns to them. A popup, however, asks a new question each
        // time.
        const bool cameBack = &place != &places.back() && !place.screen;
        return cameBack && screen->GetCompositionMode() != CompositionMode::Popup &&
               place.screenName == screen->Owner().Name();
    });
}

void FocusFrame::RememberPlace() {
    View* screen = KeyNavigation::ScreenOf(*selected);
    if (!screen) return;
    places.erase(FindKnown(screen), places.end());
    places.push_back({screen->Owner().Name(), screen, selected, markedThen, KeyNavigation::CenterOf(*selected)});
}

}  // namespace Stratolance
