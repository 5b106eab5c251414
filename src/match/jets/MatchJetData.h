#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/OrderedMap.h"

namespace Stratolance::Match {

/// What a player flies in a match, as text.
struct MatchJetData {
    std::string aircraftDataId;
    /// Levels by part.
    Engine::OrderedMap<std::string, int32_t> upgrades;
    std::vector<std::string> decalIds;
    std::string paintJobId;

    std::string Serialize() const;
    /// Replaces everything. Throws Engine::JsonError for other text.
    void Deserialize(std::string_view json);

    friend bool operator==(const MatchJetData&, const MatchJetData&) = default;
};

}  // namespace Stratolance::Match
