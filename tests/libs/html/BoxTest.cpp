#include <gtest/gtest.h>

#include <cmath>
#include <ctime>

#include "Page.h"
#include "Screen.h"
#include "libs/html/boxes/CssSpacingBox.h"
#include "libs/html/boxes/LayoutCorrections.h"
#include "libs/html/boxes/ListNumber.h"
#include "libs/html/values/CssLength.h"

namespace Html {
namespace {

TEST(BoxTest, FontsAreInheritedFromParents) {
    const std::tuple<const char*, double, RFontStyle> cases[] = {
        {"", 11, RFontStyle::Regular},
        {"font-size: larger; font-weight: 600", 13, RFontStyle::Bold},
        {"font-size: smaller; font-weight: lighter", 9, RFontStyle::Regular},
        {"font-size: 16px; font-style: oblique", 12, RFontStyle::Italic},
        {"font-size: 150%", 16.5, RFontStyle::Regular},
        {"font-size: 1vw", 23, RFontStyle::Regular},
        {"font-size: 5", 11, RFontStyle::Regular},
        {"font-size: 1px", 11, RFontStyle::Regular},
    };
    for (auto [style, size, flags] : cases) {
        Page page(std::string("<p id=p style='") + style + "'>x</p>");
        EXPECT_FLOAT_EQ(float(page["p"].ActualFont().Size()), float(size)) << style;
        EXPECT_EQ(page["p"].ActualFont().Style(), flags) << style;
        EXPECT_EQ(page["p"].FontFamily(), "default");
    }
}

TEST(BoxTest, ReadsShadowsOnAllSidesAsAnOutline) {
    Page page("<p id=p style='text-shadow: 1px 2px #000, 3px 0 #111, 0 1px #222, 5px 0 #333'><b id=b>x</b></p>");
    auto shadow = page["b"].TextShadows();
    ASSERT_TRUE(shadow);
    EXPECT_TRUE(shadow->outline);
    EXPECT_EQ(shadow->color, "#000");
    EXPECT_EQ(shadow->size, (Engine::Vector2{5, 5}));
}

TEST(BoxTest, ConvertsLengthsToPixels) {
    Page page(R"(<div id=d style="width: 50%; margin: 10% auto; padding-left: 1em; border: thick solid #123456;
                                  border-top-style: none; corner-radius: 1px 2px 3px; border-spacing: 2px 4px">x</div>)");
    CssBox& box = page["d"];
    box.SetSize({200, 50});
    EXPECT_EQ(box.ActualWidth(), 100);
    EXPECT_EQ(box.ActualMarginTop(), 20);
    EXPECT_EQ(box.ActualMarginLeft(), 0);
    box.SetSize({300, 50});
    EXPECT_EQ(box.ActualMarginTop(), 30);
    EXPECT_NEAR(box.ActualPaddingLeft(), 11 * 96 / 72.0, 1e-9);
    EXPECT_EQ(box.ActualBorderLeftWidth(), 4);
    EXPECT_EQ(box.ActualBorderTopWidth(), 0);
    box.SetBorderLeftWidth("thin");
    EXPECT_EQ(box.ActualBorderLeftWidth(), 1);
    EXPECT_EQ(box.ActualBorderLeftColor(), RColor::FromArgb(0x12, 0x34, 0x56));
    EXPECT_EQ(box.CornerNeRadius() + box.CornerNwRadius() + box.CornerSeRadius() + box.CornerSwRadius(), "1px2px3px0");
    EXPECT_EQ(box.ActualBorderSpacingHorizontal(), 2);
    EXPECT_EQ(box.ActualBorderSpacingVertical(), 4);
}

TEST(BoxTest, BoxesCanBeMovedAndInheritStyles) {
    auto root = CssBox::CreateBlock();
    root->SetColor("#fff");
    CssBox& last = CssBox::CreateBox(*root);
    CssBox& first = CssBox::CreateBlock(*root, HtmlTag{"p"}, &last);
    EXPECT_EQ(first.Color(), "#fff");
    first.SetTransform("rotate(1deg)");
    first.SetMarginTop("3px");
    last.InheritStyle(first, true);
    EXPECT_EQ(last.Display() + last.MarginTop() + last.Transform(), "block3px");
    EXPECT_EQ(DomUtils::GetNextSibling(first), &last);
    EXPECT_THROW(last.Insert(std::make_unique<CssBox>(), &first), std::invalid_argument);
    first.Append(last.Detach());
    EXPECT_EQ(DomUtils::GenerateBoxTree(*root),
              "<block>\r\n  <block element=\"p\">\r\n    <block/>\r\n  </block>\r\n</block>\r\n");
}

TEST(BoxTest, LinesKnowTheRectanglesOfTheirWords) {
    Page page("<p id=p>one <b id=b>two three</b></p>");
    CssBox& block = page["p"];
    CssBox& bold = page["b"];
    CssBox& text = *bold.Boxes()[0];
    bold.SetPaddingLeft("3px");
    CssLineBox& line = block.AddLineBox();
    bold.SetFirstHostingLineBox(&line);
    for (const auto& word : text.Words()) {
        word->SetRectangle({10, 5, 20, 8});
        line.ReportExistanceOf(*word);
        line.ReportExistanceOf(*word);
    }
    line.UpdateRectangle(text, {10, 5, 20, 8});
    line.AssignRectanglesToBoxes();
    EXPECT_EQ(line.WordsOf(text).size(), 2u);
    EXPECT_EQ(bold.FirstRectangle(), (RRect{7, 5, 23, 8}));
    EXPECT_EQ(block.RectangleOn(line), nullptr)
        << "blocks have no rectangles on lines, because they are as wide as their lines";
    EXPECT_EQ(line.LineBottom(), 13);
    EXPECT_EQ(bold.FirstWordOccourence(line), text.Words()[0].get());
    EXPECT_EQ(DomUtils::GetCssLineBoxByWord(*text.Words()[1]), &line);
    EXPECT_THROW(line.AssignRectanglesToBoxes(), std::logic_error);
}

TEST(BoxTest, EachBoxContainsEitherLinesOrBlocks) {
    const std::pair<const char*, const char*> cases[] = {
        {"<p>a <b>b</b></p>", "p(a b(b))"},
        {"a<p>b</p>c <i>d</i>", "[a] p(b) [c i(d)]"},
        {"a <script>x</script> b<p>c</p>", "script(x) [a b] p(c)"},
        {"<a href=x>a<div>b</div></a>c", "a([a] div(b)) [c]"},
        {"<div>a<img style='display: block'>b</div>", "div([a] [img(#)] [b])"},
        {"<div>a<br>b<br><br>c</div>", "div([a] br() [b] br() br() [c])"},
    };
    for (auto [html, expected] : cases) {
        Page page(html);
        CorrectForLayout(*page.root);
        EXPECT_EQ(Outline(*page.root), expected) << html;
    }
    Page page("<div id=d>a<br>b<br><br>c</div>");
    CorrectForLayout(*page.root);
    std::string heights;
    for (const auto& box : page["d"].Boxes()) heights += box->IsBrElement() ? box->Height() + " " : "";
    EXPECT_EQ(heights, "auto auto .95em ");
}

TEST(BoxTest, NumbersListItems) {
    const std::tuple<int, const char*, const char*> cases[] = {
        {1, "lower-alpha", "a"},   {26, "lower-latin", "z"},
        {27, "lower-alpha", "aa"}, {702, "lower-alpha", "zz"},
        {4, "upper-roman", "IV"},  {1994, "UPPER-ROMAN", "MCMXCIV"},
        {9, "lower-roman", "ix"},  {24, "lower-greek", "ω"},
        {25, "lower-greek", "αα"}, {12, "hebrew", "יב"},
        {1000, "hebrew", "1000"},  {49, "hiragana-iroha", "ああ"},
        {2, "unheard-of", "B"},    {0, "lower-alpha", ""},
        {-3, "lower-alpha", "-3"}, {123456, "upper-roman", "123456"},
    };
    for (auto [number, style, expected] : cases) EXPECT_EQ(ConvertToAlphaNumber(number, style), expected) << style;
}

TEST(BoxTest, ParsesLengths) {
    EXPECT_TRUE(CssLength("12").HasError());
    EXPECT_EQ(CssLength("12").Number(), 12);
    EXPECT_TRUE(CssLength("10PX").HasError());
    EXPECT_EQ(CssLength("50%").Number(), 0.5);
    EXPECT_EQ(CssLength("3em").ConvertEmToPoints(10).Length(), "30.0pt");
    EXPECT_EQ(CssLength("3em").ConvertEmToPoints(10).ToString(), "30pt");
    EXPECT_EQ(CssLength("1.25em").ConvertEmToPixels(1).Length(), "1.3px");
    EXPECT_THROW(CssLength("3px").ConvertEmToPoints(10), std::logic_error);
}

TEST(BoxTest, TableSpacersEndWithTheirCell) {
    CssBox cell;
    EXPECT_EQ(CssSpacingBox(cell, 2, 3).EndRow(), 4);
    EXPECT_EQ(CssSpacingBox(cell, 2, 2'147'483'647).EndRow(), 2'147'483'647);
}

TEST(BoxTest, ManyNestedLinksAreReadInReasonableTime) {
    std::string html;
    for (int i = 0; i < 300; ++i) html += "<a href=x>";
    for (int i = 0; i < 10'000; ++i) html += "<b>x</b> ";
    const std::clock_t start = std::clock();  // Measures processor time, because the machine may be busy.
    Screen screen(html + "<i id=last>end</i>");
    EXPECT_LT((std::clock() - start) / CLOCKS_PER_SEC, 10);
    EXPECT_EQ(screen.errors, "");
    const RRect last = screen["last"].FirstRectangle();
    EXPECT_EQ(screen.container.GetLinkAt({last.x + 1, last.y + 1}), "x");
    EXPECT_EQ(screen.container.GetLinkAt({last.x + 1, last.y + 100}), "");
}

}  // namespace
}  // namespace Html
