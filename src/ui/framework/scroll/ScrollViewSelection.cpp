/*
 * Keeps one item of a scrolling list selected and moves the content so that it can be seen. SetUp
 * and SnapTo jump there and raise ItemSelected a frame later, whereas ScrollTo only sets
 * targetPosition and snapOn and leaves the movement to OnFrame. Beginning a drag cancels such a
 * movement. PlaceFor decides where an item belongs, and the vertical list replaces only that
 * calculation.
 */
#include "ui/framework/scroll/ScrollViewSelection.h"

#include "engine/ui/Layout.h"
#include "engine/ui/Style.h"
#include "engine/world/World.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<ScrollViewSelection, VerticalScrollViewSelection> registered;

/// Returns an item's rectangle relative to the content's pivot.
Engine::Rect AreaOf(const Engine::RectTransform& item) {
    // LocalRect is relative to the item's own pivot. An item 200 wide with its pivot in the middle
    // starts at -100, so at place 900 its area starts at 800.
    Engine::Rect area = item.LocalRect();
    Engine::Vector3 place = item.Owner().LocalPosition();
    return {area.x + place.x, area.y + place.y, area.width, area.height};
}
}  // namespace

void ScrollViewSelection::SetUp(const std::vector<Engine::RectTransform*>& rects, int item) {
    listItemsRects.assign(rects.begin(), rects.end());
    int count = int(rects.size());
    // The old index counts too: after item 5, a new list of 3 starts at 0 even if item 2 is
    // requested. An empty list also resets the index, but raises no event.
    currentItem = currentItem < count && item >= 0 && item < count ? item : 0;
    if (count > 0) SnapTo(*rects[size_t(currentItem)]);
}

void ScrollViewSelection::SelectedOnClick(int item) {
    // Tapping the selected item does nothing, even if the row has been dragged away from it. A tap
    // doesn't raise ItemSelected either, so the caller has to react to it itself.
    if (item == currentItem || item < 0 || item >= int(listItemsRects.size())) return;
    currentItem = item;
    finishThreshold = finishThresholdOnClick;
    scrollSpeed = scrollSpeedOnClick;
    if (auto& rect = listItemsRects[size_t(item)]) ScrollTo(*rect);
}

void ScrollViewSelection::SelectedOnDrag() {
    if (currentItem >= int(listItemsRects.size())) return;
    finishThreshold = finishThresholdOnDrag;
    scrollSpeed = scrollSpeedOnDrag;
    if (auto& rect = listItemsRects[size_t(currentItem)]) ScrollTo(*rect);
}

void ScrollViewSelection::DragStarted() {
    inertia = dragging = true;
    snapOn = false;
}
void ScrollViewSelection::DragReleased() {
    dragging = false;
}

void ScrollViewSelection::OnBeginDrag(const Engine::PointerData& pointer) {
    ScrollArea::OnBeginDrag(pointer);
    DragStarted();
}
void ScrollViewSelection::OnEndDrag(const Engine::PointerData& pointer) {
    ScrollArea::OnEndDrag(pointer);
    DragReleased();
    if (returnsAfterDrag) SelectedOnDrag();
}

void ScrollViewSelection::SnapTo(const Engine::RectTransform& target) {
    Engine::LayOutNow(Owner());
    StopMovement();
    // The target changes along with the position, so a scroll still under way isn't drawn back to
    // its old target.
    targetPosition = PlaceFor(target, true);
    Content()->SetAnchoredPosition(targetPosition);
    StartRoutine(TellSelected());
}

void ScrollViewSelection::ScrollTo(const Engine::RectTransform& target) {
    Engine::LayOutNow(Owner());
    StopMovement();
    targetPosition = PlaceFor(target, false);
    snapOn = true;
}

Engine::Routine ScrollViewSelection::TellSelected() {
    co_await Engine::NextFrame{};
    // Reports currentItem as it is after the wait, which need not be the item given to SnapTo.
    ItemSelected(currentItem);
}

void ScrollViewSelection::OnFrame() {
    // A ScrollTo during a drag stays pending and starts when the drag is released.
    if (dragging || !snapOn) return;
    Engine::Vector2 position = Content()->AnchoredPosition(), missing = targetPosition - position;
    if (std::max(std::abs(missing.x), std::abs(missing.y)) <= finishThreshold) {
        snapOn = false;
        return;
    }
    // At 1500 units per second and 0.02 seconds per frame, a step is 30 units. With a threshold of
    // 50, a way of 400 ends after 12 steps, at 360.
    float step = scrollSpeed * GetWorld().Time().Delta();
    Content()->SetAnchoredPosition({Engine::MoveTowards(position.x, targetPosition.x, step),
                                    Engine::MoveTowards(position.y, targetPosition.y, step)});
}

/// A jump can move the last item to the middle, but scrolling stops at the end of the content.
Engine::Vector2 ScrollViewSelection::PlaceFor(const Engine::RectTransform& item, bool atOnce) const {
    const Engine::Rect area = AreaOf(item), all = Content()->LocalRect();
    const bool fromRight = Content()->Pivot().x > 0.5f;  // for languages that are read from right to left
    const float window = Viewport().Width(), half = window / 2;
    const float middle = (fromRight ? all.Right() - area.Right() : area.x - all.x) + area.width / 2;
    const float furthest = all.width - (atOnce ? half : window);
    // In a row of 2000 with a window of 600, an item from 800 to 1000 has its middle at 900 and
    // needs a way of 600. For the last one, from 1800 to 2000, it would be 1600, but scrolling
    // ends at 1400. The lower limit of 0 is applied last, so a row narrower than the window stays
    // at its start.
    const float way = std::max(std::min(middle - half, furthest), 0.0f);
    return {fromRight ? way : -way, 0};
}

Engine::Vector2 VerticalScrollViewSelection::PlaceFor(const Engine::RectTransform& item, bool) const {
    float room = ContentHeight() - ViewPortHeight();
    // Content that fits into the window has no room to scroll, so the last target is kept.
    if (room <= 0) return targetPosition;
    return {0, Engine::Clamp(Content()->LocalRect().Top() - AreaOf(item).Top(), 0.0f, room)};
}

void ScrollViewSelection::OnCreate() {
    ScrollArea::OnCreate();
    Engine::Entity& items = Content()->Owner();
    if (items.Get<Engine::LayoutGroup>()) return;
    Engine::LayoutGroup& layout = vertical ? static_cast<Engine::LayoutGroup&>(items.Add<Engine::VerticalLayout>())
                                           : items.Add<Engine::HorizontalLayout>();
    (vertical ? layout.fitHeight : layout.fitWidth) = true;
    layout.align = vertical ? Engine::Side::Top : Engine::Side::Left;
    layout.spacing = Engine::Style::Of(GetWorld()).spacing;
}

void ScrollViewSelection::OnDisable() {
    ScrollArea::OnDisable();
    // If the drag's end is never delivered, dragging would stay true and block OnFrame.
    DragReleased();
}

void ScrollViewSelection::Describe(Engine::Fields& fields) {
    ScrollArea::Describe(fields);
    fields("finishThresholdOnClick", finishThresholdOnClick)("finishThresholdOnDrag", finishThresholdOnDrag);
    fields("scrollSpeedOnClick", scrollSpeedOnClick)("scrollSpeedOnDrag", scrollSpeedOnDrag);
    fields("returnsAfterDrag", returnsAfterDrag);
}

}  // namespace Stratolance
