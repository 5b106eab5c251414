/*
 * Buys products in complete runs of the game against a local server and checks that what is paid
 * for arrives once, with the player who paid. A test keeps its TemporaryFolder, and often its
 * LocalServer, while BuyingGame objects come and go: the end of a scope is the end of a run, and
 * the next object is a restart with the saved data. Trouble is caused through the device's
 * classes, the client's spoil hook or the lifetime of the server. Tests run frames until a
 * condition holds, then often run on for a while, so that a second delivery would show.
 * MovedClock::seconds is shared by the tests, so those that move it set it back to zero.
 */
#include <gmock/gmock.h>

#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/base/Uuid.h"
#include "libs/localization/LocalizationManager.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/piggybank/MetagameIAPPiggyBankCache.h"
#include "metagame/platform/PlatformSetup.h"
#include "platform/services/purchases/PurchasesData.h"
#include "protocol/economy/iap_piggy_bank.pb.h"
#include "protocol/platform/store/authenticate_or_create_hook_response.pb.h"
#include "protocol/platform/store/claim_product_order_response.pb.h"
#include "standins/billing/BuyingGame.h"
#include "support/FreePort.h"

using namespace Stratolance;

namespace {

/// Returns how many diamonds the first pack brings, including the bonus for a first purchase.
int64_t GoldOfFirstPack(const LocalServer& server) {
    // The new folder has no login data, so the game creates a new player, for whom this is the
    // first purchase. Callers compare the gold of their own new players with the result and
    // needn't know the amounts of the catalogue.
    TemporaryFolder folder;
    BuyingGame game(folder.path, server);
    const int64_t before = game.Gold();
    EXPECT_FALSE(game.Buy("hard.pack.1").error);
    return game.Gold() - before;
}

/// Pays for a product while the phone's store is silent. The game then learns about the payment from its server.
void PayWithoutAnswer(BuyingGame& game, const LocalServer& server, const std::string& productId) {
    Engine::Task<Engine::WebResponse> reported;
    const Harrowen::Store::Fakes::ReceiptVerifier report{server.PurchaseUrl(), server.PurchaseKey()};
    // Takes the place of the store on the device. For buyProduct it reports the payment to the
    // purchase server itself, and to the game it only returns an empty value and sends no message.
    // The order is named after the product, so two products paid for in the same game get
    // different orders.
    const auto silence = [&](std::string_view method, const std::vector<Engine::Json>& arguments, const auto&) {
        if (method == "buyProduct") {
            // The report names the player, because the game gets no receipt from the store that it
            // could claim with its own login.
            reported = report.Verify(arguments.at(0), "paid for " + productId, false,
                                     {{"playerId", game.caches.player->PlayerId()}});
        }
        return Engine::Json();
    };
    // Has to come before BuyProduct, so that the purchase already meets the silent class.
    Engine::Device::Of(game.world).SetClass(Harrowen::Platform::PurchasesData::Data().billingClass, silence);
    const auto purchase = game.requestors.store->BuyProduct(productId, "store");
    // Waits for the server's answer to the report first. Then the long frames of half a second
    // bring the game quickly to the point where it gives up on the store.
    Support::RunUntil(game.world, [&] { return reported.Done(); });
    while (!purchase.Done()) game.world.RunFrame(0.5);
    // The purchase counts as unanswered although it is paid. The callers wait for the delivery
    // themselves, since it comes apart from this task.
    EXPECT_STREQ(purchase.Result().FailureKey(), "purchaseUnanswered");
}

}  // namespace

TEST(Buying, DeliversAPurchaseOnce) {
    TemporaryFolder folder;
    LocalServer server({.content = "content"});
    int64_t gold = 0;
    {
        BuyingGame game(folder.path, server);
        MetagameStoreRequestor& store = *game.requestors.store;
        const auto pack = game.caches.purchasableItems->GetIapProduct("hard.pack.1");
        ASSERT_TRUE(pack);
        // The store's prices come some time after the login. Without this wait, the next check
        // might only compare the fallback price with itself.
        Support::RunUntil(game.world, [&] { return store.Iap().GetItemPrice("hardpack1").has_value(); });
        EXPECT_EQ(store.PriceOf(*pack), pack->fallbackPrice);

        const int64_t before = game.Gold();
        // Declining comes before the real purchase, so the test also shows that a cancelled
        // purchase doesn't block the next one for the same product.
        EXPECT_EQ(game.Buy("hard.pack.1", false).error->code, "Cancel");
        EXPECT_EQ(game.Gold(), before);
        const StorePurchase bought = game.Buy("hard.pack.1");
        // The text after the check is evaluated only if the check fails, so the error is
        // dereferenced only when there is one.
        ASSERT_FALSE(bought.error) << bought.error->ToString();
        // A lower bound, because the first purchase also brings a bonus.
        EXPECT_GE(game.Gold(), before + 100);
        EXPECT_TRUE(game.caches.player->IsPayingUser());

        ASSERT_FALSE(game.Buy("divaduz.weekly").error);
        EXPECT_TRUE(game.caches.player->HasDivAduzPass());
        // Neither a membership that is still running nor an unknown id may leave the task open:
        // both end with an error that says why.
        EXPECT_EQ(game.Buy("divaduz.weekly").error->msg, "PRODUCT_ALREADY_OWNED");
        EXPECT_EQ(game.Buy("unknown").error->code, "404");
        // Read last, so it includes whatever the membership brought and is the amount that a
        // restart has to show.
        gold = game.Gold();
    }
    // The same folder logs in the same player again. The half second gives a receipt that was
    // wrongly left open the time to be delivered twice.
    BuyingGame again(folder.path, server);
    again.world.RunFor(0.5);
    EXPECT_EQ(again.Gold(), gold);
    EXPECT_TRUE(again.caches.player->HasDivAduzPass());
}

