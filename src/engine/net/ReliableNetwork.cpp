#include "engine/net/ReliableNetwork.h"

#include <cerrno>
#include <cstring>
#include <random>
#include <system_error>

#include <arpa/inet.h>
#include <enet/enet.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <sys/resource.h>
#include <unistd.h>

#include "engine/net/AddressProof.h"
#include "engine/net/DatagramKey.h"
#include "engine/net/DatagramSignature.h"
#include "engine/net/LinkSimulator.h"
#include "engine/net/Resolver.h"
#include "engine/world/World.h"

namespace Engine {

std::string& DatagramKey() {
    static WorldLocal<std::string> key;
    return key.Get();
}

}  // namespace Engine

namespace Engine::Detail {
namespace {

constexpr uint32_t Protocol = 0x52554431;  // sent when connecting; both sides must use the same value

/// ENet's channels. A lost reliable message delays the later ones of its channel, so unordered messages are spread over
/// eight channels.
enum Channel : uint8_t { Control, Ordered, Sequenced, Unsequenced, FirstUnordered, ChannelCount = FirstUnordered + 8 };

/// First byte of a message on the control channel: what the message is.
enum ControlKind : char { Key = 'K', Accepted = 'A', Farewell = 'F' };

/// Reason for closing, sent with ENet's disconnect message. 0 means that nothing arrived from the other side.
enum CloseCode : uint32_t { Silence, Closed, Rejected, WrongProtocol };

constexpr size_t LongestText = 1000;  // bytes of a connection's key or of the data sent when closing
constexpr int KeyTimeout = 5000;      // milliseconds that a new client has to send its key
constexpr int GreetingDelay = 100;    // milliseconds until a key is sent again while the round trip time is unknown
constexpr int GatherTime = 1;         // milliseconds during which messages are collected, so that they share datagrams
constexpr int IdleTime = 250;         // milliseconds between two updates of the network thread without connections
constexpr int GoodbyeTime = 250;      // milliseconds that a stopping host waits for its peers to confirm the end
constexpr int MostHeldCommands = 4096;  // limit per peer for messages that wait for earlier ones
constexpr uint32_t LeastFragment = 500;
constexpr uint32_t LongestDatagram = 1200;  // bytes; small enough to pass nearly every network unfragmented
/// Milliseconds until a message is repeated for the first time. Match servers ignore keys that arrive much later.
constexpr uint32_t LongestResendDelay = 100;

using SteadyClock = std::chrono::steady_clock;

uint32_t Milliseconds() {
    return uint32_t(
        std::chrono::duration_cast<std::chrono::milliseconds>(SteadyClock::now().time_since_epoch()).count());
}

/// ENet uses the wall clock. Corrects its time after somebody has set that clock, so that connections don't time out.
void KeepEnetTimeSteady() {
    uint32_t now = Milliseconds();
    if (std::abs(int32_t(enet_time_get() - now)) > 20) enet_time_set(now);
}

int Niceness(ThreadPriority priority) {
    constexpr int Values[] = {10, 5, 0, -5, -10};
    return Values[std::clamp(int(priority), 0, 4)];
}

/// Returns true if the lists of commands inside ENet's structures may be read. They aren't part of its public
/// interface, but all versions 1.3 have them. With others, the host works, but is slower to repeat lost messages and
/// easier to flood.
bool KnowsLists() {
    static const bool known = enet_linked_version() < ENET_VERSION_CREATE(1, 4, 0);
    return known;
}

/// Sets how many milliseconds ENet waits, at most, before it repeats a lost message for the first time, and how many
/// before each later repetition. By default it doubles the time after each loss, which only delays messages if there is
/// little traffic.
void ResendWithin(ENetPeer& peer, uint32_t first, uint32_t later) {
    if (!KnowsLists()) return;
    ENetList& sent = peer.sentReliableCommands;
    for (auto one = enet_list_begin(&sent); one != enet_list_end(&sent); one = enet_list_next(one)) {
        auto& command = *reinterpret_cast<ENetOutgoingCommand*>(one);
        const bool isRepeated = command.sendAttempts > 1;
        command.roundTripTimeout = isRepeated ? later : std::min(command.roundTripTimeout, first);
        uint32_t due = command.sentTime + command.roundTripTimeout;
        if (int32_t(due - peer.nextTimeout) < 0) peer.nextTimeout = due;
    }
}

/// Returns true if too many received messages wait for earlier ones or for missing fragments. Also corrects ENet's
/// count of their bytes: ENet never subtracts messages that it gave up, and in the end would accept nothing more. Empty
/// messages count too, because they need memory.
bool HoldsTooMuch(ENetPeer& peer) {
    if (!KnowsLists()) return peer.totalWaitingData >= peer.host->maximumWaitingData;
    int held = 0;
    peer.totalWaitingData = 0;
    auto count = [&](ENetList& list) {
        for (auto one = enet_list_begin(&list); one != enet_list_end(&list); one = enet_list_next(one), ++held) {
            const ENetPacket* packet = reinterpret_cast<ENetIncomingCommand*>(one)->packet;
            if (packet) peer.totalWaitingData += packet->dataLength;
        }
    };
    for (size_t i = 0; i < peer.channelCount; ++i) {
        count(peer.channels[i].incomingReliableCommands);
        count(peer.channels[i].incomingUnreliableCommands);
    }
    const bool tooMuch = held > MostHeldCommands;
    count(peer.dispatchedCommands);
    return tooMuch;
}

/// Remembers the checksums of the datagrams of the last minutes. Somebody who records a connection could send them
/// again, which must neither keep it alive after the other side has gone nor falsify its round trip time.
class PastDatagrams {
public:
    /// Returns false if the datagram has arrived before.
    bool Add(uint32_t checksum) {
        Place& place = places[checksum % places.size()];
        if (std::ranges::find(place, checksum) != place.end()) return false;
        std::shift_right(place.begin(), place.end(), 1);
        place[0] = checksum;
        return true;
    }

private:
    using Place = std::array<uint32_t, 4>;  // newest first
    std::vector<Place> places{4096};
};

}  // namespace

struct Connection {
    enum Stage {
        Resolving,
        Connecting,  // this host has requested the connection, and the other side hasn't accepted it yet
        Knocking,    // another host has connected, but hasn't sent its key yet
        Waiting,     // for the owner to accept or reject the request
        Open,
        Leaving,  // the end has been reported to the owner, but messages sent before are still going out
        Over,
    };
    Connection(ReliablePeerPtr owner, Stage stage) : peer(std::move(owner)), stage(stage) { peer->connection = this; }

