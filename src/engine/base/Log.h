#pragma once

#include <string_view>

namespace Engine {

enum class LogLevel { Trace, Debug, Info, Warning, Error, Fatal };

/// Receives log lines. Each world can install its own sink on the threads that work for it.
class LogSink {
public:
    virtual ~LogSink() = default;
    /// May be called from any thread.
    virtual void Write(LogLevel level, std::string_view message) = 0;
};

/// Writes a line to the log. The message is never treated as a format string, so it may contain text from outside
/// sources.
void Log(LogLevel level, std::string_view message);
/// Sets where this thread's log lines go and returns the previous sink. Null means the log file, if there is one, and
/// standard error.
LogSink* SetThreadLogSink(LogSink* sink);
LogSink* ThreadLogSink();

/// Logs the exception that is being handled, with what the program was doing, such as "in OnFrame of Radar". Call it
/// only from a catch block.
void LogCurrentException(std::string_view during);

}  // namespace Engine
