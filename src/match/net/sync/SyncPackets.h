#pragma once

#include <algorithm>
#include <limits>

#include "match/net/scheme/SchemeProtocol.h"
#include "match/net/sync/SyncFilter.h"

/// What the framework sends: one packet per datagram.
namespace SyncKit {

/// Ticks of a connection. The other side counts them on, so it must not be led to the end of the range.
inline void SetTicks(Scheme& scheme, int32_t& ticks) {
    scheme.Set(ticks);
    if (scheme.IsReading()) ticks = std::clamp(ticks, 0, std::numeric_limits<int32_t>::max() / 2);
}

class SyncPacket : public Scheme::ISerializable {
public:
    /// The receiver's tick when it was sent, as far as the sender knows.
    int32_t timestamp = 0;

    void OnSerialize(Scheme& scheme) final {
        scheme.Set(timestamp);
        Serialize_F(scheme);
    }

protected:
    /// The fields of each kind.
    virtual void Serialize_F(Scheme& scheme) = 0;
};

/// The server's first words to a client.
class SyncPacket_Handshake : public SyncPacket {
public:
    uint64_t peerId = 0;  // whom the client is from now on
    int32_t remoteTimestamp = 0;

protected:
    void Serialize_F(Scheme& scheme) override {
        scheme.Set(peerId);
        SetTicks(scheme, remoteTimestamp);
    }
};

/// Tells the other side the sender's own tick.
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
    std::string data;  // the state of all its components

protected:
    void Serialize_F(Scheme& scheme) override {
        scheme.Set(templatePath);
        scheme.Set(uid);
        scheme.SetBytes(data);
    }
};

/// New state of one component.
class SyncPacket_Sync : public SyncPacket {
public:
    Uid uid;
    bool reliable = false;
    bool bypass = false;  // the server passes it on before it acts on it
    std::optional<SyncFilter> filter;
    uint8_t index = 0;  // of the component
    std::string data;

protected:
    void Serialize_F(Scheme& scheme) override {
        scheme.Set(uid);
        scheme.Set(reliable);
        scheme.Set(bypass);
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

/// A peer has left, and with it all its objects.
class SyncPacket_DestroyPeer : public SyncPacket {
public:
    uint64_t peerId = 0;

protected:
    void Serialize_F(Scheme& scheme) override { scheme.Set(peerId); }
};

/// What filters are to know of the client.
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
    bool loopback = false;  // the caller wants its own call back
    std::optional<SyncFilter> filter;
    uint8_t index = 0;  // kind of the call
    std::string data;

protected:
    void Serialize_F(Scheme& scheme) override {
        scheme.SetCompressed(peerId);
        scheme.Set(reliable);
        scheme.Set(loopback);
        scheme.SetNullable(filter);
        scheme.Set(index);
        scheme.SetBytes(data);
    }
};

}  // namespace SyncKit
