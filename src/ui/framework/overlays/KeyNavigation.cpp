#include "ui/framework/overlays/KeyNavigation.h"

#include <cmath>

#include "engine/ui/Pointer.h"
#include "engine/ui/ScrollArea.h"
#include "engine/world/World.h"
#include "ui/framework/widgets/Bubbles.h"

namespace Stratolance::KeyNavigation {

const Engine::RegisterComponents<FirstFocus> registered;

Engine::Vector2 CenterOf(const Engine::Control& control) {
    const auto corners = control.GetRect().WorldCorners();
    return {(corners[0].x + corners[2].x) / 2, (corners[0].y + corners[2].y) / 2};
}

bool CanBePressed(const Engine::Control& control) {
    if (!control.CanInteract()) return false;
    const Engine::Entity* at = Engine::InterfaceRaycaster::Top(CenterOf(control));
    while (at && at != &control.Owner()) {
        // A control in front gets the press.
        if (at->Get<Engine::Control>()) return false;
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

Engine::Control* FindNext(Engine::World& world, Engine::Vector2 from, Engine::Vector2 direction) {
    constexpr float Closest = 4, SidewaysCost = 2.5f, MostSideways = 12;
    Engine::Control* next = nullptr;
    float shortest = std::numeric_limits<float>::max();
    for (Engine::Control* control : world.FindAll<Engine::Control>()) {
        const Engine::Vector2 way = CenterOf(*control) - from;
        const float ahead = way.x * direction.x + way.y * direction.y;
        const float sideways = std::abs(way.x * direction.y - way.y * direction.x);
        const float length = ahead + sideways * SidewaysCost;
        // What stands beside it, a few pixels lower, isn't below it.
        if (ahead < Closest || sideways > ahead * MostSideways) continue;
        if (length >= shortest || !CanBePressed(*control)) continue;
        shortest = length;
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

Engine::Control* FindFirst(Engine::World& world) {
    if (Engine::Control* highlighted = FindHighlighted(world)) return highlighted;
    for (const FirstFocus* mark : world.FindAll<FirstFocus>()) {
        Engine::Control* control = mark->Owner().GetInChildren<Engine::Control>();
        if (control && CanBePressed(*control)) return control;
    }
    return nullptr;
}

Engine::Control* FindNearest(Engine::World& world, Engine::Vector2 from) {
    Engine::Control* nearest = nullptr;
    float shortest = std::numeric_limits<float>::max();
    for (Engine::Control* control : world.FindAll<Engine::Control>()) {
        const Engine::Vector2 way = CenterOf(*control) - from;
        const float length = std::hypot(way.x, way.y);
        if (length >= shortest || !CanBePressed(*control)) continue;
        shortest = length;
        nearest = control;
    }
    return nearest;
}

}  // namespace Stratolance::KeyNavigation
