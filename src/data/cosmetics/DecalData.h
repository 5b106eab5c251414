#pragma once

#include "data/RemoteConfigurableData.h"
#include "data/cosmetics/CosmeticConfig.h"

namespace Stratolance {

class NewEconomyConfiguration;

/// Server configuration of a decal. Players own decals as consumables; one that is put on an aircraft expires after
/// some time.
struct DecalConfig : CosmeticConfig {
    /// Seconds after which the decal expires.
    int64_t effectTime = 0;

    void Describe(Engine::Fields& fields);
    std::string LocalizationKey() const { return "decalName_" + id; }
    std::string GetNameLocalized() const;

    /// Order of decals in the store, for stable sorts: first those that are for sale now for a limited time, then those
    /// for sale at other times, then permanent ones. Within each group, rarer decals come first.
    class Compare {
    public:
        /// Uses the current time for all comparisons.
        Compare();
        bool operator()(const DecalConfig* a, const DecalConfig* b) const;

    private:
        int Group(const DecalConfig& decal) const;
        Engine::DateTime now;
    };
};

struct Decals {
    /// Maximum number of decals on one aircraft.
    int maxEquipped = 0;
    Engine::OrderedMap<std::string, DecalConfig> items;

    void Describe(Engine::Fields& fields);
};

/// The configuration of all decals.
class DecalData : public RemoteConfigurableData<Decals> {
public:
    using DecalList = std::vector<const DecalConfig*>;

    const Stratolance::Decals& Decals() const { return RemoteConfig(); }
    int MaxEquipped() const { return RemoteConfig().maxEquipped; }
    DecalList DecalItems() const;
    /// Null if the id is unknown.
    const DecalConfig* GetById(std::string_view id) const { return RemoteConfig().items.Find(id); }
    DecalList GetForBotsByTier(int tier) const;

    void SetupNewEconomyParameters(const NewEconomyConfiguration& economy);

protected:
    void Repair(Stratolance::Decals& decals) const override { RepairCosmetics(decals.items); }
};

}  // namespace Stratolance
