#pragma once

#include "standins/platform/KeptState.h"
#include "standins/platform/LocalService.h"

namespace Stratolance {

/// The help desk: keeps players' tickets and their reports of others for whoever reads "support.json".
class LocalSupport final : public LocalService {
public:
    explicit LocalSupport(const std::filesystem::path& folder) : state(folder, "support.json") {}
    std::optional<Engine::HttpAnswer> Answer(const ServiceCall& call) override;

private:
    struct State {
        std::vector<Engine::Json> tickets, reports;
        void Describe(Engine::Fields& fields) { fields("tickets", tickets)("reports", reports); }
    };
    Engine::HttpAnswer AddTicket(const Engine::Json& ticket);
    Engine::HttpAnswer AddReport(const ServiceCall& call);

    KeptState<State> state;
};

}  // namespace Stratolance
