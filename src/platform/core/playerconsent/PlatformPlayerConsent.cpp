/*
 * Keeps the consent status in memory and in the preferences, and tells listeners when the player
 * decides. The constructor loads the stored number or takes over an older one from the device;
 * after that, status changes only in Record, which writes both copies. Decisions pass through
 * Change, which raises its events around Record. ConsentStatus can store NotApplicable by itself,
 * and does so without an event.
 */
#include "platform/core/playerconsent/PlatformPlayerConsent.h"

#include <algorithm>

#include "engine/device/Device.h"

namespace Harrowen::Platform {
namespace {

constexpr const char* PlayerConsentKey = "ZORV_PLAYER_CONSENT_VALUE";
constexpr const char* OlderConsentClass =
    "riz.ovivididazorada.zeruvavo_android.services.core.playerconsent.PlayerConsentWrapper";

/// Countries whose law requires the player's consent before data is collected.
constexpr std::string_view RegulatedCountries[] = {"AT", "BE", "BG", "BR", "CY", "CZ", "DE", "DK", "EE", "ES",
                                                   "FI", "FR", "GB", "GR", "HR", "HU", "IE", "IT", "LT", "LU",
                                                   "LV", "MT", "NL", "PL", "PT", "RO", "SE", "SI", "SK", "TR"};

}  // namespace

PlatformPlayerConsent::PlatformPlayerConsent(const PlatformLogger& parent, const PlatformDeviceInfo& device)
    : logger(parent.Extend("[PlayerConsent]")), device(device) {
    Engine::Preferences& preferences = Engine::World::Current().GetPreferences();
    // The device's older value is asked for only while the preferences have no entry, so it can't
    // override a newer decision.
    const int stored = preferences.Has(PlayerConsentKey)
                           ? preferences.GetInt(PlayerConsentKey)
                           : Engine::Device::Current().Get<int>(OlderConsentClass, "getLegacyConsent");
    // Accepts 1 to 3, which are NotApplicable to Denied. With 0 or a number outside the enum, the
    // status stays Unknown.
    if (stored > int(DataCollectionConsentStatus::Unknown) && stored <= int(DataCollectionConsentStatus::Denied)) {
        status = DataCollectionConsentStatus(stored);
    }
    if (!preferences.Has(PlayerConsentKey) && status != DataCollectionConsentStatus::Unknown) Record(status);
}

DataCollectionConsentStatus PlatformPlayerConsent::ConsentStatus() {
    if (status == DataCollectionConsentStatus::Unknown && !IsUserInRegulatedRegion()) {
        Record(DataCollectionConsentStatus::NotApplicable);
    }
    return status;
}

bool PlatformPlayerConsent::IsUserInRegulatedRegion() const {
    // The binary search needs RegulatedCountries in alphabetical order; a code added out of order
    // could be missed.
    return std::ranges::binary_search(RegulatedCountries, std::string_view(device.Region().CountryCode));
}

bool PlatformPlayerConsent::IsConsentRequestRequired() {
    // NotApplicable counts as undecided here. A player who was stored as NotApplicable in "US" and
    // is now in "DE" still has to be asked.
    return IsUserInRegulatedRegion() &&
           (status == DataCollectionConsentStatus::Unknown || status == DataCollectionConsentStatus::NotApplicable);
}

void PlatformPlayerConsent::ConsentToDataCollection() {
    Change(DataCollectionConsentStatus::Granted, "User had already granted consent to data collection.",
           "User granted consent to data collection.");
}
void PlatformPlayerConsent::ForbidDataCollection() {
    Change(DataCollectionConsentStatus::Denied, "User had already forbidden data collection.",
           "User forbade data collection.");
}

void PlatformPlayerConsent::Change(DataCollectionConsentStatus decision, const char* already, const char* done) {
    if (status == decision) return logger.LogInfo(already);
    // This check and the next one look at the old status, so both must come before Record.
    if (IsConsentRequestRequired()) {
        logger.LogInfo("Consent is required.");
        OnConsentRequestRequired.Raise();
    }
    if (status == DataCollectionConsentStatus::NotApplicable) {
        logger.LogInfo("Consent was changed but the player is not applicable.");
        if (analytics) analytics->SendEvent("NotApplicableConsentChanged", {}, false);
    }
    // Stored before the event, so that a handler that asks for ConsentStatus() already sees the
    // new decision.
    Record(decision);
    updated.Raise(decision);
    logger.LogInfo(done);
}

void PlatformPlayerConsent::Record(DataCollectionConsentStatus value) {
    status = value;
    Engine::Preferences& preferences = Engine::World::Current().GetPreferences();
    preferences.SetInt(PlayerConsentKey, int(value));
    preferences.Save();
}

Engine::Subscription PlatformPlayerConsent::OnConsentStatusUpdated(
    std::function<void(DataCollectionConsentStatus)> handler) {
    Engine::Subscription subscription = updated.Subscribe(handler);
    // ConsentStatus() may turn Unknown into NotApplicable at this point, and the handler is then
    // called with NotApplicable.
    if (ConsentStatus() != DataCollectionConsentStatus::Unknown) handler(status);
    return subscription;
}

void PlatformPlayerConsent::EnableAnalytics(IAnalytics& value) {
    // Must be set before subscribing: if consent was granted earlier, the handler below runs
    // during the subscription and uses this pointer.
    analytics = &value;
    reports = OnConsentStatusUpdated([this](DataCollectionConsentStatus decision) {
        if (decision != DataCollectionConsentStatus::Granted) return;
        analytics->SendEvent("UserDataConsent", {{"type", "AdvertisingIDForTargetedAds"}}, false);
    });
}

}  // namespace Harrowen::Platform