    static Connection* Of(ReliablePeer& peer) { return peer.connection; }
    static ReliablePeerPtr MakePeer(const ENetAddress& from, std::shared_ptr<Outbox> outbox);
    /// Returns true if the fragment has a valid position, assuming that all fragments of a connection have the same
    /// size. Invalid fragments could leave gaps in a message, in which ENet would return old content of the memory.
    bool Fits(const ENetProtocolSendFragment& fragment);
    /// Updates the round trip time and packet loss that the owner can read.
    void Publish();
    void Forget() {
        peer->connection = nullptr;
        stage = Over;
        enet = nullptr;
    }

    ReliablePeerPtr peer;
    Stage stage;
    ENetPeer* enet = nullptr;
    std::string key;       // to send when connecting
    std::string farewell;  // data that the other side sent when it closed the connection
    uint32_t since = Milliseconds();
    uint32_t lastHeard = Milliseconds();
    PastDatagrams heard;
    size_t queuedOut = 0;
    size_t queuedIn = 0;  // bytes in the inbox, if inboxRound is its current round
    uint32_t inboxRound = 0;
    uint8_t nextUnordered = 0;
    uint32_t fragmentSize = 0;            // size of the other side's fragments; 0 until it sends one
    uint32_t sentSeen = 0, lostSeen = 0;  // ENet's counters at the last check; it resets them now and then
    float sentLately = 0, lostLately = 0;
};

bool Connection::Fits(const ENetProtocolSendFragment& fragment) {
    const uint32_t number = ntohl(fragment.fragmentNumber), count = ntohl(fragment.fragmentCount);
    const uint32_t offset = ntohl(fragment.fragmentOffset), total = ntohl(fragment.totalLength);
    const uint32_t length = ntohs(fragment.dataLength);
    if (count < 2 || number >= count) return false;
    const uint32_t size = number + 1 < count ? length : offset / number;
    if (size < LeastFragment || (fragmentSize && size != fragmentSize)) return false;
    const uint64_t start = uint64_t(number) * size;
    if (offset != start || count != (uint64_t(total) + size - 1) / size) return false;
    if (length != std::min(size, total - offset)) return false;
    fragmentSize = size;
    return true;
}

void Connection::Publish() {
    constexpr float Lately = 1000;  // counts older than this number of packets are halved
    sentLately += float(enet->packetsSent < sentSeen ? enet->packetsSent : enet->packetsSent - sentSeen);
    lostLately += float(enet->packetsLost < lostSeen ? enet->packetsLost : enet->packetsLost - lostSeen);
    sentSeen = enet->packetsSent;
    lostSeen = enet->packetsLost;
    if (sentLately > Lately) {
        sentLately /= 2;
        lostLately /= 2;
    }
    peer->roundTrip = int(enet->roundTripTime);
    peer->packetLoss = sentLately > 0 ? lostLately * 100 / sentLately : 0;
}

ReliablePeerPtr Connection::MakePeer(const ENetAddress& from, std::shared_ptr<Outbox> outbox) {
    char address[INET_ADDRSTRLEN] = {};
    inet_ntop(AF_INET, &from.host, address, sizeof address);
    return ReliablePeer::Make(address, from.port, std::move(outbox), ReliablePeer::State::Requesting);
}

// The boxes

Outbox::Outbox(size_t longestMessage) : longestMessage(longestMessage), wake(eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK)) {
    if (wake < 0) throw std::system_error(errno, std::generic_category(), "can't start a network thread");
}

