/*
 * Plays the same scripted match twice, once as a match server would and once as the game does
 * against bots, and compares what the two reports count for the player. Deeds finds the jets of
 * the current world, silences their automatic systems and then causes kills, evades and other
 * events directly. FlyOnServer and FlyInGame each set up a match, let Deeds act in it and run it
 * to its end. The game's report also passes through CheckReport, and what that returns is compared
 * with the server's report after DeedsIn has removed the differences that are expected.
 */
#include "data/match/MissileData.h"
#include "match/control/client/ClientMatch.h"
#include "match/control/ships/GameplayShipsController.h"
#include "match/jets/weapons/AutoShootSystem.h"
#include "match/jets/weapons/ConsumableSystem.h"
#include "match/jets/weapons/JetMissileSystem.h"
#include "match/server/local/BotMatch.h"
#include "standins/metagame/MatchSettlement.h"
#include "standins/metagame/MatchSupport.h"

namespace Stratolance::Local {
namespace {

using namespace Match;

/// Lets a player do in the current world's match everything that quests, missions and events count. Nobody else acts.
class Deeds {
public:
    // The match must already have its jets when this is created. Sorting them by jetIndex makes a
    // position in `jets` the same as a position in the match's list of players, and `step`
    // advances whichever kind of match is being played.
    Deeds(const protos::MatchInfo& match, std::function<void()> step) : step(std::move(step)) {
        jets.resize(size_t(match.players_size()));
        for (SystemsController* jet : ComponentsContainer<SystemsController>::ListIterator()) {
            jets[size_t(jet->Get<IdComponent>()->jetIndex)] = static_cast<JetSystemsController*>(jet);
            jet->Get<JetAISystem>()->SetEnabled(false);
            jet->Get<AutoShootSystem>()->SetEnabled(false);
        }
        // On the server, this jet is a bot's, because nobody is connected.
        jets[0]->Get<ConsumableSystem>()->SetEnabled(true);
        // Starts at 1 because player 0 is the one who acts. The script needs at least one friend
        // and three enemies.
        for (int i = 1; i < match.players_size(); ++i) {
            (match.players(i).team_id() == match.players(0).team_id() ? friends : enemies).push_back(i);
        }
    }
    void DoAll() {
        UseItems();
        // Three evades, of which one is by flare: the test expects exactly these numbers.
        for (bool byFlare : {true, false, false}) Evade(byFlare);
        Damage(enemies[0], {.jetIndex = 0, .damageType = DamageType::MachineGun});
        // Gives an assist: the player takes 60% of the enemy's health and a friend then 45%.
        // Together that is 105%, so the friend's hit is the deadly one.
        Damage(enemies[1], {.jetIndex = 0, .damageType = DamageType::MachineGun}, 0.6f);
        Damage(enemies[1], {.jetIndex = friends[0], .damageType = DamageType::MachineGun}, 0.45f);
        SinkShip();
        // The order matters for revenge: this enemy first shoots down the player, and is then shot
        // down by the player. The second hit is by missile, so it also counts as a kill of that
        // kind.
        Damage(0, {.jetIndex = enemies[2], .damageType = DamageType::MachineGun});
        Damage(enemies[2],
               {.jetIndex = 0, .missileConsumableId = MissileType::Default, .damageType = DamageType::Missile});
    }

private:
    void Pass(int ticks) {
        while (ticks-- > 0) step();
    }
    void UseItems() {
        auto& input = *jets[0]->Get<InputComponent>();
        // Some ticks pass after each shot, so that the match can process one input before the next
        // arrives. With the countermeasure and the enhancement below, this makes four uses.
        for (int slot : {0, 1}) {
            input.ShootMissile(slot);
            Pass(5);
        }
        input.UseCountermeasure();
        input.ActivateEnhancement("heal_big_1");
        Pass(5);
    }
    void Evade(bool byFlare) {
        JetSystemsController& enemy = *jets[size_t(enemies[0])];
        MissileComponent* fired = nullptr;
        auto& launcher = *enemy.Get<JetMissileSystem>();
        // DeployMissile doesn't hand over the missile, so it is caught from the event. The event
        // must come before DeployMissile returns, because `fired` is used right afterwards.
        const auto shot = launcher.OnShot.Subscribe([&](MissileComponent& missile, int32_t) { fired = &missile; });
        launcher.DeployMissile(jets[0]->Get<TargetableComponent>(), MatchConfigs().Missile().Get(MissileType::Default),
                               NetTime::Now().tick, 0, 0);
        fired->Miss(byFlare);
    }
    void Damage(int target, const DamageSource& source, float share = 1) {
        HealthComponent& health = *jets[size_t(target)]->healthComponent;
        // The share refers to the full health, not to what is left: 1 destroys an undamaged jet in
        // one hit.
        health.DamageInternal(&source, health.maxHealth * share, true);
    }
    void SinkShip() {
        const DamageSource source{.jetIndex = 0, .damageType = DamageType::Missile};
        for (auto& ship : Engine::World::Current().FindFirst<GameplayShipsController>()->ActiveShips()) {
            // Passes over ships that are already sunk and those of the player's own team.
            if (ship->AlivePartCount() == 0 || ship->teamComponent->team == jets[0]->teamComponent->team) continue;
            for (auto& part : ship->ShipParts()) {
                part->healthComponent->DamageInternal(&source, part->healthComponent->maxHealth);
            }
            // One ship is enough. Reaching the end of the loop means that there was none to sink,
            // which fails the test.
            return;
        }
        ADD_FAILURE() << "there is no enemy ship";
    }

