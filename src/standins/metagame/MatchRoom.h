#pragma once

#include <atomic>
#include <filesystem>
#include <functional>
#include <future>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

namespace Stratolance {
struct ConfigurationSnapshot;
}

namespace Stratolance::Local {

/// Runs a match server for a single match, on its own thread and with its own Engine::World.
class MatchRoom {
public:
    /// Sends a request to the metagame server. Called on the room's thread. The future may hold an exception.
    using Ask = std::function<std::future<std::string>(const std::string& method, const std::string& bytes)>;

    struct Options {
        std::filesystem::path content;
        std::shared_ptr<const ConfigurationSnapshot> configuration;
        /// Number of seconds for which the match waits for missing players.
        float patience = 30;
        /// Number of seconds after which a match that hasn't ended is broken off. Loading it counts, too.
        float timeout = 600;
        /// The secret with which each player joins, by player id. See Match::MatchServer.
        std::map<std::string, std::string> invitations;
        /// This machine's address on which the match listens; empty for all. See Engine::ReliableHostOptions.
        std::string address = {};
        /// UDP port for the players; 0 chooses a free one.
        int port = 0;
    };

    MatchRoom(Options options, Ask ask);
    ~MatchRoom();
    MatchRoom(const MatchRoom&) = delete;
    MatchRoom& operator=(const MatchRoom&) = delete;

    /// Returns the UDP port for the players, or 0 if the room failed to start. Blocks until that is known.
    int Port();
    /// Call it when no more players will come. Ends the room if nobody has joined; otherwise the match goes on.
    void GiveUp() { givenUp = true; }
    /// Removes a player who plays elsewhere now. The match goes on for the others.
    void SendAway(const std::string& playerId);
    /// Ends the match with its current score, because the server shuts down.
    void End() { ending = true; }
    /// True if the match is over, or if nobody joined.
    bool Done() const { return done; }

private:
    void Run();
    void Play();
    void ReportPort(int openedPort);
    std::vector<std::string> TakeLeaving();

    const Options options;
    const Ask ask;
    std::promise<int> opened;
    std::shared_future<int> port{opened.get_future()};
    bool isPortReported = false;  // only for the room's thread
    std::mutex lock;
    std::vector<std::string> leaving;
    std::atomic<bool> stop{false}, givenUp{false}, ending{false}, done{false};
    std::thread thread;
};

}  // namespace Stratolance::Local
