/*
 * Plays through purchases that are paid on a web page, with a local HTTP service as the server and
 * a browser that only notes the addresses it should open. A purchase asks the service for a
 * checkout address, opens it and ends; the payment itself is reported later, when a link brings
 * the player back to the game. Both shops write to the same list of paid orders, so a payment
 * counted twice is noticed.
 */
#include "platform/services/purchases/ExternalPurchases.h"

#include <gmock/gmock.h>

#include "engine/device/Device.h"
#include "engine/net/HttpListener.h"
#include "support/Await.h"

using namespace Harrowen::Platform;
using testing::ElementsAre;

class ExternalPurchasesTest : public testing::Test {
protected:
    ExternalPurchasesTest() {
        Engine::Device::Current().SetBrowser([this](const std::string& url) {
            opened.push_back(url);
            return true;
        });
        for (ExternalPurchases* shop :
             {static_cast<ExternalPurchases*>(&stripe), static_cast<ExternalPurchases*>(&aghanim)}) {
            // Subscribed before any shop is initialized, because initializing can already report a
            // payment from the link that started the game.
            shop->PaymentOk.Add([this](const Purchase& purchase) { paid.push_back(purchase.orderId); });
        }
    }
    void OpenLink(const char* store, const std::string& query) {
        world.OnOpenedByLink(std::string("https://play.example.com/") + store + "/purchases/completed?" + query);
    }

    Engine::World world;
    // The service's handler writes to these and reads the answer, so they are declared before it
    // and outlive it.
    std::string asked, player;
    Engine::Json body;
    Engine::HttpAnswer answer;
    // Port 0 lets the system choose a free port. The network settings below ask for the chosen
    // one, so the service has to be declared before them.
    Engine::HttpListener service{"127.0.0.1", 0, [this](const Engine::HttpCall& call) {
                                     asked = call.path;
                                     player = call.Header(PlatformHeaders::PlayerId);
                                     body = Engine::ParseJson(call.body);
                                     return answer;
                                 }};
    PurchasesIdentity identity{.accountId = "me", .deviceId = "phone", .bundleId = {}, .tenantId = {}};
    PurchasesAnalytics analytics{{}};
    PlatformLogger logger{PlatformThreading(), {}, [] { return LogIdentity(); }};
    std::optional<PlatformNetworking> network{std::in_place, Hosts(), logger};
    StripePurchases stripe{identity, analytics, logger, network};
    AghanimPurchases aghanim{identity, analytics, logger, network};

    PlatformServiceHosts Hosts() const {
        PlatformServiceHosts hosts;
        hosts.ReceiptsStorageHost = "http://127.0.0.1:" + std::to_string(service.Port());
        return hosts;
    }
    std::vector<std::string> opened, paid;
};

TEST_F(ExternalPurchasesTest, OpensACheckoutPageAndReportsThePayment) {
    EXPECT_EQ(Support::Await(world, stripe.Buy({.sku = "pack"}, {})).error->error, PurchaseErrorType::NotInitialized);
    stripe.Initialize();
    aghanim.Initialize();
    network->SetPlatformHeader(PlatformHeaders::PlayerId, "me");

    answer.body = R"({"url": "https://pay.example.com/1", "transaction_id": "t1"})";
    const auto atStripe = Support::Await(world, stripe.Buy({.sku = "pack"}, {{"offer", "spring"}}));
    ASSERT_TRUE(atStripe);
    EXPECT_EQ(asked, "/v1/stripe/checkout/create");
    EXPECT_EQ(player, "me");
    // Stripe's order keeps the id that was sent with the request, whatever the answer contains.
    // Aghanim's order below takes its id, "t1", from the answer.
    EXPECT_EQ(body["transaction_id"], atStripe->orderId);
    EXPECT_EQ(body["custom_metadata"]["offer"], "spring");
    const auto atAghanim = Support::Await(world, aghanim.Buy({.sku = "pack"}, {}));
    ASSERT_TRUE(atAghanim);
    EXPECT_EQ(atAghanim->orderId, "t1");
    EXPECT_EQ(opened.size(), 2u);

    OpenLink("aghanim", "status=success&sku=pack&transaction_id=t1");
    // The same link can arrive twice but must count once. The third link has a new id, yet its
    // status is written with a capital letter and isn't accepted as a success.
    OpenLink("aghanim", "status=success&sku=pack&transaction_id=t1");
    OpenLink("aghanim", "status=Success&sku=pack&transaction_id=t2");
    EXPECT_THAT(paid, ElementsAre("t1"));
}

TEST_F(ExternalPurchasesTest, ReportsFailures) {
    stripe.Initialize();
    answer = {400, R"({"Err": "boom"})"};
    EXPECT_EQ(Support::Await(world, stripe.Buy({.sku = "pack"}, {})).error,
              (PurchaseError{PurchaseErrorType::CheckoutUrlRequestFailed, "400: boom"}));

    // A cancelled purchase doesn't open its page when the answer arrives.
    answer = {200, R"({"url": "https://pay.example.com/1"})"};
    // The failed request before has filled this, so it must be emptied for the wait below to
    // notice the new request.
    asked.clear();
    const auto cancelled = stripe.Buy({.sku = "pack"}, {});
    OpenLink("stripe", "status=cancel");
    EXPECT_EQ(Support::Await(world, cancelled).error->error, PurchaseErrorType::UserCanceled);
    // Waits until the service has been asked and then a little longer, so that the answer has time
    // to arrive. Otherwise the browser would be unused simply because nothing had come back yet.
    Support::RunUntil(world, [&] { return !asked.empty(); });
    world.RunFor(0.1);
    EXPECT_TRUE(opened.empty());

    // The answer arrives normally, but its address isn't one of a web page. The purchase has to
    // fail without opening it.
    answer.body = R"({"url": "file:///etc/passwd"})";
    EXPECT_FALSE(Support::Await(world, stripe.Buy({.sku = "pack"}, {})));
    EXPECT_TRUE(opened.empty());
}

TEST_F(ExternalPurchasesTest, ALinkThatStartedTheProgramCountsOnce) {
    world.launchUrl = "game://any/stripe/purchases/completed?status=success&transaction_id=a%20b";
    // The link is read during Initialize, as no frame runs before the check. The second call must
    // not report the payment again, and "%20" in the id becomes a space.
    stripe.Initialize();
    stripe.Initialize();
    EXPECT_THAT(paid, ElementsAre("a b"));
}
