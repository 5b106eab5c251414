#include <gtest/gtest.h>

#include "Screen.h"
#include "libs/html/container/HtmlRendererUtils.h"
#include "libs/html/container/StylesheetLoadHandler.h"
#include "libs/html/parsing/WebReference.h"

namespace Html {
namespace {

TEST(ContainerTest, ReportsWhichLinkWasClicked) {
    Screen screen("<p>one <a href=two.html>two</a></p><a href='#Below'>three</a><p id=below>four</p>");
    std::string links;
    screen.container.LinkClicked.Add([&](HtmlLinkClickedEventArgs& args) { links += args.link + " "; });
    RPoint place;
    screen.container.ScrollChange.Add([&](RPoint to) { place = to; });
    const auto click = [&](RPoint at) {
        screen.left = true;
        screen.container.HandleMouseDown(screen, at);
        screen.left = false;
        screen.container.HandleMouseUp(screen, at, true);
    };
    click({5, 5});
    EXPECT_EQ(links, "");
    click({45, 5});
    click({5, 25});
    EXPECT_EQ(links, "two.html #Below ");
    EXPECT_EQ(place, (RPoint{0, 40}));
    const std::vector<LinkElementData> all = screen.container.GetLinks();
    ASSERT_EQ(all.size(), 2u);
    EXPECT_EQ(all[1].AnchorId(), "Below");
    screen.container.HandleMouseMove(screen, {45, 5});
    EXPECT_EQ(screen.cursor, "hand");
    screen.container.HandleMouseMove(screen, {5, 5});
    EXPECT_EQ(screen.cursor, "text");
}

TEST(ContainerTest, LinksLeadToPlacesInThePage) {
    const std::pair<const char*, double> cases[] = {{"#more", 40}, {"#%C3%BCber", 60}, {"#top", 0}, {"#none", -1}};
    for (auto [link, top] : cases) {
        Screen screen(fmt::format("<a href='{}'>go</a><p>a</p><a name=more>b</a><p id=über>c</p>", link));
        double place = -1;
        screen.container.ScrollChange.Add([&](RPoint to) { place = to.y; });
        screen.Drag({5, 5}, {5, 5});
        EXPECT_EQ(place, top) << link;
    }
}

TEST(ContainerTest, SelectsAndCopiesText) {
    const char* const page = "<p>one two</p><ul><li>three</li></ul><table><tr><td>four</td><td>five</td></tr></table>";
    const std::tuple<RPoint, RPoint, const char*> cases[] = {
        {{0, 5}, {72, 5}, "one two"},      {{10, 5}, {48, 5}, "ne t"}, {{48, 5}, {10, 5}, "ne t"},
        {{42, 5}, {72, 45}, "two\n\nthr"}, {{0, 5}, {0, 6}, ""},       {{78, 80}, {2, 80}, "four five"},
    };
    for (auto [from, to, selected] : cases) {
        Screen screen(page);
        screen.Drag(from, to);
        screen.container.CopySelection();
        EXPECT_EQ(screen.adapter.clipboard, selected);
    }
    Screen screen(page);
    screen.container.SelectAll(screen);
    EXPECT_EQ(screen.container.SelectedText(), "one two\n\nthree\n\nfour five");
    EXPECT_NE(screen.Painted().find("fillA93399FF:0,0,"), std::string::npos);
    screen.container.ClearSelection();
    EXPECT_EQ(screen.container.SelectedText(), "");
}

TEST(ContainerTest, SelectsRightToLeftText) {
    Screen screen("<p dir=rtl style='margin-right: 20px'>אב גד</p>");
    screen.Drag({390, 5}, {300, 5});
    EXPECT_EQ(screen.container.SelectedText(), "אב גד");
    const std::string painted = screen.Painted();
    for (const char* area : {":350,0,30,", ":330,0,20,"}) EXPECT_NE(painted.find(area), std::string::npos) << painted;
}

TEST(ContainerTest, CalculatesTheSizeOfASurface) {
    using HtmlRendererUtils::AutoSize;
    // The text is 180 wide on one line. Each line is 20 high.
    Screen screen("<p align=center>one two three four</p>", 0);
    HtmlContainerInt& page = screen.container;
    EXPECT_EQ(page.ActualSize(), (RSize{180, 20}));
    EXPECT_EQ(screen.Words(), "one@0,0 two@40,0 three@80,0 four@140,0")
        << "without a given width, text is centred in its own width";
    EXPECT_EQ(HtmlRendererUtils::MeasureHtmlByRestrictions(page, {}, {100, 0}), (RSize{100, 40}));
    EXPECT_EQ(HtmlRendererUtils::MeasureHtmlByRestrictions(page, {300, 50}, {}), (RSize{300, 50}));
    EXPECT_EQ(HtmlRendererUtils::Layout(page, {100, 10}, {}, {}, AutoSize::HeightOnly), (RSize{100, 40}));
    EXPECT_EQ(HtmlRendererUtils::Layout(page, {100, 10}, {0, 90}, {}, AutoSize::HeightOnly), (RSize{100, 90}));
    EXPECT_EQ(HtmlRendererUtils::Layout(page, {100, 10}, {}, {}, AutoSize::None), (RSize{100, 10}));
    EXPECT_EQ(HtmlRendererUtils::Layout(page, {}, {}, {100, 0}, AutoSize::Both), (RSize{100, 40}));
    EXPECT_EQ(HtmlRendererUtils::Layout(page, {}, {}, {}, AutoSize::Both), (RSize{180, 20}));
}

TEST(ContainerTest, ReportsBoxesThatChangeUnderThePointer) {
    Screen screen("<style>a:hover { color: #ff0000 } p:hover { color: #00ff00 }</style><a href=x>a</a><b>b</b>");
    ASSERT_EQ(screen.container.HoverBoxes().size(), 1u);
    const auto& [box, block] = screen.container.HoverBoxes()[0];
    EXPECT_EQ(box->TagName(), "a");
    EXPECT_EQ(*block->Properties().Find("color"), "#ff0000");
    EXPECT_NE(box->Color(), "#ff0000");
    screen.container.Clear();
    EXPECT_TRUE(screen.container.HoverBoxes().empty());
}

TEST(ContainerTest, WritesPagesAsHtml) {
    Screen screen("<p class=note style='color: #ff0000'>a &lt; <b>b</b></p><br>");
    EXPECT_NE(screen.container.GetHtml(HtmlGenerationStyle::None)
                  .find("<p class=\"note\" style=\"color: #ff0000\">a &lt; <b>b</b></p><br/>"),
              std::string::npos);
    screen.Drag({0, 5}, {55, 5});
    const std::string selected = screen.container.SelectedHtml();
    EXPECT_NE(selected.find("color: #ff0000;"), std::string::npos) << selected;
    EXPECT_NE(selected.find("<!--StartFragment-->"), std::string::npos) << selected;
}

TEST(FontsTest, AreCreatedOnceAndReplacedIfMissing) {
    struct Adapter final : RAdapter {
        Adapter() : RAdapter({400, 300}) {}
        std::shared_ptr<RFont> CreateFont(const std::string& family, double size, RFontStyle style) override {
            made += fmt::format("{}{:g}{} ", family, size, style & RFontStyle::Bold ? "b" : "");
            if (style & RFontStyle::Bold) throw std::runtime_error("there is no bold one");
            return std::make_shared<PlainFont>();
        }
        RColor GetColorInt(std::string_view) const override { return {}; }
        std::string made;
    } adapter;
    FontsHandler& fonts = adapter.Fonts();
    fonts.AddFontFamily("Inter");
    fonts.AddFontFamilyMapping("Arial", "inter");
    EXPECT_TRUE(fonts.IsFontExists("ARIAL"));
    EXPECT_FALSE(fonts.IsFontExists("Times"));
    const RFont& font = adapter.GetFont("arial", 10, RFontStyle::Regular);
    EXPECT_EQ(&adapter.GetFont("INTER", 10, RFontStyle::Regular), &font);
    adapter.GetFont("Times", 10, RFontStyle::Bold);
    EXPECT_EQ(adapter.made, "inter10 times10b times10 ");
}

TEST(WebReferenceTest, ResolvesReferencesLikeABrowser) {
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {"https://a.com/x/y?q=1", "z.png", "https://a.com/x/z.png"},
        {"https://a.com/x/y", "../../z/./w", "https://a.com/z/w"},
        {"https://a.com", "z", "https://a.com/z"},
        {"https://a.com/x", "/y?r#s", "https://a.com/y?r#s"},
        {"https://a.com/x?q", "#part", "https://a.com/x?q#part"},
        {"https://a.com/x?q", "?r", "https://a.com/x?r"},
        {"https://a.com/x", "//b.com/y", "https://b.com/y"},
        {"https://a.com/x", " mailto:b@c.d ", "mailto:b@c.d"},
    };
    for (auto [base, reference, address] : cases) EXPECT_EQ(ResolveReference(base, reference), address);
    EXPECT_EQ(HostOf("https://me:secret@a.com:80/x"), "a.com");
    EXPECT_FALSE(IsWebAddress("file:///etc/passwd"));
    EXPECT_FALSE(IsWebAddress("https:x"));
    EXPECT_EQ(
        StylesheetLoadHandler::CorrectRelativeUrls("a{b:URL('c.png')} d{e:url(https://f/g)}", "https://a.com/x/y"),
        "a{b:URL(https://a.com/x/c.png)} d{e:url(https://f/g)}");
}

}  // namespace
}  // namespace Html
