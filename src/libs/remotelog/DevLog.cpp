#include "libs/remotelog/DevLog.h"

#include "engine/base/EnumNames.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/device/MachineInfo.h"

namespace Dravo {

void LogEntry::Describe(Engine::Fields& f) {
    f("verbosity", verbosity)("tags", tags)("message", message)("stackTrace", stackTrace)("timestamp", timestamp);
    f("number", number);
}

LoggedDevice LoggedDevice::This() {
    const Engine::MachineInfo& machine = Engine::MachineInfo::Get();
    return {machine.uniqueId, machine.model, machine.hostName, machine.operatingSystem, "Linux"};
}

void LoggedDevice::Describe(Engine::Fields& f) {
    f("uniqueId", uniqueId)("model", model)("name", name)("operatingSystem", operatingSystem);
    f("operatingSystemFamily", operatingSystemFamily);
}

void InitializeSessionLog::Describe(Engine::Fields& f) {
    f("id", id)("sessionInfo", sessionInfo)("deviceInfo", deviceInfo)("timestamp", timestamp)("libVersion", libVersion);
}

void ConsoleDebugLogSender::Log(const DevLog& record) {
    const LogEntry& entry = record.log;
    std::string tags;
    for (const std::string& tag : entry.tags) tags += (tags.empty() ? "" : ", ") + tag;
    const Engine::LogLevel level = entry.verbosity == LogVerbosity::INFO      ? Engine::LogLevel::Info
                                   : entry.verbosity == LogVerbosity::WARNING ? Engine::LogLevel::Warning
                                                                              : Engine::LogLevel::Error;
    Engine::Log(level, Engine::Format("[{0}] Tags: {1} - {2}", Engine::EnumName(entry.verbosity), tags, entry.message));
}
void ConsoleDebugLogSender::LogInitial(const InitializeSessionLog& record) {
    Engine::Log(Engine::LogLevel::Info, "[SESSION-START] SessionId: " + record.sessionInfo.id);
}
void ConsoleDebugLogSender::LogDispose(const EndSessionLog& record) {
    Engine::Log(Engine::LogLevel::Info, "[SESSION-END] SessionId: " + record.sessionInfo.id);
}

}  // namespace Dravo