Outbox::~Outbox() {
    ::close(wake);
}

void Outbox::Put(Order order, std::string_view bytes) {
    bool first;
    {
        std::lock_guard guard(lock);
        if (state != Open) return;
        first = box.items.empty();
        box.Add(std::move(order), bytes);
    }
    if (first) Wake();
}

void Outbox::Wake() {
    eventfd_write(wake, 1);
}

// The thread

class ReliableNetwork::Worker {
public:
    Worker(const ReliableHostOptions& options, std::shared_ptr<Outbox> outbox, Inbox& inbox, Traffic& traffic);
    ~Worker();

    int Port() const { return port; }
    void Serve();

private:
    void Wait(int longest);
    /// Executes the owner's commands. Returns false if the owner has stopped the host.
    bool ObeyOrders();
    void Obey(const Order& order, std::string_view bytes);
    void Service();
    void Check();
    void CountTraffic();
    void SayGoodbye();

    Connection& Add(ReliablePeerPtr peer, Connection::Stage stage);
    void Dial(Connection& connection, const std::string& address, int toPort);
    void Greet(ENetPeer& peer, uint32_t protocol);
    void Receive(Connection& connection, uint8_t channel, std::string_view message);
    void ReceiveControl(Connection& connection, std::string_view message);
    void Send(Connection& connection, std::string_view message, Delivery delivery);
    /// Returns false if too many bytes are already waiting to be sent.
    bool Send(Connection& connection, uint8_t channel, uint32_t flags, std::string_view message);
    void SendControl(Connection& connection, ControlKind kind, std::string_view text = {});
    /// Closes the connection after everything sent before has arrived.
    void Leave(Connection& connection, CloseCode code, std::string_view farewell);
    /// Ends the connection at once and reports it to the owner.
    void Drop(Connection& connection, DisconnectReason reason);
    void Report(Connection& connection, Arrival::What what, DisconnectReason reason = {}, std::string_view text = {});
    bool OwnerIsBehind() const;
    DisconnectReason ReasonOfSilence(const Connection& connection) const;
    DisconnectReason ReasonOf(const Connection& connection, uint32_t code) const;

    /// Called by ENet for every datagram before it is processed.
    static int Intercept(ENetHost* host, ENetEvent*);
    /// Computes the checksum for ENet, for datagrams in both directions. Returns a wrong one on purpose if a received
    /// datagram is invalid, so that ENet ignores it.
    static uint32_t Checksum(const ENetBuffer* buffers, size_t count);
    bool TakesFrom(Connection* sender, std::string_view commands);
    static void Freed(ENetPacket* packet);

    const ReliableHostOptions options;
    uint32_t Sign(const ENetBuffer* buffers, size_t count, bool byCaller) const;
    static std::optional<DatagramSignature::Key> KeyOfWorld();

    const std::optional<DatagramSignature::Key> key = KeyOfWorld();
    bool calls = false;  // true if this host connects to others; a host that accepts connections never does
    const std::shared_ptr<Outbox> outbox;
    Inbox& inbox;
    Traffic& traffic;
    LogSink* const sink = ThreadLogSink();
    ENetHost* host = nullptr;
    int port = 0;
    std::optional<LinkSimulator> simulator;
    AddressProof proof;
    uint32_t claimedChecksum = 0;  // checksum in the datagram that is being processed
    std::vector<std::unique_ptr<Connection>> connections;
    Box<Order> orders;
    std::optional<SteadyClock::time_point> ordersDue;
    uint32_t lastCheck = 0;
    int socketError = 0;  // last error number of the socket; 0 again when a datagram arrives

    static thread_local Worker* current;
};

thread_local ReliableNetwork::Worker* ReliableNetwork::Worker::current = nullptr;

