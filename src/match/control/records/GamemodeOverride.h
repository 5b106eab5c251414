#pragma once

#include <optional>

#include "data/match/GamemodesData.h"

namespace protos {
class BotGamemodeOverride;
class MatchInfo;
}  // namespace protos

namespace Stratolance::Match {

/// Changes to the rules of a game mode for one match. The protos message that contains them must outlive this object.
class GamemodeOverride {
public:
    /// If message is null, nothing is changed.
    static GamemodeOverride FromProto(const protos::BotGamemodeOverride* message) { return GamemodeOverride(message); }
    /// Returns a copy of the game mode with these changes, but without its combat trial (see CombatTrialConfig).
    Gamemode ApplyOverrideToGamemode(const Gamemode& configured) const;

private:
    explicit GamemodeOverride(const protos::BotGamemodeOverride* message) : change(message) {}
    const protos::BotGamemodeOverride* change;
};

/// Determines the rules of a match: those of its game mode, with the changes that the match's description contains.
struct ProtoMatchInfoExtensions {
    static Gamemode ResolveGamemodeWithOverrides(const protos::MatchInfo& matchInfo, const Gamemode& configured) {
        return TryApplyOverrideToGamemode(matchInfo, configured).value_or(configured);
    }
    /// Empty if the match doesn't change the rules.
    static std::optional<Gamemode> TryApplyOverrideToGamemode(const protos::MatchInfo& matchInfo,
                                                              const Gamemode& configured);
    static const protos::BotGamemodeOverride* TryGetOverrideGamemode(const protos::MatchInfo& matchInfo);
    /// Returns a random variant of the mode's spawn points on this map. If the map has no variants, logs an error and
    /// returns nothing; then the mode's regular spawn points apply.
    static std::optional<std::string> DrawSpawnPointVariant(const Gamemode& mode, std::string_view mapKey);
};

}  // namespace Stratolance::Match
