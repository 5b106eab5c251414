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

/// Data of the local player that the configuration's rules depend on. Implemented by the metagame's caches.
class IPlayerState {
public:
    virtual ~IPlayerState() = default;

    virtual int64_t XP() const = 0;
    virtual int Tier() const = 0;
    /// Null if the ranks aren't loaded yet.
    virtual const Stratolance::Rank* Rank() const = 0;
    /// Time at which the account was created, in Unix seconds.
    virtual int64_t CreatedAtUnix() const = 0;
    /// Null if the player is on the oldest game server.
    virtual const protos::SplitServer* Server() const = 0;
    virtual bool HasDivAduzPass() const = 0;
    virtual bool CanExtendDivAduz() const = 0;
    /// Returns the last multiplier that was set, even if it has expired.
    virtual double RewardsMultiplier() const = 0;

    /// Returns the catalogue ids, in the order in which the player got the aircraft.
    virtual std::vector<std::string> OwnedAircrafts() const = 0;
    virtual bool IsOwned(std::string_view aircraftId) const = 0;

    virtual bool IsEnergyFull() const = 0;
    /// Returns whether the first lootbox in the list of deliveries still needs time to open.
    virtual bool IsLootboxDeliveryRunning() const = 0;
    /// Returns whether an upgrade of the selected aircraft is still being delivered.
    virtual bool IsUpgradeDeliveryRunning() const = 0;
    /// Returns whether online matches cost energy. The server's operator can switch that off.
    virtual bool NeedsEnergy() const = 0;
};

}  // namespace Stratolance
