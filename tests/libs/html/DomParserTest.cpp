/*
 * Checks which styles the boxes of a parsed page end up with. Page parses the markup, and
 * page["id"] finds a box whose style values are then compared as text. The first tests follow a
 * value from style sheets, attributes and parents into the box; the last ones feed in huge pages,
 * which must either be parsed with bounded nesting or be refused with std::length_error.
 */
#include <gtest/gtest.h>

#include "Page.h"

namespace Html {
namespace {

TEST(DomParserTest, LaterStylesOverrideEarlierOnes) {
    // The ids show which rule wins: u gets 1 from *, p gets 2, the class 3, p.d 4, the id 5 and
    // the style attribute 7. class=C matches .c, so case does not count. Both rules for .e apply
    // to e, and the one with section gives 7.
    Page page(R"(<style>
            * { left: 1 } p { left: 2; color: #111 } .c { left: 3; color: #222 } p.d { left: 4 } #i { left: 5 }
            div .e { right: 6 } section > .e { right: 7 } .big p { right: 8 }
            a { top: 9 } a:hover { bottom: 1 }
            @media (orientation: portrait) { p { left: 10 } }
        </style>
        <u id=u></u><p id=p>x</p><p id=c class=C>x</p><p id=d class="c d">x</p><p id=i class="c d">x</p>
        <p id=s class=c style="color: #333; left: 7">x</p><p id=name class=c style="color: blue">x</p>
        <div class="very big"><section><b id=e class=e>x</b><p id=f>x</p></section></div>
        <a id=a>x</a><a id=link href=x>x</a>)");
    const std::pair<const char*, const char*> lefts[] = {{"u", "1"}, {"p", "2"}, {"c", "3"},
                                                         {"d", "4"}, {"i", "5"}, {"s", "7"}};
    for (auto [id, left] : lefts) EXPECT_EQ(page[id].Left(), left) << id;
    EXPECT_EQ(page["s"].Color(), "#333");
    // The colour blue is not accepted here, so the value from the class shows through instead of
    // being erased.
    EXPECT_EQ(page["name"].Color(), "#222");
    EXPECT_EQ(page["e"].Right(), "7");
    EXPECT_EQ(page["f"].Right(), "") << "a rule matches only if an ancestor has the whole class attribute";
    // Rules for a apply to links with a href; the a without one keeps its initial top.
    EXPECT_EQ(page["a"].Top(), "auto");
    EXPECT_EQ(page["link"].Top(), "9");
    EXPECT_EQ(page["link"].Bottom(), "");
}

TEST(DomParserTest, AttributesSetStyles) {
    Page page(R"(<table id=t border=100 cellpadding=50% cellspacing=123><tbody><tr>
            <td id=c width=200 align=CENTER valign=Top nowrap style="display: none">x</td></tr></tbody></table>
        <div id=d align=center background="A.png" style="display: none">x</div>
        <font id=f face="Price, serif" color="#ABC" size=12px dir=RTL>x</font>)");
    EXPECT_EQ(page["t"].BorderTopWidth(), "100px");
    EXPECT_EQ(page["t"].BorderSpacing(), "123px");
    // The table's border attribute gives its cells a border of 1px, whatever its own width of
    // 100px, while cellpadding reaches the cells unchanged.
    EXPECT_EQ(page["c"].BorderLeftWidth() + page["c"].BorderLeftStyle(), "1pxsolid");
    EXPECT_EQ(page["c"].PaddingLeft(), "50%");
    EXPECT_EQ(page["c"].Width(), "200px");
    EXPECT_EQ(page["c"].WhiteSpace(), "nowrap");
    // A cell stays a table-cell in spite of display: none in its style, unlike the div below.
    EXPECT_EQ(page["c"].Display(), "table-cell");
    EXPECT_EQ(page["d"].Display(), "none");
    EXPECT_EQ(page["d"].TextAlign(), "center");
    EXPECT_EQ(page["d"].BackgroundImage(), "A.png");
    EXPECT_EQ(page["f"].FontFamily() + page["f"].Color() + page["f"].Direction(), "Price#abcrtl");
    // The size 12px is 9 in points, the unit of the font: 12 * 72 / 96.
    EXPECT_EQ(page["f"].ActualFont().Size(), 9);
}

TEST(DomParserTest, ChildrenInheritStyles) {
    Page page(R"(<div id=d style="font: bold 24pt pricefont; color: #fff; margin: 3px; line-height: 1.5;
                                  text-shadow: 1px 2px #000; text-decoration: underline">
            <h1 id=h style="margin-left: inherit">x</h1><p id=p style="font-size: 50%; line-height: 2em"><b id=b>x</b></p>
        </div><p id=plain>x</p>)");
    // The h1 doubles the 24pt of its parent. Its line height is still 48px, because 1.5 was
    // already resolved against 24pt, which is 32px.
    EXPECT_EQ(page["h"].FontSize(), "48pt");
    EXPECT_EQ(page["h"].MarginLeft(), "3px");
    EXPECT_EQ(page["h"].LineHeight(), "48px") << "inherits the computed length, based on the parent's font size";
    EXPECT_EQ(page["p"].ActualFont().Size(), 12);
    EXPECT_EQ(page["b"].Boxes()[0]->ActualFont().Size(), 12) << "the relative font size is applied only once";
    // The 2em were resolved at p, whose font is half of 24pt, so 12pt or 16px; b inherits the
    // resulting 32px.
    EXPECT_EQ(page["b"].LineHeight(), "32px");
    EXPECT_EQ(page["b"].Color(), "#fff");
    EXPECT_EQ(page["b"].MarginTop(), "0");
    EXPECT_EQ(page["b"].ActualFont().FontFamily(), "pricefont");
    auto shadow = page["b"].TextShadows();
    ASSERT_TRUE(shadow);
    EXPECT_FALSE(shadow->outline);
    EXPECT_EQ(shadow->size, (Engine::Vector2{1, 2}));
    EXPECT_EQ(page["b"].Boxes()[0]->TextDecoration(), "underline");
    EXPECT_EQ(page["plain"].Boxes()[0]->ActualFont().FontFamily(), "default");
    EXPECT_FALSE(page["plain"].TextShadows());
}

TEST(DomParserTest, PagesDoNotChangeTheStylesOfOtherPages) {
    Page page("<p>x</p>");
    // Keeps a second handle on the styles from before. GenerateCssTree must put changed styles
    // into page.styles and leave these untouched, because other pages may use them as well.
    auto given = page.styles;
    DomParser(page.parser)
        .GenerateCssTree("<style>p { left: 1px }</style><style>h1 { left: 2px }</style>", page.styles, "all");
    EXPECT_NE(page.styles, given);
    EXPECT_FALSE(given->GetCssBlock("p")[0]->Properties().contains(std::string_view("left")));
    EXPECT_TRUE(page.styles->GetCssBlock("h1")[0]->Properties().contains(std::string_view("left")));
}

std::string Repeat(size_t count, std::string_view text) {
    std::string result;
    while (count-- > 0) result += text;
    return result;
}

TEST(DomParserTest, HandlesHostilePages) {
    // Follows the first children down to measure the nesting, which must stop near 500 although
    // 50,000 tags are open. The closing tags must still match up, so that the last p becomes a
    // child of the root.
    std::string deep = Repeat(50'000, "<b>") + "x" + Repeat(50'000, "</b>") + "<p>after</p>";
    Page page(deep);
    size_t depth = 0;
    for (const CssBox* box = page.root.get(); !box->Boxes().empty(); box = box->Boxes()[0].get()) ++depth;
    EXPECT_LE(depth, 502u);
    EXPECT_EQ(Outline(*page.root->Boxes().back()), "p(after)");

    for (const std::string& html :
         {Repeat(300'000, "<"), Repeat(100'000, "<!-"), Repeat(100'000, "< ") + ">", Repeat(100'000, "</i>"),
          Repeat(100'000, "&"), "<p style='font:" + Repeat(500'000, "1") + "'>", "<style>" + Repeat(100'000, "@media{"),
          "<style>" + Repeat(100'000, "@media all{}") + "</style>",
          "<style>p{width:" + Repeat(500'000, "1") + "px}</style><p>", "<p " + Repeat(50'000, "a=1 ") + ">"}) {
        EXPECT_NO_THROW(Page{html}) << html.substr(0, 40);
    }
    const std::string name = Repeat(50'000, "a");
    // These pages are short but multiply when applied: an address of 100,000 characters for 50,000
    // boxes would be 5,000 million characters, and 5,000 selectors with a value of 50,000 would be
    // 250 million. They must be refused before that work is done.
    for (const std::string& html :
         {Repeat(300'000, "<b>"),
          "<style>b{background-image:url(" + Repeat(100'000, "a") + ")}</style>" + Repeat(50'000, "<b>"),
          "<style>@media " + Repeat(1'000, "landscape ") + "{" + Repeat(1'000, ":x{a:b}") + "}</style>",
          "<style>" + Repeat(5'000, "a,") + "b{c:" + name + "}</style>",
          "<" + name + " class='" + Repeat(5'000, "a ") + "'>",
          "<style>." + name + "b br{left:1}</style><p class=" + name + ">" + Repeat(5'000, "<br>")}) {
        EXPECT_THROW(Page{html}, std::length_error) << html.substr(0, 40);
    }
    // The overlong family name is dropped in favour of the default, so the 50,000 nested tags have
    // no long name to inherit and the page is accepted.
    Page longNames("<p style='font-family: " + Repeat(100'000, "a") + "'>" + Repeat(50'000, "<b>"));
    EXPECT_EQ(longNames.root->Boxes()[0]->FontFamily(), "default");
    std::string selectors, declarations;
    for (int i = 0; i < 20'000; ++i) {
        selectors += "a" + std::to_string(i) + ",";
        declarations += "b" + std::to_string(i) + ":c;";
    }
    // 20,000 selectors times 20,000 declarations would make 400 million entries.
    EXPECT_THROW(Page("<style>" + selectors + "p{" + declarations + "}</style>"), std::length_error);
    std::string rules;
    for (int i = 0; i < 3'000; ++i) rules += "a" + std::to_string(i) + " b{left:1}";
    // 3,000 rules end in b, so 10,000 such boxes would need 30 million comparisons with ancestors.
    EXPECT_THROW(Page("<style>" + rules + "</style>" + Repeat(10'000, "<b>")), std::length_error);
}

}  // namespace
}  // namespace Html
