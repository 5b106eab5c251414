/*
 * Converts the arena battle history from its protobuf messages, each constructor passing the
 * nested messages on to the next type down. The duration is turned into text once, during
 * conversion. After that the collection changes only by adding a battle at the front and trimming
 * the back.
 */
#include "metagame/arena/ArenaBattleHistory.h"

#include <algorithm>
#include <cmath>

#include "core/utilities/FormatUtils.h"
#include "engine/base/Format.h"
#include "engine/base/Math.h"
#include "protocol/social/arena.pb.h"

namespace Stratolance {

AircraftStatistics::AircraftStatistics(const protos::AircraftStatistics& message)
    : aircraftId(message.aircraft_id()),
      damageInflicted(message.damage_inflicted()),
      damageEvaded(message.damage_evaded()),
      damageTaken(message.damage_taken()),
      power(message.power()) {}

// Rounds to whole milliseconds, then cuts off the last digit: 75.456 seconds become 75456 ms and
// give "01:15:45". A negative duration counts as 0. There is no hours field, so the minutes start
// again from 00 after 59.
static std::string FormatBattleDuration(double seconds) {
    const auto milliseconds = Engine::Saturate<int64_t>(std::round(double(std::max(float(seconds), 0.0f)) * 1000));
    return Engine::Format("{0:D2}:{1:D2}:{2:D2}", milliseconds / 60'000 % 60, milliseconds / 1000 % 60,
                          milliseconds % 1000 / 10);
}

BattleStatistics::BattleStatistics(const protos::BattleStatistics& message)
    : winner(message.winner()),
      loser(message.loser()),
      matchDurationFormatted(FormatBattleDuration(message.match_duration())) {
    for (auto& player : message.aircraft_statistics()) {
        auto& aircraft = player.value().aircraft_stats();
        aircraftStatistics[player.key()] = {aircraft.begin(), aircraft.end()};
    }
}

ArenaBattleHistory::ArenaBattleHistory(const protos::ArenaBattleHistory& message)
    : seasonId(message.season_id()),
      matchDate(FormatUtils::UnixToDateTime(message.created_at(), true)),
      statistics(message.match_info().battle_statistics()) {}

BattleHistoryCollection::BattleHistoryCollection(const protos::BattleHistoryCollection& message)
    : battles(message.battles().begin(), message.battles().end()), maxSize(message.battle_history_max_size()) {}

// Relies on the newest-first order: with maxSize 3 and three battles stored, the insertion makes
// four and the last, oldest one is dropped. The check for a positive maxSize must come before the
// cast to size_t, and with 0 it leaves the list untrimmed.
void BattleHistoryCollection::AddInFirstPosition(ArenaBattleHistory battle) {
    battles.insert(battles.begin(), std::move(battle));
    while (maxSize > 0 && battles.size() > size_t(maxSize)) battles.pop_back();
}

}  // namespace Stratolance
