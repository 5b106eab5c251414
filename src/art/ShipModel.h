#pragma once

#include <array>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/base/Describe.h"
#include "engine/base/Mesh.h"

namespace Art {
using namespace Engine;

/// The parameters of a large target, on the sea or in the air, from which its model is generated. Lengths are in
/// metres.
struct ShipRecipe {
    enum class Kind { Freighter, Airship, Saucer, Battleship, Frigate, Carrier };

    Kind kind = Kind::Freighter;
    /// Number of parts that can be destroyed one by one, from 1 to 8.
    int parts = 6;
    float length = 120;
    Color hull = Color::Rgb(0x7B858C), deck = Color::Rgb(0x4C555C), accent = Color::Rgb(0xE2572B);

    void Describe(Fields& fields);
    /// Returns the recipe for "freighter", "airship", "saucer", "battleship", "frigate" or "carrier". Any other name
    /// gives the freighter.
    static ShipRecipe Preset(std::string_view name);
    friend bool operator==(const ShipRecipe&, const ShipRecipe&) = default;
};

/// The model of a ship, generated from its recipe. The bow points forward. Ships on the sea float at height 0, the
/// others fly around the origin. The vertices have colours.
struct ShipModel {
    /// A part with a health of its own. Matches refer to parts by their index.
    struct Part {
        /// Relative to the ship.
        Vector3 position;
        std::shared_ptr<Mesh> mesh;
        /// A propeller or antenna that rotates around an axis while the part is intact. Null if the part has none.
        std::shared_ptr<Mesh> spinner;
        Vector3 spinnerPosition, spinnerAxis;
    };

    /// The ship without its parts, for near and far views.
    std::array<std::shared_ptr<Mesh>, 2> body;
    std::vector<Part> parts;

    explicit ShipModel(const ShipRecipe& recipe);
};

}  // namespace Art
