#pragma once

#include <optional>

#include "data/match/GamemodesData.h"

namespace protos {
class BotGamemodeOverride;
class MatchInfo;
}  // namespace protos

namespace Stratolance::Match {

/// Other rules for one match: those of a game mode's values that it changes. Lasts as long as the message.
class GamemodeOverride {
public:
    /// Null changes nothing.
    static GamemodeOverride FromProto(const protos::BotGamemodeOverride* message) { return GamemodeOverride(message); }
    /// Without the combat trial.
    Gamemode ApplyOverrideToGamemode(const Gamemode& configured) const;

private:
    explicit GamemodeOverride(const protos::BotGamemodeOverride* message) : change(message) {}
    const protos::BotGamemodeOverride* change;
};

/// The rules that count in a match, which may bring some of its own.
struct ProtoMatchInfoExtensions {
    static Gamemode ResolveGamemodeWithOverrides(const protos::MatchInfo& matchInfo, const Gamemode& configured) {
        return TryApplyOverrideToGamemode(matchInfo, configured).value_or(configured);
    }
    /// None when the match has no rules of its own.
    static std::optional<Gamemode> TryApplyOverrideToGamemode(const protos::MatchInfo& matchInfo,
                                                              const Gamemode& configured);
    static const protos::BotGamemodeOverride* TryGetOverrideGamemode(const protos::MatchInfo& matchInfo);
    /// None, and a line in the log, when the mode has none for that map: its own spawn points count then.
    static std::optional<std::string> DrawSpawnPointVariant(const Gamemode& mode, std::string_view mapKey);
};

}  // namespace Stratolance::Match
