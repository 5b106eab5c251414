#pragma once

#include <cstdint>
#include <functional>
#include <memory>

#include "engine/base/Time.h"

namespace Engine {

class World;

/// The world's thread for everything that waits for the network: web requests and TCP connections run on it, and
/// protocols that must go on while the main thread is busy can have their timers here. It begins with its first use and
/// ends with the world; what is posted later is dropped.
class NetworkThread {
public:
    static std::shared_ptr<NetworkThread> Current();

    explicit NetworkThread(World& world);
    ~NetworkThread();

    /// Runs an action on the thread; any thread may call it.
    void Post(std::function<void()> action);
    /// The same after some time. It can't be taken back: let the action look whether it is still wanted.
    void PostAfter(TimeSpan delay, std::function<void()> action);
    /// Runs an action on the thread and waits for it.
    void Run(const std::function<void()>& action);
    bool OnThread() const;
    void End();

    /// For the thread itself: calls the handler with the epoll events that have come for a file descriptor.
    void Watch(int file, uint32_t events, std::function<void(uint32_t)> handler);
    void Unwatch(int file);
    /// For the thread itself: calls the handler whenever it has done something, which others may now go on with.
    void AfterWork(std::function<void()> handler);

private:
    struct Parts;
    std::unique_ptr<Parts> parts;
};

}  // namespace Engine
