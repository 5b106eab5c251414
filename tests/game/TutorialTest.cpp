/*
 * Plays the tutorial and the introduction to the hangar frame by frame, and checks which steps,
 * texts, highlights and controls the player meets. The base fixture owns a world with its own data
 * folder and clock. Tests queue input with Press, Fly or a sibling, and nothing moves until
 * RunUntil, Wait or Tap runs frames. All of these share one frame counter, which also sets the
 * rhythm of the taps. The derived fixtures start after the flying lesson, offline or with a local
 * server, and mark onboarding steps as completed to reach the part that they are about.
 */
#include <gmock/gmock.h>

#include "core/audio/AudioEvents.h"
#include "core/input/ControllerInputManager.h"
#include "core/preferences/EnvPlayerPrefs.h"
#include "engine/audio/AudioRecording.h"
#include "engine/base/Files.h"
#include "engine/device/Device.h"
#include "engine/input/Input.h"
#include "engine/ui/text/Text.h"
#include "engine/world/ProgramFolders.h"
#include "game/AppDelegate.h"
#include "game/RunRecord.h"
#include "libs/analytics/SentEvents.h"
#include "match/control/client/ClientData.h"
#include "match/hud/controls/LeverSystem.h"
#include "match/hud/inset/PictureInPictureView.h"
#include "match/hud/intro/TimerView.h"
#include "match/hud/targets/AimWidgets.h"
#include "match/jets/weapons/TemplatePoolCollection.h"
#include "match/tutorial/TutorialController.h"
#include "match/tutorial/views/ControlSelectionViews.h"
#include "match/tutorial/views/TutorialEndView.h"
#include "match/tutorial/views/TutorialLockMissileView.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/deliveries/MetagamePendingDeliveriesCache.h"
#include "metagame/party/MetagamePartyCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "protocol/economy/quest.pb.h"
#include "screens/ViewControllerFactory.h"
#include "screens/customization/CustomizationView.h"
#include "screens/hangar/HangarViewController.h"
#include "screens/lobby/GameModeSelectionViewController.h"
#include "screens/lobby/LobbyViewController.h"
#include "screens/lootbox/LootboxInventoryViewController.h"
#include "screens/lootbox/LootboxPopupViewController.h"
#include "screens/onboarding/DialogViewController.h"
#include "screens/onboarding/OnboardingController.h"
#include "screens/profile/ChangeNameViewController.h"
#include "screens/quests/QuestsViewController.h"
#include "screens/store/DailyLoginRewardView.h"
#include "screens/tutorial/TutorialLayers.h"
#include "screens/workshop/WorkshopViewController.h"
#include "standins/metagame/LocalServer.h"
#include "support/ChangedContent.h"
#include "support/SampleTexts.h"
#include "support/TemporaryFolder.h"
#include "ui/framework/SceneWireframe.h"
#include "ui/framework/overlays/KeyNavigation.h"
#include "ui/framework/popups/GenericPopupViewController.h"

using namespace Stratolance;
using namespace Stratolance::Match;
using Engine::Key;
using Engine::Vector3;

namespace {

/// A new player's first minutes, without a screen. The player flies with the stick and presses the keys of a keyboard.
class TutorialTest : public testing::Test {
protected:
    // Builds the world without running a frame, so derived constructors can still change
    // preferences and settings files before the game's first tick. The world keeps its data in the
    // temporary folder. The record is filled in and lent before the start scene loads, so that the
    // scene can find it.
    explicit TutorialTest(const std::filesystem::path& content = Engine::FindContentFolder()) {
        Engine::WorldOptions options;
        options.content = content;
        options.data = device;
        options.waitsForAnswers = true;
        world.emplace(options);
        // The calendar starts on the same day in each run and advances with the frames, not with
        // the computer's clock. It follows the unscaled time, which is separate from the Now()
        // that the pause test expects to stand still.
        world->Time().SetWallClock(
            [this] { return Engine::DateTime(2026, 1, 1).AddSeconds(world->Time().UnscaledNow()); });
        record.teachesNewPlayers = true;
        RunRecord::Lend(*world, record);
        world->GetScenes().Load("StartScene");
    }

    // Returns null before the lesson starts and once it no longer runs. Code that dereferences the
    // result relies on an earlier wait that saw a lesson, or on being called as the act of
    // RunUntil, which checks for one first.
    TutorialController* Lesson() {
        auto* lesson = world->FindFirst<TutorialController>();
        return lesson && lesson->IsRunning() ? lesson : nullptr;
    }
    // Needs a running lesson. Use IsAt where there may be none.
    std::string StepName() { return Lesson()->CurrentStep().analyticsStepName; }
    // Compares the state as well as the name. With the default, a step that is still in Popup or
    // Idle doesn't count as reached, even if its name is already the current one.
    bool IsAt(const char* step, TutorialStates state = TutorialStates::Step) {
        return Lesson() && Lesson()->State() == state && StepName() == step;
    }
    // Only queues the change, so the caller has to run a frame afterwards. A key stays down across
    // frames and helper calls until a release is queued.
    void Press(Key key, bool down) { Engine::Input::Of(*world).Queue().Push(Engine::KeyChange{key, down}); }

