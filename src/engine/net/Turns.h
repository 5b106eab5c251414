#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

namespace Engine {

class World;

/// Distributes the time of a server's main thread fairly among its clients. Each frame works through their requests one
/// by one. The client who has used the least time lately comes next; among those who have hardly used any, the one who
/// has waited longest. So no client can delay the others, however many requests or connections they make. There is one
/// object per world.
class Turns : public std::enable_shared_from_this<Turns> {
public:
    static std::shared_ptr<Turns> Current();

    explicit Turns(World& world) : world(world) {}
    Turns(const Turns&) = delete;
    Turns& operator=(const Turns&) = delete;

    /// The requests of one connection. They run in order, and their time is charged to the connection's client.
    class Line;
    /// Creates a queue for a connection. Pass the client's address as who until their account is known. Open and Add
    /// may be called from any thread.
    std::shared_ptr<Line> Open(const std::string& who);
    /// Adds a request to the queue.
    void Add(const std::shared_ptr<Line>& line, std::function<void()> work);

    // Call the following functions only on the main thread.

    /// Call it while a request runs, when the client's account becomes known. This and all later requests of the
    /// connection are then charged to the account instead of the address.
    void CountFor(const std::string& who);
    /// Returns the client whose request is running; empty if none is.
    const std::string& WhoseTurn() const { return whoseTurn; }
    /// Returns true if requests are still waiting because the last frame had no time for them.
    bool IsBusy() const;

private:
    struct Client;

    std::shared_ptr<Client> Find(const std::string& who);
    void Post();
    void Work();
    /// Takes the next request from its queue. Returns null if none is waiting.
    std::shared_ptr<Line> Next(std::function<void()>& work);
    /// Reduces the time charged to each client, so that old requests count less.
    void Forget();

    World& world;
    mutable std::mutex lock;
    std::map<std::string, std::shared_ptr<Client>> clients;
    std::vector<std::shared_ptr<Line>> waiting;  // queues with requests, longest waiting first
    bool posted = false;
    // The rest is used only on the main thread.
    std::shared_ptr<Line> current;
    std::string whoseTurn;
    int64_t lastForgotten = 0;  // time of the last call of Forget, in seconds
};

}  // namespace Engine
