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

/// What clients ask of a server's main thread, one thing at a time. Next comes whoever has made it work least lately,
/// and of those for whom it has hardly worked whoever has waited longest. So nobody makes the others wait, however much
/// he asks and over however many connections. There is one for each world; it works in the world's frames.
class Turns : public std::enable_shared_from_this<Turns> {
public:
    static std::shared_ptr<Turns> Current();

    explicit Turns(World& world) : world(world) {}
    Turns(const Turns&) = delete;
    Turns& operator=(const Turns&) = delete;

    /// What one connection asks, done in its order and on its own account.
    class Line;
    /// Any thread may open lines and add to them. Who: an address, as long as nothing better is known.
    std::shared_ptr<Line> Open(const std::string& who);
    void Add(const std::shared_ptr<Line>& line, std::function<void()> work);

    // On the main thread

    /// Whoever is served right now has shown who he is: this, and what else comes from there, is on his account.
    void CountFor(const std::string& who);
    /// On whose account the thread works now; empty when it works for nobody.
    const std::string& WhoseTurn() const { return whoseTurn; }
    /// More is waiting than a frame had time for.
    bool IsBusy() const;

private:
    struct Client;

    std::shared_ptr<Client> Find(const std::string& who);
    void Post();
    void Work();
    /// None when nothing waits.
    std::shared_ptr<Line> Next(std::function<void()>& work);
    void Forget();

    World& world;
    mutable std::mutex lock;
    std::map<std::string, std::shared_ptr<Client>> clients;
    std::vector<std::shared_ptr<Line>> waiting;  // with something to do; the longest first
    bool posted = false;
    // Of the main thread
    std::shared_ptr<Line> current;
    std::string whoseTurn;
    int64_t lastForgotten = 0;  // seconds
};

}  // namespace Engine
