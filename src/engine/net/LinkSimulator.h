#pragma once

#include <chrono>
#include <deque>
#include <map>
#include <string>

#include "engine/base/Random.h"
#include "engine/net/ReliableHost.h"

namespace Engine::Detail {

/// Simulates a bad network: drops, delays and reorders the datagrams that arrive at a UDP port. The port's owner passes
/// each datagram to HoldBack. When a delayed datagram is due, the simulator wakes the owner by sending a token to the
/// port; HoldBack then exchanges the token for the datagram.
class LinkSimulator {
public:
    using Time = std::chrono::steady_clock::time_point;
    struct Datagram {
        uint32_t host = 0;  // in network byte order
        uint16_t port = 0;
        std::string bytes;
    };

    /// `host` is the address on which the owner listens, in network byte order; 0 if it listens on all.
    LinkSimulator(uint32_t host, int port);
    ~LinkSimulator();

    void Set(const LinkConditions& value);
    /// Returns true if HoldBack must be called for each datagram.
    bool Active() const { return active; }

    /// Returns true if the owner must ignore the datagram, because it is dropped or delayed. If it is a token, replaces
    /// it with the delayed datagram and returns false.
    bool HoldBack(Datagram& datagram);
    /// Sends tokens for the datagrams that are due.
    void Release(Time now);
    /// Returns the milliseconds until the next datagram is due, but no more than longest.
    int Wait(Time now, int longest) const;

private:
    Time DueTime(Time now);

    uint32_t ownerHost;
    int ownerPort;
    int socket = -1;
    uint16_t tokenPort = 0;
    LinkConditions conditions;
    bool active = false;
    Random random;
    Time lastInOrder{};
    std::multimap<Time, Datagram> held;
    std::deque<Datagram> due;
};

}  // namespace Engine::Detail
