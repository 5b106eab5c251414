#pragma once

#include <functional>
#include <memory>
#include <string>
#include <unordered_map>

#include "engine/net/NetworkThread.h"
#include "engine/net/Tls.h"

namespace Engine::Detail {

/// The curl transfers of a world, which its network thread runs. The parameters named easy are curl's easy handles. All
/// transfers end with the world, and no new ones start afterwards.
class Transfers : public std::enable_shared_from_this<Transfers> {
public:
    static std::shared_ptr<Transfers> Current();

    Transfers();
    ~Transfers();

    const std::shared_ptr<NetworkThread>& Thread() { return thread; }

    // Call the following functions only on the network thread.
    /// Starts a transfer and takes ownership of the handle. Calls finished with curl's result code at the end of the
    /// transfer. The handle stays valid until End.
    void Start(void* easy, std::function<void(int result)> finished);
    /// Aborts the transfer if it is running, and frees the handle.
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
    uint64_t timer = 0;  // number of the current timer; older timers are ignored when they fire
};

void ApplyTls(void* easy, const TlsOptions& options);
/// Sends requests to this machine's own addresses directly, even if the environment names a proxy: on another machine,
/// the proxy can't reach them. Other requests use it as usual.
void BypassProxyOnThisMachine(void* easy);
/// Returns a readable message for curl's result code. Prefers the details from curl's error buffer.
std::string TransferError(int result, const char* details);

}  // namespace Engine::Detail
