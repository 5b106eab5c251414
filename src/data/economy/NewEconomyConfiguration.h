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

/// Times at which an aircraft is shown and unlocked, counted from the creation of the player's game server. Uses the
/// device's clock. For players on the oldest server, which is passed as null, everything is unlocked.
class CalendarBasedUnlockable {
public:
    enum class TimeUnitEnum { Minutes, Hours, Days };

    int timeToShow = 0, timeToUnlock = 0;
    TimeUnitEnum timeUnit = TimeUnitEnum::Minutes;

    CalendarBasedUnlockable() = default;
    explicit CalendarBasedUnlockable(const protos::CalendarBasedUnlockable& message);
    void Describe(Engine::Fields& fields);

    /// TimeSpan::MinValue() if the time unit is unknown.
    Engine::TimeSpan GetTimePropertyAsTimeSpan(int count) const;
    bool IsHiddenForServer(const protos::SplitServer* server) const;
    bool IsLockedForServer(const protos::SplitServer* server) const;
    Engine::DateTime GetUnlockDateForServer(const protos::SplitServer* server) const;

private:
    std::optional<Engine::TimeSpan> Span(int count) const;
};

/// Price in shards or another generic currency.
struct PurchaseGenericCurrencyInfo {
    std::string currencyId;
    int64_t cost = 0;
};

/// Changes that the new economy makes to an aircraft. Fields that the server left out keep the values of the catalogue.
struct AircraftData {
    using Rarity = ShardRarity;

    std::string aircraftId;
    std::optional<NewEconomy::PurchaseGenericCurrencyInfo> purchaseGenericCurrencyInfo;
    std::optional<CalendarBasedUnlockable> aircraftUnlockData;
    Rarity aircraftRarity = Rarity::Rare;
    std::optional<AircraftAttributes> aircraftAttributes;
    /// Attributes that each level of a part adds, by part name.
    Engine::OrderedMap<std::string, AircraftAttributes> upgradePartAttributes;

    AircraftData() = default;
    AircraftData(const std::string& aircraftId, const protos::AircraftInfo& message);
};

/// Factors by which prices grow with the player's tier, in place of the configured ones. Values below 1 are ignored.
struct TierMultiplierOverride {
    int decals = 0, paintJobs = 0;
};

}  // namespace NewEconomy

/// Configuration of the new economy, in which aircraft cost shards, are improved with stars and are unlocked by date.
/// Comes with the login. An update replaces the whole object.
class NewEconomyConfiguration {
public:
    bool enabled = false;
    Engine::OrderedMap<std::string, NewEconomy::AircraftData> aircrafts;
    /// Highest experience of each player tier. The last tier has no limit and no entry.
    std::vector<int64_t> tierXPRange;
    NewEconomy::TierMultiplierOverride tierMultiplierOverride;
    /// Cost of each level of a part in soft currency, beginning with level 1.
    std::vector<int64_t> aircraftUpgradeCosts;
    bool enablePowerLeaderboard = false;

    NewEconomyConfiguration() = default;
    explicit NewEconomyConfiguration(const protos::NewEconomyConfig& message);

    bool IsPowerLeaderboardEnable() const { return enablePowerLeaderboard; }
    /// Returns 0 if tierXPRange is empty.
    int CalculatePlayerTierBasedOnXP(int64_t xp) const;
};

}  // namespace Stratolance
