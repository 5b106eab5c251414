/*
 * Times the stages of text separately: shaping strings, setting the same strings again, fitting
 * finished layouts to other widths, and drawing them. Texts holds 1,000 strings with colour tags
 * and a layout for each, joined by their index. Set must have run for an index before Draw paints
 * it, so the benchmarks for fitting and drawing call it for all texts before their loops.
 */
#include <benchmark/benchmark.h>

#include "engine/ui/Atlas.h"
#include "engine/ui/BrushMesh.h"
#include "engine/ui/TextPainter.h"
#include "engine/world/World.h"

using namespace Engine;

namespace {
constexpr int Count = 1000;
constexpr Vector2 Area{400, 60};

struct Texts {
    World world{{.content = "content"}};
    Atlas atlas;
    BrushMesh mesh;
    TextFormat format;
    std::vector<std::string> texts;
    // Creates 1,000 layouts, one for each string.
    std::vector<TextLayout> layouts{Count};

    Texts() {
        format.font = Fonts::Current().Find("Inter-Medium");
        format.smallestSize = 16;
        for (int i = 0; i < Count; ++i)
            texts.push_back("Upgrade " + std::to_string(i) + ": <color=#87E7FF>+12%</color>");
    }
    void Set(int i) {
        layouts[size_t(i)].Set(texts[size_t(i)], format);
        layouts[size_t(i)].Fit(Area);
    }
    void Draw(int i) {
        Brush brush({0, 0, Area.x, Area.y}, 1, mesh, atlas, world);
        brush.Draw({0, Area.y}, layouts[size_t(i)]);
    }
};

void ShapeTexts(benchmark::State& state) {
    Texts texts;
    for (int i = 0; i < Count; ++i) texts.Set(i);
    size_t turn = 0;
    for (auto _ : state) {
        // Shifts the strings by one place, so that each layout gets a text other than its last one
        // and cannot keep its result. Layout 0 goes from "Upgrade 0" to "Upgrade 1".
        std::rotate(texts.texts.begin(), texts.texts.begin() + 1, texts.texts.end());
        for (int i = 0; i < Count; ++i) texts.Set(i);
        ++turn;
    }
    state.SetItemsProcessed(state.iterations() * Count);
}
BENCHMARK(ShapeTexts)->Unit(benchmark::kMicrosecond);

void SetUnchangedTexts(benchmark::State& state) {
    Texts texts;
    for (auto _ : state) {
        // The strings stay in place here, so from the second pass on each layout is given the text
        // it already has.
        for (int i = 0; i < Count; ++i) texts.Set(i);
    }
    state.SetItemsProcessed(state.iterations() * Count);
}
BENCHMARK(SetUnchangedTexts)->Unit(benchmark::kMicrosecond);

void FitTextsToOtherWidths(benchmark::State& state) {
    Texts texts;
    for (int i = 0; i < Count; ++i) texts.Set(i);
    float width = 100;
    for (auto _ : state) {
        // The width runs from 100 to 401 and starts again, so the layouts are fitted to a new
        // width in every pass while their text stays the same.
        width = width > 400 ? 100 : width + 1;
        for (TextLayout& layout : texts.layouts) layout.Fit({width, 200});
    }
    state.SetItemsProcessed(state.iterations() * Count);
}
BENCHMARK(FitTextsToOtherWidths)->Unit(benchmark::kMicrosecond);

void DrawTexts(benchmark::State& state) {
    Texts texts;
    for (int i = 0; i < Count; ++i) texts.Set(i);
    for (auto _ : state) {
        // Empties the mesh, which would otherwise gather the quads of all earlier passes.
        texts.mesh.Clear();
        for (int i = 0; i < Count; ++i) texts.Draw(i);
    }
    state.SetItemsProcessed(state.iterations() * Count);
}
BENCHMARK(DrawTexts)->Unit(benchmark::kMicrosecond);
}  // namespace