ReliableNetwork::Worker::Worker(const ReliableHostOptions& options, std::shared_ptr<Outbox> outbox, Inbox& inbox,
                                Traffic& traffic)
    : options(options), outbox(std::move(outbox)), inbox(inbox), traffic(traffic) {
    static const bool ready = enet_initialize() == 0;
    if (!ready) throw std::runtime_error("can't start the network");
    KeepEnetTimeSteady();
    ENetAddress address{ENET_HOST_ANY, uint16_t(options.port)};
    if (!options.address.empty()) inet_pton(AF_INET, options.address.c_str(), &address.host);
    const auto listen = [&] { return enet_host_create(&address, size_t(options.maxPeers), ChannelCount, 0, 0); };
    host = listen();
    if (!host && errno == EADDRNOTAVAIL) {
        address.host = ENET_HOST_ANY;
        host = listen();
    }
    if (!host) {
        throw std::system_error(errno, std::generic_category(),
                                "can't listen on UDP port " + std::to_string(options.port));
    }
    host->mtu = LongestDatagram;
    for (size_t i = 0; i < host->peerCount; ++i) host->peers[i].mtu = host->mtu;  // ENet has already copied its own
    host->maximumPacketSize = size_t(options.maxMessageBytes) + LongestText;
    host->maximumWaitingData = size_t(options.maxQueuedBytes);
    host->intercept = &Intercept;
    // The checksum includes the connection's secret number, so nobody else can send datagrams in a peer's name.
    host->checksum = &Checksum;
    host->duplicatePeers = size_t(options.maxPeersPerAddress);
    enet_socket_get_address(host->socket, &address);
    port = address.port;
    simulator.emplace(address.host, port);
    simulator->Set(options.conditions);
}

ReliableNetwork::Worker::~Worker() {
    enet_host_destroy(host);  // must come first, because freeing its packets updates their connections
}

void ReliableNetwork::Worker::Serve() {
    current = this;
    SetThreadLogSink(sink);
    // The system may refuse a higher priority.
    ::setpriority(PRIO_PROCESS, id_t(::gettid()), Niceness(options.priority));
    for (bool going = true; going;) {
        Wait(connections.empty() ? IdleTime : options.updateTime);
        KeepEnetTimeSteady();
        going = ObeyOrders();
        Service();
        Check();
    }
    if (outbox->state == Outbox::Goodbye) SayGoodbye();
}

void ReliableNetwork::Worker::Wait(int longest) {
    auto now = SteadyClock::now();
    pollfd files[] = {{host->socket, POLLIN, 0}, {outbox->wake, POLLIN, 0}};
    ::poll(files, 2, simulator->Wait(now, ordersDue ? GatherTime : longest));
    if (files[1].revents) {
        eventfd_t ignored;
        eventfd_read(outbox->wake, &ignored);
        ordersDue = SteadyClock::now() + std::chrono::milliseconds(GatherTime);
    }
    simulator->Release(SteadyClock::now());
}

bool ReliableNetwork::Worker::ObeyOrders() {
    bool ending;
    {
        std::lock_guard guard(outbox->lock);
        ending = outbox->state != Outbox::Open;
        if (!ending && !(ordersDue && SteadyClock::now() >= *ordersDue)) return true;
        std::swap(orders, outbox->box);
        if (outbox->conditions) simulator->Set(*std::exchange(outbox->conditions, std::nullopt));
    }
    ordersDue.reset();
    const char* bytes = orders.bytes.data();
    for (Order& order : orders.items) {
        Obey(order, {bytes, order.length});
        bytes += order.length;
    }
    orders.Clear();
    return !ending;
}

void ReliableNetwork::Worker::Obey(const Order& order, std::string_view bytes) {
    if (!order.peer) {
        for (auto& connection : connections) {
            if (connection->stage == Connection::Open) Send(*connection, bytes, order.delivery);
        }
        return;
    }
    if (order.what == Order::Connect) {
        Connection& connection = Add(order.peer, Connection::Resolving);
        connection.key = bytes;
        in_addr numeric;
        if (inet_pton(AF_INET, order.peer->Address().c_str(), &numeric) == 1)
            return Dial(connection, order.peer->Address(), order.peer->Port());
        auto resolved = [peer = order.peer, outbox = outbox](const std::vector<std::string>& addresses, const auto&) {
            outbox->Put({Order::Resolved, peer}, addresses.empty() ? "" : addresses[0]);
        };
        return ResolveHost(order.peer->Address(), true, resolved);
    }
    Connection* connection = Connection::Of(*order.peer);
    if (!connection) return;
    switch (order.what) {
        case Order::Resolved:
            if (connection->stage != Connection::Resolving) return;
            if (bytes.empty()) return Drop(*connection, DisconnectReason::UnknownHost);
            return Dial(*connection, std::string(bytes), order.peer->Port());
        case Order::Accept:
            if (connection->stage != Connection::Waiting) return;
            connection->stage = Connection::Open;
            return SendControl(*connection, Accepted);
        case Order::Send:
            if (connection->stage == Connection::Open) Send(*connection, bytes, order.delivery);
            return;
        case Order::Reject:
            return Leave(*connection, Rejected, bytes);
        case Order::Disconnect:
            if (connection->stage == Connection::Leaving) return;
            Report(*connection, Arrival::Disconnected, DisconnectReason::DisconnectPeerCalled);
            return Leave(*connection, Closed, bytes);
        case Order::Connect:
            return;
    }
}

