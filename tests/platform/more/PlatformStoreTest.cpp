/*
 * Plays purchases through a small game with local store services and a simulated phone store, and
 * checks what the player ends up with. The services and the player belong to the test and outlive
 * its games, so building another StoreGame from them acts as a restart or a second device. A test
 * typically sets how the buyer behaves or which requests go wrong, buys something, lets the game
 * refresh and then compares both sides with ExpectAgreement. Results are compared as codes, where
 * an empty string is a success.
 */
#include <gmock/gmock.h>

#include "platform/more/StoreGame.h"
#include "platform/more/store/StoreCheats.h"
#include "platform/more/store/WebhookNotifier.h"
#include "platform/services/purchases/Purchases.h"

using namespace Harrowen::Platform;
using Support::StoreGame;
using testing::ElementsAre;

namespace {

struct PlatformStoreTest : testing::Test {
    Support::StoreServices services;
    Support::StorePlayer player;
};

/// Converts gems to coins if the player agrees, and sells gems to the player.
struct Exchange final : Store::ICurrencyConverter,
                        Store::IConversionConfirmationHook,
                        Store::ICallIapToAcquireCurrencyHook {
    // Not owned, and null until the game is built, because the exchange is passed to the game that
    // creates the wallet. No conversion may be asked for before it is set.
    Wallet* wallet = nullptr;
    bool isAgreed = true;
    // Both hooks add to this list, so it shows the order in which the player was asked.
    std::vector<std::string> asked;

    // Compares the whole list, so coins together with another currency are not convertible here.
    bool ExistsConversionsTo(const std::vector<std::string>& types) const override {
        return types == std::vector<std::string>{"coins"};
    }
    CurrencyAmounts MissingCurrencies(const CurrencyAmounts& expected) const override {
        return wallet->Converter()->MissingCurrencies(expected);
    }
    // Needs an entry for coins, since at() throws without one, and ignores other currencies. At
    // the wallet's rate 1800 coins cost 18 gems.
    CurrencyAmounts GetConversionCosts(const CurrencyAmounts& amounts) const override {
        return {{"gems", wallet->GetConversionCosts("coins", amounts.at("coins"))->at("gems")}};
    }
    // Each pair holds what is given and then what is received, so 1800 coins become "18(gems) ->
    // 1800(coins)".
    std::vector<ConversionPair> GetConversionPairs(const CurrencyAmounts& amounts) const override {
        return {{{"gems", GetConversionCosts(amounts).at("gems")}, {"coins", amounts.at("coins")}}};
    }
    // Passes on just the coins wanted; the wallet works out the gems itself. The list is taken by
    // value because a coroutine's reference parameter could outlive the caller's object while the
    // conversion waits.
    Engine::Task<> ConvertCurrencies(std::vector<ConversionPair> conversions) override {
        co_await wallet->ConvertFunds("gems", "coins", conversions.at(0).Target.Amount, "store");
    }
    // The question is stored before the answer is given, so a declined conversion is listed too.
    Engine::Task<bool> ConversionConfirmationHook(std::vector<ConversionPair> conversions) override {
        asked.push_back(conversions.at(0).ToString());
        co_return isAgreed;
    }
    // Names the product to buy for the missing amount. It is a pack with a fixed content, so the
    // player may get more gems than are missing.
    Engine::Task<Reply<std::string, Utilities::Error>> CallIapToAcquireCurrencyHook(CurrencyAmounts missing) override {
        asked.push_back("buy " + std::to_string(missing.at("gems")));
        co_return Reply<std::string, Utilities::Error>{"gems", {}};
    }
};

}  // namespace

