/*
 * Converts between JSON text and C++ objects whose Describe method lists their fields by name. The
 * same description serves reading, writing and copying, so a new field needs just one more entry
 * there. FromJson starts from a default object and ReadJson fills an existing one, and members
 * missing from the text keep their value. Wrong values raise a JsonError that begins with the path
 * to them.
 */
#include "engine/base/Json.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {
// Rare is 4 rather than 1, so a mix-up of an enumerator's value and its position would show.
enum class Quality { Common, Rare = 4 };

struct Part {
    std::string name;
    int level = 1;
    void Describe(Fields& fields) { fields("name", name)("level", level); }
};

// Has a field of each kind the tests convert. Some defaults aren't zero or empty, so that a kept
// default can be told from a value that was read.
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

// Gives the message of the error, or an empty string if the text could be read.
std::string ErrorOf(const char* text, JsonOptions options = {}) {
    try {
        FromJson<Record>(text, options);
    } catch (const JsonError& error) {
        return error.what();
    }
    return "";
}
}  // namespace

TEST(Json, ConvertsCompatibleValues) {
    // Names match regardless of case, numbers may be quoted, and 3.0 passes as a whole number.
    // Unknown members are skipped unless the options are strict.
    auto record =
        FromJson<Record>(R"({"AMOUNT": "12", "price": "1.5", "quality": "rare", "tiers": [2, 3.0], "unknown": {},
        "parts": {"wings": {"level": 3}, "cockpit": {}}, "extra": null, "next": {"amount": null}, "place": {"y": 2}})");
    EXPECT_EQ(record.amount, 12);
    EXPECT_EQ(record.price, 1.5);
    EXPECT_EQ(record.quality, Quality::Rare);
    // Items are appended to those already there: the default 1 stays in front of 2 and 3.
    EXPECT_EQ(record.tiers, (std::vector<int>{1, 2, 3}));
    // The map keeps the order of the text. Sorted keys would put cockpit first.
    EXPECT_EQ(record.parts.begin()->first, "wings");
    EXPECT_EQ(record.parts.at("wings").level, 3);
    EXPECT_EQ(record.parts.at("cockpit").level, 1);
    EXPECT_FALSE(record.extra);
    ASSERT_TRUE(record.next);
    // A null leaves a plain number at its default, whereas it leaves an optional empty.
    EXPECT_EQ(record.next->amount, 7);
    EXPECT_EQ(record.place, (Vector3{0, 2, 0}));
}

TEST(Json, ErrorsNameThePathOfAWrongValue) {
    EXPECT_EQ(ErrorOf(R"({"amount": 1.5})"), "amount: not a whole number");
    EXPECT_EQ(ErrorOf(R"({"amount": 3000000000})"), "amount: number out of range");
    EXPECT_EQ(ErrorOf(R"({"parts": {"wings": {"level": []}}})"), "parts.wings.level: expected a number");
    EXPECT_EQ(ErrorOf(R"({"quality": "Rar"})"), "quality: \"Rar\" is unknown. There are Common, Rare");
    // An unknown member is reported at the object containing it, and the outermost object is
    // called "document".
    EXPECT_EQ(ErrorOf(R"({"amout": 1})", {.strict = true}), "document: unknown member \"amout\"");
    EXPECT_NE(ErrorOf("{"), "");

    // Callers that ignore the error go on with the default.
    Record record;
    record.quality = Quality::Rare;
    EXPECT_THROW(ReadJson(R"({"quality": "Legendary"})", record), JsonError);
    // The failed conversion must not have touched the field.
    EXPECT_EQ(record.quality, Quality::Rare);
}

TEST(Json, WritesInDeclaredOrderAndReadsItBack) {
    Record record;
    record.factor = 1.1f;
    record.quality = Quality::Rare;
    // "b" is added before "a", so the expected text shows that insertion order is kept.
    record.parts["b"].level = 2;
    record.parts["a"];
    std::string text = ToJsonText(record, {.omitNull = true, .enumNames = true});
    // The empty extra and next are left out by omitNull. The float is written as 1.1, with no more
    // digits than a float needs, though as a double it would be 1.10000002384.
    EXPECT_EQ(text, R"({"amount":7,"price":0.0,"factor":1.1,"quality":"Rare","tiers":[1],)"
                    R"("parts":{"b":{"name":"","level":2},"a":{"name":"","level":1}},"place":[0.0,0.0,0.0]})");
    EXPECT_EQ(FromJson<Record>(text).factor, 1.1f);
}

