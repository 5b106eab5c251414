/*
 * Sends each line to the calling thread's sink if it has one, and otherwise to the log file,
 * standard error or both. A sink gets the message as it came; for the other two it is cleaned and
 * shortened first. The sink pointer belongs to one thread, while the file descriptor, its byte
 * count and the exception hooks are atomics that all threads share. Logging an exception takes the
 * same way and then calls the hooks.
 */
#include "engine/base/Log.h"

#include <array>
#include <atomic>
#include <cstdint>
#include <ctime>
#include <stdexcept>
#include <string>

#include <fcntl.h>
#include <unistd.h>

#include "engine/base/ExceptionHook.h"
#include "engine/base/Files.h"
#include "engine/base/LogFile.h"
#include "engine/base/LogOutput.h"
#include "engine/base/TypeName.h"

namespace Engine {
namespace {
thread_local LogSink* threadSink = nullptr;
std::array<std::atomic<ExceptionHook>, 4> exceptionHooks;
std::atomic<int> logFile = -1;
std::atomic<size_t> logFileBytes;
// Indexed by LogLevel, so the order must match the enum's.
constexpr const char* LevelNames[] = {"trace", "debug", "info", "warning", "error", "fatal"};

/// Makes text from outside sources safe to show: it might imitate another log line, contain control sequences for
/// terminals, or be very long.
std::string ForTerminals(std::string_view message) {
    constexpr size_t Longest = 20'000;
    std::string line;
    uint8_t before = 0;
    for (const char c : message.substr(0, Longest)) {
        const auto byte = uint8_t(c);
        // In UTF-8, 0xC2 with a following byte below 0xA0 encodes the control characters U+0080 to
        // U+009F, which some terminals obey too.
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

/// Writes up to 50 MB, so that an error in every frame can't fill the disk.
void WriteToFile(int file, const std::string& line) {
    constexpr size_t Most = 50'000'000;
    // Each thread gets its own start value, so just one line crosses the limit: 20 bytes after
    // 49,999,990 are replaced by the notice, and later lines see a larger count and return.
    const size_t before = logFileBytes.fetch_add(line.size());
    if (before > Most) return;
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    ::localtime_r(&now, &local);
    char time[16];
    std::strftime(time, sizeof time, "%H:%M:%S ", &local);
    const std::string whole = time + (before + line.size() > Most ? "The log is full.\n" : line);
    [[maybe_unused]] const ssize_t written = ::write(file, whole.data(), whole.size());
}

}  // namespace

bool KeepLogIn(const std::filesystem::path& file) {
    const auto before = file.parent_path() / (file.stem().string() + "-before" + file.extension().string());
    std::error_code none;
    std::filesystem::rename(file, before, none);
    // O_EXCL makes this fail if the rename has left an old file in place.
    const int opened = ::open(file.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_APPEND | O_CLOEXEC, PrivateFile);
    if (opened < 0) return false;
    logFile = opened;  // stays open until the program ends
    return true;
}

void Log(LogLevel level, std::string_view message) {
    if (threadSink) return threadSink->Write(level, message);
    std::string line = std::string("[") + LevelNames[int(level)] + "] " + ForTerminals(message) + "\n";
    const int file = logFile;
    if (file >= 0) WriteToFile(file, line);
    if (file < 0 || level >= LogLevel::Warning) LogOutput::StandardError().Write(line);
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
        // The place is read once, so the hook that was tested is the one that is called.
        if (const ExceptionHook hook = place) hook();
    }
}

void AddExceptionHook(ExceptionHook hook) {
    for (auto& place : exceptionHooks) {
        ExceptionHook taken = nullptr;
        // A failed exchange puts the place's hook into taken, so adding the same hook again
        // returns here without using a second place.
        if (place.compare_exchange_strong(taken, hook) || taken == hook) return;
    }
    throw std::length_error("There are too many exception hooks");
}

}  // namespace Engine
