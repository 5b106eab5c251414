#pragma once

#include <string>
#include <vector>

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct InstantRespawnPerTier {
    /// The lowest player tier that it serves.
    int tier = 0;
    std::string directPurchaseId;

    void Describe(Engine::Fields& fields) { fields("Tier", tier)("DirectPurchaseId", directPurchaseId); }
};

struct InstantRespawnConfig {
    std::vector<InstantRespawnPerTier> configs;
    void Describe(Engine::Fields& fields) { fields("Configs", configs); }
};

/// What players buy to fly again at once.
class InstantRespawnData : public RemoteConfigurableData<InstantRespawnConfig> {
public:
    /// Of the last entry whose tier the player has reached, else of the first.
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
