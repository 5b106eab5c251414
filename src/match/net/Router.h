#pragma once

#include <functional>
#include <memory>
#include <string>
#include <unordered_map>

#include "match/net/FailureLog.h"
#include "match/net/Peer.h"
#include "match/net/Transport.h"

namespace Stratolance::Match {

/// Sends calls by route name, and passes received calls to the handler of their route. In the game, the other side is
/// the match server; on the match server, it is all players. The scene sets the transport.
///     heals = router->RegisterRoute<Float>("jet#2/heal", [this](const Peer&, int tick, const Float& amount) { … });
///     router->SendEvent("jet#2/heal", Float(20));
class Router : public Engine::Component {
public:
    using RouteFn = std::function<void(const Peer&, const Rpc&)>;

    Engine::Event<const Peer&, const Engine::DisconnectInfo&> OnPeerDisconnected;

    /// Calls handler(const Peer&, int tick) for every call received on this route, until the subscription ends. tick is
    /// the sender's tick when it made the call. A route has only one handler: a second one replaces it and logs an
    /// error.
    template <std::invocable<const Peer&, int> Handler>
    Engine::Subscription RegisterRoute(std::string route, Handler handler) {
        return Register(std::move(route), [handler = std::move(handler)](const Peer& peer, const Rpc& call) {
            handler(peer, call.tick);
        });
    }
    /// Like the other RegisterRoute, for calls with a payload: handler(const Peer&, int tick, const T& payload).
    template <Record T, std::invocable<const Peer&, int, const T&> Handler>
    Engine::Subscription RegisterRoute(std::string route, Handler handler) {
        return Register(std::move(route), [handler = std::move(handler)](const Peer& peer, const Rpc& call) {
            handler(peer, call.tick, call.Deserialize<T>());
        });
    }

    /// Sends to everyone on the other side, reliably but unordered: the call may arrive before earlier ones.
    template <Record T = NoPayload>
    void SendEvent(std::string_view route, const T& payload = {}) {
        Send(Datagram::Of(route, payload), Engine::Delivery::ReliableUnordered);
    }
    /// Sends to everyone on the other side, reliably and after all earlier SendInOrder calls. For calls that make no
    /// sense without the earlier ones.
    template <Record T = NoPayload>
    void SendInOrder(std::string_view route, const T& payload = {}) {
        Send(Datagram::Of(route, payload), Engine::Delivery::ReliableOrdered);
    }
    /// Sends to everyone on the other side, unreliably: a lost datagram isn't repeated.
    template <Record T = NoPayload>
    void SendSnapshot(std::string_view route, const T& payload = {}) {
        Send(Datagram::Of(route, payload), Engine::Delivery::Unreliable);
    }
    /// Sends several calls in one datagram, unreliably. The oldest call comes first.
    void Send(std::string_view route, std::span<const Rpc> calls);

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override { subscriptions.Clear(); }

private:
    struct NameHash : std::hash<std::string_view> {
        using is_transparent = void;
    };
    /// The registered handlers. A separate object, since subscriptions may outlive the router.
    struct Routes final : Engine::Detail::HandlerList {
        struct Route {
            uint64_t id;
            /// Shared, so that a handler can remove its own route while it runs.
            std::shared_ptr<const RouteFn> handler;
        };
        void Remove(uint64_t id) override {
            std::erase_if(byName, [id](auto& one) { return one.second.id == id; });
        }
        bool Leave(uint64_t) override { return false; }

        std::unordered_map<std::string, Route, NameHash, std::equal_to<>> byName;
        uint64_t lastId = 0;
    };

    void Send(std::string_view datagram, Engine::Delivery delivery);
    Engine::Subscription Register(std::string route, RouteFn handler);
    void HandleReceived(const Engine::ReliablePeerPtr& connection, std::string_view datagram);

    Engine::Ref<Transport> transport;
    std::shared_ptr<Routes> routes = std::make_shared<Routes>();
    Engine::Subscriptions subscriptions;
    Rpc received;  // kept only to reuse its memory
    FailureLog failures;
};

}  // namespace Stratolance::Match
