/*
 * Checks how results of matches that the player left or never saw to the end are credited and
 * shown once they are back in the hangar. A message built by Ended() is pushed through the client,
 * and Tell() then handles what has arrived and presents results on the hangar's screen. SetSeen
 * and SetPaid mark, by match id, which parts the player already had. The same messages are
 * delivered repeatedly, and balances, boxes and popups must not count them twice.
 */
#include "screens/match/MissedMatches.h"

#include <gmock/gmock.h>

#include "analytics/AnalyticsManager.h"
#include "data/progress/RankData.h"
#include "libs/analytics/SentEvents.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/energy/MetagameEnergyCache.h"
#include "metagame/facts/MetagameAnalyticsFacts.h"
#include "metagame/lootboxes/MetagameLootboxCache.h"
#include "protocol/account_match/authenticate.pb.h"
#include "protocol/account_match/match_ended.pb.h"
#include "screens/ScreenTest.h"
#include "ui/framework/popups/GenericPopupViewController.h"

using namespace Stratolance;

namespace {

struct MissedMatchesTest : ScreenTest {
    MissedMatchesTest() {
        protos::AuthenticateResponse player;
        player.set_player_id("ann");
        protos::Aircraft& dart = *player.add_aircrafts();
        dart.set_aircraft_id("dart");
        dart.set_selected(true);
        *player.mutable_player_energy() = Fuel(5);
        caches.HookPlayerData(player);
        auto screen = factory.CreateGenericPopupViewController();
        screen->SetupNoButton({"Hangar", ""}, [] {});
        // Taken before the move, because the wireframe owns the screen afterwards and the local
        // pointer is empty.
        hangar = screen.get();
        wireframe.PresentViewController(std::move(screen));
        Run(40);
    }
    protos::Energy Fuel(int charges) {
        protos::Energy energy;
        energy.set_charges(charges);
        // Recharging starts at the current time, so no free charge has built up that would change
        // the expected number.
        energy.set_free_recharge_started_at_unix(world.Time().UtcNow().ToUnixSeconds());
        return energy;
    }
    // The result has one team with only the player and names no winner. The box's id contains the
    // match id, so different matches bring different boxes, while a repeated message brings the
    // same box again.
    protos::MatchEndedPush Ended(const std::string& id) {
        protos::MatchEndedPush ended;
        ended.set_match_id(id);
        ended.mutable_result()->set_game_mode("deathmatch");
        auto& own = *ended.mutable_result()->add_teams()->add_players();
        own.set_player_id("ann");
        own.set_score(300);
        ended.mutable_earned()->mutable_match_soft_currency_earnings()->set_final_earned_soft_currency(400);
        ended.mutable_earned()->mutable_lootbox()->set_lootbox_id("box of " + id);
        ended.mutable_earned()->mutable_lootbox()->set_quality("bronze");
        return ended;
    }
    /// Delivers the message twice, as after two new connections.
    void Hear(const protos::MatchEndedPush& ended) {
        for (int i = 0; i < 2; ++i) {
            client.Push("client.matchmakingHandler.matchEnded", ended);
            // Tell() must follow the push. The frames after it let a popup open before the test
            // looks for it.
            missed.Tell(*hangar);
            Run(40);
        }
    }

