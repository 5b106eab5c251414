/*
 * Stores clan wars by id, decides which of them is the current and which the next one, and keeps
 * the history of past wars beside them. A war from the server replaces its stored copy, then the
 * two references are worked out again, and the history is marked as outdated if it lacks a war
 * that has ended. Dates and time left are measured against the app's UTC clock. The setters change
 * single fields between server updates.
 */
#include "metagame/clanwars/MetagameClanWarsCache.h"

#include <algorithm>
#include <stdexcept>

#include "data/RemoteConfigCollection.h"
#include "data/social/ClanWarsData.h"
#include "libs/clock/AppDateTime.h"
#include "libs/logging/Logger.h"

namespace Stratolance {
namespace {

// Running wars and history entries are separate message types with the same opponent fields. The
// values are matched by position, so their order must follow the members of ClanWarOpponent.
template <class Message>
ClanWarOpponent OpponentOf(const Message& message) {
    return {message.opponent_id(),    message.opponent_name(),    message.opponent_tag(),
            message.opponent_honor(), message.opponent_members(), message.opponent_badge()};
}

Engine::TimeSpan TimeUntil(Engine::DateTime date) {
    // Never negative: a date five minutes ago gives zero.
    return std::max(Engine::TimeSpan(), date - AppDateTime::UtcNow());
}

}  // namespace

ClanWarStatus GetStatus(std::string_view status) {
    if (status == "waiting") return ClanWarStatus::Waiting;
    if (status == "ongoing") return ClanWarStatus::Ongoing;
    if (status == "processing") return ClanWarStatus::Processing;
    if (status == "victory") return ClanWarStatus::Victory;
    if (status == "defeat") return ClanWarStatus::Defeat;
    // An empty or unknown status ends up here and doesn't cause an error.
    return ClanWarStatus::None;
}

MetagameClanWar::MetagameClanWar(const protos::ClanWarInfo& message)
    : warId(message.war_id()),
      status(GetStatus(message.status())),
      startDate(Engine::DateTime::FromUnixSeconds(message.start_date())),
      endDate(Engine::DateTime::FromUnixSeconds(message.end_date())),
      score(message.score()),
      opponentScore(message.opponent_score()),
      opponent(OpponentOf(message)),
      rewardCount(message.reward_count()),
      startingHonor(message.starting_honor()),
      contributions(message.contributions().begin(), message.contributions().end()),
      claimed(message.claimed()) {
    // A war without a reward level is a normal case and isn't logged.
    if (message.reward_level().empty()) return;
    try {
        rewardLevel = LootboxQuality::FromString(message.reward_level());
    } catch (const std::invalid_argument& error) {
        // An unknown level costs the war only its reward level. The rest of it stays usable.
        Logger::LogError("[MetagameClanWarsCache] War {0} has no reward: {1}", warId, error.what());
    }
}

Engine::TimeSpan MetagameClanWar::TimeLeft() const {
    return TimeUntil(endDate);
}

int MetagameClanWar::HonorDelta(const HonorCalibration& calibration) const {
    // Only a victory is passed on as won. A war that is still running is calculated as not won.
    return calibration.Delta(status == ClanWarStatus::Victory, score, opponentScore, startingHonor, opponent.honor);
}

MetagameClanWarsHistoryEntry::MetagameClanWarsHistoryEntry(const protos::ClanWarsHistoryEntry& message)
    : warId(message.war_id()),
      startDate(Engine::DateTime::FromUnixSeconds(message.start_date())),
      endDate(Engine::DateTime::FromUnixSeconds(message.end_date())),
      result(GetStatus(message.result())),
      score(message.score()),
      opponentScore(message.opponent_score()),
      opponent(OpponentOf(message)) {}

const MetagameClanWar& MetagameClanWarsCache::UpdateCache(const protos::ClanWarInfo& message) {
    // Replaces the whole entry, so a status or claim that was set locally gives way to what the
    // server says.
    MetagameClanWar& war = wars[message.war_id()] = MetagameClanWar(message);
    UpdateReferences(war);
    if (IsMissingInHistory(war)) InvalidateHistory();
    refreshedAt = AppDateTime::UtcNow();
    NotifyObservers();
    return war;
}

void MetagameClanWarsCache::UpdateReferences(const MetagameClanWar& war) {
    // A start date of Unix time 0 stands for no date. A current war that has begun survives this
    // branch.
    if (!war.HasBegun() && war.startDate == Engine::DateTime::FromUnixSeconds(0)) {
        // The server plans no war. If it did before, that one won't take place.
        nextWarId.reset();
        if (CurrentWar() && !CurrentWar()->HasBegun()) currentWarId.reset();
        return;
    }
    const bool isRunning = war.status == ClanWarStatus::Ongoing || war.status == ClanWarStatus::Processing;
    const bool isAhead = war.startDate > AppDateTime::UtcNow();
    // An old war that the player is looking at must not become the current one.
    if (isRunning || isAhead || (CurrentWar() && *CurrentWar() == war)) {
        currentWarId = war.warId;
    } else if (!CurrentWar() && (!NextWar() || war.startDate > NextWar()->startDate)) {
        // Reached only by a war that is neither running nor ahead, while there is no current one.
        // Among several the latest start wins: wars from day 3 and day 5 leave the one from day 5,
        // whichever arrives first.
        nextWarId = war.warId;
    }
    // A war stored as the next one becomes current once it is running, and must not fill both
    // places.
    if (CurrentWar() && NextWar() && *CurrentWar() == *NextWar()) nextWarId.reset();
}

bool MetagameClanWarsCache::IsMissingInHistory(const MetagameClanWar& war) const {
    // Only a decided war can be missing. Without a loaded history the result is false, as there is
    // no list to compare with.
    const bool isOver = war.status == ClanWarStatus::Victory || war.status == ClanWarStatus::Defeat;
    return isOver && historyEntries &&
           std::ranges::find(*historyEntries, war.warId, &MetagameClanWarsHistoryEntry::warId) == historyEntries->end();
}

void MetagameClanWarsCache::ForgetWars() {
    wars.clear();
    currentWarId.reset();
    nextWarId.reset();
    historyEntries.reset();
    // Emptying the data isn't enough: both parts are also marked as outdated so that they don't
    // pass for fresh data of the new clan.
    Invalidate();
    InvalidateHistory();
    NotifyObservers();
}

void MetagameClanWarsCache::UpdateHistoryCache(const protos::ClanWarsHistory& message) {
    // An empty list still counts as loaded, which differs from the unset state after ForgetWars.
    historyEntries.emplace(message.entries().begin(), message.entries().end());
    isHistoryInvalidated = false;
    NotifyObservers();
}

std::optional<Engine::DateTime> MetagameClanWarsCache::NextEventDate() const {
    const std::vector<ClanWar>& events = configs.ClanWars().Events();
    // A war that the server has announced takes precedence over the configured events. Wars that
    // have already started are skipped.
    for (const MetagameClanWar* war : {NextWar(), CurrentWar()}) {
        if (war && war->startDate > AppDateTime::UtcNow()) return war->startDate;
    }
    if (events.empty()) return std::nullopt;
    // Starts at the largest date so that the first event replaces it. Events in 5 and 2 days give
    // the one in 2 days, and the check above keeps this start value from being returned for an
    // empty list.
    Engine::DateTime next = Engine::DateTime::MaxValue();
    for (const ClanWar& event : events) next = std::min(next, event.NextStartDate());
    return next;
}
std::optional<Engine::TimeSpan> MetagameClanWarsCache::NextEventTimeLeft() const {
    const auto next = NextEventDate();
    return next ? std::optional(TimeUntil(*next)) : std::nullopt;
}

void MetagameClanWarsCache::SetProcessing(std::string_view warId) {
    // An unknown id changes no war, but observers are notified all the same.
    if (MetagameClanWar* war = wars.Find(warId)) war->status = ClanWarStatus::Processing;
    NotifyObservers();
}
void MetagameClanWarsCache::SetClaimed(std::string_view warId) {
    if (MetagameClanWar* war = wars.Find(warId)) war->claimed = true;
    NotifyObservers();
}

bool MetagameClanWarsCache::IsTooOld(Engine::DateTime date) const {
    auto lifetime = Engine::TimeSpan::FromSeconds(configs.ClanWars().RemoteConfig().cacheTimeInSeconds);
    // The limit itself is still fresh: with a lifetime of 60 seconds, data is too old only after
    // more than 60.
    return AppDateTime::UtcNow() - date > lifetime;
}

}  // namespace Stratolance
