#pragma once

#include <memory>
#include <vector>

#include "art/Props.h"
#include "engine/render/Renderer.h"
#include "engine/world/Entity.h"
#include "match/render/terrain/HarroTerrainRenderer.h"

namespace Stratolance::Match {

/// The trees, rocks and arches of a map. Small props exist only near the camera, merged into one mesh per square of the
/// map.
class MapProps : public Engine::Component {
public:
    /// Places the props. They stand on the ground as land draws it, which is coarser in the distance. If land is null,
    /// they stand at the terrain's exact height.
    void Show(std::shared_ptr<const Art::Terrain> terrain, HarroTerrainRenderer* land);
    void OnFrame() override;

    /// Distance in metres at which small props appear.
    float Distance() const { return appearDistance; }
    void SetDistance(float value) { appearDistance = value; }

private:
    struct Square {
        Engine::Vector3 middle;
        /// Segment of the ground that contains the middle.
        Engine::Bounds segment;
        float highest = 0;
        std::vector<Art::PropPlace> places;
        Engine::Ref<Engine::MeshRenderer> shown;
        /// Level of detail of the ground for which the mesh was built, in quarters, because one level gradually blends
        /// into the next.
        int shownQuarters = 0;
        Art::PropView view = Art::PropView::Near;

        float DistanceTo(Engine::Vector3 eye) const;
    };

    const std::shared_ptr<Engine::Mesh>& Shape(const Art::PropPlace& place, Art::PropView view = Art::PropView::Near);
    /// Creates the sea stacks' meshes on several threads, since each has a shape of its own.
    void MakeSeaStacks(const std::vector<Art::PropPlace>& places);
    std::shared_ptr<Engine::Mesh> MakeMesh(const Square& square);
    void ShowLarge(const Art::PropPlace& place);
    /// Returns the current level of detail of the ground below the square, in quarters.
    int QuartersOf(const Square& square, Engine::Vector3 eye) const;
    /// Lowers distant squares into the ground, so that props grow out of it instead of popping up.
    void Sink(Square& square, float distance) const;
    /// Returns how much higher the ground is drawn at this level of detail than it really is.
    float Rise(Engine::Vector3 place, int lod) const;
    float RiseAtQuarters(Engine::Vector3 place, int quarters) const;

    std::shared_ptr<const Art::Terrain> terrain;
    Engine::Ref<HarroTerrainRenderer> land;
    std::vector<std::unique_ptr<Square>> squares;
    std::map<std::tuple<Art::PropKind, int, Art::PropView>, std::shared_ptr<Engine::Mesh>> shapes;
    std::shared_ptr<Engine::Material> material, stone;
    Engine::Color rock;
    bool complete = false;
    float appearDistance = 2600;
};

}  // namespace Stratolance::Match
