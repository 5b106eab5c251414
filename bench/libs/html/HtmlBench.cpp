#include <benchmark/benchmark.h>

#include "libs/html/NewsPage.h"
#include "libs/html/boxes/CssBox.h"
#include "libs/html/css/CssDefaults.h"
#include "libs/html/parsing/DomParser.h"

namespace {

void ReadPage(benchmark::State& state) {
    const Html::CssParser parser(nullptr, {2340, 1080});
    const auto defaults =
        std::make_shared<const Html::CssData>(parser.ParseStyleSheet(Html::CssDefaults::DefaultStyleSheet, false));
    const std::string page = NewsPage(size_t(state.range(0)));
    for (auto _ : state) {
        std::shared_ptr<const Html::CssData> styles = defaults;
        benchmark::DoNotOptimize(Html::DomParser(parser).GenerateCssTree(page, styles, "landscape"));
    }
    state.SetBytesProcessed(state.iterations() * int64_t(page.size()));
}
BENCHMARK(ReadPage)->Arg(10'000)->Arg(100'000)->Arg(1'000'000)->Unit(benchmark::kMillisecond);

void ReadDefaultStyles(benchmark::State& state) {
    const Html::CssParser parser(nullptr, {2340, 1080});
    for (auto _ : state) {
        benchmark::DoNotOptimize(parser.ParseStyleSheet(Html::CssDefaults::DefaultStyleSheet, false));
    }
}
BENCHMARK(ReadDefaultStyles)->Unit(benchmark::kMillisecond);

}  // namespace
