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

/// An item of the catalogue: what a server configured, with its looks.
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
    /// The id without the tier, which names the item in matches.
    std::string archetype;

    /// "flare_2" for "flare".
    static std::string AddTierToId(std::string_view id, int tier);
    static bool HasTierFromId(std::string_view id);
    static std::string RemoveTierFromId(std::string_view id);
};

/// The background, picture and colour of goods of one rarity.
struct RarityBackground {
    std::string rarity, background, sprite;
    Engine::Color color;
    void Describe(Engine::Fields& fields);
};

/// The catalogue of everything that players hold in amounts, rebuilt at each login. What it hands out stays valid until
/// the next login but one.
class ConsumableCollection {
public:
    using Catalogue = Engine::OrderedMap<std::string, Consumable>;
    /// Point into the catalogue.
    using ConsumableList = std::vector<const Consumable*>;

    ConsumableCollection() = default;
    ConsumableCollection(const ConsumableCollection&) = delete;
    ConsumableCollection& operator=(const ConsumableCollection&) = delete;

    void Describe(Engine::Fields& fields);
    /// Follows the configuration from now on.
    void Initialize(RemoteConfigCollection& configs);
    /// For when there is no server: a catalogue of the display infos alone.
    void LoadVariablesUsingDisplayInfos();
    void ConfigLoaded(const ConsumablesConfig& config);

    /// By id.
    const Catalogue& GetAll() const { return consumables; }

    // Null for an unknown id

    const Consumable* GetById(std::string_view id) const { return consumables.Find(id); }
    /// Also for the id of an archetype: its item of the player's tier.
    const Consumable* GetByIdAndTryWithTier(std::string_view id, int playerTier) const;
    Stratolance::ConsumableDisplayInfo* GetConsumableDisplayInfoById(std::string_view id) const {
        return FindDisplayInfo(id).get();
    }

    ConsumableList GetConsumableListByType(ConsumableType type) const;
    ConsumableList GetConsumableListByRarity(std::string_view rarity) const;
    std::vector<Stratolance::ConsumableDisplayInfo*> GetConsumableDisplayInfoListByRarity(
        std::string_view rarity) const;

    // Nothing for an unknown rarity

    std::string GetRarityBackground(std::string_view rarity) const { return OfRarity(rarity).background; }
    std::string GetRaritySprite(std::string_view rarity) const { return OfRarity(rarity).sprite; }
    Engine::Color GetRarityColor(std::string_view rarity) const { return OfRarity(rarity).color; }

    /// In place of one with the same id. Counts from the next build of the catalogue on.
    void AddToConsumableDisplayInfoList(std::shared_ptr<Stratolance::ConsumableDisplayInfo> info) {
        PutItem(consumableDisplayInfos, std::move(info));
    }

private:
    std::shared_ptr<Stratolance::ConsumableDisplayInfo> FindDisplayInfo(std::string_view id) const;
    const RarityBackground& OfRarity(std::string_view rarity) const;
    void Replace(Catalogue fresh) { before = std::exchange(consumables, std::move(fresh)); }

    ItemList<Stratolance::ConsumableDisplayInfo> consumableDisplayInfos;
    std::vector<RarityBackground> rarityBackgrounds;
    Catalogue consumables, before;
    Engine::Subscription onLoad;
};

}  // namespace Stratolance