TEST_F(PlatformStoreTest, SellsEveryTypeOfProduct) {
    StoreGame game(services, player);
    // The order matters: the second medal fails only after the first was bought, and the second
    // jet follows a payment for the first.
    const std::vector<std::pair<const char*, const char*>> purchases{
        {"coins", ""},
        {"decal", ""},
        {"decal", ""},
        {"flag", ""},
        {"gems", ""},
        {"medal", ""},
        {"medal", "ResponseError"},  // The medal is sold out.
        {"jet", ""},
        {"jet", ""},  // The phone's store reports the same payment again.
        {"club", "SubscriptionsNotSupported"},
        {"wings", "ProductNotFound"},
        {"comet", "PurchaseFailed"},  // Only newer games know this currency.
    };
    for (const auto& [product, error] : purchases) {
        EXPECT_EQ(game.Buy(product), error) << product;
        // Checked after failures as well, so a refused purchase may not leave a trace on one side
        // only.
        game.ExpectAgreement();
    }
    EXPECT_EQ(player.items["decal"], 2);
    // Starts with 100 gems, pays 10 and twice 20, and receives 50, which gives 100 again.
    EXPECT_EQ(game.Owned("gems"), 100 - 10 - 2 * 20 + 50);
    const auto& catalogue = game.platform->Services().Store->GetStoreContent();
    EXPECT_EQ(catalogue.Find("jet")->LocalizedPrice->FormattedPrice, "5 €");
}

TEST_F(PlatformStoreTest, LeavesDeliveredProductsThatTheServiceRefuses) {
    StoreGame game(services, player);
    // StartBuying gives the task itself, which is needed to read the details of the error after
    // CodeOf has waited for it.
    const auto buying = game.StartBuying("past");
    EXPECT_EQ(game.CodeOf(buying), "ResponseError");
    EXPECT_EQ(buying.Result().error->Metadata.at("statusCode"), "409");
    game.Refresh();
    // The item stays although the purchase ended with an error, and the refresh doesn't deliver it
    // a second time.
    EXPECT_EQ(player.items["past"], 1);
}

TEST_F(PlatformStoreTest, SellsProductsAddedInALaterCatalogue) {
    StoreGame game(services, player);
    services.AddProduct("wings", "sku.wings");
    // The services and the phone's store both have to know the product. Entries in the phone's
    // list are separated by "|", their fields by ";".
    game.productList += "|Wings;sku.wings;3 €;EUR;3";
    game.Refresh();
    EXPECT_EQ(game.platform->Services().Store->GetStoreContent().Find("wings")->LocalizedPrice->FormattedPrice, "3 €");
    EXPECT_EQ(game.Buy("wings"), "");
    game.ExpectAgreement();
}

TEST_F(PlatformStoreTest, SellsForCurrenciesWithoutAPhoneStore) {
    // Set before the game is built, because the game starts its store while it is constructed.
    player.hasPhoneStore = false;
    StoreGame game(services, player);
    EXPECT_THAT(game.starts, ElementsAre("PurchasesInitFailureOnStore:FailedToInitialize"));
    EXPECT_EQ(game.Buy("decal"), "");
    // Gems are paid for with money and need the phone's store, while the decal above is paid for
    // with gems and doesn't.
    EXPECT_EQ(game.Buy("gems"), "PurchaseFailed");
    game.ExpectAgreement();
}

TEST_F(PlatformStoreTest, StartsWithTheNextLoginAfterAFailure) {
    services.isClosed = true;
    StoreGame game(services, player);
    EXPECT_EQ(game.Buy("decal"), "NotInitialized");
    services.isClosed = false;
    {
        const Engine::World::Use use(game.world);
        // A new login is what makes the store try again; opening the services alone doesn't give
        // it a reason to.
        game.platform->Account().Authenticate();
    }
    game.RunUntil([&] { return game.starts.size() == 2; });
    // One entry for each start: the first failed, the second has no error.
    EXPECT_THAT(game.starts, ElementsAre("ResponseError", ""));
    EXPECT_EQ(game.Buy("decal"), "");
    game.ExpectAgreement();
}

