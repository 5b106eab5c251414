/*
 * Provides the fixture for tests that obtain items and check their arrival on three sides: the
 * client's caches, the reward screens and the server. BuyForMoney and BuyBox count the
 * possessions, buy, open the reward screens, tap through them and compare the sum on the cards
 * with the growth of the count. At the end, a test calls ExpectThatTheServerAgrees, which loads a
 * second game from the same server. The constructor logs in and loads the store first, because the
 * purchases need both.
 */
#pragma once

#include <gmock/gmock.h>

#include "data/aircraft/AircraftData.h"
#include "data/economy/CurrenciesData.h"
#include "data/economy/PurchasableData.h"
#include "data/items/LootboxQuality.h"
#include "data/items/LootboxUtils.h"
#include "metagame/PlayedGame.h"
#include "metagame/deliveries/MetagameDeliveryRequestor.h"
#include "metagame/paintjobs/MetagamePaintJobsCache.h"
#include "metagame/player/MetagamePlayerRequestor.h"
#include "metagame/purchases/MetagamePurchaseRequestor.h"
#include "metagame/store/MetagamePurchasableItemsCache.h"
#include "metagame/store/MetagameStoreRequestor.h"
#include "protocol/economy/rewards.pb.h"
#include "screens/ScreenTest.h"
#include "screens/lootbox/LootboxOpeningViewController.h"
#include "screens/ranks/LeagueChangeViewController.h"
#include "screens/rewards/RewardDeliveryPresenter.h"
#include "screens/rewards/RewardsSummaryViewController.h"
#include "screens/stars/StarUpViewController.h"
#include "standins/billing/LocalBilling.h"
#include "store/fakes/IAPPopup.h"

namespace Stratolance {

// Holds the server in a base class, because bases are constructed in order: the server must exist
// before ServedScreens receives it, and it is destroyed later.
struct ServerOfEconomy : testing::WithParamInterface<std::string> {
    LocalServer server{
        {.content = "content", .profile = GetParam(), .forTesters = true, .clock = &Support::MovedClock::Now}};
};

/// A player who gets every item once, in the usual or the new economy. The player's caches, the server and the reward
/// screens must agree.
class ArrivalTest : public ServerOfEconomy, public ServedScreens {
protected:
    // An empty screen for the reward screens to open on. IsShowing asks whether it presents
    // anything.
    class EmptyScreen final : public ViewControllerImplementation<RewardsSummaryView> {};

    ArrivalTest() : ServedScreens(server) {
        LogIn();
        Support::Await(world, requestors.store->GetStoreContent());
        // The content alone is not enough: the prices are waited for separately.
        Support::RunUntil(world, [&] { return requestors.store->PricesLoaded(); });
        auto made = std::make_unique<EmptyScreen>();
        // The reference is taken before the move, which leaves made empty.
        screen = Engine::Ref<ViewController>(made.get());
        wireframe.PresentViewController(std::move(made));
    }

    /// Sends a request and waits for its answer.
    template <class Request>
    void Finish(const std::string& what, Request request) {
        // Without a value, there is no answer yet. Success stores an empty text and failure the
        // error's text, so one comparison covers both and prints the error.
        std::optional<std::string> answer;
        request([&answer](const auto&...) { answer = ""; },
                [&answer](const MetagameError& error) { answer = error.ToString(); });
        Support::RunUntil(world, [&] { return answer.has_value(); });
        EXPECT_EQ(*answer, "") << what;
    }

    using Possessions = std::map<std::string, int64_t>;
    // Flattens the possessions into one map from name to amount. Paint jobs and aircraft count 1
    // each. An aircraft's name includes its upgrades and star fragments, so an upgrade swaps one
    // entry for another: the comparison with the server notices it, but the total doesn't change.
    static Possessions Owned(const MetagameCacheCollection& caches, const RemoteConfigCollection& configs) {
        Possessions all;
        for (auto& shard : configs.Currencies().GetCurrencyIds()) all[shard] = caches.player->GetCurrencyBalance(shard);
        all["soft"] = caches.player->SoftCurrency();
        all["hard"] = caches.player->HardCurrency();
        for (auto& [id, amount] : caches.consumables->Inventory()) all[id] = amount;
        for (auto& one : caches.paintJobs->OwnedPaintJobs()) all[one.id + " of " + one.aircraftId] = 1;
        for (auto& one : caches.aircrafts->OwnedAircrafts()) {
            all[one.aircraftId + " " + one.UpgradesToString() + " stars " + std::to_string(one.starFragments)] = 1;
        }
        // A balance of zero must equal a missing entry.
        std::erase_if(all, [](auto& one) { return one.second == 0; });
        return all;
    }
    Possessions Owned() const { return Owned(caches, configs); }
    // Unlike things are added up: 500 coins and 2 paint jobs give 502.
    static int64_t Count(const Possessions& all) {
        int64_t sum = 0;
        for (auto& [id, amount] : all) sum += amount;
        return sum;
    }
    void ExpectThatTheServerAgrees() {
        const Possessions own = Owned();
        const PlayedGame again(world, server);
        Possessions onlyThere = Owned(again.caches, again.configs);
        // A name missing on the server's side starts at 0, so differences in both directions
        // remain: 300 here and 250 there leave -50, and an item known only here leaves -1.
        for (auto& [id, amount] : own) onlyThere[id] -= amount;
        std::erase_if(onlyThere, [](auto& one) { return one.second == 0; });
        EXPECT_THAT(onlyThere, testing::IsEmpty());
    }

