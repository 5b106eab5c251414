/*
 * Manages a single connection to a match server and turns the events of the network host into a
 * task. Connect stores the pending attempt in connecting; the connected event completes it, while
 * a disconnect, a call for another address or a new Initialize fails it. Comparing peers with
 * matchServer separates the current attempt from abandoned ones. Initialize must come before
 * Connect, and OnFrame has to keep polling the host.
 */
#include "match/net/Client.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<Client> registered;

Client::Client() {
    subscriptions += listener.OnPeerConnected.Subscribe([this](const Engine::ReliablePeerPtr& peer) {
        if (peer != matchServer) return;
        connected = true;
        // Emptied before the task completes, so code that reacts to the completion doesn't find a
        // pending attempt.
        if (auto attempt = std::exchange(connecting, {})) attempt->Complete(Peer(peer));
    });
    subscriptions += listener.OnPeerDisconnected.Subscribe(
        [this](const Engine::ReliablePeerPtr& peer, const Engine::DisconnectInfo& info) {
            if (peer != matchServer) return;  // belongs to an attempt that was given up
            // Has no effect on an established connection, because connecting is empty by then.
            GiveUp("Connecting to the match server timed out");
            if (!connected) return;
            OnPeerDisconnected(peer, info);
            connected = false;
        });
    subscriptions += listener.OnReceived.Subscribe(
        [this](const Engine::ReliablePeerPtr& peer, std::string_view bytes) { OnReceived(peer, bytes); });
}

void Client::Initialize(int port, Engine::ThreadPriority priority) {
    // The old host is destroyed before the new one is created, so the two don't compete for the
    // same port.
    manager.reset();
    matchServer.reset();
    connected = false;
    GiveUp("The connection was set up anew");
    manager = std::make_unique<Engine::ReliableHost>(
        listener, Engine::ReliableHostOptions{.port = port,
                                              .priority = priority,
                                              .updateTime = updateTime,
                                              .disconnectTimeout = disconnectTimeout,
                                              .pingInterval = pingInterval,
                                              .reconnectDelay = reconnectDelay,
                                              .maxConnectAttempts = maxConnectAttempts});
}

Engine::Task<Peer> Client::Connect(const std::string& address, int port) {
    if (connected) throw std::logic_error("Client is already connected");
    if (!manager) throw std::logic_error("Client is not initialized");
    // A repeated call for the same server joins the pending attempt instead of starting over.
    const bool isAsked = connecting && matchServer->Address() == address && matchServer->Port() == port;
    if (!isAsked) {
        if (matchServer) matchServer->Disconnect();
        GiveUp("Another match server was asked instead");
        connecting.emplace();
        matchServer = manager->Connect(address, port);
    }
    return connecting->GetTask();
}

void Client::GiveUp(const char* reason) {
    if (auto attempt = std::exchange(connecting, {})) attempt->Fail(reason);
}

// Like Send and Simulate, does nothing before Initialize.
void Client::Disconnect() {
    if (manager) manager->DisconnectAll();
}

void Client::Send(std::string_view data, Engine::Delivery delivery) {
    if (manager) manager->Send(data, delivery);
}

std::optional<Engine::ReliableHost::Statistics> Client::Statistics() const {
    if (!manager) return {};
    return manager->GetStatistics();
}

void Client::Simulate(const Engine::LinkConditions& conditions) {
    if (manager) manager->SetConditions(conditions);
}

void Client::Describe(Engine::Fields& fields) {
    // Initialize copies these values into the host's options, so a later change has no effect
    // until it is called again.
    fields("disconnectTimeout", disconnectTimeout)("pingInterval", pingInterval)("updateTime", updateTime)(
        "maxConnectAttempts", maxConnectAttempts)("reconnectDelay", reconnectDelay);
}

void Client::OnFrame() {
    if (manager) manager->Poll();
}

}  // namespace Stratolance::Match