// Russian shows the problem well, because a noun changes its ending within the sentence: "Монеты"
// as a title has to become "монет" after an amount.
TEST(Buying, TheQuestionHasThePacksNameInTheRightCase) {
    Engine::World world({.content = "content"});
    auto& texts = Engine::Entity::Create("Texts").Add<LocalizationManager>();
    bool areLoaded = false;
    texts.Initialize("ru");
    texts.StartLoadLanguageStrings([&] { areLoaded = true; });
    // Loading ends with a callback, so frames have to run until it has come. Only then can the
    // question contain translated names.
    Support::RunUntil(world, [&] { return areLoaded; });
    std::string asked;
    // Stands in for the popup: it keeps the question and declines, so nothing is bought and no
    // player has to answer.
    const auto decline = [&](const std::string&, const std::string& question) -> Engine::Task<bool> {
        asked = question;
        co_return false;
    };
    // Not used by name below, but it has to live as long as the calls, which reach it through the
    // billing class of the device.
    const LocalBilling billing({"http://localhost", "key"}, decline);
    // Returns the question right after the call, without running a frame. This works because
    // decline has no co_await and so doesn't wait for anything before it stores the text.
    const auto ask = [&](const char* sku) {
        Engine::Device::Of(world).Call(Harrowen::Platform::PurchasesData::Data().billingClass, "buyProduct", {sku});
        return asked;
    };
    EXPECT_THAT(ask("hardpack1"), testing::HasSubstr(" алмазов"));
    EXPECT_THAT(ask("softpack1"), testing::HasSubstr(" монет"));
    EXPECT_THAT(ask("softpack1"), testing::Not(testing::HasSubstr("Монеты")));
    EXPECT_THAT(ask("divaduz.weekly"), testing::HasSubstr("Клуб асов"));
}

/// What the game shows after the purchases must be the same as after a restart.
TEST(Buying, DeliversEveryProduct) {
    TemporaryFolder folder;
    LocalServer server({.content = "content"});
    // Puts everything the player has into one map, so that two runs can be compared at once.
    // Consumables with an amount of zero are left out, because an empty entry and a missing one
    // mean the same but would make the maps unequal. An aircraft counts as 1.
    const auto possessions = [](BuyingGame& game) {
        std::map<std::string, int64_t> all{{"hard", game.Gold()}, {"soft", game.caches.player->SoftCurrency()}};
        for (auto& [id, amount] : game.caches.consumables->Inventory()) {
            if (amount > 0) all[id] = amount;
        }
        for (auto& aircraft : game.caches.aircrafts->OwnedAircrafts()) all[aircraft.aircraftId] = 1;
        return all;
    };
    std::map<std::string, int64_t> shown;
    {
        BuyingGame game(folder.path, server);
        // The ids are copied before the first purchase, because buying can change the store's
        // items, for example remove an offer, while the loop would still be walking through them.
        std::vector<std::string> sold;
        for (auto& [id, product] : game.caches.purchasableItems->StoreItems()->iaps) sold.push_back(id);
        for (auto& [id, product] : game.caches.purchasableItems->StoreItems()->offers) sold.push_back(id);
        // Without this check, an empty catalogue would pass the test without a single purchase.
        ASSERT_GT(sold.size(), 15u);
        for (const std::string& id : sold) {
            const StorePurchase bought = game.Buy(id);
            EXPECT_FALSE(bought.error) << id << ": " << bought.error->ToString();
        }
        // Taken from the caches of the running game, which the purchases have updated. The second
        // run fills its caches from the server instead.
        shown = possessions(game);
    }
    BuyingGame again(folder.path, server);
    again.world.RunFor(0.5);
    EXPECT_EQ(possessions(again), shown);
}

TEST(Buying, RenewsAMembershipByItself) {
    TemporaryFolder folder;
    // The server uses the same moved clock as the game, so both agree on when the membership ends.
    LocalServer server({.content = "content", .clock = &Support::MovedClock::Now});
    {
        BuyingGame game(folder.path, server);
        ASSERT_FALSE(game.Buy("divaduz.weekly").error);
    }
    // Eight days are one more than the membership lasts, so it runs out while the game is closed
    // and the next start has to renew it.
    Support::MovedClock::seconds += 8 * 24 * 3600;
    {
        BuyingGame game(folder.path, server);
        Support::RunUntil(game.world, [&] { return game.caches.player->HasDivAduzPass(); });
        EXPECT_TRUE(game.IsMemberPaid());
    }
    // This third run reads the pass straight after the login, without further frames, so the
    // renewal must already be part of what the server tells. The value is kept so that the clock
    // can be set back before the check.
    const bool isMember = BuyingGame(folder.path, server).caches.player->HasDivAduzPass();
    Support::MovedClock::seconds = 0;
    EXPECT_TRUE(isMember);
}

