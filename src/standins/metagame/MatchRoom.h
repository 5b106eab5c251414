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

/// A match server for one match, on a thread and in a world of its own.
class MatchRoom {
public:
    /// Called on the room's thread with what it wants to know of the metagame. The future may hold an exception.
    using Ask = std::function<std::future<std::string>(const std::string& method, const std::string& bytes)>;

    /// Waits so many seconds for players who are missing. The invitations are those of Match::MatchServer.
    MatchRoom(std::filesystem::path content, std::shared_ptr<const ConfigurationSnapshot> configuration, float patience,
              std::map<std::string, std::string> invitations, Ask ask);
    ~MatchRoom();
    MatchRoom(const MatchRoom&) = delete;
    MatchRoom& operator=(const MatchRoom&) = delete;

    /// On which it waits for the players; 0 when it could not open one.
    int Port();
    /// Nobody will come any more. Whoever has come may stay.
    void GiveUp() { givenUp = true; }
    /// He plays elsewhere: a match that others are in goes on without him.
    void SendAway(const std::string& playerId);
    /// The server is about to end: so does the match, as it stands.
    void End() { ending = true; }
    /// The match is over, or nobody came.
    bool Done() const { return done; }

private:
    void Run();
    void Play();
    void Tell(int openedPort);
    std::vector<std::string> TakeLeaving();

    const std::filesystem::path content;
    const std::shared_ptr<const ConfigurationSnapshot> configuration;
    const float patience;
    const std::map<std::string, std::string> invitations;
    const Ask ask;
    std::promise<int> opened;
    std::shared_future<int> port{opened.get_future()};
    bool told = false;  // of the room's thread
    std::mutex lock;
    std::vector<std::string> leaving;
    std::atomic<bool> stop{false}, givenUp{false}, ending{false}, done{false};
    std::thread thread;
};

}  // namespace Stratolance::Local
