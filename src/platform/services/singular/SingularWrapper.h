#pragma once

#include "engine/base/Event.h"
#include "platform/api/IAnalytics.h"
#include "platform/core/logging/PlatformLogger.h"

namespace Harrowen::Platform {

/// What a link of the attribution service says.
struct SingularLinkParams {
    std::string DeepLink, Passthrough;
    bool IsDeferred = false;
    Engine::OrderedMap<std::string, std::string> UrlParameters;
    void Describe(Engine::Fields& f) {
        f("deeplink", DeepLink)("passthrough", Passthrough)("is_deferred", IsDeferred)("url_parameters", UrlParameters);
    }
};

/// How the attribution service's library starts.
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

/// The attribution service's own library, which is the device's class "SingularSDK". Without that class nothing is told
/// to anybody. Main thread only.
class SingularWrapper {
public:
    explicit SingularWrapper(const PlatformLogger& logger) : logger(logger) {}

    using Properties = Engine::OrderedMap<std::string, std::string>;
    /// Texts that go with everything that it reports.
    Properties GetGlobalProperties() const;
    bool SetGlobalProperty(const std::string& key, const std::string& value, bool overrideExisting) const;
    void UnsetGlobalProperty(const std::string& key) const;
    void ClearGlobalProperties() const;

    void InitializeSingularSDK(const SingularSettings& settings) const;
    void SetCustomUserId(const std::string& userId) const;
    void UnsetCustomUserId() const;
    void Event(const std::string& name) const;
    void CustomRevenue(const std::string& eventName, const std::string& currency, double amount) const;

    // What the library tells, from its start on
    Engine::Event<const SingularLinkParams&>& LinkResolved() const { return heard->link; }
    Engine::Event<const std::string&>& DeferredDeepLink() const { return heard->deferredLink; }
    /// Which campaign brought the player: texts, numbers and more by name.
    Engine::Event<const Engine::Json&>& DeviceAttribution() const { return heard->attribution; }
    /// The library's id of the device.
    Engine::Event<const std::string&>& SdidReceived() const { return heard->deviceId; }

    /// The id by which the social network knows an unknown player; empty when it can't be had.
    std::string GetAnonymousID() const;
    /// The id of this installation at the service for app analytics; empty when it can't be had.
    Engine::Task<std::string> GetFirebaseAppInstanceID() const;

private:
    struct Heard {
        Engine::Event<const SingularLinkParams&> link;
        Engine::Event<const std::string&> deferredLink, deviceId;
        Engine::Event<const Engine::Json&> attribution;
        void Raise(const std::string& method, const Engine::Json& argument);
    };

    const PlatformLogger logger;
    const PlatformThreading threading;
    const std::shared_ptr<Heard> heard = std::make_shared<Heard>();
};

}  // namespace Harrowen::Platform
