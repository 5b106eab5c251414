/*
 * Covers the arena from its text formatting up to whole matches. The first tests need only a world
 * and check titles, powers and the timing of the booths in which aircraft fire. The others share a
 * fixture that logs in and fetches the arena, then they click through the squad, line-up, match,
 * summary and history screens. They compare what the views show with the arena cache, which can
 * change some frames after a click.
 */
#include <gmock/gmock.h>

#include "data/social/TextLengths.h"
#include "engine/ui/text/Text.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/arena/MetagameArenaCache.h"
#include "metagame/arena/MetagameArenaRequestor.h"
#include "protocol/social/arena_match.pb.h"
#include "screens/ScreenTest.h"
#include "screens/arena/ArenaChallengeLineupViewController.h"
#include "screens/arena/ArenaLocalizer.h"
#include "screens/arena/ArenaMatchViewController.h"
#include "screens/arena/ArenaSquadViewController.h"
#include "screens/arena/ArenaSummaryViewController.h"
#include "screens/arena/ArenaViewController.h"
#include "screens/arena/BattleHistoryViewController.h"
#include "screens/hangar/scene/AircraftBooths.h"

using namespace Stratolance;
using testing::ElementsAre;

TEST(ArenaTexts, StartWithCapitalsAndSeparateWords) {
    Engine::World world;
    // Texts with spaces only get a capital at the start, which has to work for a letter of several
    // bytes such as "ü" too. Keys without spaces are also split into words.
    constexpr std::pair<const char*, const char*> Texts[] = {
        {"a_b", "B"},
        {"top3", "Top 3"},
        {"bestRank_ofAll", "Best Rank Of All"},
        {"your squad is full", "Your squad is full"},
        {"Reach position 10", "Reach position 10"},
        {"in die (neue) Staffel von Ana", "In die (neue) Staffel von Ana"},
        {"über 10", "Über 10"},
        {"", ""}};
    for (auto [text, title] : Texts) EXPECT_EQ(ArenaLocalizer::TitleCase(text), title);
    // Powers keep three significant digits, so 1234 becomes "1.23k". The unit is chosen before
    // rounding, which is why 999,999 gives "1000k" and not "1M".
    constexpr std::pair<int64_t, const char*> Powers[] = {
        {0, "0"}, {999, "999"}, {1234, "1.23k"}, {999'999, "1000k"}, {1'000'000, "1M"}, {1'500'000'000, "1.5B"}};
    for (auto [power, text] : Powers) EXPECT_EQ(ArenaLocalizer::FormatPower(power), text);
}

TEST(ArenaBooths, ShowEachTurnOnceTheAircraftHasLoaded) {
    Engine::World world({.content = "content"});
    auto& table = Engine::Entity::Create("Booths").Add<AircraftBoothTable>();
    AircraftBoothView& booth = table.CreateBoothView("me", "titan");
    EXPECT_EQ(booth.Owner().LocalPosition().y, 10000);
    int shots = 0;
    float progress = 0;
    const auto run = [&](double seconds) {
        // The small tolerance avoids an extra frame. Ten steps of 0.1 add up to slightly less than
        // 1 in floating point, so run(1) would otherwise take eleven.
        for (double time = 0; time < seconds - 0.001; time += 0.1) world.RunFrame(0.1);
    };
    protos::TurnData turn;
    // Loading takes two seconds. One second brings the progress to about a half, and the pause of
    // five seconds adds nothing. The next 1.2 seconds complete the loading and fire the first
    // shot, while the second turn has to load anew.
    booth.StartAttackSequence(
        2, {TurnData(turn), TurnData(turn)}, [&](const TurnData&) { ++shots; }, [&](float value) { progress = value; });
    run(1);
    booth.PauseAttackSequence();
    run(5);
    EXPECT_NEAR(progress, 0.5f, 0.06f);
    booth.PlayAttackSequence();
    run(1.2);
    EXPECT_EQ(shots, 1);
    run(10);
    EXPECT_EQ(shots, 2);
    EXPECT_GE(progress, 1);

    bool dismissed = false;
    table.CreateBoothView("me", "falcon")
        .StartAttackSequence(
            2, {}, [](const TurnData&) {},
            [&](float) { EXPECT_FALSE(dismissed) << "called after the sequence was dismissed"; });
    table.Dismiss();
    // Set only after Dismiss has returned, so a last call during the dismissal would be allowed,
    // but none in the frame that follows.
    dismissed = true;
    run(0.1);
    EXPECT_EQ(table.CreateBoothView("me", "titan").Owner().LocalPosition().y, 10000)
        << "the next match starts in the first position again";
}