    /// Returns the position that the current step wants the player to reach.
    Vector3 Goal() {
        auto place = [this](const char* path) {
            return world->GetScenes().Active().Find(std::string("Match/") + path)->Position();
        };
        // The limits fit the order of steps that the first test expects: indices 0 to 3 run from
        // IntroCutscene to FirstRing, 4 and 5 are the two steps of the second ring, and the rest
        // are about the drone. While no drone exists, a fixed place on the course stands in for
        // it, so that the jet keeps a sensible heading.
        const int step = Lesson()->CurrentStepIndex();
        if (step < 4) return place("Course/First ring");
        if (step < 6) return place("Course/Second ring");
        auto* drone = world->FindFirst<DroneHealthSystem>();
        return drone ? drone->Owner().Position() : place("Course/Drone again");
    }
    /// Steers towards the goal with only a gamepad.
    void FlyByGamepad(Vector3 goal) {
        const Engine::Entity& jet = Lesson()->PlayerJetComponent().Owner();
        const Vector3 way = Normalized(goal - jet.Position());
        // The 1 is the gamepad's id. It has to match the id of the GamepadAdded event that the
        // test sends first.
        auto tilt = [this](Engine::GamepadStick stick, Engine::Vector2 value) {
            Engine::Input::Of(*world).Queue().Push(Engine::GamepadStickMove{1, stick, value});
        };
        auto press = [this](Engine::GamepadButton button, bool down) {
            Engine::Input::Of(*world).Queue().Push(Engine::GamepadButtonChange{1, button, down ? 1.0f : 0.0f});
        };
        // The two products tell how far the goal lies to the right of the jet's nose and above it.
        // The factor 8 gives full tilt from 1/8 on, about 7 degrees off course: 0.05 to the right
        // becomes a tilt of 0.4, while 0.2 becomes 1.6 and is cut to length 1. A goal straight
        // ahead gives no tilt.
        const Engine::Vector2 stick = Engine::Vector2{Dot(way, jet.Right()), Dot(way, jet.Up())} * 8;
        tilt(Engine::GamepadStick::LeftStick, Length(stick) > 1 ? Normalized(stick) : stick);
        const bool hurries = IsAt("SecondRingLever") || IsAt("TargetApproximation");
        // Sent in each frame, so the stick returns to its centre as soon as the lever steps are
        // over.
        tilt(Engine::GamepadStick::RightStick, {0, hurries ? 1.0f : 0.0f});
        // Five frames down and five up make six presses a second. The release matters as much as
        // the press, because a button that stays down gives no further presses.
        const bool tap = frame % 10 < 5;
        press(Engine::GamepadButton::South, tap);
        press(Engine::GamepadButton::Left, tap);
        press(Engine::GamepadButton::RightTrigger, tap && IsAt("MissileLaunch"));
    }
    /// Steers towards the goal with one finger, and taps on buttons with another.
    void FlyByTouch(Vector3 goal) {
        using Phase = Engine::TouchPhase;
        const auto touch = [this](int finger, Phase phase, Engine::Vector2 place) {
            Engine::Input::Of(*world).Queue().Push(Engine::TouchChange{finger, phase, place});
        };
        // Turns a share of a widget's rectangle into a position. A share of 0 is corner 0 and a
        // share of 1 is the opposite corner 2, so {0.5, 0.5} is the middle whatever the widget's
        // size or place.
        const auto partOf = [](const Engine::Component& widget, Engine::Vector2 share) {
            const auto corners = Engine::RectTransform::Of(widget.Owner()).WorldCorners();
            return Engine::Vector2{Engine::Lerp(corners[0].x, corners[2].x, share.x),
                                   Engine::Lerp(corners[0].y, corners[2].y, share.y)};
        };
        const auto& hud = *world->FindFirst<GameplayView>(true);
        const Engine::Entity& jet = Lesson()->PlayerJetComponent().Owner();
        const Vector3 way = Normalized(goal - jet.Position());
        // A gentler factor than for the gamepad: full deflection begins at 1/4, about 14 degrees
        // off course.
        Engine::Vector2 stick = Engine::Vector2{Dot(way, jet.Right()), Dot(way, jet.Up())} * 4;
        if (Length(stick) > 1) stick = Normalized(stick);
        if (IsAt("FirstRingAnalogStick")) stick = {0, 1};  // as the hint says
        // Comes after the stick was replaced for the hint, so that the setting flips that movement
        // as well.
        if (Settings::InvertYAxis) stick.y = -stick.y;
        // Both are counted in frames. The first finger lets go and grips anew every 200 frames, a
        // little over three seconds. The second begins a tap every 60 frames and lifts 30 frames
        // later, so each tap lasts half a second.
        constexpr int Grip = 200, Tap = 60;  // quicker taps could be accidental
        const Engine::Vector2 middle{0.5f, 0.5f};
        // In each round of 200 frames, frame 0 puts the finger down, frames 1 to 198 drag it and
        // frame 199 lifts it.
        const Phase grip = frame % Grip == 0 ? Phase::Began : frame % Grip == Grip - 1 ? Phase::Ended : Phase::Moved;
        // The finger lands in the middle of the stick and is dragged from there. At full
        // deflection it moves 0.35 of the widget's size, for example from {0.5, 0.5} to {0.5,
        // 0.85}, which keeps it within the widget.
        touch(0, grip, partOf(hud.AnalogStickSystem(), grip == Phase::Began ? middle : middle + stick * 0.35f));

        // Lifts the finger where it came down, even if the button has moved or gone in the
        // meantime. That is why the place is kept in a field between frames.
        if (frame % Tap == Tap / 2) touch(1, Phase::Ended, tapped);
        if (frame % Tap != 0) return;
        std::vector<Engine::Button*> buttons;
        // The order is a ranking: the first view that exists and has buttons wins, and the later
        // ones are ignored. Controls of the HUD are tapped only if none of these views offers a
        // button.
        for (Engine::Component* view : std::initializer_list<Engine::Component*>{
                 world->FindFirst<DialogView>(), world->FindFirst<ControlOrientationSelectionView>(),
                 world->FindFirst<TutorialLockMissileView>(), world->FindFirst<TutorialEndView>()}) {
            if (view && buttons.empty()) buttons = view->Owner().GetAllInChildren<Engine::Button>();
        }
        if (!buttons.empty()) {
            // Takes the buttons in turn, so that one which leads nowhere can't hold up the lesson.
            // With three buttons, the taps at frames 120, 180 and 240 go to indices 2, 0 and 1.
            tapped = partOf(*buttons[size_t(frame / Tap) % buttons.size()], middle);
        } else if (IsAt("MissileLaunch")) {
            tapped = partOf(hud.MissileButtonView(), middle);
        } else if (IsAt("SecondRingLever") || IsAt("TargetApproximation")) {
            // Taps near the far end of the lever instead of its middle, to ask for a high
            // throttle.
            tapped = partOf(hud.LeverSystem(), {0.5f, 0.85f});
        } else {
            return;
        }
        touch(1, Phase::Began, tapped);
    }
    /// Holds the keys that turn the jet towards the goal, and taps the keys that a screen may wait for.
    void Fly(Vector3 goal) {
        // Keys know no half measures, so a small dead zone decides whether one is held. At 0.015,
        // less than one degree off course, neither key of a pair is down, which spares the jet
        // from swinging between both. Each key gets its state in every call, so a key from the
        // last frame is released once it is no longer needed.
        const Engine::Entity& jet = Lesson()->PlayerJetComponent().Owner();
        const Vector3 way = Normalized(goal - jet.Position());
        constexpr float GoodEnough = 0.015f;
        Press(Key::W, Dot(way, jet.Up()) > GoodEnough);
        Press(Key::S, Dot(way, jet.Up()) < -GoodEnough);
        Press(Key::D, Dot(way, jet.Right()) > GoodEnough);
        Press(Key::A, Dot(way, jet.Right()) < -GoodEnough);
        Press(Key::LeftShift, IsAt("SecondRingLever") || IsAt("TargetApproximation"));
        // Keys that answer questions have to go up between presses. The rhythm depends on the
        // shared frame counter, so it continues smoothly from one RunUntil to the next.
        const bool tap = frame % 10 < 5;
        Press(Key::Space, tap);
        Press(Key::Enter, tap);
        Press(Key::LeftArrow, tap && IsAt("FirstRingAnalogStick"));
        Press(Key::E, tap && IsAt("MissileLaunch"));
    }
    template <class Condition>
    bool RunUntil(Condition reached, float seconds, std::function<void()> act = {}) {
        // Runs at most 60 frames per second of the limit, so 5 seconds are 300 frames however long
        // they take to compute. The condition is checked before each frame and once more after the
        // last. If it holds at once, no frame runs and nothing is pressed. Conditions may have
        // side effects, and several tests use that to press keys.
        for (const int end = frame + int(seconds * 60); frame < end; ++frame) {
            if (reached()) return true;
            // The action is skipped while no lesson runs, because most actions dereference it. In
            // the hangar and in matches it would therefore do nothing, so the tests there press
            // their keys within the condition.
            if (act && Lesson()) act();
            world->RunFrame(1.0 / 60);
        }
        return reached();
    }
    // Puts a line break after each text. A blank text still adds its line break, so an empty
    // result means that no text component was found at all.
    static std::string TextsOf(Engine::Component& view) {
        std::string texts;
        for (auto* text : view.Owner().GetAllInChildren<Engine::Text>()) texts += text->GetText() + "\n";
        return texts;
    }
    std::string Said() {
        auto* dialog = world->FindFirst<DialogView>();
        return dialog ? TextsOf(*dialog) : "";
    }
    // The condition never holds, so the whole time passes. No keys change meanwhile: those that
    // were held before stay down.
    void Wait(float seconds) {
        RunUntil([] { return false; }, seconds);
    }
    // Holds the key for three frames and releases it for three, so both changes are seen in
    // separate frames.
    void Tap(Key key) {
        for (bool down : {true, false}) {
            Press(key, down);
            Wait(0.05f);
        }
    }
    /// Confirms every question.
    void Agree() {
        // Releases Enter, which a preceding Fly may have left down, and taps Space alone. Unlike
        // Fly it doesn't steer, so the keys for turning stay as they were.
        Press(Key::Enter, false);
        Press(Key::Space, frame % 10 < 5);
    }
    static ActionMap Controls() { return ControllerInputManager::Instance()->CurrentActionMap(); }
    // Returns null if the view is missing and also if it has no button at the moment. The pointer
    // is best fetched anew for each use, as the tests do.
    Engine::Button* SkipButton() {
        auto* view = world->FindFirst<TutorialSkipButtonView>();
        return view ? view->Owner().GetInChildren<Engine::Button>() : nullptr;
    }

    /// Returns true if the game tells the player to hurry once the throttle is at this value.
    bool IsHurriedAt(float throttle) {
        // Sets the throttle through the view, as if the lever had been moved, and leaves it there.
        // The warning gets 18 frames to react. It is looked up even if it is inactive, so the
        // answer depends on its texts and not on whether the view is found.
        world->FindFirst<GameplayView>()->OnLeverValueChanged(throttle);
        Wait(0.3f);
        return !TextsOf(*world->FindFirst<TutorialSpeedWarningView>(true)).empty();
    }

