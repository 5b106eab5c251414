#pragma once

#include <filesystem>
#include <optional>
#include <string>

namespace Engine {

/// Receives links that the player opens while the game is running. The system starts the program again for each link;
/// the new process sends its link to the running game and ends.
class LinkSocket {
public:
    /// Listens at this path. Does nothing if another game already listens there. The folder `games` is the same for all
    /// games of a user: each leaves an entry there, so that SendToNewest finds it.
    LinkSocket(const std::filesystem::path& path, const std::filesystem::path& games);
    ~LinkSocket();
    LinkSocket(const LinkSocket&) = delete;
    LinkSocket& operator=(const LinkSocket&) = delete;

    /// Returns the next link that has arrived, without waiting. Null if there is none.
    std::optional<std::string> Receive();

    /// Returns false if no game of this user listens at this path.
    static bool Send(const std::filesystem::path& path, const std::string& link);
    /// Sends the link to the game that was started last. Returns false if none is running.
    static bool SendToNewest(const std::filesystem::path& games, const std::string& link);

private:
    std::filesystem::path path;
    /// Symbolic link to the socket, in the folder of all games.
    std::filesystem::path entry;
    int socket = -1;
};

}  // namespace Engine
