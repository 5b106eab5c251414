/*
 * Accepts connections on one port and keeps each as a player or a guest. A new connection starts
 * as a player; MakeGuest and MakePlayer move it between the two lists, and a disconnect removes it
 * from either. Initialize creates the host that serves the listener, and OnFrame polls that host
 * before it counts down the guests' time.
 */
#include "match/net/Server.h"

#include <algorithm>

#include "engine/world/World.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<Server> registered;

namespace {
constexpr size_t MostGuests = 64;
constexpr float GuestTime = 15;  // seconds
}  // namespace

Server::Server() {
    subscriptions += listener.OnConnectionRequest.Subscribe([this](Engine::ConnectionRequest& request) {
        if (HasRoomFor(request.Address())) {
            request.Accept();
        } else {
            request.Reject();
        }
    });
    subscriptions += listener.OnPeerConnected.Subscribe([this](const Engine::ReliablePeerPtr& peer) {
        // Listed before the event, so that a subscriber can call MakeGuest at once; that method
        // ignores peers that aren't players.
        players.push_back(peer);
        OnPeerConnected(peer);
    });
    subscriptions += listener.OnPeerDisconnected.Subscribe(
        [this](const Engine::ReliablePeerPtr& peer, const Engine::DisconnectInfo& info) {
            // Both lists are updated before the event, so a subscriber that calls MakePlayer for a
            // waiting guest finds the place free.
            std::erase(players, peer);
            std::erase_if(guests, [&](auto& guest) { return guest.peer == peer; });
            OnPeerDisconnected(peer, info);
        });
    subscriptions += listener.OnReceived.Subscribe(
        [this](const Engine::ReliablePeerPtr& peer, std::string_view bytes) { OnReceived(peer, bytes); });
}

void Server::Initialize(Engine::ThreadPriority priority, int maxConnectedPeers) {
    connectedPeersLimit = maxConnectedPeers;
    // The old host still exists while its successor is constructed below, so it is stopped first.
    if (manager) manager->Stop(false);
    players.clear();
    guests.clear();
    Engine::LinkConditions conditions;
    if (simulateLatency) {
        conditions.delay = simulationMinLatency;
        // A minimum of 50 and a maximum of 80 become a delay of 50 and a jitter of 30. A maximum
        // below the minimum gives no jitter.
        conditions.jitter = std::max(0, simulationMaxLatency - simulationMinLatency);
    }
    if (simulatePacketLoss) conditions.loss = float(simulationPacketLossChance) / 100;
    manager = std::make_unique<Engine::ReliableHost>(listener,
                                                     Engine::ReliableHostOptions{.address = address,
                                                                                 .port = port,
                                                                                 .priority = priority,
                                                                                 .updateTime = updateTime,
                                                                                 .disconnectTimeout = disconnectTimeout,
                                                                                 .pingInterval = pingInterval,
                                                                                 .conditions = conditions});
}

void Server::Send(std::string_view data, Engine::Delivery delivery) {
    for (auto& player : players) player->Send(data, delivery);
}

/// Players of one match may share an address, but no address needs more guests than a match has places.
bool Server::HasRoomFor(const std::string& address) const {
    auto isFromThere = [&](const Guest& guest) { return guest.peer->Address() == address; };
    // With a limit of 6, a seventh player is refused, and so is an address that already has 6
    // guests, even while places are free.
    return int(players.size()) < connectedPeersLimit &&
           std::ranges::count_if(guests, isFromThere) < connectedPeersLimit;
}

void Server::MakeGuest(const Engine::ReliablePeerPtr& peer) {
    // A peer that is already a guest stops here, so a repeated call neither lists it twice nor
    // restarts its time.
    if (std::erase(players, peer) == 0) return;
    if (guests.size() >= MostGuests) {
        guests.front().peer->Disconnect();
        guests.erase(guests.begin());
    }
    guests.push_back({peer, GuestTime});
}

bool Server::MakePlayer(const Engine::ReliablePeerPtr& peer) {
    auto guest = std::ranges::find(guests, peer, &Guest::peer);
    // A peer that isn't a guest gets true and nothing changes, so a repeated call for a player
    // succeeds even when all places are taken.
    if (guest == guests.end()) return true;
    // A refused guest stays in the list and its time keeps running.
    if (int(players.size()) >= connectedPeersLimit) return false;
    guests.erase(guest);
    players.push_back(peer);
    return true;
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
    if (!manager) return;
    manager->Poll();
    for (Guest& guest : guests) {
        // Unscaled, so that slowing or pausing game time doesn't give guests longer.
        guest.timeLeft -= GetWorld().Time().UnscaledDelta();
        if (guest.timeLeft <= 0) guest.peer->Disconnect();
    }
}

}  // namespace Stratolance::Match
