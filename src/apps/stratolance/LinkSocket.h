#pragma once

#include <filesystem>
#include <optional>
#include <string>

/// Receives links that the player opens while the game is running. The system starts the program again for each link;
/// the new process sends its link to the running game and ends.
class LinkSocket {
public:
    /// Listens at this path. Does nothing if another game already listens there.
    explicit LinkSocket(const std::filesystem::path& path);
    ~LinkSocket();
    LinkSocket(const LinkSocket&) = delete;
    LinkSocket& operator=(const LinkSocket&) = delete;

    /// Returns the next link that has arrived, without waiting. Null if there is none.
    std::optional<std::string> Receive();

    /// Returns false if no game listens at this path.
    static bool Send(const std::filesystem::path& path, const std::string& link);

private:
    std::filesystem::path path;
    int socket = -1;
};
