/*
 * Reads the aircraft catalogue, decides what a player may see and unlock, and adds up attributes
 * from base values and upgrade levels. The sums share WithUpgrades, whose predicate picks the
 * levels that count; only GetAttributesMaxValues has its own loop, because it leaves out negative
 * increments. Lists come from ListWhere and point into the catalogue. SetupNewEconomyParameters
 * rewrites entries through ChangeConfig, so attributes, prices and lock states obtained before it
 * may no longer match.
 */
#include "data/aircraft/AircraftData.h"

#include <algorithm>
#include <stdexcept>

#include "data/PlayerState.h"
#include "data/Services.h"
#include "data/economy/OnePrice.h"
#include "data/game/ConstantsData.h"
#include "data/progress/RankData.h"
#include "engine/base/Text.h"

namespace Stratolance {
namespace {

/// Aircraft and their upgrades cost the same for players of all tiers.
struct SamePriceForAll : OnePrice {
    static void Read(const Engine::Json& json, PurchaseInfo& price, Engine::JsonReader& reader) {
        OnePrice::Read(json, price, reader);
        // Must follow the base read, so that it replaces whatever multiplier that read left in the
        // price.
        price.tierMultiplier = 0;
    }
};

/// Only whole aircraft can cost shards. Drops such a price of a part, so that game and server charge the same currency.
struct PriceOfPart : SamePriceForAll {
    static void Read(const Engine::Json& json, PurchaseInfo& price, Engine::JsonReader& reader) {
        SamePriceForAll::Read(json, price, reader);
        price.genericCurrencyCost.reset();
    }
};

// Adds the increment as an amount of its own, not as a share of the attributes on the left.
// Cosmetic and star bonuses work the other way: they are multiplied by the attributes first.
AircraftAttributes operator+(const AircraftAttributes& attributes, const UpgradeIncrement& increment) {
    return attributes + AircraftAttributesUtils::BuildFromUpgradeIncrements(increment);
}

/// Adds the increments of all levels for which `counts` returns true.
template <class Counts>
AircraftAttributes WithUpgrades(AircraftAttributes attributes, const AircraftUpgrade& upgrades, Counts counts) {
    for (auto& [part, levels] : upgrades) {
        for (const AircraftPartUpgrade& level : levels) {
            if (counts(part, level)) attributes = attributes + level.attributesIncrement;
        }
    }
    return attributes;
}

// Collects pointers in catalogue order without copying the aircraft, so the result depends on the
// lifetime of the catalogue.
template <class Included>
AircraftData::AircraftList ListWhere(const AircraftData::Catalogue& catalogue, Included included) {
    AircraftData::AircraftList list;
    for (auto& [id, aircraft] : catalogue) {
        if (included(aircraft)) list.push_back(&aircraft);
    }
    return list;
}

}  // namespace

// Splits "dart:wings:3" into aircraft, part and level 3, while "dart:wings" gives nothing. Doesn't
// check that the part or level exists; Aircraft::IsValidUpgradeInfo does that.
std::optional<AircraftUpgradeInfo> AircraftUpgradeInfo::FromId(std::string_view id) {
    std::vector<std::string> pieces = Engine::Split(id, ":");
    auto level = pieces.size() < 3 ? std::nullopt : Engine::ParseInteger(pieces[2]);
    if (!level) return std::nullopt;
    return AircraftUpgradeInfo{pieces[0], pieces[1], *level};
}

void AircraftPartUpgrade::Describe(Engine::Fields& fields) {
    fields("Name", name)("Level", level)("AttributesIncrement", attributesIncrement);
    fields.As<PriceOfPart>("PurchaseInfo", purchaseInfo);
}

// AircraftUpgradeInfo::FromId reverses this, provided that neither the aircraft id nor the part
// contains a colon.
std::string AircraftPartUpgrade::BuildUpgradeConfigName(std::string_view aircraftId, std::string_view part, int level) {
    return Engine::Format("{0}:{1}:{2}", aircraftId, part, level);
}

void Aircraft::Describe(Engine::Fields& fields) {
    fields("Id", id)("Name", name)("PrefabIdentifier", prefabIdentifier)("Tier", tier)("ArchetypeKey", archetypeKey);
    fields("UnlockData", unlockData)("Rarity", rarity);
    fields.As<SamePriceForAll>("PurchaseInfo", purchaseInfo);
    fields("BaseAttributes", baseAttributes)("Upgrades", upgrades);
}

std::string Aircraft::GetNameLocalized() const {
    return Services::GetLocalizedString(LocalizationKey());
}

// Parts can have different numbers of levels, so this looks at each of them. Gives 0 for an
// aircraft without upgrades.
int Aircraft::MaxUpgrade() const {
    size_t most = 0;
    for (auto& [part, levels] : upgrades) most = std::max(most, levels.size());
    return int(most);
}

// Only an aircraft with unlock dates can be hidden, and an owner sees it regardless of them.
bool Aircraft::IsHidden(const IPlayerState& player) const {
    return unlockData && !player.IsOwned(id) && unlockData->IsHiddenForServer(player.Server());
}

// Ownership comes first, then dates, then rank. An aircraft with unlock dates ignores its tier
// here. Without them, a rank that unlocks tier 3 leaves tier 3 open and tier 4 locked.
bool Aircraft::IsLocked(const RankData& ranks, const IPlayerState& player) const {
    if (player.IsOwned(id)) return false;
    if (unlockData) return unlockData->IsLockedForServer(player.Server());
    return ranks.GetTierUnlockedByRank(player.Rank()) < tier;
}

// MinValue also stands for an aircraft that waits for the player's rank, so it doesn't mean that
// the aircraft is unlocked. Ask IsLocked for that.
Engine::DateTime Aircraft::GetUnlockDateTime(const IPlayerState& player) const {
    if (!unlockData || player.IsOwned(id)) return Engine::DateTime::MinValue();
    return unlockData->GetUnlockDateForServer(player.Server());
}

// Ignores upgrade.aircraftId, so the caller must have picked this aircraft by that id.
bool Aircraft::IsValidUpgradeInfo(const AircraftUpgradeInfo& upgrade) const {
    return GetUpgrade(upgrade.aircraftPart, upgrade.level) != nullptr;
}

AircraftAttributes Aircraft::GetCurrentLevelAttributes(const AircraftLevels& levels) const {
    return ApplyUpgradeModifiersToAttributes(baseAttributes, levels);
}
AircraftAttributes Aircraft::GetUpgradedAttributes(const AircraftLevels& levels) const {
    return ApplyUpgradeModifiersToAttributes({}, levels);
}

AircraftAttributes Aircraft::ApplyUpgradeModifiersToAttributes(AircraftAttributes attributes,
                                                               const AircraftLevels& levels) const {
    return WithUpgrades(attributes, upgrades, [&](const std::string& part, const AircraftPartUpgrade& upgrade) {
        const int* level = levels.Find(part);
        // Increments are cumulative: a part at level 3 collects those of levels 1, 2 and 3. A part
        // missing from the player's levels counts as level 1.
        return (level ? *level : 1) >= upgrade.level;
    });
}

// Finds a level by its position, not by its level field, so the list must be in order from level
// 1: level 3 is at index 2. Level 0, negative levels and levels past the end give null. The
// pointer leads into the upgrades and dies when OverrideAircraftAttributes clears them.
const AircraftPartUpgrade* Aircraft::GetUpgrade(std::string_view part, int level) const {
    auto levels = upgrades.Find(part);
    return levels && level >= 1 && size_t(level) <= levels->size() ? &(*levels)[size_t(level) - 1] : nullptr;
}

// Relies on GetUpgrade for the limits. With three levels, current level 2 gives the increment of
// level 3, and current level 3 gives zeros.
AircraftAttributes Aircraft::GetNextLevelUpgradeModifiers(std::string_view part, int currentLevel) const {
    const AircraftPartUpgrade* next = GetUpgrade(part, currentLevel + 1);
    return next ? AircraftAttributesUtils::BuildFromUpgradeIncrements(next->attributesIncrement) : AircraftAttributes();
}

// Agrees with ApplyUpgradeModifiersToAttributes, which also takes level 1 for a part that isn't
// listed.
AircraftLevels AircraftData::DefaultAircraftUpgrades() {
    AircraftLevels levels;
    for (const char* part : ConstantsData::AircraftParts) levels[part] = 1;
    return levels;
}

std::string AircraftData::GetAircraftPartImage(std::string_view part) {
    auto& parts = ConstantsData::AircraftParts;
    // The match is exact, including case.
    return std::find(std::begin(parts), std::end(parts), part) == std::end(parts) ? "" : std::string(part);
}

UpgradePartName AircraftData::GetUpgradePartName(std::string_view part) {
    // Lets the lower-case part names of upgrade ids match the enumerators: "wings" becomes
    // "Wings".
    std::string name = Engine::FirstToUpper(part);
    auto known = Engine::EnumFromName<UpgradePartName>(name);
    // Converts the value back and compares, so that only the exact name of an enumerator passes,
    // whatever other text EnumFromName may accept.
    if (known && Engine::EnumName(*known) == name) return *known;
    throw std::invalid_argument("There is no aircraft part " + std::string(part));
}

AircraftAttributes AircraftData::GetAttributesMaxValuesForAircraft(std::string_view id) const {
    const Aircraft* aircraft = GetAircraftById(id);
    if (!aircraft) return {};
    return WithUpgrades(aircraft->baseAttributes, aircraft->upgrades, [](auto&, auto&) { return true; });
}

// Each maximum is found on its own, so the result can mix values of several aircraft that no
// single one reaches. An empty catalogue gives zeros.
AircraftAttributes AircraftData::GetAttributesMaxValues() const {
    AircraftAttributes most;
    for (auto& [id, aircraft] : Aircrafts()) {
        AircraftAttributes total = aircraft.baseAttributes;
        for (auto& [part, levels] : aircraft.upgrades) {
            for (const AircraftPartUpgrade& level : levels) {
                // A copy, because the loop below changes it and the catalogue must stay as it is.
                UpgradeIncrement gain = level.attributesIncrement;
                // Counts a level that lowers an attribute as 0: increments of 5 and -2 add 5, not
                // 3. GetAttributesMaxValuesForAircraft keeps the negative ones, so its values can
                // be lower.
                for (float* value : {&gain.durabilityIncrease, &gain.attackIncrease, &gain.speedIncrease,
                                     &gain.maneuverabilityIncrease}) {
                    *value = std::max(*value, 0.0f);
                }
                total = total + gain;
            }
        }
        most = {std::max(most.durability, total.durability), std::max(most.speed, total.speed),
                std::max(most.maneuverability, total.maneuverability), std::max(most.firePower, total.firePower)};
    }
    return most;
}

AircraftData::AircraftList AircraftData::GetAllAircrafts() const {
    return ListWhere(Aircrafts(), [](const Aircraft&) { return true; });
}
AircraftData::AircraftList AircraftData::GetAllAircraftsUntilTier(int maxTier) const {
    return ListWhere(Aircrafts(), [&](const Aircraft& aircraft) { return aircraft.tier <= maxTier; });
}
// With a highest tier of 8, a request for 10 returns tier 8. Only the upper end is limited: a tier
// below it that has no aircraft gives an empty list.
AircraftData::AircraftList AircraftData::GetAircraftsByTier(int64_t tier) const {
    int64_t top = INT64_MIN;
    for (auto& [id, aircraft] : Aircrafts()) top = std::max<int64_t>(top, aircraft.tier);
    return ListWhere(Aircrafts(), [&](const Aircraft& aircraft) { return aircraft.tier == std::min(tier, top); });
}
AircraftData::AircraftList AircraftData::GetAllAircraftsOrderedByTier() const {
    AircraftList list = GetAllAircrafts();
    // The stable sort keeps the catalogue order within a tier.
    std::stable_sort(list.begin(), list.end(), [](auto a, auto b) { return a->tier < b->tier; });
    return list;
}

void AircraftData::OverrideAircraftAttributes(const NewEconomyConfiguration& economy,
                                              const NewEconomy::AircraftData& changes, Aircraft& aircraft) {
    // Without new attributes the old upgrades stay too, since both are replaced together.
    if (!changes.aircraftAttributes) return;
    aircraft.baseAttributes = *changes.aircraftAttributes;
    // Parts that the changes don't name end up without levels.
    aircraft.upgrades.clear();
    for (auto& [part, attributes] : changes.upgradePartAttributes) {
        std::vector<AircraftPartUpgrade>& levels = aircraft.upgrades[part];
        // The cost list sets the number of levels, the same for each part. Costs of 0, 100 and 250
        // make levels 1 to 3, where levels 2 and 3 each add the same increment, so level 3 has it
        // twice.
        for (int64_t cost : economy.aircraftUpgradeCosts) {
            AircraftPartUpgrade& level = levels.emplace_back();
            // The new element is already counted, so the first one gets level 1, as GetUpgrade
            // expects.
            level.level = int(levels.size());
            level.name = AircraftPartUpgrade::BuildUpgradeConfigName(aircraft.id, part, level.level);
            level.purchaseInfo.soft = cost;
            if (level.level == 1) continue;  // every aircraft has level 1, so it adds nothing
            // Filled by position. UpgradeIncrement has attack second, while AircraftAttributes has
            // fire power last, so the order here must not be copied from there.
            level.attributesIncrement = {attributes.durability, attributes.firePower, attributes.speed,
                                         attributes.maneuverability};
        }
    }
}

// Applies the economy's changes to aircraft that the catalogue already has. Ids it doesn't know
// are skipped, so this can't add aircraft. Unlock dates and the shard price stay as they were if
// the changes lack them, but rarity is overwritten each time.
void AircraftData::SetupNewEconomyParameters(const NewEconomyConfiguration& economy, const CurrenciesData& currencies) {
    ChangeConfig([&](Catalogue& catalogue) {
        for (auto& [id, changes] : economy.aircrafts) {
            Aircraft* aircraft = catalogue.Find(id);
            if (!aircraft) continue;
            OverrideAircraftAttributes(economy, changes, *aircraft);
            if (changes.aircraftUnlockData) aircraft->unlockData = changes.aircraftUnlockData;
            if (auto& price = changes.purchaseGenericCurrencyInfo) {
                const Shard* shard = currencies.TryGetShard(price->currencyId);
                // Replaces only the shard cost; the rest of the price stays. An unknown shard
                // still sets the cost, with an empty icon name.
                aircraft->purchaseInfo.genericCurrencyCost = {price->currencyId, price->cost,
                                                              shard ? shard->GetShardIconName() : ""};
            }
            aircraft->rarity = changes.aircraftRarity;
        }
    });
}

}  // namespace Stratolance
