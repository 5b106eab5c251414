/*
 * Checks a list that keeps cells only for the entries in view. The fixture is the list's data
 * source as well: the list asks it for the count, sizes and cells, and it takes each cell back
 * from the list. Each cell is labelled with the index it was requested for, so that Visible can
 * compare the label with the entry the list assigns to it. Most expected positions follow from
 * entry heights of 90 and 40 with gaps of 10.
 */
#include "engine/ui/RecyclingList.h"

#include <gtest/gtest.h>

#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Screen.h"
#include "engine/world/World.h"

using namespace Engine;

namespace {
class Row : public RecyclingListCell {
public:
    std::string shown;
    int refreshes = 0;
    void Refresh() override { ++refreshes; }
};
const RegisterComponents<Row> registered;

class RecyclingListTest : public testing::Test, public IRecyclingListSource {
protected:
    RecyclingListTest() {
        Screen::Current().SetSize({1920, 1080});
        // The prefab has no parent, so searches among the list's children don't find it.
        Entity& prefabEntity = Entity::Create("Row");
        prefabEntity.Add<Image>();
        prefab = &prefabEntity.Add<Row>();
        prefabEntity.SetActive(false);
        RectTransform::Of(list->Owner()).Dock(Side::Center, {400, 500});
        list->spacing = 10;
        // The source is set last, when the prefab and the spacing that a reload needs are ready.
        list->SetSource(this);
    }

    int GetNumberOfCells(RecyclingList&) override { return count; }
    float GetCellViewSize(RecyclingList&, int index) override { return index % 2 == 0 ? 90 : 40; }
    RecyclingListCell* GetCellView(RecyclingList&, int index, int) override {
        // Counts requests for cells, not new cells: a reused cell counts too. Rows counts the
        // cells that exist.
        ++made;
        Row& row = list->TakeCell(*prefab);
        row.shown = std::to_string(index);
        return &row;
    }
    /// Returns the indices of the entries that have visible cells. Also checks that each cell shows its own entry.
    std::string Visible() const {
        std::string all;
        for (Row* row : list->Owner().GetAllInChildren<Row>()) {
            EXPECT_EQ(row->shown, std::to_string(row->DataIndex()));
            EXPECT_EQ(list->CellAt(row->DataIndex()), row);
        }
        // FirstVisible is -1 for an empty list, which ends the loop at once and leaves the text
        // empty.
        for (int i = list->FirstVisible(); i >= 0 && i <= list->LastVisible(); ++i) {
            all += static_cast<Row*>(list->CellAt(i))->shown + " ";
        }
        return all;
    }
    size_t Rows() const { return list->Owner().GetAllInChildren<Row>(true).size(); }

    // The members below are created in this world, so it has to be declared before them.
    World world;
    Entity& canvas = Entity::Create("Canvas");
    Canvas& surface = canvas.Add<Canvas>();
    RecyclingList* list = &Entity::Create("List", &canvas).Add<RecyclingList>();
    Row* prefab;
    int count = 1000, made = 0;
};
}  // namespace

