#include "engine/net/LinkSocket.h"

#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/un.h>
#include <unistd.h>

#include <algorithm>
#include <cstring>
#include <functional>
#include <map>

namespace Engine {
namespace {

/// Null if the path is too long for a socket.
std::optional<sockaddr_un> AddressOf(const std::filesystem::path& path) {
    sockaddr_un address{};
    address.sun_family = AF_UNIX;
    const std::string text = path.string();
    if (text.size() >= sizeof address.sun_path) return std::nullopt;
    std::memcpy(address.sun_path, text.c_str(), text.size());
    return address;
}

int OpenLinkSocket() {
    return socket(AF_UNIX, SOCK_DGRAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
}

}  // namespace

LinkSocket::LinkSocket(const std::filesystem::path& path, const std::filesystem::path& games) : path(path) {
    const auto address = AddressOf(path);
    if (!address || Send(path, "")) return;
    std::error_code ignored;
    std::filesystem::create_directories(path.parent_path(), ignored);
    // Removes the socket of a game that was killed.
    if (std::filesystem::is_socket(std::filesystem::symlink_status(path, ignored))) {
        std::filesystem::remove(path, ignored);
    }
    socket = OpenLinkSocket();
    // Lets no other user of this machine send links.
    const mode_t before = umask(0177);
    if (bind(socket, reinterpret_cast<const sockaddr*>(&*address), sizeof *address) != 0) {
        close(socket);
        socket = -1;
    }
    umask(before);
    if (socket < 0) return;
    const std::filesystem::path target = std::filesystem::absolute(path, ignored);
    // The name depends on the path, so that the entry of a game that was killed is replaced by the next one.
    entry = games / std::to_string(std::filesystem::hash_value(target));
    std::filesystem::create_directories(games, ignored);
    std::filesystem::remove(entry, ignored);
    std::filesystem::create_symlink(target, entry, ignored);
}

LinkSocket::~LinkSocket() {
    if (socket < 0) return;
    close(socket);
    std::error_code ignored;
    std::filesystem::remove(entry, ignored);
    std::filesystem::remove(path, ignored);
}

std::optional<std::string> LinkSocket::Receive() {
    char text[4096];
    while (socket >= 0) {
        const ssize_t length = recv(socket, text, sizeof text, 0);
        if (length < 0) break;
        // An empty message is only a test whether a game is listening.
        if (length > 0) return std::string(text, size_t(length));
    }
    return std::nullopt;
}

bool LinkSocket::Send(const std::filesystem::path& path, const std::string& link) {
    const auto address = AddressOf(path);
    // In a folder that others can write to, such as /tmp, a game of another user may have taken the place.
    struct stat file{};
    if (!address || stat(path.c_str(), &file) != 0 || file.st_uid != geteuid()) return false;
    const int sender = OpenLinkSocket();
    const ssize_t sent = sendto(sender, link.data(), link.size(), MSG_NOSIGNAL,
                                reinterpret_cast<const sockaddr*>(&*address), sizeof *address);
    close(sender);
    return sent == ssize_t(link.size());
}

bool LinkSocket::SendToNewest(const std::filesystem::path& games, const std::string& link) {
    std::error_code ignored;
    std::multimap<std::filesystem::file_time_type, std::filesystem::path, std::greater<>> newestFirst;
    for (const auto& game : std::filesystem::directory_iterator(games, ignored)) {
        newestFirst.emplace(game.last_write_time(ignored), game.path());
    }
    return std::ranges::any_of(newestFirst, [&](const auto& game) { return Send(game.second, link); });
}

}  // namespace Engine
