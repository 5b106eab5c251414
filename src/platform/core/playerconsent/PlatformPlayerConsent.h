#pragma once

#include "platform/core/deviceinfo/PlatformDeviceInfo.h"

namespace Harrowen::Platform {

/// Stored on the device as numbers, so don't reorder them.
enum class DataCollectionConsentStatus { Unknown, NotApplicable, Granted, Denied };

/// Whether the player agreed to the collection of data, and whether the law of their country requires their consent.
/// Stored on this device. Main thread only.
class PlatformPlayerConsent {
public:
    PlatformPlayerConsent(const PlatformLogger& logger, const PlatformDeviceInfo& device);
    PlatformPlayerConsent(const PlatformPlayerConsent&) = delete;
    PlatformPlayerConsent& operator=(const PlatformPlayerConsent&) = delete;

    /// Returns the player's decision. If there is none and the law of their country doesn't require one, this
    /// permanently stores NotApplicable.
    DataCollectionConsentStatus ConsentStatus();
    bool IsUserInRegulatedRegion() const;
    bool IsConsentRequestRequired();

    void ConsentToDataCollection();
    void ForbidDataCollection();

    /// Calls the handler for each new decision, and immediately if there already is one.
    Engine::Subscription OnConsentStatusUpdated(std::function<void(DataCollectionConsentStatus)> handler);
    /// Raised when the player has made a decision that the law requires, just before it is stored.
    Engine::Event<> OnConsentRequestRequired;

    /// The analytics must outlive this object.
    void EnableAnalytics(IAnalytics& value);

private:
    void Change(DataCollectionConsentStatus decision, const char* already, const char* done);
    void Record(DataCollectionConsentStatus value);

    const PlatformLogger logger;
    const PlatformDeviceInfo& device;
    DataCollectionConsentStatus status = DataCollectionConsentStatus::Unknown;
    IAnalytics* analytics = nullptr;
    Engine::Event<DataCollectionConsentStatus> updated;
    Engine::Subscription reports;
};

}  // namespace Harrowen::Platform
