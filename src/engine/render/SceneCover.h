#pragma once

namespace Engine {

/// Says whether something opaque, such as a loading screen, hides the current world's scene, or soon will: until then
/// it is black. Cameras draw only two frames more, so that the scene's shaders are ready when it shows again.
void CoverScene(bool covered);

}  // namespace Engine
