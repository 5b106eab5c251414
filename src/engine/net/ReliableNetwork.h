#pragma once

#include <mutex>
#include <optional>
#include <thread>
#include <vector>

#include "engine/net/ReliableHost.h"

/// The internals of a ReliableHost: its network thread, and two queues (Outbox and Inbox) through which that thread and
/// the owner's thread exchange all data. The queues keep their memory, so steady traffic allocates none.
namespace Engine::Detail {

/// A list of items, each with some bytes. The bytes of all items are stored one after the other in a single string.
template <class Item>
struct Box {
    std::vector<Item> items;
    std::string bytes;

    void Add(Item item, std::string_view with) {
        item.length = uint32_t(with.size());
        items.push_back(std::move(item));
        bytes += with;
    }
    void Clear() {
        constexpr size_t WorthKeeping = 1 << 20;
        items.clear();
        bytes.clear();
        if (bytes.capacity() > WorthKeeping) std::string().swap(bytes);
    }
};

/// A command from the owner to the network thread.
struct Order {
    enum What : uint8_t { Connect, Resolved, Accept, Reject, Send, Disconnect } what;
    ReliablePeerPtr peer;  // null means every connected peer
    Delivery delivery = Delivery::Unreliable;
    int port = 0;
    uint32_t length = 0;
};
struct Outbox {
    explicit Outbox(size_t longestMessage);
    ~Outbox();
    void Put(Order order, std::string_view bytes = {});
    void Wake();

    const size_t longestMessage;
    const int wake;  // an eventfd that wakes the network thread
    std::mutex lock;
    Box<Order> box;
    std::optional<LinkConditions> conditions;
    enum { Open, Goodbye, Closed } state = Open;
};

/// An event that the network thread reports to the owner.
struct Arrival {
    enum What : uint8_t { Request, Connected, Disconnected, Received } what;
    ReliablePeerPtr peer;
    DisconnectReason reason = DisconnectReason::ConnectionFailed;
    int socketErrorCode = 0;
    uint32_t length = 0;
};
struct Inbox {
    std::mutex lock;
    Box<Arrival> box;
    uint32_t round = 0;  // incremented when the owner empties the box
};

struct Traffic {
    std::atomic<uint64_t> packetsSent{0}, packetsReceived{0}, bytesSent{0}, bytesReceived{0};
    std::atomic<float> packetLoss{0};
};

class ReliableNetwork {
public:
    ReliableNetwork(const ReliableHostOptions& options, std::shared_ptr<Outbox> outbox, Inbox& inbox);
    /// Waits until the thread has ended. Set Outbox::state first: it tells the thread to end, and how.
    ~ReliableNetwork();

    int Port() const { return port; }
    const Traffic& GetTraffic() const { return traffic; }

private:
    class Worker;

    int port = 0;
    Traffic traffic;
    std::unique_ptr<Worker> worker;
    std::thread thread;
};

}  // namespace Engine::Detail
