#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "data/ItemList.h"
#include "data/items/ConsumableDisplayInfo.h"
#include "engine/base/Event.h"

namespace Stratolance {

class RemoteConfigCollection;

/// A consumable item: its id, its tier and its display data.
struct Consumable {
    static constexpr const char* MissileType = "Missile";
    static constexpr const char* CountermeasureType = "Countermeasure";
    static constexpr const char* EnhancementType = "Enhancement";
    static constexpr const char* MetaItemType = "MetaItem";
    static constexpr const char* DecalType = "Decal";

    std::string id;
    int tier = 0;
    /// Never null.
    std::shared_ptr<Stratolance::ConsumableDisplayInfo> consumableDisplayInfo;
    /// Id without the tier. Matches use it as the item's name.
    std::string archetype;

    /// Returns "flare_2" for "flare" and tier 2.
    static std::string AddTierToId(std::string_view id, int tier);
    static bool HasTierFromId(std::string_view id);
    static std::string RemoveTierFromId(std::string_view id);
};

/// Background, picture and colour for items of one rarity.
struct RarityBackground {
    std::string rarity, background, sprite;
    Engine::Color color;
    void Describe(Engine::Fields& fields);
};

/// The catalogue of all consumables, which is rebuilt at each login. Pointers into it stay valid during the next login,
/// but not after the one that follows.
class ConsumableCollection {
public:
    using Catalogue = Engine::OrderedMap<std::string, Consumable>;
    using ConsumableList = std::vector<const Consumable*>;

    ConsumableCollection() = default;
    ConsumableCollection(const ConsumableCollection&) = delete;
    ConsumableCollection& operator=(const ConsumableCollection&) = delete;

    void Describe(Engine::Fields& fields);
    /// Builds the catalogue, now and after every change of the configuration.
    void Initialize(RemoteConfigCollection& configs);
    /// Builds the catalogue from the display data alone. Used while no server has sent a configuration.
    void LoadVariablesUsingDisplayInfos();
    void ConfigLoaded(const ConsumablesConfig& config);

    /// Items by id.
    const Catalogue& GetAll() const { return consumables; }

    // The following functions return null if the id is unknown.

    const Consumable* GetById(std::string_view id) const { return consumables.Find(id); }
    /// Also accepts an id without a tier, for which it returns the item of the player's tier.
    const Consumable* GetByIdAndTryWithTier(std::string_view id, int playerTier) const;
    Stratolance::ConsumableDisplayInfo* GetConsumableDisplayInfoById(std::string_view id) const {
        return FindDisplayInfo(id).get();
    }

    ConsumableList GetConsumableListByType(ConsumableType type) const;
    ConsumableList GetConsumableListByRarity(std::string_view rarity) const;
    std::vector<Stratolance::ConsumableDisplayInfo*> GetConsumableDisplayInfoListByRarity(
        std::string_view rarity) const;

    // The following functions return nothing, or a transparent colour, if the rarity is unknown.

    std::string GetRarityBackground(std::string_view rarity) const { return OfRarity(rarity).background; }
    std::string GetRaritySprite(std::string_view rarity) const { return OfRarity(rarity).sprite; }
    Engine::Color GetRarityColor(std::string_view rarity) const { return OfRarity(rarity).color; }

    /// Adds display data, or replaces those with the same id. Takes effect when the catalogue is built again.
    void AddToConsumableDisplayInfoList(std::shared_ptr<Stratolance::ConsumableDisplayInfo> info) {
        PutItem(consumableDisplayInfos, std::move(info));
    }

private:
    std::shared_ptr<Stratolance::ConsumableDisplayInfo> FindDisplayInfo(std::string_view id) const;
    /// Returns the items whose display data meet the condition.
    template <class Condition>
    ConsumableList ItemsWhose(Condition condition) const;
    const RarityBackground& OfRarity(std::string_view rarity) const;
    void Replace(Catalogue fresh) { before = std::exchange(consumables, std::move(fresh)); }

    ItemList<Stratolance::ConsumableDisplayInfo> consumableDisplayInfos;
    std::vector<RarityBackground> rarityBackgrounds;
    Catalogue consumables, before;
    Engine::Subscription onLoad;
};

}  // namespace Stratolance
