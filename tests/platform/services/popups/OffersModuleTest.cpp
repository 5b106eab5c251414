/*
 * Feeds a mixed list of offers through OffersModule and checks which ones survive and what is
 * reported about the rest. The offers come from the local service, and the prices from a product
 * cache in the preferences that Purchases uses. The module also needs a PopupTool, so one is built
 * with a fake view and game.
 */
#include "platform/services/popups/OffersModule.h"

#include <gmock/gmock.h>

#include "platform/services/popups/PopupServices.h"

using namespace Harrowen::Platform;
using namespace Harrowen::Platform::Popups;
using testing::ElementsAre;

TEST(OffersModule, KeepsOnlyOffersThatCanBeSold) {
    PopupServices services;
    const auto offer = [](const char* id, const Engine::Json& products) {
        return Engine::Json{{"id", id}, {"products", products}};
    };
    const Engine::Json good{{"id", "a"}, {"price", {{"sku", "sku.a"}}}};
    // There is an initial supply but no count of what is left, which is treated as unavailable.
    // One such product rejects the whole offer, although the other product in it is good.
    const Engine::Json soldOut{{"id", "b"}, {"price", {{"sku", "sku.a"}}}, {"initialSupply", 5}};
    // Six offers go in and one comes out. Four are reported as problems, while the second "good"
    // is dropped without a report.
    services.offers = {offer("good", Engine::Json::array({good})),
                       offer("good", Engine::Json::array({good})),
                       offer("empty", Engine::Json::array()),
                       offer("free", {{{"id", "c"}}}),
                       offer("soldOut", Engine::Json::array({good, soldOut})),
                       offer("unknown", Engine::Json::array({{{"id", "d"}, {"price", {{"sku", "x"}}}}}))};
    // Gives sku.a a price without a store. The SKU x has none, which causes the last problem in
    // the list.
    services.world.GetPreferences().SetString("com.platform.purchases.cache.products",
                                              R"([{"Sku": "sku.a", "Price": "$1.99"}])");
    FakeView view;
    PTConfig config{.Player = {42, "me"}};
    config.Options.PopupGameHandler = std::make_shared<FakeGame>();
    PopupTool tool(config, {services.network, services.logger, PlatformThreading(),
                            PopupOffersAnalyticsHandler(services.analytics), view,
                            std::make_shared<Purchases>(PurchasesIdentity(), services.logger)});
    OffersModule offers({services.network, services.logger, PopupOffersAnalyticsHandler(services.analytics), tool},
                        "de");
    std::vector<std::string> problems;
    offers.OnOfferNotValid.Add([&](auto&, auto& problem) { problems.push_back(problem); });
    const auto reply = Support::Await(services.world, offers.GetOffers());
    ASSERT_EQ(reply.Value->size(), 1u);
    EXPECT_EQ(offers.Offers().at(0).Id, "good");
    EXPECT_THAT(problems, ElementsAre("Offer empty list of products is empty", "Product c sku is null or empty",
                                      "OffersManager: ValidateOffers: Offer supply not available",
                                      "Purchases didn't respond with price for SKU x"));

    // Another call picks up the changed list, without moving any clock.
    services.offers = Engine::Json::array({offer("new", Engine::Json::array({good}))});
    Support::Await(services.world, offers.GetOffers());
    EXPECT_EQ(offers.Offers().at(0).Id, "new");
}
