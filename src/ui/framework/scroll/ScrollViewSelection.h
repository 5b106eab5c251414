#pragma once

#include <vector>

#include "engine/ui/ScrollArea.h"

namespace Stratolance {

/// A scrolling row of items, one of which is selected, such as the aircraft in the store. The selected item is moved to
/// the middle. Items must be children of Content, which arranges them side by side.
class ScrollViewSelection : public Engine::ScrollArea {
public:
    /// Raised with the selected item, one frame after SetUp or SnapTo.
    Engine::Event<int> ItemSelected;

    float finishThresholdOnClick = 50, finishThresholdOnDrag = 20;
    /// Units per second.
    float scrollSpeedOnClick = 1500, scrollSpeedOnDrag = 800;
    /// If true, the row returns to the selected item after a drag. Off by default, so that players can browse long
    /// rows.
    bool returnsAfterDrag = false;

    ScrollViewSelection() {
        horizontal = true;
        vertical = false;
    }

    /// Shows the items and jumps to one of them. If the previously selected index is beyond the end of the new list,
    /// selects the first item.
    void SetUp(const std::vector<Engine::RectTransform*>& rects, int item);
    /// Selects an item that the player tapped and scrolls to it.
    void SelectedOnClick(int item);
    /// Scrolls back to the selected item.
    void SelectedOnDrag();
    void DragStarted();
    void DragReleased();

    /// SnapTo jumps to an item, ScrollTo scrolls to it.
    void SnapTo(const Engine::RectTransform& target);
    void ScrollTo(const Engine::RectTransform& target);

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnDisable() override;
    void OnFrame() override;
    void OnBeginDrag(const Engine::PointerData& pointer) override;
    void OnEndDrag(const Engine::PointerData& pointer) override;

protected:
    /// Returns the position of the content at which an item is shown.
    virtual Engine::Vector2 PlaceFor(const Engine::RectTransform& item, bool atOnce) const;

    Engine::Vector2 targetPosition;

private:
    Engine::Routine TellSelected();

    std::vector<Engine::Ref<Engine::RectTransform>> listItemsRects;
    int currentItem = 0;
    bool dragging = false, snapOn = false;
    /// Values for the current movement.
    float finishThreshold = 0, scrollSpeed = 0;
};

/// A vertical list that moves the selected item to the top.
class VerticalScrollViewSelection final : public ScrollViewSelection {
public:
    VerticalScrollViewSelection() {
        horizontal = false;
        vertical = true;
    }
    float ViewPortHeight() const { return Viewport().Height(); }
    float ContentHeight() const { return Content()->Height(); }

protected:
    Engine::Vector2 PlaceFor(const Engine::RectTransform& item, bool atOnce) const override;
};

}  // namespace Stratolance
