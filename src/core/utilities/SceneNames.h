#pragma once

/// The scenes that the game loads by name.
namespace Stratolance::Scenes {

inline constexpr const char *HangarScene = "HangarScene", *MetagameScene = "MetagameScene", *MatchScene = "MatchScene",
                            *TutorialScene = "TutorialScene";

}  // namespace Stratolance::Scenes
