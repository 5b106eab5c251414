/*
 * Builds a screen of fifty widgets and times one full cycle on top of a root screen: present, draw
 * a frame, dismiss, draw again. The shared Run helper repeats the cycle and counts its
 * allocations, so a cycle has to end with nothing presented on the root, or the next one would
 * start from a different state.
 */
#include "engine/ui/Control.h"
#include "engine/ui/InterfaceTree.h"
#include "support/Allocations.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/ViewController.h"

using namespace Stratolance;

namespace {
/// A view with fifty widgets, like an average screen.
struct BusyView final : RegularView {
    std::array<Engine::Ref<Engine::Button>, 10> buttons;
    std::array<Engine::Ref<Engine::Text>, 25> texts;
    std::array<Engine::Ref<Engine::Image>, 15> images;

    template <size_t Count, class Widget>
    static void Add(Engine::Fields& fields, const char* kind, std::array<Engine::Ref<Widget>, Count>& widgets) {
        // The names run "aButton", "bButton" and so on. With 25 texts the last one is "yTitle";
        // more than 26 widgets of a kind would run past the letters.
        for (size_t i = 0; i < Count; ++i) fields((char('a' + i) + std::string(kind)).c_str(), widgets[i]);
    }
    void Describe(Engine::Fields& fields) override {
        Add(fields, "Button", buttons);
        Add(fields, "Title", texts);
        Add(fields, "Image", images);
    }
};
struct Screen final : ViewControllerImplementation<BusyView> {};

/// Measures the time from the player's click to the new screen: creating, presenting, drawing and dismissing it.
void OpenAndCloseAScreen(benchmark::State& state) {
    Engine::World world{{.content = "content"}};
    Screen root;
    root.PresentImplementation(false);
    auto draw = [&] {
        world.RunFrame(0.016);
        // DoNotOptimize uses the result, so that the compiler can't drop the painting as unused.
        benchmark::DoNotOptimize(Engine::InterfaceTree::Of(world).Paint().vertices.size());
    };
    Run(state, [&] {
        root.PresentViewController(std::make_unique<Screen>());
        draw();
        root.DismissPresentedViewController();
        draw();
    });
}
BENCHMARK(OpenAndCloseAScreen)->Unit(benchmark::kMicrosecond);
}  // namespace
