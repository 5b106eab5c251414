#pragma once

#include <string_view>

#include "engine/base/Event.h"

namespace Dravo {

/// Whether the law of a country ("DE") asks for the player's consent before data is collected.
bool IsRegulatedCountry(std::string_view country);

enum class ConsentStatus { ConsentUnknown, ConsentNotApplicable, ConsentGranted, ConsentNotGranted };

/// The player's consent to data collection, kept on this device. The events come in a later frame than their cause.
class GDPRHelper {
public:
    /// Asks for the first time whether the player must be asked. Nothing the second time.
    static void Initialize();
    static bool Initialized();

    static ConsentStatus GetCurrentConsentStatus();
    /// While a player of a regulated country has not decided.
    static bool ShouldAskForConsent() { return GetCurrentConsentStatus() == ConsentStatus::ConsentUnknown; }
    static bool UserIsInGDPRCountry();
    static void GrantConsent();
    static void RevokeConsent();

    static Engine::Event<ConsentStatus>& OnConsentResolvedAction();
    static Engine::Event<bool>& OnShouldAskForConsentUpdatedAction();
};

}  // namespace Dravo
