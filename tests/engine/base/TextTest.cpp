/*
 * Covers text functions that work on UTF-8 strings, and the regular expressions of Expression.
 * Case and sorting depend on a culture name, which may be left out. Searches return byte
 * positions, whereas the Utf16 functions count in UTF-16 units, so the two kinds of index must not
 * be mixed.
 */
#include "engine/base/Text.h"

#include <gmock/gmock.h>

#include "engine/base/Expression.h"

using namespace Engine;
using testing::ElementsAre;

TEST(Text, ChangesCaseByTheRulesOfACulture) {
    EXPECT_EQ(ToUpper("missile füße"), "MISSILE FÜSSE");
    // Turkish has two letters i, with and without a dot, and each keeps its dot or lack of one
    // when the case changes.
    EXPECT_EQ(ToUpper("diamond", "tr"), "DİAMOND");
    EXPECT_EQ(ToLower("ISI", "tr-TR"), "ısı");
    EXPECT_EQ(ToLower("ÉCLAIR I"), "éclair i");
    // A hyphen starts a new word but an apostrophe doesn't.
    EXPECT_EQ(ToTitle("BATTLE PASS: don't time-skip"), "Battle Pass: Don't Time-Skip");
    EXPECT_EQ(ToTitle("izmir ışık", "tr"), "İzmir Işık");
    EXPECT_EQ(FirstToUpper("éAb c"), "ÉAb c");
    EXPECT_EQ(FirstToUpper(""), "");
}

TEST(Text, ComparesIgnoringCase) {
    EXPECT_TRUE(EqualIgnoringCase("Straße ÄÖ", "sTRAßE äö"));
    EXPECT_FALSE(EqualIgnoringCase("all", "al"));
    EXPECT_FALSE(EqualIgnoringCase("al", "all"));
    EXPECT_TRUE(CompareIgnoringCase("alpha", "Beta") < 0);
    EXPECT_TRUE(CompareIgnoringCase("ab", "A") > 0);
    EXPECT_TRUE(StartsWithIgnoringCase("Image/png", "IMAGE"));
    EXPECT_FALSE(StartsWithIgnoringCase("im", "image"));
    // Ä and Ö take two bytes each, and with the space the match begins at byte 5.
    EXPECT_EQ(FindIgnoringCase("ÄÖ Clan War", "clan"), 5u);
    EXPECT_EQ(FindIgnoringCase("clan clan", "CLAN", 1), 5u);
    EXPECT_EQ(FindIgnoringCase("clan", "war"), std::string::npos);
}

TEST(Text, SortsAlphabeticallyNotByCodePoint) {
    EXPECT_TRUE(CompareText("éclair", "flare") < 0);
    EXPECT_TRUE(CompareText("a", "B") < 0);
    // Case decides only between otherwise equal texts, lower case first. The last argument below
    // turns that off.
    EXPECT_TRUE(CompareText("a", "A") < 0);
    EXPECT_TRUE(CompareText("a", "A", "", true) == 0);
    EXPECT_TRUE(CompareText("ä", "z", "de") < 0);
    // Swedish sorts ä as a letter of its own after z, German beside a.
    EXPECT_TRUE(CompareText("ä", "z", "sv") > 0);
}

TEST(Text, CountsAndCutsInUtf16Units) {
    // The first three characters take one unit each and the emoji two.
    EXPECT_EQ(Utf16Length("aß€😀"), 5u);
    EXPECT_EQ(Utf16Substring("aß€😀b", 1, 2), "ß€");
    // A cut through the middle of the emoji drops it whole, as half of it would not be valid text.
    // The next line does the same at the start.
    EXPECT_EQ(Utf16Substring("a😀b", 0, 2), "a");
    EXPECT_EQ(Utf16Substring("a😀b", 2), "b");
    EXPECT_EQ(Utf16Substring("abc", 1, 100), "bc");
    EXPECT_EQ(Utf16Substring("abc", 5, 1), "");
}

