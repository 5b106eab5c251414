#pragma once

#include <algorithm>
#include <limits>

#include "match/net/scheme/SchemeProtocol.h"
#include "match/net/sync/SyncFilter.h"

/// The packets that SyncKit sends. Each datagram contains one.
namespace SyncKit {

/// Writes or reads a number of ticks. Received numbers are limited, so that adding to them can't overflow.
inline void SetTicks(Scheme& scheme, int32_t& ticks) {
    scheme.Set(ticks);
    if (scheme.IsReading()) ticks = std::clamp(ticks, 0, std::numeric_limits<int32_t>::max() / 2);
}

class SyncPacket : public Scheme::ISerializable {
public:
    /// The receiver's tick when the packet was sent, as estimated by the sender.
    int32_t timestamp = 0;

    void OnSerialize(Scheme& scheme) final {
        scheme.Set(timestamp);
        Serialize_F(scheme);
    }

protected:
    /// Writes or reads the fields of the derived packet.
    virtual void Serialize_F(Scheme& scheme) = 0;
};

/// The first packet that the server sends to a client.
class SyncPacket_Handshake : public SyncPacket {
public:
    uint64_t peerId = 0;  // the client's new id
    int32_t remoteTimestamp = 0;

protected:
    void Serialize_F(Scheme& scheme) override {
        scheme.Set(peerId);
        SetTicks(scheme, remoteTimestamp);
    }
};

/// Contains the sender's own tick, so that the receiver can estimate it from then on.
class SyncPacket_Timestamp : public SyncPacket {
public:
    int32_t remoteTimestamp = 0;

protected:
    void Serialize_F(Scheme& scheme) override { SetTicks(scheme, remoteTimestamp); }
};

class SyncPacket_Spawn : public SyncPacket {
public:
    std::string templatePath;
    Uid uid;
    std::string data;  // state of all components

protected:
    void Serialize_F(Scheme& scheme) override {
        scheme.SetAll(templatePath, uid);
        scheme.SetBytes(data);
    }
};

/// New state of one component.
class SyncPacket_Sync : public SyncPacket {
public:
    Uid uid;
    bool reliable = false;
    bool bypass = false;  // the server forwards the packet before its own OnReceivedSync runs
    std::optional<SyncFilter> filter;
    uint8_t index = 0;  // position of the component in its SyncObject
    std::string data;

protected:
    void Serialize_F(Scheme& scheme) override {
        scheme.SetAll(uid, reliable, bypass);
        scheme.SetNullable(filter);
        scheme.Set(index);
        scheme.SetBytes(data);
    }
};

class SyncPacket_Destroy : public SyncPacket {
public:
    Uid uid;

protected:
    void Serialize_F(Scheme& scheme) override { scheme.Set(uid); }
};

/// Notifies clients that a peer has left. They destroy all objects that the peer owned.
class SyncPacket_DestroyPeer : public SyncPacket {
public:
    uint64_t peerId = 0;

protected:
    void Serialize_F(Scheme& scheme) override { scheme.Set(peerId); }
};

/// The groups and position of a client, as used by SyncFilter.
class SyncPacket_SetContext : public SyncPacket {
public:
    uint64_t bitmask = 0;
    Engine::Vector3 position;

protected:
    void Serialize_F(Scheme& scheme) override {
        scheme.SetCompressed(bitmask);
        scheme.Set(position);
    }
};

class SyncPacket_RPC : public SyncPacket {
public:
    uint64_t peerId = 0;  // the caller
    bool reliable = false;
    bool loopback = false;  // the server also sends the call back to its caller
    std::optional<SyncFilter> filter;
    uint8_t index = 0;  // position of the call's class in SyncRPC::GetSupportedRPCs
    std::string data;

protected:
    void Serialize_F(Scheme& scheme) override {
        scheme.SetCompressed(peerId);
        scheme.SetAll(reliable, loopback);
        scheme.SetNullable(filter);
        scheme.Set(index);
        scheme.SetBytes(data);
    }
};

}  // namespace SyncKit
