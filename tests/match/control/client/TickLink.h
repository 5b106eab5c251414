#pragma once

#include <map>

#include "engine/base/Random.h"
#include "engine/world/World.h"
#include "match/net/Server.h"

namespace Stratolance::Match {

/// Simulates a poor connection between a match server's routes and its players. Delays are counted in ticks of the
/// match, so a busy machine changes nothing. Must come before the Server among the components of a room.
class TickLink : public Transport {
public:
    struct Conditions {
        /// Delay in ticks for each direction. The jitter is a random addition, so later datagrams can overtake earlier
        /// ones.
        int delay = 0, jitter = 0;
        /// Share of datagrams that are lost. Reliable ones are sent again after this number of ticks.
        float loss = 0;
        int resendDelay = 10;
    };
    Conditions conditions;

    /// Makes the connection hang for this number of ticks, starting with the next datagram on a route whose name
    /// contains this text. It arrives afterwards, together with all later ones. Only what the server sends to a single
    /// player isn't held up.
    void HangAt(std::string route, int ticks) {
        hangAt = std::move(route);
        hangTicks = ticks;
    }

    void OnEnable() override {
        server = Get<Server>();
        subscriptions +=
            server->OnReceived.Subscribe([this](const Engine::ReliablePeerPtr& peer, std::string_view datagram) {
                // Controls, jets and missiles send their whole state again and again, so theirs may get lost.
                const bool repeated = IsOnRoute(datagram, "/sync");
                const auto delivery = repeated ? Engine::Delivery::Unreliable : Engine::Delivery::ReliableUnordered;
                Carry(datagram, delivery, [this, peer, bytes = std::string(datagram)] { OnReceived(peer, bytes); });
            });
        subscriptions += server->OnPeerDisconnected.Subscribe(
            [this](const Engine::ReliablePeerPtr& peer, const Engine::DisconnectInfo& info) {
                OnPeerDisconnected(peer, info);
            });
    }
    void Send(std::string_view data, Engine::Delivery delivery) override {
        Carry(data, delivery, [this, bytes = std::string(data), delivery] { server->Send(bytes, delivery); });
    }
    void OnFrame() override {
        if (++now < hangsUntil) return;
        while (!travelling.empty() && travelling.begin()->first <= now) {
            const auto arrive = std::move(travelling.begin()->second);
            travelling.erase(travelling.begin());
            arrive();
        }
    }

private:
    static bool IsOnRoute(std::string_view datagram, std::string_view route) {
        return datagram.substr(0, 30).find(route) != std::string_view::npos;
    }
    void Carry(std::string_view datagram, Engine::Delivery delivery, std::function<void()> arrive) {
        if (!hangAt.empty() && IsOnRoute(datagram, hangAt)) {
            hangAt.clear();
            hangsUntil = now + hangTicks;
        }
        int way = conditions.delay + (conditions.jitter > 0 ? random.Range(0, conditions.jitter + 1) : 0);
        while (conditions.loss > 0 && random.Value() < conditions.loss) {
            if (delivery == Engine::Delivery::Unreliable) return;
            way += conditions.resendDelay;
        }
        if (way == 0 && now >= hangsUntil) return arrive();
        int64_t arrival = now + way;
        if (delivery == Engine::Delivery::ReliableOrdered) arrival = lastInOrder = std::max(arrival, lastInOrder);
        travelling.emplace(arrival, std::move(arrive));
    }

    Engine::Ref<Server> server;
    Engine::Subscriptions subscriptions;
    Engine::Random random{5};
    std::multimap<int64_t, std::function<void()>> travelling;
    int64_t now = 0, lastInOrder = 0;
    std::string hangAt;
    int hangTicks = 0;
    int64_t hangsUntil = 0;
};
inline const Engine::RegisterComponents<TickLink> registeredTickLink;

}  // namespace Stratolance::Match
