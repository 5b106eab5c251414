/*
 * Loads pages from a local HTTP server and checks what the view shows and what it passes on to its
 * host. The fixture turns the callbacks into lines of one list: a status, an error with its
 * reason, a link for the host or an address for the browser. Load empties the list and runs frames
 * until a line arrives, so a test registers its answers with the server first. Pictures may arrive
 * after that line, and tests that need them keep running frames until the layout has their size.
 */
#include "libs/html/ui/WebPage.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/device/Device.h"
#include "engine/render/PictureFile.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/InterfaceTree.h"
#include "support/Await.h"
#include "support/HttpServer.h"

namespace Html {
namespace {

using testing::ElementsAre;

std::string PngOf(int width, int height) {
    const std::vector<std::byte> file = Engine::EncodePng(Engine::Picture(width, height, 0xFF0000FF));
    // Passes the length explicitly, because a PNG contains zero bytes that would end a C string.
    return {reinterpret_cast<const char*>(file.data()), file.size()};
}

struct WebPageTest : testing::Test {
    WebPageTest() {
        canvas.Add<Engine::Canvas>();
        // No real browser starts during the tests; the address becomes an event instead.
        Engine::Device::Of(world).SetBrowser([this](const std::string& url) {
            events.push_back("browser " + url);
            return true;
        });
        // Links with the scheme "game" are reported through OnLink, and links to other web pages
        // go to the browser callback above.
        page =
            std::make_unique<WebPage>(Dravo::WebView::Settings{.hostObject = &canvas,
                                                               .supportedSchemes = {"game"},
                                                               .options = Dravo::WebView::OpenLinksInExternalBrowser});
        page->OnFinished.Add([this](int status, const std::string&) { events.push_back(std::to_string(status)); });
        page->OnError.Add(
            [this](int, const std::string&, const std::string& why) { events.push_back("error " + why); });
        page->OnLink.Add([this](const std::string& link) { events.push_back("link " + link); });
        page->Show(false, 0);
    }
    /// Loads the page and waits until it is laid out or has failed.
    void Load(const std::string& url) {
        // A line left over from an earlier load would end the wait below at once.
        events.clear();
        page->Load(url);
        Support::RunUntil(world, [&] { return !events.empty(); });
        Frame();
    }
    void Frame() {
        world.RunFrame(0.02);
        Engine::InterfaceTree::Of(world).Paint();
    }
    HtmlContainerInt& Container() { return page->View().Container(); }
    CssBox& Box(std::string_view id) { return *DomUtils::GetBoxById(*Container().Root(), id); }
    // Calls the link handler directly, without a mouse. Box dereferences what it finds, so the id
    // must exist in the page shown.
    void Follow(std::string_view id) { Container().HandleLinkClicked(Box(id)); }

