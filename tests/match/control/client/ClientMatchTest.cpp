/*
 * Plays practice matches on the client, frame by frame, and checks events, results and what the
 * player is shown. The parameterized test lets a bot fly a whole match in each mode; the others
 * provoke single situations. Where a test needs a special match, it changes the description in
 * ClientData and then calls Load, since later changes would miss the setup of the match. Jet 0 is
 * the player's, and jets 1 to 5 are bots.
 */
#include <gmock/gmock.h>

#include "core/performance/BenchmarkInvoker.h"
#include "core/preferences/Settings.h"
#include "engine/input/Haptics.h"
#include "match/control/client/ClientMatch.h"
#include "match/jets/weapons/AutoShootSystem.h"
#include "match/jets/weapons/JetMissileSystem.h"

using namespace Stratolance;
using namespace Stratolance::Match;
using testing::ElementsAre;

namespace {

// The parameter is the key of the game mode.
struct PracticeTest : testing::TestWithParam<const char*> {};

TEST_P(PracticeTest, EndsWithAPlausibleResult) {
    ClientMatch client(5);
    const std::string mode = GetParam();
    // The benchmark events go into the same list as the match's own, which shows their place:
    // before "started" and after "controls".
    const auto begins = BenchmarkInvoker::OnMatchStarted->Subscribe([&] { client.events.push_back("measured"); });
    const auto ends = BenchmarkInvoker::OnMatchEnded->Subscribe([&] { client.events.push_back("measured"); });
    client.Practise(mode);
    client.Start();
    client.LetBotFly();
    client.RunUntil([&] { return client.result.has_value(); });
    // The result is set with "ended"; "over" needs one more step.
    client.Step();
    EXPECT_THAT(client.events,
                ElementsAre("measured", "started " + mode, "controls", "measured", "reported", "ended", "over"));
    ASSERT_TRUE(client.result);
    const MatchResult& result = *client.result;
    EXPECT_EQ(result.gameMode, mode);
    EXPECT_GT(result.duration, 60);
    EXPECT_LT(result.duration, 500);
    // Ann and five bots.
    EXPECT_EQ(result.GetAllPlayerResults().size(), 6u);
    const PlayerEndMatchResult* ann = result.GetPlayerResultById("Ann");
    ASSERT_TRUE(ann);
    EXPECT_FALSE(ann->isBot);
    EXPECT_EQ(ann->loadOut.aircraft, "dart");
    EXPECT_TRUE(result.GetPlayerResultById("bot-3"));
    int kills = 0, deaths = 0;
    for (const PlayerEndMatchResult* player : result.GetAllPlayerResults()) {
        kills += player->kills;
        deaths += player->deaths;
    }
    // A jet that destroys itself adds a death but no kill, so the two sums may differ in this
    // direction only.
    EXPECT_GE(deaths, kills);
    EXPECT_GT(deaths, 0);
}

INSTANTIATE_TEST_SUITE_P(Modes, PracticeTest, testing::Values("payload", "skirmish", "deathmatch", "freeForAll"));

/// Records what the match shows to the player.
struct RecordingViews : IDeathLog, IShipProgression {
    std::vector<std::string> lines;

    void AppendLog(const Player* cause, const Player& target, DamageType) override {
        // Without a cause the line holds just the target, as for a jet that destroyed itself.
        lines.push_back((cause ? cause->name + " > " : "") + target.name);
    }
    void OnJetDisabled(int jetIndex, Team, bool willRespawn) override {
        lines.push_back("down " + std::to_string(jetIndex) + (willRespawn ? "" : " for good"));
    }
    void OnJetRespawn(int jetIndex, Team) override { lines.push_back("up " + std::to_string(jetIndex)); }
};

struct ClientMatchTest : testing::Test {
    ClientMatch client;
    RecordingViews views;

