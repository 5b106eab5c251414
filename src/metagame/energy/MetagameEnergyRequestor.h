#pragma once

#include "engine/base/Time.h"
#include "metagame/requests/MetagameRequestor.h"

namespace Stratolance {

class MetagameEnergyRequestor final : public MetagameRequestor {
public:
    using MetagameRequestor::MetagameRequestor;

    /// For hard currency. Fails with "QV-CURR-000" when that isn't enough.
    void BuyRefill(OnSuccess<> success = {}, OnFailure failure = {});
    /// For a video that was watched.
    void IncreaseEnergyWithAds(int amount, const std::string& placement, OnSuccess<> success = {},
                               OnFailure failure = {});

    // For tests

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
