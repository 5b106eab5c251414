#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace Stratolance {

class MetagameCacheCollection;

/// One kind of link that the game understands.
class IDeepLinkHandler {
public:
    virtual ~IDeepLinkHandler() = default;
    /// Of a link's query, with its question mark. Notes what the link says.
    virtual bool Match(const std::string& query) = 0;
    virtual bool CanExecute() = 0;
    virtual void Execute() = 0;
};

/// An invitation to a party, for players who know how to fly.
class PartyInviteDeepLinkHandler final : public IDeepLinkHandler {
public:
    using Join = std::function<void(const std::string& partyId)>;
    PartyInviteDeepLinkHandler(const MetagameCacheCollection& caches, Join join)
        : caches(caches), join(std::move(join)) {}

    bool Match(const std::string& query) override;
    bool CanExecute() override;
    void Execute() override { join(teamId); }

private:
    const MetagameCacheCollection& caches;
    Join join;
    std::string teamId;
};

/// Does what links such as stratolance://play?team=abc123 ask for. They come from anywhere.
class DeepLinkManager {
public:
    explicit DeepLinkManager(std::unique_ptr<IDeepLinkHandler> handler) { handlers.push_back(std::move(handler)); }

    /// False when the player may follow it later.
    bool Open(const std::string& deepLink);

private:
    std::vector<std::unique_ptr<IDeepLinkHandler>> handlers;
};

}  // namespace Stratolance
