#pragma once

#include "engine/base/Time.h"
#include "metagame/requests/MetagameRequestor.h"

namespace Stratolance {

class MetagameEnergyRequestor final : public MetagameRequestor {
public:
    using MetagameRequestor::MetagameRequestor;

    /// Refills all charges for hard currency. Fails with "QV-CURR-000" if the player can't pay.
    void BuyRefill(OnSuccess<> success = {}, OnFailure failure = {});
    /// Adds the charges that the player gets for watching a video.
    void IncreaseEnergyWithAds(int amount, const std::string& placement, OnSuccess<> success = {},
                               OnFailure failure = {});

    // Cheats for testing.

    void Refill(OnSuccess<> success = {}, OnFailure failure = {});
    void Empty(OnSuccess<> success = {}, OnFailure failure = {});
    void Increase(OnSuccess<> success = {}, OnFailure failure = {});
    void Decrease(OnSuccess<> success = {}, OnFailure failure = {});
    void AddUnlimitedEnergy5Min(OnSuccess<> success = {}, OnFailure failure = {});
    void AddUnlimitedEnergy1h(OnSuccess<> success = {}, OnFailure failure = {});
    void AddUnlimitedEnergy4h(OnSuccess<> success = {}, OnFailure failure = {});

private:
    void Cheat(const std::string& method, OnSuccess<> success, OnFailure failure);
};

}  // namespace Stratolance
