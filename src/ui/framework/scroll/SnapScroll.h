#pragma once

#include "engine/base/Curve.h"
#include "engine/ui/ScrollArea.h"

namespace Stratolance {

enum class SnapDirection : uint8_t { Horizontal, Vertical };

/// Lets a scroll area rest only at evenly spaced stops: after a drag it glides to the nearest one. Put it beside the
/// area, or name the area.
class SnapScroll final : public Engine::Component {
public:
    SnapDirection direction = SnapDirection::Horizontal;
    /// At least two: the first and the last stand at the ends of the content.
    int itemCount = 0;
    Engine::Curve curve = Engine::Curve::Line();
    /// Whole lengths of the way per second.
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
