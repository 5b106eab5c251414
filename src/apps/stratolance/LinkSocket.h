#pragma once

#include <filesystem>
#include <optional>
#include <string>

/// Where the running game hears of links that the player opens elsewhere. The system starts the program again for each;
/// that one hands its link over and ends.
class LinkSocket {
public:
    /// Listens at this path, unless another game does.
    explicit LinkSocket(const std::filesystem::path& path);
    ~LinkSocket();
    LinkSocket(const LinkSocket&) = delete;
    LinkSocket& operator=(const LinkSocket&) = delete;

    /// The next one that has come. Never waits.
    std::optional<std::string> Receive();

    /// False when no game listens there.
    static bool Send(const std::filesystem::path& path, const std::string& link);

private:
    std::filesystem::path path;
    int socket = -1;
};
