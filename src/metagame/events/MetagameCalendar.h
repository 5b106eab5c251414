#pragma once

#include <optional>

#include "core/ticks/TickSystem.h"
#include "metagame/requests/MetagameRequestor.h"

namespace Stratolance {

/// Days, weeks and rushes end by the clock, whatever page is open then. On its ticks this tells the caches, and they
/// their observers, so that no page goes on with prices, boards or letters of before.
class MetagameCalendar final : public MetagameRequestor, public ITickRunner {
public:
    explicit MetagameCalendar(const MetagameServices& services);

    void ExecuteOnTick() override;

private:
    /// All that begins and ends without a word from the server.
    struct Page {
        int64_t day = 0;
        Engine::DateTime leagueEnds;
        bool jetRush = false, battleRush = false, supplyRush = false;
        friend bool operator==(const Page&, const Page&) = default;
    };
    Page Today(Engine::DateTime now) const;

    std::optional<Page> page;
    int64_t lastSecond = 0;
};

}  // namespace Stratolance
