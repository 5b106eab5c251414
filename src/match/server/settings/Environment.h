#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/net/ReliableHost.h"
#include "libs/logging/Logger.h"

namespace Stratolance::Networking::Core {

/// The match server's settings. Each comes from the environment variable beside it; one that is missing or makes no
/// sense leaves the default.
class Environment {
public:
    /// The world's, read when they are first asked for. Whoever runs several rooms in one process changes them before
    /// the rooms begin.
    static Environment& Current();

    static std::optional<float> GetFloat(const char* variable);
    static std::optional<int32_t> GetInt(const char* variable);
    static std::optional<int32_t> GetPort(const char* variable);
    /// "true" and "false" only.
    static std::optional<bool> GetBool(const char* variable);
    // A member's name or its number
    static std::optional<Engine::ThreadPriority> GetThreadPriority(const char* variable);
    static std::optional<Harrowen::Logging::LogLevel> GetLogLevel(const char* variable);
    /// Also when it is empty.
    static std::optional<std::string> GetString(const char* variable);

    /// The variables that are set and make no sense.
    std::vector<std::string> ignored;

    // Times are seconds.

    /// How long a match waits for players who are missing.
    float readyTolerance = Read(GetFloat, "READY_TOLERANCE_SECONDS", 5.0f);
    /// From the end of a match until the room offers itself again.
    float delayToSetReady = Read(GetFloat, "DELAY_TO_SET_READY_SECONDS", 30.0f);
    float matchTimeout = Read(GetFloat, "MAX_MATCH_DURATION_SECONDS", 600.0f);
    /// How long an idle room stays after it was asked to go.
    float delayToTerminate = Read(GetFloat, "DELAY_TO_TERMINATE", 60.0f);

    Engine::ThreadPriority netManagerThreadPriority =
        Read(GetThreadPriority, "NET_MANAGER_THREAD_PRIORITY", Engine::ThreadPriority::Normal);
    int32_t netManagerMaxConnectedPeers = Read(GetInt, "NET_MANAGER_MAX_CONNECTED_PEERS", 6);
    /// Leaves it to the players' games to go after a match.
    bool disableImmediateDisconnectionOnMatchEnd = Read(GetBool, "DISABLE_IMMEDIATE_DISCONNECTION_ON_MATCH_END", false);

    /// Whether the room scheduler learns how the room is doing; otherwise the matchmaker does.
    bool varnelEnabled = Read(GetBool, "VARNEL_ENABLED", true);
    std::string varnelUrl = GetString("VARNEL_URL").value_or("http://localhost:9206");
    std::string matchmakerUrl = GetString("MATCHMAKER_URL").value_or("localhost:9205");

    /// The UDP port for players; 0 lets the system choose.
    int32_t port = Read(GetPort, "PORT", 8080);
    /// The room's name in the cluster and for the matchmaker.
    std::string serverId = GetString("SERVER_ID").value_or("local");
    std::string etcdPrefix = GetString("ETCD_PREFIX").value_or("stratolance/");
    std::string etcdUrl = GetString("ETCD_URL").value_or("http://localhost:2379");
    std::string natsUrl = GetString("NATS_URL").value_or("nats://localhost:4222");
    /// Only metagame servers of the same stack are called.
    std::string stack = GetString("STACK").value_or("default");

    /// Lets players use debug commands.
    bool cheatsEnabled = Read(GetBool, "CHEATS_ENABLED", false);

    /// Watches for a room that stays in one state for longer than hangingDetectionTime.
    bool hangingDetectionEnabled = Read(GetBool, "HANGING_DETECTION_ENABLED", false);
    /// Ends the process then.
    bool hangingTerminationEnabled = Read(GetBool, "HANGING_TERMINATION_ENABLED", false);
    float hangingDetectionTime = Read(GetFloat, "HANGING_DETECTION_TIME", 1000.0f);

    /// Ends the process after so many matches.
    bool matchesLimitEnabled = Read(GetBool, "MAX_MATCHES_LIMIT_ENABLED", false);
    int32_t maxAmountOfMatches = Read(GetInt, "MAX_MATCHES_LIMIT", 10);

    Harrowen::Logging::LogLevel logLevel = Read(GetLogLevel, "LOG_LEVEL", Harrowen::Logging::LogLevel::Information);

private:
    template <class T>
    T Read(std::optional<T> (*get)(const char* variable), const char* variable, T standard) {
        const std::optional<T> value = get(variable);
        if (!value && !GetString(variable).value_or("").empty()) ignored.push_back(variable);
        return value.value_or(standard);
    }
};

}  // namespace Stratolance::Networking::Core

namespace Stratolance::Match {
using Networking::Core::Environment;
}
