#pragma once

#include "core/ticks/TickSystem.h"
#include "metagame/requests/MetagameRequestor.h"

namespace Stratolance {

/// What the store gives away once a day. On its ticks it fetches the new one.
class MetagameFreeItemRequestor final : public MetagameRequestor, public ITickRunner {
public:
    explicit MetagameFreeItemRequestor(const MetagameServices& services);

    /// Nothing happens while another is on its way, or soon after one that failed.
    void Get(OnSuccess<> success = {}, OnFailure failure = {});
    /// Fails with "Invalid free item!" when there is none, or when the player has had it.
    void Claim(OnSuccess<> success = {}, OnFailure failure = {});

    void ExecuteOnTick() override;

private:
    FetchPace pace;
};

}  // namespace Stratolance
