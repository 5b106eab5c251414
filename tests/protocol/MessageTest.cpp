/*
 * Pins down how protobuf messages behave behind the Protocol functions: maps that keep their
 * order, the binary form, merging, equality and the two JSON forms. Messages are built through
 * generated setters or from bytes written by hand, then encoded, decoded or compared. ToText
 * serves as the readable view of a result in many of the checks. The tests share no state, so they
 * can run in any order.
 */
#include "protocol/Message.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

#include "protocol/account_match/end_match.pb.h"
#include "protocol/economy/rewards.pb.h"
#include "protocol/platform/analytics/currency_variation.pb.h"
#include "protocol/platform/analytics/mission_claimed.pb.h"
#include "protocol/platform/analytics/purchase_info.pb.h"
#include "protocol/platform/analytics/tracking_summary.pb.h"
#include "protocol/platform/login/authenticate_args.pb.h"
#include "protocol/platform/store/order.pb.h"
#include "protocol/platform/store/product.pb.h"

using namespace std::string_literals;
using catalog::currency::CurrencyVariation;
using catalog::missions::MissionClaimed;
using catalog::modules::store::PurchaseInfo;

namespace {

// Lists keys in stored order. A map here is a list of entry messages, each with its own key(),
// which is why an order exists to be tested.
std::vector<std::string> Keys(const auto& map) {
    std::vector<std::string> keys;
    for (const auto& entry : map) keys.push_back(entry.key());
    return keys;
}

template <class Type>
Type RoundTrip(const Type& message) {
    // A failed decode is reported but doesn't stop the test, because a fatal assertion can't be
    // used in a function that returns a value. The default message returned then makes later
    // checks fail without reading an empty optional.
    const auto decoded = Protocol::Decode<Type>(Protocol::Encode(message));
    EXPECT_TRUE(decoded);
    return decoded.value_or(Type());
}

TEST(MessageMap, KeepsTheOrderOfInsertion) {
    MissionClaimed mission;
    auto& rewards = *mission.mutable_rewards();
    for (const char* key : {"soft", "flares", "hard", "armor"}) Protocol::Set(rewards, key, 1);
    // Setting an existing key changes its value in place, so "flares" stays second. Erasing "hard"
    // closes the gap and leaves soft, flares, armor.
    Protocol::Set(rewards, "flares", 7);
    EXPECT_TRUE(Protocol::Erase(rewards, "hard"));
    EXPECT_FALSE(Protocol::Erase(rewards, "hard"));

    const MissionClaimed decoded = RoundTrip(mission);
    EXPECT_EQ(Keys(decoded.rewards()), (std::vector<std::string>{"soft", "flares", "armor"}));
    EXPECT_EQ(Protocol::ValueOf(decoded.rewards(), "flares"), 7);
    EXPECT_EQ(Protocol::ValueOf(decoded.rewards(), "hard"), 0);
    EXPECT_FALSE(Protocol::Contains(decoded.rewards(), "hard"));
}

TEST(MessageMap, StoresMessages) {
    CurrencyVariation variation;
    auto& currencies = *variation.mutable_additional_currency_variation();
    // At adds the entry on the first call and finds it again on the second, so both numbers end up
    // in one entry. ValueOf gives a default for the absent "tokens" and adds nothing.
    Protocol::At(currencies, "shards").mutable_value()->set_balance(5);
    Protocol::At(currencies, "shards").mutable_value()->set_variation(-2);
    EXPECT_EQ(currencies.size(), 1);
    EXPECT_EQ(Protocol::ValueOf(currencies, "shards").balance(), 5);
    EXPECT_EQ(Protocol::ValueOf(currencies, "shards").variation(), -2);
    EXPECT_EQ(Protocol::ValueOf(currencies, "tokens").balance(), 0);
}

TEST(MessageBinary, MatchesTheFormatOfPeers) {
    MissionClaimed mission;
    EXPECT_EQ(Protocol::Encode(mission), "");
    Protocol::Set(*mission.mutable_rewards(), "a", 0);
    Protocol::Set(*mission.mutable_rewards(), "", 1);
    // 0x1a is field 3 with a length. The first entry has 3 bytes, for its key alone, as the value
    // 0 is omitted. The second has 9, for its value alone: 0x11 and the eight bytes of 1.0. The
    // literal is split before "a" because a hex escape would swallow that letter, and the suffix s
    // keeps the zero bytes.
    EXPECT_EQ(Protocol::Encode(mission),
              "\x1a\x03\x0a\x01"
              "a\x1a\x09\x11\0\0\0\0\0\0\xf0\x3f"s);

    CurrencyVariation variation;
    variation.mutable_hard()->set_variation(-1);
    variation.mutable_soft();
    Protocol::At(*variation.mutable_additional_currency_variation(), "a");
    // The number -1 takes ten bytes, which with its tag 0x08 gives the length 0x0b. The empty soft
    // message is still written as 0x42 0x00 because it is present, and the map entry likewise
    // writes its empty value as 0x12 0x00.
    EXPECT_EQ(Protocol::Encode(variation),
              "\x3a\x0b\x08\xff\xff\xff\xff\xff\xff\xff\xff\xff\x01\x42\x00\x4a\x05\x0a\x01"
              "a\x12\x00"s);
}

TEST(MessageBinary, ReadsPackedAndUnpackedNumberLists) {
    // Field 1 comes first as a packed list of 1 and 2 (tag 0x0a), then as a single number 3 (tag
    // 0x08). Both go into the same list, which is written back packed.
    const auto result = Protocol::Decode<protos::EndMatchArgs>("\x0a\x02\x01\x02\x08\x03"s);
    ASSERT_TRUE(result);
    EXPECT_EQ(Protocol::Encode(*result), "\x0a\x03\x01\x02\x03");
}

TEST(MessageBinary, OmitsNegativeZeroButNotNaN) {
    PurchaseInfo info;
    info.set_sku_reference_price(-0.0);
    EXPECT_EQ(Protocol::Encode(info), "");
    EXPECT_EQ(info.ByteSizeLong(), 0u);
    // Encoding drops the sign of zero, but copying a message must keep it.
    EXPECT_TRUE(std::signbit(PurchaseInfo(info).sku_reference_price()));

    info.set_sku_reference_price(std::numeric_limits<double>::quiet_NaN());
    EXPECT_TRUE(std::isnan(RoundTrip(info).sku_reference_price()));
}

TEST(MessageBinary, ALaterEntryReplacesAnEarlierOneWithTheSameKey) {
    // The length 0x06 covers a key and a value of one character each, so longer texts would need
    // other lengths.
    const auto Entry = [](char key, char value) { return "\x0a\x06\x0a\x01"s + key + "\x12\x01" + value; };
    const auto summary = Protocol::Decode<catalog::technicalperformance::TrackingSummary>(
        Entry('b', '1') + Entry('a', '1') + Entry('c', '1') + Entry('a', '2') + Entry('b', '2') + Entry('a', '3'));
    ASSERT_TRUE(summary);
    // A repeated key keeps the place of its first entry and takes the last value: b, a, c with 2,
    // 3, 1.
    EXPECT_EQ(Protocol::ToText(*summary), R"({"markers":{"b":"2","a":"3","c":"1"}})");
}

TEST(MessageBinary, KeepsUnknownFields) {
    // Contains field 9 as a text, which no version of the type had, field 7 with the wrong wire type, and field 1.
    const std::string bytes = "\x4a\x01x\x38\x05\x0a\x01p"s;
    const auto info = Protocol::Decode<PurchaseInfo>(bytes);
    ASSERT_TRUE(info);
    EXPECT_EQ(info->product_id(), "p");
    EXPECT_EQ(info->sku_reference_price(), 0);
    // Unknown fields follow the known ones in the order in which they arrived, so field 1 moves to
    // the front. ToText leaves them out, but Equal takes them into account.
    EXPECT_EQ(Protocol::Encode(*info), "\x0a\x01p\x4a\x01x\x38\x05"s);
    EXPECT_EQ(Protocol::ToText(*info), R"({"productId":"p"})");

    PurchaseInfo known;
    known.set_product_id("p");
    EXPECT_FALSE(Protocol::Equal(*info, known));
}

TEST(MessageBinary, InvalidBytesChangeNothing) {
    PurchaseInfo info;
    info.set_sku("kept");
    // Each input starts with a valid product_id "n", which must not reach info when a later part
    // fails. The faults are a text of 5 bytes with 1 left, a tag of zero, the end of a group that
    // never began, the wire type 7, which doesn't exist, and a length that runs to eleven bytes
    // where ten is the limit.
    for (const std::string& bytes : {"\x0a\x01n\x0a\x05x"s, "\x0a\x01n\x00"s, "\x0a\x01n\x0c"s, "\x0a\x01n\x0f"s,
                                     "\x0a\x01n\x0a\xff\xff\xff\xff\xff\xff\xff\xff\xff\xff\x01"s}) {
        EXPECT_FALSE(Protocol::Decode(bytes, info));
        EXPECT_EQ(Protocol::ToText(info), R"({"sku":"kept"})");
        EXPECT_FALSE(Protocol::Decode<PurchaseInfo>(bytes));
    }
}

TEST(MessageBinary, AnEntryWithoutAValueHasTheDefault) {
    // The first entry holds just the key "x". The second has no bytes at all and so becomes an
    // empty key with an empty value.
    const auto variation = Protocol::Decode<CurrencyVariation>("\x4a\x03\x0a\x01x\x52\x00"s);
    ASSERT_TRUE(variation);
    CurrencyVariation expected;
    Protocol::At(*expected.mutable_additional_currency_variation(), "x");
    Protocol::Set(*expected.mutable_user_information(), "", "");
    EXPECT_TRUE(Protocol::Equal(*variation, expected));
}

TEST(MessageMerge, ReplacesSetValuesAndAppendsLists) {
    PurchaseInfo from;
    from.set_sku("new");
    from.mutable_content()->add_items()->set_item_id("second");
    // Makes the cost present but empty, which is enough for the merge to carry it over.
    from.mutable_currency_cost();
    PurchaseInfo into;
    into.set_sku("old");
    into.set_product_id("kept");
    into.mutable_content()->add_items()->set_item_id("first");
    Protocol::Merge(from, into);
    EXPECT_EQ(Protocol::ToText(into),
              R"({"productId":"kept","sku":"new",)"
              R"("content":{"items":[{"itemId":"first"},{"itemId":"second"}]},"currencyCost":{}})");

    CurrencyVariation target;
    CurrencyVariation source;
    Protocol::Set(*target.mutable_user_information(), "Tier", "1");
    Protocol::Set(*target.mutable_user_information(), "RankId", "ace");
    Protocol::Set(*source.mutable_user_information(), "ClanId", "c");
    Protocol::Set(*source.mutable_user_information(), "Tier", "2");
    Protocol::Merge(source, target);
    // "Tier" takes the new value but keeps its place, and the new key goes to the end.
    EXPECT_EQ(Protocol::ToText(target), R"({"userInformation":{"Tier":"2","RankId":"ace","ClanId":"c"}})");
}

TEST(MessageEquality, ComparesMapsByKeyAndNumbersByBits) {
    MissionClaimed a;
    MissionClaimed b;
    Protocol::Set(*a.mutable_rewards(), "soft", 1);
    Protocol::Set(*a.mutable_rewards(), "hard", std::numeric_limits<double>::quiet_NaN());
    // NaN differs from itself as a number, so these maps can be equal only if the bits are
    // compared.
    Protocol::Set(*b.mutable_rewards(), "hard", std::numeric_limits<double>::quiet_NaN());
    EXPECT_FALSE(Protocol::Equal(a, b));
    Protocol::Set(*b.mutable_rewards(), "soft", 1);
    EXPECT_TRUE(Protocol::Equal(a, b));
    // The entries were added in opposite orders, so the hash must not depend on order either.
    EXPECT_EQ(Protocol::Hash(a), Protocol::Hash(b));
    Protocol::Set(*b.mutable_rewards(), "soft", 2);
    EXPECT_FALSE(Protocol::Equal(a, b));

    PurchaseInfo zero;
    PurchaseInfo negativeZero;
    negativeZero.set_sku_reference_price(-0.0);
    // Both messages encode to nothing, yet they differ here: Equal is stricter than a comparison
    // of encoded bytes.
    EXPECT_FALSE(Protocol::Equal(zero, negativeZero));
    EXPECT_FALSE(Protocol::Equal(zero, a));

    PurchaseInfo emptyContent;
    emptyContent.mutable_content();
    EXPECT_FALSE(Protocol::Equal(zero, emptyContent));
    EXPECT_TRUE(Protocol::Equal(emptyContent, *Protocol::Clone(emptyContent)));
}

TEST(MessageJson, WritesDefaultsOnlyForPeers) {
    protos::v1::Order order;
    order.set_id("o\"1");
    // This is 2^53 + 1, which a double can't hold, so 64-bit integers are written as text in JSON.
    order.mutable_content()->add_currencies()->set_amount(9007199254740993);
    EXPECT_EQ(Protocol::ToText(order), R"({"id":"o\"1","content":{"currencies":[{"amount":"9007199254740993"}]}})");
    // ToJson adds default values and empty lists, but a message that isn't present stays out until
    // mutable_metagame_order() creates it.
    EXPECT_EQ(Protocol::ToJson(order),
              R"({"id":"o\"1","productId":"","claimed":false,)"
              R"("content":{"currencies":[{"name":"","amount":"9007199254740993"}],"items":[]}})");
    order.mutable_metagame_order();
    EXPECT_TRUE(Protocol::ToJson(order).ends_with(R"(,"metagameOrder":{}})"));

    protos::login::AuthenticateArgs login;
    login.set_security_token("t");
    login.set_additional_args("\x01\xff"s);
    EXPECT_EQ(Protocol::ToText(login), R"({"security_token":"t","additionalArgs":"Af8="})");
}

