#pragma once

#include <cstdint>
#include <optional>
#include <string>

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
    /// "true" and "false" only.
    static std::optional<bool> GetBool(const char* variable);
    // A member's name or its number
    static std::optional<Engine::ThreadPriority> GetThreadPriority(const char* variable);
    static std::optional<Harrowen::Logging::LogLevel> GetLogLevel(const char* variable);
    /// Also when it is empty.
    static std::optional<std::string> GetString(const char* variable);

    // Times are seconds.

    /// How long a match waits for players who are missing.
    float readyTolerance = GetFloat("READY_TOLERANCE_SECONDS").value_or(5.0f);
    /// From the end of a match until the room offers itself again.
    float delayToSetReady = GetFloat("DELAY_TO_SET_READY_SECONDS").value_or(30.0f);
    float matchTimeout = GetFloat("MAX_MATCH_DURATION_SECONDS").value_or(600.0f);
    /// How long an idle room stays after it was asked to go.
    float delayToTerminate = GetFloat("DELAY_TO_TERMINATE").value_or(60.0f);

    Engine::ThreadPriority netManagerThreadPriority =
        GetThreadPriority("NET_MANAGER_THREAD_PRIORITY").value_or(Engine::ThreadPriority::Normal);
    int32_t netManagerMaxConnectedPeers = GetInt("NET_MANAGER_MAX_CONNECTED_PEERS").value_or(6);
    /// Leaves it to the phones to go after a match.
    bool disableImmediateDisconnectionOnMatchEnd =
        GetBool("DISABLE_IMMEDIATE_DISCONNECTION_ON_MATCH_END").value_or(false);

    /// Whether the room scheduler learns how the room is doing; otherwise the matchmaker does.
    bool varnelEnabled = GetBool("VARNEL_ENABLED").value_or(true);
    std::string varnelUrl = GetString("VARNEL_URL").value_or("http://localhost:9206");
    std::string matchmakerUrl = GetString("MATCHMAKER_URL").value_or("localhost:9205");

    /// The room's name in the cluster and for the matchmaker.
    std::string serverId = GetString("SERVER_ID").value_or("local");
    std::string etcdPrefix = GetString("ETCD_PREFIX").value_or("stratolance/");
    std::string etcdUrl = GetString("ETCD_URL").value_or("http://localhost:2379");
    std::string natsUrl = GetString("NATS_URL").value_or("nats://localhost:4222");
    /// Only metagame servers of the same stack are called.
    std::string stack = GetString("STACK").value_or("default");

    /// Lets players use debug commands.
    bool cheatsEnabled = GetBool("CHEATS_ENABLED").value_or(false);

    /// Watches for a room that stays in one state for longer than hangingDetectionTime.
    bool hangingDetectionEnabled = GetBool("HANGING_DETECTION_ENABLED").value_or(false);
    /// Ends the process then.
    bool hangingTerminationEnabled = GetBool("HANGING_TERMINATION_ENABLED").value_or(false);
    float hangingDetectionTime = GetFloat("HANGING_DETECTION_TIME").value_or(1000.0f);

    /// Ends the process after so many matches.
    bool matchesLimitEnabled = GetBool("MAX_MATCHES_LIMIT_ENABLED").value_or(false);
    int32_t maxAmountOfMatches = GetInt("MAX_MATCHES_LIMIT").value_or(10);

    Harrowen::Logging::LogLevel logLevel = GetLogLevel("LOG_LEVEL").value_or(Harrowen::Logging::LogLevel::Information);
};

}  // namespace Stratolance::Networking::Core

namespace Stratolance::Match {
using Networking::Core::Environment;
}
