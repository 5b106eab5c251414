#include "match/net/Router.h"

#include <bit>

#include "libs/logging/Logger.h"

namespace Stratolance::Match {

static const Engine::RegisterComponents<Router> registered;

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

void Router::Register(std::string route, RouteFn handler) {
    routes[std::move(route)] = std::make_shared<const RouteFn>(std::move(handler));
}

void Router::UnregisterRoute(std::string_view route) {
    if (auto found = routes.find(route); found != routes.end()) routes.erase(found);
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
        auto route = routes.find(reader.ReadRawString());
        if (route == routes.end()) return;
        auto handler = route->second;
        const Peer peer(connection);
        Rpc call = std::move(received);
        for (int32_t left = reader.ReadInt(); left > 0; --left) {
            reader.ReadInto(call);
            if (reader.Incomplete()) throw SchemeSerialization::EndOfData();
            (*handler)(peer, call);
        }
        received = std::move(call);
    } catch (const std::exception& error) {
        Report(connection, error);
    }
}

void Router::Report(const Engine::ReliablePeerPtr& connection, const std::exception& error) {
    // Whoever sends nonsense must not fill the log: the 1st, 2nd, 4th, 8th… time are enough.
    if (!std::has_single_bit(++failures)) return;
    constexpr size_t LongestText = 200;
    const std::string text = Engine::Json(std::string_view(error.what()).substr(0, LongestText))
                                 .dump(-1, ' ', true, Engine::Json::error_handler_t::replace);
    Logger::LogError("<Router> Dropped a datagram of peer {id}, number {count}: {error}", connection->Id(), failures,
                     text);
}

}  // namespace Stratolance::Match
