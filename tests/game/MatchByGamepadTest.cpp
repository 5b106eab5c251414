#include <gmock/gmock.h>
#include <unistd.h>

#include "core/preferences/EnvPlayerPrefs.h"
#include "data/RemoteConfigCollection.h"
#include "data/match/GamemodesData.h"
#include "engine/input/Input.h"
#include "engine/ui/text/Text.h"
#include "engine/world/ProgramFolders.h"
#include "game/RunRecord.h"
#include "match/control/client/ClientData.h"
#include "match/control/client/MatchControllerClient.h"
#include "match/hud/death/RespawnView.h"
#include "match/hud/radar/FullMapView.h"
#include "match/hud/results/MatchResultsView.h"
#include "match/hud/results/ScoreTableView.h"
#include "screens/hangar/HangarView.h"
#include "screens/lobby/LobbyViewController.h"
#include "screens/settings/SettingsViewController.h"
#include "support/SampleTexts.h"
#include "ui/framework/overlays/CrosshairView.h"
#include "ui/framework/popups/GenericPopupViewController.h"

using namespace Stratolance;
using namespace Stratolance::Match;
using Engine::GamepadButton;
using Engine::Vector2;
using Engine::Vector3;

namespace {

/// A player who has nothing in his hands but a gamepad, without a screen.
class MatchByGamepadTest : public testing::Test {
protected:
    MatchByGamepadTest() {
        std::filesystem::create_directories(device);
        Engine::WorldOptions options;
        options.content = Engine::FindContentFolder();
        options.data = device;
        options.waitsForAnswers = true;
        world.emplace(options);
        world->Time().SetWallClock(
            [this] { return Engine::DateTime(2026, 1, 1).AddSeconds(world->Time().UnscaledNow()); });
        RunRecord::Lend(*world, record);
        EnvPlayerPrefs::FinishedOfflineTutorial = true;
        world->GetScenes().Load("StartScene");
        Send(Engine::GamepadAdded{{.id = Id, .family = Engine::GamepadFamily::Xbox, .name = "Gamepad"}});
    }
    ~MatchByGamepadTest() override {
        world.reset();
        std::filesystem::remove_all(device);
    }

    template <class Event>
    void Send(Event event) {
        Engine::Input::Of(*world).Queue().Push(std::move(event));
    }
    void Hold(GamepadButton button, bool down) { Send(Engine::GamepadButtonChange{Id, button, down ? 1.0f : 0.0f}); }
    void Tilt(Vector2 stick) { Send(Engine::GamepadStickMove{Id, Engine::GamepadStick::LeftStick, stick}); }
    void Tap(GamepadButton button) {
        Hold(button, true);
        Run(2);
        Hold(button, false);
        Run(2);
    }
    void Run(int frames) {
        for (int i = 0; i < frames; ++i) world->RunFrame(1.0 / Rate);
    }
    template <class Condition>
    bool RunUntil(Condition reached, float seconds, std::function<void()> act = {}) {
        for (int frames = int(seconds * Rate); frames > 0 && !reached(); --frames) {
            if (act) act();
            Run(1);
        }
        return reached();
    }
    template <class View>
    View* Shown() {
        return world->FindFirst<View>();
    }
    /// Moves the cursor there and presses.
    void Choose(Engine::Control& target) {
        const auto corners = target.GetRect().WorldCorners();
        const Vector3 goal = (corners[0] + corners[2]) / 2;
        const auto& cursor = *Shown<CrosshairView>();
        auto way = [&] { return Vector2{goal.x, goal.y} - cursor.Place(); };
        ASSERT_TRUE(
            RunUntil([&] { return Length(way()) < 20; }, 10, [&] { Tilt(way() / std::max(Length(way()), 200.0f)); }));
        Tilt({});
        Run(2);
        Tap(GamepadButton::South);
    }
    static void PlayShortMatches() {
        GamemodesData& data = ClientData::Current().configs->GamemodesData();
        GamemodesConfig config = data.RemoteConfig();
        for (auto& [key, mode] : config.modes) mode.matchDuration = 60;
        data.Load(std::move(config));
    }
    MatchControllerClient* Fight() {
        auto* match = Shown<MatchControllerClient>();
        return match && match->Status() == MatchStatus::Ongoing ? match : nullptr;
    }
    HealthComponent& Health() { return *Fight()->PlayerJet().healthComponent; }

    void StartMatch() {
        ASSERT_TRUE(RunUntil([this] { return Shown<HangarView>(); }, 30));
        Run(60);
        Choose(*Shown<HangarView>()->battleButton->button);
        ASSERT_TRUE(RunUntil([this] { return Shown<LobbyView>(); }, 5));
        Run(30);
        Choose(*Shown<LobbyView>()->startButton->button);
        ASSERT_TRUE(RunUntil([] { return ClientData::Current().configs != nullptr; }, 60));
        PlayShortMatches();
        ASSERT_TRUE(RunUntil([this] { return Fight(); }, 60));

        // Past the film.
        Tap(GamepadButton::South);
        ASSERT_TRUE(RunUntil(Flies, 30));
    }
    static bool Flies() { return ControllerInputManager::Instance()->CurrentActionMap() == ActionMap::Gameplay; }

