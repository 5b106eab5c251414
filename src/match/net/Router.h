#pragma once

#include <functional>
#include <memory>
#include <string>
#include <unordered_map>

#include "match/net/FailureLog.h"
#include "match/net/Peer.h"
#include "match/net/Transport.h"

namespace Stratolance::Match {

/// Sends calls by route name and hands those that arrive to the route's handler. The same on both sides of a match; the
/// scene gives it its transport.
///     heals = router->RegisterRoute<Float>("jet#2/heal", [this](const Peer&, int tick, const Float& amount) { … });
///     router->SendEvent("jet#2/heal", Float(20));
class Router : public Engine::Component {
public:
    using RouteFn = std::function<void(const Peer&, const Rpc&)>;

    Engine::Event<const Peer&, const Engine::DisconnectInfo&> OnPeerDisconnected;

    /// handler(const Peer&, int tick). It hears the route until the subscription ends. One handler for each route: a
    /// second one replaces it, which the log calls an error.
    template <std::invocable<const Peer&, int> Handler>
    Engine::Subscription RegisterRoute(std::string route, Handler handler) {
        return Register(std::move(route), [handler = std::move(handler)](const Peer& peer, const Rpc& call) {
            handler(peer, call.tick);
        });
    }
    /// handler(const Peer&, int tick, const T&)
    template <Record T, std::invocable<const Peer&, int, const T&> Handler>
    Engine::Subscription RegisterRoute(std::string route, Handler handler) {
        return Register(std::move(route), [handler = std::move(handler)](const Peer& peer, const Rpc& call) {
            handler(peer, call.tick, call.Deserialize<T>());
        });
    }

    /// To everyone on the other side. Arrives, but perhaps before what was sent earlier.
    template <Record T = NoPayload>
    void SendEvent(std::string_view route, const T& payload = {}) {
        Send(Datagram::Of(route, payload), Engine::Delivery::ReliableUnordered);
    }
    /// To everyone. Arrives after everything that was sent in order before: for what makes no sense without it.
    template <Record T = NoPayload>
    void SendInOrder(std::string_view route, const T& payload = {}) {
        Send(Datagram::Of(route, payload), Engine::Delivery::ReliableOrdered);
    }
    /// To everyone; may get lost.
    template <Record T = NoPayload>
    void SendSnapshot(std::string_view route, const T& payload = {}) {
        Send(Datagram::Of(route, payload), Engine::Delivery::Unreliable);
    }
    /// Several calls in one datagram, the oldest first; may get lost.
    void Send(std::string_view route, std::span<const Rpc> calls);

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override { subscriptions.Clear(); }

private:
    struct NameHash : std::hash<std::string_view> {
        using is_transparent = void;
    };
    /// Subscriptions may outlive the router.
    struct Routes final : Engine::Detail::HandlerList {
        struct Route {
            uint64_t id;
            /// Shared, so that a handler can remove its own route.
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
    Rpc received;  // only its memory matters
    FailureLog failures;
};

}  // namespace Stratolance::Match
