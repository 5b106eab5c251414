#pragma once

#include "engine/base/Event.h"
#include "platform/api/IAnalytics.h"
#include "platform/core/logging/PlatformLogger.h"

namespace Harrowen::Platform {

/// Content of a link that the attribution service has created.
struct SingularLinkParams {
    std::string DeepLink, Passthrough;
    bool IsDeferred = false;
    Engine::OrderedMap<std::string, std::string> UrlParameters;
    void Describe(Engine::Fields& f) {
        f("deeplink", DeepLink)("passthrough", Passthrough)("is_deferred", IsDeferred)("url_parameters", UrlParameters);
    }
};

/// Settings for the start of the attribution service's library.
struct SingularSettings {
    std::string ApiKey, ApiSecret, FacebookAppId;
    bool SkanEnabled = true, ManualSkanConversionManagement = true;
    int WaitForTrackingAuthorizationWithTimeoutInterval = 60, SessionTimeoutSec = 45;  // in seconds
    void Describe(Engine::Fields& f) {
        f("SingularAPIKey", ApiKey)("SingularAPISecret", ApiSecret)("facebookAppId", FacebookAppId);
        f("SKANEnabled", SkanEnabled)("manualSKANConversionManagement", ManualSkanConversionManagement);
        f("waitForTrackingAuthorizationWithTimeoutInterval", WaitForTrackingAuthorizationWithTimeoutInterval);
        f("sessionTimeoutSec", SessionTimeoutSec);
    }
};

/// Calls the attribution service's library through the device class "SingularSDK"; see Engine::Device. Does nothing on
/// a device without that class. Main thread only.
class SingularWrapper {
public:
    explicit SingularWrapper(const PlatformLogger& logger) : logger(logger) {}

    using Properties = Engine::OrderedMap<std::string, std::string>;
    /// Returns the texts that the library adds to all of its reports.
    Properties GetGlobalProperties() const;
    bool SetGlobalProperty(const std::string& key, const std::string& value, bool overrideExisting) const;
    void UnsetGlobalProperty(const std::string& key) const;
    void ClearGlobalProperties() const;

    void InitializeSingularSDK(const SingularSettings& settings) const;
    void SetCustomUserId(const std::string& userId) const;
    void UnsetCustomUserId() const;
    void Event(const std::string& name) const;
    void CustomRevenue(const std::string& eventName, const std::string& currency, double amount) const;

    // Events of the library, raised after InitializeSingularSDK() was called
    Engine::Event<const SingularLinkParams&>& LinkResolved() const { return libraryEvents->link; }
    Engine::Event<const std::string&>& DeferredDeepLink() const { return libraryEvents->deferredLink; }
    /// The argument describes the campaign through which the player found the game, as a JSON object.
    Engine::Event<const Engine::Json&>& DeviceAttribution() const { return libraryEvents->attribution; }
    /// The argument is the library's id of the device.
    Engine::Event<const std::string&>& SdidReceived() const { return libraryEvents->deviceId; }

    /// Returns Facebook's id for a player who isn't logged in there. Empty if it isn't available.
    std::string GetAnonymousID() const;
    /// Returns Firebase's id of this installation. Empty if it isn't available.
    Engine::Task<std::string> GetFirebaseAppInstanceID() const;

private:
    struct LibraryEvents {
        Engine::Event<const SingularLinkParams&> link;
        Engine::Event<const std::string&> deferredLink, deviceId;
        Engine::Event<const Engine::Json&> attribution;
        void Raise(const std::string& method, const Engine::Json& argument);
    };

    const PlatformLogger logger;
    const PlatformThreading threading;
    const std::shared_ptr<LibraryEvents> libraryEvents = std::make_shared<LibraryEvents>();
};

}  // namespace Harrowen::Platform
