/*
 * These tests use the shop as a player would, with a real server behind it. A purchase for money
 * goes from a click on a card to the payment dialog, then to a popup with the result, which has to
 * be dismissed before the next purchase. Purchases for coins or diamonds skip that dialog, so the
 * tests watch the caches instead. The fixture keeps a plain pointer to the shop's view, which a
 * test must set again after it opens another shop.
 */
#include <gmock/gmock.h>

#include "core/utilities/FormatUtils.h"
#include "data/economy/PurchasableData.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/text/Font.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/store/MetagameStoreCache.h"
#include "protocol/economy/free_item.pb.h"
#include "screens/hangar/HangarViewController.h"
#include "screens/lootbox/LootboxOpeningViewController.h"
#include "screens/lootbox/LootboxPopupViewController.h"
#include "screens/store/DailyLoginRewardViewController.h"
#include "screens/store/DivAduzPopupViewController.h"
#include "screens/store/IAPPiggyBankViewController.h"
#include "screens/store/MoneyScreenTest.h"
#include "screens/store/StoreViewController.h"

using namespace Stratolance;

namespace {

/// A new player in the shop.
class ShopTest : public MoneyScreenTest {
protected:
    // The base class has already logged in and loaded the prices. Waiting for the view to be set
    // ensures that the tests find its cards.
    ShopTest() {
        wireframe.PresentViewController(factory.CreateStoreViewController());
        view = world.FindFirst<StoreView>();
        Support::RunUntil(world, [&] { return view->IsSet(); });
    }

    // Looks the card up on each call, so tests needn't hold a reference while the shop rebuilds
    // its cards. A missing card fails the test with its id instead of a null pointer.
    StoreCell& Cell(const std::string& id) {
        StoreCell* cell = view->FindCell(id);
        if (!cell) throw std::runtime_error("The shop doesn't have " + id);
        return *cell;
    }
    /// Returns a product that costs coins or diamonds.
    const Product& ForSale(const char* id) const { return *configs.Purchasables().GetProductById(id); }
    // Returns whatever controller is current, which is no longer the shop once a calendar or the
    // hangar has replaced it.
    ViewController& Shop() { return *wireframe.CurrentViewController(); }
    // Buys for money and clears the result away. If the player declines, nothing is presented, so
    // the dismissal has nothing to close.
    void Buy(const std::string& id, bool pays) {
        Cell(id).OnPurchaseClick();
        Cell(id).OnPurchaseClick();  // The player clicks twice.
        Answer(Shop(), pays);
        Shop().DismissPresentedViewController();
        world.RunFrame(0.02);
    }

