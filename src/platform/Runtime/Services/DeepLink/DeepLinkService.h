#pragma once

#include "libs/modules/ModuleData.h"
#include "platform/Runtime/API/Result.h"
#include "platform/Runtime/Core/Identification/PlatformIdentification.h"
#include "platform/Runtime/Core/Networking/PlatformNetworking.h"

namespace Harrowen::Platform {

/// The hosts whose addresses open the game.
struct DeepLinkConfig : Dravo::ModuleData<DeepLinkConfig> {
    std::vector<std::string> domains;

    bool IsConfigValid() const { return !domains.empty(); }
    std::string DefaultDomain() const { return domains.empty() ? "" : domains.front(); }
    void Describe(Engine::Fields& fields) { fields.As<Dravo::WholeList<std::string>>("domains", domains); }
};

/// A short link, which tells the game what to do.
struct DeepLink {
    std::string ActionId, ShortId, CreatorAccountId, Domain, ShortLink;
    /// JSON; what it holds depends on the action.
    std::string PayloadString;
    int ExpirationTimestamp = 0;  // Unix seconds

    /// Throws Engine::JsonError when it holds no T.
    template <class T>
    T Payload() const {
        return Engine::FromJson<T>(PayloadString);
    }
    void Describe(Engine::Fields& fields) {
        fields("action_id", ActionId)("short_id", ShortId)("creator_account_id", CreatorAccountId)("domain", Domain);
        fields("short_link", ShortLink)("payload", PayloadString)("expiration_timestamp", ExpirationTimestamp);
    }
};

/// Finds out what the links mean that open the game, and makes new ones. Main thread only.
class DeepLinkService {
public:
    /// Takes the link that started the program, if one did.
    DeepLinkService(const PlatformNetworking& networking, const PlatformLogger& logger,
                    const PlatformIdentification& identification, DeepLinkConfig config = DeepLinkConfig::Data());

    /// A link was opened and its meaning is known.
    Engine::Event<const DeepLink&> OnDeepLink;
    /// The last opened link of that action in this run; null when there was none.
    const DeepLink* SessionLink(const std::string& actionId) const { return sessionLinks->Find(actionId); }

    /// Addresses of other hosts are ignored.
    void OpenUrl(const std::string& url);
    /// Empty for what is none of our links.
    static std::string GetShortLinkIdFromUrl(const DeepLinkConfig& config, const std::string& url);

    /// An empty domain takes the first; 0 seconds let the service decide.
    Engine::Task<Result<DeepLink>> GenerateLink(const std::string& actionId, const Engine::Json& payload,
                                                std::string domain = {}, int secondsToExpire = 0) const;

private:
    struct Reply {
        std::optional<DeepLink> link;
        void Describe(Engine::Fields& fields) { fields("deep_link", link); }
    };
    using Links = Engine::OrderedMap<std::string, DeepLink>;
    static Engine::Task<Result<DeepLink>> Receive(Engine::Task<PlatformNetworkResponse<Reply>> sent);
    /// The links end with the service, and then nobody hears of the answer.
    static Engine::Task<> Resolve(DeepLinkService* service, std::weak_ptr<Links> links,
                                  Engine::Task<Result<DeepLink>> asked);

    const PlatformNetworking& networking;
    const PlatformLogger logger;
    const PlatformIdentification& identification;
    const DeepLinkConfig config;
    std::shared_ptr<Links> sessionLinks = std::make_shared<Links>();
    Engine::Subscription opened;
};

}  // namespace Harrowen::Platform
