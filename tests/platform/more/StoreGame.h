#pragma once

#include <google/protobuf/message.h>
#include <gtest/gtest.h>

#include <set>

#include "engine/base/Crypto.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/base/Uuid.h"
#include "engine/device/Device.h"
#include "platform/HarrowenPlatformBuilder.h"
#include "platform/more/MoreServices.h"
#include "platform/more/store/IStore.h"
#include "platform/more/wallet/Wallet.h"
#include "standins/platform/more/LocalServices.h"
#include "support/Await.h"

namespace Support {

using Engine::Json;
using namespace Harrowen::Platform;

/// The platform's services for a wallet and a store, which keep running while games start and end. They can interrupt a
/// game at any step of its requests.
class StoreServices {
public:
    StoreServices() {
        const auto& folder = world.Options().data;
        Engine::ReplaceFile(folder / "wallets.json",
                            R"({"currencyTypes": {"gems": {"type": "gems", "amount": 100}, "coins": {"type": "coins"}},
                                "conversionRates": [{"from": "gems", "to": "coins", "ratio": 100}]})");
        Engine::ReplaceFile(folder / "store.json", R"({"billingKey": "billing:key", "storeContent": {
            "productSkus": [{"sku": "sku.gems", "referencePrice": 2}, {"sku": "sku.medal", "referencePrice": 9},
                            {"sku": "sku.jet", "referencePrice": 5, "nonConsumable": true}, {"sku": "sku.club"}],
            "subscriptionSkus": [{"sku": "sku.club"}], "sections": [],
            "refundConversion": {"currency": "gems", "realMoneyValue": 2},
            "products": [
                {"id": "coins", "price": {"currencies": {"gems": 10}}, "content": {"currencies": {"coins": 1200}}},
                {"id": "decal", "price": {"currencies": {"gems": 20}}, "content": {"items": [{"itemInfoId": "decal"}]},
                 "isSupplyLimited": true, "initialSupply": 9},
                {"id": "paint", "price": {"currencies": {"gems": 60}}, "content": {"items": [{"itemInfoId": "paint"}]}},
                {"id": "flag", "price": {"currencies": {"coins": 500}}, "content": {"items": [{"itemInfoId": "flag"}]}},
                {"id": "banner", "price": {"currencies": {"coins": 2000}}, "content": {}},
                {"id": "past", "price": {"currencies": {"gems": 1}}, "content": {"items": [{"itemInfoId": "past"}]},
                 "isTimeLimited": true, "availabilityEndTime": "2001-01-01T00:00:00Z"},
                {"id": "gems", "price": {"sku": "sku.gems"}, "content": {"currencies": {"gems": 50}}},
                {"id": "medal", "price": {"sku": "sku.medal"}, "content": {"items": [{"itemInfoId": "medal"}]},
                 "isSupplyLimited": true, "initialSupply": 1},
                {"id": "jet", "price": {"sku": "sku.jet"}, "content": {"items": [{"itemInfoId": "jet"}]}},
                {"id": "comet", "price": {"currencies": {"stars": 1}, "tokens": 5}, "content": {"items": null}},
                {"id": "club", "price": {"sku": "sku.club"}, "content": {}}]},
            "offers": [{"offerId": "summer", "id": "cap", "price": {"currencies": {"gems": 5}},
                        "content": {"items": [{"itemInfoId": "cap"}]}},
                       {"id": "hat", "price": {"sku": "sku.gems"},
                        "content": {"items": [{"itemInfoId": "hat"}]}}]})");
        Restart();
    }
    /// Adds a product that is sold for real money.
    void AddProduct(const std::string& id, const std::string& sku) {
        const auto file = world.Options().data / "store.json";
        Json store = Engine::ParseJson(*Engine::ReadFile(file));
        store["storeContent"]["productSkus"].push_back({{"sku", sku}});
        store["storeContent"]["products"].push_back(
            {{"id", id}, {"price", {{"sku", sku}}}, {"content", Json::object()}});
        Engine::ReplaceFile(file, Engine::JsonText(store));
        Restart();
    }
    void Restart() {
        services.clear();
        services = Stratolance::MakeLocalServices(world.Options().data);
    }

    PlatformServiceHosts Hosts() const {
        PlatformServiceHosts hosts;
        hosts.AuthenticationHost = accounts.Url();
        hosts.WalletHost = hosts.StoreHost = "http://127.0.0.1:" + std::to_string(listener.Port());
        return hosts;
    }
    /// Answers a request directly, without any of the simulated failures.
    Engine::HttpAnswer Ask(const Engine::HttpCall& call) {
        const Json body = call.body.empty() ? Json::object() : Engine::ParseJson(call.body);
        const std::string player(call.Header(PlatformHeaders::PlayerId));
        for (const auto& service : services) {
            auto answer = service->Answer({call, body, Engine::Split(call.path.substr(1), "/"), player});
            if (answer) return *answer;
        }
        return {.status = 404};
    }
    Json Get(const std::string& player, const std::string& path) {
        return Engine::ParseJson(Ask({"GET", path, {{PlatformHeaders::PlayerId, player}}, {}, {}}).body);
    }

    /// Makes HasEnded return true at the given step, counted from 1. With 0, the game is never interrupted.
    void EndGameAt(int step) {
        stepsLeft = step;
        hasEnded = false;
    }
    bool HasEnded() const { return hasEnded; }
    /// Counts a step. Returns false if the game is interrupted.
    bool Step() {
        if (stepsLeft > 0 && --stepsLeft == 0) hasEnded = true;
        return !hasEnded;
    }

    Engine::World world;
    /// Worlds of the running games.
    std::vector<Engine::World*> games;
    /// Number of changes whose answer will be lost, and number of requests that won't arrive.
    int answersToLose = 0, requestsToLose = 0;
    /// Number of changes whose answer will be empty, and number of changes that will be refused because the service is
    /// busy.
    int answersToEmpty = 0, requestsToRefuse = 0;
    /// If true, no request is answered, so that requests time out.
    bool isAsleep = false;
    /// If true, no store and no wallet can start.
    bool isClosed = false;
    int timeoutInSeconds = 30;

