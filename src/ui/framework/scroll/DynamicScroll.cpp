/*
 * Shows a long list with a fixed pool of items. Setup stores the callbacks and must come before
 * Prepare, which sizes the content for all entries and creates the pool. From then on, scrolling
 * moves items from one end of the shown range to the other, and AddItem uses up spare items first.
 * Clear empties indexToItem but leaves topItemIndex and bottomItemIndex as they are, so a lookup
 * through ItemOf can return null afterwards.
 */
#include "ui/framework/scroll/DynamicScroll.h"

#include "engine/ui/Layout.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<DynamicScroll> registered;

// AddItem tests this after the content has grown, so it has to cover the new entry's height and
// spacing as well as the player's distance from the end.
constexpr float scrollSnapThreshold = 340;
}  // namespace

void DynamicScroll::Setup(DynamicScrollItem& itemTemplate, std::function<void(DynamicScrollItem&)> instancingCallback,
                          std::function<void(DynamicScrollItem&, int)> setItemCallback,
                          SizeCalculation itemSizeCallback) {
    MakeParts();
    this->itemTemplate = &itemTemplate;
    instantiatedItem = std::move(instancingCallback);
    setItemContent = std::move(setItemCallback);
    getItemSize = std::move(itemSizeCallback);
    scrolled = OnValueChanged.Subscribe([this](Engine::Vector2) { OnScrollUpdate(); });
}

void DynamicScroll::Prepare(int initialCount, float spacing, float minItemSize, StartingPosition startingPosition) {
    Clear();
    itemSpacing = spacing;
    totalItemCount = initialCount;
    // One gap above each entry and one below the last: three entries of 100 with a spacing of 10
    // give 4 * 10 + 300 = 340.
    float height = float(initialCount + 1) * spacing;
    for (int i = 0; i < initialCount; ++i) height += getItemSize(i);
    Content()->SetHeight(height);
    Content()->SetAnchoredPosition({Content()->AnchoredPosition().x, 0});
    StopMovement();
    scrollPosition = 0;

    Engine::LayOutNow(Owner());
    int visible = int(std::ceil(Viewport().Height() / (minItemSize + spacing)));
    // A window of 600, entries of at least 72 and a spacing of 10 give visible = 8, and half as
    // many again makes 12 items.
    displayItemCount = visible + std::max(visible / 2, 2);
    // Each entry is placed next to its neighbour, so start at an end: the beginning, or the last entry going backwards.
    bool fromEnd = startingPosition == StartingPosition::Bottom;
    int first = fromEnd ? std::max(totalItemCount - displayItemCount, 0) : 0;
    for (int i = 0; i < displayItemCount; ++i) MakeItem(first + (fromEnd ? displayItemCount - 1 - i : i));
    topItemIndex = totalItemCount > 0 ? first : -1;
    bottomItemIndex = std::min(first + displayItemCount, totalItemCount) - 1;
    if (fromEnd) ForceSnapToBottom();
}

void DynamicScroll::AddItem() {
    int last = totalItemCount++;
    // The height must grow first, because PositionOf places the last entry by it.
    Content()->SetHeight(Content()->Height() + getItemSize(last) + itemSpacing);
    if (activeItems == displayItemCount) {
        if (IsSnappedToBottom()) ForceSnapToBottom();
        return;
    }
    // Spare keys run from -1 down to activeItems - displayItemCount. This takes the lowest, -9 if
    // 3 of 12 items are in use, so the remaining keys have no gap.
    auto spare = indexToItem.extract(activeItems - displayItemCount);
    if (!spare) return;  // the list was cleared
    Activate(*spare.mapped(), last);
    topItemIndex = 0;
    bottomItemIndex = last;
    ForceSnapToBottom();
}

void DynamicScroll::Clear() {
    for (auto& [index, item] : std::exchange(indexToItem, {})) item->Owner().DestroyNow();
    activeItems = 0;
}

void DynamicScroll::RecalculateItems() {
    for (int i = topItemIndex; i <= bottomItemIndex; ++i) {
        if (auto item = ItemOf(i)) setItemContent(*item, i);
    }
}

// Items

DynamicScrollItem* DynamicScroll::ItemOf(int index) const {
    auto found = indexToItem.find(index);
    return found == indexToItem.end() ? nullptr : found->second;
}

