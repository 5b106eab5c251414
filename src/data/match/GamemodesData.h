#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "data/RemoteConfigurableData.h"
#include "data/economy/SimpleReward.h"

namespace protos {
class BotGamemodeOverride;
class CombatTrialConfig;
class Gamemode;
class GamemodesConfig;
class Trial;
}  // namespace protos

namespace Stratolance {

/// One level of a combat trial. The first win gives firstWinRewards. Later wins give guaranteedRewards and some of
/// possibleRewards.
struct Trial {
    std::vector<SimpleReward> firstWinRewards, guaranteedRewards, possibleRewards;

    void Describe(Engine::Fields& fields);
    static Trial FromProto(const protos::Trial& message);
};

/// A series of matches of increasing difficulty in one game mode.
struct CombatTrialConfig {
    bool enabled = false;
    bool usePlayerAircraftAsFriendlyBot = false;
    /// Levels of the trial, beginning with the first.
    std::vector<Trial> trials;

    void Describe(Engine::Fields& fields);
    static CombatTrialConfig FromProto(const protos::CombatTrialConfig& message);
};

/// Rules of a game mode. Times are in seconds. The names in Describe also determine which message field is read:
/// "MaxScore" reads max_score.
struct Gamemode {
    bool enabled = false;
    /// Duration of the match without overtime.
    float matchDuration = 0;

    int numberOfShips = 0, shipNumberOfParts = 0, shipRespawnCooldown = 0;
    // Maximum health of a ship's part: the part's original value times the multiplier, plus the constant.
    float shipMaxHealthMultiplier = 0, shipMaxHealthConstant = 0;

    /// Score that ends the match.
    int maxScore = 0;
    int jetLives = 0;
    bool jetOvertimeDamageEnabled = false;
    /// Percentage of the maximum health that jets lose each second in overtime.
    float jetOvertimeDamagePerSecond = 0;
    /// How long jets can't be damaged after a respawn, and after their first spawn.
    float jetInvulnerabilityDuration = 0, jetInitInvulnerabilityDuration = 0;

    /// Index of the rank at which players unlock the mode.
    int minimumPlayerRank = 0;
    bool battleZoneEnabled = false;
    int battleZoneRadius = 0;
    int toleranceOutsideOfZoneInSeconds = 0;
    /// Players who leave the match earlier than this get no score.
    float minimumPlayTimeToScoreInSeconds = 0;
    /// Number of winners in modes without teams.
    int amountOfWinners = 3;

    /// Variants of the spawn points and their probability weights, by map.
    Engine::OrderedMap<std::string, Engine::OrderedMap<std::string, int>> spawnPointsVariantsWeights;
    std::optional<CombatTrialConfig> combatTrial;
    /// Whether players can choose the combat trial.
    bool isCombatTrialEnabled = false;

    void Describe(Engine::Fields& fields);
    static Gamemode FromProto(const protos::Gamemode& message);
    /// Returns a copy with these changes, but without the combat trial.
    Gamemode Changed(const protos::BotGamemodeOverride& change) const;
    bool HasCombatTrial() const { return combatTrial && combatTrial->enabled && !combatTrial->trials.empty(); }
    /// Empty if no variant has a positive weight. Throws std::out_of_range if the map is unknown.
    std::optional<std::string> GetRandomSpawnPointVariantForMap(std::string_view mapKey) const;
};

struct GamemodesConfig {
    /// Modes by key: "payload", "skirmish", "deathmatch" and "freeForAll".
    Engine::OrderedMap<std::string, Gamemode> modes;

    void Describe(Engine::Fields& fields);
};

/// Configuration of the game modes, which comes with the login.
class GamemodesData : public RemoteConfigurableData<GamemodesConfig> {
public:
    /// Logs an error and changes nothing if the message is null because the login contained no game modes.
    void LoadFromProto(const protos::GamemodesConfig* message);

    const Gamemode* TryGetGamemode(std::string_view key) const { return RemoteConfig().modes.Find(key); }

    // The following functions throw MissingEntry if the key is unknown.

    const Gamemode& GetGamemode(std::string_view key) const;
    bool IsEnabled(std::string_view key) const { return GetGamemode(key).enabled; }
    int MinimumPlayerRank(std::string_view key) const { return GetGamemode(key).minimumPlayerRank; }
    float GetMatchDuration(std::string_view key) const { return GetGamemode(key).matchDuration; }
    int GetNumberOfShips(std::string_view key) const { return GetGamemode(key).numberOfShips; }
    int GetMaxScore(std::string_view key) const { return GetGamemode(key).maxScore; }

    /// Returns the first mode that has trials, even if they are disabled. Returns an empty key and null if there is
    /// none.
    std::pair<std::string, const Gamemode*> GetGameModeWithCombatTrial() const;

private:
    /// Disables modes with rules that would end a match at once.
    void Repair(GamemodesConfig& config) const override;
};

}  // namespace Stratolance