void ReliableNetwork::Worker::Service() {
    constexpr int MostEvents = 1024;  // after this many events, commands and timeouts are handled
    constexpr int MostFailures = 8;
    ENetEvent event;
    for (int events = 0, failures = 0; events < MostEvents && failures < MostFailures;) {
        errno = 0;
        int result = enet_host_service(host, &event, 0);
        if (result == 0) break;
        if (result < 0) {  // a datagram was too long or an address can't be reached: continue with the others
            ++failures;
            if (errno && errno != EAGAIN) socketError = errno;
            continue;
        }
        ++events;
        auto connection = static_cast<Connection*>(event.peer->data);
        if (event.type == ENET_EVENT_TYPE_CONNECT) {
            Greet(*event.peer, event.data);
        } else if (event.type == ENET_EVENT_TYPE_DISCONNECT && connection) {
            event.peer->data = nullptr;
            connection->enet = nullptr;
            Drop(*connection, ReasonOf(*connection, event.data));
        } else if (event.type == ENET_EVENT_TYPE_RECEIVE) {
            auto data = reinterpret_cast<const char*>(event.packet->data);
            if (connection) Receive(*connection, event.channelID, {data, event.packet->dataLength});
            enet_packet_destroy(event.packet);
        }
    }
}

void ReliableNetwork::Worker::Check() {
    uint32_t now = Milliseconds();
    if (now - lastCheck < uint32_t(options.updateTime)) return;
    lastCheck = now;
    auto older = [now](uint32_t then, int limit) { return int32_t(now - then) >= limit; };
    for (auto& owned : connections) {
        Connection& connection = *owned;
        switch (connection.stage) {
            case Connection::Resolving:
                break;  // The system ends the lookup itself. It asks again if a name server doesn't answer.
            case Connection::Connecting:
                if (older(connection.since, options.reconnectDelay * options.maxConnectAttempts)) {
                    Drop(connection, ReasonOfSilence(connection));
                } else if (connection.enet) {
                    bool answered = connection.enet->state == ENET_PEER_STATE_CONNECTED;
                    const auto delay = uint32_t(answered ? GreetingDelay : options.reconnectDelay);
                    ResendWithin(*connection.enet, delay, delay);
                }
                break;
            case Connection::Knocking:
                if (older(connection.since, KeyTimeout)) Drop(connection, DisconnectReason::Timeout);
                break;
            case Connection::Waiting:
            case Connection::Open: {
                connection.Publish();
                const uint32_t delay = connection.enet->roundTripTime * 2 + 25;
                ResendWithin(*connection.enet, std::min(delay, LongestResendDelay), delay);
                if (older(connection.lastHeard, options.disconnectTimeout)) {
                    // If the other side was only suspended, it learns at once that its connection has ended.
                    enet_peer_disconnect_now(connection.enet, Silence);
                    Drop(connection, ReasonOfSilence(connection));
                } else if (HoldsTooMuch(*connection.enet)) {
                    Log(LogLevel::Warning, "disconnected a peer: too many of its messages arrived out of order");
                    Drop(connection, DisconnectReason::InvalidProtocol);
                }
                break;
            }
            case Connection::Leaving:
                if (older(connection.since, options.disconnectTimeout)) Drop(connection, DisconnectReason::Timeout);
                break;
            case Connection::Over:
                break;
        }
    }
    std::erase_if(connections, [](auto& connection) { return connection->stage == Connection::Over; });
    CountTraffic();
}

void ReliableNetwork::Worker::CountTraffic() {
    traffic.packetsSent += std::exchange(host->totalSentPackets, 0);
    traffic.packetsReceived += std::exchange(host->totalReceivedPackets, 0);
    traffic.bytesSent += std::exchange(host->totalSentData, 0);
    traffic.bytesReceived += std::exchange(host->totalReceivedData, 0);
    float loss = 0;
    int open = 0;
    for (auto& connection : connections) {
        if (connection->stage != Connection::Open) continue;
        loss += connection->peer->PacketLoss();
        ++open;
    }
    traffic.packetLoss = open ? loss / float(open) : 0;
}

