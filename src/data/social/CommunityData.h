#pragma once

#include <string>

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct CommunityConfig {
    std::string facebookURL, instagramURL, twitterURL, redditURL, youtubeURL, discordURL;
    /// Address of this server's help desk and news.
    std::string helpURL;
    /// Address to which LocalBilling, a store that takes no money, reports purchases. Empty if this server doesn't
    /// accept them.
    std::string cashierURL;

    void Describe(Engine::Fields& fields) {
        fields("FacebookURL", facebookURL)("InstagramURL", instagramURL)("TwitterURL", twitterURL);
        fields("RedditURL", redditURL)("YoutubeURL", youtubeURL)("DiscordURL", discordURL);
        fields("HelpURL", helpURL)("CashierURL", cashierURL);
    }
};

/// Configuration of web addresses: the game's pages on social networks, and the server's own services.
class CommunityData : public RemoteConfigurableData<CommunityConfig> {
public:
    const std::string& FacebookURL() const { return RemoteConfig().facebookURL; }
    const std::string& InstagramURL() const { return RemoteConfig().instagramURL; }
    const std::string& TwitterURL() const { return RemoteConfig().twitterURL; }
    const std::string& RedditURL() const { return RemoteConfig().redditURL; }
    const std::string& YoutubeURL() const { return RemoteConfig().youtubeURL; }
    const std::string& DiscordURL() const { return RemoteConfig().discordURL; }
    const std::string& HelpURL() const { return RemoteConfig().helpURL; }
    const std::string& CashierURL() const { return RemoteConfig().cashierURL; }
};

}  // namespace Stratolance
