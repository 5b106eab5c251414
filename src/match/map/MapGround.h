#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/physics/StaticShapes.h"
#include "engine/world/Entity.h"

namespace Stratolance::Match {

/// What jets can run into or hide in on a map. All matches of this process on a map share one.
struct MapShape {
    std::shared_ptr<const Engine::HeightField> ground;
    std::shared_ptr<const Engine::CollisionMesh> stones;
    std::shared_ptr<const std::vector<uint8_t>> clouds;
    Engine::Bounds cloudBounds;
    std::array<int, 3> cloudSize;

    /// By the map's key. Takes a moment, unless a match is on it or it was the last one asked for. Any thread may call
    /// it.
    static std::shared_ptr<const MapShape> Of(const std::string& map);
};

/// The ground, rocks, sea and clouds of a map, for the match's rules; nothing to see. Each map's scene has one.
class MapGround : public Engine::Component {
public:
    void Describe(Engine::Fields& fields) override { fields("map", map); }
    void OnCreate() override;

private:
    std::string map;
    std::shared_ptr<const MapShape> shape;
};

}  // namespace Stratolance::Match
