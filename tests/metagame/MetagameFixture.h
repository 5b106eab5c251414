#pragma once

#include <utility>

#include "core/IAppDelegate.h"
#include "core/ticks/TickSystem.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "engine/world/Entity.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "metagame/requests/QueuedRequestHandler.h"

namespace Stratolance {

/// A world with the game's content.
struct WorldWithContent {
    Engine::World world{{.content = "content"}};
};

/// Counts how often the game has asked for a restart.
struct FakeAppDelegate final : NullAppDelegate {
    int restarts = 0;
    GameplayInitializer* initializer = nullptr;
    void RestartGame() override { ++restarts; }
    GameplayInitializer* GetGameplayInitializer() override { return initializer; }
};

/// Base class of tests that need the player's caches and the requestors. `Client` is the type of the connection to the
/// server. The world must exist before, so tests that create one derive from WorldWithContent first.
///
/// If the client connects to a real server, call client.Destroy() in the destructor of the derived class. It lets the
/// open requests fail, and their callbacks may use members of that class.
template <class Client>
struct MetagameFixture {
    /// Passes the arguments to the client.
    template <class... Arguments>
    explicit MetagameFixture(Arguments&&... arguments) : client(std::forward<Arguments>(arguments)...) {}

    FakeAppDelegate app;
    RemoteConfigCollection configs;
    GameCollections collections{configs};
    TickSystem& ticks = Engine::Entity::Create("Ticks").Add<TickSystem>();
    MetagameCacheCollection caches{configs, collections, ticks};
    Client client;
    QueuedRequestHandler requestHandler{app, client};
    MetagameRequestorCollection requestors{client, requestHandler, caches, configs, collections, ticks};
};

}  // namespace Stratolance
