#pragma once

#include <fstream>
#include <list>
#include <thread>

#include <gtest/gtest.h>

#include "engine/world/EntityLoader.h"
#include "engine/world/World.h"
#include "match/net/sync/SyncManager.h"
#include "support/Await.h"
#include "support/TemporaryFolder.h"

namespace SyncKit {

/// A content folder for object templates.
class TemplateFolder : public Support::TemporaryFolder {
public:
    /// Adds a template of an object with these components after its SyncObject. All of them are synchronised.
    void Add(const std::string& name, const char* spawnType, Engine::Json components) {
        Engine::Json object{{"type", "SyncObject"}, {"spawnType", spawnType}, {"templatePath", name}};
        object["syncBehaviours"] = Engine::Json::array();
        for (size_t i = 0; i < components.size(); ++i) object["syncBehaviours"].push_back("");
        components.insert(components.begin(), object);
        std::ofstream(path / (name + ".json")) << Engine::Json{{"components", components}};
    }
};

/// One peer, which has a world of its own.
struct SyncPeer {
    explicit SyncPeer(const TemplateFolder& templates) : world({.content = templates.path}) {}

    /// Calls a function in this peer's world.
    template <class Work>
    decltype(auto) In(Work work) {
        Engine::World::Use use(world);
        return work(SyncManager::Current());
    }
    SyncObject* Object(const Uid& uid) {
        return In([&](SyncManager& manager) { return manager.Objects().GetSyncObject(uid); });
    }
    size_t ObjectCount() {
        return In([](SyncManager& manager) { return manager.Objects().EnumerateSyncObjects().size(); });
    }
    /// Makes an entity from a template, as the game of this peer would.
    SyncObject& Make(const char* name) {
        return In([&](SyncManager&) -> SyncObject& { return *Engine::MakeFromTemplate(name).Get<SyncObject>(); });
    }

    Engine::World world;
};

/// A server and any number of clients, all in one process.
struct SyncNetwork : testing::Test {
    TemplateFolder templates;
    std::list<SyncPeer> peers;
    SyncPeer& server = AddPeer();
    const int port = server.In([](SyncManager& manager) {
        manager.StartServer(0, "key");
        return manager.Port();
    });

    ~SyncNetwork() override {
        while (!peers.empty()) peers.pop_back();  // Worlds must be destroyed in reverse order.
    }
    SyncPeer& AddPeer() { return peers.emplace_back(templates); }
    SyncPeer& AddClient(const char* key = "key") {
        SyncPeer& client = AddPeer();
        client.In([&](SyncManager& manager) { manager.StartClient("127.0.0.1", port, key); });
        return client;
    }
    SyncPeer& AddConnectedClient() {
        SyncPeer& client = AddClient();
        Run([&] { return Connected(client); });
        return client;
    }
    static bool Connected(SyncPeer& peer) {
        return peer.In([](SyncManager& manager) { return manager.IsConnected(); });
    }

    /// Runs fixed steps of all peers until the condition holds.
    template <class Condition>
    void Run(Condition condition, Support::Place place = Support::Place::current()) {
        const auto step = [this] {
            for (SyncPeer& peer : peers) peer.world.RunFrame(0.02);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        };
        if (!Support::StepUntil(step, condition)) Support::GiveUp(place);
    }
    void RunSteps(int count) {
        Run([&] { return count-- == 0; });
    }
};

}  // namespace SyncKit
