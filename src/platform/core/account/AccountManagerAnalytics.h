#pragma once

#include "platform/api/IAnalytics.h"
#include "platform/core/account/ProviderType.h"
#include "platform/core/identification/PlatformIdentification.h"

namespace Harrowen::Platform {

/// One link of an account to a login provider, or one change to the account that was found by it.
struct AccountChange {
    std::string OldAccountId, NewAccountId;
    ProviderType AssociatedLoginProvider;
    bool IsNewAccountCreation = false;
    /// Whether the old account can't be found any more; unknown when the flag after it says so.
    bool IsEphemeralAccountIdDiscard = false, CanDetermineIfOldAccountIdIsEphemeral = true;
};

/// Reports them. Both services outlive it.
class AccountManagerAnalytics {
public:
    AccountManagerAnalytics(const PlatformIdentification& identification, IAnalytics& analytics)
        : identification(identification), analytics(analytics) {}
    void OnAccountChange(const AccountChange& change) const;

private:
    const PlatformIdentification& identification;
    IAnalytics& analytics;
};

}  // namespace Harrowen::Platform