    /// Returns the sum of the amounts on a screen's cards. Cards for time or a pass count as nothing.
    static int64_t CardsOn(ViewController& shown) {
        int64_t sum = 0;
        for (auto* card : shown.View()->Owner().GetAllInChildren<RewardSummaryAnimation>(true)) {
            for (auto* text : card->Owner().GetAllInChildren<Engine::Text>(true)) {
                std::string amount = text->GetText();
                std::erase(amount, ',');
                // "+1,250" has lost its comma and counts as 1250. The search starts after the
                // sign, and a text such as "+3h" is ignored.
                const bool isNumber = amount.size() > 1 && amount.find_first_not_of("0123456789", 1) == amount.npos;
                if (isNumber && amount[0] == '+') sum += std::stoll(amount);
            }
        }
        return sum;
    }
    /// Taps until no reward screen is open, and returns the sum of all cards that were shown.
    int64_t TapThrough() {
        Support::RunUntil(world, [&] { return IsShowing() && IsReward(*wireframe.TopMostViewController()); });
        // now is the latest sum on the current screen, and before is the total of the screens that
        // are done. If a screen grows from 100 to 120 and the next one shows 30, the result is 120
        // + 30 = 150.
        int64_t before = 0, now = 0;
        Engine::Ref<ViewController> last;
        // The limit makes a screen that never closes fail the check below instead of hanging.
        for (int taps = 0; taps < 100 && IsShowing(); ++taps) {
            ViewController& top = *wireframe.TopMostViewController();
            if (last.Get() != &top) before += std::exchange(now, 0);
            last = Engine::Ref<ViewController>(&top);
            // Counted before the tap, which may close the screen.
            now = CardsOn(top);
            if (auto box = dynamic_cast<LootboxOpeningViewController*>(&top)) box->View()->screenButton->Click();
            if (auto all = dynamic_cast<RewardsSummaryViewController*>(&top)) all->View()->screenButton->Click();
            if (auto league = dynamic_cast<LeagueChangeViewController*>(&top)) league->View()->OnScreenTap();
            // Further cards or the next screen need some frames to appear.
            for (int i = 0; i < 30; ++i) world.RunFrame(0.1);
        }
        EXPECT_FALSE(IsShowing());
        return before + now;
    }
    static bool IsReward(const ViewController& shown) {
        return dynamic_cast<const LootboxOpeningViewController*>(&shown) ||
               dynamic_cast<const RewardsSummaryViewController*>(&shown) ||
               dynamic_cast<const LeagueChangeViewController*>(&shown);
    }
    /// Returns true if a screen is open. Some close themselves after the last card.
    bool IsShowing() const { return screen && screen->IsPresentingViewController(); }

