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
    void OnEnable() override { Changed(); }
    void OnDisable() override { Changed(); }
};

/// Arranges the children of its entity. It runs only after something in it has changed, at the end of the frame, or at
/// once by LayOutNow.
class LayoutGroup : public Component {
public:
    Edges padding;
    float spacing = 0;
    /// Where children stand in room that they don't fill.
    Side align = Side::TopLeft;
    /// Gives children their preferred size along the axis; otherwise they keep their own.
    bool controlWidth = true, controlHeight = true;
    /// Shares out room that is left over, even to children that don't ask for it.
    bool expandWidth = false, expandHeight = false;
    /// Takes the size of its content.
    bool fitWidth = false, fitHeight = false;

    /// After changes in code.
    void Changed();

    /// Wishes of the whole group: the smallest size and the preferred one.
    struct Wish {
        float min = 0, preferred = 0, flexible = 0;
    };
    virtual Wish WidthWish() = 0;
    virtual Wish HeightWish(float width) = 0;
    virtual void Arrange() = 0;

    void Describe(Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;

protected:
    struct Item {
        RectTransform* rect;
        Wish width, height;
    };
    std::vector<Item>& Items();
    void Put(RectTransform& child, Rect area, bool setWidth, bool setHeight);

private:
    friend class InterfaceTree;
    std::vector<Item> items;
};

/// Children side by side, from left to right.
class HorizontalLayout final : public LayoutGroup {
public:
    Wish WidthWish() override;
    Wish HeightWish(float width) override;
    void Arrange() override;
};

/// Children below each other, from the top.
class VerticalLayout final : public LayoutGroup {
public:
    Wish WidthWish() override;
    Wish HeightWish(float width) override;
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

    Wish WidthWish() override;
    Wish HeightWish(float width) override;
    void Arrange() override;
    void Describe(Fields& fields) override;

private:
    int Columns(float width);
};

/// Arranges what has changed in and above an entity now, so that sizes can be read.
void LayOutNow(Entity& entity);
/// Everything.
void LayOutNow();
/// What a widget would like: of its LayoutElement, its layout group or its graphic.
float PreferredWidth(Entity& entity);
float PreferredHeight(Entity& entity);

}  // namespace Engine