TEST(MessageJson, ReadsItsOwnOutput) {
    protos::v1::Product product;
    product.set_id("p");
    product.set_metadata("{\"a\":1}");
    // A float is written with the few digits that identify it as a float. Widened to double first,
    // it would read 0.10000000149.
    product.set_discount_ratio(0.1f);
    product.mutable_availability_start_time()->set_seconds(1700000000);
    EXPECT_NE(Protocol::ToJson(product).find(R"("availabilityStartTime":"2023-11-14T22:13:20Z","discountRatio":0.1})"),
              std::string::npos);

    protos::Rewards rewards;
    Protocol::Set(*rewards.mutable_consumables(), "flare", 0);
    Protocol::Set(*rewards.mutable_consumables(), "armor", -3);
    Protocol::At(*rewards.mutable_aircrafts(), "falcon");
    rewards.add_paint_jobs()->set_id("red");

    // The casts give both pointers one type, which the braced list needs.
    for (const Protocol::Message* message : {(const Protocol::Message*)&product, (const Protocol::Message*)&rewards}) {
        const std::unique_ptr<Protocol::Message> read(message->New());
        EXPECT_TRUE(Protocol::FromJson(Protocol::ToJson(*message), *read));
        EXPECT_EQ(Protocol::Encode(*read), Protocol::Encode(*message));
    }
}

TEST(MessageJson, RefusesUnknownMembersAndInvalidText) {
    protos::v1::Order order;
    order.set_id("kept");
    // The cases are an unknown member after a valid one, a missing brace, an object in place of a
    // text, and no text at all. The id "kept" must survive each of them.
    for (const char* json : {R"({"id":"x","colour":1})", R"({"id":"x")", R"({"id":{}})", ""}) {
        EXPECT_FALSE(Protocol::FromJson(json, order)) << json;
        EXPECT_EQ(Protocol::ToText(order), R"({"id":"kept"})");
    }
}

}  // namespace
