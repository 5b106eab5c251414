/*
 * Runs the system's blocking name lookup on a new thread for each call, so the caller goes on at
 * once. The thread owns its arguments, and the callback runs on it once the whole list is ready.
 */
#include "engine/net/Resolver.h"

#include <thread>

#include <arpa/inet.h>
#include <netdb.h>
#include <sys/socket.h>

namespace Engine::Detail {
namespace {

std::vector<std::string> LookUp(const std::string& host, bool onlyIpV4, std::string& error) {
    addrinfo hints{};
    hints.ai_family = onlyIpV4 ? AF_INET : AF_UNSPEC;
    hints.ai_socktype = SOCK_DGRAM;  // otherwise each address is listed once for every socket type
    addrinfo* list = nullptr;
    if (int code = ::getaddrinfo(host.c_str(), nullptr, &hints, &list); code != 0) {
        // A name that doesn't exist or has no address leaves the error empty, so the callback gets
        // two empty results and can tell this from a lookup that failed.
        if (code != EAI_NONAME && code != EAI_NODATA) error = host + ": " + ::gai_strerror(code);
        return {};
    }
    std::vector<std::string> addresses;
    for (addrinfo* one = list; one; one = one->ai_next) {
        char text[NI_MAXHOST];
        if (::getnameinfo(one->ai_addr, one->ai_addrlen, text, sizeof text, nullptr, 0, NI_NUMERICHOST) == 0)
            addresses.emplace_back(text);
    }
    ::freeaddrinfo(list);
    return addresses;
}

}  // namespace

void ResolveHost(std::string host, bool onlyIpV4,
                 std::function<void(std::vector<std::string> addresses, std::string error)> done) {
    std::thread([host = std::move(host), onlyIpV4, done = std::move(done)] {
        std::string error;
        std::vector<std::string> addresses = LookUp(host, onlyIpV4, error);
        done(std::move(addresses), std::move(error));
    }).detach();
}

}  // namespace Engine::Detail
