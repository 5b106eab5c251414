#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/physics/StaticShapes.h"
#include "engine/world/Entity.h"

namespace Stratolance::Match {

/// The ground, rocks and clouds of a map, for collisions. All matches of this process on the same map share one.
struct MapShape {
    std::shared_ptr<const Engine::HeightField> ground;
    std::shared_ptr<const Engine::CollisionMesh> stones;
    std::shared_ptr<const std::vector<uint8_t>> clouds;
    Engine::Bounds cloudBounds;
    std::array<int, 3> cloudSize;

    /// Returns the shape of the map with this key. Takes a moment unless a match uses the map or it was the last one
    /// returned. Can be called from any thread.
    static std::shared_ptr<const MapShape> Of(const std::string& map);
};

/// Adds the invisible parts of a map that a match needs: colliders for ground, rocks and sea, and the clouds that hide
/// targets. The scene of each map has one.
class MapGround : public Engine::Component {
public:
    void Describe(Engine::Fields& fields) override { fields("map", map); }
    void OnCreate() override;

private:
    std::string map;
    std::shared_ptr<const MapShape> shape;
};

}  // namespace Stratolance::Match
