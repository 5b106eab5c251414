/*
 * Lets the owner's thread use a network that works on another one. Calls on the host and its peers
 * become orders in the outbox; what the network reports comes back through the inbox, which Poll
 * empties and turns into events of the listener. Calls such as Disconnect change a peer's state at
 * once, before the network has carried out the order, so arrivals that no longer fit the state are
 * dropped. A null network means that the host has stopped.
 */
#include "engine/net/ReliableHost.h"

#include <stdexcept>

#include "engine/net/ReliableNetwork.h"

namespace Engine {

using Detail::Arrival;
using Detail::Box;
using Detail::Order;
using Detail::Outbox;

namespace {
void CheckLength(const Outbox& outbox, std::string_view message) {
    if (message.size() > outbox.longestMessage) throw std::length_error("message too long for the network");
}
}  // namespace

// Peers

std::shared_ptr<ReliablePeer> ReliablePeer::Make(std::string address, int port, std::shared_ptr<Outbox> outbox,
                                                 State state) {
    static std::atomic<int> lastId{0};
    auto peer = std::make_shared<ReliablePeer>();
    peer->id = ++lastId;
    peer->address = std::move(address);
    peer->port = port;
    peer->outbox = std::move(outbox);
    peer->state = state;
    return peer;
}

// The length is checked first, so a message that is too long throws even if the peer is no longer
// connected.
void ReliablePeer::Send(std::string_view message, Delivery delivery) {
    CheckLength(*outbox, message);
    if (Connected()) outbox->Put({Order::Send, shared_from_this(), delivery}, message);
}

void ReliablePeer::Disconnect(std::string_view data) {
    if (state != State::Connecting && state != State::Connected) return;
    // From now on, Handle drops this peer's messages. The peer stays in the host's list until the
    // network reports the end.
    state = State::Disconnecting;
    outbox->Put({Order::Disconnect, shared_from_this()}, data);
}

const ReliablePeerPtr& ConnectionRequest::Accept() {
    // Only the first decision counts. Accepting again returns the same peer; accepting after
    // Reject returns one that isn't connected.
    if (!std::exchange(decided, true)) {
        peer->state = ReliablePeer::State::Connected;
        peer->outbox->Put({Order::Accept, peer});
    }
    return peer;
}

void ConnectionRequest::Reject(std::string_view data) {
    if (std::exchange(decided, true)) return;
    peer->state = ReliablePeer::State::Disconnected;
    peer->outbox->Put({Order::Reject, peer}, data);
}

// The host

struct ReliableHost::Parts {
    Parts(ReliableListener& listener, const ReliableHostOptions& options)
        : listener(listener),
          outbox(std::make_shared<Outbox>(size_t(options.maxMessageBytes))),
          network(std::make_unique<Detail::ReliableNetwork>(options, outbox, inbox)),
          port(network->Port()) {}

    void Handle(const Arrival& arrival, std::string_view bytes);
    void HandleRequest(const ReliablePeerPtr& peer, std::string_view key);
    void HandleEnd(const Arrival& arrival, std::string_view data);

