/*
 * Sends the store's requests over HTTP to a listener on the same machine and checks both
 * directions: the method, path and body that reach the service, and what its answers become. A
 * test sets the answer, awaits a call and then compares the recorded request and the reply.
 * Purchases, cheats and simulated webhooks share one network and one listener, so the records
 * describe whichever request came last.
 */
#include "platform/more/store/StoreHandler.h"

#include <gmock/gmock.h>

#include "engine/device/Device.h"
#include "engine/net/HttpListener.h"
#include "libs/localization/LocalizationManager.h"
#include "platform/core/Support.h"
#include "platform/more/store/StoreCheats.h"
#include "platform/more/store/WebhookNotifier.h"
#include "support/Await.h"

using namespace Harrowen::Platform;
using namespace Harrowen::Platform::Store;

namespace {

/// A fake service that always returns the same answer and records the last request.
struct StoreHandlerTest : testing::Test {
    Engine::World world;
    Engine::HttpAnswer answer{.body = "{}"};
    std::string asked, key, authorization;
    // Port 0 lets the system choose a free port. The callback writes to the members above, which
    // therefore have to exist before the listener does.
    Engine::HttpListener service{"127.0.0.1", 0, [this](const Engine::HttpCall& call) {
                                     asked = call.method + " " + call.path + " " + call.body;
                                     key = call.Header("Idempotency-Key");
                                     authorization = call.Header("Authorization");
                                     return answer;
                                 }};
    // With a single attempt, a refused request fails at once instead of being repeated.
    PlatformNetworking network{Hosts(), Support::QuietLogger(), {.ExponentialBackoffMaxAttempts = 1}};
    StoreHandler store{network};

    // This already runs while the fixture's members are being created, for the network. It works
    // because the listener is declared above the network and knows its port by then.
    PlatformServiceHosts Hosts() const {
        PlatformServiceHosts hosts;
        hosts.StoreHost = "http://127.0.0.1:" + std::to_string(service.Port());
        return hosts;
    }
};

// The three products cover the kinds of price: gems is bought with real money, club is too but its
// SKU is also listed as a subscription, and jet costs a currency of the game. An empty end time
// and metadata that is null have to be accepted as well.
constexpr const char* Catalogue = R"({"storeContent": {
    "productSkus": [{"sku": "com.gems", "referencePrice": 4.99, "fallbackPrice": "$4.99", "nonConsumable": true},
                    {"sku": "com.club", "referencePrice": 9, "fallbackPrice": "$9"}],
    "subscriptionSkus": [{"sku": "com.club", "transactionId": "t"}],
    "sections": [{"id": "top", "metadata": {"big": true}}],
    "products": [
        {"id": "gems", "price": {"sku": "com.gems"}, "content": {"currencies": {"gems": 50}}, "sectionIds": ["top"],
         "availabilityStartTime": "2026-01-01T02:00:00+02:00", "availabilityEndTime": ""},
        {"id": "club", "price": {"sku": "com.club"}, "content": {}},
        {"id": "jet", "price": {"currencies": {"gems": 30}}, "isSupplyLimited": true, "supply": 1, "metadata": null,
         "content": {"items": [{"itemInfoId": "F1", "customFields": {"color": "red"}}]}}],
    "refundConversion": {"currency": "gems", "realMoneyValue": 0.1}}})";

}  // namespace

