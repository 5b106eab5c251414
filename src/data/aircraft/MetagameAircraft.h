#pragma once

#include <string>

#include "engine/base/Describe.h"

namespace protos {
class Aircraft;
}

namespace Stratolance {

/// An aircraft that the player owns.
struct MetagameAircraft {
    std::string id;
    /// Id of the aircraft in the catalogue.
    std::string aircraftId;
    bool selected = false;
    /// Levels by part name.
    Engine::OrderedMap<std::string, int> upgrades;
    int wins = 0, losses = 0, starFragments = 0;

    MetagameAircraft() = default;
    explicit MetagameAircraft(const protos::Aircraft& message);
    void Describe(Engine::Fields& fields);

    int GetUpgradesSum() const;
    /// Returns the part levels as text, such as "Turbo:2|Wings:1".
    std::string UpgradesToString() const;
};

}  // namespace Stratolance
