#pragma once

#include "standins/platform/KeptState.h"
#include "standins/platform/LocalService.h"

namespace Stratolance {

/// Gifts that wait until players claim them. Players see and claim only their own.
class LocalMailbox final : public LocalService {
public:
    explicit LocalMailbox(const std::filesystem::path& folder) : state(folder, "mailbox.json") {}
    std::optional<Engine::HttpAnswer> Answer(const ServiceCall& call) override;

private:
    struct State {
        /// Unclaimed gifts in the JSON form that the game receives, by "GAME/PLAYER".
        Engine::OrderedMap<std::string, std::vector<Engine::Json>> claims;
        /// Ids of the gifts by "GAME/PLAYER/KEY", with the key of the request that added them. If a game repeats a
        /// request because the answer was lost, nothing is added.
        Engine::OrderedMap<std::string, std::string> added;
        /// Keys of the requests that claimed the gifts, by the gift's id. A repeated request gets the same answer.
        Engine::OrderedMap<std::string, std::string> taken;
        void Describe(Engine::Fields& fields) { fields("claims", claims)("added", added)("taken", taken); }
    };
    Engine::HttpAnswer Add(const std::string& mailbox, const ServiceCall& call);
    Engine::HttpAnswer Take(const std::string& mailbox, const std::string& claimId, const std::string& key);

    KeptState<State> state;
};

}  // namespace Stratolance
