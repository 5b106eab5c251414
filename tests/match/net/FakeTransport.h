#pragma once

#include "engine/world/EntityLoader.h"
#include "engine/world/World.h"
#include "match/net/Router.h"

namespace Stratolance::Match {

/// Records what is sent, and receives what the test passes to it.
class FakeTransport : public Transport {
public:
    void Send(std::string_view data, Engine::Delivery delivery) override { sent.emplace_back(data, delivery); }
    void Receive(std::string_view datagram) { OnReceived(connection, datagram); }

    std::vector<std::pair<std::string, Engine::Delivery>> sent;
    Engine::ReliablePeerPtr connection = std::make_shared<Engine::ReliablePeer>();
};
inline const Engine::RegisterComponents<FakeTransport> registeredFakeTransport;

/// The network object of a match scene. Tests can add components, such as {{{"type", "PingServer"}, {"router", ""}}}.
struct FakeNetwork {
    explicit FakeNetwork(Engine::World& world, const Engine::Json& more = Engine::Json::array())
        : entity(Make(world, more)) {}

    Engine::Entity& entity;
    FakeTransport& transport = *entity.Get<FakeTransport>();
    Router& router = *entity.Get<Router>();

private:
    static Engine::Entity& Make(Engine::World& world, const Engine::Json& more) {
        Engine::Json components{{{"type", "FakeTransport"}}, {{"type", "Router"}, {"transport", ""}}};
        for (auto& component : more) components.push_back(component);
        return Engine::MakeEntity({{"name", "Network"}, {"components", components}}, world.GetScenes().Active(),
                                  nullptr, "test");
    }
};

}  // namespace Stratolance::Match
