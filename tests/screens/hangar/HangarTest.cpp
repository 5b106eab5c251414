/*
 * Tests the hangar: its widgets, requests, restarts, camera, sounds and key navigation. A test
 * usually fills caches, presents a screen or makes a single widget, runs frames and then reads
 * texts, visibility or the routes of requests. The wall clock follows the fixture's field now,
 * which stands still while frames run, so a test moves it by hand and then runs frames in which
 * the widgets can notice. Requests wait in client.requests until a test answers or refuses them.
 * Many camera tests load HangarScene and let the camera settle before they measure.
 */
#include <gmock/gmock.h>

#include "core/preferences/Settings.h"
#include "data/events/SeasonalEventsData.h"
#include "engine/audio/AudioRecording.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/ui/InputScript.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/arena/MetagameArenaCache.h"
#include "metagame/battlepass/MetagameBattlePassCache.h"
#include "metagame/clans/MetagameClanCache.h"
#include "metagame/clanwars/MetagameClanWarsCache.h"
#include "metagame/cup/MetagameStratoCupCache.h"
#include "metagame/leaderboards/MetagameLeaderboardsCache.h"
#include "metagame/platform/PlatformSetup.h"
#include "metagame/player/MetagameTogglesCache.h"
#include "metagame/store/MetagamePurchasableItemsCache.h"
#include "platform/services/popups/page/NativePopupRenderer.h"
#include "protocol/account_match/authenticate.pb.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/account_match/feature_toggles.pb.h"
#include "protocol/economy/battle_pass.pb.h"
#include "protocol/platform/store/get_store_content_response.pb.h"
#include "protocol/social/arena.pb.h"
#include "protocol/social/arms_race.pb.h"
#include "protocol/social/clan_war_info.pb.h"
#include "protocol/social/leaderboard.pb.h"
#include "protocol/social/strato_cup.pb.h"
#include "screens/ScreenTest.h"
#include "screens/arena/ArenaViewController.h"
#include "screens/common/TopBarViewController.h"
#include "screens/hangar/HangarViewController.h"
#include "screens/hangar/OfferButtonCellView.h"
#include "screens/hangar/ScreenshotViewController.h"
#include "screens/hangar/scene/ClickableObject.h"
#include "screens/hangar/scene/FocusCameras.h"
#include "screens/hangar/scene/HangarController.h"
#include "screens/hangar/scene/HangarJet.h"
#include "screens/hangar/scene/HangarRoom.h"
#include "screens/store/StoreViewController.h"
#include "support/LogLines.h"
#include "ui/framework/overlays/KeyNavigation.h"

using namespace Stratolance;
using testing::HasSubstr;

namespace {

class HangarTest : public ScreenTest {
protected:
    HangarTest() {
        world.Time().SetWallClock([this] { return Engine::DateTime::FromUnixSeconds(now); });
    }
    template <class Widget>
    Widget& Make() {
        Widget& widget = Engine::MakeView<Widget>();
        widget.Owner().SetActive(true);
        return widget;
    }
    /// Returns all texts of the widget.
    static std::string Read(Engine::Component& widget) {
        std::string words;
        // The separator keeps neighbouring texts apart, so a search can't match across the end of
        // one and the start of the next.
        for (Engine::Text* text : widget.Owner().GetAllInChildren<Engine::Text>()) words += text->GetText() + "|";
        return words;
    }
    /// Runs for some frames while the player tilts a stick, described as for the game's option --stick.
    void Tilt(const char* stick, int frames) {
        Engine::InputScript script;
        script.Tilt(stick);
        // Script frames count from 1, so a call with 150 frames plays frames 1 to 149, each 0.02
        // seconds long.
        for (int frame = 1; frame < frames; ++frame) {
            script.Play(world, frame);
            world.RunFrame(0.02);
        }
    }

