/*
 * Pins down the text that ProtobufQuarnParser makes of protobuf messages: a map from field name to
 * string, where scalars become plain text and nested messages, lists and maps become JSON. The
 * exact spelling matters here, including spaces, number format and the order of members.
 */
#include "libs/analytics/ProtobufQuarnParser.h"

#include <gmock/gmock.h>

#include "protocol/Message.h"
#include "protocol/platform/analytics/initialize_iap.pb.h"
#include "protocol/platform/analytics/mission_claimed.pb.h"
#include "protocol/platform/analytics/offer_displayed.pb.h"
#include "protocol/platform/analytics/purchase_info.pb.h"

using Dravo::ProtobufQuarnParser;
using testing::ElementsAre;
using testing::Pair;

TEST(ProtobufQuarnParser, WritesOnlyFieldsThatAreSet) {
    catalog::modules::store::PurchaseInfo purchase;
    purchase.set_product_id("p1");
    purchase.mutable_currency_cost()->set_currency_type("gold");
    purchase.mutable_currency_cost()->set_amount(5);
    purchase.set_sku_reference_price(2.5);
    EXPECT_EQ(ProtobufQuarnParser::GetProtoName(purchase), "catalog.modules.store.PurchaseInfo");
    EXPECT_THAT(ProtobufQuarnParser::ToStringMap(purchase),
                ElementsAre(Pair("product_id", "p1"), Pair("currency_cost", R"({"currency_type":"gold","amount":5})"),
                            Pair("sku_reference_price", "2.5")));

    purchase.Clear();
    // Touching the submessage is enough to make it present, so it is written as {} although
    // nothing in it is set.
    purchase.mutable_content();
    // Negative zero counts as unset, just like zero, so the field does not appear.
    purchase.set_sku_reference_price(-0.0);
    EXPECT_THAT(ProtobufQuarnParser::ToStringMap(purchase), ElementsAre(Pair("content", "{}")));
}

TEST(ProtobufQuarnParser, WritesTheMembersOfAStructByName) {
    catalog::dynamicoffers::OfferDisplayed offer;
    auto& members = *offer.mutable_metadata()->mutable_fields();
    // The names are added out of order because a protobuf map promises no iteration order. The
    // output must therefore be sorted, and unlike the other JSON here it has spaces inside the
    // braces and after colons.
    for (const char* name : {"e", "b", "d", "a", "c"}) members[name].set_number_value(1);
    EXPECT_THAT(ProtobufQuarnParser::ToStringMap(offer),
                ElementsAre(Pair("metadata", R"({ "a": 1, "b": 1, "c": 1, "d": 1, "e": 1 })")));
}

TEST(ProtobufQuarnParser, WritesListsAndMapsIncludingDefaults) {
    catalog::missions::MissionClaimed mission;
    Protocol::Set(*mission.mutable_rewards(), "gold", 1e15);
    // A zero inside a map is kept, whereas a plain field holding zero is skipped. The entries also
    // stay in the order they were set, gold before armor.
    Protocol::Set(*mission.mutable_rewards(), "armor", 0);
    EXPECT_THAT(ProtobufQuarnParser::ToStringMap(mission), ElementsAre(Pair("rewards", R"({"gold":1E+15,"armor":0})")));

    catalog::modules::store::InitializeIAP skus;
    skus.add_skus("a");
    // The empty string keeps its place in the list, so the result has two elements.
    skus.add_skus("");
    EXPECT_THAT(ProtobufQuarnParser::ToStringMap(skus), ElementsAre(Pair("skus", R"(["a",""])")));
}