TEST(Buying, RenewsAMembershipWhileTheGameStaysOpen) {
    TemporaryFolder folder;
    LocalServer server({.content = "content", .clock = &Support::MovedClock::Now});
    BuyingGame game(folder.path, server);
    ASSERT_FALSE(game.Buy("divaduz.weekly").error);
    constexpr int Weeks = 3, HoursOfAWeek = 7 * 24;
    // The first purchase is already counted here; the loop adds the renewals.
    int payments = 1;
    std::string last = game.Receipts().at(0).id;
    for (int hour = 0; hour < Weeks * HoursOfAWeek; hour += 6) {
        Support::MovedClock::seconds += 6 * 3600;
        // The game's own time moves as far as the wall clock, as it does while the game stays
        // open. With steps of 6 hours, three weeks of 168 hours take 84 turns.
        game.world.RunFrame(6 * 3600);
        Support::RunUntil(game.world, [&] { return game.IsMemberPaid(); });
        const auto receipts = game.Receipts();
        ASSERT_EQ(receipts.size(), 1u);
        // A renewal replaces the receipt by one with a new id, and their number stays at one. The
        // exchange stores the current id and returns the one from the turn before, so the
        // comparison adds 1 exactly when the id has changed. Three renewals and the purchase make
        // 4.
        payments += std::exchange(last, receipts[0].id) != receipts[0].id;
    }
    Support::MovedClock::seconds = 0;
    EXPECT_EQ(payments, 1 + Weeks);
}

/// While the computer sleeps, the game's own time stands still.
TEST(Buying, RenewsAMembershipSoonAfterTheComputerHasSlept) {
    TemporaryFolder folder;
    LocalServer server({.content = "content", .clock = &Support::MovedClock::Now});
    BuyingGame game(folder.path, server);
    ASSERT_FALSE(game.Buy("divaduz.weekly").error);
    // Only the wall clock moves. No frame runs before the next line, so nothing can have renewed
    // the membership yet.
    Support::MovedClock::seconds += 8 * 24 * 3600;
    EXPECT_FALSE(game.IsMemberPaid());
    // Only a minute of the game's own time passes, against eight days on the wall clock. A renewal
    // that waited for a week of game time would not start here.
    game.world.RunFrame(60);
    Support::RunUntil(game.world, [&] { return game.IsMemberPaid(); });
    Support::MovedClock::seconds = 0;
}

/// An earlier version let players subscribe again when the renewal was late, and then renewed both.
TEST(Buying, RenewsOnlyOneOfTwoEqualMemberships) {
    TemporaryFolder folder;
    LocalServer server({.content = "content", .clock = &Support::MovedClock::Now});
    {
        BuyingGame game(folder.path, server);
        ASSERT_FALSE(game.Buy("divaduz.weekly").error);
        Support::MovedClock::seconds += 8 * 24 * 3600;  // without a frame in which the game could renew it
        // The first membership ended a day ago, so the store accepts this purchase instead of
        // refusing it as already owned. That leaves two receipts for the same product.
        ASSERT_FALSE(game.Buy("divaduz.weekly").error);
        ASSERT_EQ(game.Receipts().size(), 2u);
    }
    size_t left = 0;
    // The starts are 15 and 22 days after the first purchase. Each one needs a paid membership
    // again, and the count that is kept is that of the second start, when the surplus receipt must
    // be gone.
    for (int week = 0; week < 2; ++week) {
        Support::MovedClock::seconds += 7 * 24 * 3600;
        BuyingGame game(folder.path, server);
        Support::RunUntil(game.world, [&] { return game.IsMemberPaid(); });
        left = game.Receipts().size();
    }
    Support::MovedClock::seconds = 0;
    EXPECT_EQ(left, 1u);
}

/// The renewal arrives shortly after the login, whose answer doesn't include it.
TEST(Buying, ShowsARenewalBeforeTheNextStart) {
    TemporaryFolder folder;
    LocalServer server({.content = "content", .clock = &Support::MovedClock::Now});
    ASSERT_FALSE(BuyingGame(folder.path, server).Buy("divaduz.weekly").error);
    // 13 times 12 hours are 6.5 days, so the bought week has half a day left. An end more than one
    // day ahead, as isRenewed asks for, can therefore only come from the renewal.
    Support::MovedClock::seconds += 13 * 12 * 3600;
    Engine::DateTime shown;
    {
        BuyingGame game(folder.path, server);
        const auto isRenewed = [&] {
            return game.caches.player->DivAduzPassUntil() > Support::MovedClock::Now().AddDays(1);
        };
        Support::RunUntil(game.world, isRenewed);
        shown = game.caches.player->DivAduzPassUntil();
    }
    // A new login gets the end of the membership from the server. It may differ by at most a
    // minute from what the running game showed, or the player would see another date after the
    // restart.
    const Engine::DateTime anew = BuyingGame(folder.path, server).caches.player->DivAduzPassUntil();
    Support::MovedClock::seconds = 0;
    EXPECT_LE((anew - shown).Duration(), Engine::TimeSpan::FromSeconds(60));
}

