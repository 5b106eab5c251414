#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/world/Task.h"

namespace Engine {

/// The addresses of a host in their text form, in the order the system prefers. Fails when there are none.
Task<std::vector<std::string>> Resolve(std::string host);

struct PingReply {
    std::optional<TimeSpan> time;  // there and back; none when no answer came
    std::string error;             // why not; also when the system doesn't permit pings
};
/// Sends one ICMP echo request to an address.
Task<PingReply> Ping(std::string address, TimeSpan timeout = TimeSpan::FromSeconds(4));

/// Single datagrams, for small exchanges on the main thread.
class UdpSocket {
public:
    struct Datagram {
        std::string address;
        int port = 0;
        std::string bytes;
    };

    /// Port 0 lets the system choose. Throws std::system_error when the port can't be had.
    explicit UdpSocket(int port = 0);
    ~UdpSocket();
    UdpSocket(const UdpSocket&) = delete;
    UdpSocket& operator=(const UdpSocket&) = delete;

    int Port() const;
    /// Throws std::system_error when the system refuses.
    void Send(const std::string& address, int port, std::string_view bytes);
    /// The next datagram; none when the time is over or the socket gone.
    Task<std::optional<Datagram>> Receive(TimeSpan timeout);

private:
    struct Descriptor;
    static Task<std::optional<Datagram>> ReceiveFrom(std::shared_ptr<Descriptor> descriptor, TimeSpan timeout);
    std::shared_ptr<Descriptor> descriptor;
};

}  // namespace Engine
