/*
 * Checks what surrounds the fight: the introduction, the bar with time and scores, the score
 * table, and the pages with the result and the rewards. The derived fixtures add ships and a bar
 * for a chosen mode, six jets with a referee, or a made-up result of a match that isn't played. A
 * view is given its data by setup methods, and the tests then read its widgets by name, often
 * after some ticks for animations. Some tests change or deliver data late on purpose.
 */
#include "data/RemoteConfigCollection.h"
#include "data/match/GamemodesData.h"
#include "data/progress/RankData.h"
#include "engine/world/EntityLoader.h"
#include "libs/clock/AppDateTime.h"
#include "match/control/rules/GamemodeReferees.h"
#include "match/hud/HudTest.h"
#include "match/hud/intro/TimerView.h"
#include "match/hud/progress/ShipProgressionView.h"
#include "match/hud/results/MatchEndView.h"
#include "match/hud/results/ScoreTableView.h"

namespace Stratolance::Match {

TEST_F(HudTest, TheIntroWaitsForInstructions) {
    MatchData data;
    data.matchInfo.set_gamemode_key("freeForAll");
    TimerViewController timer(data);
    EXPECT_EQ(timer.TotalPlayers(), 6);
    timer.View()->Owner().SetActive(true);
    timer.SetMatchInfo("freeForAll", "desert", Team::TeamId5, false, {});
    const Engine::Entity& waitingSign = PartOf(timer.View()->Owner(), "waitingSign");
    EXPECT_TRUE(waitingSign.ActiveSelf());
    // The fifth of six players is the local one. Players 1 to 3 fill the list of allies, so 4, 5
    // and 6 become the enemies, and the local player is found at index 1 there.
    for (int team = 1; team <= 6; ++team) {
        timer.AddPlayer({.isPlayer = team == 5, .name = "Pilot " + std::to_string(team), .team = Team(team)});
    }
    EXPECT_EQ(timer.View()->AllyTags().size(), 3u) << "without teams, the first three players are listed as allies";
    EXPECT_EQ(timer.View()->LocalPlayerTag(), timer.View()->EnemyTags()[1]);

    timer.ShowMatchInfo();
    EXPECT_FALSE(waitingSign.ActiveSelf()) << "the instructions and the countdown take its place";
    // The handler holds the countdown back by 4 seconds. The requested time is 5000 ms after the
    // call, so the result has to be about 5000 + 4000 = 9000 ms after it.
    timer.View()->BeforeCountDownHandler = [] { return Engine::Delay(Engine::TimeSpan::FromSeconds(4)); };
    const int64_t called = NetTime::UnixTime();
    auto counting = timer.CountDown(called + 5000);
    arena.Tick(170);
    EXPECT_EQ(Written(*timer.View(), "textCountdown"), "4");
    arena.Tick(160);
    EXPECT_FALSE(counting.Done());
    arena.Tick(60);
    ASSERT_TRUE(counting.Done());
    EXPECT_NEAR(double(counting.Result() - called), 9000, 100);
}

TEST_F(HudTest, ShowsTheTimeThatIsLeft) {
    ShipProgressionViewController bar("deathmatch");
    struct Row {
        float eta;
        bool infinite;
        const char* text;
    };
    // Fractions are rounded up, so 125.2 seconds appear as 126, which is 2:06. Times below zero
    // are shown as 0:00, and the infinite flag adds its sign to that.
    for (const Row& row : {Row{125.2f, false, "2:06"}, Row{59, false, "0:59"}, Row{-3, false, "0:00"},
                           Row{2, false, "0:02"}, Row{-3, true, "0:00 (∞)"}}) {
        bar.SetTimer(row.eta, row.infinite);
        EXPECT_EQ(Written(*bar.View(), "counterText"), row.text);
    }
}

struct ProgressTest : HudTest {
    GameplayShipsController& ships = *Engine::MakeFromTemplate("match/Ships").Get<GameplayShipsController>();
    ShipPathsSystem& paths = *Engine::MakeFromTemplate("environments/archipelago/ShipPaths").Get<ShipPathsSystem>();
    MatchData data;