    std::function<void()> step;
    std::vector<JetSystemsController*> jets;
    std::vector<int> friends, enemies;
};

protos::EndMatchArgs FlyOnServer(const protos::MatchInfo& info) {
    // The server's match gets a world of its own, which is gone when the function returns. The
    // game's match therefore can't see its jets.
    Engine::World world({.content = "content"});
    BotMatch match(std::string(info.gamemode_key()), std::string(info.environment_key()),
                   [&](protos::MatchInfo& described) { described = info; });
    while (NetTime::Now().tick < 10) match.Step();
    // The deeds wait until tick 10, so that the match has been running for a moment. Play then
    // continues to the end.
    Deeds(info, [&] { match.Step(); }).DoAll();
    return match.Play().ToProto();
}

protos::EndMatchArgs FlyInGame(const protos::MatchInfo& info) {
    ClientMatch client(1, std::string(info.players(0).id()));
    // The client reads the match from here, so this must be set before Load.
    ClientData::Current().matchData = {.matchType = MatchType::OnlineLocal, .matchInfo = info};
    client.Load();
    client.Start();
    Deeds(info, [&] { client.Step(); }).DoAll();
    client.RunUntil([&] { return client.result.has_value(); });
    return client.result.value().ToProto();
}

struct SameDeedsTest : MatchTestBase {
    /// Returns what quests, missions and events count, without what differs from match to match.
    std::string DeedsIn(const protos::EndMatchArgs& report) {
        const protos::PlayerEndMatchResult* result = FindResult(report, client.playerId);
        if (!result) return "the player is missing";
        protos::PlayerEndMatchResult deeds = *result;
        deeds.clear_valid_match();  // on the server, nobody is connected
        // When and where a kill happened depends on the flight, but who was shot down and how must
        // agree.
        for (auto& kill : *deeds.mutable_kill_log()) {
            kill.clear_time();
            kill.clear_position();
        }
        return Protocol::ToJson(deeds);
    }
};

TEST_F(SameDeedsTest, CountInABattleAgainstBotsAsOnAMatchServer) {
    metagame->Change([&](Request& request) { request.Find(client.playerId)->AddItems("heal_big_1", 1); });
    protos::FindMatchArgs args;
    args.set_game_mode("skirmish");
    args.add_missiles("missile_fast_1");
    args.add_countermeasures("flare_1");
    args.add_enhancements("heal_big_1");
    client.Ask<protos::Response>("matchmakingHandler.findMatch", args);
    const auto push = LastPush<protos::MatchLocalPush>(client.playerId, "client.matchmakingHandler.matchLocal");
    protos::MatchInfo info = push.value().match_info();
    const auto own = std::ranges::find(info.players(), client.playerId, &protos::MatchPlayer::id);
    // Deeds and FlyInGame both take the first player as their own, wherever the server has put
    // them in the list.
    info.mutable_players()->SwapElements(0, int(own - info.players().begin()));
    protos::BotGamemodeOverride& rules = *info.mutable_override_gamemode()->mutable_override();
    rules.set_override_match_duration(true);
    // A short match, because both flights run until the time is up.
    rules.set_match_duration(10);

    const protos::EndMatchArgs onServer = FlyOnServer(info), inGame = FlyInGame(info);
    now += 300;
    std::optional<protos::EndMatchArgs> accepted;
    metagame->Change([&](Request& request) {
        // Judges the game's report against the record that the server made when it handed out the
        // match. Without a result, the report was refused.
        accepted = CheckReport(request.content, request.Find(client.playerId)->record, inGame);
    });
    ASSERT_TRUE(accepted);
    EXPECT_EQ(DeedsIn(*accepted), DeedsIn(onServer));
    EXPECT_EQ(accepted->winners(0), onServer.winners(0));

    const protos::PlayerEndMatchResult& result = *FindResult(onServer, client.playerId);
    EXPECT_EQ(result.total_evades(), 3);
    EXPECT_EQ(result.evades_with_countermeasure(), 1);
    EXPECT_EQ(result.consumables_used_size(), 4);
    // Equal reports prove little if neither counted anything, so each kind of deed must have
    // happened at least once.
    for (const int count : {result.kills(), result.assists(), result.deaths(), result.targets(), result.objectives(),
                            result.revange_kill(), result.kill_by_missiles_size()}) {
        EXPECT_GT(count, 0) << Protocol::ToJson(result);
    }
}

}  // namespace
}  // namespace Stratolance::Local
