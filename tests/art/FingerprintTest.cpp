/*
 * Reduces generated land, models, pictures and sounds to one number per group and compares it with
 * a stored one. Each Add function below runs some generators with fixed recipes and feeds the raw
 * bytes of their results into a Fingerprint. The bytes are compared exactly, so a float that
 * differs in its last bit already changes the number. The order of the calls counts as well.
 */
#include <gtest/gtest.h>

#include "art/CloudField.h"
#include "art/JetModel.h"
#include "art/Pictures.h"
#include "art/Props.h"
#include "art/ShipModel.h"
#include "art/Sky.h"
#include "art/TerrainPaint.h"
#include "engine/generate/Sounds.h"

using namespace Art;
using namespace Engine;

namespace {

// A 64-bit FNV-1a hash over everything added so far. Lengths aren't included: adding {1} and then
// {2} gives the same hash as adding {1, 2}.
class Fingerprint {
public:
    void Add(std::span<const std::byte> bytes) {
        for (std::byte byte : bytes) hash = (hash ^ uint64_t(byte)) * 0x100000001B3;
    }
    // Takes the values as they lie in memory, so T must have no padding or pointers, whose bytes
    // can differ from run to run.
    template <class T>
    void Add(const std::vector<T>& values) {
        Add(std::as_bytes(std::span(values)));
    }
    // The bounds are left out, as they aren't among the bytes added here.
    void Add(const Mesh& mesh) {
        Add(mesh.vertices);
        Add(mesh.indices);
    }
    uint64_t hash = 0xCBF29CE484222325;
};

void AddTerrain(Fingerprint& print, const char* map) {
    TerrainRecipe recipe = TerrainRecipe::Preset(map);
    // The resolution decides which samples exist, so changing it changes the stored numbers too.
    recipe.resolution = 96;
    Terrain terrain(recipe);
    print.Add(std::as_bytes(terrain.Samples()));
    // Only the position of a prop counts here. Another kind or size at the same place leaves the
    // number as it is.
    for (const PropPlace& place : PlaceProps(terrain)) print.Add(std::as_bytes(std::span(&place.position, 1)));
}

void AddGround(Fingerprint& print, const char* map) {
    TerrainRecipe recipe = TerrainRecipe::Preset(map);
    recipe.resolution = 96;
    print.Add(PaintTerrain(Terrain(recipe), 100).Bytes());
}

void AddClouds(Fingerprint& print) {
    CloudRecipe recipe;
    recipe.columns = recipe.rows = 32;
    recipe.layers = 12;
    print.Add(CloudField(recipe).Density());
}

void AddJets(Fingerprint& print) {
    for (const char* id : {"swallow", "delta", "dart"}) {
        JetModel jet(JetRecipe::For(id));
        // Covers the meshes of the most detailed level, but not where its parts are attached. The
        // hull is added because it decides collisions.
        for (auto& part : jet.levels[0]) print.Add(*part.mesh);
        print.Add(jet.hull);
        print.Add(jet.missilePorts);
    }
}

void AddShips(Fingerprint& print) {
    for (const char* name : {"freighter", "carrier"}) {
        ShipModel ship(ShipRecipe::Preset(name));
        for (auto& part : ship.parts) print.Add(*part.mesh);
    }
    // Arches and sea stacks are added in their first shape only.
    for (PropKind kind : {PropKind::Arch, PropKind::SeaStack}) print.Add(*MakeProp(kind, 0));
}

void AddPictures(Fingerprint& print) {
    for (const char* sky : {"sunset", "night"}) {
        for (auto& face : PaintSky(SkyRecipe::Preset(sky), 20)) print.Add(face.Bytes());
    }
    for (const char* name : {"icon-chest", "Flags/default", "paintjob-1"}) print.Add(DrawPicture(name, 32).Bytes());
    print.Add(PaintJet(JetRecipe::For("titan"), 64).Bytes());
}

void AddSounds(Fingerprint& print) {
    // Both layers are short, but use noise, a falling low-pass filter, several voices and a
    // sequence of notes, so a change to one of these shows.
    SoundRecipe recipe{.seconds = 0.2f, .room = 0.5f};
    recipe.layers.push_back({.wave = SoundLayer::Wave::Noise, .decay = 0.05f, .lowPass = 900, .lowPassTo = 90});
    recipe.layers.push_back({.wave = SoundLayer::Wave::Saw, .voices = 3, .notes = "C3+G3 E4", .beat = 0.1f});
    print.Add(MakeSound(recipe).samples);
}

}  // namespace

/// A player's machine and the match server must generate the same world, whatever compiled them. If you change a
/// generator on purpose, put the new number here. If jets can collide with what it makes, also raise the second number
/// of the version in content/BuildInfo.txt: servers refuse games with different land by it.
TEST(Fingerprints, AreTheSameOnEveryMachine) {
    // Gives each group a fresh Fingerprint, so a change in one generator doesn't alter the numbers
    // of the others. The extra arguments, such as the map's name, may be missing.
    auto of = [](auto add, auto... what) {
        Fingerprint print;
        add(print, what...);
        return print.hash;
    };
    EXPECT_EQ(of(AddTerrain, "archipelago"), 8310637828232371315u);
    EXPECT_EQ(of(AddTerrain, "desert"), 645835681480657133u);
    EXPECT_EQ(of(AddTerrain, "volcano"), 18360036733924216931u);
    EXPECT_EQ(of(AddGround, "archipelago"), 11177816064219297484u);
    EXPECT_EQ(of(AddGround, "desert"), 9460901545178450671u);
    EXPECT_EQ(of(AddGround, "volcano"), 4261886402448907678u);
    EXPECT_EQ(of(AddClouds), 15041347011718249607u);
    EXPECT_EQ(of(AddJets), 2776792319296695652u);
    EXPECT_EQ(of(AddShips), 17179420963079744471u);
    EXPECT_EQ(of(AddPictures), 9200885850626671908u);
    EXPECT_EQ(of(AddSounds), 17413095935107766430u);
}
