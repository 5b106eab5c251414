#pragma once

#include <functional>

#include "match/control/ships/Ship.h"
#include "match/net/Timeline.h"

namespace Stratolance::Match {

class Router;

/// Tells the phones of all damage to a ship. On the match server.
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

/// Damages a ship as the match server says, at the tick at which the phone shows the jet that did it.
class ShipRemoteSystem : public Engine::Component {
public:
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;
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
    Engine::Subscription subscription;
};

}  // namespace Stratolance::Match
