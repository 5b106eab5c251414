#pragma once

#include "standins/platform/KeptState.h"
#include "standins/platform/LocalService.h"

namespace Stratolance {

/// The help desk: keeps players' tickets, their reports of others and how good their connections to matches were, for
/// whoever reads "support.json" and takes out what is done. When it is full, whoever has written most gives way.
class LocalSupport final : public LocalService {
public:
    explicit LocalSupport(const std::filesystem::path& folder);
    std::optional<Engine::HttpAnswer> Answer(const ServiceCall& call) override;

private:
    struct State {
        std::vector<Engine::Json> tickets, reports, connections;
        void Describe(Engine::Fields& fields) {
            fields("tickets", tickets)("reports", reports)("connections", connections);
        }
    };
    /// Takes over what was edited. False, with a line in the log, while the file has a mistake.
    bool ReadChanges();
    Engine::HttpAnswer AddTicket(const ServiceCall& call);
    Engine::HttpAnswer AddReport(const ServiceCall& call);
    Engine::HttpAnswer AddConnection(const Engine::Json& report);

    KeptState<State> state;
    /// What the log already tells.
    std::string mistake;
};

}  // namespace Stratolance