// Starts each test logged in and with the arena in the cache, which Arena() relies on because it
// dereferences the cached data unchecked.
class ArenaScreens : public ServedScreenTest {
protected:
    ArenaScreens() {
        LogIn();
        Fetch();
    }
    void Fetch() {
        bool fetched = false;
        requestors.arena->GetArena([&] { fetched = true; });
        Support::RunUntil(world, [&] { return fetched; });
    }
    // Reads the cache on each call, so conditions that wait for a change see the newest data.
    const ArenaInfo& Arena() const { return *caches.arena->ArenaInfo(); }
};

TEST_F(ArenaScreens, ThePlayerArrangesTheirSquad) {
    EXPECT_EQ(Arena().ranking.size(), 51u) << "the best fifty and the player";
    wireframe.PresentViewController(factory.CreateArenaViewController());
    Run(5);
    world.FindFirst<ArenaView>()->editSquadButton->Click();
    Run(5);
    auto& view = *world.FindFirst<ArenaSquadView>();
    ASSERT_EQ(Arena().squad.AmountOfSlotsInUse(), 1) << "a new player has one aircraft";
    const std::string only = caches.aircrafts->SelectedAircraftId();
    // The name of the only aircraft must appear on exactly one label, so neither a missing nor a
    // repeated name passes.
    const auto labels = view.squadSlots->Owner().GetAllInChildren<Engine::Text>();
    EXPECT_EQ(std::ranges::count(labels, configs.Aircrafts().GetAircraftById(only)->GetNameLocalized(),
                                 [](auto* label) { return label->GetText(); }),
              1);
    ASSERT_TRUE(view.removeButton->IsActiveAndEnabled());
    view.removeButton->Click();
    Run(5);
    EXPECT_EQ(Arena().squad.AmountOfSlotsInUse(), 1) << "the last aircraft can't be removed";
    wireframe.TopMostViewController()->SelfDismiss();
    Run(5);

    // Moves the aircraft to an empty slot.
    view.squadSlots->OnSelect(*Arena().squad.FindAircraft(only));
    // The first selection picks the aircraft and this one names its destination. The cache follows
    // later, hence the wait.
    view.squadSlots->OnSelect(ArenaSquadSlotName::RearBottom);
    Support::RunUntil(world, [&] { return Arena().squad.FindAircraft(only) == ArenaSquadSlotName::RearBottom; });
    // Nothing happens to an empty slot unless another one is selected.
    Run(5);
    view.squadSlots->OnSelect(ArenaSquadSlotName::FrontTop);
    Run(5);
    EXPECT_EQ(Arena().squad.FindAircraft(only), ArenaSquadSlotName::RearBottom);
}

/// The opponent's aircraft loads twice as fast as the player's.
TEST_F(ArenaScreens, AReplayShowsAShotOnceItsAircraftHasLoaded) {
    const std::string me = caches.player->PlayerId(), opponent = "zoe";
    protos::ArenaMatchResponse fight;
    // Both sides get the same aircraft, slot and durability, so only the fire rate can decide who
    // shoots first.
    for (const std::string& player : {me, opponent}) {
        protos::ArenaSquadInfo& squad = *fight.add_arena_squad_info();
        squad.set_player_id(player);
        protos::ArenaAircraft aircraft;
        aircraft.set_slot("rear_top");
        aircraft.set_aircraft_id("dart");
        aircraft.mutable_arena_aircraft_attributes()->set_durability(100);
        // The value acts as a loading time, so 0.5 is ready in half the time of 1.
        aircraft.mutable_arena_aircraft_attributes()->set_fire_rate(player == me ? 1 : 0.5f);
        Protocol::Set(*squad.mutable_arena_aircrafts(), "dart", aircraft);
    }
    // The player's turn is listed first although the opponent has to fire first. A replay that
    // merely followed the list would damage the wrong side.
    for (const std::string& player : {me, opponent}) {
        protos::TurnData& turn = *fight.add_turn_data();
        turn.set_player_id(player);
        turn.set_attacker_slot("rear_top");
        turn.set_defender_slot("rear_top");
        turn.set_damage(player == me ? 100 : 40);
    }
    fight.mutable_winner()->set_player_id(me);
    fight.mutable_loser()->set_player_id(opponent);
    caches.arena->UpdateCache(ArenaMatch(fight));
    world.GetScenes().Load("HangarScene");
    Run(3);
    wireframe.PresentViewController(factory.CreateArenaMatchViewController());
    const auto& view = *world.FindFirst<ArenaMatchView>();
    const auto &own = *view.slotsA.front(), &other = *view.slotsB.front();
    // Reads the health bar by the name of its entity. The result of the search is dereferenced at
    // once, so the slot must contain a "healthFill".
    const auto health = [](const ArenaSquadSlotView& slot) {
        const auto bars = slot.Owner().GetAllInChildren<Engine::Image>();
        return (*std::ranges::find(bars, "healthFill", [](auto* bar) { return bar->Owner().Name(); }))->FillAmount();
    };
    // Advances frame by frame and stops at the first damage, before a second shot can blur who
    // fired first. The limit ends the test if no shot is ever shown.
    for (int frames = 0; frames < 3000 && health(own) == 1 && health(other) == 1; ++frames) Run(1);
    EXPECT_LT(health(own), 1);
    EXPECT_EQ(health(other), 1);
}

