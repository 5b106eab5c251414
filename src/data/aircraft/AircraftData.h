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

/// Levels of an aircraft's parts by part name, starting at 1.
using AircraftLevels = Engine::OrderedMap<std::string, int>;

/// An aircraft upgrade, parsed from the id that purchases and deliveries use, such as "dart:wings:3".
struct AircraftUpgradeInfo {
    std::string aircraftId, aircraftPart;
    int level = 0;

    /// Empty if the text doesn't have this form. Ignores anything after the level.
    static std::optional<AircraftUpgradeInfo> FromId(std::string_view id);
};

/// One level of an aircraft part.
struct AircraftPartUpgrade {
    /// Id that purchases and deliveries use. See AircraftUpgradeInfo.
    std::string name;
    int level = 0;
    UpgradeIncrement attributesIncrement;
    Stratolance::PurchaseInfo purchaseInfo;

    void Describe(Engine::Fields& fields);
    static std::string BuildUpgradeConfigName(std::string_view aircraftId, std::string_view part, int level);
};

/// All levels of each part by part name, beginning with level 1.
struct AircraftUpgrade : Engine::OrderedMap<std::string, std::vector<AircraftPartUpgrade>> {};

enum class UpgradePartName { Cockpit, Fuselage, Wings, Turbo, Weapons };

/// An aircraft in the catalogue.
struct Aircraft {
    std::string id, name;
    /// Name of the 3D model.
    std::string prefabIdentifier;
    int tier = 0;
    std::string archetypeKey;
    /// Dates on which the aircraft is shown and unlocked. If empty, the player's rank unlocks it.
    std::optional<NewEconomy::CalendarBasedUnlockable> unlockData;
    ShardRarity rarity = ShardRarity::Rare;
    Stratolance::PurchaseInfo purchaseInfo;
    AircraftAttributes baseAttributes;
    AircraftUpgrade upgrades;

    void Describe(Engine::Fields& fields);

    /// Returns the power without any upgrades.
    int64_t Power() const { return baseAttributes.GetAircraftPower(); }
    std::string LocalizationKey() const { return "aircraftName_" + id; }
    std::string GetNameLocalized() const;
    /// Returns the number of levels of the part that has the most.
    int MaxUpgrade() const;

    bool IsHidden(const IPlayerState& player) const;
    bool IsLocked(const RankData& ranks, const IPlayerState& player) const;
    /// DateTime::MinValue() if the player owns the aircraft or no date unlocks it.
    Engine::DateTime GetUnlockDateTime(const IPlayerState& player) const;

    bool IsValidUpgradeInfo(const AircraftUpgradeInfo& upgrade) const;
    AircraftAttributes GetCurrentLevelAttributes(const AircraftLevels& levels) const;
    /// Returns only what the upgrades add, without the base attributes.
    AircraftAttributes GetUpgradedAttributes(const AircraftLevels& levels) const;
    AircraftAttributes ApplyUpgradeModifiersToAttributes(AircraftAttributes attributes,
                                                         const AircraftLevels& levels) const;
    /// Null if the part is unknown or has no such level.
    const AircraftPartUpgrade* GetUpgrade(std::string_view part, int level) const;
    /// Returns what the next level of the part would add. All 0 if the part has no next level.
    AircraftAttributes GetNextLevelUpgradeModifiers(std::string_view part, int currentLevel) const;
};

/// The catalogue of all aircraft, in the order of the configuration.
class AircraftData : public RemoteConfigurableData<Engine::OrderedMap<std::string, Aircraft>> {
public:
    using Catalogue = Engine::OrderedMap<std::string, Aircraft>;
    /// Aircraft of the catalogue. The pointers stay valid during the next load of this section, but not after the one
    /// that follows.
    using AircraftList = std::vector<const Aircraft*>;

    const Catalogue& Aircrafts() const { return RemoteConfig(); }
    /// Null if the id is unknown.
    const Aircraft* GetAircraftById(std::string_view id) const { return Aircrafts().Find(id); }

    /// Returns level 1 for every part.
    static AircraftLevels DefaultAircraftUpgrades();
    /// Returns the name of the part's icon. Empty if the part is unknown.
    static std::string GetAircraftPartImage(std::string_view part);
    /// Throws std::invalid_argument if the part is unknown.
    static UpgradePartName GetUpgradePartName(std::string_view part);

    /// Returns the attributes of the fully upgraded aircraft. All 0 if the id is unknown.
    AircraftAttributes GetAttributesMaxValuesForAircraft(std::string_view id) const;
    /// Returns the highest value of each attribute among all fully upgraded aircraft.
    AircraftAttributes GetAttributesMaxValues() const;

    AircraftList GetAllAircrafts() const;
    AircraftList GetAllAircraftsUntilTier(int maxTier) const;
    /// Returns the aircraft of a tier. If the tier is higher than any aircraft's, returns the aircraft of the highest
    /// tier.
    AircraftList GetAircraftsByTier(int64_t tier) const;
    AircraftList GetAllAircraftsOrderedByTier() const;

    /// Replaces prices, attributes, upgrades and unlock dates with those of the new economy.
    void SetupNewEconomyParameters(const NewEconomyConfiguration& economy, const CurrenciesData& currencies);
    static void OverrideAircraftAttributes(const NewEconomyConfiguration& economy,
                                           const NewEconomy::AircraftData& changes, Aircraft& aircraft);
};

}  // namespace Stratolance
