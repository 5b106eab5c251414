#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Event.h"

namespace Stratolance {

class MetagameCacheCollection;
class SceneWireframe;
class ViewControllerFactory;

/// One kind of link that the game understands.
class IDeepLinkHandler {
public:
    virtual ~IDeepLinkHandler() = default;
    /// Of a link's query, with its question mark. Notes what the link says.
    virtual bool Match(const std::string& query) = 0;
    virtual bool CanExecute() = 0;
    virtual void Execute() = 0;
};

/// Does what links such as stratolance://play?team=abc123 ask for. They come from anywhere and at any time: one that
/// the player can't follow yet is kept in RunRecord::launchUrl, and opened as soon as they are free in the hangar.
class DeepLinkManager {
public:
    DeepLinkManager(SceneWireframe& wireframe, ViewControllerFactory& factory, const MetagameCacheCollection& caches);

    /// The player has reached the hangar for the first time. All links are kept until then.
    void Start();
    /// Returns false if the player may follow the link later.
    bool Open(const std::string& deepLink);

private:
    void OpenOrKeep(const std::string& link);
    void OpenKept();

    SceneWireframe& wireframe;
    std::vector<std::unique_ptr<IDeepLinkHandler>> handlers;
    bool started = false;
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance
