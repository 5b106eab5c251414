/*
 * Delays datagrams by parking them in a map sorted by due time, then returns them through the
 * owner's own receive path. HoldBack drops, parks or passes each arrival. Release moves due ones
 * to a queue and sends one token for each, which HoldBack later exchanges for the front of that
 * queue. Wait tells the owner how soon Release has work again.
 */
#include "engine/net/LinkSimulator.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

namespace Engine::Detail {
namespace {
constexpr size_t MostHeld = 100'000;

sockaddr_in Address(uint32_t host, int port) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = host;
    address.sin_port = htons(uint16_t(port));
    return address;
}
}  // namespace

// Tokens need a concrete destination, so an owner that listens on all addresses gets them over
// loopback.
LinkSimulator::LinkSimulator(uint32_t host, int port)
    : ownerHost(host ? host : htonl(INADDR_LOOPBACK)), ownerPort(port) {}

LinkSimulator::~LinkSimulator() {
    if (socket >= 0) ::close(socket);
}

void LinkSimulator::Set(const LinkConditions& value) {
    conditions = value;
    random.Seed(value.seed);
    bool wanted = value.loss > 0 || value.delay > 0 || value.jitter > 0 || value.reordering > 0;
    if (wanted && socket < 0) {
        socket = ::socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
        sockaddr_in address = Address(htonl(INADDR_LOOPBACK), 0);
        socklen_t length = sizeof address;
        ::bind(socket, reinterpret_cast<sockaddr*>(&address), length);
        ::getsockname(socket, reinterpret_cast<sockaddr*>(&address), &length);
        tokenPort = ntohs(address.sin_port);
    }
    active = wanted || socket >= 0;  // stays active, because some datagrams may still be delayed
}

// Keeps datagrams in order despite jitter: if one is due at 115 ms and the next would be at 105,
// that one also waits until 115.
LinkSimulator::Time LinkSimulator::DueTime(Time now) {
    auto milliseconds = [](float value) { return std::chrono::microseconds(int64_t(value * 1000)); };
    Time due = now + milliseconds(float(conditions.delay) + random.Range(0.0f, float(conditions.jitter)));
    if (random.Value() < conditions.reordering) {
        // Leaves lastInOrder alone, so that later datagrams can overtake this one.
        return std::max(due, lastInOrder) + milliseconds(float(conditions.jitter) + 10);
    }
    return lastInOrder = std::max(due, lastInOrder);
}

bool LinkSimulator::HoldBack(Datagram& datagram) {
    if (datagram.port == tokenPort && datagram.host == htonl(INADDR_LOOPBACK)) {
        if (due.empty()) return true;
        datagram = std::move(due.front());
        due.pop_front();
        return false;
    }
    // When the map is full, further datagrams are lost as well.
    if (held.size() < MostHeld && random.Value() >= conditions.loss) {
        Time now = std::chrono::steady_clock::now();
        Time dueTime = DueTime(now);
        if (dueTime <= now) return false;
        held.emplace(dueTime, std::move(datagram));
    }
    return true;
}

void LinkSimulator::Release(Time now) {
    while (!held.empty() && held.begin()->first <= now) {
        sockaddr_in address = Address(ownerHost, ownerPort);
        // If the port's buffer is full, the rest is sent later.
        if (::sendto(socket, "", 1, 0, reinterpret_cast<sockaddr*>(&address), sizeof address) < 0) return;
        // Runs only after the token was sent; otherwise the datagram stays first in the map for
        // the next call.
        due.push_back(std::move(held.begin()->second));
        held.erase(held.begin());
    }
}

int LinkSimulator::Wait(Time now, int longest) const {
    if (held.empty()) return longest;
    // Rounding up keeps the owner from waking too early: 0.3 ms gives 1, while an overdue datagram
    // gives 0.
    auto rest = std::chrono::ceil<std::chrono::milliseconds>(held.begin()->first - now).count();
    return int(std::clamp<int64_t>(rest, 0, longest));
}

}  // namespace Engine::Detail
