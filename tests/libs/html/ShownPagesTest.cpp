#include <gtest/gtest.h>

#include "Screen.h"
#include "libs/html/painting/RenderUtils.h"

namespace Html {
namespace {

/// Pieces of pages in today's style. Each "~" stands for a word that readers must see, each "^" for one that must be
/// hidden.
constexpr const char* Pieces[] = {
    "<div class=row><div class=card><h3>~ ~</h3><p>~ ~ ~</div><div class=card><h3>~</h3><p>~ ~</p></div></div>",
    "<nav style='display:flex;gap:1rem'><a href=/a>~</a><a href=/b>~</a><a href=/c>~</a></nav>",
    "<section style='display:grid;grid-template-columns:1fr 1fr'><article>~ ~</article><article>~</article></section>",
    "<p>~ <span style='display:inline-flex'><b>~</b></span> ~</p>",
    "<script>for (let i=0; i<n; i++) document.write('<p>^</p>')</script><p>~ ~</p>",
    "<script type='application/json'>{\"^\": \"a<b\"}</script><noscript>~</noscript>",
    "<div class=wide>~ ~</div><div class=narrow>^</div><div class=both>~</div>",
    "<table><caption>~ ~</caption><tr><th>~<th>~<tr><td>~<td>~ ~<tr><td colspan=2>~</table>",
    "<table><thead><tr><th>~<tbody><tr><td>~<tbody><tr><td>~<tfoot><tr><td>~</table>",
    "<table>~ ~<tr><td>~</td><td>~</td></tr></table>",
    "<ol><li>~<li>~ ~<ul><li>~<li>~</ul><li>~</ol>",
    "<dl><dt>~<dd>~ ~<dt>~<dd>~</dl>",
    "<p>~ ~<p>~<h2>~</h2>~<hr>~",
    "</div></span></div><p>~</p></b></section>~ ~",
    "<p>~<br><b>~</b><br><i>~ ~</i><br><br>~</p>",
    "<header><div class=hero><h1>~ ~</h1><div class=over>~ ~</div></div></header>",
    "<figure><img src=a.png alt=''><figcaption>~ ~</figcaption></figure><footer>~</footer>",
    "<div style='display:table'><div style='display:table-cell'>~</div><div style='display:table-cell'>~</div></div>",
    "<div style='display:table-row'><span>~</span></div><div style='display:table-cell'>~ ~</div>",
    "<p>~ 2 < 3 ~, <a title='a > b' href=x>~</a> ~</p>",
    "<template><p>^</p></template><p hidden>^</p><details><summary>~</summary>~ ~</details>",
    "<a class=button href=/buy>~ ~</a><a class='button big' href=/more>~</a><p>~</p>",
    "<ul class=menu><li><a href=a>~</a><li><a href=b>~</a></ul>",
    "<center><table width=300><tr><td align=center><font size=5>~</font><table><tr><td>~</table></table></center>~",
    "<div style='display:inline-block;width:200px'><h4>~</h4><p>~ ~</p></div> <div class=button><p>~</p></div>",
};

// Different beginnings of a page: with and without html and head tags, with an XML declaration,
// and with a colour taken from a variable. Tags are left open on purpose, as the style sheet and
// the pieces follow directly. The titles hold a "^" because they are no part of the visible page.
constexpr const char* Heads[] = {
    "<!doctype html><html><head><meta charset=utf-8><title>^</title>",
    "<!DOCTYPE html><title>^</title><meta name=viewport content='width=device-width'>",
    "<?xml version='1.0'?><html lang=en><head><title>^</title></head><body>",
    "<html><body style='color: var(--text)'>",
};

// Rules that would spoil the page if their conditions were misread. The sheet for print hides all
// paragraphs and divs, and the one for at most 300px hides the cards and shows ".narrow". On a
// page 1000 wide neither may apply, while the one for at least 20em in landscape may. The text
// must contain no "~" or "^", since the test replaces these signs in the whole page, styles
// included.
constexpr const char* SheetText = R"(<style media=print>p, div { display: none }</style><style>
    :root { --text: rgba(0, 0, 0, .87); font-size: 100% }
    body { margin: 0; color: var(--text); font: 1rem/1.5 system-ui, sans-serif }
    .row { display: flex; flex-wrap: wrap; gap: 1rem }
    .card { flex: 1 1 20rem; padding: 1rem; background: #fff; border-radius: .5rem }
    .over { position: absolute; bottom: 0; left: 0 }
    .button { display: inline-block; padding: 12px 20px; background: linear-gradient(90deg, #06c, #08f); color: #fff }
    .menu { display: -webkit-box; list-style: none }
    .narrow { display: none }
    @media only screen and (max-width: 300px) { .wide, .card, nav { display: none } .narrow { display: block } }
    @media print { .both { display: none } }
    @media (min-width: 20em) and (orientation: landscape) { .narrow { display: none } }
    @supports (display: grid) { .row { display: grid } }
</style>)";

/// Collects the visible text of a page and checks it for overlaps.
struct Reading {
    // Reads the whole tree at once, so the page must be laid out before. Later changes to the page
    // aren't noticed.
    explicit Reading(CssBox& root) { Add(root); }

    // The numbered words in the order of the boxes, each followed by a space, such as "word101
    // word102 ".
    std::string text;
    /// The first two words found that overlap. Empty if none do.
    std::string overlap;
    // The words visited so far. They belong to the boxes, so the page must outlive this object.
    std::vector<const CssRect*> words;

private:
    void Add(const CssBox& box) {
        if (box.Display() == "none") return;
        for (const auto& word : box.Words()) {
            // Pictures may lie under text, as in a page's header, and line breaks show nothing, so
            // neither counts as an overlap.
            if (word->IsImage() || word->IsLineBreak()) continue;
            // Compares the word with all earlier ones. It joins the list only afterwards, or it
            // would overlap with itself.
            for (const CssRect* other : words) {
                const RRect common = RRect::Intersect(other->Rectangle(), word->Rectangle());
                // Words may touch or share a strip of up to 1 in either direction, which allows
                // for rounding. Only the first pair is kept, as one is enough for the message.
                if (common.width > 1 && common.height > 1 && overlap.empty()) {
                    overlap = other->Text() + " and " + word->Text();
                }
            }
            words.push_back(word.get());
            // Takes "word" and its three digits, so a comma behind the number is dropped:
            // "word104," becomes "word104". Other text, such as the "2 < 3" in one of the pieces,
            // is compared for overlaps but not collected.
            if (word->Text().starts_with("word")) text += word->Text().substr(0, 7) + " ";
        }
        for (const auto& child : box.Boxes()) Add(*child);
    }
};

TEST(ShownPagesTest, AllWordsStayVisible) {
    constexpr size_t Pages = 100, PiecesOnEach = 6;
    for (size_t page = 0; page < Pages; ++page) {
        std::string html = std::string(Heads[page % std::size(Heads)]) + SheetText, expected;
        // Mixes the 25 pieces differently on each page. As 7 and 25 have no common factor, 25
        // pages in a row start with 25 different pieces, and the step between pieces grows from 1
        // to 4 with every 25 pages. Page 26 starts at 182 % 25 = 7 and takes the pieces 7, 9, 11,
        // 13, 15 and 17. Over 100 pages each starting piece meets each of the four heads once.
        for (size_t i = 0; i < PiecesOnEach; ++i) html += Pieces[(page * 7 + i * (page / 25 + 1)) % std::size(Pieces)];
        // Numbers start at 100 so that all have three digits, which Reading relies on. A "^" uses
        // up a number too: if the title gets "hidden100", the first visible word is "word101". The
        // search can go on at the same place because the inserted words contain neither sign.
        for (size_t i = html.find_first_of("~^"), count = 100; i != html.npos;
             i = html.find_first_of("~^", i), ++count) {
            const std::string word = (html[i] == '~' ? "word" : "hidden") + std::to_string(count);
            if (html[i] == '~') expected += word + " ";
            html.replace(i, 1, word);
        }
        // The width decides which of the media rules in SheetText apply.
        Screen screen(html, 1000);
        const Reading reading(*screen.container.Root());
        EXPECT_EQ(reading.text, expected) << html;
        EXPECT_EQ(reading.overlap, "") << html;
        EXPECT_EQ(screen.errors, "") << html;
        // Stops at the first bad page, since each message contains the whole HTML.
        if (HasFailure()) return;
    }
}

// Places across the page follow from its width of 400. A table 200 wide in the centre starts at
// (400 - 200) / 2 = 100. If only text-align is set, the table stays at the left and its text is
// centred inside it, at (200 - 10) / 2 = 95. The button in the middle is 20 + 2 * 50 = 120 wide
// and starts at 140, so its text is at 190. A button 385 wide doesn't fit behind "a " and moves to
// the next line, at y = 20.
TEST(ShownPagesTest, LookAsInABrowser) {
    // Places down the page add up lines, paddings and margins. In the card, "a" is at 5 + 9 = 14,
    // and "b" follows at 14 + 20 + 9 + 5 = 48. Margins that meet count once: after a paragraph at
    // 9, the next text is at 9 + 20 + 9 = 38, though three margins of 9 lie between them. A rule
    // for h1 wins over one for "*" even if it comes first, hence "a" at 5 and "b" at 5 + 20 + 5 =
    // 30.
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {"a line break after bold text", "a<br><b>b</b><br>c", "a@0,0 b@0,20 c@0,40 "},
        {"no dots in menus", "<ul style='margin: 0; padding: 0; list-style: none'><li>a</ul>", "a@0,0 "},
        {"rows with a background", "<table><tr style='background: #fff url(a.png)'><td>a</table>",
         "fillFFFFFFFF:0,0,10,20 a@0,0 "},
        {"the first colour of a gradient", "<p style='background: linear-gradient(90deg,rgba(1,2,3,1),#fff 50%)'>a",
         "fillFF010203:0,0,400,20 a@0,0 "},
        {"a centred newsletter", "<table align=center width=200><tr><td>a</table>", "a@100,0 "},
        {"a centred newsletter with a largest width",
         "<center><table width='100%' style='max-width: 200px'><tr><td style='background: #123'>a</table></center>",
         "fillFF112233:100,0,200,20 a@100,0 "},
        {"a centred column", "<div style='max-width: 200px; margin: 0 auto'>a</div>", "a@100,0 "},
        {"one class of several",
         "<style>.card b { color: #fff; background: #123 }</style>"
         "<div class='card wide'><b>a</b></div>",
         "fillFF112233:0,0,10,20 a@0,0 "},
        {"lengths by the page's font", "<style>html { font-size: 10px }</style><p style='padding: 2rem'>a</p>",
         "a@20,20 "},
        {"room around buttons", "<a style='display: inline-block; padding: 5px 0'>a</a><p>b</p>", "a@0,5 b@0,30 "},
        {"a caption above its table", "<table><caption>a</caption><tr><td>b</table>", "a@0,0 b@0,20 "},
        {"cells only have a padding", "<table cellpadding=9><caption><b><i>a</i></b></caption></table>x",
         "a@0,0 x@0,20 "},
        {"a button in the middle", "<p align=center><a style='padding: 0 50px; display: inline-block'>aa</a>",
         "aa@190,0 "},
        {"text of a centred table", "<center><table width=200><tr><td>a</table></center>", "a@100,0 "},
        {"text that is centred by a style", "<div style='text-align: center'><table width=200><tr><td>a</table></div>",
         "a@95,0 "},
        {"a distance below the last paragraph", "<div><p style='margin-bottom: 9px'>a</p></div><div>b</div>",
         "a@0,0 b@0,29 "},
        {"a distance inside a card", "<div style='padding: 5px'><p style='margin: 9px 0'>a</p></div><div>b</div>",
         "a@5,14 b@0,48 "},
        {"a box in a cell", "<table><tr><td><div style='padding: 24px 0; background: #123'>a</div></table>b",
         "fillFF112233:0,0,10,68 a@0,24 b@0,68 "},
        {"a dot beside a paragraph",
         "<ul style='margin: 0'><li><p style='margin-top: 30px; margin-bottom: 0'>a</p></ul>", "a@40,30 •@25,30 "},
        {"a button with a width",
         "<a style='display: inline-block; width: 200px; text-align: center; background: #123'>aa</a>",
         "fillFF112233:0,0,200,20 aa@90,0 "},
        {"a button with a line height", "<a style='display: inline-block; line-height: 40px; background: #123'>aa</a>",
         "fillFF112233:0,0,20,36 aa@0,8 "},
        {"a button made of a cell", "<table><tr><td height=60 style='background: #123'>a</table>b",
         "fillFF112233:0,0,10,60 a@0,20 b@0,60 "},
        {"one distance between a paragraph and a list of paragraphs",
         "<p style='margin: 9px'>a</p><div style='margin: 9px 0'><div><p style='margin: 9px'>b", "a@9,9 b@9,38 "},
        {"a button that doesn't fit beside the text",
         "a <a style='display: inline-block; width: 385px; background: #123'>b c</a>",
         "a@0,0 fillFF112233:0,20,385,20 b@0,20 c@20,20 "},
        {"no distances at all", "<style>* { margin: 0 }</style><h1>a</h1><p>b", "a@0,0 b@0,20 "},
        {"distances after none", "<style>h1 { margin: 5px 0 } * { margin: 0 }</style><h1>a</h1><p>b", "a@0,5 b@0,30 "},
        {"a newsletter that may shrink", "<div style='width: 3000px; max-width: 50%; background: #123'>a</div>",
         "fillFF112233:0,0,200,20 a@0,0 "},
        {"the style of a missing body", "<title>x</title><style>body { margin: 9px }</style>a", "a@9,9 "},
        {"no border", "<style>p { border: 2px solid #123 }</style><p style='border: 0'>a", "a@0,0 "},
        {"a dotted line below the text", "<u style='text-decoration: underline dotted'>a</u>",
         "a@0,0 lineFF000000:1:0,17-10,17 "},
        {"no line", "<u style='text-decoration: none solid rgb(0, 0, 0)'>a</u>", "a@0,0 "},
        {"colours of old pages", "<body bgcolor=black text=black><p>a", "fillFF000000:0,0,400,20 a@0,0 "},
    };
    for (auto [what, html, painted] : cases) EXPECT_EQ(Screen(html).Painted(), painted) << what;
}

// The limit lies between 500 and 600. The element is a <b>, which would be bold without a style,
// so the light cases also show that the style wins, be it font-weight or the shorthand font.
TEST(ShownPagesTest, OnlyHeavyLettersAreBold) {
    const std::pair<const char*, bool> cases[] = {
        {"font-weight: 400", false}, {"font-weight: 500", false},     {"font-weight: 600", true},
        {"font-weight: bold", true}, {"font: 400 12pt Arial", false}, {"font: 700 12pt Arial", true},
    };
    for (auto [style, bold] : cases) {
        Screen screen(fmt::format("<b id=a style='{}'>a</b>", style));
        EXPECT_EQ(screen["a"].ActualFont().Style() == RFontStyle::Bold, bold) << style;
    }
}

// A link without a colour of its own gets a light or a dark blue, depending on what is behind it.
// The nearest background decides, including that of the link itself. If there is none, the colour
// of the text does: white text suggests a dark page, so the link becomes bright.
TEST(ShownPagesTest, LinksAreReadableOnAnyBackground) {
    const std::pair<const char*, bool> cases[] = {
        {"<body>{}", false},
        {"<body style='color: #fff'>{}", true},
        {"<body style='color: #fff'><p style='background: #fff; color: #f00'>{}", false},
        {"<body style='background: #fff'><p style='background: #123; color: #fff'>{}", true},
        {"<body style='color: #fff'><style>a {{ background: #fff }}</style>{}", false},
        {"<body><style>a {{ background: #123 }}</style>{}", true},
    };
    for (auto [page, bright] : cases) {
        // The page is a format string known only at run time, hence fmt::runtime. Doubled braces
        // in the cases become the single ones of the style sheet.
        Screen screen(fmt::format(fmt::runtime(page), "<a id=a href=x>a</a>"));
        EXPECT_EQ(screen["a"].Color(), bright ? "#8ab8ff" : "#0055bb") << page;
    }
}

TEST(ShownPagesTest, CornersAreRounded) {
    // Three radii are for the top left, top right and bottom right corner. The bottom left one
    // takes the value of the opposite corner, 2. The part behind the slash has no effect.
    Screen screen("<p id=a style='border-radius: 1px 2px 3px / 9px'>a</p><p id=b style='border-radius: 999px'>b</p>");
    CssBox& box = screen["a"];
    EXPECT_EQ(fmt::format("{} {} {} {}", box.ActualCornerNw(), box.ActualCornerNe(), box.ActualCornerSe(),
                          box.ActualCornerSw()),
              "1 2 3 2");
    EXPECT_EQ(RenderUtils::RadiiOf(screen["b"], {0, 0, 400, 20}).southWest, 10)
        << "the radius is limited to half of the box's height";
}

// Nothing is downloaded here, so the sizes must come from the styles and attributes alone.
TEST(ShownPagesTest, LoadingPicturesAndVideosLeaveRoomForTheText) {
    Screen screen(
        "<img id=wide src=a.png style='width: 100%'><img id=middle src=b.png width=100 "
        "style='display: block; margin: 0 auto'><div style='height: 0; overflow: hidden; padding-bottom: 56.25%'>"
        "<iframe id=film src='https://www.youtube.com/embed/abc' "
        "style='position: absolute; width: 100%; height: 100%'></iframe></div><p id=after>after</p>");
    EXPECT_NEAR(screen["wide"].Words()[0]->Height(), 22.8, 0.001);
    // The picture is a block 100 wide with automatic margins, so it starts at (400 - 100) / 2 =
    // 150.
    EXPECT_EQ(screen["middle"].Words()[0]->Left(), 150);
    const CssRect& film = *screen["film"].Words()[0];
    // The box around the video has no height but a padding of 56.25% of the width, which is 400 *
    // 0.5625 = 225. The video fills this padding, and the text has to start near its lower edge.
    EXPECT_EQ(film.Height(), 225);
    EXPECT_NEAR(screen.AreaOf("after").y, film.Top() + film.Height(), 10);
}

TEST(ShownPagesTest, PicturesFitTheirBoxesAndHaveAlternativeTexts) {
    Screen screen(
        "<div style='padding: 0 50px'><img id=wide src=a.png style='width: 100%; height: 30px'></div>"
        "<p><img src=b.png alt='a &amp; b'> c</p>");
    // Paints once while both pictures are still loading. The result doesn't matter.
    screen.Painted();
    ASSERT_EQ(screen.adapter.images.size(), 2u);
    screen.adapter.images[0].second(std::make_shared<PlainImage>(200, 100), "");
    screen.adapter.images[1].second(nullptr, "gone");
    screen.container.PerformLayout();
    // The failed picture may well be reported, so the errors aren't expected to be empty, only
    // free of trouble with the layout.
    EXPECT_EQ(screen.errors.find("layout"), std::string::npos) << screen.errors;
    // The styles win over the picture's own 200 x 100: the width is 400 less the paddings of 50 on
    // both sides, the height is the given 30.
    EXPECT_EQ(screen["wide"].Words()[0]->Width(), 300);
    EXPECT_EQ(screen["wide"].Words()[0]->Height(), 30);
    // The alternative text appears in place of the failed picture as ordinary words, with "&amp;"
    // decoded, and the text behind it follows on the same line.
    EXPECT_NE(screen.Words().find("a@10,30 &@30,30 b@50,30 c@70,30"), std::string::npos) << screen.Words();
}

TEST(ShownPagesTest, LinkTargetsHavePositionsAndDoNotCoverLinks) {
    Screen screen(
        "<p>a</p><a id=cups></a><p>b</p><table><tr><td>c<tr id=row><td>d</table>"
        "<a id=own href=x style='display: block'>e</a>");
    // An empty anchor still needs a position to scroll to, here below the first line. The row
    // comes after "a", "b" and "c", thus at 3 * 20 = 60.
    EXPECT_EQ(screen.container.GetElementRectangle("cups")->y, 20);
    EXPECT_EQ(screen.container.GetElementRectangle("row")->y, 60);
    // The last link is a block from y = 80 to 100 over the whole width, so it is hit far to the
    // right of its only letter. The anchors without an address mustn't get in its way.
    EXPECT_EQ(screen.container.GetLinkAt({300, 90}), "x");
}

}  // namespace
}  // namespace Html
