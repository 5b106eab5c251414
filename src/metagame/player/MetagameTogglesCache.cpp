/*
 * Copies the server's feature toggles message into a plain struct that the game reads through
 * Toggles().
 */
#include "metagame/player/MetagameTogglesCache.h"

#include "protocol/account_match/feature_toggles.pb.h"

namespace Stratolance {

void MetagameTogglesCache::UpdateCache(const protos::FeatureToggles& message) {
    const protos::LeaderboardToggles& boards = message.leaderboards();
    // Replaces the old value as a whole, regions included. The leaderboard flags are matched by
    // position, so their order must follow the struct.
    toggles = {
        .dailyOffersEnabled = message.daily_offers_enabled(),
        .regionSelectionEnabled = message.region_selection_enabled(),
        .chatEnabled = message.chat_enabled(),
        .regionsAvailable = {message.regions_available().begin(), message.regions_available().end()},
        .leaderboards = {boards.global(), boards.regional(), boards.league(), boards.clans()},
    };
}

}  // namespace Stratolance
