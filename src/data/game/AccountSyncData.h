#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct AccountSyncConfig {
    int maxDisplayAmount = 0;
    int numberOfWinsToDisplayReminder = 0;

    void Describe(Engine::Fields& fields) {
        fields("maxDisplayAmount", maxDisplayAmount);
        fields("numberOfWinsToDisplayReminder", numberOfWinsToDisplayReminder);
    }
};

/// Configuration of how often players are reminded to link their account.
class AccountSyncData : public RemoteConfigurableData<AccountSyncConfig> {
public:
    int MaxDisplayAmount() const { return RemoteConfig().maxDisplayAmount; }
    int NumberOfWinsToDisplayReminder() const { return RemoteConfig().numberOfWinsToDisplayReminder; }
};

}  // namespace Stratolance
