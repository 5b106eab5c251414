/*
 * Shows a scrolling list while keeping cells only for the entries in the window. Measure asks the
 * source for all sizes and stores in `begins` where the entries start. Populate compares that
 * table with the scroll position, recycles the cells that left the window and requests the missing
 * ones. It runs after SetScrollPosition and in each late frame once `begins` is filled. Count and
 * sizes stay as they were at the last Reload until the next one.
 */
#include "engine/ui/RecyclingList.h"

#include "engine/ui/Layout.h"
#include "engine/ui/text/ContentText.h"
#include "engine/world/World.h"

namespace Engine {
namespace {
const RegisterComponents<RecyclingList> registered;

/// Returns true if the entries are arranged from right to left.
bool IsMirrored(const RecyclingList& list) {
    return !list.vertical && ReadsFromRight(list.GetWorld());
}
}  // namespace

void RecyclingList::SetSource(IRecyclingListSource* value) {
    source = value;
    ownSource.reset();
}
void RecyclingList::SetSource(std::unique_ptr<IRecyclingListSource> value) {
    source = value.get();
    ownSource = std::move(value);
}

// Places

float RecyclingList::WindowSize() const {
    Vector2 window = Viewport().Size();
    return vertical ? window.y : window.x;
}

float RecyclingList::ScrollPosition() const {
    if (!Content()) return 0;
    Vector2 position = Content()->AnchoredPosition();
    // Scrolling towards the end moves the content up, so y grows, or to the left, so x falls. In a
    // mirrored list it moves to the right.
    return vertical ? position.y : IsMirrored(*this) ? position.x : -position.x;
}

float RecyclingList::ScrollSize() const {
    if (!Content()) return 0;
    Vector2 size = Content()->Size();
    return std::max(0.0f, (vertical ? size.y : size.x) - WindowSize());
}

void RecyclingList::SetScrollPosition(float value) {
    if (!Content()) return;
    Vector2 position = Content()->AnchoredPosition();
    (vertical ? position.y : position.x) = vertical || IsMirrored(*this) ? value : -value;
    Content()->SetAnchoredPosition(position);
    StopMovement();
    Populate();
}

void RecyclingList::JumpTo(int dataIndex, float windowShare, float cellShare, bool withSpacing, Ease ease,
                           float seconds, std::function<void()> done) {
    jump.Kill();
    // `begins` has one element more than there are entries, so fewer than two means an empty list.
    // `done` isn't called then.
    if (begins.size() < 2) return;
    size_t index = size_t(Clamp(dataIndex, 0, int(begins.size()) - 2));
    float margin = withSpacing ? spacing / 2 : 0;
    float low = begins[index] - margin, high = begins[index + 1] - spacing + margin;
    // With padding 10, spacing 8, a window of 40 and entries of 50 and 30, `begins` is {10, 68,
    // 106}. Entry 1 with its half gaps spans 64 to 102. Both shares at 0.5 give 83 - 20 = 63,
    // within the limit of 108 - 40 = 68.
    float target = Clamp(LerpUnclamped(low, high, cellShare) - windowShare * WindowSize(), 0.0f, ScrollSize());
    if (ease == Ease::None || seconds <= 0) {
        SetScrollPosition(target);
        if (done) done();
        return;
    }
    jump = Animate(
        *this, [this] { return ScrollPosition(); }, [this](float value) { SetScrollPosition(value); }, target, seconds);
    jump.SetEase(ease);
    if (done) jump.OnComplete(std::move(done));
}

void RecyclingList::OnTouched(const PointerData& pointer) {
    jump.Kill();
    ScrollArea::OnTouched(pointer);
}

// Entries

void RecyclingList::Measure() {
    MakeParts();
    if (IsMirrored(*this) && Content()->Pivot().x == 0) Content()->Mirror();
    LayOutNow(Owner());
    int count = source ? source->GetNumberOfCells(*this) : 0;
    begins.clear();
    float place = vertical ? padding.top : padding.left;
    for (int i = 0; i < count; ++i) {
        begins.push_back(place);
        place += source->GetCellViewSize(*this, i) + spacing;
    }
    begins.push_back(place);
    // The loop adds a gap after the last entry as well, which doesn't count towards the length.
    float length = place - (count > 0 ? spacing : 0) + (vertical ? padding.bottom : padding.right);
    if (vertical)
        Content()->SetHeight(length);
    else
        Content()->SetWidth(length);
}

void RecyclingList::Reload(float position) {
    jump.Kill();
    for (auto& cell : cells) {
        if (cell) Recycle(*cell);
    }
    cells.clear();
    // Without an old range, Populate can't return early and requests every visible cell anew.
    first = -1;
    Measure();
    SetScrollPosition(Clamp01(position) * ScrollSize());
}

void RecyclingList::ReloadInPlace() {
    // Read first, because Reload scrolls to the beginning. If the list has become shorter, it
    // stops at its new end.
    float position = ScrollPosition();
    Reload();
    SetScrollPosition(std::min(position, ScrollSize()));
}

void RecyclingList::RefreshCells() {
    for (size_t i = 0; i < cells.size(); ++i) {
        if (cells[i]) cells[i]->Refresh();
    }
}

void RecyclingList::ClearRecycled() {
    for (auto& cell : recycled) {
        if (cell) cell->Owner().Destroy();
    }
    recycled.clear();
}

RecyclingListCell* RecyclingList::CellAt(int dataIndex) const {
    int place = dataIndex - first;
    return first < 0 || place < 0 || place >= int(cells.size()) ? nullptr : cells[size_t(place)].Get();
}

RecyclingListCell& RecyclingList::TakeCellLike(RecyclingListCell& prefab) {
    for (size_t i = recycled.size(); i-- > 0;) {
        if (!recycled[i] || recycled[i]->madeFrom != &prefab.Owner()) continue;
        Ref<RecyclingListCell> cell = std::move(recycled[i]);
        recycled.erase(recycled.begin() + ptrdiff_t(i));
        return *cell;
    }
    auto& cell = *prefab.Owner().Clone(&Content()->Owner()).Get<RecyclingListCell>();
    cell.madeFrom = &prefab.Owner();
    return cell;
}

// Only copies of a template are kept for reuse. A cell of the source's own is just deactivated,
// and the source must return it again when needed.
void RecyclingList::Recycle(RecyclingListCell& cell) {
    cell.dataIndex = -1;
    cell.Owner().SetActive(false);
    if (cell.madeFrom) recycled.push_back(&cell);
}

void RecyclingList::Place(RecyclingListCell& cell, int dataIndex) {
    // Set only after GetCellView has returned, so the source must go by its `dataIndex` argument,
    // not by the cell's DataIndex().
    cell.dataIndex = dataIndex;
    cell.list = this;
    Entity& entity = cell.Owner();
    if (entity.Parent() != &Content()->Owner()) entity.SetParent(&Content()->Owner(), false);
    RectTransform& rect = RectTransform::Of(entity);
    float begin = begins[size_t(dataIndex)], size = begins[size_t(dataIndex) + 1] - spacing - begin;
    // Pivot, anchors, size and position are all set again, so nothing remains of a reused cell's
    // earlier place.
    rect.SetPivot({0, 1});
    if (vertical) {
        rect.SetAnchors({0, 1}, {1, 1});
        rect.SetSizeDelta({-padding.Horizontal(), size});
        rect.SetAnchoredPosition({padding.left, -begin});
    } else {
        rect.SetAnchors({0, 0}, {0, 1});
        rect.SetSizeDelta({size, -padding.Vertical()});
        rect.SetAnchoredPosition({begin, -padding.top});
        if (IsMirrored(*this)) rect.Mirror();
    }
    entity.SetActive(true);
}

/// Creates or reuses cells for all visible entries, and recycles all others.
void RecyclingList::Populate() {
    int count = int(begins.size()) - 1;
    float low = ScrollPosition(), high = low + WindowSize();
    int from = 0, to = -1;
    if (count > 0) {
        // An entry is visible if it ends after the window's beginning and begins before its end.
        auto end = begins.end() - 1;
        // An entry ends at begins[i + 1] - spacing, hence low + spacing. With `begins` {10, 68,
        // 106}, spacing 8 and a window from 60 to 100, entry 0 ends at 60 and is left out: `from`
        // and `to` are both 1.
        from = int(std::upper_bound(begins.begin() + 1, begins.end(), low + spacing) - begins.begin()) - 1;
        to = int(std::lower_bound(begins.begin(), end, high) - begins.begin()) - 1;
    }
    if (from > to) from = to + 1;
    int oldFirst = first, oldLast = LastVisible();
    if (from <= to && from == oldFirst && to == oldLast) return;

    before.swap(cells);
    for (int i = oldFirst; oldFirst >= 0 && i <= oldLast; ++i) {
        auto& cell = before[size_t(i - oldFirst)];
        // Recycling comes before the requests below, so that TakeCell can hand out these cells
        // again in the same pass.
        if (cell && (i < from || i > to)) Recycle(*std::exchange(cell, nullptr));
    }
    cells.clear();
    first = from <= to ? from : -1;
    for (int i = from; i <= to; ++i) {
        RecyclingListCell* cell = nullptr;
        if (oldFirst >= 0 && i >= oldFirst && i <= oldLast) cell = before[size_t(i - oldFirst)].Get();
        if (!cell && source) {
            cell = source->GetCellView(*this, i, i - from);
            if (cell) Place(*cell, i);
        }
        // Null is stored, too: CellAt expects entry i at index i - first.
        cells.emplace_back(cell);
    }
    before.clear();
}

void RecyclingList::OnLateFrame() {
    ScrollArea::OnLateFrame();
    // Drags and momentum move the content without SetScrollPosition, so the base class goes first
    // and the cells follow in the same frame.
    if (!begins.empty()) Populate();
}

void RecyclingList::Describe(Fields& fields) {
    ScrollArea::Describe(fields);
    fields("spacing", spacing)("padding", padding);
}

}  // namespace Engine
