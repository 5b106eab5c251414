/*
 * Drives the offer popup as a player would: paging, buying, and reading lists of contents. The
 * fixture presents the popup with the first available offer and waits until its card is loaded.
 * Clicks go to the popup's view or to its card, a simulated billing answer decides the purchase,
 * and the tests then read the caches, the card or the text on top. Offers are read from the cache
 * at each call, so a list taken earlier can differ from the current one after a purchase.
 */
#include "screens/offers/OfferPopupViewController.h"

#include <map>
#include <set>

#include "screens/offers/FirstPurchaseBonusPopupViewController.h"
#include "screens/offers/OfferUtils.h"
#include "screens/store/DailyLoginRewardView.h"
#include "screens/store/MoneyScreenTest.h"
#include "store/catalogue/StoreContent.h"

using namespace Stratolance;

namespace {

/// A popup with the first available offer, and arrows to the others.
class OfferPopupTest : public MoneyScreenTest {
protected:
    OfferPopupTest() {
        auto made = factory.CreateOfferPopupViewController();
        // Taken before the move, which hands the popup to the wireframe.
        popup = made.get();
        popup->Setup(Offers()[0], true);
        wireframe.PresentViewController(std::move(made));
        ShowsOffer(*Offers()[0]);
    }

    // The order is that of the popup's pages. Copy an entry before a purchase if it is needed
    // later, because a sold offer leaves this list.
    std::vector<MetagamePurchasableItemsCache::StoreProduct> Offers() const {
        return caches.purchasableItems->AvailableOffers();
    }
    void ShowsOffer(const Harrowen::Store::Models::Product& offer) {
        const std::string title = StoreItemHelper::GetOfferTitle(StoreItemHelper::GetStoreProductMetadata(offer));
        // The card may not exist yet while an offer loads, so its presence is checked before
        // Card() dereferences it. Offers are told apart by title only.
        Support::RunUntil(world, [&] { return popup->View()->OfferCellView() && Card().Content().title == title; });
    }
    /// Returns the text that lists the offer's content, with all amounts replaced: 20 of each item and 15,000 of each
    /// currency.
    std::string ContentOf(Harrowen::Store::Models::Product offer, bool& hasAircraft) const {
        for (auto& currency : offer.content.currencies) currency.amount = 15'000;
        for (auto& item : offer.content.items) {
            // An item's amount is stored inside its metadata text, so it has to be parsed, changed
            // and written back. The offer is a copy, so the cached product keeps its real amounts.
            Engine::Json facts = Engine::ParseJson(item.metadata);
            facts["Amount"] = 20;
            item.metadata = Engine::JsonText(facts);
        }
        return OfferUtils::BuildFullRewardsString(offer, collections.consumables, configs, hasAircraft);
    }
    // Requires a loaded card; call ShowsOffer() first after a change of offer if the new card is
    // needed.
    OfferCellView& Card() const { return *popup->View()->OfferCellView(); }

