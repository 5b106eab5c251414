#pragma once

#include <atomic>
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/base/Event.h"

namespace Engine {

namespace Detail {
struct Connection;
struct Outbox;
class ReliableNetwork;
}  // namespace Detail

/// How a message travels. Each kind has a stream of its own and never waits for the others.
enum class Delivery : uint8_t {
    ReliableOrdered,    // arrives once, in the order of sending
    ReliableUnordered,  // arrives once, as soon as it can
    Sequenced,          // may get lost; dropped when a later one has arrived first
    Unreliable,         // may get lost or be overtaken
};

enum class DisconnectReason {
    ConnectionFailed,
    Timeout,
    HostUnreachable,
    NetworkUnreachable,
    RemoteConnectionClose,
    DisconnectPeerCalled,
    ConnectionRejected,
    InvalidProtocol,
    UnknownHost,
    Reconnect,
    PeerToPeerConnection,
};

struct DisconnectInfo {
    DisconnectReason reason = DisconnectReason::ConnectionFailed;
    int socketErrorCode = 0;     // of the operating system; 0 when it reported none
    std::string additionalData;  // what the other side gave to its Disconnect or Reject
};

/// One connection of a ReliableHost. It outlives the connection, and then does nothing. Belongs to the thread that
/// polls the host.
class ReliablePeer : public std::enable_shared_from_this<ReliablePeer> {
public:
    /// Never given to another peer of any host in this process.
    int Id() const { return id; }
    const std::string& Address() const { return address; }
    int Port() const { return port; }
    bool Connected() const { return state == State::Connected; }
    /// Milliseconds there and back, averaged.
    int RoundTrip() const { return roundTrip; }
    /// Percentage of packets that had to be sent again lately.
    float PacketLoss() const { return packetLoss; }

    /// Does nothing unless connected.
    void Send(std::string_view message, Delivery delivery);
    /// Everything sent before still arrives, and then up to 1000 bytes of data for the other side's DisconnectInfo.
    /// Nothing is received any more; the host's next Poll reports the end.
    void Disconnect(std::string_view data = {});

    /// Free for whoever owns the connection.
    void* tag = nullptr;

private:
    friend class ReliableHost;
    friend class ConnectionRequest;
    friend struct Detail::Connection;
    enum class State : uint8_t { Requesting, Connecting, Connected, Disconnecting, Disconnected };
    static std::shared_ptr<ReliablePeer> Make(std::string address, int port, std::shared_ptr<Detail::Outbox> outbox,
                                              State state);

    int id = 0;
    State state = State::Connecting;
    std::string address;
    int port = 0;
    std::atomic<int> roundTrip{0};
    std::atomic<float> packetLoss{0};
    std::shared_ptr<Detail::Outbox> outbox;
    Detail::Connection* connection = nullptr;  // belongs to the network thread
};
using ReliablePeerPtr = std::shared_ptr<ReliablePeer>;

/// Someone wants to connect. Rejected unless a handler accepts.
class ConnectionRequest {
public:
    const std::string& Key() const { return key; }
    const std::string& Address() const { return peer->address; }

    /// The peer can be sent to at once; OnPeerConnected follows.
    const ReliablePeerPtr& Accept();
    void Reject(std::string_view data = {});

private:
    friend class ReliableHost;
    ConnectionRequest(ReliablePeerPtr peer, std::string key) : peer(std::move(peer)), key(std::move(key)) {}

    ReliablePeerPtr peer;
    std::string key;
    bool decided = false;
};

/// What happens on a ReliableHost, raised inside its Poll. May serve several hosts, one after the other.
struct ReliableListener {
    Event<ConnectionRequest&> OnConnectionRequest;
    Event<const ReliablePeerPtr&> OnPeerConnected;
    /// Also ends an attempt to connect.
    Event<const ReliablePeerPtr&, const DisconnectInfo&> OnPeerDisconnected;
    /// The bytes last as long as the call.
    Event<const ReliablePeerPtr&, std::string_view> OnReceived;
};

/// A bad connection, for tests and for developers who want to feel one. Acts on what arrives at a host.
struct LinkConditions {
    float loss = 0;        // share of datagrams that never arrive, 0 to 1
    int delay = 0;         // milliseconds added to each
    int jitter = 0;        // up to so many more, at random
    float reordering = 0;  // share of datagrams that later ones overtake, 0 to 1
    uint64_t seed = 1;
};

enum class ThreadPriority { Lowest, BelowNormal, Normal, AboveNormal, Highest };

/// Times are in milliseconds.
struct ReliableHostOptions {
    int port = 0;                                      // 0 lets the system choose
    ThreadPriority priority = ThreadPriority::Normal;  // of the network thread
    int updateTime = 15;                               // between passes of the network thread when nothing happens
    int disconnectTimeout = 5000;                      // without a packet from the other side
    int pingInterval = 1000;
    int reconnectDelay = 500;  // between connection requests
    int maxConnectAttempts = 10;
    int maxPeers = 256;                // connected or about to be
    int maxPeersPerAddress = 64;       // of these
    int maxMessageBytes = 256 * 1024;  // longer ones are refused
    int maxQueuedBytes = 4 << 20;      // per peer and direction; then unreliable messages are dropped, and a peer with
                                       // more reliable ones is disconnected
    LinkConditions conditions;
};

/// Exchanges messages with many peers over one UDP port. A network thread of its own keeps the connections alive
/// however long the owner is busy; everything else happens on the thread that calls Poll.
class ReliableHost {
public:
    struct Statistics {
        uint64_t packetsSent = 0, packetsReceived = 0;
        uint64_t bytesSent = 0, bytesReceived = 0;
        float packetLoss = 0;  // percentage, over all peers
    };

    /// Throws std::system_error when the port can't be had.
    explicit ReliableHost(ReliableListener& listener, ReliableHostOptions options = {});
    /// Stops with a goodbye.
    ~ReliableHost();
    ReliableHost(const ReliableHost&) = delete;
    ReliableHost& operator=(const ReliableHost&) = delete;

    int Port() const;
    /// Raises the listener's events for what has happened since the last call. Handlers may do anything, even destroy
    /// the host.
    void Poll();

    /// Begins to connect. Asked again for a host that is already connected or being connected to, it returns that peer.
    ReliablePeerPtr Connect(const std::string& host, int port, std::string_view key = {});
    /// To every connected peer.
    void Send(std::string_view message, Delivery delivery);
    void DisconnectAll();
    int ConnectedPeers() const;
    Statistics GetStatistics() const;
    void SetConditions(const LinkConditions& conditions);

    /// Drops every connection; the port is free afterwards. With a goodbye the peers learn of it, which can take a
    /// quarter of a second; without one they see a time-out.
    void Stop(bool goodbye = true);

private:
    struct Parts;
    std::shared_ptr<Parts> parts;
};

}  // namespace Engine
