#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "data/aircraft/AircraftAttributes.h"
#include "data/economy/CurrenciesData.h"
#include "engine/base/Time.h"

namespace protos {
class AircraftAttributes;
class AircraftInfo;
class CalendarBasedUnlockable;
class NewEconomyConfig;
class PurchaseGenericCurrencyInfo;
class SplitServer;
}  // namespace protos

namespace Stratolance {
namespace NewEconomy {

/// When something shows up and when it can be had, counted from the making of the player's game server by the device's
/// own clock. Without a server it has long been there.
class CalendarBasedUnlockable {
public:
    enum class TimeUnitEnum { Minutes, Hours, Days };

    int timeToShow = 0, timeToUnlock = 0;
    TimeUnitEnum timeUnit = TimeUnitEnum::Minutes;

    CalendarBasedUnlockable() = default;
    explicit CalendarBasedUnlockable(const protos::CalendarBasedUnlockable& message);
    void Describe(Engine::Fields& fields);

    /// The smallest time span for a unit without a name.
    Engine::TimeSpan GetTimePropertyAsTimeSpan(int count) const;
    bool IsHiddenForServer(const protos::SplitServer* server) const;
    bool IsLockedForServer(const protos::SplitServer* server) const;
    Engine::DateTime GetUnlockDateForServer(const protos::SplitServer* server) const;

private:
    std::optional<Engine::TimeSpan> Span(int count) const;
};

/// The price of an aircraft in shards.
struct PurchaseGenericCurrencyInfo {
    std::string currencyId;
    int64_t cost = 0;
};

/// What the new economy changes about an aircraft; what the server left out stays as the catalogue has it.
struct AircraftData {
    using Rarity = ShardRarity;

    std::string aircraftId;
    std::optional<NewEconomy::PurchaseGenericCurrencyInfo> purchaseGenericCurrencyInfo;
    std::optional<CalendarBasedUnlockable> aircraftUnlockData;
    Rarity aircraftRarity = Rarity::Rare;
    std::optional<AircraftAttributes> aircraftAttributes;
    /// What each level of a part adds.
    Engine::OrderedMap<std::string, AircraftAttributes> upgradePartAttributes;

    AircraftData() = default;
    AircraftData(const std::string& aircraftId, const protos::AircraftInfo& message);
};

/// Fixes how prices grow with the player's tier; below 1 they grow as configured.
struct TierMultiplierOverride {
    int decals = 0, paintJobs = 0;
};

}  // namespace NewEconomy

/// The economy in which aircraft cost shards, rise in stars and appear by the calendar. From the login; never changes.
class NewEconomyConfiguration {
public:
    bool enabled = false;
    Engine::OrderedMap<std::string, NewEconomy::AircraftData> aircrafts;
    /// Upper bounds of all player tiers but the last.
    std::vector<int64_t> tierXPRange;
    NewEconomy::TierMultiplierOverride tierMultiplierOverride;
    /// In soft currency, for part levels 1, 2, …
    std::vector<int64_t> aircraftUpgradeCosts;
    bool enablePowerLeaderboard = false;

    NewEconomyConfiguration() = default;
    explicit NewEconomyConfiguration(const protos::NewEconomyConfig& message);

    bool IsPowerLeaderboardEnable() const { return enablePowerLeaderboard; }
    /// 0 when there are no bounds.
    int CalculatePlayerTierBasedOnXP(int64_t xp) const;
};

}  // namespace Stratolance
