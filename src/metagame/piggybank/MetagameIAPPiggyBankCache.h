#pragma once

#include <cstdint>
#include <optional>

#include "engine/base/Time.h"
#include "metagame/cache/MetagameCache.h"

namespace protos {
class IAPPiggyBank;
}

namespace Stratolance {

class IAPPiggyBankData;
struct IAPPiggyBankConfig;

enum class IAPPiggyBankState { Empty, PartiallyEmpty, PartiallyFull, Full };

/// The player's piggy bank, which matches fill with points. The configuration of its level sets its size and value.
struct MetagameIAPPiggyBank {
    /// Level of the bank, starting at 0.
    int level = 0;
    int points = 0;
    /// Empty if the bank isn't full.
    std::optional<Engine::DateTime> fullAt;

    MetagameIAPPiggyBank() = default;
    explicit MetagameIAPPiggyBank(const protos::IAPPiggyBank& message);

    /// Returns the points, limited to what the bank can hold.
    int DisplayPoints(const IAPPiggyBankConfig& config) const;
    /// Returns the value of the points in hard currency.
    int64_t GetCurrentPrize(const IAPPiggyBankConfig& config) const;
    /// Returns how full the bank is, from 0 to 1.
    float GetBankFilling(const IAPPiggyBankConfig& config) const;
    IAPPiggyBankState GetState(const IAPPiggyBankConfig& config) const;
};

class MetagameIAPPiggyBankCache final : public MetagameCache<MetagameIAPPiggyBankCache> {
public:
    void UpdateCache(const protos::IAPPiggyBank& message);

    /// Empty before the first fetch.
    const std::optional<MetagameIAPPiggyBank>& Bank() const { return bank; }
    /// Returns whether the bank has been full for longer than this many seconds. The server then resets it.
    bool IsBankExpired(int seconds) const;
    /// Adds the points that the player has earned in a match.
    void AddDelta(int points, const IAPPiggyBankData& config);

private:
    std::optional<MetagameIAPPiggyBank> bank;
};

}  // namespace Stratolance
