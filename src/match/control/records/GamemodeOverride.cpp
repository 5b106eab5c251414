/*
 * Works out the rules of a single match by applying the changes in its description to the
 * configured game mode, and draws its variant of spawn points. The configured mode is left
 * untouched, since results are new objects.
 */
#include "match/control/records/GamemodeOverride.h"

#include "libs/logging/Logger.h"
#include "protocol/account_match/get_match_info.pb.h"

namespace Stratolance::Match {

Gamemode GamemodeOverride::ApplyOverrideToGamemode(const Gamemode& configured) const {
    // Without a message, the changes come from a default one, in which no field is set.
    return configured.Changed(change ? *change : protos::BotGamemodeOverride::default_instance());
}

const protos::BotGamemodeOverride* ProtoMatchInfoExtensions::TryGetOverrideGamemode(
    const protos::MatchInfo& matchInfo) {
    const protos::BotOverrideGamemode& holder = matchInfo.override_gamemode();
    // The pointer refers into matchInfo and is valid only as long as that is.
    return holder.has_override() ? &holder.override() : nullptr;
}

std::optional<Gamemode> ProtoMatchInfoExtensions::TryApplyOverrideToGamemode(const protos::MatchInfo& matchInfo,
                                                                             const Gamemode& configured) {
    const protos::BotGamemodeOverride* change = TryGetOverrideGamemode(matchInfo);
    // Empty lets ResolveGamemodeWithOverrides fall back to the configured mode itself.
    if (!change) return {};
    return GamemodeOverride::FromProto(change).ApplyOverrideToGamemode(configured);
}

std::optional<std::string> ProtoMatchInfoExtensions::DrawSpawnPointVariant(const Gamemode& mode,
                                                                           std::string_view mapKey) {
    if (mode.spawnPointsVariantsWeights.contains(mapKey)) return mode.GetRandomSpawnPointVariantForMap(mapKey);
    Logger::LogError("The game mode has no variants of spawn points on the map {0}", mapKey);
    return std::nullopt;
}

}  // namespace Stratolance::Match
