#pragma once

#include <functional>

#include "engine/ui/ScrollArea.h"
#include "engine/ui/Sprite.h"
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
    Ref<Entity> madeFrom;
    Ref<RecyclingList> list;
};

/// What a list shows. Cells come from RecyclingList::TakeCell, or are ready-made, and are set up for their entry.
class IRecyclingListSource {
public:
    virtual ~IRecyclingListSource() = default;
    virtual int GetNumberOfCells(RecyclingList& list) = 0;
    /// Height of an entry, or its width in a horizontal list.
    virtual float GetCellViewSize(RecyclingList& list, int dataIndex) = 0;
    /// cellIndex counts the cells that exist.
    virtual RecyclingListCell* GetCellView(RecyclingList& list, int dataIndex, int cellIndex) = 0;
};

/// A scroll area for any number of entries, of which only the visible ones exist.
class RecyclingList : public ScrollArea {
public:
    /// One that others own must outlive the list or be replaced in time. Reload afterwards.
    void SetSource(IRecyclingListSource* value);
    void SetSource(std::unique_ptr<IRecyclingListSource> value);
    IRecyclingListSource* Source() const { return source; }
    /// A copy of the template, which itself stays where it is. Used ones are taken before new ones are made.
    template <class T>
    T& TakeCell(T& prefab) {
        return dynamic_cast<T&>(TakeCellLike(prefab));
    }

    /// Asks the source for everything anew and stands at a share of the way: 0 is the beginning, 1 the end.
    void Reload(float position = 0);
    void ReloadInPlace();
    /// Calls Refresh of the cells that exist.
    void RefreshCells();
    /// Destroys the cells that wait for an entry.
    void ClearRecycled();

    /// Scrolls until a share of the entry (0 its beginning, 1 its end) stands at a share of the window. With spacing,
    /// the entry reaches half way to its neighbours.
    void JumpTo(int dataIndex, float windowShare = 0, float cellShare = 0, bool withSpacing = true,
                Ease ease = Ease::None, float seconds = 0, std::function<void()> done = {});

    /// -1 when there is none.
    int FirstVisible() const { return first; }
    int LastVisible() const { return first < 0 ? -1 : first + int(cells.size()) - 1; }
    /// Null for an entry out of sight.
    RecyclingListCell* CellAt(int dataIndex) const;
    /// How far the list was scrolled from its beginning, and how far it can be.
    float ScrollPosition() const;
    void SetScrollPosition(float value);
    float ScrollSize() const;
    bool IsScrolling() const { return Dragging() || IsTweening() || Velocity() != Vector2(); }
    bool IsTweening() const { return jump.IsActive(); }

    float spacing = 8;
    Edges padding;

    void Describe(Fields& fields) override;
    void OnLateFrame() override;
    void OnTouched(const PointerData& pointer) override;

private:
    RecyclingListCell& TakeCellLike(RecyclingListCell& prefab);
    float WindowSize() const;
    void Measure();
    void Populate();
    void Recycle(RecyclingListCell& cell);
    void Place(RecyclingListCell& cell, int dataIndex);

    IRecyclingListSource* source = nullptr;
    std::unique_ptr<IRecyclingListSource> ownSource;
    /// Where each entry begins; the last value is where one more would.
    std::vector<float> begins;
    /// Those of the visible entries, from the first on.
    std::vector<Ref<RecyclingListCell>> cells, before, recycled;
    int first = -1;
    Tween jump;
};

}  // namespace Engine
