/*
 * Declares the adapter through which analytics reads the player's data without depending on the
 * cache classes.
 */
#pragma once

#include "analytics/AnalyticsFacts.h"

namespace Stratolance {

class MetagameCacheCollection;

/// Provides the player's data from the caches to analytics.
class MetagameAnalyticsFacts final : public IAnalyticsFacts {
public:
    explicit MetagameAnalyticsFacts(const MetagameCacheCollection& caches) : caches(caches) {}

    const IPlayerState& Player() const override;
    std::string PlayerId() const override;
    std::string ClanId() const override;
    int LeagueIndex() const override;
    int TotalBattles() const override;
    std::string PartyId() const override;
    int PartySize() const override;
    int64_t HardCurrency() const override;
    int64_t SoftCurrency() const override;
    int64_t GetCurrencyBalance(std::string_view currencyId) const override;

private:
    // Not owned: the collection must outlive this object. As a reference is kept, later changes in
    // the caches are seen without any update here.
    const MetagameCacheCollection& caches;
};

}  // namespace Stratolance
