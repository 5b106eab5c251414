/*
 * Measures frames of a full screen of widgets, from building it to changing a little or
 * everything. Screenful builds the canvas and draws it once, so that the benchmarks after
 * BuildScreen start with a finished layout. Each of these then makes its one kind of change and
 * calls Draw, which runs a frame and paints the tree. Comparing them with UnchangedScreen shows
 * what the change itself costs.
 */
#include "support/Allocations.h"

#include "engine/ui/Control.h"
#include "engine/ui/InterfaceTree.h"
#include "engine/ui/Layout.h"
#include "engine/world/World.h"

using namespace Engine;

namespace {
/// 300 widgets in rows of ten: buttons, toggles, sliders and texts.
struct Screenful {
    // The members are built in this order: the canvas needs a world to be created in, and the
    // group needs the canvas.
    World world{{.content = "content"}};
    Entity& canvas = Entity::Create("Canvas");
    CanvasGroup& group = canvas.Add<CanvasGroup>();
    // Ends up as the last text created, which is cell 7 of the last row.
    Text* text = nullptr;

    Screenful() {
        canvas.Add<Canvas>();
        auto& column = canvas.Add<VerticalLayout>();
        column.expandWidth = true;
        for (int r = 0; r < 30; ++r) {
            Entity& row = Entity::Create("Row", &canvas);
            auto& layout = row.Add<HorizontalLayout>();
            layout.spacing = 8;
            layout.expandWidth = true;
            // Each row gets three buttons, three toggles, two sliders and two texts.
            for (int i = 0; i < 10; ++i) {
                Entity& cell = Entity::Create("Cell", &row);
                if (i % 4 == 0)
                    cell.Add<Button>().SetCaption("Button " + std::to_string(i));
                else if (i % 4 == 1)
                    cell.Add<Toggle>().SetCaption("Toggle");
                else if (i % 4 == 2)
                    cell.Add<Slider>().SetValue(0.5f);
                else
                    (text = &cell.Add<Text>())->SetText("Some words");
            }
        }
        Draw();
    }
    size_t Draw() {
        world.RunFrame();
        return InterfaceTree::Of(world).Paint().vertices.size();
    }
};

void BuildScreen(benchmark::State& state) {
    // The screen is destroyed at the end of each pass, so the time covers building, the first draw
    // and tearing down.
    for (auto _ : state) Screenful screen;
}
BENCHMARK(BuildScreen)->Unit(benchmark::kMillisecond);

void UnchangedScreen(benchmark::State& state) {
    Screenful screen;
    Run(state, [&] { benchmark::DoNotOptimize(screen.Draw()); });
}
BENCHMARK(UnchangedScreen)->Unit(benchmark::kMicrosecond);

/// Measures a frame in which one counter changes, so that its row and column are laid out again.
void OneTextChanges(benchmark::State& state) {
    Screenful screen;
    int count = 0;
    Run(state, [&] {
        screen.text->SetText(std::to_string(++count));
        benchmark::DoNotOptimize(screen.Draw());
    });
}
BENCHMARK(OneTextChanges)->Unit(benchmark::kMicrosecond);

void WholeScreenFades(benchmark::State& state) {
    Screenful screen;
    float alpha = 0.1f;
    size_t vertices = 0;
    Run(state, [&] {
        // Stores the new alpha and passes it on in one step. It climbs by 0.01 from 0.1 to just
        // over 0.9 and then starts again, so it differs in every frame.
        screen.group.SetAlpha(alpha = alpha > 0.9f ? 0.1f : alpha + 0.01f);
        vertices = screen.Draw();
    });
    state.counters["vertices"] = double(vertices);
    state.counters["draws"] = double(InterfaceTree::Of(screen.world).Paint().commands.size());
}
BENCHMARK(WholeScreenFades)->Unit(benchmark::kMicrosecond);

void WholeScreenIsLaidOut(benchmark::State& state) {
    Screenful screen;
    float width = 8;
    Run(state, [&] {
        auto& column = *screen.canvas.Get<VerticalLayout>();
        // The padding runs from 8 to 201 and back to 8, one unit a frame, so no frame can keep the
        // widths of the one before.
        column.padding.right = width = width > 200 ? 8 : width + 1;
        // The padding is written directly into the layout, so the layout has to be told that it
        // changed.
        column.Changed();
        benchmark::DoNotOptimize(screen.Draw());
    });
}
BENCHMARK(WholeScreenIsLaidOut)->Unit(benchmark::kMicrosecond);
}  // namespace
