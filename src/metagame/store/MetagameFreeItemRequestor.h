#pragma once

#include "core/ticks/TickSystem.h"
#include "metagame/requests/MetagameRequestor.h"

namespace Stratolance {

/// Fetches and claims the store's free daily item. Fetches the new item automatically each day.
class MetagameFreeItemRequestor final : public MetagameRequestor, public ITickRunner {
public:
    explicit MetagameFreeItemRequestor(const MetagameServices& services);

    /// Fetches the item into the cache. Does nothing if a fetch is pending or has failed a moment ago.
    void Get(OnSuccess<> success = {}, OnFailure failure = {});
    /// Gives the item to the player. Fails with "Invalid free item!" if there is none or it was already claimed.
    void Claim(OnSuccess<> success = {}, OnFailure failure = {});

    void ExecuteOnTick() override;

private:
    FetchPace pace;
};

}  // namespace Stratolance
