#pragma once

#include "platform/api/IAnalytics.h"
#include "platform/core/account/ProviderType.h"
#include "platform/core/identification/PlatformIdentification.h"

namespace Harrowen::Platform {

/// Data of an analytics event: an account was linked to a login provider, or the player switched to the account that a
/// provider is linked to.
struct AccountChange {
    std::string OldAccountId, NewAccountId;
    ProviderType AssociatedLoginProvider;
    bool IsNewAccountCreation = false;
    /// True if the old account is lost because no provider is linked to it. Only valid if
    /// CanDetermineIfOldAccountIdIsEphemeral is true.
    bool IsEphemeralAccountIdDiscard = false, CanDetermineIfOldAccountIdIsEphemeral = true;
};

/// Sends analytics events about account changes. `identification` and `analytics` must outlive this object.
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
