/*
 * Reads the items that players activate and decides from a player's state whether one can be used
 * now. Each type has its own condition, and its numbers come from the metadata.
 */
#include "data/items/MetaItemsData.h"

#include "data/PlayerState.h"

namespace Stratolance {

KnownNames MetaItemConfig::Types() {
    return {UnlimitedEnergyType, RewardsMultiplierType, SkipUpgradeTimeType,
            SkipLootboxTimeType, DivAduzPassType,       EnergyRefillType};
}

void MetaItemConfig::Describe(Engine::Fields& fields) {
    fields("Id", id).As<KnownName<Types>>("Type", type)("Metadata", metadata);
}

int MetaItemConfig::GetWholeNumber(std::string_view name) const {
    // A missing entry counts as 0. Halves go to the even number, so 2.5 gives 2 and 3.5 gives 4,
    // and values beyond the range of int are limited to it.
    return Engine::Saturate<int>(Engine::RoundHalfEven(metadata.GetNumber(name, 0)));
}

Engine::TimeSpan MetaItemConfig::GetDurationInSeconds() const {
    return Engine::TimeSpan::FromSeconds(GetWholeNumber("DurationInSeconds"));
}

bool MetaItemConfig::CanBeActivated(const IPlayerState& player) const {
    if (type == UnlimitedEnergyType) return player.NeedsEnergy();
    if (type == RewardsMultiplierType) {
        // A different multiplier blocks this one even if its time is over. Players who never had one have 0.
        float current = std::max(float(player.RewardsMultiplier()), 1.0f);
        // A stored multiplier of 0 was raised to 1 above and accepts any item, while a stored 2
        // accepts only items with 2.
        return Engine::Approximately(current, 1) || Engine::Approximately(float(GetMultiplier()), current);
    }
    if (type == SkipLootboxTimeType) return player.IsLootboxDeliveryRunning();
    if (type == SkipUpgradeTimeType) return player.IsUpgradeDeliveryRunning();
    if (type == DivAduzPassType) return player.CanExtendDivAduz();
    if (type == EnergyRefillType) return player.NeedsEnergy() && !player.IsEnergyFull();
    // Items of an unknown type can't be activated.
    return false;
}

std::vector<const MetaItemConfig*> MetaItemsData::GetByItemType(std::string_view type) const {
    std::vector<const MetaItemConfig*> items;
    for (auto& [id, item] : RemoteConfig()) {
        // The pointers refer to entries of the configuration, so callers must not keep them after
        // it changes.
        if (item.type == type) items.push_back(&item);
    }
    return items;
}

}  // namespace Stratolance
