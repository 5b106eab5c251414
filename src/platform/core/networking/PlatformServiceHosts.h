#pragma once

#include <initializer_list>
#include <string>
#include <string_view>

#include "engine/base/Describe.h"

namespace Harrowen::Platform {

/// The base address of each of the maker's services, such as "https://accounts.example.com". One without an address is
/// not there: requests to it fail at once.
struct PlatformServiceHosts {
    // These get the platform headers
    std::string AudienceHost, AuthenticationHost, ChatAuthHost, ChatBrokerHost, ChatHistoryHost, ClansHost,
        CloudSaveHost, ConfigurationHost, DeepLinkHost, FriendsHost, LeaderboardsHost, MailboxHost, PlayerJourneyHost,
        PlaytestHost, PushApiHost, ReceiptsStorageHost, ReceiptsStoragePayloadApiHost, StoreHost, UserReportHost,
        WalletHost;
    // These don't
    std::string AnalyticsHost, ClanRecommendationHost, OffersManagerHost, PopupsHost, RemoteActionsHost, TelemetryHost,
        ExperimentsHost, RemoteConfigHost;

    void Describe(Engine::Fields& f);

    /// Whether the player's id and token may go to this address: over TLS or to this machine, and only to one of the
    /// services, or to a domain that one of them belongs to.
    bool MayKnowPlayer(std::string_view url) const;
};

/// The address of something at a service; each part of the path is escaped, so that any id may stand there. Empty when
/// the service has no address, and for the parts "." and "..".
std::string ServiceUrl(std::string_view host, std::initializer_list<std::string_view> path);
/// In lower case, without port; empty for what is no web address.
std::string HostOfUrl(std::string_view url);

}  // namespace Harrowen::Platform
