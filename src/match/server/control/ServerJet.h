#pragma once

#include "match/control/records/MatchResult.h"
#include "match/jets/JetSystemsController.h"
#include "match/server/room/ServerData.h"

namespace Stratolance {
struct Gamemode;
}

namespace Stratolance::Match {

class MissileReloadComponent;

/// One jet of a match on the match server: makes it as the match's description says and gives its controls to a phone
/// or to a bot.
class ServerJet {
public:
    /// Makes the object below parent, not yet active.
    ServerJet(const ServerData& match, const Gamemode& gamemode, int jetIndex, Engine::Entity& parent);

    JetSystemsController& Controller() const { return *controller; }
    /// Completes when it could fly.
    Engine::Task<> Prepare(GameplayJetData data);

    void LetPlayerFly(const Peer& peer);
    void LetBotFly();
    void Revive(int32_t invulnerabilityTick);

private:
    template <class T>
    T& Part() const {
        return *controller->Get<T>();
    }
    void SetHealth(float durability);
    void SetConsumables();
    void SetEnhancements();
    void SetCountermeasure();
    void SetMissiles();

    const ServerData& match;
    const Gamemode& gamemode;
    const protos::MatchPlayer& player;
    int jetIndex;
    Engine::Ref<JetSystemsController> controller;
};

}  // namespace Stratolance::Match
