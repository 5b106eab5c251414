#pragma once

#include <memory>
#include <string>
#include <thread>

#include "engine/base/Log.h"
#include "engine/net/Turns.h"
#include "standins/limits/Budget.h"

namespace Stratolance::Local {

/// Where a server's lines go: what one client gives cause for, or fails again and again, fills neither the log nor the
/// disk. For the thread that makes it, and for others of its world. It outlasts the rest of the server.
class ServerLog final : public Engine::LogSink {
public:
    explicit ServerLog(const ServerLimits& limits);
    void Write(Engine::LogLevel level, std::string_view message) override;

private:
    Budget budget;
    const std::shared_ptr<Engine::Turns> turns = Engine::Turns::Current();
    const std::thread::id mainThread = std::this_thread::get_id();
};

}  // namespace Stratolance::Local
