#pragma once

#include <functional>

#include "match/control/ships/Ship.h"
#include "match/net/Timeline.h"

namespace Stratolance::Match {

class Router;

/// Tells the players' games of all damage to a ship. On the match server.
class ShipSyncSystem : public Engine::Component {
public:
    void Initialize(Router& router);

    void OnEnable() override;
    void OnDisable() override { subscriptions.Clear(); }

private:
    Companion<Ship> ship{this};
    Engine::Ref<Router> router;
    std::string route;
    Engine::Subscriptions subscriptions;
};

/// Damages a ship as the match server says, at the tick at which the game shows the jet that did it. It listens for as
/// long as it exists: the server's ship comes back before the game's does.
class ShipRemoteSystem : public Engine::Component {
public:
    void Listen();
    /// The ship's next life begins then.
    void ForgetBefore(int32_t tick) { hits.RemoveBefore(tick); }
    /// Of the last hit that was shown: when it was due, however late the game was.
    int32_t HitTick() const { return hitTick; }

    void OnFrame() override;
    void OnDestroy() override { subscription.Reset(); }

private:
    struct Hit {
        int32_t partIndex;
        DamageSource source;
        float amount;
    };
    void Apply(const Hit& hit);

    Companion<Ship> ship{this};
    Timeline<Hit> hits;
    int32_t hitTick = 0;
    Engine::Subscription subscription;
};

}  // namespace Stratolance::Match