TEST_F(ArenaScreens, AChallengeIsShownAndSummarised) {
    wireframe.PresentViewController(factory.CreateArenaViewController());
    Run(5);
    // Copied before the challenge, because the arena data changes once the attempt is used.
    const int attempts = Arena().GetDailyMatchCountData().AttemptsCount();
    world.FindFirst<ArenaView>()->challengeButton->Click();
    Run(5);
    auto* rows = &*world.FindFirst<ArenaChallengeLineupView>()->rowsContainer;
    // The line-up has one row for each challenger who is still available.
    ASSERT_EQ(rows->ChildCount(), caches.arena->AvailableChallengersCount());
    rows->GetInChildren<ArenaLineupEntry>()->Challenge();
    // The back key comes too late, because the attempt is already used.
    wireframe.TopMostViewController()->OnAppBackKeyPressed();
    Support::RunUntil(world, [&] { return world.FindFirst<ArenaMatchView>() != nullptr; });
    EXPECT_EQ(Arena().GetDailyMatchCountData().AttemptsCount(), attempts - 1);
    world.FindFirst<ArenaMatchView>()->skipButton->Click();
    Run(5);
    ASSERT_TRUE(world.FindFirst<ArenaSummaryView>());
    EXPECT_FALSE(world.FindFirst<ArenaMatchView>());
    // Skipping the match must leave time running at its normal speed for the screens that follow.
    EXPECT_EQ(world.Time().Scale(), 1);

    world.FindFirst<ArenaSummaryView>()->backToArenaButton->Click();
    Run(5);
    world.FindFirst<ArenaView>()->battleHistoryButton->Click();
    Run(5);
    // The player is new, so the history holds just the fight from this test.
    EXPECT_EQ(world.FindFirst<BattleHistoryView>()->rowsContainer->ChildCount(), 1);
}

TEST_F(ArenaScreens, TheSummaryHasRoomForTheLongestNames) {
    SummaryInfo player;
    // "W" is among the widest letters in proportional fonts, so a name of the greatest length made
    // of it needs the most room.
    player.PlayerEntry.name = std::string(TextLengths::MaxPlayerName, 'W');
    player.PlayerEntry.clanTag = std::string(TextLengths::MaxClanTag, 'W');
    player.PlayerEntry.position = 1234;
    player.PlayerEntry.squadPower = 123'456;
    player.PlayerEntry.trophies = 1234;
    player.PlayerEntry.hasTrophies = true;
    player.PlayerEntry.SetupRankAndFlag(collections.flags, configs.Ranks());
    // The same entry stands on both sides, so each of the two name views has to fit the longest
    // name.
    wireframe.PresentViewController(factory.CreateArenaSummaryViewController(player, player));
    Run(5);
    const auto names = world.FindFirst<ArenaSummaryView>()->Owner().GetAllInChildren<PlayerNameView>();
    // Without this count, a summary with no name views would pass the loop below unchecked.
    EXPECT_EQ(names.size(), 2u);
    for (const PlayerNameView* name : names) {
        EXPECT_FALSE(name->Owner().GetInChildren<Engine::Text>()->Layout().Cut());
    }
}
