/*
 * Drives a page view through the frames of a world and checks what a user would notice: selected
 * and copied text, scrolling, the cursor, the menu and what is painted. The fixture puts one view
 * on a canvas and catches clipboard text in a string. Show hands over the HTML and runs frames
 * until a new layout is counted; Do queues one input event and runs a frame; At turns page pixels
 * into the screen positions that events need. Tests with a pointer therefore call Show before they
 * send events.
 */
#include "libs/html/ui/PageView.h"

#include <gtest/gtest.h>

#include "engine/device/Device.h"
#include "engine/input/Input.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/InterfaceTree.h"
#include "engine/ui/Screen.h"

namespace Html {
namespace {

using namespace Engine;

/// A view as large as the screen. One pixel is one unit.
struct PageViewTest : testing::Test {
    PageViewTest() {
        Engine::Screen::Of(world).SetSize({1920, 1080});
        canvas.Add<Canvas>();
        view = &PageView::Create(canvas);
        Device::Of(world).SetClipboard([this](const std::string& text) { copied = text; });
    }
    // The style rules in front of the HTML remove the margins, so the first line starts at the
    // page's corner. In CSS 30pt are 40px, so a position such as At(2, 20) falls inside that line.
    void Show(const std::string& html) {
        view->Container().SetHtml("<style>body { margin: 0 } p { margin: 0; font-size: 30pt }</style>" + html);
        view->Container().RequestRefresh(true);
        // On a busy machine, measuring the words takes several frames.
        for (const int before = view->Container().LayoutCount(); view->Container().LayoutCount() == before;) Frame();
        // The loop ends as soon as the count changes. This frame then runs and paints with the
        // finished layout.
        Frame();
    }
    // Runs 0.02 seconds of the world and paints afterwards, so checks see the state after both
    // steps.
    void Frame() {
        world.RunFrame(0.02);
        InterfaceTree::Of(world).Paint();
    }
    // Gives the event a frame of its own. A press, a move and a release pushed together would
    // reach the view in a single frame instead.
    template <class Event>
    void Do(Event event) {
        Input::Of(world).Queue().Push(std::move(event));
        Frame();
    }
    /// Converts pixels of the page, measured from its upper left corner, to a position on the screen.
    Vector2 At(double x, double y) { return view->ToScreen({x, y}); }

