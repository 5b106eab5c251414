#pragma once

#include <vector>

#include "engine/ui/ScrollArea.h"

namespace Stratolance {

/// A strip of items of which one is the current one, such as the aircraft of the store. It brings the current item to
/// the middle of the window. Items go below Content, which lays them out side by side.
class ScrollViewSelection : public Engine::ScrollArea {
public:
    /// With the current item, one frame after the strip jumped to it.
    Engine::Event<int> ItemSelected;

    float finishThresholdOnClick = 50, finishThresholdOnDrag = 20;
    /// Units per second.
    float scrollSpeedOnClick = 1500, scrollSpeedOnDrag = 800;
    /// Goes back to the current item when the player lets go. Off, so that long strips can be browsed.
    bool returnsAfterDrag = false;

    ScrollViewSelection() {
        horizontal = true;
        vertical = false;
    }

    /// Shows the item at once. If the strip had a current item that the new list lacks, it begins with the first.
    void SetUp(const std::vector<Engine::RectTransform*>& rects, int item);
    /// Scrolls to an item that the player tapped.
    void SelectedOnClick(int item);
    /// Scrolls back to the current item.
    void SelectedOnDrag();
    void DragStarted();
    void DragReleased();

    /// Jumps to an item, or scrolls to it.
    void SnapTo(const Engine::RectTransform& target);
    void ScrollTo(const Engine::RectTransform& target);

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnDisable() override;
    void OnFrame() override;
    void OnBeginDrag(const Engine::PointerData& pointer) override;
    void OnEndDrag(const Engine::PointerData& pointer) override;

protected:
    /// Where the content has to stand to show an item.
    virtual Engine::Vector2 PlaceFor(const Engine::RectTransform& item, bool atOnce) const;

    Engine::Vector2 targetPosition;

private:
    Engine::Routine TellSelected();

    std::vector<Engine::Ref<Engine::RectTransform>> listItemsRects;
    int currentItem = 0;
    bool dragging = false, snapOn = false;
    /// Of the present movement.
    float finishThreshold = 0, scrollSpeed = 0;
};

/// One that runs from top to bottom and brings the current item to the top of the window.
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