TEST(Buying, EndsAMembershipOnItsLastDay) {
    constexpr const char* Settings = "SubscriptionSettings";
    TemporaryFolder folder;
    LocalServer server({.content = "content", .clock = &Support::MovedClock::Now});
    {
        BuyingGame game(folder.path, server);
        Engine::Device& device = Engine::Device::Of(game.world);
        EXPECT_FALSE(device.Get<bool>(Settings, "renews"));
        ASSERT_FALSE(game.Buy("divaduz.weekly").error);
        // The first round declines to end the membership, and the check at the start of the second
        // round proves that it still renews. The second round then agrees.
        for (const bool ends : {false, true}) {
            EXPECT_TRUE(device.Get<bool>(Settings, "renews"));
            device.Call(Settings, "open");
            Support::RunUntil(game.world, [&] { return game.world.FindFirst<IAPPopup>(); });
            game.world.FindFirst<IAPPopup>()->Answer(ends);
            game.world.RunFor(0.1);
        }
        EXPECT_FALSE(device.Get<bool>(Settings, "renews"));
    }
    std::vector<bool> member;
    // The days add up: the starts are 6, 8 and 9 days after the purchase. The first lies within
    // the paid week, the others after it.
    for (const int days : {6, 2, 1}) {
        Support::MovedClock::seconds += days * 24 * 3600;
        BuyingGame game(folder.path, server);
        // Leaves time for a renewal that must not come any more. Without it, the pass might be
        // read too early to notice one.
        game.world.RunFor(0.5);
        member.push_back(game.caches.player->HasDivAduzPass());
        if (days == 1) {
            EXPECT_FALSE(game.Buy("divaduz.weekly").error) << "a former member can subscribe again";
        }
    }
    Support::MovedClock::seconds = 0;
    EXPECT_THAT(member, testing::ElementsAre(true, false, false));
}

TEST(Buying, EndsBothOfTwoEqualMemberships) {
    constexpr const char* Settings = "SubscriptionSettings";
    TemporaryFolder folder;
    LocalServer server({.content = "content"});
    {
        BuyingGame game(folder.path, server);
        ASSERT_FALSE(game.Buy("divaduz.weekly").error);
        auto receipts = game.Receipts();
        receipts.push_back(receipts.at(0));  // as an earlier version left them
        // The copy gets its own id, so that it counts as a second payment for the same product.
        receipts[1].id = Engine::NewUuid();
        game.world.GetPreferences().SetString("localbilling.receipts", Engine::ToJsonText(receipts));
        game.world.GetPreferences().Save();
    }
    BuyingGame game(folder.path, server);
    Engine::Device& device = Engine::Device::Of(game.world);
    ASSERT_TRUE(device.Get<bool>(Settings, "renews"));
    device.Call(Settings, "open");
    Support::RunUntil(game.world, [&] { return game.world.FindFirst<IAPPopup>(); });
    // The player is asked once and answers once. If that ended only one of the two receipts, the
    // device would still say that the membership renews.
    game.world.FindFirst<IAPPopup>()->Answer(true);
    game.world.RunFor(0.1);
    EXPECT_FALSE(device.Get<bool>(Settings, "renews"));
}

/// A membership can also be the player's first purchase. If the game ends before it has claimed the gift, it does so at
/// the next start.
TEST(Buying, BringsTheWelcomeGiftOfAMemberOnce) {
    LocalServer server({.content = "content"});
    // The pack bought below comes after the gift, so it no longer brings it. Gift and pack
    // together must still give this sum: if the pack had 100 and the gift 50, both ways would end
    // at 150.
    const int64_t expected = GoldOfFirstPack(server);  // with the gift
    for (const bool claimsAtOnce : {true, false}) {
        TemporaryFolder folder;
        int64_t before = 0;
        {
            BuyingGame game(folder.path, server);
            before = game.Gold();
            ASSERT_FALSE(game.Buy("divaduz.weekly").error);
            if (claimsAtOnce) {
                game.requestors.store->GetStoreContent(true);  // as after each purchase in the shop
                Support::RunUntil(game.world, [&] { return game.Gold() > before; });
            }
        }
        BuyingGame again(folder.path, server);
        // If the gift was claimed in the first run, this holds at once. Otherwise it waits for the
        // claim that the new start makes.
        Support::RunUntil(again.world, [&] { return again.Gold() > before; });
        EXPECT_FALSE(again.Buy("hard.pack.1").error);
        again.RunForAWhile();
        EXPECT_EQ(again.Gold() - before, expected);
    }
}

/// If the game ends at any moment after the payment, the next start delivers the purchase, and only once.
TEST(Buying, DeliversAPurchaseAfterACrashAtAnyMoment) {
    LocalServer server({.content = "content"});
    int64_t expected = 0;
    // The number of frames between the saved receipt and the end of the game. The value -1 means a
    // purchase without a crash; it has to come first, because it sets the expected amount for the
    // others.
    for (int frames : {-1, 0, 1, 2, 3, 5, 8, 12, 20}) {
        TemporaryFolder folder;
        int64_t before = 0;
        {
            BuyingGame game(folder.path, server);
            before = game.Gold();
            const auto purchase = game.StartBuying("hard.pack.1");
            if (frames < 0) {
                Support::Await(game.world, purchase);
                expected = game.Gold() - before;
            } else {
                // From this moment the next start can learn of the payment from the saved receipt.
                // A few more frames then move the crash through the steps of the claim.
                Support::RunUntil(game.world, [&] { return game.HasPaid(); });
                for (int i = 0; i < frames; ++i) game.world.RunFrame(0.001);
            }
        }
        BuyingGame again(folder.path, server);
        Support::RunUntil(again.world, [&] { return again.Gold() != before; });
        again.RunForAWhile();
        // An exact amount, so both a missing and a double delivery fail.
        EXPECT_EQ(again.Gold() - before, expected) << "after " << frames << " frames";
    }
    EXPECT_GT(expected, 0);
}

