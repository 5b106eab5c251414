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

/// How a message is delivered. The four kinds are independent: a lost message never delays those of another kind.
enum class Delivery : uint8_t {
    ReliableOrdered,    // arrives exactly once, in the order of sending
    ReliableUnordered,  // arrives exactly once, in any order
    Sequenced,          // may get lost, and is dropped if a later one arrived first
    Unreliable,         // may get lost or arrive in a different order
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
    int socketErrorCode = 0;     // error number of the operating system; 0 if there was none
    std::string additionalData;  // data that the other side passed to Disconnect or Reject
};

/// The other side of a connection. The object may outlive the connection; its functions then do nothing. Use it only on
/// the thread that polls the host.
class ReliablePeer : public std::enable_shared_from_this<ReliablePeer> {
public:
    /// Unique among all peers of this process.
    int Id() const { return id; }
    const std::string& Address() const { return address; }
    int Port() const { return port; }
    bool Connected() const { return state == State::Connected; }
    /// Average round trip time in milliseconds.
    int RoundTrip() const { return roundTrip; }
    /// Percentage of recent packets that got lost.
    float PacketLoss() const { return packetLoss; }

    /// Sends a message. Does nothing if the peer isn't connected. Throws std::length_error if the message is longer
    /// than ReliableHostOptions::maxMessageBytes.
    void Send(std::string_view message, Delivery delivery);
    /// Closes the connection after all sent messages have arrived. The other side receives up to 1000 bytes of data in
    /// its DisconnectInfo. No more messages are received, and the host's next Poll raises OnPeerDisconnected.
    void Disconnect(std::string_view data = {});

    /// For any use by the owner of the connection. The host never touches it.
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
    Detail::Connection* connection = nullptr;  // used only on the network thread
};
using ReliablePeerPtr = std::shared_ptr<ReliablePeer>;

/// A request from another host to connect. It is rejected if no handler accepts it.
class ConnectionRequest {
public:
    /// Returns the key that the other side passed to Connect.
    const std::string& Key() const { return key; }
    const std::string& Address() const { return peer->address; }

    /// Accepts the connection and returns its peer. Messages can be sent at once, before OnPeerConnected is raised.
    const ReliablePeerPtr& Accept();
    /// Refuses the connection. The other side receives data in its DisconnectInfo.
    void Reject(std::string_view data = {});

private:
    friend class ReliableHost;
    ConnectionRequest(ReliablePeerPtr peer, std::string key) : peer(std::move(peer)), key(std::move(key)) {}

    ReliablePeerPtr peer;
    std::string key;
    bool decided = false;
};

/// Events of a ReliableHost. They are raised during Poll. Several hosts can use the same listener.
struct ReliableListener {
    Event<ConnectionRequest&> OnConnectionRequest;
    Event<const ReliablePeerPtr&> OnPeerConnected;
    /// Raised when a connection ends, and when an attempt to connect fails.
    Event<const ReliablePeerPtr&, const DisconnectInfo&> OnPeerDisconnected;
    /// Raised for each message. Its bytes are only valid during the call.
    Event<const ReliablePeerPtr&, std::string_view> OnReceived;
};

/// Simulates a bad connection for tests and development. Applies to the datagrams that arrive at a host.
struct LinkConditions {
    float loss = 0;        // fraction of datagrams that get lost, 0 to 1
    int delay = 0;         // milliseconds by which each datagram is delayed
    int jitter = 0;        // largest random delay in milliseconds, in addition to delay
    float reordering = 0;  // fraction of datagrams that arrive after later ones, 0 to 1
    uint64_t seed = 1;
};

enum class ThreadPriority { Lowest, BelowNormal, Normal, AboveNormal, Highest };

/// Options of a ReliableHost. Times are in milliseconds.
struct ReliableHostOptions {
    /// This machine's IPv4 address on which the host listens; empty for all of them. If it listens on all, the system
    /// chooses the one from which the host answers, and firewalls and routers may drop answers from another address
    /// than the peer has called. If the machine doesn't have the address any more, the host listens on all, too.
    std::string address = {};
    int port = 0;                                      // UDP port; 0 chooses a free one
    ThreadPriority priority = ThreadPriority::Normal;  // priority of the network thread
    int updateTime = 15;                               // longest time between two updates of the network thread
    int disconnectTimeout = 5000;  // a peer is disconnected if nothing arrives from it for this long
    int pingInterval = 1000;
    int reconnectDelay = 500;  // time between repeated connection requests
    int maxConnectAttempts = 10;
    int maxPeers = 256;                // limit for connections, including those being made
    int maxPeersPerAddress = 64;       // limit for connections from one IP address
    int maxMessageBytes = 256 * 1024;  // longest message that can be sent or received
    // Limit for waiting messages, per peer and direction. Beyond it, an unreliable message is dropped, and a reliable
    // one ends the connection.
    int maxQueuedBytes = 4 << 20;
    LinkConditions conditions;
};

/// Exchanges messages with many peers over one UDP port. A separate network thread keeps the connections alive while
/// the owner is busy. The listener's events are raised on the thread that calls Poll; use the host only there.
class ReliableHost {
public:
    struct Statistics {
        uint64_t packetsSent = 0, packetsReceived = 0;
        uint64_t bytesSent = 0, bytesReceived = 0;
        float packetLoss = 0;  // percentage, averaged over all peers
    };

    /// Opens the port and starts the network thread. Throws std::system_error if the port can't be opened. The listener
    /// must outlive the host.
    explicit ReliableHost(ReliableListener& listener, ReliableHostOptions options = {});
    /// Stops the host and notifies its peers, like Stop(true).
    ~ReliableHost();
    ReliableHost(const ReliableHost&) = delete;
    ReliableHost& operator=(const ReliableHost&) = delete;

    int Port() const;
    /// Raises the listener's events for everything that has happened since the last call. Handlers may call any
    /// function and even destroy the host.
    void Poll();

    /// Starts to connect and returns the peer. If a connection to this host and port already exists or is being made,
    /// returns its peer instead.
    ReliablePeerPtr Connect(const std::string& host, int port, std::string_view key = {});
    /// Sends a message to every connected peer. Throws std::length_error if it is too long.
    void Send(std::string_view message, Delivery delivery);
    void DisconnectAll();
    int ConnectedPeers() const;
    Statistics GetStatistics() const;
    void SetConditions(const LinkConditions& conditions);

    /// Closes all connections and frees the port. If goodbye is true, the peers are notified, which can take a quarter
    /// of a second; otherwise they only notice it by a timeout. Raises no events.
    void Stop(bool goodbye = true);

private:
    struct Parts;
    std::shared_ptr<Parts> parts;
};

}  // namespace Engine
