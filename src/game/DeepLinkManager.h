#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Event.h"

namespace Stratolance {

class MetagameCacheCollection;
class SceneWireframe;
class ViewControllerFactory;

/// Handles one kind of link that the game understands.
class IDeepLinkHandler {
public:
    virtual ~IDeepLinkHandler() = default;
    /// Returns true if this handler understands the link, and stores its parameters for Execute. query is the link's
    /// query, with its question mark.
    virtual bool Match(const std::string& query) = 0;
    virtual bool CanExecute() = 0;
    virtual void Execute() = 0;
};

/// Opens links such as stratolance://play?team=abc123, which other programs can pass to the game at any time. During
/// the start and during a match, a link is kept in RunRecord::launchUrl and opened once the player is in the hangar
/// with no other view open. If the loading screen says that there is no connection, it is kept until there is one.
class DeepLinkManager {
public:
    DeepLinkManager(SceneWireframe& wireframe, ViewControllerFactory& factory, const MetagameCacheCollection& caches);

    /// Call this when the player reaches the hangar for the first time. Until then, all links are kept.
    void Start();
    /// Only logs links that no handler understands, or that the player can't follow.
    void Open(const std::string& deepLink);
    /// Opens the link that was kept, if there is one and it can be opened now. Call this when a lost connection has
    /// been restored and the player's party is known again.
    void OpenKept();

private:
    void OpenOrKeep(const std::string& link);

    SceneWireframe& wireframe;
    std::vector<std::unique_ptr<IDeepLinkHandler>> handlers;
    bool started = false;
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance
