/*
 * Turns the game modes of a message into a GamemodesConfig and answers questions about them.
 * LoadFromProto converts each mode with Gamemode::FromProto and hands the whole config to Load.
 * Single rules travel by name: ReadRules collects them by reflection as JSON, and the keys in
 * Gamemode::Describe decide which member receives them. Changed uses the same path for just the
 * rules that a bot's override switches on. Repair disables modes that lack a rule they need.
 */
#include "data/match/GamemodesData.h"

#include "data/MissingEntry.h"
#include "data/game/RandomUtils.h"
#include "libs/logging/Logger.h"
#include "protocol/Reflection.h"
#include "protocol/account_match/bot.pb.h"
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
    // FromProto doesn't fill these two by key, because ReadRules collects only single numbers and
    // flags. The weights and the trial are copied by separate code.
    fields("SpawnPointsVariantsWeights", spawnPointsVariantsWeights)("CombatTrial", combatTrial);
    fields("IsCombatTrialEnabled", isCombatTrialEnabled);
}

/// Copies the rules from the message for whose field number `counts` returns true.
template <class Message, class Counts>
static void ReadRules(const Message& message, Gamemode& mode, Counts counts) {
    Engine::Json rules = Engine::Json::object();
    const google::protobuf::Descriptor& type = *message.GetDescriptor();
    for (int i = 0; i < type.field_count(); ++i) {
        const Protocol::FieldDescriptor& field = *type.field(i);
        if (field.is_repeated() || !counts(field.number())) continue;
        Protocol::VisitValue(message, field, 0, [&](const auto& value) {
            if constexpr (std::is_arithmetic_v<std::decay_t<decltype(value)>>) rules[field.name()] = value;
        });
    }
    // Rules that counts turned down are missing from the JSON. Changed relies on them keeping the
    // value that they already have in mode.
    Engine::ReadJson(rules, mode, {.naming = Engine::JsonNaming::SnakeCase});

    if (!counts(Message::kSpawnPointsVariantsWeightsFieldNumber)) return;
    // The weights are replaced as a whole: if mode had weights for two maps and the message has
    // only one of them, the other is gone.
    mode.spawnPointsVariantsWeights = {};
    for (auto& map : message.spawn_points_variants_weights()) {
        // Creates the entry even if the message lists no variants for the map, so that
        // GetRandomSpawnPointVariantForMap finds the key and doesn't throw.
        auto& variants = mode.spawnPointsVariantsWeights[map.key()];
        for (auto& variant : map.value().weights()) variants[variant.key()] = variant.value();
    }
}

Gamemode Gamemode::FromProto(const protos::Gamemode& message) {
    Gamemode mode;
    ReadRules(message, mode, [](int) { return true; });
    if (message.has_combat_trial()) mode.combatTrial = CombatTrialConfig::FromProto(message.combat_trial());
    return mode;
}

Gamemode Gamemode::Changed(const protos::BotGamemodeOverride& change) const {
    // The message has a flag for each rule that tells whether to replace it.
    constexpr int FromRuleToSwitch = protos::BotGamemodeOverride::kOverrideEnabledFieldNumber;
    Gamemode mode = *this;
    ReadRules(change, mode, [&](int field) {
        // Rules and flags must be numbered in the same order. Rule 1 has its flag at
        // FromRuleToSwitch, and if that were 21, rule 3 would have its flag at 3 + 21 - 1 = 23.
        // ReadRules also asks about the flags' own numbers, for which this sum may not be a field,
        // hence the null check.
        const auto* on = change.GetDescriptor()->FindFieldByNumber(field + FromRuleToSwitch - 1);
        return on && change.GetReflection()->GetBool(change, on);
    });
    // Comes after ReadRules, so that nothing in the change can bring the trial back.
    mode.combatTrial.reset();
    mode.isCombatTrialEnabled = false;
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
    // Starts empty, so modes that aren't in the message aren't carried over. If a key occurs
    // twice, the last one wins.
    GamemodesConfig config;
    for (auto& mode : message->modes()) config.modes[mode.key()] = Gamemode::FromProto(mode.value());
    Load(std::move(config));
}

/// Returns the name of a required rule that isn't set. Empty if the mode has all rules that a match needs.
static std::string_view MissingRule(std::string_view key, const Gamemode& mode) {
    if (mode.matchDuration <= 0) return "match_duration";
    // The payload mode needs ships instead of a maximum score. With a duration of 300, 3 ships and
    // 0 parts, the result is ship_number_of_parts. Negative values count as missing too.
    if (key != "payload") return mode.maxScore <= 0 ? "max_score" : "";
    if (mode.numberOfShips <= 0) return "number_of_ships";
    return mode.shipNumberOfParts <= 0 ? "ship_number_of_parts" : "";
}

void GamemodesData::Repair(GamemodesConfig& config) const {
    for (auto& [key, mode] : config.modes) {
        const std::string_view missing = mode.enabled ? MissingRule(key, mode) : "";
        if (missing.empty()) continue;
        Logger::LogError("The game mode {0} is switched off: it has no {1}", key, missing);
        // The mode stays in the dictionary, so GetGamemode still finds it instead of throwing.
        mode.enabled = false;
    }
}

const Gamemode& GamemodesData::GetGamemode(std::string_view key) const {
    return EntryOf(*this, RemoteConfig().modes, key);
}

std::pair<std::string, const Gamemode*> GamemodesData::GetGameModeWithCombatTrial() const {
    for (auto& [key, mode] : RemoteConfig().modes) {
        if (mode.combatTrial && !mode.combatTrial->trials.empty()) return {key, &mode};
    }
    Logger::LogError("There is combat trial configured");
    return {};
}

void GamemodesConfig::Describe(Engine::Fields& fields) {
    fields("Modes", modes);
}

}  // namespace Stratolance
