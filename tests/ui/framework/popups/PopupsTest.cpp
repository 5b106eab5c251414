/*
 * Drives popup controllers above a small hangar screen with simulated touches, gamepad buttons and
 * the back key, and checks what is heard and which action runs. Sounds and actions go into one
 * shared journal in the order in which they happen, so a single comparison covers both. A typical
 * test shows a popup, which runs the world until its fade has ended, empties the journal, gives
 * some input and compares the journal again. Time passes only while the world is run, so a test
 * can also act in the middle of a fade.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/audio/AudioManager.h"
#include "data/match/ControllerInputData.h"
#include "engine/audio/Audio.h"
#include "engine/ui/InterfaceTree.h"
#include "engine/ui/Screen.h"
#include "libs/logging/EngineLogger.h"
#include "ui/framework/AttachableViewController.h"
#include "ui/framework/Overlays.h"
#include "ui/framework/popups/ButtonOptionPopupViewController.h"
#include "ui/framework/popups/CheckboxPopupViewController.h"
#include "ui/framework/popups/GenericPopupViewController.h"
#include "ui/framework/popups/ToggleOptionPopupViewController.h"

using namespace Stratolance;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {
using Color = GenericPopupButtonColor;
using Journal = std::vector<std::string>;

// Fading in is off here and in PanelView, so the screens below a popup need no world time before a
// test can use them.
struct HangarView final : RegularView {
    HangarView() { fadesIn = false; }
    Engine::Ref<Engine::Button> playButton;
    void Describe(Engine::Fields& fields) override { fields("playButton", playButton); }
};
struct Hangar final : ViewControllerImplementation<HangarView> {};
struct PanelView final : AttachableView {
    PanelView() { fadesIn = false; }
};
struct Panel final : AttachableViewControllerImplementation<PanelView> {};
// The progress methods are empty because only the type matters: the back key does not close a
// closeable popup on a loading screen, though it closes one on the hangar.
struct Loading final : ViewControllerImplementation<HangarView, ILoadingViewController> {
    void SetupLoadProgress(std::shared_ptr<ILoadProgress>) override {}
    void SetupProgressMessage(const std::string&, std::shared_ptr<ILoadProgress>) override {}
    void ForceCompletion(std::function<void()>) override {}
};

/// A hangar on which popups are shown and clicked.
struct PopupsTest : testing::Test {
    PopupsTest() {
        Engine::Screen::Current().SetSize({1280, 720});
        Settings::ControllerSupportOn = true;
        Settings::DisplayButtonsDuringGameplay = true;
        AudioManager::Create();
        hangar.PresentImplementation(false);
        // Subscribed after the hangar is presented, so a sound of its opening stays out of the
        // journal. Any event other than the two screen events is written down as "clicks".
        sounds = Engine::Audio::Of(world).OnCall.Subscribe([this](const Engine::AudioCall& call) {
            journal.push_back(call.event == AudioEvents::ScreenOpen    ? "opens"
                              : call.event == AudioEvents::ScreenClose ? "closes"
                                                                       : "clicks");
        });
    }

    std::function<void()> Note(std::string what) {
        return [this, what] { journal.push_back(what); };
    }
    // Empties the journal as well, so the next comparison sees only what has happened since.
    Journal Take() { return std::exchange(journal, {}); }

    // Presents the popup on the hangar and runs 0.6 seconds, which lets its fade end. The
    // reference is taken before the move because made is null afterwards, and it may be used only
    // while the popup exists.
    template <class Popup>
    Popup& Show(std::unique_ptr<Popup> made) {
        Popup& popup = *made;
        hangar.PresentViewController(std::move(made));
        world.RunFor(0.6);
        return popup;
    }
    // Without closeable the close action is an empty function, and then the popup stays open even
    // after its buttons are used. Each action notes its own word, so the journal tells which one
    // has run.
    GenericPopupViewController& ShowLeaveClan(bool closeable, bool gamepad = false) {
        auto popup = std::make_unique<GenericPopupViewController>();
        popup->SetupTwoButtons({"LEAVE", "Are you sure?"}, {Color::White, "CANCEL", Note("stays")},
                               {Color::Red, "YES", Note("leaves")}, closeable ? Note("declines") : nullptr, gamepad);
        return Show(std::move(popup));
    }

    /// Finds a widget in the controller's view by its text or its name.
    static Engine::RectTransform& Find(const ViewController& popup, std::string_view what) {
        // Texts are searched before names and the first match wins. Hidden widgets are not found,
        // so tests take the exception at the end as proof that something is not shown.
        for (auto* text : popup.View()->Owner().GetAllInChildren<Engine::Text>()) {
            if (text->GetText() == what) return text->GetRect();
        }
        for (auto* rect : popup.View()->Owner().GetAllInChildren<Engine::RectTransform>()) {
            if (rect->Name() == what) return *rect;
        }
        throw std::runtime_error("no widget shows " + std::string(what));
    }
    void Touch(Engine::Vector2 point) {
        Engine::InterfaceInput::Current().Click(point);
        world.RunFrame(0.01);
    }
    void Touch(const ViewController& popup, std::string_view what) {
        // Corners 0 and 2 lie opposite each other, so their average is the middle: (100, 200) and
        // (300, 260) give (200, 230).
        auto corners = Find(popup, what).WorldCorners();
        Touch({(corners[0].x + corners[2].x) / 2, (corners[0].y + corners[2].y) / 2});
    }
    void Press(Engine::GamepadButton button) {
        // The value 1 is the button going down and 0 its release. Each is followed by a frame of
        // its own, so the press and the release are handled one after the other. The first field
        // is the id of the gamepad, which must have been added before.
        for (float value : {1.0f, 0.0f}) {
            Engine::Input::Of(world).Queue().Push(Engine::GamepadButtonChange{1, button, value});
            world.RunFrame(0.01);
        }
    }

    // The order of these members matters. They are destroyed from last to first, so the sounds
    // stop being recorded before the hangar and the world go, and the journal outlives everything
    // that writes to it.
    Journal journal;
    Engine::World world{{.content = "content"}};
    Hangar hangar;
    ControllerInputData configuration;
    Engine::Subscription sounds;
};

TEST_F(PopupsTest, ACloseablePopupRunsOneActionAndCloses) {
    struct Case {
        std::string touched, does;
    };
    // Two buttons and two ways of declining: each must run exactly one action, and both ways of
    // declining share the close action.
    for (auto& [touched, does] :
         {Case{"YES", "leaves"}, {"CANCEL", "stays"}, {"closeButton", "declines"}, {"backdrop", "declines"}}) {
        auto& popup = ShowLeaveClan(true);
        EXPECT_THAT(Take(), ElementsAre("opens"));
        if (touched == "backdrop") {
            // This point is near a corner of the 1280 × 720 screen, outside the popup's window, so
            // it hits the backdrop.
            Touch({20, 20});
        } else {
            Touch(popup, touched);
        }
        world.RunFor(0.3);
        EXPECT_TRUE(hangar.IsPresentingViewController()) << "the popup is still fading out";
        // The popup is still there while it fades, but it has already been answered. This touch
        // must add neither a click nor "leaves" to the journal.
        Touch(popup, "YES");
        EXPECT_THAT(Take(), ElementsAre("clicks", does)) << touched;
        world.RunFor(0.3);
        EXPECT_FALSE(hangar.IsPresentingViewController());
        // The view must be destroyed and not merely hidden, so inactive objects are searched too.
        EXPECT_EQ(world.FindFirst<GenericPopupView>(true), nullptr);
        EXPECT_THAT(Take(), IsEmpty()) << "there is no sound for closing";
    }
}

TEST_F(PopupsTest, TheBackKeyClosesWithoutAnAction) {
    auto& popup = ShowLeaveClan(true);
    Take();
    popup.Back();
    world.RunFor(0.3);
    // The second press comes while the popup is fading out and must change nothing.
    popup.Back();
    world.RunFor(0.3);
    EXPECT_FALSE(hangar.IsPresentingViewController());
    EXPECT_THAT(Take(), IsEmpty());

    // What a popup only announces happens even then.
    auto notice = std::make_unique<GenericPopupViewController>();
    notice->SetupSingleButton({"DISCONNECTED", ""}, {Color::Yellow, "OK", Note("goes home")}, Note("goes home"), false);
    // After this call the back key acts like an answer, with the click sound and the action. The
    // button and the close action note the same words, so the journal does not tell which of them
    // ran.
    notice->LetBackAct();
    auto& announced = Show(std::move(notice));
    Take();
    announced.Back();
    world.RunFor(0.6);
    EXPECT_FALSE(hangar.IsPresentingViewController());
    EXPECT_THAT(Take(), ElementsAre("clicks", "goes home"));

    // A popup on the loading screen, such as an offer to try again, must be answered.
    Loading loading;
    loading.PresentImplementation(false);
    auto retry = std::make_unique<GenericPopupViewController>();
    retry->SetupSingleButton({"OFFLINE", ""}, {Color::Yellow, "RETRY", Note("retries")}, Note("retries"), false);
    // Taken before the move, because retry is null once the popup has been presented.
    auto& shown = *retry;
    loading.PresentViewController(std::move(retry));
    world.RunFor(0.6);
    Take();
    shown.Back();
    world.RunFor(0.6);
    // An assertion that ends the test, since the touch below makes sense only if the back key has
    // left the popup open.
    ASSERT_TRUE(loading.IsPresentingViewController());
    // The backdrop still works here: it runs the close action, which retries just as the button
    // does.
    Touch({20, 20});
    world.RunFor(0.6);
    EXPECT_THAT(Take(), ElementsAre("clicks", "retries"));
    EXPECT_FALSE(loading.IsPresentingViewController());
}

TEST_F(PopupsTest, APopupWithoutACloseActionStaysOpen) {
    auto& popup = ShowLeaveClan(false);
    Take();
    EXPECT_THROW(Find(popup, "closeButton"), std::runtime_error);
    Touch({20, 20});
    popup.Back();
    Touch(popup, "YES");
    // Nothing closes this popup, so its button can be used again and runs its action each time. No
    // "clicks" is expected either, as that sound comes only with an answer that closes the popup.
    Touch(popup, "YES");
    world.RunFor(0.6);
    EXPECT_THAT(Take(), ElementsAre("leaves", "leaves"));
    EXPECT_TRUE(hangar.IsPresentingViewController());
}

TEST_F(PopupsTest, ShowsItsTextsAndButtons) {
    auto made = std::make_unique<GenericPopupViewController>();
    made->SetupNoButton({"", "Please wait"}, {});
    auto& popup = Show(std::move(made));
    // These parts have no use in a popup without title, buttons or close action, so they must be
    // hidden.
    for (const char* hidden : {"titleContainer", "oneButtonComponent", "leftButtonComponent", "closeButton"}) {
        EXPECT_THROW(Find(popup, hidden), std::runtime_error) << hidden;
    }
    popup.UpdateText("Almost there");
    EXPECT_NO_THROW(Find(popup, "Almost there"));
    popup.SelfDismiss();
    // Shown directly after SelfDismiss, with no frame between them: the hangar must accept a new
    // popup at once.
    EXPECT_NO_THROW(Find(ShowLeaveClan(true), "LEAVE"));
}

TEST_F(PopupsTest, LettersBelowTheLastLineAreWhole) {
    // The text colour set below, packed with red in the lowest byte: red 1, green 2, blue 3 and
    // alpha 255 give 0xFF030201. It marks the corners of the message among everything that is
    // painted.
    constexpr uint32_t Mark = 0xFF030201;
    const std::string message = "في";  // reaches further below its line than Latin letters
    auto popup = std::make_unique<GenericPopupViewController>();
    popup->SetupSingleButton({"STORE", message}, {Color::Yellow, "OK", Note("ok")}, Note("closed"));
    Find(Show(std::move(popup)), message).Get<Engine::Text>()->SetColor({1 / 255.0f, 2 / 255.0f, 3 / 255.0f, 1});

    const Engine::PaintList& list = Engine::InterfaceTree::Of(world).Paint();
    int corners = 0;
    for (const Engine::PaintCommand& command : list.commands) {
        for (uint32_t i = command.firstIndex; i < command.firstIndex + command.indexCount; ++i) {
            const Engine::PaintVertex& corner = list.vertices[list.indices[i]];
            if (corner.color != Mark) continue;
            // The lower edge of the clip rectangle is clip.y, so a corner below it would be cut
            // off.
            EXPECT_GE(corner.position.y, command.clip.y);
            ++corners;
        }
    }
    // Without this check the test would also pass if no corner had the marking colour.
    EXPECT_GT(corners, 0);
}

TEST_F(PopupsTest, AGamepadPressesItsButtons) {
    Engine::Input::Of(world).Queue().Push(Engine::GamepadAdded{{.id = 1, .family = Engine::GamepadFamily::Xbox}});
    configuration.Load({.enabled = true});
    ControllerInputManager::Initialize(configuration);
    // Lets the world take in the added gamepad before the action map is switched.
    world.RunFor(0.1);
    ControllerInputManager::Instance()->SwitchCurrentActionMap(ActionMap::GameplayUI);
    auto glyphs = [](ViewController& popup) {
        std::vector<std::string> names;
        for (auto* glyph : popup.View()->Owner().GetAllInChildren<ControllerBasedImage>()) {
            // A glyph that is not needed stays in the view with its image disabled, so being found
            // is not enough to count as shown.
            if (glyph->Get<Engine::Image>()->Enabled())
                names.push_back(glyph->Get<Engine::Image>()->GetPicture().Name());
        }
        return names;
    };
    auto& silent = ShowLeaveClan(true);
    EXPECT_THAT(glyphs(silent), IsEmpty());
    Take();
    // With two buttons, Left and Right choose between them and South does nothing. This works even
    // though the popup was set up without glyphs.
    Press(Engine::GamepadButton::South);
    Press(Engine::GamepadButton::Left);
    EXPECT_THAT(Take(), ElementsAre("clicks", "stays"));
    world.RunFor(0.6);

    auto& popup = ShowLeaveClan(false, true);
    EXPECT_THAT(glyphs(popup), ElementsAre("gamepad-Xbox-Left", "gamepad-Xbox-Right"));
    // Only the top-most popup reacts to buttons.
    auto above = std::make_unique<GenericPopupViewController>();
    // The close action does nothing, but it is not empty, so the popup closes once its button is
    // pressed.
    above->SetupSingleButton({"SURE?", ""}, {Color::Red, "SURE", Note("is sure")}, [] {}, true);
    popup.PresentViewController(std::move(above));
    world.RunFor(0.6);
    Take();
    // Right would press "YES" on the popup below, which must not react while it is covered. A
    // popup with one button answers to South.
    Press(Engine::GamepadButton::Right);
    Press(Engine::GamepadButton::South);
    EXPECT_THAT(Take(), ElementsAre("clicks", "is sure"));
    world.RunFor(0.6);
    // The upper popup is gone, so the lower one reacts again. It has no close action and therefore
    // stays open without a click sound.
    Press(Engine::GamepadButton::Right);
    EXPECT_THAT(Take(), ElementsAre("leaves"));
}

TEST_F(PopupsTest, ItsButtonIsUnlockedOnceAllStatementsAreChecked) {
    auto made = std::make_unique<CheckboxPopupViewController>();
    // Needed before Setup, because the callback locks and unlocks the button through this
    // reference.
    auto& popup = *made;
    std::vector<bool> last;
    made->Setup({{{"First"}, {"Second", true}},
                 "DELETE",
                 ButtonConfig{"CONFIRM", Note("deletes"), Color::Red},
                 [&](const std::vector<bool>& ticked) {
                     last = ticked;
                     ticked[0] && ticked[1] ? popup.UnlockButton() : popup.LockButton();
                 }});
    // Setup has already called back with the initial ticks, before the popup is shown.
    EXPECT_THAT(last, ElementsAre(false, true));
    Show(std::move(made));
    EXPECT_THAT(Take(), ElementsAre("opens"));
    // The ticks go from (false, true) to (true, true) and then to (true, false), so the button is
    // locked at both touches of "CONFIRM" up to here, and neither leaves a trace in the journal.
    Touch(popup, "CONFIRM");
    Touch(popup, "First");
    Touch(popup, "Second");
    EXPECT_THAT(last, ElementsAre(true, false));
    Touch(popup, "CONFIRM");
    EXPECT_THAT(Take(), IsEmpty());
    Touch(popup, "Second");
    Touch(popup, "CONFIRM");
    // The popup is already closing, so the second touch must not delete twice.
    Touch(popup, "CONFIRM");
    EXPECT_THAT(Take(), ElementsAre("clicks", "deletes"));
    world.RunFor(0.6);
    EXPECT_FALSE(hangar.IsPresentingViewController());
}

TEST_F(PopupsTest, AToggledOptionIsReportedAfterTheOneThatItReplaces) {
    auto made = std::make_unique<ToggleOptionPopupViewController>();
    made->SetupView({"UNITS", {"Metric", "Imperial", "Aviation"}, 1, [this](const ChooseOptionInfo& info) {
                         journal.push_back(std::to_string(info.optionIndex) + " " + info.optionTitle);
                     }});
    auto& popup = Show(std::move(made));
    Touch(popup, "Imperial");  // it is on already
    world.RunFor(0.6);
    EXPECT_THAT(Take(), ElementsAre("opens"));
    Touch(popup, "Aviation");
    world.RunFor(0.6);
    // The callback runs for both options that change: first for index 1, which goes off, then for
    // index 2, which goes on. Both come after the closing sound.
    EXPECT_THAT(Take(), ElementsAre("closes", "1 Imperial", "2 Aviation"));
    EXPECT_FALSE(hangar.IsPresentingViewController());
}

TEST_F(PopupsTest, AChoiceIsReportedAfterThePopupHasClosed) {
    // The return type is written out because a deduced one would drop the reference and try to
    // copy the popup.
    auto show = [&]() -> ButtonOptionPopupViewController& {
        auto made = std::make_unique<ButtonOptionPopupViewController>();
        made->SetupView({"MEMBER", {"Mute", "Promote", "Kick"}, {"Kick"}, 1, [this](const ChooseOptionInfo& info) {
                             journal.push_back(std::to_string(info.optionIndex) + " " + info.optionTitle);
                             // Showing a popup from inside the callback works only if the hangar
                             // has already let go of the old one. It also runs the world for 0.6
                             // seconds within the call that reported the choice.
                             ShowLeaveClan(true);
                         }});
        return Show(std::move(made));
    };
    auto& popup = show();
    auto style = [&](const char* title) {
        return Find(popup, title).Owner().GetInParents<Engine::Button>()->StyleName();
    };
    EXPECT_EQ(style("Mute"), "choice");
    EXPECT_EQ(style("Promote"), "choice-selected");
    EXPECT_EQ(style("Kick"), "choice-red");
    Touch(popup, "Kick");
    // The choice itself is still missing here, since it waits for the end of the fade.
    EXPECT_THAT(Take(), ElementsAre("opens", "closes"));
    world.RunFor(0.6);
    EXPECT_THAT(Take(), ElementsAre("2 Kick", "opens")) << "the next popup can be shown";
    hangar.DismissPresentedViewController();

    // Closing with the back key reports no choice, so the callback shows no further popup.
    show().Back();
    world.RunFor(0.6);
    EXPECT_THAT(Take(), ElementsAre("opens", "closes"));
    EXPECT_FALSE(hangar.IsPresentingViewController());

    // The screen below closes the popup before its fade has ended.
    Touch(show(), "Mute");
    hangar.DismissPresentedViewController();
    // Cutting the fade short must not lose the choice: it is reported during the dismissal, and
    // the callback can show its popup right away.
    EXPECT_THAT(Take(), ElementsAre("opens", "closes", "0 Mute", "opens"));
}

TEST_F(PopupsTest, APopupClosesThoughItsTabIsLeft) {
    auto made = std::make_unique<Panel>();
    Panel& tab = *made;
    hangar.AttachViewController(std::move(made));
    auto popup = std::make_unique<GenericPopupViewController>();
    popup->SetupSingleButton({"SAVED", ""}, {Color::Green, "OK", Note("agrees")}, [] {});
    auto& shown = *popup;
    tab.PresentViewController(std::move(popup));
    world.RunFor(0.6);
    Touch(shown, "OK");
    // Hiding the tab interrupts the fade that the touch has just started. Only two frames of 0.01
    // seconds follow, far less than a fade, so the popup must be finished off by the hiding and
    // not by time.
    tab.View()->Hide();
    world.RunFrame(0.01);
    tab.View()->Show();
    world.RunFrame(0.01);
    EXPECT_THAT(Take(), ElementsAre("opens", "clicks", "agrees"));
    EXPECT_FALSE(tab.IsPresentingViewController());
    EXPECT_EQ(world.FindFirst<GenericPopupView>(true), nullptr);
}

TEST_F(PopupsTest, TheBackKeyDoesNothingForAPopupWhoseSceneIsGone) {
    ShowLeaveClan(true);
    world.GetScenes().Define("MatchScene", [](Engine::Scene&) {});
    world.GetScenes().Load("MatchScene");
    Take();
    world.RunFrame(0.01);
    // The hangar still holds a controller whose widgets went with the old scene. The back key must
    // drop it without reaching for them.
    hangar.OnAppBackKeyPressed();
    EXPECT_THAT(Take(), ElementsAre("closes")) << "this is the hangar's own sound";
    EXPECT_FALSE(hangar.IsPresentingViewController());
}

}  // namespace