TEST(Text, ReplacesInvalidUtf8) {
    EXPECT_EQ(ValidUtf8("gr\xFC\xDF"), "gr\uFFFD\uFFFD");
    // The beginning of a cut-off character is replaced once as a whole, not once for each of its
    // three bytes.
    EXPECT_EQ(ValidUtf8("ok \xF0\x9F\x98"), "ok \uFFFD");
    EXPECT_EQ(ValidUtf8("\uFFFD€\xC0\x80"), "\uFFFD€\uFFFD\uFFFD");
}

TEST(Text, SplitsJoinsAndTrims) {
    EXPECT_THAT(Split("a;;b;", ";"), ElementsAre("a", "", "b", ""));
    EXPECT_THAT(Split("a;;b;", ";", false), ElementsAre("a", "b"));
    // Splitting an empty text gives one empty part, not an empty list.
    EXPECT_THAT(Split("", ";"), ElementsAre(""));
    EXPECT_EQ(Join(std::vector{"a", "b", "c"}, ", "), "a, b, c");
    EXPECT_EQ(Replace("aXXbXX", "XX", "-"), "a-b-");
    EXPECT_EQ(Trim("\t \u00A0name \n"), "name");
    EXPECT_EQ(Trim("  "), "");
    EXPECT_EQ(Trim("/a/b//", "/"), "a/b");
}

TEST(Expression, FindsGroupsAndReplaces) {
    Expression link("\\?team=(?<team>[\\w\\d]+)(&x=(\\d))?");
    auto match = link.Find("qv://join?team=Ünal7");
    ASSERT_TRUE(match);
    EXPECT_EQ(match->Group("team"), "Ünal7");
    // Groups are numbered by their opening bracket, named ones included, so 3 is the digit. It
    // took no part in the match and is therefore empty, just like an unknown name.
    EXPECT_EQ(match->Group(3), "");
    EXPECT_EQ(match->Group("nobody"), "");
    EXPECT_EQ(match->Begin(), 9u);

    EXPECT_TRUE(Expression("^ZH-hans", Expression::IgnoreCase).Fits("zh-Hans-CN"));
    EXPECT_FALSE(Expression("^zh-Hans(?!(-TW)|(-HK)|(-MO))").Fits("zh-Hans-HK"));
    EXPECT_EQ(Expression("[^\\p{L}\\p{N}\\s_#\\.-]").Replace("Ägypten-1 <b>!", ""), "Ägypten-1 b");
    // A $ that isn't followed by a group stays as text.
    EXPECT_EQ(Expression("(\\w+) (?<b>\\w+)").Replace("one two, three four", "${b} $1$"), "two one$, four three$");
    // x* also matches nothing: before a, after the x it has just matched, and at the end.
    EXPECT_EQ(Expression("x*").Replace("axb", "-"), "-a--b-");
    EXPECT_EQ(Expression("b").FindAll("abcb").size(), 2u);
    // The search starts at 2, but the position still counts from the beginning of the text.
    EXPECT_EQ(Expression("b").Find("abcb", 2)->Begin(), 3u);
}

TEST(Expression, TreatsBracesWithoutACountAsText) {
    // The lazy part may be empty, so {} is filled as well.
    EXPECT_EQ(Expression("(?<={).*?(?=})").Replace("Player {id} {}", "0"), "Player {0} {0}");
    EXPECT_TRUE(Expression("^a{2}{b,}[{[}]\\p{L}$").Fits("aa{b,}[x"));
    EXPECT_TRUE(Expression("^@media[^\\{\\}]*\\{$").Fits("@media print {"));
}

TEST(Expression, HandlesInvalidAndExtremelySlowPatterns) {
    testing::internal::CaptureStderr();
    Expression broken("(a");
    EXPECT_NE(broken.Error(), "");
    // An invalid pattern doesn't throw. It matches nothing, and Replace returns the text
    // unchanged.
    EXPECT_FALSE(broken.Fits("(a"));
    EXPECT_EQ(broken.Replace("(a", "x"), "(a");
    // 200 letters can be split into ones and twos in an astronomical number of ways, and the final
    // b makes all of them fail. The search is abandoned, counts as no match and leaves a message
    // on standard error.
    EXPECT_FALSE(Expression("^(a|aa)+$").Fits(std::string(200, 'a') + "b"));
    EXPECT_NE(testing::internal::GetCapturedStderr().find("Gave up"), std::string::npos);
}
