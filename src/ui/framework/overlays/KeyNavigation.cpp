#include "ui/framework/overlays/KeyNavigation.h"

#include <cmath>
#include <tuple>

#include "engine/input/Input.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/ScrollArea.h"
#include "engine/world/World.h"
#include "ui/framework/tabs/Tab.h"
#include "ui/framework/widgets/Bubbles.h"

namespace Stratolance {

void SpaceLeadsOn::OnFrame() {
    if (!Engine::Input::Of(GetWorld()).Pressed(Engine::Key::Space)) return;
    auto* button = Owner().Get<Engine::Button>();
    const bool isTyped = Engine::InterfaceInput::Of(GetWorld()).WantsText();  // for example into the chat
    if (button && !isTyped) button->Click();
}

}  // namespace Stratolance

namespace Stratolance::KeyNavigation {

const Engine::RegisterComponents<FirstFocus, EndsChoice, NeverFirstFocus, HidesRestingCursor, SpaceLeadsOn> registered;

Engine::Vector2 CenterOf(const Engine::Control& control) {
    const auto corners = control.GetRect().WorldCorners();
    return {(corners[0].x + corners[2].x) / 2, (corners[0].y + corners[2].y) / 2};
}

bool CanBePressed(const Engine::Control& control) {
    if (!control.CanInteract()) return false;
    const Engine::Entity* at = Engine::InterfaceRaycaster::Top(CenterOf(control));
    while (at && at != &control.Owner()) {
        // A control in front of it gets the press, unless it is a slider that only displays a value.
        const auto* front = at->Get<Engine::Control>();
        if (front && (front->CanInteract() || !at->Get<Engine::Slider>())) return false;
        at = at->Parent();
    }
    return at != nullptr;
}

/// Returns both ends of a control along an axis. Includes the card or row around it if that takes at most a third of
/// the window.
static std::pair<float, float> EndsOfCell(const Engine::Control& control, const Engine::Entity& content, float window,
                                          float Engine::Vector3::* axis) {
    const auto endsOf = [axis](const Engine::RectTransform& rect) {
        const auto corners = rect.WorldCorners();
        return std::pair(corners[0].*axis, corners[2].*axis);
    };
    std::pair<float, float> ends = endsOf(control.GetRect());
    for (const Engine::Entity* at = control.Owner().Parent(); at && at != &content; at = at->Parent()) {
        const auto* rect = at->Get<Engine::RectTransform>();
        const auto larger = rect ? endsOf(*rect) : ends;
        if (3 * (larger.second - larger.first) > window) break;
        ends = larger;
    }
    return ends;
}

void ScrollIntoView(const Engine::Control& control) {
    auto* area = control.Owner().GetInParents<Engine::ScrollArea>();
    if (!area || !area->Content()) return;
    const auto window = area->Viewport().WorldCorners();
    // Returns the new scroll position, from 0 to 1, at which the range from low to high is inside the window
    const auto moved = [](float position, float low, float high, float from, float to, float content) {
        const float size = high - low, room = content - (to - from);
        if (room <= 0 || 3 * size > to - from) return position;
        const float way = low - size < from ? from - (low - size) : high + size > to ? to - (high + size) : 0;
        return Engine::Clamp01(position - way / room);
    };
    const auto content = area->Content()->WorldCorners();
    if (area->horizontal) {
        const auto [low, high] =
            EndsOfCell(control, area->Content()->Owner(), window[2].x - window[0].x, &Engine::Vector3::x);
        area->SetHorizontalPosition(
            moved(area->HorizontalPosition(), low, high, window[0].x, window[2].x, content[2].x - content[0].x));
    }
    if (area->vertical) {
        const auto [low, high] =
            EndsOfCell(control, area->Content()->Owner(), window[2].y - window[0].y, &Engine::Vector3::y);
        area->SetVerticalPosition(
            moved(area->VerticalPosition(), low, high, window[0].y, window[2].y, content[2].y - content[0].y));
    }
}

/// Computes how far a jump can scroll a list in a direction.
struct ScrollStep {
    ScrollStep(const Engine::ScrollArea& area, Engine::Vector2 direction) : across(direction.x != 0) {
        constexpr float ShareOfWindow = 0.6f;
        if (!area.Content() || !(across ? area.horizontal : area.vertical)) return;
        const float window = SizeOf(area.Viewport()), room = SizeOf(*area.Content()) - window;
        if (room < 1) return;
        const float position = across ? area.HorizontalPosition() : area.VerticalPosition();
        target = Engine::Clamp01(position + (direction.x + direction.y) * ShareOfWindow * window / room);
        canMove = std::abs(target - position) * room >= 1;
        // Ignores the margin after the last row.
        goesOn = std::abs(target - position) * room >= 0.1f * window;
    }
    float SizeOf(const Engine::RectTransform& rect) const {
        const auto corners = rect.WorldCorners();
        return across ? corners[2].x - corners[0].x : corners[2].y - corners[0].y;
    }

