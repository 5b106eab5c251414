#pragma once

#include <memory>
#include <mutex>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/Log.h"
#include "engine/world/World.h"

namespace Support {

/// Records what a world logs. Each line looks like "error: text".
class LogLines : public Engine::LogSink {
public:
    /// Installs a new recorder in the world. The world owns it.
    static LogLines& Of(Engine::World& world) {
        auto lines = std::make_unique<LogLines>();
        LogLines& installed = *lines;
        world.SetSink(std::move(lines));
        return installed;
    }

    void Write(Engine::LogLevel level, std::string_view message) override {
        static constexpr const char* Names[] = {"trace", "debug", "info", "warning", "error", "fatal"};
        std::lock_guard guard(lock);
        lines.push_back(std::string(Names[int(level)]) + ": " + std::string(message));
    }
    std::vector<std::string> Take() {
        std::lock_guard guard(lock);
        return std::exchange(lines, {});
    }

private:
    std::mutex lock;
    std::vector<std::string> lines;
};

}  // namespace Support
