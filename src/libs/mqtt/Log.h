#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>
#include <string_view>

namespace MqttLib {

enum class LogLevel { DEV, DEBUG, INFO, ERROR, CRITICAL };

/// Receives the log of the world's MQTT clients, down to single messages. Useful for debugging the communication with a
/// broker.
class ILog {
public:
    virtual ~ILog() = default;
    virtual void Write(LogLevel level, std::string_view message) = 0;
};

/// Discards everything until a log is installed:
///     Log::Install(std::make_unique<FileLog>("/tmp", "chat", FileLog::Mode::SEPARATE));
class Log {
public:
    static void Install(std::unique_ptr<ILog> log);
    static void Write(LogLevel level, std::string_view message);
};

/// Writes lines such as "12/24/2026 - 10:15:00 - [ERROR]The broker is gone" to the file <name>.log.
class FileLog final : public ILog {
public:
    /// What happens when the file reaches its maximum size. NORMAL: it keeps growing. ROTATE: it is overwritten from
    /// the beginning. SEPARATE: a new file with the time in its name is started.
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
    /// Offset of the next line while the file is being overwritten. -1 to append at the end.
    int64_t position = -1;
};

}  // namespace MqttLib
