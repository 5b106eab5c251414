#include "match/server/control/MatchReport.h"

#include "libs/logging/Logger.h"
#include "match/control/records/MatchRewards.h"
#include "match/server/cluster/QuenzaServer.h"
#include "match/server/settings/Environment.h"
#include "protocol/account_match/end_match.pb.h"

namespace Stratolance::Match {
namespace {

/// A call that was not delivered is repeated so often, every other second.
constexpr int Attempts = 5;

/// Goes into the log unless the metagame has confirmed it, also when the process ends before that.
struct UnconfirmedResult {
    protos::EndMatchArgs message;
    bool confirmed = false;

    ~UnconfirmedResult() {
        if (confirmed) return;
        Logger::LogError("<MatchControllerServer> This result may be lost: {result}", Protocol::ToText(message));
    }
};

Engine::Task<protos::EndMatchResponse> SendResult(Engine::Ref<QuenzaServer> metagame, protos::EndMatchArgs result) {
    for (int attempt = 1;; ++attempt) {
        auto call = metagame->Rpc<protos::EndMatchResponse>("matchRemote", "endMatch", result);
        try {
            co_return co_await call;
        } catch (const NQuenza::NotDelivered&) {
            if (attempt == Attempts) throw;
        }
        co_await Engine::Delay(Engine::TimeSpan::FromSeconds(2));
    }
}

void GiveRewards(const ServerData& match, const protos::EndMatchResponse& earned) {
    for (size_t i = 0; i < match.peers.size(); ++i) {
        auto item = Protocol::Find(earned.results(), match.matchInfo.players(int(i)).id());
        if (match.peers[i] && item) GiveMatchRewards(*match.peers[i], item->value());
    }
}

Engine::Task<> SendPlayersHome(ServerData match) {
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

Engine::Task<> ReportMatch(ServerData match, MatchResult result) {
    UnconfirmedResult unconfirmed{result.ToProto()};
    auto sending = SendResult(match.quenzaServer, unconfirmed.message);
    try {
        const protos::EndMatchResponse& earned = co_await sending;
        unconfirmed.confirmed = true;
        GiveRewards(match, earned);
    } catch (const std::exception& error) {
        Logger::LogError("<MatchControllerServer> Could not notify match end: {reason}", error.what());
    }
    SendPlayersHome(std::move(match));
}

}  // namespace Stratolance::Match
