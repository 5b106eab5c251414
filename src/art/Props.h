#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "art/Terrain.h"
#include "engine/base/Mesh.h"

namespace Art {
using namespace Engine;

/// One thing on a terrain. Which of the PropShapes it has follows from its place, so that neighbours differ; each sea
/// stack has its own.
struct PropPlace {
    static constexpr int PropShapes = 3;

    PropKind kind = PropKind::Rock;
    int shape = 0;
    Vector3 position;
    /// About the up axis, in degrees.
    float heading = 0;
    float size = 1;
};
/// Everything that the terrain's recipe wants, the same for everybody. Arches are large enough to fly through.
std::vector<PropPlace> PlaceProps(const Terrain& terrain);

/// From afar a quarter of the faces give the same outline, and half of those where the whole is a few pixels tall.
enum class PropView { Near, Far, Farthest };
/// Stands at the origin. Colours are in the vertices; rock is the colour of stones.
std::shared_ptr<Mesh> MakeProp(PropKind kind, int shape, Color rock = Color::Rgb(0x857A6C),
                               PropView view = PropView::Near);

/// Of a missile type or countermeasure such as "missile_fast"; flies forward, its middle at the origin.
std::shared_ptr<Mesh> MakeMissile(std::string_view type);

/// A box with something in it.
struct Crate {
    std::shared_ptr<Mesh> box, lid;
    /// Where the lid turns about the right axis; its own origin.
    Vector3 hinge;
};
/// rarity is "common", "rare", "epic" or "legendary".
Crate MakeCrate(std::string_view rarity);
/// Of panels in one colour, with lights in another.
Crate MakeCrate(Color panels, Color glow);

}  // namespace Art
