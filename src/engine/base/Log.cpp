#include "engine/base/Log.h"

#include <cstdio>
#include <exception>
#include <string>

namespace Engine {
namespace {
thread_local LogSink* threadSink = nullptr;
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
    std::string what = "unknown exception";
    try {
        throw;
    } catch (const std::exception& error) {
        what = error.what();
    } catch (...) {
    }
    Log(LogLevel::Error, what + " (" + std::string(during) + ")");
}

}  // namespace Engine
