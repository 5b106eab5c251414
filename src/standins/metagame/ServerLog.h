#pragma once

#include <memory>
#include <string>
#include <thread>

#include "engine/base/Log.h"
#include "engine/net/Turns.h"
#include "standins/limits/Budget.h"

namespace Stratolance::Local {

/// Limits how many lines each client can cause in the server's log, so that errors don't fill the disk. Create it on
/// the server's main thread; other threads can use it too.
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
