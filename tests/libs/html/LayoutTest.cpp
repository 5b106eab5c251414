#include <gtest/gtest.h>

#include "Screen.h"

namespace Html {
namespace {

TEST(LayoutTest, BreaksWordsIntoLines) {
    // The width is 100. In the first case, three would begin at 80 and end at 130, so it moves to
    // the next line. Justified text shares the free room among the gaps: a, b and c take 30, and
    // the other 70 make two gaps of 35, so b is at 45 and c at 90. In the Chinese case 機 would
    // still fit at 90, but the signs after it may not begin a line, so it moves down with them.
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {"wraps where the room ends", "<p>one two three four</p>", "one@0,0 two@40,0 three@0,20 four@60,20"},
        {"keeps unbroken text together", "<p>one <span style='white-space: nowrap'>two three</span></p>",
         "one@0,0 two@0,20 three@40,20"},
        {"keeps what is preformatted", "<pre style='margin: 0'>one  two\nthree four five</pre>",
         "one@0,0   @30,0 two@50,0 \n@0,20 three@0,20  @50,20 four@60,20  @100,20 five@110,20"},
        {"aligns on the right", "<p align=right>one two</p>", "one@30,0 two@70,0"},
        {"centres", "<p align=center>one two</p>", "one@15,0 two@55,0"},
        {"spreads all lines but the last", "<p align=justify>one two three four</p>",
         "one@0,0 two@70,0 three@0,20 four@60,20"},
        {"spreads all gaps evenly", "<p align=justify>a b <b>c</b> long-enough</p>",
         "a@0,0 b@45,0 c@90,0 long-@0,20 enough@0,40"},
        {"keeps wide and unbreakable spaces after bold text", "<b>a</b>\u00A0b<b>c</b>\u3000d",
         "a@0,0 b@20,0 c@30,0 d@50,0"},
        {"puts blocks below each other", "<p>one</p><p>two</p>", "one@0,0 two@0,20"},
        {"breaks lines", "one<br>two<br><br>three", "one@0,0 two@0,20 three@0,53.9333"},
        {"leaves out what is not displayed", "<p>one <b style='display: none'>two</b> three</p>", "one@0,0 three@50,0"},
        {"makes room for paddings", "<p>a<b style='padding: 0 5px; margin-left: 3px'>b</b>c</p>",
         "a@0,0 b@18,0 c@33,0"},
        {"begins all lines at the same edge", "<div style='margin: 0 10px'>one two three</div>",
         "one@10,0 two@50,0 three@10,20"},
        {"begins no line with Chinese signs", "<p>abcdefg 敵機。」全",
         "abcdefg@0,0 敵@80,0 機@0,20 。」@10,20 全@30,20"},
        {"begins no line with Japanese small letters", "<p>abcdefg 空戦った",
         "abcdefg@0,0 空@80,0 戦@0,20 っ@10,20 た@20,20"},
        {"begins no line with Korean signs", "<p>abcdefg 적기! 적", "abcdefg@0,0 적@80,0 기@0,20 !@10,20 적@30,20"},
        {"shows the beginning of words without room", "<p align=justify style='line-height: 50px'>unbreakable one</p>",
         "unbreakable@0,12.5 one@0,57.5"},
    };
    for (auto [what, html, words] : cases) EXPECT_EQ(Screen(html, 100).Words(), words) << what;
}

TEST(LayoutTest, ArrangesWordsByTheirDirection) {
    // Words are listed in source order, so a change of direction shows in x. In a right-to-left
    // line of 200, the first word of two letters is at 180, while "Iron Hawk" keeps its inner
    // order at 80 and 130. A comma inside the Latin run stays to the right of Iron, but a final
    // full stop belongs to the paragraph and goes to the left. The order is worked out line by
    // line, as the wrapped Hawkish shows.
    const std::pair<const char*, const char*> cases[] = {
        {"<p dir=rtl>אב גד הו</p>", "אב@180,0 גד@150,0 הו@120,0"},
        {"<p dir=rtl>אב Iron Hawk גד</p>", "אב@180,0 Iron@80,0 Hawk@130,0 גד@50,0"},
        {"<p>see אב גד now</p>", "see@0,0 אב@70,0 גד@40,0 now@100,0"},
        {"<p dir=rtl>אב ❤️ 🇫🇷 גד</p>", "אב@180,0 ❤️@150,0 🇫🇷@120,0 גד@90,0"},
        {"<p dir=rtl>אב Iron. גד</p>", "אב@180,0 Iron@130,0 .@120,0 גד@90,0"},
        {"<p dir=rtl>אב Iron, Hawk 2.</p>", "אב@180,0 Iron@50,0 ,@90,0 Hawk@110,0 2@160,0 .@40,0"},
        {"<p dir=rtl>אב Hawk Hawk Hawkish.</p>", "אב@180,0 Hawk@80,0 Hawk@130,0 Hawkish@130,20 .@120,20"},
    };
    for (auto [html, words] : cases) {
        EXPECT_EQ(Screen(html, 200).Words(), words) << html;
    }
}

TEST(LayoutTest, MarginsOfNeighboursCollapse) {
    Screen screen(
        "<div id=a style='margin: 10px; height: 20px'></div><div id=b style='margin: 30px; padding: 5px; "
        "border: 2px solid #fff'>x</div>");
    EXPECT_EQ(screen.AreaOf("a"), (RRect{10, 10, 380, 20}));
    // The first box ends at 30, and the larger of the margins 10 and 30 counts, not their sum, so
    // the second begins at 60. Its height is a line of 20 plus 2 * 5 padding and 2 * 2 border,
    // which is 34.
    EXPECT_EQ(screen.AreaOf("b"), (RRect{30, 60, 340, 34}));
}

TEST(LayoutTest, NumbersListItems) {
    Screen screen("<ol start=5><li>a</li><li>b</li></ol><ol reversed=1><li>c</li><li>d</li></ol><ul><li>e</li></ul>");
    const std::string painted = screen.Painted();
    // The comma ends the x value, so that "@15," cannot match a longer number; y is left open.
    // Numbers are 20 wide and the bullet 10, so both end at 35. A reversed list of two items
    // counts from 2 down to 1.
    for (const char* marker : {"5.@15,", "6.@15,", "2.@15,", "1.@15,", "•@25,"}) {
        EXPECT_NE(painted.find(marker), std::string::npos) << marker << " in " << painted;
    }
    EXPECT_EQ(Screen("<ul dir=rtl><li>אב</li></ul>").Painted(), "אב@340,16.4267 •@365,16.4267 ");
}

TEST(LayoutTest, PicturesKeepTheirProportions) {
    // The picture is 200 by 100. One given side sets the other, so a width of 50 gives a height of
    // 25; percentages refer to the page's width of 400. If both sides are given, the proportions
    // are not kept.
    const std::tuple<const char*, double, double> cases[] = {
        {"", 200, 100},          {"width=50", 50, 25},       {"height=50", 100, 50},
        {"width=50%", 200, 100}, {"max-width=25%", 100, 50}, {"width=30 height=40", 30, 40},
    };
    for (auto [attributes, width, height] : cases) {
        Screen screen(std::string("<img id=i src=a.png ") + attributes + ">");
        screen.Painted();
        ASSERT_EQ(screen.adapter.images.size(), 1u);
        EXPECT_EQ(screen.adapter.images[0].first, "https://example.com/news/a.png");
        // Plays the part of the loader and delivers the picture after the first layout.
        screen.adapter.images[0].second(std::make_shared<PlainImage>(200, 100), "");
        // With both sides fixed, the arriving picture cannot move anything, so painting again is
        // enough; otherwise a new layout is requested.
        EXPECT_EQ(screen.refreshes, std::string_view(attributes) == "width=30 height=40" ? "paint " : "layout ");
        screen.container.PerformLayout();
        EXPECT_EQ(screen["i"].Words()[0]->Width(), width) << attributes;
        EXPECT_EQ(screen["i"].Words()[0]->Height(), height) << attributes;
    }
}

// Tables

TEST(TableTest, ColumnsFitTheirContent) {
    // Cells that span rows are centred unless valign says otherwise: a over two rows of 20 is at y
    // = 10. If such a cell is taller than its rows, they grow evenly: b, c and d need 60, so both
    // rows become 30 and e is at 30. A span cannot leave the head or the table, and 0 or negative
    // spans count as 1. With a cellpadding of 5, the second column begins at 20 and its text at
    // 25. Head and foot move to their places wherever the source has them.
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {"as wide as needed", "<table><tr><td>a</td><td>long</td></tr><tr><td>word</td><td>b</td></tr></table>",
         "a@0,0 long@40,0 word@0,20 b@40,20"},
        {"given widths", "<table width=200><tr><td width=50>a</td><td>b</td></tr></table>", "a@0,0 b@50,0"},
        {"shares of the table", "<table width=200><tr><td width='40%'>a</td><td>b</td></tr></table>", "a@0,0 b@80,0"},
        {"over several columns",
         "<table><tr><td colspan=2>a</td><td>b</td></tr><tr><td>cc</td><td>dd</td><td>e</td></tr></table>",
         "a@0,0 b@40,0 cc@0,20 dd@20,20 e@40,20"},
        {"over several rows", "<table><tr><td rowspan=2>a</td><td>b</td></tr><tr><td>c</td></tr></table>",
         "a@0,10 b@10,0 c@10,20"},
        {"the last column over several rows",
         "<table><tr><td>a</td><td rowspan=2 valign=top>b<br>c<br>d</td></tr><tr><td>e</td></tr></table>f",
         "a@0,0 b@10,0 c@10,20 d@10,40 e@0,30 f@0,60"},
        {"over several rows of the head and of the body",
         "<table><thead><tr><th rowspan=2>a</th><th colspan=2>b</th></tr><tr><th>c</th><th>d</th></tr></thead>"
         "<tr><td>e</td><td rowspan=2 valign=top>f<br>g<br>h</td><td>i</td></tr><tr><td>j</td><td>k</td></tr></table>l",
         "a@0,10 b@15,0 c@10,20 d@20,20 e@0,40 f@10,40 g@10,60 h@10,80 i@20,40 j@0,70 k@20,70 l@0,100"},
        {"over a row with too few cells",
         "<table><tr><td>a</td><td>b</td><td rowspan=2>c<br>d<br>e</td></tr><tr><td>f</td></tr></table>g",
         "a@0,0 b@10,0 c@20,0 d@20,20 e@20,40 f@0,30 g@0,60"},
        {"over more rows than the head has",
         "<table><thead><tr><td rowspan=3>a</td></tr></thead><tr><td>b</td></tr></table>", "a@0,0 b@0,20"},
        {"spans of nothing and of everything",
         "<table><tr><td colspan=0>a</td><td colspan=2000000000>b</td></tr><tr><td rowspan=-1>c</td><td "
         "rowspan=99999999999>d</td></tr></table>",
         "a@0,0 b@10,0 c@0,20 d@10,20"},
        {"from right to left", "<table dir=rtl><tr><td>a</td><td>long</td></tr></table>", "a@390,0 long@350,0"},
        {"room around all cells", "<table cellpadding=5><tr><th>a</th><td>b</td></tr></table>", "a@5,5 b@25,5"},
        {"head and foot",
         "<table><tfoot><tr><td>c</td></tr></tfoot><tr><td>b</td></tr><thead><tr><td>a</td></tr></thead></table>",
         "c@0,40 b@0,20 a@0,0"},
    };
    for (auto [what, html, words] : cases) {
        Screen screen(html);
        EXPECT_EQ(screen.Words(), words) << what;
        // A second layout must start afresh; sizes or spans left over from the first would shift
        // the words.
        screen.container.PerformLayout();
        EXPECT_EQ(screen.Words(), words) << what << ", again";
        EXPECT_EQ(screen.errors, "") << what;
    }
}