TEST_F(PlatformStoreTest, StartsWhenThePhonesStoreHasAnswered) {
    player.canLoadProducts = false;
    StoreGame game(services, player);
    const Store::IStore& store = *game.platform->Services().Store;
    game.RunUntil([&] { return std::ranges::count(game.analytics->names, "StoreContentUpdated") > 0; });
    // The services have answered by now, but products stay hidden until the phone's store has told
    // their prices.
    EXPECT_TRUE(store.GetStoreContent().Products.empty());
    EXPECT_EQ(game.Buy("decal"), "NotInitialized");
    // The start is neither finished nor failed, it still waits.
    EXPECT_TRUE(game.starts.empty());
    // The late answer of the phone's store, sent as the message that its binding listens for.
    Engine::Device::Of(game.world).SendMessage("DravoBillingManagerBinding", "onProductsUpdateFinished", "");
    game.RunUntil([&] { return !game.starts.empty(); });
    EXPECT_THAT(game.starts, ElementsAre(""));
    EXPECT_TRUE(store.GetStoreContent().Find("jet")->LocalizedPrice);
    EXPECT_EQ(game.Buy("jet"), "");
    game.ExpectAgreement();
}

// Builds the platform by hand because a store without a wallet and a login is wanted here. The
// callback writes to hasStarted, which is declared before the platform and so outlives it.
TEST(PlatformStore, StartsWithoutALoginIfThereIsNoWallet) {
    Engine::World world;
    const Stratolance::LocalServices services;
    PlatformServiceHosts hosts;
    hosts.StoreHost = services.Url();
    HarrowenPlatformOptions options;
    options.ShouldSkipAuthentication = true;
    bool hasStarted = false;
    const auto platform = HarrowenPlatformBuilder(options)
                              .WithServices(MoreServices())
                              .WithServiceHosts(hosts)
                              .WithAnalytics(std::make_shared<Support::RememberedNames>())
                              .WithStore({.StoreInitialized = [&](auto*, auto&) { hasStarted = true; }})
                              .Build();
    Support::RunUntil(world, [&] { return hasStarted; });
    EXPECT_TRUE(platform->Services().Store->IsInitialized());
    EXPECT_TRUE(platform->Services().Store->GetStoreContent().Find("gems"));
}

TEST_F(PlatformStoreTest, SellsExternalOffers) {
    StoreGame game(services, player);
    // Buys a product that is described here and not taken from the catalogue.
    auto buy = [&](const Store::Product& offer) {
        const Engine::World::Use use(game.world);
        return game.CodeOf(game.platform->Services().Store->Buy(offer, {offer.Id, {}, {}}));
    };
    Store::Product cap{.Id = "cap", .OfferId = "summer", .Source = "popup", .Price = {{{"gems", 5}}, ""}};
    cap.Content.Items = {{"cap", {}}};
    // The same offer is refused or accepted by its source alone.
    EXPECT_EQ(buy(cap), "UnrecognizedSource");
    cap.Source = "DorizazezereZirur";
    EXPECT_EQ(buy(cap), "");
    Store::Product hat = cap;
    // Changes the product's id and the item it contains together, so that the hat and not another
    // cap is delivered.
    hat.Id = hat.Content.Items[0].ItemInfoId = "hat";
    // No currencies this time, but a product of the phone's store. It sets how the hat is paid
    // for, not what is delivered.
    hat.Price = {{}, "sku.gems"};
    hat.OfferId.clear();
    EXPECT_EQ(buy(hat), "");
    EXPECT_EQ(player.items["cap"], 1);
    EXPECT_EQ(player.items["hat"], 1);
    // 100 gems minus 5 for the cap. The hat was paid through "sku.gems" but brings no gems, or
    // there would be 145.
    EXPECT_EQ(game.Owned("gems"), 95);
}

