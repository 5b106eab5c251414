/*
 * Tests the loading bar, the toasts and, for the most part, how players use screens with a cursor,
 * a gamepad or arrow keys. Input takes the path of real devices: the helpers put events into the
 * engine's queue and run frames, and the tests then check which buttons were clicked. CursorTest
 * provides a root menu with one button, and PageTest builds on it with pages whose buttons write
 * their letter to a string. A few tests ask KeyNavigation directly for the next control. Many
 * waits are needed, because a new button doesn't accept presses at once.
 */
#include <gtest/gtest.h>

#include "data/match/ControllerInputData.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Screen.h"
#include "engine/ui/ScrollArea.h"
#include "libs/localization/LocalizationManager.h"
#include "support/Await.h"
#include "ui/framework/SceneWireframe.h"
#include "ui/framework/overlays/CrosshairView.h"
#include "ui/framework/overlays/KeyNavigation.h"
#include "ui/framework/overlays/LoadingView.h"
#include "ui/framework/overlays/ToastView.h"
#include "ui/framework/popups/GenericPopupViewController.h"
#include "ui/framework/tabs/Tab.h"
#include "ui/framework/widgets/Bubbles.h"

using namespace Stratolance;

namespace {
struct OverlaysTest : testing::Test {
    Engine::World world{{.content = "content"}};

    // Creates and presents a controller without a wireframe. The caller owns the result and must
    // destroy it before the world, which is the case for local variables of a test. The single
    // frame lets the view run once before it is inspected.
    template <class Controller, class... Arguments>
    std::unique_ptr<Controller> Show(Arguments&&... arguments) {
        auto controller = std::make_unique<Controller>(std::forward<Arguments>(arguments)...);
        controller->PresentImplementation(false);
        world.RunFrame(0.01);
        return controller;
    }
};

struct DescribedProgress final : ILoadProgress {
    // Negative by default, which is below the valid range. The bar has to treat this as no
    // progress.
    float progress = -1;
    std::string description;
    std::string LoadName() const override { return "assets"; }
    float LoadProgress() const override { return progress; }
    std::string GetDescription() const override { return description; }
};

TEST_F(OverlaysTest, TheLoadingBarOnlyMovesForward) {
    auto loading = Show<LoadingViewController>();
    auto progress = std::make_shared<DescribedProgress>();
    loading->SetupLoadProgress(progress);
    loading->SetupProgressMessage("downloadingAssets", progress);
    auto& bar = *loading->View()->loadingBar->Owner().GetInChildren<Engine::Slider>();
    auto after = [&](float value) {
        progress->progress = value;
        // The bar moves gradually, so it gets time to settle before its value is read.
        world.RunFor(1.6);
        return bar.Value();
    };
    // The expected values fit 0.5 + 0.49 * progress, with the progress limited to the range from 0
    // to 1. So -1 gives 0.5, 0.5 gives 0.745, and 2 gives 0.99. The fall to 0.2 would give 0.598,
    // but the bar keeps 0.745. It reaches 1 only by a forced completion.
    EXPECT_NEAR(after(-1), 0.5f, 1e-3f);
    EXPECT_NEAR(after(0.5f), 0.745f, 1e-3f);
    EXPECT_NEAR(after(0.2f), 0.745f, 1e-3f);
    EXPECT_NEAR(after(2), 0.99f, 1e-3f);
    // Kept as a reference, so the check after the next frame sees the new text without asking for
    // it again.
    const std::string& text = loading->View()->loadingText->GetText();
    EXPECT_EQ(text.find('('), text.npos);
    progress->description = "5/12 MB";
    world.RunFrame(0.01);
    EXPECT_TRUE(text.ends_with(" (5/12 MB)")) << text;

    int completions = 0;
    // The callback has to wait until the bar has visibly filled up, which takes between 0.4 and
    // 0.6 seconds here.
    loading->ForceCompletion([&] { ++completions; });
    world.RunFor(0.4);
    EXPECT_EQ(completions, 0);
    world.RunFor(0.2);
    EXPECT_EQ(completions, 1);
    EXPECT_EQ(bar.Value(), 1);
    // After the completion, a lower progress must not pull the bar back.
    EXPECT_EQ(after(0.3f), 1);
}

TEST_F(OverlaysTest, OneToastIsShownAtATime) {
    auto toasts = Show<ToastViewController>();
    // The toast is inactive until a message comes, so both searches have to include inactive
    // entities.
    auto text = toasts->View()->Owner().GetInChildren<Engine::Text>(true);
    auto& group = *text->Owner().GetInParents<Engine::CanvasGroup>(true);
    // Returns -1 for a hidden toast, which can't be confused with an alpha of 0 during a fade.
    auto seen = [&] { return group.Owner().ActiveInHierarchy() ? group.Alpha() : -1; };
    EXPECT_EQ(seen(), -1);

    // Negative times select the defaults. The checks follow at 0.25, 2.45, 2.75 and 3.15 seconds:
    // during the fade-in, shortly before the two seconds after it end at 2.5, during the fade-out,
    // and after its end.
    toasts->DisplayToast("first", -1, -1);
    world.RunFor(0.25);
    EXPECT_NEAR(seen(), 0.5f, 0.4f);
    world.RunFor(2.2);
    EXPECT_EQ(seen(), 1) << "the message fades in for half a second and stays for two";
    world.RunFor(0.3);
    EXPECT_NEAR(seen(), 0.5f, 0.4f);
    world.RunFor(0.4);
    EXPECT_EQ(seen(), -1);

    toasts->DisplayToast("second", 2, 0.2f);
    world.RunFor(1.5);
    toasts->DisplayToast("third", 2, 0.2f);
    EXPECT_EQ(text->GetText(), "third");
    // This is 3.6 seconds after "second" was shown, longer than its fades and its two seconds
    // together. The text has been "third" for 2.1 seconds, and its time, 0.2 to fade in and 2 to
    // stay, isn't over yet.
    world.RunFor(2.1);
    EXPECT_EQ(seen(), 1) << "the first message keeps its full time, though the second one's has passed";
    toasts->Dismiss();
    EXPECT_EQ(seen(), -1);
    // The input manager's messages must reach the toasts through its own event, and also after a
    // dismissal.
    ControllerInputManager::Instance()->OnToast("A gamepad came");
    EXPECT_EQ(text->GetText(), "A gamepad came");
}

struct MenuView final : RegularView {
    Engine::Ref<Engine::Button> startButton;
    void Describe(Engine::Fields& fields) override { fields("startButton", startButton); }
};
struct Menu final : ViewControllerImplementation<MenuView> {
    // Only counts and doesn't dismiss anything, so the menu stays open and the tests can tell
    // whether the back button reached it.
    void Back() override { ++timesBack; }
    int timesBack = 0;
};
// Creates a real controller only for the cursor. The other overlays are null, so tests with this
// factory must not present them.
struct NoFactory final : IBasicViewControllerFactory {
    std::unique_ptr<IChatViewController> CreateChatViewController() override { return nullptr; }
    std::unique_ptr<ViewController> CreateCrosshairViewController(SceneWireframe& wireframe) override {
        return std::make_unique<CrosshairViewController>(wireframe);
    }
    std::unique_ptr<IToastViewController> CreateToastViewController() override { return nullptr; }
    std::unique_ptr<ViewController> CreateArmsRaceToastViewController() override { return nullptr; }
    std::unique_ptr<ILoadingViewController> CreateLoadingViewController() override { return nullptr; }
};

struct CursorTest : OverlaysTest {
    CursorTest() {
        Settings::ControllerSupportOn = true;
        configuration.Load({.enabled = true});
        Engine::Screen::Current().SetSize({1280, 720});
        auto made = std::make_unique<Menu>();
        // The wireframe takes ownership in the next line, so the fixture keeps a plain pointer. It
        // is valid only as long as this menu is the root.
        menu = made.get();
        wireframe.PresentViewController(std::move(made));
        wireframe.PresentCrosshairView();
        // Long enough for the menu's button to accept presses.
        world.RunFor(0.6);
    }
    void LoadTexts(const std::string& language) {
        auto& texts = Engine::Entity::Create("Texts").Add<Dravo::LocalizationManager>();
        texts.Initialize(language);
        bool loaded = false;
        texts.StartLoadLanguageStrings([&] { loaded = true; });
        // The strings are loaded in the background, so frames run until the callback has set the
        // local flag. Returning earlier would leave the callback with a reference to a variable
        // that no longer exists.
        Support::RunUntil(world, [&] { return loaded; });
    }
    void Push(Engine::InputEvent event) {
        Engine::Input::Of(world).Queue().Push(std::move(event));
        // Each event gets a frame of its own, so a press and the release after it can't fall into
        // the same frame.
        world.RunFrame(0.001);
    }
    void Connect() {
        // The gamepad is added before the manager is initialized, so the manager already finds it.
        // All later gamepad events use the same number 1.
        Push(Engine::GamepadAdded{{.id = 1}});
        ControllerInputManager::Initialize(configuration);
        world.RunFrame(0.001);
    }
    void Press(Engine::GamepadButton button) {
        Push(Engine::GamepadButtonChange{1, button, 1});
        Push(Engine::GamepadButtonChange{1, button, 0});
        world.RunFor(0.05);
    }
    Engine::Entity& Cursor() { return *world.FindFirst<CrosshairView>()->Owner().Find("Canvas/Box/crosshair"); }