    // The views are set before Practise because loading hands them to the match.
    void Begin(const char* mode = "deathmatch") {
        client.views.deathLog = &views;
        client.views.shipProgression = &views;
        client.Practise(mode);
        client.Start();
    }
    HealthComponent& Health() { return *client.match->PlayerJet().healthComponent; }
};

TEST_F(ClientMatchTest, ReportsKillsAndRespawnsJets) {
    Begin();
    client.Destroy(0, 1);
    // Bot1 destroys itself: the log names no cause, and its kills stay at 1, from Ann alone.
    client.Destroy(1, 1);
    EXPECT_THAT(views.lines, ElementsAre("Bot1 > Ann", "down 0", "Bot1", "down 1"));
    EXPECT_EQ(client.match->GetJet(1)->scoreComponent->Kills(), 1);
    views.lines.clear();
    client.match->InstantRespawn();
    // One second suffices after InstantRespawn. Only "up 0" is recorded in that time, so Bot1 is
    // still waiting for its regular respawn.
    client.RunUntil([&] { return Health().IsAlive(); }, 1);
    EXPECT_THAT(views.lines, ElementsAre("up 0"));
    EXPECT_TRUE(Health().Invulnerable());
    client.RunUntil([&] { return client.match->GetJet(1)->healthComponent->IsAlive(); }, 20);
    EXPECT_TRUE(client.match->GetJet(1)->healthComponent->IsAlive());
}

TEST_F(ClientMatchTest, EndsWithTheDecisiveShot) {
    Begin();
    // Destroys the same bot until the match is decided; 60 rounds keep the test finite if it never
    // is.
    for (int i = 0; i < 60 && !client.result; ++i) {
        client.Destroy(1, 0);
        client.Step();
        // Skips the wait before the respawn, which would otherwise use up match time.
        client.match->GetJet(1)->healthComponent->cooldown = 0;
        client.RunUntil([&] { return client.result || client.match->GetJet(1)->healthComponent->IsAlive(); }, 10);
    }
    ASSERT_TRUE(client.result);
    // The last victim isn't revived, because the match has ended with that shot.
    EXPECT_FALSE(client.match->GetJet(1)->healthComponent->IsAlive());
    const int32_t end = NetTime::Now().tick;
    for (int i = 0; i < 10; ++i) client.Step();
    // The network clock stands still after the end, although frames go on.
    EXPECT_EQ(NetTime::Now().tick, end);
}

TEST_F(ClientMatchTest, ReportsNothingAfterThePlayerHasLeft) {
    Begin();
    client.match->SetDone();
    client.Destroy(0, 1);
    // 400 steps are 10 seconds, enough for delayed messages to turn up.
    for (int i = 0; i < 400; ++i) client.Step();
    EXPECT_THAT(views.lines, ElementsAre());
    EXPECT_FALSE(client.result);
}

TEST_F(ClientMatchTest, LetsThePlayerLeaveIfItCannotStart) {
    protos::MatchInfo& match = ClientData::Current().matchData.matchInfo;
    match = DescribePractice(client.configs, "deathmatch", "desert", ClientMatch::Ann());
    // Player 1 is the first bot. Its aircraft isn't in the configuration, so the match can't be
    // set up, and the player gets "disconnected" instead of waiting forever.
    match.mutable_players(1)->set_aircraft_id("aircraft of next year");
    client.Load();
    client.RunUntil([&] { return !client.events.empty(); }, 10);
    EXPECT_THAT(client.events, ElementsAre("disconnected"));
}

TEST_F(ClientMatchTest, MakesTheFirstMatchEasier) {
    struct Newcomer : IPlayerAccount {
        // No battles so far make this the first match.
        int TotalBattles() const override { return 0; }
    } newcomer;
    client.views.deathLog = &views;
    ClientData::Current().matchData.matchInfo =
        DescribePractice(client.configs, "deathmatch", "desert", ClientMatch::Ann());
    auto factorOf = [&](int jet) {
        return float(client.match->GetJet(jet)->Get<JetMissileSystem>()->damageMultiplier);
    };
    client.Load(&newcomer);
    client.Start();
    // Teams alternate, so jets 0 and 2 are on Ann's side and do triple missile damage, while the
    // enemy jet 1 does half.
    EXPECT_THAT((std::vector{factorOf(0), factorOf(1), factorOf(2)}), ElementsAre(3, 0.5f, 3));
}

TEST_F(ClientMatchTest, CostsEnergyAlsoInALocalMatch) {
    struct Pilot : IPlayerAccount {
        int paid = 0;
        void ConsumePvPEnergy() override { ++paid; }
    } pilot;
    protos::MatchPlayer ann = ClientMatch::Ann();
    // The description has to ask for the energy; the account then pays once for the match.
    ann.set_consume_energy(true);
    ClientData::Current().matchData.matchType = MatchType::OnlineLocal;
    ClientData::Current().matchData.matchInfo = DescribePractice(client.configs, "deathmatch", "desert", ann);
    client.Load(&pilot);
    client.Start();
    EXPECT_EQ(pilot.paid, 1);
}

TEST_F(ClientMatchTest, PaidEnhancementsWorkAlsoInALocalMatch) {
    protos::MatchPlayer ann = ClientMatch::Ann();
    auto& repair = *ann.add_enhancements();
    repair.set_item_id("heal_big_1");
    repair.set_amount(1);
    ClientData::Current().matchData.matchType = MatchType::OnlineLocal;
    ClientData::Current().matchData.matchInfo = DescribePractice(client.configs, "deathmatch", "desert", ann);
    client.Load();
    client.Start();
    // Leaves a tenth of the health, so a rise above one half shows that the repair worked.
    Health().Damage(nullptr, Health().maxHealth * 0.9f, true);
    client.match->PlayerJet().Get<InputComponent>()->ActivateEnhancement("heal_big_1");
    client.RunUntil([&] { return Health().health > Health().maxHealth / 2; }, 20);
    EXPECT_GT(Health().health, Health().maxHealth / 2);
}

TEST_F(ClientMatchTest, VibratesWhenThePlayerIsHit) {
    Begin();
    int pulses = 0;
    // Counts pulses with some strength; a call with amplitude 0 is not a pulse.
    Engine::Haptics::Of(client.world).SetMotor([&](float amplitude, float, float) { pulses += amplitude > 0; });
    Settings::VibrationsOn = true;
    Health().Damage(nullptr, 1, true);
    EXPECT_EQ(pulses, 1);
    client.Destroy(0, 1);
    EXPECT_EQ(pulses, 2);
    // The player hits someone else here, so the count stays at 2.
    client.Destroy(1, 0);
    EXPECT_EQ(pulses, 2);
}

TEST_F(ClientMatchTest, BotsThatMayNotShootDoNotAim) {
    protos::MatchInfo& match = ClientData::Current().matchData.matchInfo;
    match = DescribePractice(client.configs, "deathmatch", "desert", ClientMatch::Ann());
    // Only the first bot gets this setup. Jet 3, on the same team, serves as the comparison and
    // still aims.
    protos::DumbBotSetup& setup = *match.mutable_players(1)->mutable_dumb_bot_setup();
    setup.set_enabled(true);
    setup.set_life_percent(1);
    client.Load();
    client.Start();
    EXPECT_FALSE(client.match->GetJet(1)->Get<AutoShootSystem>()->Enabled());
    EXPECT_TRUE(client.match->GetJet(3)->Get<AutoShootSystem>()->Enabled());
}

TEST(PracticeMatchTest, DistributesFiveBotsOverTwoTeams) {
    ClientMatch client;
    for (int team : {1, 2}) {
        const protos::MatchInfo match =
            DescribePractice(client.configs, "payload", "desert", ClientMatch::Ann(team), {"Heron"});
        std::vector<int> teams;
        for (auto& player : match.players()) teams.push_back(player.team_id());
        // Turns 1 into 2 and 2 into 1.
        const int enemy = 3 - team;
        // Ann comes first and the teams alternate, which gives three players each whichever team
        // she is on.
        EXPECT_THAT(teams, ElementsAre(team, enemy, team, enemy, team, enemy));
        EXPECT_EQ(match.players(1).name(), "Heron");
        // Only one name was given. The second bot gets a default name that counts its position
        // among the bots, hence Bot2 and not Bot1.
        EXPECT_EQ(match.players(2).name(), "Bot2");
    }
}

}  // namespace
