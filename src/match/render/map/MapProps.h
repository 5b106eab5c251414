#pragma once

#include <vector>

#include "engine/generate/Props.h"
#include "engine/render/Renderer.h"
#include "engine/world/Entity.h"

namespace Stratolance::Match {

/// The trees, rocks and arches of a map. The small ones exist only near the camera, those of one square as one object.
class MapProps : public Engine::Component {
public:
    void Show(const Engine::Terrain& terrain);
    void OnFrame() override;

    /// In metres: how near the small ones appear.
    float Distance() const { return appearDistance; }
    void SetDistance(float value) { appearDistance = value; }

private:
    struct Square {
        Engine::Vector3 middle;
        std::vector<Engine::PropPlace> places;
        Engine::Ref<Engine::Entity> shown;
    };

    const Engine::Mesh& Shape(const Engine::PropPlace& place);
    Engine::Entity& MakeObject(const char* name, const std::vector<Engine::PropPlace>& places);

    std::vector<Square> squares;
    std::map<std::pair<Engine::PropKind, int>, std::shared_ptr<Engine::Mesh>> shapes;
    std::shared_ptr<Engine::Material> material;
    Engine::Color rock;
    bool complete = false;
    float appearDistance = 2600;
};

}  // namespace Stratolance::Match
