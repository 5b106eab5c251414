#pragma once

#include "engine/world/World.h"

/// Names of the scenes that the game loads.
namespace Stratolance::Scenes {

inline constexpr const char *HangarScene = "HangarScene", *MetagameScene = "MetagameScene", *MatchScene = "MatchScene",
                            *TutorialScene = "TutorialScene";

inline bool IsHangarActive() {
    return Engine::World::Current().GetScenes().Active().Name() == HangarScene;
}

}  // namespace Stratolance::Scenes
