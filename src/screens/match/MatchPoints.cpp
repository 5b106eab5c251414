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

void MatchPoints::Fetch(MetagameCacheCollection& caches, MetagameRequestorCollection& requestors, Show showBattlePasses,
                        Show showCup) {
    std::map<int64_t, int64_t> before;
    for (const MetagameBattlePass* pass : caches.battlePass->SortedBattlePasses()) {
        before[pass->id] = pass->currentExperience;
    }
    requestors.battlePass->RefreshBattlePasses(true, [=, &caches](bool) {
        int64_t sum = 0;
        for (const MetagameBattlePass* pass : caches.battlePass->SortedBattlePasses()) {
            const auto known = before.find(pass->id);
            // The match also counts if it ended after a season did. Then its points are the first ones of the next.
            const int64_t points = pass->currentExperience - (known == before.end() ? 0 : known->second);
            if (points <= 0 || before.empty()) continue;
            ReportBattlePass(*pass, points);
            sum += points;
        }
        if (sum > 0) showBattlePasses(sum);
    });

    const MetagameStratoCupCache& cup = *caches.stratoCup;
    if (cup.Score() < 0) return;  // it was never fetched, so nobody knows what the match has added
    requestors.stratoCup->GetPlayerPerformance([=, &cup, id = cup.StratoCupUniqueId(), score = cup.Score()] {
        const int64_t points = cup.Score() - (cup.StratoCupUniqueId() == id ? score : 0);
        if (points <= 0) return;
        AnalyticsManager::PlayerEventScore(cup.StratoCupUniqueId(), points);
        showCup(points);
    });
}

void MatchPoints::ReportBattlePass(const MetagameBattlePass& pass, int64_t points) {
    AnalyticsEvent("PlayerBattlePassScore")("EventId", pass.id)("ScoreDelta", points)("NewScore",
                                                                                      pass.currentExperience)
        .Send();
}

}  // namespace Stratolance
