/*
 * Times shaping, fitting and painting of text on two fixtures: one drives 1,000 layouts directly,
 * the other paints a canvas of text components. Each fixture does its first setup before the
 * measured part starts. Shaping and drawing are both measured with and without a change, so the
 * gap between the two results shows what unchanged text saves.
 */
#include <charconv>

#include "engine/ui/InterfaceTree.h"
#include "engine/ui/text/Text.h"
#include "engine/world/World.h"
#include "support/Allocations.h"

using namespace Engine;

namespace {
constexpr int Count = 1000;
constexpr Vector2 Area{400, 60};

std::string Label(int i) {
    return "Upgrade " + std::to_string(i) + ": <color=#87E7FF>+12%</color>";
}

struct Layouts {
    // Members are initialised in this order, so the world exists when the font is looked up and is
    // destroyed after the layouts.
    World world{{.content = "content"}};
    TextFormat format{.font = Fonts::Current().Find("Inter-Medium"), .smallestSize = 16};
    std::vector<std::string> texts;
    std::vector<TextLayout> layouts{Count};

    Layouts() {
        for (int i = 0; i < Count; ++i) texts.push_back(Label(i));
        Set(0);
    }
    // Shifts the texts by the given offset: with 1, layout 0 gets text 1 and layout 999 wraps
    // round to text 0. Raising the offset by one therefore gives each layout a different text.
    void Set(int first) {
        for (int i = 0; i < Count; ++i) {
            layouts[size_t(i)].Set(texts[size_t((first + i) % Count)], format);
            layouts[size_t(i)].Fit(Area);
        }
    }
};

/// Measures the shaping of 1,000 short texts that all differ from those of the round before.
void ShapeTexts(benchmark::State& state) {
    Layouts texts;
    int first = 0;
    Run(state, [&] { texts.Set(++first); });
}
BENCHMARK(ShapeTexts)->Unit(benchmark::kMicrosecond);

// The constructor has already set offset 0, so each layout receives the text, format and area it
// already has.
void SetUnchangedTexts(benchmark::State& state) {
    Layouts texts;
    Run(state, [&] { texts.Set(0); });
}
BENCHMARK(SetUnchangedTexts)->Unit(benchmark::kMicrosecond);

void FitTextsToOtherWidths(benchmark::State& state) {
    Layouts texts;
    int round = 0;
    Run(state, [&] {
        // Widths run from 100 to 399: round 1 gives 101, round 299 gives 399 and round 300 gives
        // 100. Two rounds in a row never share a width.
        float width = 100 + float(++round % 300);
        for (TextLayout& layout : texts.layouts) layout.Fit({width, 200});
    });
}
BENCHMARK(FitTextsToOtherWidths)->Unit(benchmark::kMicrosecond);

/// A screen full of labels.
struct Labels {
    World world{{.content = "content"}};
    std::vector<Text*> texts;

    explicit Labels(int count) {
        Entity& canvas = Entity::Create("Canvas");
        canvas.Add<Canvas>();
        for (int i = 0; i < count; ++i) {
            texts.push_back(&Entity::Create("Label", &canvas).Add<Text>());
            texts.back()->GetRect().SetSize(Area);
            texts.back()->SetText(Label(i));
        }
    }
    void Paint() { benchmark::DoNotOptimize(InterfaceTree::Of(world).Paint().vertices.data()); }
};

void DrawTexts(benchmark::State& state) {
    Labels labels(Count);
    Run(state, [&] {
        for (Text* text : labels.texts) text->Redraw();
        labels.Paint();
    });
}
BENCHMARK(DrawTexts)->Unit(benchmark::kMicrosecond);

void DrawUnchangedTexts(benchmark::State& state) {
    Labels labels(Count);
    Run(state, [&] { labels.Paint(); });
}
BENCHMARK(DrawUnchangedTexts)->Unit(benchmark::kMicrosecond);

/// Measures a clock or counter whose text is set in every frame.
void ChangeNumber(benchmark::State& state) {
    Labels labels(1);
    int number = 0;
    char digits[16];
    Run(state, [&] {
        // The value stays below 100,000, so five digits at most go into the buffer and the error
        // code needs no check. No terminating null is written, hence the string built from two
        // pointers.
        auto end = std::to_chars(digits, digits + sizeof digits, ++number % 100000).ptr;
        labels.texts[0]->SetText(std::string(digits, end));
        labels.Paint();
    });
}
BENCHMARK(ChangeNumber)->Unit(benchmark::kMicrosecond);
}  // namespace
