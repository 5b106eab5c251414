/*
 * Lays out small pieces of HTML on a Screen and compares the drawing calls, which Screen writes
 * down as text, with the expected string. The order of the entries is the order of painting, so
 * the strings check both places and layers. Pictures and video data arrive only when a test calls
 * the callback stored in the adapter. After an answer that can change sizes, the test calls
 * PerformLayout itself, because Screen merely notes the container's requests to refresh.
 */
#include <gtest/gtest.h>

#include "Screen.h"

namespace Html {
namespace {

TEST(PaintingTest, DrawsBoxesFromBackToFront) {
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {"background, then text", "<p style='background-color: #102030'>a</p>", "fillFF102030:0,0,400,20 a@0,0 "},
        {"borders along their middle", "<div style='border: 2px solid #ffffff; width: 96px'>a</div>",
         "lineFFFFFFFF:2:0,1-95,1 lineFFFFFFFF:2:1,0-1,24 lineFFFFFFFF:2:0,23-95,23 lineFFFFFFFF:2:95,0-95,24 a@2,2 "},
        {"rounded corners", "<div style='background-color: #ffffff; corner-radius: 4px'>a</div>",
         "polygonFFFFFFFF:37 a@0,0 "},
        {"lines under and through text", "<u>a</u><s>b</s>",
         "a@0,0 lineFF000000:1:0,17-10,17 b@10,0 lineFF000000:1:10,10-20,10 "},
        {"nothing that can't be seen", "<p style='visibility: hidden; background-color: #ffffff'>a</p>", ""},
    };
    for (auto [what, html, drawn] : cases) EXPECT_EQ(Screen(html).Painted(), drawn) << what;
}

TEST(PaintingTest, PathsWithArcsHaveNoGaps) {
    struct Graphics final : PlainGraphics {
        // Keeps the corners themselves, since PlainGraphics would write down only their number.
        void DrawPolygon(const RBrush&, std::span<const RPoint> piece) override {
            corners.insert(corners.end(), piece.begin(), piece.end());
        }
        std::vector<RPoint> corners;
    } graphics;
    RGraphicsPath path;
    path.Start(0, 0);
    path.LineTo(10, 0);
    path.ArcTo(20, 10, 10, RGraphicsPath::Corner::TopRight);
    graphics.DrawPath(RPen{RColor::White, 4}, path);
    // The loop below reads the corners in groups of four, so a wrong number must end the test
    // here.
    ASSERT_EQ(graphics.corners.size(), 4u * 9);
    // Corners 0 and 3 of each piece must be corners 1 and 2 of the piece before it. For the second
    // piece, corner 4 equals corner 1 and corner 7 equals corner 2.
    for (size_t next = 4; next < graphics.corners.size(); next += 4) {
        EXPECT_EQ(graphics.corners[next], graphics.corners[next - 3]);
        EXPECT_EQ(graphics.corners[next + 3], graphics.corners[next - 2]);
    }
}

TEST(PaintingTest, ScrollingMovesAllButFixedBoxes) {
    Screen screen("<p>a</p><div style='position: fixed; left: 50px; top: 5px'>b</div><p style='height: 900px'>c</p>");
    // Without scrolling, "c" is at y = 20, as the fixed box takes no room between the paragraphs.
    // An offset of -15 moves it to 5.
    screen.container.SetScrollOffset({0, -15});
    EXPECT_EQ(screen.Painted(), "a@0,-15 c@0,5 b@50,5 ");
    screen.container.SetScrollOffset({0, -200});
    EXPECT_EQ(screen.Painted(), "b@50,5 ") << "only the visible part is drawn";
}

TEST(PaintingTest, RepeatsBackgroundPictures) {
    const std::pair<const char*, const char*> cases[] = {
        {"no-repeat; background-position: right bottom", "tiles:360,70,40,30@360,70 "},
        {"repeat-x; background-position: 0 0", "tiles:0,0,400,30@0,0 "},
        {"repeat-y; background-position: left top", "tiles:0.5,0,40,100@0.5,0 "},
        {"repeat; background-position: 5px 5px", "tiles:0,0,400,100@180.5,35.5 "},
        {"repeat; background: url(a.png) no-repeat center/cover", "tiles:180.5,35.5,40,30@180.5,35.5 "},
    };
    for (auto [style, drawn] : cases) {
        // Each case continues the declaration of background-repeat and may add further ones after
        // a semicolon. "right bottom" puts a 40 x 30 picture at 400 - 40 = 360 and 100 - 30 = 70.
        Screen screen(std::string("<div style='height: 100px; background-image: url(a.png); background-repeat: ") +
                      style + "'></div>");
        ASSERT_EQ(screen.adapter.images.size(), 1u);
        screen.adapter.images[0].second(std::make_shared<PlainImage>(40, 30), "");
        EXPECT_EQ(screen.Painted(), drawn) << style;
        // The box has a fixed height, so the arriving picture asks for a new painting but not for
        // a new layout.
        EXPECT_EQ(screen.refreshes, "paint ");
    }
}

TEST(PaintingTest, MissingPicturesAreShownAsAFrame) {
    Screen screen("<img src=a.png width=100 height=50>");
    EXPECT_NE(screen.Painted().find("line"), std::string::npos) << "a frame is shown while the picture loads";
    // A null picture stands for a failed download. The second argument is the reason, which ends
    // up in brackets in the error message.
    screen.adapter.images[0].second(nullptr, "no such host");
    screen.container.PerformLayout();
    EXPECT_NE(screen.Painted().find("lineFFA0A0A0:2"), std::string::npos);
    EXPECT_EQ(screen.errors, "Failed to load image from URL: https://example.com/news/a.png (no such host)\n");
}

TEST(FrameTest, ShowsVideosOfAKnownService) {
    Screen screen(
        "<iframe src='https://www.youtube.com/embed/abc/'></iframe><iframe src='https://example.com/x'></iframe>");
    // Only the first frame asks for data. The slash at the end of its address must not become part
    // of the video's name.
    ASSERT_EQ(screen.adapter.texts.size(), 1u);
    EXPECT_NE(screen.adapter.texts[0].first.find("/abc?"), std::string::npos);
    // The answer has escaped quotes and slashes, which must be gone from the title, the link and
    // the picture's address. The picture is requested only once this answer has named it.
    screen.adapter.texts[0].second(200,
                                   R"({"media$title":{"$t":"A \"new\" season"},"link":[{"href":"https:\/\/films\/1"}],
        "media$thumbnail":[{"url":"https:\/\/pictures\/1.jpg","yt$name":"hqdefault"}]})");
    screen.container.PerformLayout();
    const std::string painted = screen.Painted();
    EXPECT_NE(painted.find("A \"new\" season@3,3"), std::string::npos) << painted;
    ASSERT_EQ(screen.adapter.images.size(), 1u);
    EXPECT_EQ(screen.adapter.images[0].first, "https://pictures/1.jpg");
    EXPECT_EQ(screen.container.GetLinkAt({100, 100}), "https://films/1");
    EXPECT_EQ(screen.errors, "");
}

}  // namespace
}  // namespace Html
