/*
 * Plays the complete game for a test through events of a simulated gamepad. The constructor
 * creates a world with its own data folder, loads the start scene and connects the gamepad. Time
 * passes only in Run, so an event that was sent waits in the queue until the next frame.
 * StartMatch leads through hangar and lobby into the air; its fatal checks leave only the function
 * itself, so callers wrap it in ASSERT_NO_FATAL_FAILURE.
 */
#pragma once

#include <gmock/gmock.h>

#include "core/input/ControllerInputManager.h"
#include "core/preferences/EnvPlayerPrefs.h"
#include "data/RemoteConfigCollection.h"
#include "data/match/GamemodesData.h"
#include "engine/input/Input.h"
#include "engine/world/ProgramFolders.h"
#include "game/RunRecord.h"
#include "match/control/client/ClientData.h"
#include "match/control/client/MatchControllerClient.h"
#include "screens/hangar/HangarView.h"
#include "screens/lobby/LobbyViewController.h"
#include "support/TemporaryFolder.h"
#include "ui/framework/overlays/CrosshairView.h"

namespace Stratolance::Match {

/// Runs the whole game without a screen for a player with a gamepad. The test chooses how many frames a second has.
class GameInHand : public testing::Test {
protected:
    explicit GameInHand(int framesPerSecond = 30) : framesPerSecond(framesPerSecond) {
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

    template <class Event>
    void Send(Event event) {
        Engine::Input::Of(*world).Queue().Push(std::move(event));
    }
    void Hold(Engine::GamepadButton button, bool down) {
        Send(Engine::GamepadButtonChange{Id, button, down ? 1.0f : 0.0f});
    }
    void Tilt(Engine::Vector2 stick) { Send(Engine::GamepadStickMove{Id, Engine::GamepadStick::LeftStick, stick}); }
    void Tap(Engine::GamepadButton button) {
        Hold(button, true);
        // Press and release fall into different frames, so the game can notice both.
        Run(2);
        Hold(button, false);
        Run(2);
    }
    void Run(int frames) {
        for (int i = 0; i < frames; ++i) world->RunFrame(1.0 / framesPerSecond);
    }
    template <class Condition>
    bool RunUntil(Condition reached, float seconds, std::function<void()> act = {}) {
        // Turns seconds into frames: 5 seconds are 150 frames at 30 per second. The condition is
        // checked before `act` and before each frame, so nothing runs if it already holds, and
        // `act` may rely on it being unmet.
        for (int frames = int(seconds * float(framesPerSecond)); frames > 0 && !reached(); --frames) {
            if (act) act();
            Run(1);
        }
        return reached();
    }
    template <class View>
    View* Shown() {
        return world->FindFirst<View>();
    }
    /// Moves the cursor to the control and presses the gamepad's button.
    void Choose(Engine::Control& target) {
        const auto corners = target.GetRect().WorldCorners();
        // Two opposite corners give the center.
        const Engine::Vector3 goal = (corners[0] + corners[2]) / 2;
        const auto& cursor = *Shown<CrosshairView>();
        auto way = [&] { return Engine::Vector2{goal.x, goal.y} - cursor.Place(); };
        // The stick is fully tilted while the cursor is more than 200 units away and eases off
        // after that, to half at 100 units, so the cursor doesn't shoot past the target. Less than
        // 20 units counts as arrived.
        ASSERT_TRUE(
            RunUntil([&] { return Length(way()) < 20; }, 10, [&] { Tilt(way() / std::max(Length(way()), 200.0f)); }));
        // Without letting go of the stick, the cursor would drift on while the button is pressed.
        Tilt({});
        Run(2);
        Tap(Engine::GamepadButton::South);
    }
    static void PlayShortMatches() {
        GamemodesData& data = ClientData::Current().configs->GamemodesData();
        // Changes a copy and loads it as a whole. Needs the client's configs, so StartMatch waits
        // for them first.
        GamemodesConfig config = data.RemoteConfig();
        for (auto& [key, mode] : config.modes) mode.matchDuration = 60;
        data.Load(std::move(config));
    }
    MatchControllerClient* Fight() {
        auto* match = Shown<MatchControllerClient>();
        return match && match->Status() == MatchStatus::Ongoing ? match : nullptr;
    }
    // Only for use during an ongoing match, since Fight() returns null otherwise.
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

        // Skips the film before the match.
        Tap(Engine::GamepadButton::South);
        ASSERT_TRUE(RunUntil(Flies, 30));
    }
    // Recognizes flight by the active controls, so it is false while a film or a popup has taken
    // them over.
    static bool Flies() { return ControllerInputManager::Instance()->CurrentActionMap() == ActionMap::Gameplay; }

    // Every event has to carry the id with which the gamepad was added.
    static constexpr int Id = 7;
    const int framesPerSecond;
    const Support::TemporaryFolder device;
    RunRecord record;
    // Declared last, so it is destroyed first, while the record and the folder that it uses still
    // exist.
    std::optional<Engine::World> world;
};

}  // namespace Stratolance::Match
