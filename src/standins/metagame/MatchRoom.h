#pragma once

#include <atomic>
#include <filesystem>
#include <functional>
#include <future>
#include <string>
#include <thread>

namespace Stratolance::Local {

/// A match server for one match, on a thread and in a world of its own.
class MatchRoom {
public:
    /// Called on the room's thread with what it wants to know of the metagame. The future may hold an exception.
    using Ask = std::function<std::future<std::string>(const std::string& method, const std::string& bytes)>;

    MatchRoom(std::filesystem::path content, Ask ask);
    ~MatchRoom();
    MatchRoom(const MatchRoom&) = delete;
    MatchRoom& operator=(const MatchRoom&) = delete;

    /// On which it waits for the players; 0 when it could not open one.
    int Port();
    /// The match is over, or nobody came.
    bool Done() const { return done; }

private:
    void Run(const std::filesystem::path& content);

    Ask ask;
    std::promise<int> opened;
    std::shared_future<int> port{opened.get_future()};
    std::atomic<bool> stop{false}, done{false};
    std::thread thread;
};

}  // namespace Stratolance::Local
