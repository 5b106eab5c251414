#include "engine/render/Quality.h"

#include "engine/world/World.h"

namespace Engine {
namespace {
WorldLocal<Quality> qualities;
}

Quality& Quality::Current() {
    return *qualities;
}

Quality& Quality::Of(World& world) {
    return qualities.Get(world);
}

Quality::Quality() {
    for (const char* context : {"Game", "Hangar", "HangarOutdoors"}) {
        std::string name = context;
        Level low{name + " Low", 1, 1, false, 0, 0, false, false, 30};
        Level medium{name + " Medium", 1, 0, false, 1024, 150, true, true, 60};
        Level high{name + " High"};
        if (name == "Hangar") {
            // Rooms are small, so their shadows are finer, and even the lowest level has some.
            low.shadowSize = 1024;
            medium.softShadows = high.softShadows = true;
            low.shadowDistance = medium.shadowDistance = high.shadowDistance = 40;
        }
        for (auto& level : {low, medium, high}) levels.push_back(level);
    }
}

void Quality::SpareProcessors() {
    for (Level& level : levels) {
        // Without a graphics card, smooth edges make "Medium" a third slower.
        if (!level.name.ends_with("High")) level.smoothEdges = false;
        // Players hardly notice the rest while flying over a large landscape. They would in the hangar, where nothing
        // moves.
        if (level.name != "Game Low" && level.name != "Game Medium") continue;
        level.renderScale = 0.72f;
        level.bloom = false;
        level.shadowSize = 0;  // land and sea keep their precomputed shadows
    }
    SetLevel(index);
}

void Quality::SetLevel(int value) {
    index = Clamp(value, 0, int(levels.size()) - 1);
    renderScale = Now().renderScale;
}

void Quality::SetRenderScale(float value) {
    renderScale = Clamp(value, 0.1f, 2.0f);
}

}  // namespace Engine
