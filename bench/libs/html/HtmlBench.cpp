/*
 * Times the parsing of the default style sheet and the building of a tree from a generated page.
 * The parser, the page and, for the page benchmark, the default styles are made before the loop,
 * so that benchmark pays for the page's own sheet but not for the default one.
 */
#include <benchmark/benchmark.h>

#include "libs/html/boxes/CssBox.h"
#include "libs/html/css/CssDefaults.h"
#include "libs/html/parsing/DomParser.h"

namespace {

/// News of about the given length: a sheet, headings, paragraphs, links, lists and tables.
std::string NewsPage(size_t length) {
    std::string page = R"(<html><head><style>
        body { font: 12pt Default; color: #dde6f0 } h1 { color: #ffcc33; text-align: center }
        .card { margin: 8px; padding: 12px; background-color: #102030; border: 1px solid #304050 }
        .card p { line-height: 1.4 } .card a:hover { color: #ffffff } ul > li { margin: 4px 0 }
        @media (orientation: portrait) { .card { margin: 2px } }
        </style></head><body>)";
    // Cards are appended whole, so the page exceeds the wanted length by up to one card plus the
    // closing tags.
    for (int i = 0; page.size() < length; ++i) {
        page += R"(<div class="card"><h1>Patch notes</h1><p>Pilots, the <b>new season</b> brings <i>three aircraft</i>,
            a map over the northern sea &amp; shorter queues. <a href="https://example.com/news">Read more</a></p>
            <ul><li>Missiles turn tighter</li><li>Clouds hide you from radar</li></ul>
            <table border="1"><tr><td>Range</td><td align="right">4,500 m</td></tr></table></div>)";
    }
    return page + "</body></html>";
}

void ReadPage(benchmark::State& state) {
    const Html::CssParser parser(nullptr, {2340, 1080});
    const auto defaults =
        std::make_shared<const Html::CssData>(parser.ParseStyleSheet(Html::CssDefaults::DefaultStyleSheet, false));
    const std::string page = NewsPage(size_t(state.range(0)));
    for (auto _ : state) {
        // Each round starts from a pointer of its own, so whatever is assigned to it cannot reach
        // the next round.
        std::shared_ptr<const Html::CssData> styles = defaults;
        benchmark::DoNotOptimize(Html::DomParser(parser).GenerateCssTree(page, styles, "landscape"));
    }
    // Counts the real size of the page, which is a little above the requested one.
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
