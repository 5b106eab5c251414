/*
 * Gives each missile a mesh by its type's id, built on first use and then shared through a map
 * kept per world. Without a config the renderer's mesh stays unchanged.
 */
#include "match/jets/effects/MissileLook.h"

#include <map>

#include "art/MissileModel.h"
#include "data/match/MissileData.h"
#include "engine/world/World.h"
#include "match/jets/scene/BetweenTicks.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<MissileLook> registered;

namespace {
struct Bodies {
    std::map<std::string, std::shared_ptr<const Engine::Mesh>> byId;
};
const Engine::WorldLocal<Bodies> bodies;
}  // namespace

void MissileLook::OnEnable() {
    const Stratolance::Missile* config = Missile().config;
    if (!config) return;
    auto& body = bodies->byId[config->id];
    if (!body) body = Art::MakeMissile(config->id);
    Get<Engine::MeshRenderer>()->mesh = body;
}

void MissileLook::OnLateFrame() {
    // At speed 400 and 0.01 seconds behind, the model sits 4 units behind its parent.
    Owner().SetLocalPosition({0, 0, -SecondsBehind() * Missile().speed});
}

}  // namespace Stratolance::Match