TEST(Buying, SurvivesALostConnectionAtAnyMoment) {
    LocalServer server({.content = "content"});
    const int64_t expected = GoldOfFirstPack(server);
    for (const bool hasPaid : {false, true}) {
        for (int frames : {0, 2, 8}) {
            SCOPED_TRACE(std::to_string(frames) + " frames after the " + (hasPaid ? "payment" : "tap"));
            TemporaryFolder folder;
            BuyingGame game(folder.path, server);
            const int64_t before = game.Gold();
            // Not StartBuying, because that would answer the popup at once, and here the
            // connection may have to break before the player pays.
            const auto purchase = game.requestors.store->BuyProduct("hard.pack.1", "store");
            if (hasPaid) {
                Support::RunUntil(game.world, [&] { return game.world.FindFirst<IAPPopup>(); });
                game.world.FindFirst<IAPPopup>()->Answer(true);
                Support::RunUntil(game.world, [&] { return game.HasPaid(); });
            }
            for (int i = 0; i < frames; ++i) game.world.RunFrame(0.001);
            game.LoseConnection();
            // In this case the connection broke before the payment, so the player pays only after
            // the new login.
            if (!hasPaid) {
                Support::RunUntil(game.world, [&] { return game.world.FindFirst<IAPPopup>(); });
                game.world.FindFirst<IAPPopup>()->Answer(true);
            }
            // Unlike after a crash, the same task is still waiting, and it has to end well in
            // spite of the new connection.
            EXPECT_FALSE(Support::Await(game.world, purchase).error);
            game.RunForAWhile();
            EXPECT_EQ(game.Gold() - before, expected);
        }
    }
}

/// The player reads that the purchase will arrive later. The next start delivers it, and only once.
TEST(Buying, DeliversAtTheNextStartIfAClaimFails) {
    using Request = Quenza::QuenzaRequest;
    // Each case has a name for the failure message, a function that changes the claim or returns
    // false to drop it, and whether the purchase still ends in the same run.
    const struct {
        const char* fault;
        bool (*spoil)(Request&);
        bool isAnswered;
    } cases[] = {{"an answer whose contents can't be read",
                  [](Request& claim) {
                      // The reply counts as read, so the fault shows only later, when the game
                      // looks into its payload.
                      claim.read = [](Quenza::Body& reply) {
                          protos::v1::ClaimProductOrderResponse changed;
                          changed.set_payload("?");
                          reply = changed;
                          return true;
                      };
                      return true;
                  },
                  true},
                 {"an answer that can't be read",
                  [](Request& claim) {
                      claim.read = [](Quenza::Body&) { return false; };
                      return true;
                  },
                  true},
                 {"an answer that never comes",
                  [](Request& claim) {
                      // The claim still reaches the server, but the game hears neither of success
                      // nor of failure. In the last case the server doesn't get the claim at all,
                      // so the next start meets a different state there.
                      claim.success = {};
                      claim.failure = {};
                      return true;
                  },
                  false},
                 {"a claim that the server never gets", [](Request&) { return false; }, false}};
    LocalServer server({.content = "content"});
    const int64_t expected = GoldOfFirstPack(server);
    for (const auto& [fault, spoil, isAnswered] : cases) {
        SCOPED_TRACE(fault);
        TemporaryFolder folder;
        int64_t before = 0;
        {
            BuyingGame game(folder.path, server);
            before = game.Gold();
            bool isSpoilt = false;
            // Set after the login, and it lets all other routes pass, so only the claim is
            // disturbed.
            game.client.spoil = [&, spoil = spoil](Request& request) {
                if (request.route != "metagame.storeHandler.claimProductOrder") return true;
                isSpoilt = true;
                return spoil(request);
            };
            const auto purchase = game.StartBuying("hard.pack.1");
            Support::RunUntil(game.world, [&] { return isSpoilt; });
            game.RunForAWhile();
            ASSERT_EQ(purchase.Done(), isAnswered);
            if (isAnswered) {
                // An answer that is of no use is not an error for the player, who has paid: the
                // result has no error and no items.
                EXPECT_FALSE(purchase.Result().error);
                EXPECT_TRUE(purchase.Result().deliveredItems.empty());
            }
            EXPECT_EQ(game.Gold(), before);
        }
        // The first start delivers the purchase and the second shows that it isn't delivered
        // again. The amount from before the purchase serves for both.
        for (int start = 0; start < 2; ++start) {
            BuyingGame again(folder.path, server);
            Support::RunUntil(again.world, [&] { return again.Gold() > before; });
            again.RunForAWhile();
            EXPECT_EQ(again.Gold() - before, expected);
        }
    }
}

