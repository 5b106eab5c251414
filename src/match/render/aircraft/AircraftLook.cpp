#include "match/render/aircraft/AircraftLook.h"

#include <map>

#include "engine/generate/KeptPictures.h"
#include "engine/render/PictureFile.h"
#include "engine/world/World.h"
#include "match/render/aircraft/AircraftCustomization.h"

namespace Stratolance::Match {

using Engine::Entity;

namespace {

constexpr int PaintSize = 1024;

struct Shapes {
    std::map<std::string, std::unique_ptr<AircraftShape>> byId;
};
const Engine::WorldLocal<Shapes> shapes;

LodJetParts ShowLevel(const std::vector<Engine::JetPart>& parts, const AircraftShape& shape, Entity& parent) {
    LodJetParts level;
    std::vector<Entity*> made;
    for (const Engine::JetPart& part : parts) {
        Entity& entity = Entity::Create("Part", part.parent < 0 ? &parent : made[size_t(part.parent)]);
        entity.SetLocalPosition(part.position);
        entity.SetLocalRotation(part.rotation);
        auto& renderer = entity.Add<Engine::MeshRenderer>();
        renderer.mesh = part.mesh;
        renderer.SetSharedMaterial(shape.skin);
        level.renderers.push_back(&renderer);
        if (part.kind != Engine::JetPart::Body) level.pieces.push_back({part.kind, &entity, part.rotation});
        made.push_back(&entity);
    }
    return level;
}

}  // namespace

AircraftShape::AircraftShape(const std::string& aircraftId)
    : recipe(Engine::JetRecipe::For(aircraftId)), model(recipe), skin(Engine::Material::Create("Lit")) {
    Engine::TextureOptions options;
    options.filter = Engine::TextureFilter::Trilinear;
    options.mipmaps = true;
    options.anisotropy = 4;
    const Engine::Picture paint =
        Engine::KeptPictures().Get("jet " + ToJsonText(recipe), [this] { return PaintJet(recipe, PaintSize); });
    skin->Set("_BaseMap", MakeTexture(paint, options));
    skin->Set("_Smoothness", 0.55f);
    skin->Set("_Metallic", 0.15f);
}

const AircraftShape& AircraftShape::Of(const std::string& aircraftId) {
    auto& shape = shapes->byId[aircraftId];
    if (!shape) shape = std::make_unique<AircraftShape>(aircraftId);
    return *shape;
}

const std::shared_ptr<Engine::Texture>& AircraftShape::DecalUvMap() const {
    if (!decalUvMap) decalUvMap = MakeTexture(PaintJetDecals(recipe, PaintSize));
    return decalUvMap;
}

Entity* LodJetParts::Find(Engine::JetPart::Kind kind) const {
    for (const RotatablePiece& one : pieces) {
        if (one.kind == kind) return one.piece.Get();
    }
    return nullptr;
}

std::vector<LodJetParts> ShowAircraft(const AircraftShape& shape, Entity& parent) {
    // Of the screen's height
    constexpr float Sizes[] = {0.2f, 0.06f, 0.002f};
    std::vector<LodJetParts> levels;
    std::vector<Engine::LodGroup::Level> groups;
    for (size_t i = 0; i < shape.model.levels.size(); ++i) {
        levels.push_back(ShowLevel(shape.model.levels[i], shape, parent));
        groups.push_back({Sizes[i], {levels[i].renderers.begin(), levels[i].renderers.end()}});
    }
    auto& group = parent.Add<Engine::LodGroup>();
    group.radius = shape.recipe.length / 2;
    group.SetLevels(std::move(groups));
    parent.Add<AircraftCustomization>().Initialize(shape, levels);
    return levels;
}

}  // namespace Stratolance::Match
