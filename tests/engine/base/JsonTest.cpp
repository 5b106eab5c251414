#include "engine/base/Json.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {
enum class Quality { Common, Rare = 4 };

struct Part {
    std::string name;
    int level = 1;
    void Describe(Fields& fields) { fields("name", name)("level", level); }
};

struct Record {
    int amount = 7;
    double price = 0;
    float factor = 0;
    Quality quality = Quality::Common;
    std::vector<int> tiers{1};
    OrderedMap<std::string, Part> parts;
    std::optional<Part> extra;
    std::unique_ptr<Record> next;
    Vector3 place;
    void Describe(Fields& fields) {
        fields("amount", amount)("price", price)("factor", factor)("quality", quality)("tiers", tiers)("parts", parts)(
            "extra", extra)("next", next)("place", place);
    }
};

std::string ErrorOf(const char* text, JsonOptions options = {}) {
    try {
        FromJson<Record>(text, options);
    } catch (const JsonError& error) {
        return error.what();
    }
    return "";
}
}  // namespace

TEST(Json, ReadsWhatFits) {
    auto record =
        FromJson<Record>(R"({"AMOUNT": "12", "price": "1.5", "quality": "rare", "tiers": [2, 3.0], "unknown": {},
        "parts": {"wings": {"level": 3}, "cockpit": {}}, "extra": null, "next": {"amount": null}, "place": {"y": 2}})");
    EXPECT_EQ(record.amount, 12);
    EXPECT_EQ(record.price, 1.5);
    EXPECT_EQ(record.quality, Quality::Rare);
    EXPECT_EQ(record.tiers, (std::vector<int>{1, 2, 3}));
    EXPECT_EQ(record.parts.begin()->first, "wings");
    EXPECT_EQ(record.parts.at("wings").level, 3);
    EXPECT_EQ(record.parts.at("cockpit").level, 1);
    EXPECT_FALSE(record.extra);
    ASSERT_TRUE(record.next);
    EXPECT_EQ(record.next->amount, 7);
    EXPECT_EQ(record.place, (Vector3{0, 2, 0}));
}

TEST(Json, NamesThePathOfWhatDoesNotFit) {
    EXPECT_EQ(ErrorOf(R"({"amount": 1.5})"), "amount: not a whole number");
    EXPECT_EQ(ErrorOf(R"({"amount": 3000000000})"), "amount: number out of range");
    EXPECT_EQ(ErrorOf(R"({"parts": {"wings": {"level": []}}})"), "parts.wings.level: expected a number");
    EXPECT_EQ(ErrorOf(R"({"amout": 1})", {.strict = true}), "document: unknown member \"amout\"");
    EXPECT_NE(ErrorOf("{"), "");
}

TEST(Json, WritesInDeclaredOrderAndReadsItBack) {
    Record record;
    record.factor = 1.1f;
    record.quality = Quality::Rare;
    record.parts["b"].level = 2;
    record.parts["a"];
    std::string text = ToJsonText(record, {.omitNull = true, .enumNames = true});
    EXPECT_EQ(text, R"({"amount":7,"price":0.0,"factor":1.1,"quality":"Rare","tiers":[1],)"
                    R"("parts":{"b":{"name":"","level":2},"a":{"name":"","level":1}},"place":[0.0,0.0,0.0]})");
    EXPECT_EQ(FromJson<Record>(text).factor, 1.1f);
}
