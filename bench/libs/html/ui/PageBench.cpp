/*
 * Times the layout, first display and scrolling of a page view in a world with a 1280 by 720
 * screen. The fixture loads the page and runs a few frames before it is used, so relayout and
 * scrolling start from a page that is already on display.
 */
#include <benchmark/benchmark.h>

#include "engine/ui/Canvas.h"
#include "engine/ui/InterfaceTree.h"
#include "engine/ui/Screen.h"
#include "engine/world/World.h"
#include "libs/html/NewsPage.h"
#include "libs/html/ui/PageView.h"

namespace {

/// A page of 100 KB on a screen.
struct ShownPage {
    ShownPage() {
        Engine::Screen::Of(world).SetSize({1280, 720});
        Engine::Entity& canvas = Engine::Entity::Create("Canvas");
        canvas.Add<Engine::Canvas>();
        view = &Html::PageView::Create(canvas);
        view->Container().SetHtml(NewsPage(100'000));
        view->Container().RequestRefresh(true);
        for (int i = 0; i < 3; ++i) world.RunFrame(0.02);
    }

    Engine::World world{{.content = "content"}};
    Html::PageView* view = nullptr;
};

void LayOutPage(benchmark::State& state) {
    ShownPage page;
    for (auto _ : state) page.view->Container().PerformLayout();
    state.counters["height"] = page.view->Container().ActualSize().height;
}
BENCHMARK(LayOutPage)->Unit(benchmark::kMillisecond);

/// Measures the first display of a page, for which no glyph has been measured yet.
void ShowNewPage(benchmark::State& state) {
    const std::string text = NewsPage(100'000);
    // Only the layout is timed. Making the world, setting the HTML and destroying the page all
    // happen while the clock is paused.
    for (auto _ : state) {
        state.PauseTiming();
        auto page = std::make_unique<ShownPage>();
        page->view->Container().SetHtml(text);
        state.ResumeTiming();
        page->view->Container().PerformLayout();
        state.PauseTiming();
        page.reset();
        state.ResumeTiming();
    }
}
BENCHMARK(ShowNewPage)->Unit(benchmark::kMillisecond);

/// Measures a frame in which the page scrolls.
void ScrollPage(benchmark::State& state) {
    ShownPage page;
    Engine::RectTransform& content = *page.view->Area().Content();
    float place = 0;
    for (auto _ : state) {
        // Moves 40 units per frame. At 20,000 it still takes one more step, to 20,040, and then
        // starts again at 0.
        place = place > 20'000 ? 0 : place + 40;
        content.SetAnchoredPosition({0, place});
        // The frame and the painting are both part of the measured time.
        page.world.RunFrame(0.02);
        benchmark::DoNotOptimize(Engine::InterfaceTree::Of(page.world).Paint().vertices.size());
    }
}
BENCHMARK(ScrollPage)->Unit(benchmark::kMillisecond);

}  // namespace
