/*
 * Plays through the sale of offers in popups, from the page over the store to the delivery. A test
 * adds popups with AddOffer, and Start then builds the purchases and the popup tool and waits for
 * the downloads. Show opens a page and Buy touches a link on it, which makes the tool ask the
 * store. The store doesn't answer by itself: the test sends the result with Tell. The outcome
 * shows in the view and in the lists askedStore, bought, errors and purchaseErrors, which grow
 * over the whole test, even across a second Start.
 */
#include <gmock/gmock.h>

#include "engine/device/Device.h"
#include "platform/services/popups/OfferPopupData.h"
#include "platform/services/popups/PopupServices.h"
#include "platform/services/popups/ShowPopupErrors.h"

using namespace Harrowen::Platform;
using namespace Harrowen::Platform::Popups;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

/// A hangar with offers, and a store in which the player can buy.
struct OfferPopupTest : testing::Test, PopupServices {
    FakeView view;
    std::shared_ptr<FakeGame> game = std::make_shared<FakeGame>();
    std::shared_ptr<Purchases> purchases;
    std::unique_ptr<PopupTool> tool;
    std::vector<std::string> askedStore, errors, purchaseErrors;
    std::vector<Purchase> bought;
    /// A payment of an earlier run that the game hasn't processed. Empty if there is none.
    std::string leftover;
    // Declared after the lists that its handlers write to, and so destroyed before them.
    Engine::Subscriptions subscriptions;

    OfferPopupTest() {
        Engine::Device::Current().SetClass(
            "BillingManager", [this](std::string_view method, const auto& arguments, const Engine::DeviceListener&) {
                // The store knows only sku.a and sku.b, so a product with another sku has no
                // price.
                if (method == "getProductsList") return Engine::Json("A;sku.a;$1.99;USD;1.99|B;sku.b;$4.99;USD;4.99");
                // Only notes the request. The purchase stays open until a test reports success or
                // an error.
                if (method == "buyProduct") askedStore.push_back(arguments.at(0).template get<std::string>());
                return Engine::Json();
            });
        // The popups refer to this offer and its products by id. What the player receives comes
        // from here: 10 of \"hard\" for product a and 50 for product b.
        offers = {{{"id", "o1"},
                   {"products",
                    {{{"id", "a"}, {"content", {{"currencies", {{"hard", 10}}}}}},
                     {{"id", "b"}, {"content", {{"currencies", {{"hard", 50}}}}}}}}}};
    }
    // Without a supply, both numbers are 0, which means that the offer is unlimited.
    static Engine::Json Sold(const char* id, const char* sku, int supply = 0) {
        return {{"id", id}, {"price", {{"sku", sku}}}, {"supply", supply}, {"initialSupply", supply}};
    }
    Engine::Json& AddOffer(const std::string& id, const char* category, std::vector<Engine::Json> products) {
        Engine::Json& popup = AddPopup(id);
        popup["category"] = category;
        popup["offerId"] = "o1";
        // Has room for two prices whatever the number of products. With a single product, the
        // second placeholder stays in the page.
        popup["html"] = "{{offer-price-1}} {{offer-price-2}}";
        popup["offers"] = products;
        return popup;
    }
    void Tell(const char* method, const std::string& text) {
        Engine::Device::Current().SendMessage("DravoBillingManagerBinding", method, text);
        // Gives the services time to handle the message before the test goes on.
        world.RunFor(0.1);
    }
    /// Starts all services as a new start of the game does. The game itself registers last.
    void Start() {
        // The old handlers go first, so that they hear nothing from the services that are taken
        // down next.
        subscriptions.Clear();
        tool.reset();
        if (purchases) purchases->End();
        purchases = std::make_shared<Purchases>(PurchasesIdentity{"me", "device", "bundle", "tenant"}, logger);
        const auto started = purchases->Initialize({.productConfigs = {{"sku.a"}, {"sku.b"}}});
        Tell("onProductsUpdateFinished", "");
        // Sent before the tool exists and before anyone has subscribed, as a store may do right
        // after the start. The purchases have to keep the payment until then.
        if (!leftover.empty()) Tell("onPurchaseSuccess", leftover);
        PTConfig config{.Player = {42, "me"}};
        config.Options.PopupGameHandler = game;
        tool = std::make_unique<PopupTool>(
            config, PopupTool::Services{network, logger, PlatformThreading(), PopupOffersAnalyticsHandler(analytics),
                                        view, purchases});
        subscriptions += tool->OnPopupShowError.Subscribe([this](auto&, auto& error) { errors.push_back(error); });
        subscriptions +=
            tool->OnPurchaseError.Subscribe([this](auto& error) { purchaseErrors.push_back(error.ToString()); });
        // Comes after the tool is created, so the tool has subscribed by the time the game does. A
        // payment that is already waiting is reported to this handler as well.
        subscriptions += purchases->PendingPurchaseSucceeded.Subscribe(
            [this](const Purchase& purchase) { bought.push_back(purchase); });
        std::vector<std::string> ids;
        for (const auto& [id, popup] : popups) ids.push_back(id);
        tool->UpdatePopupList(ids);
        // Needs at least one popup, because back() is undefined for an empty list. Only the last
        // id is awaited here, and the extra seconds below cover what is left of the start.
        Support::RunUntil(world, [&] { return tool->IsPopupDownloaded(ids.back()); });
        Support::RunUntil(world, [&] { return !tool->Offers().GetCachedOffers().empty(); });
        world.RunFor(2);
    }
    void Show(const std::string& id) {
        tool->ShowPopup(id);
        world.RunFor(3);
    }
    // The index in the link counts from 1, so the default buys the first product.
    void Buy(const std::string& link = "popuptool://buyoffer?offerIndex=1") {
        view.Touch(link);
        world.RunFor(0.1);
    }
};

}  // namespace

