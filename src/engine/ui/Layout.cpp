/*
 * Measures widgets and places them in rows, columns and grids. Wishes travel up the hierarchy, as
 * a group asks its children and nested groups ask theirs; sizes then travel down when Arrange
 * divides the actual room. Widths are always settled before heights, because a height can depend
 * on the width. The steps of a group share its list of items, which Items refills, so their order
 * matters: Items, widths, AskHeights, heights, Put. Changes only schedule a group, and
 * InterfaceTree::LayOut later calls FitContent and Arrange.
 */
#include "engine/ui/Layout.h"

#include "engine/ui/Control.h"
#include "engine/ui/InterfaceTree.h"
#include "engine/world/World.h"

namespace Engine {
namespace {
const RegisterComponents<LayoutElement, HorizontalLayout, VerticalLayout, GridLayout> registered;

/// Divides the room along a row or column. Each item gets its preferred size. Leftover room goes to flexible items; if
/// room is missing, items shrink towards their minimum size.
template <class Items, class Wish, class Item>
void Share(Items& items, float room, float spacing, bool expand, Wish Item::* wish, float Vector2::* axis) {
    float min = 0, preferred = 0, flexible = 0;
    // With expand, each item counts as flexible with a share of at least 1, so all take part in
    // the leftover room.
    auto shareOf = [&](const Item& item) { return std::max((item.*wish).flexible, expand ? 1.0f : 0.0f); };
    for (const Item& item : items) {
        min += (item.*wish).min;
        preferred += (item.*wish).preferred;
        flexible += shareOf(item);
    }
    room -= spacing * float(items.size() - 1);
    float left = std::max(room - preferred, 0.0f);
    // This is 0 at the minimum sizes and 1 at the preferred ones. Two items with a minimum of 20
    // and a preferred size of 100 in a room of 120 give (120 - 40) / (200 - 40) = 0.5, so each
    // gets 60. In less room than the minimum, items keep their minimum and stick out. Equal sums
    // would divide by zero and therefore count as 1.
    float content = preferred > min ? Clamp01((room - min) / (preferred - min)) : 1;
    for (Item& item : items) {
        const LayoutWish& wanted = item.*wish;
        item.size.*axis = Lerp(wanted.min, wanted.preferred, content);
        // If 90 is left for items with the flexible values 1 and 2, they grow by 30 and 60.
        if (left > 0 && flexible > 0) item.size.*axis += left * shareOf(item) / flexible;
    }
}

/// Returns an item's size across a row or column, where it can use the whole room.
float LengthAcross(const LayoutWish& wish, float room, bool expand) {
    // The minimum wins over the room. With a minimum of 50 and a preferred size of 80, a room of
    // 60 gives 60, but a room of 40 gives 50.
    return std::max(wish.min, expand || wish.flexible > 0 ? room : std::min(wish.preferred, room));
}

template <class Items, class Wish, class Item>
LayoutWish Sum(const Items& items, float spacing, float padding, Wish Item::* wish) {
    LayoutWish sum;
    for (const Item& item : items) {
        sum.min += (item.*wish).min;
        sum.preferred += (item.*wish).preferred;
        // One flexible item is enough to make the whole group flexible, but several don't add up.
        sum.flexible = std::max(sum.flexible, (item.*wish).flexible);
    }
    // Three items have two gaps, so a spacing of 10 and a padding of 20 add 40. Without items,
    // only the padding remains.
    float rest = padding + spacing * float(std::max(int(items.size()) - 1, 0));
    return {sum.min + rest, sum.preferred + rest, sum.flexible};
}

template <class Items, class Wish, class Item>
LayoutWish Largest(const Items& items, float padding, Wish Item::* wish) {
    // Used across the direction of a row or column, where items don't add up and there are no
    // gaps.
    LayoutWish most;
    for (const Item& item : items) {
        most.min = std::max(most.min, (item.*wish).min);
        most.preferred = std::max(most.preferred, (item.*wish).preferred);
        most.flexible = std::max(most.flexible, (item.*wish).flexible);
    }
    return {most.min + padding, most.preferred + padding, most.flexible};
}

LayoutWish Fixed(float size) {
    // Equal minimum and preferred sizes keep Share from shrinking the item, and a flexible value
    // of 0 from growing it.
    return {size, size, 0};
}

LayoutWish With(LayoutWish wish, std::optional<float> min, std::optional<float> preferred,
                std::optional<float> flexible) {
    // The order of these steps decides conflicts. A preferred size of 30 turns a wish of 50 to 80
    // into 30 to 30; a minimum of 40 then raises both to 40. An explicit minimum therefore wins
    // over an explicit preferred size.
    if (preferred) wish = {std::min(wish.min, *preferred), *preferred, wish.flexible};
    if (min) wish.min = *min;
    if (flexible) wish.flexible = *flexible;
    wish.preferred = std::max(wish.preferred, wish.min);
    return wish;
}
}  // namespace

void LayoutElement::Changed() {
    RectTransform::Of(Owner()).AskForRoom();
}
void LayoutElement::OnEnable() {
    RectTransform::Of(Owner()).element = this;
    Changed();
}
void LayoutElement::OnDisable() {
    // The pointer is cleared before the request, so that new measurements no longer include this
    // element's values.
    RectTransform::Of(Owner()).element = nullptr;
    Changed();
}
void LayoutElement::Describe(Fields& fields) {
    fields("minWidth", minWidth)("minHeight", minHeight)("preferredWidth", preferredWidth);
    fields("preferredHeight", preferredHeight)("flexibleWidth", flexibleWidth)("flexibleHeight", flexibleHeight);
    fields("ignoreLayout", ignoreLayout);
}

// Wishes

LayoutWish LayoutGroup::WidthOf(const RectTransform& rect) {
    LayoutWish wish;
    // Only the first source that exists counts: a group is measured by its children, and its own
    // background graphic has no influence. Values of a LayoutElement are applied last and replace
    // those measured.
    if (rect.layout) {
        wish = rect.layout->WidthWish();
    } else if (rect.control) {
        wish.preferred = rect.control->PreferredWidth();
    } else {
        for (Graphic* graphic = rect.graphics; graphic; graphic = graphic->nextHere) {
            wish.preferred = std::max(wish.preferred, graphic->PreferredWidth());
        }
    }
    const LayoutElement* own = rect.element;
    return own ? With(wish, own->minWidth, own->preferredWidth, own->flexibleWidth) : wish;
}

LayoutWish LayoutGroup::HeightOf(const RectTransform& rect, float width) {
    LayoutWish wish;
    if (rect.layout) {
        wish = rect.layout->HeightWish(width);
    } else if (rect.control) {
        // Unlike its width, a control's height is also its minimum, so a crowded column doesn't
        // squeeze it.
        wish = Fixed(rect.control->PreferredHeight(width));
    } else {
        for (Graphic* graphic = rect.graphics; graphic; graphic = graphic->nextHere) {
            wish.preferred = std::max(wish.preferred, graphic->PreferredHeight(width));
        }
    }
    const LayoutElement* own = rect.element;
    return own ? With(wish, own->minHeight, own->preferredHeight, own->flexibleHeight) : wish;
}

// What all groups share

void LayoutGroup::Changed() {
    // Nothing is lost by ignoring changes to an inactive group, because OnEnable calls this again.
    if (!IsActiveAndEnabled()) return;
    InterfaceTree::Of(GetWorld()).NeedsLayout(*this);
    // A change can affect the group's own wish as well as its children, so the surroundings must
    // be asked too.
    RectTransform::Of(Owner()).AskForRoom();
}

void LayoutGroup::OnEnable() {
    RectTransform::Of(Owner()).layout = this;
    Changed();
}
void LayoutGroup::OnDisable() {
    RectTransform& rect = RectTransform::Of(Owner());
    rect.layout = nullptr;
    // Asks directly, because Changed does nothing for a group that isn't active. The children stay
    // where the group last put them.
    rect.AskForRoom();
}

void LayoutGroup::Describe(Fields& fields) {
    fields("padding", padding)("spacing", spacing)("align", align);
    fields("controlWidth", controlWidth)("controlHeight", controlHeight);
    fields("expandWidth", expandWidth)("expandHeight", expandHeight)("fitWidth", fitWidth)("fitHeight", fitHeight);
    fields("mirrored", mirrored);
}

std::vector<LayoutGroup::Item>& LayoutGroup::Items() {
    // The vector is reused, so each call invalidates earlier items, including their computed
    // sizes.
    items.clear();
    for (int i = 0; i < Owner().ChildCount(); ++i) {
        Entity& child = Owner().Child(i);
        RectTransform* rect = child.ActiveSelf() ? RectTransform::Find(child) : nullptr;
        if (!rect || (rect->element && rect->element->ignoreLayout)) continue;
        // If the group doesn't control the width, the current width is taken as fixed. Height and
        // size stay empty until the later steps fill them.
        items.push_back({rect, controlWidth ? WidthOf(*rect) : Fixed(rect->Width()), {}, {}});
    }
    return items;
}

void LayoutGroup::AskHeights() {
    for (Item& item : items) {
        // Needs the final width in size.x, so ShareWidth or FillWidth must have run before.
        item.height = controlHeight ? HeightOf(*item.rect, item.size.x) : Fixed(item.rect->Height());
    }
}

void LayoutGroup::ShareWidth(float room) {
    // Expanding requires control of the width; otherwise items would be resized although they
    // should keep their size.
    Share(items, room, spacing, expandWidth && controlWidth, &Item::width, &Vector2::x);
}
void LayoutGroup::ShareHeight(float room) {
    Share(items, room, spacing, expandHeight && controlHeight, &Item::height, &Vector2::y);
}
void LayoutGroup::FillWidth(float room) {
    for (Item& item : items) item.size.x = LengthAcross(item.width, room, expandWidth && controlWidth);
}
void LayoutGroup::FillHeight(float room) {
    for (Item& item : items) item.size.y = LengthAcross(item.height, room, expandHeight && controlHeight);
}

void LayoutGroup::Put(const Item& item, Vector2 corner) const {
    RectTransform& rect = *item.rect;
    // The corner is measured from the upper left. In a group 200 wide, an item of 50 at 10 moves
    // to 200 - 10 - 50 = 140.
    if (mirrored) corner.x = RectTransform::Of(Owner()).Width() - corner.x - item.size.x;
    RectTransform::Place& place = rect.place;
    // With both anchors in the upper left corner, sizeDelta is the size itself and doesn't depend
    // on the parent.
    place.anchorMin = place.anchorMax = {0, 1};
    place.sizeDelta = item.size;
    // The position is that of the pivot, with y pointing up. A centered pivot, a size of 100 x 40
    // and the corner (10, 20) give (60, -40).
    place.anchoredPosition = {corner.x + item.size.x * place.pivot.x, item.size.y * (place.pivot.y - 1) - corner.y};
    rect.Replace();
}

Vector2 LayoutGroup::Room() const {
    Vector2 size = RectTransform::Of(Owner()).Size();
    return {std::max(size.x - padding.Horizontal(), 0.0f), std::max(size.y - padding.Vertical(), 0.0f)};
}

Vector2 LayoutGroup::Begin(Vector2 size) const {
    Vector2 share = ShareOf(align), room = Room();
    // Distributes the free room by alignment, with y counted downwards from the top. If 100 is
    // free, a centered item starts 50 after the padding. Content larger than the room gives a
    // negative offset, so it sticks out on both sides when centered.
    return {padding.left + (room.x - size.x) * share.x, padding.top + (room.y - size.y) * (1 - share.y)};
}

void LayoutGroup::FitContent() {
    RectTransform& rect = RectTransform::Of(Owner());
    RectTransform* parent = rect.ParentRect();
    // A group inside another one gets its size from there, and setting it here as well would make
    // the two compete.
    bool arranged = parent && parent->layout && !(rect.element && rect.element->ignoreLayout);
    if (arranged || !(fitWidth || fitHeight)) return;
    Vector2 size = rect.Size(), wanted = size;
    if (fitWidth) wanted.x = With(WidthWish(), {}, {}, {}).preferred;
    // Uses the new width, since the content may need a different height in it.
    if (fitHeight) wanted.y = With(HeightWish(wanted.x), {}, {}, {}).preferred;
    // Adds the difference because sizeDelta is relative to the anchors. If a stretched rectangle
    // has -20 and must grow from 300 to 340, it gets 20.
    rect.place.sizeDelta += wanted - size;
    if (wanted != size) rect.Apply();
}

// Rows, columns, grids

LayoutWish HorizontalLayout::WidthWish() {
    return Sum(Items(), spacing, padding.Horizontal(), &Item::width);
}
LayoutWish HorizontalLayout::HeightWish(float width) {
    // A rehearsal of Arrange for a given width: it shares the width and measures heights, but
    // moves nothing.
    Items();
    ShareWidth(width - padding.Horizontal());
    AskHeights();
    return Largest(items, padding.Vertical(), &Item::height);
}
void HorizontalLayout::Arrange() {
    Items();
    Vector2 room = Room();
    ShareWidth(room.x);
    AskHeights();
    FillHeight(room.y);
    float length = spacing * float(std::max(int(items.size()) - 1, 0));
    for (const Item& item : items) length += item.size.x;
    // Only x is used here; the vertical position is computed for each item below, because their
    // heights can differ.
    float x = Begin({length, 0}).x;
    for (const Item& item : items) {
        Put(item, {x, Begin(item.size).y});
        x += item.size.x + spacing;
    }
}

LayoutWish VerticalLayout::WidthWish() {
    return Largest(Items(), padding.Horizontal(), &Item::width);
}
LayoutWish VerticalLayout::HeightWish(float width) {
    Items();
    FillWidth(width - padding.Horizontal());
    AskHeights();
    return Sum(items, spacing, padding.Vertical(), &Item::height);
}
void VerticalLayout::Arrange() {
    Items();
    Vector2 room = Room();
    FillWidth(room.x);
    AskHeights();
    // Heights are shared only after all of them were measured at their final widths.
    ShareHeight(room.y);
    float length = spacing * float(std::max(int(items.size()) - 1, 0));
    for (const Item& item : items) length += item.size.y;
    float y = Begin({0, length}).y;
    for (const Item& item : items) {
        Put(item, {Begin(item.size).x, y});
        y += item.size.y + spacing;
    }
}

std::pair<int, int> GridLayout::Cells(int cells, float width) const {
    int columns = count;
    // Rounds up, so that 7 cells in 3 rows need (7 + 2) / 3 = 3 columns.
    if (fixedRows) columns = (cells + std::max(count, 1) - 1) / std::max(count, 1);
    // The last column needs no gap after it, so one spacing is added to the width. Cells of 100
    // with a spacing of 10 fit three times into 320, as 330 / 110 = 3; the small addition keeps
    // rounding errors from making it 2.
    if (columns <= 0) columns = int((width - padding.Horizontal() + spacing + 0.01f) / (cellSize.x + spacing));
    columns = std::max(columns, 1);
    return {columns, (cells + columns - 1) / columns};
}
LayoutWish GridLayout::WidthWish() {
    int cells = int(Items().size());
    // Without a given count, the grid prefers to be about square: 7 cells get 3 columns. Its
    // minimum is a single column, as the cells can wrap.
    int columns = count > 0 ? Cells(cells, 0).first : int(std::ceil(std::sqrt(float(cells))));
    auto widthOf = [&](int n) {
        return float(n) * (cellSize.x + spacing) - (n > 0 ? spacing : 0) + padding.Horizontal();
    };
    return {widthOf(count > 0 ? columns : std::min(cells, 1)), widthOf(columns), 0};
}
LayoutWish GridLayout::HeightWish(float width) {
    int rows = Cells(int(Items().size()), width).second;
    return Fixed(float(rows) * (cellSize.y + rowSpacing) - (rows > 0 ? rowSpacing : 0) + padding.Vertical());
}
void GridLayout::Arrange() {
    Items();
    // Cells subtracts the padding itself, so it is added back to the room here.
    auto [columns, rows] = Cells(int(items.size()), Room().x + padding.Horizontal());
    Vector2 cell = cellSize;
    // The number of columns still follows from cellSize; only then are the cells stretched to fill
    // the row.
    if (expandWidth) cell.x = (Room().x - spacing * float(columns - 1)) / float(columns);
    Vector2 step = cell + Vector2{spacing, rowSpacing};
    // A single row that isn't full is aligned by the cells it really has.
    int inRow = std::min(columns, int(items.size()));
    Vector2 begin = Begin({float(inRow) * step.x - spacing, float(rows) * step.y - rowSpacing});
    for (int i = 0; i < int(items.size()); ++i) {
        Item& item = items[size_t(i)];
        item.size = cell;
        // Cells are filled row by row, also with a fixed number of rows. With 3 columns, item 4 is
        // in column 1 of row 1, counted from 0.
        Put(item, begin + Vector2{float(i % columns), float(i / columns)} * step);
    }
}
void GridLayout::Describe(Fields& fields) {
    LayoutGroup::Describe(fields);
    fields("cellSize", cellSize)("rowSpacing", rowSpacing)("count", count)("fixedRows", fixedRows);
}

void LayOutNow(Entity& entity) {
    // The entity only selects the world; all groups that wait in it are arranged.
    InterfaceTree::Of(entity.GetWorld()).LayOut();
}
void LayOutNow() {
    InterfaceTree::Of(World::Current()).LayOut();
}
float PreferredWidth(Entity& entity) {
    return LayoutGroup::WidthOf(RectTransform::Of(entity)).preferred;
}
float PreferredHeight(Entity& entity) {
    RectTransform& rect = RectTransform::Of(entity);
    // Measures at the current width, so a pending layout that changes the width can still change
    // the result.
    return LayoutGroup::HeightOf(rect, rect.Width()).preferred;
}

}  // namespace Engine
