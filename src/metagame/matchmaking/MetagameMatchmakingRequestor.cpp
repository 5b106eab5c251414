/*
 * Sends searches and match results to the metagame server and passes the server's matchmaking
 * pushes on as events. A search copies the player's loadouts when it starts and stays in the
 * searches list until CancelMatch empties it. The result of a local match takes a longer path:
 * EndLocalMatch saves it in the preferences, Report sends it, and the reply decides whether the
 * saved copy is cleared. What is left over is picked up by EndEarlierMatch, which goes through the
 * same Report.
 */
#include "metagame/matchmaking/MetagameMatchmakingRequestor.h"

#include <algorithm>

#include "core/preferences/EnvPlayerPrefs.h"
#include "engine/base/Crypto.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/account_match/end_local_match.pb.h"
#include "protocol/account_match/find_match.pb.h"
#include "protocol/account_match/ips_per_region.pb.h"
#include "protocol/account_match/match_found.pb.h"

namespace Stratolance {
namespace {

// Looks for the player in the teams of the result. A result without teams belongs to nobody and
// gives false.
bool IsResultOf(const protos::EndMatchArgs& result, const std::string& playerId) {
    return std::ranges::any_of(result.teams(), [&](auto& team) {
        return std::ranges::any_of(team.players(), [&](auto& player) { return player.player_id() == playerId; });
    });
}

/// Returns the argument of a search for a match, with the player's current loadouts.
protos::FindMatchArgs DescribeSearch(const std::string& gameMode, int trialIndex,
                                     const MetagameConsumablesCache& loadouts) {
    protos::FindMatchArgs args;
    args.set_game_mode(gameMode);
    args.set_trial_index(trialIndex);
    args.mutable_missiles()->Assign(loadouts.MissileLoadout().begin(), loadouts.MissileLoadout().end());
    args.mutable_countermeasures()->Assign(loadouts.CountermeasureLoadout().begin(),
                                           loadouts.CountermeasureLoadout().end());
    args.mutable_enhancements()->Assign(loadouts.EnhancementLoadout().begin(), loadouts.EnhancementLoadout().end());
    return args;
}

}  // namespace

MetagameMatchmakingRequestor::MetagameMatchmakingRequestor(const MetagameServices& services)
    : MetagameRequestor(services) {
    // The template parameter Push is deduced from the event, so each method name is tied to the
    // message type of its event. The handlers refer to the events by reference. The events are
    // therefore declared before pushes in the class, which makes pushes the first of them to be
    // destroyed.
    auto subscribe = [this]<class Push>(const char* method, const Engine::Event<const Push&>& event) {
        pushes += client.Subscribe<Push>(std::string("client.matchmakingHandler.") + method,
                                         [&event](const Push& push) { event(push); });
    };
    subscribe("matchAwait", OnMatchAwait);
    subscribe("matchFound", OnMatchFound);
    subscribe("matchLocal", OnMatchLocal);
    subscribe("matchError", OnMatchError);
}

void MetagameMatchmakingRequestor::FindMatch(const std::string& regionName, const std::string& gameMode,
                                             std::optional<int> trialIndex, OnSuccess<> success, OnFailure failure) {
    // Without a trial the index is sent as -1 and has_trial_index as false. The first level stays
    // distinct from that: a trialIndex of 0 is sent as 0 and true.
    protos::FindMatchArgs args = DescribeSearch(gameMode, trialIndex.value_or(-1), *caches.consumables);
    args.set_region_name(regionName);
    args.set_has_trial_index(trialIndex.has_value());
    // After a lost connection, unanswered searches are sent again, also cancelled ones. The server ignores those
    // without a mode, or refuses them. Otherwise, another player could end up in a match with somebody who isn't there.
    const auto unlessCancelled = [this, args, before = cancellations]() -> Quenza::Body {
        // The value of before is the count when this search began. If that was 2 and CancelMatch
        // has since made it 3, the search goes out as an empty message. A search started after the
        // cancellation has before = 3 and keeps its arguments.
        return cancellations == before ? args : protos::FindMatchArgs();
    };
    const auto search = RequestWithLatest(
        "metagame.matchmakingHandler.findMatch", unlessCancelled, std::move(success),
        LogFailure(std::move(failure), "<MatchmakingRequestor> Failed to request match: [{0}] {1}"), Options());
    // CancelMatch needs the number to cancel this request. Numbers of answered searches stay in
    // the list too, until the next cancellation.
    if (search) searches.push_back(*search);
}

void MetagameMatchmakingRequestor::FindLocalMatch(const std::string& gameMode, OnSuccess<> success, OnFailure failure) {
    Request("metagame.matchmakingHandler.findLocalMatch", DescribeSearch(gameMode, 0, *caches.consumables),
            std::move(success),
            LogFailure(std::move(failure), "<MatchmakingRequestor> Failed to request match: [{0}] {1}"));
}

void MetagameMatchmakingRequestor::CancelMatch(OnSuccess<> success, OnFailure failure) {
    ++cancellations;
    // The exchange empties the member before the loop starts, so the loop runs over its own list
    // and the next FindMatch begins with a fresh one.
    for (int search : std::exchange(searches, {})) requestHandler.CancelRequest(search);
    Request("metagame.matchmakingHandler.cancelMatchmaking", protos::Response(), std::move(success),
            LogFailure(std::move(failure), "<MatchmakingRequestor> Failed to cancel match: [{0}] {1}"));
}

void MetagameMatchmakingRequestor::SampleRooms(OnSuccess<protos::GetIPsPerRegionResponse> success, OnFailure failure) {
    Request<protos::GetIPsPerRegionResponse>(
        "metagame.matchmakingHandler.getIPsPerRegion", protos::Response(), std::move(success),
        LogFailure(std::move(failure), "<MatchmakingRequestor> Failed to sample rooms: [{0}] {1}"));
}

void MetagameLocalMatchRequestor::FindLocalMatch(const std::string& gameMode, int combatTrialIndex, OnSuccess<> success,
                                                 OnFailure failure) {
    Request("metagame.matchmakingHandler.findLocalMatch",
            DescribeSearch(gameMode, combatTrialIndex, *caches.consumables), std::move(success),
            LogFailure(std::move(failure), "<MatchmakingRequestor> Failed to request local match: [{0}] {1}"));
}

void MetagameLocalMatchRequestor::InstantRespawn(OnSuccess<> success, OnFailure failure) {
    Request("metagame.localMatchHandler.instantRespawn", protos::Response(), std::move(success), std::move(failure));
}

void MetagameLocalMatchRequestor::EndLocalMatch(const protos::EndMatchArgs& result,
                                                OnSuccess<protos::EndLocalMatchResponse> success, OnFailure failure) {
    // Save first, then send: if the game is closed before the reply, the result is still there for
    // EndEarlierMatch. The encoded message may hold arbitrary bytes, so Base64 turns it into plain
    // text for the preferences.
    EnvPlayerPrefs::UnreportedMatch = Engine::Base64(Protocol::Encode(result));
    Report(result, std::move(success), std::move(failure), {});
}

void MetagameLocalMatchRequestor::EndEarlierMatch(
    OnSuccess<protos::EndMatchArgs, protos::EndLocalMatchResponse> success) {
    const std::string kept = EnvPlayerPrefs::UnreportedMatch;
    if (kept.empty()) return;
    // Text that isn't valid Base64 is replaced by no bytes at all. Whether or not those decode,
    // the check below ends the function, since such a result names no player.
    const auto result = Protocol::Decode<protos::EndMatchArgs>(Engine::FromBase64(kept).value_or(""));
    // The saved match may belong to another account that was used on this device.
    if (!result || !IsResultOf(*result, caches.player->PlayerId())) return;
    // Report has already cleared the saved result when this runs. A reply without rewards
    // therefore ends here, and the caller isn't told.
    const auto told = [result = *result, success = std::move(success)](const protos::EndLocalMatchResponse& reply) {
        if (!reply.rewards().reward_list().empty()) success(result, reply);
    };
    // Don't restart the game if the server refuses: nothing on the screen depends on it.
    Report(*result, told, {}, {.shouldHandleError = false});
}

void MetagameLocalMatchRequestor::Report(const protos::EndMatchArgs& result,
                                         OnSuccess<protos::EndLocalMatchResponse> success, OnFailure failure,
                                         Options options) {
    protos::EndLocalMatchArgs args;
    *args.mutable_result() = result;
    const auto succeeded = [success = std::move(success)](const protos::EndLocalMatchResponse& reply) {
        // Clear the saved copy before the callback, so that a result saved by the callback itself
        // isn't erased afterwards.
        EnvPlayerPrefs::UnreportedMatch = "";
        success(reply);
    };
    const auto failed = [failure = std::move(failure)](const MetagameError& error) {
        // A code that starts with QNZ-LIB, or the Internal client error, doesn't count as an
        // answer from the server, so the result stays saved for another attempt. With any other
        // code the server has refused the result, and sending it again would only repeat the
        // refusal.
        const bool isRefusal = !error.code.starts_with("QNZ-LIB") && error.code != MetagameClientErrors::Internal;
        if (isRefusal) EnvPlayerPrefs::UnreportedMatch = "";
        failure(error);
    };
    Request<protos::EndLocalMatchResponse>("metagame.localMatchHandler.endLocalMatch", args, succeeded, failed,
                                           options);
}

}  // namespace Stratolance