TEST_F(PlatformStoreTest, DeliversNothingWithoutPayment) {
    StoreGame game(services, player);
    game.buyer = StoreGame::Buyer::Cancels;
    const auto cancelled = game.StartBuying("gems");
    EXPECT_EQ(game.CodeOf(cancelled), "PurchaseFailed");
    // A cancelled payment and an unanswered one have the same code, so only WasPaid tells them
    // apart.
    EXPECT_FALSE(Store::Errors::WasPaid(*cancelled.Result().error));
    // The flag costs coins, which this player lacks, and this game has no converter to get them
    // from gems.
    EXPECT_EQ(game.Buy("flag"), "PurchaseDeclined");
    game.buyer = StoreGame::Buyer::Pays;
    services.requestsToLose = 2;  // The request that announces the purchase is lost, so the player isn't asked to pay.
    EXPECT_EQ(game.Buy("gems"), "ResponseError");
    game.ExpectAgreement();
    // Both start before either is awaited, so the second meets an open payment. Its refusal must
    // not harm the first, which is checked afterwards.
    const auto first = game.StartBuying("gems"), second = game.StartBuying("medal");
    EXPECT_EQ(game.CodeOf(second), "ConcurrentIapPurchaseNotAllowed");
    EXPECT_EQ(game.CodeOf(first), "");
    game.ExpectAgreement();
}

TEST_F(PlatformStoreTest, DeliversOnceIfThePaymentArrivesLater) {
    StoreGame game(services, player);
    game.buyer = StoreGame::Buyer::PaysLater;
    for (const char* product : {"gems", "medal"}) {
        const auto buying = game.StartBuying(product);
        EXPECT_EQ(game.CodeOf(buying), "PurchaseFailed");
        // The purchase has failed for now, but the money may still come, so the game must not tell
        // the player that nothing was paid.
        EXPECT_TRUE(Store::Errors::WasPaid(*buying.Result().error));
    }
    // Nothing is paid yet, so this refresh must not deliver anything.
    game.Refresh();
    game.ExpectAgreement();
    std::vector<decltype(game.StartClaiming())> claims;
    // Starts one claim for each payment that arrives. The subscription is declared after the list
    // it writes to, so it ends first.
    const auto claiming = game.platform->Services().Purchases->PendingPurchaseSucceeded.Subscribe(
        [&](const Purchase&) { claims.push_back(game.StartClaiming()); });
    game.Pay("sku.gems");
    game.Pay("sku.medal");
    game.RunUntil([&] { return claims.size() == 2; });
    for (const auto& claim : claims) EXPECT_EQ(game.CodeOf(claim), "");
    // Both payments had arrived when the first claim was answered, so it brings both orders, and
    // the second claim succeeds without delivering them again.
    EXPECT_EQ(claims[0].Result()->size(), 2u);
    // 100 gems plus 50, once, in spite of two claims.
    EXPECT_EQ(game.Owned("gems"), 150);
    game.Refresh();
    game.ExpectAgreement();
}

TEST_F(PlatformStoreTest, ReportsThatThePlayerMayHavePaidIfThePhonesStoreNeverAnswers) {
    StoreGame game(services, player);
    game.buyer = StoreGame::Buyer::Hesitates;
    const auto buying = game.StartBuying("gems");
    // Wait for the payment window first, or the time below would pass before the payment is open.
    game.RunUntil([&] { return game.IsAskedToPay("sku.gems"); });
    game.world.RunFor(60);
    EXPECT_EQ(game.CodeOf(buying), "PurchaseFailed");
    // Nobody knows yet whether the player will pay, so it counts as possibly paid; the payment
    // below does arrive.
    EXPECT_TRUE(Store::Errors::WasPaid(*buying.Result().error));
    game.Pay("sku.gems");
    game.Refresh();
    game.ExpectAgreement();
    EXPECT_EQ(game.Owned("gems"), 150);
}

/// A catalogue requested before the purchase still contains the old stock.
TEST_F(PlatformStoreTest, NeverShowsSoldOutProductsAsAvailable) {
    for (const char* product : {"decal", "medal"}) {
        StoreGame game(services, player);
        const auto stock = [&] { return game.platform->Services().Store->GetStoreContent().Find(product)->Supply; };
        const int before = stock();
        int highest = 0;
        // Called at once, so that Use lasts just for the request. The request has to go out before
        // the purchase, so that its answer may arrive after the sale.
        const auto asked = [&] {
            const Engine::World::Use use(game.world);
            return game.platform->Services().Store->RequestStoreContent();
        }();
        const auto buying = game.StartBuying(product);
        bool isSold = false;
        // The condition also watches the stock at each check. Once it has dropped, the highest
        // value seen is remembered, so even a short return of the old stock is noticed. For the
        // medal the stock goes from 1 to 0 and must not become 1 again.
        game.RunUntil([&] {
            isSold = isSold || stock() < before;
            if (isSold) highest = std::max(highest, stock());
            return asked.Done() && buying.Done();
        });
        EXPECT_TRUE(buying.Result());
        EXPECT_LT(highest, before) << product;
        game.ExpectAgreement();
    }
}

