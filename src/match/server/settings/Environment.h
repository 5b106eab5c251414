#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/net/ReliableHost.h"
#include "libs/logging/Logger.h"

namespace Stratolance::Networking::Core {

/// The match server's settings. Each is read from the environment variable beside it. If the variable is missing or
/// invalid, the default applies.
class Environment {
public:
    /// Returns the current world's settings, which are read on the first call. Programs with several rooms change them
    /// before the rooms start.
    static Environment& Current();

    static std::optional<float> GetFloat(const char* variable);
    static std::optional<int32_t> GetInt(const char* variable);
    static std::optional<int32_t> GetPort(const char* variable);
    /// Accepts only "true" and "false", in upper or lower case.
    static std::optional<bool> GetBool(const char* variable);
    // These accept an enumerator's name or its number
    static std::optional<Engine::ThreadPriority> GetThreadPriority(const char* variable);
    static std::optional<Harrowen::Logging::LogLevel> GetLogLevel(const char* variable);
    /// Returns nothing only if the variable isn't set; its text may be empty.
    static std::optional<std::string> GetString(const char* variable);

    /// Names of the variables that are set but invalid.
    std::vector<std::string> ignored;

    // Times are in seconds.

    /// How long a match waits for missing players.
    float readyTolerance = Read(GetFloat, "READY_TOLERANCE_SECONDS", 5.0f);
    /// Time between the end of a match and the moment when the room takes the next one.
    float delayToSetReady = Read(GetFloat, "DELAY_TO_SET_READY_SECONDS", 30.0f);
    /// How long a match may last; 0 if there is no limit.
    float matchTimeout = Read(GetFloat, "MAX_MATCH_DURATION_SECONDS", 600.0f);
    /// How long an idle room remains after the scheduler has requested its shutdown.
    float delayToTerminate = Read(GetFloat, "DELAY_TO_TERMINATE", 60.0f);

    Engine::ThreadPriority netManagerThreadPriority =
        Read(GetThreadPriority, "NET_MANAGER_THREAD_PRIORITY", Engine::ThreadPriority::Normal);
    int32_t netManagerMaxConnectedPeers = Read(GetInt, "NET_MANAGER_MAX_CONNECTED_PEERS", 6);
    /// If true, players stay connected after a match until their games disconnect.
    bool disableImmediateDisconnectionOnMatchEnd = Read(GetBool, "DISABLE_IMMEDIATE_DISCONNECTION_ON_MATCH_END", false);

    /// If true, the room scheduler receives the room's status, otherwise the matchmaker.
    bool varnelEnabled = Read(GetBool, "VARNEL_ENABLED", true);
    std::string varnelUrl = GetString("VARNEL_URL").value_or("http://localhost:9206");
    std::string matchmakerUrl = GetString("MATCHMAKER_URL").value_or("localhost:9205");

    /// The UDP port for players; 0 lets the system choose.
    int32_t port = Read(GetPort, "PORT", 8080);
    /// The room's id in the cluster and for the matchmaker.
    std::string serverId = GetString("SERVER_ID").value_or("local");
    std::string etcdPrefix = GetString("ETCD_PREFIX").value_or("stratolance/");
    std::string etcdUrl = GetString("ETCD_URL").value_or("http://localhost:2379");
    std::string natsUrl = GetString("NATS_URL").value_or("nats://localhost:4222");
    /// Name of this server's group. It only calls metagame servers of the same group.
    std::string stack = GetString("STACK").value_or("default");

    /// Allows players to use debug commands.
    bool cheatsEnabled = Read(GetBool, "CHEATS_ENABLED", false);

    /// Detects a room that stays in one state for longer than hangingDetectionTime. Idle rooms are exempt.
    bool hangingDetectionEnabled = Read(GetBool, "HANGING_DETECTION_ENABLED", false);
    /// Ends the process if the room hangs.
    bool hangingTerminationEnabled = Read(GetBool, "HANGING_TERMINATION_ENABLED", false);
    float hangingDetectionTime = Read(GetFloat, "HANGING_DETECTION_TIME", 1000.0f);

    /// Ends the process after maxAmountOfMatches matches.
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