    // Not cleared when the shop is destroyed, so it must not be used after the player has left.
    StoreView* view = nullptr;
};

TEST_F(ShopTest, SellsForMoneyWhatTheCardShows) {
    const auto pack = caches.purchasableItems->GetIapProduct("hard.pack.1");
    const int64_t amount = pack->content.currencies.at(0).amount;
    const std::string diamonds = FormatUtils::FormatInteger(amount);
    EXPECT_EQ(Cell("hard.pack.1").Content().price, pack->fallbackPrice);
    EXPECT_EQ(Cell("hard.pack.1").Content().title, diamonds);
    // The detail line promises the same amount again as a bonus, which is why the balance below
    // grows by twice the amount.
    EXPECT_EQ(Cell("hard.pack.1").Content().detail, "<color=#ccc>+ " + diamonds + "</color>");
    const int64_t before = caches.player->HardCurrency();
    Buy("hard.pack.1", false);
    EXPECT_EQ(caches.player->HardCurrency(), before);
    Buy("hard.pack.1", true);
    const int64_t after = caches.player->HardCurrency();
    // If the pack held 100 diamonds and the gift were 50, the balance would grow by 2 * 100 + 50 =
    // 250. The declined attempt before it must add nothing.
    EXPECT_EQ(after, before + 2 * amount + WelcomeGift()) << "with the bonus on the card";
    EXPECT_EQ(Cell("hard.pack.1").Content().tag, "");  // The bonus applies only to the first purchase.

    const auto starter = caches.purchasableItems->StoreItems()->offers.at("offer.starter");
    Buy("offer.starter", true);
    // A lower bound, because only the first currency of the offer is counted here.
    EXPECT_GE(caches.player->HardCurrency(), after + starter->content.currencies.at(0).amount);
    // The shop learns of the change after the result was shown, so the test waits for the card
    // instead of checking it at once.
    Support::RunUntil(world, [&] { return !Cell("offer.starter").Content().available; });
    Buy("offer.titan", true);  // The offer disappears, because the player owns the aircraft now.
    Support::RunUntil(world, [&] { return !Cell("offer.titan").Content().available; });
    Cell("offer.titan").OnInfoClicked();
    EXPECT_TRUE(Shop().IsPresentingViewController()) << "its contents can still be read";
}

TEST_F(ShopTest, NoLongerPromisesTheWelcomeGiftAfterTheFirstPurchase) {
    const auto isPromised = [&] { return Cell("FirstPurchaseBonusOffer").Owner().ActiveInHierarchy(); };
    // The horizontal position of one corner of the card, enough to notice that the row has moved.
    const auto place = [&] { return Engine::RectTransform::Of(Cell("hard.pack.1").Owner()).WorldCorners()[0].x; };
    // Scrolls first and lets the movement end. Otherwise the two measured positions would differ
    // because of the scrolling itself.
    view->SnapTo(StoreCellType::HardCurrency);
    Run(50);
    const float before = place();
    EXPECT_TRUE(isPromised());
    Buy("hard.pack.1", true);
    EXPECT_FALSE(isPromised());
    // When the gift's card disappears, the remaining cards could move up into its place. The shop
    // has to keep the purchased card within one unit of where it was.
    EXPECT_NEAR(place(), before, 1) << "the player still sees the card";
}

TEST_F(ShopTest, OnlyTheButtonOfACardBuys) {
    using Harrowen::Store::Fakes::IAPPopup;
    // Clicks the centre of a widget through the interface's input, so that whatever lies on top
    // receives the click. Corners 0 and 2 are opposite: for (100, 200) and (300, 260) the click
    // lands at (200, 230).
    const auto click = [this](const Engine::Component& widget) {
        const auto corners = Engine::RectTransform::Of(widget.Owner()).WorldCorners();
        Engine::InterfaceInput::Of(world).Click({(corners[0].x + corners[2].x) / 2, (corners[0].y + corners[2].y) / 2});
        Run(10);
    };
    // The card must be on the screen, because a real pointer can't hit what is scrolled away.
    view->SnapTo(StoreCellType::HardCurrency);
    Run(50);
    click(Cell("hard.pack.1"));
    EXPECT_FALSE(world.FindFirst<IAPPopup>());
    click(Cell("hard.pack.1").BuyButton());
    Support::RunUntil(world, [&] { return world.FindFirst<IAPPopup>(); });
    // Closes the dialog and also checks that declining leaves no message behind.
    Answer(Shop(), false);
}

TEST_F(ShopTest, ExplainsIfAPurchaseArrivesWithTheNextStart) {
    // Takes the reports of payments to a server that delivers nothing, while the player's account
    // stays on the real one.
    const LateBilling late;
    const int64_t before = caches.player->HardCurrency();
    Cell("hard.pack.1").OnPurchaseClick();
    Answer(Shop(), true);
    EXPECT_THAT(TextOnTop(), testing::HasSubstr("purchaseArrivesLater"));
    // The payment was accepted, yet the client must not add diamonds that the server hasn't
    // granted.
    EXPECT_EQ(caches.player->HardCurrency(), before);
}

TEST_F(ShopTest, ShowsPurchasesThatArriveLateOnce) {
    wireframe.PresentViewController(factory.CreateHangarViewController());
    ViewController& hangar = *wireframe.CurrentViewController();
    // Presented above the hangar instead of replacing it, so both screens exist and either could
    // show the delivery.
    hangar.PresentViewController(factory.CreateStoreViewController());
    ViewController& shop = *hangar.PresentedViewController();
    // The fixture's own shop was replaced by the hangar, so its pointer is stale. The view is read
    // again each frame until it exists and is set.
    Support::RunUntil(world, [&] {
        view = dynamic_cast<StoreView*>(shop.View());
        return view && view->IsSet();
    });
    StoreDeliveredItem diamonds{"currency", "hard", {}, StoreDeliveryType::Currency};
    diamonds.reward.currency.hard = 50;
    // Reports a finished purchase directly to the requestor, as if it had been paid for earlier.
    // No payment dialog takes part.
    requestors.store->PendingPurchaseSucceeded({diamonds});
    Support::RunUntil(world, [&] { return shop.IsPresentingViewController(); });
    Run(50);
    EXPECT_THAT(TextOnTop(), testing::HasSubstr("50"));
    shop.DismissPresentedViewController();
    Run(10);
    hangar.DismissPresentedViewController();
    // Gives the hangar plenty of frames to present something, since the check is that nothing
    // comes.
    Run(100);
    EXPECT_FALSE(hangar.IsPresentingViewController()) << "the hangar would show the same diamonds again";
}

TEST_F(ShopTest, ThePlayerCanLeaveDuringAPurchase) {
    using Harrowen::Store::Fakes::IAPPopup;
    Cell("hard.pack.1").OnPurchaseClick();
    Support::RunUntil(world, [&] { return world.FindFirst<IAPPopup>(); });
    Shop().OnAppBackKeyPressed();
    // Waits until the shop's view is really destroyed, so that the answer arrives when no shop can
    // receive it.
    Support::RunUntil(world, [&] { return !world.FindFirst<StoreView>(); });
    // The dialog outlives the shop. The items that the payment brings are kept in the player's
    // cache as pending until another screen shows them.
    world.FindFirst<IAPPopup>()->Answer(true);
    // The hangar shows what the player got.
    Support::RunUntil(world, [&] { return caches.player->HasPendingDeliveredItems(); });
}

TEST_F(ShopTest, IgnoresClicksUntilAPurchaseHasEnded) {
    // Finds the topmost entity at the card's centre and climbs through its parents. A label or
    // picture inside the card leads up to the card and counts as clickable. Something that covers
    // the shop has other parents, so the climb ends at null.
    const auto clickable = [&] {
        Engine::Entity& card = Cell("hard.pack.1").Owner();
        const auto corners = Engine::RectTransform::Of(card).WorldCorners();
        const Engine::Entity* top =
            Engine::InterfaceRaycaster::Top({(corners[0].x + corners[2].x) / 2, (corners[0].y + corners[2].y) / 2});
        while (top && top != &card) top = top->Parent();
        return top != nullptr;
    };
    view->SnapTo(StoreCellType::HardCurrency);
    Run(50);
    EXPECT_TRUE(clickable());
    // Buys the second pack but watches the first, because the whole shop must be blocked and not
    // just the card in use.
    Cell("hard.pack.2").OnPurchaseClick();
    Support::RunUntil(world, [&] { return world.FindFirst<Harrowen::Store::Fakes::IAPPopup>(); });
    world.FindFirst<Harrowen::Store::Fakes::IAPPopup>()->Answer(false);
    world.RunFrame(0.02);  // The payment dialog has closed, but the shop hasn't received the answer yet.
    EXPECT_FALSE(clickable());
    // Clicks have to work again after a declined payment, or the player would be stuck in the
    // shop.
    Support::RunUntil(world, clickable);
    EXPECT_FALSE(Shop().IsPresentingViewController()) << "the player declined, so no message is needed";
}

TEST_F(ShopTest, ScrollsToSectionsInReadingDirection) {
    // Opens a new shop in the given language and returns the corners of the free item's card. The
    // language is set before the shop is created, so that its layout is built in the right
    // direction.
    const auto scroll = [&](const char* language) {
        Engine::Fonts::Current().SetLanguage(language);
        Shop().Close();
        Run(50);
        wireframe.PresentViewController(factory.CreateStoreViewController());
        view = world.FindFirst<StoreView>();
        Support::RunUntil(world, [&] { return view->IsSet(); });
        view->SnapTo(StoreCellType::FreeItems);
        Run(50);
        return Engine::RectTransform::Of(Cell("freeItem").Owner()).WorldCorners();
    };
    // The screen is 1280 wide. In Arabic the layout is mirrored, so the gap is measured from the
    // right: a right edge at 1180 gives 100, to match a left edge at 100 in English.
    const float fromLeft = scroll("en-US")[0].x, fromRight = 1280 - scroll("ar")[2].x;
    EXPECT_GT(fromLeft, 0);
    EXPECT_NEAR(fromRight, fromLeft, 1);
}

TEST_F(ShopTest, SellsForCoinsAtThePriceThatWasShown) {
    const char* id = "consumable.missile.missile_fast";
    // Adding the negative balance leaves exactly zero coins, whatever a new player starts with.
    caches.player->AddSoftCurrency(-caches.player->SoftCurrency(), "test");
    view->Refresh();
    Cell(id).OnPurchaseClick();
    world.RunFrame(0.02);
    ViewController& shop = *wireframe.CurrentViewController();
    EXPECT_TRUE(shop.IsPresentingViewController());  // The player can't pay.
    shop.DismissPresentedViewController();
    world.RunFrame(0.02);

    caches.player->AddSoftCurrency(5000, "test");
    // Supplies are stored under an id that includes the tier, so the id and the amount are taken
    // before the tier goes up.
    const std::string missile = Consumable::AddTierToId("missile_fast", caches.player->Tier());
    const int owned = caches.consumables->GetAmount(missile);
    // The new tier changes the price, but the card isn't updated before the click.
    caches.player->UpdateTier(caches.player->Tier() + 1);
    // The card still shows the old tier's price. The purchase must not go through at a price that
    // the player hasn't seen.
    Cell(id).OnPurchaseClick();
    for (int i = 0; i < 50; ++i) world.RunFrame(0.02);
    EXPECT_EQ(caches.player->SoftCurrency(), 5000);
    EXPECT_EQ(caches.consumables->GetAmount(missile), owned);
    // The click has brought the card up to date instead. Only the number after the last space is
    // compared, with the price at the new tier.
    EXPECT_THAT(Cell(id).Content().price,
                testing::EndsWith(" " + FormatUtils::FormatInteger(ForSale(id).price.Value(caches.player->Tier()))));
}

TEST_F(ShopTest, SellsSuppliesForDiamonds) {
    const char* id = "consumable.missile.missile_auto_aim";
    // Sets the balance to exactly the price: with 100 diamonds and a price of 30 it adds -70. A
    // balance of zero then shows that the full price was paid once.
    caches.player->AddHardCurrency(ForSale(id).price.hard - caches.player->HardCurrency(), "test");
    const std::string missile = Consumable::AddTierToId("missile_auto_aim", caches.player->Tier());
    const int owned = caches.consumables->GetAmount(missile);
    Cell(id).OnPurchaseClick();
    Support::RunUntil(world, [&] { return caches.player->HardCurrency() == 0; });
    EXPECT_EQ(caches.consumables->GetAmount(missile), owned + ForSale(id).reward.consumables.at(0).amount);
}

TEST_F(ShopTest, SellsCoinsAndMembershipsForMoney) {
    const int64_t coins = caches.player->SoftCurrency();
    const auto pack = caches.purchasableItems->GetIapProduct("soft.pack.1");
    Buy("soft.pack.1", true);
    // The first purchase of a pack counts double for coins too.
    EXPECT_GE(caches.player->SoftCurrency(), coins + 2 * pack->content.currencies.at(0).amount);

    // The club's popup sells the weekly membership, because it shows that price, whichever card opened it.
    Cell("divaduz.monthly").OnInfoClicked();
    Run(40);
    // A reference that turns false when the popup is destroyed, which is checked after the
    // payment.
    Engine::Ref<DivAduzPopupView> club(world.FindFirst<DivAduzPopupView>());
    EXPECT_EQ(KeyNavigation::FindFirst(world), club->closeButton.Get()) << "Enter must not open a web page";
    // Going one tier on and back again must end at the membership that is sold first.
    Click(*club, "divAduzNextTierButton");
    Click(*club, "divAduzPreviousTierButton");
    Click(*club, "joinButton");
    // The result appears above the shop, because the club's popup closes during the purchase.
    Answer(Shop(), true);
    EXPECT_FALSE(club);
    EXPECT_TRUE(caches.player->HasDivAduzPass());
    // The membership lasts seven days. A few moments have passed since it began, so slightly less
    // than seven days remain, which is six whole days.
    EXPECT_EQ((caches.player->DivAduzPassUntil() - Support::MovedClock::Now()).Days(), 6);
    Shop().DismissPresentedViewController();
    Run(2);
    Cell("divaduz.weekly").OnPurchaseClick();  // The player is already a member, so the purchase is refused.
    Run(5);
    EXPECT_TRUE(world.FindFirst<DivAduzPopupView>());
}

TEST_F(ShopTest, OpensTheCalendarThatWasBought) {
    Cell("premium_week").OnPurchaseClick();
    Answer(Shop(), true);
    // The gift is shown in a popup above the shop, and the calendar has to wait until the player
    // closes it.
    EXPECT_THAT(TextOnTop(), testing::HasSubstr("+" + std::to_string(WelcomeGift()))) << "the welcome gift comes first";
    EXPECT_FALSE(dynamic_cast<DailyLoginRewardViewController*>(&Shop()));
    Shop().DismissPresentedViewController();
    // The calendar replaces the shop as the current controller, so from here on Shop() returns the
    // calendar.
    Support::RunUntil(world, [&] { return dynamic_cast<DailyLoginRewardViewController*>(&Shop()); });
    EXPECT_EQ(world.FindFirst<DailyLoginRewardView>()->Items().size(), 7u);
    EXPECT_FALSE(caches.purchasableItems->StoreItems()->offers.contains("premium_week")) << "it can't be bought twice";
}

TEST_F(ShopTest, TheHangarOpensACalendarThatArrivesLater) {
    using Harrowen::Store::Fakes::IAPPopup;
    Cell("premium_week").OnPurchaseClick();
    Support::RunUntil(world, [&] { return world.FindFirst<IAPPopup>(); });
    // Replaces the shop while the dialog is still open, so the hangar has to take over both the
    // gift and the calendar, in the same order as the shop would.
    wireframe.PresentViewController(factory.CreateHangarViewController());
    ViewController& hangar = *wireframe.CurrentViewController();
    world.FindFirst<IAPPopup>()->Answer(true);
    Support::RunUntil(world, [&] { return hangar.IsPresentingViewController(); });
    hangar.DismissPresentedViewController();  // the welcome gift
    Support::RunUntil(world, [&] { return world.FindFirst<DailyLoginRewardView>(); });
}

TEST_F(ShopTest, SellsBoxesAndSuppliesForCoins) {
    const int64_t coins = caches.player->SoftCurrency();
    const std::string flare = Consumable::AddTierToId("flare", caches.player->Tier());
    const int flares = caches.consumables->GetAmount(flare);
    const Product& pack = ForSale("consumable.countermeasure.flare");
    Cell(pack.id).OnPurchaseClick();
    // Waits for any increase and compares the exact amount afterwards, so a wrong amount fails the
    // comparison instead of letting the wait run on.
    Support::RunUntil(world, [&] { return caches.consumables->GetAmount(flare) > flares; });
    EXPECT_EQ(caches.consumables->GetAmount(flare), flares + pack.reward.consumables.at(0).amount);
    EXPECT_EQ(caches.player->SoftCurrency(), coins - pack.price.soft);

    // The card of a box only opens a popup. The purchase itself starts with the button there.
    Cell("lootbox.bronze").OnPurchaseClick();
    Run(2);
    world.FindFirst<LootboxPopupView>()->actionButton->Click();
    // Clicks again before the first purchase has finished. It must not cost the price of a second
    // box.
    world.FindFirst<LootboxPopupView>()->actionButton->Click();
    Support::RunUntil(world, [&] { return world.FindFirst<LootboxOpeningView>(); });
    EXPECT_GE(caches.player->SoftCurrency(), coins - pack.price.soft - ForSale("lootbox.bronze").price.soft);
}

TEST_F(ShopTest, TheFreeItemCanEndWhileItIsShown) {
    ASSERT_TRUE(Cell("freeItem").Content().available);
    // An empty message stands for no free item. The shop has to notice this by itself, as the test
    // doesn't refresh it.
    caches.store->UpdateCache(protos::FreeItem());
    Run(100);
    EXPECT_FALSE(Cell("freeItem").Content().available);
    EXPECT_EQ(Cell("freeItem").Content().price, "soldOut");
}

}  // namespace
