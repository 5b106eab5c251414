#include "data/match/GamemodesData.h"

#include "data/game/RandomUtils.h"
#include "libs/logging/Logger.h"
#include "protocol/account_match/gamemodes.pb.h"

namespace Stratolance {

void Trial::Describe(Engine::Fields& fields) {
    fields("FirstWinRewards", firstWinRewards)("GuaranteedRewards", guaranteedRewards);
    fields("PossibleRewards", possibleRewards);
}

Trial Trial::FromProto(const protos::Trial& message) {
    return {SimpleReward::FromProto(message.first_win_rewards()), SimpleReward::FromProto(message.guaranteed_rewards()),
            SimpleReward::FromProto(message.possible_rewards())};
}

void CombatTrialConfig::Describe(Engine::Fields& fields) {
    fields("Enabled", enabled)("UsePlayerAircraftAsFriendlyBot", usePlayerAircraftAsFriendlyBot)("Trials", trials);
}

CombatTrialConfig CombatTrialConfig::FromProto(const protos::CombatTrialConfig& message) {
    CombatTrialConfig config{message.enabled(), message.use_player_aircraft_as_friendly_bot(), {}};
    for (const protos::Trial& trial : message.trials()) config.trials.push_back(Trial::FromProto(trial));
    return config;
}

void Gamemode::Describe(Engine::Fields& fields) {
    fields("Enabled", enabled)("MatchDuration", matchDuration);
    fields("NumberOfShips", numberOfShips)("ShipNumberOfParts", shipNumberOfParts);
    fields("ShipRespawnCooldown", shipRespawnCooldown)("ShipMaxHealthMultiplier", shipMaxHealthMultiplier);
    fields("ShipMaxHealthConstant", shipMaxHealthConstant)("MaxScore", maxScore)("JetLives", jetLives);
    fields("JetOvertimeDamageEnabled", jetOvertimeDamageEnabled);
    fields("JetOvertimeDamagePerSecond", jetOvertimeDamagePerSecond);
    fields("JetInvulnerabilityDuration", jetInvulnerabilityDuration);
    fields("JetInitInvulnerabilityDuration", jetInitInvulnerabilityDuration);
    fields("MinimumPlayerRank", minimumPlayerRank)("BattleZoneEnabled", battleZoneEnabled);
    fields("BattleZoneRadius", battleZoneRadius)("ToleranceOutsideOfZoneInSeconds", toleranceOutsideOfZoneInSeconds);
    fields("MinimumPlayTimeToScoreInSeconds", minimumPlayTimeToScoreInSeconds)("AmountOfWinners", amountOfWinners);
    fields("SpawnPointsVariantsWeights", spawnPointsVariantsWeights)("CombatTrial", combatTrial);
    fields("IsCombatTrialEnabled", isCombatTrialEnabled);
}

Gamemode Gamemode::FromProto(const protos::Gamemode& message) {
    Gamemode mode;
    mode.enabled = message.enabled();
    mode.matchDuration = message.match_duration();
    mode.numberOfShips = message.number_of_ships();
    mode.shipNumberOfParts = message.ship_number_of_parts();
    mode.shipRespawnCooldown = message.ship_respawn_cooldown();
    mode.shipMaxHealthMultiplier = message.ship_max_health_multiplier();
    mode.shipMaxHealthConstant = message.ship_max_health_constant();
    mode.maxScore = message.max_score();
    mode.jetLives = message.jet_lives();
    mode.jetOvertimeDamageEnabled = message.jet_overtime_damage_enabled();
    mode.jetOvertimeDamagePerSecond = message.jet_overtime_damage_per_second();
    mode.jetInvulnerabilityDuration = message.jet_invulnerability_duration();
    mode.jetInitInvulnerabilityDuration = message.jet_init_invulnerability_duration();
    mode.minimumPlayerRank = message.minimum_player_rank();
    mode.battleZoneEnabled = message.battle_zone_enabled();
    mode.battleZoneRadius = message.battle_zone_radius();
    mode.toleranceOutsideOfZoneInSeconds = message.tolerance_outside_of_zone_in_seconds();
    mode.minimumPlayTimeToScoreInSeconds = message.minimum_play_time_to_score_in_seconds();
    mode.amountOfWinners = message.amount_of_winners();
    for (auto& map : message.spawn_points_variants_weights()) {
        auto& variants = mode.spawnPointsVariantsWeights[map.key()];
        for (auto& variant : map.value().weights()) variants[variant.key()] = variant.value();
    }
    if (message.has_combat_trial()) mode.combatTrial = CombatTrialConfig::FromProto(message.combat_trial());
    mode.isCombatTrialEnabled = message.is_combat_trial_enabled();
    return mode;
}

std::optional<std::string> Gamemode::GetRandomSpawnPointVariantForMap(std::string_view mapKey) const {
    return RandomUtils::GetRandomKeyFromDictionary(spawnPointsVariantsWeights.at(mapKey));
}

void GamemodesData::LoadFromProto(const protos::GamemodesConfig* message) {
    if (!message) {
        Logger::LogError("Invalid game mode config");
        return;
    }
    GamemodesConfig config;
    for (auto& mode : message->modes()) config.modes[mode.key()] = Gamemode::FromProto(mode.value());
    Load(std::move(config));
}

std::pair<std::string, const Gamemode*> GamemodesData::GetGameModeWithCombatTrial() const {
    for (auto& [key, mode] : RemoteConfig().modes) {
        if (mode.combatTrial && !mode.combatTrial->trials.empty()) return {key, &mode};
    }
    Logger::LogError("There is combat trial configured");
    return {};
}

}  // namespace Stratolance