TEST_F(OfferPopupTest, SellsALimitedOfferOnce) {
    AddOffer("sale", Popup::PopupCategoryPersonalOffers, {Sold("a", "sku.a", 1)});
    AddPopup("news");
    Start();
    Show("sale");
    ASSERT_TRUE(view.isVisible);
    EXPECT_EQ(view.page, "$1.99 {{offer-price-2}}\n");
    Buy();
    EXPECT_FALSE(view.isVisible);
    Buy();  // Has no effect, because the page is hidden.
    EXPECT_THAT(askedStore, ElementsAre("sku.a"));
    EXPECT_THAT(bought, IsEmpty());

    // Runs while the success is being handled. The count is already 1 by then, which shows the
    // order of the two.
    const Engine::Subscription purchase = purchases->PendingPurchaseSucceeded.Subscribe([this](const Purchase&) {
        EXPECT_EQ(analytics->Count("personaloffer-iap-success"), 1) << "the page hears of the purchase first";
    });
    Tell("onPurchaseSuccess", "sku.a;order1;0");
    ASSERT_EQ(bought.size(), 1u);
    EXPECT_EQ(bought[0].orderId, "order1");
    EXPECT_EQ(bought[0].offer->id, "o1");
    EXPECT_EQ(bought[0].offer->currencies.at(0).quantity, 10);
    EXPECT_EQ(analytics->Count("personaloffer-iap-success"), 1);

    // The supply was 1 and the purchase has used it up. Other popups aren't affected.
    Show("sale");
    EXPECT_FALSE(view.isVisible) << "the only one was sold";
    Show("news");
    EXPECT_TRUE(view.isVisible);
    // The sale has to be remembered on disk, since all services are new. The finished payment must
    // not be reported again either.
    Start();
    EXPECT_EQ(bought.size(), 1u);
    Show("sale");
    EXPECT_FALSE(view.isVisible);
}

