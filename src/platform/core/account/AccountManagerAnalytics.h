#pragma once

#include "platform/api/IAnalytics.h"
#include "platform/core/account/ProviderType.h"
#include "platform/core/identification/PlatformIdentification.h"

namespace Harrowen::Platform {

/// A change that is reported to analytics: an account was linked to a login provider, or the player switched to the
/// account that a provider is linked to.
struct AccountChange {
    std::string OldAccountId, NewAccountId;
    ProviderType AssociatedLoginProvider;
    bool IsNewAccountCreation = false;
    /// Whether the old account is lost because no provider is linked to it. Meaningless if the second flag is false.
    bool IsEphemeralAccountIdDiscard = false, CanDetermineIfOldAccountIdIsEphemeral = true;
};

/// Sends account changes to analytics. Both services must outlive this object.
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