/// The answers to the purchase and to its claim are lost permanently.
TEST_F(PlatformStoreTest, GameAndServicesAgreeIfAnswersAreLost) {
    StoreGame game(services, player);
    services.answersToLose = 2;
    EXPECT_EQ(game.Buy("decal"), "ResponseError");
    game.ExpectAgreement();
    const auto buying = game.StartBuying("gems");
    // Waits for the delivery, so that the answers lost next belong to the claim and not to the
    // purchase before it.
    game.RunUntil([&] { return !player.delivered.empty(); });
    services.answersToLose = 2;
    EXPECT_EQ(game.CodeOf(buying), "500");
    // The gems are already delivered and paid for, and only the confirmation is missing.
    EXPECT_TRUE(Store::Errors::WasPaid(*buying.Result().error));
    game.ExpectAgreement();
    // An ordinary purchase must still work after this, so nothing may be left blocking the store.
    EXPECT_EQ(game.Buy("coins"), "");
    game.ExpectAgreement();
}

TEST_F(PlatformStoreTest, GameAndServicesAgreeIfAnswersAreEmpty) {
    StoreGame game(services, player);
    services.answersToLose = services.requestsToRefuse = 1;  // The purchase was made, but the answer to it was lost.
    EXPECT_EQ(game.Buy("decal"), "ResponseError");
    EXPECT_EQ(player.items["decal"], 1);
    game.ExpectAgreement();
    // An answer arrives this time, but without content, which counts as an error too although the
    // purchase was made.
    services.answersToEmpty = 1;
    EXPECT_EQ(game.Buy("decal"), "ResponseError");
    game.ExpectAgreement();
    // Both calls reported an error and both decals are there, each one once.
    EXPECT_EQ(player.items["decal"], 2);
}

TEST_F(PlatformStoreTest, GameAndServicesAgreeIfAnswersAreLate) {
    // Short, so that the sleeping services below soon count as unreachable; the next game gets the
    // longer time again.
    services.timeoutInSeconds = 2;
    // An optional lets the test end the game and start it anew with the same services and player.
    std::optional<StoreGame> game(std::in_place, services, player);
    const auto buying = game->StartBuying("gems");
    game->RunUntil([&] { return !player.delivered.empty(); });
    services.isAsleep = true;
    EXPECT_EQ(game->CodeOf(buying), "500");
    services.isAsleep = false;
    services.timeoutInSeconds = 30;
    game.reset();
    game.emplace(services, player);
    game->Refresh();
    game->ExpectAgreement();
    EXPECT_EQ(game->Owned("gems"), 150);
}

/// Whichever step of a payment is interrupted, the next run of the game and the services agree, and nothing was
/// delivered without payment.
TEST_F(PlatformStoreTest, GameAndServicesAgreeAfterAnInterruptionAtAnyStep) {
    for (const char* product : {"gems", "jet"}) {
        // Interrupts the purchase at step 1, then 2 and so on, until one round runs to its end
        // without an interruption. This way the test needn't know how many steps a purchase has.
        bool isInterrupted = true;
        int step = 1;
        for (; isInterrupted; ++step) {
            SCOPED_TRACE(std::string(product) + " ended at step " + std::to_string(step));
            {
                // The block destroys the interrupted game before the next one starts.
                StoreGame game(services, player);
                services.EndGameAt(step);
                const auto buying = game.StartBuying(product);
                game.RunUntil([&] { return buying.Done() || services.HasEnded(); });
                isInterrupted = services.HasEnded();
            }
            // The next run must not be interrupted as well.
            services.EndGameAt(0);
            services.Restart();
            StoreGame game(services, player);
            game.Refresh();
            game.ExpectAgreement();
        }
        // The step is also raised after the last, complete round, so two interrupted rounds leave
        // it at 4. Anything less would mean that hardly a step was tested.
        EXPECT_GT(step, 3);
    }
}

