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

/// The bank that matches fill with points. What it is worth depends on the configuration of its level.
struct MetagameIAPPiggyBank {
    /// From 0.
    int level = 0;
    int points = 0;
    /// None while it isn't full.
    std::optional<Engine::DateTime> fullAt;

    MetagameIAPPiggyBank() = default;
    explicit MetagameIAPPiggyBank(const protos::IAPPiggyBank& message);

    /// Never more than fit in.
    int DisplayPoints(const IAPPiggyBankConfig& config) const;
    /// In hard currency.
    int64_t GetCurrentPrize(const IAPPiggyBankConfig& config) const;
    /// From 0 to 1.
    float GetBankFilling(const IAPPiggyBankConfig& config) const;
    IAPPiggyBankState GetState(const IAPPiggyBankConfig& config) const;
};

class MetagameIAPPiggyBankCache final : public MetagameCache<MetagameIAPPiggyBankCache> {
public:
    void UpdateCache(const protos::IAPPiggyBank& message);

    /// None until it was fetched.
    const std::optional<MetagameIAPPiggyBank>& Bank() const { return bank; }
    /// Whether it has been full for so long that the server empties it.
    bool IsBankExpired(int seconds) const;
    /// What a match brought.
    void AddDelta(int points, const IAPPiggyBankData& config);

private:
    std::optional<MetagameIAPPiggyBank> bank;
};

}  // namespace Stratolance
