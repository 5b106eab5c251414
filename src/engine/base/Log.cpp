#include "engine/base/Log.h"

#include <atomic>
#include <cstdio>
#include <string>

#include "engine/base/ExceptionHook.h"
#include "engine/base/TypeName.h"

namespace Engine {
namespace {
thread_local LogSink* threadSink = nullptr;
std::atomic<ExceptionHook> exceptionHook = nullptr;
constexpr const char* LevelNames[] = {"trace", "debug", "info", "warning", "error", "fatal"};
}  // namespace

void Log(LogLevel level, std::string_view message) {
    if (threadSink) return threadSink->Write(level, message);
    std::string line = std::string("[") + LevelNames[int(level)] + "] " + std::string(message) + "\n";
    std::fwrite(line.data(), 1, line.size(), stderr);
}

LogSink* SetThreadLogSink(LogSink* sink) {
    return std::exchange(threadSink, sink);
}
LogSink* ThreadLogSink() {
    return threadSink;
}

void LogCurrentException(std::string_view during) {
    Log(LogLevel::Error, CurrentExceptionText() + " (" + std::string(during) + ")");
    if (const ExceptionHook hook = exceptionHook) hook();
}

void SetExceptionHook(ExceptionHook hook) {
    exceptionHook = hook;
}

}  // namespace Engine
