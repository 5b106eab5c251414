#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "data/RemoteConfigurableData.h"
#include "data/aircraft/AircraftAttributes.h"
#include "data/economy/NewEconomyConfiguration.h"
#include "data/economy/Price.h"

namespace Stratolance {

class IPlayerState;
class RankData;

/// Part names and a player's levels of them, from 1.
using AircraftLevels = Engine::OrderedMap<std::string, int>;

/// An upgrade as purchases and deliveries name it: "dart:wings:3".
struct AircraftUpgradeInfo {
    std::string aircraftId, aircraftPart;
    int level = 0;

    /// None for text that names no upgrade. What follows the level is ignored.
    static std::optional<AircraftUpgradeInfo> FromId(std::string_view id);
};

/// One level of one part.
struct AircraftPartUpgrade {
    /// As purchases and deliveries name it.
    std::string name;
    int level = 0;
    UpgradeIncrement attributesIncrement;
    Stratolance::PurchaseInfo purchaseInfo;

    void Describe(Engine::Fields& fields);
    static std::string BuildUpgradeConfigName(std::string_view aircraftId, std::string_view part, int level);
};

/// The levels of each part, from the first.
struct AircraftUpgrade : Engine::OrderedMap<std::string, std::vector<AircraftPartUpgrade>> {};

enum class UpgradePartName { Cockpit, Fuselage, Wings, Turbo, Weapons };

/// An aircraft of the catalogue.
struct Aircraft {
    std::string id, name;
    /// Which model shows it.
    std::string prefabIdentifier;
    int tier = 0;
    std::string archetypeKey;
    /// Absent: the player's rank unlocks it.
    std::optional<NewEconomy::CalendarBasedUnlockable> unlockData;
    ShardRarity rarity = ShardRarity::Rare;
    Stratolance::PurchaseInfo purchaseInfo;
    AircraftAttributes baseAttributes;
    AircraftUpgrade upgrades;

    void Describe(Engine::Fields& fields);

    /// Without any upgrade.
    int64_t Power() const { return baseAttributes.GetAircraftPower(); }
    std::string LocalizationKey() const { return "aircraftName_" + id; }
    std::string GetNameLocalized() const;
    /// The highest number of levels of any part.
    int MaxUpgrade() const;

    bool IsHidden(const IPlayerState& player) const;
    bool IsLocked(const RankData& ranks, const IPlayerState& player) const;
    /// The smallest date when the calendar has no say.
    Engine::DateTime GetUnlockDateTime(const IPlayerState& player) const;

    bool IsValidUpgradeInfo(const AircraftUpgradeInfo& upgrade) const;
    AircraftAttributes GetCurrentLevelAttributes(const AircraftLevels& levels) const;
    /// What the levels add, alone.
    AircraftAttributes GetUpgradedAttributes(const AircraftLevels& levels) const;
    AircraftAttributes ApplyUpgradeModifiersToAttributes(AircraftAttributes attributes,
                                                         const AircraftLevels& levels) const;
    /// Null beyond the last level and for an unknown part.
    const AircraftPartUpgrade* GetUpgrade(std::string_view part, int level) const;
    /// What the level after this one adds.
    AircraftAttributes GetNextLevelUpgradeModifiers(std::string_view part, int currentLevel) const;
};

/// The catalogue of all aircraft, in its own order.
class AircraftData : public RemoteConfigurableData<Engine::OrderedMap<std::string, Aircraft>> {
public:
    using Catalogue = Engine::OrderedMap<std::string, Aircraft>;
    /// Point into the catalogue.
    using AircraftList = std::vector<const Aircraft*>;

    const Catalogue& Aircrafts() const { return RemoteConfig(); }
    /// Null for an unknown id.
    const Aircraft* GetAircraftById(std::string_view id) const { return Aircrafts().Find(id); }

    /// Every part at level 1.
    static AircraftLevels DefaultAircraftUpgrades();
    /// The name of the part's picture; empty for an unknown part.
    static std::string GetAircraftPartImage(std::string_view part);
    /// Throws std::invalid_argument for an unknown part.
    static UpgradePartName GetUpgradePartName(std::string_view part);

    /// Of the aircraft with every upgrade; zeros for an unknown id.
    AircraftAttributes GetAttributesMaxValuesForAircraft(std::string_view id) const;
    /// The highest of each attribute that any aircraft reaches.
    AircraftAttributes GetAttributesMaxValues() const;

    AircraftList GetAllAircrafts() const;
    AircraftList GetAllAircraftsUntilTier(int maxTier) const;
    /// Of the highest tier there is, when that is lower.
    AircraftList GetAircraftsByTier(int64_t tier) const;
    AircraftList GetAllAircraftsOrderedByTier() const;

    /// Changes the aircraft where they stand; their part levels are new ones.
    void SetupNewEconomyParameters(const NewEconomyConfiguration& economy, const CurrenciesData& currencies);
    static void OverrideAircraftAttributes(const NewEconomyConfiguration& economy,
                                           const NewEconomy::AircraftData& changes, Aircraft& aircraft);
};

}  // namespace Stratolance
