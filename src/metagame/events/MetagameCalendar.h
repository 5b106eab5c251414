#pragma once

#include <optional>

#include "core/ticks/TickSystem.h"
#include "metagame/requests/MetagameRequestor.h"

namespace Stratolance {

/// Notifies observers when a day or a rush event begins or ends by the clock alone. Without it, open screens would
/// continue to show old prices and messages.
class MetagameCalendar final : public MetagameRequestor, public ITickRunner {
public:
    explicit MetagameCalendar(const MetagameServices& services);

    void ExecuteOnTick() override;

private:
    /// Everything that changes by the clock alone, as it is at one moment. Observers are notified when it changes.
    struct Page {
        int64_t day = 0;
        bool jetRush = false, battleRush = false, supplyRush = false;
        friend bool operator==(const Page&, const Page&) = default;
    };
    Page Today(Engine::DateTime now) const;

    std::optional<Page> page;
    int64_t lastSecond = 0;
};

}  // namespace Stratolance
