#pragma once

#include "standins/platform/KeptState.h"
#include "standins/platform/LocalService.h"

namespace Stratolance {

/// The help desk. Keeps players' tickets, their reports about others and measurements of their connections to matches
/// in "support.json", where the operator reads them and deletes finished entries. If the file is full, messages of the
/// player who wrote most are deleted first.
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
    /// Reads the file again if it was edited. Returns false, and logs the problem once, if the file has a mistake.
    bool ReadChanges();
    Engine::HttpAnswer AddTicket(const ServiceCall& call);
    Engine::HttpAnswer AddReport(const ServiceCall& call);
    Engine::HttpAnswer AddConnection(const ServiceCall& call);

    KeptState<State> state;
    /// The last mistake that was logged. Empty if the file is fine.
    std::string mistake;
};

}  // namespace Stratolance
