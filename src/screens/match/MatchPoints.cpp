/*
 * Works out how many battle pass and cup points a match has brought, by remembering the cached
 * scores, fetching new ones and subtracting. The requests for passes and cup don't wait for each
 * other. The two report functions handle points that are already known.
 */
#include "screens/match/MatchPoints.h"

#include <map>

#include "analytics/AnalyticsEvent.h"
#include "metagame/battlepass/MetagameBattlePassCache.h"
#include "metagame/battlepass/MetagameBattlePassRequestor.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/cup/MetagameStratoCupCache.h"
#include "metagame/cup/MetagameStratoCupRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"

namespace Stratolance {

void MatchPoints::Fetch(MetagameCacheCollection& caches, MetagameRequestorCollection& requestors, Show showBattlePass,
                        Show showCup) {
    std::map<int64_t, int64_t> before;
    for (const MetagameBattlePass* pass : caches.battlePass->SortedBattlePasses()) {
        before[pass->id] = pass->currentExperience;
    }
    const bool isKnown = !before.empty();  // otherwise, nobody knows what the match has added
    // The callback keeps its own copy of the old scores, but only a reference to the caches, which
    // must therefore outlive the request.
    requestors.battlePass->RefreshBattlePasses(true, [=, &caches](bool) {
        int64_t shown = 0;
        for (const MetagameBattlePass* pass : caches.battlePass->SortedBattlePasses()) {
            // A season that has begun during the match had no points before.
            const auto known = before.find(pass->id);
            // If one pass rises from 100 to 130 and a new one has 20, the sum shown is 50.
            const int64_t points = pass->currentExperience - (known == before.end() ? 0 : known->second);
            if (!isKnown || points <= 0) continue;
            shown += points;
        }
        if (shown > 0) showBattlePass(shown);
    });

    const MetagameStratoCupCache& cup = *caches.stratoCup;
    if (cup.Score() < 0) return;  // it was never fetched, so nobody knows what the match has added
    requestors.stratoCup->GetPlayerPerformance([=, &cup, id = cup.StratoCupUniqueId(), score = cup.Score()] {
        // Another id means that a new cup has begun, so its whole score counts. With 40 points
        // before and 55 now, the same cup gives 15 and a new one 55.
        const int64_t points = cup.Score() - (cup.StratoCupUniqueId() == id ? score : 0);
        if (points > 0) showCup(points);
    });
}

void MatchPoints::ReportBattlePass(const MetagameBattlePass& pass, int64_t points) {
    AnalyticsEvent("PlayerBattlePassScore")("EventId", pass.id)("ScoreDelta", points)("NewScore",
                                                                                      pass.currentExperience)
        .Send();
}

void MatchPoints::ReportCup(const MetagameStratoCupCache& cup, int64_t points) {
    // Without an active cup, the event uses the id that the cache holds.
    const std::optional<Cup> active = cup.GetActiveCup();
    AnalyticsManager::PlayerEventScore(active ? active->EventId() : cup.StratoCupUniqueId(), points);
}

}  // namespace Stratolance