TEST_F(PlatformStoreTest, TwoDevicesAndTheServicesAgree) {
    StoreGame phone(services, player);
    const auto& folder = services.world.Options().data;
    // The tablet gets a copy of what the phone has stored, so this has to happen after the phone
    // has started and before the tablet does.
    std::filesystem::copy(folder / "phone", folder / "tablet", std::filesystem::copy_options::recursive);
    StoreGame tablet(services, player, "tablet");
    // There is only one medal. The second device finds it sold out if it asks after the first one has bought it.
    const std::vector<std::pair<const char*, std::set<std::string>>> purchases{{"medal", {"", "ResponseError"}},
                                                                               {"gems", {""}}};
    for (const auto& [product, outcomes] : purchases) {
        const auto first = phone.StartBuying(product), second = tablet.StartBuying(product);
        // Joins both codes: one failure gives "ResponseError" whichever device it hits, while two
        // failures give the word twice and are not accepted.
        const std::string errors = phone.CodeOf(first) + tablet.CodeOf(second);
        EXPECT_TRUE(outcomes.contains(errors)) << product << ": " << errors;
        for (StoreGame* game : {&phone, &tablet}) {
            game->Refresh();
            game->ExpectAgreement();
        }
    }
    phone.buyer = StoreGame::Buyer::PaysLater;
    phone.Buy("gems");
    phone.Pay("sku.gems");
    // Both devices ask for the same paid order at once, and it may be delivered just once.
    const auto first = phone.StartClaiming(), second = tablet.StartClaiming();
    phone.RunUntil([&] { return first.Done() && second.Done(); });
    for (StoreGame* game : {&phone, &tablet}) {
        game->Refresh();
        game->ExpectAgreement();
    }
}

TEST_F(PlatformStoreTest, HelpsPlayersWhoLackTheRightCurrency) {
    // One object serves as converter and as both hooks, so their questions end up in one list.
    const auto exchange = std::make_shared<Exchange>();
    StoreGame game(services, player, "phone",
                   {.CurrencyConverter = exchange,
                    .CallIapToAcquireCurrencyHook = exchange,
                    .ConversionConfirmationHook = exchange});
    exchange->wallet = game.platform->Services().Wallet.get();
    exchange->isAgreed = false;
    EXPECT_EQ(game.Buy("flag"), "CurrencyConversionDeclined");
    exchange->isAgreed = true;
    // Forget the events of the declined attempt, so that the list below shows the accepted
    // purchase alone.
    game.analytics->names.clear();
    EXPECT_EQ(game.Buy("flag"), "");
    // The flag's coins cost 5 of the 100 gems; the declined attempt before cost nothing.
    EXPECT_EQ(game.Owned("gems"), 95);
    EXPECT_THAT(game.analytics->names, ElementsAre("BuyProductAttempted", "ConvertCurrency", "SpendCurrency",
                                                   "BuyProductSucceeded", "PurchaseInfo"));

    // Spends down to 5 gems and 200 coins. Flags are bought while there are 500 coins or more, so
    // these need no conversion.
    for (const char* product : {"paint", "decal", "coins"}) EXPECT_EQ(game.Buy(product), "");
    while (game.Owned("coins") >= 500) EXPECT_EQ(game.Buy("flag"), "");
    EXPECT_EQ(game.Owned("gems"), 5);
    EXPECT_EQ(game.Owned("coins"), 200);
    exchange->asked.clear();
    game.analytics->names.clear();
    EXPECT_EQ(game.Buy("banner"), "");
    // The banner lacks 1800 coins, which cost 18 gems. The player has 5, so 13 are missing and a
    // pack is bought first. The conversion is then confirmed a second time.
    EXPECT_THAT(exchange->asked, ElementsAre("18(gems) -> 1800(coins)", "buy 13", "18(gems) -> 1800(coins)"));
    EXPECT_THAT(game.analytics->names,
                ElementsAre("BuyProductAttempted", "BuyProductStarted", "CreateIntentionToBuySucceeded", "IAPStarted",
                            "IAPSucceeded", "ClaimProductOrderStarted", "ClaimProductOrderSucceeded", "ConvertCurrency",
                            "SpendCurrency", "BuyProductSucceeded", "PurchaseInfo"));
    EXPECT_EQ(game.Owned("gems"), 5 + 50 - 18);
}

