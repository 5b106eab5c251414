/*
 * Parses snippets of HTML and checks the tree of object configurations that comes out, without
 * creating anything on a screen. Each snippet is wrapped in a body and read by a new reader, whose
 * configuration the tests then look into. Positions and sizes stay text with their units, while
 * pictures, buttons, timers and the like are components of their object.
 */
#include "platform/services/popups/page/PageReader.h"

#include <gtest/gtest.h>

using namespace Harrowen::Platform;
using namespace Harrowen::Platform::Popups;

namespace {

struct PageReaderTest : testing::Test {
    Engine::World world;
    PlatformLogger logger{PlatformThreading(), {}, [] { return LogIdentity(); }};
    std::unique_ptr<PageReader> reader;

    const std::list<ObjectConfig>& Read(const std::string& body, Engine::Vector2 size = {1920, 1080}) {
        // The returned list belongs to this reader, so references into it are valid only until the
        // next call. The 7 is the countdown that timers in the page receive.
        reader = std::make_unique<PageReader>(logger, size, 7);
        reader->ParseHtml("<html><body>" + body + "</body></html>");
        return reader->Config.Objects;
    }
    /// Returns x, y, width and height of an object with this style.
    std::string Place(const std::string& style) {
        // A position that isn't set is an empty string and leaves only its space, so an object
        // without any style gives two spaces followed by "100% 100%".
        const ObjectConfig& object = Read("<div style='" + style + "'></div>").front();
        return object.Position.X + " " + object.Position.Y + " " + object.Size.Width + " " + object.Size.Height;
    }
};

// Casting to a reference throws if the first component has another type, and at() throws if there
// is none, so a wrong component fails the test instead of being read.
template <class Config>
const Config& The(const ObjectConfig& object) {
    return dynamic_cast<const Config&>(*object.Components.at(0));
}

}  // namespace

TEST_F(PageReaderTest, ReadsPositionsAndSizes) {
    // A width that would leave the parent is cut: from 75% only 25% remain. A distance from the
    // right is turned into one from the left, 100 - 10 - 50 = 40. With left and right both 0, a
    // width of 50% is centered at 25%, but if all four edges are 0, the object fills its parent
    // and its width is ignored.
    const std::pair<const char*, const char*> cases[] = {
        {"", "  100% 100%"},
        {"left: 10%; top: 5%; width: 20vw; height: 30%", "10% 5% 20vw 30%"},
        {"left: 75%; width: 50%", "75%  25% 100%"},
        {"position: absolute; top: 0; left: 0; right: 0; bottom: 0; width: 5%", "0% 0% 100% 100%"},
        {"position: absolute; width: 50%; right: 10%", "40%  50% 100%"},
        {"position: absolute; height: 25%; bottom: 25%", " 50% 100% 25%"},
        {"position: absolute; width: 50%; left: 0; right: 0", "25%  50% 100%"},
    };
    for (const auto& [style, place] : cases) EXPECT_EQ(Place(style), place) << style;
    EXPECT_THROW(Place("left: 10px"), std::invalid_argument);
    // A positive angle turns clockwise in CSS, and the configuration has the opposite sign.
    EXPECT_EQ(Read("<div style='transform: rotate(45deg)'></div>").front().Rotation, -45);
}

TEST_F(PageReaderTest, ReadsTextsPicturesAndButtons) {
    const auto& objects = Read(R"page(<style>h1 { font: 24pt Pricefont; color: #FFF; text-align: center }</style>lost
        <div class=box>Fly <b>lost</b> now<h1>Half-price</h1></div>
        <a href="popuptool://close" style="background-image: url(Close.gif)"></a>
        <button id=trigger-offer-2 disabled></button>
        <span class=timer endDateTime="2026-01-02" timerFormat=seconds></span>
        <video><source type="video/mp4" src="https://x/y.mp4"></video>
        <p custom-renderer=badge level=3>inner</p>)page");
    // The six are the div, the link, the button, the span, the video and the last paragraph. The
    // style element and the loose text directly in the body give no objects.
    ASSERT_EQ(objects.size(), 6u);
    auto next = objects.begin();
    const ObjectConfig& box = *next++;
    ASSERT_EQ(box.Objects.size(), 3u);
    const auto& plain = The<LabelConfig>(box.Objects.front());
    EXPECT_EQ(plain.Text + "|" + plain.Font.Family + "|" + plain.HorizontalAlignment + plain.VerticalAlignment,
              "Fly|default|lefttop");
    const auto& title = The<LabelConfig>(box.Objects.back().Objects.front());
    // The font's family and the color are converted to lower case, so "Pricefont" and "pricefont"
    // are the same font. The file name of the picture below keeps its capital letter.
    EXPECT_EQ(title.Text + "|" + title.Font.Family + "|" + title.Font.Color + "|" + title.HorizontalAlignment,
              "Half-price|pricefont|#fff|center");
    EXPECT_EQ(title.Font.Size, 24);
    // The style says nothing about weight; the text is bold because it is a heading.
    EXPECT_TRUE(title.Font.Bold);
    EXPECT_EQ(reader->RequiredFonts, (std::vector<std::string>{"default", "pricefont"}));

    EXPECT_EQ(The<GifConfig>(*next).Location, "Close.gif");
    // The link has two components: its background comes first and the button second.
    EXPECT_EQ(dynamic_cast<const ButtonConfig&>(*next->Components.at(1)).Event, "popuptool://close");
    EXPECT_TRUE(The<ButtonConfig>(*++next).Disabled);
    // Without an address, the button is recognized by its id, which is passed on as its name.
    EXPECT_EQ(next->TagName + The<ButtonConfig>(*next).Name, "buttontrigger-offer-2");
    EXPECT_EQ(The<TimerConfig>(*++next).endDateTime, "2026-01-02");
    // The timer gets the countdown from the reader even though the page gives it an end date; both
    // are passed on.
    EXPECT_EQ(The<TimerConfig>(*next).countdownTime, 7);
    EXPECT_EQ(The<VideoConfig>(*++next).url, "https://x/y.mp4");
    EXPECT_EQ(The<CustomConfig>(*++next).InternalText, "inner");
}

TEST_F(PageReaderTest, ChoosesPicturesBySizeOfTheScreen) {
    const char* page = "<div style='background-image-landscape: url(wide.png)'></div>";
    EXPECT_EQ(The<ImageConfig>(Read(page).front()).Location, "wide.png");
    // On a screen higher than wide, the landscape picture is left out entirely, so the object has
    // no component for it.
    EXPECT_TRUE(Read(page, {1080, 1920}).front().Components.empty());
}

TEST_F(PageReaderTest, RefusesPagesWithoutABody) {
    // The reader is used directly here because the helper adds a body to everything it reads.
    PageReader broken(logger, {1920, 1080}, 0);
    EXPECT_THROW(broken.ParseHtml("<div>news</div>"), std::runtime_error);
}
