#include "engine/net/Listen.h"

#include <cerrno>
#include <stdexcept>
#include <system_error>

#include <arpa/inet.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/net/TcpConnection.h"

namespace Engine {

int ListenOnThisMachine(const std::string& address, uint16_t port) {
    if (!IsThisMachine(address)) throw std::invalid_argument(address + " is not this machine alone");
    sockaddr_in place{};
    place.sin_family = AF_INET;
    place.sin_port = htons(port);
    if (::inet_pton(AF_INET, address.c_str(), &place.sin_addr) != 1) place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    const int file = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
    const int yes = 1;
    ::setsockopt(file, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    if (::bind(file, reinterpret_cast<sockaddr*>(&place), sizeof place) != 0 || ::listen(file, 64) != 0) {
        const int error = errno;
        ::close(file);
        throw std::system_error(error, std::generic_category(),
                                "can't listen on " + address + ":" + std::to_string(port));
    }
    return file;
}

uint16_t PortOf(int socket) {
    sockaddr_in place{};
    socklen_t length = sizeof place;
    ::getsockname(socket, reinterpret_cast<sockaddr*>(&place), &length);
    return ntohs(place.sin_port);
}

int AcceptClient(int socket) {
    const int client = ::accept4(socket, nullptr, nullptr, SOCK_CLOEXEC | SOCK_NONBLOCK);
    const int yes = 1;
    if (client >= 0) ::setsockopt(client, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
    return client;
}

}  // namespace Engine