TEST_F(RecyclingListTest, CreatesCellsOnlyForVisibleEntries) {
    list->Reload();
    // Entry 6 spans 450 to 540 and is cut by the lower edge at 500.
    EXPECT_EQ(Visible(), "0 1 2 3 4 5 6 ");  // Two entries together are 150 units high.
    EXPECT_FLOAT_EQ(list->Content()->Height(), 500 * 150 - 10);
    // The last step reaches 7960, so more than a hundred entries pass by while at most nine cells
    // may exist.
    for (int step = 0; step < 200; ++step) {
        list->SetScrollPosition(float(step) * 40);
        Visible();
    }
    EXPECT_LE(Rows(), 9u);
    list->SetScrollPosition(145);
    // Entry 1 ends at 140, before the upper edge at 145. Entry 8 starts at 600, before the lower
    // edge at 645.
    EXPECT_EQ(Visible(), "2 3 4 5 6 7 8 ");  // Of entry 1, only the gap below it would be visible.
    auto corners = RectTransform::Of(list->CellAt(2)->Owner()).WorldCorners();
    // The list's upper edge is at 540 + 250 = 790, and entry 2 starts at 150, 5 units below the
    // scroll position.
    EXPECT_FLOAT_EQ(corners[1].y, 540 + 250 - 5);
    EXPECT_FLOAT_EQ(corners[2].x - corners[0].x, 400);
    list->Reload(1);
    EXPECT_EQ(list->LastVisible(), 999);
    count = 0;
    list->Reload();
    EXPECT_EQ(Visible(), "");
    EXPECT_EQ(list->FirstVisible(), -1);
    list->ClearRecycled();
    world.RunFrame();
    EXPECT_EQ(Rows(), 0u);
}

TEST_F(RecyclingListTest, KeepsItsPositionAndCellsOnReload) {
    list->Reload();
    list->SetScrollPosition(3000);
    count = 1200;
    list->ReloadInPlace();
    EXPECT_FLOAT_EQ(list->ScrollPosition(), 3000);
    int before = made;
    world.RunFrame();
    // Entry 40 starts at exactly 3000, and entry 46 crosses the lower edge before and after this
    // step. No entry comes into view, so no cell may be requested.
    list->SetScrollPosition(3001);
    EXPECT_EQ(made, before);
    list->RefreshCells();
    EXPECT_EQ(static_cast<Row*>(list->CellAt(list->FirstVisible()))->refreshes, 1);
    // Two entries are 140 units high and fit into the 500 of the list, so the old position can't
    // be kept.
    count = 2;
    list->ReloadInPlace();
    EXPECT_FLOAT_EQ(list->ScrollPosition(), 0);
}

TEST_F(RecyclingListTest, ScrollsToEntries) {
    list->Reload();
    list->JumpTo(100);
    // Entry 100 starts at 7500. By default, the list stops in the middle of the gap above it.
    EXPECT_FLOAT_EQ(list->ScrollPosition(), 50 * 150 - 5);
    list->JumpTo(100, 1, 1, false);
    // The entry's lower edge, at 7590, meets the list's lower edge, without any part of the gap.
    EXPECT_FLOAT_EQ(list->ScrollPosition(), 50 * 150 + 90 - 500);
    list->JumpTo(5000, 0.5f, 0.5f);
    EXPECT_FLOAT_EQ(list->ScrollPosition(), list->ScrollSize());

    bool done = false;
    list->JumpTo(0, 0, 0, true, Ease::InOutSine, 0.5f, [&] { done = true; });
    world.RunFor(0.25);
    EXPECT_TRUE(list->IsTweening());
    EXPECT_TRUE(list->IsScrolling());
    Visible();
    world.RunFor(0.4);
    EXPECT_TRUE(done);
    EXPECT_EQ(list->FirstVisible(), 0);
}

TEST_F(RecyclingListTest, FollowsTheFinger) {
    list->Reload();
    auto& input = InterfaceInput::Current();
    world.RunFrame();
    input.Push(PointerEvent{PointerEvent::Kind::Down, {960, 400}});
    for (int i = 1; i <= 10; ++i) input.Push(PointerEvent{PointerEvent::Kind::Move, {960, 400 + float(i) * 30}});
    world.RunFrame();
    EXPECT_NEAR(list->ScrollPosition(), 300, 31);
    // Entry 3 ends at 290, so the list has moved a little less than the 300 units of the finger.
    EXPECT_EQ(list->FirstVisible(), 3);
    input.Push(PointerEvent{PointerEvent::Kind::Up, {960, 700}});
    world.RunFor(0.1);
    // The list moves on after the finger has left.
    EXPECT_GT(list->ScrollPosition(), 300);
    EXPECT_FALSE(Visible().empty());
}
