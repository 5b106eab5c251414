/*
 * Runs a real server and client over loopback UDP with a relay between them that can change, drop,
 * record, repeat or invent datagrams. The client knows only the relay's port, so nothing passes
 * between the two until Step relays what is waiting and then polls both hosts. Tests steer the
 * traffic through the callback they give to Step or push datagrams of their own through Send.
 * Several loops have no deadline, so a failure there shows as a hang.
 */
#include <cstring>
#include <fstream>
#include <thread>

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/base/Random.h"
#include "engine/net/DatagramKey.h"
#include "engine/net/ReliableHost.h"
#include "engine/world/World.h"

using namespace Engine;

namespace {

/// A man in the middle between one client and a server. It can change datagrams and corrects their checksum, so that
/// the change passes the first check. It knows no more of the protocol than that takes.
class Meddler {
public:
    // The client talks to toClient, and the server sees toServer as its client.
    explicit Meddler(int serverPort) : toClient(Open()), toServer(Open()) {
        server.sin_family = AF_INET;
        server.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        server.sin_port = htons(uint16_t(serverPort));
    }
    ~Meddler() {
        ::close(toClient);
        ::close(toServer);
    }
    int Port() const {
        sockaddr_in own{};
        socklen_t length = sizeof own;
        ::getsockname(toClient, reinterpret_cast<sockaddr*>(&own), &length);
        return ntohs(own.sin_port);
    }

    /// Forwards waiting datagrams. The callback may change a datagram, or empty it to drop it.
    template <class Change>
    void Relay(Change change) {
        std::string datagram(4096, '\0');
        sockaddr_in from{};
        socklen_t length = sizeof from;
        for (int source : {toClient, toServer}) {
            ssize_t count;
            while ((count = ::recvfrom(source, datagram.data(), datagram.size(), MSG_DONTWAIT,
                                       reinterpret_cast<sockaddr*>(&from), &length)) >= 0) {
                std::string changed = datagram.substr(0, size_t(count));
                if (source == toClient) {
                    // Answers go to whoever wrote last. The connection bytes are taken before the
                    // callback runs, so a change can't spoil them.
                    client = from;
                    if (IsConnect(changed)) connection = changed.substr(48, 4);
                }
                change(changed);
                Send(source == toClient, changed);
            }
        }
    }
    // The datagram is a copy, so mending it leaves a recorded original as it was.
    void Send(bool up, std::string datagram) {
        if (datagram.empty()) return;
        if (knowsChecksum) MendChecksum(datagram);
        sockaddr_in& target = up ? server : client;
        ::sendto(up ? toServer : toClient, datagram.data(), datagram.size(), 0, reinterpret_cast<sockaddr*>(&target),
                 sizeof target);
    }

    // If false, datagrams go out byte for byte, which signed ones need.
    bool knowsChecksum = true;

private:
    static int Open() {
        int file = ::socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
        sockaddr_in any{};
        any.sin_family = AF_INET;
        any.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        ::bind(file, reinterpret_cast<sockaddr*>(&any), sizeof any);
        return file;
    }
    // True if the low 12 bits of the first two bytes are all set: 8F FF passes, 80 00 doesn't.
    // Both callers check the length first, since this reads two bytes.
    static bool Unnumbered(const std::string& datagram) {
        return (datagram[0] & 0x0F) == 0x0F && uint8_t(datagram[1]) == 0xFF;
    }
    static bool IsConnect(const std::string& datagram) { return datagram.size() >= 56 && Unnumbered(datagram); }
    // Writes a new CRC-32 at offset 4 if the top bit of the first byte is set, else at offset 2.
    // While the sum is made, that place must hold the connection bytes, or zeros for an unnumbered
    // datagram or if no connect has passed yet.
    void MendChecksum(std::string& datagram) const {
        size_t place = datagram[0] & 0x80 ? 4 : 2;
        if (datagram.size() < place + 4) return;
        datagram.replace(place, 4, Unnumbered(datagram) || connection.empty() ? std::string(4, '\0') : connection);
        uint32_t crc = ~0u;
        for (unsigned char byte : datagram) {
            crc ^= byte;
            for (int bit = 0; bit < 8; ++bit) crc = crc >> 1 ^ (crc & 1 ? 0xEDB88320u : 0);
        }
        crc = htonl(~crc);
        std::memcpy(datagram.data() + place, &crc, 4);
    }

