#pragma once

#include "engine/base/Event.h"
#include "metagame/requests/MetagameRequestor.h"

namespace protos {
class EndLocalMatchResponse;
class EndMatchArgs;
class GetIPsPerRegionResponse;
class MatchAwaitPush;
class MatchEndedPush;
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
    /// Raised when a match on a match server has ended, even if the player had left it.
    Engine::Event<const protos::MatchEndedPush&> OnMatchEnded;

    /// Starts to search for a match, with the player's current loadouts. Pass the index of the combat trial, or nothing
    /// for other matches.
    void FindMatch(const std::string& regionName, const std::string& gameMode, std::optional<int> trialIndex = {},
                   OnSuccess<> success = {}, OnFailure failure = {});
    void CancelMatch(OnSuccess<> success = {}, OnFailure failure = {});
    /// Fetches the server addresses to ping, by region.
    void SampleRooms(OnSuccess<protos::GetIPsPerRegionResponse> success, OnFailure failure = {});

private:
    Engine::Subscriptions pushes;
};

/// Reports what happens in matches that run on this device to the metagame server.
class MetagameLocalMatchRequestor final : public MetagameRequestor {
public:
    using MetagameRequestor::MetagameRequestor;

    void InstantRespawn(OnSuccess<> success = {}, OnFailure failure = {});
    /// Reports the result of a match. The caller must apply the rewards of the answer. The result is saved on this
    /// device until the server has answered, so that EndEarlierMatch can report it if the game ends before.
    void EndLocalMatch(const protos::EndMatchArgs& result, OnSuccess<protos::EndLocalMatchResponse> success,
                       OnFailure failure = {});
    /// Reports that the player has left a match before its end. They get no reward, but lose the consumables that they
    /// have used, which are given by item id.
    void LeaveLocalMatch(const std::string& gameMode, const Engine::OrderedMap<std::string, int32_t>& used);
    /// Reports a match whose result an earlier run of the game couldn't send. Doesn't call success if there is no such
    /// match, or if the server already knew the result.
    void EndEarlierMatch(OnSuccess<protos::EndMatchArgs, protos::EndLocalMatchResponse> success);
    /// Returns whether the game ended during a match that ran on this device. Resets the flag, so that a second call
    /// returns false.
    bool TakeBrokenOffMatch();

private:
    void Report(const protos::EndMatchArgs& result, OnSuccess<protos::EndLocalMatchResponse> success, OnFailure failure,
                Options options);
};

}  // namespace Stratolance
