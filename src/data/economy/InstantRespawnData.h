#pragma once

#include <string>
#include <vector>

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct InstantRespawnPerTier {
    /// Lowest player tier that this entry applies to.
    int tier = 0;
    std::string directPurchaseId;

    void Describe(Engine::Fields& fields) { fields("Tier", tier)("DirectPurchaseId", directPurchaseId); }
};

struct InstantRespawnConfig {
    std::vector<InstantRespawnPerTier> configs;
    void Describe(Engine::Fields& fields) { fields("Configs", configs); }
};

/// Products that players buy to respawn at once in a match.
class InstantRespawnData : public RemoteConfigurableData<InstantRespawnConfig> {
public:
    /// Returns the product of the last entry whose tier the player has reached, or of the first entry if there is none.
    std::string GetDirectPurchaseIdByTier(int playerTier) const {
        auto& configs = RemoteConfig().configs;
        if (configs.empty()) return "instant.respawn";
        const InstantRespawnPerTier* chosen = &configs.front();
        for (const InstantRespawnPerTier& one : configs) {
            if (one.tier <= playerTier) chosen = &one;
        }
        return chosen->directPurchaseId;
    }
};

}  // namespace Stratolance
