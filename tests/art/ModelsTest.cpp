/*
 * Checks the meshes of ships, props, missiles and crates, and where props are placed on the maps.
 * ExpectSound looks for broken indices and normals, and Volume finds meshes that are inside out.
 * The tests run both over the recipes, shapes and levels of detail, then add rules of their own
 * about counts, sizes and heights.
 */
#include <gtest/gtest.h>

#include "art/Crate.h"
#include "art/MissileModel.h"
#include "art/Props.h"
#include "art/ShipModel.h"

using namespace Art;
using namespace Engine;

namespace {

// A failed ASSERT leaves only this function, so the calling test goes on with its next check.
void ExpectSound(const Mesh& mesh) {
    ASSERT_FALSE(mesh.indices.empty());
    for (uint32_t index : mesh.indices) ASSERT_LT(index, mesh.vertices.size());
    for (const MeshVertex& vertex : mesh.vertices) {
        ASSERT_TRUE(IsFinite(vertex.position));
        ASSERT_NEAR(Length(vertex.normal), 1, 1e-3f);
    }
}

/// Returns six times the volume that the mesh encloses. Positive if its faces look outwards.
float Volume(const Mesh& mesh) {
    float sum = 0;
    for (size_t i = 0; i < mesh.indices.size(); i += 3) {
        // Each triangle forms a tetrahedron with the centre of the bounds, and the triple product
        // is six times its signed volume. In a closed mesh the parts outside cancel out, so any
        // centre would do, but a near one keeps rounding errors small.
        auto at = [&](size_t k) { return mesh.vertices[mesh.indices[i + k]].position - mesh.bounds.center; };
        sum += Dot(at(0), Cross(at(1), at(2)));
    }
    return sum;
}

}  // namespace

TEST(ShipModel, HasAsManyPiecesAsItsRecipe) {
    for (const char* name : {"freighter", "airship", "saucer", "battleship", "frigate", "carrier"}) {
        for (int parts : {1, 4, 8}) {
            SCOPED_TRACE(name);
            ShipRecipe recipe = ShipRecipe::Preset(name);
            recipe.parts = parts;
            ShipModel ship(recipe);
            ASSERT_EQ(ship.parts.size(), size_t(parts));
            ExpectSound(*ship.body[0]);
            ExpectSound(*ship.body[1]);
            // The second body is the version with less detail.
            EXPECT_GT(ship.body[0]->indices.size(), ship.body[1]->indices.size());
            EXPECT_GT(Volume(*ship.body[0]), 0);
            for (auto& part : ship.parts) {
                ExpectSound(*part.mesh);
                // Parts may reach slightly past the ends of the hull: with a length of 100, their
                // z must lie between -55 and 55.
                EXPECT_LT(std::fabs(part.position.z), recipe.length * 0.55f);
                if (part.spinner) ExpectSound(*part.spinner);
            }
        }
    }
}

TEST(Props, StandWhereTheRulesOfTheirKindAllow) {
    for (const char* map : {"archipelago", "desert", "volcano"}) {
        SCOPED_TRACE(map);
        TerrainRecipe recipe = TerrainRecipe::Preset(map);
        recipe.resolution = 256;
        Terrain terrain(recipe);
        auto places = PlaceProps(terrain);
        size_t arches = 0;
        // The last sea stack seen so far. This relies on PlaceProps listing a stack before the
        // props that stand on it.
        const PropPlace* stack = nullptr;
        for (const PropPlace& place : places) {
            arches += place.kind == PropKind::Arch;
            if (place.kind == PropKind::SeaStack) stack = &place;
            // Arches and sea stacks are exempt from the checks of height below.
            if (place.kind == PropKind::Arch || place.kind == PropKind::SeaStack) continue;
            const float ground = terrain.HeightAt(place.position.x, place.position.z);
            // A prop more than 1 above the ground is accepted only near the latest stack: for a
            // size of 2, within 300. Before the first stack it fails the next check instead.
            if (stack && place.position.y > ground + 1) {
                ASSERT_LT(Distance(place.position, stack->position), 150 * stack->size) << "stands on a sea stack";
                continue;
            }
            ASSERT_NEAR(place.position.y, ground, 0.01f);
            // A kind may have several rules, and it is enough if one of them allows this height.
            ASSERT_TRUE(std::any_of(recipe.props.begin(), recipe.props.end(), [&](const PropRule& rule) {
                return rule.kind == place.kind && ground >= rule.lowest && ground <= rule.highest;
            }));
        }
        EXPECT_GT(places.size(), 500u);
        EXPECT_GT(arches, 0u);
        EXPECT_LT(arches, 60u);
    }
}

TEST(Props, AreValidMeshesWithFacesLookingOutwards) {
    // Counts on SeaStack being the last kind. One added after it would go untested.
    for (int kind = 0; kind <= int(PropKind::SeaStack); ++kind) {
        for (int shape = 0; shape < PropPlace::PropShapes; ++shape) {
            SCOPED_TRACE(kind);
            auto mesh = MakeProp(PropKind(kind), shape);
            ExpectSound(*mesh);
            EXPECT_GT(Volume(*mesh), 0);
            // Versions for a greater distance have the same outline with fewer faces.
            size_t before = mesh->indices.size();
            for (PropView view : {PropView::Far, PropView::Farthest}) {
                auto far = MakeProp(PropKind(kind), shape, Color::Rgb(0x857A6C), view);
                ExpectSound(*far);
                // Each view needs fewer than three quarters of the indices of the one before:
                // after 1200, Far must stay below 900, and if it has 800, Farthest must stay below
                // 600.
                EXPECT_LT(far->indices.size(), before * 3 / 4);
                EXPECT_NEAR(Length(far->bounds.extents) / Length(mesh->bounds.extents), 1, 0.15f);
                before = far->indices.size();
            }
        }
    }
    // An unknown type must give a usable missile, too.
    for (const char* type : {"missile_default", "missile_strong", "unknown"}) {
        ExpectSound(*MakeMissile(type));
        EXPECT_GT(Volume(*MakeMissile(type)), 0);
    }
    Crate crate = MakeCrate(Color::White, Color::Black);
    EXPECT_GT(Volume(*crate.box), 0);
    EXPECT_GT(Volume(*crate.lid), 0);
}