    void BuyForMoney(const std::string& id) {
        using Harrowen::Store::Fakes::IAPPopup;
        const int64_t before = Count(Owned());
        const auto purchase = requestors.store->BuyProduct(id, "store");
        // The purchase may end without a question, and waiting for the popup alone would then not
        // end.
        Support::RunUntil(world, [&] { return world.FindFirst<IAPPopup>() || purchase.Done(); });
        if (auto* question = world.FindFirst<IAPPopup>()) question->Answer(true);
        const StorePurchase bought = Support::Await(world, purchase);
        // A failure leaves only this helper, not the test that called it.
        ASSERT_FALSE(bought.error) << id << ": " << bought.error->ToString();
        const bool hasCalendar = std::ranges::any_of(
            bought.deliveredItems, [](auto& item) { return item.IsOfType(StoreDeliveryType::PremiumCalendar); });
        if (hasCalendar) return;  // A calendar opens instead of the reward screen.
        RewardDeliveryPresenter presenter(*screen, services);
        screen->View()->StartRoutine(presenter.ShowItemsDelivered(bought.deliveredItems));
        // The screens don't show aircraft.
        const auto aircraft = std::ranges::count_if(
            bought.deliveredItems, [](auto& item) { return item.IsOfType(StoreDeliveryType::Aircraft); });
        // A product with 500 coins and one aircraft raises the count by 501, while the cards show
        // 500.
        EXPECT_EQ(TapThrough(), Count(Owned()) - before - aircraft) << id;
    }
    void BuyBox(const std::string& quality) {
        const int64_t before = Count(Owned());
        Reward reward;
        Finish(quality, [&](auto done, auto failed) {
            requestors.purchase->PurchaseLootbox(
                quality,
                [&reward, done](const protos::Rewards& rewards) {
                    reward = Reward::BuildReward(rewards);
                    done();
                },
                failed);
        });
        const Price& price =
            configs.Purchasables().GetProductById(LootboxUtils::ProductIdFromQualityId(quality))->price;
        // The price lowers the count and is added back: a box for 300 that holds 500 raises it by
        // 200, and 200 + 300 is what the cards show.
        const int64_t paid = PurchaseInfo(price, caches.player->Tier()).Cost();
        screen->PresentViewController(
            factory.CreateLootboxOpeningViewController({.lootbox = collections.lootboxes.GetById(quality),
                                                        .displaySkipToSummary = true,
                                                        .speedUpAnimation = true}));
        dynamic_cast<LootboxOpeningViewController&>(*screen->PresentedViewController()).SetupWithRewards(reward);
        EXPECT_EQ(TapThrough(), Count(Owned()) - before + paid) << quality;
    }
    /// Buys an upgrade and claims its delivery. In the new economy, it is delivered immediately.
    void Upgrade(const std::string& id) {
        const auto upgrade = AircraftUpgradeInfo::FromId(id);
        const bool isDelivered = GetParam().empty();
        if (isDelivered) caches.pendingDeliveries->CreateDelivery(id, ItemType::AircraftUpgrade, 60);
        Finish(id, [&](auto done, auto failed) { requestors.purchase->PurchaseAircraftUpgrade(id, done, failed); });
        if (isDelivered) {
            // The delivery has to be due before it is claimed.
            Support::MovedClock::seconds += 30 * 24 * 3600;
            Finish(id, [&](auto done, auto failed) { requestors.delivery->ClaimAircraftUpgrade(id, done, failed); });
        } else {
            // There is no claim in this case, so the cached level is set here.
            caches.aircrafts->UpdateAircraftUpgradePart(upgrade->aircraftId, upgrade->aircraftPart, upgrade->level);
        }
    }
    void RaiseToTheLastStar() {
        const std::string jet = caches.aircrafts->SelectedAircraftId();
        const int last = StarUpViewController::TotalStarTiers * StarView::Fragments;
        // Ends only when the purchases raise the cached number of fragments.
        while (caches.aircrafts->GetStarFragments(jet) < last) {
            Finish("star", [&](auto done, auto failed) {
                requestors.purchase->PurchaseStarTierUpgrade(*configs.Aircrafts().GetAircraftById(jet), done, failed);
            });
        }
    }
    void GetRich() {
        constexpr int Plenty = 50'000'000;
        MetagamePlayerRequestor& player = *requestors.player;
        Finish("experience", [&](auto done, auto failed) { player.ChangeXP(Plenty, done, failed); });
        Finish("coins", [&](auto done, auto failed) { player.ChangeSoftCurrency(Plenty, done, failed); });
        Finish("diamonds", [&](auto done, auto failed) { player.ChangeHardCurrency(Plenty, done, failed); });
        for (const std::string& shard : configs.Currencies().GetCurrencyIds()) {
            Finish(shard, [&](auto done, auto failed) { player.GiveGenericCurrency(shard, 10'000, done, failed); });
            // The same amount goes into the cache, which must match the server at the end.
            caches.player->AddCurrencies({{shard, 10'000}}, "test");
        }
        caches.player->AddXP(0);  // The gifts for testers don't update the player's tier on the client.
    }

    LocalBilling billing{{server.PurchaseUrl(), server.PurchaseKey()}};
    ScreenServices services{wireframe, factory, caches, &requestors, configs, collections};
    // The screen that rewards open on. TapThrough taps until it presents nothing.
    Engine::Ref<ViewController> screen;
};

}  // namespace Stratolance
