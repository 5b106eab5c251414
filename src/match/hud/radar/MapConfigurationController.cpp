/*
 * Sets up a radar preview once, then keeps a camera above the map in line with the configured
 * centre and size.
 */
#include "match/hud/radar/MapConfigurationController.h"

#include "engine/render/Camera.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<MapConfigurationController> registered;

void MapConfigurationController::Describe(Engine::Fields& fields) {
    fields("radarSystem", radarSystem)("mapRenderCamera", mapRenderCamera)("playerCamera", playerCamera);
    fields("offset", offset)("cameraSize", cameraSize);
}

void MapConfigurationController::OnCreate() {
    // The radar's Setup takes a TeamComponent, so one is added here with a fixed team.
    TeamComponent& team = Owner().Add<TeamComponent>();
    team.team = Team::TeamId1;
    radarSystem->Setup(team, *playerCamera, RadarType::DynamicOrientation, "MatchMap", false, 0);
}

void MapConfigurationController::OnFrame() {
    constexpr float Height = 2000;
    // Applied every frame, so changes to offset and cameraSize take effect immediately.
    mapRenderCamera->Owner().SetPosition({offset.x, Height, offset.y});
    mapRenderCamera->orthographicSize = cameraSize;
}

}  // namespace Stratolance::Match
