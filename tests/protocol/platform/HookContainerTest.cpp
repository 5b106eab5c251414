/*
 * Packs messages of several types into one byte string and picks them out again by type. The tests
 * cover the order of the search, types that are absent, empty input, and entries or whole
 * containers that can't be parsed.
 */
#include "protocol/platform/login/HookContainer.h"

#include <gtest/gtest.h>

#include "protocol/platform/login/intermediate.pb.h"
#include "protocol/platform/store/authenticate_or_create_hook_response.pb.h"
#include "protocol/platform/store/buy_product_args.pb.h"
#include "protocol/platform/store/claim_order_args.pb.h"

namespace {

using namespace protos::v1;

TEST(HookContainer, FindsTheFirstMessageOfAType) {
    BuyProductArgs first;
    BuyProductArgs second;
    ClaimOrderArgs other;
    first.set_product_id("first");
    second.set_product_id("second");
    other.set_transaction_id("t");
    // The other type stands first, so the search has to pass over it; of the two products the
    // earlier one wins.
    const std::vector<const Protocol::Message*> messages{&other, &first, &second};
    const std::string bytes = Protocol::Marshal(messages);
    EXPECT_EQ(Protocol::Unmarshal<BuyProductArgs>(bytes)->product_id(), "first");
    EXPECT_EQ(Protocol::Unmarshal<ClaimOrderArgs>(bytes)->transaction_id(), "t");
    EXPECT_FALSE(Protocol::Unmarshal<AuthenticateOrCreateHookResponse>(bytes));
}

TEST(HookContainer, IsEmptyWithoutMessages) {
    EXPECT_EQ(Protocol::Marshal({}), "");
    EXPECT_FALSE(Protocol::Unmarshal<BuyProductArgs>(""));
}

TEST(HookContainer, ComparesOnlyTypeNamesAndSkipsInvalidMessages) {
    Intermediate container;
    auto* broken = container.add_values();
    broken->set_type_url("type.googleapis.com/protos.v1.BuyProductArgs");
    // Announces a string of 9 bytes but holds only one, so this entry fails to parse and the
    // search goes on.
    broken->set_value("\x0a\x09x");
    auto* good = container.add_values();
    // Another host and a longer path still match, since the name after the last slash is the same.
    good->set_type_url("elsewhere.example/types/protos.v1.BuyProductArgs");
    good->set_value("\x0a\x01p");
    EXPECT_EQ(Protocol::Unmarshal<BuyProductArgs>(Protocol::Encode(container))->product_id(), "p");
    // A container that is itself cut off throws, unlike a broken entry within it.
    EXPECT_THROW(Protocol::Unmarshal<BuyProductArgs>("\x0a"), std::invalid_argument);
}

}  // namespace
