#pragma once

#include "engine/base/Event.h"

namespace Dravo {

enum class ConsentStatus { ConsentUnknown, ConsentNotApplicable, ConsentGranted, ConsentNotGranted };

/// The player's consent to data collection, stored on this device. Events are raised one frame after the change.
class GDPRHelper {
public:
    /// Raises the events with the stored decision. Later calls do nothing.
    static void Initialize();
    static bool Initialized();

    static ConsentStatus GetCurrentConsentStatus();
    /// True if the player is in a regulated country and hasn't decided yet.
    static bool ShouldAskForConsent() { return GetCurrentConsentStatus() == ConsentStatus::ConsentUnknown; }
    static bool UserIsInGDPRCountry();
    static void GrantConsent();
    static void RevokeConsent();

    static Engine::Event<ConsentStatus>& OnConsentResolvedAction();
    static Engine::Event<bool>& OnShouldAskForConsentUpdatedAction();
};

}  // namespace Dravo