    static constexpr int Id = 7, Rate = 30;
    std::filesystem::path device =
        std::filesystem::temp_directory_path() / ("stratolance-gamepad-" + std::to_string(getpid()));
    RunRecord record;
    std::optional<Engine::World> world;
};

TEST_F(MatchByGamepadTest, PlaysFromTheHangarToTheHangar) {
    const Support::SampleTexts& samples = Support::SampleTexts::WatchFor(*world);
    ASSERT_NO_FATAL_FAILURE(StartMatch());

    // What the others have achieved, while the button is held
    auto scores = [this] { return Shown<ScorePlayerInfo>() != nullptr; };
    EXPECT_FALSE(scores());
    Hold(GamepadButton::Select, true);
    EXPECT_TRUE(RunUntil(scores, 1));
    Hold(GamepadButton::Select, false);
    EXPECT_TRUE(RunUntil([&] { return !scores(); }, 1));

    // The same button closes the map, asks whether he wants to go, and takes the question back
    auto map = [this] { return Shown<FullMapView>() && Shown<FullMapView>()->IsPresented(); };
    Tap(GamepadButton::North);
    EXPECT_TRUE(RunUntil(map, 1));
    Tap(GamepadButton::Start);
    EXPECT_TRUE(RunUntil([&] { return !map(); }, 1));
    EXPECT_FALSE(Shown<GenericPopupView>());
    for (GamepadButton close : {GamepadButton::Start, GamepadButton::East}) {
        Tap(GamepadButton::Start);
        Run(20);
        EXPECT_TRUE(Shown<GenericPopupView>());
        Tap(close);
        EXPECT_TRUE(RunUntil([&] { return !Shown<GenericPopupView>() && Flies(); }, 2));
    }

    // The settings and back
    Tap(GamepadButton::Start);
    Run(20);
    Tap(GamepadButton::West);
    ASSERT_TRUE(RunUntil([this] { return Shown<SettingsView>(); }, 3));
    Run(10);
    Tap(GamepadButton::East);
    EXPECT_TRUE(RunUntil([&] { return !Shown<SettingsView>() && Flies(); }, 3));

    // Into the ground, and out of the next hangar
    const int lives = Health().lives;
    auto dive = [this] {
        const bool down = Fight()->PlayerJet().Owner().Forward().y < -0.9f;
        Tilt({0, down ? 0.0f : 1.0f});
    };
    ASSERT_TRUE(RunUntil([this] { return !Health().IsAlive(); }, 60, dive));
    Tilt({});
    auto* respawn = Shown<RespawnView>();
    ASSERT_TRUE(respawn);
    EXPECT_TRUE(RunUntil([this] { return Health().IsAlive(); }, 30));
    EXPECT_EQ(Health().lives, lives - 1);
    EXPECT_TRUE(RunUntil(Flies, 2));

    // To the end, then through the results
    auto fly = [this] {
        const auto& jet = Fight()->PlayerJet().Owner();
        Tilt({0.2f, jet.Position().y < 900 ? -0.5f : 0.0f});
    };
    ASSERT_TRUE(RunUntil([this] { return !Fight(); }, 600, [&] { fly(); }));
    Tilt({});
    int frame = 0;
    EXPECT_TRUE(
        RunUntil([this] { return Shown<HangarView>(); }, 90, [&] { Hold(GamepadButton::South, ++frame % 30 < 3); }));
    EXPECT_TRUE(
        RunUntil([] { return ControllerInputManager::Instance()->CurrentActionMap() == ActionMap::Metagame; }, 5));
    EXPECT_THAT(samples.found, testing::IsEmpty());
}

/// Whatever he was asked just then.
TEST_F(MatchByGamepadTest, GoesHomeWhenTheConnectionIsLost) {
    ASSERT_NO_FATAL_FAILURE(StartMatch());
    Tap(GamepadButton::Start);
    Run(20);
    Fight()->OnDisconnected();
    Run(20);
    auto* popup = Shown<GenericPopupView>();
    ASSERT_TRUE(popup);
    std::string said;
    for (auto* text : popup->Owner().GetAllInChildren<Engine::Text>()) said += text->GetText();
    EXPECT_NE(said.find("CONNECTION LOST"), said.npos) << said;
    Tap(GamepadButton::South);
    EXPECT_TRUE(RunUntil([this] { return Shown<HangarView>(); }, 20));
}

}  // namespace
