#pragma once

#include "standins/platform/KeptState.h"
#include "standins/platform/LocalService.h"

namespace Stratolance {

/// What waits for players to be claimed. Each sees and takes only his own.
class LocalMailbox final : public LocalService {
public:
    explicit LocalMailbox(const std::filesystem::path& folder) : state(folder, "mailbox.json") {}
    std::optional<Engine::HttpAnswer> Answer(const ServiceCall& call) override;

private:
    struct State {
        /// Lists of claims as the game gets them, by game and player.
        Engine::OrderedMap<std::string, std::vector<Engine::Json>> claims;
        void Describe(Engine::Fields& fields) { fields("claims", claims); }
    };
    Engine::HttpAnswer Add(const std::string& mailbox, const Engine::Json& body);
    Engine::HttpAnswer Take(const std::string& mailbox, const std::string& claimId);

    KeptState<State> state;
};

}  // namespace Stratolance