    Engine::Ref<OfferPopupViewController> popup;
};

TEST_F(OfferPopupTest, PagesThroughTheOffersInACircle) {
    const auto offers = Offers();
    // With only two offers, the last would also be the second, and paging left could not be told
    // from paging right.
    ASSERT_GE(offers.size(), 3u);
    popup->View()->OnLeftClicked();
    ShowsOffer(*offers.back());
    popup->View()->OnRightClicked();
    ShowsOffer(*offers[0]);
    popup->View()->OnRightClicked();
    ShowsOffer(*offers[1]);
}

TEST_F(OfferPopupTest, SellsTheVisibleOffer) {
    const int64_t hard = caches.player->HardCurrency();
    Card().OnPurchaseClick();
    // The first purchase is refused and must leave the balance unchanged. The second, below, is
    // accepted.
    Answer(*popup, false);
    EXPECT_EQ(caches.player->HardCurrency(), hard);

    // The next offer is still loading when the player clicks.
    const auto shown = Offers()[0];
    // There is deliberately no wait for the new card. The purchase must be for the offer that the
    // player still sees, not for the one being loaded.
    popup->View()->OnRightClicked();
    Card().OnPurchaseClick();
    Answer(*popup, true);
    EXPECT_GE(caches.player->HardCurrency(), hard + shown->content.currencies.at(0).amount);
    // Waits until the catalogue has been fetched again.
    Support::RunUntil(world, [&] {
        const auto left = Offers();
        return std::ranges::none_of(left, [&](auto& offer) { return offer->id == shown->id; });
    });
}

/// The player may have bought the same aircraft in the workshop.
TEST_F(OfferPopupTest, StaysOpenIfTheOfferIsGoneButDoesNotSellIt) {
    ASSERT_TRUE(Card().Content().available);
    auto items = std::make_unique<StoreItems>(*caches.purchasableItems->StoreItems());
    // Works on a copy of the store's items and empties only its offers. The cache then takes
    // ownership of the copy.
    items->offers.clear();
    caches.purchasableItems->UpdateCache(std::move(items));
    Run(100);
    ASSERT_TRUE(popup);
    EXPECT_FALSE(Card().Content().available);
    EXPECT_EQ(Card().Content().price, "soldOut");
}

TEST_F(OfferPopupTest, TheWelcomeGiftIsNotPromisedToPlayersWhoHaveIt) {
    auto made = factory.CreateFirstPurchaseBonusPopupViewController();
    const Engine::Ref<ViewController> gift(made.get());
    wireframe.PresentViewController(std::move(made));
    Run(100);
    ASSERT_TRUE(gift) << "the player hasn't bought anything yet";
    // Covers the gift popup before the player becomes a paying user. The gift must not close
    // underneath another popup; it goes away only after that one has been dismissed.
    gift->PresentViewController(factory.CreatePurchaseResultPopup("the shop"));
    caches.player->SetAsPayingUser();
    Run(100);
    ASSERT_TRUE(gift);
    gift->DismissPresentedViewController();
    Run(100);
    EXPECT_FALSE(gift);
}

TEST_F(OfferPopupTest, ShowsThePurchasesResultAfterADoubleClickAndBehindAnotherPopup) {
    using Harrowen::Store::Fakes::IAPPopup;
    // Stays in effect until the end of the test, so it must have a name.
    const LateBilling late;
    Card().OnPurchaseClick();
    // Two clicks get only one billing answer below, and that must be enough for the result to
    // appear.
    Card().OnPurchaseClick();
    Support::RunUntil(world, [&] { return world.FindFirst<IAPPopup>(); });
    Run(10);
    // The billing popup is open but unanswered, so there must be no result yet.
    ASSERT_FALSE(popup->IsPresentingViewController());
    popup->PresentViewController(factory.CreatePurchaseResultPopup("an invitation"));
    world.FindFirst<IAPPopup>()->Answer(true);
    // The answer arrives while the invitation is on top. The result has to wait and is presented
    // once the invitation is gone, rather than being lost.
    Run(50);
    popup->DismissPresentedViewController();
    Support::RunUntil(world, [&] { return popup->IsPresentingViewController(); });
    EXPECT_NE(TextOnTop().find("purchaseArrivesLater"), std::string::npos);
}

TEST_F(OfferPopupTest, ListsTheWholeContentOfAnOffer) {
    std::map<std::string, std::string> lists;
    for (auto& offer : Offers()) {
        // Reset for each offer, so that the aircraft in one offer can't make the next one seem to
        // have one.
        bool hasAircraft = false;
        lists[offer->id] = ContentOf(*offer, hasAircraft);
        EXPECT_EQ(hasAircraft, offer->id == "offer.titan");
    }
    EXPECT_EQ(lists["offer.supply"], "20 goldChest, 20 consumableName_missile_cluster I, 15,000 hardCurrencyName");
    // The aircraft, the parts and the paint job are listed without a number, although ContentOf()
    // has set their amounts to 20 as well.
    EXPECT_EQ(
        lists["offer.titan"],
        "aircraftName_titan, upgrade_parts_level_description, paintJobName_titan_hazard, 15,000 softCurrencyName");
    EXPECT_EQ(lists["premium_week"], "premiumCalendarInfo");
    EXPECT_EQ(Card().Content().detail, "missiles + enhancements + currencies") << "a card shows a summary";
}

TEST_F(OfferPopupTest, ArabicListsKeepAmountsBesideTheirItems) {
    Dravo::LocalizationManager::Instance()->Initialize("ar");
    const auto offers = Offers();
    const auto supply = std::ranges::find(offers, "offer.supply", [](auto& offer) { return offer->id; });
    ASSERT_NE(supply, offers.end());
    bool hasAircraft = false;
    // The characters U+2068 and U+2069 isolate each entry's direction. In a line that runs from
    // right to left, the amount then stays with its own item, while the commas remain outside.
    EXPECT_EQ(ContentOf(**supply, hasAircraft),
              "\u206820 goldChest\u2069, \u206820 consumableName_missile_cluster I\u2069, "
              "\u206815,000 hardCurrencyName\u2069");
}

TEST_F(OfferPopupTest, CalendarsPromiseItemsOfThePlayersTier) {
    // The tier is set before the calendar is shown, so its days are built for tier 3.
    caches.player->UpdateTier(3);
    const auto offers = Offers();
    const auto calendar = std::ranges::find(offers, "premium_week", [](auto& offer) { return offer->id; });
    ASSERT_NE(calendar, offers.end());
    popup->Setup(*calendar, true);
    ShowsOffer(**calendar);
    // A set reduces all days to their distinct tiers. An item of any tier other than 3 would add
    // another number.
    std::set<int> tiers;
    for (auto* day : Card().Owner().GetAllInChildren<DailyLoginRewardItemView>()) tiers.insert(day->Day().tier);
    EXPECT_EQ(tiers, (std::set{0, 3})) << "currencies have no tier";

    // While the player presses a day, a bubble names its reward. Only currencies have a description there.
    const auto* bubble = Card().Owner().GetInChildren<InfoBubbleView>(true);
    for (auto* day : Card().Owner().GetAllInChildren<DailyLoginRewardItemView>()) {
        day->OnPointerDown({});
        ASSERT_TRUE(bubble->Owner().ActiveInHierarchy());
        // Only active texts are found, so the count shows whether the description is visible: two
        // texts for a currency, and just the name for an item.
        const auto texts = bubble->Owner().GetAllInChildren<Engine::Text>();
        EXPECT_EQ(texts[0]->GetText(), day->Day().name);
        EXPECT_EQ(texts.size(), day->Day().tier == 0 ? 2u : 1u);
        day->OnPointerUp({});
        EXPECT_FALSE(bubble->Owner().ActiveInHierarchy());
    }
}

}  // namespace
