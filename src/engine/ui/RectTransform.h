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

/// Corners, edges and the middle of a parent, for RectTransform::Dock.
enum class Side : uint8_t { Center, Left, Right, Top, Bottom, TopLeft, TopRight, BottomLeft, BottomRight };
/// In shares of a rectangle, from its lower left corner.
Vector2 ShareOf(Side side);
/// Left for right, right for left.
Side Mirrored(Side side);

/// Where a part of the interface lies in its parent. Every widget has one.
///
/// Its corners hang on two anchors, given in shares of the parent's rectangle: (0, 0) is the lower left corner, (1, 1)
/// the upper right one. Equal anchors give a rectangle of a fixed size, different ones a rectangle that grows with its
/// parent. Lengths are canvas units and y grows upwards. Whatever is set takes effect at once, for everything below
/// too; moving the entity itself moves the rectangle.
///
///     rect.Dock(Side::TopRight, {200, 60}, {20, 20});   // 200 × 60, 20 units from both edges
///     rect.Fill(16);                                    // the whole parent, less a margin
class RectTransform final : public Component {
public:
    /// Of an entity, which gets one if it has none.
    static RectTransform& Of(Entity& entity);
    /// Null when the entity has none. Quicker than Get.
    static RectTransform* Find(const Entity& entity);

    /// A fixed size at a side of the parent, inset towards its middle.
    void Dock(Side side, Vector2 size, Vector2 inset = {});
    /// The whole parent, less a margin.
    void Fill(float margin = 0) { Fill(margin, margin, margin, margin); }
    void Fill(float left, float top, float right, float bottom);

    /// Takes the place on the other side of the parent, as in a mirror.
    void Mirror();

    Vector2 AnchorMin() const { return place.anchorMin; }
    Vector2 AnchorMax() const { return place.anchorMax; }
    void SetAnchors(Vector2 min, Vector2 max);
    /// The point that turns and scales keep in place, in shares of the rectangle.
    Vector2 Pivot() const { return place.pivot; }
    void SetPivot(Vector2 value);
    /// Moves the pivot but not the rectangle.
    void SetPivotInPlace(Vector2 value);

    /// The pivot's distance from its place among the anchors.
    Vector2 AnchoredPosition() const;
    void SetAnchoredPosition(Vector2 value);
    /// How much larger than the distance between the anchors the rectangle is.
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
    /// Changes the size delta so that the rectangle has this size under its present parent.
    void SetSize(Vector2 value);
    void SetWidth(float value) { SetSize({value, Height()}); }
    void SetHeight(float value) { SetSize({Width(), value}); }

    /// Around the pivot, in its own units.
    Rect LocalRect() const;
    /// Lower left, upper left, upper right, lower right.
    std::array<Vector3, 4> LocalCorners() const;
    std::array<Vector3, 4> WorldCorners() const;
    /// Whether a point of the screen, in pixels from its lower left corner, lies in the rectangle.
    bool Contains(Vector2 screenPoint) const;
    /// The point of the screen in its own units, around the pivot.
    Vector2 FromScreen(Vector2 screenPoint) const;

    RectTransform* ParentRect() const;
    /// The nearest canvas, here or above; null outside of one.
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

    /// The layout group that arranges it has to do so again.
    void AskForRoom();
    void Refresh() const;
    void TakeMovement();
    void Apply();
    void Replace();
    void Drive(std::optional<Vector2> value);
    Vector2 AnchorPoint(Vector2 parentSize, Vector2 parentPivot) const;

    Place place;
    Place applied;
    Vector2 size{100, 100};
    /// What was last written to the entity; when it stands elsewhere, someone moved it.
    Vector2 appliedPosition;
    bool everApplied = false;
    /// A canvas that covers the screen decides by itself.
    std::optional<Vector2> drivenSize;

    // What acts on this entity, for the walks of layout and drawing.
    Graphic* graphics = nullptr;
    CanvasGroup* group = nullptr;
    LayoutGroup* layout = nullptr;
    LayoutElement* element = nullptr;
    Control* control = nullptr;
    Mask* mask = nullptr;
    Canvas* canvas = nullptr;
};

}  // namespace Engine
