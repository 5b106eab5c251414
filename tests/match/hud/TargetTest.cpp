/*
 * Runs the player's HUD in a simulated match and checks its target markers, edge arrows, ship
 * health bars, lock ring, radar, full map and second camera. Tests place objects relative to the
 * player's jet, let frames run so that the HUD catches up, and then read the widgets back from the
 * HUD's hierarchy. Frames of length zero update the HUD without letting time pass, which keeps
 * positions and timers exactly as the test set them. Ticks are used where widgets need simulated
 * time to move or fade.
 */
#include "data/RemoteConfigCollection.h"
#include "data/match/GamemodesData.h"
#include "engine/render/Camera.h"
#include "engine/world/EntityLoader.h"
#include "match/control/ships/GameplayShipsController.h"
#include "match/hud/HudTest.h"
#include "match/hud/inset/PictureInPictureView.h"
#include "match/hud/radar/FullMapView.h"
#include "match/hud/radar/RadarEntity.h"

namespace Stratolance::Match {

using Engine::Vector3;

struct HudTargetTest : HudTest {
    GameplayView& hud = MakeHud();

    // Visibility is judged by the alpha of the widget's canvas, so a widget that is still in the
    // hierarchy but faded out completely doesn't count. The pointers belong to the HUD, and the
    // list is a snapshot that has to be taken again after further frames.
    template <class T>
    std::vector<T*> Shown() const {
        std::vector<T*> shown;
        for (T* widget : hud.Owner().GetAllInChildren<T>()) {
            if (widget->Canvas().Alpha() > 0) shown.push_back(widget);
        }
        return shown;
    }
    // The offset is in world axes and is applied once, to the jet's position at the time of the
    // call. Positive z is ahead of the player and negative x is to the left.
    JetSystemsController& AddMarked(Team team, Vector3 away) {
        JetSystemsController& other = AddJet(team, jet.Owner().Position() + away);
        auto& target = *other.Get<TargetableComponent>();
        // Both flags are set before the next frame, so a test can expect either a marker or an
        // arrow for this jet.
        target.showInfo = target.showDirection = true;
        return other;
    }
};

TEST_F(HudTargetTest, MarksVisibleTargetsAndPointsToOthers) {
    AddMarked(Team::TeamId2, {0, 0, 600});
    arena.Tick(4);
    EXPECT_EQ(Shown<AimFollowUI>().size(), 1u);
    EXPECT_EQ(Shown<AimOuterFollow>().size(), 0u);

    auto& behind = AddMarked(Team::TeamId2, {-300, 0, -600});
    arena.Tick(4);
    EXPECT_EQ(Shown<AimFollowUI>().size(), 1u);
    // This has to be an assertion that ends the test, because the next line reads the first
    // element.
    ASSERT_EQ(Shown<AimOuterFollow>().size(), 1u);
    EXPECT_LT(Shown<AimOuterFollow>()[0]->Owner().LocalPosition().x, 0) << "the target is to the left";

    // Only the component is disabled. The jet stays in the world, and its arrow still has to
    // vanish within one frame.
    behind.Get<TargetableComponent>()->SetEnabled(false);
    arena.Tick();
    EXPECT_EQ(Shown<AimOuterFollow>().size(), 0u);
}

TEST_F(HudTargetTest, ShipsShowTheHealthOfTheirParts) {
    auto& ships = *Engine::MakeFromTemplate("match/Ships").Get<GameplayShipsController>();
    auto& paths = *Engine::MakeFromTemplate("environments/archipelago/ShipPaths").Get<ShipPathsSystem>();
    const Gamemode& mode = arena.configs.GamemodesData().GetGamemode("skirmish");
    ships.Initialize({.gamemodeKey = "skirmish", .gamemode = mode, .paths = paths, .partMaxHealth = 100});
    Ship& ship = *ships.ActiveShips()[0];
    // Otherwise the ship would follow its path and leave the distance that the test chooses.
    ship.Get<FollowPath>()->SetEnabled(false);
    auto move = [&](float away) {
        ship.Owner().SetPosition(jet.Owner().Position() + Vector3{0, 0, away});
        arena.Tick(20);
    };
    move(1000);
    const AimFollowShipUI* mark = nullptr;
    // Other ships can have markers too. This ship is straight ahead without any sideways offset,
    // so its marker is the one exactly at the horizontal centre, x = 960.
    for (auto* shown : Shown<AimFollowShipUI>()) {
        if (shown->Owner().Position().x == 960) mark = shown;
    }
    ASSERT_TRUE(mark);
    std::vector<const Engine::Image*> bars;
    for (auto* image : PartOf(mark->Owner(), "hpBarFillImage").GetAllInChildren<Engine::Image>()) bars.push_back(image);
    // Each living part has its own fill image. The checks below also rely on the images having the
    // same order as the ship's parts.
    ASSERT_EQ(bars.size(), size_t(ship.AlivePartCount()));
    EXPECT_GT(bars[0]->GetRect().Width() * bars[0]->GetRect().Height(), 50);
    const HealthComponent& part = *ship.ShipParts()[1]->healthComponent;
    // Half of the maximum health is taken from the second part only, so its bar has to drop to 0.5
    // while the first one stays at 1.
    ship.ShipParts()[1]->healthComponent->Damage(nullptr, part.maxHealth / 2);
    arena.Tick(20);
    EXPECT_EQ(bars[0]->FillAmount(), 1);
    EXPECT_NEAR(bars[1]->FillAmount(), 0.5f, 0.01f);
    EXPECT_EQ(Written(*mark, "distanceToPlayer"), "1000 m");

    move(8000);
    // The alpha is checked after each single frame, so a marker that flickers or fades for a
    // moment is noticed as well.
    for (int i = 0; i < 20; ++i) {
        arena.Tick();
        EXPECT_EQ(mark->Canvas().Alpha(), 1) << "the marker itself stays visible";
    }
    EXPECT_EQ(Part<Engine::CanvasGroup>(*mark, "dynamicInfoCanvasGroup").Alpha(), 0);
}

TEST_F(HudTargetTest, ArrowsAvoidTheWeaponButtons) {
    auto& behind = AddMarked(Team::TeamId2, {0, 0, -600});
    const auto& button = Engine::RectTransform::Of(hud.FlareButton().Owner());
    // The target moves along an arc behind the player, from straight below at -90 degrees to the
    // right at 0 degrees, in 31 steps.
    for (int degrees = -90; degrees <= 0; degrees += 3) {
        const float angle = float(degrees) * Engine::DegreesToRadians;
        behind.Owner().SetPosition(jet.Owner().Position() +
                                   Vector3{std::cos(angle) * 3000, std::sin(angle) * 3000, -300});
        arena.world.RunFrame(0);
        ASSERT_EQ(Shown<AimOuterFollow>().size(), 1u) << degrees;
        const Vector3 arrow = Shown<AimOuterFollow>()[0]->Owner().Position();
        // Samples a column 40 to the right of the arrow's position, from 25 above it (below = -25)
        // to 70 below it. None of these points may lie on the button.
        for (float below : {-25.0f, 0.0f, 25.0f, 50.0f, 70.0f}) {
            EXPECT_FALSE(button.Contains({arrow.x + 40, arrow.y - below})) << degrees << ", " << below << " below";
        }
    }
}

TEST_F(HudTargetTest, DistancesNeverCoverThePlayersSpeed) {
    auto& enemy = AddMarked(Team::TeamId2, {0, 0, 600});
    // The corners are read once, before the loop. Corner 0 has the smallest x and y, corner 2 the
    // largest.
    const auto speed = Engine::RectTransform::Of(PartOf(hud.TargetScreen().Owner(), "speedLabel")).WorldCorners();
    // Both counts must end above 0. Otherwise the test would also pass if the distance was hidden
    // all the time or never came near the label.
    int shown = 0, hidden = 0;
    for (float height = -100; height <= 200; height += 10) {
        enemy.Owner().SetPosition(jet.Owner().Position() + Vector3{-260, height, 600});
        arena.Tick(2);
        AimFollowUI& marker = *Shown<AimFollowUI>().at(0);
        const auto& distance = Part<Engine::Text>(marker, "distanceToPlayer");
        ++(distance.Enabled() ? shown : hidden);
        const Vector3 place = distance.Owner().Position();
        const bool across = place.x > speed[0].x && place.x < speed[2].x;
        const bool inLine = place.y > speed[0].y && place.y < speed[2].y;
        EXPECT_FALSE(across && inLine && distance.Enabled()) << height;
    }
    EXPECT_GT(shown, 0);
    EXPECT_GT(hidden, 0);
}

TEST_F(HudTargetTest, EveryTargetInViewHasAMarker) {
    auto& enemy = AddMarked(Team::TeamId2, {0, 0, 600});
    const auto shareOf = [&] { return camera.WorldToViewport(enemy.Owner().Position()); };
    int covered = 0;
    for (float height = 0; height <= 300; height += 10) {
        enemy.Owner().SetPosition(jet.Owner().Position() + Vector3{0, height, 600});
        arena.Tick(2);
        // The marker stays until the target is a tenth of the screen's height beyond the upper
        // edge, where the edge itself is at 1.
        const bool inView = shareOf().y < 1.1f;
        EXPECT_EQ(Shown<AimFollowUI>().size(), inView ? 1u : 0u) << height;
        covered += shareOf().y > 0.9f && inView;
    }
    EXPECT_GT(covered, 0) << "also below the score and the compass";

    // Slightly beyond the edge, there is an arrow, too.
    float aside = 0;
    // No frame runs in this loop. The viewport position is computed from the enemy's current
    // position, so moving it by 5 at a time is enough to find the place just past 1.04.
    while (shareOf().x < 1.04f) {
        enemy.Owner().SetPosition(jet.Owner().Position() + Vector3{aside += 5, 0, 600});
    }
    arena.Tick(2);
    EXPECT_EQ(Shown<AimFollowUI>().size(), 1u);
    EXPECT_EQ(Shown<AimOuterFollow>().size(), 1u);
}

// Both targets are in the same direction, so their markers fall on the same spot. The reticle of
// each one must still be visible.
TEST_F(HudTargetTest, DistantTargetsBehindEachOtherHaveAMarkerEach) {
    AddMarked(Team::TeamId2, {0, 0, 1600});
    AddMarked(Team::TeamId2, {0, 0, 1700});
    arena.Tick(10);
    const auto markers = Shown<AimFollowUI>();
    ASSERT_EQ(markers.size(), 2u);
    for (const AimFollowUI* marker : markers) EXPECT_GT(Part<Engine::Image>(*marker, "reticleImage").Alpha(), 0);
}

TEST_F(HudTargetTest, ReportsALockOnce) {
    auto& enemy = AddMarked(Team::TeamId2, {0, 0, 600});
    auto& aim = *jet.Get<TargetComponent>();
    int locks = 0, losses = 0;
    auto locked = aim.Locked.Subscribe([&](TargetableComponent*) { ++locks; });
    auto lost = aim.LockLost.Subscribe([&] { ++losses; });
    aim.SetCurrentTarget(enemy.Get<TargetableComponent>());
    aim.timeToLock = 2;
    // Sets the locking time by hand. The frame has no length, so nothing is added to it.
    auto frame = [&](float held) {
        aim.timeLocking = held;
        arena.world.RunFrame(0);
    };
    frame(0.5f);
    EXPECT_FALSE(aim.LockedIn());
    Engine::Entity& ring = PartOf(hud.TargetScreen().Owner(), "aimCharge");
    // Held for 0.5 of 2 seconds, the ring has made a quarter turn: 360 - 90 = 270 degrees.
    EXPECT_NEAR(ring.LocalRotation().EulerAngles().z, 270, 0.1f);
    frame(2);
    // The time is past the limit in a second frame, too, but the lock may be reported only in the
    // first one.
    frame(2.1f);
    EXPECT_TRUE(aim.LockedIn());
    EXPECT_EQ(locks, 1);
    aim.SetCurrentTarget(nullptr);
    frame(0);
    EXPECT_EQ(losses, 1);
}

TEST_F(HudTargetTest, TheRadarKeepsFarObjectsAtItsEdge) {
    auto add = [&](Vector3 away, bool showOutOfRange) -> RadarEntity& {
        Engine::Entity& entity = Engine::Entity::Create("Object");
        entity.SetPosition(jet.Owner().Position() + away);
        auto& team = entity.Add<TeamComponent>();
        team.team = Team::TeamId2;
        auto& shown = entity.Add<RadarEntity>();
        shown.showOutOfRange = showOutOfRange;
        return shown;
    };
    RadarEntity& near = add({100, 0, 0}, false);
    arena.Tick();
    auto pins = [&] { return hud.RadarSystem().Owner().GetAllInChildren<RadarPin>(); };
    ASSERT_EQ(pins().size(), 1u);
    add({20'000, 0, 0}, true).follow = false;
    // Gives the pins enough time to reach their places.
    arena.Tick(200);
    const Engine::Vector3 middle = Part<RadarMap>(hud.RadarSystem(), "map").Owner().Position();
    const float radius = Part<RadarMap>(hud.RadarSystem(), "map").GetRect().Width() / 2;
    ASSERT_EQ(pins().size(), 2u);
    // The distant object is 20 km away, yet its pin has to stay within the map's radius, with a
    // tolerance of 1.
    for (RadarPin* pin : pins()) EXPECT_LT(Distance(pin->Owner().Position(), middle), radius + 1);
    near.SetEnabled(false);
    // No frame runs in between, so disabling the component has to remove its pin immediately.
    EXPECT_EQ(pins().size(), 1u);
}

TEST_F(HudTargetTest, ATapOnTheRadarOpensTheMapAndATapOnTheMapClosesIt) {
    FullMapViewController fullMap;
    fullMap.View()->Owner().SetActive(true);
    fullMap.Setup(*jet.Get<TeamComponent>(), camera, RadarType::FullMap, "MapTexture_archipelago_skirmish");
    // The HUD only reports the tap, and this subscription opens the map. It isn't involved in
    // closing, which starts from a tap on the full map's own radar.
    const auto toggling = hud.OnRadarClicked.Subscribe([&] { fullMap.ToggleView(); });
    const auto tap = [&](const Engine::Component& radar, const char* part, float aside) {
        const Vector3 place = PartOf(radar.Owner(), part).Position();
        Engine::InterfaceInput::Current().Click({place.x + aside, place.y + aside});
        for (int i = 0; i < 10; ++i) arena.world.RunFrame(0.1);  // a second tap at once would count as accidental
        return fullMap.IsPresented();
    };
    const auto& map = Part<RadarSystem>(*fullMap.View(), "radarSystem");
    // Taps beside the centre of the map and directly on the player's pivot, because both places
    // have to react. Each round ends with the map closed, as the next one expects.
    for (const auto& [part, aside] : {std::pair("map", 80.0f), std::pair("playerPivot", 0.0f)}) {
        EXPECT_TRUE(tap(hud.RadarSystem(), part, aside)) << part;
        EXPECT_FALSE(tap(map, part, aside)) << part;
    }
}

/// The picture is also drawn immediately for a new target, because it would otherwise still show the previous one.
TEST_F(HudTargetTest, TheSecondPictureIsDrawnInEveryOtherFrame) {
    const Engine::Json description = {
        {"name", "Second camera"},
        {"components",
         {{{"type", "Camera"}, {"enabled", false}}, {{"type", "PictureInPictureCameraComponent"}, {"camera", ""}}}}};
    Engine::Entity& entity = Engine::MakeEntity(description, arena.world.GetScenes().Active(), nullptr, "test");
    auto& second = *entity.Get<PictureInPictureCameraComponent>();
    // Records three frames as text, with an x for each frame in which the camera draws.
    const auto drawn = [&] {
        std::string frames;
        for (int i = 0; i < 3; ++i) {
            arena.world.RunFrame(0);
            frames += second.Camera()->drawsAlone ? 'x' : '-';
        }
        return frames;
    };
    for (int target = 0; target < 2; ++target) {
        // Moves the camera away first, so that the check below shows that setting the anchor
        // places it at once, before any frame.
        entity.SetPosition({0, 0, -100});
        second.SetAnchor(&jet.Owner());
        EXPECT_EQ(entity.Position(), jet.Owner().Position());
        EXPECT_EQ(drawn(), "x-x");
        arena.world.RunFrame(0);
    }
}

}  // namespace Stratolance::Match