    // This is midnight UTC, 19783 whole days of 86400 seconds. Tests that add hours or wait for
    // the end of a day rely on it.
    int64_t now = 1'709'251'200;
};

TEST_F(HangarTest, RequestsOnlyLeaderboardsThatItLacks) {
    protos::FeatureToggles toggles;
    toggles.mutable_leaderboards()->set_global(true);
    toggles.mutable_leaderboards()->set_regional(true);
    caches.featureToggles->UpdateCache(toggles);
    // Both leaderboards are switched on, but the global one is already cached, so only the
    // regional one is lacking.
    caches.leaderboards->UpdateCache(LeaderboardType::Global, protos::PlayerLeaderboard());
    wireframe.PresentViewController(factory.CreateHangarViewController());
    std::vector<std::string> sent;
    for (int i = 0; i < 100; ++i) {
        Run(1);
        // The route is noted before Answer takes the request off the list. An answer can lead to
        // further requests, which this loop or a later frame picks up.
        for (; !client.requests.empty(); client.Answer(protos::Response())) sent.push_back(client.Routes().front());
    }
    EXPECT_THAT(sent, testing::Contains(HasSubstr("getRegionalPlayerLeaderboard")));
    EXPECT_THAT(sent, testing::Not(testing::Contains(HasSubstr("getGlobalPlayerLeaderboard"))));
}

TEST_F(HangarTest, RestartsTheGameIfTheClockWasSetBack) {
    *HangarViewController::NeedsRestart = true;
    wireframe.PresentViewController(factory.CreateHangarViewController());
    // The restart has to happen during the presentation itself, before a frame runs or a request
    // is sent.
    EXPECT_EQ(app.restarts, 1);
    EXPECT_THAT(client.Routes(), testing::IsEmpty());
}

TEST_F(HangarTest, RestartsTheGameWithoutAServer) {
    // This has to come before the factory creates the hangar, which is to find no server.
    factory.Inject(nullptr, wireframe, caches, nullptr);
    wireframe.PresentViewController(factory.CreateHangarViewController());
    Run(2);
    EXPECT_EQ(app.restarts, 1);
}

TEST_F(HangarTest, ShowsTheClansWar) {
    auto& widget = Make<ClanWarsWidget>();
    widget.Setup(caches, configs, collections.clanBadges);
    EXPECT_FALSE(widget.Owner().ActiveSelf());  // The widget is hidden, because the player has no clan.

    protos::Clan clan;
    clan.set_has_clan(true);
    clan.set_id("aces");
    clan.set_tag("ACE");
    // Covers wars that start in 11 or 13 hours, but not the one in 21 hours.
    clan.set_eligible_until(now + 20 * 3600);
    protos::ClanWarInfo war;
    war.set_war_id("war");
    war.set_opponent_tag("FOX");

    const struct {
        const char* status;
        int startsInHours;
        int64_t score, opponentScore;
        const char* shown;                     // Null if the widget is hidden.
    } cases[] = {{"none", 13, 0, 0, nullptr},  // The war is announced only half a day before it begins.
                 {"none", 11, 0, 0, "11 h"},
                 {"none", 21, 0, 0, nullptr},  // The clan won't have enough members by then.
                 {"waiting", 11, 0, 0, "[FOX]"},
                 {"ongoing", -1, 30, 10, "[FOX]"},
                 {"processing", -3, 30, 10, "processing"},
                 {"victory", -3, 30, 10, "seeResults"}};
    for (auto& one : cases) {
        war.set_status(one.status);
        war.set_start_date(now + one.startsInHours * 3600);
        // Each war lasts two hours. One that started an hour ago has an hour left, and one that
        // started three hours ago has been over for an hour.
        war.set_end_date(now + (one.startsInHours + 2) * 3600);
        war.set_score(one.score);
        war.set_opponent_score(one.opponentScore);
        // The widget was set up once, before the loop, and has to follow the changes of both
        // caches by itself.
        caches.clan->UpdateCache(clan);
        caches.clanWars->UpdateCache(war);
        Run(3);
        SCOPED_TRACE(std::string(one.status) + std::to_string(one.startsInHours));
        ASSERT_EQ(widget.Owner().ActiveSelf(), one.shown != nullptr);
        if (!one.shown) continue;
        EXPECT_THAT(Read(widget), HasSubstr(one.shown));
        // Before the war, a bar would look as if both clans had already scored.
        const auto* bar = widget.Owner().GetInChildren<Engine::Slider>();
        ASSERT_EQ(bar != nullptr, one.score > 0);
        // The clan has 30 of the 40 points scored by both sides, and 30 / (30 + 10) = 0.75.
        if (bar) EXPECT_FLOAT_EQ(bar->Value(), 0.75f);
    }
}

/// The widget's entity is destroyed. Its memory exists until the end of the frame, but its badges don't.
TEST_F(HangarTest, NewsAfterItsDestructionAreIgnored) {
    auto& widget = Make<ClanWarsWidget>();
    widget.Setup(caches, configs, collections.clanBadges);
    protos::Clan clan;
    clan.set_has_clan(true);
    caches.clan->UpdateCache(clan);
    protos::ClanWarInfo war;
    war.set_status("ongoing");
    caches.clanWars->UpdateCache(war);
    auto& log = Support::LogLines::Of(world);
    // No frame has run since the war was stored, so the news may still be on its way to the widget
    // when it is destroyed.
    widget.Owner().DestroyNow();
    Run(2);
    EXPECT_THAT(log.Take(), testing::Not(testing::Contains(testing::StartsWith("error"))));
}

TEST_F(HangarTest, AnArmsRaceEndsWhileItStaysOpen) {
    configs.ArmsRaceData().ArmsRaceConfig().enable = true;
    protos::OuterEventInfo race;
    // The race is in its second hour. When now later grows by 3700 seconds, the clock stands 100
    // seconds past the end.
    race.set_outer_event_start_date(now - 3600);
    race.set_outer_event_end_date(now + 3600);
    caches.armsRace->UpdateEventCache({OuterEventInfo(race)});
    protos::PlayerLeaderboard board;
    board.mutable_player()->set_player_id("me");
    caches.leaderboards->UpdateCache(LeaderboardType::ArmsRace, board);
    wireframe.PresentViewController(factory.CreateHangarViewController());
    Run(60);
    // The widget is looked up only once, because the same open hangar has to hide it.
    const Engine::Entity& widget = world.FindFirst<HangarView>()->armsRaceWidgetView->Owner();
    EXPECT_TRUE(widget.ActiveSelf());
    now += 3700;
    Run(60);
    EXPECT_FALSE(widget.ActiveSelf());
}

TEST_F(HangarTest, ShowsABattleRushThatBeginsWhileItIsOpen) {
    while (configs.Events().BattleRushConfig()->IsAvailable()) now += 3600;
    // The loop above has skipped a rush that was already running, so that the start can be awaited
    // from one minute before.
    now = configs.Events().BattleRushConfig()->liveOpsInfo->GetStartsAt().ToUnixSeconds() - 60;
    wireframe.PresentViewController(factory.CreateHangarViewController());
    Run(60);
    EventsWidget& widget = *world.FindFirst<HangarView>()->eventsWidget;
    // Other events may already fill the widget. Its visibility alone would then prove nothing, so
    // the texts are compared too.
    const std::string before = widget.Owner().ActiveSelf() ? Read(widget) : "";
    now += 61;
    Run(60);
    EXPECT_TRUE(widget.Owner().ActiveSelf());
    EXPECT_NE(Read(widget), before);
}

TEST_F(HangarTest, AsksForACupThatIsAnnouncedWhileItIsOpen) {
    constexpr int64_t Day = 86400;
    caches.player->UpdatePlayerXP(100'000);
    now -= Day;  // the cup is announced in a few hours
    wireframe.PresentViewController(factory.CreateHangarViewController());
    protos::GetPlayerPerfomanceResponse answer;
    // Lets time pass and returns how often the cup was asked for. A frame lasts half a second and
    // now grows by one in every second frame, so both clocks keep pace: 600 seconds take 1200
    // frames. Requests are answered in the frame in which they are found, and those about other
    // things get an empty answer.
    const auto asked = [&](int seconds) {
        int times = 0;
        for (int half = 0; half < 2 * seconds; ++half) {
            now += half % 2;
            world.RunFrame(0.5);
            while (!client.requests.empty()) {
                const bool isAboutCup = client.Routes().front().ends_with("getPlayerPerformance");
                times += isAboutCup;
                isAboutCup ? client.Answer(answer) : client.Answer(protos::Response());
            }
        }
        return times;
    };
    // The answer has no cup id so far, which means that there is no cup.
    EXPECT_EQ(asked(60), 1);
    EXPECT_EQ(asked(600), 0) << "there is no cup yet";
    // By now the cup should be known, but the answer is still empty. The hangar has to keep
    // asking, though only five times in ten minutes.
    now += Day;
    EXPECT_EQ(asked(600), 5) << "the server's clock is a little behind";
    // An answer with an id ends the questions: one more request, then none for the rest of the ten
    // minutes.
    answer.set_strato_cup_unique_id("cup");
    EXPECT_EQ(asked(600), 1);
    EXPECT_TRUE(world.FindFirst<HangarView>()->stratoCupWidget->Owner().ActiveInHierarchy());

    // Forgets the cup again. Otherwise the silence could also come from the cup being known, not
    // from the hangar being closed.
    caches.stratoCup->UpdateCache(protos::GetPlayerPerfomanceResponse());
    wireframe.PresentViewController(factory.CreateStoreViewController());
    EXPECT_EQ(asked(600), 0) << "the hangar is closed";
}

TEST_F(HangarTest, FetchesTheLeaderboardOfACupThatHasBegunInTheMeantime) {
    caches.player->UpdatePlayerXP(100'000);
    protos::GetPlayerPerfomanceResponse cup;
    cup.set_strato_cup_unique_id("cup");
    // The clock moves before the cache is filled, so that the cup is stored as one that is already
    // running. The assertion below guards this precondition.
    now += 11 * 3600;
    caches.stratoCup->UpdateCache(cup);
    ASSERT_EQ(caches.stratoCup->State(), StratoCupState::Ongoing);
    wireframe.PresentViewController(factory.CreateHangarViewController());
    Run(60);
    EXPECT_THAT(client.Routes(), testing::Contains(HasSubstr("getStratoCupPlayerLeaderboard")));
}

/// The player may have bought an aircraft in the shop, which has joined the squad.
TEST_F(HangarTest, FetchesTheArenaAgainWhenThePlayerEntersIt) {
    protos::GetArenaAnswer arena;
    arena.set_enabled(true);
    arena.set_season_end_date(now + 86400);
    // The cached arena is good for 30 seconds. The clock stands still while the hangar opens, so
    // it stays fresh until now grows by 60.
    arena.set_client_cache_ttl_in_seconds(30);
    caches.arena->UpdateCache(ArenaInfo(arena));
    // Answers requests one by one until it meets the one for the arena, which it leaves
    // unanswered. The frame after each answer gives the game time to send a follow-up.
    const auto isFetched = [&] {
        for (; !client.requests.empty(); Run(1)) {
            if (client.Routes().front() == "metagame.arenaHandler.getArena") return true;
            client.Answer(protos::Response());
        }
        return false;
    };
    wireframe.PresentViewController(factory.CreateHangarViewController());
    Run(60);
    EXPECT_FALSE(isFetched()) << "it is still up to date";
    now += 60;
    Click(*world.FindFirst<HangarView>(), "arenaWidgetButton");
    EXPECT_TRUE(world.FindFirst<ArenaView>());
    EXPECT_TRUE(isFetched());
}

TEST_F(HangarTest, AsksOnceForNewOffersWhenOneEndsWhileItIsOpen) {
    constexpr int64_t Day = 86400, SecondsBehind = 3;  // the server's clock is slow
    // Lets both clocks run in frames of half a second and returns how often the store's content
    // was asked for. With isRefused, those requests fail instead of bringing an offer.
    const auto asked = [&](int seconds, bool isRefused = false) {
        int times = 0;
        for (int half = 0; half < 2 * seconds; ++half) {
            now += half % 2;
            world.RunFrame(0.5);
            while (!client.requests.empty()) {
                const bool isAboutOffers = client.Routes().front().ends_with("getStoreContent");
                times += isAboutOffers;
                protos::v1::GetStoreContentResponse store;
                protos::v1::Product& offer = *store.mutable_store_content()->add_products();
                offer.set_id("offer");
                offer.set_type("daily");
                offer.mutable_price()->set_sku("offer");
                offer.set_is_time_limited(true);
                // The offer ends at the next midnight of the server, whose clock is behind. One
                // second after midnight, now - 3 still belongs to the old day, so the server would
                // send the offer that has just ended. The single request expected around midnight
                // therefore has to come at least three seconds late.
                offer.mutable_availability_end_time()->set_seconds((now - SecondsBehind) / Day * Day + Day);
                if (!isAboutOffers) {
                    client.Answer(protos::Response());
                } else {
                    isRefused ? client.Refuse("QV-500") : client.Answer(store);
                }
            }
        }
        return times;
    };
    // Starts one minute before midnight. The first 50 seconds end 10 seconds before it, and the
    // next 60 seconds cross it and end 50 seconds after it.
    now += Day - 60;
    wireframe.PresentViewController(factory.CreateHangarViewController());
    EXPECT_EQ(asked(50), 1);
    ASSERT_EQ(caches.purchasableItems->AvailableOffers().size(), 1);
    EXPECT_EQ(asked(60), 1) << "midnight";
    EXPECT_EQ(caches.purchasableItems->AvailableOffers().size(), 1);
    // A day later the offer has ended again. This time the request fails, and it must not be
    // repeated for ten minutes.
    now += Day;
    EXPECT_EQ(asked(600, true), 1) << "the server refuses";
}

TEST_F(HangarTest, HidesTheCupAndTheBattlePassIfTheyCannotBeFetched) {
    caches.player->UpdatePlayerXP(100'000);
    protos::GetPlayerPerfomanceResponse cup;
    cup.set_strato_cup_unique_id("cup");
    caches.stratoCup->UpdateCache(cup);
    protos::GetActiveBattlePassesResponse season;
    protos::BattlePass& pass = *season.add_battle_passes();
    pass.set_type(std::string(BattlePassTypes[0]));
    pass.set_end_date(now + 60);
    caches.battlePass->UpdateCache(season);
    // The battle pass ended 3540 seconds ago. Both widgets are still shown from the caches at
    // first, and the refusals below have to hide them.
    now += 3600;
    wireframe.PresentViewController(factory.CreateHangarViewController());
    const HangarView& view = *world.FindFirst<HangarView>();
    EXPECT_TRUE(view.stratoCupWidget->Owner().ActiveSelf());
    EXPECT_TRUE(view.battlePassWidget->Owner().ActiveSelf());
    for (int i = 0; i < 100; ++i) {
        world.RunFrame(0.02);
        while (!client.requests.empty()) {
            const std::string route = client.Routes().front();
            // Repeated requests are refused as well, so that no later answer can bring the widgets
            // back.
            const bool isRefused = route.ends_with("getPlayerPerformance") || route.ends_with("getActiveBattlePasses");
            isRefused ? client.Refuse("QV-500") : client.Answer(protos::Response());
        }
    }
    EXPECT_FALSE(view.stratoCupWidget->Owner().ActiveSelf());
    EXPECT_FALSE(view.battlePassWidget->Owner().ActiveSelf());
}

TEST_F(HangarTest, UpdatesTheTimeUntilAClanWar) {
    protos::Clan clan;
    clan.set_has_clan(true);
    clan.set_id("aces");
    // Reaches far beyond the start of the war, so that this limit can't be what hides the widget.
    clan.set_eligible_until(now + 48 * 3600);
    caches.clan->UpdateCache(clan);
    protos::ClanWarInfo war;
    war.set_war_id("war");
    war.set_status("none");
    // A war is shown from 12 hours before its start, so this one is 30 seconds too early. After
    // now has grown by 60 seconds, 11 hours, 59 minutes and 30 seconds remain.
    war.set_start_date(now + 12 * 3600 + 30);
    caches.clanWars->UpdateCache(war);
    wireframe.PresentViewController(factory.CreateHangarViewController());
    Run(60);
    const Engine::Entity& widget = world.FindFirst<HangarView>()->clanWarsWidget->Owner();
    EXPECT_FALSE(widget.ActiveSelf());
    now += 60;
    Run(60);
    EXPECT_TRUE(widget.ActiveSelf());
}

TEST_F(HangarTest, ShowsTheLeadersOfEachLeaderboardInTurn) {
    auto& ostrel = Make<LeaderboardOstrel>();
    protos::PlayerLeaderboard board;
    // There are only two leaders, so a third place must not appear in the texts.
    for (int i = 1; i <= 2; ++i) {
        auto& leader = *board.add_leaders();
        leader.set_position(i);
        leader.set_name("Leader" + std::to_string(i));
    }
    caches.leaderboards->UpdateCache(LeaderboardType::Global, board);
    board.mutable_leaders(0)->set_name("Countess");
    caches.leaderboards->UpdateCache(LeaderboardType::Regional, board);
    ostrel.Setup(*caches.leaderboards, collections.clanBadges, true);
    EXPECT_THAT(Read(ostrel), HasSubstr("Leader1"));
    EXPECT_THAT(Read(ostrel), Not(HasSubstr("3rd")));

    // Returns the names of the panels that are fully visible. A panel that is still fading is left
    // out, so a test has to wait until the change is complete.
    const auto shown = [&] {
        std::string names;
        for (auto* panel : ostrel.Owner().GetAllInChildren<LeaderboardOstrelPanel>()) {
            if (panel->canvasGroup->Alpha() > 0.99f) names += panel->Owner().Name();
        }
        return names;
    };
    Run(60);
    EXPECT_EQ(shown(), "topPlayersGlobal");
    // These 1550 frames are long enough for one change with its fade, but too short for a second
    // one.
    Run(30 * 50 + 50);
    EXPECT_EQ(shown(), "topPlayersRegional");
    caches.leaderboards->UpdateCache(LeaderboardType::StratoCup, board);
    // The cup's leaderboard is added only during a cup.
    ostrel.Setup(*caches.leaderboards, collections.clanBadges, false);
    Run(30 * 50 + 50);
    EXPECT_EQ(shown(), "topPlayersGlobal");
    ostrel.Setup(*caches.leaderboards, collections.clanBadges, true);
    Run(5);
    EXPECT_EQ(shown(), "topPlayersGlobal") << "new data doesn't change which leaderboard is shown";
    // After the global leaderboard comes the regional one and then the cup's, hence two waits.
    Run(30 * 50 + 50);
    Run(30 * 50 + 50);
    EXPECT_EQ(shown(), "topPlayersStratoCup");
}

TEST_F(HangarTest, ShowsWhenABoxOpensAndWhatAMatchPays) {
    auto& box = Make<LootboxInventoryButton>();
    box.SetupUnlocking(Engine::DateTime::FromUnixSeconds(now + 7200));
    EXPECT_THAT(Read(box), HasSubstr("2 h"));
    // The box isn't set up again, so its text has to count down by itself.
    now += 3600;
    Run(3);
    EXPECT_THAT(Read(box), HasSubstr("1 h"));
    box.SetupOpen();
    Run(3);
    EXPECT_THAT(Read(box), HasSubstr("openExclamation"));

    auto& battle = Make<BattleButton>();
    // A multiplier of 1 is no bonus, so no text about rewards is expected.
    battle.Setup(1, 1);
    EXPECT_THAT(Read(battle), Not(HasSubstr("rewards")));
    battle.Setup(1, 1.5);
    EXPECT_THAT(Read(battle), HasSubstr("textWithColon 1.5x"));
    EXPECT_THAT(Read(battle), Not(HasSubstr("icon-soft")));
    battle.SetMultiplierPanel(1.5, Engine::DateTime::FromUnixSeconds(now + 7200));
    EXPECT_THAT(Read(battle), HasSubstr("2 h"));
    // Moves the clock exactly to the end of the bonus, at which the time left has to disappear.
    now += 7200;
    Run(60);
    EXPECT_THAT(Read(battle), Not(HasSubstr("2 h")));
}

TEST_F(HangarTest, ShowsOffersInTurnEachInItsOwnStyle) {
    using Harrowen::Store::Models::Item, Harrowen::Store::Models::Product;
    const auto item = [](const char* id) { return Item{.id = id, .metadata = R"({"Amount": 5})"}; };
    // The vector has to be complete before pointers to its elements are taken, because adding
    // another offer could move them.
    const auto offers = std::make_shared<std::vector<Product>>();
    const auto add = [&](const char* id, const char* look, std::vector<Item> items) {
        Product& offer = offers->emplace_back();
        offer.id = id;
        offer.metadata = std::string(R"({"prefabKey": ")") + look + "\"}";
        offer.content.items = std::move(items);
        offer.content.currencies = {{"hard", 100}};
    };
    add("full", "BundleOffer",
        {item("titan_hazard"), item("missile_fast_1"), item("missile_strong_1"), item("missile_tracking_1")});
    add("jet", "TierOffer", {item("titan")});
    add("unknown", "NoSuchOffer", {item("titan")});
    add("week", "PremiumCalendar", {item("premium_week")});
    (*offers)[1].isTimeLimited = true;
    (*offers)[1].availabilityEnd = Engine::DateTime::FromUnixSeconds(now + 7200);
    auto items = std::make_unique<StoreItems>();
    // Each pointer refers to one product but shares the ownership of the whole vector, which so
    // lives as long as any of them.
    for (Product& offer : *offers) items->offers[offer.id] = std::shared_ptr<const Product>(offers, &offer);

    auto& widget = Make<OffersWidget>();
    const ScreenServices services{wireframe, factory, caches, &requestors, configs, collections};
    widget.Setup(services);
    EXPECT_TRUE(widget.Owner().ActiveSelf()) << "the catalogue is still loading";
    caches.purchasableItems->UpdateCache(std::move(items));
    widget.Setup(services);
    widget.Setup(services);  // Sets the widget up again while the first offer is still loading.
    EXPECT_TRUE(widget.Owner().ActiveSelf()) << "the widgets below must not move";
    Run(10);
    std::string clicked;
    const auto click = widget.OnClick.Subscribe([&](const OffersWidget::Product& offer) { clicked = offer->id; });
    // The offer with the unknown style is skipped, and after the last offer the first one returns.
    // An empty time is found in any text, so the time left is checked for the jet alone.
    const struct {
        const char* id;
        size_t cards;
        const char* time;
    } cases[] = {{"full", 4, ""}, {"jet", 0, "2 h"}, {"week", 3, ""}, {"full", 4, ""}};
    for (auto& one : cases) {
        SCOPED_TRACE(one.id);
        const auto cells = widget.Owner().GetAllInChildren<OfferButtonCellView>();
        // Setting the widget up twice in a row must not leave two cells behind.
        ASSERT_EQ(cells.size(), 1u);
        EXPECT_EQ(cells[0]->Owner().GetAllInChildren<GenericOfferItem>().size(), one.cards);
        EXPECT_THAT(Read(widget), HasSubstr(one.time));
        widget.Owner().GetInChildren<Engine::Button>()->OnClick();
        EXPECT_EQ(clicked, one.id);
        // Waits until the next offer has taken this one's place.
        Run(6 * 50 + 2);
    }
}

TEST_F(HangarTest, ObjectsInTheRoomCanBeClicked) {
    // Both things are put on the camera's line of sight, one behind the other, so a click at {640,
    // 360} meets the near one first.
    Engine::Entity::Create("Camera").Add<Engine::Camera>();
    int nearClicks = 0, farClicks = 0;
    const auto put = [](float distance) -> ClickableObject& {
        auto& thing = Engine::Entity::Create("Thing").Add<ClickableObject>();
        thing.Owner().SetPosition({0, 0, distance});
        thing.SetBounds({}, {1, 1, 1});
        return thing;
    };
    ClickableObject &near = put(10), &far = put(20);
    const auto first = near.Clicked.Subscribe([&] { ++nearClicks; }),
               second = far.Clicked.Subscribe([&] { ++farClicks; });
    const auto click = [&](Engine::Vector2 place) {
        ClickableObject::ClickAt(place);
        Run(8);
    };
    ClickableObject::ClickAt({640, 360});  // This is the first half of a double click.
    click({640, 360});
    EXPECT_EQ(nearClicks, 1);
    // Misses both things. The counts at the end would show if it had hit one.
    click({100, 360});
    // A disabled thing must neither be clicked nor block the one behind it.
    near.SetEnabled(false);
    click({640, 360});
    EXPECT_EQ(nearClicks, 1);
    EXPECT_EQ(farClicks, 1);
}

/// Long aircraft would have to be viewed from a distance greater than the hangar's width.
TEST_F(HangarTest, TheCameraStaysInsideTheHangar) {
    auto& eye = Engine::Entity::Create("Camera").Add<Engine::Camera>();
    auto& view = eye.Owner().Add<HangarCamera>();
    view.touchDrag = &Engine::Entity::Create("Touch").Add<TouchDrag>();
    view.cameraTarget = &Engine::Entity::Create("Middle");
    view.cameraTarget->SetPosition({0, 2.2f, 0});
    view.distanceMin = 17.5f;
    view.distanceMax = 23;
    view.visualOffset = {4.5f, 0, 10};
    // Keeps the camera at the side that is being tested.
    view.allowAutoOrbit = false;
    // Noted before OnStart, which is expected to widen the view.
    const float narrow = eye.fieldOfView;
    for (const float side : {90, 270}) {
        view.initialCamRotation = side;
        // Called by hand after the fields are set, and again for each side, so that the camera
        // starts from the new rotation.
        view.OnStart();
        Run(2);
        EXPECT_TRUE(HangarRoom::Holds(Inverse(eye.View()).Position())) << side;
        EXPECT_GT(eye.fieldOfView, narrow) << "a wider view compensates for the shorter distance";
    }
}

TEST_F(HangarTest, TheCameraStillCirclesTheAircraftAfterAMonth) {
    world.GetScenes().Load("HangarScene");
    Run(3);
    auto& view = *world.FindFirst<HangarCamera>();
    const auto& eye = *view.Get<Engine::Camera>();
    // One degree per second for 30 days makes 2,592,000 degrees. Floats of that size are 0.25
    // apart, so adding the 0.02 degrees of a single frame to such an angle would change nothing,
    // and the camera would stand still.
    constexpr float DegreesInAMonth = 30 * 86400;
    view.initialCamRotation = DegreesInAMonth;
    view.OnStart();
    // Converts the delay from seconds to frames of 0.02 seconds and adds 100 frames, so that the
    // camera is already circling when it is measured.
    Run(int(view.autoOrbitDelay / 0.02f) + 100);
    const Engine::Vector3 before = eye.Owner().Position();
    Run(100);
    EXPECT_GT(Length(eye.Owner().Position() - before), 0.1f);
}

TEST_F(HangarTest, LongAircraftAreViewedFromFartherAway) {
    world.GetScenes().Load("HangarScene");
    Run(3);
    auto& jet = *world.FindFirst<HangarJet>();
    const auto distanceOf = [&](const char* aircraft) {
        jet.ChangeJet(aircraft);
        Run(120);
        // The length of the camera's position is its distance from the origin of the scene.
        return Length(Inverse(world.FindFirst<Engine::Camera>()->View()).Position());
    };
    const float toDart = distanceOf("dart"), toTitan = distanceOf("titan");
    EXPECT_GT(toTitan, toDart + 4);
    // The way back matters too: the greater distance of the long aircraft must not remain.
    EXPECT_NEAR(distanceOf("dart"), toDart, 0.3f);
}

/// The player has turned the aircraft to a view that they like.
TEST_F(HangarTest, APhotoStartsWithTheHangarsView) {
    // The stick would be ignored without this setting.
    Settings::ControllerSupportOn = true;
    world.GetScenes().Load("HangarScene");
    Run(3);
    CameraFocusManager& views = *HangarController::Find()->CameraFocusManager;
    const auto& eye = *views.Get<Engine::Camera>();
    const auto place = [&] { return Inverse(eye.View()).Position(); };
    // The second round shows that a photo leaves nothing behind that would spoil the next one.
    for (int photo = 1; photo <= 2; ++photo) {
        SCOPED_TRACE(photo);
        // The remaining frames let the camera come to rest before its place is noted.
        Tilt("RightStick/1,-0.6@1-50", 150);
        const Engine::Vector3 chosen = place();
        const float fieldOfView = eye.fieldOfView;
        views.ChangeFocusToScreenshotView();
        Run(5);
        EXPECT_LT(Length(place() - chosen), 0.05f);
        EXPECT_NEAR(eye.fieldOfView, fieldOfView, 0.1f);
        Tilt("RightStick/0.5,0@1-3", 100);
        EXPECT_GT(Length(place() - chosen), 0.2f);
        // The stick has to move the camera on from the chosen view: visibly, but by less than two
        // metres, so that it doesn't leap elsewhere.
        EXPECT_LT(Length(place() - chosen), 2);
        views.ChangeFocusToHangar();
        Run(100);
    }
}

TEST_F(HangarTest, AGamepadThatIsSwitchedOffDoesNotTurnTheView) {
    world.GetScenes().Load("HangarScene");
    Run(3);
    const Engine::Entity& eye = world.FindFirst<Engine::Camera>()->Owner();
    const auto turns = [&](bool supportsGamepads) {
        Settings::ControllerSupportOn = supportsGamepads;
        const Engine::Vector3 before = eye.Position();
        Tilt("RightStick/1,0@1-50", 60);
        return Length(eye.Position() - before) > 1;
    };
    // The second call plays the same tilt with the setting on. It proves that the stick would have
    // turned the view in the first call.
    EXPECT_FALSE(turns(false));
    EXPECT_TRUE(turns(true));
}

TEST_F(HangarTest, APhotoShowsTheAircraftFromTheSideThatThePlayerChooses) {
    world.GetScenes().Load("HangarScene");
    Run(3);
    auto& input = Engine::Input::Of(world);
    input.SetDotsPerInch(96);
    const auto& eye = *world.FindFirst<Engine::Camera>();
    // Returns the direction from the origin to the camera around the vertical axis, in degrees. A
    // camera at x = 1, z = 0 has the heading 90.
    const auto heading = [&] {
        const Engine::Vector3 place = Inverse(eye.View()).Position();
        return std::atan2(place.x, place.z) * Engine::RadiansToDegrees;
    };
    // Runs a frame after each event, so that a drag arrives as many small movements.
    const auto send = [&](const Engine::InputEvent& event) {
        input.Queue().Push(event);
        Run(1);
    };
    const auto press = [&](bool down) { send(Engine::MouseButtonChange{Engine::MouseButton::Left, down}); };
    const auto dragAcrossHalfTheScreen = [&] {
        send(Engine::MouseMove{{320, 400}});
        press(true);
        // Goes from 320 to 960 in steps of 16, which is 640 pixels or half of a screen 1280 pixels
        // wide.
        for (float x = 336; x <= 960; x += 16) send(Engine::MouseMove{{x, 400}});
        press(false);
        Run(100);
    };
    const auto expectHalfATurn = [&](float before) {
        // The remainder gives the shortest way around the circle. From 170 to -170 degrees the
        // difference is -340, which becomes 20. The result is therefore never above 180.
        const float turned = std::abs(std::remainder(heading() - before, 360.0f));
        EXPECT_GT(turned, 120);
    };
    float before = heading();
    dragAcrossHalfTheScreen();
    expectHalfATurn(before);

    wireframe.PresentViewController(factory.CreateScreenshotViewController());
    Run(100);
    // The button fades together with its parent, so the parent's alpha tells whether it can be
    // seen.
    const auto& closeButton =
        *world.FindFirst<ScreenshotView>()->closeButton->Owner().Parent()->Get<Engine::CanvasGroup>();
    before = heading();
    dragAcrossHalfTheScreen();
    expectHalfATurn(before);
    EXPECT_EQ(closeButton.Alpha(), 0) << "a drag is no tap";
    // The arrow key has to turn the view as well, by more than 60 degrees if it is held for 50
    // frames.
    before = heading();
    send(Engine::KeyChange{Engine::Key::RightArrow, true});
    Run(50);
    send(Engine::KeyChange{Engine::Key::RightArrow, false});
    Run(100);
    EXPECT_GT(std::abs(std::remainder(heading() - before, 360.0f)), 60);

    const float wide = eye.fieldOfView;
    send(Engine::MouseScroll{{0, 3}});
    Run(5);
    // A smaller field of view means that the wheel has zoomed in.
    EXPECT_LT(eye.fieldOfView, wide - 5);
    using Phase = Engine::TouchPhase;
    send(Engine::TouchChange{1, Phase::Began, {600, 400}});
    send(Engine::TouchChange{2, Phase::Began, {680, 400}});
    // Spreads two fingers from 80 to 1180 pixels apart, far more than the zoom allows, so the
    // field of view has to stop at its minimum.
    for (float way = 10; way <= 550; way += 10) {
        send(Engine::TouchChange{1, Phase::Moved, {600 - way, 400}});
        send(Engine::TouchChange{2, Phase::Moved, {680 + way, 400}});
    }
    send(Engine::TouchChange{1, Phase::Ended, {50, 400}});
    send(Engine::TouchChange{2, Phase::Ended, {1230, 400}});
    Run(5);
    EXPECT_NEAR(eye.fieldOfView, world.FindFirst<ScreenshotCamera>()->fovMin, 0.1f);

    // The mouse is pressed and released without moving. That is a tap, which brings the close
    // button back.
    press(true);
    press(false);
    Run(30);
    EXPECT_EQ(closeButton.Alpha(), 1);
}

TEST_F(HangarTest, ThePartsOfTheAircraftAreViewedFromAboveTheFloor) {
    world.GetScenes().Load("HangarScene");
    Run(3);
    CameraFocusManager& views = *HangarController::Find()->CameraFocusManager;
    const auto& eye = *views.Get<Engine::Camera>();
    // Parts are chosen through the upgrade camera, so the focus has to be on the upgrades first.
    views.ChangeFocusToUpgrades();
    for (const char* aircraft : {"dart", "titan"}) {
        world.FindFirst<HangarJet>()->ChangeJet(aircraft);
        for (const float width : {960, 1280, 1600, 1680}) {  // 4:3 to 21:9
            // The shape of the screen is changed while the scene is open, and the camera has to
            // adapt to it without being set up again.
            Engine::Screen::Of(world).SetSize({width, 720});
            for (const char* part : {"Cockpit", "Fuselage", "Wings", "Turbo", "Weapons"}) {
                views.upgradeCamera->SetPartView(part);
                Run(100);
                EXPECT_GT(Inverse(eye.View()).Position().y, 0.5f) << part << " of " << aircraft << ", " << width;
            }
        }
    }
}

TEST_F(HangarTest, QuickChangesOfTabsKeepTheAircraftInView) {
    world.GetScenes().Load("HangarScene");
    Run(3);
    CameraFocusManager& views = *HangarController::Find()->CameraFocusManager;
    const auto& eye = *views.Get<Engine::Camera>();
    // Names other than Aircraft and Paint are parts, which need the upgrades in focus before their
    // view is set.
    const auto show = [&](const std::string& view) {
        if (view == "Aircraft") return views.ChangeFocusToAircrafts();
        if (view == "Paint") return views.ChangeFocusToCustomizationsPaintJob();
        views.ChangeFocusToUpgrades();
        views.upgradeCamera->SetPartView(view);
    };
    const char* tabs[] = {"Aircraft", "Weapons", "Turbo", "Paint"};
    // Tries all 4 * 4 * 4 = 64 sequences, including those that choose the same tab again or return
    // to an earlier one.
    for (const std::string first : tabs) {
        for (const std::string second : tabs) {
            for (const std::string third : tabs) {
                show(first);
                // Lets the camera arrive at the first tab, so that each sequence begins from a
                // view at rest.
                Run(100);
                for (int frame = 0; frame < 100; ++frame) {
                    if (frame == 0) show(second);
                    // The third tab follows 16 frames after the second, so as to interrupt the
                    // camera on its way.
                    if (frame == 16) show(third);
                    Run(1);
                    const Engine::Vector3 aircraft = eye.WorldToViewport(views.hangarCamera->cameraTarget->Position());
                    // On the screen, x and y lie between 0 and 1. A z above 5 means that the
                    // aircraft is in front of the camera and not too close.
                    ASSERT_TRUE(aircraft.z > 5 && std::min(aircraft.x, aircraft.y) > 0 &&
                                std::max(aircraft.x, aircraft.y) < 1)
                        << first << ", " << second << ", " << third << ", frame " << frame;
                }
            }
        }
    }
}

TEST_F(HangarTest, TheCameraStaysInsideTheHangarWhileItMovesAroundTheAircraft) {
    world.GetScenes().Load("HangarScene");
    Run(3);
    Engine::Screen::Of(world).SetSize({960, 720});
    world.FindFirst<HangarJet>()->ChangeJet("titan");
    CameraFocusManager& views = *HangarController::Find()->CameraFocusManager;
    const auto& eye = *views.Get<Engine::Camera>();
    for (const float side : {45, 135, 225, 315}) {  // where the player has turned the view to
        for (const char* part : {"Cockpit", "Wings", "Turbo"}) {
            views.ChangeFocusToAircrafts();
            // The rotation takes effect through OnStart, which is therefore called again for each
            // side.
            views.hangarCamera->initialCamRotation = side;
            views.hangarCamera->OnStart();
            Run(100);
            views.ChangeFocusToUpgrades();
            views.upgradeCamera->SetPartView(part);
            for (int frame = 0; frame < 50; ++frame) {
                Run(1);
                // Each frame is checked, not just the last, because the way between two places
                // inside the hangar could lead outside.
                ASSERT_TRUE(HangarRoom::Holds(eye.Owner().Position()))
                    << part << " from " << side << ", frame " << frame;
            }
        }
    }
}

TEST_F(HangarTest, APartOfTheAircraftLooksTheSameFromEveryPreviousView) {
    world.GetScenes().Load("HangarScene");
    Run(3);
    CameraFocusManager& views = *HangarController::Find()->CameraFocusManager;
    const auto& eye = *views.Get<Engine::Camera>();
    // Opens the cockpit's view from wherever the camera is and returns where it has settled, with
    // its field of view.
    const auto openCockpit = [&] {
        views.ChangeFocusToUpgrades();
        views.upgradeCamera->SetPartView("Cockpit");
        Run(60);
        return std::pair(Inverse(eye.View()).Position(), eye.fieldOfView);
    };
    // This first view is the measure for all later ones.
    const auto [place, fieldOfView] = openCockpit();
    const auto expectTheSame = [&](const char* from) {
        const auto [otherPlace, otherFieldOfView] = openCockpit();
        EXPECT_LT(Length(otherPlace - place), 0.01f) << from;
        EXPECT_NEAR(otherFieldOfView, fieldOfView, 0.01f) << from;
    };
    views.ChangeFocusToCustomizationsDecal();
    Run(60);
    expectTheSame("from the decals");
    views.ChangeFocusToLootboxInventory();
    // The camera is given only ten frames, so that the cockpit is opened before it has arrived at
    // the boxes.
    Run(10);
    expectTheSame("on the way to the boxes");
    views.ChangeFocusToAircrafts();
    Run(60);
    Engine::Input::Of(world).Queue().Push(Engine::MouseScroll{{0, 5}});
    Run(5);
    // Without a real zoom beforehand, the last comparison would prove nothing.
    ASSERT_LT(eye.fieldOfView, fieldOfView - 5);
    expectTheSame("from a close look at the aircraft");
}

TEST_F(HangarTest, TheShelfIsHiddenWhileAnAircraftIsForSale) {
    world.GetScenes().Load("HangarScene");
    Run(3);
    CameraFocusManager& views = *HangarController::Find()->CameraFocusManager;
    // The shelf is hidden by moving it to another layer, so the layers tell whether it is seen.
    const int seen = views.shelf.front()->Layer();
    views.ChangeFocusToAircrafts();
    const int unseen = views.shelf.front()->Layer();
    EXPECT_NE(unseen, seen);
    views.ChangeFocusToUpgrades();
    Run(60);
    views.ChangeFocusToAircrafts();
    Run(60);
    // Hiding the shelf a second time has to give the same layer as before and must not forget the
    // original one, which the hangar needs below.
    EXPECT_EQ(views.shelf.front()->Layer(), unseen);
    views.ChangeFocusToHangar();
    EXPECT_EQ(views.shelf.front()->Layer(), seen);
}

/// During the UFO event, the hangar has sounds of its own.
TEST_F(HangarTest, PlaysTheMusicOfASeasonalEvent) {
    const auto& ufos = *configs.SeasonalEventsData().SeasonalEventsConfig().Find("Ufo")->liveOpsInfo;
    // Starts one minute before the event, while the hangar still has its usual music.
    now = ufos.startUnix - 60;
    world.GetScenes().Load("HangarScene");
    Run(3);
    // The recording begins after the scene has loaded, so that the sounds of loading don't count.
    Engine::AudioRecording recording(world);
    wireframe.PresentViewController(factory.CreateHangarViewController());
    // Runs 450 frames and returns which of the eight events were posted in or before them, since
    // the last call. They come in the order of the list below and not in the order of playing, and
    // repeated ones appear once. The comparisons therefore check which events occur, but not their
    // sequence.
    const auto heard = [&] {
        Run(9 * 50);
        const std::vector<uint32_t> all = recording.TakeEvents();
        std::vector<uint32_t> changes;
        for (uint32_t event : {AudioEvents::StopMusicHangar, AudioEvents::MusicUfo, AudioEvents::AmbStopHangar,
                               AudioEvents::AmbPlayUfo, AudioEvents::StopMusicUfo, AudioEvents::MusicHangar,
                               AudioEvents::AmbStopUfo, AudioEvents::AmbPlayHangar}) {
            if (std::ranges::count(all, event) > 0) changes.push_back(event);
        }
        return changes;
    };
    using testing::ElementsAre;
    EXPECT_THAT(heard(), ElementsAre());
    now = ufos.startUnix + 60;
    Run(60);
    EXPECT_THAT(heard(), ElementsAre(AudioEvents::StopMusicHangar, AudioEvents::MusicUfo, AudioEvents::AmbStopHangar,
                                     AudioEvents::AmbPlayUfo));
    // Moves one minute past the end of the event. The usual music and ambience have to return
    // without the hangar being opened again.
    now = ufos.startUnix + ufos.duration + 60;
    EXPECT_THAT(heard(), ElementsAre(AudioEvents::StopMusicUfo, AudioEvents::MusicHangar, AudioEvents::AmbStopUfo,
                                     AudioEvents::AmbPlayHangar));
}

TEST_F(HangarTest, MufflesTheMusicOnlyWhileThePlayerTakesAPhoto) {
    Engine::AudioRecording recording(world);
    // Returns the last change of the menu's state since the previous call, or an empty text if
    // there was none.
    const auto menuState = [&] {
        std::string last;
        for (const std::string& call : recording.TakeCalls()) {
            if (call.starts_with("state menu_state ")) last = call;
        }
        return last;
    };
    const std::pair<const char*, std::function<void()>> waysOut[] = {
        {"back", [&] { wireframe.CurrentViewController()->OnAppBackKeyPressed(); }},
        {"another page", [&] { wireframe.PresentViewController(factory.CreateHangarViewController()); }},
        {"another scene", [&] { world.GetScenes().Load("HangarScene"); }}};
    // Each round opens a new photo screen and leaves it in another way. The state has to return to
    // normal in each case, even if the player doesn't use the back key.
    for (const auto& [name, leave] : waysOut) {
        wireframe.PresentViewController(factory.CreateScreenshotViewController());
        Run(2);
        EXPECT_EQ(menuState(), "state menu_state hangar") << name;
        leave();
        Run(2);
        EXPECT_EQ(menuState(), "state menu_state normal") << name;
    }
}

TEST_F(HangarTest, ACalendarThatWasPaidForEarlierOpensNoEmptyRewardScreen) {
    caches.player->AddDeliveredItems({{"premiumCalendar", "week", {}, StoreDeliveryType::PremiumCalendar}});
    wireframe.PresentViewController(factory.CreateHangarViewController());
    Run(200);
    // The delivery has to be taken off the list even though no screen is shown for it.
    EXPECT_FALSE(caches.player->HasPendingDeliveredItems());
    EXPECT_FALSE(wireframe.CurrentViewController()->IsPresentingViewController());
}

/// The platform's popups don't report errors themselves.
TEST_F(HangarTest, ReportsFailedPurchasesOfPlatformPopups) {
    using Harrowen::Platform::PurchaseErrorType;
    wireframe.PresentViewController(factory.CreateHangarViewController());
    ViewController& hangar = *wireframe.CurrentViewController();
    // A purchase that the player has cancelled needs no message, whereas a missing answer does.
    PlatformSetup::PopupPurchaseFailed()(PurchaseErrorType::UserCanceled);
    Run(10);
    EXPECT_FALSE(hangar.IsPresentingViewController());
    PlatformSetup::PopupPurchaseFailed()(PurchaseErrorType::NoAnswer);
    Run(10);
    ASSERT_TRUE(hangar.IsPresentingViewController());
    EXPECT_THAT(Read(*hangar.PresentedViewController()->View()), HasSubstr("purchaseUnanswered"));

    // The popup is visible again by then.
    auto& page = Engine::Entity::Create("page").Add<Engine::Canvas>();
    // Covers the whole screen with a button in the order of the platform's popups. If the message
    // lay below it, the keys would find the background first and the click would not reach the
    // message.
    page.SetSortingOrder(Harrowen::Platform::Popups::NativePopupRenderer::SortingOrder);
    auto& background = Engine::Entity::Create("background", &page.Owner()).Add<Engine::Button>();
    background.GetRect().Fill();
    Run(40);
    Engine::Control* ok = KeyNavigation::FindFirst(world);
    ASSERT_TRUE(ok && ok != &background);
    Engine::InterfaceInput::Current().Click(KeyNavigation::CenterOf(*ok));
    Run(60);
    EXPECT_FALSE(hangar.IsPresentingViewController());
}

TEST_F(HangarTest, AnUnpaidBalanceLeadsToTheStore) {
    // A negative balance has to bring up a message over the hangar.
    caches.player->UpdatePlayerHardCurrency(-5);
    wireframe.PresentViewController(factory.CreateHangarViewController());
    Run(40);
    // The back key must not lead past the message, whose button is clicked next.
    wireframe.TopMostViewController()->OnAppBackKeyPressed();
    Run(40);
    Click(*wireframe.TopMostViewController()->View(), "leftButtonComponent");
    EXPECT_TRUE(dynamic_cast<StoreViewController*>(wireframe.CurrentViewController()));
}

TEST_F(HangarTest, AnUnknownAircraftOfANewerServerHasNoName) {
    protos::AuthenticateResponse player;
    protos::Aircraft& aircraft = *player.add_aircrafts();
    // This id stands for an aircraft that the game's own data doesn't contain.
    aircraft.set_aircraft_id("starship");
    aircraft.set_selected(true);
    caches.aircrafts->UpdateCache(player.aircrafts());
    world.GetScenes().Load("HangarScene");
    Run(3);
    wireframe.PresentViewController(factory.CreateHangarViewController());
    Run(5);
    // A model still has to be shown, while the name and the description stay empty instead of
    // showing a raw id or an error.
    EXPECT_TRUE(HangarController::Find()->HangarJet->Owner().GetInChildren<Engine::MeshRenderer>());
    EXPECT_EQ(world.FindFirst<HangarView>()->aircraftNameText->GetText(), "");
    EXPECT_EQ(world.FindFirst<HangarView>()->aircraftInfoText->GetText(), "");
}

/// Starts at the battle button and uses only the arrow keys.
TEST_F(HangarTest, KeysReachEveryButton) {
    using KeyNavigation::CenterOf, KeyNavigation::FindNext;
    wireframe.PresentViewController(factory.CreateHangarViewController());
    Run(60);
    std::vector<Engine::Control*> reached{world.FindFirst<HangarView>()->battleButton->button.Get()};
    // Searches outwards from the battle button. The list grows while it is walked through, so the
    // loop uses an index, as push_back could invalidate iterators. Each control is added once,
    // which makes the search end even though the keys lead in circles.
    for (size_t i = 0; i < reached.size(); ++i) {
        for (Engine::Vector2 direction : {Engine::Vector2{1, 0}, {-1, 0}, {0, 1}, {0, -1}}) {
            Engine::Control* next = FindNext(world, CenterOf(*reached[i]), direction);
            if (next && std::ranges::find(reached, next) == reached.end()) reached.push_back(next);
        }
    }
    // Guards against a search that gets stuck at the start.
    EXPECT_GT(reached.size(), 15u);
    for (Engine::Button* button : world.FindAll<Engine::Button>()) {
        // Starts five units to the left of the button's centre and looks right. If something else
        // is found, the button is covered or can't be used, and the keys needn't reach it.
        const bool canBePressed = FindNext(world, CenterOf(*button) - Engine::Vector2{5, 0}, {1, 0}) == button;
        if (!canBePressed) continue;
        EXPECT_TRUE(std::ranges::find(reached, button) != reached.end()) << button->Owner().Name();
    }
}

}  // namespace