    Engine::World world{{.content = "content"}};
    Engine::Entity& canvas = Engine::Entity::Create("Canvas");
    Support::HttpServer server;
    std::vector<std::string> events;
    // Declared last and so destroyed first, while the world, the canvas and the list that its
    // callbacks write to still exist.
    std::unique_ptr<WebPage> page;
};

TEST_F(WebPageTest, ShowsAPageWithItsPicturesAndStyleSheets) {
    // From /news/today, "../look.css" leads to /look.css and "jet.png" to /news/jet.png. The style
    // sheet's own "sky.png" is relative to the sheet and leads to /sky.png.
    server.Answer("/news/today", {.body = "<link rel=stylesheet href='../look.css'><p id=text>Hello</p>"
                                          "<img id=picture src=jet.png>"});
    server.Answer("/look.css", {.body = "p { margin: 0; color: tomato; background-image: url('sky.png') }"});
    server.Answer("/news/jet.png", {.body = PngOf(60, 30), .headers = {{"Content-Type", "image/png"}}});
    // This answer is no picture. The page must still finish with status 200 and keep its colour.
    server.Answer("/sky.png", {.body = "no picture", .headers = {{"Content-Type", "text/html"}}});
    Load(server.Url("/news/today"));
    EXPECT_THAT(events, ElementsAre("200"));
    // Tomato is #FF6347 in CSS; the FF in front makes it opaque.
    EXPECT_EQ(Box("text").ActualColor(), RColor(0xFFFF6347));
    // The image is the first word of its box and gets the width 60 once its file has been decoded.
    Support::RunUntil(world, [&] {
        Frame();
        return Box("picture").Words()[0]->Width() == 60;
    });
    EXPECT_EQ(Box("picture").Words()[0]->Height(), 30);
}

TEST_F(WebPageTest, NarrowViewsGetTheLayoutForNarrowWindows) {
    Engine::RectTransform& area = Engine::RectTransform::Of(page->View().Owner());
    const float width = area.Size().x;
    server.Answer("/news", {.body = "<style>#wide { display: none } @media (max-width: 300px) { #narrow { display: "
                                    "none } #wide { display: block } }</style><p id=wide>a</p><p id=narrow>b</p>"});
    Load(server.Url("/news"));
    EXPECT_EQ(Box("narrow").Display(), "block");
    // Resizes the scrolling area around the view. The assertion then makes sure that the view
    // itself has become narrower, without which the second load would prove nothing.
    Engine::RectTransform::Of(page->View().Area().Owner()).SetSize({300, 500});
    ASSERT_LT(area.Size().x, width);
    Load(server.Url("/news"));
    EXPECT_EQ(Box("narrow").Display(), "none");
}

TEST_F(WebPageTest, ResolvesPicturesAgainstTheAddressAfterRedirects) {
    // The picture tells which address is the base: "jet.png" leads to /jet.png from /news, but to
    // /news/jet.png from /news/.
    server.Answer("/news", {.status = 301, .headers = {{"Location", "/news/"}}});
    server.Answer("/news/", {.body = "<img id=picture src=jet.png><a id=up href='#'>up</a>"});
    server.Answer("/news/jet.png", {.body = PngOf(60, 30), .headers = {{"Content-Type", "image/png"}}});
    Load(server.Url("/news"));
    Support::RunUntil(world, [&] {
        Frame();
        return Box("picture").Words()[0]->Width() == 60;
    });
    int scrolled = 0;
    // Adds 1 for a scroll to the top and 0 for any other position, so the result 1 means exactly
    // one jump to the top.
    Container().ScrollChange.Add([&](RPoint place) { scrolled += place.y == 0; });
    Follow("up");
    EXPECT_EQ(scrolled, 1);
    EXPECT_THAT(events, ElementsAre("200")) << "links within the page open no browser";
}

/// Each picture has one pixel, but its file is nearly 8 MB large.
TEST_F(WebPageTest, StopsLoadingPicturesThatAreTooLargeTogether) {
    // The bytes after the end of the PNG don't change the picture, but they count towards the size
    // of the download.
    std::string pictures, heavy = PngOf(1, 1) + std::string(7'900'000, 'x');
    for (int i = 0; i < 30; ++i) pictures += "<img src=" + std::to_string(i) + ".png>";
    server.Answer("/page", {.body = pictures});
    for (int i = 0; i < 30; ++i) {
        server.Answer("/" + std::to_string(i) + ".png", {.body = heavy, .headers = {{"Content-Type", "image/png"}}});
    }
    int refused = 0;
    Container().RenderError.Add(
        [&](auto, const std::string& message) { refused += message.find("too many pictures") != message.npos; });
    Load(server.Url("/page"));
    Support::RunUntil(world, [&] { return refused >= 20; });
    // At 7.9 million bytes each, twelve pictures stay below 100 million (94.8 million) and
    // thirteen exceed it. Together with the page itself this remains under 15 requests.
    EXPECT_LT(server.Requests().size(), 15u);
    uintmax_t kept = 0;
    for (auto& file : std::filesystem::directory_iterator(world.Options().data / "pages")) kept += file.file_size();
    EXPECT_LE(kept, 100'000'000u);
}

TEST_F(WebPageTest, FollowsOnlySafeLinks) {
    server.Answer("/page", {.body = "<a id=a href='game://season'>a</a><a id=b href=other>b</a>"
                                    "<a id=c href='file:///etc/passwd'>c</a><a id=d href='javascript:x'>d</a>"});
    Load(server.Url("/page"));
    for (const char* link : {"a", "b", "c", "d"}) Follow(link);
    // Links a and b lead to one event each, and c and d to none. The matcher checks the order and
    // the number of events as well, so an extra one would fail.
    EXPECT_THAT(events, ElementsAre("200", "link game://season", "browser " + server.Url("/other")));
}

TEST_F(WebPageTest, ReturnsToThePreviousPage) {
    server.Answer("/one", {.body = "<p id=one>one</p>"});
    server.Answer("/two", {.body = "<p id=two>two</p>"});
    Load(server.Url("/one"));
    EXPECT_FALSE(page->CanGoBack());
    Load(server.Url("/two"));
    ASSERT_TRUE(page->CanGoBack());
    // GoBack doesn't run through Load, so the list has to be emptied by hand before waiting.
    events.clear();
    page->GoBack();
    Support::RunUntil(world, [&] { return !events.empty(); });
    EXPECT_TRUE(DomUtils::GetBoxById(*Container().Root(), "one"));
    // Going back takes the page off the history instead of adding to it. With "one" shown again,
    // nothing lies before it.
    EXPECT_FALSE(page->CanGoBack());
}

TEST_F(WebPageTest, ReportsWhyAPageCannotBeShown) {
    server.Answer("/cut", {.body = "half of it", .send = Support::HttpAnswer::Cut});
    server.Answer("/long", {.body = std::string(1'100'000, 'x')});
    std::string nested;
    for (int i = 0; i < 600; ++i) nested += "<table><tr><td>";
    server.Answer("/deep", {.body = nested});
    // An answer with status 404 counts as a finished page, not as an error.
    Load(server.Url("/missing"));
    EXPECT_THAT(events, ElementsAre("404"));
    Load("file:///etc/passwd");
    EXPECT_THAT(events, ElementsAre("error only pages of the web can be shown"));
    Load(server.Url("/long"));
    EXPECT_THAT(events, ElementsAre("error it is too long"));
    // For a broken transfer and for 600 nested tables the wording is left open. What counts is
    // exactly one event: the host is told, and told once.
    for (const char* path : {"/cut", "/deep"}) {
        Load(server.Url(path));
        EXPECT_EQ(events.size(), 1u) << path;
    }
}

TEST_F(WebPageTest, CanBeDestroyedWhileLoading) {
    server.Answer("/slow", {.body = "x", .delay = std::chrono::milliseconds(50)});
    // Calls the page directly, since the fixture's Load would wait for the end.
    page->Load(server.Url("/slow"));
    world.RunFrame(0.02);
    page.reset();
    // At least 100 milliseconds pass here, longer than the server's delay of 50. The answer thus
    // falls due while the world still runs but the page is gone.
    for (int i = 0; i < 100; ++i) {
        world.RunFrame(0.002);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_TRUE(events.empty());
}

}  // namespace
}  // namespace Html