    // The mode and the ships are prepared first, since the bar's Setup receives both. The bar is
    // also given the referee, so tests declare the referee first and it is destroyed last.
    std::unique_ptr<ShipProgressionViewController> MakeBar(const char* mode, MatchReferee& referee) {
        data.matchInfo.set_gamemode_key(mode);
        const Gamemode& rules = arena.configs.GamemodesData().GetGamemode(mode);
        ships.Initialize({.gamemodeKey = mode, .gamemode = rules, .paths = paths, .partMaxHealth = 1});
        auto bar = std::make_unique<ShipProgressionViewController>(mode);
        bar->View()->Owner().SetActive(true);
        bar->Setup(Team::TeamId1, ships, referee.GetPlayersSorted(), data, referee);
        return bar;
    }
};

TEST_F(ProgressTest, TheScoreBarShowsWhatDecidesTheMode) {
    AddJet(Team::TeamId2, {300, 1000, 0});
    MatchReferee::Jets jets;
    // The cast relies on the arena containing no controllers other than those of jets. The
    // fixture's jet is expected at index 0, as its kills have to count for the allies.
    for (SystemsController* one : ComponentsContainer<SystemsController>::ListIterator()) {
        jets.push_back(static_cast<JetSystemsController*>(one));
    }
    const int goal = arena.configs.GamemodesData().GetMaxScore("deathmatch");
    DeathmatchMatchReferee referee(jets, goal, arena.configs.Scores().RemoteConfig().deathmatch);
    auto bar = MakeBar("deathmatch", referee);
    int kills = 0;
    for (int i = 0; i < 3; ++i) referee.IncrementScoreKill(jets[0], nullptr, *jets[1], false, kills, {});
    EXPECT_EQ(Written(*bar->View(), "allyTeamScore"), "3");
    EXPECT_NEAR(Part<Engine::Image>(*bar->View(), "allyTeamScoreBar").FillAmount(), 3 / float(goal), 0.01f);
}

TEST_F(ProgressTest, MarksDestroyedShipsAtThePositionOfTheConvoy) {
    DeathmatchMatchReferee referee({&jet}, 15, arena.configs.Scores().RemoteConfig().deathmatch);
    auto bar = MakeBar("payload", referee);
    // With 80 of 100 seconds left, a fifth of the time has passed, so the convoy is no longer at
    // its start. The tick updates its icon before the ship is destroyed, and the mark has to
    // appear at the same place.
    bar->SetStartingEta(100);
    bar->SetTimer(80, false);
    arena.Tick();
    Ship& ship = *ships.ActiveShips()[0];
    for (auto& part : ship.ShipParts()) part->healthComponent->Damage(nullptr, 1e6f);
    arena.Tick();
    EXPECT_NEAR(PartOf(bar->View()->Owner(), "destroyedShipsIndicator1").Position().x,
                PartOf(bar->View()->Owner(), "shipIcon").Position().x, 1);
}

TEST_F(ProgressTest, TheFlagOfAJetDisappearsWhileItIsDestroyed) {
    MatchReferee::Jets jets = {&jet, &AddJet(Team::TeamId1, {300, 1000, 0}), &AddJet(Team::TeamId2, {600, 1000, 0})};
    for (size_t i = 0; i < jets.size(); ++i) jets[i]->idComponent->jetIndex = int(i);
    DeathmatchMatchReferee referee(jets, 15, arena.configs.Scores().RemoteConfig().deathmatch);
    auto bar = MakeBar("payload", referee);
    bar->SetPlayersPerTeam(3);
    bar->OnJetDisabled(1, Team::TeamId1, false);
    bar->OnJetDisabled(0, Team::TeamId1, true);
    bar->OnJetRespawn(0, Team::TeamId1);
    bar->OnJetDisabled(2, Team::TeamId2, false);
    const auto flags = [&](const char* side) {
        std::string shown;
        auto& team = Part<UiTeamContainer>(*bar->View(), side);
        for (int i = 0; i < 3; ++i) shown += team.Icon(i)->Owner().ActiveSelf() ? 'x' : '-';
        return shown;
    };
    // Three places are shown on both sides, even where no jet was added. On the first side, jet 1
    // stays destroyed while jet 0 is back, which gives x-x. Jet 2 is the first one of the other
    // side, so its flag is in place 0 there, not in place 2.
    EXPECT_EQ(flags("team1Container"), "x-x");
    EXPECT_EQ(flags("team2Container"), "-xx");
}

struct ScoreTableTest : HudTest {
    MatchReferee::Jets jets = AddJets();
    DeathmatchMatchReferee referee{jets, 20, arena.configs.Scores().RemoteConfig().deathmatch};
    const std::vector<ScoreComponent*>& scores = ComponentsContainer<ScoreComponent>::ListIterator();

