#pragma once

#include <functional>
#include <string>

#include "engine/net/NetworkThread.h"
#include "engine/net/Tls.h"

namespace Engine::Detail {

/// The curl transfers of a world, run by its network thread. Handles are curl's easy handles. Everything but Current is
/// for that thread.
class Transfers {
public:
    static Transfers& Current();

    explicit Transfers(World& world);
    ~Transfers();

    NetworkThread& Thread() { return thread; }

    /// Takes the handle over. finished gets curl's result; the handle stays until End.
    void Start(void* easy, std::function<void(int result)> finished);
    void End(void* easy);

private:
    static int OnSocket(void* easy, int socket, int what, void* self, void* known);
    static int OnTimer(void* multi, long milliseconds, void* self);
    void Act(int socket, int events);
    void ReportFinished();

    NetworkThread& thread;
    void* multi = nullptr;
    std::unordered_map<void*, std::function<void(int)>> running;
    uint64_t timer = 0;  // the one that counts; older ones are ignored
    std::shared_ptr<bool> alive = std::make_shared<bool>(true);
};

void ApplyTls(void* easy, const TlsOptions& options);
/// What curl says about a result.
std::string TransferError(int result, const char* details);

}  // namespace Engine::Detail
