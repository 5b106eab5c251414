#pragma once

#include "engine/world/World.h"
#include "match/server/cluster/QuenzaServer.h"

namespace Stratolance::Match {

/// Calls a metagame server until the call is done, for what must not get lost. The server knows by the match's id
/// whether it has done it before. What it can't do just now, perhaps because its database is away, it gets again for
/// ten minutes; then its error is taken for final. The first problem is told.
template <std::derived_from<Protocol::Message> Reply, std::derived_from<Protocol::Message> Args>
Engine::Task<Reply> CallUntilDone(Engine::Ref<QuenzaServer> metagame, std::string method, Args message,
                                  std::string matchId, std::function<void(const std::string& problem)> tell) {
    constexpr double PatienceWithErrors = 600;
    const Engine::Clock& time = Engine::World::Current().Time();
    const double end = time.UnscaledNow() + PatienceWithErrors;
    for (;;) {
        std::string problem;
        auto call = metagame->Rpc<Reply>("matchRemote", method, message, matchId);
        try {
            co_return co_await call;
        } catch (const NQuenza::NotDelivered& error) {
            problem = error.what();
        } catch (const NQuenza::NotAnswered& error) {
            problem = error.what();
        } catch (const NQuenza::NotDone& error) {
            if (time.UnscaledNow() >= end) throw;
            problem = error.what();
        }
        if (tell) std::exchange(tell, nullptr)(problem);
        co_await Engine::Delay(Engine::TimeSpan::FromSeconds(2));
    }
}

}  // namespace Stratolance::Match
