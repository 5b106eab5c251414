#pragma once

#include "libs/settings/ModuleData.h"
#include "platform/core/deviceinfo/PlatformDeviceInfo.h"
#include "platform/core/identification/PlatformIdentification.h"
#include "platform/core/playerconsent/PlatformPlayerConsent.h"
#include "platform/core/trackingtransparency/TrackingTransparencyService.h"
#include "platform/services/deeplink/DeepLinkApi.h"

namespace Harrowen::Platform {

/// Domains whose links open the game.
struct DeepLinkConfig : Dravo::ModuleData<DeepLinkConfig> {
    std::vector<std::string> domains;

    bool IsConfigValid() const { return !domains.empty(); }
    std::string DefaultDomain() const { return domains.empty() ? "" : domains.front(); }
    void Describe(Engine::Fields& fields) {
        fields.As<Dravo::WholeList<std::string>>("domains", domains);
        std::erase(domains, "");
    }
};

/// Resolves the deep links that open the game, and creates new ones. Also reports to the service, once, that the game
/// was installed. Main thread only.
class DeepLinkService : public Engine::Object {
public:
    /// Platform services that DeepLinkService uses until End.
    struct Services {
        const PlatformNetworking& Networking;
        const PlatformLogger& Logger;
        const PlatformIdentification& Identification;
        const PlatformDeviceInfo& DeviceInfo;
        const TrackingTransparencyService& TrackingTransparency;
        PlatformPlayerConsent& Consent;
    };
    /// Also opens the link that started the program, if there was one.
    explicit DeepLinkService(const Services& services, DeepLinkConfig config = DeepLinkConfig::Data());
    /// Stops opening links. From now on, all requests fail.
    void End();

    /// Raised when a link was opened and resolved.
    Engine::Event<const DeepLink&> OnDeepLink;
    /// Returns the last link for this action that was opened in this run. Null if there was none.
    const DeepLink* SessionLink(const std::string& actionId) const { return sessionLinks.Find(actionId); }
    /// Returns the payload of the last link for this action that was opened in this run. Empty if there is none, or if
    /// its payload can't be read as a T.
    template <class T>
    std::optional<T> GetSessionParameter(const std::string& actionId) const {
        const DeepLink* link = SessionLink(actionId);
        return link ? PayloadOf<T>(*link) : std::nullopt;
    }
    /// Calls the callback with the payload of each link for this action that is opened from now on.
    template <class T>
    Engine::Subscription Subscribe(std::string actionId, std::function<void(const T&)> callback) {
        return OnDeepLink.Subscribe([this, actionId = std::move(actionId), callback = std::move(callback)](auto& link) {
            if (link.ActionId != actionId) return;
            if (const auto payload = this->PayloadOf<T>(link)) callback(*payload);
        });
    }

    /// Resolves a URL that has opened the game, whatever its scheme. Ignores URLs of unknown domains.
    void OpenUrl(const std::string& url);
    void ProcessDeepLink(const std::string& shortId);
    /// Empty if the URL isn't one of our links.
    static std::string GetShortLinkIdFromUrl(const DeepLinkConfig& config, const std::string& url);

    /// Creates a link. If `domain` isn't set, uses the first configured domain. If secondsToExpire is 0, the service
    /// decides when the link expires.
    Engine::Task<Result<DeepLink>> GenerateLink(const std::string& actionId, const Engine::Json& payload,
                                                std::optional<std::string> domain = {}, int secondsToExpire = 0) const;

    /// Reports that the game was installed. This happens automatically once per installation, unless the player has
    /// forbidden the collection of data; forceSend repeats it.
    Engine::Task<Result<>> SendInstallEvent(bool forceSend = false);
    Engine::Event<> OnInstallEventSent;
    Engine::Task<Result<>> DeleteInstalls() const;
    /// Returns the ids by which the service recognises the device.
    static InstalledDevice DescribeDevice(const PlatformDeviceInfo& deviceInfo,
                                          const TrackingTransparencyService& tracking);

private:
    template <class T>
    std::optional<T> PayloadOf(const DeepLink& link) const {
        try {
            return link.Payload<T>();
        } catch (const Engine::JsonError& error) {
            logger.LogDebug(std::string("Failed to deserialize session parameter: ") + error.what());
            return std::nullopt;
        }
    }
    using Links = Engine::OrderedMap<std::string, DeepLink>;
    Engine::Task<> Resolve(std::string shortId);
    /// Static, so that it completes even if the service was destroyed: the next one must not send the event again.
    static Engine::Task<Result<>> FinishInstallEvent(Engine::Ref<DeepLinkService> service,
                                                     Engine::Task<Result<InstallEvent>> sent);
    Engine::Task<> SendFirstInstallEvent();
    InstalledDevice ThisDevice() const { return DescribeDevice(services.DeviceInfo, services.TrackingTransparency); }

    const Services services;
    const DeepLinkApi api;
    const PlatformLogger logger;
    const DeepLinkConfig config;
    Links sessionLinks;
    Engine::Subscriptions subscriptions;
};

}  // namespace Harrowen::Platform