TEST_F(PlatformStoreTest, KeepsOrdersThatTheGameCannotAccept) {
    StoreGame game(services, player);
    // One failure for each of the two purchases below.
    game.deliveriesToFail = 2;
    for (const char* product : {"decal", "gems"}) {
        const auto buying = game.StartBuying(product);
        EXPECT_EQ(game.CodeOf(buying), "500");
        // Money was paid for the gems only, as the decal costs gems. The std::string makes this a
        // comparison of the text and not of two pointers.
        EXPECT_EQ(Store::Errors::WasPaid(*buying.Result().error), product == std::string("gems"));
        EXPECT_EQ(buying.Result().error->Metadata.at("ExceptionMessage"), "no room");
    }
    game.Refresh();
    game.ExpectAgreement();
    EXPECT_EQ(game.Owned("gems"), 150);
}

TEST_F(PlatformStoreTest, StopsPurchasesOnItsDestruction) {
    // Three moments: a purchase with gems that has just begun, one with money that has just begun,
    // and one whose payment window is open.
    for (const auto& [product, isAskedToPay] : {std::pair("decal", false), {"gems", false}, {"gems", true}}) {
        StoreGame game(services, player);
        game.buyer = StoreGame::Buyer::Hesitates;
        const auto buying = game.StartBuying(product);
        if (isAskedToPay) game.RunUntil([&] { return game.IsAskedToPay("sku.gems"); });
        const Engine::World::Use use(game.world);
        game.platform.reset();
        // The open purchase has to end with an error, or whoever waits for it would wait forever.
        EXPECT_EQ(game.CodeOf(buying), "NotInitialized");
    }
    EXPECT_TRUE(player.owned.empty());
}

TEST_F(PlatformStoreTest, DeliversNothingToTheDevicesNextPlayer) {
    StoreGame game(services, player);
    PlatformAccountManager& accounts = game.platform->Account();
    const std::string buyer = accounts.Account()->Id;
    // Runs until the new login is complete and checks the id, since the status alone doesn't tell
    // who is logged in.
    const auto switchTo = [&](const std::string& account) {
        const Engine::World::Use use(game.world);
        accounts.SwitchAccount(account);
        game.RunUntil([&] { return accounts.Status() == AuthenticationStatus::Authenticated; });
        EXPECT_EQ(accounts.Account()->Id, account);
    };
    const auto& store = *game.platform->Services().Store;
    game.buyer = StoreGame::Buyer::Hesitates;
    const auto buying = game.StartBuying("gems");
    game.RunUntil([&] { return game.IsAskedToPay("sku.gems"); });
    switchTo(Engine::NewUuid());
    // The payment arrives while another player is logged in, so neither the purchase nor their
    // refresh may deliver it.
    game.Pay("sku.gems");
    EXPECT_EQ(game.CodeOf(buying), "PurchaseFailed");
    game.Refresh();
    EXPECT_TRUE(player.delivered.empty());
    switchTo(buyer);
    // The game refuses the order once, which leaves it pending for its buyer.
    game.deliveriesToFail = 1;
    game.Refresh();
    EXPECT_EQ(store.GetPendingOrders().size(), 1u);
    switchTo(Engine::NewUuid());
    // Pending orders belong to a player, so the next one doesn't see them, and they are back after
    // the buyer's return.
    EXPECT_TRUE(store.GetPendingOrders().empty());
    switchTo(buyer);
    game.Refresh();
    game.ExpectAgreement();
    EXPECT_EQ(game.Owned("gems"), 150);
}