    MissedMatches missed{requestors, caches, configs, collections};
    ViewController* hangar = nullptr;
};

TEST_F(MissedMatchesTest, EachPartOfAMatchIsCreditedOnce) {
    // The result and the payment are tracked separately. After "broke off after the result", the
    // player gets 400 coins and a box but no experience and no popup; after "seen to the end",
    // nothing changes. The marks are static and go by id, so a new case needs an id of its own.
    const struct {
        const char* id;
        bool sawResult, gotPaid;
    } cases[] = {{"left", false, false}, {"broke off after the result", true, false}, {"seen to the end", true, true}};
    for (auto& one : cases) {
        SCOPED_TRACE(one.id);
        // The cases share one account, so each is measured against the values before it. As Hear()
        // delivers twice, a double payment would show up as 800 coins.
        const auto xp = caches.player->XP(), soft = caches.player->SoftCurrency();
        const auto boxes = caches.lootboxes->Lootboxes().size();
        if (one.sawResult) MissedMatches::SetSeen(one.id);
        if (one.gotPaid) MissedMatches::SetPaid(one.id);
        Hear(Ended(one.id));
        EXPECT_EQ(caches.player->XP() > xp, !one.sawResult);
        // The player has only this aircraft, so its losses must grow in step with the player's
        // own.
        EXPECT_EQ(caches.aircrafts->SelectedAircraft()->losses, caches.player->Losses());
        EXPECT_EQ(caches.player->SoftCurrency() - soft, one.gotPaid ? 0 : 400);
        EXPECT_EQ(caches.lootboxes->Lootboxes().size() - boxes, one.gotPaid ? 0u : 1u);
        EXPECT_EQ(hangar->IsPresentingViewController(), !one.sawResult)
            << "shows the result only if the player hasn't seen it";
        hangar->DismissPresentedViewController();
        Run(40);
    }
}

/// The player closed the game during an online match, or before its server paid them. The balance of the next login
/// includes what they earned.
TEST_F(MissedMatchesTest, MoneyThatTheLoginIncludesIsReportedOnce) {
    // Reaching this rank also pays coins, which gives the test a second kind of income to look for
    // in the reports.
    const auto rank =
        std::ranges::find_if(configs.Ranks().Ranks(), [](auto& one) { return one.softCurrencyReward > 0; });
    for (const bool sawResult : {false, true}) {
        SCOPED_TRACE(sawResult);
        protos::AuthenticateResponse player;
        // An empty login clears what the previous pass left in the cache.
        caches.player->UpdateCache(player);
        const protos::MatchEndedPush ended = Ended(sawResult ? "closed the game at the end" : "closed the game");
        if (sawResult) MissedMatches::SetSeen(std::string(ended.match_id()));
        // The message arrives before the login data is applied. The 1400 coins thus already
        // include the 400 from the match, and crediting them again would give 1800.
        client.Push("client.matchmakingHandler.matchEnded", ended);
        player.set_player_id("ann");
        player.set_player_soft_currency(1400);
        player.set_player_xp(rank->xpNeeded);
        caches.player->UpdateCache(player);

        // A new capture for each pass keeps the counts separate. It must be in place before
        // Tell(), which sends the reports.
        Support::SentEvents sent;
        MetagameAnalyticsFacts facts(caches);
        AnalyticsManager::Setup(facts, configs);
        missed.Tell(*hangar);
        Hear(ended);
        EXPECT_EQ(caches.player->SoftCurrency(), 1400);
        const auto count = [&sent](const std::string& text) {
            return std::ranges::count_if(sent.messages, [&](auto& one) { return one.find(text) != one.npos; });
        };
        // Tell() and the two deliveries in Hear() handle the same match three times, yet the 400
        // coins are reported once, with the balance that already contains them.
        EXPECT_EQ(count(R"(reason: "matchReward" soft { variation: 400 balance: 1400 })"), 1);
        EXPECT_EQ(count(R"(reason: "rankUp" soft)"), sawResult ? 0 : 1) << "the result's screen has reported the rank";
    }
}

TEST_F(MissedMatchesTest, SeveralMatchesAreShownOneAfterAnother) {
    const auto soft = caches.player->SoftCurrency();
    MissedMatches::SetSeen("flown to its end");
    MissedMatches::SetPaid("flown to its end");
    for (int login = 0; login < 2; ++login) {
        // All three messages wait before the single call of Tell(), so the results have to queue
        // for the screen.
        for (const char* id : {"left first", "flown to its end", "left later"}) {
            client.Push("client.matchmakingHandler.matchEnded", Ended(id));
        }
        missed.Tell(*hangar);
        // At the first login, two results appear in turn, each after the previous one is
        // dismissed, and the third look finds none. The match flown to its end is skipped. At the
        // second login, the only look finds nothing, and the balance stays at 2 × 400 = 800 above
        // the start.
        for (int told = login == 0 ? 2 : 0; told >= 0; --told) {
            Run(40);
            EXPECT_EQ(hangar->IsPresentingViewController(), told > 0);
            hangar->DismissPresentedViewController();
        }
        EXPECT_EQ(caches.player->SoftCurrency(), soft + 800);
    }
}

TEST_F(MissedMatchesTest, SaysWhyNobodyHasWon) {
    protos::MatchEndedPush ended = Ended("");
    // The first pass has a winner and expects the text for a missed match. The winners are cleared
    // at the end of that pass, so the second expects the text for an abandoned one. Each reason
    // also serves as the match id, which makes the second message a new match.
    ended.mutable_result()->add_winners(1);
    for (const char* reason : {"missedMatch", "abandonedMatch"}) {
        ended.set_match_id(reason);
        Hear(ended);
        std::vector<std::string> texts;
        for (auto* text : hangar->PresentedViewController()->View()->Owner().GetAllInChildren<Engine::Text>()) {
            texts.push_back(text->GetText());
        }
        EXPECT_THAT(texts, testing::Contains(testing::HasSubstr(reason)));
        hangar->DismissPresentedViewController();
        Run(40);
        ended.mutable_result()->clear_winners();
    }
}

// The message has fuel but no result, so no battle is counted and nothing is shown. Its 6 charges
// are the new total: they replace the 5 from the login, even when the message comes twice.
TEST_F(MissedMatchesTest, ACancelledMatchReturnsItsFuel) {
    protos::MatchEndedPush ended;
    ended.set_match_id("called off");
    *ended.mutable_earned()->mutable_energy() = Fuel(6);
    Hear(ended);
    EXPECT_EQ(caches.energy->Charges(), 6);
    EXPECT_EQ(caches.player->TotalBattles(), 0);
    EXPECT_FALSE(hangar->IsPresentingViewController());
}

}  // namespace
