#pragma once

#include "platform/core/deviceinfo/PlatformDeviceInfo.h"

namespace Harrowen::Platform {

/// Kept by number.
enum class DataCollectionConsentStatus { Unknown, NotApplicable, Granted, Denied };

/// What the player decided about the collection of data, and whether the law of his country asks for a decision. Kept
/// on this device. Main thread only.
class PlatformPlayerConsent {
public:
    PlatformPlayerConsent(const PlatformLogger& logger, const PlatformDeviceInfo& device);
    PlatformPlayerConsent(const PlatformPlayerConsent&) = delete;
    PlatformPlayerConsent& operator=(const PlatformPlayerConsent&) = delete;

    /// Becomes NotApplicable, for good, when a player without a decision is asked about in a country without such a
    /// law.
    DataCollectionConsentStatus ConsentStatus();
    bool IsUserInRegulatedRegion() const;
    bool IsConsentRequestRequired();

    void ConsentToDataCollection();
    void ForbidDataCollection();

    /// The handler hears of the present decision at once, if there is one.
    Engine::Subscription OnConsentStatusUpdated(std::function<void(DataCollectionConsentStatus)> handler);
    /// Just before a decision that the law asks for is recorded.
    Engine::Event<> OnConsentRequestRequired;

    /// The analytics outlive this service.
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