    // The wireframe refers to the factory and is therefore declared after it. Both exist before
    // the constructor's body presents the menu.
    NoFactory factory;
    ControllerInputData configuration;
    Menu* menu = nullptr;
    SceneWireframe wireframe{factory};
};

TEST_F(CursorTest, ArrowKeysMoveToButtonsAndEnterPressesThem) {
    Connect();
    int clicks = 0;
    auto clicked = menu->View()->startButton->OnClick.Subscribe([&] { ++clicks; });
    auto type = [&](Engine::Key key) {
        Push(Engine::KeyChange{key, true});
        Push(Engine::KeyChange{key, false});
        world.RunFor(0.05);
    };
    type(Engine::Key::Enter);
    EXPECT_EQ(clicks, 0);  // No button is selected yet.

    // The mouse is in use now. Five key events without a release in between stand for one held
    // key, and none of them may click.
    Push(Engine::MouseMove{{20, 10}});
    for (int i = 0; i < 5; ++i) {  // The system repeats a key that is held.
        Push(Engine::KeyChange{Engine::Key::Enter, true});
        world.RunFor(0.05);
    }
    Push(Engine::KeyChange{Engine::Key::Enter, false});
    world.RunFor(0.05);
    EXPECT_EQ(clicks, 0);

    type(Engine::Key::UpArrow);  // The first press of any arrow selects the button.
    type(Engine::Key::Enter);
    EXPECT_EQ(clicks, 1);
    type(Engine::Key::DownArrow);  // There is no other button, so the selection stays.
    type(Engine::Key::Enter);
    EXPECT_EQ(clicks, 2);

    // A popup covers the button for a while.
    int coverClicks = 0;
    // The higher sorting order puts the popup above the menu, and its backdrop covers the whole
    // screen.
    Engine::Entity& popup = Engine::Entity::Create("Popup");
    popup.Add<Engine::Canvas>().SetSortingOrder(100);
    auto& backdrop = Engine::Entity::Create("Backdrop", &popup).Add<Engine::Button>();
    Engine::RectTransform::Of(backdrop.Owner()).Fill();
    auto coverClicked = backdrop.OnClick.Subscribe([&] { ++coverClicks; });
    world.RunFor(0.05);
    type(Engine::Key::Enter);
    // The sum proves two things at once: the covered button isn't pressed through the popup, and
    // the backdrop isn't pressed in its place.
    EXPECT_EQ(clicks + coverClicks, 2);
    popup.DestroyNow();
    type(Engine::Key::Enter);  // The first press only shows which button is selected.
    EXPECT_EQ(clicks, 2);
    type(Engine::Key::Enter);
    EXPECT_EQ(clicks, 3);
    Push(Engine::MouseMove{{10, 10}});  // The mouse takes over.
    world.RunFor(0.05);
    // After the mouse has moved, Enter must not click the button that was selected with the keys.
    type(Engine::Key::Enter);
    EXPECT_EQ(clicks, 3);
}

TEST_F(CursorTest, PlayersWithoutAMouseCanEnterText) {
    LoadTexts("de");
    Connect();
    Engine::Entity& popup = Engine::Entity::Create("Popup");
    popup.Add<Engine::Canvas>().SetSortingOrder(100);
    auto& field = Engine::Entity::Create("Field", &popup).Add<Engine::InputField>();
    Engine::RectTransform::Of(field.Owner()).Fill(100);
    auto& button = Engine::Entity::Create("Button", &popup).Add<Engine::Button>();
    button.GetRect().Dock(Engine::Side::Bottom, {300, 80});
    Press(Engine::GamepadButton::Up);
    // This press opens the field and must not type anything, neither while it is held nor on its
    // release. Otherwise the text below would start with a second letter.
    Push(Engine::GamepadButtonChange{1, Engine::GamepadButton::South, 1});
    world.RunFor(0.1);  // A real press takes about this long.
    Push(Engine::GamepadButtonChange{1, Engine::GamepadButton::South, 0});
    world.RunFor(0.05);
    // With only a gamepad, moves from the middle of the on-screen keyboard to neighbouring letters.
    using enum Engine::GamepadButton;
    // The keyboard opens on the letter Y. The first letter of a text is a capital and the
    // following ones are small: South types "Y", one step left types "t", and one step up types
    // "5".
    for (auto button : {South, Left, South, Up, South}) Press(button);
    EXPECT_EQ(field.GetText(), "Yt5");
    // Above the digits is a row with the key that deletes, so this removes the "5" again.
    for (auto button : {Up, Right, South}) Press(button);
    EXPECT_EQ(field.GetText(), "Yt");
    // Symbols and letters of other alphabets are on another page.
    for (auto button : {Left, Left, South, Up, Up, Up, Up, Left, South}) Press(button);
    EXPECT_EQ(field.GetText(), "Ytü");
    // Deletes the "ü" again, which explains why the typed "hi" follows directly after "Yt".
    for (auto button : {Up, Right, Right, South}) Press(button);
    // A keyboard works as well.
    Push(Engine::TypedText{"hi"});
    EXPECT_EQ(field.GetText(), "Ythi");
    Press(Engine::GamepadButton::Down);
    EXPECT_FALSE(field.IsFocused());

    // A question that covers the field while the on-screen keyboard is open gets the next press.
    Press(Up);
    Press(South);
    // The rest of the test needs the open keyboard, so it stops here if the field has no focus.
    ASSERT_TRUE(field.IsFocused());
    Engine::Entity& question = Engine::Entity::Create("Question");
    question.Add<Engine::Canvas>().SetSortingOrder(200);
    auto& answer = Engine::Entity::Create("Answer", &question).Add<Engine::Button>();
    answer.GetRect().Fill();
    int answers = 0;
    auto answered = answer.OnClick.Subscribe([&] { ++answers; });
    world.RunFor(0.6);  // A new button accepts presses in the same place only after this time.
    EXPECT_FALSE(field.IsFocused());
    // The first press only shows the selection and the second one answers. The field's unchanged
    // text proves that neither of them went to the on-screen keyboard.
    Press(Down);
    Press(South);
    EXPECT_EQ(answers, 1);
    EXPECT_EQ(field.GetText(), "Ythi");
}

TEST_F(CursorTest, TheOnScreenKeyboardKnowsTurkishCapitals) {
    LoadTexts("tr");
    Connect();
    Engine::Entity& popup = Engine::Entity::Create("Popup");
    popup.Add<Engine::Canvas>().SetSortingOrder(100);
    auto& field = Engine::Entity::Create("Field", &popup).Add<Engine::InputField>();
    Engine::RectTransform::Of(field.Owner()).Fill(100);
    using enum Engine::GamepadButton;
    // Up and South select and open the field. Two steps to the right of the Y is the i key. Its
    // first press types a capital, which in Turkish keeps the dot, and its second press a small
    // letter.
    for (auto button : {Up, South, Right, Right, South, South}) Press(button);
    EXPECT_EQ(field.GetText(), "İi");
}

TEST_F(CursorTest, OnlyACursorInUseLightsUpButtons) {
    Connect();
    Engine::Entity& popup = Engine::Entity::Create("Popup");
    popup.Add<Engine::Canvas>().SetSortingOrder(100);
    auto& button = Engine::Entity::Create("Button", &popup).Add<Engine::Button>();
    button.GetRect().Fill();
    auto& pointer = button.Owner().Add<Engine::PointerTrigger>();
    // Counts up on entering and down on leaving, so 1 means that the button is lit now, and a
    // missed or doubled event shows up as another value.
    int lit = 0;
    Engine::Subscriptions hovers;
    hovers += pointer.OnEnter.Subscribe([&](auto&) { ++lit; });
    hovers += pointer.OnExit.Subscribe([&](auto&) { --lit; });
    world.RunFor(0.6);
    EXPECT_EQ(lit, 0) << "nobody has moved the cursor yet";
    Press(Engine::GamepadButton::Down);
    EXPECT_EQ(lit, 1);
    // This point is far outside the screen of 1280 by 720, so the mouse itself can't light up the
    // button that fills the popup.
    Push(Engine::MouseMove{{5000, 5000}});
    world.RunFor(0.05);
    EXPECT_EQ(lit, 0) << "the player uses the mouse now";
}

TEST_F(CursorTest, TheFirstPressSelectsTheMostImportantButton) {
    Connect();
    Engine::Entity& canvas = Engine::Entity::Create("Corner");
    canvas.Add<Engine::Canvas>();
    auto& button = Engine::Entity::Create("Button", &canvas).Add<Engine::Button>();
    Engine::RectTransform::Of(button.Owner()).Dock(Engine::Side::TopLeft, {100, 50});
    // The menu's own button is available too. The mark has to win over it, although this button is
    // in a corner.
    button.Owner().Add<FirstFocus>();
    int clicks = 0;
    auto clicked = button.OnClick.Subscribe([&] { ++clicks; });
    world.RunFrame(0.02);
    Press(Engine::GamepadButton::Down);
    Press(Engine::GamepadButton::South);
    EXPECT_EQ(clicks, 1);
}

TEST_F(CursorTest, HighlightedTutorialButtonsAreSelectedFirst) {
    Connect();
    Engine::Entity& canvas = Engine::Entity::Create("Corner");
    canvas.Add<Engine::Canvas>();
    int usual = 0, shown = 0;
    // Returns a reference, because the callers add marks to the button and subscribe to it
    // afterwards.
    auto add = [&](Engine::Side side) -> Engine::Button& {
        auto& button = Engine::Entity::Create("Button", &canvas).Add<Engine::Button>();
        button.GetRect().Dock(side, {100, 50});
        return button;
    };
    Engine::Button &first = add(Engine::Side::TopLeft), &lit = add(Engine::Side::BottomRight);
    first.Owner().Add<FirstFocus>();
    // The highlight is a child of the button that it marks. It has to win over the FirstFocus mark
    // of the other button.
    Engine::Entity& light = Engine::Entity::Create("Light", &lit.Owner());
    light.Add<ButtonHighlight>();
    Engine::Subscriptions clicked;
    clicked += first.OnClick.Subscribe([&] { ++usual; });
    clicked += lit.OnClick.Subscribe([&] { ++shown; });
    world.RunFrame(0.02);
    Press(Engine::GamepadButton::Down);
    Press(Engine::GamepadButton::South);
    EXPECT_EQ(shown, 1);
    EXPECT_EQ(usual, 0);

    // After a popup has closed, the highlighted button also comes before the previously selected one.
    Engine::Entity& popup = Engine::Entity::Create("Popup");
    popup.Add<Engine::Canvas>().SetSortingOrder(100);
    auto& answer = Engine::Entity::Create("Answer", &popup).Add<Engine::Button>();
    answer.GetRect().Fill();
    answer.Owner().Add<FirstFocus>();
    world.RunFor(0.6);
    // The highlight moves from one button to the other while the popup covers both. The button
    // selected before was the one that just lost it, so simply restoring the old selection would
    // press the wrong one.
    light.DestroyNow();
    Engine::Entity::Create("Light", &first.Owner()).Add<ButtonHighlight>();
    popup.DestroyNow();
    world.RunFor(0.6);
    // No direction is pressed before this. The selection must have moved to the highlighted button
    // by itself.
    Press(Engine::GamepadButton::South);
    EXPECT_EQ(shown, 1);
    EXPECT_EQ(usual, 1);

    // This also applies if another button is selected at that moment.
    Engine::Entity::Create("Light", &lit.Owner()).Add<ButtonHighlight>();
    first.Owner().Find("Light")->DestroyNow();
    world.RunFor(0.6);
    Press(Engine::GamepadButton::South);
    EXPECT_EQ(shown, 2);
}

/// The arrow keys also steer the jet, so a player who opens the question by mistake keeps steering.
TEST_F(CursorTest, DuringAMatchArrowsSelectAndEnterConfirms) {
    // This test doesn't connect a gamepad. It switches to the match's action map, in which the
    // menu keys must still work for the question.
    ControllerInputManager::Instance()->SwitchCurrentActionMap(ActionMap::GameplayUI);
    std::string answers;
    auto question = std::make_unique<GenericPopupViewController>();
    question->SetupTwoButtons({"QUIT?", ""}, {GenericPopupButtonColor::White, "NO", [&] { answers += "no "; }},
                              {GenericPopupButtonColor::Yellow, "YES", [&] { answers += "yes "; }}, nullptr, true);
    menu->PresentViewController(std::move(question));
    world.RunFor(0.6);
    const auto type = [&](Engine::Key key) {
        Push(Engine::KeyChange{key, true});
        Push(Engine::KeyChange{key, false});
        world.RunFor(0.05);
    };
    // The first arrow selects "NO" and doesn't answer. After Enter has confirmed it, the next
    // arrow moves to "YES", and again only Enter confirms. The question stays open after the first
    // answer, so one test covers both buttons.
    type(Engine::Key::RightArrow);
    EXPECT_EQ(answers, "");
    type(Engine::Key::Enter);
    EXPECT_EQ(answers, "no ");
    type(Engine::Key::RightArrow);
    EXPECT_EQ(answers, "no ");
    type(Engine::Key::Enter);
    EXPECT_EQ(answers, "no yes ");
}

TEST_F(CursorTest, PopupsTakeTheFocusAndReturnIt) {
    Connect();
    int clicks = 0, answers = 0;
    auto clicked = menu->View()->startButton->OnClick.Subscribe([&] { ++clicks; });
    // Selects the menu's button, so that there is a selection to which the popup can return the
    // focus.
    Press(Engine::GamepadButton::Down);

    Engine::Entity& popup = Engine::Entity::Create("Popup");
    popup.Add<Engine::Canvas>().SetSortingOrder(100);
    auto& backdrop = Engine::Entity::Create("Backdrop", &popup).Add<Engine::Image>();
    Engine::RectTransform::Of(backdrop.Owner()).Fill();
    auto& yes = Engine::Entity::Create("Yes", &popup).Add<Engine::Button>();
    yes.GetRect().Dock(Engine::Side::Bottom, {300, 80});
    yes.Owner().Add<FirstFocus>();
    auto answered = yes.OnClick.Subscribe([&] { ++answers; });
    world.RunFor(0.6);
    // The popup's button was selected without a direction, and the menu's button, which was
    // selected before, must not be clicked.
    Press(Engine::GamepadButton::South);
    EXPECT_EQ(answers, 1);
    EXPECT_EQ(clicks, 0);

    popup.DestroyNow();
    world.RunFor(0.6);
    Press(Engine::GamepadButton::South);
    EXPECT_EQ(clicks, 1);
}

struct QuestionView final : RegularView {
    Engine::Ref<Engine::Button> firstButton, secondButton, closeButton;
    // Can be changed before the screen is presented, so the same view serves the tests for both
    // modes.
    CompositionMode mode = CompositionMode::Fullscreen;
    CompositionMode GetCompositionMode() const override { return mode; }
    void Describe(Engine::Fields& fields) override {
        fields("firstButton", firstButton)("secondButton", secondButton)("closeButton", closeButton);
    }
};
struct Question final : ViewControllerImplementation<QuestionView> {
    void Present() override {
        // Ends the screen from its own button. The subscription is kept by the controller, so it
        // needs no separate cleanup.
        subscriptions += view->closeButton->OnClick.Subscribe([this] { SelfDismiss(); });
    }
};

TEST_F(CursorTest, ThePositionIsRememberedWithoutAPointer) {
    constexpr double UntilScreensStand = 1.5;
    Connect();
    std::string pressed;
    // The letter is captured by value because the parameter ends with this call, while the string
    // lives as long as the test.
    auto note = [&](Engine::Button& button, char name) {
        return button.OnClick.Subscribe([&pressed, name] { pressed += name; });
    };
    Engine::Subscriptions clicks;
    clicks += note(*menu->View()->startButton, 's');
    Press(Engine::GamepadButton::Down);
    Press(Engine::GamepadButton::South);

    // This screen marks no first button, and the selected button disappears.
    auto made = std::make_unique<Question>();
    // Ownership goes to the menu below. The engine's reference becomes empty when the view is
    // destroyed, which is checked after the return.
    Engine::Ref<QuestionView> question = made->View();
    clicks += note(*question->firstButton, '1');
    clicks += note(*question->secondButton, '2');
    menu->PresentViewController(std::move(made));
    world.RunFor(UntilScreensStand);
    Press(Engine::GamepadButton::South);
    question->firstButton->Owner().DestroyNow();
    world.RunFor(UntilScreensStand);
    Press(Engine::GamepadButton::South);

    // Returns with the back button, which needs no code in the screen.
    Press(Engine::GamepadButton::East);
    world.RunFor(UntilScreensStand);
    EXPECT_FALSE(question);
    Press(Engine::GamepadButton::South);
    // Each letter stands for one place of the focus: the menu, the question's first button, its
    // second button after the first was destroyed, and the menu again. No direction was pressed
    // after the start.
    EXPECT_EQ(pressed, "s12s");
    // The back button closed the question and must not have been passed on to the menu behind it.
    EXPECT_EQ(menu->timesBack, 0);
}

/// The hangar's screen is an overlay, because the aircraft is visible behind it.
struct CreatedAgainTest : CursorTest, testing::WithParamInterface<CompositionMode> {};
// Runs the test for a screen that covers everything and for one that leaves the background
// visible.
INSTANTIATE_TEST_SUITE_P(Screens, CreatedAgainTest,
                         testing::Values(CompositionMode::Fullscreen, CompositionMode::Overlay));

TEST_P(CreatedAgainTest, AScreenRemembersThePosition) {
    constexpr double UntilScreensStand = 1.5;
    Connect();
    std::string pressed;
    Engine::Subscriptions clicks;
    // Creates a new view each time, so the position can't be remembered in the view or its
    // buttons. The first call already replaces the fixture's menu, so its pointer must not be used
    // after that.
    const auto open = [&] {
        auto made = std::make_unique<Question>();
        QuestionView& view = *made->View();
        view.mode = GetParam();
        view.firstButton->Owner().Add<FirstFocus>();
        clicks += view.firstButton->OnClick.Subscribe([&] { pressed += '1'; });
        clicks += view.secondButton->OnClick.Subscribe([&] { pressed += '2'; });
        wireframe.PresentViewController(std::move(made));
        world.RunFor(UntilScreensStand);
    };
    open();
    // The first press selects the button marked with FirstFocus, and the second press moves on to
    // the other one.
    for (int i = 0; i < 2; ++i) Press(Engine::GamepadButton::Right);
    Press(Engine::GamepadButton::South);
    wireframe.PresentViewController(std::make_unique<Menu>());
    world.RunFor(UntilScreensStand);
    open();
    Press(Engine::GamepadButton::South);
    // Without the remembered position, the second opening would start at the FirstFocus button and
    // the result would be "21".
    EXPECT_EQ(pressed, "22");
}

TEST_F(CursorTest, DirectionButtonsOfAGamepadMoveTheSelection) {
    Connect();
    int clicks = 0;
    auto clicked = menu->View()->startButton->OnClick.Subscribe([&] { ++clicks; });
    Press(Engine::GamepadButton::Down);
    Press(Engine::GamepadButton::South);
    EXPECT_EQ(clicks, 1);
}

/// This menu closes as soon as something else is selected.
TEST_F(CursorTest, MenusStayOpenWhileTheirButtonsAreSelected) {
    Connect();
    Engine::Entity& menuOfCard = Engine::Entity::Create("Menu");
    menuOfCard.Add<Engine::Canvas>().SetSortingOrder(100);
    auto& remove = Engine::Entity::Create("Remove", &menuOfCard).Add<Engine::Button>();
    remove.GetRect().Dock(Engine::Side::TopLeft, {300, 80});
    auto closes = Engine::InterfaceInput::Of(world).OnSelected.Subscribe([&](const Engine::Entity* selected) {
        // An empty selection closes the menu too. If the selection were cleared even briefly
        // during a press, the button would be hidden before its click.
        if (!selected || !selected->IsChildOf(menuOfCard)) menuOfCard.SetActive(false);
    });
    int clicks = 0;
    auto clicked = remove.OnClick.Subscribe([&] { ++clicks; });
    remove.Owner().Add<FirstFocus>();
    world.RunFrame(0.02);
    Press(Engine::GamepadButton::Up);
    Push(Engine::GamepadButtonChange{1, Engine::GamepadButton::South, 1});
    world.RunFor(0.1);  // A real press takes about this long.
    Push(Engine::GamepadButtonChange{1, Engine::GamepadButton::South, 0});
    world.RunFor(0.05);
    EXPECT_EQ(clicks, 1);
}

TEST_F(CursorTest, SidewaysMovementPrefersButtonsInTheSameRow) {
    menu->View()->startButton->Owner().DestroyNow();
    Engine::Entity& canvas = Engine::Entity::Create("Corner");
    canvas.Add<Engine::Canvas>();
    auto add = [&](Engine::Vector2 place) -> Engine::Button& {
        auto& button = Engine::Entity::Create("Button", &canvas).Add<Engine::Button>();
        button.GetRect().Dock(Engine::Side::BottomLeft, {100, 50}, place);
        return button;
    };
    Engine::Button &from = add({100, 100}), &above = add({160, 350}), &beside = add({800, 160});
    world.RunFrame(0.02);
    const Engine::Vector2 start = KeyNavigation::CenterOf(from);
    // From the start, one button is 700 to the right and 60 up, and the other is 60 to the right
    // and 250 up. The distances are about 703 and 257, so choosing the nearest button would give
    // the wrong one.
    EXPECT_EQ(KeyNavigation::FindNext(world, start, {1, 0}), &beside);
    EXPECT_EQ(KeyNavigation::FindNext(world, start, {0, 1}), &above);
    beside.Owner().DestroyNow();
    EXPECT_EQ(KeyNavigation::FindNext(world, start, {1, 0}), &above)
        << "the only other button is selected rather than none";
}

TEST_F(CursorTest, WideControlsLeadToTheNextRowAndBackdropsAreSkipped) {
    menu->View()->startButton->Owner().DestroyNow();
    Engine::Entity& canvas = Engine::Entity::Create("Form");
    canvas.Add<Engine::Canvas>();
    auto add = [&](Engine::Vector2 size, Engine::Vector2 place) -> Engine::Button& {
        auto& button = Engine::Entity::Create("Button", &canvas).Add<Engine::Button>();
        button.GetRect().Dock(Engine::Side::BottomLeft, size, place);
        return button;
    };
    auto& backdrop = Engine::Entity::Create("Backdrop", &canvas).Add<Engine::Button>();
    backdrop.GetRect().Fill();
    // With this style, the button that fills the form counts as a background and must never be a
    // target.
    backdrop.SetStyle("backdrop");
    Engine::Button &field = add({600, 60}, {20, 300}), &send = add({150, 60}, {640, 300});
    Engine::Button &small = add({60, 60}, {20, 200}), &wide = add({600, 60}, {20, 20});
    Engine::Button& rules = add({200, 40}, {350, 245});
    world.RunFrame(0.02);
    auto next = [&](Engine::Button& from, Engine::Vector2 direction) {
        // Starts at the center of the control, but also passes the control itself, so that its
        // size and its row can be taken into account.
        return KeyNavigation::FindNext(world, KeyNavigation::CenterOf(from), direction, &from);
    };
    // The field is centered exactly above the wide button, while the small one is 270 to the left.
    // The small one is in the next row, though, and the row decides.
    EXPECT_EQ(next(wide, {0, 1}), &small) << "must not select the wide button above it";
    // The centers are 395 apart in the same row. The button in the lower row is only about 145
    // away.
    EXPECT_EQ(next(field, {1, 0}), &send) << "must not select the nearer button in the row below";
    EXPECT_EQ(next(rules, {0, 1}), &field);
    EXPECT_EQ(next(send, {1, 0}), nullptr);
    EXPECT_NE(KeyNavigation::FindFirst(world), &backdrop);
}

/// A page with a bar at its top. Buttons are named by a letter; those in the bar have capital letters.
struct PageTest : CursorTest {
    PageTest() {
        // Removes the menu's button, so that only the buttons a test adds can be selected.
        menu->View()->startButton->Owner().DestroyNow();
        Connect();
        page.Add<Engine::Canvas>();
        // Both parts cover the whole page, so positions in them are measured from the same corner
        // and can be compared.
        for (auto* part : {&bar, &content}) Engine::RectTransform::Of(*part).Fill();
        bar.Add<NeverFirstFocus>();
    }
    /// Adds a button. The position is measured from the upper left corner.
    Engine::Button& Add(char name, Engine::Vector2 place, Engine::Vector2 size, Engine::Entity* parent = nullptr) {
        // Without a parent, capital letters go to the bar and everything else, including digits
        // and '$', goes to the content.
        if (!parent) parent = std::isupper(name) ? &bar : &content;
        auto& button = Engine::Entity::Create(std::string(1, name), parent).Add<Engine::Button>();
        button.GetRect().Dock(Engine::Side::TopLeft, size, place);
        clicks += button.OnClick.Subscribe([this, name] { pressed += name; });
        return button;
    }
    void Press(std::string_view keys) {
        using enum Engine::GamepadButton;
        for (char key : keys) {
            if (key == '.') world.RunFor(0.6);  // Waits until the selection frame has reached its button.
            // The base class has to be named, because this method hides the one that takes a
            // button. Any character other than '.', 'A', '<', '>' and '^' counts as down.
            if (key == 'A') CursorTest::Press(South);
            if (key != '.' && key != 'A')
                CursorTest::Press(key == '<' ? Left : key == '>' ? Right : key == '^' ? Up : Down);
        }
    }

