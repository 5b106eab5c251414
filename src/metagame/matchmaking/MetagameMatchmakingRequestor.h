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

/// The way into online matches. The server answers FindMatch with the events below.
class MetagameMatchmakingRequestor final : public MetagameRequestor {
public:
    explicit MetagameMatchmakingRequestor(const MetagameServices& services);

    /// It searches.
    Engine::Event<const protos::MatchAwaitPush&> OnMatchAwait;
    /// A match server waits for the player.
    Engine::Event<const protos::MatchFoundPush&> OnMatchFound;
    /// The player's own device is to run the match.
    Engine::Event<const protos::MatchLocalPush&> OnMatchLocal;
    Engine::Event<const protos::MatchErrorPush&> OnMatchError;
    /// A match on a match server is over. The player may have left it.
    Engine::Event<const protos::MatchEndedPush&> OnMatchEnded;

    /// With the player's loadouts. The index is that of a combat trial, none for other matches.
    void FindMatch(const std::string& regionName, const std::string& gameMode, std::optional<int> trialIndex = {},
                   OnSuccess<> success = {}, OnFailure failure = {});
    void CancelMatch(OnSuccess<> success = {}, OnFailure failure = {});
    /// Addresses to ping, by region.
    void SampleRooms(OnSuccess<protos::GetIPsPerRegionResponse> success, OnFailure failure = {});

private:
    Engine::Subscriptions pushes;
};

/// What a match that this device runs tells the server.
class MetagameLocalMatchRequestor final : public MetagameRequestor {
public:
    using MetagameRequestor::MetagameRequestor;

    void InstantRespawn(OnSuccess<> success = {}, OnFailure failure = {});
    /// The caller gives the player what the reply brings. The result is kept on this device until the server has
    /// answered, and is reported again after the next login if this run ends before.
    void EndLocalMatch(const protos::EndMatchArgs& result, OnSuccess<protos::EndLocalMatchResponse> success,
                       OnFailure failure = {});
    /// Before its end: the player gets nothing for it, and pays for what he has used, by its id.
    void LeaveLocalMatch(const std::string& gameMode, const Engine::OrderedMap<std::string, int32_t>& used);
    /// Tells the server what an earlier run could not. The callback doesn't run when there is nothing to tell, or when
    /// the server knew it already.
    void EndEarlierMatch(OnSuccess<protos::EndMatchArgs, protos::EndLocalMatchResponse> success);
    /// Whether the player flew a match of his own that nobody has ended. Asked once, it is forgotten.
    bool TakeBrokenOffMatch();

private:
    void Report(const protos::EndMatchArgs& result, OnSuccess<protos::EndLocalMatchResponse> success, OnFailure failure,
                Options options);
};

}  // namespace Stratolance
