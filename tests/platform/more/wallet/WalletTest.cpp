/*
 * Runs wallets against a simulated service over HTTP, where the devices of one player share an
 * account. A wallet has its own cached balance, which changes at once, while the service decides
 * later. Here reads the cache, and There asks the service and checks that the cache agrees with it
 * afterwards. The fixture can lose answers, replace them or change the player during a request,
 * and the tests then check that money is neither counted twice nor shown to or taken from the
 * wrong player.
 */
#include "platform/more/wallet/Wallet.h"

#include <gmock/gmock.h>

#include <random>

#include "engine/base/Text.h"
#include "engine/net/HttpListener.h"
#include "platform/core/Support.h"
#include "standins/platform/more/LocalWallet.h"
#include "support/Await.h"
#include "support/MessageText.h"

using namespace Harrowen::Platform;
using testing::ElementsAre;

namespace {

struct RememberedMessages final : IAnalytics {
    void SendEvent(const std::string&, const AnalyticsParameters&, bool) override {}
    void SendMessage(const google::protobuf::Message& message, bool) override {
        messages.push_back(Support::MessageText(message));
    }
    std::vector<std::string> messages;
};

/// One player's devices and the wallet service. The service's answers may get lost after it has made a change.
struct WalletTest : testing::Test {
    Engine::World world;
    Stratolance::LocalWallet wallets{{}};
    // Counts the coming answers that are replaced with status 500. The service has already made
    // the change by then, so the wallet can't tell whether it happened.
    int answersToLose = 0;
    // While this is set, requests don't reach the simulated wallets, so nothing changes there.
    std::optional<Engine::HttpAnswer> otherAnswer;
    /// If set, this player logs in on the first device before the next answer arrives.
    std::string nextPlayer;
    Engine::HttpListener listener{"127.0.0.1", 0, [this](const Engine::HttpCall& call) { return Answer(call); }};
    std::shared_ptr<RememberedMessages> analytics = std::make_shared<RememberedMessages>();
    // In a list, the networks keep their addresses when another device is added, so references to
    // them stay valid.
    std::list<PlatformNetworking> networks;

    Engine::HttpAnswer Answer(const Engine::HttpCall& call) {
        if (otherAnswer) return *otherAnswer;
        const Engine::Json body = call.body.empty() ? Engine::Json::object() : Engine::ParseJson(call.body);
        const std::vector<std::string> path = Engine::Split(call.path.substr(1), "/");
        // The account is the one named in the request, so a login during the request doesn't move
        // the change to another player.
        const std::string player(call.Header(PlatformHeaders::PlayerId));
        const Engine::HttpAnswer answer = *wallets.Answer({call, body, path, player});
        // The login comes after the change and before the answer is returned. The exchange clears
        // the name, so it happens for one request only.
        if (!nextPlayer.empty()) LogIn(std::exchange(nextPlayer, ""));
        if (answersToLose == 0) return answer;
        --answersToLose;
        return {.status = 500};
    }

    // Only the first device changes its player. Further devices stay with "ace".
    void LogIn(const std::string& player) { networks.front().SetPlatformHeader(PlatformHeaders::PlayerId, player); }

    std::shared_ptr<Wallet> NewDevice() {
        PlatformServiceHosts hosts;
        hosts.WalletHost = "http://127.0.0.1:" + std::to_string(listener.Port());
        // Without a waiting time, requests whose answers were lost are repeated immediately.
        PlatformNetworking& network = networks.emplace_back(
            hosts, Support::QuietLogger(), PlatformNetworkingOptions{.ExponentialBackoffRetryIntervalInSeconds = 0});
        network.SetPlatformHeader(PlatformHeaders::PlayerId, "ace");
        return std::make_shared<Wallet>(network, analytics, Support::QuietLogger());
    }
    // Each call adds a further device of the same player, which gets its balance from the service.
    std::shared_ptr<Wallet> Device() {
        auto wallet = NewDevice();
        Support::Await(world, wallet->Initialize({}));
        EXPECT_TRUE(wallet->IsInitialized());
        return wallet;
    }
    /// Amounts of gems and coins.
    using Amounts = std::pair<int64_t, int64_t>;
    Amounts Here(const Wallet& wallet) {
        const auto reply = Support::Await(world, wallet.GetWalletBalance(true));
        return {reply->AmountOf("gems"), reply->AmountOf("coins")};
    }
    Amounts There(const Wallet& wallet) {
        const auto reply = Support::Await(world, wallet.GetWalletBalance(false));
        // The order matters: the request above brings the cache up to date, and only then can both
        // be compared.
        EXPECT_EQ(Here(wallet), Amounts(reply->AmountOf("gems"), reply->AmountOf("coins")));
        return {reply->AmountOf("gems"), reply->AmountOf("coins")};
    }
};

}  // namespace

