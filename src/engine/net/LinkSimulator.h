#pragma once

#include <chrono>
#include <deque>
#include <map>
#include <string>

#include "engine/base/Random.h"
#include "engine/net/ReliableHost.h"

namespace Engine::Detail {

/// Loses, delays and reorders the datagrams that arrive at a UDP port. The port's owner shows it each one; those held
/// back return through the port itself, as a token that the owner trades for the datagram.
class LinkSimulator {
public:
    using Time = std::chrono::steady_clock::time_point;
    struct Datagram {
        uint32_t host = 0;  // in network byte order
        uint16_t port = 0;
        std::string bytes;
    };

    explicit LinkSimulator(int port);
    ~LinkSimulator();

    void Set(const LinkConditions& value);
    bool Active() const { return active; }

    /// True when the datagram is to be ignored for now. A token turns into the datagram that it stands for.
    bool HoldBack(Datagram& datagram);
    /// Sends the tokens that are due.
    void Release(Time now);
    /// Milliseconds until the next one is, at most so many.
    int Wait(Time now, int longest) const;

private:
    Time DueTime(Time now);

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
