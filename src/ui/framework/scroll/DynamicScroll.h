#pragma once

#include <functional>
#include <unordered_map>

#include "engine/ui/ScrollArea.h"

namespace Stratolance {

/// Base of what a DynamicScroll shows its entries with.
class DynamicScrollItem : public Engine::Component {
public:
    virtual Engine::RectTransform& GetRectTransform() const { return Engine::RectTransform::Of(Owner()); }
};

/// A list that grows at its end, such as a conversation. It stays at the end while the player reads there, and keeps
/// only a few items, which it uses again as they scroll out of sight. Entries may differ in height.
///
///     list.Setup(template, {}, [&](auto& item, int index) { Show(item, messages[index]); }, heightOfMessage);
///     list.Prepare(int(messages.size()), 10, 72, DynamicScroll::StartingPosition::Bottom);
class DynamicScroll final : public Engine::ScrollArea {
public:
    enum class StartingPosition : uint8_t { Top, Bottom };
    using SizeCalculation = std::function<float(int index)>;

    /// instancingCallback receives each new item once, setItemCallback whenever an item gets an entry to show.
    void Setup(DynamicScrollItem& itemTemplate, std::function<void(DynamicScrollItem&)> instancingCallback,
               std::function<void(DynamicScrollItem&, int index)> setItemCallback, SizeCalculation itemSizeCallback);
    /// Starts over with so many entries, none of which is lower than minItemSize.
    void Prepare(int initialCount, float spacing, float minItemSize, StartingPosition startingPosition);
    /// There is one more entry at the end.
    void AddItem();
    /// Removes all items. Prepare makes new ones.
    void Clear();
    /// In the next frames, once new entries have their places.
    void ForceSnapToBottom();
    /// Sets all visible entries anew.
    void RecalculateItems();

    /// So near the end that it follows new entries.
    bool IsSnappedToBottom() const;

private:
    /// The y coordinate of an entry's top.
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
    /// The entries at both ends of what the items show; -1 when there are none.
    int topItemIndex = -1, bottomItemIndex = -1;
    float scrollPosition = 0;
    /// Items without an entry have the keys -1, -2…
    std::unordered_map<int, DynamicScrollItem*> indexToItem;
    Engine::Subscription scrolled;
};

}  // namespace Stratolance
