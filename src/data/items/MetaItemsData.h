#pragma once

#include <string>
#include <vector>

#include "data/Parameters.h"
#include "data/RemoteConfigurableData.h"

namespace Stratolance {

class IPlayerState;

/// An item of the inventory that players use for its effect.
struct MetaItemConfig {
    static constexpr const char* UnlimitedEnergyType = "UnlimitedEnergy";
    static constexpr const char* RewardsMultiplierType = "RewardsMultiplier";
    static constexpr const char* SkipUpgradeTimeType = "SkipUpgradeTime";
    static constexpr const char* SkipLootboxTimeType = "SkipLootboxTime";
    static constexpr const char* DivAduzPassType = "DivAduzPass";
    static constexpr const char* EnergyRefillType = "EnergyRefill";

    /// In the metadata of an activation: which delivery a skip is for.
    static constexpr const char* DeliveryItemMetadata = "DeliveryItemID";

    std::string id;
    /// One of the above.
    std::string type;
    Parameters metadata;

    void Describe(Engine::Fields& fields);

    // From the metadata; each type needs some of them
    Engine::TimeSpan GetDurationInSeconds() const;
    double GetMultiplier() const { return metadata.GetNumber("Multiplier", 1); }
    int GetSecondsToSkip() const { return GetWholeNumber("SecondsToSkip"); }

    bool CanBeActivated(const IPlayerState& player) const;

private:
    /// Halves are rounded to the even neighbour.
    int GetWholeNumber(std::string_view name) const;
};

/// By item id.
class MetaItemsData : public RemoteConfigurableData<Engine::OrderedMap<std::string, MetaItemConfig>> {
public:
    /// Null for an unknown id.
    const MetaItemConfig* GetById(std::string_view id) const { return RemoteConfig().Find(id); }
    std::vector<const MetaItemConfig*> GetByItemType(std::string_view type) const;
};

}  // namespace Stratolance
