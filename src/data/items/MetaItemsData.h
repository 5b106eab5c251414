#pragma once

#include <string>
#include <vector>

#include "data/KnownNames.h"
#include "data/Parameters.h"
#include "data/RemoteConfigurableData.h"

namespace Stratolance {

class IPlayerState;

/// Configuration of an item that players activate in the inventory, such as a time skip.
struct MetaItemConfig {
    static constexpr const char* UnlimitedEnergyType = "UnlimitedEnergy";
    static constexpr const char* RewardsMultiplierType = "RewardsMultiplier";
    static constexpr const char* SkipUpgradeTimeType = "SkipUpgradeTime";
    static constexpr const char* SkipLootboxTimeType = "SkipLootboxTime";
    static constexpr const char* DivAduzPassType = "DivAduzPass";
    static constexpr const char* EnergyRefillType = "EnergyRefill";
    static KnownNames Types();

    /// Metadata key in requests to activate an item. Its value is the id of the delivery whose time is skipped.
    static constexpr const char* DeliveryItemMetadata = "DeliveryItemID";

    std::string id;
    /// One of the types above.
    std::string type;
    Parameters metadata;

    void Describe(Engine::Fields& fields);

    // Values from the metadata. Each type of item uses only some of them.
    Engine::TimeSpan GetDurationInSeconds() const;
    double GetMultiplier() const { return metadata.GetNumber("Multiplier", 1); }
    int GetSecondsToSkip() const { return GetWholeNumber("SecondsToSkip"); }

    bool CanBeActivated(const IPlayerState& player) const;

private:
    /// Rounds to the nearest whole number, and halves to the even one.
    int GetWholeNumber(std::string_view name) const;
};

/// Configuration of the items that players activate, by item id.
class MetaItemsData : public RemoteConfigurableData<Engine::OrderedMap<std::string, MetaItemConfig>> {
public:
    /// Null if the id is unknown.
    const MetaItemConfig* GetById(std::string_view id) const { return RemoteConfig().Find(id); }
    std::vector<const MetaItemConfig*> GetByItemType(std::string_view type) const;
};

}  // namespace Stratolance
