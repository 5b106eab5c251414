#pragma once

#include <optional>
#include <string>
#include <vector>

#include "data/items/LootboxQuality.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Time.h"
#include "metagame/cache/MetagameCache.h"
#include "protocol/social/clan_war_info.pb.h"

namespace Stratolance {

class RemoteConfigCollection;
struct HonorCalibration;

enum class ClanWarStatus { None, Waiting, Ongoing, Processing, Victory, Defeat };
/// None for an unknown word.
ClanWarStatus GetStatus(std::string_view status);

/// The other side.
struct ClanWarOpponent {
    std::string id, name;
    /// Without brackets.
    std::string tag;
    int honor = 0, members = 0;
    protos::ClanBadge badge;
};

/// A war of the player's clan.
struct MetagameClanWar {
    std::string warId;
    ClanWarStatus status = ClanWarStatus::None;
    Engine::DateTime startDate, endDate;
    int64_t score = 0, opponentScore = 0;
    ClanWarOpponent opponent;
    /// What a victory brings; none for nothing.
    std::optional<LootboxQuality> rewardLevel;
    int rewardCount = 0;
    int startingHonor = 0;
    /// Of both clans' players, the best first.
    std::vector<protos::ClanWarPlayerInfo> contributions;
    bool claimed = false;

    MetagameClanWar() = default;
    explicit MetagameClanWar(const protos::ClanWarInfo& message);

    /// Never negative.
    Engine::TimeSpan TimeLeft() const;
    /// What the war does to the clan's honor.
    int HonorDelta(const HonorCalibration& calibration) const;

    /// A clan fights one war at a time.
    friend bool operator==(const MetagameClanWar& a, const MetagameClanWar& b) {
        return a.warId == b.warId || a.startDate == b.startDate;
    }
};

/// A war of earlier days.
struct MetagameClanWarsHistoryEntry {
    std::string warId;
    Engine::DateTime startDate, endDate;
    ClanWarStatus result = ClanWarStatus::None;
    int64_t score = 0, opponentScore = 0;
    ClanWarOpponent opponent;

    explicit MetagameClanWarsHistoryEntry(const protos::ClanWarsHistoryEntry& message);
};

class MetagameClanWarsCache final : public MetagameCache<MetagameClanWarsCache> {
public:
    explicit MetagameClanWarsCache(const RemoteConfigCollection& configs) : configs(configs) {}

    /// The clan's own, or an older one that somebody looks at.
    const MetagameClanWar& UpdateCache(const protos::ClanWarInfo& message);
    void UpdateHistoryCache(const protos::ClanWarsHistory& message);
    /// The player has left the clan, or joined another one: nothing here is his any more.
    void ForgetWars();

    // Null when there is none. Good until the next change.

    const MetagameClanWar* CurrentWar() const { return currentWarId ? wars.Find(*currentWarId) : nullptr; }
    const MetagameClanWar* NextWar() const { return nextWarId ? wars.Find(*nextWarId) : nullptr; }
    const MetagameClanWar* GetWar(std::string_view warId) const { return wars.Find(warId); }
    bool IsClanWarOngoing() const { return CurrentWar() && CurrentWar()->status == ClanWarStatus::Ongoing; }
    /// The newest first, as the server sends them; none before the first fetch.
    const std::optional<std::vector<MetagameClanWarsHistoryEntry>>& HistoryEntries() const { return historyEntries; }

    /// When a war begins that lies ahead: by the calendar, as long as the server has told of none.
    Engine::DateTime NextEventDate() const;
    /// Never negative.
    Engine::TimeSpan NextEventTimeLeft() const;

    void SetProcessing(std::string_view warId);
    void SetClaimed(std::string_view warId);

    /// Whether what is here has become too old.
    bool IsInvalidated() const { return IsTooOld(refreshedAt); }
    void Invalidate() { refreshedAt = {}; }
    bool IsHistoryInvalidated() const { return isHistoryInvalidated; }
    void InvalidateHistory() { isHistoryInvalidated = true; }
    /// Whether the result of a war should be there by now.
    bool ShouldBeUpdated(const MetagameClanWar& war) const {
        return war.status == ClanWarStatus::Processing && IsTooOld(war.endDate);
    }

private:
    bool IsTooOld(Engine::DateTime date) const;
    void UpdateReferences(const MetagameClanWar& war);
    /// It is over, and the past wars were fetched before that.
    bool IsMissingInHistory(const MetagameClanWar& war) const;

    const RemoteConfigCollection& configs;
    Engine::OrderedMap<std::string, MetagameClanWar> wars;
    std::optional<std::string> currentWarId, nextWarId;
    std::optional<std::vector<MetagameClanWarsHistoryEntry>> historyEntries;
    Engine::DateTime refreshedAt;
    bool isHistoryInvalidated = true;
};

}  // namespace Stratolance
