#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/physics/StaticShapes.h"
#include "engine/world/Entity.h"

namespace Art {
class Terrain;
}

namespace Stratolance::Match {

/// What jets can run into or hide in on a map. Made once for all matches of this process.
struct MapShape {
    /// What the ground and all that stands on it is made from.
    std::shared_ptr<const Art::Terrain> terrain;
    std::shared_ptr<const Engine::HeightField> ground;
    std::shared_ptr<const Engine::CollisionMesh> stones;
    std::shared_ptr<const std::vector<uint8_t>> clouds;
    Engine::Bounds cloudBounds;
    std::array<int, 3> cloudSize;

    /// By the map's key; takes a moment the first time. Any thread may call it.
    static const MapShape& Of(const std::string& map);
};

/// The ground, rocks, sea and clouds of a map, for the match's rules; nothing to see. Each map's scene has one.
class MapGround : public Engine::Component {
public:
    void Describe(Engine::Fields& fields) override { fields("map", map); }
    void OnCreate() override;

private:
    std::string map;
};

}  // namespace Stratolance::Match
