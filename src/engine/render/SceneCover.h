#pragma once

namespace Engine {

/// Stops the cameras of the current world while something opaque, such as a loading screen, covers the scene. They draw
/// two more frames first, so that the scene's shaders are compiled before it is shown again. Pass false when the scene
/// becomes visible.
void CoverScene(bool covered);

}  // namespace Engine
