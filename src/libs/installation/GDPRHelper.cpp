#include "libs/installation/GDPRHelper.h"

#include <algorithm>

#include "engine/world/World.h"
#include "libs/dispatch/ThreadDispatcher.h"
#include "libs/installation/DeviceInfo.h"

namespace Dravo {
namespace {

constexpr const char* ConsentKey = "Dravo.GDPRHelper.ConsentStatus";

struct State {
    bool initialized = false;
    Engine::Event<ConsentStatus> resolved;
    Engine::Event<bool> shouldAskUpdated;
};
const Engine::WorldLocal<State> state;

void Report() {
    Modules::Interface::MainThreadDispatcher::Dispatch([] {
        ConsentStatus status = GDPRHelper::GetCurrentConsentStatus();
        state->shouldAskUpdated.Raise(status == ConsentStatus::ConsentUnknown);
        if (status != ConsentStatus::ConsentUnknown) state->resolved.Raise(status);
    });
}

void Decide(ConsentStatus status) {
    Engine::Preferences& store = Engine::World::Current().GetPreferences();
    store.SetInt(ConsentKey, int(status));
    store.Save();
    Report();
}

/// True if the country's law requires the player's consent before data is collected. `country` is a code such as "DE".
/// The platform has a list of its own, which was agreed without Iceland, Liechtenstein and Norway. The same law holds
/// there, so the game asks these players, too.
bool IsRegulatedCountry(std::string_view country) {
    static constexpr std::string_view Codes[] = {"AT", "BE", "BG", "BR", "CY", "CZ", "DE", "DK", "EE", "ES", "FI",
                                                 "FR", "GB", "GR", "HR", "HU", "IE", "IS", "IT", "LI", "LT", "LU",
                                                 "LV", "MT", "NL", "NO", "PL", "PT", "RO", "SE", "SI", "SK", "TR"};
    return std::binary_search(std::begin(Codes), std::end(Codes), country);
}

}  // namespace

void GDPRHelper::Initialize() {
    if (!std::exchange(state->initialized, true)) Report();
}
bool GDPRHelper::Initialized() {
    return state->initialized;
}

ConsentStatus GDPRHelper::GetCurrentConsentStatus() {
    auto decision = ConsentStatus(Engine::World::Current().GetPreferences().GetInt(ConsentKey));
    bool open = decision == ConsentStatus::ConsentUnknown && !UserIsInGDPRCountry();
    return open ? ConsentStatus::ConsentNotApplicable : decision;
}

bool GDPRHelper::UserIsInGDPRCountry() {
    return IsRegulatedCountry(Region::Id());
}
void GDPRHelper::GrantConsent() {
    Decide(ConsentStatus::ConsentGranted);
}
void GDPRHelper::RevokeConsent() {
    Decide(ConsentStatus::ConsentNotGranted);
}

Engine::Event<ConsentStatus>& GDPRHelper::OnConsentResolvedAction() {
    return state->resolved;
}
Engine::Event<bool>& GDPRHelper::OnShouldAskForConsentUpdatedAction() {
    return state->shouldAskUpdated;
}

}  // namespace Dravo
