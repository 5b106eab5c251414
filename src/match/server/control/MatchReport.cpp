/*
 * Sends a finished match's result to the metagame, passes the rewards from the reply on to the
 * players and disconnects them. ReportMatch starts ReportResult, polls it for a limited time while
 * it retries, then calls DisconnectPlayers and finally awaits the report to its end. The tasks own
 * copies of the match's data, so the match's scene may be gone by then. A counter shared by the
 * world's matches tells how many reports are unfinished.
 */
#include "match/server/control/MatchReport.h"

#include "engine/world/World.h"
#include "libs/logging/Logger.h"
#include "match/control/records/MatchRewards.h"
#include "match/server/cluster/CallUntilDone.h"
#include "match/server/settings/Environment.h"
#include "protocol/account_match/end_match.pb.h"

namespace Stratolance::Match {
namespace {

const Engine::WorldLocal<MatchReports> reports;

/// Seconds that players wait for their rewards. Later ones reach them with their next login.
constexpr double LongestWaitForRewards = 10;

// Counts one report for as long as it lives. As a local variable of ReportMatch it also counts
// down if that ends with an exception.
struct ReportUnderWay {
    MatchReports& counted = *reports;
    ReportUnderWay() { ++counted.underWay; }
    ~ReportUnderWay() { --counted.underWay; }
    ReportUnderWay(const ReportUnderWay&) = delete;
    ReportUnderWay& operator=(const ReportUnderWay&) = delete;
};

/// Logs the result when destroyed, unless the metagame has confirmed it. Works even if the process ends before that.
struct UnconfirmedResult {
    std::string match;
    protos::EndMatchArgs message;
    bool confirmed = false;

    ~UnconfirmedResult() {
        if (confirmed) return;
        Logger::LogError("<MatchControllerServer> Match {id}: this result may be lost: {result}", match,
                         Protocol::ToText(message));
    }
};

// The returned task outlives this call, so the callback captures copies of the name and the
// result.
Engine::Task<protos::EndMatchResponse> SendResult(const ServerData& match, const protos::EndMatchArgs& result) {
    // Log the result itself: if the process is killed, there is no other chance.
    auto tell = [name = match.name, result](const std::string& problem) {
        Logger::GetLogger()->LogWarning(
            "<MatchControllerServer> Match {id}: retrying to report this result ({reason}): {result}", name, problem,
            Protocol::ToText(result));
    };
    return CallUntilDone<protos::EndMatchResponse>(match.quenzaServer, "endMatch", result, match.matchId, tell);
}

// Peers and players share the jet index, so players(2) belongs to peers[2], while the rewards are
// looked up by player id. Jets without a connected player and players without an entry in the
// reply are skipped.
void GiveRewards(const ServerData& match, const protos::EndMatchResponse& earned) {
    for (size_t i = 0; i < match.peers.size(); ++i) {
        auto item = Protocol::Find(earned.results(), match.matchInfo.players(int(i)).id());
        if (match.peers[i] && item) GiveMatchRewards(*match.peers[i], item->value());
    }
}

// Exceptions end here, so awaiting this task doesn't throw them on. If no confirmation came, the
// destructor of the local variable logs the full result.
Engine::Task<> ReportResult(ServerData match, MatchResult result) {
    UnconfirmedResult unconfirmed{match.name, result.ToProto()};
    try {
        const protos::EndMatchResponse& earned = co_await SendResult(match, unconfirmed.message);
        unconfirmed.confirmed = true;
        Logger::GetLogger()->LogInfo("<MatchControllerServer> Match {id}: the metagame has the result", match.name);
        GiveRewards(match, earned);
    } catch (const std::exception& error) {
        Logger::LogError("<MatchControllerServer> Could not notify match end: {reason} (match {id})", error.what(),
                         match.name);
    }
}

Engine::Task<> DisconnectPlayers(ServerData match) {
    if (Environment::Current().disableImmediateDisconnectionOnMatchEnd) co_return;
    co_await Engine::Delay(Engine::TimeSpan::FromSeconds(1));
    for (auto& peer : match.peers) {
        if (peer) peer->SendEvent("serverEndMatch");
    }
    co_await Engine::Delay(Engine::TimeSpan::FromSeconds(1));
    for (auto& peer : match.peers) {
        if (peer) peer->Disconnect();
    }
}

}  // namespace

MatchReports& MatchReports::Current() {
    return *reports;
}

Engine::Task<> ReportMatch(ServerData match, MatchResult result) {
    const ReportUnderWay underWay;
    auto telling = ReportResult(match, std::move(result));
    const Engine::Clock& time = Engine::World::Current().Time();
    // Waits for the reply or the deadline, whichever comes first. If it starts at 100 s, the
    // players are disconnected from 110 s on, even without rewards.
    for (const double end = time.UnscaledNow() + LongestWaitForRewards; !telling.Done() && time.UnscaledNow() < end;) {
        co_await Engine::Yield();
    }
    co_await DisconnectPlayers(std::move(match));
    // Keeps the report counted as under way until it is done, although the players have already
    // gone.
    co_await telling;
}

}  // namespace Stratolance::Match
