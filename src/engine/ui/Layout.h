#pragma once

#include "engine/ui/RectTransform.h"
#include "engine/ui/Sprite.h"

namespace Engine {

/// What a widget wants of the layout group above it. Each value that is set replaces what the widget itself would like.
class LayoutElement final : public Component {
public:
    std::optional<float> minWidth, minHeight, preferredWidth, preferredHeight;
    /// Its share of room that is left over.
    std::optional<float> flexibleWidth, flexibleHeight;
    /// Stands where its own rectangle says; the group passes over it.
    bool ignoreLayout = false;

    /// After changes in code.
    void Changed();

    void Describe(Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;
};

/// The sizes that would suit a widget along one axis, and its share of room that is left over.
struct LayoutWish {
    float min = 0, preferred = 0, flexible = 0;
};

/// Arranges the children of its entity. It runs only after something in it has changed, at the end of the frame, or at
/// once by LayOutNow.
class LayoutGroup : public Component {
public:
    Edges padding;
    float spacing = 0;
    /// Where children stand in room that they don't fill.
    Side align = Side::TopLeft;
    /// Gives children the size that they would like; otherwise they keep their own.
    bool controlWidth = true, controlHeight = true;
    /// Shares out room that is left over, even to children that don't ask for it.
    bool expandWidth = false, expandHeight = false;
    /// Takes the size of its content.
    bool fitWidth = false, fitHeight = false;
    /// Begins on the right; sides of align and padding change places.
    bool mirrored = false;

    /// After changes in code.
    void Changed();

    /// Of the whole group.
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
    /// The children that take part, with their wishes for the width.
    std::vector<Item>& Items();
    /// The wishes for the height, once the widths are known.
    void AskHeights();
    /// Shares the room along an axis among the items, or gives all of it to each.
    void ShareWidth(float room);
    void ShareHeight(float room);
    void FillWidth(float room);
    void FillHeight(float room);
    /// Lays an item down; corner is its upper left one, measured from the group's, downwards.
    void Put(const Item& item, Vector2 corner) const;
    /// Where rows or columns of this size begin, by align and padding.
    Vector2 Begin(Vector2 size) const;
    Vector2 Room() const;

    std::vector<Item> items;

private:
    friend class InterfaceTree;
    friend float PreferredWidth(Entity& entity);
    friend float PreferredHeight(Entity& entity);
    static LayoutWish WidthOf(const RectTransform& rect);
    static LayoutWish HeightOf(const RectTransform& rect, float width);
    void FitContent();

    bool waits = false;
};

/// Children side by side, from left to right.
class HorizontalLayout final : public LayoutGroup {
public:
    LayoutWish WidthWish() override;
    LayoutWish HeightWish(float width) override;
    void Arrange() override;
};

/// Children below each other, from the top.
class VerticalLayout final : public LayoutGroup {
public:
    LayoutWish WidthWish() override;
    LayoutWish HeightWish(float width) override;
    void Arrange() override;
};

/// Children of equal size in rows.
class GridLayout final : public LayoutGroup {
public:
    Vector2 cellSize{160, 160};
    float rowSpacing = 0;
    /// Cells in a row; 0 means as many as fit. Or rows, if those are fixed.
    int count = 0;
    bool fixedRows = false;

    LayoutWish WidthWish() override;
    LayoutWish HeightWish(float width) override;
    void Arrange() override;
    void Describe(Fields& fields) override;

private:
    /// Columns and rows.
    std::pair<int, int> Cells(int items, float width) const;
};

/// Arranges what has changed in and above an entity now, so that sizes can be read.
void LayOutNow(Entity& entity);
/// Everything.
void LayOutNow();
/// What a widget would like: of its LayoutElement, its layout group or its graphic.
float PreferredWidth(Entity& entity);
float PreferredHeight(Entity& entity);

}  // namespace Engine
