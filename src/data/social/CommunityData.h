#pragma once

#include <string>

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct CommunityConfig {
    std::string facebookURL, instagramURL, twitterURL, redditURL, youtubeURL, discordURL;
    /// Where the server's players find its help desk and its news.
    std::string helpURL;
    /// Where their purchases are reported, if it takes no money for them.
    std::string cashierURL;

    void Describe(Engine::Fields& fields) {
        fields("FacebookURL", facebookURL)("InstagramURL", instagramURL)("TwitterURL", twitterURL);
        fields("RedditURL", redditURL)("YoutubeURL", youtubeURL)("DiscordURL", discordURL);
        fields("HelpURL", helpURL)("CashierURL", cashierURL);
    }
};

/// The game's pages on social networks.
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
