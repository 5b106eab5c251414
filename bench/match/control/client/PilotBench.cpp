/*
 * Plays whole practice matches with a bot at the controls of the player's jet and reports averages
 * per match; the counters matter here, not the time. A match is described, weakened for newcomers
 * if asked, stored in the client data and loaded. The benchmark then starts it, subscribes to the
 * destruction of all six jets and runs until there is a result. Mode, team and newcomer come from
 * the benchmark's arguments.
 */
#include <benchmark/benchmark.h>

#include "data/match/GamemodesUtils.h"
#include "match/control/client/ClientMatch.h"
#include "match/jets/state/HealthComponent.h"
#include "protocol/Message.h"
#include "protocol/account_match/bot.pb.h"

using namespace Stratolance;
using namespace Stratolance::Match;

namespace {

/// Makes the opponents as weak as the built-in server does in a player's first battle.
void GoEasy(protos::MatchInfo& match) {
    protos::BotPowerCalculationClientConfig rules;
    const Engine::Json all = ContentConfiguration().Table("server/bot-gamemodes");
    if (!Protocol::FromJson(Engine::JsonText(all), rules)) throw std::runtime_error("nobody understands the rules");
    // The mode's own override replaces the whole message, so this has to come before the ship
    // multiplier is changed below. In the opposite order it would wipe out the reduced value.
    auto own = Protocol::Find(rules.params(0).override_gamemodes(), match.gamemode_key());
    if (own) *match.mutable_override_gamemode() = own->value();
    constexpr float Strength = 0.5f;
    // Player 0 is the one whose side decides. Ships are weakened only if that player attacks: a
    // health multiplier of 1 becomes 0.5.
    if (match.players(0).team_id() == int(Team::Attacker)) {
        auto& ships = *match.mutable_override_gamemode()->mutable_override();
        ships.set_ship_max_health_multiplier(ships.ship_max_health_multiplier() * Strength);
    }
    const bool inTeams = GamemodesUtils::IsGameModeTeamBased(match.gamemode_key());
    for (auto& pilot : *match.mutable_players()) {
        // In team modes the player and the wingmen keep their full strength.
        if (inTeams && pilot.team_id() == match.players(0).team_id()) continue;
        protos::DumbBotSetup& setup = *pilot.mutable_dumb_bot_setup();
        setup.set_enabled(true);
        setup.set_can_shoot(true);
        setup.set_life_percent(Strength);
        // Opponents deal half damage in team modes and a quarter, 0.5 * 0.5, in the others.
        setup.set_damage_percent(inTeams ? Strength : Strength * Strength);
    }
}

/// Sets up a practice match in which the player has the equipment of a wingman.
void Practise(ClientMatch& client, const char* mode, const char* map, int team, bool isNewcomer) {
    protos::MatchInfo match = DescribePractice(client.configs, mode, map, ClientMatch::Ann(team));
    // Relies on the order of the described players: index 0 is the player and index 2 a wingman.
    // Both references point into the match, so they must not be used after it is moved away below.
    protos::MatchPlayer& player = *match.mutable_players(0);
    const protos::MatchPlayer& wingman = match.players(2);
    player.set_aircraft_id(wingman.aircraft_id());
    *player.mutable_upgrades() = wingman.upgrades();
    *player.mutable_missiles() = wingman.missiles();
    *player.mutable_countermeasures() = wingman.countermeasures();
    if (isNewcomer) GoEasy(match);
    // Load is given no match as an argument, so the match has to be stored before the call.
    ClientData::Current().matchData.matchInfo = std::move(match);
    client.Load();
}

/// Reports how a player with the skill of a bot fares in practice matches: how often they win and what kills them. Use
/// it to balance the game.
void FairPilot(benchmark::State& state) {
    constexpr const char* Modes[] = {"payload", "skirmish", "deathmatch", "freeForAll"};
    constexpr const char* Maps[] = {"archipelago", "desert", "volcano"};
    // The arrays are indexed by damage type. The first counts deaths of the player's jet, the
    // second those of all jets.
    float deaths[8] = {}, all[8] = {}, byFriends = 0;
    int wins = 0, kills = 0, seconds = 0, targets = 0, matches = 0;
    for (auto _ : state) {
        // With 24 iterations, each set of arguments gets the numbers 100 to 123 and plays each of
        // the three maps eight times, so the sets can be compared.
        ClientMatch client(uint64_t(100 + matches));
        Practise(client, Modes[state.range(0)], Maps[matches % 3], int(state.range(1)), state.range(2) != 0);
        client.Start();
        client.LetBotFly();
        const JetSystemsController& own = client.match->PlayerJet();
        own.Get<TargetComponent>()->machineGunAutoShoot = true;
        for (int i = 0; i < 6; ++i) {
            const JetSystemsController* jet = client.match->GetJet(i);
            client.subscriptions +=
                jet->healthComponent->OnDestroyed.Subscribe([&, jet, i](const DamageSource* source) {
                    // A death without a source is counted in slot 0.
                    const int cause = source ? int(source->damageType) : 0;
                    ++all[cause];
                    // A jet that destroyed itself, or was destroyed without a source, has no
                    // killer here and so never counts as a victim of friends.
                    auto killer = source && source->jetIndex != i ? client.match->GetJet(source->jetIndex) : nullptr;
                    byFriends += killer && killer->teamComponent->team == jet->teamComponent->team;
                    if (jet == &own) ++deaths[cause];
                });
        }
        client.RunUntil([&] { return client.result.has_value(); });
        // Counted before the check for a result, so a match that ends without one still moves on
        // to the next map and stays in the divisor of the averages.
        ++matches;
        if (!client.result) continue;
        wins += client.result->IsPlayerWinner("Ann");
        kills += client.result->GetPlayerResultById("Ann")->kills;
        seconds += client.result->duration;
        for (auto player : client.result->GetAllPlayerResults()) {
            // Adds up the targets of one team only, whichever side the player is on.
            if (client.result->GetPlayerTeam(player->playerId) == Team::TeamId1) targets += player->targets;
        }
    }
    auto& out = state.counters;
    const float played = float(matches);
    out["wins"] = float(wins) / played;
    out["kills"] = float(kills) / played;
    out["seconds"] = float(seconds) / played;
    out["targets"] = float(targets) / played;
    out["allFriends"] = byFriends / played;
    for (DamageType type : {DamageType::None, DamageType::MachineGun, DamageType::Missile, DamageType::JetCollision,
                            DamageType::LeftBattleZone}) {
        const std::string name(Engine::EnumName(type));
        // Two counters per cause: the prefix "by" is for the player's jet and "all" for every jet.
        // Twelve deaths by missile in 24 matches give 0.5.
        out["by" + name] = deaths[int(type)] / played;
        out["all" + name] = all[int(type)] / played;
    }
}
BENCHMARK(FairPilot)
    ->ArgNames({"mode", "team", "newcomer"})
    ->ArgsProduct({{0, 1, 2, 3}, {1, 2}, {0, 1}})
    ->Unit(benchmark::kSecond)
    ->Iterations(24);

}  // namespace