    bool across, canMove = false, goesOn = false;
    float target = 0;
};

Engine::ScrollArea* FindScrollable(Engine::World& world, Engine::Vector2 from, Engine::Vector2 direction) {
    Engine::ScrollArea* nearest = nullptr;
    float shortest = std::numeric_limits<float>::max();
    for (Engine::ScrollArea* area : world.FindAll<Engine::ScrollArea>()) {
        if (!ScrollStep(*area, direction).canMove) continue;
        const auto corners = area->Viewport().WorldCorners();
        const Engine::Vector2 middle = {(corners[0].x + corners[2].x) / 2, (corners[0].y + corners[2].y) / 2};
        const float length = std::hypot(middle.x - from.x, middle.y - from.y);
        if (length >= shortest) continue;
        const Engine::Entity* at = Engine::InterfaceRaycaster::Top(middle);
        if (!at || at->GetInParents<Engine::ScrollArea>() != area) continue;  // a popup covers the list
        nearest = area;
        shortest = length;
    }
    return nearest;
}

void Scroll(Engine::ScrollArea& area, Engine::Vector2 direction) {
    const ScrollStep step(area, direction);
    step.across ? area.SetHorizontalPosition(step.target) : area.SetVerticalPosition(step.target);
}

Engine::ScrollArea* FindListThatGoesOn(const Engine::Control& control, Engine::Vector2 direction) {
    for (const Engine::Entity* at = &control.Owner(); at; at = at->Parent()) {
        auto* area = at->Get<Engine::ScrollArea>();
        if (area && ScrollStep(*area, direction).goesOn) return area;
    }
    return nullptr;
}

/// Returns true for the area around a popup, which closes it when touched.
static bool IsBackdrop(const Engine::Control& control) {
    return control.StyleName() == "backdrop";
}

/// Returns true if the entity is inside a NeverFirstFocus, such as the bar at the top.
static bool IsAside(const Engine::Entity& entity) {
    const auto* mark = entity.GetInParents<NeverFirstFocus>();
    return mark && mark->Enabled();
}
static bool IsAside(const Engine::Control& control) {
    return IsAside(control.Owner());
}

bool AreTogether(const Engine::Control& one, const Engine::Control& other) {
    return one.Owner().GetInParents<Engine::ScrollArea>() == other.Owner().GetInParents<Engine::ScrollArea>() &&
           IsAside(one) == IsAside(other);
}

/// Returns true if the control may get the focus automatically.
static bool MayBegin(const Engine::Control& control) {
    return !IsAside(control) && !TakesPayment::Is(control);
}

/// If the control is in a row of tabs or options, returns the selected one, unless the player is already in that row.
static Engine::Control& EntryOf(Engine::Control& control, const Engine::Control* source) {
    const Engine::Entity* row = control.Owner().Parent();
    if (!row || !dynamic_cast<Tab*>(&control) || (source && source->Owner().Parent() == row)) return control;
    for (int i = 0; i < row->ChildCount(); ++i) {
        auto* tab = row->Child(i).Get<Tab>();
        if (tab && tab->IsSelected() && CanBePressed(*tab)) return *tab;
    }
    return control;
}

namespace {
using Axis = float Engine::Vector3::*;

/// Both ends of a rectangle along an axis.
struct Span {
    Span(const Engine::RectTransform& rect, Axis axis)
        : low(rect.WorldCorners()[0].*axis), high(rect.WorldCorners()[2].*axis) {}
    float Length() const { return high - low; }
    /// Returns the length that two spans share. Negative if there is a gap between them.
    float CommonWith(const Span& other) const { return std::min(high, other.high) - std::max(low, other.low); }

