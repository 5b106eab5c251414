/*
 * Times the loading of configuration in the forms the game receives it: JSON text, an encoded
 * protobuf message, and both kinds together. The input is prepared before the loop, and the
 * parsing or decoding inside it is part of what is measured. Each benchmark has a Game of its own,
 * whose loader writes into its collection, so repeated passes load over the result of the previous
 * one.
 */
#include <benchmark/benchmark.h>

#include "data/ContentConfiguration.h"
#include "data/RemoteConfigLoader.h"
#include "data/aircraft/AircraftData.h"
#include "engine/world/ProgramFolders.h"
#include "engine/world/World.h"
#include "protocol/Message.h"

using namespace Stratolance;

namespace {

// The order of the members matters: the world is built first, and configs must exist before the
// loader that is given a reference to it.
struct Game {
    Engine::World world{{.content = Engine::FindContentFolder()}};
    RemoteConfigCollection configs;
    RemoteConfigLoader loader{configs};
};

/// Returns the game's own configuration, enlarged to 1 MiB with more products and items.
std::string ServerDocument() {
    Engine::Json document = ContentConfiguration().Metagame();
    Engine::Json& products = document["PurchasableItems"]["DirectPurchases"];
    Engine::Json& enhancements = document["Enhancements"];
    // These are copies, because the loop below adds to the same two objects that the first entries
    // are taken from.
    const Engine::Json product = products.begin().value(), enhancement = enhancements.begin().value();
    std::string text;
    for (int i = 0; text.size() < 1 << 20; ++i) {
        products["product." + std::to_string(i)] = product;
        enhancements["enhancement_" + std::to_string(i)] = enhancement;
        // Writing out the whole document is slow, so the size is refreshed only on passes 0, 100,
        // 200 and so on. The loop can end only right after such a pass, so the text holds every
        // entry that was added and may be somewhat larger than 1 MiB.
        if (i % 100 == 0) text = Engine::JsonText(document);
    }
    return text;
}

void LoadServerDocument(benchmark::State& state) {
    Game game;
    const std::string json = ServerDocument();
    for (auto _ : state) game.loader.LoadMetagameConfigs(Engine::FromJson<MetagameConfigs>(json));
    state.SetBytesProcessed(int64_t(state.iterations()) * int64_t(json.size()));
}
BENCHMARK(LoadServerDocument)->Unit(benchmark::kMillisecond);

/// Loads a configuration with 60 aircraft in the new economy, the size of a large game.
void LoadClientConfiguration(benchmark::State& state) {
    Game game;
    protos::ClientConfig config = ContentConfiguration().ClientConfig("new-economy");
    auto& aircrafts = *config.mutable_new_economy()->mutable_aircrafts();
    // A copy, so that adding to the collection cannot disturb the entry that the loop reads.
    const protos::AircraftInfo one = aircrafts[0].value();
    for (int i = 0; i < 60; ++i) Protocol::Set(aircrafts, "aircraft" + std::to_string(i), one);
    const std::string bytes = Protocol::Encode(config);
    for (auto _ : state) game.configs.SetupAuthenticationConfigs(*Protocol::Decode<protos::ClientConfig>(bytes));
    state.SetBytesProcessed(int64_t(state.iterations()) * int64_t(bytes.size()));
}
BENCHMARK(LoadClientConfiguration)->Unit(benchmark::kMicrosecond);

void LoadMatchServerConfiguration(benchmark::State& state) {
    Game game;
    const std::string json = Engine::JsonText(ContentConfiguration().Metagame());
    const protos::ClientConfig config = ContentConfiguration().ClientConfig();
    // The metagame part goes in as text, while the client configuration is already a message and
    // needs no decoding here.
    for (auto _ : state) game.loader.OverrideConfigs(json, config);
}
BENCHMARK(LoadMatchServerConfiguration)->Unit(benchmark::kMillisecond);

void FindAttributeMaxima(benchmark::State& state) {
    Game game;
    game.loader.LoadMetagameConfigs({});
    for (auto _ : state) benchmark::DoNotOptimize(game.configs.Aircrafts().GetAttributesMaxValues());
}
BENCHMARK(FindAttributeMaxima);

}  // namespace
