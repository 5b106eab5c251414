#pragma once

#include <array>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/base/Describe.h"
#include "engine/base/Mesh.h"

namespace Art {
using namespace Engine;

/// A large target: on the sea or in the air. Lengths are metres.
struct ShipRecipe {
    enum class Kind { Freighter, Airship, Saucer, Battleship, Frigate, Carrier };

    Kind kind = Kind::Freighter;
    /// How many of its pieces can be destroyed one by one: 1 to 8.
    int parts = 6;
    float length = 120;
    Color hull = Color::Rgb(0x7B858C), deck = Color::Rgb(0x4C555C), accent = Color::Rgb(0xE2572B);

    void Describe(Fields& fields);
    /// "freighter", "airship", "saucer", "battleship", "frigate" or "carrier"; the first for any other name.
    static ShipRecipe Preset(std::string_view name);
    friend bool operator==(const ShipRecipe&, const ShipRecipe&) = default;
};

/// A ship made from its recipe: bow forward. Sea ships float at height 0, the others fly around the origin. Colours are
/// in the vertices.
struct ShipModel {
    /// A piece with its own health, in the order in which a match counts them.
    struct Part {
        /// In the ship's space.
        Vector3 position;
        std::shared_ptr<Mesh> mesh;
        /// A propeller or an antenna that turns about an axis while the part works; may be absent.
        std::shared_ptr<Mesh> spinner;
        Vector3 spinnerPosition, spinnerAxis;
    };

    /// Near and far, without the parts.
    std::array<std::shared_ptr<Mesh>, 2> body;
    std::vector<Part> parts;

    explicit ShipModel(const ShipRecipe& recipe);
};

}  // namespace Art
