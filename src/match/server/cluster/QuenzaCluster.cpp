/*
 * Keeps this server in the cluster by combining two parts: the message bus, which carries calls,
 * and service discovery, which tracks members. Initialize connects the bus first and then joins,
 * so the server can be called as soon as others see it. Later, Poll drives the bus and replaces it
 * once it has closed for good. Terminate can come while any of these tasks waits, so they hold
 * their own reference to the membership and ask it whether it has ended.
 */
#include "match/server/cluster/QuenzaCluster.h"

#include <fstream>

#include "engine/base/Format.h"
#include "engine/world/World.h"
#include "libs/logging/Logger.h"
#include "match/server/cluster/MessageBus.h"
#include "match/server/cluster/ServiceDiscovery.h"

namespace NQuenza {
namespace {

/// A match's description contains the game's whole configuration: about 120 KB, and it may grow.
constexpr int64_t NeededPayload = 1 << 20;

// Serving and calling both build the subject here, so they must agree: type "match" and id "m7"
// give "servers.match.m7".
std::string SubjectOf(const std::string& type, const std::string& id) {
    return "servers." + type + "." + Engine::EscapeUrl(id);
}

ClusterLog MakeLog(NativeLogLevel least, const std::string& fileName) {
    // Shared, because copies of the returned function must write to the same open file.
    std::shared_ptr<std::ofstream> file;
    if (!fileName.empty()) file = std::make_shared<std::ofstream>(fileName, std::ios::app);
    return [least, file](NativeLogLevel level, const std::string& text) {
        if (level < least) return;
        if (file) {
            *file << Engine::EnumName(level) << ": " << text << std::endl;
        } else {
            // Both enumerations have the same levels in the same order, but LogLevel has one more before Debug.
            auto same = Harrowen::Logging::LogLevel(int(level) + int(Harrowen::Logging::LogLevel::Debug));
            Stratolance::Logger::GetLogger()->Log(same, nullptr, "<QuenzaCluster> " + text, {});
        }
    };
}

}  // namespace

QuenzaCluster::QuenzaCluster() = default;

QuenzaCluster::~QuenzaCluster() {
    Terminate();
}

void QuenzaCluster::Terminate() {
    // Cleared before Leave, so a second call finds nothing to leave.
    if (auto membership = std::exchange(discovery, nullptr)) membership->Leave();
    bus.reset();
}

Engine::Task<> QuenzaCluster::Initialize(NatsConfig natsConfig, SDConfig sdConfig, Server server,
                                         NativeLogLevel logLevel, ServiceDiscoveryListener listener,
                                         std::string logFile) {
    // Ends an earlier membership, so Initialize can be called again.
    Terminate();
    nats = std::move(natsConfig);
    self = server;
    log = MakeLog(logLevel, logFile);
    retryDelay = Engine::TimeSpan::FromMilliseconds(sdConfig.retryDelayMilliseconds);
    // The local reference stays tied to this attempt, even if discovery is cleared or replaced
    // during a wait.
    auto membership = discovery = std::make_shared<ServiceDiscovery>(sdConfig, server, std::move(listener), log);

    Engine::Clock& clock = Engine::World::Current().Time();
    const double end = clock.UnscaledNow() + sdConfig.initializationTimeoutSec;
    for (int attempt = 0;; ++attempt) {
        std::string problem;
        try {
            // A retry after a failed Join keeps the bus that is already connected.
            if (!bus) co_await Connect(membership);
            co_await membership->Join();
            lastProblem.clear();
            co_return;
        } catch (const std::exception& error) {
            problem = error.what();
        }
        // Terminate was called during the wait. That counts as a cancellation and not as a failed
        // attempt.
        if (membership->HasLeft()) throw Engine::TaskCancelled();
        // Attempts count from 0, so 20 retries allow 21 attempts. The time limit is tested only
        // after a failure and doesn't interrupt a running attempt.
        if (attempt == sdConfig.maxNumberOfRetries || clock.UnscaledNow() > end) {
            if (std::exchange(lastProblem, problem) != problem) log(NativeLogLevel::Error, problem);
            Terminate();
            throw std::runtime_error("Initialization failed");
        }
        co_await Engine::Delay(retryDelay);
        if (membership->HasLeft()) throw Engine::TaskCancelled();
    }
}

Engine::Task<> QuenzaCluster::Connect(std::shared_ptr<ServiceDiscovery> membership) {
    // The constructor blocks, so it runs on a worker, with its own copy of the settings.
    auto connected = co_await Engine::RunOnWorker([nats = nats] { return std::make_shared<MessageBus>(nats); });
    if (membership->HasLeft()) throw Engine::TaskCancelled();
    bus = connected;
    // Looks up callHandler at each call, so it can be set or changed after connecting. The
    // exception reaches the caller as an error reply.
    bus->Serve(SubjectOf(self.type, self.id), [this](std::string route, std::string bytes) {
        if (!callHandler) throw std::runtime_error("There is no route " + route);
        return callHandler(std::move(route), std::move(bytes));
    });
    // Only a warning, as smaller messages still work. A limit of exactly 1,048,576 bytes is
    // enough.
    if (bus->MaxPayload() < NeededPayload) {
        log(NativeLogLevel::Warn,
            Engine::Format("The message bus takes only {0} bytes per message; match descriptions can need {1}",
                           bus->MaxPayload(), NeededPayload));
    }
}

// Unlike Initialize, it has no limit on attempts or time.
Engine::Task<> QuenzaCluster::Reconnect(std::shared_ptr<ServiceDiscovery> membership) {
    while (!membership->HasLeft() && !bus) {
        try {
            co_await Connect(membership);
            co_return;
        } catch (const std::exception&) {
        }
        co_await Engine::Delay(retryDelay);
    }
}

bool QuenzaCluster::Connected() const {
    return localHandler || (bus && bus->Connected());
}

void QuenzaCluster::Poll() {
    if (!bus) return;
    LogConnection();
    // Comes before the check for closing, so that calls on a closed connection fail with their
    // proper error; destroying the bus would cancel them.
    bus->Poll();
    if (!bus->Closed()) return;
    bus.reset();
    Reconnect(discovery);
}

void QuenzaCluster::LogConnection() {
    const bool connected = bus->Connected();
    // Logs changes only. wasConnected starts as false, so the first connection is logged too.
    if (std::exchange(wasConnected, connected) == connected) return;
    if (connected) {
        log(NativeLogLevel::Info, "Connected to the message bus");
    } else {
        log(NativeLogLevel::Warn, "Lost the connection to the message bus");
    }
}

Engine::Task<std::string> QuenzaCluster::Call(const std::string& serverId, const Route& route, const std::string& bytes,
                                              const std::string& matchId) {
    if (localHandler) return localHandler(route.ToString(), bytes);
    if (bus) return bus->Call(SubjectOf(route.svType, serverId), route.ToString(), bytes, matchId);
    // Fails through the task, so the caller meets this error where it awaits, like those from the
    // bus.
    Engine::TaskSource<std::string> failed;
    failed.Fail(std::make_exception_ptr(NotDelivered("There is no connection to the message bus")));
    return failed.GetTask();
}

}  // namespace NQuenza
