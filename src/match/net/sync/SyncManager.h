#pragma once

#include <set>

#include "match/net/sync/SyncObjectManager.h"

/// Not the match's network, which begins in match/net/Router.h: a library of its own that no program uses yet.
///
/// Keeps objects alike on many peers: each is owned by one, whose changes go to the server and from there to the
/// others. Calls travel the same way. The server and the clients run the same program.
///
///     SyncManager::Current().StartServer(7777, "password");        on one machine
///     SyncManager::Current().StartClient(address, 7777, "password");   on the others
///
/// From then on every entity with a SyncObject is shared.
namespace SyncKit {

/// What this peer is: the server or a client.
class IRole {
public:
    virtual ~IRole() = default;
    /// addDelayMs is how old the packet's content is already.
    virtual void Transmit(SyncPacket& packet, bool reliable, const Connection* skipConnection, int addDelayMs) = 0;
    virtual void Tick() = 0;
    virtual void Disconnect() = 0;
    virtual void DisconnectPeer(uint64_t peerId) = 0;
    virtual void SetPeerContext(uint64_t peerId, uint64_t bitmask, Engine::Vector3 position) = 0;
    virtual int GetPing() const = 0;
    virtual int GetLoss() const = 0;
    virtual int GetLoad() const = 0;
    virtual int Port() const { return 0; }
};

/// The spine of it all; one per world. It works in every fixed step.
class SyncManager {
public:
    SyncManager();
    static SyncManager& Current();

    // These do nothing while there is a role.
    void StartServer(int port, const std::string& password);
    /// Tries to connect, and to connect again, until Stop.
    void StartClient(const std::string& address, int port, const std::string& password);
    void Stop();

    bool IsRunning() const { return role != nullptr; }
    bool IsConnected() const { return isConnected; }
    bool IsServer() const { return isConnected && localPeerId == 0; }
    bool IsClient() const { return isConnected && localPeerId != 0; }
    /// 0 on the server, and on a client until the server has greeted it.
    uint64_t LocalPeerId() const { return localPeerId; }
    /// Milliseconds to the server, per cent, and bytes received so far.
    int Ping() const { return role ? role->GetPing() : 0; }
    int Loss() const { return role ? role->GetLoss() : 0; }
    int Load() const { return role ? role->GetLoad() : 0; }
    /// The server's; 0 on a client.
    int Port() const { return role ? role->Port() : 0; }
    int TicksPerSecond() const;
    int MillisPerTick() const;

    /// Templates that clients may name for objects of theirs. The server refuses all others.
    void AllowClientTemplate(std::string path) { clientTemplates.insert(std::move(path)); }
    bool IsClientTemplate(std::string_view path) const { return clientTemplates.contains(path); }

    // What the application may replace
    std::function<bool(const std::string& templatePath, const Uid& uid, uint64_t sender)>
        ServerShouldAcceptObjectCreation = [](auto&&...) { return true; };
    std::function<void(uint64_t peer, uint64_t bitmask, Engine::Vector3 position)> ServerOnReceiveContextChange;
    std::function<void(uint64_t peer)> ServerOnClientEnter = [](uint64_t) {};
    std::function<void(uint64_t peer)> ServerOnClientLeave = [](uint64_t) {};
    std::function<void(uint64_t ownPeer)> ClientOnEnter = [](uint64_t) {};
    std::function<void()> ClientOnLeave = [] {};
    std::function<void(const std::string& text)> OnDebug;

    void Disconnect() { role->Disconnect(); }
    void DisconnectPeer(uint64_t peerId) { role->DisconnectPeer(peerId); }
    void SetPeerContext(uint64_t peerId, uint64_t bitmask, Engine::Vector3 position);
    void Transmit(SyncPacket& packet, bool reliable, const Connection* skipConnection = nullptr, int addDelayMs = 0);

    // For the roles and objects
    SyncObjectManager& Objects() { return objects; }
    SchemeSerialization::SchemeProtocol& Protocol() { return protocol; }
    /// Throws when the bytes are no packet.
    std::unique_ptr<SyncPacket> ReadPacket(std::string_view bytes);
    /// Seconds since a packet was sent that left at timestamp, as this side counts ticks.
    int DelayOf(const SyncPacket& packet, int32_t ownTimestamp, int ping) const;
    /// This peer is connected from now on.
    void Process(const SyncPacket_Handshake& handshake);
    void Reset();
    void Tick();

private:
    template <class Role, class... Args>
    void Start(Args&&... args);

    SchemeSerialization::SchemeProtocol protocol;
    SyncObjectManager objects;
    std::shared_ptr<IRole> role;  // shared, so that it can be dropped while it works
    std::set<std::string, std::less<>> clientTemplates;
    uint64_t localPeerId = 0;
    bool isConnected = false;
};

/// Lets the SyncManager work in every fixed step. There is one per world, and it outlives scenes.
class SyncManagerBinder : public Engine::Component {
public:
    /// Null when there is none.
    static SyncManagerBinder* Instance();
    static void EnsureInstance();

    void OnCreate() override;
    void OnFixedStep() override { SyncManager::Current().Tick(); }
};

/// Tells the server that this peer is where its entity is.
class LocalPeerContextSetter : public Engine::Component {
public:
    void OnFrame() override;
};

}  // namespace SyncKit
