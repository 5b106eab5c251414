#pragma once

#include "engine/base/Event.h"
#include "engine/ui/Pointer.h"

namespace Engine {

/// A window onto a larger content that can be dragged, flung and scrolled with the wheel. A scroll area made without
/// parts gets a viewport with a mask and an empty content.
class ScrollArea : public Component, public IPointerDrag, public IPointerScroll {
public:
    enum class Edge : uint8_t { Elastic, Clamped, Unrestricted };

    /// The normalised position, after every movement.
    Event<Vector2> OnValueChanged;
    Event<> OnDragBegun, OnDragEnded;

    /// The part that moves. Widgets of the area go below it.
    RectTransform* Content() const { return content.Get(); }
    void SetContent(RectTransform* value);
    /// The part that shows; the area's own rectangle if there is no other.
    RectTransform& Viewport() const;
    void SetViewport(RectTransform* value) { viewport = value; }

    bool horizontal = false, vertical = true;
    Edge edge = Edge::Elastic;
    /// Goes on after it was flung, losing this share of its speed each second but for the rest.
    bool inertia = true;
    float deceleration = 0.135f;
    /// Seconds in which an overdragged content comes back.
    float elasticity = 0.1f;
    static constexpr float UsualSensitivity = 80;
    float scrollSensitivity = UsualSensitivity;

    /// 0 at the left and at the bottom, 1 at the right and at the top.
    Vector2 NormalizedPosition() const;
    void SetNormalizedPosition(Vector2 value);
    float HorizontalPosition() const { return NormalizedPosition().x; }
    float VerticalPosition() const { return NormalizedPosition().y; }
    void SetHorizontalPosition(float value);
    void SetVerticalPosition(float value);
    /// Units per second.
    Vector2 Velocity() const { return velocity; }
    void SetVelocity(Vector2 value) { velocity = value; }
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
    /// How far the content has to move to leave no gap.
    Vector2 Gap(Vector2 movement = {}) const;
    Rect ContentArea() const;
    void MoveContent(Vector2 position);
    void Swing(float seconds);

    Ref<RectTransform> content, viewport;
    Vector2 velocity, dragStart, contentStart;
    bool dragging = false;
    /// What OnValueChanged last told of.
    struct Shown {
        Vector2 position, content, window;
        friend bool operator==(const Shown&, const Shown&) = default;
    };
    Shown shown;
};

}  // namespace Engine
