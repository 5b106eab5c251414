/*
 * Checks how ships look, move and sound, using the real controller in a small test world. Start
 * builds the controller from its template, and the tests then reach the ships through it, so
 * `ships` is null until Start has run. Time passes in ticks or in single frames, and damage brings
 * ships into later states. The results are read back as screenshots, positions, particle counts or
 * recorded audio calls.
 */
#include <gmock/gmock.h>

#include "core/audio/AudioManager.h"
#include "data/match/GamemodesData.h"
#include "engine/audio/AudioRecording.h"
#include "engine/render/GraphicsDevice.h"
#include "match/control/ships/show/FinishLineVFX.h"
#include "match/control/ships/show/ShipAudioSystem.h"
#include "match/control/ships/show/ShipVisuals.h"
#include "match/jets/Arena.h"
#include "match/jets/player/Cameras.h"
#include "match/jets/player/SmoothMotion.h"
#include "showroom/Island.h"

using namespace Stratolance;
using namespace Stratolance::Match;
using Engine::Vector3;

namespace {

struct ShipShowTest : testing::Test {
    Arena arena;
    GameplayShipsController* ships = nullptr;
    ShipPathsSystem& paths = *Engine::MakeFromTemplate("environments/archipelago/ShipPaths").Get<ShipPathsSystem>();

    void Start(const std::string& gamemode, std::vector<std::string> liveEvents = {}) {
        Engine::Entity& entity = Engine::MakeFromTemplate("match/Ships");
        entity.Add<ShipsShow>();
        ships = entity.Get<GameplayShipsController>();
        Gamemode mode;
        mode.matchDuration = 300;
        mode.numberOfShips = 3;
        mode.shipNumberOfParts = 6;
        mode.shipMaxHealthMultiplier = 1;
        ships->Initialize({.gamemodeKey = gamemode,
                           .gamemode = mode,
                           .paths = paths,
                           .partMaxHealth = 10,
                           .liveEvents = std::move(liveEvents)});
    }
    // One hit of 100 is far more than the part health of 10 set in Start, so it destroys a part.
    // Calls add up: after 2, a call with 6 hits the first two parts again. At most 6 parts exist.
    static void Destroy(Ship& ship, int parts) {
        for (int i = 0; i < parts; ++i) ship.ShipParts()[size_t(i)]->healthComponent->Damage(nullptr, 100);
    }
};

}  // namespace

/// To save the pictures, set SHIP_PICTURES to a folder.
TEST_F(ShipShowTest, IsVisible) {
    const char* folder = std::getenv("SHIP_PICTURES");
    // Without a folder this is a quick check of one intact ship per gamemode. With one, three
    // looks at three ships in three states give 27 pictures, 0.png to 26.png.
    const int width = folder ? 1280 : 320, height = folder ? 720 : 180;
    Engine::GraphicsDevice::OpenOffscreen(arena.world, width, height);
    auto island = IslandScene::Build({.groundPicture = folder ? 2048 : 64, .skySide = folder ? 512 : 16});
    int number = 0;
    auto look = [&](const std::string& gamemode, std::vector<std::string> liveEvents = {}) {
        Start(gamemode, std::move(liveEvents));
        for (int i = 0; i < (folder ? 3 : 1); ++i) {
            Ship& ship = *ships->ActiveShips()[size_t(i)];
            for (int destroyed : {0, 2, 6}) {
                if (destroyed > 0 && !folder) break;
                Destroy(ship, destroyed);
                for (int frame = 0; frame < (folder ? 30 : 1); ++frame) arena.world.RunFrame(1.0 / 60);
                island.camera->Owner().SetPosition(ship.Owner().TransformPoint({110, 50, 130}));
                island.camera->Owner().LookAt(ship.Owner().Position());
                arena.world.RunFrame(1.0 / 60);
                const Engine::Picture picture = Engine::TakeScreenshot();
                if (folder) {
                    SavePicture(picture, std::filesystem::path(folder) / (std::to_string(number++) + ".png"));
                }
                if (destroyed == 6) continue;
                // The next frame has length 0, so nothing moves and only the hidden visuals can
                // change the picture. The camera looks straight at the ship, which is why the
                // centre pixel is compared.
                ships->SetVisualsActive(false);
                arena.world.RunFrame(0);
                const Engine::Picture without = Engine::TakeScreenshot();
                ships->SetVisualsActive(true);
                EXPECT_NE(picture.At(width / 2, height / 2), without.At(width / 2, height / 2)) << ship.Name();
            }
        }
        ships->Owner().DestroyNow();
    };
    look("payload");
    look("skirmish");
    if (folder) look("skirmish", {"Ufo"});
}

