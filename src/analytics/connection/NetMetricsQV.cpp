/*
 * Measures one connection per room: a routine asks the client for its values at fixed intervals,
 * smooths ping and jitter and raises onPingerStep, from which the collector takes its samples. The
 * instances map decides which object is current for a room, and the static methods find it there.
 * Initialize must come first; Stop, a new match or destruction tries a last sample, reports and
 * removes the entry.
 */
#include "analytics/connection/NetMetricsQV.h"

#include "engine/base/Log.h"
#include "engine/world/World.h"
#include "libs/remoteconfig/RemoteConfig.h"

namespace Dravo {
namespace {
struct KnownConfig {
    NetMetricsQVConfig config = RemoteConfig::Get<NetMetricsQVConfig>("DravoNetMetricsQV");
};
const Engine::WorldLocal<KnownConfig> knownConfig;
const Engine::WorldLocal<std::map<NetMetricsGameRoom, Engine::Ref<NetMetricsQV>>> instances;
}  // namespace

const NetMetricsQVConfig& NetMetricsQV::Config() {
    return knownConfig->config;
}

NetMetricsQV* NetMetricsQV::SharedInstance(NetMetricsGameRoom room) {
    auto found = instances->find(room);
    return found == instances->end() ? nullptr : found->second.Get();
}

void NetMetricsQV::Initialize(NetMetricsClient client, NetMetricsGameRoom room, const std::string& serverRegion,
                              const std::string& matchId) {
    using Engine::LogLevel;
    if (!Config().enable) return Engine::Log(LogLevel::Warning, "NetMetricsQV is disabled");
    NetMetricsQV* running = SharedInstance(room);
    if (running && running->matchId == matchId) {
        running->client = std::move(client);
        running->reporter->listeners.RemoveAll();
        // Starts afresh with the new client, so its first Disconnected counts even if the old
        // client had ended as disconnected.
        running->lastConnectionState = ConnectionState::Connected;
        return Engine::Log(LogLevel::Info, "NetMetrics already started.");
    }
    if (running) running->ResetInstance();
    Engine::Log(LogLevel::Info, "Initializing NetMetrics QV");
    Engine::Entity& entity = Engine::Entity::Create("Zorv.NetMetrics");
    entity.GetWorld().GetScenes().Keep(entity);
    auto& instance = entity.Add<NetMetricsQV>();
    (*instances)[room] = &instance;
    instance.Init(std::move(client), room, serverRegion, matchId);
}

void NetMetricsQV::Init(NetMetricsClient source, NetMetricsGameRoom kind, const std::string& serverRegion,
                        const std::string& match) {
    client = std::move(source);
    room = kind;
    matchId = match;
    auto& collector = Owner().Add<NetMetricsCollector>();
    reporter = &Owner().Add<NetMetricsReporter>();
    reporter->collector = &collector;
    collector.Initiate(onPingerStep, [this] { reporter->SendData(); }, [this] { return float(DisconnectionCount()); });
    collector.serverRegion = serverRegion;
    collector.room = room;
    collector.tag = Config().tag;
    StartRoutine(Pinger());
}

Engine::Routine NetMetricsQV::Pinger() {
    const NetMetricsQVConfig& config = Config();
    for (;;) {
        // The wait comes first, so a match that ends within the first interval has only the sample
        // from ResetInstance.
        co_await Engine::Seconds{float(config.requestIntervalms) / 1000};
        for (int i = 0; i < config.requestBatchSize; ++i) CollectData();
    }
}

void NetMetricsQV::CollectData() {
    const int rtt = client.IsConnected() ? client.GetRTT() : 0;
    // A lost connection counts as 0 and an unknown time is -1; neither raises a step.
    if (rtt <= 0) return;
    pings.AddLast(rtt);
    // Jitter is drawn from the change of the mean, not of single pings: round trips of 40 and then
    // 60 give means of 40 and 50, and the difference between these goes into jitters. After the
    // first sample jitters is still empty, so the step carries -1.
    pingsMean.AddLast(int(Ping()));
    if (pingsMean.Count() == 2) jitters.AddLast(int(pingsMean.DiffLastTwo()));
    onPingerStep(Ping(), Jitter(), client.GetLoss(), client.RollBackCount());
}

void NetMetricsQV::Stop(NetMetricsGameRoom room) {
    if (NetMetricsQV* running = SharedInstance(room)) running->ResetInstance();
}

void NetMetricsQV::ResetInstance() {
    // Destroy can lead back here through OnDestroy. The entry has been erased by then, so the
    // second call stops and nothing is reported twice.
    if (SharedInstance(room) != this) return;
    CollectData();
    if (reporter) reporter->SendData();
    instances->erase(room);
    Owner().Destroy();
}

void NetMetricsQV::OnDestroy() {
    ResetInstance();
}

void NetMetricsQV::ConnectionStateChanged(NetMetricsGameRoom room, ConnectionState state) {
    if (NetMetricsQV* running = SharedInstance(room)) running->OnConnectionStateChanged(state);
}

void NetMetricsQV::OnConnectionStateChanged(ConnectionState state) {
    const ConnectionState before = std::exchange(lastConnectionState, state);
    // A repeated Disconnected isn't counted again; there has to be a Connected in between.
    if (state == ConnectionState::Disconnected && before != state) ++disconnectionCount;
}

Engine::Subscription NetMetricsQV::AddListener(NetMetricsGameRoom room, NetMetricsEventListener::Listener listener) {
    NetMetricsQV* running = SharedInstance(room);
    // Listeners belong to this reporter, so they have to be added again after Initialize starts
    // another match.
    return running ? running->reporter->listeners.AddListener(std::move(listener)) : Engine::Subscription();
}

}  // namespace Dravo
