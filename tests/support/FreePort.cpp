#include "support/FreePort.h"

#include <random>
#include <stdexcept>

#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

namespace Support {

uint16_t FreePort() {
    // Above, the system chooses ports itself: for connections, and for servers that ask for any port.
    std::uniform_int_distribution<int> ports(10'000, 32'000);
    std::random_device random;
    for (int attempt = 0; attempt < 100; ++attempt) {
        const auto port = uint16_t(ports(random));
        const int socket = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
        const sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(port), .sin_addr = {htonl(INADDR_LOOPBACK)}};
        const bool isFree = ::bind(socket, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0;
        ::close(socket);
        if (isFree) return port;
    }
    throw std::runtime_error("no free port");
}

}  // namespace Support
