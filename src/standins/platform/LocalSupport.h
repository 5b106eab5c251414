#pragma once

#include "standins/platform/KeptState.h"
#include "standins/platform/LocalService.h"

namespace Stratolance {

/// The help desk: keeps players' tickets, their reports of others and how good their connections to matches were, for
/// whoever reads "support.json" and takes out what is done. When it is full, whoever has written most gives way.
class LocalSupport final : public LocalService {
public:
    explicit LocalSupport(const std::filesystem::path& folder) : state(folder, "support.json") {}
    std::optional<Engine::HttpAnswer> Answer(const ServiceCall& call) override;

private:
    struct State {
        std::vector<Engine::Json> tickets, reports, connections;
        void Describe(Engine::Fields& fields) {
            fields("tickets", tickets)("reports", reports)("connections", connections);
        }
    };
    Engine::HttpAnswer AddTicket(const ServiceCall& call);
    Engine::HttpAnswer AddReport(const ServiceCall& call);
    Engine::HttpAnswer AddConnection(const Engine::Json& report);

    KeptState<State> state;
};

}  // namespace Stratolance
