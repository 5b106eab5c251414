#pragma once

#include "data/RemoteConfigurableData.h"
#include "data/cosmetics/CosmeticConfig.h"

namespace Stratolance {

class NewEconomyConfiguration;

/// What servers say of a decal. Players hold decals as consumables; an aircraft wears one for a while.
struct DecalConfig : CosmeticConfig {
    /// Seconds.
    int64_t effectTime = 0;

    void Describe(Engine::Fields& fields);
    std::string LocalizationKey() const { return "decalName_" + id; }
    std::string GetNameLocalized() const;

    /// The order of shops, for stable sorts: what is on offer for a while comes first, of that what can be had now;
    /// then the rarer ones.
    class Compare {
    public:
        /// By the application clock as it is now.
        Compare();
        bool operator()(const DecalConfig* a, const DecalConfig* b) const;

    private:
        int Group(const DecalConfig& decal) const;
        Engine::DateTime now;
    };
};

struct Decals {
    /// On one aircraft at a time.
    int maxEquipped = 0;
    Engine::OrderedMap<std::string, DecalConfig> items;

    void Describe(Engine::Fields& fields);
};

/// The decals that there are.
class DecalData : public RemoteConfigurableData<Decals> {
public:
    /// Point into the section.
    using DecalList = std::vector<const DecalConfig*>;

    const Stratolance::Decals& Decals() const { return RemoteConfig(); }
    int MaxEquipped() const { return RemoteConfig().maxEquipped; }
    DecalList DecalItems() const;
    /// Null for an unknown id.
    const DecalConfig* GetById(std::string_view id) const { return RemoteConfig().items.Find(id); }
    DecalList GetForBotsByTier(int tier) const;

    void SetupNewEconomyParameters(const NewEconomyConfiguration& economy);

protected:
    void Repair(Stratolance::Decals& decals) const override { RepairCosmetics(decals.items); }
};

}  // namespace Stratolance
