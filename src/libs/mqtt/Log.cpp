/*
 * Hands log messages to the logger installed for the current world and drops them while there is
 * none. FileLog puts the local time and the level before each message, and Append checks the
 * file's size before it writes.
 */
#include "libs/mqtt/Log.h"

#include <fstream>

#include "engine/base/EnumNames.h"
#include "engine/base/Log.h"
#include "engine/world/World.h"

namespace MqttLib {
namespace {

const Engine::WorldLocal<std::unique_ptr<ILog>> installed;

Engine::DateTime LocalNow() {
    const Engine::Clock& clock = Engine::World::Current().Time();
    return clock.UtcNow() + clock.LocalOffset();
}

}  // namespace

void Log::Install(std::unique_ptr<ILog> log) {
    *installed = std::move(log);
}

void Log::Write(LogLevel level, std::string_view message) {
    if (*installed) (*installed)->Write(level, message);
}

FileLog::FileLog(std::filesystem::path folder, std::string name, Mode mode)
    : folder(std::move(folder)),
      name(std::move(name)),
      mode(mode),
      filename(mode == Mode::SEPARATE ? NameWithTime() : this->folder / (this->name + ".log")) {
    Append("#\n# Creating new log\n#\n");
}

std::filesystem::path FileLog::NameWithTime() const {
    return folder / (name + "_" + std::to_string(LocalNow().Ticks()) + ".log");
}

void FileLog::Write(LogLevel level, std::string_view message) {
    if (level < loggingLevel) return;
    const Engine::DateTime now = LocalNow();
    Append(now.ToString("d") + " - " + now.ToString("HH:mm:ss") + " - [" + std::string(Engine::EnumName(level)) + "]" +
           std::string(message) + "\n");
}

void FileLog::Append(std::string_view text) {
    std::error_code none;
    const auto size = std::filesystem::file_size(filename, none);
    // With a maximum of 1024, the file is full from 1048576 bytes on. As the check precedes the
    // write, the last line may go past the limit. A file that doesn't exist yet skips it.
    if (!none && int64_t(size) / 1024 >= maxSize) {
        if (mode == Mode::SEPARATE) filename = NameWithTime();
        if (mode == Mode::ROTATE && (position < 0 || position / 1024 >= maxSize)) position = 0;
    }
    std::fstream file(filename, std::ios::binary | std::ios::in | std::ios::out |
                                    (position < 0 ? std::ios::app : std::ios::openmode()));
    // Opening with in and out but without app keeps the old content, which is then overwritten
    // line by line from position.
    if (position >= 0) file.seekp(position);
    if (!file.write(text.data(), std::streamsize(text.size())).flush()) {
        return Engine::Log(Engine::LogLevel::Warning, "Failed writing to log: " + filename.string());
    }
    if (position >= 0) position += int64_t(text.size());
}

}  // namespace MqttLib
