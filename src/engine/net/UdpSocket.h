#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/world/Task.h"

namespace Engine {

/// Looks up the IP addresses of a host name, in the order that the system prefers. Empty if the name has none;
/// fails if the name server can't be asked.
Task<std::vector<std::string>> Resolve(std::string host);

struct PingReply {
    std::optional<TimeSpan> time;  // round trip time; empty if no answer came
    std::string error;             // why no answer came
};
/// Measures the round trip to an IP address, with an ICMP echo request if the system permits that.
Task<PingReply> Ping(std::string address, TimeSpan timeout = TimeSpan::FromSeconds(4));

/// Sends and receives single datagrams. Meant for small exchanges on the main thread.
class UdpSocket {
public:
    struct Datagram {
        std::string address;
        int port = 0;
        std::string bytes;
    };

    /// Opens a port; 0 chooses a free one. Throws std::system_error if the port can't be opened.
    explicit UdpSocket(int port = 0);
    ~UdpSocket();
    UdpSocket(const UdpSocket&) = delete;
    UdpSocket& operator=(const UdpSocket&) = delete;

    int Port() const;
    /// Throws std::system_error if the datagram can't be sent.
    void Send(const std::string& address, int port, std::string_view bytes);
    /// Returns the next datagram. Empty if none arrives before the timeout, or if the socket is destroyed.
    Task<std::optional<Datagram>> Receive(TimeSpan timeout);

private:
    struct Descriptor;
    static Task<std::optional<Datagram>> ReceiveFrom(std::shared_ptr<Descriptor> descriptor, TimeSpan timeout);
    std::shared_ptr<Descriptor> descriptor;
};

}  // namespace Engine
