#include "ui/framework/overlays/KeyNavigation.h"

#include "engine/ui/Pointer.h"
#include "engine/world/World.h"

namespace Stratolance::KeyNavigation {

Engine::Vector2 CenterOf(const Engine::Control& control) {
    const auto corners = control.GetRect().WorldCorners();
    return {(corners[0].x + corners[2].x) / 2, (corners[0].y + corners[2].y) / 2};
}

/// Nothing covers it, and it isn't a background that covers everything else.
static bool CanBePressed(const Engine::Control& control) {
    if (!control.CanInteract()) return false;
    const Engine::Entity* at = Engine::InterfaceRaycaster::Top(CenterOf(control));
    while (at && at != &control.Owner()) {
        // A control in front gets the press.
        if (at->Get<Engine::Control>()) return false;
        at = at->Parent();
    }
    return at != nullptr;
}

Engine::Control* FindNext(Engine::World& world, Engine::Vector2 from, Engine::Vector2 direction) {
    constexpr float Closest = 4, SidewaysCost = 2.5f;
    Engine::Control* next = nullptr;
    float shortest = std::numeric_limits<float>::max();
    for (Engine::Control* control : world.FindAll<Engine::Control>()) {
        const Engine::Vector2 way = CenterOf(*control) - from;
        const float ahead = way.x * direction.x + way.y * direction.y;
        const float sideways = std::abs(way.x * direction.y - way.y * direction.x);
        const float length = ahead + sideways * SidewaysCost;
        if (ahead < Closest || length >= shortest || !CanBePressed(*control)) continue;
        shortest = length;
        next = control;
    }
    return next;
}

}  // namespace Stratolance::KeyNavigation
