#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace protos {
class SplitServer;
}

namespace Stratolance {

struct Rank;

/// What the configuration's rules ask about the local player. The metagame's caches answer it.
class IPlayerState {
public:
    virtual ~IPlayerState() = default;

    virtual int64_t XP() const = 0;
    virtual int Tier() const = 0;
    /// Null while unknown.
    virtual const Stratolance::Rank* Rank() const = 0;
    /// When the account was made, in seconds since 1970.
    virtual int64_t CreatedAtUnix() const = 0;
    /// Null for a player without one.
    virtual const protos::SplitServer* Server() const = 0;
    virtual bool HasDivAduzPass() const = 0;
    virtual bool CanExtendDivAduz() const = 0;
    /// The multiplier set last, also when its time is over.
    virtual double RewardsMultiplier() const = 0;

    /// Catalogue ids, in the order in which the aircraft came.
    virtual std::vector<std::string> OwnedAircrafts() const = 0;
    virtual bool IsOwned(std::string_view aircraftId) const = 0;

    virtual bool IsEnergyFull() const = 0;
    /// Whether the oldest lootbox that is being opened still takes time.
    virtual bool IsLootboxDeliveryRunning() const = 0;
    /// The same for the upgrade of the selected aircraft.
    virtual bool IsUpgradeDeliveryRunning() const = 0;
};

}  // namespace Stratolance
