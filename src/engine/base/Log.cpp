#include "engine/base/Log.h"

#include <array>
#include <atomic>
#include <cstdint>
#include <cstdio>
#include <stdexcept>
#include <string>

#include "engine/base/ExceptionHook.h"
#include "engine/base/TypeName.h"

namespace Engine {
namespace {
thread_local LogSink* threadSink = nullptr;
std::array<std::atomic<ExceptionHook>, 4> exceptionHooks;
constexpr const char* LevelNames[] = {"trace", "debug", "info", "warning", "error", "fatal"};

/// Outside text may look like another line, hold what a terminal obeys, or be endless.
std::string ForTerminals(std::string_view message) {
    constexpr size_t Longest = 20'000;
    std::string line;
    uint8_t before = 0;
    for (const char c : message.substr(0, Longest)) {
        const auto byte = uint8_t(c);
        const bool obeyed = (byte < ' ' && c != '\t') || c == '\x7f' || (before == 0xC2 && byte < 0xA0);
        if (c == '\n') {
            line += "\n    ";
        } else {
            line += obeyed ? '?' : c;
        }
        before = byte;
    }
    if (message.size() > Longest) line += "... (" + std::to_string(message.size()) + " bytes)";
    return line;
}

}  // namespace

void Log(LogLevel level, std::string_view message) {
    if (threadSink) return threadSink->Write(level, message);
    std::string line = std::string("[") + LevelNames[int(level)] + "] " + ForTerminals(message) + "\n";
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
    for (const auto& place : exceptionHooks) {
        if (const ExceptionHook hook = place) hook();
    }
}

void AddExceptionHook(ExceptionHook hook) {
    for (auto& place : exceptionHooks) {
        ExceptionHook taken = nullptr;
        if (place.compare_exchange_strong(taken, hook) || taken == hook) return;
    }
    throw std::length_error("There are too many exception hooks");
}

}  // namespace Engine
