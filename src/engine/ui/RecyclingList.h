#pragma once

#include <functional>

#include "engine/ui/ScrollArea.h"
#include "engine/ui/Tween.h"

namespace Engine {

class RecyclingList;

/// Base of the rows of a RecyclingList.
class RecyclingListCell : public Component {
public:
    /// Which entry it shows; -1 while it waits for one.
    int DataIndex() const { return dataIndex; }
    RecyclingList* List() const { return list.Get(); }
    /// Called by RecyclingList::RefreshCells: the entry's data has changed.
    virtual void Refresh() {}

private:
    friend class RecyclingList;
    int dataIndex = -1;
    const Entity* madeFrom = nullptr;
    Ref<RecyclingList> list;
};

/// What a list shows. Cells come from RecyclingList::TakeCell and are set up for their entry.
class IRecyclingListSource {
public:
    virtual ~IRecyclingListSource() = default;
    virtual int GetNumberOfCells(RecyclingList& list) = 0;
    /// Height of an entry, or its width in a horizontal list.
    virtual float GetCellViewSize(RecyclingList& list, int dataIndex) = 0;
    virtual RecyclingListCell* GetCellView(RecyclingList& list, int dataIndex, int cellIndex) = 0;
};

/// A scroll area for any number of entries of which only the visible ones exist.
class RecyclingList : public ScrollArea {
public:
    /// Not owned. Reload afterwards.
    void SetSource(IRecyclingListSource* value) { source = value; }
    IRecyclingListSource* Source() const { return source; }
    /// A copy of the template, new or used before, which stays where it is.
    RecyclingListCell* TakeCell(RecyclingListCell& prefab);

    /// Asks the source for everything anew and stands at a share of the whole length: 0 is the beginning.
    void Reload(float position = 0);
    void ReloadInPlace();
    /// Calls Refresh of the cells that exist.
    void RefreshCells();
    void ClearRecycled();

    enum class Direction : uint8_t { Closest, Up, Down };
    /// Scrolls so that a share of the entry (0 its beginning, 1 its end) stands at that share of the viewport.
    void JumpTo(int dataIndex, float listOffset = 0, float cellOffset = 0, bool withSpacing = true,
                Ease ease = Ease::None, float seconds = 0, std::function<void()> done = {});

    int FirstVisible() const { return first; }
    int LastVisible() const { return last; }
    RecyclingListCell* CellAt(int dataIndex) const;
    /// Distance of the beginning from the viewport's beginning.
    float ScrollPosition() const;
    void SetScrollPosition(float value);
    float ScrollSize() const;
    bool IsScrolling() const { return Dragging() || Length(Velocity()) > 1; }
    bool IsTweening() const { return jump.IsActive(); }

    float spacing = 8;
    Edges padding;

    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnLateFrame() override;
    void OnDisable() override;

private:
    float CellBegin(int dataIndex) const;
    float CellEnd(int dataIndex) const;
    void Populate();
    void Recycle(RecyclingListCell& cell);
    void Place(RecyclingListCell& cell, int dataIndex);

    IRecyclingListSource* source = nullptr;
    /// Where each entry ends, spacing included.
    std::vector<float> ends;
    std::vector<Ref<RecyclingListCell>> active, recycled;
    int first = -1, last = -1;
    Tween jump;
};

}  // namespace Engine
