#pragma once

#include <memory>
#include <vector>

#include "engine/generate/Terrain.h"
#include "engine/render/Renderer.h"
#include "engine/world/Entity.h"

namespace Stratolance::Match {

/// The ground of a map in squares, each drawn finer the larger it looks. The finest shape of a square takes three
/// quarters of its memory, so it exists only near the camera.
class LandTiles : public Engine::Component {
public:
    void Show(std::shared_ptr<const Engine::Terrain> terrain, const std::shared_ptr<Engine::Material>& material);
    void OnFrame() override;

    /// In metres: where the coarsest shape begins. The finer ones end at shares of it.
    float LodEndDistance() const { return lodEndDistance; }
    void SetLodEndDistance(float value);

private:
    struct Tile {
        int column, row;
        Engine::Vector3 middle;
        Engine::LodGroup* group;
        /// Shows the next coarser shape until it is needed.
        Engine::MeshRenderer* finest;
        std::shared_ptr<const Engine::Mesh> coarser;
    };

    void ShowTile(int column, int row, const std::shared_ptr<Engine::Material>& material);

    std::shared_ptr<const Engine::Terrain> terrain;
    std::vector<Tile> tiles;
    float lodEndDistance = 5000;
};

}  // namespace Stratolance::Match