    ReliableListener& listener;
    // The network is built from the inbox and the outbox, so both are declared before it. That
    // also means it is destroyed before them.
    Detail::Inbox inbox;
    std::shared_ptr<Outbox> outbox;
    std::unique_ptr<Detail::ReliableNetwork> network;  // null after Stop
    int port;
    Box<Arrival> arrived;
    bool polling = false;
    std::vector<ReliablePeerPtr> peers;  // connecting or connected
};

ReliableHost::ReliableHost(ReliableListener& listener, ReliableHostOptions options)
    : parts(std::make_shared<Parts>(listener, options)) {}

ReliableHost::~ReliableHost() {
    Stop();
}

int ReliableHost::Port() const {
    return parts->port;
}

void ReliableHost::Stop(bool goodbye) {
    if (!parts->network) return;
    {
        std::lock_guard guard(parts->outbox->lock);
        parts->outbox->state = goodbye ? Outbox::Goodbye : Outbox::Closed;
    }
    parts->outbox->Wake();
    parts->network.reset();
    // The caller may still hold these peers; this makes their functions do nothing.
    for (auto& peer : parts->peers) peer->state = ReliablePeer::State::Disconnected;
    parts->peers.clear();
}

void ReliableHost::Poll() {
    auto keep = parts;  // a handler may destroy the host
    // A handler that calls Poll again returns here, because the outer call is still walking
    // through the arrivals.
    if (!keep->network || std::exchange(keep->polling, true)) return;
    {
        std::lock_guard guard(keep->inbox.lock);
        // The lock is held only for the swap, not while the handlers run.
        std::swap(keep->arrived, keep->inbox.box);
        ++keep->inbox.round;
    }
    const char* bytes = keep->arrived.bytes.data();
    // The bytes of the arrivals lie one after another: lengths 3, 0 and 5 start at offsets 0, 3
    // and 3.
    for (const Arrival& arrival : keep->arrived.items) {
        if (!keep->network) break;
        keep->Handle(arrival, {bytes, arrival.length});
        bytes += arrival.length;
    }
    keep->arrived.Clear();
    keep->polling = false;
}

void ReliableHost::Parts::Handle(const Arrival& arrival, std::string_view bytes) {
    using State = ReliablePeer::State;
    const ReliablePeerPtr& peer = arrival.peer;
    switch (arrival.what) {
        case Arrival::Request:
            return HandleRequest(peer, bytes);
        case Arrival::Connected:
            // The owner may have called Disconnect while the connection was being made.
            if (peer->state != State::Connecting) return;
            peer->state = State::Connected;
            return listener.OnPeerConnected(peer);
        case Arrival::Received:
            if (peer->state == State::Connected) listener.OnReceived(peer, bytes);
            return;
        case Arrival::Disconnected:
            return HandleEnd(arrival, bytes);
    }
}

void ReliableHost::Parts::HandleRequest(const ReliablePeerPtr& peer, std::string_view key) {
    ConnectionRequest request(peer, std::string(key));
    listener.OnConnectionRequest(request);
    if (!network) return;
    if (!request.decided) request.Reject();
    if (!peer->Connected()) return;
    peers.push_back(peer);
    listener.OnPeerConnected(peer);
}

void ReliableHost::Parts::HandleEnd(const Arrival& arrival, std::string_view data) {
    using State = ReliablePeer::State;
    // If the request was rejected, or the other side left before the decision, OnPeerConnected was never raised.
    if (arrival.peer->state == State::Disconnected || arrival.peer->state == State::Requesting) return;
    arrival.peer->state = State::Disconnected;
    // Removed before the event is raised. Otherwise, a handler that connects to the same address
    // again would get the old peer back from Connect.
    std::erase(peers, arrival.peer);
    listener.OnPeerDisconnected(arrival.peer, {arrival.reason, arrival.socketErrorCode, std::string(data)});
}

ReliablePeerPtr ReliableHost::Connect(const std::string& host, int port, std::string_view key) {
    for (auto& peer : parts->peers) {
        // Compares the text as given, so a host name and its IP address count as different. A peer
        // that is still disconnecting is passed over, so a new connection can begin beside it.
        if (peer->port == port && peer->address == host && peer->state != ReliablePeer::State::Disconnecting)
            return peer;
    }
    auto peer = ReliablePeer::Make(host, port, parts->outbox, ReliablePeer::State::Connecting);
    // After Stop, the caller gets a disconnected peer instead of null, and no event follows.
    if (!parts->network) {
        peer->state = ReliablePeer::State::Disconnected;
        return peer;
    }
    parts->peers.push_back(peer);
    parts->outbox->Put({Order::Connect, peer}, key);
    return peer;
}

void ReliableHost::Send(std::string_view message, Delivery delivery) {
    CheckLength(*parts->outbox, message);
    // A null peer stands for everyone who is connected, so the message is queued once and not per
    // peer.
    if (ConnectedPeers() > 0) parts->outbox->Put({Order::Send, nullptr, delivery}, message);
}

void ReliableHost::DisconnectAll() {
    // Disconnect only changes the state and queues an order, so the list stays the same during the
    // loop.
    for (auto& peer : parts->peers) peer->Disconnect();
}

int ReliableHost::ConnectedPeers() const {
    return int(std::count_if(parts->peers.begin(), parts->peers.end(), [](auto& peer) { return peer->Connected(); }));
}

ReliableHost::Statistics ReliableHost::GetStatistics() const {
    if (!parts->network) return {};
    auto& traffic = parts->network->GetTraffic();
    return {traffic.packetsSent, traffic.packetsReceived, traffic.bytesSent, traffic.bytesReceived, traffic.packetLoss};
}

void ReliableHost::SetConditions(const LinkConditions& conditions) {
    {
        std::lock_guard guard(parts->outbox->lock);
        parts->outbox->conditions = conditions;
    }
    parts->outbox->Wake();
}

}  // namespace Engine