void ReliableNetwork::Worker::SayGoodbye() {
    for (auto& connection : connections) {
        if (connection->stage != Connection::Leaving) Leave(*connection, Closed, {});
    }
    auto end = SteadyClock::now() + std::chrono::milliseconds(GoodbyeTime);
    while (!connections.empty() && SteadyClock::now() < end) {
        Service();
        std::erase_if(connections, [](auto& connection) { return connection->stage == Connection::Over; });
        if (!connections.empty()) Wait(GatherTime);
    }
}

// Connections

Connection& ReliableNetwork::Worker::Add(ReliablePeerPtr peer, Connection::Stage stage) {
    connections.push_back(std::make_unique<Connection>(std::move(peer), stage));
    return *connections.back();
}

void ReliableNetwork::Worker::Dial(Connection& connection, const std::string& address, int toPort) {
    ENetAddress target{ENET_HOST_ANY, uint16_t(toPort)};
    inet_pton(AF_INET, address.c_str(), &target.host);
    host->randomSeed = std::random_device()();  // ENet derives the connection's secret number from it
    calls = true;
    connection.enet = enet_host_connect(host, &target, ChannelCount, Protocol);
    if (!connection.enet) return Drop(connection, DisconnectReason::ConnectionFailed);
    connection.enet->data = &connection;
    connection.stage = Connection::Connecting;
    connection.since = Milliseconds();
}

