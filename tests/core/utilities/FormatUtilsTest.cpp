/*
 * Checks the texts shown to players: numbers, ranges, times, rewards, tags and units. Most tests
 * compare the result of one call with a literal. Without a localization manager the texts come out
 * in English; a test that needs another language selects it first, and from then on separators,
 * unit names and reading direction follow it.
 */
#include "core/utilities/FormatUtils.h"

#include <gtest/gtest.h>

#include "core/utilities/ColorUtils.h"
#include "core/utilities/TextUtils.h"
#include "core/utilities/UnitConverter.h"
#include "data/economy/Reward.h"
#include "engine/world/World.h"
#include "libs/localization/LocalizationManager.h"

using namespace Stratolance;
using namespace Stratolance::FormatUtils;
using Engine::TimeSpan;

namespace {

struct FormatUtilsTest : testing::Test {
    Engine::World world;
    // Creates the manager on first use only, so a test can check the behaviour without one and
    // switch languages afterwards.
    void Speak(const char* language) {
        if (!LocalizationManager::Instance()) Engine::Entity::Create("texts").Add<LocalizationManager>();
        LocalizationManager::Instance()->SetSelectedLanguage(language);
    }
};

}  // namespace

TEST_F(FormatUtilsTest, WritesNumbers) {
    struct Case {
        std::string text;
        const char* expected;
    };
    // Halves round away from zero: 2.5 gives 3 and 12.5 percent gives 13. The unit is chosen
    // before rounding, so 999,999 becomes 1,000k and not 1M, and beyond T there is no larger unit.
    // The third argument drops zero decimals, the fourth cuts off instead of rounding. 1150 guards
    // that cut: 1.15 * 100 is slightly below 115 in binary, and plain truncation would give 1.14k.
    // Negative numbers are not shortened.
    for (const Case& c : {
             Case{FormatInteger(1234567), "1,234,567"},
             Case{FormatInteger(2.5), "3"},
             Case{FormatDecimal(2.5, 2), "2.5"},
             Case{FormatDecimal(2.0, 0), "2"},
             Case{FormatDecimal(2.57f, 1), "2.6"},
             Case{FormatPowerOfThousandIntegerShort(0), "0"},
             Case{FormatPowerOfThousandIntegerShort(0, 2), "0"},
             Case{FormatPowerOfThousandIntegerShort(999), "999"},
             Case{FormatPowerOfThousandIntegerShort(1600), "2k"},
             Case{FormatPowerOfThousandIntegerShort(999'999), "1,000k"},
             Case{FormatPowerOfThousandIntegerShort(1'000'000'000'000'000), "1,000T"},
             Case{FormatPowerOfThousandIntegerShort(1999, 2), "2.00k"},
             Case{FormatPowerOfThousandIntegerShort(1999, 2, false, true), "1.99k"},
             Case{FormatPowerOfThousandIntegerShort(1150, 2, false, true), "1.15k"},
             Case{FormatPowerOfThousandIntegerShort(2000, 1, true), "2k"},
             Case{FormatPowerOfThousandIntegerShort(-4500, 1, true), "-4500"},
             Case{DecimalToPercentage(0.125), "13"},
             Case{DecimalToPercentage(0.30000001), "30"},
             Case{DecimalToRoman(0), ""},
             Case{DecimalToRoman(14), "XIV"},
             Case{GetIapPrice(5), "$4.99"},
         }) {
        EXPECT_EQ(c.text, c.expected);
    }
}

TEST_F(FormatUtilsTest, SeparatesDigitsAsTheSelectedLanguageDoes) {
    Speak("de");
    EXPECT_EQ(FormatInteger(1234567), "1.234.567");
    EXPECT_EQ(FormatDecimal(2.5, 2), "2,5");
    EXPECT_EQ(FormatPowerOfThousandIntegerShort(1600, 1), "1,6k");
    // Store prices keep their dollar format in a language that writes a decimal comma.
    EXPECT_EQ(GetIapPrice(5), "$4.99");
    Speak("ar");
    // Arabic texts keep Western digits and the comma between thousands.
    EXPECT_EQ(FormatInteger(1234567), "1,234,567");
}

TEST_F(FormatUtilsTest, RangesRunInReadingDirection) {
    EXPECT_EQ(FormatRange("1k", "2k"), "1k - 2k");
    Speak("ar");
    // U+200F is the invisible right-to-left mark. Each end of the range gets its own.
    EXPECT_EQ(FormatRange("1k", "2k"), "\u200F1k - \u200F2k") << "the second mark is for the letter before it";
}

TEST_F(FormatUtilsTest, WritesTimesInTheSelectedLanguage) {
    // One day, 2 hours, 5 minutes and 7 seconds. The variants differ in how many units they show,
    // from one up to four.
    TimeSpan time(1, 2, 5, 7);
    EXPECT_EQ(TimeSpanShortest(time), "1 day");
    EXPECT_EQ(TimeSpanShort(time), "1 day 2 hours");
    EXPECT_EQ(TimeSpanLong(time), "1 day 2 hours 5 minutes");
    EXPECT_EQ(TimeSpanLongest(TimeSpan(9, 2, 5, 7)), "9 days 2 hours 5 minutes 7 seconds");
    // Days are folded into the hours, 24 + 2 = 26, because this form has no place for them.
    EXPECT_EQ(TimeSpanNumeric(time), "26:05:07");
    EXPECT_EQ(TimeSpanNumeric(TimeSpan::FromDays(5)), "120:00:00");
    EXPECT_EQ(MatchDurationInSecondsToMinutesAndSecondsString(605), "10:05");
    EXPECT_EQ(AddSecondsAbbreviation(1.5), "1.5 seconds");
    EXPECT_EQ(GetAbbreviatedOrdinal(2), "2nd");
    EXPECT_EQ(FormatInline({"a", "b"}), "a and b");
    Speak("de");
    EXPECT_EQ(TimeSpanShort(time), "1 Tag 2 Stunden");
    EXPECT_EQ(AddMinutesAbbreviation(1.5), "1,5 Minuten");
    EXPECT_EQ(FormatInline({"a", "b"}), "a und b");
}

TEST_F(FormatUtilsTest, ConvertsToLocalTimeWithDaylightSaving) {
    auto setZone = [](const char* zone) {
        // The C library takes over a changed TZ variable only after tzset.
        zone ? ::setenv("TZ", zone, 1) : ::unsetenv("TZ");
        ::tzset();
    };
    // In this POSIX notation the sign is reversed: CET-1 is one hour ahead of UTC, and summer time
    // is two. Noon UTC is therefore 13 in January and 14 in July.
    setZone("CET-1CEST,M3.5.0,M10.5.0/3");
    Engine::DateTime winter(2026, 1, 15, 12, 0, 0), summer(2026, 7, 15, 12, 0, 0);
    EXPECT_EQ(UnixToDateTime(winter.ToUnixSeconds(), true).ToString("HH"), "13");
    EXPECT_EQ(UnixToDateTime(summer.ToUnixSeconds(), true).ToString("HH"), "14");
    EXPECT_EQ(UnixToDateTime(summer.ToUnixSeconds()), summer);
    // The variable belongs to the whole process, so it must not stay set for the tests that
    // follow.
    setZone(nullptr);
}

TEST_F(FormatUtilsTest, ListsRewardsInOneLine) {
    Reward reward;
    EXPECT_EQ(ParseRewardsString(reward), "");
    // Consumables and paint jobs are added up as items: 1200 + 1 + 1 = 1,202.
    reward.consumables = {{"flare", 1200}, {"chaff", 1}};
    reward.paintJobs.emplace_back();
    // Shards of different rarities are summed behind one icon, 3 + 4 = 7. The other 7 in the
    // expected text is the score passed as the second argument.
    reward.currency = {.hard = 5, .soft = 1000, .newCurrencies = {{"rare_shard", 3}, {"epic_shard", 4}}};
    EXPECT_EQ(ParseRewardsString(reward, 7),
              "items x1,202 <sprite name=\"icon-hard\"> 5 <sprite name=\"icon-soft\"> 1,000 "
              "<sprite name=\"shard_generic_rare\"> 7 <sprite name=\"icon-score\"> 7");
    Speak("ar");
    EXPECT_EQ(ParseRewardsString({}, 7), "\u200F<sprite name=\"icon-score\"> 7") << "it has no letters";
}

TEST_F(FormatUtilsTest, WritesTags) {
    EXPECT_EQ(TextUtils::GetIconMesh("icon-hard", true), "<sprite name=\"icon-hard\" tint=1>");
    EXPECT_EQ(TextUtils::GetIconMeshWithColor("x", Engine::Color::Rgb(0xFFF6A7)), "<sprite name=\"x\" color=#FFF6A7>");
    EXPECT_EQ(TextUtils::SetColor("a", "ff0000"), TextUtils::SetColor("a", "#ff0000"));
    // The calls nest from the inside out, and a spacing of 2 is written as -2px.
    EXPECT_EQ(TextUtils::SetCharSpacing(TextUtils::SetSize("a", 20), 2), "<cspace=-2px><size=20>a</size></cspace>");
    EXPECT_EQ(ColorUtils::ToColor("fff"), Engine::Color::White);
    EXPECT_EQ(ColorUtils::ToColor("#FFF6A7"), Engine::Color::Rgb(0xFFF6A7));
    // Text that is no hexadecimal colour yields magenta, which stands out on the screen.
    EXPECT_EQ(ColorUtils::ToColor("sky"), (Engine::Color{1, 0, 1, 1}));
}

TEST(UnitConverter, ConvertsUnitsForTextsAndSliders) {
    // The last argument converts a value to a slider position, here one step for each 100 units.
    UnitConverter feet("{0:F0} ft", 3.28084f, 0.01f);
    EXPECT_EQ(feet.FormatUnit(feet.ConvertUnit(100)), "328 ft");
    // Halves go to the even neighbour: 2.5 becomes 2 and 3.5 becomes 4. The way back divides by
    // the step, 4 / 0.01 = 400, so 350 does not survive the round trip.
    EXPECT_EQ(feet.UnitToIndex(250), 2);
    EXPECT_EQ(feet.UnitToIndex(350), 4);
    EXPECT_FLOAT_EQ(feet.IndexToUnit(4), 400);
}
