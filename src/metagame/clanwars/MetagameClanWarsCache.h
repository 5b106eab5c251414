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
/// Converts the server's text. Returns None if it is unknown.
ClanWarStatus GetStatus(std::string_view status);

/// The clan that the player's clan fights against.
struct ClanWarOpponent {
    std::string id, name;
    /// Clan tag without brackets.
    std::string tag;
    int honor = 0, members = 0;
    protos::ClanBadge badge;
};

/// A war of the player's clan: past, current or planned.
struct MetagameClanWar {
    std::string warId;
    ClanWarStatus status = ClanWarStatus::None;
    Engine::DateTime startDate, endDate;
    int64_t score = 0, opponentScore = 0;
    ClanWarOpponent opponent;
    /// Quality of the lootboxes for a victory. Empty if there is no reward.
    std::optional<LootboxQuality> rewardLevel;
    int rewardCount = 0;
    int startingHonor = 0;
    /// Points of the players of both clans, highest first.
    std::vector<protos::ClanWarPlayerInfo> contributions;
    bool claimed = false;

    MetagameClanWar() = default;
    explicit MetagameClanWar(const protos::ClanWarInfo& message);

    bool HasBegun() const { return status != ClanWarStatus::None && status != ClanWarStatus::Waiting; }
    /// Returns the time until the war ends, or 0 if it has ended.
    Engine::TimeSpan TimeLeft() const;
    /// Returns by how much the result changes the clan's honor.
    int HonorDelta(const HonorCalibration& calibration) const;

    /// Wars are equal if their ids or start dates are, because a clan fights only one war at a time.
    friend bool operator==(const MetagameClanWar& a, const MetagameClanWar& b) {
        return a.warId == b.warId || a.startDate == b.startDate;
    }
};

/// Summary of a war that is over.
struct MetagameClanWarsHistoryEntry {
    std::string warId;
    Engine::DateTime startDate, endDate;
    ClanWarStatus result = ClanWarStatus::None;
    int64_t score = 0, opponentScore = 0;
    ClanWarOpponent opponent;

    explicit MetagameClanWarsHistoryEntry(const protos::ClanWarsHistoryEntry& message);
};

/// Wars of the player's clan: the current one, the next one and the history.
class MetagameClanWarsCache final : public MetagameCache<MetagameClanWarsCache> {
public:
    explicit MetagameClanWarsCache(const RemoteConfigCollection& configs) : configs(configs) {}

    /// Stores a war that was fetched, which may also be an older one that the player is looking at.
    const MetagameClanWar& UpdateCache(const protos::ClanWarInfo& message);
    void UpdateHistoryCache(const protos::ClanWarsHistory& message);
    /// Deletes everything. Called when the player leaves their clan or joins another one.
    void ForgetWars();

    // The following functions return null if there is no such war. The pointers are valid until the next change of the
    // cache.

    const MetagameClanWar* CurrentWar() const { return currentWarId ? wars.Find(*currentWarId) : nullptr; }
    const MetagameClanWar* NextWar() const { return nextWarId ? wars.Find(*nextWarId) : nullptr; }
    const MetagameClanWar* GetWar(std::string_view warId) const { return wars.Find(warId); }
    bool IsClanWarOngoing() const { return CurrentWar() && CurrentWar()->status == ClanWarStatus::Ongoing; }
    /// Past wars, newest first. Empty before the first fetch.
    const std::optional<std::vector<MetagameClanWarsHistoryEntry>>& HistoryEntries() const { return historyEntries; }

    /// Returns the start of the next war: of the one that the server has announced, or else according to the configured
    /// schedule. Empty if the server holds no wars.
    std::optional<Engine::DateTime> NextEventDate() const;
    /// Returns the time until NextEventDate, or 0 if it has passed. Empty if the server holds no wars.
    std::optional<Engine::TimeSpan> NextEventTimeLeft() const;

    void SetProcessing(std::string_view warId);
    void SetClaimed(std::string_view warId);

    /// Returns whether the wars must be fetched again.
    bool IsInvalidated() const { return IsTooOld(refreshedAt); }
    void Invalidate() { refreshedAt = {}; }
    bool IsHistoryInvalidated() const { return isHistoryInvalidated; }
    void InvalidateHistory() { isHistoryInvalidated = true; }
    /// Returns whether the war ended so long ago that the server should have its result by now.
    bool ShouldBeUpdated(const MetagameClanWar& war) const {
        return war.status == ClanWarStatus::Processing && IsTooOld(war.endDate);
    }

private:
    bool IsTooOld(Engine::DateTime date) const;
    void UpdateReferences(const MetagameClanWar& war);
    /// Returns whether the war is over but missing from the history, because the history was fetched before the war
    /// ended.
    bool IsMissingInHistory(const MetagameClanWar& war) const;

    const RemoteConfigCollection& configs;
    Engine::OrderedMap<std::string, MetagameClanWar> wars;
    std::optional<std::string> currentWarId, nextWarId;
    std::optional<std::vector<MetagameClanWarsHistoryEntry>> historyEntries;
    Engine::DateTime refreshedAt;
    bool isHistoryInvalidated = true;
};

}  // namespace Stratolance
