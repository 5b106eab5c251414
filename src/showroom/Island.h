/*
 * Puts land, sky, clouds, sea, a camera and two jets into the current world. Build creates
 * everything and returns an Island with pointers to the parts that move; Fly then places jets and
 * camera. Fly computes each position from the given time alone, so times can be repeated, skipped
 * or run backwards with the same result. The entities belong to the world, so an Island is of no
 * use once they are destroyed.
 */
#pragma once

#include <map>

#include "art/JetModel.h"
#include "engine/render/Camera.h"
#include "engine/render/Particles.h"
#include "engine/render/PictureFile.h"
#include "engine/render/Quality.h"
#include "engine/world/World.h"
#include "match/render/map/Scenery.h"

/// Creates a scene with jets over an island in code, without asset files. Used by tests and benchmarks.
namespace IslandScene {

using namespace Art;
using namespace Engine;

/// A jet whose moving parts are separate entities, nested as in its recipe.
struct Jet {
    Entity* root = nullptr;
    std::vector<std::pair<JetPart::Kind, Entity*>> parts;
    // Original rotation of each entry in parts, at the same index. Always add to both lists
    // together.
    std::vector<Quaternion> rest;
    std::vector<ParticleSystem*> flames;
    /// Vapour trails at the tips of the wings.
    std::vector<TrailRenderer*> trails;

