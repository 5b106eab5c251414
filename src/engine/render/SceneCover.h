#pragma once

namespace Engine {

/// Hides the current world's scene, or shows it again. Call it while something opaque, such as a loading screen, covers
/// the scene. Cameras draw two more frames unseen, so that the scene's shaders are compiled before it is shown again,
/// and then stop to save time.
void CoverScene(bool covered);

}  // namespace Engine
