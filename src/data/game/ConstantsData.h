/*
 * Holds settings that apply to the whole game, some remotely configurable and some fixed at
 * compile time. The config structs store the values and name their keys in Describe, while
 * ConstantsData gives the rest of the game read-only access to them through RemoteConfig(). Most
 * getters pass a value on unchanged; the thread priority is stored as text and is converted when
 * it is read. The fixed names of parts, enhancements and the missile don't depend on the
 * configuration.
 */
#pragma once

#include <string>

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct BattleHistoryConstants {
    bool isEnabled = false;
    /// Seconds after which a player's match history is fetched again.
    int cacheTimeInSeconds = 300;

    void Describe(Engine::Fields& fields);
};

// A new setting needs a member here, a line in Describe and usually a getter in ConstantsData.
// Without the line in Describe, it keeps its initial value. The initial thresholds of 0 mean that
// any price above 0 needs a confirmation.
struct ConstantsConfig {
    // Prices above which the player must confirm a purchase.
    int64_t minSoftValueToConfirmPurchase = 0, minHardValueToConfirmPurchase = 0;
    int forceReconnectSeconds = 0;
    int minutesToInvalidatePartyInvite = 0;
    int cooldownToBroadcastPartyInviteInSeconds = 0;
    std::string termsOfServiceURL, privacyPolicyURL, fairPlayURL, referralURL, appealsPortalURL;
    bool disableRequestQueuing = false;
    // Name of a ThreadPriority enumerator. It stays text here so that an unknown name can be
    // replaced when it is read, in NetManagerThreadPriority().
    std::string netManagerThreadPriority;
    /// Whether the game first tries to reconnect without showing a message.
    bool transparentReconnectionEnabled = false;
    bool disableImmediateDisconnectionOnMatchEnd = false;
    bool disableForcedClockSynchronization = false;
    BattleHistoryConstants battleHistory;

    void Describe(Engine::Fields& fields);
};

// The configured text is matched against the names of these enumerators, so renaming one changes
// which configuration values are accepted.
enum class ThreadPriority { Lowest, BelowNormal, Normal, AboveNormal, Highest };

/// General constants of the game.
class ConstantsData : public RemoteConfigurableData<ConstantsConfig> {
public:
    // Names of the parts that every aircraft has, in the order in which they are listed.
    static constexpr const char* CockpitPart = "cockpit";
    static constexpr const char* FuselagePart = "fuselage";
    static constexpr const char* TurboPart = "turbo";
    static constexpr const char* WeaponsPart = "weapons";
    static constexpr const char* WingsPart = "wings";
    // Repeats the constants above, so a new part must be added here too, or loops over this array
    // miss it. The order is the one in which parts are listed.
    static constexpr const char* AircraftParts[] = {CockpitPart, FuselagePart, TurboPart, WeaponsPart, WingsPart};

    static constexpr const char* DoubleDamageEnhancement = "attack_double_damage";
    static constexpr const char* HalfDamageEnhancement = "defense_half_damage";
    static constexpr const char* SmallHealEnhancement = "heal_small";
    static constexpr const char* BigHealEnhancement = "heal_big";
    static constexpr const char* FixedConsumableMissile = "missile_default";

    int64_t MinSoftValueToConfirmPurchase() const { return RemoteConfig().minSoftValueToConfirmPurchase; }
    int64_t MinHardValueToConfirmPurchase() const { return RemoteConfig().minHardValueToConfirmPurchase; }
    int ForceReconnectSeconds() const { return RemoteConfig().forceReconnectSeconds; }
    int MinutesToInvalidatePartyInvite() const { return RemoteConfig().minutesToInvalidatePartyInvite; }
    int CooldownToBroadcastPartyInviteInSeconds() const {
        return RemoteConfig().cooldownToBroadcastPartyInviteInSeconds;
    }
    // This and the other getters that return references refer to the configuration itself, not to
    // a copy. Copy the value if it must stay the same when the configuration changes.
    const std::string& TermsOfService() const { return RemoteConfig().termsOfServiceURL; }
    const std::string& PrivacyPolicy() const { return RemoteConfig().privacyPolicyURL; }
    const std::string& FairPlay() const { return RemoteConfig().fairPlayURL; }
    const std::string& Referral() const { return RemoteConfig().referralURL; }
    const std::string& AppealsPortal() const { return RemoteConfig().appealsPortalURL; }
    bool DisableRequestQueuing() const { return RemoteConfig().disableRequestQueuing; }
    const BattleHistoryConstants& BattleHistory() const { return RemoteConfig().battleHistory; }
    /// Returns Normal if the configured name is unknown.
    ThreadPriority NetManagerThreadPriority() const;
    bool TransparentReconnectionEnabled() const { return RemoteConfig().transparentReconnectionEnabled; }
    bool DisableImmediateDisconnectionOnMatchEnd() const {
        return RemoteConfig().disableImmediateDisconnectionOnMatchEnd;
    }
    bool DisableForcedClockSynchronization() const { return RemoteConfig().disableForcedClockSynchronization; }
};

}  // namespace Stratolance
