/*
 * Checks how view controllers form a tree: presenting, attaching and dismissing children, their
 * stack order, what they hide, the back key, sounds and fades. Pages, elements and subscribers
 * write into one journal, which the tests compare with the expected order. Take empties it, so
 * that each comparison covers what happened since the one before. Tests run frames explicitly
 * where fades, waiting popups or the removal of destroyed views need time. The last test covers
 * SceneContext, which needs no world.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/audio/AudioManager.h"
#include "engine/audio/Audio.h"
#include "engine/ui/Control.h"
#include "libs/logging/EngineLogger.h"
#include "support/LogLines.h"
#include "ui/framework/AttachableViewController.h"
#include "ui/framework/CanvasView.h"
#include "ui/framework/Framework.h"
#include "ui/framework/ModalViewController.h"
#include "ui/framework/SceneContext.h"
#include "ui/framework/ScreenHold.h"

using namespace Stratolance;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {
/// Events in the order in which they happened.
using Journal = std::vector<std::string>;

// Without a fade, presenting is complete when the call returns, so most tests can read the journal
// without running a frame. The tests choose the mode through Page, before the view is presented.
struct PageView : AttachableView {
    PageView() { fadesIn = false; }
    CompositionMode mode = CompositionMode::Popup;
    Engine::Ref<Engine::Button> startButton;

    CompositionMode GetCompositionMode() const override { return mode; }
    void Describe(Engine::Fields& fields) override { fields("startButton", startButton); }
};
struct FadingPageView final : PageView {
    // The base constructor has just switched the fade off, so it is switched on again here.
    FadingPageView() { fadesIn = true; }
};

// Part of a page. Its entries show when elements are called in relation to the page itself: before
// it on presenting and also before it on dismissing.
struct Element final : ViewElementController<PageView> {
    Element(PageView& view, Journal& journal) : ViewElementController(view), journal(journal) {}
    void Present() override { journal.push_back("element presents"); }
    void Dismiss() override { journal.push_back("element dismisses"); }
    Journal& journal;
};

// Writes each call it receives into the journal with its own name in front, for example "popup
// goes back". The second constructor takes a finished view, so that a test can use a
// FadingPageView.
class Page : public AttachableViewControllerImplementation<PageView> {
public:
    Page(std::string name, Journal& journal, CompositionMode mode = CompositionMode::Popup)
        : Page(Engine::MakeView<PageView>(), std::move(name), journal, mode) {}
    Page(PageView& made, std::string name, Journal& journal, CompositionMode mode)
        : AttachableViewControllerImplementation<PageView>(made), name(std::move(name)), journal(journal) {
        view->mode = mode;
    }

    void Present() override {
        Note("presents");
        // The subscription belongs to the page and ends with its dismissal, so a dismissed page no
        // longer hears the event.
        subscriptions += ping->Subscribe([this] { Note("hears"); });
    }
    void Dismiss() override { Note("dismisses"); }
    void Back() override { Note("goes back"); }
    void OnAppFocus(bool focus) override { Note(focus ? "gets the focus" : "loses the focus"); }
    void Note(const std::string& what) { journal.push_back(name + " " + what); }
    // Takes the task by value, because the coroutine still needs it after the caller has returned.
    // If the page's view is destroyed while it waits, the entry must not be written.
    Engine::Task<> NoteAnswer(Engine::Task<> answer) {
        co_await answer;
        Note("gets an answer");
    }
    using ViewController::UseAutomaticSounds;
    using ViewController::WhileAlive;

    static inline const Engine::WorldLocal<Engine::Event<>> ping;
    std::string name;
    Journal& journal;
};

struct ControllerTreeTest : testing::Test {
    ControllerTreeTest() {
        Logger::SetLogger(std::make_shared<Harrowen::Logging::EngineLogger>());
        AudioManager::Create();
        sounds = Engine::Audio::Of(world).OnCall.Subscribe([this](const Engine::AudioCall& call) {
            // A sound that is neither of the two becomes "?", which makes the exact comparisons
            // fail instead of going unnoticed.
            journal.push_back(call.event == 56348054 ? "open sound" : call.event == 4251615569 ? "close sound" : "?");
        });
    }
    std::unique_ptr<Page> Make(std::string name, CompositionMode mode = CompositionMode::Popup) {
        return std::make_unique<Page>(std::move(name), journal, mode);
    }
    /// Presents a root page, which has no parent, as the wireframe does.
    std::unique_ptr<Page> MakeRoot(std::string name = "root") {
        auto root = Make(std::move(name), CompositionMode::Fullscreen);
        root->PresentImplementation(false);
        // Drops the entries of the root's own presentation, so that tests begin with an empty
        // journal.
        Take();
        return root;
    }
    // Takes the reference before ownership passes to the parent, since the page itself doesn't
    // move. The parent must not be presenting a child already: it would refuse and destroy the new
    // page, and the reference would dangle.
    Page& Show(ViewController& on, std::string name, CompositionMode mode = CompositionMode::Popup) {
        auto page = Make(std::move(name), mode);
        Page& shown = *page;
        on.PresentViewController(std::move(page));
        return shown;
    }
    Journal Take() { return std::exchange(journal, {}); }

    // Declared first, so that it outlives the sound subscription, whose callback writes into it.
    Journal journal;
    Engine::World world{{.content = "content"}};
    Engine::Subscription sounds;
};

TEST_F(ControllerTreeTest, AScreenIsPresentedAndDismissedInOrder) {
    auto root = MakeRoot();
    Framework& framework = Framework::Current();
    Engine::Subscriptions all;
    auto note = [&](Engine::Event<>& event, std::string what) {
        all += event.Subscribe([this, what] { journal.push_back(what); });
    };
    auto noteAll = [&](Engine::Event<ViewController&>& event, std::string what) {
        all += event.Subscribe([this, what](ViewController& page) {
            // Looks at the view while the event is being raised. This shows on which side of the
            // event the view appears or disappears: it is still hidden at OnPresenting and visible
            // at OnPresented.
            bool shown = page.View()->Owner().ActiveInHierarchy();
            journal.push_back(what + (shown ? ", shown" : ", hidden"));
        });
    };
    noteAll(framework.OnPresenting, "onboarding");
    noteAll(framework.OnPresented, "reminders");
    noteAll(framework.OnDismissing, "news of the end");
    noteAll(root->ViewControllerPresented, "root has a child");
    noteAll(root->ViewControllerDismissed, "root lost a child");
    all += framework.OnScreenDisplayed.Subscribe([&](const std::string& name) { journal.push_back("saw " + name); });

    auto made = Make("popup");
    Page& popup = *made;
    popup.AddElementController(std::make_unique<Element>(*popup.View(), journal));
    note(popup.BeforePresent, "before");
    note(popup.AfterPresent, "after");
    note(popup.AfterDismiss, "gone");
    root->PresentViewController(std::move(made));
    EXPECT_THAT(Take(), ElementsAre("onboarding, hidden", "before", "element presents", "popup presents", "open sound",
                                    "saw PageView", "after", "reminders, shown", "root has a child, shown"));
    EXPECT_TRUE(popup.Presented());

    popup.AttachViewController(Make("tab 1"));
    popup.AttachViewController(Make("tab 2"));
    EXPECT_THAT(Take(), ElementsAre("onboarding, hidden", "tab 1 presents", "reminders, shown", "onboarding, hidden",
                                    "tab 2 presents", "reminders, shown"))
        << "tabs make no sound and aren't counted";

    // SelfDismiss destroys the popup, so the plain reference can't be used afterwards. This one
    // becomes empty and can still be asked.
    Engine::Ref<ViewController> held = &popup;
    popup.SelfDismiss();
    // The three announcements of the end belong to the popup, tab 2 and tab 1. Tabs end in the
    // reverse order of their attachment, then the popup's element, and the popup itself comes
    // last. All views are hidden before the first announcement.
    EXPECT_THAT(Take(), ElementsAre("close sound", "news of the end, hidden", "news of the end, hidden",
                                    "tab 2 dismisses", "news of the end, hidden", "tab 1 dismisses",
                                    "element dismisses", "popup dismisses", "gone", "root lost a child, hidden"));
    EXPECT_FALSE(held);
    EXPECT_FALSE(root->IsPresentingViewController());
    // The controllers are gone already. The frame lets the engine remove their destroyed views
    // before they are counted.
    world.RunFrame(0.02);
    EXPECT_EQ(world.FindAll<PageView>(true).size(), 1u) << "only the root's view is left";
    // The test owns the root, so the controller can still be asked for its view after its
    // dismissal, unlike the popup.
    root->SelfDismiss();
    EXPECT_THAT(Take(), ElementsAre("close sound", "news of the end, hidden", "root dismisses"));
    world.RunFrame(0.02);
    EXPECT_FALSE(root->View());
}

TEST_F(ControllerTreeTest, ASecondChildIsRefused) {
    auto root = MakeRoot();
    auto& log = Support::LogLines::Of(world);
    Page& first = Show(*root, "first");
    Take();
    auto second = Make("second");
    // Ownership passes to the call even if it refuses the page, so this reference is what can tell
    // that the page was destroyed.
    Engine::Ref<ViewController> refused = second.get();
    root->PresentViewController(std::move(second));
    EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("ViewController (Page): trying to present Page  without dismissing "
                                                  "presented view controller: Page")));
    EXPECT_THAT(Take(), IsEmpty());
    EXPECT_FALSE(refused);
    EXPECT_EQ(root->PresentedViewController(), &first);
    world.RunFrame(0.02);
    // The root's view and that of the first page. The refused page's view must not remain.
    EXPECT_EQ(world.FindAll<PageView>(true).size(), 2u);
}

TEST_F(ControllerTreeTest, ChainsAreStackedAndDismissedFromTheTop) {
    auto root = MakeRoot();
    root->SetStackOrder(10);
    Page& a = Show(*root, "A");
    Page& b = Show(a, "B");
    auto tab = Make("tab");
    Page& attached = *tab;
    b.AttachViewController(std::move(tab));
    // A presented page lies two above its parent and an attached one lies one above its host: from
    // 10 at the root to 12, 14 and then 15 for the tab.
    EXPECT_EQ(a.StackOrder(), 12);
    EXPECT_EQ(b.StackOrder(), 14);
    EXPECT_EQ(attached.StackOrder(), 15);
    EXPECT_EQ(&root->TopPresentedViewController(), &b);
    Take();

    // The key goes to the topmost presented page. Neither the pages below it nor the tab attached
    // to it hear of it.
    root->OnAppBackKeyPressed();
    EXPECT_THAT(Take(), ElementsAre("B goes back"));
    a.OnAppFocusInternal(false);
    EXPECT_THAT(Take(), ElementsAre("A loses the focus", "B loses the focus"))
        << "the event is passed down one level at a time";

    // Ends the whole chain from its top: B with its tab before A, each page's sound directly
    // before its end.
    root->DismissPresentedViewController();
    EXPECT_THAT(Take(), ElementsAre("close sound", "tab dismisses", "B dismisses", "close sound", "A dismisses"));

    // Dismissing a page in the middle also dismisses those above it, with their sounds.
    Page& c = Show(*root, "C");
    Show(c, "D");
    Take();
    // Called on the page itself, this plays both close sounds before the first page ends, whereas
    // above the sounds and the ends alternate.
    c.DismissViewController();
    EXPECT_THAT(Take(), ElementsAre("close sound", "close sound", "D dismisses", "C dismisses"));
    world.RunFrame(0.02);
    EXPECT_EQ(world.FindAll<PageView>(true).size(), 1u);

    root->DismissViewController();
    EXPECT_FALSE(root->Dismissed()) << "a root can't be dismissed from outside";
}

TEST_F(ControllerTreeTest, WindowsOfTheVisibleTabAreInFront) {
    auto root = MakeRoot();
    auto made = Make("tab");
    Page& tab = *made;
    root->AttachViewController(std::move(made));
    // The root itself presents nothing, but a window of its attached tab counts as presented by
    // the root too.
    Page& onTab = Show(tab, "the tab's window");
    EXPECT_TRUE(root->IsPresentingViewController());
    EXPECT_EQ(&root->TopPresentedViewController(), &onTab);
    Page& onScreen = Show(*root, "the screen's window");
    EXPECT_GT(onScreen.StackOrder(), onTab.StackOrder()) << "the newer window is in front";
    Take();

    // The first press reaches the screen's window and the second, once that has gone, the tab's
    // window. While the tab is hidden its window is passed over, so the third reaches the root.
    // The fourth does too, because the tab's window has been closed.
    root->OnAppBackKeyPressed();
    onScreen.SelfDismiss();
    root->OnAppBackKeyPressed();
    tab.View()->Hide();
    root->OnAppBackKeyPressed();
    EXPECT_FALSE(root->IsPresentingViewController());
    tab.View()->Show();
    onTab.SelfDismiss();
    root->OnAppBackKeyPressed();
    EXPECT_THAT(Take(), ElementsAre("the screen's window goes back", "close sound", "the screen's window dismisses",
                                    "the tab's window goes back", "root goes back", "close sound",
                                    "the tab's window dismisses", "root goes back"));
}

TEST_F(ControllerTreeTest, ASecondClickDoesNotHitWhatTheFirstOneOpened) {
    auto root = MakeRoot();
    Engine::Subscriptions clicks;
    // Page and root have their buttons in the same place, so a click at one point hits whichever
    // screen is in front and accepts it.
    clicks += root->View()->startButton->OnClick.Subscribe([&] {
        root->Note("is clicked");
        Page& page = Show(*root, "page", CompositionMode::Fullscreen);
        clicks += page.View()->startButton->OnClick.Subscribe([&page] {
            page.Note("is clicked");
            page.SelfDismiss();
        });
    });
    // Waits, clicks just inside a corner of the root's button and returns the entries about
    // clicks. Sounds and presentations are left out, because here it only matters which button
    // reacted.
    const auto click = [&](float secondsBefore) {
        world.RunFor(secondsBefore);
        const auto button = root->View()->startButton->GetRect().WorldCorners();
        Engine::InterfaceInput::Current().Click((Engine::Vector2{button[0].x, button[0].y} + Engine::Vector2{9, 9}));
        world.RunFrame(0.02);
        auto happened = Take();
        std::erase_if(happened, [](const std::string& what) { return !what.ends_with("clicked"); });
        return happened;
    };
    EXPECT_THAT(click(0.6f), ElementsAre("root is clicked"));
    for (int i = 0; i < 2; ++i) EXPECT_THAT(click(0.1f), IsEmpty()) << "these clicks were meant for the root";
    // This click comes about 0.66 s after the one that opened the page, yet it is ignored, while a
    // pause of 0.6 s is enough below. So the time since the last click counts, and ignored clicks
    // start it anew.
    EXPECT_THAT(click(0.4f), IsEmpty()) << "the player still clicks on and on";
    EXPECT_THAT(click(0.6f), ElementsAre("page is clicked"));
    EXPECT_THAT(click(0.1f), IsEmpty()) << "this click was meant for the page";
    EXPECT_THAT(click(0.6f), ElementsAre("root is clicked"));

    // A single frame of three seconds, unlike RunFor(3), is a game that stood still. That time
    // must not count as time in which the player saw the new page.
    world.RunFrame(3);
    EXPECT_THAT(click(0), IsEmpty()) << "the page wasn't visible while the game was frozen";
}

TEST_F(ControllerTreeTest, APopupClosesOnceAndFadesOut) {
    struct Popup final : ViewControllerImplementation<PageView> {
        explicit Popup(Journal& journal) : journal(journal) {
            // Without the sounds, "leaves" is the one entry the popup can cause, so the comparison
            // counts the calls of Back.
            UseAutomaticSounds = false;
            FadeOutSeconds = 0.2f;
        }
        void Present() override { CloseOnClick({view->startButton}); }
        void Back() override {
            journal.push_back("leaves");
            ViewController::Back();
        }
        Journal& journal;
    };
    auto root = MakeRoot();
    auto made = std::make_unique<Popup>(journal);
    Popup& popup = *made;
    root->PresentViewController(std::move(made));
    world.RunFor(1);
    // The first click starts the fade. The second click and the back key arrive during it and must
    // not call Back again.
    for (int i = 0; i < 2; ++i) popup.View()->startButton->Click();
    root->OnAppBackKeyPressed();
    EXPECT_THAT(Take(), ElementsAre("leaves"));
    EXPECT_TRUE(popup.IsClosing());
    EXPECT_EQ(root->PresentedViewController(), &popup) << "the popup is still visible";
    // Longer than the fade of 0.2 s, after which the popup is destroyed and its reference must not
    // be used.
    world.RunFor(0.3);
    EXPECT_FALSE(root->PresentedViewController());
}

TEST_F(ControllerTreeTest, APopupThatFadesOutCanSoundAtTheClick) {
    struct Popup final : ViewControllerImplementation<PageView> {
        Popup() {
            SoundsAtClick = true;
            FadeOutSeconds = 0.2f;
        }
        void Present() override { CloseOnClick({view->startButton}); }
    };
    const auto root = MakeRoot();
    // The player's own ways of closing, a click and the back key, sound at once. Closing by the
    // program stays silent.
    const std::pair<std::function<void(Popup&)>, Journal> cases[] = {
        {[](Popup& popup) { popup.View()->startButton->Click(); }, {"close sound"}},
        {[&](Popup&) { root->OnAppBackKeyPressed(); }, {"close sound"}},
        {[](Popup& popup) { popup.Close(); }, {}},
    };
    for (auto& [close, sounds] : cases) {
        auto made = std::make_unique<Popup>();
        Popup& popup = *made;
        root->PresentViewController(std::move(made));
        world.RunFor(1);
        EXPECT_THAT(Take(), ElementsAre("open sound"));
        close(popup);
        // Read before another frame runs, which shows that the sound belongs to the click and not
        // to the end of the fade. The check at the end of the loop shows that no second one
        // follows.
        EXPECT_EQ(Take(), sounds);
        popup.Back();  // for example because the answer to an earlier request arrives now
        world.RunFor(0.3);
        EXPECT_FALSE(root->PresentedViewController());
        EXPECT_THAT(Take(), IsEmpty());
    }
}

TEST_F(ControllerTreeTest, AScreenIsHeldUntilAllItsRequestsAreAnswered) {
    const auto root = MakeRoot();
    Page& page = Show(*root, "page");
    const Engine::Button& button = *page.View()->startButton;
    // Holds on one screen add up: it reacts again when the last of them has gone, in whatever
    // order they end.
    auto first = std::make_unique<ScreenHold>(page), second = std::make_unique<ScreenHold>(page);
    Take();
    first.reset();
    EXPECT_FALSE(button.CanInteract());
    // The back key is dropped while a hold remains. It isn't kept for later, since the journal has
    // a single entry after the second press.
    root->OnAppBackKeyPressed();
    EXPECT_THAT(Take(), IsEmpty());
    second.reset();
    EXPECT_TRUE(button.CanInteract());
    root->OnAppBackKeyPressed();
    EXPECT_THAT(Take(), ElementsAre("page goes back"));
}

TEST_F(ControllerTreeTest, SilentScreensMakeNoSound) {
    auto root = MakeRoot();
    auto popup = Make("popup");
    // Has to be set before the page is presented, because the open sound belongs to the
    // presentation.
    popup->UseAutomaticSounds = false;
    root->PresentViewController(std::move(popup));
    root->DismissPresentedViewController();
    EXPECT_THAT(Take(), ElementsAre("popup presents", "popup dismisses"));
}

TEST_F(ControllerTreeTest, FullScreensHideWhatLiesBelow) {
    auto root = MakeRoot();
    Page& screen = Show(*root, "screen", CompositionMode::Fullscreen);
    auto seen = [](Page& page) { return page.Canvas()->Owner().ActiveInHierarchy(); };
    EXPECT_FALSE(seen(*root));
    Page& popup = Show(screen, "popup");
    EXPECT_TRUE(seen(screen)) << "a popup hides nothing";
    // A full screen hides the whole chain below it, so the popup and the screen under it both
    // disappear.
    Page& top = Show(popup, "top", CompositionMode::Fullscreen);
    EXPECT_TRUE(seen(top));
    EXPECT_FALSE(seen(popup));
    EXPECT_FALSE(seen(screen));

    // What comes back reaches down to the next full screen: the popup and the screen, but not the
    // root that the screen covers.
    top.SelfDismiss();
    EXPECT_TRUE(seen(popup));
    EXPECT_TRUE(seen(screen));
    EXPECT_FALSE(seen(*root)) << "the root is still covered by a full screen";
    screen.SelfDismiss();
    EXPECT_TRUE(seen(*root));

    Page& ceremony = Show(*root, "ceremony");
    // Upwards means towards the root. This disables the canvas and view of the root, whereas a
    // full screen makes the canvas's object inactive.
    ceremony.SetVisibleUpwards(false);
    EXPECT_FALSE(root->Canvas()->Enabled());
    EXPECT_FALSE(root->View()->Enabled());
    ceremony.SetVisibleUpwards(true);
    EXPECT_TRUE(root->Canvas()->Enabled());
}

TEST_F(ControllerTreeTest, DismissedScreensReceiveNoEventsAndLateAnswersDoNothing) {
    auto root = MakeRoot();
    Page& popup = Show(*root, "popup");
    // The wrapped function can be called at any time and does nothing once the page is dismissed.
    // Without that, the late answers below would use a destroyed page through the captured
    // reference.
    std::function<void(int)> answer = popup.WhileAlive([&](int number) { popup.Note(std::to_string(number)); });
    answer(1);
    (*Page::ping)();
    EXPECT_THAT(Take(), ElementsAre("popup presents", "open sound", "popup 1", "root hears", "popup hears"));
    popup.SelfDismiss();
    Take();
    // Tries a late answer directly after the dismissal, and another one below after two frames,
    // when the view has been removed too.
    answer(2);
    (*Page::ping)();
    world.RunFrame(0.02);
    world.RunFrame(0.02);
    answer(3);
    EXPECT_THAT(Take(), ElementsAre("root hears"));
}

/// The wireframe keeps the root screen while the next scene loads.
TEST_F(ControllerTreeTest, ARootIsGoneOnceItsSceneHasEnded) {
    const auto root = MakeRoot();
    const Engine::Ref<ViewController> held = root.get();
    const Engine::TaskSource<> answer;
    // Starts waiting now, so that the coroutine is suspended in the middle when the view is
    // destroyed.
    root->NoteAnswer(answer.GetTask());
    root->View()->Owner().Destroy();
    world.RunFrame(0.02);
    Take();
    // The reference is empty although the test still owns the controller: without its view, the
    // page counts as gone.
    EXPECT_FALSE(held);
    answer.Complete();
    // Gives a continuation the chance to run in a later frame, so that the empty journal means
    // something.
    for (int i = 0; i < 2; ++i) world.RunFrame(0.02);
    EXPECT_THAT(Take(), IsEmpty());
}

TEST_F(ControllerTreeTest, PopupsCanWaitForEachOther) {
    auto root = MakeRoot();
    Page& first = Show(*root, "first");
    // Both are queued behind the first page and keep their order. When the page in front is gone,
    // one of them is presented by the next frame and the other goes on waiting.
    for (const char* name : {"second", "third"}) root->PresentWhenFree(Make(name));
    world.RunFrame(0.02);
    Take();
    first.SelfDismiss();
    Take();
    world.RunFrame(0.02);
    EXPECT_THAT(Take(), ElementsAre("second presents", "open sound"));
    root->DismissPresentedViewController();
    Take();
    world.RunFrame(0.02);
    EXPECT_THAT(Take(), ElementsAre("third presents", "open sound"));

    struct ModalPage final : ModalViewController<PageView> {
        void FinishedDisplaying() override { finished = true; }
        // Refers to a variable of the test, because the modal page has ended by the time the flag
        // is read.
        bool& finished;
        explicit ModalPage(bool& finished) : finished(finished) {}
    };
    bool finished = false;
    root->DismissPresentedViewController();
    auto made = std::make_unique<ModalPage>(finished);
    ModalPage& modal = *made;
    root->PresentViewController(std::move(made));
    Take();
    auto skipped = Make("skipped");
    Page& unwanted = *skipped;
    modal.EnqueueViewController(Make("one"));
    modal.EnqueueViewController(std::move(skipped));
    modal.EnqueueViewController(Make("two"), [&] { journal.push_back("two comes"); });
    // A page can be taken out before its turn. It is never presented, so "one" is followed by
    // "two".
    modal.DequeueViewController(unwanted);
    modal.DisplayNext();
    EXPECT_THAT(Take(), ElementsAre("one presents", "open sound"));
    // Removing the page on display dismisses it and moves on to the next, whose callback runs
    // before it is presented.
    modal.DequeueViewController(*modal.PresentedViewController());
    EXPECT_THAT(Take(), ElementsAre("close sound", "one dismisses", "two comes", "two presents", "open sound"));
    EXPECT_FALSE(finished);
    // The queue is empty now, so this reports the end and dismisses the modal page itself.
    modal.DisplayNext();
    EXPECT_TRUE(finished);
    EXPECT_FALSE(root->IsPresentingViewController());
}

TEST_F(ControllerTreeTest, APopupThatStillWaitsEndsWithItsScreen) {
    const auto root = MakeRoot();
    Page& page = Show(*root, "page");
    Show(page, "first");
    page.PresentWhenFree(Make("second"));
    world.RunFrame(0.02);
    // Also ends "first", for which "second" was waiting. The place is free now, but its owner is
    // gone, so "second" must be destroyed without being presented.
    page.SelfDismiss();
    Take();
    for (int i = 0; i < 2; ++i) world.RunFrame(0.02);
    EXPECT_THAT(Take(), IsEmpty());
    EXPECT_EQ(world.FindAll<PageView>(true).size(), 1u) << "only the root's view is left";
}

TEST_F(ControllerTreeTest, ViewsFadeIn) {
    auto root = MakeRoot();
    Engine::Subscriptions all;
    all += Framework::Current().OnViewShown.Subscribe([&](View&) { journal.push_back("shown"); });
    all += Framework::Current().OnViewHidden.Subscribe([&](View&) { journal.push_back("hidden"); });
    // Drops the entries of the presentation, so that the journal holds what the fade causes. The
    // cast is valid because this function has just presented a Page.
    auto present = [&]() -> Page& {
        root->PresentViewController(
            std::make_unique<Page>(Engine::MakeView<FadingPageView>(), "page", journal, CompositionMode::Fullscreen));
        Take();
        return static_cast<Page&>(*root->PresentedViewController());
    };
    auto alpha = [](Page& page) { return page.Canvas()->Get<Engine::CanvasGroup>()->Alpha(); };
    Page& page = present();
    world.RunFrame(0.1);
    EXPECT_EQ(alpha(page), 0) << "the fade begins at the end of the first frame";
    // Halfway through the fade the page is translucent, so the root must still be active. It is
    // hidden when the page is opaque, together with the "shown" event.
    world.RunFrame(0.2);
    EXPECT_GT(alpha(page), 0.2f);
    EXPECT_THAT(Take(), IsEmpty());
    EXPECT_TRUE(root->Canvas()->Owner().ActiveInHierarchy());
    world.RunFrame(0.3);
    EXPECT_EQ(alpha(page), 1);
    EXPECT_THAT(Take(), ElementsAre("shown"));
    EXPECT_FALSE(root->Canvas()->Owner().ActiveInHierarchy());

    page.SelfDismiss();
    EXPECT_THAT(Take(), ElementsAre("close sound", "hidden", "page dismisses"));
    EXPECT_TRUE(root->Canvas()->Owner().ActiveInHierarchy());

    Page& hasty = present();
    // The first frame just starts the fade and the second leaves it unfinished. Dismissal then
    // completes it, so that listeners receive "shown" before "hidden" here as well.
    for (int i = 0; i < 2; ++i) world.RunFrame(0.1);
    hasty.SelfDismiss();
    EXPECT_THAT(Take(), ElementsAre("close sound", "shown", "hidden", "page dismisses"))
        << "the fade in is completed first";
    EXPECT_TRUE(root->Canvas()->Owner().ActiveInHierarchy());
}

TEST_F(ControllerTreeTest, TabsFillTheirContainer) {
    auto root = MakeRoot();
    auto& place = Engine::RectTransform::Of(Engine::Entity::Create("Place", &root->Canvas()->Owner()));
    place.Dock(Engine::Side::TopRight, {400, 300}, {50, 20});
    auto made = Make("tab");
    Page& tab = *made;
    tab.TransferBaseToTransform(place);
    root->AttachViewController(std::move(made));
    // Longer than the time in which a new screen ignores clicks, so that the click below is
    // accepted.
    world.RunFor(0.6);
    auto corners = Engine::RectTransform::Of(*tab.GetViewBaseObject()).WorldCorners(), wanted = place.WorldCorners();
    // Corners 0 and 2 are opposite each other, so comparing these two is enough for an upright
    // rectangle. Their mean is the centre, which the click below uses.
    for (int i : {0, 2}) {
        EXPECT_NEAR(corners[size_t(i)].x, wanted[size_t(i)].x, 0.01f);
        EXPECT_NEAR(corners[size_t(i)].y, wanted[size_t(i)].y, 0.01f);
    }
    auto button = Engine::RectTransform::Of(tab.View()->startButton->Owner()).WorldCorners();
    // The variable keeps the subscription alive until the click. Without it the handler would be
    // removed at once.
    auto click = tab.View()->startButton->OnClick.Subscribe([&] { tab.Note("is touched"); });
    Take();
    Engine::InterfaceInput::Current().Click({(button[0].x + button[2].x) / 2, (button[0].y + button[2].y) / 2});
    world.RunFrame(0.02);
    EXPECT_THAT(Take(), ElementsAre("tab is touched"));

    tab.View()->Hide();
    EXPECT_FALSE(tab.GetViewBaseObject()->ActiveInHierarchy());
    tab.View()->Show();
    EXPECT_TRUE(tab.GetViewBaseObject()->ActiveInHierarchy());
    EXPECT_TRUE(root->Canvas()->Owner().ActiveInHierarchy()) << "a tab never hides its host";
}

TEST_F(ControllerTreeTest, CanvasViewsAreInFrontOfTheirParent) {
    auto make = [] {
        auto& view = Engine::Entity::Create("View").Add<CanvasView>();
        view.camera = &view.Owner().Add<Engine::Camera>();
        return &view;
    };
    CanvasView *parent = make(), *child = make();
    parent->camera->order = 3;
    child->AddAsSubview(parent);
    // A canvas view lies one above the camera of its parent: 3 + 1 = 4.
    EXPECT_EQ(child->GetDepth(), 4);
    auto& regular = Engine::MakeView<PageView>();
    // A regular view has no depth of its own. It takes over that of the canvas view it is added
    // to, unchanged, and throws while it has none.
    EXPECT_THROW(regular.GetDepth(), std::logic_error);
    regular.AddAsSubview(child);
    EXPECT_EQ(regular.GetDepth(), 4);
}

TEST(SceneContextTest, TheStackTellsWhetherThePlayerIsInAMatch) {
    SceneContext context;
    // Taking from an empty stack is allowed and gives None, which doesn't count as "not playing"
    // either.
    EXPECT_EQ(context.Pop(), SceneContext::State::None);
    EXPECT_FALSE(context.Matches(SceneContext::ContextNotPlaying));
    context.Push(SceneContext::State::MainMenu);
    context.Push(SceneContext::State::Gameplay);
    context.Push(SceneContext::State::Gameplay);
    EXPECT_TRUE(context.Matches(SceneContext::ContextIsPlaying));
    // Removes both Gameplay entries but keeps the main menu, so one of three states is left.
    context.PopUntilMainMenu();
    EXPECT_EQ(context.StatesCount(), 1);
    EXPECT_TRUE(context.Matches(SceneContext::ContextNotPlaying));
}
}  // namespace
