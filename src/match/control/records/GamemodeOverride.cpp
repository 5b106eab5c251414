#include "match/control/records/GamemodeOverride.h"

#include "protocol/account_match/get_match_info.pb.h"

namespace Stratolance::Match {

static GamemodeOverride::VariantsWeights SpawnPointsVariantsWeightsFromProto(const auto& message) {
    GamemodeOverride::VariantsWeights weights;
    for (auto& group : message) {
        auto& variants = weights[group.key()];
        for (auto& variant : group.value().weights()) variants[variant.key()] = variant.value();
    }
    return weights;
}

GamemodeOverride GamemodeOverride::FromProto(const protos::BotGamemodeOverride* message) {
    GamemodeOverride change;
    if (!message) return change;
    if (message->override_enabled()) change.enabled = message->enabled();
    if (message->override_match_duration()) change.matchDuration = message->match_duration();
    if (message->override_number_of_ships()) change.numberOfShips = message->number_of_ships();
    if (message->override_ship_number_of_parts()) change.shipNumberOfParts = message->ship_number_of_parts();
    if (message->override_ship_respawn_cooldown()) change.shipRespawnCooldown = message->ship_respawn_cooldown();
    if (message->override_ship_max_health_multiplier())
        change.shipMaxHealthMultiplier = message->ship_max_health_multiplier();
    if (message->override_ship_max_health_constant())
        change.shipMaxHealthConstant = message->ship_max_health_constant();
    if (message->override_max_score()) change.maxScore = message->max_score();
    if (message->override_jet_lives()) change.jetLives = message->jet_lives();
    if (message->override_jet_overtime_damage_enabled())
        change.jetOvertimeDamageEnabled = message->jet_overtime_damage_enabled();
    if (message->override_jet_overtime_damage_per_second())
        change.jetOvertimeDamagePerSecond = message->jet_overtime_damage_per_second();
    if (message->override_jet_invulnerability_duration())
        change.jetInvulnerabilityDuration = message->jet_invulnerability_duration();
    if (message->override_jet_init_invulnerability_duration())
        change.jetInitInvulnerabilityDuration = message->jet_init_invulnerability_duration();
    if (message->override_minimum_player_rank()) change.minimumPlayerRank = message->minimum_player_rank();
    if (message->override_battle_zone_enabled()) change.battleZoneEnabled = message->battle_zone_enabled();
    if (message->override_battle_zone_radius()) change.battleZoneRadius = message->battle_zone_radius();
    if (message->override_tolerance_outside_of_zone_in_seconds())
        change.toleranceOutsideOfZoneInSeconds = message->tolerance_outside_of_zone_in_seconds();
    if (message->override_minimum_play_time_to_score_in_seconds())
        change.minimumPlayTimeToScoreInSeconds = message->minimum_play_time_to_score_in_seconds();
    if (message->override_amount_of_winners()) change.amountOfWinners = message->amount_of_winners();
    if (message->override_spawn_points_variants_weights()) {
        change.spawnPointsVariantsWeights =
            SpawnPointsVariantsWeightsFromProto(message->spawn_points_variants_weights());
    }
    return change;
}

Gamemode GamemodeOverride::ApplyOverrideToGamemode(const Gamemode& configured) const {
    Gamemode mode = configured;
    mode.enabled = enabled.value_or(mode.enabled);
    mode.matchDuration = matchDuration.value_or(mode.matchDuration);
    mode.numberOfShips = numberOfShips.value_or(mode.numberOfShips);
    mode.shipNumberOfParts = shipNumberOfParts.value_or(mode.shipNumberOfParts);
    mode.shipRespawnCooldown = shipRespawnCooldown.value_or(mode.shipRespawnCooldown);
    mode.shipMaxHealthMultiplier = shipMaxHealthMultiplier.value_or(mode.shipMaxHealthMultiplier);
    mode.shipMaxHealthConstant = shipMaxHealthConstant.value_or(mode.shipMaxHealthConstant);
    mode.maxScore = maxScore.value_or(mode.maxScore);
    mode.jetLives = jetLives.value_or(mode.jetLives);
    mode.jetOvertimeDamageEnabled = jetOvertimeDamageEnabled.value_or(mode.jetOvertimeDamageEnabled);
    mode.jetOvertimeDamagePerSecond = jetOvertimeDamagePerSecond.value_or(mode.jetOvertimeDamagePerSecond);
    mode.jetInvulnerabilityDuration = jetInvulnerabilityDuration.value_or(mode.jetInvulnerabilityDuration);
    mode.jetInitInvulnerabilityDuration = jetInitInvulnerabilityDuration.value_or(mode.jetInitInvulnerabilityDuration);
    mode.minimumPlayerRank = minimumPlayerRank.value_or(mode.minimumPlayerRank);
    mode.battleZoneEnabled = battleZoneEnabled.value_or(mode.battleZoneEnabled);
    mode.battleZoneRadius = battleZoneRadius.value_or(mode.battleZoneRadius);
    mode.toleranceOutsideOfZoneInSeconds =
        toleranceOutsideOfZoneInSeconds.value_or(mode.toleranceOutsideOfZoneInSeconds);
    mode.minimumPlayTimeToScoreInSeconds =
        minimumPlayTimeToScoreInSeconds.value_or(mode.minimumPlayTimeToScoreInSeconds);
    mode.amountOfWinners = amountOfWinners.value_or(mode.amountOfWinners);
    mode.spawnPointsVariantsWeights = spawnPointsVariantsWeights.value_or(mode.spawnPointsVariantsWeights);
    mode.combatTrial.reset();
    mode.isCombatTrialEnabled = false;
    return mode;
}

const protos::BotGamemodeOverride* ProtoMatchInfoExtensions::TryGetOverrideGamemode(
    const protos::MatchInfo& matchInfo) {
    const protos::BotOverrideGamemode& holder = matchInfo.override_gamemode();
    return holder.has_override() ? &holder.override() : nullptr;
}

std::optional<Gamemode> ProtoMatchInfoExtensions::TryApplyOverrideToGamemode(const protos::MatchInfo& matchInfo,
                                                                             const Gamemode& configured) {
    const protos::BotGamemodeOverride* change = TryGetOverrideGamemode(matchInfo);
    if (!change) return {};
    return GamemodeOverride::FromProto(change).ApplyOverrideToGamemode(configured);
}

}  // namespace Stratolance::Match
