/*
 * Times the basic tools of the engine: reading and writing JSON, raising events and formatting
 * text. The JSON benchmarks share one generated document, which is read once as a plain tree and
 * once into records, and is written back from records. The event and format benchmarks need no
 * shared data. Results that are otherwise unused go to DoNotOptimize, so that the work is not
 * removed.
 */
#include "engine/base/Event.h"
#include "engine/base/Format.h"
#include "engine/base/Json.h"
#include "support/Allocations.h"

using namespace Engine;

namespace {

// Describe names the fields once for both directions, so a renamed key changes the written and the
// expected JSON together.
struct Part {
    std::string id, displayName;
    int level = 0;
    double price = 0;
    bool unlocked = false;
    std::vector<int> upgrades;
    void Describe(Fields& fields) {
        fields("id", id)("displayName", displayName)("level", level)("price", price)("unlocked", unlocked)("upgrades",
                                                                                                           upgrades);
    }
};
struct Catalogue {
    OrderedMap<std::string, Part> parts;
    void Describe(Fields& fields) { fields("parts", parts); }
};

/// Returns about 1 MiB of JSON that resembles a server's configuration.
const std::string& Document() {
    // Built on the first call and kept until the program ends, so callers may hold the reference.
    static const std::string text = [] {
        Catalogue catalogue;
        for (int i = 0; i < 7500; ++i) {
            // For i = 9 the id is "aircraft_9:engine:2", with level 2, price 112.5, unlocked false
            // and upgrades 1, 2 and 9. The ids are distinct because i is part of them.
            std::string id = Format("aircraft_{0}:engine:{1}", i, i % 7);
            catalogue.parts[id] = {id, Format("Engine of aircraft {0}", i), i % 7, i * 12.5, i % 2 == 0, {1, 2, i}};
        }
        return ToJsonText(catalogue);
    }();
    return text;
}

void ReadDocument(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(ParseJson(Document()));
    state.SetBytesProcessed(int64_t(state.iterations() * Document().size()));
}
BENCHMARK(ReadDocument)->Unit(benchmark::kMillisecond);

void ReadRecords(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(FromJson<Catalogue>(Document()));
    state.SetBytesProcessed(int64_t(state.iterations() * Document().size()));
}
BENCHMARK(ReadRecords)->Unit(benchmark::kMillisecond);

void WriteRecords(benchmark::State& state) {
    // The records are read before the loop, so only the writing is timed.
    auto catalogue = FromJson<Catalogue>(Document());
    for (auto _ : state) benchmark::DoNotOptimize(ToJsonText(catalogue));
    state.SetBytesProcessed(int64_t(state.iterations() * Document().size()));
}
BENCHMARK(WriteRecords)->Unit(benchmark::kMillisecond);

/// Measures 100,000 handler calls: an event with 10 handlers is raised 10,000 times.
void CallHandlers(benchmark::State& state) {
    Event<int> event;
    Subscriptions subscriptions;
    // Needs 64 bits: one round adds 10 times the sum of 0 to 9,999, which is 499,950,000, and an
    // int would overflow in the fifth round.
    int64_t sum = 0;
    for (int i = 0; i < 10; ++i) subscriptions += event.Subscribe([&sum](int value) { sum += value; });
    Run(state, [&] {
        for (int i = 0; i < 10'000; ++i) event.Raise(i);
    });
    benchmark::DoNotOptimize(sum);
}
BENCHMARK(CallHandlers)->Unit(benchmark::kMillisecond);

void FormatNumber(benchmark::State& state) {
    int i = 0;
    for (auto _ : state) benchmark::DoNotOptimize(Format("{0:N0}", ++i * 1237));
}
BENCHMARK(FormatNumber);

void FormatLine(benchmark::State& state) {
    float distance = 0;
    // The distance grows by 1.37 in each pass, so the text to format keeps changing.
    for (auto _ : state)
        benchmark::DoNotOptimize(Format("{0:F2} nmi, {1:D2}:{2:D2} {3}", distance += 1.37f, 5, 7, "F-1"));
}
BENCHMARK(FormatLine);

}  // namespace