/// The other player may even buy the same product.
TEST(Buying, DeliversToTheBuyerEvenIfAnotherPlayerLogsIn) {
    LocalServer server({.content = "content"});
    const int64_t expected = GoldOfFirstPack(server);
    for (int frames : {0, 1, 3, 8, 20}) {
        SCOPED_TRACE(frames);
        TemporaryFolder folder;
        int64_t before = 0;
        Harrowen::Authentication::Player buyer;
        {
            BuyingGame game(folder.path, server);
            before = game.Gold();
            game.StartBuying("hard.pack.1");
            Support::RunUntil(game.world, [&] { return game.HasPaid(); });
            for (int i = 0; i < frames; ++i) game.world.RunFrame(0.001);
            // The login has to be read before it is forgotten, because it is the only way back to
            // this player later.
            buyer = *AuthFile::GetAuthFilePersistency().Read<Harrowen::Authentication::Player>();
            // Without login data the next run creates a new player, while the receipts of the
            // first one stay in the same folder.
            AuthFile::ForgetPlayer();
        }
        {
            BuyingGame other(folder.path, server);
            EXPECT_EQ(other.Gold(), before);
            EXPECT_FALSE(other.Buy("hard.pack.1").error);
            other.RunForAWhile();
            // Exactly one pack with the bonus: the other player gets their own purchase and
            // nothing of the buyer's.
            EXPECT_EQ(other.Gold() - before, expected);
            // The next run then logs in as the buyer again, whose purchase must still be waiting.
            AuthFile::GetAuthFilePersistency().Write(buyer);
        }
        BuyingGame again(folder.path, server);
        Support::RunUntil(again.world, [&] { return again.Gold() > before; });
        again.RunForAWhile();
        EXPECT_EQ(again.Gold() - before, expected);
    }
}

/// For example, a payment in cash at a shop, which the store reports days later. It doesn't say who paid.
TEST(Buying, SurvivesAnotherPlayersLatePaymentDuringAPurchase) {
    TemporaryFolder folder, elsewhere;
    LocalServer server({.content = "content"});
    const int64_t expected = GoldOfFirstPack(server);
    std::string payer;
    {
        // A game in another folder creates a second player on the same server, whose id the late
        // payment will name.
        BuyingGame last(elsewhere.path, server);
        payer = last.caches.player->PlayerId();
    }
    BuyingGame game(folder.path, server);
    const int64_t before = game.Gold();
    const Harrowen::Store::Fakes::ReceiptVerifier report{server.PurchaseUrl(), server.PurchaseKey()};
    // Registers the payment for the other player on the server before this game hears of it.
    const auto reported = report.Verify("hardpack1", "late", false, {{"playerId", payer}});
    EXPECT_EQ(Support::Await(game.world, reported).status, 200);
    const auto purchase = game.requestors.store->BuyProduct("hard.pack.1", "store");
    Support::RunUntil(game.world, [&] { return game.world.FindFirst<IAPPopup>(); });
    // The message carries the same product as the open purchase but the other order, so the game
    // can't tell from it that it isn't the answer to its own question.
    Engine::Device::Of(game.world).SendMessage("DravoBillingManagerBinding", "onPurchaseSuccess", "hardpack1;late;0");
    // The foreign payment ends the waiting purchase without delivering it. The popup stays open,
    // and paying there still has to bring the pack, but only one.
    EXPECT_STREQ(Support::Await(game.world, purchase).FailureKey(), "purchaseUnanswered");
    ASSERT_TRUE(game.world.FindFirst<IAPPopup>());
    game.world.FindFirst<IAPPopup>()->Answer(true);
    Support::RunUntil(game.world, [&] { return game.Gold() > before; });
    game.RunForAWhile();
    EXPECT_EQ(game.Gold() - before, expected);
    EXPECT_EQ(game.app.restarts, 0);
}

/// For example, the player looks up the balance of their bank account.
TEST(Buying, WaitsForAPlayerWhoLooksAtOtherWindowsBeforePaying) {
    TemporaryFolder folder;
    LocalServer server({.content = "content"});
    BuyingGame game(folder.path, server);
    const auto purchase = game.requestors.store->BuyProduct("hard.pack.1", "store");
    Support::RunUntil(game.world, [&] { return game.world.FindFirst<IAPPopup>(); });
    for (const bool focus : {false, true}) game.world.OnFocus(focus);
    // A minute passes on the game's own clock. As long as the popup is open, this must not end the
    // purchase as unanswered, as happens with a silent store.
    for (int second = 0; second < 60; ++second) game.world.RunFrame(1);
    ASSERT_FALSE(purchase.Done());
    game.world.FindFirst<IAPPopup>()->Answer(true);
    EXPECT_FALSE(Support::Await(game.world, purchase).error);
}

TEST(Buying, WaitsForAServerThatIsAway) {
    TemporaryFolder folder, accounts;
    // The database file and the fixed ports outlive the first server, so the second one knows the
    // same player and is reached at the same addresses.
    LocalServerOptions options{.content = "content",
                               .database = accounts.path / "accounts.sqlite",
                               .port = Support::FreePort(),
                               .purchasePort = Support::FreePort()};
    auto server = std::make_unique<LocalServer>(options);
    options.purchaseKey = server->PurchaseKey();
    int64_t before = 0;
    {
        BuyingGame game(folder.path, *server);
        before = game.Gold();
        auto purchase = game.requestors.store->BuyProduct("hard.pack.1", "store");
        Support::RunUntil(game.world, [&] { return game.world.FindFirst<IAPPopup>(); });
        // The server goes away while the popup is open, so the payment is saved on the device but
        // can't be claimed.
        server.reset();
        game.world.FindFirst<IAPPopup>()->Answer(true);
        Support::RunUntil(game.world, [&] { return game.HasPaid(); });
        // The purchase goes on waiting rather than failing, and the next start finishes it once
        // the server is back.
        EXPECT_FALSE(purchase.Done());
    }
    server = std::make_unique<LocalServer>(options);
    BuyingGame again(folder.path, *server);
    Support::RunUntil(again.world, [&] { return again.Gold() > before; });
}