    // The order of these fields matters. The world is declared after the folder and the record
    // that it uses, so it is destroyed before them.
    const Support::TemporaryFolder device;
    RunRecord record;
    std::optional<Engine::World> world;
    // Counts the frames of all runs and isn't reset in between. The rhythms of taps and touches
    // are remainders of it.
    int frame = 0;
    /// Place that the second finger touched last.
    Engine::Vector2 tapped;
};

TEST_F(TutorialTest, TeachesToFlyAndLeadsToTheHangar) {
    const Support::SampleTexts& samples = Support::SampleTexts::WatchFor(*world);
    Engine::AudioRecording sounds(*world);
    std::vector<std::string> steps;
    bool isMarked = false, isPictured = false;
    // Checks whether at least one of the views shows the enemy's name. Several may exist at once,
    // and the others may be blank.
    const auto isNamedIn = [](auto views) {
        return std::ranges::any_of(views, [](auto* view) { return TextsOf(*view).find("Enemy") != std::string::npos; });
    };
    auto fly = [&] {
        // Notes a step only when the name changes, so the list has one entry for each stretch of
        // frames. A step that is entered again after another one would appear twice and fail the
        // comparison.
        if (steps.empty() || steps.back() != StepName()) steps.push_back(StepName());
        if (IsAt("MissileLaunch")) {
            // One frame with the name is enough. The flags keep it, because the mark and the
            // picture needn't be there for the whole step.
            isMarked = isMarked || isNamedIn(world->FindAll<AimFollowUI>());
            isPictured = isPictured || isNamedIn(world->FindAll<PictureInPictureView>());
        }
        Fly(Goal());
    };
    auto over = [this] { return Lesson() && Lesson()->State() == TutorialStates::EndTutorial; };
    ASSERT_TRUE(RunUntil(over, 300, fly)) << testing::PrintToString(steps);
    EXPECT_THAT(steps, testing::ElementsAre("IntroCutscene", "Idle", "FirstRingAnalogStick", "FirstRing",
                                            "SecondRingLever", "SecondRing", "TargetApproximation", "Targeting",
                                            "MissileLaunch", "MachineGunTargets", "MachineGunDialog", "EndDialogue"));
    EXPECT_TRUE(isMarked);
    EXPECT_TRUE(isPictured);
    const std::vector<uint32_t> heard = sounds.TakeEvents();
    EXPECT_EQ(std::ranges::count(heard, AudioEvents::RewardCollected), 2) << "one for each ring";
    EXPECT_EQ(std::ranges::count(heard, AudioEvents::CinDefendersVictoryStart), 1);
    EXPECT_TRUE(EnvPlayerPrefs::FinishedOfflineTutorial);
    EXPECT_FALSE(record.restart);
    EXPECT_THAT(samples.found, testing::IsEmpty());
    // The end screen waits for the player, so no restart was asked for until now. Enter is down in
    // one frame out of twenty, which gives clear presses with long gaps.
    EXPECT_TRUE(RunUntil([this] { return record.restart; }, 10, [this] { Press(Key::Enter, frame % 20 == 0); }));
}

struct ContentWithoutArchipelago {
    ContentWithoutArchipelago() {
        content.Change("metagame/match.json",
                       [](Engine::Json& match) { match["Environments"]["Maps"].erase("archipelago"); });
    }
    Support::ChangedContent content;
};
// The order of the bases is essential. They are built from left to right, so the changed content
// exists before TutorialTest receives its folder. As a member of this class, it would be built too
// late.
class TutorialWithoutItsMapTest : ContentWithoutArchipelago, public TutorialTest {
protected:
    TutorialWithoutItsMapTest() : TutorialTest(content.folder) {}
};

TEST_F(TutorialWithoutItsMapTest, TakesPlaceEvenIfNoMatchesDoThere) {
    EXPECT_TRUE(RunUntil([this] { return Lesson() != nullptr; }, 10));
}

TEST_F(TutorialTest, CanBePlayedWithOnlyAGamepad) {
    const Support::SentEvents sent;
    // The gamepad has to be announced before its first stick or button event, with the id that
    // FlyByGamepad uses.
    Engine::Input::Of(*world).Queue().Push(Engine::GamepadAdded{{.id = 1, .family = Engine::GamepadFamily::Xbox}});
    auto fly = [this] { FlyByGamepad(Goal()); };
    auto over = [this] { return Lesson() && Lesson()->State() == TutorialStates::EndTutorial; };
    ASSERT_TRUE(RunUntil(over, 300, fly)) << StepName();
    EXPECT_TRUE(RunUntil([this] { return record.restart; }, 10, fly));

    // Analytics events report how far the player came.
    std::set<std::string> known;
    // Screens are recorded under the name in their parameter, and all other events under their id.
    // The set below can therefore mix screens such as LoadingView with events such as
    // ControllerConnected.
    for (const auto& event : sent.all) {
        const std::string* screen = event.parameters.Find("ScreenName");
        known.insert(screen ? *screen : event.id);
        if (event.id == "GameInitializedOfflineOnboarding") EXPECT_TRUE(event.parameters.contains("CountryCode"));
    }
    EXPECT_THAT(known, testing::IsSupersetOf({"LoadingView", "GameplayView", "DialogView", "ControllerConnected",
                                              "GameInitializedOfflineOnboarding"}));
}

TEST_F(TutorialTest, CanBePlayedWithOnlyATouchScreen) {
    auto fly = [this] { FlyByTouch(Goal()); };
    auto over = [this] { return Lesson() && Lesson()->State() == TutorialStates::EndTutorial; };
    ASSERT_TRUE(RunUntil(over, 300, fly)) << StepName();
    EXPECT_TRUE(RunUntil([this] { return record.restart; }, 10, fly));
}

TEST_F(TutorialTest, PausesWhileThePlayerIsAway) {
    ASSERT_TRUE(RunUntil([this] { return !Said().empty(); }, 60, [this] { Agree(); }));
    // Agree may have stopped in the middle of a tap. The release and the pause afterwards make
    // sure that the line noted next is the one that stays on screen.
    Press(Key::Space, false);
    Wait(1);
    const std::string said = Said();
    Tap(Key::Escape);
    auto* popup = world->FindFirst<GenericPopupView>();
    ASSERT_TRUE(popup);
    EXPECT_THAT(TextsOf(*popup), testing::HasSubstr("QUIT"));
    // Measured with the popup already open. The game's time has to stand still for the whole
    // second and for both keys that follow.
    const double before = world->Time().Now();
    Wait(1);
    Tap(Key::LeftArrow);
    Tap(Key::Enter);  // Enter presses the button. It must not skip to the next line as well.
    EXPECT_EQ(world->Time().Now(), before);
    ASSERT_TRUE(RunUntil([this] { return !world->FindFirst<GenericPopupView>(); }, 5));
    EXPECT_EQ(Said(), said);
    EXPECT_EQ(Controls(), ActionMap::Dialogue);
    Tap(Key::Enter);
    EXPECT_TRUE(RunUntil([&] { return Said() != said; }, 2));

    auto fly = [this] { Fly(Goal()); };
    ASSERT_TRUE(RunUntil([this] { return IsAt("FirstRing"); }, 60, fly));
    const Engine::Entity& jet = Lesson()->PlayerJetComponent().Owner();
    const Vector3 place = jet.Position();
    // The keys from the last call of Fly are still down and no new ones are sent. A jet that flew
    // on for these three seconds would get further than the 20 units allowed below.
    world->OnFocus(false);
    Wait(3);
    EXPECT_LT(Distance(jet.Position(), place), 20);
    world->OnFocus(true);
    EXPECT_TRUE(RunUntil([this] { return IsAt("SecondRingLever"); }, 60, fly));
}

TEST_F(TutorialTest, PlayersWhoQuitAreInvitedToReturn) {
    ASSERT_TRUE(RunUntil([this] { return Lesson() != nullptr; }, 60));
    // The handler stays with the device after the body of this test has ended, since the fixture
    // destroys the world later. It therefore shares ownership of the list instead of referring to
    // a local variable.
    const auto scheduled = std::make_shared<std::vector<std::string>>();
    Engine::Device::Of(*world).SetClass("NotificationsWrapper", [=](auto method, auto& arguments, auto&) {
        // Only the first argument, the notification's name, is kept. All other calls are accepted
        // with an empty answer.
        if (method == "DisplayLater") scheduled->push_back(arguments.at(0));
        return Engine::Json();
    });
    world->Quit();
    EXPECT_THAT(*scheduled, testing::Contains("retention1"));
    EXPECT_THAT(*scheduled, testing::Each(testing::StartsWith("retention"))) << "the player has no account yet";
}

TEST_F(TutorialTest, PressingTheMissileButtonDoesNotCountAsALaunch) {
    ASSERT_TRUE(RunUntil([this] { return IsAt("FirstRing"); }, 60, [this] { Fly(Goal()); }));
    // Each skip leads to the next section, whose dialogs still have to be confirmed before its
    // step begins. The loop waits for that, so that the second skip starts from a section that is
    // really under way.
    for (const char* section : {"SecondRingLever", "TargetApproximation"}) {
        Lesson()->SkipToNextCheckpoint();
        ASSERT_TRUE(RunUntil([&] { return IsAt(section); }, 30, [this] { Agree(); })) << section;
    }
    auto follow = [this] {
        Fly(Goal());
        Press(Key::E, false);
    };
    ASSERT_TRUE(RunUntil([this] { return IsAt("MissileLaunch"); }, 60, follow));
    // Neither of these presses may complete the step. Only a shot that the missile system reports
    // decides it.
    for (int press = 0; press < 3; ++press) world->FindFirst<GameplayView>()->OnMissileButtonPressed();
    auto* missiles = Lesson()->PlayerJetComponent().Get<JetMissileSystem>();
    const Missile kind;
    // Reports a shot by hand, with a missile from the pool instead of one that was fired in
    // flight. Without a target it counts as a failed attempt, so the lesson goes to Idle before it
    // starts the section over.
    MissileComponent& missile = TemplatePoolCollection::Current().Missile().Get();
    missile.config = &kind;
    missiles->OnShot(missile, 0);  // This missile has no target.
    EXPECT_TRUE(RunUntil([this] { return Lesson()->State() == TutorialStates::Idle; }, 3));

    // Steps that are skipped on the way to a later section leave no texts or controls behind.
    ASSERT_TRUE(RunUntil([this] { return !Said().empty(); }, 5));
    Tap(Key::Tab);
    EXPECT_EQ(Said(), "");
    EXPECT_EQ(Controls(), ActionMap::Gameplay);
    ASSERT_TRUE(RunUntil([this] { return IsAt("MachineGunTargets"); }, 30, [this] { Agree(); }));
    EXPECT_EQ(Controls(), ActionMap::Gameplay);
    EXPECT_TRUE(IsHurriedAt(0.1f));
    for (auto* button : world->FindFirst<TutorialLockMissileView>()->Owner().GetAllInChildren<Engine::Button>()) {
        EXPECT_FALSE(button->Owner().ActiveInHierarchy());
    }
}

TEST_F(TutorialTest, PlayersWhoFailCanTryAgainOrSkip) {
    auto fly = [this] { Fly(Goal()); };
    ASSERT_TRUE(RunUntil([this] { return IsAt("FirstRing"); }, 60, fly));
    // The button to skip is offered only after a failure, so it must be missing on the first try.
    EXPECT_FALSE(SkipButton());
    EXPECT_TRUE(IsHurriedAt(0.1f));
    EXPECT_FALSE(IsHurriedAt(0.3f));

    // Dives into the ground.
    auto dive = [this] { Fly(Lesson()->PlayerJetComponent().Owner().Position() + Vector3{0, -1000, 300}); };
    ASSERT_TRUE(RunUntil([this] { return Lesson()->State() == TutorialStates::Idle; }, 60, dive));
    ASSERT_TRUE(RunUntil([this] { return !Said().empty(); }, 5));
    EXPECT_THAT(Said(), testing::HasSubstr("Once more!"));
    EXPECT_EQ(StepName(), "FirstRingAnalogStick");
    ASSERT_TRUE(SkipButton());
    // Requires a button as well as the view, since the view alone doesn't mean that the question
    // is on screen.
    const auto asksForControls = [this] {
        auto* question = world->FindFirst<ControlOrientationSelectionView>();
        return question && question->Owner().GetInChildren<Engine::Button>();
    };
    EXPECT_TRUE(RunUntil(asksForControls, 30, fly)) << "the player may have chosen the wrong controls";
    // Wait sends no input, so the keys from the last call of Fly keep their state for this second.
    Wait(1);
    EXPECT_TRUE(asksForControls()) << "keys that are still held from the last try don't answer it";
    ASSERT_TRUE(RunUntil([this] { return IsAt("FirstRing"); }, 30, fly));
    // If the player skips while their next wreck is shown, the tutorial doesn't return to it.
    ASSERT_TRUE(RunUntil([this] { return Lesson()->State() == TutorialStates::Idle; }, 60, dive));
    ASSERT_TRUE(SkipButton());
    SkipButton()->Click();
    // The lesson moves the lever to another parent while it explains it. Parent and size are noted
    // beforehand, to check that the lever keeps its size when it moves and returns to its old
    // place afterwards.
    auto* lever = world->FindFirst<LeverSystem>(true)->Get<Engine::RectTransform>();
    const Engine::Entity* place = lever->Owner().Parent();
    const float width = lever->Width(), height = lever->Height();
    ASSERT_TRUE(RunUntil([&] { return lever->Owner().Parent() != place; }, 30, fly));
    EXPECT_TRUE(IsAt("SecondRingLever"));
    EXPECT_NEAR(lever->Width(), width, 0.1f);
    EXPECT_NEAR(lever->Height(), height, 0.1f);
    EXPECT_FALSE(SkipButton());

    // Flies past the ring.
    ASSERT_TRUE(RunUntil([this] { return IsAt("SecondRing"); }, 30, fly));
    EXPECT_EQ(lever->Owner().Parent(), place);
    EXPECT_NEAR(lever->Height(), height, 0.1f);
    // Aims 400 units to the side of the ring, which makes the jet fly past it and fail without a
    // crash.
    auto miss = [this] { Fly(Goal() + Vector3{400, 0, 0}); };
    ASSERT_TRUE(RunUntil([this] { return Lesson()->State() == TutorialStates::Idle; }, 60, miss));
    ASSERT_TRUE(RunUntil([this] { return IsAt("SecondRing"); }, 30, fly));
    EXPECT_FALSE(EnvPlayerPrefs::FinishedOfflineTutorial);
}

/// This happens if the jet hits the ground in the very tick in which it destroys its target.
TEST_F(TutorialTest, ACrashJustAsThePilotBeginsToSpeakLeadsBackToTheCheckpoint) {
    auto fly = [this] { Fly(Goal()); };
    // Waits for the Popup state, not for the step itself: the jet has to be destroyed while the
    // pilot's dialog is opening. The crash must win, so the lesson repeats from the checkpoint
    // instead of going on.
    ASSERT_TRUE(RunUntil([this] { return IsAt("FirstRingAnalogStick", TutorialStates::Popup); }, 60, fly));
    Lesson()->PlayerJetComponent().Get<InputComponent>()->AutoDestruct(DamageType::None);
    EXPECT_TRUE(RunUntil([this] { return Said().find("Once more!") != std::string::npos; }, 10));
    EXPECT_TRUE(RunUntil([this] { return IsAt("FirstRing"); }, 60, fly));
}

TEST_F(TutorialTest, PlayersWhoTurnAsideWhileLearningTheGunSoonReachTheTarget) {
    ASSERT_TRUE(RunUntil([this] { return IsAt("FirstRing"); }, 60, [this] { Fly(Goal()); }));
    for (const char* section : {"SecondRingLever", "TargetApproximation", "MachineGunTargets"}) {
        Lesson()->SkipToNextCheckpoint();
        ASSERT_TRUE(RunUntil([&] { return IsAt(section); }, 30, [this] { Agree(); })) << section;
    }
    // The point is fixed and very far away along x, so six seconds of flight don't come near it
    // and the jet keeps turning away from the target.
    const Vector3 aside = Lesson()->PlayerJetComponent().Owner().Position() + Vector3{80'000, 0, 0};
    RunUntil([] { return false; }, 6, [&] { Fly(aside); });
    // The target is almost as fast as the player, who would need two minutes to catch up.
    EXPECT_TRUE(RunUntil([this] { return StepName() == "MachineGunDialog"; }, 60, [this] { Fly(Goal()); }));
}

TEST_F(TutorialTest, ACrashSwitchesOffTheSightAndTheInstruments) {
    ASSERT_TRUE(RunUntil([this] { return IsAt("FirstRing"); }, 60, [this] { Fly(Goal()); }));
    for (const char* section : {"SecondRingLever", "TargetApproximation"}) {
        Lesson()->SkipToNextCheckpoint();
        ASSERT_TRUE(RunUntil([&] { return IsAt(section); }, 30, [this] { Agree(); })) << section;
    }
    const Engine::Component& jet = Lesson()->PlayerJetComponent();
    ASSERT_TRUE(RunUntil([&] { return jet.Get<TargetComponent>()->LockedIn(); }, 60, [this] { Fly(Goal()); }));
    // Starts after the target was locked. The sound of that lock is therefore not in the
    // recording, and one that appears must come from after the crash.
    Engine::AudioRecording sounds(*world);
    // The HUD is updated once more before the jet's next tick.
    const auto crash = Lesson()->Get<Clock>()->OnLateTick.Subscribe(
        [&](int) { jet.Get<InputComponent>()->AutoDestruct(DamageType::None); });
    Wait(1);
    EXPECT_FALSE(jet.Get<HealthComponent>()->IsAlive());
    EXPECT_THAT(sounds.TakeEvents(), testing::Not(testing::Contains(AudioEvents::TargetLocked)));
    const Engine::Entity& instruments = *world->FindFirst<GameplayView>()->Owner().Find("Canvas/Box/hud");
    EXPECT_EQ(instruments.Get<Engine::CanvasGroup>()->Alpha(), 0);
}

TEST_F(TutorialTest, SkippingTheLastPartAsAWreckEndsInTheAir) {
    auto fly = [this] { Fly(Goal()); };
    auto dive = [this] { Fly(Lesson()->PlayerJetComponent().Owner().Position() + Vector3{0, -1000, 300}); };
    // Relies on dive, which needs a lesson, and returns false if the jet survives for a minute.
    auto fail = [&] { return RunUntil([this] { return Lesson()->State() == TutorialStates::Idle; }, 60, dive); };
    // Crashes in each of the four parts and skips it as a wreck. After the last skip there is no
    // further part, so the lesson has to end by itself, with a living jet well above the ground.
    for (const char* part : {"FirstRing", "SecondRing", "TargetApproximation", "MachineGunTargets"}) {
        ASSERT_TRUE(RunUntil([&] { return IsAt(part); }, 60, fly)) << part;
        ASSERT_TRUE(fail());
        ASSERT_TRUE(RunUntil([this] { return SkipButton() != nullptr; }, 5));
        SkipButton()->Click();
    }
    Lesson()->SetSystemsPause(true);  // as while the pilot speaks
    ASSERT_TRUE(RunUntil([this] { return Lesson()->State() == TutorialStates::EndTutorial; }, 10));
    EXPECT_FALSE(Lesson()->Get<Clock>()->IsPaused());
    EXPECT_TRUE(Lesson()->PlayerJetComponent().Get<HealthComponent>()->IsAlive());
    EXPECT_GT(Lesson()->PlayerJetComponent().Owner().Position().y, 500);
}

/// The same player a little later, in the hangar and the first matches.
class IntroductionTest : public TutorialTest {
protected:
    // The base constructor has loaded the scene but has run no frame yet, so the preference is in
    // place before the game first ticks.
    IntroductionTest() { EnvPlayerPrefs::FinishedOfflineTutorial = true; }
    // Plays on until the player's cache lists the step as completed, for at most a minute. It taps
    // Space three times a second on the way, which closes dialogs. If the step is completed
    // already, it returns without running a frame.
    bool Ends(const char* step) {
        auto tap = [this] {
            Press(Key::Space, frame % 20 < 10);
            // The player keeps their name.
            if (auto* name = world->FindFirst<ChangeNameView>()) name->closeButton->Click();
        };
        auto ended = [&] {
            // Pressed from within the condition, because RunUntil skips its action when no flying
            // lesson runs. The controller may also be missing or not set up during loading, so
            // both are checked before its caches are used.
            tap();
            auto* onboarding = OnboardingController::Instance();
            return onboarding && onboarding->IsSetUp() && onboarding->Caches().player->HasCompletedOnboardingStep(step);
        };
        return RunUntil(ended, 60);
    }
    /// Chooses practice in the lobby. The lobby highlights the button for it, and nothing else until it was used.
    void ChoosePractice() {
        auto pointsAtMode = [this] {
            auto* lobby = world->FindFirst<LobbyView>();
            return lobby && IsHighlighted(*lobby->gameModeButton);
        };
        // The lobby has to be on its way already, since this doesn't open it. A failed ASSERT
        // leaves only this helper, and the test itself goes on.
        ASSERT_TRUE(RunUntil(pointsAtMode, 5));
        EXPECT_FALSE(world->FindFirst<LobbyView>()->startButton->button->CanInteract());
        world->FindFirst<LobbyView>()->gameModeButton->Click();
        auto canConfirm = [this] {
            auto* modes = world->FindFirst<GameModeSelectionView>();
            return modes && IsHighlighted(*modes->confirmButton);
        };
        ASSERT_TRUE(RunUntil(canConfirm, 5));
        world->FindFirst<GameModeSelectionView>()->confirmButton->Click();
        // Gives the lobby twelve frames to come back and to take in the chosen mode.
        RunUntil([] { return false; }, 0.2f);
    }
    /// Marks steps as completed.
    static void Count(std::initializer_list<const char*> steps) {
        // Writes to the player's cache without playing the steps. The controller must exist and be
        // set up, so tests call Ends first. Screens that are open already may not react, which is
        // why many tests open a new one afterwards.
        for (const char* step : steps) {
            OnboardingController::Instance()->Caches().player->AddOnboardingStepCompleted(step);
        }
    }
    // Replaces the current screen and returns the new view before a frame has run. What the
    // onboarding does to the hangar shows only after a wait.
    HangarView& OpenHangar() {
        OnboardingController& onboarding = *OnboardingController::Instance();
        onboarding.Wireframe().PresentViewController(onboarding.ViewFactory().CreateHangarViewController());
        return *world->FindFirst<HangarView>();
    }
    /// Returns true if the hangar still shows its battle button after the steps have begun.
    bool HangarLeadsToBattles() {
        const HangarView& view = OpenHangar();
        Wait(1);
        return view.battleButton->Owner().ActiveInHierarchy();
    }
    bool IsHighlighted(Engine::Button& button) {
        // Looks for inactive highlights too and then checks whether the one found is active. A
        // button without a highlight and one whose highlight is hidden both give false.
        auto* highlight = button.Owner().GetInChildren<ButtonHighlight>(true);
        return highlight && highlight->Owner().ActiveInHierarchy();
    }
};

/// The same on a server of friends. Its players count as having played their first battles from the beginning.
class IntroductionAmongFriendsTest : public IntroductionTest {
protected:
    // The server is a member, so it is running by the time this body asks for its port. The file
    // is written into the world's data folder before the first frame. With port 5000, for example,
    // it holds {"production": "localhost:5000"}.
    IntroductionAmongFriendsTest() {
        std::filesystem::create_directories(device / "settings");
        Engine::ReplaceFile(device / "settings/MetagameServers.json",
                            "{\"production\": \"localhost:" + std::to_string(server.Port()) + "\"}");
    }

    LocalServer server{{.content = Engine::FindContentFolder()}};
};

TEST_F(IntroductionAmongFriendsTest, HighlightsTheBoxesInsteadOfMissingBattles) {
    // No key is pressed here, so the first line is still on screen and its step must not be
    // completed yet.
    ASSERT_TRUE(RunUntil([this] { return !Said().empty(); }, 60));
    EXPECT_FALSE(OnboardingController::Instance()->Caches().player->HasCompletedOnboardingStep("IntroductionStep"));
    ASSERT_TRUE(Ends("IntroductionStep"));
    ASSERT_TRUE(RunUntil([this] { return world->FindFirst<ChangeNameView>() != nullptr; }, 5));
    Wait(1);
    EXPECT_EQ(Said(), "") << "the boxes are explained after the player has chosen a name";
    // Ends closes the question for the name by itself, which lets the lesson about the boxes
    // begin.
    ASSERT_TRUE(Ends("HighlightLootboxInstructionsStep"));
    auto& boxes = *world->FindFirst<HangarView>()->lootboxButton->Owner().GetInChildren<Engine::Button>(true);
    EXPECT_TRUE(RunUntil([&] { return IsHighlighted(boxes); }, 5));
}

TEST_F(IntroductionAmongFriendsTest, PlayersWithAPartyCanFightBeforeTheLessonsEnd) {
    ASSERT_TRUE(Ends("HighlightLootboxInstructionsStep"));
    Wait(1);
    const HangarView& hangar = *world->FindFirst<HangarView>();
    EXPECT_FALSE(hangar.battleButton->Owner().ActiveInHierarchy());
    MetagamePartyCache& party = *OnboardingController::Instance()->Caches().party;
    // A party code means that the player has company. The open hangar has to react to this change
    // by itself, within six frames. The empty code further down takes the player out of the party
    // again.
    party.UpdateParty("FRIEND", Party());
    Wait(0.1f);
    EXPECT_TRUE(hangar.battleButton->Owner().ActiveInHierarchy());
    EXPECT_TRUE(IsHighlighted(*hangar.lootboxButton->Owner().GetInChildren<Engine::Button>()));

    EXPECT_TRUE(HangarLeadsToBattles());
    Count({"HighlightLootboxStep", "HighlightUnlockTutorialLootboxStep"});
    EXPECT_TRUE(HangarLeadsToBattles()) << "the workshop is explained now";
    party.UpdateParty("", {});
    EXPECT_FALSE(HangarLeadsToBattles());
}

TEST_F(IntroductionAmongFriendsTest, ShowsTheLoadoutsBeforeTheFirstBattle) {
    ASSERT_TRUE(Ends("IntroductionStep"));
    OnboardingController& onboarding = *OnboardingController::Instance();
    onboarding.Wireframe().PresentViewController(onboarding.ViewFactory().CreateLobbyViewController());
    Wait(0.2f);
    // In the offline introduction the panel is hidden before the first battle, as
    // LeadsIntoTheFirstBattle checks. Here the players count as experienced, so it is shown.
    EXPECT_TRUE(world->FindFirst<LobbyView>()->loadoutsPanel->ActiveInHierarchy());
}

TEST_F(IntroductionAmongFriendsTest, HighlightsTheUpgradesTabOnlyIfAnotherTabIsOpen) {
    ASSERT_TRUE(Ends("IntroductionStep"));
    Count({"IntroduceWorkshopStep"});
    OnboardingController& onboarding = *OnboardingController::Instance();
    // The tab is chosen before the workshop is presented, so that the onboarding finds it open
    // from the start and not after a change of tabs.
    const auto highlightsUpgrades = [&](const char* openTab) {
        auto workshop = onboarding.ViewFactory().CreateWorkshopViewController();
        workshop->SetInitialTab(openTab);
        onboarding.Wireframe().PresentViewController(std::move(workshop));
        Wait(1);
        return IsHighlighted(*world->FindFirst<WorkshopView>()->upgradesTab);
    };
    EXPECT_TRUE(highlightsUpgrades(WorkshopView::TabAircrafts));
    EXPECT_FALSE(highlightsUpgrades(WorkshopView::TabUpgrades)) << "the popup of a jet rush leads there";
}

TEST_F(IntroductionAmongFriendsTest, SpeaksOfClansOnlyAfterTheFirstBox) {
    ASSERT_TRUE(Ends("HighlightLootboxInstructionsStep"));
    MetagamePlayerCache& player = *OnboardingController::Instance()->Caches().player;
    player.AddBattle(true);
    player.AddXP(10'000);  // enough to join a clan
    // Leaves the first box as the one thing that holds the clans back: battle, experience and
    // upgrade are all accounted for.
    Count({"HighlightClaimUpgradeStep"});
    OpenHangar();
    Wait(1);
    EXPECT_EQ(Said(), "") << "the lesson about the boxes hides the clan button";

    Count({"HighlightLootboxStep"});
    const HangarView& hangar = OpenHangar();
    EXPECT_TRUE(RunUntil([this] { return Said().find("a clan of your own") != std::string::npos; }, 5));
    EXPECT_TRUE(IsHighlighted(*hangar.squadronButton));
}

TEST_F(IntroductionTest, MessagesOnTheLoadingScreenGetTheKeysWhileSomebodySpeaks) {
    // True only if a dialog has the keys while nothing is loading. The controller is checked
    // first, since it may not exist during the start.
    const auto speaks = [] {
        auto* onboarding = OnboardingController::Instance();
        return onboarding && onboarding->IsSetUp() && !onboarding->Wireframe().IsLoading() &&
               ControllerInputManager::Instance()->CurrentActionMap() == ActionMap::Dialogue;
    };
    ASSERT_TRUE(RunUntil(speaks, 60));
    SceneWireframe& wireframe = OnboardingController::Instance()->Wireframe();
    // The loading view takes the keys from the dialog, although the dialog stays open underneath.
    // It is dismissed under the same name that it was presented with, and then the dialog must get
    // the keys back.
    wireframe.PresentLoadingView("reconnection");
    Wait(0.1f);
    EXPECT_EQ(ControllerInputManager::Instance()->CurrentActionMap(), ActionMap::Metagame);
    wireframe.DismissLoading("reconnection");
    Wait(0.1f);
    EXPECT_TRUE(speaks());
}

TEST_F(IntroductionTest, LeadsIntoTheFirstBattle) {
    // The player had closed the game while it asked for their name. It asks again.
    const auto asksForName = [this] {
        EnvPlayerPrefs::HasShownChangeName = true;
        Press(Key::Space, frame % 20 < 10);
        return world->FindFirst<ChangeNameView>() != nullptr;
    };
    ASSERT_TRUE(RunUntil(asksForName, 60));
    ASSERT_TRUE(Ends("ChangeNameStep"));
    auto* hangar = world->FindFirst<HangarView>();
    ASSERT_TRUE(hangar);
    Engine::Button& battle = *hangar->battleButton->button;
    ASSERT_TRUE(RunUntil([&] { return IsHighlighted(battle); }, 10));
    EXPECT_FALSE(hangar->storeButton->Owner().ActiveInHierarchy());

    // While the dialog about the highlighted button is open, a click on the button only closes the dialog.
    Wait(1);
    ASSERT_TRUE(world->FindFirst<DialogView>());
    // The first click closes the dialog, so the lobby is still missing at the start of the second
    // round. The second click opens the lobby, which ChoosePractice needs.
    for (int i = 0; i < 2; ++i) {
        EXPECT_FALSE(world->FindFirst<LobbyView>());
        Engine::InterfaceInput::Of(*world).Click(KeyNavigation::CenterOf(battle));
        Wait(1);
    }
    ChoosePractice();
    EXPECT_TRUE(OnboardingController::Instance()->Caches().player->HasCompletedOnboardingStep(
        "HighlightBattleInstructionsStep"));
    LobbyView& lobby = *world->FindFirst<LobbyView>();
    EXPECT_FALSE(lobby.loadoutsPanel->ActiveInHierarchy());
    ASSERT_TRUE(RunUntil([&] { return IsHighlighted(*lobby.startButton->button); }, 5));
    lobby.startButton->button->Click();
    EXPECT_TRUE(Ends("FirstBattleStep"));
    EXPECT_TRUE(Ends("HighlightBattleStep"));
    EXPECT_EQ(ClientData::Current().matchData.matchInfo.gamemode_key(), "skirmish");
    EXPECT_EQ(ClientData::Current().matchData.matchType, MatchType::Offline);

    // The countdown waits until all texts were shown.
    auto* timer = [this] {
        RunUntil([this] { return world->FindFirst<TimerView>() && !Said().empty(); }, 60);
        return world->FindFirst<TimerView>();
    }();
    ASSERT_TRUE(timer);
    EXPECT_THAT(Said(), testing::HasSubstr("two teams"));
    // Twenty seconds without a key: neither the text nor the countdown may move on by themselves.
    RunUntil([] { return false; }, 20);
    EXPECT_THAT(Said(), testing::HasSubstr("two teams"));

    // Only the ships that the text is about are highlighted.
    const auto speaksOfBattleships = [this] {
        Press(Key::Space, frame % 20 < 10);
        return Said().find("Battleships") != std::string::npos;
    };
    ASSERT_TRUE(RunUntil(speaksOfBattleships, 30));
    EXPECT_FALSE(timer->OnboardingSkirmishAirships->GetInChildren<ButtonHighlight>());
    EXPECT_TRUE(timer->OnboardingSkirmishBattleships->GetInChildren<ButtonHighlight>());
    EXPECT_TRUE(Ends("FirstSkirmishInstructionsStep"));
}

TEST_F(IntroductionTest, AsksForTheNameAgainIfAnotherScreenReplacedTheHangar) {
    ASSERT_TRUE(Ends("IntroductionStep"));
    const auto asksForName = [this] { return world->FindFirst<ChangeNameView>() != nullptr; };
    ASSERT_TRUE(RunUntil(asksForName, 5));
    OnboardingController& onboarding = *OnboardingController::Instance();
    // The question for the name is still open when the lobby takes the hangar's place. It counts
    // as unanswered, so it has to wait for the next visit to the hangar.
    onboarding.Wireframe().PresentViewController(onboarding.ViewFactory().CreateLobbyViewController());
    Wait(1);
    EXPECT_FALSE(asksForName());
    OpenHangar();
    EXPECT_TRUE(RunUntil(asksForName, 5));
}

TEST_F(IntroductionTest, SpeaksOfClansOnEachVisitAndHoldsBackTheDailyReward) {
    ASSERT_TRUE(Ends("IntroductionStep"));
    OnboardingController& onboarding = *OnboardingController::Instance();
    MetagamePlayerCache& player = *onboarding.Caches().player;
    onboarding.SkipOnboardingUntilCompletedStep();
    player.AddXP(10'000);
    player.AddBattle(true);
    EnvPlayerPrefs::SessionCount = 2;
    const auto openHangar = [&] {
        onboarding.Wireframe().PresentViewController(onboarding.ViewFactory().CreateHangarViewController());
    };
    // Taps while it watches, so the dialog about clans is closed during the wait. That way the
    // test can tell a reward that is held back from one that is merely behind a dialog.
    const auto opensReward = [&] {
        Press(Key::Space, frame % 20 < 10);
        return world->FindFirst<DailyLoginRewardView>() != nullptr;
    };
    // Nothing marks the clan step as completed between the visits, so the dialog must come up both
    // times. Within ten seconds it is closed, no reward follows, and the clan button stays
    // highlighted.
    for (int visit = 0; visit < 2; ++visit) {
        openHangar();
        ASSERT_TRUE(RunUntil([&] { return world->FindFirst<DialogView>() != nullptr; }, 10));
        EXPECT_FALSE(RunUntil(opensReward, 10));
        EXPECT_FALSE(world->FindFirst<DialogView>());
        EXPECT_TRUE(IsHighlighted(*world->FindFirst<HangarView>()->squadronButton));
        EXPECT_FALSE(world->FindFirst<HangarView>()->leaderboardButton->Owner().ActiveInHierarchy());
    }
    // With this step completed, nothing holds back the reward on the next visit.
    player.AddOnboardingStepCompleted("SquadronIntroductionStep");
    openHangar();
    ASSERT_TRUE(RunUntil(opensReward, 30));
    Tap(Key::Escape);
    Wait(1);
    EXPECT_EQ(record.timesReminded["DailyLoginRewardReminder"], 1) << "a restart of the game would repeat it";
}

TEST_F(IntroductionTest, SkipsTheQuestsIfThereAreNone) {
    ASSERT_TRUE(Ends("IntroductionStep"));
    OnboardingController& onboarding = *OnboardingController::Instance();
    // Waits for the first quests to arrive, so that the empty answer below replaces them and isn't
    // overwritten by them.
    ASSERT_TRUE(RunUntil([&] { return onboarding.Caches().quests->PlayerHasTutorialQuest(); }, 30));
    onboarding.Caches().player->AddOnboardingStepCompleted("HighlightSecondBattleStep");
    onboarding.Caches().quests->UpdateCache(protos::GetQuestsResponse());
    onboarding.Wireframe().PresentViewController(onboarding.ViewFactory().CreateHangarViewController());
    Wait(0.2f);
    for (const char* step : {"HighlightQuestsInstructionsStep", "HighlightQuestsStep"}) {
        EXPECT_TRUE(onboarding.Caches().player->HasCompletedOnboardingStep(step)) << step;
    }
}

TEST_F(IntroductionTest, ExplainsLoadoutsBeforeTheSecondBattleAndThenQuests) {
    ASSERT_TRUE(Ends("IntroductionStep"));
    OnboardingController& onboarding = *OnboardingController::Instance();
    const MetagameQuestsCache& quests = *onboarding.Caches().quests;
    ASSERT_TRUE(RunUntil([&] { return quests.PlayerHasTutorialQuest(); }, 30));
    // Everything up to the first upgrade counts as done, which leaves the lesson about loadouts as
    // the next one in the lobby.
    for (auto& step : {"HighlightBattleInstructionsStep", "HighlightBattleStep", "FirstBattleGameModeSelectionStep",
                       "FirstBattleStep", "HighlightLootboxInstructionsStep", "HighlightLootboxStep",
                       "HighlightWorkshopInstructionsStep", "HighlightWorkshopStep", "HighlightClaimUpgradeStep"}) {
        onboarding.Caches().player->AddOnboardingStepCompleted(step);
    }
    auto show = [&](auto screen) { onboarding.Wireframe().PresentViewController(std::move(screen)); };
    show(onboarding.ViewFactory().CreateLobbyViewController());
    ChoosePractice();
    LobbyView& lobby = *world->FindFirst<LobbyView>();
    // A mode has been chosen, but the start button stays locked until the loadouts were explained.
    EXPECT_FALSE(lobby.startButton->button->CanInteract());
    ASSERT_TRUE(Ends("EquipConsumablesBattleViewStep"));
    EXPECT_TRUE(lobby.loadoutsPanel->ActiveInHierarchy());
    ASSERT_TRUE(RunUntil([&] { return IsHighlighted(*lobby.startButton->button); }, 5));
    EXPECT_TRUE(lobby.startButton->button->CanInteract());

    // The player returns from the second battle.
    for (auto& step : {"SecondBattleStep", "HighlightSecondBattleInstructionsStep", "HighlightSecondBattleStep"}) {
        onboarding.Caches().player->AddOnboardingStepCompleted(step);
    }
    auto earned = [&] {
        return std::any_of(quests.Quests().begin(), quests.Quests().end(), [](auto& quest) {
            return quest.templateId == MetagameQuestsCache::TutorialQuestTemplateId && quest.IsComplete();
        });
    };
    EXPECT_TRUE(RunUntil(earned, 20));
    show(onboarding.ViewFactory().CreateHangarViewController());
    ASSERT_TRUE(Ends("HighlightQuestsInstructionsStep"));
    show(onboarding.ViewFactory().CreateQuestsViewController());
    auto* list = world->FindFirst<QuestsView>();
    // Stays null if the list doesn't contain the tutorial's quest, and the ASSERT below stops the
    // test before the button is used.
    Engine::Button* claim = nullptr;
    for (auto& item : list->QuestItems()) {
        if (item->TemplateId() == MetagameQuestsCache::TutorialQuestTemplateId) claim = item->questClaimButton.Get();
    }
    ASSERT_TRUE(claim);
    ASSERT_TRUE(RunUntil([&] { return IsHighlighted(*claim); }, 5));
    claim->Click();
    ASSERT_TRUE(Ends("HighlightQuestsStep"));
    show(onboarding.ViewFactory().CreateHangarViewController());
    EXPECT_TRUE(Ends("MetagameOnboardingCompletedStep"));
}

TEST_F(IntroductionTest, ContinuesWithTheFirstBoxAndTheWorkshop) {
    ASSERT_TRUE(Ends("IntroductionStep"));
    OnboardingController& onboarding = *OnboardingController::Instance();
    Count({"HighlightBattleInstructionsStep", "HighlightBattleStep", "FirstBattleStep"});
    auto& boxes = *OpenHangar().lootboxButton->Owner().GetInChildren<Engine::Button>();
    ASSERT_TRUE(Ends("HighlightLootboxInstructionsStep"));
    EXPECT_TRUE(RunUntil([&] { return IsHighlighted(boxes); }, 5));
    boxes.Click();
    auto bubbleIsShown = [this] {
        auto* inventory = world->FindFirst<LootboxInventoryView>();
        return inventory && inventory->LootboxOnboardingBubble->Owner().ActiveInHierarchy();
    };
    // The bubble comes with a delay: it must not be there within the first 0.9 seconds. The popup
    // is opened before the delay has passed, and the bubble has to wait until it is closed.
    EXPECT_FALSE(RunUntil(bubbleIsShown, 0.9f));
    // The bubble doesn't appear over the box's popup either.
    auto* slot = world->FindFirst<LootboxInventoryView>()->slots->Owner().GetInChildren<LootboxSlotView>();
    slot->button->Click();
    auto* popup = world->FindFirst<LootboxPopupView>();
    ASSERT_TRUE(popup);
    EXPECT_FALSE(RunUntil(bubbleIsShown, 1));
    EXPECT_TRUE(IsHighlighted(*popup->openNowButton));
    popup->closeButton->Click();
    EXPECT_TRUE(RunUntil(bubbleIsShown, 2));
    // The price of a box in the shop isn't highlighted.
    auto offer = onboarding.ViewFactory().CreateLootboxPopupViewController();
    offer->SetupPurchase(LootboxQuality::Bronze);
    // Fetched before the controller is moved into the wireframe, because offer is empty
    // afterwards.
    Engine::Button& price = *offer->View()->actionButton;
    onboarding.Wireframe().CurrentViewController()->PresentViewController(std::move(offer));
    Wait(0.2f);
    EXPECT_TRUE(price.CanInteract());
    EXPECT_FALSE(IsHighlighted(price));

    Count({"HighlightLootboxStep", "HighlightUnlockTutorialLootboxStep"});
    auto& workshop = *OpenHangar().workshopButton;
    ASSERT_TRUE(Ends("HighlightWorkshopInstructionsStep"));
    EXPECT_TRUE(RunUntil([&] { return IsHighlighted(workshop); }, 5));
    workshop.Click();
    EXPECT_TRUE(Ends("IntroduceWorkshopStep"));
    auto tabIsLit = [&] {
        auto* view = world->FindFirst<WorkshopView>();
        return view && IsHighlighted(*view->upgradesTab);
    };
    EXPECT_TRUE(RunUntil(tabIsLit, 5));
    // The highlight doesn't shine through a popup that a tab opens.
    auto& frame = *world->FindFirst<WorkshopView>()->upgradesTab->Owner().GetInChildren<ButtonHighlight>();
    EXPECT_TRUE(frame.Get<Engine::Canvas>()->OverridesSorting());
    // The popup is presented by the page within the workshop and not by the workshop itself. The
    // highlight must give up its own sorting for as long as the popup is open, and take it back
    // afterwards.
    ViewController& page = *onboarding.Wireframe().CurrentViewController()->AttachedViewControllers().front();
    page.PresentViewController(onboarding.ViewFactory().CreateGenericPopupViewController());
    EXPECT_FALSE(frame.Get<Engine::Canvas>()->OverridesSorting());
    page.DismissPresentedViewController();
    EXPECT_TRUE(frame.Get<Engine::Canvas>()->OverridesSorting());

    // Until the first upgrade, the hangar leads only to the workshop, unless the player can't pay for any.
    EXPECT_FALSE(HangarLeadsToBattles());
    onboarding.Caches().player->AddXP(10'000);  // enough to join a clan
    EXPECT_FALSE(HangarLeadsToBattles());
    EXPECT_FALSE(world->FindFirst<DialogView>());
    // Without money the player can't buy the upgrade, so the hangar must not insist on the
    // workshop any longer.
    onboarding.Caches().player->UpdatePlayerSoftCurrency(0);
    EXPECT_TRUE(HangarLeadsToBattles());
    world->FindFirst<HangarView>()->workshopButton->Click();

    world->FindFirst<WorkshopView>()->ChangeTab(WorkshopView::TabCustomization);
    ASSERT_TRUE(Ends("IntroduceDecalsStep"));
    Tab& paintJobs = *world->FindFirst<CustomizationView>()->paintJobsTab;
    EXPECT_TRUE(IsHighlighted(paintJobs));
    paintJobs.Click();
    EXPECT_TRUE(Ends("IntroducePaintJobsStep"));
    EXPECT_FALSE(IsHighlighted(paintJobs));
}

TEST_F(IntroductionTest, PlayersWhoseUpgradeHasToWaitCanStillFight) {
    ASSERT_TRUE(Ends("IntroductionStep"));
    Count({"ChangeNameStep", "HighlightBattleInstructionsStep", "HighlightBattleStep", "FirstBattleStep",
           "HighlightLootboxInstructionsStep", "HighlightLootboxStep", "HighlightWorkshopInstructionsStep"});
    const MetagameCacheCollection& caches = OnboardingController::Instance()->Caches();
    MetagameAircraft titan;
    titan.aircraftId = "titan";
    caches.aircrafts->AddOwnedAircraft(titan);
    EXPECT_FALSE(HangarLeadsToBattles()) << "the player can buy an upgrade";

    Count({"HighlightPurchaseUpgradeStep"});
    // The upgrade takes 3600 seconds. After 3590 are skipped, ten at most remain, which is short
    // enough to keep the player waiting for it. The delivery belongs to one aircraft, so choosing
    // the other one opens the way to battles.
    caches.pendingDeliveries->CreateDelivery("dart:wings:2", ItemType::AircraftUpgrade, 3600);
    EXPECT_TRUE(HangarLeadsToBattles()) << "it takes an hour";
    caches.pendingDeliveries->SkipTime("dart:wings:2", 3590);
    EXPECT_FALSE(HangarLeadsToBattles()) << "it is ready in a moment";
    ASSERT_TRUE(caches.aircrafts->SetSelectedAircraft("titan"));
    EXPECT_TRUE(HangarLeadsToBattles()) << "another aircraft is upgraded";
}

TEST_F(IntroductionTest, LeadsFromTheFirstUpgradeToTheSecondBattle) {
    ASSERT_TRUE(Ends("IntroductionStep"));
    Count({"ChangeNameStep", "HighlightBattleInstructionsStep", "HighlightBattleStep", "FirstBattleStep",
           "HighlightLootboxInstructionsStep", "HighlightLootboxStep", "HighlightWorkshopInstructionsStep",
           "HighlightWorkshopStep", "HighlightClaimUpgradeStep"});
    HangarView& hangar = OpenHangar();
    ASSERT_TRUE(RunUntil([this] { return !Said().empty(); }, 5));
    EXPECT_THAT(Said(), testing::HasSubstr("Try it in battle!"));
    EXPECT_FALSE(hangar.storeButton->Owner().ActiveInHierarchy());
    EXPECT_TRUE(Ends("HighlightSecondBattleInstructionsStep"));
    EXPECT_TRUE(RunUntil([&] { return IsHighlighted(*hangar.battleButton->button); }, 5));
}

TEST_F(IntroductionTest, LeavesTheWayToTheFirstBattleOpenAfterTheFirstBox) {
    ASSERT_TRUE(Ends("IntroductionStep"));
    Count({"ChangeNameStep", "HighlightBattleInstructionsStep", "HighlightUnlockTutorialLootboxStep",
           "HighlightWorkshopInstructionsStep"});
    const HangarView& hangar = OpenHangar();
    // Checked at once and again after a second, since the button could be hidden either when the
    // hangar opens or when the steps begin.
    EXPECT_TRUE(hangar.battleButton->Owner().ActiveInHierarchy());
    Wait(1);
    EXPECT_TRUE(hangar.battleButton->Owner().ActiveInHierarchy());
}

TEST_F(IntroductionTest, PlayersWhoUpgradeFirstCanStartTheirFirstBattle) {
    ASSERT_TRUE(Ends("IntroductionStep"));
    Count({"HighlightClaimUpgradeStep"});
    OnboardingController& onboarding = *OnboardingController::Instance();
    onboarding.Wireframe().PresentViewController(onboarding.ViewFactory().CreateLobbyViewController());
    ChoosePractice();
    Engine::Button& start = *world->FindFirst<LobbyView>()->startButton->button;
    ASSERT_TRUE(RunUntil([&] { return start.CanInteract(); }, 5));
    start.Click();
    // The click has to count as the first battle even though the upgrade came earlier. No frame
    // runs in between, so the step is marked by the click itself.
    EXPECT_TRUE(onboarding.Caches().player->HasCompletedOnboardingStep("FirstBattleStep"));
    EXPECT_FALSE(onboarding.Caches().player->HasCompletedOnboardingStep("SecondBattleStep"));
}

}  // namespace
