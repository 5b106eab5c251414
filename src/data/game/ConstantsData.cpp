/*
 * Binds the general constants to their configuration keys and converts the one constant that isn't
 * used in its stored form. The nested battle history settings have their own Describe, so they
 * form a group under a single key.
 */
#include "data/game/ConstantsData.h"

#include "data/ParseEnum.h"

namespace Stratolance {

void BattleHistoryConstants::Describe(Engine::Fields& fields) {
    fields("IsEnabled", isEnabled)("CacheTimeInSeconds", cacheTimeInSeconds);
}

void ConstantsConfig::Describe(Engine::Fields& fields) {
    fields("MinSoftValueToConfirmPurchase", minSoftValueToConfirmPurchase);
    fields("MinHardValueToConfirmPurchase", minHardValueToConfirmPurchase);
    fields("ForceReconnectSeconds", forceReconnectSeconds);
    fields("MinutesToInvalidatePartyInvite", minutesToInvalidatePartyInvite);
    fields("CooldownToBroadcastPartyInviteInSeconds", cooldownToBroadcastPartyInviteInSeconds);
    fields("TermsOfServiceURL", termsOfServiceURL)("PrivacyPolicyURL", privacyPolicyURL)("FairPlayURL", fairPlayURL);
    fields("ReferralURL", referralURL)("AppealsPortalURL", appealsPortalURL);
    fields("DisableRequestQueuing", disableRequestQueuing)("NetManagerThreadPriority", netManagerThreadPriority);
    fields("TransparentReconnectionEnabled", transparentReconnectionEnabled);
    fields("DisableImmediateDisconnectionOnMatchEnd", disableImmediateDisconnectionOnMatchEnd);
    fields("DisableForcedClockSynchronization", disableForcedClockSynchronization)("BattleHistory", battleHistory);
}

// Converts the configured text on each call. A parsed value counts only if the enum has a name for
// it, so a number outside the enumerators also ends as Normal. The check for a result comes first
// because priority may be empty.
ThreadPriority ConstantsData::NetManagerThreadPriority() const {
    auto priority = ParseEnum<ThreadPriority>(RemoteConfig().netManagerThreadPriority);
    return priority && !Engine::EnumName(*priority).empty() ? *priority : ThreadPriority::Normal;
}

}  // namespace Stratolance