TEST_F(OfferPopupTest, IsShownAgainIfNothingWasBought) {
    AddOffer("sale", Popup::PopupCategoryPersonalOffers, {Sold("a", "sku.a", 1)});
    Start();
    Show("sale");
    Buy();
    // The text after the semicolon ends up as the reason in the error. A cancelled purchase leaves
    // the supply of 1 untouched, so the page can come back.
    Tell("onPurchaseError", "USER_CANCELED;no");
    EXPECT_TRUE(view.isVisible);
    EXPECT_THAT(purchaseErrors, ElementsAre("4: failed to purchase offer o1; purchase error: no"));

    // The shop is selling another product at this moment.
    const auto shop = purchases->Buy({.sku = "sku.b"});
    // One purchase is already open, so this touch must neither reach the store nor hide the page.
    // The list below proves it: its \"sku.b\" comes from the shop, and nothing follows it until
    // the shop is done.
    Buy();
    EXPECT_TRUE(view.isVisible);
    Tell("onPurchaseError", "USER_CANCELED;no");
    EXPECT_TRUE(shop.Done());

    Buy();
    EXPECT_THAT(askedStore, ElementsAre("sku.a", "sku.b", "sku.a"));
    Tell("onPurchaseSuccess", "sku.a;order1;0");
    EXPECT_FALSE(view.isVisible);
    EXPECT_EQ(bought.size(), 1u);
}

TEST_F(OfferPopupTest, StaysOpenWhenTheOfferEndsAndSaysSoWhenThePlayerBuys) {
    AddOffer("sale", Popup::PopupCategoryPersonalOffers, {Sold("a", "sku.a")})["endDate"] = "2026-01-01T00:00:00Z";
    Engine::DateTime now(2025, 12, 31);
    // Reads the variable anew at each call, so the test moves the time on by assigning to it.
    world.Time().SetWallClock([&] { return now; });
    Start();
    Show("sale");
    Buy();
    // The offer ends while the store is still busy. The page returns after the cancelled payment
    // all the same, and the end is reported only at the next attempt to buy.
    now = Engine::DateTime(2026, 1, 2);
    Tell("onPurchaseError", "USER_CANCELED;no");
    world.RunFor(2);
    EXPECT_TRUE(view.isVisible);
    EXPECT_THAT(purchaseErrors, ElementsAre("4: failed to purchase offer o1; purchase error: no"));
    Buy();
    EXPECT_TRUE(view.isVisible);
    EXPECT_EQ(purchaseErrors.back(), "5: Popup is not active");
    // Holds the first attempt alone, so the second one was refused before it got to the store.
    EXPECT_THAT(askedStore, ElementsAre("sku.a"));
}

TEST_F(OfferPopupTest, DeliversTheSelectedOfferOfSeveral) {
    AddOffer("choice", Popup::PopupCategoryDecoyOffers, {Sold("a", "sku.a"), Sold("b", "sku.b")});
    Start();
    Show("choice");
    EXPECT_EQ(view.page, "$1.99 $4.99\n");
    // No index, one below the range, one above the two products, and one that isn't a number. None
    // of them may fall back to a product.
    for (const char* link : {"popuptool://buyoffer", "popuptool://buyoffer?offerIndex=0",
                             "popuptool://buyoffer?offerIndex=3", "popuptool://buyoffer?offerIndex=x"}) {
        Buy(link);
        EXPECT_TRUE(view.isVisible) << link;
    }
    EXPECT_THAT(askedStore, IsEmpty());
    Buy("popuptool://buyoffer?offerIndex=2");
    Tell("onPurchaseSuccess", "sku.b;order1;0");
    ASSERT_EQ(bought.size(), 1u);
    // Index 2 is the second product of the popup, whose content in the offer is 50.
    EXPECT_EQ(bought[0].offer->productId, "b");
    EXPECT_EQ(bought[0].offer->currencies.at(0).quantity, 50);
}

TEST_F(OfferPopupTest, DeliversPaymentsThatArriveDuringAMatch) {
    // Has no limit, so it can be shown again in the second round although it was bought in the
    // first.
    AddOffer("sale", Popup::PopupCategoryPersonalOffers, {Sold("a", "sku.a")});
    AddPopup("news");
    world.GetScenes().Define("Match", [](Engine::Scene&) {});
    Start();
    for (const char* answer : {"onPurchaseSuccess", "onPurchaseError"}) {
        Show("sale");
        Buy();
        // The player leaves for a match with the purchase still open. The answer then has to be
        // handled without bringing the page back, even after an error, which would otherwise show
        // it again.
        game->allowsPopups = false;
        world.GetScenes().Load("Match");
        world.RunFor(1);
        Tell(answer, answer == std::string("onPurchaseSuccess") ? "sku.a;order1;0" : "USER_CANCELED;no");
        EXPECT_FALSE(view.isVisible) << answer;
        // The first round delivers one purchase, and the cancelled one in the second round adds
        // none.
        EXPECT_EQ(bought.size(), 1u);
        game->allowsPopups = true;
    }
    // Shows that the interrupted sales don't block later popups.
    Show("news");
    EXPECT_TRUE(view.isVisible);
}

