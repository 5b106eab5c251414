#include "match/net/Server.h"

#include <algorithm>

namespace Stratolance::Match {

static const Engine::RegisterComponents<Server> registered;

Server::Server() {
    subscriptions += listener.OnConnectionRequest.Subscribe([this](Engine::ConnectionRequest& request) {
        if (manager->ConnectedPeers() < connectedPeersLimit) {
            request.Accept();
        } else {
            request.Reject();
        }
    });
    subscriptions +=
        listener.OnPeerConnected.Subscribe([this](const Engine::ReliablePeerPtr& peer) { OnPeerConnected(peer); });
    subscriptions += listener.OnPeerDisconnected.Subscribe(
        [this](const Engine::ReliablePeerPtr& peer, const Engine::DisconnectInfo& info) {
            OnPeerDisconnected(peer, info);
        });
    subscriptions += listener.OnReceived.Subscribe(
        [this](const Engine::ReliablePeerPtr& peer, std::string_view bytes) { OnReceived(peer, bytes); });
}

void Server::Initialize(Engine::ThreadPriority priority, int maxConnectedPeers) {
    connectedPeersLimit = maxConnectedPeers;
    if (manager) manager->Stop(false);
    Engine::LinkConditions conditions;
    if (simulateLatency) {
        conditions.delay = simulationMinLatency;
        conditions.jitter = std::max(0, simulationMaxLatency - simulationMinLatency);
    }
    if (simulatePacketLoss) conditions.loss = float(simulationPacketLossChance) / 100;
    manager = std::make_unique<Engine::ReliableHost>(listener,
                                                     Engine::ReliableHostOptions{.port = port,
                                                                                 .priority = priority,
                                                                                 .updateTime = updateTime,
                                                                                 .disconnectTimeout = disconnectTimeout,
                                                                                 .pingInterval = pingInterval,
                                                                                 .conditions = conditions});
}

void Server::Send(std::string_view data, Engine::Delivery delivery) {
    if (manager) manager->Send(data, delivery);
}

void Server::Simulate(const Engine::LinkConditions& conditions) {
    if (manager) manager->SetConditions(conditions);
}

void Server::Describe(Engine::Fields& fields) {
    fields("port", port)("disconnectTimeout", disconnectTimeout)("pingInterval", pingInterval)(
        "updateTime", updateTime)("simulateLatency", simulateLatency)("simulatePacketLoss", simulatePacketLoss)(
        "simulationMinLatency", simulationMinLatency)("simulationMaxLatency", simulationMaxLatency)(
        "simulationPacketLossChance", simulationPacketLossChance);
}

void Server::OnFrame() {
    if (manager) manager->Poll();
}

}  // namespace Stratolance::Match