private:
    Engine::HttpAnswer Answer(const Engine::HttpCall& call) {
        if (isClosed && (call.path == "/v1/store-content" || call.path == "/v1/wallet/init")) return {.status = 404};
        if (call.method == "GET") return Ask(call);
        if (!Step() || (requestsToLose > 0 && requestsToLose-- > 0)) return {.status = 500};
        if (answersToLose == 0 && requestsToRefuse > 0 && requestsToRefuse-- > 0) return {.status = 429};
        const Engine::HttpAnswer answer = Ask(call);
        if (!Step() || (answersToLose > 0 && answersToLose-- > 0)) return {.status = 500};
        if (answersToEmpty > 0 && answersToEmpty-- > 0) return {.body = "{}"};
        return answer;
    }

    Stratolance::LocalServices accounts;
    std::vector<std::unique_ptr<Stratolance::LocalService>> services;
    Engine::HttpListener listener{"127.0.0.1", 0, [this](const Engine::HttpCall& call) { return Answer(call); }};
    int stepsLeft = 0;
    bool hasEnded = false;
};

/// A player with several devices. Keeps what belongs to the player across all runs of the game.
struct StorePlayer {
    std::map<std::string, int> items;
    /// Ids of the payments whose content was delivered.
    std::set<std::string> delivered;
    struct Payment {
        std::string sku, id;
    };
    /// Payments that the phone's store has received, but the game hasn't finished yet.
    std::vector<Payment> unfinished;
    bool hasPhoneStore = true;
    /// False if the phone's store doesn't answer when the game asks for its products.
    bool canLoadProducts = true;
    /// Payments for products that can be bought only once, by SKU.
    std::map<std::string, std::string> owned;
};

struct RememberedNames final : IAnalytics {
    void SendEvent(const std::string& eventId, const AnalyticsParameters&, bool) override { names.push_back(eventId); }
    void SendMessage(const google::protobuf::Message& message, bool) override {
        names.emplace_back(message.GetDescriptor()->name());
    }
    std::vector<std::string> names;
};

