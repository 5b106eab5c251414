/*
 * Shapes bodies from stacked elliptical rings and puts finished meshes on entities. AddBody can be
 * called repeatedly on one builder before ShowPiece turns it into a visible piece.
 */
#include "screens/hangar/scene/Figure.h"

#include "engine/render/Renderer.h"

namespace Stratolance::Figure {

using Engine::Vector3;

void AddBody(Engine::MeshBuilder& mesh, uint32_t color, std::initializer_list<Cut> cuts, float x) {
    constexpr int Corners = 16;
    std::vector<std::vector<Vector3>> rings;
    for (const Cut& cut : cuts) {
        std::vector<Vector3>& ring = rings.emplace_back();
        for (int i = 0; i < Corners; ++i) {
            const float angle = 2 * Engine::Pi * float(i) / Corners;
            // Corner 0 is at the front, towards positive z, and corner 4 at x - halfWidth. All
            // rings start alike, so their corners line up.
            ring.push_back({x - std::sin(angle) * cut.halfWidth, cut.y, cut.z + std::cos(angle) * cut.halfDepth});
        }
    }
    mesh.SetColor(Engine::Color::Rgb(color));
    mesh.Loft(rings, true, true);
}

Engine::Entity& ShowPiece(const char* name, Engine::Entity& parent, Vector3 place, const Engine::MeshBuilder& mesh,
                          std::shared_ptr<Engine::Material> material) {
    Engine::Entity& piece = Engine::Entity::Create(name, &parent);
    // The mesh's origin lands here and is the point around which the piece turns.
    piece.SetLocalPosition(place);
    auto& renderer = piece.Add<Engine::MeshRenderer>();
    renderer.mesh = mesh.Finish(60);
    renderer.SetSharedMaterial(std::move(material));
    return piece;
}

}  // namespace Stratolance::Figure
