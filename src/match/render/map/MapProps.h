#pragma once

#include <memory>
#include <vector>

#include "art/Props.h"
#include "engine/render/Renderer.h"
#include "engine/world/Entity.h"
#include "match/render/terrain/HarroTerrainRenderer.h"

namespace Stratolance::Match {

/// The trees, rocks and arches of a map. The small ones exist only near the camera, those of one square as one object.
class MapProps : public Engine::Component {
public:
    /// On the land that shows the terrain; without one they stand where the terrain says.
    void Show(std::shared_ptr<const Art::Terrain> terrain, HarroTerrainRenderer* land);
    void OnFrame() override;
    void OnDestroy() override;

    /// In metres: how near the small ones appear.
    float Distance() const { return appearDistance; }
    void SetDistance(float value) { appearDistance = value; }

private:
    struct Square : TerrainObjectManager::IProceduralTerrainObject {
        Engine::Vector3 middle;
        float highest = 0;
        std::vector<Art::PropPlace> places;
        Engine::Ref<Engine::MeshRenderer> shown;
        /// Of the ground below, and the one that the shown ones stand on.
        int lod = 0, shownLod = 0;
        Art::PropView view = Art::PropView::Near;

        float DistanceTo(Engine::Vector3 eye) const;
        Engine::Vector3 Position() override { return middle; }
        void OnLodChanged(int value) override { lod = value; }
    };

    const std::shared_ptr<Engine::Mesh>& Shape(const Art::PropPlace& place, Art::PropView view = Art::PropView::Near);
    /// On several threads, as each has a shape of its own.
    void MakeSeaStacks(const std::vector<Art::PropPlace>& places);
    std::shared_ptr<Engine::Mesh> MakeMesh(const Square& square);
    void ShowLarge(const Art::PropPlace& place);
    /// Lets what comes into sight grow out of the ground, as it would pop up otherwise.
    void Sink(Square& square, float distance) const;
    /// How much higher the ground is where it is drawn coarsely.
    float Rise(Engine::Vector3 place, int lod) const;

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
