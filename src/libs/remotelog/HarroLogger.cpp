#include "libs/remotelog/HarroLogger.h"

#include <execinfo.h>

#include "engine/world/World.h"
#include "libs/remotelog/RemoteSender.h"
#include "libs/settings/ModuleData.h"

namespace Dravo {
namespace {

struct HLoggerConfig {
    bool useConsoleDebugLog = true;
    std::string webServerUrl = "http://localhost:8080";
    void Describe(Engine::Fields& f) { f("UseConsoleDebugLog", useConsoleDebugLog)("WebServerUrl", webServerUrl); }
};

struct HarroLoggerData : ModuleData<HarroLoggerData> {
    std::optional<HLoggerConfig> config;
    void Describe(Engine::Fields& f) { f("Config", config); }
};

/// Returns the current call stack, one function per line, without the functions of this log.
std::string StackTraceHere() {
    constexpr int OfTheLog = 2, Most = 48;
    void* frames[Most];
    const int count = backtrace(frames, Most);
    char** names = backtrace_symbols(frames, count);
    std::string text;
    for (int i = OfTheLog; names && i < count; ++i) text.append(names[i]).append("\n");
    std::free(names);
    return text;
}

int64_t SecondsNow() {
    return Engine::DateTime::SystemNow().ToUnixSeconds();
}

/// The session lasts from the first use until Dispose or the end of the world.
class RemoteLogSession {
public:
    RemoteLogSession() {
        const auto& config = HarroLoggerData::Data().config;
        std::vector<HLogger::Sender> senders;
        isWrittenHere = config && config->useConsoleDebugLog;
        if (isWrittenHere) senders.push_back(ConsoleDebugLogSender::Log);
        if (config && !config->webServerUrl.empty()) {
            server = std::make_shared<RemoteSender>(config->webServerUrl, Engine::World::Current().Options().data);
            senders.push_back([server = server](const DevLog& record) { server->SendLog(record); });
        }
        logger = HLogger(std::move(senders));
        const InitializeSessionLog start{
            .sessionInfo = logger.Session(), .deviceInfo = LoggedDevice::This(), .timestamp = SecondsNow()};
        if (isWrittenHere) ConsoleDebugLogSender::LogInitial(start);
        if (server) server->SendNewSession(start);
    }
    ~RemoteLogSession() {
        const EndSessionLog end{.sessionInfo = logger.Session(), .timeStamp = SecondsNow()};
        if (isWrittenHere) ConsoleDebugLogSender::LogDispose(end);
        if (server) server->SendEndSession(end);
    }
    const HLogger& Logger() const { return logger; }

private:
    HLogger logger;
    bool isWrittenHere = false;
    /// Shared, because loggers may outlive the session.
    std::shared_ptr<RemoteSender> server;
};

struct RemoteLog {
    std::unique_ptr<RemoteLogSession> session;
};
const Engine::WorldLocal<RemoteLog> remoteLog;

const HLogger& MainLogger() {
    if (!remoteLog->session) remoteLog->session = std::make_unique<RemoteLogSession>();
    return remoteLog->session->Logger();
}

}  // namespace

HLogger HLogger::WithTags(const std::vector<std::string>& more) const {
    HLogger logger = *this;
    logger.tags.insert(logger.tags.end(), more.begin(), more.end());
    return logger;
}

void HLogger::Send(LogVerbosity verbosity, std::string message) const {
    const DevLog record{.sessionId = session->info.id,
                        .log = {verbosity, tags, std::move(message), StackTraceHere(), SecondsNow(), ++session->count}};
    for (const Sender& sender : senders) sender(record);
}

bool HarroLogger::HasSenders() {
    return HarroLoggerData::Data().config.has_value();
}
const std::string& HarroLogger::SessionId() {
    return MainLogger().Session().id;
}
HLogger HarroLogger::GetLoggerWithTags(const std::string& baseTag, const std::vector<std::string>& extraTags) {
    return MainLogger().WithTags({baseTag}).WithTags(extraTags);
}
void HarroLogger::Dispose() {
    remoteLog->session.reset();
}

}  // namespace Dravo
