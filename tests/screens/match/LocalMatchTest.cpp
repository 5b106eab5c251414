/*
 * Puts Ann into a local deathmatch with its real interface and checks two things: how match events
 * change her account, and which widgets she can read on top of others. The fixture logs her in,
 * loads the scene and empties the list of requests. Tests then call the callbacks of the match
 * controller, the jet's health or the views directly, answer requests through the client, and read
 * the caches. The tests for visibility paint the whole interface and search the resulting vertices
 * for a marked colour.
 */
#include "data/progress/BattlePassData.h"
#include "engine/ui/InterfaceTree.h"
#include "match/control/client/MatchControllerClient.h"
#include "match/control/records/MatchResult.h"
#include "match/hud/death/DeathLogView.h"
#include "match/hud/death/RespawnView.h"
#include "match/hud/display/GameplayView.h"
#include "match/hud/progress/UiTeamContainer.h"
#include "match/hud/radar/FullMapView.h"
#include "match/hud/results/ScoreTableView.h"
#include "metagame/battlepass/MetagameBattlePassCache.h"
#include "protocol/account_match/authenticate.pb.h"
#include "protocol/economy/battle_pass.pb.h"
#include "protocol/economy/get_lootboxes.pb.h"
#include "screens/ScreenTest.h"
#include "screens/match/GameplayInitializer.h"

using namespace Stratolance;

using testing::ElementsAre;

namespace {

/// Ann is in a match.
class LocalMatchTest : public ScreenTest {
protected:
    // The order matters: the caches need the login before the gameplay gets them, and the match
    // must be set up before its scene is loaded. The pinned date also decides which dated content
    // counts as running, such as the battle pass below.
    LocalMatchTest() {
        // On this day, there is no Battle Rush, which would add experience.
        world.Time().SetWallClock([] { return Engine::DateTime(2024, 3, 1); });
        protos::AuthenticateResponse login;
        login.set_player_id("Ann");
        login.add_aircrafts()->set_aircraft_id("dart");
        login.mutable_aircrafts(0)->set_selected(true);
        caches.HookPlayerData(login);
        gameplay.Inject(wireframe, caches);
        gameplay.SetupLocalMatch("deathmatch", "desert", Match::MatchType::OnlineLocal, 1, false);
        Support::Await(world, gameplay.LoadMatchScene());
        Run(3);
        // Login and loading may have sent requests. They are dropped because the tests compare the
        // complete list of routes.
        client.requests.clear();
    }

    /// Returns a widget by its name if it and everything above it are active.
    template <class T>
    static T& Part(const Engine::Component& view, std::string_view name) {
        for (T* part : view.Owner().GetAllInChildren<T>()) {
            if (part->Owner().Name() == name) return *part;
        }
        // Callers get a reference, so there is no null to check. A hidden widget ends the test
        // with its name in the message.
        throw std::runtime_error(std::string(name) + " is hidden");
    }
    struct Drawn {
        /// Widgets cover those with lower numbers.
        size_t place;
        /// From 0 (invisible) to 1, including all groups above the widget.
        float opacity;
    };
    /// Finds a widget in the painted interface by giving it a colour that nothing else has.
    Drawn Paint(Engine::Graphic& widget) {
        // Red is the lowest byte of a vertex colour, so the components 1, 2 and 3 become 0x030201.
        // The highest byte holds the opacity and is masked out for the search, which therefore
        // also finds a widget that is half faded.
        constexpr uint32_t Mark = 0x030201;
        widget.SetColor({1 / 255.0f, 2 / 255.0f, 3 / 255.0f, 1});
        const auto& corners = Engine::InterfaceTree::Of(world).Paint().vertices;
        const auto found = std::ranges::find(corners, Mark, [](auto& corner) { return corner.color & 0xFFFFFF; });
        // Without this, the next call could find this widget's mark instead of its own. The widget
        // stays white afterwards; its former colour is not restored.
        widget.SetColor(Engine::Color::White);
        // A widget that isn't painted gets opacity 0. Its place alone would not tell, because 0 is
        // also the place of the very first vertex.
        if (found == corners.end()) return {0, 0};
        return {size_t(found - corners.begin()), float(found->color >> 24) / 255};
    }
    bool IsReadableAbove(Engine::Text& text, Engine::Image& covered) {
        const Drawn below = Paint(covered), above = Paint(text);
        // A covered widget that isn't painted has place 0, so nearly every text would seem to lie
        // above it. This check keeps such a comparison from passing unnoticed.
        EXPECT_GT(below.opacity, 0) << covered.Owner().Name();
        // The comparison with 1 is exact because a full opacity byte gives 255 / 255. A text that
        // is still fading in doesn't count as readable.
        return above.opacity == 1 && above.place > below.place;
    }