TEST(Json, ReadsListsAndSetsOfAnyType) {
    // A null in place of an inner list gives an empty list.
    EXPECT_EQ((FromJson<std::vector<std::vector<int>>>("[[1, 2], [], null]")),
              (std::vector<std::vector<int>>{{1, 2}, {}, {}}));
    EXPECT_EQ(FromJson<std::vector<bool>>("[true, 0, \"true\"]"), (std::vector<bool>{true, false, true}));
    EXPECT_EQ((FromJson<std::set<std::string>>("[\"b\", \"a\", \"b\"]")), (std::set<std::string>{"a", "b"}));
    // JSON keys are text, so "7" has to be converted to the key type int.
    EXPECT_EQ((FromJson<std::map<int, Quality>>("{\"7\": 4}")), (std::map<int, Quality>{{7, Quality::Rare}}));
    EXPECT_EQ(ToJsonText(std::vector<bool>{true, false}), "[true,false]");
    EXPECT_EQ(ToJsonText(std::set<int>{2, 1}), "[1,2]");
    try {
        FromJson<std::vector<Part>>(R"([{}, {"level": 1.5}])");
        ADD_FAILURE();
    } catch (const JsonError& error) {
        // List items appear in the path by their index, counted from zero.
        EXPECT_STREQ(error.what(), "1.level: not a whole number");
    }
}

TEST(Json, UsesTheLastOfRepeatedMembers) {
    // The last value wins but stays at the place of the first, so "a" comes before "b".
    EXPECT_EQ(JsonText(ParseJson(R"({"a": 1, "b": {"x": [1]}, "a": {"c": 3}})")), R"({"a":{"c":3},"b":{"x":[1]}})");
    std::string text = "{";
    // 50 members share 40 names: k0 is written with 0 and again with 40, while k39 occurs once,
    // with 39.
    for (int i = 0; i < 50; ++i) text += "\"k" + std::to_string(i % 40) + "\":" + std::to_string(i) + ",";
    // Overwrites the last comma, which would make the document invalid.
    text.back() = '}';
    Json document = ParseJson(text);
    EXPECT_EQ(document.size(), 40u);
    EXPECT_EQ(document.begin().key(), "k0");
    EXPECT_EQ(document["k0"], 40);
    EXPECT_EQ(document["k39"], 39);
}

TEST(Json, RefusesInvalidDocuments) {
    for (std::string text : {"", "{} x", "[1,]", "{\"a\"}", "NaN", "\"\xFF\""}) {
        EXPECT_THROW(ParseJson(text), JsonError) << text;
    }
    // 500 levels are still accepted. The size is 1 because the outermost array holds a single
    // array.
    EXPECT_EQ(ParseJson(std::string(500, '[') + std::string(500, ']')).size(), 1u);
    EXPECT_THROW(ParseJson(std::string(100'000, '[')), JsonError) << "deeper nesting would overflow the stack";
}

TEST(Json, WritesMemberNamesInSnakeCase) {
    struct {
        int AircraftId = 0, userID = 0;
        void Describe(Fields& fields) { fields("AircraftId", AircraftId)("userID", userID); }
    } names;
    JsonOptions snake{.naming = JsonNaming::SnakeCase};
    // Each capital letter starts a new word, so userID becomes user_i_d. The naming applies to
    // reading as well as writing.
    ReadJson(R"({"user_i_d": 2, "aircraft_id": 1})", names, snake);
    EXPECT_EQ(ToJsonText(names, snake), R"({"aircraft_id":1,"user_i_d":2})");
}

TEST(Json, CopiesDescribedFields) {
    std::vector<Record> from(2), to(3);
    from[1].parts["wings"].level = 5;
    from[1].extra.emplace().name = "flap";
    from[1].next = std::make_unique<Record>();
    // The copy goes through untyped pointers, so both must point to the type named here. The
    // target shrinks from three records to two.
    TypeOf<std::vector<Record>>().copy(&to, &from);
    ASSERT_EQ(to.size(), 2u);
    EXPECT_EQ(to[1].parts.at("wings").level, 5);
    EXPECT_EQ(to[1].extra->name, "flap");
    EXPECT_FALSE(to[1].next) << "a unique_ptr isn't copied";
}