/// In whichever frame another player logs in, they receive nothing.
TEST_F(PlatformStoreTest, DeliversNothingToAPlayerWhoLogsInMeanwhile) {
    StoreGame game(services, player);
    PlatformNetworking& network = game.platform->NetworkClient();
    const std::string buyer = network.PlayerId();
    game.buyer = StoreGame::Buyer::PaysLater;
    EXPECT_EQ(game.Buy("gems"), "PurchaseFailed");
    game.Pay("sku.gems");
    bool isDelivered = false;
    // Each round lets the claim run one frame longer before the player changes, until a round is
    // reached in which the delivery came first.
    for (int frames = 1; !isDelivered; ++frames) {
        const auto claiming = game.StartClaiming();
        for (int i = 0; i < frames; ++i) {
            // False at the first call and true at the second, so each RunUntil lasts one frame.
            game.RunUntil([step = 0]() mutable { return step++ > 0; });
        }
        isDelivered = !player.delivered.empty();
        // Changes only the player's id in the requests, while the claim is under way.
        network.SetPlatformHeader(PlatformHeaders::PlayerId, Engine::NewUuid());
        game.RunUntil([&] { return claiming.Done(); });
        // What was delivered before the change stays so, and nothing may be delivered after it.
        EXPECT_EQ(player.delivered.empty(), !isDelivered) << frames;
        isDelivered = isDelivered || !player.delivered.empty();
        // The next round has to claim as the buyer again.
        network.SetPlatformHeader(PlatformHeaders::PlayerId, buyer);
    }
    game.Refresh();
    game.ExpectAgreement();
}

TEST_F(PlatformStoreTest, WorksForGamesInDevelopment) {
    StoreGame game(services, player);
    const Engine::World::Use use(game.world);
    const PlatformNetworking& network = game.platform->NetworkClient();
    const std::string id = game.platform->Identification().Player().AccountId();
    const Store::StoreCheats cheats(Store::StoreHandler(network), game.platform->Logger());
    // Reads the transaction from the services themselves, not from the game; it is empty while
    // there is no subscription.
    const auto transaction = [&] {
        const Engine::Json sku = services.Get(id, "/v1/store-content")["storeContent"]["subscriptionSkus"][0];
        return sku.value("transactionId", "");
    };
    const auto works = [&](const Store::StoreHandler::Confirmation& asked) {
        game.RunUntil([&] { return asked.Done(); });
        // The result of a confirmation is its error, so an empty one is a success.
        return !asked.Result();
    };
    EXPECT_TRUE(works(cheats.Subscribe("sku.club")));
    const std::string club = transaction();
    EXPECT_TRUE(works(cheats.EndSubscription(club)));
    EXPECT_EQ(transaction(), "");
    // The order counts: the ended subscription is restored first and then renewed, and it keeps
    // its transaction.
    EXPECT_TRUE(works(cheats.RestoreSubscription(club)) && works(cheats.RenewSubscription(club)));
    EXPECT_EQ(transaction(), club);
    EXPECT_FALSE(works(cheats.RenewSubscription("another's")));

    const std::string host = services.Hosts().StoreHost;
    for (const char* key : {"billing:guess", "billing:key"}) {
        const Store::WebhookNotifier webhook(network, {host, Engine::Base64(key)}, {id, "tenant", "bundle"});
        // Succeeds with the second key and has to fail with the first.
        EXPECT_EQ(works(webhook.SendNewPurchase("t1", "sku.gems", "gems", {})), key == std::string("billing:key"));
    }
    game.Refresh();
    game.ExpectAgreement();
    // 100 gems plus 50 from the accepted webhook; the refused one added nothing.
    EXPECT_EQ(game.Owned("gems"), 150);
}
