#pragma once

#include <atomic>
#include <functional>
#include <memory>

#include "engine/base/Format.h"
#include "libs/remotelog/DevLog.h"

namespace Dravo {

/// Creates log records for one session and passes them to its senders. Copies and loggers with additional tags share
/// the numbering. Can be used on any thread.
class HLogger {
public:
    using Sender = std::function<void(const DevLog&)>;

    /// Starts a new session.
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
    /// Placeholders such as "{0}" are replaced by the arguments. Without arguments the message isn't changed.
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

/// A log of this run that the game's developers can read on a server. settings/HarroLoggerData.json says where it is
/// sent; without that file nothing is logged. Use this class only on the main thread; the loggers that it returns can
/// be used on any thread.
class HarroLogger {
public:
    static bool HasSenders();
    /// Starts a session if none is running.
    static const std::string& SessionId();
    static HLogger GetLoggerWithTags(const std::string& baseTag, const std::vector<std::string>& extraTags = {});
    /// Ends the session. The next use starts a new one. The end of the game also ends the session.
    static void Dispose();
};

}  // namespace Dravo
