#pragma once

#include "engine/world/World.h"
#include "match/server/cluster/QuenzaServer.h"

namespace Stratolance::Match {

/// Calls a metagame server and retries until the call succeeds. For calls that must not get lost. The server recognises
/// a repeated call by the match's id. If the server keeps answering with errors for ten minutes, the task fails with
/// the last error. onProblem is called once, with the first problem.
template <std::derived_from<Protocol::Message> Reply, std::derived_from<Protocol::Message> Args>
Engine::Task<Reply> CallUntilDone(Engine::Ref<QuenzaServer> metagame, std::string method, Args message,
                                  std::string matchId, std::function<void(const std::string& problem)> onProblem) {
    constexpr double PatienceWithErrors = 600;
    const Engine::Clock& time = Engine::World::Current().Time();
    double end = time.UnscaledNow() + PatienceWithErrors;
    for (;;) {
        std::string problem;
        try {
            co_return co_await metagame->Rpc<Reply>("matchRemote", method, message, matchId);
        } catch (const NQuenza::NotDelivered& error) {
            problem = error.what();
            end = time.UnscaledNow() + PatienceWithErrors;  // the database may return later than the server
        } catch (const NQuenza::NotAnswered& error) {
            problem = error.what();
            end = time.UnscaledNow() + PatienceWithErrors;
        } catch (const NQuenza::NotDone& error) {
            if (time.UnscaledNow() >= end) throw;
            problem = error.what();
        }
        if (onProblem) std::exchange(onProblem, nullptr)(problem);
        co_await Engine::Delay(Engine::TimeSpan::FromSeconds(2));
    }
}

}  // namespace Stratolance::Match