    World world{{.content = "content"}};
    // Create isn't told which world to use, so the world has to exist by now. Members are
    // initialised in the order of their declaration, which keeps it above this line.
    Entity& canvas = Entity::Create("Canvas");
    PageView* view = nullptr;
    std::string copied;
};

TEST_F(PageViewTest, TheMouseSelectsAndFingersScroll) {
    Show("<p id=text>Hello pilots</p><p style='height: 3000px'>x</p>");
    const double width = view->Container().Root()->GetMinimumWidth();
    Do(MouseMove{At(2, 20)});
    EXPECT_EQ(Device::Of(world).GetCursor(), Device::Cursor::Text);
    Do(MouseButtonChange{MouseButton::Left, true});
    // The drag ends at x = 900, far to the right of the text, and y stays at 20. So the selection
    // must end with the first line and not reach into the tall paragraph below.
    for (double x : {20.0, width, 900.0}) Do(MouseMove{At(x, 20)});
    Do(MouseButtonChange{MouseButton::Left, false});
    EXPECT_EQ(view->Container().SelectedText(), "Hello pilots");
    // No release follows, so Control is still held when C is pressed.
    Do(KeyChange{Key::LeftControl, true});
    Do(KeyChange{Key::C, true});
    EXPECT_EQ(copied, "Hello pilots");
    EXPECT_EQ(view->Container().ScrollOffset().y, 0);

    // The finger moves up from 400 to 200, by 200 pixels. The offset turns negative as the page
    // scrolls down, and the check accepts half of that way.
    Do(TouchChange{0, TouchPhase::Began, At(500, 400)});
    for (double y : {380.0, 300.0, 200.0}) Do(TouchChange{0, TouchPhase::Moved, At(500, y)});
    Do(TouchChange{0, TouchPhase::Ended, At(500, 200)});
    Frame();
    EXPECT_LT(view->Container().ScrollOffset().y, -100);
    EXPECT_EQ(view->Container().LayoutCount(), 1) << "scrolling needs no new layout";
}

TEST_F(PageViewTest, KeysCopyByTheirLettersWhereverThePointerIs) {
    // Swaps the letters of two keys, as on a French keyboard. Control with Key::A then means
    // Control+Q and must select nothing, while Key::Q types the A that selects the whole text.
    Input::Of(world).SetLayout([](Key key) { return key == Key::Q ? "A" : key == Key::A ? "Q" : ""; });
    Show("<p>Hello pilots</p>");
    Do(MouseMove{At(2, 20)});
    Do(KeyChange{Key::LeftControl, true});
    Do(KeyChange{Key::A, true});
    EXPECT_EQ(view->Container().SelectedText(), "") << "a French keyboard has its Q there";
    Do(KeyChange{Key::Q, true});
    EXPECT_EQ(view->Container().SelectedText(), "Hello pilots");
    // Moves the pointer off the screen. Copying must depend on the selection, not on what lies
    // under the pointer.
    Do(MouseMove{{-50, -50}});
    Do(KeyChange{Key::C, true});
    EXPECT_EQ(copied, "Hello pilots");
}

TEST_F(PageViewTest, PreformattedSpacesKeepTheirWidth) {
    Show("<pre id=text>a   b</pre>");
    // The text sits in the first child box of the pre element. Its words are "a", the run of three
    // spaces and "b", so in a font with equal widths the second is three times as wide as the
    // first. Collapsed spaces would make it as narrow as one letter.
    const auto& words = DomUtils::GetBoxById(*view->Container().Root(), "text")->Boxes()[0]->Words();
    ASSERT_EQ(words.size(), 3u);
    EXPECT_NEAR(words[1]->Width(), 3 * words[0]->Width(), 0.1);
}

TEST_F(PageViewTest, LettersOfAllSizesShareOneBaseline) {
    Show("<p><span id=big style='font-size: 60pt'>4</span> <small id=small>USD</small><sup id=above>2</sup></p>");
    // The top of a word plus the ascent of its font is the height of its baseline, which can be
    // compared between font sizes. Positions grow downwards, so a smaller result stands higher.
    const auto footOf = [&](const char* id) {
        CssBox& text = *DomUtils::GetBoxById(*view->Container().Root(), id)->Boxes()[0];
        return text.Words()[0]->Top() + text.MeasuredFont().Ascent();
    };
    EXPECT_NEAR(footOf("small"), footOf("big"), 0.01);
    EXPECT_LT(footOf("above"), footOf("big") - 2);
}

TEST_F(PageViewTest, BracketsFollowTheDirectionOfTheText) {
    // A bracket has no direction of its own and takes that of the paragraph. Read from right to
    // left, it comes after the digit and is drawn to its left, so the leftmost vertex belongs to
    // the bracket and the rightmost one to the digit.
    Show("<p dir=rtl>1)</p>");
    const auto& vertices = InterfaceTree::Of(world).Paint().vertices;
    const auto [left, right] =
        std::ranges::minmax_element(vertices, {}, [](auto& vertex) { return vertex.position.x; });
    const auto heightOf = [&](auto letter) {
        // Four successive vertices make up one letter. Dividing and multiplying by 4 rounds down
        // to the first of them: index 6 becomes 4, and the letter has the vertices 4 to 7.
        const auto first = vertices.begin() + (letter - vertices.begin()) / 4 * 4;
        const auto [low, high] =
            std::ranges::minmax_element(first, first + 4, {}, [](auto& vertex) { return vertex.position.y; });
        return high->position.y - low->position.y;
    };
    EXPECT_GT(heightOf(left), heightOf(right)) << "the bracket ends the line";
}

TEST_F(PageViewTest, AMenuOffersWhatIsPossible) {
    // The link "there" is relative. Resolved against this address it replaces "today", which gives
    // the /news/there expected below.
    view->Container().SetAddress("https://example.com/news/today");
    Show("<p><a href=there>Hello</a> pilots</p>");
    Do(MouseMove{At(10, 20)});
    Do(MouseButtonChange{MouseButton::Right, true});
    // Searches the buttons of the whole world, so a null result also shows that the menu is
    // closed.
    const auto find = [&](std::string_view caption) -> Button* {
        for (Button* button : world.FindAll<Button>()) {
            if (button->Caption() == caption) return button;
        }
        return nullptr;
    };
    ASSERT_TRUE(find("Copy link address"));
    EXPECT_FALSE(find("Copy")->CanInteract()) << "nothing is selected";
    find("Copy link address")->Click();
    EXPECT_EQ(copied, "https://example.com/news/there");
    Frame();
    EXPECT_FALSE(find("Copy link address"));

    // The right button is still down from the first menu and has to be released before it can be
    // pressed again.
    Do(MouseButtonChange{MouseButton::Right, false});
    Do(MouseButtonChange{MouseButton::Right, true});
    ASSERT_TRUE(find("Copy"));
    // Counts the key events that nobody used. It stays 0 if the menu takes the back key for
    // itself.
    int left = 0;
    const Subscription unused = InterfaceInput::Of(world).OnUnusedKey.Subscribe([&](auto&) { ++left; });
    InterfaceInput::Of(world).Push({KeyEvent::Key::Back, {}});
    Frame();
    EXPECT_FALSE(find("Copy"));
    EXPECT_EQ(left, 0) << "the back key closes only the menu";
}

TEST_F(PageViewTest, NothingIsDrawnOutsideOfABoxWithHiddenOverflow) {
    Show(
        "<div style='width: 100px; height: 50px; overflow: hidden'><p style='white-space: nowrap'>a very long line of "
        "text</p></div>");
    // Without margins the box starts at the corner of the page, so this is its lower right corner
    // on the screen. The check below allows one unit of tolerance.
    const Vector2 corner = At(100, 50);
    size_t letters = 0;
    for (const PaintVertex& vertex : InterfaceTree::Of(world).Paint().vertices) {
        EXPECT_LE(vertex.position.x, corner.x + 1);
        ++letters;
    }
    // The counter counts vertices, four to a letter. More than 8 means that at least a third
    // letter was started, so an empty picture can't pass.
    EXPECT_GT(letters, 8u);
}

TEST_F(PageViewTest, ManyOverlappingBordersNeedFewVertices) {
    std::string boxes;
    for (int i = 0; i < 1000; ++i) boxes += "<b>x</b>";
    Show("<style>b { border: 1px dotted red; position: absolute; padding: 20px 450px }</style>" + boxes);
    // This allows 500 vertices per box on average. With one quad per dot and a dot every 2 pixels,
    // the upper edge of a box more than 900 pixels wide would alone take about 450 dots, or 1800
    // vertices.
    EXPECT_LT(InterfaceTree::Of(world).Paint().vertices.size(), 500'000u);
}

TEST_F(PageViewTest, LongWordsAndManyWordsDoNotBlockAFrame) {
    // One word of 300,000 letters tests the splitting of a word, and the 30,000 short ones after
    // it test the sheer number of words.
    std::string words(300'000, 'x');
    for (int i = 0; i < 30'000; ++i) words += " w" + std::to_string(i);
    view->Container().SetHtml("<p>" + words + "</p>");
    view->Container().RequestRefresh(true);
    std::chrono::steady_clock::duration longest{};
    // Show isn't used here because each frame has to be timed. The limit of 2000 frames makes a
    // layout that never finishes fail the check below instead of hanging the test.
    for (int i = 0; i < 2000 && view->Container().LayoutCount() == 0; ++i) {
        const auto start = std::chrono::steady_clock::now();
        world.RunFrame(0.02);
        longest = std::max(longest, std::chrono::steady_clock::now() - start);
    }
    EXPECT_EQ(view->Container().LayoutCount(), 1);
    EXPECT_LT(longest, std::chrono::seconds(2)) << "most of this time is the sanitizers' overhead";
}

TEST_F(PageViewTest, LinksCanBeReachedWithoutAPointer) {
    std::string followed;
    view->Container().LinkClicked.Add([&](HtmlLinkClickedEventArgs& args) {
        followed = args.link;
        args.handled = true;
    });
    Show("<p style='height: 200px'>x</p><a href=season>All about the season</a><p style='height: 3000px'>x</p>");
    // Position 1 is the top of the page and 0 its end. 1 - 100 / 3000 is about 0.967, which
    // scrolls down a little and leaves the link in view.
    view->Area().SetVerticalPosition(1 - 100 / 3000.0f);
    Frame();
    const std::vector<Control*> links = world.FindAll<Control>();
    const auto link = std::ranges::find_if(links, [](Control* control) { return control->Owner().Name() == "Link"; });
    ASSERT_NE(link, links.end());
    // Corners 0 and 2 lie diagonally opposite each other, so their average is the middle of the
    // link.
    const auto corners = (*link)->GetRect().WorldCorners();
    Do(MouseMove{{(corners[0].x + corners[2].x) / 2, (corners[0].y + corners[2].y) / 2}});
    Do(MouseButtonChange{MouseButton::Left, true});
    Do(MouseButtonChange{MouseButton::Left, false});
    EXPECT_EQ(followed, "season");
    EXPECT_EQ(Device::Of(world).GetCursor(), Device::Cursor::Hand);
    // No mouse event follows, so the cursor has to change because of the scrolling alone.
    view->Area().SetVerticalPosition(0);
    Frame();
    EXPECT_NE(Device::Of(world).GetCursor(), Device::Cursor::Hand) << "the link has moved away from the mouse";
}

}  // namespace
}  // namespace Html
