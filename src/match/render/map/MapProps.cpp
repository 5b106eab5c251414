#include "match/render/map/MapProps.h"

#include "engine/generate/MeshBuilder.h"
#include "engine/render/Camera.h"

namespace Stratolance::Match {

using Engine::PropKind, Engine::PropPlace, Engine::Vector3;

static const Engine::RegisterComponents<MapProps> registered;

static constexpr float SquareSide = 512;
/// They vanish so much farther away than they appear, so that those at the border do not come and go all the time.
static constexpr float VanishDistance = 400;

void MapProps::Show(const Engine::Terrain& terrain) {
    rock = terrain.Recipe().rock;
    material = Engine::Material::Create("Lit");
    material->Set("_Smoothness", 0.1f);
    material->Set("_BaseColor", Engine::Color{0.8f, 0.8f, 0.8f, 1});
    std::map<std::pair<int, int>, std::vector<PropPlace>> grid;
    for (const PropPlace& place : PlaceProps(terrain)) {
        // Seen from everywhere
        if (place.kind == PropKind::Arch) {
            MakeObject("Arch", {place});
        } else {
            grid[{int(std::floor(place.position.x / SquareSide)), int(std::floor(place.position.z / SquareSide))}]
                .push_back(place);
        }
    }
    for (auto& [cell, places] : grid) {
        const Vector3 middle{(float(cell.first) + 0.5f) * SquareSide, 0, (float(cell.second) + 0.5f) * SquareSide};
        squares.push_back({middle, std::move(places), {}});
    }
}

void MapProps::OnFrame() {
    const Engine::Camera* camera = Engine::Camera::Main();
    if (!camera) return;
    Vector3 eye = camera->Owner().Position();
    eye.y = 0;
    for (Square& square : squares) {
        const float distance = Engine::Distance(square.middle, eye);
        if (square.shown) {
            if (distance > appearDistance + VanishDistance) square.shown->Destroy();
        } else if (distance < appearDistance) {
            square.shown = &MakeObject("Props", square.places);
            // Later ones can wait for the next frame, so that none takes long.
            if (complete) return;
        }
    }
    complete = true;
}

const Engine::Mesh& MapProps::Shape(const PropPlace& place) {
    auto& shape = shapes[{place.kind, place.shape}];
    if (!shape) shape = MakeProp(place.kind, place.shape, rock);
    return *shape;
}

Engine::Entity& MapProps::MakeObject(const char* name, const std::vector<PropPlace>& places) {
    auto mesh = std::make_shared<Engine::Mesh>(name);
    size_t size = 0;
    for (const PropPlace& place : places) size += Shape(place).vertices.size();
    mesh->vertices.reserve(size);
    for (const PropPlace& place : places) {
        const auto turn = Engine::Quaternion::AngleAxis(place.heading, Vector3::Up);
        Append(*mesh, Shape(place), place.position, turn, place.size);
    }
    Engine::Entity& entity = Engine::Entity::Create(name, &Owner());
    auto& renderer = entity.Add<Engine::MeshRenderer>();
    renderer.mesh = std::move(mesh);
    renderer.SetSharedMaterial(material);
    return entity;
}

}  // namespace Stratolance::Match