    GameplayInitializer gameplay{factory, configs, collections};
};

}  // namespace

// The bonus starts after the match has ended but before the server has answered. Ann must get 700
// experience for her score of 700, not the doubled 1400.
TEST_F(LocalMatchTest, BonusesThatBeginAfterTheEndDontCount) {
    Match::MatchResult result;
    result.gameMode = "deathmatch";
    result.winners = {0};
    // The teams are created before the reference to Ann's entry is taken, since a later resize
    // could move them and leave the reference dangling.
    result.teams.resize(2);
    Match::PlayerEndMatchResult& own = result.teams[0].players.emplace_back();
    own.playerId = "Ann";
    own.score = 700;
    world.FindFirst<Match::MatchControllerClient>()->OnMatchEnded("deathmatch", result, 0);
    caches.player->UpdateRewardsMultiplier(2, Engine::TimeSpan::FromHours(1));
    client.Answer(protos::EndLocalMatchResponse());
    Run(3);
    EXPECT_EQ(caches.player->XP(), 700);
}

TEST_F(LocalMatchTest, CoinsFromAMatchServerAreCreditedAndBoxesAndItemsFetched) {
    world.FindFirst<Match::MatchControllerClient>()->OnExtraRewardsReceived(
        {{"currency", "soft", 50}, {"lootbox", "Gold", 1}});
    EXPECT_EQ(caches.player->SoftCurrency(), 50);
    // The coins need no request, while the box causes one. The consumables are requested only
    // after the answer about the boxes, so the two fetches run one after the other.
    ASSERT_THAT(client.Routes(), ElementsAre("metagame.lootboxHandler.getLootboxes"));
    client.Answer(protos::GetLootboxesResponse());
    EXPECT_THAT(client.Routes(), ElementsAre("metagame.consumableHandler.getConsumables"));
}

TEST_F(LocalMatchTest, BattlePassPointsFromAMatchServerCountOnceIfTheTierRises) {
    configs.BattlePassData().SetDefault(Engine::ParseJson(R"({"Enabled": true})"));
    protos::GetActiveBattlePassesResponse reply;
    protos::BattlePass& pass = *reply.add_battle_passes();
    pass.set_id(7);
    pass.set_type("battlepass");
    // The end lies after the fixture's date of 1 March 2024, so the pass is still running.
    pass.set_end_date(Engine::DateTime(2025, 1, 1).ToUnixSeconds());
    pass.set_current_experience(133);
    // Both updates happen before any answer arrives, and still only one request is expected.
    for (int tier : {1, 2}) {
        caches.player->UpdateTier(tier);
        Run(1);
    }
    ASSERT_THAT(client.Routes(), ElementsAre("metagame.battlePassHandler.getActiveBattlePasses"));
    client.Answer(reply);
    Run(1);

    // The server's reply already contains these 133 points. Adding them to the fetched total would
    // give 266, so the passes are fetched again and the total must remain 133.
    world.FindFirst<Match::MatchControllerClient>()->OnBattlePassPointsReceived(
        Match::BattlePassStatus::Create({{7, 133}}, {{7, {}}}));
    ASSERT_THAT(client.Routes(), ElementsAre("metagame.battlePassHandler.getActiveBattlePasses"));
    client.Answer(reply);
    Run(1);
    EXPECT_EQ(caches.battlePass->GetBattlePassById(7)->currentExperience, 133);
}

