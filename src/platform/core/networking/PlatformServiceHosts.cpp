/*
 * Builds request URLs from configured base addresses and decides which URLs may receive the
 * player's id and token. Both work on plain strings: ServiceUrl joins an address and a path, and
 * MayKnowPlayer compares the host of a complete URL with the hosts of the services that get
 * platform headers. Describe ties each address to its setting name. These lists are kept in step
 * with the struct by hand: a new field needs an entry in Describe, and one in MayKnowPlayer only
 * if that service may learn who the player is.
 */
#include "platform/core/networking/PlatformServiceHosts.h"

#include "engine/net/WebAddress.h"
#include "engine/net/WebRequest.h"

namespace Harrowen::Platform {
namespace {

/// Escapes only characters that a path segment must not contain. "game:production" stays as it is.
std::string EscapePathSegment(std::string_view text) {
    std::string escaped;
    for (char letter : text) {
        // A slash isn't in this list, so it goes through EscapeUrl like every other character that
        // is not named here.
        const bool isPlain = std::string_view("!$&'()*+,;=:@").find(letter) != std::string_view::npos;
        escaped += isPlain ? std::string(1, letter) : Engine::EscapeUrl({&letter, 1});
    }
    return escaped;
}

}  // namespace

void PlatformServiceHosts::Describe(Engine::Fields& f) {
    // PlatformServices passes its own f, so these names share one level with "projectId" and the
    // tokens and must differ from them.
    f("AudienceHost", AudienceHost)("AuthenticationHost", AuthenticationHost)("ChatAuthHost", ChatAuthHost);
    f("ChatBrokerHost", ChatBrokerHost)("ChatHistoryHost", ChatHistoryHost)("ClansHost", ClansHost);
    f("CloudSaveHost", CloudSaveHost)("ConfigurationHost", ConfigurationHost)("DeepLinkHost", DeepLinkHost);
    f("FriendsHost", FriendsHost)("LeaderboardsHost", LeaderboardsHost)("MailboxHost", MailboxHost);
    f("PlayerJourneyHost", PlayerJourneyHost)("PlaytestHost", PlaytestHost)("PushApiHost", PushApiHost);
    f("ReceiptsStorageHost", ReceiptsStorageHost)("ReceiptsStoragePayloadApiHost", ReceiptsStoragePayloadApiHost);
    f("StoreHost", StoreHost)("UserReportHost", UserReportHost)("WalletHost", WalletHost);
    f("AnalyticsHost", AnalyticsHost)("ClanRecommendationHost", ClanRecommendationHost);
    f("OffersManagerHost", OffersManagerHost)("PopupsHost", PopupsHost)("RemoteActionsHost", RemoteActionsHost);
    f("TelemetryHost", TelemetryHost)("ExperimentsHost", ExperimentsHost)("RemoteConfigHost", RemoteConfigHost);
}

bool PlatformServiceHosts::MayKnowPlayer(std::string_view url) const {
    std::string host = Engine::HostOfUrl(url);
    // An empty host has to be refused before the loop, because it would equal the host of a
    // service that has no address.
    if (host.empty() || !Engine::KeepsSecrets(url)) return false;
    for (const std::string* service : {&AudienceHost,
                                       &AuthenticationHost,
                                       &ChatAuthHost,
                                       &ChatBrokerHost,
                                       &ChatHistoryHost,
                                       &ClansHost,
                                       &CloudSaveHost,
                                       &ConfigurationHost,
                                       &DeepLinkHost,
                                       &FriendsHost,
                                       &LeaderboardsHost,
                                       &MailboxHost,
                                       &PlayerJourneyHost,
                                       &PlaytestHost,
                                       &PushApiHost,
                                       &ReceiptsStorageHost,
                                       &ReceiptsStoragePayloadApiHost,
                                       &StoreHost,
                                       &UserReportHost,
                                       &WalletHost}) {
        std::string known = Engine::HostOfUrl(*service);
        // With the service host "accounts.example.com", both that host and "example.com" pass.
        // "com" fails because it has no dot, and "ample.com" fails because the comparison includes
        // the dot before it.
        if (known == host || (host.find('.') != host.npos && known.ends_with("." + host))) return true;
    }
    return false;
}

std::string ServiceUrl(std::string_view host, std::initializer_list<std::string_view> path) {
    if (host.empty()) return {};
    while (host.ends_with('/')) host.remove_suffix(1);
    std::string url(host);
    for (std::string_view part : path) {
        // One such part empties the whole result, even if earlier parts were already added.
        if (part == "." || part == "..") return {};  // would change the path
        url += "/" + EscapePathSegment(part);
    }
    return url;
}

}  // namespace Harrowen::Platform
