#pragma once

#include <string>
#include <vector>

namespace Engine {

class World;

/// The graphics quality of a world: a choice of levels, each of which sets several limits.
class Quality {
public:
    struct Level {
        std::string name;
        /// Size of the rendered image relative to the display, along each side.
        float renderScale = 1;
        /// Number of times that the size of textures from files is halved.
        int textureLimit = 0;
        bool anisotropicTextures = true;
        /// Side of the sun's shadow map, in pixels; 0 disables its shadows.
        int shadowSize = 2048;
        float shadowDistance = 250;
        bool bloom = true, smoothEdges = true;
        /// Frames per second that this level is designed for.
        int targetFrameRate = 60;
        /// Softens shadow edges, at the cost of twice as many reads of the shadow map.
        bool softShadows = false;
    };

    /// Returns the current world's quality. It has the levels Low, Medium and High for each of "Game", "Hangar" and
    /// "HangarOutdoors", and starts with "Game High".
    static Quality& Current();
    static Quality& Of(World& world);

    /// Makes levels faster on computers without a graphics card. Only the "High" levels keep smooth edges. "Game Low"
    /// and "Game Medium" also get a lower resolution, and lose bloom and shadows from the sun.
    void SpareProcessors();

    const std::vector<Level>& Levels() const { return levels; }
    int LevelIndex() const { return index; }
    const Level& Now() const { return levels[size_t(index)]; }
    /// Selects a level and its render scale. An index outside the range selects the nearest level.
    void SetLevel(int value);

    float RenderScale() const { return renderScale; }
    void SetRenderScale(float value);

    Quality();

private:
    std::vector<Level> levels;
    int index = 2;
    float renderScale = 1;
};

}  // namespace Engine