// Measures from the content's top, so results are negative. Only the first and last entry can be
// placed on their own; any other needs a neighbour that already has an item, or the last line
// dereferences null. For three entries of 100 with a spacing of 10 and a height of 340, the last
// is at 100 - 340 + 10 = -230.
float DynamicScroll::PositionOf(int index) const {
    if (index == 0) return -itemSpacing;
    if (index == totalItemCount - 1) return getItemSize(index) - Content()->Height() + itemSpacing;
    if (auto above = ItemOf(index - 1)) {
        return above->GetRectTransform().AnchoredPosition().y - itemSpacing - getItemSize(index - 1);
    }
    return ItemOf(index + 1)->GetRectTransform().AnchoredPosition().y + itemSpacing + getItemSize(index);
}

void DynamicScroll::MakeItem(int index) {
    auto& item = *itemTemplate->Owner().Clone(&Content()->Owner()).Get<DynamicScrollItem>();
    Engine::RectTransform& rect = item.GetRectTransform();
    // Pivot and anchors at the top edge keep placed items where they are when AddItem makes the
    // content higher.
    rect.SetPivot({rect.Pivot().x, 1});
    rect.SetAnchors({rect.AnchorMin().x, 1}, {rect.AnchorMax().x, 1});
    if (instantiatedItem) instantiatedItem(item);
    if (index < totalItemCount) {
        Activate(item, index);
    } else {
        item.Owner().SetActive(false);
        indexToItem.emplace(activeItems - int(indexToItem.size()) - 1, &item);
    }
}

void DynamicScroll::Activate(DynamicScrollItem& item, int index) {
    ++activeItems;
    indexToItem.emplace(index, &item);
    Show(item, index);
    item.Owner().SetActive(true);
}

void DynamicScroll::Show(DynamicScrollItem& item, int index) {
    Engine::RectTransform& rect = item.GetRectTransform();
    rect.SetAnchoredPosition({0, PositionOf(index)});
    rect.SetHeight(getItemSize(index));
    item.Owner().SetName(std::to_string(index));
    setItemContent(item, index);
}

// Scrolling

void DynamicScroll::OnScrollUpdate() {
    float previous = std::exchange(scrollPosition, Content()->AnchoredPosition().y);
    if (topItemIndex == bottomItemIndex) return;
    if (scrollPosition > previous)
        MoveTopToBottom();
    else
        MoveBottomToTop();
}

void DynamicScroll::Reuse(int from, int to) {
    auto node = indexToItem.extract(from);
    DynamicScrollItem& item = *node.mapped();
    node.key() = to;
    indexToItem.insert(std::move(node));
    Show(item, to);
}

void DynamicScroll::MoveTopToBottom() {
    while (bottomItemIndex < totalItemCount - 1) {
        auto top = ItemOf(topItemIndex);
        if (!top) return;  // the list was cleared
        // An entry of 100 at -10 ends at 110. With a spacing of 10, its item is moved once
        // scrollPosition reaches 130. The loop covers jumps past several entries.
        float end = getItemSize(topItemIndex) - top->GetRectTransform().AnchoredPosition().y;
        if (scrollPosition < end + 2 * itemSpacing) return;
        Reuse(topItemIndex++, ++bottomItemIndex);
    }
}

void DynamicScroll::MoveBottomToTop() {
    while (topItemIndex > 0) {
        auto bottom = ItemOf(bottomItemIndex);
        if (!bottom) return;
        float begin = -bottom->GetRectTransform().AnchoredPosition().y;
        if (begin - 2 * itemSpacing <= scrollPosition + Viewport().Height()) return;
        Reuse(bottomItemIndex--, --topItemIndex);
    }
}

bool DynamicScroll::IsSnappedToBottom() const {
    // With a content height of 2000 and a window of 600, the end is at 1400 and this is true above
    // 1060.
    return Content()->Height() - Content()->AnchoredPosition().y < Viewport().Height() + scrollSnapThreshold;
}

void DynamicScroll::ForceSnapToBottom() {
    if (Owner().ActiveInHierarchy()) StartRoutine(SnapToBottom());
}

Engine::Routine DynamicScroll::SnapToBottom() {
    co_await Engine::EndOfFrame{};
    co_await Engine::EndOfFrame{};
    SetVerticalPosition(0);
    // Updating scrollPosition and moving the items here means that the refill doesn't depend on
    // OnScrollUpdate noticing the jump.
    scrollPosition = Content()->AnchoredPosition().y;
    MoveTopToBottom();
}

}  // namespace Stratolance