TEST_F(StoreHandlerTest, ReadsTheCatalogue) {
    Engine::Entity::Create("Texts").Add<Dravo::LocalizationManager>().SetSelectedLanguage("de");
    answer.body = Catalogue;
    const auto reply = Support::Await(world, store.RequestStoreContent());
    ASSERT_TRUE(reply);
    EXPECT_EQ(asked, "GET /v1/store-content ");
    ASSERT_EQ(reply->Products.size(), 3u);
    const Product &gems = reply->Products[0], &club = reply->Products[1], &jet = reply->Products[2];
    // Nothing in the product itself says that club is a subscription. That follows from its SKU
    // being in subscriptionSkus.
    EXPECT_TRUE(gems.IsIap() && !gems.IsSubscription && club.IsSubscription && !jet.IsIap());
    EXPECT_EQ(gems.FallbackPrice, "$4.99");
    // Two o'clock at an offset of two hours is midnight in UTC, so the offset is taken into
    // account.
    EXPECT_EQ(gems.AvailabilityStart, Engine::DateTime(2026, 1, 1));
    // An empty time gives the default DateTime, the same as no limit being set.
    EXPECT_EQ(gems.AvailabilityEnd, Engine::DateTime());
    EXPECT_EQ(jet.Price.Currencies, CurrencyAmounts({{"gems", 30}}));
    EXPECT_EQ(jet.Content.Items.at(0).CustomFields.at("color"), "red");
    // The German language set above gives the decimal comma. The fallback price keeps the text
    // sent by the service, with its point and dollar sign.
    EXPECT_EQ(reply->ProductSkus.at("com.gems").Price, "4,99");
    EXPECT_EQ(reply->ProductSkus.at("com.gems").ReferencePrice, 4.99);  // Analysts see all its digits.
    EXPECT_EQ(reply->RefundConversion.CurrencyType, "gems");
}

TEST_F(StoreHandlerTest, FormatsPricesInTheDevicesLanguageIfTheGameHasNoTexts) {
    // This world has no LocalizationManager, so the language comes from the device. Its class
    // answers "DE" to any method other than getLanguageCode.
    Engine::Device::Of(world).SetClass("DeviceInfo", [](auto method, const auto&, const auto&) {
        return Engine::Json(method == "getLanguageCode" ? "de" : "DE");
    });
    answer.body = Catalogue;
    const auto reply = Support::Await(world, store.RequestStoreContent());
    EXPECT_EQ(reply->ProductSkus.at("com.gems").Price, "4,99");
}

/// A product without a price would be free.
TEST_F(StoreHandlerTest, RefusesProductsWithoutAPrice) {
    answer.body = R"({"storeContent": {"productSkus": [], "sections": [], "products": [{"id": "jet", "content": {}}],
                      "refundConversion": {}}})";
    const auto reply = Support::Await(world, store.RequestStoreContent());
    // The reply as a whole fails, rather than arriving without the product. The reason is kept in
    // the error's metadata.
    ASSERT_FALSE(reply);
    EXPECT_EQ(reply.error->Code, "ResponseError");
    EXPECT_EQ(reply.error->Metadata.at("deserializationException"), "no price");
}

TEST_F(StoreHandlerTest, SortsPendingOrdersByType) {
    // The order with the ID 3 has neither kind of details, so it ends up in neither list. The
    // first order has no content, which must not prevent it from being read.
    answer.body = R"({"orders": [
        {"id": "1", "productId": "gems", "claimed": true, "iapOrder": {"transactionId": "t1", "sku": "com.gems"}},
        {"id": "2", "productId": "jet", "metagameOrder": {"price": {"gems": 30}}}, {"id": "3"}]})";
    const auto reply = Support::Await(world, store.RequestPendingOrders());
    ASSERT_TRUE(reply);
    ASSERT_EQ(reply->IapOrders.size(), 1u);
    EXPECT_EQ(reply->IapOrders[0].TransactionId, "t1");
    EXPECT_TRUE(reply->IapOrders[0].IsClaimed && !reply->IapOrders[0].Content);
    ASSERT_EQ(reply->MetagameOrders.size(), 1u);
    EXPECT_EQ(reply->MetagameOrders[0].ProductId, "jet");
}

