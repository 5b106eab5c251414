#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/OrderedMap.h"

namespace Stratolance::Match {

/// The aircraft that a player flies in a match, with its equipment. Can be stored as text.
struct MatchJetData {
    std::string aircraftDataId;
    /// Upgrade levels, by part of the aircraft.
    Engine::OrderedMap<std::string, int32_t> upgrades;
    std::vector<std::string> decalIds;
    std::string paintJobId;

    std::string Serialize() const;
    /// Replaces all values. Throws Engine::JsonError if the text is invalid.
    void Deserialize(std::string_view json);

    friend bool operator==(const MatchJetData&, const MatchJetData&) = default;
};

}  // namespace Stratolance::Match
