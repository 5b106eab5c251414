#pragma once

#include <string>
#include <string_view>

#include "match/net/NetTime.h"
#include "match/net/Values.h"

namespace Stratolance::Match {

using SchemeSerialization::Record;

/// The payload of calls that say everything by their route.
struct NoPayload {
    void OnSerialize(Scheme&) {}
};

/// One call: a payload and the sender's tick. Once built it stays as it is, so it can be sent again.
struct Rpc {
    int32_t tick = 0;
    std::string payload;

    Rpc() = default;
    template <Record T>
    explicit Rpc(const T& record) {
        Stamp(record);
    }
    /// Makes it the call of this moment, in the memory that it has.
    template <Record T>
    void Stamp(const T& record) {
        SchemeSerialization::SchemeWriter& writer = Scratch();
        writer.Clear();
        writer.Write(record);
        tick = NetTime::Now().tick;
        payload.assign(writer.Bytes());
    }
    /// Throws when the payload is no T.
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

/// Builds what travels: a route's name, the number of calls, and the calls.
class Datagram {
public:
    /// One call, stamped now. The bytes last until the next one is built.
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
