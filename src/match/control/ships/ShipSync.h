#pragma once

#include <functional>

#include "match/control/ships/Ship.h"
#include "match/net/Timeline.h"

namespace Stratolance::Match {

class Router;

/// Used on the match server. Sends all damage to a ship to the players' games.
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

/// Used in the players' games. Applies the damage that the match server reports, with the same delay with which the
/// game shows other players' jets. Keeps receiving reports while disabled, because a ship returns earlier on the server
/// than in the game.
class ShipRemoteSystem : public Engine::Component {
public:
    void Listen();
    /// Drops hits from before this tick, at which the ship's next life begins.
    void ForgetBefore(int32_t tick) { hits.RemoveBefore(tick); }
    /// Tick for which the last applied hit was scheduled, even if the game applied it later.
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