/// For example, after an update of the server
TEST(Buying, DeliversAPaidProductThatIsNoLongerSold) {
    TemporaryFolder folder, accounts, later;
    std::filesystem::copy("content", later.path,
                          std::filesystem::copy_options::recursive | std::filesystem::copy_options::copy_symlinks);
    const std::filesystem::path store = later.path / "configuration/server/store.json";
    // Renames the product and its SKU in a copy of the content, so the second server knows
    // neither. The original stays as it is for the first server.
    const std::string catalogue = Engine::Replace(Engine::ReadFile(store).value(), "hard.pack.1", "other");
    Engine::ReplaceFile(store, Engine::Replace(catalogue, "hardpack1", "other"));

    LocalServerOptions options{.content = "content", .database = accounts.path / "accounts.sqlite"};
    int64_t before = 0;
    {
        LocalServer server(options);
        BuyingGame game(folder.path, server);
        before = game.Gold();
        bool isClaimed = false;
        game.client.spoil = [&](Quenza::QuenzaRequest& request) {
            // Once true, it stays true, so from the first claim on every request is dropped and
            // the server doesn't learn of the purchase before the game ends.
            isClaimed |= request.route == "metagame.storeHandler.claimProductOrder";
            return !isClaimed;
        };
        game.StartBuying("hard.pack.1");
        Support::RunUntil(game.world, [&] { return isClaimed; });
    }
    options.content = later.path;
    const LocalServer server(options);
    BuyingGame again(folder.path, server);
    // Makes sure that the product is really gone. Otherwise the delivery below would prove
    // nothing.
    ASSERT_FALSE(again.caches.purchasableItems->GetIapProduct("hard.pack.1"));
    Support::RunUntil(again.world, [&] { return again.Gold() >= before + 100; });
}

TEST(Buying, SurvivesADoubleClickOnASubscription) {
    TemporaryFolder folder;
    LocalServer server({.content = "content"});
    BuyingGame game(folder.path, server);
    const auto first = game.requestors.store->BuyProduct("divaduz.weekly", "store");
    // StartBuying answers the popup that it finds, so one payment has to settle both taps: the
    // first purchase is delivered and the second refused.
    const auto second = game.StartBuying("divaduz.weekly");
    EXPECT_TRUE(Support::Await(game.world, second).error);
    EXPECT_FALSE(Support::Await(game.world, first).error);
    EXPECT_TRUE(game.caches.player->HasDivAduzPass());
}

TEST(Buying, SellsAMembershipToEveryPlayerOfTheDevice) {
    TemporaryFolder folder;
    LocalServer server({.content = "content"});
    for (int player = 0; player < 2; ++player) {
        BuyingGame game(folder.path, server);
        Engine::Device& device = Engine::Device::Of(game.world);
        EXPECT_FALSE(device.Get<bool>("SubscriptionSettings", "renews"));
        EXPECT_FALSE(game.Buy("divaduz.weekly").error);
        EXPECT_TRUE(device.Get<bool>("SubscriptionSettings", "renews"));
        // The next round creates a new player in the same folder. The receipt of the first is
        // still there, but must neither count as a renewal for the second nor stop them from
        // subscribing.
        AuthFile::ForgetPlayer();
    }
}

/// The player may have got the aircraft in another way after the shop was opened. The shop then tells them and updates
/// its products.
TEST(Buying, TakesNoMoneyForProductsThatThePlayerOwns) {
    TemporaryFolder folder;
    LocalServer server({.content = "content"});
    BuyingGame game(folder.path, server);
    ASSERT_FALSE(game.Buy("offer.titan").error);
    // The offer is still in the list, so the shop is out of date at this point and the refusal has
    // to come from the purchase itself.
    ASSERT_TRUE(game.caches.purchasableItems->StoreItems()->offers.Find("offer.titan"));
    EXPECT_TRUE(game.Buy("offer.titan").error);
    Support::RunUntil(game.world,
                      [&] { return !game.caches.purchasableItems->StoreItems()->offers.Find("offer.titan"); });
    ASSERT_FALSE(game.Buy("battlepass.premium").error);
    EXPECT_TRUE(game.Buy("battlepass.premium").error);
    EXPECT_EQ(game.app.restarts, 0);
}

