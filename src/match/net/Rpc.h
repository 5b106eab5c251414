#pragma once

#include <string>
#include <string_view>

#include "match/net/NetTime.h"
#include "match/net/Values.h"

namespace Stratolance::Match {

using SchemeSerialization::Record;

/// Payload of calls that carry no data.
struct NoPayload {
    void OnSerialize(Scheme&) {}
};

/// A call: a payload and the sender's tick. It can be sent several times and keeps its original tick.
struct Rpc {
    int32_t tick = 0;
    std::string payload;

    Rpc() = default;
    template <Record T>
    explicit Rpc(const T& record) {
        Stamp(record);
    }
    /// Turns this object into a new call with the current tick. Reuses the memory of its payload.
    template <Record T>
    void Stamp(const T& record) {
        SchemeSerialization::SchemeWriter& writer = Scratch();
        writer.Clear();
        writer.Write(record);
        tick = NetTime::Now().tick;
        payload.assign(writer.Bytes());
    }
    /// Throws if the payload is too short or otherwise invalid for a T.
    template <Record T>
    T Deserialize() const {
        return SchemeSerialization::SchemeReader(payload).Read<T>();
    }

    void OnSerialize(Scheme& scheme) {
        scheme.Set(tick);
        scheme.SetBytes(payload);
    }

private:
    static SchemeSerialization::SchemeWriter& Scratch();
};

/// Builds datagrams. Each contains a route's name, the number of calls, and the calls.
class Datagram {
public:
    /// Builds a datagram with one call, stamped with the current tick. The bytes are valid until this thread builds the
    /// next datagram.
    template <Record T = NoPayload>
    static std::string_view Of(std::string_view route, const T& payload = {}) {
        Rpc& call = Scratch();
        call.Stamp(payload);
        return Of(route, {&call, 1});
    }
    static std::string_view Of(std::string_view route, std::span<const Rpc> calls);

private:
    static Rpc& Scratch();
};

}  // namespace Stratolance::Match