/// One run of a game with a wallet and a store, on the device with this name.
class StoreGame {
public:
    StoreGame(StoreServices& services, StorePlayer& player, const std::string& device = "phone",
              Store::StoreOptions options = {})
        : services(services),
          player(player),
          world({.data = services.world.Options().data / device}),
          giver(std::make_shared<Giver>(*this)) {
        services.games.push_back(&world);
        if (player.hasPhoneStore) {
            Engine::Device::Current().SetClass("BillingManager",
                                               [this](std::string_view method, const auto& arguments, const auto&) {
                                                   return OnBilling(method, arguments);
                                               });
        }
        options.ContentGiver = giver;
        options.StoreInitialized = [this](Store::IStore*, const auto& error) {
            starts.push_back(error ? error->Code : "");
            FailAfter(error);
        };
        HarrowenPlatformBuilder builder{HarrowenPlatformOptions()};
        builder.WithServices(MoreServices())
            .WithServiceHosts(services.Hosts())
            .WithNetworkingOptions({.RequestTimeoutInSeconds = services.timeoutInSeconds,
                                    .ExponentialBackoffRetryIntervalInSeconds = 0,
                                    .ExponentialBackoffMaxAttempts = 2})
            .WithAnalytics(analytics)
            .WithWallet({.Initialized = [](Wallet*, const auto& error) { FailAfter(error); }})
            .WithStore(std::move(options));
        platform = builder.Build();
        RunUntil([&] {
            const bool hasStarted = !starts.empty() || !player.canLoadProducts;
            return hasStarted && (services.isClosed || platform->Services().Wallet->IsInitialized());
        });
    }
    ~StoreGame() {
        const Engine::World::Use use(world);
        platform.reset();
        std::erase(services.games, &world);
    }

    /// Runs frames of the services and of all games until the condition holds.
    template <class Condition>
    void RunUntil(Condition condition, Place place = Place::current()) {
        const auto step = [this] {
            if (!services.isAsleep) services.world.RunFrame(0.001);
            for (Engine::World* game : services.games) game->RunFrame(0.001);
        };
        if (!StepUntil(step, condition)) GiveUp(place);
    }
    /// Waits for the task. Returns its error code, or an empty text if it succeeded.
    template <class Value>
    std::string CodeOf(const Engine::Task<Store::StoreReply<Value>>& task, Place place = Place::current()) {
        RunUntil([&] { return task.Done(); }, place);
        return task.Result() ? "" : task.Result().error->Code;
    }

    using Purchase = Engine::Task<Store::StoreReply<Store::Content>>;
    Purchase StartBuying(const std::string& productId) {
        const Engine::World::Use use(world);
        return platform->Services().Store->Buy({productId, Store::AnalyticsPlacement::StoreListing, {}});
    }
    std::string Buy(const std::string& productId) { return CodeOf(StartBuying(productId)); }
    Engine::Task<Store::StoreReply<std::vector<Store::Order>>> StartClaiming() {
        const Engine::World::Use use(world);
        return platform->Services().Store->ClaimPendingOrders();
    }
    /// Refreshes the store as games do when the player returns to them.
    void Refresh() {
        const Engine::World::Use use(world);
        CodeOf(StartClaiming());
        CodeOf(platform->Services().Store->RequestStoreContent());
        platform->Services().Wallet->GetWalletBalance(false);
    }
    int64_t Owned(const char* currency) const {
        const Engine::World::Use use(const_cast<Engine::World&>(world));
        return platform->Services().Wallet->GetWalletBalance(true).Result()->AmountOf(currency);
    }

    /// Number of deliveries that the game will refuse.
    int deliveriesToFail = 0;

    /// Waits until the game's balances, orders and stocks equal those of the services, and the player has exactly what
    /// they paid for.
    void ExpectAgreement() {
        std::string differences;
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
        RunUntil([&] {
            differences = Differences();
            return differences.empty() || std::chrono::steady_clock::now() > end;
        });
        EXPECT_EQ(differences, "");
    }

    // The phone's store

    /// What the player does in the store's payment dialog. Hesitates leaves it open.
    enum class Buyer { Pays, Cancels, PaysLater, Hesitates };
    Buyer buyer = Buyer::Pays;
    /// Results of the store's starts: an error code, or an empty text on success.
    std::vector<std::string> starts;

    std::string productList = "Gems;sku.gems;2 €;EUR;2|Jet;sku.jet;5 €;EUR;5";
    bool IsAskedToPay(const std::string& sku) const { return payloads.contains(sku); }
    void Pay(const std::string& sku) {
        std::string& owned = player.owned[sku];
        const std::string id = sku == "sku.jet" && !owned.empty() ? owned : owned = Engine::NewUuid();
        const Json report{{"verified_receipt", {{"product_id", sku}, {"transaction_id", id}}},
                          {"payload", payloads[sku]}};
        EXPECT_EQ(services
                      .Ask({"PUT",
                            "/iap",
                            {{"Authorization", "Basic " + Engine::Base64("billing:key")}},
                            Engine::JsonText(report),
                            {}})
                      .status,
                  200);
        player.unfinished.push_back({sku, id});
        if (services.Step()) Tell("onPurchaseSuccess", sku + ";" + id + ";0");
    }

private:
    /// Throws if a service couldn't start. The next login must try again even if the game's callbacks throw.
    template <class Error>
    static void FailAfter(const std::optional<Error>& error) {
        if (error) throw std::runtime_error("This game has a fault");
    }

