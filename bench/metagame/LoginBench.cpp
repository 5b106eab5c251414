/*
 * Times how long it takes to fill the metagame caches from a large login reply. The reply is built
 * once, together with the configuration and collections, and each iteration creates new caches,
 * hands them the reply and discards them.
 */
#include <benchmark/benchmark.h>

#include "core/ticks/TickSystem.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "engine/world/Entity.h"
#include "engine/world/World.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "protocol/Message.h"
#include "protocol/account_match/authenticate.pb.h"

using namespace Stratolance;

namespace {

/// Returns the account of a veteran with more entries than the game has items.
protos::AuthenticateResponse MakeVeteran() {
    protos::AuthenticateResponse reply;
    // All lists and maps share the ids item_0 to item_199, so each map gets 200 separate entries.
    for (int i = 0; i < 200; ++i) {
        const std::string id = "item_" + std::to_string(i);
        Protocol::Set(*reply.mutable_player_onboarding(), id, 1);
        Protocol::Set(*reply.mutable_player_currencies(), id, int64_t(i));
        auto& aircraft = *reply.add_aircrafts();
        aircraft.set_aircraft_id(id);
        for (const char* part : {"cockpit", "fuselage", "turbo", "weapons", "wings"}) {
            // Levels repeat from 0 to 19, so item_25 has all five parts at level 5.
            Protocol::Set(*aircraft.mutable_upgrades(), std::string(part), i % 20);
        }
        reply.add_consumables()->set_item_id(id);
        reply.add_decals()->set_id(id);
        reply.add_paint_jobs()->set_id(id);
        reply.add_pending_deliveries()->set_item_id(id);
        reply.mutable_clan()->add_members()->set_player_id(id);
        auto& lootbox = *reply.add_lootboxes();
        lootbox.set_lootbox_id(id);
        lootbox.set_quality("Gold");
    }
    return reply;
}

void FillAllCaches(benchmark::State& state) {
    Engine::World world{{.content = "content"}};
    RemoteConfigCollection configs;
    GameCollections collections{configs};
    const protos::AuthenticateResponse reply = MakeVeteran();
    for (auto _ : state) {
        TickSystem& ticks = Engine::Entity::Create("Ticks").Add<TickSystem>();
        // The caches are a temporary that ends with this statement, so they are gone before the
        // tick system they refer to is destroyed. Their construction and destruction are part of
        // the measured time.
        MetagameCacheCollection(configs, collections, ticks).HookPlayerData(reply);
        ticks.Owner().DestroyNow();
    }
}
BENCHMARK(FillAllCaches)->Unit(benchmark::kMillisecond);

}  // namespace
