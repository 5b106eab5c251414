/*
 * Drives a SceneWireframe with controllers that record what happens to them, and compares the
 * order of the events. The fake factory and Make create these controllers, which write to the
 * fixture's journal, as do the two subscriptions for the loading screen. Take runs two frames,
 * hands out the journal and leaves it empty, so an expectation covers the events since the
 * previous Take. Destruction is recorded as well, so the lists show that dismissing a screen and
 * destroying it are separate steps.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/input/Input.h"
#include "libs/logging/EngineLogger.h"
#include "support/LogLines.h"
#include "ui/framework/Framework.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/SceneWireframe.h"

using namespace Stratolance;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {
using Journal = std::vector<std::string>;

struct PlainView final : RegularView {
    PlainView() { fadesIn = false; }
};

/// A controller that records its events.
template <class Base = ViewController>
struct Noting : ViewControllerImplementation<PlainView, Base> {
    Noting(std::string name, Journal& journal) : name(std::move(name)), journal(journal) {}
    // Written by the destructor, so the journal has to outlive every controller that refers to it.
    ~Noting() override { journal.push_back(name + " is gone"); }
    void Present() override { Note("presents"); }
    void Dismiss() override { Note("dismisses"); }
    void Back() override { Note("goes back"); }
    void OnAppPause(bool) override { Note("pauses"); }
    void Note(const std::string& what) { journal.push_back(name + " " + what); }
    /// Returns a callback that uses the view, as answers to requests do.
    std::function<void()> Answer() {
        // WhileAlive has to drop the call once the controller is destroyed, because the callback
        // uses the view. AScenesScreensEndWithIt calls such an answer both before and after that
        // moment.
        return this->WhileAlive([this] { Note(this->view->Name() + " changes"); });
    }
    std::string name;
    Journal& journal;
};

struct Loading final : Noting<ILoadingViewController> {
    using Noting::Noting;
    void SetupLoadProgress(std::shared_ptr<ILoadProgress> progress) override {
        // The cast cuts off the fraction, so a progress of 0.5 is written as 50 and 0.75 as 75.
        Note("at " + std::to_string(int(100 * progress->LoadProgress())));
    }
    void SetupProgressMessage(const std::string& key, std::shared_ptr<ILoadProgress>) override { Note("says " + key); }
    void ForceCompletion(std::function<void()> callback) override { callback(); }
};
struct Chat final : Noting<IChatViewController> {
    using Noting::Noting;
    void Show() override { view->Owner().SetActive(true); }
    // Only hides the view and dismisses nothing. The chat stays available to Show, and the next
    // back key reaches the screen below it.
    void Back() override {
        Note("goes back");
        view->Owner().SetActive(false);
    }
};
struct Toasts final : Noting<IToastViewController> {
    using Noting::Noting;
    void DisplayToast(const std::string& msg, float, float) override { Note("says " + msg); }
};

struct Factory final : IBasicViewControllerFactory {
    explicit Factory(Journal& journal) : journal(journal) {}
    std::unique_ptr<IChatViewController> CreateChatViewController() override {
        return std::make_unique<Chat>("chat", journal);
    }
    std::unique_ptr<ViewController> CreateCrosshairViewController(SceneWireframe&) override {
        // In the journal, the crosshair's controller is called "cursor" and the one for arms race
        // toasts is called "race".
        return std::make_unique<Noting<>>("cursor", journal);
    }
    std::unique_ptr<IToastViewController> CreateToastViewController() override {
        return std::make_unique<Toasts>("toasts", journal);
    }
    std::unique_ptr<ViewController> CreateArmsRaceToastViewController() override {
        return std::make_unique<Noting<>>("race", journal);
    }
    std::unique_ptr<ILoadingViewController> CreateLoadingViewController() override {
        return std::make_unique<Loading>("loading", journal);
    }
    Journal& journal;
};

struct SceneWireframeTest : testing::Test {
    SceneWireframeTest() {
        Logger::SetLogger(std::make_shared<Harrowen::Logging::EngineLogger>());
        all += wireframe->PresentedLoading.Subscribe([this] { journal.push_back("loading begins"); });
        all += wireframe->DismissedLoading.Subscribe([this] { journal.push_back("loading ends"); });
    }
    std::unique_ptr<ViewController> Make(std::string name) {
        return std::make_unique<Noting<>>(std::move(name), journal);
    }
    std::function<void()> Note(std::string what) {
        return [this, what] { journal.push_back(what); };
    }
    /// Runs frames so that dismissed screens are destroyed, then returns all events since the last call.
    Journal Take() {
        world.RunFrame(0.02);
        world.RunFrame(0.02);
        return std::exchange(journal, {});
    }

    // The order of these members matters. The journal comes first and is destroyed last, because
    // controllers still write to it while the wireframe and the world are being destroyed. The
    // wireframe needs the factory and the world, so it is created after both.
    Journal journal;
    Engine::World world{{.content = "content"}};
    Factory factory{journal};
    std::unique_ptr<SceneWireframe> wireframe = std::make_unique<SceneWireframe>(factory);
    Engine::Subscriptions all;
};

TEST_F(SceneWireframeTest, ANewRootReplacesTheOldOne) {
    EXPECT_TRUE(wireframe->IsStarting());
    wireframe->PresentViewController(Make("hangar"));
    wireframe->CurrentViewController()->PresentViewController(Make("popup"));
    Take();
    wireframe->PresentViewController(Make("store"), Note("done"));
    // Dismissal runs from the popup down to its parent, and all of it happens before the new root
    // is presented. The callback follows directly. The old controllers are destroyed only in the
    // frames that Take runs, this time the parent first.
    EXPECT_THAT(Take(), ElementsAre("popup dismisses", "hangar dismisses", "store presents", "done", "hangar is gone",
                                    "popup is gone"));
    EXPECT_FALSE(wireframe->IsStarting());
    EXPECT_EQ(world.FindAll<PlainView>(true).size(), 1u);
}

TEST_F(SceneWireframeTest, APageOpenedFromTheChatIsOnTop) {
    wireframe->PresentViewController(Make("hangar"));
    wireframe->PresentChatView();
    wireframe->ChatViewController()->PresentViewController(Make("profile"));
    Take();
    wireframe->PresentViewController(Make("clan"));
    // The clan page has to be above the chat, and the view count of one shows that neither the
    // chat nor the profile opened from it is still found.
    EXPECT_EQ(wireframe->TopMostViewController(), wireframe->CurrentViewController());
    EXPECT_EQ(world.FindAll<PlainView>().size(), 1u);
}

TEST_F(SceneWireframeTest, AScenesScreensEndWithIt) {
    KeyInputHandler keys;
    wireframe->SetAndroidInputHandler(std::make_unique<AndroidKeyInput>(keys));
    wireframe->PresentViewController(Make("hangar"));
    // The reference is used again after the scene has been replaced. It stays valid because a root
    // controller whose scene has ended is destroyed only when the next root is presented.
    ViewController& hangar = *wireframe->CurrentViewController();
    auto popup = std::make_unique<Noting<>>("popup", journal);
    std::function<void()> answer = popup->Answer();
    hangar.PresentViewController(std::move(popup));
    wireframe->PresentToastView();
    wireframe->PresentLoadingView("match");
    answer();
    Take();

    world.GetScenes().Define("MatchScene", [](Engine::Scene&) {});
    world.GetScenes().Load("MatchScene");
    // "hangar is gone" and "toasts is gone" are missing here on purpose: both controllers are
    // dismissed with the scene but still exist. They are destroyed later, when a successor has
    // been presented.
    EXPECT_THAT(Take(), ElementsAre("toasts dismisses", "popup dismisses", "hangar dismisses", "popup is gone"));
    EXPECT_EQ(world.FindAll<PlainView>(true).size(), 1u) << "the loading screen stays";
    wireframe->DismissLoading("match");
    Take();
    // The popup is destroyed by now, so its answer must do nothing. The back key and the pause
    // must not reach the dismissed hangar either, although its controller still exists.
    answer();
    keys.EscapeKeyUp();
    wireframe->OnAppPause(true);
    EXPECT_THAT(Take(), IsEmpty());

    // Until the next root is presented, other screens can still be shown.
    wireframe->PresentToastView();
    hangar.PresentViewController(Make("error"));
    keys.EscapeKeyUp();
    // The last entry belongs to the toast controller of the old scene, since the new one hasn't
    // been dismissed.
    EXPECT_THAT(Take(), ElementsAre("toasts presents", "error presents", "error goes back", "toasts is gone"));
    wireframe->PresentViewController(Make("match"));
    EXPECT_THAT(Take(), ElementsAre("error dismisses", "match presents", "hangar is gone", "error is gone"));
}

TEST_F(SceneWireframeTest, TheLoadingScreenStaysUntilEveryRequesterIsDone) {
    // Start requests the loading screen under the name "metagame". With "starting" there are two
    // requesters, so dismissing "metagame" only stores its callback until the other one is done as
    // well.
    wireframe->Start(nullptr);
    EXPECT_THAT(Take(), ElementsAre("loading presents", "loading begins"));
    wireframe->PresentLoadingView("starting");
    wireframe->DismissLoading("metagame", Note("metagame is ready"));
    EXPECT_THAT(Take(), IsEmpty());
    // A name that requested nothing has nothing to wait for, so its callback runs at once and the
    // screen stays.
    wireframe->DismissLoading("nobody", Note("at once"));
    EXPECT_THAT(Take(), ElementsAre("at once"));
    // A completion callback may request the next loading screen.
    wireframe->DismissLoading("starting", [&] {
        journal.push_back("started");
        wireframe->PresentLoadingView("match");
    });
    // Stored callbacks run in the order of their requests, after the dismissal but before "loading
    // ends". The request made inside the second callback therefore presents a new screen while the
    // old one is still ending, and only the old one is destroyed.
    EXPECT_THAT(Take(), ElementsAre("loading dismisses", "metagame is ready", "started", "loading presents",
                                    "loading begins", "loading ends", "loading is gone"));
    wireframe->DismissLoading("match", Note("match is ready"));
    EXPECT_THAT(Take(), ElementsAre("loading dismisses", "match is ready", "loading ends", "loading is gone"));
    wireframe->DismissLoading("match", Note("again"));
    EXPECT_THAT(Take(), ElementsAre("again"));
}

TEST_F(SceneWireframeTest, TheLoadingScreenShowsTheCombinedProgress) {
    auto half = std::make_shared<FixedLoadProgress>("assets", 0.5f);
    wireframe->AddLoadProgress(half);
    wireframe->ShowProgressMessage("loggingIn");
    // No loading screen exists yet, so the progress and the message before this line leave no
    // trace in the journal.
    wireframe->ForceCompleteLoading(Note("full"));
    EXPECT_THAT(Take(), ElementsAre("full")) << "the callback is always called";
    wireframe->PresentLoadingView("match");
    Take();
    wireframe->AddLoadProgress(half);
    wireframe->AddLoadProgress(std::make_shared<CompletedLoadProgress>("scene"));
    wireframe->AddLoadProgress(std::make_shared<ZeroLoadProgress>("scene"));
    wireframe->ShowProgressMessage("loggingIn");
    // The shown value is the average: 0.5 alone gives 50, and (0.5 + 1) / 2 gives 75. The second
    // "scene" replaces the first one because the names are equal, so (0.5 + 0) / 2 gives 25. If it
    // were added as a third entry, the result would be 50.
    EXPECT_THAT(Take(), ElementsAre("loading at 50", "loading at 75", "loading at 25", "loading says loggingIn"));
}

TEST_F(SceneWireframeTest, TheBackKeyReachesTheChatOrTheRoot) {
    KeyInputHandler keys;
    wireframe->SetAndroidInputHandler(std::make_unique<AndroidKeyInput>(keys));
    auto press = [&](Engine::Key key) {
        Engine::Input::Of(world).Queue().Push(Engine::KeyChange{key, true});
        Engine::Input::Of(world).Queue().Push(Engine::KeyChange{key, false});
        // The frame has to run before Update, so that the queued key changes have been processed
        // when the handler looks for them.
        world.RunFrame(0.02);
        keys.Update();
        return Take();
    };
    EXPECT_THAT(press(Engine::Key::Escape), IsEmpty());
    wireframe->PresentViewController(Make("hangar"));
    wireframe->CurrentViewController()->PresentViewController(Make("popup"));
    wireframe->PresentLoadingView("match");
    wireframe->CurrentViewController()->PresentViewController(Make("error"));
    // The cast to a reference throws if another type of controller is on top, so a wrong result
    // can't pass unnoticed. Being on top doesn't decide about the back key, which goes to the
    // popup below.
    EXPECT_EQ(dynamic_cast<Noting<>&>(*wireframe->TopMostViewController()).name, "error") << "errors are shown on top";
    Take();
    EXPECT_THAT(press(Engine::Key::Escape), ElementsAre("popup goes back"))
        << "the loading screen never receives the back key";

    wireframe->PresentChatView();
    Take();
    EXPECT_EQ(wireframe->TopMostViewController(), wireframe->ChatViewController());
    EXPECT_THAT(press(Engine::Key::Escape), ElementsAre("chat goes back"));
    EXPECT_THAT(press(Engine::Key::Escape), ElementsAre("popup goes back"));
    EXPECT_THAT(press(Engine::Key::Menu), IsEmpty());
    wireframe->OnAppPause(true);
    EXPECT_THAT(Take(), ElementsAre("hangar pauses", "popup pauses", "chat pauses"));

    // The key handler outlives the wireframe here, and later key presses must not reach any
    // controller that was destroyed with it.
    wireframe.reset();
    Take();
    EXPECT_THAT(press(Engine::Key::Escape), IsEmpty());
}

TEST_F(SceneWireframeTest, OverlaysAreCreatedOnceAndEndWithTheWireframe) {
    auto& log = Support::LogLines::Of(world);
    wireframe->DisplayToast("lost");
    EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("Can't display toast. toastViewController == null.")));
    // The second round must create nothing, so each overlay presents itself once in the journal.
    for (int i = 0; i < 2; ++i) {
        wireframe->PresentToastView();
        wireframe->PresentCrosshairView();
        wireframe->PresentArmsRaceToast();
    }
    wireframe->DisplayToast("hello");
    EXPECT_THAT(Take(), ElementsAre("toasts presents", "cursor presents", "race presents", "toasts says hello"));
    wireframe->PresentLoadingView("match");
    // This name isn't a requester, so the loading screen must still be there when the wireframe is
    // destroyed.
    wireframe->DismissLoading("nobody");
    Take();
    wireframe.reset();
    EXPECT_THAT(Take(),
                ElementsAre("cursor dismisses", "toasts dismisses", "race dismisses", "loading dismisses",
                            "loading ends", "cursor is gone", "toasts is gone", "race is gone", "loading is gone"));
}

TEST_F(SceneWireframeTest, AnOverlayWhoseSceneWasUnloadedIsCreatedAgain) {
    wireframe->PresentArmsRaceToast();
    Take();
    // Destroys the view behind the wireframe's back, as unloading its scene would. The wireframe
    // still holds the controller and has to notice that the view is missing. It then dismisses the
    // old controller and creates another one.
    world.FindFirst<PlainView>()->Owner().DestroyNow();
    wireframe->PresentArmsRaceToast();
    EXPECT_THAT(Take(), ElementsAre("race dismisses", "race presents", "race is gone"));
}

TEST_F(SceneWireframeTest, NewViewsAreCreatedInTheActiveScene) {
    Engine::Scene& hangar = world.GetScenes().Create("HangarScene");
    all += wireframe->OnSceneChanged.Subscribe([&](const std::string& name) { journal.push_back(name); });
    // An unknown name must neither change the active scene nor raise the event, so the journal has
    // one entry.
    wireframe->SetActiveScene("NoSuchScene");
    wireframe->SetActiveScene("HangarScene");
    EXPECT_THAT(journal, ElementsAre("HangarScene"));
    EXPECT_EQ(&world.GetScenes().Active(), &hangar);
    // The controller creates its view in its constructor, so the scene can be checked without
    // presenting it. The temporary controller lives until the end of this statement.
    EXPECT_EQ(&Make("screen")->View()->GetScene(), &hangar);
}
}  // namespace