TEST_F(StoreHandlerTest, DistinguishesOffersFromTheCatalogue) {
    answer.body = R"({"content": {"currencies": {"gems": 5}}})";
    // The product has no source, which makes it one of the catalogue. Setting the source further
    // down turns the same product into an offer.
    Product product{.Id = "jet"};
    // The caller's metadata already uses the key under which the store sends the product's ID. For
    // the catalogue, the store replaces "other" with "jet"; for an offer, "other" is kept.
    const PurchaseParams params{"jet", {}, {{"__harrowen_platform_productid", "other"}}};
    EXPECT_EQ(Support::Await(world, store.BuyProduct(product, params))->Currencies.at("gems"), 5);
    EXPECT_EQ(asked, R"(POST /v1/products/buy )"
                     R"({"productId":"jet","customMetadata":{"__harrowen_platform_productid":"jet"}})");
    // The key lets a service recognise a repeated purchase request, so that it need not count it
    // twice.
    EXPECT_FALSE(key.empty());
    // This call returns an error or nothing, so false means that it succeeded.
    EXPECT_FALSE(Support::Await(world, store.IntentToBuy(product, "com.jet")));
    EXPECT_EQ(asked, R"(POST /v1/purchase-intentions {"purchaseIntention":{"productId":"jet","sku":"com.jet"}})");

    product.Source = "popup";
    Support::Await(world, store.BuyProduct(product, params));
    // An offer is sent to other paths and also names its source. The product has no offer ID, so
    // "undefined" is sent in its place.
    EXPECT_EQ(asked, R"(POST /v1/offers/products/buy {"productId":"jet","offerId":"undefined","source":"popup",)"
                     R"("customMetadata":{"__harrowen_platform_productid":"other"}})");
    Support::Await(world, store.IntentToBuy(product, "com.jet"));
    EXPECT_EQ(asked, R"(POST /v1/offers/purchase-intentions {"purchaseIntention":{"productId":"jet","sku":"com.jet"},)"
                     R"("offerId":"undefined","source":"popup"})");
}

TEST_F(StoreHandlerTest, ReportsWhyTheServiceRefused) {
    answer = {.status = 404, .body = "no such order"};
    // The order's own ID and its SKU are not part of the request. The service gets just the
    // transaction and the product.
    const auto reply = Support::Await(world, store.ClaimProductOrder({{"1", "gems"}, "t1", "com.gems"}));
    EXPECT_EQ(asked, R"(PUT /v1/orders/iap/claim {"transactionId":"t1","productId":"gems"})");
    ASSERT_FALSE(reply);
    EXPECT_EQ(reply.error->Code, "ResponseError");
    EXPECT_EQ(reply.error->Metadata.at("statusCode"), "404");
    EXPECT_EQ(reply.error->Metadata.at("response"), "no such order");
}

TEST_F(StoreHandlerTest, CheatsChangeSubscriptionsWithoutAPayment) {
    const StoreCheats cheats(store, Support::QuietLogger());
    // As with IntentToBuy, false means that there was no error. Only the last cheat, which is
    // answered with 403, returns one.
    EXPECT_FALSE(Support::Await(world, cheats.Subscribe("com.club")));
    EXPECT_EQ(asked, R"(POST /v1/subscriptions {"sku":"com.club"})");
    EXPECT_FALSE(Support::Await(world, cheats.RenewSubscription("t1")));
    EXPECT_EQ(asked, R"(POST /v1/subscriptions/renew {"transactionId":"t1"})");
    EXPECT_FALSE(Support::Await(world, cheats.EndSubscription("t1")));
    EXPECT_EQ(asked, R"(PUT /v1/subscriptions/end {"transactionId":"t1"})");
    answer.status = 403;
    EXPECT_TRUE(Support::Await(world, cheats.RestoreSubscription("t1")));
    EXPECT_EQ(asked, R"(PUT /v1/subscriptions/restore {"transactionId":"t1"})");
}

TEST_F(StoreHandlerTest, CanSimulatePaymentsOfTheBillingServer) {
    // The key is sent after "Basic" just as it is given here, so it has to be in its final form
    // already.
    const WebhookNotifier webhook(network, {Hosts().StoreHost, "c2VjcmV0"}, {"ace", "game:staging", "com.game"});
    EXPECT_FALSE(Support::Await(world, webhook.SendNewPurchase("t1", "com.gems", "gems", {{"from", "shop"}})));
    EXPECT_EQ(authorization, "Basic c2VjcmV0");
    // The product's ID is added to the caller's payload. Only the beginning is compared, and the
    // fields after it are left open.
    EXPECT_THAT(asked, testing::StartsWith(R"(POST /v1/webhooks/purchases {"purchaseRequest":{"customGamePayload":)"
                                           R"({"from":"shop","__harrowen_platform_productid":"gems",)"));
    // In HTTP, 204 is a success too, but the notifier reports it as an error because it expects
    // 200.
    answer.status = 204;
    EXPECT_EQ(Support::Await(world, webhook.SendNewPurchase("t1", "com.gems", "gems", {}))->Message,
              "Webhook response was 204 instead of 200 OK.");
}
