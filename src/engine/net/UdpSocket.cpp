/*
 * Exchanges datagrams, measures round trips and looks up host names without blocking the thread.
 * All sockets are non-blocking: Receive and Ping are coroutines that try once, yield, and try
 * again until something arrives or the time is up. Resolve instead completes its task from a
 * callback. Addresses pass through Parse, which takes only numeric ones, so a host name has to go
 * through Resolve first.
 */
#include "engine/net/UdpSocket.h"

#include <cerrno>
#include <cstddef>
#include <cstring>
#include <system_error>

#include <arpa/inet.h>
#include <linux/errqueue.h>
#include <netdb.h>
#include <netinet/icmp6.h>
#include <netinet/in.h>
#include <netinet/ip_icmp.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/net/Resolver.h"

namespace Engine {
namespace {
using SteadyClock = std::chrono::steady_clock;

// Has room for an IPv4 or IPv6 address. The length starts as the full capacity, because the system
// reads it as the space available and then replaces it with the size used.
struct Address {
    sockaddr_storage storage{};
    socklen_t length = sizeof storage;

    sockaddr* Raw() { return reinterpret_cast<sockaddr*>(&storage); }
};

// Reads errno, so call it before anything else can change that.
[[noreturn]] void Fail(const std::string& what) {
    throw std::system_error(errno, std::generic_category(), what);
}

/// Parses an IP address. With family AF_INET6, IPv4 addresses are accepted too.
std::optional<Address> Parse(const std::string& text, int port, int family) {
    addrinfo hints{};
    hints.ai_family = family;
    hints.ai_socktype = SOCK_DGRAM;
    hints.ai_flags = AI_NUMERICHOST | AI_NUMERICSERV | (family == AF_INET6 ? AI_V4MAPPED : 0);
    addrinfo* found = nullptr;
    if (::getaddrinfo(text.c_str(), std::to_string(port).c_str(), &hints, &found) != 0) return std::nullopt;
    Address address;
    std::memcpy(&address.storage, found->ai_addr, found->ai_addrlen);
    address.length = found->ai_addrlen;
    ::freeaddrinfo(found);
    return address;
}

std::chrono::nanoseconds Span(TimeSpan time) {
    // A tick is 100 ns, so 4 s are 40,000,000 ticks or 4,000,000,000 ns.
    return std::chrono::nanoseconds(time.Ticks() * 100);
}

}  // namespace

Task<std::vector<std::string>> Resolve(std::string host) {
    TaskSource<std::vector<std::string>> source;
    Detail::ResolveHost(std::move(host), false, [source](std::vector<std::string> addresses, std::string error) {
        // Only an error text makes the task fail. An empty list without one is a valid result.
        if (error.empty()) {
            source.Complete(std::move(addresses));
        } else {
            source.Fail(error);
        }
    });
    return source.GetTask();
}

// Datagrams

struct UdpSocket::Descriptor {
    // Runs when neither the UdpSocket nor a waiting ReceiveFrom needs the descriptor any more.
    // Closing it earlier would let the system give the same number to another socket while the
    // coroutine still reads from it.
    ~Descriptor() { ::close(number); }
    int number = -1;
    int family = AF_INET6;
    bool closed = false;
};

UdpSocket::UdpSocket(int port) : descriptor(std::make_shared<Descriptor>()) {
    constexpr int Kind = SOCK_DGRAM | SOCK_CLOEXEC | SOCK_NONBLOCK;
    descriptor->number = ::socket(AF_INET6, Kind, 0);
    if (descriptor->number < 0) {  // the system has no IPv6
        descriptor->family = AF_INET;
        descriptor->number = ::socket(AF_INET, Kind, 0);
    } else {
        // Lets the IPv6 socket serve IPv4 as well, so one descriptor is enough for both.
        int no = 0;
        ::setsockopt(descriptor->number, IPPROTO_IPV6, IPV6_V6ONLY, &no, sizeof no);
    }
    auto any = Parse(descriptor->family == AF_INET6 ? "::" : "0.0.0.0", port, descriptor->family);
    if (!any || ::bind(descriptor->number, any->Raw(), any->length) != 0)
        Fail("can't listen on UDP port " + std::to_string(port));
}

UdpSocket::~UdpSocket() {
    // Only sets a mark. A waiting ReceiveFrom sees it on its next turn and returns empty.
    descriptor->closed = true;
}

int UdpSocket::Port() const {
    Address own;
    ::getsockname(descriptor->number, own.Raw(), &own.length);
    // The port has the same offset in an IPv6 address.
    return ntohs(reinterpret_cast<sockaddr_in&>(own.storage).sin_port);
}

void UdpSocket::Send(const std::string& address, int port, std::string_view bytes) {
    auto target = Parse(address, port, descriptor->family);
    // Parse doesn't report its failure in errno, so this gives Fail a fitting code. If sendto
    // fails, it overwrites the value.
    errno = EINVAL;
    if (!target || ::sendto(descriptor->number, bytes.data(), bytes.size(), 0, target->Raw(), target->length) < 0)
        Fail("can't send to " + address);
}

namespace {
bool TryReceive(int socket, UdpSocket::Datagram& datagram) {
    // Larger than any UDP datagram can be, so nothing is cut off.
    char bytes[65536];
    Address from;
    ssize_t length = ::recvfrom(socket, bytes, sizeof bytes, 0, from.Raw(), &from.length);
    // A length of 0 is an empty datagram and counts as received.
    if (length < 0) return false;
    char address[NI_MAXHOST], port[NI_MAXSERV];
    ::getnameinfo(from.Raw(), from.length, address, sizeof address, port, sizeof port, NI_NUMERICHOST | NI_NUMERICSERV);
    datagram = {address, std::atoi(port), {bytes, size_t(length)}};
    if (datagram.address.starts_with("::ffff:")) datagram.address.erase(0, 7);
    return true;
}
}  // namespace

Task<std::optional<UdpSocket::Datagram>> UdpSocket::Receive(TimeSpan timeout) {
    return ReceiveFrom(descriptor, timeout);
}

// Static, with its own share of the descriptor, because the UdpSocket may be destroyed while the
// coroutine waits.
Task<std::optional<UdpSocket::Datagram>> UdpSocket::ReceiveFrom(std::shared_ptr<Descriptor> descriptor,
                                                                TimeSpan timeout) {
    auto end = SteadyClock::now() + Span(timeout);
    std::optional<Datagram> datagram;
    while (!descriptor->closed) {
        if (Datagram next; TryReceive(descriptor->number, next)) {
            datagram = std::move(next);
            break;
        }
        // Checked after the attempt, so even a timeout of zero returns a datagram that is already
        // there.
        if (SteadyClock::now() >= end) break;
        co_await Yield();
    }
    co_return datagram;
}

// Echoes

namespace {

/// A ping whose request has been sent. The system numbers the requests and checks the answers. Some systems don't
/// permit pings. There, a datagram is sent to a port that nobody uses, and the answer is that it was refused.
class Echo {
public:
    Echo(const std::string& address) {
        constexpr int Kind = SOCK_DGRAM | SOCK_CLOEXEC | SOCK_NONBLOCK, UnusedPort = 33434;
        const bool v6 = address.find(':') != std::string::npos;
        const int family = v6 ? AF_INET6 : AF_INET;
        target = Parse(address, UnusedPort, family);
        if (!target) throw std::runtime_error("not an IP address: " + address);
        int yes = 1;
        socket = ::socket(family, Kind, v6 ? int(IPPROTO_ICMPV6) : int(IPPROTO_ICMP));
        if (socket < 0) {
            // The same bytes now go out as an ordinary datagram. The option below makes the system
            // queue the report of its refusal, which Answer reads with MSG_ERRQUEUE.
            isPing = false;
            socket = ::socket(family, Kind, 0);
            if (socket < 0) Fail("can't ping " + address);
            ::setsockopt(socket, v6 ? IPPROTO_IPV6 : IPPROTO_IP, v6 ? IPV6_RECVERR : IP_RECVERR, &yes, sizeof yes);
        }
        ::setsockopt(socket, SOL_SOCKET, SO_TIMESTAMPNS, &yes, sizeof yes);
        // The first byte is the type of the ICMP message; the rest stays zero. As an ordinary
        // datagram, the content doesn't matter.
        const char request[8] = {char(v6 ? int(ICMP6_ECHO_REQUEST) : int(ICMP_ECHO))};
        ::clock_gettime(CLOCK_REALTIME, &sentAt);
        if (::connect(socket, target->Raw(), target->length) != 0 || ::send(socket, request, sizeof request, 0) < 0) {
            // The destructor doesn't run if the constructor throws, so the socket is closed here.
            // That could change errno, which Fail still needs.
            int error = errno;
            ::close(socket);
            errno = error;
            Fail("can't ping " + address);
        }
    }
    ~Echo() { ::close(socket); }
    Echo(const Echo&) = delete;

