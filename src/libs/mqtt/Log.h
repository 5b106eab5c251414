#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>
#include <string_view>

namespace MqttLib {

enum class LogLevel { DEV, DEBUG, INFO, ERROR, CRITICAL };

/// What the clients of a world do, message by message, for developers who follow a conversation with a broker.
class ILog {
public:
    virtual ~ILog() = default;
    virtual void Write(LogLevel level, std::string_view message) = 0;
};

/// Writes to the game's log until somebody installs another one:
///     Log::Install(std::make_unique<FileLog>("/tmp", "chat", FileLog::Mode::SEPARATE));
class Log {
public:
    static void Install(std::unique_ptr<ILog> log);
    static void Write(LogLevel level, std::string_view message);
};

/// Lines such as "12/24/2026 - 10:15:00 - [ERROR]The broker is gone", in a file <name>.log.
class FileLog final : public ILog {
public:
    /// What happens once the file has reached its largest size: it grows on, is written over from its beginning, or is
    /// followed by another one with the time in its name.
    enum class Mode { NORMAL, ROTATE, SEPARATE };

    FileLog(std::filesystem::path folder, std::string name, Mode mode = Mode::ROTATE);

    void Write(LogLevel level, std::string_view message) override;
    const std::filesystem::path& Filename() const { return filename; }

    LogLevel loggingLevel = LogLevel::DEV;
    int64_t maxSize = 1024;  // kilobytes

private:
    void Append(std::string_view text);
    std::filesystem::path NameWithTime() const;

    const std::filesystem::path folder;
    const std::string name;
    const Mode mode;
    std::filesystem::path filename;
    /// Where the next line goes when the file is written over; -1 for its end.
    int64_t position = -1;
};

}  // namespace MqttLib
