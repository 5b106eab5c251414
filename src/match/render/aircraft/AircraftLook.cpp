/*
 * Builds the shared look of an aircraft type and puts models of it into the world. A type's recipe
 * yields its geometry and two painted maps, which are baked together with the default decals into
 * one skin material. Of keeps the result by id, so that later calls reuse it until ForgetUnused
 * drops it. ShowAircraft turns the geometry into entities that wear the skin, groups them by level
 * of detail and hands them to an AircraftCustomization. PaintAhead prepares pictures under the
 * same keys that the constructor looks up later.
 */
#include "match/render/aircraft/AircraftLook.h"

#include <map>

#include "art/Pictures.h"
#include "engine/generate/KeptPictures.h"
#include "engine/generate/Noise.h"
#include "engine/render/PictureFile.h"
#include "engine/render/Quality.h"
#include "engine/world/World.h"
#include "match/render/aircraft/AircraftCustomization.h"

namespace Stratolance::Match {

using Engine::Entity;

namespace {

constexpr int PaintSize = 1024, EmblemSize = 256;
constexpr const char *Paint = "jet ", *Decals = "jet decals ";

struct Shapes {
    std::map<std::string, std::shared_ptr<AircraftShape>> byId;
};
const Engine::WorldLocal<Shapes> shapes;

/// Draws the emblem of the aircraft's squadron in the colour of its other markings.
Engine::Picture DrawEmblem(const std::string& aircraftId, Engine::Color color) {
    constexpr uint32_t Opacity = 0xFF000000;
    // The hash ties the choice to the id, which gets one of the 100 names from symbol-0 to
    // symbol-99. Two ids can share an emblem.
    Engine::Picture emblem =
        Art::DrawPicture("symbol-" + std::to_string(Engine::HashText(aircraftId) % 100), EmblemSize);
    // Keeps the drawn opacity and replaces only the colour: with a packed colour of 0xFF2040C0,
    // the pixel 0x80FFFFFF becomes 0x802040C0.
    for (uint32_t& pixel : emblem.pixels) pixel = (pixel & Opacity) | (PackColor(color) & ~Opacity);
    return emblem;
}

}  // namespace

LodJetParts ShowLevel(const std::vector<Art::JetPart>& parts, const AircraftShape& shape, Entity& parent) {
    LodJetParts level;
    std::vector<Entity*> made;
    for (const Art::JetPart& part : parts) {
        // Parents must come before their children in the list, since part.parent is an index into
        // the entities made so far. Body parts go into made as well, or the indices would shift.
        Entity& entity = Entity::Create("Part", part.parent < 0 ? &parent : made[size_t(part.parent)]);
        entity.SetLocalPosition(part.position);
        entity.SetLocalRotation(part.rotation);
        auto& renderer = entity.Add<Engine::MeshRenderer>();
        renderer.mesh = part.mesh;
        renderer.SetSharedMaterial(shape.skin);
        level.renderers.push_back(&renderer);
        if (part.kind != Art::JetPart::Body) level.pieces.push_back({part.kind, &entity, part.rotation});
        made.push_back(&entity);
    }
    return level;
}

// The member recipe is declared before model, so it is ready when model is built from it. In the
// body, albedo must exist before MakeTarget is called, which takes the size from it.
AircraftShape::AircraftShape(const std::string& aircraftId)
    : recipe(Art::JetRecipe::For(aircraftId)), model(recipe), skin(Engine::Material::Create("Lit")) {
    Engine::TextureOptions options;
    options.filter = Engine::TextureFilter::Trilinear;
    options.mipmaps = true;
    options.anisotropy = 4;
    options.width = options.height = PaintSize;
    const auto paint = [&](const char* what, Engine::Picture (*painter)(const Art::JetRecipe&, int)) {
        // The whole recipe is part of the key, so a changed recipe doesn't find the picture of the
        // old one. PaintAhead must build the same key, or its work is wasted.
        const std::string source = what + Engine::ToJsonText(recipe);
        return Engine::KeptPictures().Get(source, [&] { return painter(recipe, PaintSize); });
    };
    albedo = MakeTexture(options, [&] { return paint(Paint, Art::PaintJet); });
    decalUvMap = Engine::MakeTexture({.width = PaintSize, .height = PaintSize},
                                     [&] { return paint(Decals, Art::PaintJetDecals); });
    // Both places share one texture. Places 0 and 1 aren't set, so they have no default decal.
    defaultDecals[2] = defaultDecals[3] =  // on fins and nose
        Engine::MakeTexture({.width = EmblemSize, .height = EmblemSize},
                            [&] { return DrawEmblem(aircraftId, recipe.accent); });

    const auto look = MakeTarget();
    AircraftAlbedoBaker::BakeAlbedo({.target = look, .albedo = albedo, .uvMap = decalUvMap, .decals = defaultDecals});
    skin->Set("_BaseMap", look);
    skin->Set("_Smoothness", 0.38f);
    skin->Set("_Metallic", 0.15f);
}

std::shared_ptr<Engine::Texture> AircraftShape::MakeTarget() const {
    const Engine::Quality::Level& quality = Engine::Quality::Current().Now();
    Engine::TextureOptions options;
    options.width = albedo->Options().width;
    options.height = albedo->Options().height;
    // Halves both sides to keep the proportions: 1024 by 1024 becomes 512 by 512.
    if (quality.textureLimit > 0) options.width /= 2, options.height /= 2;
    options.filter = Engine::TextureFilter::Trilinear;
    options.mipmaps = options.target = true;
    options.anisotropy = quality.anisotropicTextures ? 8 : 1;
    return Engine::Texture::Create(options);
}

const AircraftShape& AircraftShape::Of(const std::string& aircraftId) {
    // For a new id, this adds an empty entry. If the constructor throws, the entry stays empty and
    // the next call tries again.
    auto& shape = shapes->byId[aircraftId];
    if (!shape) shape = std::make_shared<AircraftShape>(aircraftId);
    return *shape;
}

void AircraftShape::ForgetUnused() {
    // A count of 1 means that only the map holds the shape. A reference returned by Of isn't
    // counted, so it dangles after this call unless something holds a shared_ptr, too.
    std::erase_if(shapes->byId, [](auto& known) { return known.second.use_count() == 1; });
}

void AircraftShape::PaintAhead(const std::string& aircraftId) {
    const Art::JetRecipe recipe = Art::JetRecipe::For(aircraftId);
    const Engine::KeptPictures pictures;
    // The painters keep their own copy of the recipe because they can run after this function has
    // returned.
    pictures.PaintAhead(Paint + Engine::ToJsonText(recipe), [recipe] { return PaintJet(recipe, PaintSize); });
    pictures.PaintAhead(Decals + Engine::ToJsonText(recipe), [recipe] { return PaintJetDecals(recipe, PaintSize); });
}

Entity* LodJetParts::Find(Art::JetPart::Kind kind) const {
    for (const RotatablePiece& one : pieces) {
        if (one.kind == kind) return one.piece.Get();
    }
    return nullptr;
}

std::vector<LodJetParts> ShowAircraft(const AircraftShape& shape, Entity& parent) {
    // Smallest sizes of the levels of detail, as fractions of the screen's height
    constexpr float Sizes[] = {0.2f, 0.06f, 0.002f};
    std::vector<LodJetParts> levels;
    std::vector<Engine::LodGroup::Level> groups;
    // The index is used for Sizes, too, so a model may have at most three levels.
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
