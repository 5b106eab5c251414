#pragma once

#include <functional>
#include <unordered_map>

#include "engine/ui/ScrollArea.h"

namespace Stratolance {

/// Base class of the items in a DynamicScroll. Each item shows one entry.
class DynamicScrollItem : public Engine::Component {
public:
    virtual Engine::RectTransform& GetRectTransform() const { return Engine::RectTransform::Of(Owner()); }
};

/// A list that grows at its end, such as a conversation. It follows new entries if the player is at the end. It creates
/// only a few items and reuses them when they scroll out of sight. Entries can differ in height.
///
///     list.Setup(template, {}, [&](auto& item, int index) { Show(item, messages[index]); }, heightOfMessage);
///     list.Prepare(int(messages.size()), 10, 72, DynamicScroll::StartingPosition::Bottom);
class DynamicScroll final : public Engine::ScrollArea {
public:
    enum class StartingPosition : uint8_t { Top, Bottom };
    using SizeCalculation = std::function<float(int index)>;

    /// instancingCallback is called once for each new item, setItemCallback whenever an item has to show an entry.
    void Setup(DynamicScrollItem& itemTemplate, std::function<void(DynamicScrollItem&)> instancingCallback,
               std::function<void(DynamicScrollItem&, int index)> setItemCallback, SizeCalculation itemSizeCallback);
    /// Restarts the list with this number of entries. minItemSize is the smallest height of an entry.
    void Prepare(int initialCount, float spacing, float minItemSize, StartingPosition startingPosition);
    /// Call it after each entry that is added at the end.
    void AddItem();
    /// Removes all items. Call Prepare to create new ones.
    void Clear();
    /// Scrolls to the end. Takes effect after two frames, when new entries are in place.
    void ForceSnapToBottom();
    /// Fills all visible items again.
    void RecalculateItems();

    /// Returns true if the list is close enough to its end to follow new entries.
    bool IsSnappedToBottom() const;

private:
    /// Returns the Y coordinate of an entry's upper edge.
    float PositionOf(int index) const;
    DynamicScrollItem* ItemOf(int index) const;
    void MakeItem(int index);
    void Show(DynamicScrollItem& item, int index);
    void Activate(DynamicScrollItem& item, int index);
    void Reuse(int from, int to);
    void OnScrollUpdate();
    void MoveTopToBottom();
    void MoveBottomToTop();
    Engine::Routine SnapToBottom();

    Engine::Ref<DynamicScrollItem> itemTemplate;
    std::function<void(DynamicScrollItem&)> instantiatedItem;
    std::function<void(DynamicScrollItem&, int)> setItemContent;
    SizeCalculation getItemSize;
    float itemSpacing = 0;
    int displayItemCount = 0, totalItemCount = 0, activeItems = 0;
    /// Indices of the first and last entry that have an item. -1 if there are none.
    int topItemIndex = -1, bottomItemIndex = -1;
    float scrollPosition = 0;
    /// Unused items have the keys -1, -2, and so on.
    std::unordered_map<int, DynamicScrollItem*> indexToItem;
    Engine::Subscription scrolled;
};

}  // namespace Stratolance
