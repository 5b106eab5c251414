/*
 * Operates the controls of WidgetGallery through input events and checks what they report back.
 * The fixture shows the gallery and runs a frame; Send then queues one event and runs one frame of
 * 0.02 seconds, and the helpers for clicking and typing are built on it. A click or a keystroke
 * therefore takes simulated time, which the tests of quick and repeated clicks count on.
 * Subscriptions are kept in local variables, so a handler ends with its scope.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/Text.h"
#include "engine/input/InputActions.h"
#include "engine/ui/InputScript.h"
#include "engine/ui/InterfaceTree.h"
#include "engine/ui/Layout.h"
#include "engine/ui/OnlyLeadsOn.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Style.h"
#include "engine/world/Desktop.h"
#include "engine/world/World.h"
#include "showroom/WidgetGallery.h"

using namespace Engine;
using testing::ElementsAre;

namespace {
/// Operates a view as a player does: with input events, frame by frame.
struct ControlTest : testing::Test {
    World world{{.content = "content"}};
    WidgetGallery* gallery = nullptr;

    ControlTest() {
        Screen::Of(world).SetSize({1920, 1080});
        gallery = &WidgetGallery::Show();
        world.RunFrame(0.02);
    }
    static Vector2 MiddleOf(const Component& widget) {
        auto corners = RectTransform::Of(widget.Owner()).WorldCorners();
        return {(corners[0].x + corners[2].x) / 2, (corners[0].y + corners[2].y) / 2};
    }
    void Send(InputEvent event) {
        Input::Of(world).Queue().Push(std::move(event));
        world.RunFrame(0.02);
    }
    void Press(Vector2 place) {
        // A button event carries no position, so the pointer moves there first.
        Send(MouseMove{place});
        Send(MouseButtonChange{MouseButton::Left, true});
    }
    void Release() { Send(MouseButtonChange{MouseButton::Left, false}); }
    void Click(Vector2 place) {
        Press(place);
        Release();
    }
    void Click(const Component& widget) { Click(MiddleOf(widget)); }
    /// Clicks eight times a second for five seconds, with an unsteady hand.
    void ClickOnAndOn(const Component& widget) {
        const Vector2 middle = MiddleOf(widget);
        // A click takes three frames and the pause another three: 6 × 0.02 = 0.12 seconds, so 40
        // clicks last 4.8 seconds. The place shifts by up to 16 units sideways and 8 down, which
        // must not count as moving elsewhere.
        for (int i = 0; i < 40; ++i) {
            Click(middle + Vector2{float(i % 3) * 8, float(i % 2) * -8});
            Run(3);
        }
    }
    void Run(int frames) {
        for (int i = 0; i < frames; ++i) world.RunFrame(0.02);
    }
    void Type(const char* text) { Send(TypedText{text}); }
    void Strike(Key key) {
        Send(KeyChange{key, true});
        Send(KeyChange{key, false});
    }
};

TEST_F(ControlTest, TextsStayInTheirBoxesOnAnyScreen) {
    for (Vector2 size : {Vector2{1280, 720}, {2400, 1080}, {1024, 768}}) {
        Screen::Of(world).SetSize(size);
        world.RunFrame(0.02);
        for (Text* text : world.FindAll<Text>()) {
            auto corners = text->GetRect().WorldCorners();
            Vector2 needed = text->Layout().Size(), given = text->GetRect().Size();
            EXPECT_FALSE(text->Layout().Cut()) << text->GetText();
            EXPECT_LE(needed.x, given.x + 0.5f) << text->GetText();
            EXPECT_LE(needed.y, given.y + 0.5f) << text->GetText();
            // A text may shrink to fit, but by a tenth at most: size 20 must stay at 18 or more.
            EXPECT_GE(text->Layout().FontSize(), 0.9f * text->FontSize()) << text->GetText();
            EXPECT_GE(std::min(corners[0].x, corners[0].y), 0) << text->GetText();
            EXPECT_LE(corners[2].x, size.x) << text->GetText();
            EXPECT_LE(corners[2].y, size.y) << text->GetText();
        }
    }
}

TEST_F(ControlTest, ButtonsClickOnlyIfReleasedWhereTheyWerePressed) {
    int clicks = 0;
    auto watch = gallery->startButton->OnClick.Subscribe([&] { ++clicks; });
    Click(*gallery->startButton);
    EXPECT_EQ(clicks, 1);

    Press(MiddleOf(*gallery->startButton));
    EXPECT_TRUE(gallery->startButton->Pressed());
    Send(MouseMove{MiddleOf(*gallery->cancelButton)});
    Release();
    EXPECT_EQ(clicks, 1) << "the mouse was released elsewhere";
    EXPECT_FALSE(gallery->startButton->Pressed());

    Vector2 place = MiddleOf(*gallery->startButton);
    Send(TouchChange{0, TouchPhase::Began, place});
    Send(TouchChange{0, TouchPhase::Ended, place});
    EXPECT_EQ(clicks, 2);
    Send(TouchChange{0, TouchPhase::Began, place});
    Send(TouchChange{0, TouchPhase::Cancelled, place});
    EXPECT_EQ(clicks, 2);

    gallery->startButton->SetInteractable(false);
    Click(*gallery->startButton);
    // A call from code obeys the same switch as the pointer.
    gallery->startButton->Click();
    EXPECT_EQ(clicks, 2);
}

TEST_F(ControlTest, QuickClicksDoNotHitAButtonThatReplacedTheFirst) {
    int starts = 0, stops = 0;
    auto start = gallery->startButton->OnClick.Subscribe([&] { ++starts; });
    Click(*gallery->startButton);
    Click(*gallery->startButton);
    EXPECT_EQ(starts, 2) << "the button is still there, so both clicks count";

    // Another button appears in the place of the first.
    auto& other = Entity::Create("Stop", &gallery->startButton->Owner()).Add<Button>();
    // Anchors at both corners and offsets of zero make the new button cover the first exactly.
    other.GetRect().SetAnchors({0, 0}, {1, 1});
    other.GetRect().SetOffsetMin({});
    other.GetRect().SetOffsetMax({});
    auto stop = other.OnClick.Subscribe([&] { ++stops; });
    ClickOnAndOn(other);
    // Though the series lasts 4.8 seconds, none of its clicks counts, since the gaps between them
    // are far shorter than the pause of 30 frames, 0.6 seconds, below.
    EXPECT_EQ(stops, 0);
    Run(30);
    Click(other);
    Click(other);
    EXPECT_EQ(stops, 2) << "a later click is meant for the new button";
    // The clicks on the new button didn't reach the one beneath it either.
    EXPECT_EQ(starts, 2);
}

TEST_F(ControlTest, AMessageStaysOpenUntilAPlayerWhoClicksOnAndOnHasPaused) {
    auto& message = Entity::Create("Message", &gallery->startButton->Owner()).Add<Button>();
    message.GetRect().SetSize({600, 600});
    message.Owner().SetActive(false);
    int closed = 0;
    auto close = message.OnClick.Subscribe([&] { ++closed; });
    auto open = gallery->startButton->OnClick.Subscribe([&] {
        message.Owner().SetActive(true);
        // The first click opens the message right under the pointer; LetSettle makes the remaining
        // 39 clicks of the series pass without closing it.
        InterfaceInput::Of(world).LetSettle(message.Owner());
    });
    ClickOnAndOn(*gallery->startButton);
    EXPECT_TRUE(message.Owner().ActiveSelf());
    EXPECT_EQ(closed, 0);
    Run(30);

    // A slow computer receives two or three clicks a second at irregular intervals.
    message.Owner().SetActive(false);
    world.RunFrame(0.02);
    constexpr double Frame = 0.3, BetweenClicks = 0.4;
    for (int frame = 1, clicks = 0; frame < 20; ++frame) {
        // Clicks at 0, 0.4 and 0.8 seconds fall into frames 1, 2 and 3, frame 4 gets none, and the
        // one at 1.2 falls into frame 5. The gaps that the interface sees thus vary between one
        // frame and two, which must not pass for a pause.
        for (; clicks * BetweenClicks < frame * Frame; ++clicks) {
            // Send would run a short frame for each event and spoil the timing, so the click goes
            // to the interface directly.
            InterfaceInput::Of(world).Click(MiddleOf(*gallery->startButton));
        }
        world.RunFrame(Frame);
    }
    EXPECT_TRUE(message.Owner().ActiveSelf());
    EXPECT_EQ(closed, 0);
    Run(30);
    Click(*gallery->startButton);
    EXPECT_EQ(closed, 1);

    // A player who has moved to another place means the message, even if they are impatient.
    Run(30);
    // The earlier clicks were at the middle of the button. At the new place a click after 8
    // frames, 0.16 seconds, is still ignored, but 20 further frames are enough, fewer than the 30
    // of the pauses above.
    InterfaceInput::Of(world).LetSettle(message.Owner());
    const Vector2 elsewhere = MiddleOf(*gallery->startButton) + Vector2{0, 200};
    Run(8);
    Click(elsewhere);
    Run(20);
    EXPECT_EQ(closed, 1);
    Click(elsewhere);
    EXPECT_EQ(closed, 2);
}

TEST_F(ControlTest, AButtonThatOnlyLeadsOnAlsoWorksForAPlayerWhoClicksOnAndOn) {
    Button& next = *gallery->startButton;
    next.Owner().Add<OnlyLeadsOn>();
    int pages = 0;
    auto turn = next.OnClick.Subscribe([&] {
        ++pages;
        InterfaceInput::Of(world).LetSettle(next.Owner());
    });
    Click(next);
    Click(next);
    EXPECT_EQ(pages, 1) << "a double click doesn't skip a page";
    Run(30);
    ClickOnAndOn(next);
    // The series of 40 clicks must turn 7 to 10 pages beside the one already counted, about one
    // for every four to six clicks. The message in the test before stays open under the same
    // series, because it lacks OnlyLeadsOn.
    EXPECT_GE(pages, 8) << "within five seconds";
    EXPECT_LE(pages, 11);
}

TEST_F(ControlTest, GroupsDisableTheirButtonsOrLetTouchesThrough) {
    int clicks = 0;
    auto watch = gallery->startButton->OnClick.Subscribe([&] { ++clicks; });
    // An image over everything receives the touches, unless its group lets them through.
    Entity& cover = Entity::Create("Cover", &gallery->startButton->GetRect().GetCanvas()->Owner());
    RectTransform::Of(cover).Fill();
    cover.Add<Image>().SetAlpha(0.3f);
    Click(*gallery->startButton);
    EXPECT_EQ(clicks, 0);
    EXPECT_EQ(InterfaceRaycaster::Top(MiddleOf(*gallery->startButton)), &cover);
    cover.Add<CanvasGroup>().SetBlocksRaycasts(false);
    Click(*gallery->startButton);
    EXPECT_EQ(clicks, 1);

    auto& group = gallery->startButton->GetRect().GetCanvas()->Owner().Add<CanvasGroup>();
    group.SetInteractable(false);
    Click(*gallery->startButton);
    EXPECT_EQ(clicks, 1);
    // The button's own group cuts it off from the disabled group on the canvas, so it works again.
    gallery->startButton->Owner().Add<CanvasGroup>().SetIgnoresParentGroups(true);
    Click(*gallery->startButton);
    EXPECT_EQ(clicks, 2);
}

TEST_F(ControlTest, TogglesOfAGroupSwitchEachOtherOff) {
    std::vector<bool> told;
    auto watch = gallery->tabs[0]->OnValueChanged.Subscribe([&](bool on) { told.push_back(on); });
    Click(*gallery->tabs[0]);
    Click(*gallery->tabs[0]);
    Click(*gallery->tabs[1]);
    // The second click on the active tab leaves it on and isn't reported; the false comes from tab
    // 1 taking over.
    EXPECT_THAT(told, ElementsAre(true, false));
    EXPECT_EQ(gallery->tabs[2]->Group()->Active(), gallery->tabs[1].Get());

    bool music = gallery->musicToggle->IsOn();
    Click(*gallery->musicToggle);
    EXPECT_NE(gallery->musicToggle->IsOn(), music);
}

TEST_F(ControlTest, SlidersFollowTheFinger) {
    Slider& slider = *gallery->volumeSlider;
    std::vector<float> told;
    auto watch = slider.OnValueChanged.Subscribe([&](float value) { told.push_back(value); });
    slider.SetRange(0, 10);
    slider.SetWholeNumbers(true);
    // Drops what the changes of range and rounding may have reported, so that the list holds the
    // drag alone.
    told.clear();
    Press(MiddleOf(slider));
    EXPECT_EQ(slider.Value(), 5);
    // One width beyond the middle is past the end, so the value is clamped to 10. The 300 units
    // upwards don't matter while the button is held.
    Send(MouseMove{MiddleOf(slider) + Vector2{slider.GetRect().Width(), 300}});
    EXPECT_EQ(slider.Value(), 10);
    Send(MouseMove{MiddleOf(slider) - Vector2{slider.GetRect().Width(), 0}});
    EXPECT_EQ(slider.Value(), 0);
    Release();
    EXPECT_THAT(told, ElementsAre(5, 10, 0));
}

TEST_F(ControlTest, DropdownsOpenAListAboveEverything) {
    Dropdown& regions = *gallery->regionDropdown;
    int told = -1;
    auto watch = regions.OnValueChanged.Subscribe([&](int value) { told = value; });
    Click(regions);
    ASSERT_TRUE(regions.IsOpen());
    Button* row = nullptr;
    for (Button* button : world.FindAll<Button>()) {
        if (button->Caption() == "South America") row = button;
    }
    ASSERT_TRUE(row);
    Click(*row);
    EXPECT_FALSE(regions.IsOpen());
    EXPECT_EQ(told, 2);
    Click(regions);
    Click({5, 5});
    EXPECT_FALSE(regions.IsOpen()) << "a click outside closes the list";
    EXPECT_EQ(regions.Value(), 2);

    int backs = 0;
    auto page = InterfaceInput::Of(world).OnUnusedKey.Subscribe([&](const KeyEvent&) { ++backs; });
    Click(regions);
    InterfaceInput::Of(world).Select(&gallery->Owner());  // The arrow keys select another control in the same way.
    world.RunFrame(0.01);
    // The selection is elsewhere, yet the open list takes the first Back, so backs stays 0. The
    // second Back finds no list and arrives at the page as an unused key.
    for (const int expected : {0, 1}) {
        InterfaceInput::Of(world).Push({KeyEvent::Key::Back, {}});
        world.RunFrame(0.01);
        EXPECT_FALSE(regions.IsOpen());
        EXPECT_EQ(backs, expected) << "the first press closes only the list; the page receives the second";
    }
}

TEST_F(ControlTest, ALongDropdownListEndsWithHalfARow) {
    Dropdown& regions = *gallery->regionDropdown;
    // Opens the list with this many options and returns its height in rows, then closes it so that
    // the next call can start afresh.
    const auto rowsShown = [&](int rows) {
        regions.SetOptions(std::vector<std::string>(size_t(rows), "row"));
        Click(regions);
        const ScrollArea* list = nullptr;
        for (ScrollArea* area : world.FindAll<ScrollArea>()) {
            if (area->Owner().Name() == "List") list = area;
        }
        const Rect screen = RectTransform::Of(regions.GetRect().GetCanvas()->Outermost().Owner()).LocalRect();
        const float row = Style::Of(world).Control("option").size.y;
        const float height = RectTransform::Of(list->Owner()).Height();
        EXPECT_LT(height, screen.height);
        regions.Close();
        world.RunFrame(0.01);
        return height / row;
    };
    EXPECT_FLOAT_EQ(rowsShown(6), 6);
    const float shown = rowsShown(100);
    EXPECT_GT(shown, 6);
    // For example, 8.5 rows pass and 8 don't: half a row at the end shows that there is more to
    // scroll to.
    EXPECT_FLOAT_EQ(shown - std::floor(shown), 0.5f);
}

TEST_F(ControlTest, InputFieldsAcceptTypedText) {
    InputField& name = *gallery->nameInput;
    std::vector<std::string> ended;
    auto watch = name.OnEndEdit.Subscribe([&](const std::string& text) { ended.push_back(text); });
    Type("lost");
    EXPECT_EQ(name.GetText(), "") << "without the focus, typing does nothing";
    Click(name);
    EXPECT_TRUE(InterfaceInput::Current().WantsText());
    Type("<b>Äce");
    Strike(Key::LeftArrow);
    Strike(Key::LeftArrow);
    // The caret is now between Ä and c. Backspace takes Ä whole, though it has two bytes in UTF-8,
    // A is typed in its place and Delete takes c. The tag counts as plain letters.
    Strike(Key::Backspace);
    Type("A");
    Strike(Key::Delete);
    EXPECT_EQ(name.GetText(), "<b>Ae");
    {
        // The game corrects the text while the player types.
        const auto shout =
            name.OnValueChanged.Subscribe([&](const std::string& text) { name.SetTextWithoutNotice(ToUpper(text)); });
        // The handler corrects the text without notice, so its own change doesn't call it again.
        // The caret stays behind the typed letters, so the two Backspaces delete B and C.
        Type("bc");
        EXPECT_EQ(name.GetText(), "<B>ABCE");
        Strike(Key::Backspace);
        Strike(Key::Backspace);
    }
    name.SetTextWithoutNotice("<b>Ae");
    name.SetCharacterLimit(6);
    // The text has 5 letters and the limit is 6, so x fits behind A, and y and z are dropped.
    Type("xyz");
    EXPECT_EQ(name.GetText(), "<b>Axe");
    Strike(Key::Enter);
    EXPECT_FALSE(name.IsFocused());
    EXPECT_THAT(ended, ElementsAre("<b>Axe"));
    {
        // A chat focuses the field again after each line.
        Click(name);
        const auto goOn = name.OnSubmit.Subscribe([&](const std::string&) { name.Focus(); });
        Strike(Key::Enter);
        EXPECT_TRUE(name.IsFocused());
    }
    Click(name);
    Send(KeyChange{Key::LeftControl, true});
    Strike(Key::A);
    Send(KeyChange{Key::LeftControl, false});
    name.SetContent(InputField::Content::DecimalNumber);
    // Replaces the selected text. The field refuses the letter and the second point and keeps the
    // rest.
    Type("-1a.5.");
    EXPECT_EQ(name.GetText(), "-1.5");
    int unused = 0;
    auto keys = InterfaceInput::Current().OnUnusedKey.Subscribe([&](const KeyEvent&) { ++unused; });
    Strike(Key::Escape);
    EXPECT_FALSE(name.IsFocused());
    EXPECT_EQ(unused, 0);
    Strike(Key::Escape);
    EXPECT_EQ(unused, 1) << "no field has the focus, so the screen receives Escape";
    name.SetText("");
    name.Focus();
    Strike(Key::Escape);
    EXPECT_FALSE(name.IsFocused());
    EXPECT_EQ(unused, 2) << "an empty field passes Escape on to the screen";
}

TEST_F(ControlTest, TheLimitOfAnInputFieldCountsUtf16UnitsAndCutsNoEmoji) {
    InputField& name = *gallery->nameInput;
    name.SetCharacterLimit(8);
    const std::string family = "👨‍👩‍👧";  // three emojis and two joiners, together 8 units
    // An emoji that doesn't fit is dropped whole: 1234567😀 needs 7 + 2 = 9 units, so 7 remain. The
    // same holds for joined emojis, 1 + 8 = 9, and for flags, which take 4 units each, so that two
    // fit.
    const std::pair<std::string, std::string> texts[] = {
        {"12345678", "12345678"},   {"123456789", "12345678"}, {"1234567😀", "1234567"}, {"123456😀", "123456😀"},
        {"😀😀😀😀😀", "😀😀😀😀"}, {family, family},          {"1" + family, "1"},      {"🇩🇪🇫🇷🇮🇹", "🇩🇪🇫🇷"}};
    Click(name);
    for (auto& [whole, fitting] : texts) {
        name.SetText(whole);
        EXPECT_EQ(name.GetText(), fitting);
        name.SetText("");
        Type(whole.c_str());
        EXPECT_EQ(name.GetText(), fitting) << "typed";
    }
    name.SetText("12345");
    Strike(Key::LeftArrow);
    // The caret is before the 5. With 5 units used, one emoji makes 7 and a second would make 9,
    // so it is dropped; the 6 then fills the last unit.
    Type("😀😀");
    Type("6");
    EXPECT_EQ(name.GetText(), "1234😀65") << "the caret is behind what fitted";
}

TEST_F(ControlTest, KeysTreatAnEmojiAsOneLetter) {
    InputField& name = *gallery->nameInput;
    Click(name);
    // The vowel sign at the end is a letter of its own, as in other programs.
    for (const std::string emoji : {"🔥", "☝🏽", "❤️", "👨‍👩‍👧", "🇫🇷", "1️⃣"}) {
        name.SetText("a" + emoji + "كَ");
        // The first Backspace takes just the vowel sign, the next the letter that carries it and
        // the third the whole emoji.
        Strike(Key::Backspace);
        EXPECT_EQ(name.GetText(), "a" + emoji + "ك");
        Strike(Key::Backspace);
        Strike(Key::Backspace);
        EXPECT_EQ(name.GetText(), "a");
        Type((emoji + emoji).c_str());
        // Two steps to the left pass two emojis, so the caret stands behind the a, and Delete
        // takes the first of them.
        Strike(Key::LeftArrow);
        Strike(Key::LeftArrow);
        Strike(Key::Delete);
        EXPECT_EQ(name.GetText(), "a" + emoji);
        Strike(Key::RightArrow);
        Type("b");
        EXPECT_EQ(name.GetText(), "a" + emoji + "b");
    }
}

TEST_F(ControlTest, ArrowKeysFollowTextThatRunsFromRightToLeft) {
    InputField& name = *gallery->nameInput;
    Click(name);
    Type("سلام");
    // The text ends on the left, so the right arrow goes back over the last letter, and Backspace
    // takes the one before it.
    Strike(Key::RightArrow);
    Strike(Key::Backspace);
    EXPECT_EQ(name.GetText(), "سلم");
    Strike(Key::LeftArrow);
    Strike(Key::Backspace);
    EXPECT_EQ(name.GetText(), "سل");
    Send(KeyChange{Key::LeftControl, true});
    Strike(Key::A);
    Send(KeyChange{Key::LeftControl, false});
    // With everything selected, the right arrow drops the selection and puts the caret at the
    // right edge, where this text begins, so Delete takes the first letter.
    Strike(Key::RightArrow);
    Strike(Key::Delete);
    EXPECT_EQ(name.GetText(), "ل");
}

namespace {

/// The clipboard and the input method.
struct OtherPrograms final : Desktop {
    std::string text;
    /// Number of times that the input method was switched off. It then forgets the text that it is composing.
    int interruptions = 0;

    OtherPrograms() { Desktop::SetCurrent(this); }
    // Withdraws the pointer, so that Desktop doesn't keep a destroyed object after the test.
    ~OtherPrograms() override { Desktop::SetCurrent(nullptr); }
    bool OpenBrowser(const std::string&) override { return false; }
    void SetClipboard(const std::string& copied) override { text = copied; }
    std::string Clipboard() override { return text; }
    int Ask(const std::string&, const std::string&, const std::vector<std::string>&) override { return -1; }
    void SetCursor(CursorShape) override {}
    // An empty caret means that the input method is switched off; !caret adds 1 then and 0
    // otherwise.
    void SetCaret(const std::optional<Rect>& caret) override { interruptions += !caret; }
    void BringWindowToFront() override {}
};

}  // namespace

TEST_F(ControlTest, InputFieldsUseTheSystemClipboard) {
    OtherPrograms desktop;
    InputField& name = *gallery->nameInput;
    const auto press = [&](std::string_view keys) {
        Send(KeyChange{Key::LeftControl, true});
        // Takes for granted that Key lists the letters in order from 0: V gives 21.
        for (char key : keys) Strike(Key(key - 'A'));
        Send(KeyChange{Key::LeftControl, false});
    };
    Click(name);
    desktop.text = "Party:\nET8SJC";
    int changes = 0;
    const auto watch = name.OnValueChanged.Subscribe([&](const std::string&) { ++changes; });
    press("V");
    EXPECT_EQ(name.GetText(), "Party: ET8SJC");
    EXPECT_EQ(changes, 1) << "pasted text arrives in one change, so that a handler sees a whole code";
    desktop.text = "x";
    press("CX");
    EXPECT_EQ(desktop.text, "x") << "without a selection, cutting and copying do nothing";
    press("AX");
    EXPECT_EQ(name.GetText(), "");
    EXPECT_EQ(desktop.text, "Party: ET8SJC");
    name.SetContent(InputField::Content::Password);
    press("VAC");
    // The clipboard still holds the pasted text, so it is emptied and copying is tried again to
    // show that nothing arrives.
    desktop.text.clear();
    press("C");
    EXPECT_EQ(desktop.text, "") << "passwords aren't copied";
}

TEST_F(ControlTest, TextIsShownWhileItIsComposed) {
    InputField& name = *gallery->nameInput;
    const auto shown = [&] { return name.Owner().Find("Window/Text")->Get<Text>()->GetText(); };
    EXPECT_FALSE(name.Caret());
    name.SetText("나라");
    Click(name);
    Strike(Key::LeftArrow);
    // The composed letter appears at the caret in the Text below the field, while GetText returns
    // what has been committed.
    Send(ComposedText{"한"});
    EXPECT_EQ(shown(), "나한라");
    EXPECT_EQ(name.GetText(), "나라") << "the letter may still change";
    EXPECT_TRUE(name.Caret());
    Send(TypedText{"한"});
    Strike(Key::Delete);
    EXPECT_EQ(name.GetText(), "나한");
    Type("라");
    Strike(Key::LeftArrow);
    Send(ComposedText{"글"});
    OtherPrograms desktop;
    // Losing the focus commits the letter that is being composed and reports an empty caret, which
    // switches the input method off.
    name.OnFocusLost();
    EXPECT_EQ(name.GetText(), "나한글라") << "nothing is lost if the player clicks elsewhere";
    EXPECT_EQ(desktop.interruptions, 1) << "the next text would begin with the same letter";
    name.OnFocus();
    // This letter was already taken over when the focus went, so it is swallowed once; the later
    // one, composed anew, is inserted.
    Send(TypedText{"글"});
    EXPECT_EQ(name.GetText(), "나한글라") << "the input method sends it late";
    Send(ComposedText{"글"});
    Send(TypedText{"글"});
    EXPECT_EQ(name.GetText(), "나한글라글") << "typed again";
}

TEST_F(ControlTest, ShortcutsFollowTheLettersOfTheKeyboard) {
    // Q and A have changed places: by letter, the first key struck below is Ctrl+Q and the second
    // Ctrl+A, which selects everything.
    const auto french = [](Key key) { return key == Key::Q ? "A" : key == Key::A ? "Q" : ""; };
    Input::Of(world).SetLayout(french);
    InputField& name = *gallery->nameInput;
    Click(name);
    name.SetText("Viper");
    Send(KeyChange{Key::LeftControl, true});
    Strike(Key::A);
    Strike(Key::Q);
    Send(KeyChange{Key::LeftControl, false});
    Type("x");
    EXPECT_EQ(name.GetText(), "x");
}

TEST_F(ControlTest, TypingReplacesTheSelectionAlsoAfterKeysThatDoNothing) {
    InputField& report = *gallery->nameInput;
    report.SetMultiline(true);
    Click(report);
    for (const Key key : {Key::Tab, Key::UpArrow, Key::DownArrow, Key::Enter}) {
        report.SetText("Viper");
        Send(KeyChange{Key::LeftControl, true});
        Strike(Key::A);
        Send(KeyChange{Key::LeftControl, false});
        Strike(key);
        Type("x");
        // Enter replaces the selection with a line break and x follows it; the other keys leave
        // the selection for x to replace.
        EXPECT_EQ(report.GetText(), key == Key::Enter ? "\nx" : "x");
    }
}

TEST_F(ControlTest, LettersThatTheFieldRefusesDoNotDeleteTheSelection) {
    InputField& code = *gallery->nameInput;
    code.SetContent(InputField::Content::Alphanumeric);
    code.SetText("Viper");
    Click(code);
    Send(KeyChange{Key::LeftControl, true});
    Strike(Key::A);
    Send(KeyChange{Key::LeftControl, false});
    // A refused letter leaves the selection alone, so Viper is still selected when x arrives and
    // replaces it.
    Type("!");
    EXPECT_EQ(code.GetText(), "Viper");
    Type("x");
    EXPECT_EQ(code.GetText(), "x");
}

TEST_F(ControlTest, TabMovesFromFieldToField) {
    gallery->nameInput->Owner().Clone(gallery->nameInput->Owner().Parent());
    world.RunFrame(0.02);
    const auto fields = gallery->Owner().GetAllInChildren<InputField>();
    ASSERT_GE(fields.size(), 2u);
    Click(*fields[0]);
    // The index wraps: with two fields, Tab goes to 1 and then back to 0. From there Shift and Tab
    // go round to the last.
    for (size_t i = 1; i <= fields.size(); ++i) {
        Strike(Key::Tab);
        EXPECT_TRUE(fields[i % fields.size()]->IsFocused());
    }
    Send(KeyChange{Key::LeftShift, true});
    Strike(Key::Tab);
    EXPECT_TRUE(fields.back()->IsFocused());
}

TEST_F(ControlTest, TheGameNeverReceivesInputThatTheInterfaceUsed) {
    Input& input = Input::Of(world);
    InputActions actions(input, ParseJson(R"({"maps": [{"actions": [
        {"name": "Fire", "bindings": [{"path": "Mouse/Left"}, {"path": "Keyboard/Space"}]}]}]})"));
    int shots = 0;
    auto watch = actions.FindAction("Fire")->OnStarted.Subscribe([&](const InputAction&) { ++shots; });
    actions.Enable();

    Click(*gallery->startButton);
    Click(*gallery->nameInput);
    Strike(Key::Space);
    EXPECT_EQ(shots, 0);
    // The focused field took the space as text until now. Without the gallery nothing uses the
    // input, so the click and the key fire once each.
    gallery->Owner().SetActive(false);
    Click({5, 5});
    Strike(Key::Space);
    EXPECT_EQ(shots, 2);
}

TEST_F(ControlTest, ScriptsOperateTheGameLikeAPlayer) {
    InputScript script;
    // The number behind @ is the frame in which the step is played, counted from 1, or a range
    // with both ends included.
    script.Click("nameInput@2");
    script.Press("H@3");
    script.Press("Digit1@5-7");
    script.Tilt("0.5,1@4-6");
    std::vector<float> tilt;
    for (int frame = 1; frame <= 8; ++frame) {
        // Play comes before RunFrame, so that the frame sees the input of its own number.
        script.Play(world, frame);
        world.RunFrame(0.02);
        const Gamepad* gamepad = Input::Of(world).CurrentGamepad();
        tilt.push_back(gamepad ? gamepad->sticks[size_t(GamepadStick::LeftStick)].x : -1);
        EXPECT_EQ(Input::Of(world).Held(Key::Digit1), frame >= 5 && frame <= 7);
    }
    EXPECT_EQ(gallery->nameInput->GetText(), "h1");
    EXPECT_THAT(tilt, ElementsAre(0, 0, 0, 0.5f, 0.5f, 0.5f, 0, 0));

    // Wrong texts are refused as soon as they are given: no frame, frame 0, a range that runs
    // backwards, unknown names. A missing button shows up when its frame is played, since it is
    // looked up then.
    for (const char* wrong : {"Escape", "Escape@0", "Escape@9-3", "Esc@3", "Gamepad/Nose@3"}) {
        EXPECT_THROW(script.Press(wrong), std::invalid_argument) << wrong;
    }
    script.Click("noSuchButton@9");
    EXPECT_THROW(script.Play(world, 9), std::runtime_error);
}

TEST_F(ControlTest, ScriptsImproviseTheSameClicksWithTheSameSeed) {
    auto clicksWith = [&](uint64_t seed) {
        std::vector<int> frames;
        InputScript script;
        script.Improvise(seed);
        for (int frame = 1; frame <= 2000; ++frame) {
            // Subscribed anew for each frame; the subscription ends with the pass of the loop, so
            // the handler doesn't outlive the frame number that it refers to.
            auto heard = gallery->startButton->OnClick.Subscribe([&] { frames.push_back(frame); });
            script.Play(world, frame);
            world.RunFrame(0.02);
        }
        return frames;
    };
    const std::vector<int> clicks = clicksWith(1);
    EXPECT_GT(clicks.size(), 0u);
    // The runs share one world, so the second starts in the state that the first has left and must
    // still give the same frames.
    EXPECT_EQ(clicksWith(1), clicks);
    EXPECT_NE(clicksWith(2), clicks);
}
}  // namespace
