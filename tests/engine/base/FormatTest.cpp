/*
 * Turns values into text through FormatValue and reads numbers back with ParseNumber and
 * ParseInteger. The first test runs a table of standard and custom forms without naming a culture,
 * and a later one passes cultures explicitly. Format and FormatList fill numbered placeholders
 * using the same forms. Malformed input doesn't throw here: a bad placeholder stays in the text,
 * and a failed parse gives an empty result.
 */
#include "engine/base/Format.h"

#include <gtest/gtest.h>

using namespace Engine;

// Halves round away from zero, so -1234.5 becomes -1,235, and a result that rounds to zero loses
// its minus sign. D pads the digits without counting the sign: -7 becomes -07. An empty form
// shortens a double to 15 significant digits and a float to 7, while R keeps what is needed to
// read the same value back.
TEST(Format, FormatsNumbers) {
    struct {
        FormatValue value;
        const char* form;
        const char* text;
    } cases[] = {
        {1234567, "N0", "1,234,567"},
        {-1234.5, "N0", "-1,235"},
        {999, "N0", "999"},
        {1234.5, "N", "1,234.50"},
        {0.125, "N2", "0.13"},
        // Rounds the decimal number as written, not the nearest double, which is slightly smaller.
        {2.675, "F2", "2.68"},
        {-0.004, "F2", "0.00"},
        {9.995f, "F2", "10.00"},
        {16777216.0f, "F0", "16777216"},
        {7, "D2", "07"},
        {-7, "D2", "-07"},
        {12345, "D04", "12345"},
        {4.99, "C2", "¤4.99"},
        {-4.99, "C2", "(¤4.99)"},
        {0.1234, "P", "12.34 %"},
        {0, "P0", "0 %"},
        {255, "X", "FF"},
        {-1, "x8", "ffffffff"},
        {2.5, "0.00", "2.50"},
        {2.5, "#.##", "2.5"},
        {2.0, "#.##", "2"},
        {0.5, "#.##", ".5"},
        {12.0, "#0.##", "12"},
        {0.0, "#0.##", "0"},
        {5, "#####00", "05"},
        {1234567, "#####00", "1234567"},
        {2.57, "0.#", "2.6"},
        {1234567.891, "#,##0.0", "1,234,567.9"},
        {0.256, "0.#%", "25.6%"},
        {-3, "0 'm';(0);none", "(3)"},
        {0, "0 'm';(0);none", "none"},
        {0.1 + 0.2, "", "0.3"},
        {0.1 + 0.2, "R", "0.30000000000000004"},
        {16.666666f, "", "16.66667"},
        {1e15, "", "1E+15"},
        {100000000000000.0, "", "100000000000000"},
        {0.0001, "R", "0.0001"},
        {0.5, "G99", "0.5"},
        {1.5e-5, "R", "1.5E-05"},
        {INT64_MIN, "", "-9223372036854775808"},
        {UINT64_MAX, "N0", "18,446,744,073,709,551,615"},
        {std::numeric_limits<double>::infinity(), "N0", "Infinity"},
        {true, "N0", "True"},
    };
    for (auto& one : cases) {
        EXPECT_EQ(one.value.ToString(one.form), one.text) << one.form;
    }
}

TEST(Format, FillsPlaceholdersAndKeepsInvalidOnes) {
    EXPECT_EQ(Format("{0}/{1} MB", 3, 12.5f), "3/12.5 MB");
    // Widths count characters, not bytes: "né" takes three bytes but still gets three spaces to
    // fill five places. A negative width pads on the right.
    EXPECT_EQ(Format("<{0,5}|{0,-5}|{1,3:N0}>", "né", 1.6), "<   né|né   |  2>");
    EXPECT_EQ(Format("{{0}} {0:D2}:{1:D2}", 7, 5), "{0} 07:05");
    // The escaped colon belongs to the form and is written as it is.
    EXPECT_EQ(Format("{0:hh\\:mm}", TimeSpan(0, 3, 4, 5)), "03:04");

    // With a single argument, {1} has nothing to refer to and stays, while {0} beside it is still
    // filled.
    struct {
        const char* format;
        const char* text;
    } broken[] = {{"{0} {1}", "x {1}"},
                  {"a { b", "a { b"},
                  {"a } b", "a } b"},
                  {"{name} {0}", "{name} x"},
                  {"{-1}", "{-1}"},
                  {"{", "{"},
                  {"{0", "{0"},
                  {"{99999999999}", "{99999999999}"},
                  {"{0,-2000000000}", "{0,-2000000000}"}};
    for (auto& one : broken) {
        std::string problem;
        FormatValue argument = "x";
        EXPECT_EQ(FormatList(one.format, {&argument, 1}, NumberCulture::Invariant(), &problem), one.text);
        EXPECT_NE(problem, "") << one.format;
    }
}

TEST(Format, FormatsByTheRulesOfOtherCultures) {
    FormatValue price = 1234.5, share = 0.256;
    EXPECT_EQ(price.ToString("C2", NumberCulture::Of("en")), "$1,234.50");
    // A no-break space keeps the amount and the euro sign on one line.
    EXPECT_EQ(price.ToString("C2", NumberCulture::Of("de-DE")), "1.234,50\u00A0€");
    EXPECT_EQ(share.ToString("P", NumberCulture::Of("en")), "25.60%");
    EXPECT_EQ(share.ToString("P1", NumberCulture::Of("tr")), "%25,6");
    EXPECT_EQ(price.ToString("N1", NumberCulture::Of("ar")), "1,234.5");
}

TEST(Format, ParsesNumbers) {
    // Outer white space and group commas are skipped before the exponent applies: -1234.5 times 10
    // is -12345.
    EXPECT_EQ(ParseNumber(" -1,234.5e1\n"), -12345);
    EXPECT_EQ(ParseNumber("+.5"), 0.5);
    EXPECT_EQ(ParseNumber("1e-3"), 0.001);
    for (auto text : {"", "-", "1.2.3", "12px", "nan", "inf", "1 2", "+-1", "0x10"})
        EXPECT_FALSE(ParseNumber(text)) << text;
    EXPECT_EQ(ParseInteger(" +42 "), 42);
    // The smallest value has no positive counterpart, so reading the digits first and negating
    // afterwards would overflow.
    EXPECT_EQ(ParseInteger<int64_t>("-9223372036854775808"), INT64_MIN);
    // 2147483648 is one more than an int holds. Unlike ParseNumber, ParseInteger refuses group
    // commas.
    for (auto text : {"", "2147483648", "1.0", "1,000", "--1"}) EXPECT_FALSE(ParseInteger(text)) << text;
}
