/*
 * Copies a simulated battle from its protobuf messages into plain structs that no longer depend on
 * them. Squads and turns keep the order of the message, while the ranking and the challenge
 * line-up go through ArenaPlayerEntry::FromProto and come out sorted by position.
 */
#include "metagame/arena/ArenaMatch.h"

#include "protocol/social/arena_match.pb.h"

namespace Stratolance {

TurnData::TurnData(const protos::TurnData& message)
    : attackerSlot(message.attacker_slot()),
      defenderSlot(message.defender_slot()),
      playerId(message.player_id()),
      turnIndex(message.turn_index()),
      isCritical(message.is_critical()),
      isDodge(message.is_dodge()),
      damage(message.damage()) {}

ArenaAircraft::ArenaAircraft(const protos::ArenaAircraft& message)
    : slot(message.slot()),
      aircraftId(message.aircraft_id()),
      paintJobId(message.paint_job_id()),
      decalIds(message.decal_ids().begin(), message.decal_ids().end()) {
    const protos::ArenaAircraftAttributes& flown = message.arena_aircraft_attributes();
    // The values are assigned by position, so their order must match the fields of
    // ArenaAircraftAttributes. Swapping two of the float values would still compile and silently
    // mix up the attributes.
    attributes = {flown.durability(),   flown.speed(),     flown.maneuverability(),
                  flown.dodge_chance(), flown.fire_rate(), flown.power()};
}

ArenaSquadInfo::ArenaSquadInfo(const protos::ArenaSquadInfo& message) : playerId(message.player_id()) {
    // Only the value of each map entry is used, because the aircraft carries its own slot.
    for (auto& entry : message.arena_aircrafts()) aircraft.emplace_back(entry.value());
}

ArenaMatch::ArenaMatch(const protos::ArenaMatchResponse& message)
    : matchId(message.match_id()),
      squads(message.arena_squad_info().begin(), message.arena_squad_info().end()),
      turns(message.turn_data().begin(), message.turn_data().end()),
      winner(message.winner()),
      loser(message.loser()),
      ranking(ArenaPlayerEntry::FromProto(message.arena_ranking_players())),
      challengeLineup(ArenaPlayerEntry::FromProto(message.challenge_lineup())),
      dailyMatchCount(message.daily_match_count_data()),
      battleHistory(message.battle_history()) {}

}  // namespace Stratolance
