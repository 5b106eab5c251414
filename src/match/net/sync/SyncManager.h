#pragma once

#include "match/net/sync/SyncObjectManager.h"

/// Keeps objects identical on many peers. Each object is owned by one peer, whose changes go to the server and from
/// there to the others. Remote calls are forwarded in the same way. The server and the clients run the same program.
///
///     SyncManager::Current().StartServer(7777, "password"); on one computer
///     SyncManager::Current().StartClient(address, 7777, "password"); on the others
///
/// From then on, every entity with a SyncObject is shared.
///
/// This is a separate library that no program uses yet. The network of matches begins in match/net/Router.h.
namespace SyncKit {

/// Base of SyncServer and SyncClient. Each peer runs one of them.
class IRole {
public:
    virtual ~IRole() = default;
    /// Sends a packet to everyone except skipConnection. addDelayMs is the age of its content in milliseconds.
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

/// Main class of the library: starts and stops a server or client, and sends and receives its packets. Each world has
/// one.
class SyncManager {
public:
    SyncManager();
    static SyncManager& Current();

    // StartServer and StartClient do nothing if a server or client is already running.
    void StartServer(int port, const std::string& password);
    /// Connects to a server, and reconnects whenever the connection is lost, until Stop is called.
    void StartClient(const std::string& address, int port, const std::string& password);
    void Stop();

    bool IsRunning() const { return role != nullptr; }
    bool IsConnected() const { return isConnected; }
    bool IsServer() const { return isConnected && localPeerId == 0; }
    bool IsClient() const { return isConnected && localPeerId != 0; }
    /// 0 on the server, and on a client that the server hasn't given an id yet.
    uint64_t LocalPeerId() const { return localPeerId; }
    /// Ping in milliseconds, packet loss in percent, and number of bytes received so far.
    int Ping() const { return role ? role->GetPing() : 0; }
    int Loss() const { return role ? role->GetLoss() : 0; }
    int Load() const { return role ? role->GetLoad() : 0; }
    /// The server's UDP port; 0 on a client.
    int Port() const { return role ? role->Port() : 0; }
    int TicksPerSecond() const;
    int MillisPerTick() const;

    // Callbacks that the application may replace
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

    // Used by SyncServer, SyncClient and SyncObject
    SyncObjectManager& Objects() { return objects; }
    SchemeSerialization::SchemeProtocol& Protocol() { return protocol; }
    /// Throws if the bytes aren't a valid packet. Returns null if they contain an empty one.
    std::unique_ptr<SyncPacket> ReadPacket(std::string_view bytes);
    /// Returns the milliseconds since a packet was sent. ownTimestamp is this peer's current tick.
    int DelayOf(const SyncPacket& packet, int32_t ownTimestamp, int ping) const;
    /// Marks this peer as connected, with the id from the server.
    void Process(const SyncPacket_Handshake& handshake);
    void Reset();
    void Tick();

private:
    template <class Role, class... Args>
    void Start(Args&&... args);

    SchemeSerialization::SchemeProtocol protocol;
    SyncObjectManager objects;
    std::shared_ptr<IRole> role;  // shared, so that it can be replaced while it runs
    uint64_t localPeerId = 0;
    bool isConnected = false;
};

/// Runs the SyncManager in every fixed step. Each world has one, which survives scene changes.
class SyncManagerBinder : public Engine::Component {
public:
    /// Null if the world has none.
    static SyncManagerBinder* Instance();
    static void EnsureInstance();

    void OnCreate() override;
    void OnFixedStep() override { SyncManager::Current().Tick(); }
};

/// Reports its entity's position to the server as the position of this peer.
class LocalPeerContextSetter : public Engine::Component {
public:
    void OnFrame() override;
};

}  // namespace SyncKit
