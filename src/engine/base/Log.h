#pragma once

#include <string_view>

namespace Engine {

enum class LogLevel { Trace, Debug, Info, Warning, Error, Fatal };

/// Where the engine's log lines go. A world installs its own on the threads that run for it.
class LogSink {
public:
    virtual ~LogSink() = default;
    /// May be called from any thread.
    virtual void Write(LogLevel level, std::string_view message) = 0;
};

/// Written as it stands: never formatted again, so outside text is safe in it.
void Log(LogLevel level, std::string_view message);
/// The sink of this thread; none means standard error. Returns the one before.
LogSink* SetThreadLogSink(LogSink* sink);
LogSink* ThreadLogSink();

/// For catch blocks: logs the exception in flight with what was being done ("in OnFrame of Radar").
void LogCurrentException(std::string_view during);

}  // namespace Engine