void ReliableNetwork::Worker::Greet(ENetPeer& peer, uint32_t protocol) {
    auto connection = static_cast<Connection*>(peer.data);
    peer.mtu = std::min(peer.mtu, host->mtu);  // older games ask for longer datagrams
    if (connection) {
        SendControl(*connection, Key, connection->key);
    } else if (protocol != Protocol) {
        return enet_peer_disconnect(&peer, WrongProtocol);
    } else {
        connection = &Add(Connection::MakePeer(peer.address, outbox), Connection::Knocking);
        connection->enet = &peer;
        peer.data = connection;
    }
    connection->lastHeard = Milliseconds();
    // This class detects timeouts itself. ENet's own, which only count acknowledgements, are set to much later.
    enet_peer_timeout(&peer, 4096, 0, uint32_t(std::max(options.disconnectTimeout, 10'000)) * 3);
    enet_peer_ping_interval(&peer, uint32_t(options.pingInterval));
    // By default, ENet drops unreliable messages when the round trip time grows. Game states must be sent anyway.
    enet_peer_throttle_configure(&peer, ENET_PEER_PACKET_THROTTLE_INTERVAL, ENET_PEER_PACKET_THROTTLE_ACCELERATION, 0);
}

void ReliableNetwork::Worker::Receive(Connection& connection, uint8_t channel, std::string_view message) {
    if (channel == Control) return ReceiveControl(connection, message);
    if (connection.stage == Connection::Connecting) {  // the acceptance was sent earlier, but hasn't arrived yet
        connection.stage = Connection::Open;
        Report(connection, Arrival::Connected);
    }
    if (connection.stage != Connection::Open) return;
    {
        std::lock_guard guard(inbox.lock);
        if (connection.inboxRound != inbox.round) {
            connection.inboxRound = inbox.round;
            connection.queuedIn = 0;
        }
        connection.queuedIn += message.size() + sizeof(Arrival);
        if (connection.queuedIn <= size_t(options.maxQueuedBytes)) {
            inbox.box.Add({Arrival::Received, connection.peer}, message);
            return;
        }
    }
    if (channel == Sequenced || channel == Unsequenced) return;
    Log(LogLevel::Warning, "disconnected a peer: it sends more messages than this program processes");
    Drop(connection, DisconnectReason::Timeout);
}

void ReliableNetwork::Worker::ReceiveControl(Connection& connection, std::string_view message) {
    if (message.empty() || message.size() > LongestText + 1) return;
    std::string_view text = message.substr(1);
    if (message[0] == Key && connection.stage == Connection::Knocking) {
        if (OwnerIsBehind()) return;  // otherwise clients that keep connecting and leaving could fill the memory
        connection.stage = Connection::Waiting;
        Report(connection, Arrival::Request, {}, text);
    } else if (message[0] == Accepted && connection.stage == Connection::Connecting) {
        connection.stage = Connection::Open;
        Report(connection, Arrival::Connected);
    } else if (message[0] == Farewell) {
        connection.farewell = text;
    }
}

void ReliableNetwork::Worker::Send(Connection& connection, std::string_view message, Delivery delivery) {
    switch (delivery) {
        case Delivery::Unreliable:
            Send(connection, Unsequenced, ENET_PACKET_FLAG_UNSEQUENCED | ENET_PACKET_FLAG_UNRELIABLE_FRAGMENT, message);
            return;
        case Delivery::Sequenced:
            Send(connection, Sequenced, ENET_PACKET_FLAG_UNRELIABLE_FRAGMENT, message);
            return;
        case Delivery::ReliableOrdered:
        case Delivery::ReliableUnordered:
            break;
    }
    uint8_t channel = Ordered;
    if (delivery == Delivery::ReliableUnordered)
        channel = uint8_t(FirstUnordered + connection.nextUnordered++ % (ChannelCount - FirstUnordered));
    if (Send(connection, channel, ENET_PACKET_FLAG_RELIABLE, message)) return;
    Log(LogLevel::Warning, "disconnected a peer: it doesn't receive the messages that are sent to it");
    Drop(connection, DisconnectReason::Timeout);
}

bool ReliableNetwork::Worker::Send(Connection& connection, uint8_t channel, uint32_t flags, std::string_view message) {
    if (connection.queuedOut + message.size() > size_t(options.maxQueuedBytes)) return false;
    ENetPacket* packet = enet_packet_create(message.data(), message.size(), flags);
    packet->userData = &connection;
    packet->freeCallback = &Freed;
    connection.queuedOut += message.size();
    // ENet refuses the packet if the other side has just disconnected, which is reported next.
    if (enet_peer_send(connection.enet, channel, packet) != 0) enet_packet_destroy(packet);
    return true;
}

void ReliableNetwork::Worker::Freed(ENetPacket* packet) {
    static_cast<Connection*>(packet->userData)->queuedOut -= packet->dataLength;
}

void ReliableNetwork::Worker::SendControl(Connection& connection, ControlKind kind, std::string_view text) {
    std::string message(1, kind);
    message += text.substr(0, LongestText);
    Send(connection, Control, ENET_PACKET_FLAG_RELIABLE, message);
}

void ReliableNetwork::Worker::Leave(Connection& connection, CloseCode code, std::string_view farewell) {
    if (connection.stage == Connection::Over) return;
    connection.stage = Connection::Leaving;
    connection.since = Milliseconds();
    if (!connection.enet || connection.enet->state != ENET_PEER_STATE_CONNECTED)
        return Drop(connection, DisconnectReason::DisconnectPeerCalled);
    if (!farewell.empty()) SendControl(connection, Farewell, farewell);
    enet_peer_disconnect_later(connection.enet, code);
}

void ReliableNetwork::Worker::Drop(Connection& connection, DisconnectReason reason) {
    if (connection.enet) {
        connection.enet->data = nullptr;
        enet_peer_reset(connection.enet);
    }
    if (connection.stage != Connection::Knocking && connection.stage != Connection::Leaving)
        Report(connection, Arrival::Disconnected, reason, connection.farewell);
    connection.Forget();
}

void ReliableNetwork::Worker::Report(Connection& connection, Arrival::What what, DisconnectReason reason,
                                     std::string_view text) {
    std::lock_guard guard(inbox.lock);
    inbox.box.Add({what, connection.peer, reason, reason == DisconnectReason::RemoteConnectionClose ? 0 : socketError},
                  text);
}

bool ReliableNetwork::Worker::OwnerIsBehind() const {
    constexpr size_t ManyArrivals = 10'000;
    std::lock_guard guard(inbox.lock);
    return inbox.box.items.size() > ManyArrivals;
}

DisconnectReason ReliableNetwork::Worker::ReasonOfSilence(const Connection& connection) const {
    if (socketError == ENETUNREACH) return DisconnectReason::NetworkUnreachable;
    if (socketError == EHOSTUNREACH) return DisconnectReason::HostUnreachable;
    return connection.stage == Connection::Connecting ? DisconnectReason::ConnectionFailed : DisconnectReason::Timeout;
}

DisconnectReason ReliableNetwork::Worker::ReasonOf(const Connection& connection, uint32_t code) const {
    switch (code) {
        case Silence:
            return ReasonOfSilence(connection);
        case Rejected:
            return DisconnectReason::ConnectionRejected;
        case WrongProtocol:
            return DisconnectReason::InvalidProtocol;
        default:
            return DisconnectReason::RemoteConnectionClose;
    }
}

// Datagrams

int ReliableNetwork::Worker::Intercept(ENetHost* host, ENetEvent*) {
    constexpr int Ignore = 1, Handle = 0;
    Worker& self = *current;
    if (self.simulator->Active()) {
        LinkSimulator::Datagram datagram{host->receivedAddress.host,
                                         host->receivedAddress.port,
                                         {reinterpret_cast<char*>(host->receivedData), host->receivedDataLength}};
        if (self.simulator->HoldBack(datagram)) return Ignore;
        std::memcpy(host->packetData[0], datagram.bytes.data(), datagram.bytes.size());
        host->receivedDataLength = datagram.bytes.size();
        host->receivedAddress = {datagram.host, datagram.port};
    }
    const DatagramHeader header({reinterpret_cast<char*>(host->receivedData), host->receivedDataLength});
    // An answer to port 0 would fail and delay the datagrams for others.
    if (host->receivedAddress.port == 0 || !header.whole) return Ignore;
    if (header.slot == ENET_PROTOCOL_MAXIMUM_PEER_ID && !self.proof.LetsIn(*host, header)) return Ignore;
    // A server with several addresses may answer from another one than this host has called. ENet would ignore that.
    // The checksum proves that the answer comes from the server.
    if (self.calls && header.slot < host->peerCount) host->receivedAddress.host = host->peers[header.slot].address.host;
    self.claimedChecksum = header.checksum;
    self.socketError = 0;
    return Handle;
}

std::optional<DatagramSignature::Key> ReliableNetwork::Worker::KeyOfWorld() {
    if (!World::CurrentOrNull() || DatagramKey().empty()) return {};
    return DatagramSignature::KeyOf(DatagramKey());
}

/// Signs a datagram with the world's DatagramKey, in place of a checksum that anybody can compute. The two sides sign
/// differently, so a recorded datagram can't be sent back to its sender.
uint32_t ReliableNetwork::Worker::Sign(const ENetBuffer* buffers, size_t count, bool byCaller) const {
    DatagramSignature signature(*key);
    signature.Add(&byCaller, sizeof byCaller);
    for (size_t i = 0; i < count; ++i) signature.Add(buffers[i].data, buffers[i].dataLength);
    return uint32_t(signature.Finish());
}

uint32_t ReliableNetwork::Worker::Checksum(const ENetBuffer* buffers, size_t count) {
    Worker& self = *current;
    const ENetHost& host = *self.host;
    const bool isOwn = buffers->data != host.receivedData;
    const uint32_t sum = self.key ? self.Sign(buffers, count, self.calls == isOwn) : enet_crc32(buffers, count);
    if (isOwn || sum != self.claimedChecksum) return sum;
    // The checksum is right, so the sender is genuine.
    const DatagramHeader header({reinterpret_cast<char*>(host.receivedData), host.receivedDataLength});
    Connection* sender = nullptr;
    if (header.slot < host.peerCount) sender = static_cast<Connection*>(host.peers[header.slot].data);
    if (sender && !sender->heard.Add(sum)) return ~sum;
    if (!self.TakesFrom(sender, header.commands)) return ~sum;
    if (sender) sender->lastHeard = Milliseconds();
    return sum;
}

bool ReliableNetwork::Worker::TakesFrom(Connection* sender, std::string_view commands) {
    while (commands.size() >= sizeof(ENetProtocolCommandHeader)) {
        ENetProtocol command;
        const size_t size = enet_protocol_command_size(uint8_t(commands[0]));
        if (size == 0 || size > commands.size()) return true;  // ENet stops processing here too
        std::memcpy(&command, commands.data(), size);
        size_t length = 0;
        switch (command.header.command & ENET_PROTOCOL_COMMAND_MASK) {
            case ENET_PROTOCOL_COMMAND_SEND_RELIABLE:
                length = ntohs(command.sendReliable.dataLength);
                break;
            case ENET_PROTOCOL_COMMAND_SEND_UNRELIABLE:
                length = ntohs(command.sendUnreliable.dataLength);
                break;
            case ENET_PROTOCOL_COMMAND_SEND_UNSEQUENCED:
                length = ntohs(command.sendUnsequenced.dataLength);
                break;
            case ENET_PROTOCOL_COMMAND_SEND_FRAGMENT:
            case ENET_PROTOCOL_COMMAND_SEND_UNRELIABLE_FRAGMENT:
                if (!sender || !sender->Fits(command.sendFragment)) return false;
                length = ntohs(command.sendFragment.dataLength);
                break;
        }
        if (length > commands.size() - size) return false;
        commands.remove_prefix(size + length);
    }
    return true;
}

// The owner's side

ReliableNetwork::ReliableNetwork(const ReliableHostOptions& options, std::shared_ptr<Outbox> outbox, Inbox& inbox)
    : worker(std::make_unique<Worker>(options, std::move(outbox), inbox, traffic)) {
    port = worker->Port();
    thread = std::thread([this] { worker->Serve(); });
}

ReliableNetwork::~ReliableNetwork() {
    thread.join();
}

}  // namespace Engine::Detail
