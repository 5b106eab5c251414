#pragma once

#include <cstdint>
#include <functional>
#include <memory>

#include "engine/base/Time.h"

namespace Engine {

class World;

/// The world's thread for network input and output. Web requests and TCP connections run on it. Protocols that must
/// continue while the main thread is busy can use its timers. Starts when it is first used, and ends with the world;
/// actions that are posted later are ignored.
class NetworkThread {
public:
    /// Returns the network thread of the current world.
    static std::shared_ptr<NetworkThread> Current();

    explicit NetworkThread(World& world);
    ~NetworkThread();

    /// Runs an action on the network thread. May be called from any thread.
    void Post(std::function<void()> action);
    /// Runs an action on the network thread after a delay. It can't be cancelled, so the action must check whether it
    /// is still needed.
    void PostAfter(TimeSpan delay, std::function<void()> action);
    /// Runs an action on the network thread and waits until it is done.
    void Run(const std::function<void()>& action);
    /// Returns true if the caller runs on the network thread.
    bool OnThread() const;
    void End();

    /// Calls the handler when one of the given epoll events occurs on a file descriptor. Replaces an earlier handler
    /// for it. Call this only on the network thread.
    void Watch(int file, uint32_t events, std::function<void(uint32_t)> handler);
    void Unwatch(int file);
    /// Calls the handler each time the thread has processed events, before it waits again. Call this only on the
    /// network thread.
    void AfterWork(std::function<void()> handler);

private:
    struct Parts;
    std::unique_ptr<Parts> parts;
};

}  // namespace Engine