TEST(TableTest, CanHaveThousandsOfMergedCells) {
    std::string rows;
    for (int row = 0; row < 1000; ++row) {
        rows += "<tr>";
        // Every tenth row adds eight cells that reach down over ten rows, so b is in the ninth
        // column throughout, at x = 80. The last of the 1,000 rows begins at 999 * 20 = 19,980.
        for (int cell = 0; cell < 8 && row % 10 == 0; ++cell) rows += "<td rowspan=10>a</td>";
        rows += "<td>b</td></tr>";
    }
    Screen screen("<table>" + rows + "</table>c");
    EXPECT_TRUE(screen.Words().ends_with("b@80,19980 c@0,20000")) << screen.errors;
}

// Pages from untrusted sources

TEST(HostilePageTest, IsLaidOutInLimitedTime) {
    const auto repeat = [](std::string_view part, int times) {
        std::string text;
        for (int i = 0; i < times; ++i) text += part;
        return text;
    };
    // The cases aim at work that multiplies, such as 490 nested boxes around 4,000 words that each
    // need a line, and at numbers that could overflow or lead to a division by zero.
    const std::pair<const char*, std::string> cases[] = {
        {"open tags", repeat("<div>", 10'000) + "x"},
        {"tables in tables", repeat("<table><tr><td>", 200) + "x"},
        {"a picture of no size", "<img width=0 height=0><div style='background-image: url(a.png); width: 0'>x</div>"},
        {"endless lengths", "<div style='width: 99999999999999px; border: 9999999999px dashed #fff'>x</div>"},
        {"shares of shares of endless lengths", repeat("<div style='padding: 99999999999999999%'>", 30) + "x"},
        {"a picture of less than nothing", "<img style='padding: -50px'>"},
        {"lines in many boxes", "<div style='width: 1px'>" + repeat("<b>", 490) + repeat("x ", 4'000)},
        {"tall cells", "<table>" + repeat("<tr>" + repeat("<td rowspan=65534>x</td>", 20) + "</tr>", 300) + "</table>"},
    };
    for (const auto& [what, html] : cases) {
        const auto start = std::chrono::steady_clock::now();
        try {
            Screen screen(html);
            screen.Painted();
            const RSize size = screen.container.ActualSize();
            // An infinite or undefined size would spread to whatever is computed from it, so both
            // sides must be finite even as float.
            EXPECT_TRUE(std::isfinite(float(size.width)) && std::isfinite(float(size.height))) << what;
        } catch (const std::length_error&) {
        }
        // This comes after the catch, so refusing a page with std::length_error is accepted but
        // must be quick as well.
        EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(10)) << what;
    }
}

TEST(HostilePageTest, LoadsOnlyHttpAndHttpsAddresses) {
    Screen screen("<img src='file:///etc/passwd'><img src='/ok.png'><img src='javascript:1'><img src=''>");
    screen.Painted();
    // Four addresses are given, but just the relative one may reach the adapter, completed with
    // the page's own https address. The empty one must not be requested as the page itself. The
    // assertion stops the test here if there is no entry to read below.
    ASSERT_EQ(screen.adapter.images.size(), 1u);
    EXPECT_EQ(screen.adapter.images[0].first, "https://example.com/ok.png");
    EXPECT_NE(screen.errors.find("file:///etc/passwd"), std::string::npos);
}

}  // namespace
}  // namespace Html
