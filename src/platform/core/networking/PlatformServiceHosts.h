#pragma once

#include <initializer_list>
#include <string>
#include <string_view>

#include "engine/base/Describe.h"

namespace Harrowen::Platform {

/// Base addresses of the platform's services, such as "https://accounts.example.com". Requests to a service without an
/// address fail immediately.
struct PlatformServiceHosts {
    // Requests to these services carry the platform headers
    std::string AudienceHost, AuthenticationHost, ChatAuthHost, ChatBrokerHost, ChatHistoryHost, ClansHost,
        CloudSaveHost, ConfigurationHost, DeepLinkHost, FriendsHost, LeaderboardsHost, MailboxHost, PlayerJourneyHost,
        PlaytestHost, PushApiHost, ReceiptsStorageHost, ReceiptsStoragePayloadApiHost, StoreHost, UserReportHost,
        WalletHost;
    // Requests to these services carry no platform headers
    std::string AnalyticsHost, ClanRecommendationHost, OffersManagerHost, PopupsHost, RemoteActionsHost, TelemetryHost,
        ExperimentsHost, RemoteConfigHost;

    void Describe(Engine::Fields& f);

    /// Returns whether the player's id and token may be sent to this URL. It must use TLS or lead to localhost, and its
    /// host must belong to a service that receives the platform headers, or be a parent domain of one.
    bool MayKnowPlayer(std::string_view url) const;
};

/// Returns the URL of a resource at a service. The parts of the path are escaped, so they can be any id. Empty if the
/// service has no address, or if a part is "." or "..".
std::string ServiceUrl(std::string_view host, std::initializer_list<std::string_view> path);

}  // namespace Harrowen::Platform
