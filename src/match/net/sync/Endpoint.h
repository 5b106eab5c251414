/*
 * Creates endpoints with the same settings for both sides, and reads their statistics as whole
 * numbers, or 0 without an endpoint.
 */
#pragma once

#include <memory>

#include "engine/net/ReliableHost.h"

/// Functions that the clients and servers share.
namespace SyncKit {

// The caller keeps ownership of the listener, which both classes declare before the endpoint so
// that it outlives it.
inline std::unique_ptr<Engine::ReliableHost> MakeEndpoint(Engine::ReliableListener& listener, int port) {
    return std::make_unique<Engine::ReliableHost>(
        listener, Engine::ReliableHostOptions{.port = port, .updateTime = 8, .disconnectTimeout = 10000});
}
inline int LossOf(const Engine::ReliableHost* endpoint) {
    return endpoint ? int(endpoint->GetStatistics().packetLoss) : 0;
}
inline int LoadOf(const Engine::ReliableHost* endpoint) {
    return endpoint ? int(endpoint->GetStatistics().bytesReceived) : 0;
}

}  // namespace SyncKit
