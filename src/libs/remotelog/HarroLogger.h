#pragma once

#include <atomic>
#include <functional>
#include <memory>

#include "engine/base/Format.h"
#include "libs/remotelog/DevLog.h"

namespace Dravo {

/// Makes records of one session and hands them to its senders. Copies, and loggers with more tags, count together. Any
/// thread may log.
class HLogger {
public:
    using Sender = std::function<void(const DevLog&)>;

    /// Begins a session.
    explicit HLogger(std::vector<Sender> senders = {}) : senders(std::move(senders)) {}

    const SessionInfo& Session() const { return session->info; }
    HLogger WithTags(const std::vector<std::string>& more) const;

    template <class... Args>
    void LogError(std::string_view message, const Args&... arguments) const {
        Log(LogVerbosity::ERROR, message, arguments...);
    }
    template <class... Args>
    void LogException(std::string_view message, const Args&... arguments) const {
        Log(LogVerbosity::EXCEPTION, message, arguments...);
    }
    template <class... Args>
    void LogWarning(std::string_view message, const Args&... arguments) const {
        Log(LogVerbosity::WARNING, message, arguments...);
    }
    template <class... Args>
    void LogInfo(std::string_view message, const Args&... arguments) const {
        Log(LogVerbosity::INFO, message, arguments...);
    }
    /// The message has places for the arguments, "{0}" and so on. Without any it stays as it is.
    template <class... Args>
    void Log(LogVerbosity verbosity, std::string_view message, const Args&... arguments) const {
        if (senders.empty()) return;
        Send(verbosity, sizeof...(Args) == 0 ? std::string(message) : Engine::Format(message, arguments...));
    }

private:
    struct Shared {
        SessionInfo info;
        std::atomic<int> count = 0;
    };
    void Send(LogVerbosity verbosity, std::string message) const;

    std::shared_ptr<Shared> session = std::make_shared<Shared>();
    std::vector<std::string> tags;
    std::vector<Sender> senders;
};

/// The log of this run for the game's developers, kept on a server of theirs. Its senders stand in
/// settings/HarroLoggerData.json; without that file nothing is logged. Main thread only, but for the loggers.
class HarroLogger {
public:
    static bool HasSenders();
    /// The first use begins the session.
    static const std::string& SessionId();
    static HLogger GetLoggerWithTags(const std::string& baseTag, const std::vector<std::string>& extraTags = {});
    /// Ends the session, as the end of the game does. The next use begins another one.
    static void Dispose();
};

}  // namespace Dravo