    struct Giver final : Store::IContentGiver {
        explicit Giver(StoreGame& game) : game(game) {}
        void Give(const Store::Content& content) override {
            if (game.deliveriesToFail > 0 && game.deliveriesToFail-- > 0) throw std::runtime_error("no room");
            const std::string& payment = content.Identification->TransactionIdentifier;
            if (payment != "undefined" && !game.player.delivered.insert(payment).second) return;
            for (const Store::Item& item : content.Items) ++game.player.items[item.ItemInfoId];
            // After a change of player, the wallet may refuse this: it then fetches the new balance from the service.
            game.platform->Services().Wallet->AddFunds({"store", content.Currencies});
        }
        StoreGame& game;
    };

    Json OnBilling(std::string_view method, const std::vector<Json>& arguments) {
        if (method == "initWithGoogle") {
            EXPECT_EQ(arguments.at(2), Json::array({"store"}));
            if (player.canLoadProducts) Tell("onProductsUpdateFinished", "");
            for (const auto& [sku, id] : player.unfinished) Tell("onPurchaseSuccess", sku + ";" + id + ";0");
        } else if (method == "requestNewProducts") {
            Tell("onProductsUpdateFinished", "");
        } else if (method == "getProductsList") {
            return productList;
        } else if (method == "setCustomPayload") {
            payload = arguments.at(0);
        } else if (method == "buyProduct") {
            payloads[arguments.at(0)] = payload;
            if (buyer == Buyer::Pays) Pay(arguments.at(0));
            if (buyer == Buyer::Cancels) Tell("onPurchaseError", "USER_CANCELED;");
            if (buyer == Buyer::PaysLater) Tell("onPurchaseError", "PURCHASE_PENDING;The purchase will come later");
        } else if (method == "finishTransaction") {
            const std::string sku = arguments.at(0);
            std::erase_if(player.unfinished, [&](const auto& payment) { return payment.sku == sku; });
        }
        return {};
    }
    void Tell(const char* method, const std::string& text) {
        Engine::Device::Of(world).SendMessage("DravoBillingManagerBinding", method, text);
    }

    std::string Differences() {
        const std::string id = platform->Identification().Player().AccountId();
        const Json catalogue = services.Get(id, "/v1/store-content")["storeContent"];
        std::string differences;
        const auto compare = [&](const std::string& what, int64_t here, int64_t there) {
            if (here == there) return;
            differences += what + " " + std::to_string(here) + " instead of " + std::to_string(there) + "; ";
        };
        std::map<std::string, int64_t> money{{"gems", 100}, {"coins", 0}};
        for (const Json& product : catalogue["products"]) {
            const int64_t supply = product["supply"], sold = product.value("initialSupply", 0) - supply;
            const auto known = Engine::FromJson<Store::Product>(product);
            compare("stock of " + known.Id, platform->Services().Store->GetStoreContent().Find(known.Id)->Supply,
                    supply);
            for (const Store::Item& item : known.Content.Items) {
                compare(item.ItemInfoId, player.items[item.ItemInfoId], sold);
            }
            for (const auto& [type, amount] : known.Content.Currencies) money[type] += sold * amount;
            for (const auto& [type, amount] : known.Price.Currencies) money[type] -= sold * amount;
        }
        const Json wallet = services.Get(id, "/v1/wallet")["walletBalance"]["currencies"];
        for (const auto& [type, amount] : money) {
            if (!wallet.contains(type)) continue;
            compare(type + " at the service", wallet[type]["amount"], amount);
            compare(type, Owned(type.c_str()), amount);
        }
        compare("pending orders", 0, int64_t(services.Get(id, "/v1/orders/pending")["orders"].size()));
        return differences;
    }

    StoreServices& services;
    StorePlayer& player;

public:
    Engine::World world;
    std::shared_ptr<RememberedNames> analytics = std::make_shared<RememberedNames>();
    std::unique_ptr<HarrowenPlatform> platform;

private:
    const std::shared_ptr<Giver> giver;
    /// Custom data for the next purchase, and the data of the last purchase of each SKU.
    Json payload;
    std::map<std::string, Json> payloads;
};

}  // namespace Support
