#include <benchmark/benchmark.h>

#include "match/control/client/ClientMatch.h"
#include "match/jets/state/HealthComponent.h"

using namespace Stratolance;
using namespace Stratolance::Match;

namespace {

/// How a player of a bot's skill fares in practice matches, for those who balance the game: what kills him, and how
/// often he wins.
void FairPilot(benchmark::State& state) {
    constexpr const char* Modes[] = {"payload", "skirmish", "deathmatch", "freeForAll"};
    constexpr const char* Maps[] = {"archipelago", "desert", "volcano"};
    float deaths[8] = {}, all[8] = {};
    int wins = 0, kills = 0, seconds = 0, matches = 0;
    for (auto _ : state) {
        ClientMatch client(uint64_t(100 + matches));
        client.Practise(Modes[state.range(0)], Maps[matches % 3]);
        client.Start();
        client.LetBotFly();
        const JetSystemsController& own = client.match->PlayerJet();
        for (int i = 0; i < 6; ++i) {
            const JetSystemsController* jet = client.match->GetJet(i);
            client.subscriptions += jet->healthComponent->OnDestroyed.Subscribe([&, jet](const DamageSource* source) {
                const int cause = source ? int(source->damageType) : 0;
                ++all[cause];
                if (jet == &own) ++deaths[cause];
            });
        }
        client.RunUntil([&] { return client.result.has_value(); });
        ++matches;
        if (!client.result) continue;
        wins += client.result->IsPlayerWinner("Ann");
        kills += client.result->GetPlayerResultById("Ann")->kills;
        seconds += client.result->duration;
    }
    auto& out = state.counters;
    const float played = float(matches);
    out["wins"] = float(wins) / played;
    out["kills"] = float(kills) / played;
    out["seconds"] = float(seconds) / played;
    for (DamageType type : {DamageType::None, DamageType::MachineGun, DamageType::Missile, DamageType::JetCollision}) {
        const std::string name(Engine::EnumName(type));
        out["by" + name] = deaths[int(type)] / played;
        out["all" + name] = all[int(type)] / played;
    }
}
BENCHMARK(FairPilot)->ArgName("mode")->DenseRange(0, 3)->Unit(benchmark::kSecond)->Iterations(24);

}  // namespace