    MatchReferee::Jets AddJets() {
        MatchReferee::Jets all{&jet};
        for (int i = 1; i < 6; ++i) {
            // Even numbers belong to the player's team and odd ones to the enemy, so both have
            // three jets.
            all.push_back(&AddJet(i % 2 ? Team::TeamId2 : Team::TeamId1, {float(i) * 300, 1000, 0}));
        }
        return all;
    }
};

TEST_F(ScoreTableTest, FollowsTheRanking) {
    ScoreTableViewController table;
    EXPECT_THROW(table.View()->Setup("deathmatch", 0, *jet.teamComponent, {scores.front()}, referee),
                 std::invalid_argument);
    table.View()->Setup("deathmatch", 0, *jet.teamComponent, scores, referee);
    auto rows = table.View()->Owner().GetAllInChildren<ScorePlayerInfo>(true);
    int kills = 0;
    // The kill comes after Setup but before Show, so the table has to use the ranking at the time
    // it is shown. Jet 4 belongs to the player's team and has to move to its top.
    referee.IncrementScoreKill(jets[4], nullptr, *jets[1], false, kills, {});
    jets[4]->scoreComponent->SetTargets(2);
    table.View()->Owner().SetActive(true);
    table.View()->Show();
    arena.Tick();
    auto shown = table.View()->Owner().GetAllInChildren<ScorePlayerInfo>();
    ASSERT_EQ(shown.size(), 6u);
    EXPECT_EQ(Written(*shown.front(), "killsText"), "1") << "the best player of the player's own team is on top";
    EXPECT_EQ(Written(*shown.front(), "positionText"), "1st");
    EXPECT_EQ(Written(*shown.front(), "targetsText"), "2");
}

/// The result of a skirmish shows a flag above the number of destroyed ships, which differs from the number of parts.
TEST_F(ScoreTableTest, PartsOfShipsHaveTheSamePictureAsInTheResult) {
    for (auto [mode, picture] : {std::pair("skirmish", "icon-ship"), {"payload", "icon-objective"}}) {
        ScoreTableViewController table;
        table.View()->Setup(mode, 0, *jet.teamComponent, scores, referee);
        table.View()->Owner().SetActive(true);
        table.View()->Show();
        const auto& header = *table.View()->Owner().GetInChildren<ScoreTablePlayerInfoListHeader>();
        const auto& icon = *PartOf(header.Owner(), "objectivesIcon").GetInChildren<Engine::Image>();
        EXPECT_EQ(icon.GetPicture().Name(), picture) << mode;
    }
}

// A finished match of two teams: pilots 0 to 2 are in team 0, which won, and pilots 3 to 5 in team
// 1. Kills and points grow with the number, so Pilot 2 is the best winner and Pilot 5 the best
// overall. Where a test passes "4" as the player, it takes the losers' view, and the winners are
// the enemies.
struct MatchEndTest : HudTest {
    MatchResult result;
    ResultSources sources{arena.collections, arena.configs};

