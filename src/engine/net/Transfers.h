#pragma once

#include <functional>
#include <memory>
#include <string>
#include <unordered_map>

#include "engine/net/NetworkThread.h"
#include "engine/net/Tls.h"

namespace Engine::Detail {

/// The curl transfers of a world, run by its network thread. Handles are curl's easy handles. They end with the world;
/// nothing starts afterwards.
class Transfers : public std::enable_shared_from_this<Transfers> {
public:
    static std::shared_ptr<Transfers> Current();

    Transfers();
    ~Transfers();

    const std::shared_ptr<NetworkThread>& Thread() { return thread; }

    // For the thread itself
    /// Takes the handle over. finished gets curl's result; the handle stays until End.
    void Start(void* easy, std::function<void(int result)> finished);
    void End(void* easy);
    bool Ended() const { return !multi; }
    void EndAll();

private:
    static int OnSocket(void* easy, int socket, int what, void* self, void* known);
    static int OnTimer(void* multi, long milliseconds, void* self);
    void Act(int socket, int events);
    void ReportFinished();

    std::shared_ptr<NetworkThread> thread;
    void* multi = nullptr;
    std::unordered_map<void*, std::function<void(int)>> running;
    uint64_t timer = 0;  // the one that counts; older ones are ignored
};

void ApplyTls(void* easy, const TlsOptions& options);
/// What curl says about a result.
std::string TransferError(int result, const char* details);

}  // namespace Engine::Detail
