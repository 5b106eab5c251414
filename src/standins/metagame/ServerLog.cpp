/*
 * Passes log messages on, shortened to 2000 bytes, as long as the budget of the client whose turn
 * it is allows another line.
 */
#include "standins/metagame/ServerLog.h"

#include <chrono>

namespace Stratolance::Local {
namespace {

// A steady clock, so that changes of the system time don't disturb the budget.
int64_t SecondsOfMachine() {
    return std::chrono::duration_cast<std::chrono::seconds>(std::chrono::steady_clock::now().time_since_epoch())
        .count();
}

}  // namespace

ServerLog::ServerLog(const ServerLimits& limits) : budget(limits, &SecondsOfMachine) {}

void ServerLog::Write(Engine::LogLevel level, std::string_view message) {
    constexpr size_t Longest = 2000;
    const bool isNetwork = std::this_thread::get_id() != mainThread;
    // Turns are only asked on the main thread. All other threads share one budget.
    const std::string who = isNetwork ? "the network" : turns->WhoseTurn();
    if (!budget.Allows(&ServerLimits::logLines, who)) return;
    // Engine::Log would otherwise hand the line to this sink again, without end.
    LogSink* const own = Engine::SetThreadLogSink(nullptr);
    Engine::Log(level, message.substr(0, Longest));
    Engine::SetThreadLogSink(own);
}

}  // namespace Stratolance::Local
