/*
 * Keeps a writer and a call per thread, so that building datagrams reuses memory without locks.
 */
#include "match/net/Rpc.h"

namespace Stratolance::Match {

using SchemeSerialization::SchemeWriter;

SchemeWriter& Rpc::Scratch() {
    thread_local SchemeWriter writer;
    return writer;
}

Rpc& Datagram::Scratch() {
    thread_local Rpc call;
    return call;
}

std::string_view Datagram::Of(std::string_view route, std::span<const Rpc> calls) {
    // Separate from Rpc::Scratch, so stamping a call leaves the last datagram intact.
    thread_local SchemeWriter writer;
    writer.Clear();
    writer.Write(route);
    writer.Write(int32_t(calls.size()));
    for (const Rpc& call : calls) writer.Write(call);
    return writer.Bytes();
}

}  // namespace Stratolance::Match
