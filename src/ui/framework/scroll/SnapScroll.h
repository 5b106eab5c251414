#pragma once

#include "engine/base/Curve.h"
#include "engine/ui/ScrollArea.h"

namespace Stratolance {

enum class SnapDirection : uint8_t { Horizontal, Vertical };

/// Makes a scroll area stop only at evenly spaced positions: after a drag, it moves to the nearest one. Uses the scroll
/// area on its own entity unless a layout file names another.
class SnapScroll final : public Engine::Component {
public:
    SnapDirection direction = SnapDirection::Horizontal;
    /// Number of positions, at least 2. The first and last are at the ends of the content.
    int itemCount = 0;
    Engine::Curve curve = Engine::Curve::Line();
    /// Full scroll lengths per second.
    float speed = 1;

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;

private:
    Engine::Routine Snap();

    Engine::Ref<Engine::ScrollArea> scrollRect;
    Engine::RoutineHandle snapping;
    Engine::Subscriptions drags;
};

}  // namespace Stratolance
