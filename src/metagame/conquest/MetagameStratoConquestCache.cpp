/*
 * Holds the state of the conquest towers and predicts how it changes between two fetches. A
 * summary replaces all towers, while the replies to single actions adjust one tower or the last
 * card. Free runs and opening times are worked out from the clock on each call, so they stay right
 * when a day or an event ends without a fetch. Fees come from price tables, selected by the
 * player's tier and, for continues, by the retries so far. Changes to an unknown tower id are
 * ignored.
 */
#include "metagame/conquest/MetagameStratoConquestCache.h"

#include <algorithm>

#include "data/RemoteConfigCollection.h"
#include "data/events/StratoConquestData.h"
#include "libs/clock/AppDateTime.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "protocol/social/strato_conquest.pb.h"

namespace Stratolance {
namespace {

using Tower = StratoConquestTowerCache;

/// Returns a row of a price table. Indices beyond the end use the last row. Null if the table is empty.
template <class Rows>
auto RowAt(const Rows& rows, int index) -> decltype(&rows[0]) {
    // The check for an empty table must come first, because clamp needs an upper bound that isn't
    // below the lower one. With 3 rows, index 5 gives row 2 and index -1 gives row 0.
    return rows.empty() ? nullptr : &rows[std::clamp(index, 0, rows.size() - 1)];
}

std::optional<Price> PriceOf(const protos::CurrencyConfig* config) {
    if (!config) return std::nullopt;
    Price price;
    price.hard = config->hard();
    price.soft = config->soft();
    return price;
}

}  // namespace

// Goes through the other constructor with an empty summary, so that `config` points to an object
// here too. The methods below use it without a null check.
StratoConquestTowerCache::StratoConquestTowerCache() : StratoConquestTowerCache(protos::StratoConquestTowerSummary()) {}
StratoConquestTowerCache::StratoConquestTowerCache(const protos::StratoConquestTowerSummary& summary)
    : status(summary.status()),
      rewards(Reward::BuildReward(summary.rewards())),
      currentTerritory(summary.current_territory()),
      retryCount(summary.retry_count()),
      runId(summary.run_id()),
      config(std::make_shared<protos::StratoConquestTowerConfig>(summary.configs())) {
    SetFreeRuns(summary.free_runs_available());
}

void StratoConquestTowerCache::SetFreeRuns(int count) {
    freeRuns = count;
    // The count is worth nothing without its day, so both are set together. FreeRunsAvailable
    // compares this day with today.
    day = AppDateTime::UtcNow().Date();
}
int StratoConquestTowerCache::FreeRunsAvailable() const {
    // If 1 of 3 daily runs was left yesterday, this returns 3 today, although `freeRuns` is still
    // 1.
    return AppDateTime::UtcNow().Date() > day ? config->amount_of_free_runs_per_day() : freeRuns;
}

bool StratoConquestTowerCache::IsOngoing() const {
    // Waiting for the end decision counts as ongoing, because the player can still pay and draw
    // again.
    return status == StateDrawingCard || status == StateDrawCardAfterContinue || status == StateWaitingEndDecision ||
           status == StateWaitingClaimRewards;
}

bool StratoConquestTowerCache::IsValid() const {
    const int64_t now = AppDateTime::UtcNow().ToUnixSeconds();
    const protos::LiveOpsInfo& schedule = config->live_ops_info();
    if (now < schedule.start_date_unix()) return false;
    if (!schedule.has_end_date_unix()) return true;
    // The extension counts from the closing of the tower, not from the start of the run: a limit
    // of 24 hours adds 86400 seconds to the end date. The cast comes before the multiplication so
    // that it is done in 64 bits.
    const int64_t longer = IsOngoing() ? int64_t(config->run_time_limit_in_hours()) * 3600 : 0;
    return Engine::AddSaturated(schedule.end_date_unix().value(), longer) >= now;
}

int StratoConquestTowerCache::TerritoryCount() const {
    return config->territories_size();
}
Reward StratoConquestTowerCache::GetTerritoryReward(int territory) const {
    if (territory < 0 || territory >= TerritoryCount()) return {};
    return Reward::BuildReward(config->territories(territory).territory_reward());
}
Reward StratoConquestTowerCache::GetAccumulatedTerritoryRewards() const {
    Reward reward;
    // In territory 2 of 5, this merges the rewards of 0, 1 and 2. The upper bound guards against
    // an index beyond the configured territories. Without territories it is -1, and the reward
    // stays empty.
    for (int i = 0; i <= std::min(currentTerritory, TerritoryCount() - 1); ++i)
        reward.MergeReward(GetTerritoryReward(i));
    return reward;
}

void MetagameStratoConquestCache::UpdateCache(const protos::StratoConquestSummaryResult& summary) {
    // Towers missing from the summary disappear, and pointers from FindTower must not be kept
    // across this call.
    towers.clear();
    for (auto& tower : summary.towers()) towers[tower.key()] = Tower(tower.value());
    refreshedAt = AppDateTime::UtcNow();
    NotifyObservers();
}
void MetagameStratoConquestCache::UpdateCache(const std::string& towerId,
                                              const protos::StratoConquestStartResult& started) {
    if (Tower* tower = towers.Find(towerId)) {
        tower->runId = started.run_id();
        const bool wasPaid = started.paid().value() > 0;
        // A paid start means that no free run was left. Otherwise one is used up, counted from
        // today's number: with 3 runs a day and 0 left from yesterday, the first start today
        // leaves 2. SetFreeRuns also moves the count to the current day.
        tower->SetFreeRuns(wasPaid ? 0 : std::max(tower->FreeRunsAvailable() - 1, 0));
    }
    NotifyObservers();
}
void MetagameStratoConquestCache::UpdateCache(const protos::StratoConquestWithdrawnCardResult& card) {
    selectedCardReward = Reward::BuildReward(card.won_reward());
    otherCardsRewards.clear();
    for (auto& other : card.other_rewards()) otherCardsRewards.push_back(Reward::BuildReward(other));
    lostOnWithdraw = card.lose();
    NotifyObservers();
}
void MetagameStratoConquestCache::EndRun(const std::string& towerId) {
    if (Tower* tower = towers.Find(towerId)) {
        tower->rewards = {};
        tower->currentTerritory = tower->retryCount = 0;
        // Depends on the status before the end: leaving at the decision after a losing card is
        // giving up, and any other end is a finished run.
        tower->status =
            tower->status == Tower::StateWaitingEndDecision ? Tower::StatePlayerGaveUp : Tower::StateFinished;
    }
    NotifyObservers();
}

void MetagameStratoConquestCache::ChangeTowerStatus(const std::string& towerId, std::string_view status) {
    if (Tower* tower = towers.Find(towerId)) tower->status = status;
}
void MetagameStratoConquestCache::AdvanceTower(const std::string& towerId, bool lost) {
    Tower* tower = towers.Find(towerId);
    if (!tower) return;
    if (lost) {
        // The territory stays the same, so a paid continue resumes where the player lost.
        tower->status = Tower::StateWaitingEndDecision;
    } else if (tower->currentTerritory + 1 < tower->TerritoryCount()) {
        // With 5 territories, a win in territory 3 leads to 4. A win in 4 goes to the branch below
        // and leaves the index at 4, so that it remains a valid territory.
        ++tower->currentTerritory;
        tower->status = Tower::StateDrawingCard;
    } else {
        tower->status = Tower::StateWaitingClaimRewards;
    }
}
void MetagameStratoConquestCache::IncreaseRetries(const std::string& towerId) {
    if (Tower* tower = towers.Find(towerId)) ++tower->retryCount;
}
void MetagameStratoConquestCache::MergeWithCurrentRewards(const std::string& towerId, const Reward& reward) {
    if (Tower* tower = towers.Find(towerId)) tower->rewards.MergeReward(reward);
    NotifyObservers();
}

int MetagameStratoConquestCache::GetAvailableTowersAmount() const {
    return int(std::ranges::count_if(towers, [](auto& entry) { return entry.second.IsValid(); }));
}
bool MetagameStratoConquestCache::TowerHasOngoingRun(std::string_view towerId) const {
    const Tower* tower = FindTower(towerId);
    return tower && tower->IsOngoing();
}
bool MetagameStratoConquestCache::HasFreeRunAvailable() const {
    return std::ranges::any_of(towers, [](auto& entry) {
        const Tower& tower = entry.second;
        // Towers configured without daily free runs are left out, whatever count the server sent
        // for them.
        return tower.IsValid() && tower.config->amount_of_free_runs_per_day() > 0 && tower.FreeRunsAvailable() > 0;
    });
}

std::optional<Price> MetagameStratoConquestCache::GetEntryFee(std::string_view towerId) const {
    const Tower* tower = FindTower(towerId);
    // Tiers start at 1 and rows at 0. Tiers above the table pay the price of its last row.
    return tower ? PriceOf(RowAt(tower->config->prices().entry_fee(), player.Tier() - 1)) : std::nullopt;
}
std::optional<Price> MetagameStratoConquestCache::GetContinueFee(std::string_view towerId) const {
    const Tower* tower = FindTower(towerId);
    const auto* prices = tower ? RowAt(tower->config->prices().continue_fee(), player.Tier() - 1) : nullptr;
    // The tier selects a price list, and the number of retries selects the price in it. With
    // prices 10, 20 and 30, the first continue costs 10, the third 30, and later ones stay at 30.
    // Callers must therefore read the fee before they count the retry.
    return prices ? PriceOf(RowAt(prices->price(), tower->retryCount)) : std::nullopt;
}

bool MetagameStratoConquestCache::IsInvalidated() const {
    const double age = (AppDateTime::UtcNow() - refreshedAt).TotalSeconds();
    // The limit itself still counts as fresh: with 60 seconds configured, the towers are outdated
    // only after more than 60.
    return age > double(configs.StratoConquest().StratoConquestConfig().cacheTimeInSeconds);
}

}  // namespace Stratolance
