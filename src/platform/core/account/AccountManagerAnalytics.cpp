#include "platform/core/account/AccountManagerAnalytics.h"

#include <cmath>

namespace Harrowen::Platform {

void AccountManagerAnalytics::OnAccountChange(const AccountChange& change) const {
    auto flag = [](bool value) { return value ? "true" : "false"; };
    analytics.SendEvent(
        "ChangeAccountId",
        {{"oldAccountId", change.OldAccountId},
         {"newAccountId", change.NewAccountId},
         {"associatedLoginProvider", ProviderTypes::ToCanonicalString(change.AssociatedLoginProvider)},
         {"sessionLengthInSeconds", std::to_string(std::llround(identification.SessionDuration().TotalSeconds()))},
         {"isNewAccountCreation", flag(change.IsNewAccountCreation)},
         {"isEphemeralAccountIdDiscard", flag(change.IsEphemeralAccountIdDiscard)},
         {"canDetermineIfOldAccountIdIsEphemeral", flag(change.CanDetermineIfOldAccountIdIsEphemeral)}},
        false);
}

}  // namespace Harrowen::Platform
