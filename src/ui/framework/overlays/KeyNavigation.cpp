#include "ui/framework/overlays/KeyNavigation.h"

#include <cmath>
#include <tuple>

#include "engine/input/Input.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/ScrollArea.h"
#include "engine/world/World.h"
#include "ui/framework/widgets/Bubbles.h"

namespace Stratolance {

void SpaceLeadsOn::OnFrame() {
    auto* button = Owner().Get<Engine::Button>();
    if (button && Engine::Input::Of(GetWorld()).Pressed(Engine::Key::Space)) button->Click();
}

}  // namespace Stratolance

namespace Stratolance::KeyNavigation {

const Engine::RegisterComponents<FirstFocus, NeverFirstFocus, HidesRestingCursor, SpaceLeadsOn> registered;

Engine::Vector2 CenterOf(const Engine::Control& control) {
    const auto corners = control.GetRect().WorldCorners();
    return {(corners[0].x + corners[2].x) / 2, (corners[0].y + corners[2].y) / 2};
}

bool CanBePressed(const Engine::Control& control) {
    if (!control.CanInteract()) return false;
    const Engine::Entity* at = Engine::InterfaceRaycaster::Top(CenterOf(control));
    while (at && at != &control.Owner()) {
        // A control in front gets the press, unless it only shows something.
        const auto* front = at->Get<Engine::Control>();
        if (front && (front->CanInteract() || !at->Get<Engine::Slider>())) return false;
        at = at->Parent();
    }
    return at != nullptr;
}

/// Its low and high end along an axis, with the card or row around it, if the window has room for several of those.
static std::pair<float, float> EndsOfCell(const Engine::Control& control, const Engine::Entity& content, float window,
                                          float Engine::Vector3::*axis) {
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
    // How far it has to go, and where it then stands among all places of the content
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

/// A list's room to move, and how much of that a jump in a direction takes.
struct ScrollStep {
    ScrollStep(const Engine::ScrollArea& area, Engine::Vector2 direction) : across(direction.x != 0) {
        constexpr float ShareOfWindow = 0.6f;
        if (!area.Content() || !(across ? area.horizontal : area.vertical)) return;
        const float window = SizeOf(area.Viewport()), room = SizeOf(*area.Content()) - window;
        if (room < 1) return;
        const float position = across ? area.HorizontalPosition() : area.VerticalPosition();
        target = Engine::Clamp01(position + (direction.x + direction.y) * ShareOfWindow * window / room);
        canMove = std::abs(target - position) * room >= 1;
    }
    float SizeOf(const Engine::RectTransform& rect) const {
        const auto corners = rect.WorldCorners();
        return across ? corners[2].x - corners[0].x : corners[2].y - corners[0].y;
    }

    bool across, canMove = false;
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
        if (!at || at->GetInParents<Engine::ScrollArea>() != area) continue;  // a popup stands on it
        nearest = area;
        shortest = length;
    }
    return nearest;
}

void Scroll(Engine::World& world, Engine::Vector2 from, Engine::Vector2 direction) {
    Engine::ScrollArea* area = FindScrollable(world, from, direction);
    if (!area) return;
    const ScrollStep step(*area, direction);
    step.across ? area->SetHorizontalPosition(step.target) : area->SetVerticalPosition(step.target);
}

/// It closes a popup when somebody touches what is around that.
static bool IsBackdrop(const Engine::Control& control) {
    return control.StyleName() == "backdrop";
}

Engine::Control* FindNext(Engine::World& world, Engine::Vector2 from, Engine::Vector2 direction,
                          const Engine::Control* source) {
    constexpr float Closest = 4, SidewaysCost = 2.5f, MostSideways = 12, Steepest = 2, OffCenterCost = 0.25f;
    const auto breadthOf = [direction](const Engine::Control& control) {
        const auto corners = control.GetRect().WorldCorners();
        return direction.x != 0 ? corners[2].y - corners[0].y : corners[2].x - corners[0].x;
    };
    const auto reachOf = [direction](const Engine::Control& control) {
        const auto corners = control.GetRect().WorldCorners();
        return direction.x > 0 ? corners[2].x : -corners[0].x;
    };
    const float ownBreadth = source ? breadthOf(*source) : 0;
    enum Kind { Beside, Ahead, Steep };
    Engine::Control* next = nullptr;
    std::pair shortest(Steep, std::numeric_limits<float>::max());
    for (Engine::Control* control : world.FindAll<Engine::Control>()) {
        const Engine::Vector2 way = CenterOf(*control) - from;
        const float ahead = way.x * direction.x + way.y * direction.y;
        const float sideways = std::abs(way.x * direction.y - way.y * direction.x);
        const float breadth = breadthOf(*control);
        // What stands beside it, a few pixels lower, isn't below it.
        if (ahead < Closest || sideways > ahead * MostSideways || IsBackdrop(*control)) continue;
        // To the left and right players expect what stands on the same height; above and below, the next row.
        Kind kind = Ahead;
        float length = ahead + sideways * SidewaysCost;
        if (direction.x != 0) {
            if (sideways - breadth / 2 > ahead * Steepest) kind = Steep;
            // A narrower one of the same column isn't beside it.
            if (kind == Steep && source && reachOf(*control) < reachOf(*source) + 1) continue;
            if (source && sideways < std::max(breadth, ownBreadth) / 2) kind = Beside;
        } else if (source && sideways < (breadth + ownBreadth) / 2) {
            length = ahead + sideways * OffCenterCost;
        }
        if (std::pair(kind, length) >= shortest || !CanBePressed(*control)) continue;
        shortest = {kind, length};
        next = control;
    }
    return next;
}

Engine::Control* FindHighlighted(Engine::World& world) {
    for (const ButtonHighlight* light : world.FindAll<ButtonHighlight>()) {
        Engine::Control* control = light->Owner().GetInParents<Engine::Control>();
        if (control && CanBePressed(*control)) return control;
    }
    return nullptr;
}

static Engine::Control* FindLargest(Engine::World& world) {
    Engine::Control* largest = nullptr;
    std::tuple<bool, bool, float> most;
    for (Engine::Control* control : world.FindAll<Engine::Control>()) {
        const auto corners = control->GetRect().WorldCorners();
        // Those of a row differ by what rounding leaves.
        const float size = std::round((corners[2].x - corners[0].x) * (corners[2].y - corners[0].y) / 100);
        const std::tuple place(!IsBackdrop(*control), control->Owner().GetInParents<Engine::ScrollArea>() != nullptr,
                               size);
        if ((largest && place <= most) || control->Owner().GetInParents<NeverFirstFocus>()) continue;
        if (!CanBePressed(*control)) continue;
        most = place;
        largest = control;
    }
    return largest;
}

Engine::Control* FindFirst(Engine::World& world) {
    if (Engine::Control* highlighted = FindHighlighted(world)) return highlighted;
    for (const FirstFocus* mark : world.FindAll<FirstFocus>()) {
        Engine::Control* control = mark->Owner().GetInChildren<Engine::Control>();
        if (control && CanBePressed(*control)) return control;
    }
    return FindLargest(world);
}

View* ScreenOf(const Engine::Control& control) {
    for (const Engine::Entity* at = &control.Owner(); at; at = at->Parent()) {
        View* view = at->Get<View>();
        // Parts are deeper in the layout; what stands on a screen is its child.
        if (view && (!at->Parent() || at->Parent()->Get<View>())) return view;
    }
    return nullptr;
}

Engine::Control* FindNearest(Engine::World& world, Engine::Vector2 from, const View* screen) {
    Engine::Control* nearest = nullptr;
    float shortest = std::numeric_limits<float>::max();
    for (Engine::Control* control : world.FindAll<Engine::Control>()) {
        const Engine::Vector2 way = CenterOf(*control) - from;
        const float length = std::hypot(way.x, way.y);
        if (length >= shortest || (screen && ScreenOf(*control) != screen) || !CanBePressed(*control)) continue;
        shortest = length;
        nearest = control;
    }
    return nearest;
}

}  // namespace Stratolance::KeyNavigation