    float low, high;
};

/// Returns true if a control belongs to a part of the page that is beside the source, not ahead of it. For example, no
/// tab in a column at the left is below the source, however low it is.
bool StandsAcross(const Engine::Control& control, const Engine::Control& source, Axis along, Axis across) {
    const Span own(source.GetRect(), along), ownBreadth(source.GetRect(), across);
    for (const Engine::Entity* at = &control.Owner(); at; at = at->Parent()) {
        const auto* rect = at->Get<Engine::RectTransform>();
        // The content of a list is larger than its visible part, so ignore its size.
        const bool isInList = at->Parent() && at->Parent()->GetInParents<Engine::ScrollArea>();
        if (!rect || (isInList && at != &control.Owner())) continue;
        if (Span(*rect, across).CommonWith(ownBreadth) > 1) return false;
        const Span part(*rect, along);
        if (part.CommonWith(own) > std::min(part.Length(), own.Length()) / 2) return true;
    }
    return false;
}

/// Ranks how well a control lies in a direction.
class Way {
public:
    /// Best first. OnOtherPart is only for players who could go nowhere else.
    enum Kind { Beside, Ahead, Steep, Aside, OnOtherPart, Elsewhere };
    using Rank = std::pair<Kind, float>;

    Way(Engine::Vector2 from, Engine::Vector2 direction, const Engine::Control* source)
        : from(from), direction(direction), source(source) {
        const Engine::Entity* start = source ? &source->Owner() : Engine::InterfaceRaycaster::Top(from);
        isFromAside = start && IsAside(*start);
    }

    Rank To(const Engine::Control& control) const {
        constexpr float Closest = 4, MostSideways = 12;
        const Engine::Vector2 way = CenterOf(control) - from;
        const float ahead = way.x * direction.x + way.y * direction.y;
        const float sideways = std::abs(way.x * direction.y - way.y * direction.x);
        if (ahead < Closest || sideways > ahead * MostSideways || IsBackdrop(control)) return {Elsewhere, 0};
        const Rank rank = direction.x != 0 ? Across(control, ahead, sideways) : UpOrDown(control, ahead, sideways);
        const bool leadsAside = (rank.first == Ahead || rank.first == Steep) && !isFromAside && IsAside(control);
        return leadsAside ? Rank(Aside, rank.second) : rank;
    }

private:
    static constexpr float SidewaysCost = 2.5f;

    /// Ranks controls to the left or right. Players expect controls at the same height.
    Rank Across(const Engine::Control& control, float ahead, float sideways) const {
        constexpr float Steepest = 2;
        const Span height(control.GetRect(), &Engine::Vector3::y);
        const float length = ahead + sideways * SidewaysCost;
        const bool isSteep = sideways - height.Length() / 2 > ahead * Steepest;
        if (!source) return {isSteep ? Steep : Ahead, length};
        const Span width(control.GetRect(), &Engine::Vector3::x), own(source->GetRect(), &Engine::Vector3::x);
        // A narrower control in the same column isn't beside the source.
        const bool reachesFurther = direction.x > 0 ? width.high >= own.high + 1 : width.low <= own.low - 1;
        if (isSteep && !reachesFurther) return {Elsewhere, 0};
        const float ownHeight = Span(source->GetRect(), &Engine::Vector3::y).Length();
        if (sideways < std::max(height.Length(), ownHeight) / 2) return {Beside, length};
        const bool isBelow = StandsAcross(control, *source, &Engine::Vector3::x, &Engine::Vector3::y);
        return {isSteep || isBelow ? Steep : Ahead, length};
    }
    /// Ranks controls above or below. Players expect the next row, not a control beside the source that is slightly
    /// higher or lower.
    Rank UpOrDown(const Engine::Control& control, float ahead, float sideways) const {
        constexpr float OffCenterCost = 0.25f;
        if (!source) return {Ahead, ahead + sideways * SidewaysCost};
        const Span width(control.GetRect(), &Engine::Vector3::x), own(source->GetRect(), &Engine::Vector3::x);
        if (sideways < (width.Length() + own.Length()) / 2) return {Ahead, ahead + sideways * OffCenterCost};
        const float length = ahead + sideways * SidewaysCost;
        if (!StandsAcross(control, *source, &Engine::Vector3::y, &Engine::Vector3::x)) return {Ahead, length};
        const Span height(control.GetRect(), &Engine::Vector3::y), ownHeight(source->GetRect(), &Engine::Vector3::y);
        return {height.CommonWith(ownHeight) > 0 ? Elsewhere : OnOtherPart, length};
    }