TEST_F(ShipShowTest, MovesInEveryFrame) {
    Engine::Entity::Create("Motion").Add<SmoothMotion>();
    Start("payload");
    const Ship& ship = *ships->ActiveShips()[0];
    arena.Tick(80);
    // At 40 ticks a second, 3.6 of these frames fit into a tick. Visuals that moved only with the
    // ticks would stand still in some frames, and the least way would be 0.
    constexpr double Frame = 1.0 / 144;
    std::vector<float> ways;
    for (int i = 0; i < 100; ++i) {
        const Vector3 before = ship.Visuals()->Position();
        arena.world.RunFrame(Frame);
        ways.push_back(Distance(ship.Visuals()->Position(), before));
    }
    const auto [least, most] = std::ranges::minmax(ways);
    EXPECT_GT(least, 0);
    EXPECT_LT(most, least * 1.2f);
}

TEST_F(ShipShowTest, SunkConvoyPlanesReachTheSeaAndTheirFinishLineGoesOut) {
    Engine::GraphicsDevice::OpenOffscreen(arena.world, 64, 36);  // without one, there are no particles
    Engine::Entity::Create("Motion").Add<SmoothMotion>();
    Start("payload");
    arena.Tick(2);
    const auto lights = [&] {
        // Particles from earlier are cleared first, so a line counts as lit only if it has emitted
        // new ones during the 40 ticks. Each call therefore also moves the match on.
        for (auto* line : arena.world.FindAll<FinishLineVFX>()) {
            for (auto* light : line->Owner().GetAllInChildren<Engine::ParticleSystem>()) light->Clear();
        }
        arena.Tick(40);
        int lit = 0;
        for (auto* line : arena.world.FindAll<FinishLineVFX>()) {
            lit += line->Owner().GetInChildren<Engine::ParticleSystem>()->Count() > 0;
        }
        return lit;
    };
    EXPECT_EQ(lights(), 3);
    Ship& ship = *ships->ActiveShips()[0];
    ASSERT_GT(ship.Owner().Position().y, 100);
    Destroy(ship, 6);
    EXPECT_EQ(lights(), 2);
    // Together with the 40 ticks inside lights(), this is 310 ticks after the destruction.
    arena.Tick(7 * 40 - 10);
    EXPECT_LT(ship.Visuals()->Position().y, 0);
}

TEST_F(ShipShowTest, HasSounds) {
    Engine::Entity& camera = Engine::Entity::Create("Camera");
    camera.Add<MainCameraComponent>();
    camera.Add<Engine::AudioListener>();
    camera.SetPosition({0, 90000, 0});
    AudioManager::Initialize();
    Engine::AudioRecording recording(arena.world);
    auto heard = [&](Ship& ship) {
        std::string all;
        for (const std::string& call : recording.TakeCalls()) {
            // Skips the first six characters of the call and keeps the text up to the next space,
            // so the calls for one ship become a list of numbers, each followed by a space.
            if (call.ends_with(" on " + ship.Name())) all += call.substr(6, call.find(' ', 6) - 6) + " ";
        }
        return all;
    };
    Start("skirmish", {"Ufo"});
    // Taking the calls empties the recording. This also drops what the other ships played at the
    // start, so the next check hears only what the approaching camera causes.
    EXPECT_EQ(heard(*ships->ActiveShips()[1]), "2993361100 ");  // This is the battleship's sound.

    Ship& ufo = *ships->ActiveShips()[0];
    camera.SetPosition(ufo.Owner().Position() + Vector3{0, 900, 0});
    arena.Tick(2);
    EXPECT_EQ(heard(ufo), "3052992429 ");
    camera.SetPosition({0, 90000, 0});
    arena.Tick(2);
    EXPECT_EQ(heard(ufo), "2828953223 ");
    // No tick runs before the next check, so these calls come from the damage itself. One number
    // appears six times, as often as there are parts, with two others before the last.
    Destroy(ufo, 6);
    EXPECT_EQ(heard(ufo), "3411384412 3411384412 3411384412 3411384412 3411384412 386147050 3659076382 3411384412 ");
    arena.Tick(20);
    EXPECT_EQ(heard(ufo), "2828953223 2943623754 ");
}