    MatchEndTest() {
        result.gameMode = "deathmatch";
        // This is 12 * 60 + 34 seconds, shown as 12:34.
        result.duration = 754;
        result.winners = {0};
        result.teams.resize(2);
        result.teamResultSorted = {0, 0, 0, 1, 1, 1};
        for (int i = 0; i < 6; ++i) {
            PlayerEndMatchResult player;
            player.playerId = std::to_string(i);
            player.displayInfo.name = "Pilot " + player.playerId;
            player.kills = i;
            player.score = 100 * i;
            result.teams[size_t(i / 3)].players.push_back(player);
        }
        result.teams[0].finalMatchScore = 20;
    }
    static std::string NameIn(const Engine::Component& row) { return Written(row, "playerNameText"); }
};

TEST_F(MatchEndTest, TheBreakdownIsSortedByAnyColumn) {
    auto& results = Engine::MakeView<MatchResultsView>();
    results.Owner().SetActive(true);
    results.Setup(sources, result, "4");
    results.ToggleToQuantityScoreBreakDown();
    auto& view = *results.Owner().GetInChildren<EndMatchScoreBreakdownView>();
    auto lines = [&] { return view.Owner().GetAllInChildren<EndMatchScoreBreakdownItem>(); };
    ASSERT_EQ(lines().size(), 6u);
    EXPECT_NE(NameIn(*lines()[0]).find("Pilot 2"), std::string::npos)
        << "the best player of the winning team is on top";
    // The winners come first, in the order 2, 1, 0. So the third line belongs to Pilot 0, whose
    // zero kills are written as a dash.
    EXPECT_EQ(Written(*lines()[2], "killsText"), "-");
    view.OrderByColumn("kills");
    EXPECT_NE(NameIn(*lines()[0]).find("Pilot 5"), std::string::npos);
    view.ShowMultipliedScore();
    const GameModeScores& rules = arena.configs.Scores().ScoreConfigPerGameMode().at("Deathmatch");
    EXPECT_EQ(Written(*lines()[0], "killsText"), std::to_string(ScoreUtils::EvaluateKillsScore(5, rules)));
}

TEST_F(MatchEndTest, OnlyTheWinnersHaveACrown) {
    auto& results = Engine::MakeView<MatchResultsView>();
    results.Owner().SetActive(true);
    // Player 4 is in team 1, so a win of team 0 gives the crown to the enemies. The same view is
    // set up again for each case, so a badge from the case before has to be switched off, and
    // without winners both are hidden.
    for (const std::vector<int32_t>& winners : {std::vector<int32_t>{0}, {1}, {}}) {
        result.winners = winners;
        results.Setup(sources, result, "4");
        EXPECT_EQ(PartOf(results.Owner(), "allyWinnerBadge").ActiveSelf(), winners == std::vector<int32_t>{1});
        EXPECT_EQ(PartOf(results.Owner(), "enemyWinnerBadge").ActiveSelf(), winners == std::vector<int32_t>{0});
    }
}

TEST_F(MatchEndTest, TheContinueButtonShowsAllStagesOfTheResult) {
    auto& view = Engine::MakeView<MatchEndView>();
    view.Owner().SetActive(true);
    view.SetupResultsViews(sources, true, "4", result.GetWinnerTeams(), result);
    bool done = false;
    auto subscription = view.OnContinueClick.Subscribe([&] { done = true; });
    auto& results = *view.Owner().GetInChildren<MatchResultsView>(true);
    auto& next = Part<Engine::Button>(results, "RightButton");
    EXPECT_FALSE(next.Owner().ActiveSelf());
    view.ShowMvpView();
    view.ShowOstrelView();
    auto tags = view.Owner().GetAllInChildren<OstrelView>();
    ASSERT_EQ(tags.size(), 1u);
    arena.Tick(90);
    EXPECT_NE(NameIn(*tags[0]).find("Pilot 2"), std::string::npos);
    ASSERT_TRUE(next.Owner().ActiveSelf());
    next.Click();
    EXPECT_TRUE(results.IsShowingScoreTable());
    EXPECT_NE(NameIn(*results.Owner().GetInChildren<EndMatchScorePlayerInfo>()).find("Pilot 5"), std::string::npos)
        << "the best player comes first";
    EXPECT_EQ(Written(results, "matchDuration"), "12:34");
    // LeftButton switches between the two pages of the results without a step back in the
    // sequence: the next click on RightButton leads to the rewards, not to the score table again.
    Part<Engine::Button>(results, "LeftButton").Click();
    EXPECT_TRUE(results.IsShowingQuantityScoreBreakDown());
    next.Click();
    EXPECT_TRUE(view.Rewards().Owner().ActiveSelf());
    EXPECT_FALSE(done);
    next.Click();
    EXPECT_TRUE(done);
}

TEST_F(MatchEndTest, BarsMoveInFromBothSidesBehindTheWinners) {
    for (const char* language : {"en-US", "ar"}) {
        Engine::Fonts::Current().SetLanguage(language);
        auto& view = Engine::MakeView<MatchEndView>();
        view.Owner().SetActive(true);
        view.SetupResultsViews(sources, true, "4", result.GetWinnerTeams(), result);
        view.ShowOstrelView();
        const auto corners = [&](const char* bar) { return Part<Engine::Image>(view, bar).GetRect().WorldCorners(); };
        arena.Tick();
        // At first the bars are entirely outside the screen, which is 1920 wide: the left bar's
        // right edge is below 0 and the right bar's left edge beyond 1920. Later their outer edges
        // sit on the screen's edges. The same numbers hold for Arabic, so the bars aren't
        // mirrored.
        EXPECT_LT(corners("leftBars1")[2].x, 0) << language;
        EXPECT_GT(corners("rightBars1")[0].x, 1920) << language;
        arena.Tick(90);
        EXPECT_FLOAT_EQ(corners("leftBars1")[0].x, 0) << language;
        EXPECT_FLOAT_EQ(corners("rightBars1")[2].x, 1920) << language;
        view.Owner().DestroyNow();
    }
}

TEST_F(MatchEndTest, ADoubleClickContinuesByOnePage) {
    auto& view = Engine::MakeView<MatchEndView>();
    view.Owner().SetActive(true);
    view.SetupResultsViews(sources, true, "4", result.GetWinnerTeams(), result);
    view.ShowOstrelView();
    arena.Tick(90);
    auto& results = *view.Owner().GetInChildren<MatchResultsView>(true);
    const auto corners = Part<Engine::Button>(results, "RightButton").GetRect().WorldCorners();
    const auto clickTwice = [&] {
        // These clicks reach the button through the interface's input, unlike the direct calls of
        // Click() in the test of all stages, which count without a tick in between. The second
        // click follows after 8 ticks and must be ignored. The next pair starts 8 + 8 + 20 = 36
        // ticks after the first click, and by then the button has to respond again.
        for (int i = 0; i < 2; ++i) {
            Engine::InterfaceInput::Of(arena.world)
                .Click({(corners[0].x + corners[2].x) / 2, (corners[0].y + corners[2].y) / 2});
            arena.Tick(8);
        }
    };
    clickTwice();
    EXPECT_TRUE(results.IsShowingScoreTable());
    EXPECT_FALSE(view.Rewards().Owner().ActiveSelf());
    arena.Tick(20);
    clickTwice();
    EXPECT_TRUE(view.Rewards().Owner().ActiveSelf());
}

TEST_F(MatchEndTest, TheRankingDecidesInModesWithoutTeams) {
    result.gameMode = "freeForAll";
    // Keeps the two teams of the fixture and adds four. The loop replaces their lists of players,
    // so that each team has a single one.
    result.teams.resize(6);
    result.winners = {4};
    // Pilot 5 has the highest score, 500, but team 4 leads this list and is the winner, so the
    // view has to present Pilot 4.
    result.teamResultSorted = {4, 5, 0, 1, 2, 3};
    for (int i = 0; i < 6; ++i) {
        PlayerEndMatchResult player;
        player.playerId = std::to_string(i);
        player.displayInfo.name = "Pilot " + player.playerId;
        player.score = 100 * i;  // Points don't decide the ranking.
        result.teams[size_t(i)].players = {player};
    }
    auto& view = Engine::MakeView<MatchEndView>();
    view.Owner().SetActive(true);
    view.SetupResultsViews(sources, true, "0", result.GetWinnerTeams(), result);
    view.ShowOstrelView();
    arena.Tick(90);
    EXPECT_NE(NameIn(*view.Owner().GetInChildren<OstrelView>()).find("Pilot 4"), std::string::npos);
}

/// The server's answer with the rewards may be slow.
TEST_F(MatchEndTest, RewardsAreShownOnceTheyHaveArrived) {
    auto& view = Engine::MakeView<MatchEndView>();
    view.Owner().SetActive(true);
    MatchRewardsPanel& panel = view.Rewards();
    panel.Owner().SetActive(true);
    const RankData& ranks = arena.configs.Ranks();
    const Rank &first = *ranks.GetFirst(), &second = *ranks.GetNext(first);
    int promotions = 0;
    auto subscription = panel.OnRankUp.Subscribe([&](const Rank&, const Rank&) { ++promotions; });
    // Play comes before the rewards are known, so the panel has to wait and then go on by itself
    // when SetupRewardsView delivers them.
    panel.Play([](bool) {});
    arena.Tick(200);
    EXPECT_TRUE(PartOf(panel.Owner(), "waiting").ActiveSelf());
    bool connected = true;
    // The panel asks this function while it waits, so a change of the connection has to show after
    // one tick, with one of the two signs replacing the other.
    panel.IsConnected = [&] { return connected; };
    for (const bool now : {false, true}) {
        connected = now;
        arena.Tick();
        EXPECT_EQ(PartOf(panel.Owner(), "counting").ActiveSelf(), now);
        EXPECT_EQ(PartOf(panel.Owner(), "disconnected").ActiveSelf(), !now);
    }
    // The experience ends exactly at the threshold of the second rank. Reaching it is enough for
    // the promotion, and there must be one event, not two.
    panel.SetupRewardsView({.oldXp = first.xpNeeded, .newXp = second.xpNeeded, .rankData = &ranks});
    arena.Tick(100);
    EXPECT_FALSE(PartOf(panel.Owner(), "waiting").ActiveSelf());
    EXPECT_EQ(promotions, 1);
}

TEST_F(MatchEndTest, BonusesAreAddedToTheExperience) {
    auto& view = Engine::MakeView<MatchEndView>();
    view.Owner().SetActive(true);
    MatchRewardsPanel& panel = view.Rewards();
    panel.Owner().SetActive(true);
    const RankData& ranks = arena.configs.Ranks();
    const Rank &first = *ranks.GetFirst(), &second = *ranks.GetNext(first);
    // The experience grows by 50 + 100 = 150, with the bonus already included: 100 for the match
    // times 1.5. The text starts with these two factors and ends with the product. On the way, the
    // threshold of the second rank is passed once.
    panel.SetupRewardsView({.oldXp = second.xpNeeded - 50,
                            .newXp = second.xpNeeded + 100,
                            .rankData = &ranks,
                            .rewardMultiplierFactor = 1.5f,
                            .hasWon = true,
                            .lootboxSlotsFull = true});
    EXPECT_TRUE(Written(panel, "xpRewardText").starts_with("+100 x1.5"));
    EXPECT_TRUE(PartOf(panel.Owner(), "lootboxSlotsFull").ActiveSelf());
    std::vector<std::string> ranksReached;
    auto subscription = panel.OnRankUp.Subscribe([&](const Rank&, const Rank& now) { ranksReached.push_back(now.id); });
    // Starts as true, so the check right after Play proves that the callback was called with false
    // at once.
    bool ready = true;
    panel.Play([&](bool value) { ready = value; });
    EXPECT_FALSE(ready) << "not ready until the new rank has been shown";
    arena.Tick(260);
    EXPECT_TRUE(ready);
    EXPECT_EQ(ranksReached, std::vector{second.id});
    EXPECT_TRUE(Written(panel, "xpRewardText").starts_with("+150"));
}

TEST_F(MatchEndTest, OfOtherRewardsOnlyShardsAreShown) {
    auto& view = Engine::MakeView<MatchEndView>();
    view.Owner().SetActive(true);
    MatchRewardsPanel& panel = view.Rewards();
    panel.SetupRewardsView({.rankData = &arena.configs.Ranks()});
    panel.SetupRewardList({{RewardType::CURRENCY, "hard", 10}, {RewardType::CURRENCY, "epic_shard", 5}});
    // The 10 hard are in the list but get no place on the panel. The rare shards stay hidden
    // because the list has none.
    EXPECT_FALSE(PartOf(panel.Owner(), "hardRewardContainer").ActiveSelf());
    EXPECT_FALSE(PartOf(panel.Owner(), "shardRareObj").ActiveSelf());
    EXPECT_TRUE(PartOf(panel.Owner(), "shardEpicObj").ActiveSelf());
    EXPECT_EQ(Written(panel, "shardEpicAmountText"), "5");
}

TEST_F(MatchEndTest, CountsDownToTheEndOfTheLimitOnCoins) {
    auto& view = Engine::MakeView<MatchEndView>();
    view.Owner().SetActive(true);
    MatchRewardsPanel& panel = view.Rewards();
    panel.Owner().SetActive(true);
    // The limit ends 4 seconds from now. The text has to change within the first 100 ticks as the
    // time runs, and after 250 a fixed message has taken the countdown's place.
    const int64_t end = AppDateTime::UtcNow().ToUnixSeconds() + 4;
    panel.SetupSoftCurrencyRewards(
        {.capData = {.enabled = true, .multiplier = 0.5f, .periodEndUTC = end, .isInCap = true}});
    const std::string before = Written(panel, "matchSoftCurrencyCapBonusText");
    arena.Tick(100);
    const std::string later = Written(panel, "matchSoftCurrencyCapBonusText");
    arena.Tick(150);
    EXPECT_NE(before, later);
    EXPECT_EQ(Written(panel, "matchSoftCurrencyCapBonusText"), "match_soft_currency_limit_enabled");
}

TEST_F(MatchEndTest, ShowsEachBoxWonInTheMatch) {
    auto& view = Engine::MakeView<MatchEndView>();
    view.Owner().SetActive(true);
    MatchRewardsPanel& panel = view.Rewards();
    const Lootbox &first = *arena.collections.lootboxes.GetById("Bronze"),
                  &second = *arena.collections.lootboxes.GetById("Silver");
    // SetupNoLootbox empties the panel, and the boxes received after it add up. A second box of
    // the same kind raises the number on its line to +2.
    panel.SetupNoLootbox();
    panel.SetupReceivedLootbox(first);
    EXPECT_FALSE(PartOf(panel.Owner(), "secondLootboxImage").ActiveSelf());
    panel.SetupReceivedLootbox(first);
    EXPECT_EQ(Written(panel, "lootboxRewardText"), "+2 " + first.GetBoxLocalizedName());
    // Without this reset, the count would go on from 2. A different box gets a line and a picture
    // of its own.
    panel.SetupNoLootbox();
    panel.SetupReceivedLootbox(first);
    panel.SetupReceivedLootbox(second);
    EXPECT_EQ(Written(panel, "lootboxRewardText"),
              "+1 " + first.GetBoxLocalizedName() + "\n+1 " + second.GetBoxLocalizedName());
    EXPECT_TRUE(PartOf(panel.Owner(), "secondLootboxImage").ActiveSelf());
}

}  // namespace Stratolance::Match
