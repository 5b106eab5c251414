/*
 * Measures a scrolling list that reuses its cells. Rows is the source of the list: it builds one
 * hidden template row and fills a cell whenever the list asks for an index. The benchmark moves
 * the scroll position, runs a frame and paints the interface, so the cost of new cells, layout and
 * drawing comes together in one number.
 */
#include <benchmark/benchmark.h>

#include "engine/ui/Image.h"
#include "engine/ui/InterfaceTree.h"
#include "engine/ui/RecyclingList.h"
#include "engine/ui/text/Text.h"
#include "engine/world/World.h"

using namespace Engine;

namespace {
class NamedRow : public RecyclingListCell {};
const RegisterComponents<NamedRow> registered;

/// 1,000 rows with a background and two texts each.
class Rows : public IRecyclingListSource {
public:
    explicit Rows(RecyclingList& list) {
        list.SetSource(this);
        Entity& entity = Entity::Create("Row");
        // The template is only a model for the cells, so it is inactive and not shown itself.
        entity.SetActive(false);
        entity.Add<Image>();
        prefab = &entity.Add<NamedRow>();
        RectTransform::Of(Entity::Create("Name", &entity)).Fill(0, 0, 200, 0);
        RectTransform::Of(Entity::Create("Score", &entity)).Dock(Side::Right, {180, 60});
        // Child 0 is the name and child 1 the score, by order of creation. GetCellView relies on
        // these indices.
        entity.Child(0).Add<Text>();
        entity.Child(1).Add<Text>();
        // Must come last, because the list may now ask for cells and GetCellView needs the
        // finished prefab.
        list.Reload();
    }
    int GetNumberOfCells(RecyclingList&) override { return 1000; }
    float GetCellViewSize(RecyclingList&, int) override { return 80; }
    // Sets both texts each time, because a reused cell may still show another row. Index 3 gives
    // "Player 3" and 99979.
    RecyclingListCell* GetCellView(RecyclingList& list, int index, int) override {
        NamedRow& row = list.TakeCell(*prefab);
        row.Owner().Child(0).Get<Text>()->SetText("Player " + std::to_string(index));
        row.Owner().Child(1).Get<Text>()->SetText(std::to_string(100000 - index * 7));
        return &row;
    }

private:
    NamedRow* prefab;
};

/// Measures a frame, including drawing, while the list scrolls. The argument is the scroll speed in units per frame.
void ScrollThousandRows(benchmark::State& state) {
    World world;
    Entity& canvas = Entity::Create("Canvas");
    canvas.Add<Canvas>();
    auto& list = Entity::Create("List", &canvas).Add<RecyclingList>();
    RectTransform::Of(list.Owner()).Fill();
    Rows rows(list);
    float position = 0, step = float(state.range(0));
    size_t vertices = 0;
    for (auto _ : state) {
        // Wraps round at the end of the list. At 7 units a frame a row of 80 lasts about 11
        // frames, while at 90 the list passes more than one row a frame.
        position = step == 0 ? 0 : Repeat(position + step, list.ScrollSize());
        list.SetScrollPosition(position);
        world.RunFrame();
        vertices = InterfaceTree::Of(world).Paint().vertices.size();
    }
    state.counters["vertices"] = double(vertices);
}
BENCHMARK(ScrollThousandRows)->Arg(0)->Arg(7)->Arg(90)->Unit(benchmark::kMicrosecond);
}  // namespace