TEST_F(WalletTest, AddsConvertsAndDeductsOnDeviceAndService) {
    const auto phone = Device();
    Support::Await(world, phone->CheatFunds({"test", {{"gems", 10}}}));
    EXPECT_EQ(phone->GetConversionCosts("coins", 250)->at("gems"), 3);
    EXPECT_TRUE(Support::Await(world, phone->ConvertFunds("gems", "coins", 250, "shop")));
    EXPECT_TRUE(Support::Await(world, phone->DeductFunds({"hangar", {{"gems", 1}, {"coins", 50}}})));
    // The 250 coins cost 3 of the 10 gems. The deduction then leaves 7 - 1 = 6 gems and 250 - 50 =
    // 200 coins.
    EXPECT_EQ(Here(*phone), Amounts(6, 200));
    EXPECT_EQ(Here(*Device()), Amounts(6, 200));
    // A conversion is one message and names the 10 gems from before the payment. A deduction sends
    // one message per currency with what is left afterwards. The cheat sends none.
    EXPECT_THAT(
        analytics->messages,
        ElementsAre(
            R"(ConvertCurrency earn_transaction { currency_type: "coins" amount: 250 kind: "shop" } )"
            R"(spend_transaction { currency_type: "gems" amount: 3 balance: 10 kind: "shop" })",
            R"(SpendCurrency spend_transaction { currency_type: "gems" amount: 1 balance: 6 kind: "hangar" })",
            R"(SpendCurrency spend_transaction { currency_type: "coins" amount: 50 balance: 200 kind: "hangar" })"));
}

TEST_F(WalletTest, RepeatedRequestsCountOnce) {
    const auto phone = Device();
    // The service adds the gems and loses its answer twice before the third one arrives. It must
    // recognise the repeated requests, or there would be 30 gems.
    answersToLose = 2;
    Support::Await(world, phone->CheatFunds({"test", {{"gems", 10}}}));
    answersToLose = 1;
    EXPECT_TRUE(Support::Await(world, phone->ConvertFunds("gems", "coins", 300, "shop")));
    answersToLose = 3;
    EXPECT_TRUE(Support::Await(world, phone->DeductFunds({"hangar", {{"coins", 100}}})));
    // 10 - 3 = 7 gems and 300 - 100 = 200 coins, as if no answer had been lost.
    EXPECT_EQ(There(*phone), Amounts(7, 200));
}

