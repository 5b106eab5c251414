#pragma once

#include "libs/settings/ModuleData.h"
#include "platform/core/account/PlatformAccountManager.h"
#include "platform/core/deviceinfo/PlatformDeviceInfo.h"
#include "platform/core/identification/PlatformIdentification.h"
#include "platform/core/trackingtransparency/TrackingTransparencyService.h"
#include "platform/services/deeplink/DeepLinkApi.h"

namespace Harrowen::Platform {

/// The hosts whose addresses open the game.
struct DeepLinkConfig : Dravo::ModuleData<DeepLinkConfig> {
    std::vector<std::string> domains;

    bool IsConfigValid() const { return !domains.empty(); }
    std::string DefaultDomain() const { return domains.empty() ? "" : domains.front(); }
    void Describe(Engine::Fields& fields) { fields.As<Dravo::WholeList<std::string>>("domains", domains); }
};

/// Finds out what the links mean that open the game, and makes new ones; tells the service for links once that the game
/// was installed. Main thread only.
class DeepLinkService : public Engine::Object {
public:
    /// What it needs of the platform; all of them outlive it.
    struct Services {
        const PlatformNetworking& Networking;
        const PlatformLogger& Logger;
        const PlatformIdentification& Identification;
        const PlatformDeviceInfo& DeviceInfo;
        const TrackingTransparencyService& TrackingTransparency;
        /// The service tells only players who are logged in what a link means; without this everybody counts as such.
        PlatformAccountManager* Accounts = nullptr;
    };
    /// Takes the link that started the program, if one did.
    explicit DeepLinkService(const Services& services, DeepLinkConfig config = DeepLinkConfig::Data());

    /// A link was opened and its meaning is known.
    Engine::Event<const DeepLink&> OnDeepLink;
    /// The last opened link of that action in this run; null when there was none.
    const DeepLink* SessionLink(const std::string& actionId) const { return sessionLinks.Find(actionId); }
    /// What it says; none when it says no T.
    template <class T>
    std::optional<T> GetSessionParameter(const std::string& actionId) const {
        const DeepLink* link = SessionLink(actionId);
        return link ? PayloadOf<T>(*link) : std::nullopt;
    }
    /// Calls it with what every later link of that action says.
    template <class T>
    Engine::Subscription Subscribe(std::string actionId, std::function<void(const T&)> callback) {
        return OnDeepLink.Subscribe([this, actionId = std::move(actionId), callback = std::move(callback)](auto& link) {
            if (link.ActionId != actionId) return;
            if (const auto payload = this->PayloadOf<T>(link)) callback(*payload);
        });
    }

    /// Addresses of other hosts are ignored. Any scheme will do.
    void OpenUrl(const std::string& url);
    void ProcessDeepLink(const std::string& shortId);
    /// Empty for what is none of our links.
    static std::string GetShortLinkIdFromUrl(const DeepLinkConfig& config, const std::string& url);

    /// An empty domain takes the first; 0 seconds let the service decide.
    Engine::Task<Result<DeepLink>> GenerateLink(const std::string& actionId, const Engine::Json& payload,
                                                std::string domain = {}, int secondsToExpire = 0) const;

    /// By itself it does so once for each installation, when it is known under which ids.
    Engine::Task<Result<>> SendInstallEvent(bool forceSend = false);
    Engine::Event<> OnInstallEventSent;
    Engine::Task<Result<>> DeleteInstalls() const;
    /// By the ids that the service knows.
    static InstalledDevice DescribeDevice(const PlatformDeviceInfo& deviceInfo,
                                          const TrackingTransparencyService& tracking);

private:
    template <class T>
    std::optional<T> PayloadOf(const DeepLink& link) const {
        try {
            return link.Payload<T>();
        } catch (const Engine::JsonError& error) {
            services.Logger.LogDebug(std::string("Failed to deserialize session parameter: ") + error.what());
            return std::nullopt;
        }
    }
    using Links = Engine::OrderedMap<std::string, DeepLink>;
    Engine::Task<> Resolve(std::string shortId);
    /// Goes on when the service has ended: the next one mustn't send the same again.
    static Engine::Task<Result<>> NoteInstall(Engine::Ref<DeepLinkService> service,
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
