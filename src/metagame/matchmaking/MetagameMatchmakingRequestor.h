#pragma once

#include "engine/base/Event.h"
#include "metagame/requests/MetagameRequestor.h"

namespace protos {
class EndLocalMatchResponse;
class EndMatchArgs;
class GetIPsPerRegionResponse;
class MatchAwaitPush;
class MatchErrorPush;
class MatchFoundPush;
class MatchLocalPush;
}  // namespace protos

namespace Stratolance {

/// Finds online matches. The server answers FindMatch with one or more of the events below.
class MetagameMatchmakingRequestor final : public MetagameRequestor {
public:
    explicit MetagameMatchmakingRequestor(const MetagameServices& services);

    /// Raised when the server searches for other players.
    Engine::Event<const protos::MatchAwaitPush&> OnMatchAwait;
    /// Raised when a match server is ready for the player to join.
    Engine::Event<const protos::MatchFoundPush&> OnMatchFound;
    /// Raised if the match must run on the player's own device.
    Engine::Event<const protos::MatchLocalPush&> OnMatchLocal;
    Engine::Event<const protos::MatchErrorPush&> OnMatchError;

    /// Starts to search for a match, with the player's current loadouts. trialIndex is only needed for combat trials.
    void FindMatch(const std::string& regionName, const std::string& gameMode, std::optional<int> trialIndex = {},
                   OnSuccess<> success = {}, OnFailure failure = {});
    /// Starts to search for a match that runs on this device.
    void FindLocalMatch(const std::string& gameMode, OnSuccess<> success = {}, OnFailure failure = {});
    /// Ends all searches, also those that the server hasn't answered yet. Their callbacks aren't called any more.
    void CancelMatch(OnSuccess<> success = {}, OnFailure failure = {});
    /// Fetches the server addresses to ping, by region.
    void SampleRooms(OnSuccess<protos::GetIPsPerRegionResponse> success, OnFailure failure = {});

private:
    /// Number of calls of CancelMatch so far.
    int cancellations = 0;
    /// Numbers of the requests that FindMatch has sent since the last call of CancelMatch.
    std::vector<int> searches;
    Engine::Subscriptions pushes;
};

/// Reports what happens in matches that run on this device to the metagame server.
class MetagameLocalMatchRequestor final : public MetagameRequestor {
public:
    using MetagameRequestor::MetagameRequestor;

    /// Starts to search for a match that runs on this device, as a level of a combat trial.
    void FindLocalMatch(const std::string& gameMode, int combatTrialIndex, OnSuccess<> success = {},
                        OnFailure failure = {});
    void InstantRespawn(OnSuccess<> success = {}, OnFailure failure = {});
    /// Reports the result of a match. The caller must apply the rewards in the answer. The result is saved on this
    /// device until the server has answered. If the game is closed before that, EndEarlierMatch reports it later.
    void EndLocalMatch(const protos::EndMatchArgs& result, OnSuccess<protos::EndLocalMatchResponse> success,
                       OnFailure failure = {});
    /// Reports a match whose result an earlier run of the game couldn't send. Doesn't call success if there is no such
    /// match, or if the server already knew the result.
    void EndEarlierMatch(OnSuccess<protos::EndMatchArgs, protos::EndLocalMatchResponse> success);

private:
    void Report(const protos::EndMatchArgs& result, OnSuccess<protos::EndLocalMatchResponse> success, OnFailure failure,
                Options options);
};

}  // namespace Stratolance