/// The game ends while the player pays. At the next start, the store reports the payment before the offers and the game
/// are ready.
TEST_F(OfferPopupTest, FindsTheOfferOfAPaymentFromAnEarlierRun) {
    AddOffer("sale", Popup::PopupCategoryPersonalOffers, {Sold("a", "sku.a", 2)});
    Start();
    Show("sale");
    Buy();
    // The first run never gets an answer to its purchase. The next Start reports it instead.
    leftover = "sku.a;order1;0";
    Start();
    ASSERT_EQ(bought.size(), 2u);  // The purchase is reported immediately, and again once the offer is known.
    EXPECT_FALSE(bought[0].offer);
    EXPECT_EQ(bought[1].offer->productId, "a");
    // Both reports are about one payment. The order id is what tells the game not to deliver it
    // twice.
    EXPECT_EQ(bought[1].orderId, bought[0].orderId);

    leftover.clear();
    // The store repeats the same order. It may lower the supply only once, from 2 to 1; counted
    // twice, it would be 0 and the page would stay hidden.
    Tell("onPurchaseSuccess", "sku.a;order1;0");
    Show("sale");
    EXPECT_TRUE(view.isVisible) << "one is left";
}

TEST_F(OfferPopupTest, CanBePermanentInAnyTimeZone) {
    // The sign in TZ is reversed: EAST-9 is nine hours ahead of UTC and WEST9 nine hours behind.
    // Midnight of 1 January of year 1 in the east is 15:00 of the day before in UTC, and the last
    // second of 9999 in the west falls into year 10000. Neither date can be represented, so a
    // conversion must not move them.
    for (const char* zone : {"EAST-9", "WEST9"}) {
        ::setenv("TZ", zone, 1);
        ::tzset();
        // Without a designator the time is local, with Z it is UTC. The shift goes the other way
        // then, so both zones are needed for both ends.
        for (const char* designator : {"", "Z"}) {
            Popup popup;
            popup.StartDate = std::string("0001-01-01T00:00:00") + designator;
            popup.EndDate = std::string("9999-12-31T23:59:59") + designator;
            const Popup again = PersonalOfferPopupData(popup).ToPopupEntity();
            EXPECT_TRUE(again.StartDate.starts_with("01/01/0001")) << zone << designator << again.StartDate;
            EXPECT_TRUE(again.EndDate.starts_with("12/31/9999")) << zone << designator << again.EndDate;
        }
    }
    ::unsetenv("TZ");
    ::tzset();
}

TEST_F(OfferPopupTest, IsNotShownIfItCannotBeSold) {
    // The store has no sku.c in its list, so no price can be filled in.
    AddOffer("unpriced", Popup::PopupCategoryPersonalOffers, {Sold("c", "sku.c")});
    // A personal offer sells a single product, and this one has two.
    AddOffer("two", Popup::PopupCategoryPersonalOffers, {Sold("a", "sku.a"), Sold("b", "sku.b")});
    AddOffer("none", Popup::PopupCategoryPersonalOffers, {});
    AddOffer("over", Popup::PopupCategoryDecoyOffers, {Sold("a", "sku.a")})["endDate"] = "2001-01-01T00:00:00Z";
    // Fixes the date long after the end of \"over\" in 2001.
    world.Time().SetWallClock([] { return Engine::DateTime(2026, 1, 1); });
    Start();
    for (const char* id : {"unpriced", "two", "none", "over"}) Show(id);
    // The errors follow the order of the Show calls above, one for each popup.
    EXPECT_THAT(errors, ElementsAre(ShowPopupErrors::OfferPriceNotFoundError, ShowPopupErrors::OfferError,
                                    ShowPopupErrors::OfferNotAvailable, ShowPopupErrors::OfferError));
    EXPECT_THAT(view.loaded, IsEmpty());
}