TEST_F(LocalMatchTest, AnInstantRespawnThatTheServerDidNotChargeForIsPaidBack) {
    caches.player->UpdatePlayerHardCurrency(100);
    auto& health = *world.FindFirst<Match::PlayerJetComponent>()->Get<Match::HealthComponent>();
    health.OnDestroyed(nullptr);
    world.FindFirst<Match::RespawnView>(true)->OnInstantRespawnClick();
    // The price is taken at the click, before any server has confirmed the respawn. That is why it
    // may have to be returned later.
    EXPECT_LT(caches.player->HardCurrency(), 100);
    Run(300);  // The regular wait is over, so the jet returns without the payment.
    // The match was set up as a local one. Its type changes only now, so that the revival is
    // handled like one that a match server reports.
    Match::ClientData::Current().matchData.matchType = Match::MatchType::OnlineRemote;
    health.OnRevived();
    EXPECT_EQ(caches.player->HardCurrency(), 100);
}

TEST_F(LocalMatchTest, WarningsAreReadableAboveTheMap) {
    auto& hud = *world.FindFirst<Match::GameplayView>();
    hud.SetHudAndSubviewsActive(true);
    hud.OnRadarClicked();
    Run(20);
    // This image on the open map stands for everything that the map paints. A warning must be
    // painted after it to be readable.
    auto& own = Part<Engine::Image>(*world.FindFirst<Match::FullMapView>(), "playerPivot");
    const auto isReadable = [&](const char* toast) {
        auto& shown = Part<Match::MatchToastView>(hud, toast);
        // The test doesn't cause the warnings, so it makes each toast opaque itself. The text gets
        // a character because an empty one would leave no vertices to find.
        shown.SetAlpha(1);
        auto& text = Part<Engine::Text>(shown, "textMessage");
        text.SetText("!");
        return IsReadableAbove(text, own);
    };
    for (const char* warning : {"warningToast", "cautionToast", "stallAlertIndicator", "returnToZoneToast"}) {
        EXPECT_TRUE(isReadable(warning)) << warning;
    }
    EXPECT_FALSE(isReadable("destroyedToast")) << "news can wait until the map is closed";
    // The missile's distance belongs to a group instead of a toast, so that group has to be made
    // opaque in the same way.
    Part<Engine::CanvasGroup>(hud, "warning").SetAlpha(1);
    auto& distance = Part<Engine::Text>(hud, "missileDistanceText");
    distance.SetText("900 m");
    EXPECT_TRUE(IsReadableAbove(distance, own));
}

TEST_F(LocalMatchTest, TheKillFeedIsReadableAfterACrash) {
    auto& feed = *world.FindFirst<Match::DeathLogView>(true);
    world.FindFirst<Match::PlayerJetComponent>()->Get<Match::HealthComponent>()->OnDestroyed(nullptr);
    // The first participant is empty and the damage has no source, as nobody shot Ann down. Her
    // own name is the target text that is checked below.
    feed.AppendLog({}, {"Ann", Team::TeamId1}, Match::DamageType::None);
    Run(100);
    auto& backdrop = Part<Engine::Image>(*world.FindFirst<Match::ScoreTableView>(), "overlay");
    // IsReadableAbove expects the covered image to be painted, so the backdrop gets a picture.
    backdrop.SetPicture("white");
    EXPECT_TRUE(IsReadableAbove(Part<Engine::Text>(feed, "targetText"), backdrop));
}

TEST_F(LocalMatchTest, TheSecondsUntilAPlayerReturnsStandOutFromTheirFlag) {
    world.FindFirst<Match::GameplayView>()->SetHudAndSubviewsActive(true);
    auto& icon = *world.FindFirst<Match::PlayerJetIcon>();
    icon.SetFlagSprite("white");
    icon.SetCountdown(5);
    // Opacity is measured in steps of 1/255: 127 gives about 0.498 and passes, 128 gives about
    // 0.502 and fails. The number on top must be fully opaque.
    EXPECT_LT(Paint(Part<Engine::Image>(icon, "flagImage")).opacity, 0.5f);
    EXPECT_EQ(Paint(Part<Engine::Text>(icon, "timerLabel")).opacity, 1);
}
