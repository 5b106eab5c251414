#pragma once

#include "engine/base/Event.h"
#include "engine/ui/Pointer.h"

namespace Engine {

/// A window onto larger content, which can be dragged, flung and scrolled with the mouse wheel. Creates missing parts:
/// a viewport with a mask, and an empty content.
class ScrollArea : public Component, public IPointerDrag, public IPointerScroll {
public:
    /// What happens at the end of the content: it can be dragged further and springs back, or it stops.
    enum class Edge : uint8_t { Elastic, Clamped };

    /// Called after every movement, with the normalised position.
    Event<Vector2> OnValueChanged;
    Event<> OnDragBegun, OnDragEnded;

    /// The part that moves. Add the area's widgets below it.
    RectTransform* Content() const { return content.Get(); }
    /// Returns the visible window: the viewport or, without one, the area's own rectangle.
    RectTransform& Viewport() const;

    bool horizontal = false, vertical = true;
    Edge edge = Edge::Elastic;
    /// Lets the content keep moving after it was flung.
    bool inertia = true;
    /// Fraction of the speed that is left after one second.
    float deceleration = 0.135f;
    /// Seconds in which content springs back if it was dragged beyond its end.
    float elasticity = 0.1f;
    static constexpr float UsualSensitivity = 80;
    /// Units that one step of the mouse wheel moves the content.
    float scrollSensitivity = UsualSensitivity;

    /// Scroll position, from 0 to 1 on each axis: (0, 0) shows the lower left end of the content, (1, 1) the upper
    /// right one.
    Vector2 NormalizedPosition() const;
    void SetNormalizedPosition(Vector2 value);
    float HorizontalPosition() const { return NormalizedPosition().x; }
    float VerticalPosition() const { return NormalizedPosition().y; }
    void SetHorizontalPosition(float value);
    void SetVerticalPosition(float value);
    /// Units per second.
    Vector2 Velocity() const { return velocity; }
    void StopMovement() { velocity = {}; }
    bool Dragging() const { return dragging; }

    void MakeParts();
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnDisable() override;
    void OnLateFrame() override;
    bool WantsDrag(const PointerData& pointer) override;
    void OnTouched(const PointerData& pointer) override;
    void OnBeginDrag(const PointerData& pointer) override;
    void OnDrag(const PointerData& pointer) override;
    void OnEndDrag(const PointerData& pointer) override;
    void OnScroll(const PointerData& pointer) override;

private:
    /// Returns how far the content must move to leave no gap in the window, after moving it by `movement`.
    Vector2 Gap(Vector2 movement = {}) const;
    Rect ContentArea() const;
    void MoveContent(Vector2 position);
    /// Continues the movement after a fling, and springs back from beyond the end.
    void Swing(float seconds);

    Ref<RectTransform> content, viewport;
    Vector2 velocity, dragStart, contentStart;
    bool dragging = false;
    /// Units that the wheel may move the content at once.
    static constexpr float LongestWheelTurn = 960;
    /// Units that the wheel may still move the content. Grows with time.
    float wheelReserve = LongestWheelTurn;
    /// State at the last call of OnValueChanged.
    struct Shown {
        Vector2 position, content, window;
        friend bool operator==(const Shown&, const Shown&) = default;
    };
    Shown shown;
};

}  // namespace Engine
