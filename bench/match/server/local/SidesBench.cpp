#include <benchmark/benchmark.h>

#include "data/aircraft/AircraftData.h"
#include "data/events/SeasonalEventsData.h"
#include "engine/world/World.h"
#include "match/jets/state/HealthComponent.h"
#include "match/jets/state/Identity.h"
#include "match/jets/state/TargetableComponent.h"
#include "match/jets/weapons/TemplatePoolCollection.h"
#include "match/server/local/BotMatch.h"
#include "protocol/Message.h"

using namespace Stratolance;
using namespace Stratolance::Match;

namespace {

constexpr int Jets = 6;

/// Watches a match of bots and counts kills, other losses, and how often jets meet an enemy.
class Spectator {
public:
    /// Jets destroyed by a weapon, by the team that fired it.
    int shotDown[2] = {};
    int crashed = 0;
    /// Missiles that hit, and how many of those did no damage.
    int missileHits = 0, inVain = 0;
    /// Minutes of flight over all jets, and how many of them included a near enemy or a hit by an enemy.
    double minutes = 0, met = 0, hit = 0;
    /// Seconds until jets met their first enemy, over all jets that met one.
    double secondsAlone = 0;
    int jetsMet = 0;

    void Watch(BotMatch& match) {
        subscriptions += TemplatePoolCollection::Current().Missile().OnHit.Subscribe(
            [this](MissileComponent&, const DamageReport& report) {
                ++missileHits;
                inVain += report.amount <= 0;
            });
        for (int tick = 0; !match.Result(); ++tick) {
            match.Step();
            if (tick % 20 == 0) Look();
            if (tick % (60 * 40) == 60 * 40 - 1) EndMinute();
        }
        subscriptions = {};
        for (auto& jet : jets) jet = {};
    }

private:
    struct Jet {
        TargetableComponent* target = nullptr;
        bool met = false, hit = false, metBefore = false;
    };

    void Look() {
        constexpr float Near = 1000;
        for (TargetableComponent* target : TargetableComponent::PoolList()) {
            if (target->idComponent && !jets[target->id].target) Listen(*target);
        }
        for (Jet& jet : jets) {
            for (const Jet& other : jets) {
                if (!jet.target || !other.target || !jet.target->healthComponent->IsAlive()) continue;
                if (!other.target->healthComponent->IsAlive() || SameTeam(jet, other)) continue;
                if (Distance(jet.target->Position(), other.target->Position()) > Near) continue;
                jet.met = true;
                if (std::exchange(jet.metBefore, true)) continue;
                secondsAlone += double(NetTime::Now().time);
                ++jetsMet;
            }
        }
    }
    void Listen(TargetableComponent& target) {
        Jet& jet = jets[target.id];
        jet.target = &target;
        subscriptions += target.healthComponent->OnDamaged.Subscribe([&jet](const DamageSource* source, float) {
            jet.hit = jet.hit || (source && IsWeapon(source->damageType));
        });
        subscriptions += target.healthComponent->OnDestroyed.Subscribe([this, &jet](const DamageSource* source) {
            if (source && IsWeapon(source->damageType)) {
                ++shotDown[jet.target->teamComponent->team == Team::TeamId1];
            } else {
                ++crashed;
            }
        });
    }
    void EndMinute() {
        for (Jet& jet : jets) {
            ++minutes;
            met += std::exchange(jet.met, false);
            hit += std::exchange(jet.hit, false);
        }
    }
    static bool SameTeam(const Jet& one, const Jet& other) {
        return one.target->teamComponent->team == other.target->teamComponent->team;
    }
    static bool IsWeapon(DamageType type) { return type == DamageType::Missile || type == DamageType::MachineGun; }

    Jet jets[Jets];
    Engine::Subscriptions subscriptions;
};

void LetSaucersCome(RemoteConfigCollection& configs) {
    configs.SeasonalEventsData().Load(Engine::FromJson<SeasonalEventsConfig>(
        R"({"Ufo": {"LiveOpsInfo": {"StartUnix": 1, "Duration": 4000000000}}})"));
}

/// Reports whether both sides of a mode win equally often. Use it to balance the game. Equally skilled bots fight on
/// every map; all six have the same aircraft, which changes with each match. In payload the first team attacks. The
/// last mode is skirmish with saucers.
void FairSides(benchmark::State& state) {
    constexpr const char* Modes[] = {"payload", "skirmish", "deathmatch", "skirmish"};
    constexpr const char* Maps[] = {"archipelago", "desert", "volcano"};
    // They have half of their upgrades on average. Some are far better against ships than others.
    constexpr const char* Aircrafts[] = {"dart",  "titan", "delta",     "ram",        "swallow", "sickle",
                                         "manta", "lance", "dragonfly", "hammerhead", "raven",   "shadow"};
    double wins = 0, matches = 0, seconds = 0, targets = 0, ships = 0;
    Spectator spectator;
    for (auto _ : state) {
        Engine::World world({.content = "content", .seed = uint64_t(matches + 1)});
        BotMatch match(Modes[state.range(0)], Maps[state.range(1)], [&](protos::MatchInfo& info) {
            for (auto& pilot : *info.mutable_players()) {
                pilot.set_aircraft_id(Aircrafts[int(matches) % 12]);
                for (auto& [part, level] : AircraftData::DefaultAircraftUpgrades()) {
                    Protocol::Set(*pilot.mutable_upgrades(), part, 1 + int(matches) / 12 % 3);
                }
                auto& missiles = *pilot.add_missiles();
                missiles.set_item_id("missile_default");
                missiles.set_amount(6);
            }
        });
        if (state.range(0) == 3) LetSaucersCome(match.configs);
        spectator.Watch(match);
        const MatchResult& result = *match.Result();
        ++matches;
        wins += result.winners.size() == 1 ? double(result.winners[0] == 0) : 0.5;
        seconds += result.duration;
        for (auto& player : result.teams[0].players) targets += player.targets;
        for (auto player : result.GetAllPlayerResults()) ships += std::max(player->objectives, 0);
    }
    auto& out = state.counters;
    out["firstTeamWins"] = wins / matches;
    out["seconds"] = seconds / matches;
    out["targets"] = targets / matches;
    out["ships"] = ships / matches;
    out["missileHits"] = spectator.missileHits / matches;
    out["missilesInVain"] = spectator.inVain / matches;
    out["firstTeamKills"] = spectator.shotDown[0] / matches;
    out["secondTeamKills"] = spectator.shotDown[1] / matches;
    out["crashes"] = spectator.crashed / matches;
    out["minutesNearEnemies"] = spectator.met / spectator.minutes;
    out["secondsAlone"] = spectator.secondsAlone / std::max(spectator.jetsMet, 1);
    out["minutesUnderFire"] = spectator.hit / spectator.minutes;
}
BENCHMARK(FairSides)
    ->ArgNames({"mode", "map"})
    ->ArgsProduct({{0, 1, 2, 3}, {0, 1, 2}})
    ->Unit(benchmark::kSecond)
    ->Iterations(72);

}  // namespace