TEST_F(WalletTest, ConvertingBringsNoProfit) {
    const auto phone = Device();
    Support::Await(world, phone->CheatFunds({"test", {{"gems", 1000}, {"coins", 1000}}}));
    std::mt19937 random(5);
    // The worth of the wallet in coins: 1000 gems of 100 coins each, plus 1000 coins.
    int64_t worth = 101'000;
    for (int i = 0; i < 40; ++i) {
        const bool toCoins = random() % 2 == 0;
        const Amounts before = Here(*phone);
        // The limits keep the amounts within what the wallet can roughly pay for. Adding one
        // avoids a division by zero when there are fewer than 100 coins.
        const int64_t amount = int64_t(random()) % (toCoins ? before.first * 100 : before.second / 100 + 1);
        // Every fourth round loses one answer, so repeated requests are covered too.
        answersToLose = i % 4 == 0;
        Support::Await(world, toCoins ? phone->ConvertFunds("gems", "coins", amount, "shop")
                                      : phone->ConvertFunds("coins", "gems", amount, "shop"));
        const auto [gems, coins] = Here(*phone);
        // Rounding may cost something, but no conversion may add worth. Buying 250 coins for 3
        // gems, for example, loses 50.
        EXPECT_LE(gems * 100 + coins, worth);
        worth = gems * 100 + coins;
    }
    const auto [gems, coins] = There(*phone);
    EXPECT_EQ(gems * 100 + coins, worth);
    // Rounding up to a whole gem loses less than 100 coins, so 40 rounds can't explain a loss of
    // 11,000. Failing here would mean that money disappears in some other way.
    EXPECT_GT(worth, 90'000);
}

TEST_F(WalletTest, TwoDevicesCannotSpendTheSameMoney) {
    const auto phone = Device();
    Support::Await(world, phone->CheatFunds({"test", {{"gems", 10}}}));
    // Created after the cheat, so both devices have the same 10 gems in their caches.
    const auto tablet = Device();
    const auto first = phone->DeductFunds({"hangar", {{"gems", 8}}});
    // Both requests start before either is awaited. Each could be paid from its own cache, but
    // together they need 16 gems.
    const auto second = tablet->ConvertFunds("gems", "coins", 800, "shop");
    // Exactly one of the two succeeds. Which one is left open.
    EXPECT_NE(bool(Support::Await(world, first)), bool(Support::Await(world, second)));
    // The device that was refused has to give up its own change and take over the other's, which
    // leaves 10 - 8 = 2 gems on both.
    Support::RunUntil(world, [&] { return Here(*phone) == Here(*tablet) && Here(*phone).first == 2; });
    EXPECT_EQ(There(*phone), There(*tablet));
}

TEST_F(WalletTest, PendingRequestsFailWhenItIsDestroyed) {
    auto phone = Device();
    const auto first = phone->DeductFunds({"hangar", {{"gems", 0}}});
    const auto second = phone->GetWalletBalance(false);
    // This releases the only pointer to the wallet while both tasks are waiting. They must end
    // with an exception, because an answer would no longer reach anyone.
    phone.reset();
    EXPECT_THROW(Support::Await(world, first), Engine::TaskCancelled);
    EXPECT_THROW(Support::Await(world, second), Engine::TaskCancelled);
}

TEST_F(WalletTest, NeverChargesTheDevicesNextPlayer) {
    const auto phone = Device();
    // Gives both players 10 gems, so that a wrong charge would show in either account. "ace" is
    // last and stays logged in.
    for (const char* player : {"foe", "ace"}) {
        LogIn(player);
        Support::Await(world, phone->GetWalletBalance(false));
        Support::Await(world, phone->CheatFunds({"test", {{"gems", 10}}}));
    }
    answersToLose = 1;
    const auto repeated = phone->DeductFunds({"hangar", {{"gems", 1}}});
    const auto waiting = phone->DeductFunds({"hangar", {{"gems", 2}}});
    // At this point the service has charged "ace" for the first deduction, but the device hasn't
    // heard of it. The second deduction is still waiting.
    Support::RunUntil(world, [&] { return answersToLose == 0; });
    // The repetition would now be sent as "foe". Both deductions have to fail instead, and the 10
    // gems of "foe" stay untouched.
    LogIn("foe");
    EXPECT_FALSE(Support::Await(world, repeated));
    EXPECT_FALSE(Support::Await(world, waiting));
    EXPECT_EQ(There(*phone).first, 10);
}

TEST_F(WalletTest, NeverShowsTheLastPlayersMoneyToTheNext) {
    const auto phone = Device();
    Support::Await(world, phone->CheatFunds({"test", {{"gems", 10}}}));
    // A player logs in while the wallet starts. It must then start for that player, because nothing else does it.
    const auto again = std::make_shared<Wallet>(networks.front(), analytics, Support::QuietLogger());
    nextPlayer = "foe";
    Support::Await(world, again->Initialize({}));
    EXPECT_EQ(Here(*again), Amounts(0, 0));
    nextPlayer = "ace";
    // The cheat is sent as "foe", who gets the 7 gems, but its answer arrives when "ace" is logged
    // in. The wallet must then show the 10 gems of "ace".
    Support::Await(world, again->CheatFunds({"test", {{"gems", 7}}}));
    Support::Await(world, again->GetWalletBalance(false));
    EXPECT_EQ(Here(*again), Amounts(10, 0));
    nextPlayer = "foe";
    Support::Await(world, phone->GetWalletBalance(false));
    nextPlayer = "ace";
    // This request is sent as "foe", and its answer with 7 gems arrives after "ace" has logged in
    // again. The wallet drops it and shows zero until the next request.
    Support::Await(world, phone->GetWalletBalance(false));
    EXPECT_EQ(Here(*phone), Amounts(0, 0)) << "shows no money rather than the other player's";
    EXPECT_EQ(There(*phone), Amounts(10, 0));
}

TEST_F(WalletTest, StartsForAPlayerWhoLogsInAfterTheAnswer) {
    const auto phone = Device();
    Support::Await(world, phone->CheatFunds({"test", {{"gems", 10}}}));
    LogIn("foe");
    const auto again = std::make_shared<Wallet>(networks.front(), analytics, Support::QuietLogger());
    const auto starting = again->Initialize({});
    // Until a balance has arrived, the currency is unknown and the converter throws. Afterwards,
    // zero gems are never missing, so the result is empty.
    const auto hasAnswer = [&] {
        try {
            return again->Converter()->MissingCurrencies({{"gems", 0}}).empty();
        } catch (const NonExistingCurrencyException&) {
            return false;
        }
    };
    Support::RunUntil(world, hasAnswer);
    // The answer for "foe" is there, but the start isn't finished. A login in this gap must still
    // lead to the balance of "ace".
    EXPECT_FALSE(starting.Done());
    LogIn("ace");
    Support::Await(world, starting);
    EXPECT_EQ(Here(*again), Amounts(10, 0));
}

TEST_F(WalletTest, TheNextPlayerCannotSpendTheLastPlayersMoney) {
    const auto phone = Device();
    Support::Await(world, phone->CheatFunds({"test", {{"gems", 10}}}));
    const auto spend = [&] { return phone->Charger()->SpendCurrencies({{"gems", 1}}, "shop"); };
    EXPECT_TRUE(spend());
    LogIn("foe");
    // With the service failing, the wallet can't get the balance of "foe". It must not fall back
    // on the money of "ace".
    otherAnswer = Engine::HttpAnswer{.status = 503};
    // Throwing, rather than returning false, shows that the currencies themselves are unknown for
    // this player.
    EXPECT_THROW(spend(), NonExistingCurrencyException);
    EXPECT_FALSE(Support::Await(world, phone->GetWalletBalance(false)));
    EXPECT_EQ(Here(*phone), Amounts(0, 0));
    EXPECT_THROW(spend(), NonExistingCurrencyException);
    otherAnswer.reset();
    LogIn("ace");
    // The gem spent at the beginning came from the cache alone. The service was never told, so it
    // still has 10.
    EXPECT_EQ(There(*phone), Amounts(10, 0));
}

/// The answers contain balances from before the latest payments.
TEST_F(WalletTest, NeverShowsSpentMoneyAgain) {
    const auto phone = Device();
    Support::Await(world, phone->CheatFunds({"test", {{"gems", 10}}}));
    std::vector<WalletProvider::Answer<WalletBalance>> spent;
    // All five deductions are taken from the cache at once, which uses up the 10 gems before the
    // first answer.
    for (int i = 0; i < 5; ++i) spent.push_back(phone->DeductFunds({"hangar", {{"gems", 2}}}));
    for (const auto& answer : spent) {
        EXPECT_TRUE(Support::Await(world, answer));
        // The first answer may still speak of 8 gems, because the service has seen one payment.
        // The cache has to subtract the ones still waiting.
        EXPECT_EQ(Here(*phone).first, 0);
    }
    EXPECT_EQ(There(*phone).first, 0);
}

TEST_F(WalletTest, RefusesInvalidChanges) {
    const auto phone = Device();
    Support::Await(world, phone->CheatFunds({"test", {{"gems", 10}, {"coins", 50}}}));
    using enum WalletErrorType;
    // Each change begins with 5 gems that would be valid alone, so the final balance shows that no
    // part of a refused change is made. Names are case-sensitive, which makes "Coins" unknown.
    for (const auto& [currencies, error] :
         std::vector<std::pair<CurrencyAmounts, WalletErrorType>>{{{{"gems", 5}, {"coins", 51}}, InsufficientFunds},
                                                                  {{{"gems", 5}, {"coins", -1}}, InvalidCurrencyAmount},
                                                                  {{{"gems", 5}, {"Coins", 1}}, UnknownCurrencyType}}) {
        EXPECT_EQ(Support::Await(world, phone->DeductFunds({"", currencies})).error->Error, error);
        // Adding money can't fail for lack of funds, so this case applies to deductions only.
        if (error == InsufficientFunds) continue;
        EXPECT_EQ(phone->AddFunds({"", currencies}).error->Error, error);
    }
    // 1001 coins cost 11 gems, one more than there are. Gems have no rate to themselves, and wood
    // is not a currency of this wallet.
    for (const auto& [destination, amount, error] :
         std::vector<std::tuple<std::string, int64_t, WalletErrorType>>{{"coins", 1001, InsufficientFunds},
                                                                        {"coins", -50, InvalidCurrencyAmount},
                                                                        {"gems", 1, UnknownConversionRate},
                                                                        {"wood", 1, UnknownCurrencyType}}) {
        const auto converted = phone->ConvertFunds("gems", destination, amount, "", WalletUpdatePolicy::CacheOnly);
        EXPECT_EQ(Support::Await(world, converted).error->Error, error);
    }
    EXPECT_EQ(phone->GetConversionCosts("coins", -1).error->Error, InvalidCurrencyAmount);
    EXPECT_EQ(There(*phone), Amounts(10, 50));
}

TEST_F(WalletTest, CanStartAgainAfterAFailure) {
    const auto phone = NewDevice();
    std::vector<std::string> heard;
    const WalletOptions options{[&](Wallet* wallet, const std::optional<WalletError>& error) {
        // After a successful start the callback gets the wallet itself. The error is read only
        // when it doesn't.
        heard.push_back(wallet == phone.get() ? "started" : error->Reason);
    }};
    EXPECT_EQ(phone->AddFunds({"", {{"gems", 1}}}).error->Error, WalletErrorType::NotInitialized);
    // The starts fail in different ways: two refusals with their own messages, and a successful
    // answer whose configuration is null. After each one, the wallet has to accept another start.
    for (const Engine::HttpAnswer& answer :
         {Engine::HttpAnswer{.status = 404}, Engine::HttpAnswer{.status = 403},
          Engine::HttpAnswer{.body = R"({"walletBalance": {}, "walletConfigJson": "null"})"}}) {
        otherAnswer = answer;
        Support::Await(world, phone->Initialize(options));
    }
    otherAnswer.reset();
    const auto started = phone->Initialize(options);
    Support::Await(world, phone->Initialize(options));  // The second start is ignored.
    Support::Await(world, started);
    using testing::HasSubstr;
    EXPECT_THAT(heard, ElementsAre(HasSubstr("configure your game"), HasSubstr("internet connection"),
                                   HasSubstr("failed to deserialize wallet config JSON"), "started"));
    EXPECT_EQ(Here(*phone), Amounts(0, 0));
}

TEST_F(WalletTest, KeepsItsBalanceIfAnAnswerHasNone) {
    const auto phone = Device();
    Support::Await(world, phone->CheatFunds({"test", {{"gems", 10}}}));
    // The status is a success, but the body has no balance. That must count as an error and not as
    // an empty wallet.
    otherAnswer = Engine::HttpAnswer{.body = "{}"};
    EXPECT_EQ(Support::Await(world, phone->GetWalletBalance(false)).error->Error,
              WalletErrorType::NetworkResponseError);
    EXPECT_EQ(Here(*phone), Amounts(10, 0));
}

TEST_F(WalletTest, PaysForTheStore) {
    const auto phone = Device();
    Support::Await(world, phone->CheatFunds({"test", {{"gems", 10}, {"coins", 120}}}));
    // The gems would suffice but the coins don't, so neither is taken.
    EXPECT_FALSE(phone->Charger()->SpendCurrencies({{"gems", 5}, {"coins", 500}}, "shop"));
    EXPECT_EQ(Here(*phone), Amounts(10, 120));
    EXPECT_TRUE(phone->Charger()->SpendCurrencies({{"gems", 5}, {"coins", 100}}, "shop"));
    EXPECT_EQ(Here(*phone), Amounts(5, 20));
    // One message for each currency of the second payment. The refused one sent none.
    EXPECT_EQ(analytics->messages.size(), 2u);
    // Of the 50 coins, 20 are there and 30 are missing. The 5 gems are just enough, so they are
    // left out.
    EXPECT_EQ(phone->Converter()->MissingCurrencies({{"coins", 50}, {"gems", 5}}), CurrencyAmounts({{"coins", 30}}));
    // This wallet was started with empty options. A converter that is given gems to pay with does
    // offer conversions to coins.
    EXPECT_FALSE(phone->Converter()->ExistsConversionsTo({"coins"}));
}

/// During a purchase, the service may not know of the payment yet.
TEST_F(WalletTest, KeepsTheStoresPaymentUntilThePurchaseIsDone) {
    const auto phone = Device();
    Support::Await(world, phone->CheatFunds({"test", {{"gems", 10}}}));
    // While this object exists, the wallet keeps the store's payments subtracted from whatever
    // balance the service reports.
    auto during = phone->Charger()->DuringPurchase();
    EXPECT_TRUE(phone->Charger()->SpendCurrencies({{"gems", 4}}, "shop"));
    Support::Await(world, phone->GetWalletBalance(false));
    // The service still answers 10 gems, and the 4 paid to the store are taken off.
    EXPECT_EQ(Here(*phone), Amounts(6, 0));
    EXPECT_TRUE(Support::Await(world, phone->ConvertFunds("gems", "coins", 100, "shop")));
    // The conversion is a normal change for one gem. It works during the purchase and doesn't
    // disturb the payment.
    EXPECT_EQ(Here(*phone), Amounts(5, 100));
    during.reset();  // The purchase ended without buying anything.
    // The 4 gems come back on top of the 5. Only the conversion remains: 10 - 1 = 9.
    Support::RunUntil(world, [&] { return Here(*phone) == Amounts(9, 100); });
}

TEST_F(WalletTest, CanPayTheStoresPricesWithAnotherCurrency) {
    PlatformServiceHosts hosts;
    const auto phone = Device();
    Support::Await(world, phone->CheatFunds({"test", {{"gems", 10}}}));
    // A second provider for the same account, with a cache separate from the phone's.
    const auto provider = std::make_shared<WalletProvider>(networks.front(), analytics, Support::QuietLogger());
    Support::Await(world, provider->Initialize());
    CurrencyConverter converter(provider, "gems");
    EXPECT_TRUE(converter.ExistsConversionsTo({"coins"}));
    // One currency without a rate is enough for a no.
    EXPECT_FALSE(converter.ExistsConversionsTo({"coins", "wood"}));
    EXPECT_EQ(converter.GetConversionCosts({{"coins", 250}}), CurrencyAmounts({{"gems", 3}}));
    auto conversions = converter.GetConversionPairs({{"coins", 250}});
    ASSERT_EQ(conversions.size(), 1u);
    EXPECT_EQ(conversions[0].ToString(), "3(gems) -> 250(coins)");
    // The balance isn't sufficient for the second conversion.
    conversions.push_back({{"gems", 8}, {"coins", 800}});
    Support::Await(world, converter.ConvertCurrencies(conversions));
    // The first conversion stays in effect although the second one failed.
    EXPECT_EQ(There(*phone), Amounts(7, 250));
    // An empty list must finish too, instead of waiting for an answer.
    Support::Await(world, converter.ConvertCurrencies({}));

    CurrencyGiver(provider).Give({{"gems", 5}});
    // The 7 gems left after the conversion plus the 5 given.
    EXPECT_EQ(provider->Cache().Currency("gems"), 12);
    // Gems come first and are valid, but the unknown wood has to stop the whole gift before any of
    // it is added.
    EXPECT_THROW(CurrencyGiver(provider).Give({{"gems", 5}, {"wood", 1}}), NonExistingCurrencyException);
    EXPECT_EQ(provider->Cache().Currency("gems"), 12);
}
