/*
 * Connects the transport's raw datagrams to handlers found by route name. A received datagram
 * holds a route, a count and that many calls, which are decoded one at a time and passed to the
 * route's handler. An exception from decoding or from a handler ends that datagram and is
 * reported.
 */
#include "match/net/Router.h"

#include "libs/logging/Logger.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<Router> registered;

void Router::OnEnable() {
    if (!transport) return;
    subscriptions +=
        transport->OnReceived.Subscribe([this](const Engine::ReliablePeerPtr& connection, std::string_view datagram) {
            HandleReceived(connection, datagram);
        });
    subscriptions += transport->OnPeerDisconnected.Subscribe(
        [this](const Engine::ReliablePeerPtr& connection, const Engine::DisconnectInfo& info) {
            OnPeerDisconnected(Peer(connection), info);
        });
}

Engine::Subscription Router::Register(std::string route, RouteFn handler) {
    if (routes->byName.contains(route))
        Logger::LogError("<Router> Two listen to {route}: only the second hears it", route);
    // Ids aren't reused, so when the subscription of a replaced handler ends, its id matches no
    // entry and the newer handler stays.
    const uint64_t id = ++routes->lastId;
    routes->byName[std::move(route)] = {id, std::make_shared<const RouteFn>(std::move(handler))};
    return {routes, id};
}

void Router::Send(std::string_view route, std::span<const Rpc> calls) {
    if (!calls.empty()) Send(Datagram::Of(route, calls), Engine::Delivery::Unreliable);
}

void Router::Send(std::string_view datagram, Engine::Delivery delivery) {
    if (transport) transport->Send(datagram, delivery);
}

void Router::HandleReceived(const Engine::ReliablePeerPtr& connection, std::string_view datagram) {
    try {
        SchemeSerialization::SchemeReader reader(datagram);
        auto route = routes->byName.find(reader.ReadRawString());
        if (route == routes->byName.end()) return;
        auto handler = route->second.handler;
        const Peer peer(connection);
        // Taken out of the member, so that a nested HandleReceived can't overwrite the call in
        // use. After an exception it isn't put back, which costs only the reuse of its memory.
        Rpc call = std::move(received);
        for (int32_t left = reader.ReadInt(); left > 0; --left) {
            reader.ReadInto(call);
            // A read past the end can set a flag instead of throwing. This stops a truncated call
            // before the handler sees it.
            if (reader.Incomplete()) throw SchemeSerialization::EndOfData();
            (*handler)(peer, call);
        }
        received = std::move(call);
    } catch (const std::exception& error) {
        failures.Report("Router", "peer " + std::to_string(connection->Id()), error);
    }
}

void Router::Describe(Engine::Fields& fields) {
    fields("transport", transport);
}

}  // namespace Stratolance::Match