    const Engine::Vector2 from, direction;
    const Engine::Control* const source;
    bool isFromAside;
};
}  // namespace

/// Returns the control with the best rank. Null if none is better than the limit.
static Engine::Control* FindBest(Engine::World& world, Engine::Vector2 from, Engine::Vector2 direction,
                                 const Engine::Control* source, Way::Kind limit) {
    const Way way(from, direction, source);
    Engine::Control* next = nullptr;
    Way::Rank best(limit, 0);
    for (Engine::Control* control : world.FindAll<Engine::Control>()) {
        const Way::Rank rank = way.To(*control);
        if (rank >= best || !CanBePressed(*control)) continue;
        best = rank;
        next = control;
    }
    return next ? &EntryOf(*next, source) : nullptr;
}

Engine::Control* FindNext(Engine::World& world, Engine::Vector2 from, Engine::Vector2 direction,
                          const Engine::Control* source) {
    return FindBest(world, from, direction, source, Way::OnOtherPart);
}

Engine::Control* FindOnOtherPart(Engine::World& world, Engine::Vector2 direction, const Engine::Control& source) {
    // Players go through a column of tabs quickly. One press too many must not lead to a slot, where the next one would
    // change what they take along.
    if (dynamic_cast<const Tab*>(&source)) return nullptr;
    return FindBest(world, CenterOf(source), direction, &source, Way::Elsewhere);
}

static float AreaOf(const Engine::Control& control) {
    const auto corners = control.GetRect().WorldCorners();
    // Rounded, because controls in a row can differ by rounding errors.
    return std::round((corners[2].x - corners[0].x) * (corners[2].y - corners[0].y) / 100);
}

/// Returns the control that a highlight means: the highlighted widget itself, otherwise the largest control in it or,
/// if it has none, the control around it. Null if there is none.
static Engine::Control* ControlOf(const ButtonHighlight& light) {
    const Engine::Entity* widget = light.Owner().Parent();
    if (!widget) return nullptr;
    if (Engine::Control* control = widget->Get<Engine::Control>()) return control;
    const auto inside = widget->GetAllInChildren<Engine::Control>();
    const auto largest = std::ranges::max_element(inside, {}, [](auto* one) { return AreaOf(*one); });
    return largest == inside.end() ? widget->GetInParents<Engine::Control>() : *largest;
}

Engine::Control* FindHighlighted(Engine::World& world) {
    for (const ButtonHighlight* light : world.FindAll<ButtonHighlight>()) {
        Engine::Control* control = ControlOf(*light);
        if (control && CanBePressed(*control)) return control;
    }
    return nullptr;
}

static Engine::Control* FindLargest(Engine::World& world) {
    Engine::Control* largest = nullptr;
    std::tuple<bool, bool, float> most;
    for (Engine::Control* control : world.FindAll<Engine::Control>()) {
        const std::tuple place(!IsBackdrop(*control), control->Owner().GetInParents<Engine::ScrollArea>() != nullptr,
                               AreaOf(*control));
        if ((largest && place <= most) || !MayBegin(*control) || !CanBePressed(*control)) continue;
        most = place;
        largest = control;
    }
    return largest ? &EntryOf(*largest, nullptr) : nullptr;
}

Engine::Control* FindMarked(Engine::World& world) {
    for (const FirstFocus* mark : world.FindAll<FirstFocus>()) {
        Engine::Control* control = mark->Owner().GetInChildren<Engine::Control>();
        if (control && MayBegin(*control) && CanBePressed(*control)) return control;
    }
    return nullptr;
}

Engine::Control* FindFirst(Engine::World& world) {
    if (Engine::Control* highlighted = FindHighlighted(world)) return highlighted;
    Engine::Control* marked = FindMarked(world);
    return marked ? marked : FindLargest(world);
}

View* ScreenOf(const Engine::Control& control) {
    for (const Engine::Entity* at = &control.Owner(); at; at = at->Parent()) {
        View* view = at->Get<View>();
        // Views inside a layout are only parts of a screen. The view of a screen or popup is a root or a direct child
        // of another view.
        if (view && (!at->Parent() || at->Parent()->Get<View>())) return view;
    }
    return nullptr;
}

Engine::Control* FindNearest(Engine::World& world, Engine::Vector2 from, const View* screen, bool isOwnStep) {
    Engine::Control* nearest = nullptr;
    float shortest = std::numeric_limits<float>::max();
    for (Engine::Control* control : world.FindAll<Engine::Control>()) {
        const Engine::Vector2 way = CenterOf(*control) - from;
        const float length = std::hypot(way.x, way.y);
        if (length >= shortest || IsBackdrop(*control) || (screen && ScreenOf(*control) != screen)) continue;
        if (!(isOwnStep ? !IsAside(*control) : MayBegin(*control)) || !CanBePressed(*control)) continue;
        shortest = length;
        nearest = control;
    }
    return nearest;
}

}  // namespace Stratolance::KeyNavigation
