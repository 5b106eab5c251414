#pragma once

#include <string>
#include <vector>

namespace Engine {

class World;

/// How much effort the pictures of a world are worth: one of several levels, each a set of limits.
class Quality {
public:
    struct Level {
        std::string name;
        /// Pixels drawn per pixel shown, along each side.
        float renderScale = 1;
        /// Times that textures from files are halved.
        int textureLimit = 0;
        bool anisotropicTextures = true;
        /// Side of the sun's shadow picture; 0 for none.
        int shadowSize = 2048;
        float shadowDistance = 250;
        bool bloom = true, smoothEdges = true;
        /// Frames per second that the level is meant for.
        int targetFrameRate = 60;
        /// Shadows with wider edges, which take twice as many looks into their picture.
        bool softShadows = false;
    };

    /// Of the current world. It begins with three levels for each of three contexts, and the best one of the first.
    static Quality& Current();
    static Quality& Of(World& world);

    /// For machines without a graphics card: leaves out what costs more there than it shows.
    void SpareProcessors();

    const std::vector<Level>& Levels() const { return levels; }
    int LevelIndex() const { return index; }
    const Level& Now() const { return levels[size_t(index)]; }
    /// Outside the range: the nearest. Takes over that level's render scale.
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