    int toClient, toServer;
    sockaddr_in server{}, client{};
    std::string connection;
};

// Writes each value in the given number of bytes, high byte first: {4, 1400} gives 00 00 05 78.
// Sizes over 4 would shift too far.
std::string BigEndian(std::initializer_list<std::pair<int, uint32_t>> fields) {
    std::string bytes;
    for (auto [size, value] : fields) {
        while (size-- > 0) bytes += char(value >> size * 8);
    }
    return bytes;
}

struct Hosts {
    explicit Hosts(int disconnectTimeout = 5000) : disconnectTimeout(disconnectTimeout) {
        accepting = listener.OnConnectionRequest.Subscribe([](ConnectionRequest& request) { request.Accept(); });
        counting = listener.OnReceived.Subscribe([this](const ReliablePeerPtr&, std::string_view) { ++received; });
    }
    template <class Change>
    void Step(Change change) {
        meddler.Relay(change);
        server.Poll();
        client.Poll();
        std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
    void Connect() {
        while (!client.Connect("127.0.0.1", meddler.Port(), "key")->Connected()) Step([](std::string&) {});
    }

    /// Sends the server one fragment of a message, as the client's first message on the ordered channel.
    void SendPiece(uint32_t count, uint32_t number, uint32_t total, uint32_t offset, size_t length) {
        // The four zero bytes are the checksum's place, which Send fills in. Pieces 0 and 1 get
        // the sequence numbers 1 and 2, while the message's own number stays 1.
        meddler.Send(true, BigEndian({{2, 0},
                                      {4, 0},
                                      {1, 0x88},
                                      {1, 1},
                                      {2, number + 1},
                                      {2, 1},
                                      {2, uint32_t(length)},
                                      {4, count},
                                      {4, number},
                                      {4, total},
                                      {4, offset}}) +
                               std::string(length, 'x'));
        // A hundred rounds take at least 20 ms, so a test that expects no message gives the server
        // time to deliver a wrong one.
        for (int i = 0; i < 100; ++i) Step([](std::string&) {});
    }

    // The order of the members matters: both hosts read disconnectTimeout and are given a
    // listener, and the meddler asks the server for its port. Destruction runs backwards, so the
    // hosts end before their listeners.
    int disconnectTimeout;
    ReliableListener listener, clientListener;
    Subscription accepting, counting;
    int received = 0;
    ReliableHost server{listener, {.disconnectTimeout = disconnectTimeout, .pingInterval = 50}};
    ReliableHost client{clientListener, {.disconnectTimeout = disconnectTimeout, .reconnectDelay = 20}};
    Meddler meddler{server.Port()};
};

// The second number of statm is the resident size in pages: 25,600 pages of 4096 bytes make 100.
long ResidentMegabytes() {
    long total = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> total >> resident;
    return resident * ::sysconf(_SC_PAGESIZE) >> 20;
}

TEST(HostileDatagrams, ChangedDatagramsDoNoHarm) {
    Hosts hosts(300);
    Random random(11);
    auto change = [&](std::string& datagram) {
        // Only 0 to 4 have a case, so most datagrams pass whole and connections still come about.
        switch (random.Range(0, 40)) {
            case 0:
                datagram.resize(size_t(random.Range(0, int(datagram.size()))));
                break;
            case 1:
                datagram += std::string(size_t(random.Range(1, 5000)), char(random.Next()));
                break;
            case 2:
            case 3:
            case 4:
                for (int i = random.Range(1, 4); i > 0; --i)
                    datagram[size_t(random.Range(0, int(datagram.size())))] = char(random.Next());
                break;
        }
    };
    auto end = std::chrono::steady_clock::now() + std::chrono::seconds(2);
    int sent = 0;
    while (std::chrono::steady_clock::now() < end) {
        auto peer = hosts.client.Connect("127.0.0.1", hosts.meddler.Port(), "key");
        peer->Send(std::string(size_t(random.Range(0, 3000)), 'x'), Delivery(++sent % 4));
        hosts.server.Send(std::string(size_t(random.Range(0, 3000)), 'y'), Delivery(sent % 4));
        hosts.Step(change);
    }
    EXPECT_GT(hosts.received, 20);

    hosts.received = 0;
    // A new host calls the server directly. Its messages may get lost, so each round sends another
    // one.
    ReliableListener listener;
    ReliableHost honest(listener);
    while (hosts.received == 0) {
        honest.Poll();
        hosts.server.Poll();
        honest.Connect("127.0.0.1", hosts.server.Port())->Send("still there?", Delivery::Unreliable);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
}

/// An attacker records a signed connection and sends all its datagrams again, to both sides.
TEST(HostileDatagrams, RepeatedDatagramsAreIgnored) {
    World world;
    // Hosts take the key when they are made, so it has to be set before.
    DatagramKey() = "of this match";
    Hosts hosts(300);
    // A mended checksum would overwrite bytes of a signed datagram, so all must pass as they are.
    hosts.meddler.knowsChecksum = false;
    hosts.Connect();
    std::vector<std::string> toClient, heard;
    const auto listening = hosts.clientListener.OnReceived.Subscribe(
        [&](const ReliablePeerPtr&, std::string_view bytes) { toClient.emplace_back(bytes); });
    const auto peer = hosts.client.Connect("127.0.0.1", hosts.meddler.Port(), "key");
    Random random(5);
    // Relays and records a round of traffic, then sends one random datagram from the record to the
    // server and another to the client, whichever side they came from.
    const auto step = [&] {
        hosts.Step([&](std::string& datagram) { heard.push_back(datagram); });
        if (heard.empty()) return;
        for (bool up : {true, false}) hosts.meddler.Send(up, heard[size_t(random.Range(0, int(heard.size())))]);
    };
    constexpr int Messages = 200;
    for (int i = 0; i < Messages; ++i) {
        peer->Send("from the client", Delivery(i % 4));
        step();
    }
    // All recorded datagrams so far came from the client, so the server's sequence numbers are still unused. Client
    // datagrams that are sent back to the client must not use them up.
    for (int i = 0; i < Messages; ++i) {
        hosts.server.Send("from the server", Delivery(i % 4));
        step();
    }
    for (int i = 0; i < 2000 && int(toClient.size()) < Messages; ++i) step();
    // An accepted repeat would give more than 200, and a repeat that used up a sequence number
    // fewer.
    EXPECT_EQ(hosts.received, Messages);
    EXPECT_EQ(toClient, std::vector<std::string>(Messages, "from the server"));

    // The server falls silent without a goodbye, while step goes on repeating its old datagrams.
    // These must not count as signs of life, so the client still times out after 300 ms.
    hosts.server.Stop(false);
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(5);
    while (peer->Connected() && std::chrono::steady_clock::now() < end) step();
    EXPECT_FALSE(peer->Connected()) << "the client gives up a server that is gone";
}

TEST(HostileDatagrams, CannotMakeAHostAllocateMuchMemory) {
    Hosts hosts;
    hosts.Connect();
    long before = ResidentMegabytes(), most = before;
    // Sends up to 300 datagrams of 32 commands, numbered from 2 to 9601, and stops early if the
    // server drops the peer. The peak is kept, as memory could be freed again.
    auto flood = [&](auto command) {
        for (uint32_t number = 2; number < 9600 && hosts.server.ConnectedPeers() > 0;) {
            std::string datagram = BigEndian({{2, 0}, {4, 0}});  // Addresses the server's first peer.
            for (int i = 0; i < 32; ++i) datagram += command(number++);
            hosts.meddler.Send(true, datagram);
            hosts.Step([](std::string&) {});
            most = std::max(most, ResidentMegabytes());
        }
    };
    // Sends messages of 100 bytes that claim to have a million fragments.
    flood([](uint32_t number) {
        return BigEndian({{1, 12}, {1, 2}, {2, 0}, {2, number}, {2, 1}, {4, 1 << 20}, {4, 0}, {4, 100}, {4, 0}}) + "x";
    });
    // Just one bit for each claimed fragment would take 128 KB a message, or 1200 MB for 9600
    // messages.
    EXPECT_LT(most - before, 60);
    EXPECT_EQ(hosts.server.ConnectedPeers(), 1);
    // Sends empty messages that have to wait for earlier ones, which never come.
    flood([](uint32_t number) { return BigEndian({{1, 7}, {1, 2}, {2, 9}, {2, number}, {2, 0}}); });
    EXPECT_EQ(hosts.server.ConnectedPeers(), 0);
}

TEST(HostileDatagrams, GapsInMessagesNeverExposeOldMemory) {
    Hosts hosts;
    hosts.Connect();
    // The first message claims one fragment and 455 bytes but brings 5. The second has both its
    // fragments, yet bytes 800 to 999 are in neither, so it must not count as complete.
    hosts.SendPiece(1, 0, 455, 0, 5);
    hosts.SendPiece(2, 0, 1600, 0, 800);
    hosts.SendPiece(2, 1, 1600, 1000, 600);
    EXPECT_EQ(hosts.received, 0);
    // The same fragment in the right place, 800 + 800 = 1600, completes the message, so the wrong
    // one mustn't have taken its number.
    hosts.SendPiece(2, 1, 1600, 800, 800);
    EXPECT_EQ(hosts.received, 1);
}

/// Some networks carry only short datagrams, and don't tell the sender.
TEST(ReliableHost, SendsLongMessagesInShortDatagrams) {
    Hosts hosts;
    size_t longest = 0;
    const auto change = [&](std::string& datagram) {
        longest = std::max(longest, datagram.size());
        // Older games ask the server for datagrams of 1400 bytes.
        const bool isConnect = datagram.size() >= 56 && uint8_t(datagram[1]) == 0xFF;
        if (isConnect) datagram.replace(16, 4, BigEndian({{4, 1400}}));
    };
    int answers = 0;
    const auto listening =
        hosts.clientListener.OnReceived.Subscribe([&](const ReliablePeerPtr&, std::string_view) { ++answers; });
    const ReliablePeerPtr peer = hosts.client.Connect("127.0.0.1", hosts.meddler.Port(), "key");
    while (!peer->Connected()) hosts.Step(change);
    peer->Send(std::string(5000, 'x'), Delivery::ReliableOrdered);
    hosts.server.Send(std::string(5000, 'y'), Delivery::ReliableOrdered);
    while (hosts.received == 0 || answers == 0) hosts.Step(change);
    EXPECT_GT(longest, 1000u);
    EXPECT_LE(longest, 1200u);
}

TEST(HostileDatagrams, UnansweredConnectionRequestsDoNotBlockOthers) {
    ReliableListener listener, clientListener;
    auto accepting = listener.OnConnectionRequest.Subscribe([](ConnectionRequest& request) { request.Accept(); });
    ReliableHost server(listener, {.maxPeers = 32});
    // A thousand attempts, 20 ms or more apart, last for the 20 seconds that the test allows.
    ReliableHost client(clientListener, {.reconnectDelay = 20, .maxConnectAttempts = 1000});
    Meddler meddler(server.Port());
    // Swapping the client's first datagram out leaves an empty one, which Send drops, so it is
    // kept here and not forwarded.
    std::string request;
    client.Connect("127.0.0.1", meddler.Port());
    while (request.empty()) meddler.Relay([&](std::string& datagram) { request.swap(datagram); });
    // Each meddler has its own port, so the server sees 100 clients for its 32 places, and none of
    // them answers. They are held by pointer, as a copied Meddler would close descriptors still in
    // use.
    std::vector<std::unique_ptr<Meddler>> others;
    for (int i = 0; i < 100; ++i) {
        others.push_back(std::make_unique<Meddler>(server.Port()));
        others.back()->Send(true, request);
    }

    auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    ReliablePeerPtr honest = client.Connect("localhost", server.Port());
    while (!honest->Connected() && std::chrono::steady_clock::now() < end) {
        server.Poll();
        client.Poll();
    }
    EXPECT_TRUE(honest->Connected());
}

}  // namespace
