#include "engine/render/Quality.h"

#include "engine/world/World.h"

namespace Engine {
namespace {
WorldLocal<Quality> qualities;
}

Quality& Quality::Current() {
    return *qualities;
}

Quality::Quality() {
    for (const char* context : {"Game", "Hangar", "HangarOutdoors"}) {
        std::string name = context;
        Level low{name + " Low", 0.7f, 1, false, 0, 0, false, false, 30};
        Level medium{name + " Medium", 0.9f, 0, false, 1024, 150, true, false, 60};
        Level high{name + " High"};
        // Wide land in motion hides what is left out, which the still hangar would show.
        if (name == "Game") medium.renderScale = 0.8f;
        if (name == "Hangar") {
            // Small rooms: finer shadows, and even the plainest level shows some.
            low.shadowSize = 1024;
            medium.softShadows = high.softShadows = true;
            low.shadowDistance = medium.shadowDistance = high.shadowDistance = 40;
        }
        for (auto& level : {low, medium, high}) levels.push_back(level);
    }
}

void Quality::SetLevel(int value) {
    index = Clamp(value, 0, int(levels.size()) - 1);
    renderScale = Now().renderScale;
}

void Quality::SetRenderScale(float value) {
    renderScale = Clamp(value, 0.1f, 2.0f);
}

}  // namespace Engine
