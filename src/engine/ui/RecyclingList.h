#pragma once

#include <functional>

#include "engine/ui/ScrollArea.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/Tween.h"

namespace Engine {

class RecyclingList;

/// Base class of the cells, usually rows, that a RecyclingList shows.
class RecyclingListCell : public Component {
public:
    /// Index of the entry that the cell shows; -1 while the cell is unused.
    int DataIndex() const { return dataIndex; }
    RecyclingList* List() const { return list.Get(); }
    /// Called by RecyclingList::RefreshCells when the entry's data has changed.
    virtual void Refresh() {}

private:
    friend class RecyclingList;
    int dataIndex = -1;
    /// Template that the cell is a copy of; null if the source returned a cell of its own.
    Ref<Entity> madeFrom;
    Ref<RecyclingList> list;
};

/// Provides the entries of a RecyclingList.
class IRecyclingListSource {
public:
    virtual ~IRecyclingListSource() = default;
    virtual int GetNumberOfCells(RecyclingList& list) = 0;
    /// Returns the height of an entry, or its width in a horizontal list.
    virtual float GetCellViewSize(RecyclingList& list, int dataIndex) = 0;
    /// Returns a cell that shows the entry. Take it from RecyclingList::TakeCell, or return one of your own.
    /// `cellIndex` is its position among the visible cells.
    virtual RecyclingListCell* GetCellView(RecyclingList& list, int dataIndex, int cellIndex) = 0;
};

/// A scroll area for any number of entries. Only the visible ones have cells, which are reused while scrolling.
class RecyclingList : public ScrollArea {
public:
    /// Call Reload afterwards. The list doesn't own a source that is passed as a plain pointer: the source must outlive
    /// the list, or be replaced before it is destroyed.
    void SetSource(IRecyclingListSource* value);
    void SetSource(std::unique_ptr<IRecyclingListSource> value);
    IRecyclingListSource* Source() const { return source; }
    /// Returns an unused copy of the template, or a new one if there is none. The template itself isn't used as a cell.
    template <class T>
    T& TakeCell(T& prefab) {
        return dynamic_cast<T&>(TakeCellLike(prefab));
    }

    /// Requests all entries from the source again, and scrolls to a position from 0 (beginning) to 1 (end).
    void Reload(float position = 0);
    /// Like Reload, but keeps the scroll position.
    void ReloadInPlace();
    /// Calls Refresh on all visible cells.
    void RefreshCells();
    /// Destroys all unused cells.
    void ClearRecycled();

    /// Scrolls so that a point of the entry lines up with a point of the visible window. cellShare and windowShare are
    /// the positions of these points, from 0 (beginning) to 1 (end). If withSpacing is true, the entry includes half of
    /// the gaps to its neighbours. Jumps at once if there is no ease or `seconds` is 0.
    void JumpTo(int dataIndex, float windowShare = 0, float cellShare = 0, bool withSpacing = true,
                Ease ease = Ease::None, float seconds = 0, std::function<void()> done = {});

    /// Index of the first visible entry; -1 if the list is empty.
    int FirstVisible() const { return first; }
    int LastVisible() const { return first < 0 ? -1 : first + int(cells.size()) - 1; }
    /// Returns null if the entry isn't visible.
    RecyclingListCell* CellAt(int dataIndex) const;
    /// Distance from the beginning of the list, between 0 and ScrollSize().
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
    /// Positions at which the entries begin, and one more for the end of the list.
    std::vector<float> begins;
    /// `cells` are those of the visible entries, from `first` on. `recycled` are unused. `before` is temporary storage
    /// for Populate.
    std::vector<Ref<RecyclingListCell>> cells, before, recycled;
    int first = -1;
    Tween jump;
};

}  // namespace Engine
