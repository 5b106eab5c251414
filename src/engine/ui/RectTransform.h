#pragma once

#include <array>
#include <optional>

#include "engine/world/Entity.h"

namespace Engine {

class Canvas;
class CanvasGroup;
class Control;
class Graphic;
class LayoutElement;
class LayoutGroup;
class Mask;

/// Corners, edges and centre of a parent, for RectTransform::Dock.
enum class Side : uint8_t { Center, Left, Right, Top, Bottom, TopLeft, TopRight, BottomLeft, BottomRight };
/// Returns the side's position in a rectangle, from (0, 0) at the lower left to (1, 1) at the upper right.
Vector2 ShareOf(Side side);
/// Swaps left and right.
Side Mirrored(Side side);

/// The position and size of a widget in its parent. Every widget has one.
///
/// The corners are attached to two anchors, given as fractions of the parent's rectangle: (0, 0) is its lower left
/// corner, (1, 1) the upper right one. With equal anchors, the size is fixed; with different ones, the rectangle grows
/// with its parent. Lengths are in canvas units, and y points upwards. Changes take effect at once, including for all
/// widgets below this one. Moving the entity moves the rectangle, too.
///
///     rect.Dock(Side::TopRight, {200, 60}, {20, 20});   // 200 × 60, 20 units from both edges
///     rect.Fill(16);                                    // the whole parent, less a margin
class RectTransform final : public Component {
public:
    /// Returns the entity's RectTransform and adds one if there is none.
    static RectTransform& Of(Entity& entity);
    /// Returns null if the entity has none. Faster than Entity::Get.
    static RectTransform* Find(const Entity& entity);

    /// Gives the rectangle a fixed size and attaches it to a side or corner of the parent. `inset` is the distance from
    /// there.
    void Dock(Side side, Vector2 size, Vector2 inset = {});
    /// Fills the whole parent except for a margin.
    void Fill(float margin = 0) { Fill(margin, margin, margin, margin); }
    void Fill(float left, float top, float right, float bottom);

    /// Moves the rectangle to the mirrored position in its parent, from left to right or the other way.
    void Mirror();

    Vector2 AnchorMin() const { return place.anchorMin; }
    Vector2 AnchorMax() const { return place.anchorMax; }
    void SetAnchors(Vector2 min, Vector2 max);
    /// Centre of rotation and scaling, from (0, 0) at the rectangle's lower left to (1, 1) at its upper right.
    Vector2 Pivot() const { return place.pivot; }
    void SetPivot(Vector2 value);
    /// Moves the pivot without moving the rectangle.
    void SetPivotInPlace(Vector2 value);

    /// Position of the pivot relative to the anchors. If these differ, it is measured from the point between them that
    /// corresponds to the pivot: halfway for a pivot in the middle.
    Vector2 AnchoredPosition() const;
    void SetAnchoredPosition(Vector2 value);
    /// Size of the rectangle minus the distance between the anchors. With equal anchors, this is the size.
    Vector2 SizeDelta() const { return place.sizeDelta; }
    void SetSizeDelta(Vector2 value);
    /// Distances of the lower left corner from the lower left anchor, and of the upper right corner from the upper
    /// right anchor.
    Vector2 OffsetMin() const;
    Vector2 OffsetMax() const;
    void SetOffsetMin(Vector2 value);
    void SetOffsetMax(Vector2 value);

    Vector2 Size() const;
    float Width() const { return Size().x; }
    float Height() const { return Size().y; }
    /// Changes SizeDelta so that the rectangle has this size in its current parent.
    void SetSize(Vector2 value);
    void SetWidth(float value) { SetSize({value, Height()}); }
    void SetHeight(float value) { SetSize({Width(), value}); }

    /// Returns the rectangle in its own units, with the pivot as the origin.
    Rect LocalRect() const;
    /// Return the corners in the order lower left, upper left, upper right, lower right.
    std::array<Vector3, 4> LocalCorners() const;
    std::array<Vector3, 4> WorldCorners() const;
    /// Returns true if a point of the screen, in pixels from its lower left corner, lies in the rectangle.
    bool Contains(Vector2 screenPoint) const;
    /// Converts a point of the screen to the rectangle's units, with the pivot as the origin.
    Vector2 FromScreen(Vector2 screenPoint) const;

    RectTransform* ParentRect() const;
    /// Returns the nearest canvas, on this entity or above, or null if there is none.
    Canvas* GetCanvas() const;

    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnParentChanged() override;
    void OnChildrenChanged() override;

private:
    friend class Canvas;
    friend class CanvasGroup;
    friend class Control;
    friend class Graphic;
    friend class LayoutElement;
    friend class LayoutGroup;
    friend class Mask;
    friend class InterfaceTree;

    struct Place {
        Vector2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f}, pivot{0.5f, 0.5f};
        Vector2 anchoredPosition, sizeDelta{100, 100};
        friend bool operator==(const Place&, const Place&) = default;
    };

    /// Notifies the layout group above that this widget requests another size.
    void AskForRoom();
    /// Applies changes that haven't taken effect yet, to the parents first.
    void Refresh() const;
    void TakeMovement();
    void Apply();
    void Replace();
    /// Sets a size that doesn't depend on the parent. Without a value, the parent determines the size again.
    void Drive(std::optional<Vector2> value);
    Vector2 AnchorPoint(Vector2 parentSize, Vector2 parentPivot) const;

    Place place;
    Place applied;
    Vector2 size{100, 100};
    /// Position that was last written to the entity. If the entity is elsewhere now, other code has moved it.
    Vector2 appliedPosition;
    bool everApplied = false;
    /// Size of a canvas that covers the screen, set by Drive.
    std::optional<Vector2> drivenSize;

    // Other components of this entity, stored here so that layout and drawing find them quickly.
    Graphic* graphics = nullptr;
    CanvasGroup* group = nullptr;
    LayoutGroup* layout = nullptr;
    LayoutElement* element = nullptr;
    Control* control = nullptr;
    Mask* mask = nullptr;
    Canvas* canvas = nullptr;
};

}  // namespace Engine
