/*
 * Checks how style sheets and single declarations become CssData blocks, and how lengths and
 * colours become numbers. Blocks and Declarations turn parsed blocks back into text, so that a
 * test can compare selectors, order and values in one string. Where the adapter is null, the
 * parser has nobody to ask about colour names; tests that need a known name pass Adapter. The
 * tests share no state.
 */
#include <gtest/gtest.h>

#include <fmt/format.h>

#include "libs/html/adapters/RAdapter.h"
#include "libs/html/container/StylesheetLoadHandler.h"
#include "libs/html/css/CssDefaults.h"
#include "libs/html/parsing/CssParser.h"

namespace Html {
namespace {

/// An adapter that knows one colour.
class Adapter final : public RAdapter {
public:
    Adapter() : RAdapter({1080, 2340}) {}

protected:
    RColor GetColorInt(std::string_view name) const override {
        return name == "red" ? RColor::FromArgb(255, 0, 0) : RColor();
    }
};

/// Returns the blocks of a key as text, such as "div>ul{color:#fff}", with the nearest ancestor first.
std::string Blocks(const CssData& data, std::string_view key, std::string_view media = "all") {
    std::string text;
    // A key can have several blocks, such as p with and without the ancestor div, so the expected
    // strings also fix the order in which GetCssBlock returns them.
    for (const auto& block : data.GetCssBlock(key, media)) {
        for (const auto& item : block->Selectors()) text += item.key + (item.directParent ? ">" : " ");
        text += block->Hover() ? ":hover{" : "{";
        for (const auto& [name, value] : block->Properties()) text += name + ":" + value + ";";
        text += "}";
    }
    return text;
}

// Parses a declaration list and returns what survives as "name:value;" pairs. The block is used
// without a null check, so ParseCssBlock must return one even if it drops every declaration; the
// cases that expect "" depend on this.
std::string Declarations(std::string_view declarations, RAdapter* adapter = nullptr) {
    CssParser parser(adapter, {1080, 2340});
    auto block = parser.ParseCssBlock("p", declarations);
    std::string text;
    for (const auto& [name, value] : block->Properties()) {
        text += name + ":" + value + ";";
    }
    return text;
}

TEST(CssParserTest, ReadsDeclarations) {
    // Later valid values replace earlier ones, even one marked !important, while an invalid value
    // leaves the earlier one alone: width stays 100% after "wide", and height stays auto after a
    // 12 without a unit. Addresses in url() keep their case, and a semicolon inside url() does not
    // end the declaration. Shorthands are split: margin 1px 2px 3px gives top 1px, both sides 2px
    // and bottom 3px, but five values void the declaration. Of a font list, the first family is
    // kept.
    const std::pair<const char*, const char*> cases[] = {
        {"MARGIN-TOP : 2PX", "margin-top:2px;"},
        {"color: #F00 !important; color: red; color: rgb(1, 2, 3)", "color:rgb(1, 2, 3);"},
        {"width: 100%; width: wide; height: AUTO; height: 12", "width:100%;height:auto;"},
        {"background-image: url('Img/A.PNG') ; content: none", "background-image:Img/A.PNG;content:none;"},
        {"background-image: url(data:image/png;base64,AB==); left: 0",
         "background-image:data:image/png;base64,AB==;left:0;"},
        {"margin: 1px 2px 3px", "margin-left:2px;margin-top:1px;margin-right:2px;margin-bottom:3px;"},
        {"margin: 1px 2px 3px 4px 5px; nonsense; :; a:", ""},
        {"border-top: 2px dashed rgb(1, 2, 3)",
         "border-top-width:2px;border-top-style:dashed;border-top-color:rgb(1, 2, 3);"},
        {"font: italic bold 12px/30px Georgia, serif",
         "font-family:georgia;font-style:italic;font-weight:bold;font-size:12px;line-height:30px;"},
        {"font: 12px/1.5em 'Two Words'", "font-family:two words;font-size:12px;line-height:1.5em;"},
        {"font: bold 12px/1.5 Arial", ""},
        {"font: 800 1.5em system-ui, -apple-system, 'Segment Interface', 'Rounded Sans', 'Wide Sans', 'Narrow Sans', "
         "'Condensed Sans', 'Display Sans', 'Text Sans', 'Caption Sans', 'Poster Sans', 'Signal Sans', 'Nordic Sans', "
         "'Old Sans', 'New Sans', 'Plain Sans', 'Price Sans', 'Picture Letters', 'Colour Letters', sans-serif",
         "font-family:system-ui;font-weight:800;font-size:1.5em;"},
        {"font: 12px/ Georgia", ""},
        {"font: bold", ""},
        {"font-family: 'Price Font', serif; font-family: ','", "font-family:price font;"},
        {"text-shadow: 1px 2px #000", "text-shadow-top-x:1px;text-shadow-top-y:2px;text-shadow-top-color:#000;"},
        {"text-shadow: none", ""},
    };
    for (auto [css, expected] : cases) EXPECT_EQ(Declarations(css), expected) << css;
    Adapter adapter;
    // Without an adapter, a line height of 1.5 voids the font declaration, as in the case "bold
    // 12px/1.5 Arial" above; with one, it is kept as a bare number.
    EXPECT_EQ(Declarations("font: 12px/1.5 Arial", &adapter), "font-family:arial;font-size:12px;line-height:1.5;");
    EXPECT_EQ(Declarations("color: red", &adapter), "color:red;");
    EXPECT_EQ(Declarations("color: reddish", &adapter), "");
}

TEST(CssParserTest, ReadsRulesAndMediaQueries) {
    // The sheet is read for landscape. The p inside the CSS comment must vanish, so top is 2, and
    // the portrait rule is left out. The landscape value 9 wins over 1 and also over the 13 that
    // comes later in the sheet. The rule inside @supports is read whatever the condition says. Of
    // the link states, a:link counts as plain a, a:hover gets a block of its own and a:visited is
    // dropped.
    const std::string sheet = R"(<!-- /* p { top: 1 } */
        p, .Note , #title { left: 1 }
        p { top: 2 }
        div p { left: 3 } ul > li { left: 4 } a > b > c { left: 5 }
        a:link { left: 6 } a:hover { left: 7 } a:visited { left: 8 }
        @media (orientation: landscape) { p { left: 9 } h1 { left: 10 } }
        @media (orientation: portrait) { p { left: 11 } }
        @import 'x'; @media (orientation: landscape) { h3 { left: 14 } }
        @supports (x){h2{left:12}}
        p { left: 13 }
        @import 'y'; h4 { left: 15 }
        --> )";
    CssParser parser(nullptr, {});
    CssData data;
    WorkLimit limit;
    parser.ParseStyleSheet(data, sheet, "landscape", limit);
    const std::pair<const char*, const char*> cases[] = {{"P", "{left:9;top:2;}div {left:3;}"},
                                                         {".note", "{left:1;}"},
                                                         {"#title", "{left:1;}"},
                                                         {"li", "ul>{left:4;}"},
                                                         {"c", "b>a {left:5;}"},
                                                         {"h1", "{left:10;}"},
                                                         {"h2", "{left:12;}"},
                                                         {"h3", "{left:14;}"},
                                                         {"h4", "'y'; @import {left:15;}"},
                                                         {"a", ":hover{left:7;}{left:6;}"},
                                                         {"nothing", ""}};
    for (auto [key, expected] : cases) EXPECT_EQ(Blocks(data, key), expected) << key;
    EXPECT_EQ(Blocks(data, "p", "landscape"), "{left:9;}");
    EXPECT_FALSE(data.ContainsCssBlock("p", "portrait"));
    // A medium without blocks of its own falls back to those for "all".
    EXPECT_EQ(Blocks(data, "p", "portrait"), Blocks(data, "p"));
}

TEST(CssParserTest, SkipsInvalidRules) {
    // Each broken text directly follows a valid rule, which must keep its one declaration, and h1
    // must not get a block from any of them.
    for (const char* broken : {"/* h1 { left: 2 }", "@media print { h1 { left: 2 }", "@media } h1", "h1 { left: 2",
                               "}} :: {} , { left: 2 }", "@media", "@import url(h1);"}) {
        CssData data = CssData::Parse(nullptr, std::string("p { left: 1 }") + broken, {}, false);
        EXPECT_EQ(Blocks(data, "p"), "{left:1;}") << broken;
        EXPECT_EQ(Blocks(data, "h1"), "") << broken;
    }
    Adapter adapter;
    EXPECT_EQ(Blocks(CssData::Parse(&adapter, "@charset 'x'; p { left: 1 }", {}, false), "p"), "{left:1;}");
}

TEST(CssParserTest, LongFolderAddressesDoNotFillTheMemory) {
    std::string sheet;
    for (int i = 0; i < 1'000; ++i) sheet += "url(a)";
    const std::string folder = "https://example.com/" + std::string(100'000, 'b') + "/";
    // The folder has about 100,000 characters, so writing it in front of 1,000 relative addresses
    // would give about 100 million. The result must stay below a tenth of that.
    EXPECT_LT(StylesheetLoadHandler::CorrectRelativeUrls(sheet, folder + "sheet.css").size(), 10'000'000u);
}

TEST(CssParserTest, CopiesAreIndependent) {
    CssData data = CssData::Parse(nullptr, CssDefaults::DefaultStyleSheet, {}, false);
    CssData copy = data.Clone();
    EXPECT_EQ(*copy.GetCssBlock("h1")[0], *data.GetCssBlock("h1")[0]);
    copy.Combine(CssData::Parse(nullptr, "h1 { color: #fff }", {}, false));
    EXPECT_FALSE(*copy.GetCssBlock("h1")[0] == *data.GetCssBlock("h1")[0]);
    // The default h1 has no colour, so finding one here would mean that the clone shares its
    // blocks with the original.
    EXPECT_EQ(Blocks(data, "h1").find("color"), std::string::npos);
}

TEST(CssParserTest, ConvertsLengthsToPixels) {
    LengthScale scale{.hundredPercent = 300, .em = 16, .screen = {1080, 2340}};
    // The expected vw and vh values fit one percent of the screen cut to whole pixels: 1080 gives
    // 10, times 50 is 500, and 2340 gives 23, times 10 is 230. Percentages are taken from 300, and
    // ex is half of em. Missing units, words and exponents give 0.
    const std::pair<const char*, double> cases[] = {{"50vw", 500}, {"10vh", 230},
                                                    {"12px", 12},  {"1in", 96},
                                                    {"2pc", 32},   {"10mm", 37.7952766418457},
                                                    {"50%", 150},  {"1.5em", 24},
                                                    {"1ex", 8},    {"0", 0},
                                                    {"", 0},       {"12", 0},
                                                    {"auto", 0},   {"1e3px", 0},
                                                    {"-4px", -4},  {"12pt", 16.000000476837158}};
    for (auto [text, expected] : cases) EXPECT_DOUBLE_EQ(CssValueParser::ParseLength(text, scale), expected) << text;
    scale.defaultUnit = "px";
    EXPECT_EQ(CssValueParser::ParseLength("12", scale), 12);
    // In points, 12px become 12 * 72 / 96 = 9, while 12pt stay as they are.
    scale.points = true;
    EXPECT_EQ(CssValueParser::ParseLength("12px", scale), 9);
    EXPECT_EQ(CssValueParser::ParseLength("12pt", scale), 12);
}

TEST(CssParserTest, ReadsColours) {
    CssValueParser parser(nullptr, {});
    // A short hex digit is doubled: a becomes aa, which is 170. GetActualColor returns a colour
    // even for invalid text, Black or Empty depending on the mistake, so a caller needs
    // IsColorValid to tell a real black from a failure.
    const std::tuple<const char*, bool, RColor> cases[] = {
        {"#abc", true, RColor::FromArgb(170, 187, 204)},
        {"#AABBCC", true, RColor::FromArgb(170, 187, 204)},
        {"rgb(10, 20, 30)", true, RColor::FromArgb(10, 20, 30)},
        {"rgba(10,20,30,128)", true, RColor::FromArgb(128, 10, 20, 30)},
        {"#abcd", false, RColor::Empty},
        {"#ggg", false, RColor::Empty},
        {"rgb(100,200)", false, RColor::Empty},
        {"rgb(300,0,0)", false, RColor::Black},
        {"rgb(99999999999,0,0)", false, RColor::Empty},
        {"red", false, RColor::Black},
        {"", false, RColor::Black},
    };
    for (auto [text, valid, expected] : cases) {
        EXPECT_EQ(parser.IsColorValid(text), valid) << text;
        EXPECT_EQ(parser.GetActualColor(text).Value(), expected.Value()) << text;
    }
}

}  // namespace
}  // namespace Html