/// For example, if the maker adds a product, or if another player logs in who is offered more
TEST(Buying, SellsProductsOfALaterCatalogue) {
    LocalServer server({.content = "content"});
    for (const std::vector<std::string>& first : {std::vector<std::string>{"hardpack1"}, {}}) {
        SCOPED_TRACE(first.size());
        TemporaryFolder folder;
        // The function runs before the game connects, so the store first sets itself up with the
        // earlier catalogue, and the login then brings the full one.
        BuyingGame game(folder.path, server, [&first](BuyingGame& begun) {
            protos::v1::AuthenticateOrCreateHookResponse earlier;
            for (auto& sku : first) earlier.mutable_store_content()->add_product_skus()->set_sku(sku);
            begun.requestors.store->Provider().OnAuthenticateOrCreate({}, earlier);
            begun.world.RunFor(0.1);
        });
        // This SKU is in neither of the earlier catalogues, so its price shows that the store has
        // taken in the later one.
        Support::RunUntil(game.world,
                          [&] { return game.requestors.store->Iap().GetItemPrice("hardpack2").has_value(); });
        const StorePurchase bought = game.Buy("hard.pack.2");
        EXPECT_FALSE(bought.error) << bought.error->ToString();
    }
}

TEST(Buying, DeliversAPurchaseIfTheStoreNeverAnswers) {
    TemporaryFolder folder;
    LocalServer server({.content = "content"});
    const int64_t expected = GoldOfFirstPack(server);
    BuyingGame game(folder.path, server);
    const int64_t before = game.Gold();
    PayWithoutAnswer(game, server, "hard.pack.1");
    Support::RunUntil(game.world, [&] { return game.Gold() > before; });
    game.RunForAWhile();
    EXPECT_EQ(game.Gold() - before, expected);
}

TEST(Buying, SellsNothingAgainThatArrivesLate) {
    TemporaryFolder folder;
    LocalServer server({.content = "content"});
    BuyingGame game(folder.path, server);
    protos::IAPPiggyBank filled;
    filled.set_level(1);
    filled.set_points(150);
    filled.set_full_at(Engine::DateTime().ToUnixSeconds());
    // Fills the bank only in the game's cache, so that the fall to zero points below is a visible
    // sign that the purchase has arrived.
    game.caches.iapPiggyBank->UpdateCache(filled);
    PayWithoutAnswer(game, server, "piggybank.1");
    Support::RunUntil(game.world, [&] { return game.caches.iapPiggyBank->Bank()->points == 0; });
    PayWithoutAnswer(game, server, "offer.starter");
    // The offer stays in the list with a supply of zero, so it can't be sold again. The items are
    // checked for null first.
    Support::RunUntil(game.world, [&] {
        const StoreItems* items = game.caches.purchasableItems->StoreItems();
        return items && items->offers.Find("offer.starter")->get()->supply == 0;
    });
}

TEST(Buying, DeliversAMembershipWhenTheStoreReportsItLate) {
    TemporaryFolder folder;
    LocalServer server({.content = "content"});
    BuyingGame game(folder.path, server);
    std::string sku;
    const auto silence = [&](std::string_view method, const std::vector<Engine::Json>& arguments, const auto&) {
        // Keeps the SKU that the game asks for, because the late message has to name the same one.
        if (method == "buySubscription") sku = arguments.at(0);
        return Engine::Json();
    };
    Engine::Device& device = Engine::Device::Of(game.world);
    device.SetClass(Harrowen::Platform::PurchasesData::Data().billingClass, silence);
    const auto purchase = game.requestors.store->BuyProduct("divaduz.weekly", "store");
    while (!purchase.Done()) game.world.RunFrame(0.5);
    EXPECT_STREQ(purchase.Result().FailureKey(), "purchaseUnanswered");
    EXPECT_FALSE(game.caches.player->HasDivAduzPass());

    size_t shown = 0;
    const auto hangar =
        game.requestors.store->PendingPurchaseSucceeded.Subscribe([&](auto& items) { shown += items.size(); });
    // The store reports the same membership under two orders. The first report shows the player
    // one item; the second must keep the pass without showing it again, so the count stays at 1.
    for (const char* order : {"paid", "restored"}) {
        const int64_t expiration = Support::MovedClock::Now().AddDays(7).ToUnixMilliseconds();
        // The parts of the message are the SKU, the order and the end of the membership in
        // milliseconds, here a week ahead.
        device.SendMessage("DravoBillingManagerBinding", "onPurchaseSuccess",
                           sku + ";" + order + ";" + std::to_string(expiration));
        game.RunForAWhile();
        EXPECT_TRUE(game.caches.player->HasDivAduzPass());
        EXPECT_EQ(shown, 1u) << order;
    }
}

/// The platform is built anew if another account logs in, for example.
TEST(Buying, SurvivesANewPlatformWhileThePlayerDecides) {
    TemporaryFolder folder;
    LocalServer server({.content = "content"});
    BuyingGame game(folder.path, server);
    const int64_t before = game.Gold();
    const auto purchase = game.requestors.store->BuyProduct("hard.pack.1", "store");
    Support::RunUntil(game.world, [&] { return game.world.FindFirst<IAPPopup>(); });
    // Replaces the platform while the popup waits for an answer. The payment then has to be
    // delivered through the new platform, although the old task ends as unanswered.
    PlatformSetup::InitializePlatform();
    game.world.RunFor(0.1);
    game.world.FindFirst<IAPPopup>()->Answer(true);
    Support::RunUntil(game.world, [&] { return game.Gold() > before; });
    ASSERT_TRUE(purchase.Done());
    EXPECT_STREQ(purchase.Result().FailureKey(), "purchaseUnanswered");
    // A further purchase shows that the new platform sells normally and that nothing of the old
    // one still blocks the product.
    ASSERT_FALSE(game.Buy("hard.pack.1").error);
}
