/*
 * Finds the Framework that belongs to the current world and keeps its root scene valid.
 */
#include "ui/framework/Framework.h"

#include <algorithm>

namespace Stratolance {
namespace {
const Engine::WorldLocal<Framework> frameworks;
}

Framework& Framework::Current() {
    return *frameworks;
}

Engine::Scene& Framework::RootScene() {
    Engine::Scenes& scenes = world.GetScenes();
    // Only compares addresses, because the stored pointer may dangle once its scene is unloaded.
    bool there = std::any_of(scenes.All().begin(), scenes.All().end(),
                             [&](const auto& scene) { return scene.get() == rootScene; });
    if (!there) rootScene = &scenes.Active();
    return *rootScene;
}

}  // namespace Stratolance