    /// Moves the control surfaces. Each value goes from -1 to 1.
    void Steer(float roll, float pitch, float yaw) {
        for (size_t i = 0; i < parts.size(); ++i) {
            float angle = 0;
            Vector3 axis = Vector3::Right;
            switch (parts[i].first) {
                case JetPart::FlapLeft:
                    angle = roll * 25;
                    // The flaps turn in opposite directions: a roll of 1 gives 25 degrees on the
                    // left and -25 on the right.
                    break;
                case JetPart::FlapRight:
                    angle = -roll * 25;
                    break;
                case JetPart::ElevatorLeft:
                case JetPart::ElevatorRight:
                    angle = pitch * 20;
                    break;
                case JetPart::RudderLeft:
                case JetPart::RudderRight:
                    angle = yaw * 20;
                    axis = Vector3::Forward;
                    break;
                default:
                    continue;
            }
            // Starts from the rest rotation each time, so that angles don't add up over the
            // frames. Multiplying on the right turns the part about its own axis.
            parts[i].second->SetLocalRotation(rest[i] * Quaternion::AngleAxis(angle, axis));
        }
    }
};

// These functions create each map's land and each jet's paint only once per program, because tests build the same scene
// repeatedly.

inline std::shared_ptr<Terrain> LandOf(const std::string& map) {
    static std::map<std::string, std::shared_ptr<Terrain>> known;
    auto& land = known[map];
    // A new map's entry begins as a null pointer, so the terrain is created on the first request.
    // Later scenes share the same object, and a change to it would show in all of them.
    if (!land) land = std::make_shared<Terrain>(TerrainRecipe::Preset(map));
    return land;
}
inline const Picture& PaintOf(const std::string& id) {
    static std::map<std::string, Picture> known;
    // References to elements of a std::map stay valid when others are added, so the returned
    // picture can be kept. Empty pixels mean that it hasn't been painted yet.
    auto& paint = known[id];
    if (paint.pixels.empty()) paint = PaintJet(JetRecipe::For(id), 1024);
    return paint;
}

inline Jet AddJet(const char* id, bool burning) {
    JetRecipe recipe = JetRecipe::For(id);
    JetModel model(recipe);
    Jet jet;
    jet.root = &Entity::Create(id);
    auto skin = Material::Create("Lit");
    TextureOptions options;
    options.filter = TextureFilter::Trilinear;
    options.mipmaps = true;
    options.anisotropy = 4;
    skin->Set("_BaseMap", MakeTexture(PaintOf(id), options));
    skin->Set("_Smoothness", 0.55f);
    skin->Set("_Metallic", 0.15f);

    std::vector<LodGroup::Level> levels;
    // Has one entry for each level of detail, so a model can have three levels at most.
    const float sizes[] = {0.2f, 0.06f, 0.002f};
    for (size_t level = 0; level < model.levels.size(); ++level) {
        LodGroup::Level shown{sizes[level], {}};
        std::vector<Entity*> made;
        for (auto& part : model.levels[level]) {
            // A parent is an index into the parts made so far in this level, and a negative one
            // means the root. With parent 0, the part hangs from the level's first entity. Parents
            // therefore have to come before their children.
            Entity& entity = Entity::Create("Part", part.parent < 0 ? jet.root : made[size_t(part.parent)]);
            entity.SetLocalPosition(part.position);
            entity.SetLocalRotation(part.rotation);
            auto& renderer = entity.Add<MeshRenderer>();
            renderer.mesh = part.mesh;
            renderer.SetSharedMaterial(skin);
            shown.renderers.push_back(&renderer);
            made.push_back(&entity);
            // The body has no rest rotation to steer from. It is skipped only after it was added
            // to made, because the indices of parents count it too. Moving parts of all levels are
            // recorded, so that the surfaces are in place whichever level is shown.
            if (part.kind == JetPart::Body) continue;
            jet.parts.push_back({part.kind, &entity});
            jet.rest.push_back(part.rotation);
        }
        levels.push_back(std::move(shown));
    }
    auto& group = jet.root->Add<LodGroup>();
    group.radius = recipe.length / 2;
    group.SetLevels(std::move(levels));

    auto glow = Material::Create("Particle");
    glow->SetKeyword("_DISC", true);
    // The picture behind keeps its full brightness, and the flame's light is added to it.
    glow->Set("_DstBlend", int(BlendFactor::One));
    glow->Set("_Brightness", 1.1f);
    glow->Set("_Softness", 0.3f);
    for (Vector3 place : model.afterburners) {
        Entity& nozzle = Entity::Create("Afterburner", jet.root);
        nozzle.SetLocalPosition(place);
        // Turns the nozzle around, so that its forward direction points to the jet's rear.
        nozzle.SetLocalRotation(Quaternion::AngleAxis(180, Vector3::Up));
        auto& flame = nozzle.Add<ParticleSystem>();
        // Flames move along with the jet. Fly moves it by about 198 units per second, so in world
        // space a particle that lives for 0.16 seconds would fall some 32 units behind.
        flame.worldSpace = false;
        // A jet that isn't burning still gets its flames, with a rate of 0, so they can be lit
        // later through Jet::flames.
        flame.rate = burning ? 200 : 0;
        flame.shapeRadius = model.nozzleRadius * 0.35f;
        flame.shapeAngle = 1;
        flame.life = {0.08f, 0.16f};
        flame.speed = {30, 42};
        flame.size = model.nozzleRadius * 1.5f;
        flame.stretch = 0.045f;
        flame.sizeOverLife = Curve::Line(0, 1, 1, 0.25f);
        flame.colorOverLife = Gradient(
            {{0, Color::Rgb(0xCFE4FF, 0.8f)}, {0.3f, Color::Rgb(0xFFB35A, 0.6f)}, {1, Color::Rgb(0xFF4A12, 0)}});
        flame.SetSharedMaterial(glow);
        flame.castShadows = false;
        jet.flames.push_back(&flame);
    }
    auto vapour = Material::Create("Particle");
    vapour->SetKeyword("_RIBBON", true);
    vapour->Set("_Softness", 0.5f);
    for (Vector3 place : model.trails) {
        Entity& tip = Entity::Create("Trail", jet.root);
        tip.SetLocalPosition(place);
        auto& trail = tip.Add<TrailRenderer>();
        // At the speed of Fly, 1.6 seconds make a trail of about 317 units. It widens from 0.16 *
        // 0.5 = 0.08 to 0.16 * 2.5 = 0.4 while it fades out.
        trail.life = 1.6f;
        trail.width = 0.16f;
        trail.widthOverLife = Curve::Line(0, 0.5f, 1, 2.5f);
        trail.color = Gradient({{0, Color::Rgb(0xFFFFFF, 0.5f)}, {1, Color::Rgb(0xFFFFFF, 0)}});
        trail.SetSharedMaterial(vapour);
        trail.castShadows = false;
        jet.trails.push_back(&trail);
    }
    return jet;
}

struct Options {
    // Selects the preset of the clouds as well as that of the land.
    const char* map = "archipelago";
    const char* sky = "day";
    int groundPicture = 2048, skySide = 512;
    bool jets = true;
};

struct Island {
    Camera* camera = nullptr;
    // Without Options::jets, their roots stay null, and Fly must not be called.
    Jet jet, wing;
    std::shared_ptr<Terrain> terrain;
};

/// Moves jets and camera to their positions at this time. Call it before each frame.
inline void Fly(Island& island, float time) {
    // A circle with a radius of 3600 around x = -400, z = -900, at heights from 395 to 445. One
    // round takes 2π / 0.055, about 114 seconds.
    auto place = [&](float t) {
        float turn = t * 0.055f;
        return Vector3{std::sin(turn) * 3600 - 400, 420 + std::sin(t * 0.4f) * 25, std::cos(turn) * 3600 - 900};
    };
    auto set = [&](Jet& jet, float t, Vector3 offset, float bank) {
        // The direction comes from the place 0.1 seconds later, about 20 units ahead. Both jets
        // use the same time, and the offset is turned with the heading, so the second jet keeps
        // its place in the formation.
        Vector3 here = place(t), ahead = place(t + 0.1f);
        Quaternion heading = Quaternion::LookRotation(ahead - here) * Quaternion::AngleAxis(bank, Vector3::Forward);
        jet.root->SetPlace(here + heading * offset, heading);
        jet.Steer(std::sin(t * 1.3f), std::sin(t * 0.9f) * 0.6f, std::sin(t * 0.7f) * 0.5f);
    };
    set(island.jet, time, {}, -22);
    set(island.wing, time, {-24, 3, 20}, -14);
    Vector3 at = island.jet.root->Position();
    // Built from the forward direction alone, which leaves out the jet's bank, so the camera's
    // horizon stays level.
    Quaternion look = Quaternion::LookRotation(island.jet.root->Forward());
    island.camera->Owner().SetPosition(at + look * Vector3{-6, 7.5f, -29});
    island.camera->Owner().LookAt(at + look * Vector3{-5, 1, 22});
}

inline Island Build(const Options& options = {}) {
    Island island;
    island.terrain = LandOf(options.map);
    Entity& scenery = Entity::Create("Scenery");
    Stratolance::Match::ShowSky(scenery, SkyRecipe::Preset(options.sky), options.skySide);
    Stratolance::Match::ShowClouds(scenery, CloudRecipe::Preset(options.map));
    Stratolance::Match::ShowLand(scenery, island.terrain, options.groundPicture);
    Stratolance::Match::ShowSea(scenery);
    island.camera = &Entity::Create("Camera").Add<Camera>();
    island.camera->nearPlane = 0.5f;
    island.camera->farPlane = 30000;
    island.camera->fieldOfView = 55;
    if (!options.jets) return island;
    island.jet = AddJet("titan", true);
    island.wing = AddJet("swallow", true);
    // Gives jets and camera a valid place even if the first frame is drawn before the caller's
    // first Fly.
    Fly(island, 0);
    return island;
}

}  // namespace IslandScene
