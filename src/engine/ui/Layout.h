#pragma once

#include "engine/ui/RectTransform.h"
#include "engine/ui/Sprite.h"

namespace Engine {

/// Overrides the sizes that a widget requests from its layout group. Where a value isn't set, the widget's own
/// preference applies.
class LayoutElement final : public Component {
public:
    std::optional<float> minWidth, minHeight, preferredWidth, preferredHeight;
    /// Weight with which the widget gets leftover room: a widget with 2 gets twice as much as one with 1, and 0 gets
    /// none.
    std::optional<float> flexibleWidth, flexibleHeight;
    /// Excludes the widget from the layout, so that its own position and size apply.
    bool ignoreLayout = false;

    /// Call this after changing fields in code.
    void Changed();

    void Describe(Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;
};

/// The sizes that a widget requests along one axis. `flexible` is its weight when leftover room is distributed.
struct LayoutWish {
    float min = 0, preferred = 0, flexible = 0;
};

/// Base class of components that arrange the children of their entity. This happens once at the end of a frame in which
/// something has changed. Use LayOutNow if you need the result earlier.
class LayoutGroup : public Component {
public:
    Edges padding;
    float spacing = 0;
    /// Position of the children if they don't fill the group.
    Side align = Side::TopLeft;
    /// Gives children the size that they request. If false, they keep their own size.
    bool controlWidth = true, controlHeight = true;
    /// Distributes leftover room among all children, even those that aren't flexible.
    bool expandWidth = false, expandHeight = false;
    /// Adapts the group's own size to its content.
    bool fitWidth = false, fitHeight = false;
    /// Arranges from right to left, and swaps left and right in `align` and `padding`.
    bool mirrored = false;

    /// Call this after changing fields in code.
    void Changed();

    /// The size that the group as a whole requests.
    virtual LayoutWish WidthWish() = 0;
    virtual LayoutWish HeightWish(float width) = 0;
    virtual void Arrange() = 0;

    void Describe(Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;

protected:
    struct Item {
        RectTransform* rect;
        LayoutWish width, height;
        Vector2 size;
    };
    /// Collects the children to arrange and the widths that they request.
    std::vector<Item>& Items();
    /// Adds the heights that the items request. These can depend on the width, so the widths must be set first.
    void AskHeights();
    /// The Share functions divide the room among the items, which lie next to each other. The Fill functions let each
    /// item use the whole room.
    void ShareWidth(float room);
    void ShareHeight(float room);
    void FillWidth(float room);
    void FillHeight(float room);
    /// Places an item. `corner` is its upper left corner, measured from that of the group, with y downwards.
    void Put(const Item& item, Vector2 corner) const;
    /// Returns the upper left corner of content with this size, according to `align` and `padding`.
    Vector2 Begin(Vector2 size) const;
    /// Returns the group's size without its padding.
    Vector2 Room() const;

    std::vector<Item> items;

private:
    friend class InterfaceTree;
    friend float PreferredWidth(Entity& entity);
    friend float PreferredHeight(Entity& entity);
    static LayoutWish WidthOf(const RectTransform& rect);
    static LayoutWish HeightOf(const RectTransform& rect, float width);
    void FitContent();

    /// True while the group is scheduled for the next layout.
    bool waits = false;
};

/// Arranges children side by side, from left to right.
class HorizontalLayout final : public LayoutGroup {
public:
    LayoutWish WidthWish() override;
    LayoutWish HeightWish(float width) override;
    void Arrange() override;
};

/// Arranges children below each other, from top to bottom.
class VerticalLayout final : public LayoutGroup {
public:
    LayoutWish WidthWish() override;
    LayoutWish HeightWish(float width) override;
    void Arrange() override;
};

/// Arranges children in rows of cells with equal sizes.
class GridLayout final : public LayoutGroup {
public:
    Vector2 cellSize{160, 160};
    float rowSpacing = 0;
    /// Number of columns or, if `fixedRows` is set, of rows. 0 means as many columns as fit.
    int count = 0;
    bool fixedRows = false;

    LayoutWish WidthWish() override;
    LayoutWish HeightWish(float width) override;
    void Arrange() override;
    void Describe(Fields& fields) override;

private:
    /// Returns the numbers of columns and rows.
    std::pair<int, int> Cells(int items, float width) const;
};

/// Arranges everything that has changed in the entity's world, so that sizes can be read at once.
void LayOutNow(Entity& entity);
/// Arranges everything that has changed in the current world.
void LayOutNow();
/// Returns the size that a widget requests from layout groups.
float PreferredWidth(Entity& entity);
float PreferredHeight(Entity& entity);

}  // namespace Engine
