/*
 * Holds the network state and the current role, which is a server, a client or nothing.
 * StartServer and StartClient create the role, Tick and Transmit pass through to it, and a
 * handshake sets the local peer id. Reset ends the session but keeps the role, so a client can
 * connect again, whereas Stop drops it. The components at the end keep a binder entity in the
 * world and report the local peer's position.
 */
#include "match/net/sync/SyncManager.h"

#include "engine/world/World.h"
#include "libs/logging/Logger.h"
#include "match/net/FailureLog.h"
#include "match/net/sync/SyncClient.h"
#include "match/net/sync/SyncServer.h"

namespace SyncKit {

using Harrowen::Logging::Logger;

const Engine::RegisterComponents<SyncManagerBinder, LocalPeerContextSetter> registered;
static const Engine::WorldLocal<SyncManager> syncManager;

SyncManager::SyncManager() {
    // ReadPacket casts whatever it reads to SyncPacket, so each type registered here must derive
    // from it.
    protocol._<SyncPacket_Handshake>()
        ._<SyncPacket_Timestamp>()
        ._<SyncPacket_Spawn>()
        ._<SyncPacket_Sync>()
        ._<SyncPacket_Destroy>()
        ._<SyncPacket_DestroyPeer>()
        ._<SyncPacket_SetContext>()
        ._<SyncPacket_RPC>();
    // Default reaction to a context change: apply it as it is. Assign another function to decide
    // differently.
    ServerOnReceiveContextChange = [this](uint64_t peer, uint64_t bitmask, Engine::Vector3 position) {
        SetPeerContext(peer, bitmask, position);
    };
    OnDebug = [](const std::string& text) { Logger::GetLogger()->LogInfo("{text}", Stratolance::Match::ForLog(text)); };
}

SyncManager& SyncManager::Current() {
    return *syncManager;
}

int SyncManager::TicksPerSecond() const {
    // Cuts the fraction: a step of 0.03 s gives 33.
    return int(1 / Engine::World::Current().Time().FixedDelta());
}

int SyncManager::MillisPerTick() const {
    // Also cut: a step of 0.0125 s counts as 12 ms, and DelayOf multiplies this rounded value.
    return int(Engine::World::Current().Time().FixedDelta() * 1000);
}

void SyncManager::StartServer(int port, const std::string& password) {
    // A running role is kept and the arguments are ignored; call Stop first to change them.
    if (role) return;
    Logger::GetLogger()->LogInfo("Start Server");
    role = std::make_shared<SyncServer>(port, password);
    role->Disconnect();
    SyncManagerBinder::EnsureInstance();
}

void SyncManager::StartClient(const std::string& address, int port, const std::string& password) {
    if (role) return;
    Logger::GetLogger()->LogInfo("Start Client");
    role = std::make_shared<SyncClient>(address, port, password);
    SyncManagerBinder::EnsureInstance();
}

void SyncManager::Process(const SyncPacket_Handshake& handshake) {
    isConnected = true;
    localPeerId = handshake.peerId;
    // Comes last because the connected state and the new peer id have to be in place for the
    // check.
    objects.CheckSpawnPermissions();
}

void SyncManager::Reset() {
    if (!isConnected) return;
    // Cleared before anything else, so that a nested Reset, such as the one from
    // SyncClient::OnDisconnected, returns at once.
    isConnected = false;
    objects.Cleanup();
    localPeerId = 0;
    // The copy keeps the role alive until its method returns, even if a callback calls Stop and
    // clears the member.
    if (auto current = role) current->Disconnect();
}

void SyncManager::Stop() {
    Reset();
    // Reset marks a server as connected again, which is wrong once it has stopped.
    role = nullptr;
    isConnected = false;
}

void SyncManager::SetPeerContext(uint64_t peerId, uint64_t bitmask, Engine::Vector3 position) {
    if (role) role->SetPeerContext(peerId, bitmask, position);
}

void SyncManager::Transmit(SyncPacket& packet, bool reliable, const Connection* skipConnection, int addDelayMs) {
    if (role) role->Transmit(packet, reliable, skipConnection, addDelayMs);
}

void SyncManager::Tick() {
    // Holds a copy for the same reason as Reset: handlers run inside this call.
    if (auto current = role) current->Tick();
}

std::unique_ptr<SyncPacket> SyncManager::ReadPacket(std::string_view bytes) {
    SchemeReader reader(bytes);
    auto packet = reader.ReadPackage(protocol);
    // A message that ends too early is refused as a whole. For a client, the exception ends in
    // BaseClient's receive handler, which logs it.
    if (reader.Incomplete()) throw SchemeSerialization::EndOfData();
    return std::unique_ptr<SyncPacket>(static_cast<SyncPacket*>(packet.release()));
}

int SyncManager::DelayOf(const SyncPacket& packet, int32_t ownTimestamp, int ping) const {
    constexpr int64_t Longest = 10'000;  // milliseconds; after that, the connection would have timed out
    const int64_t ticks = int64_t(ownTimestamp) - packet.timestamp;
    // With ping 40 and 20 ms per tick, a packet stamped 100 that arrives at tick 105 gives 40 + 5
    // * 20 = 140 ms. If the stamp is 3 ticks ahead, 40 - 60 is limited to 0. The subtraction uses
    // 64 bits because the stamp comes from the network and could overflow 32.
    return int(std::clamp<int64_t>(ping + MillisPerTick() * ticks, 0, Longest));
}

// Components

SyncManagerBinder* SyncManagerBinder::Instance() {
    return Engine::World::Current().FindFirst<SyncManagerBinder>();
}

void SyncManagerBinder::EnsureInstance() {
    if (!Instance()) Engine::Entity::Create("SyncManagerBinder").Add<SyncManagerBinder>();
}

void SyncManagerBinder::OnCreate() {
    // A second binder removes itself and leaves the first in place.
    if (Instance() != this) return Engine::Entity::DestroyNow(*this);
    if (!Owner().Parent()) GetWorld().GetScenes().Keep(Owner());
}

void LocalPeerContextSetter::OnFrame() {
    SyncManager& manager = SyncManager::Current();
    // Uses the local id, the one that SyncClient accepts. Each frame overwrites the last value,
    // and the client sends the newest when its next context packet is due.
    manager.SetPeerContext(manager.LocalPeerId(), SyncFilter::AllGroups, Owner().Position());
}

}  // namespace SyncKit