    // The page is declared before its parts, which need it as their parent. The base class has
    // already created the menu at this point.
    Engine::Entity &page = Engine::Entity::Create("Page", &menu->View()->Owner()),
                   &bar = Engine::Entity::Create("Bar", &page), &content = Engine::Entity::Create("Content", &page);
    std::string pressed;
    Engine::Subscriptions clicks;
};

TEST_F(PageTest, DirectionsLeadToTheNextRowAndToTheBarLast) {
    // The layout is that of the inventory: tabs on the left, items, slots below them, and actions for an item on the
    // right.
    const auto part = [&](Engine::Vector2 place, Engine::Vector2 size) {
        Engine::Entity& made = Engine::Entity::Create("Part", &content);
        Engine::RectTransform::Of(made).Dock(Engine::Side::TopLeft, size, place);
        return &made;
    };
    Engine::Entity *tabs = part({20, 90}, {70, 610}), *items = part({110, 90}, {800, 480}),
                   *slots = part({110, 600}, {800, 100}), *panel = part({940, 90}, {300, 610});
    for (int i = 0; i < 5; ++i) Add("BCDEF" [i], { 20 + 250 * float(i), 10 }, {100, 50});
    for (int i = 0; i < 4; ++i) Add("1234" [i], { 0, 10 + 70 * float(i) }, {70, 60}, tabs);
    for (int i = 0; i < 2; ++i) Add("ab" [i], { 140 * float(i), 0 }, {130, 130}, items);
    for (int i = 0; i < 3; ++i) Add("xyz" [i], { 110 * float(i), 0 }, {100, 100}, slots);
    for (int i = 0; i < 2; ++i) Add("ug" [i], { 0, 450 + 80 * float(i) }, {300, 60}, panel);
    world.RunFrame(0.02);
    struct Step {
        char from;
        Engine::Vector2 direction;
        const char* to;
    };
    // Directions count upwards, while places measured from the upper left corner count downwards.
    // Down is therefore -1 here, although lower rows have a larger y above.
    const Engine::Vector2 left{-1, 0}, right{1, 0}, up{0, 1}, down{0, -1};
    // Two steps show the order of the rules. Above 'u', the tab 'F' is almost straight ahead in
    // the bar, but 'b' in the content comes first. Up from 'a' must lead to the bar, because '1'
    // is beside it rather than in a row above.
    for (const Step& step : {Step{'a', right, "b"},
                             {'a', down, "x"},
                             {'a', left, "1"},
                             {'a', up, "B"},
                             {'b', right, "u"},
                             {'b', down, "y"},
                             {'u', down, "g"},
                             {'u', up, "b"},
                             {'g', left, "z"},
                             {'2', up, "1"},
                             {'1', up, "B"},
                             {'B', right, "C"},
                             {'F', left, "E"},
                             {'B', down, "1"},
                             {'x', left, "4"}}) {
        const auto find = [&](char name) {
            const auto all = world.FindAll<Engine::Control>();
            // The result is used without a check, so every letter in the table must belong to an
            // existing button.
            return *std::ranges::find(all, std::string(1, name), [](auto* one) { return one->Owner().Name(); });
        };
        Engine::Control* from = find(step.from);
        Engine::Control* next = KeyNavigation::FindNext(world, KeyNavigation::CenterOf(*from), step.direction, from);
        EXPECT_EQ(next ? next->Owner().Name() : "", step.to)
            << "from " << step.from << " to " << step.direction.x << ", " << step.direction.y;
    }
}

TEST_F(PageTest, TheFocusNeverMovesToTheBarOrToAPriceByItself) {
    struct Case {
        const char *what, *gone, *presses, *pressed;
    };
    // 'c' and 'd' claim something, and '$' buys something. 'P' is the nearest button, but it is in the bar and buys
    // fuel.
    for (const Case& one : {Case{"the nearest of the page", "c", "A.A", "dd"},
                            {"nothing", "cde", ".A.A.AA", ""},
                            {"the player's own step", "cde", "vA", "$"},
                            {"one choice, one purchase", "cde", "vA.A.AA", "$"},
                            {"and another choice", "cde", "vA.vA.A", "$$"},
                            {"the bar, when nothing else comes", "cde$",
                             "...."
                             "^A",
                             "P"}}) {
        // Each case builds the page from nothing and starts with an empty result.
        pressed.clear();
        Add('P', {500, 10}, {100, 50});
        Add('c', {500, 100}, {100, 50}), Add('d', {500, 300}, {100, 50}), Add('e', {500, 500}, {100, 50});
        TakesPayment::Set(Add('$', {620, 100}, {100, 50}, &content), true);
        content.Find("c")->Add<FirstFocus>();
        world.RunFrame(0.02);
        // Selects 'c', the button with the mark, and waits until the selection has settled. Then
        // the case removes buttons, among them the selected one.
        Press("v.");
        for (const char* name = one.gone; *name; ++name) content.Find(std::string(1, *name))->DestroyNow();
        world.RunFor(0.6);
        // In the first case 'c' is removed. 'P' is 90 away and '$' is 120 away, but the focus must
        // go to 'd', which is 200 away. In the fourth case the step down chooses '$' once, so only
        // the first of the four presses buys. The fifth case steps again and may buy again.
        Press(one.presses);
        EXPECT_EQ(pressed, one.pressed) << one.what;
        // Removes the remaining buttons, because the next case uses the same names and finds its
        // buttons by them.
        for (Engine::Entity* part : {&bar, &content}) {
            while (part->ChildCount() > 0) part->Child(0).DestroyNow();
        }
        world.RunFor(0.6);
    }
}

TEST_F(PageTest, NobodyBuysWithAButtonThatWasFreeBefore) {
    Engine::Button& install = Add('i', {500, 100}, {300, 50});
    Add('o', {500, 300}, {100, 50});
    // This subscription comes after the one in Add, so the free press is recorded first. From then
    // on the button costs something, and the next press was made for the free one.
    clicks += install.OnClick.Subscribe([&] { TakesPayment::Set(install, true); });
    world.RunFrame(0.02);
    Press("v.AA.AA");
    // The second press in a row must not buy. After the pause the focus is on 'o', which gets the
    // last two.
    EXPECT_EQ(pressed, "ioo");
}

TEST_F(PageTest, AnotherQuestionInTheSamePopupStartsAtItsFirstFocus) {
    // The confirm button is only 10 below the one that disappears, and the other is 300 to the
    // side. The mark has to win over the distance, or a second press would confirm.
    Engine::Button &leave = Add('l', {500, 100}, {100, 50}), &confirm = Add('c', {500, 110}, {100, 50}),
                   &stay = Add('s', {800, 110}, {100, 50});
    stay.Owner().Add<FirstFocus>();
    for (auto* button : {&confirm, &stay}) button->Owner().SetActive(false);
    clicks += leave.OnClick.Subscribe([&] {
        leave.Owner().SetActive(false);
        for (auto* button : {&confirm, &stay}) button->Owner().SetActive(true);
    });
    world.RunFrame(0.02);
    Press("v.A.A");
    EXPECT_EQ(pressed, "ls");
}

TEST_F(PageTest, AfterAChoiceTheFocusIsOnTheMainButton) {
    Engine::Button &start = Add('s', {500, 500}, {300, 100}), &mode = Add('m', {500, 300}, {300, 50});
    start.Owner().Add<FirstFocus>();
    clicks += mode.OnClick.Subscribe([this] {
        auto choice = std::make_unique<Question>();
        Engine::Entity& confirm = choice->View()->closeButton->Owner();
        confirm.Add<FirstFocus>();
        // Marks the button as the end of a choice. When it closes the question, the focus must go
        // to the main button instead of returning to the one that opened the question.
        confirm.Add<EndsChoice>();
        menu->PresentViewController(std::move(choice));
    });
    world.RunFrame(0.02);
    // Down selects 's' and up moves to 'm', which opens the question. The next press uses the
    // question's marked button, which writes no letter, and the last one reaches 's' without a
    // step.
    Press("v.^A...A...A");
    EXPECT_EQ(pressed, "ms");
    Press("^A...");
    // The back button closes the question without the marked button, so the focus returns to 'm'.
    CursorTest::Press(Engine::GamepadButton::East);
    Press("...A");
    EXPECT_EQ(pressed, "msmm") << "the player went back without a choice";
}

TEST_F(PageTest, TheFocusReturnsWhenItsButtonIsActiveAgain) {
    Add('B', {500, 10}, {100, 50}), Add('a', {500, 100}, {100, 50}), Add('b', {500, 300}, {100, 50});
    world.RunFrame(0.02);
    Press("vv.");
    // The cards are turning, so only the bar can be used.
    content.SetActive(false);
    // None of these presses may end up on 'B', although it is the only button left. The selection
    // has to wait for 'b'.
    Press("A^A.A");
    content.SetActive(true);
    Press(".A");
    EXPECT_EQ(pressed, "b");
}

TEST_F(PageTest, RowsOfTabsAreEnteredAtTheSelectedTab) {
    Engine::Entity& row = Engine::Entity::Create("Row", &content);
    Engine::RectTransform::Of(row).Fill();
    std::vector<Tab*> tabs;
    for (int i = 0; i < 3; ++i) {
        tabs.push_back(&Engine::Entity::Create("Tab", &row).Add<Tab>());
        tabs.back()->GetRect().Dock(Engine::Side::TopLeft, {200, 60}, {100 + 220 * float(i), 200});
    }
    tabs[2]->SetIsSelected(true);
    const Engine::Button& below = Add('b', {100, 400}, {200, 60});
    world.RunFrame(0.02);
    // The third tab is chosen because it is the selected one, even though the other two come
    // before it in the row.
    EXPECT_EQ(KeyNavigation::FindFirst(world), tabs[2]);
    // The button is exactly below the first tab, but the row is entered at its selected tab.
    // Inside the row, the next line shows that steps go to the neighbor as usual.
    EXPECT_EQ(KeyNavigation::FindNext(world, KeyNavigation::CenterOf(below), {0, 1}, &below), tabs[2]);
    EXPECT_EQ(KeyNavigation::FindNext(world, KeyNavigation::CenterOf(*tabs[2]), {-1, 0}, tabs[2]), tabs[1]);
}

TEST_F(PageTest, AListScrollsBeforeItIsLeftAndAHeldButtonScrollsThroughIt) {
    Add('t', {500, 20}, {200, 50});
    auto& list = Engine::Entity::Create("List", &content).Add<Engine::ScrollArea>();
    Engine::RectTransform::Of(list.Owner()).Dock(Engine::Side::TopLeft, {300, 400}, {500, 100});
    list.Content()->SetHeight(1200);
    // Between the fifth and the sixth entry, there is a line that can't be selected. It shows who is promoted.
    for (int i = 0; i < 10; ++i) {
        // Entries are 100 apart, with 200 added from the sixth on. The fifth ends at 490 and the
        // sixth starts at 700, so there is a gap of 210 in a list that shows 400 at a time.
        Add(char('0' + i), {0, 100 * float(i) + (i < 5 ? 0 : 200)}, {300, 90}, &list.Content()->Owner());
    }
    Engine::Entity& panel = Engine::Entity::Create("Panel", &content);
    Engine::RectTransform::Of(panel).Dock(Engine::Side::TopLeft, {300, 600}, {900, 100});
    Add('p', {0, 550}, {300, 50}, &panel);
    world.RunFrame(0.02);
    // Holds the button for the given time without a release in between, so the repeated steps come
    // from the navigation. The press at the end records where the selection stopped.
    const auto hold = [&](Engine::GamepadButton button, double seconds) {
        Push(Engine::GamepadButtonChange{1, button, 1});
        world.RunFor(seconds);
        Push(Engine::GamepadButtonChange{1, button, 0});
        Press("A");
    };
    Press("v");
    hold(Engine::GamepadButton::Down, 3);
    // The button 'p' is further down beside the list, but a held button must stop at the last
    // entry.
    EXPECT_EQ(pressed, "9");
    // Four steps lead from '9' to '5', and the fifth has to cross the gap to '4'.
    Press("^^^^.^.A");
    EXPECT_EQ(pressed, "94") << "must not select the tab above the list";
    hold(Engine::GamepadButton::Up, 3);
    EXPECT_EQ(pressed, "940") << "holding the button doesn't leave the list";
    // A new press may leave the list, in contrast to the held one.
    Press("^A");
    EXPECT_EQ(pressed, "940t");
}

TEST_F(PageTest, ACardBetweenTwoArrowsIsReachedIfNoListCanMove) {
    Engine::Entity& card = Engine::Entity::Create("Card", &content);
    Engine::RectTransform::Of(card).Dock(Engine::Side::TopLeft, {800, 600}, {240, 60});
    Add('l', {40, 280}, {100, 160}), Add('r', {1140, 280}, {100, 160});
    Add('x', {740, 10}, {50, 50}, &card);
    TakesPayment::Set(Add('$', {500, 500}, {280, 80}, &card), true);
    world.RunFrame(0.02);
    // From 'l', right has to lead past the card to 'r'. The button that buys is lower in the card
    // and must be reached only by a step of its own, as below.
    Press("v.A>A<^A");
    EXPECT_EQ(pressed, "lrx");
    Press(">vA");
    EXPECT_EQ(pressed, "lrx$");
    auto& list = Engine::Entity::Create("List", &card).Add<Engine::ScrollArea>();
    Engine::RectTransform::Of(list.Owner()).Dock(Engine::Side::TopLeft, {400, 400}, {20, 20});
    // The content is 100 higher than the list, so there is something to scroll for the first time
    // in this test.
    list.Content()->SetHeight(500);
    Press("<<vvvA");
    // Position 0 is the end of the list. The steps down scroll it from 'l', and the ones left over
    // must not move on to '$', which is what the last press would then buy.
    EXPECT_EQ(list.VerticalPosition(), 0);
    EXPECT_EQ(pressed, "lrx$l") << "must not leave its place at the end of the list";
}

TEST_F(PageTest, OnePressTooManyDoesNotLeaveAColumnOfTabs) {
    Engine::Entity &column = Engine::Entity::Create("Column", &content),
                   &panel = Engine::Entity::Create("Panel", &content);
    Engine::RectTransform::Of(column).Dock(Engine::Side::TopLeft, {70, 600}, {20, 90});
    Engine::RectTransform::Of(panel).Dock(Engine::Side::TopLeft, {800, 600}, {110, 90});
    Tab& last = Engine::Entity::Create("Tab", &column).Add<Tab>();
    last.GetRect().Dock(Engine::Side::TopLeft, {70, 60}, {0, 0});
    Add('s', {0, 500}, {100, 60}, &panel);
    world.RunFrame(0.02);
    // The button in the panel is lower than the tab, but a step down in a column of tabs must not
    // cross over to another part.
    EXPECT_EQ(KeyNavigation::FindOnOtherPart(world, {0, -1}, last), nullptr);
}

TEST_F(PageTest, AHighlightedTutorialCardIsSelectedAtItsButton) {
    Engine::Entity& card = Engine::Entity::Create("Card", &content);
    Engine::RectTransform::Of(card).Dock(Engine::Side::TopLeft, {300, 400}, {100, 100});
    // The highlight is on the card, which isn't a button itself, so one of the buttons in it has
    // to be chosen.
    Engine::Entity::Create("Light", &card).Add<ButtonHighlight>();
    Add('i', {250, 10}, {40, 40}, &card), Add('f', {10, 300}, {280, 80}, &card);
    TakesPayment::Set(Add('m', {500, 100}, {400, 400}), true);
    world.RunFrame(0.02);
    Press("v.A");
    // The large button is selected, neither the small one in the card's corner nor the even larger
    // one outside the card, which takes payment.
    EXPECT_EQ(pressed, "f");
}

TEST_F(CursorTest, ListsScrollToTheSelectedButton) {
    Engine::Entity& canvas = Engine::Entity::Create("Lists");
    canvas.Add<Engine::Canvas>();
    auto& list = Engine::Entity::Create("List", &canvas).Add<Engine::ScrollArea>();
    Engine::RectTransform::Of(list.Owner()).Dock(Engine::Side::Center, {200, 400});
    list.Content()->SetHeight(1000);
    std::vector<Engine::Button*> buttons;
    for (int i = 0; i < 10; ++i) {
        Engine::Entity& button = Engine::Entity::Create("Button", &list.Content()->Owner());
        Engine::RectTransform::Of(button).Dock(Engine::Side::Top, {200, 100}, {0, 100 * float(i)});
        buttons.push_back(&button.Add<Engine::Button>());
    }
    world.RunFrame(0.02);
    // The next entry is visible as well, so that the next key press finds it.
    for (auto& [button, position] : {std::pair(1, 1.0f), {5, 0.5f}, {9, 0.0f}, {5, 1 / 3.0f}, {0, 1.0f}}) {
        KeyNavigation::ScrollIntoView(*buttons[size_t(button)]);
        // The list shows 400 of 1000, so it can scroll by 600. For entry 5 from the top, entry 6
        // must be visible down to 700, which means scrolling by 300 and gives 1 - 300 / 600 = 0.5.
        // Coming back from the end, entry 4 at 400 must be visible, which gives 1 - 400 / 600 =
        // 1/3.
        EXPECT_NEAR(list.VerticalPosition(), position, 0.01f) << button;
    }

    // Lists without buttons scroll directly.
    for (Engine::Button* button : buttons) button->Owner().DestroyNow();
    // Nothing may be left to select, or the direction buttons would go to a button instead of the
    // list.
    menu->View()->startButton->Owner().DestroyNow();
    Connect();
    list.SetVerticalPosition(1);
    Press(Engine::GamepadButton::Down);
    // One press moves the list by 0.4 of the 600 that it can scroll, so by 240.
    EXPECT_NEAR(list.VerticalPosition(), 0.6f, 0.01f);
    Press(Engine::GamepadButton::Up);
    EXPECT_EQ(list.VerticalPosition(), 1);

    // The other stick scrolls a list even if a button beside it is selected.
    auto& beside = Engine::Entity::Create("Beside", &canvas).Add<Engine::Button>();
    beside.GetRect().Dock(Engine::Side::BottomLeft, {100, 50});
    world.RunFrame(0.02);
    Press(Engine::GamepadButton::Down);
    Push(Engine::GamepadStickMove{1, Engine::GamepadStick::RightStick, {0, -1}});
    world.RunFor(0.3);
    // The list has moved by more than 120 within 0.3 seconds, although the selection is on the
    // button beside it.
    EXPECT_LT(list.VerticalPosition(), 0.8f);
}

TEST_F(CursorTest, TheStickMovesTheCursorWhichWorksLikeAMouse) {
    EXPECT_FALSE(Cursor().ActiveInHierarchy());
    Connect();
    EXPECT_TRUE(Cursor().ActiveInHierarchy());
    EXPECT_NEAR(Cursor().Position().x, 640, 0.01f);

    Push(Engine::GamepadStickMove{1, Engine::GamepadStick::LeftStick, {1, 0}});
    world.RunFor(0.5);
    // The full deflection moves the cursor by 1000 a second, starting at the center. Without a
    // limit, another half second would take it to 1640.
    EXPECT_NEAR(Cursor().Position().x, 640 + 500, 21);
    world.RunFor(0.5);
    EXPECT_NEAR(Cursor().Position().x, 1280, 0.01f) << "the cursor stops at the edge of the screen";

    // Steers the cursor to the button.
    int clicks = 0;
    auto clicked = menu->View()->startButton->OnClick.Subscribe([&] { ++clicks; });
    auto corners = Engine::RectTransform::Of(menu->View()->startButton->Owner()).WorldCorners();
    // These two corners are opposite each other, so their average is the center of the button.
    Engine::Vector3 target = (corners[0] + corners[2]) / 2;
    for (int i = 0; i < 100; ++i) {
        Engine::Vector3 way = target - Cursor().Position();
        // The lower limit of 20 slows the cursor near its target: at a distance of 10, the stick
        // is deflected by half. Further away it is deflected fully. This prevents overshooting and
        // a division by zero on arrival.
        float length = std::max(std::hypot(way.x, way.y), 20.0f);
        Push(Engine::GamepadStickMove{1, Engine::GamepadStick::LeftStick, {way.x / length, way.y / length}});
        world.RunFrame(0.02);
    }
    Press(Engine::GamepadButton::South);
    EXPECT_EQ(clicks, 1);
    Press(Engine::GamepadButton::East);
    EXPECT_EQ(menu->timesBack, 1);

    Engine::Vector2 scrolled;
    // The right stick has to produce the same scroll events as a mouse wheel, so they are added up
    // from the general input events.
    auto events = Engine::Input::Of(world).OnEvent.Subscribe([&](const Engine::InputEvent& event) {
        if (auto scroll = std::get_if<Engine::MouseScroll>(&event)) scrolled += scroll->steps;
    });
    Push(Engine::GamepadStickMove{1, Engine::GamepadStick::RightStick, {0.6f, 0.8f}});
    world.RunFor(1);
    Push(Engine::GamepadStickMove{1, Engine::GamepadStick::RightStick, {0, 0}});
    world.RunFor(1);
    // The stick scrolls 25 steps a second at full deflection: 0.6 gives 15 and 0.8 gives 20. The
    // second with a centered stick must add nothing.
    EXPECT_NEAR(scrolled.x, 15, 1);
    EXPECT_NEAR(scrolled.y, 20, 1);

    Push(Engine::GamepadRemoved{1});
    // The cursor doesn't have to vanish at once, but it must be hidden by the end of this time.
    world.RunFor(2.1);
    EXPECT_FALSE(Cursor().ActiveInHierarchy());
}
}  // namespace
