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

/// One level of a combat trial. The first win earns a reward of its own, any later one the other two.
struct Trial {
    std::vector<SimpleReward> firstWinRewards, guaranteedRewards, possibleRewards;

    void Describe(Engine::Fields& fields);
    static Trial FromProto(const protos::Trial& message);
};

/// A ladder of ever harder matches in one game mode.
struct CombatTrialConfig {
    bool enabled = false;
    bool usePlayerAircraftAsFriendlyBot = false;
    /// From the first level.
    std::vector<Trial> trials;

    void Describe(Engine::Fields& fields);
    static CombatTrialConfig FromProto(const protos::CombatTrialConfig& message);
};

/// The rules of a game mode. Times are seconds. Describe says what they are called in messages, too: MaxScore is
/// max_score there.
struct Gamemode {
    bool enabled = false;
    /// After it comes overtime.
    float matchDuration = 0;

    int numberOfShips = 0, shipNumberOfParts = 0, shipRespawnCooldown = 0;
    // Of a ship's part: multiplier times its own health, and the constant on top
    float shipMaxHealthMultiplier = 0, shipMaxHealthConstant = 0;

    /// Ends the match.
    int maxScore = 0;
    int jetLives = 0;
    bool jetOvertimeDamageEnabled = false;
    /// Percent of the maximum health.
    float jetOvertimeDamagePerSecond = 0;
    /// After a respawn, and after the first spawn.
    float jetInvulnerabilityDuration = 0, jetInitInvulnerabilityDuration = 0;

    /// The index of the rank that unlocks the mode.
    int minimumPlayerRank = 0;
    bool battleZoneEnabled = false;
    int battleZoneRadius = 0;
    int toleranceOutsideOfZoneInSeconds = 0;
    /// The score of who leaves earlier doesn't count.
    float minimumPlayTimeToScoreInSeconds = 0;
    /// Where everybody fights alone.
    int amountOfWinners = 3;

    /// By map: the variants of its spawn points and how often each comes.
    Engine::OrderedMap<std::string, Engine::OrderedMap<std::string, int>> spawnPointsVariantsWeights;
    std::optional<CombatTrialConfig> combatTrial;
    /// Whether players may choose the trial.
    bool isCombatTrialEnabled = false;

    void Describe(Engine::Fields& fields);
    static Gamemode FromProto(const protos::Gamemode& message);
    /// Without the combat trial.
    Gamemode Changed(const protos::BotGamemodeOverride& change) const;
    bool HasCombatTrial() const { return combatTrial && combatTrial->enabled && !combatTrial->trials.empty(); }
    /// None when no variant has a weight. Throws std::out_of_range for an unknown map.
    std::optional<std::string> GetRandomSpawnPointVariantForMap(std::string_view mapKey) const;
};

struct GamemodesConfig {
    /// By key: "payload", "skirmish", "deathmatch" and "freeForAll".
    Engine::OrderedMap<std::string, Gamemode> modes;

    void Describe(Engine::Fields& fields);
};

/// The game modes, from the login.
class GamemodesData : public RemoteConfigurableData<GamemodesConfig> {
public:
    /// Null, for a login without game modes, changes nothing.
    void LoadFromProto(const protos::GamemodesConfig* message);

    const Gamemode* TryGetGamemode(std::string_view key) const { return RemoteConfig().modes.Find(key); }

    // Throw MissingEntry for an unknown key

    const Gamemode& GetGamemode(std::string_view key) const;
    bool IsEnabled(std::string_view key) const { return GetGamemode(key).enabled; }
    int MinimumPlayerRank(std::string_view key) const { return GetGamemode(key).minimumPlayerRank; }
    float GetMatchDuration(std::string_view key) const { return GetGamemode(key).matchDuration; }
    int GetNumberOfShips(std::string_view key) const { return GetGamemode(key).numberOfShips; }
    int GetMaxScore(std::string_view key) const { return GetGamemode(key).maxScore; }

    /// The first mode with trials, also with disabled ones. An empty key and null when there is none.
    std::pair<std::string, const Gamemode*> GetGameModeWithCombatTrial() const;

private:
    /// Switches off modes whose matches would be over at once.
    void Repair(GamemodesConfig& config) const override;
};

}  // namespace Stratolance
