#pragma once

#include <string>

#include "data/PlayerState.h"
#include "engine/world/Ref.h"

namespace Stratolance {

/// Facts about the player that are added to analytics events. The metagame's caches provide them.
class IAnalyticsFacts : public Engine::Object {
public:
    virtual const IPlayerState& Player() const = 0;
    virtual std::string PlayerId() const = 0;
    virtual std::string ClanId() const = 0;
    virtual int LeagueIndex() const = 0;
    virtual int TotalBattles() const = 0;
    /// If the player isn't in a party, PartyId is empty and PartySize is 0.
    virtual std::string PartyId() const = 0;
    virtual int PartySize() const = 0;

    virtual int64_t HardCurrency() const = 0;
    virtual int64_t SoftCurrency() const = 0;
    virtual int64_t GetCurrencyBalance(std::string_view currencyId) const = 0;
};

}  // namespace Stratolance