    /// Returns the round trip time; empty if no answer has arrived yet. Throws if the system reports that there won't
    /// be one.
    std::optional<TimeSpan> Answer() {
        char bytes[64], control[256] = {};
        iovec buffer{bytes, sizeof bytes};
        msghdr message{};
        message.msg_iov = &buffer;
        message.msg_iovlen = 1;
        message.msg_control = control;
        message.msg_controllen = sizeof control;
        if (::recvmsg(socket, &message, isPing ? 0 : MSG_ERRQUEUE) < 0) {
            // Nothing has arrived yet or a signal interrupted the call, so Ping tries again on its
            // next turn. Other errors end the ping.
            if (errno == EAGAIN || errno == EINTR) return std::nullopt;
            Fail("no answer");
        }
        // Use the arrival time that the system recorded, because this frame may run much later.
        timespec arrivedAt;
        ::clock_gettime(CLOCK_REALTIME, &arrivedAt);
        // If no part holds a timestamp, the present time set above remains.
        for (cmsghdr* part = CMSG_FIRSTHDR(&message); part; part = CMSG_NXTHDR(&message, part)) {
            if (part->cmsg_level == SOL_SOCKET && part->cmsg_type == SCM_TIMESTAMPNS)
                std::memcpy(&arrivedAt, CMSG_DATA(part), sizeof arrivedAt);
            const bool isError = (part->cmsg_level == IPPROTO_IP && part->cmsg_type == IP_RECVERR) ||
                                 (part->cmsg_level == IPPROTO_IPV6 && part->cmsg_type == IPV6_RECVERR);
            if (!isError) continue;
            if (!IsRefusal(CMSG_DATA(part))) throw std::runtime_error("no answer");
        }
        // Sent at 10.90 s and arrived at 11.02 s gives 10,000,000 - 8,800,000 = 1,200,000 ticks,
        // which is 120 ms. Both times come from the real-time clock, which may be set back in
        // between, so negative results become 0.
        int64_t ticks =
            (arrivedAt.tv_sec - sentAt.tv_sec) * TimeSpan::TicksPerSecond + (arrivedAt.tv_nsec - sentAt.tv_nsec) / 100;
        return TimeSpan(std::max<int64_t>(ticks, 0));
    }

private:
    /// Returns true if the target has refused the datagram, and false if it was a router or firewall on the way.
    bool IsRefusal(const void* report) const {
        // Matches the system's layout, in which the sender's address directly follows the error.
        // An IPv4 address fills only the start of sender.
        struct {
            sock_extended_err cause;
            sockaddr_in6 sender;
        } error;
        std::memcpy(&error, report, sizeof error);
        const bool v6 = target->storage.ss_family == AF_INET6;
        // Only the IP addresses are compared, without the ports: 4 bytes at offset 4 for IPv4, 16
        // bytes at offset 8 for IPv6.
        const size_t place = v6 ? offsetof(sockaddr_in6, sin6_addr) : offsetof(sockaddr_in, sin_addr);
        const size_t length = v6 ? sizeof(in6_addr) : sizeof(in_addr);
        const auto bytes = [place](const auto& one) { return reinterpret_cast<const char*>(&one) + place; };
        return error.cause.ee_errno == ECONNREFUSED &&
               std::memcmp(bytes(error.sender), bytes(target->storage), length) == 0;
    }

    std::optional<Address> target;
    int socket = -1;
    bool isPing = true;
    timespec sentAt{};
};

}  // namespace

// Failures of Echo end up in the reply's error instead of failing the task. At least one attempt
// is made, however short the timeout.
Task<PingReply> Ping(std::string address, TimeSpan timeout) {
    auto end = SteadyClock::now() + Span(timeout);
    std::string error = "no answer in time";
    try {
        Echo echo(address);
        do {
            if (auto time = echo.Answer()) co_return PingReply{time, {}};
            co_await Yield();
        } while (SteadyClock::now() < end);
    } catch (const std::exception& failure) {
        error = failure.what();
    }
    co_return PingReply{std::nullopt, error};
}

}  // namespace Engine
