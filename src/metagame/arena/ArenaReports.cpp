/*
 * Builds the analytics events of the arena from the state in MetagameArenaCache and sends them.
 * Players and squads become JSON that is attached to the event as text. The battle reports
 * describe a match that is already in the cache, so they must be called after its result has been
 * stored there.
 */
#include "metagame/arena/ArenaReports.h"

#include "analytics/AnalyticsEvent.h"
#include "metagame/arena/MetagameArenaCache.h"

namespace Stratolance {
namespace {

Engine::Json EntryReport(const ArenaPlayerEntry& entry) {
    return {{"PlayerId", entry.id},
            {"PlayerRank", entry.position},
            {"SquadPower", entry.squadPower},
            {"Trophies", entry.trophies}};
}

Engine::Json SquadReport(const ArenaSquadInfo& squad) {
    using Engine::Detail::WriteFloat;
    // Starts as an explicit object, so a squad without aircraft is reported as an empty object and
    // not as null.
    Engine::Json aircrafts = Engine::Json::object();
    for (const ArenaAircraft& one : squad.aircraft) {
        const ArenaAircraftAttributes& attributes = one.attributes;
        // Keyed by slot, so a second aircraft with the same slot would replace the first. A
        // missing paint job is written as null instead of an empty string.
        aircrafts[one.slot] = {{"Slot", one.slot},
                               {"AircraftId", one.aircraftId},
                               {"DecalIds", one.decalIds},
                               {"PaintJobId", one.paintJobId.empty() ? Engine::Json() : Engine::Json(one.paintJobId)},
                               {"ArenaAircraftAttributes",
                                {{"Durability", attributes.durability},
                                 {"Speed", WriteFloat(attributes.speed)},
                                 {"Maneuverability", WriteFloat(attributes.maneuverability)},
                                 {"DodgeChance", WriteFloat(attributes.dodgeChance)},
                                 {"FireRate", WriteFloat(attributes.fireRate)},
                                 {"Power", attributes.power}}}};
    }
    return {{"PlayerId", squad.playerId}, {"ArenaAircrafts", std::move(aircrafts)}};
}

// Starts an event with the two parameters that the opponent list events share. It is returned
// unsent, so the caller must add its own parameters and call Send.
AnalyticsEvent ArenaEvent(const char* id, const MetagameArenaCache& arena, int64_t playerPower) {
    AnalyticsEvent event(id);
    event("PlayerRank", arena.LocalPosition())("PlayerPower", playerPower);
    return event;
}

}  // namespace

void ArenaReports::ArenaEntered(const MetagameArenaCache& arena) {
    if (!arena.ArenaInfo()) return;
    // Goes through the getter so that, once the daily reset has passed, the event reports the new
    // day's free attempts even if the arena hasn't been fetched again.
    const DailyMatchCountData count = arena.ArenaInfo()->GetDailyMatchCountData();
    AnalyticsEvent event("ArenaEntered");
    event("PlayerRank", arena.LocalPosition())("FreeAttemptsRemaining", count.freeMatchCount);
    event("PaidAttemptsRemaining", count.paidMatchCount)("ArenaSeasonId", arena.ArenaInfo()->seasonId).Send();
}

void ArenaReports::ArenaOpponentListDisplayed(const MetagameArenaCache& arena, int64_t playerPower) {
    if (!arena.ArenaInfo()) return;
    // An explicit array makes an empty line-up appear as an empty list and not as null.
    Engine::Json opponents = Engine::Json::array();
    for (const ArenaPlayerEntry& one : arena.ArenaInfo()->challengeLineup) opponents.push_back(EntryReport(one));
    ArenaEvent("ArenaOpponentListDisplayed", arena, playerPower)("Opponents", Engine::JsonText(opponents)).Send();
}
void ArenaReports::ArenaOpponentListRefreshed(const MetagameArenaCache& arena, int64_t playerPower, int64_t costHard) {
    ArenaEvent("ArenaOpponentListRefreshed", arena, playerPower)("RefreshCostHard", costHard).Send();
}
void ArenaReports::ArenaOpponentSelected(const MetagameArenaCache& arena, int64_t playerPower,
                                         const ArenaPlayerEntry& opponent) {
    if (!arena.ArenaInfo()) return;
    const std::vector<ArenaPlayerEntry>& lineup = arena.ArenaInfo()->challengeLineup;
    // Compares ids and not addresses, so the caller may pass a copy of the entry. The reported
    // position starts at 0 and equals the size of the line-up if the opponent is no longer in it.
    const auto place = std::ranges::find(lineup, opponent.id, &ArenaPlayerEntry::id);
    AnalyticsEvent event = ArenaEvent("ArenaOpponentSelected", arena, playerPower);
    event("Opponent", Engine::JsonText(EntryReport(opponent)));
    // Positive if the opponent is ranked better: a player at 12 against an opponent at 8 gives 4.
    // The power difference below is positive if the player is the stronger one, so 900 against
    // 1000 gives -100.
    event("RankDifference", arena.LocalPosition() - opponent.position);
    event("PowerDifference", playerPower - opponent.squadPower)("ListPosition", place - lineup.begin()).Send();
}
void ArenaReports::ArenaSquadFormationEntered() {
    AnalyticsEvent("ArenaSquadFormationEntered").Send();
}

void ArenaReports::ArenaBattleStarted(const MetagameArenaCache& arena) {
    const ArenaMatch* match = arena.LastMatch();
    const ArenaPlayerEntry* player = arena.LocalPlayer();
    if (!match || !player) return;
    // The match names only a winner and a loser, so comparing ids tells which of them is the
    // player, and the other one is the opponent.
    const bool won = match->winner.id == player->id;
    const ArenaPlayerEntry& opponent = won ? match->loser : match->winner;
    const DailyMatchCountData count = arena.ArenaInfo()->GetDailyMatchCountData();
    AnalyticsEvent event("ArenaBattleStarted");
    // The attempt type comes from the state before the match, because the match itself may have
    // used up the last free attempt.
    event("BattleId", match->matchId)("AttemptType", arena.HadFreeAttemptsBeforeLastMatch() ? "Free" : "Paid");
    event("AttemptNumberToday", count.totalDailyMatchCounter)("PaidAttemptCost", count.paidAttemptCost);
    event("PlayerWon", won);
    // Reports the entry as it was before the match, next to the one after it, so that the change
    // in rank and trophies can be seen. If no earlier entry was kept, both parameters show the
    // current one.
    event("Player", Engine::JsonText(EntryReport(arena.LocalPlayerBeforeLastMatch().value_or(*player))));
    event("PlayerAfter", Engine::JsonText(EntryReport(*player)));
    event("Opponent", Engine::JsonText(EntryReport(arena.OpponentBeforeLastMatch().value_or(opponent))));
    event("OpponentAfter", Engine::JsonText(EntryReport(opponent)));
    // Both squads are told apart by the opponent's id. With squads of p1 and p2 and p2 as the
    // opponent, the first pass finds p1, whose id differs, and the second finds p2. A squad that
    // isn't in the match is left out of the event.
    for (const bool own : {true, false}) {
        const auto squad = std::ranges::find_if(
            match->squads, [&](const ArenaSquadInfo& one) { return (one.playerId != opponent.id) == own; });
        if (squad == match->squads.end()) continue;
        event(own ? "PlayerSquad" : "TargetSquad", Engine::JsonText(SquadReport(*squad)));
    }
    event.Send();
}
void ArenaReports::ArenaBattleSkipped(const MetagameArenaCache& arena, float secondsLeft) {
    if (!arena.LastMatch()) return;
    // The time played is counted from the maximum match duration: with a maximum of 90 seconds and
    // 30 left, the event reports 60.
    const float length = float(arena.ArenaInfo()->maxMatchDurationInSeconds);
    AnalyticsEvent("ArenaBattleSkipped")("BattleId", arena.LastMatch()->matchId)("BattleTime", length - secondsLeft)
        .Send();
}

}  // namespace Stratolance
