#pragma once

#include "match/control/score/ScoreComponent.h"
#include "match/control/spawn/SpawnPointSystem.h"
#include "match/jets/JetSystemsController.h"

namespace protos {
class MatchInfo;
}
namespace Stratolance {
struct Gamemode;
}

namespace Stratolance::Match {

class IEnhancementEffectFactory;

/// One jet of a match: makes it as the match's description says. Who has its controls, its owner decides.
class MatchJet {
public:
    /// Makes the object below parent, not yet active. The match and its game mode have to outlive it.
    MatchJet(const char* jetTemplate, const protos::MatchInfo& match, const Gamemode& gamemode, int jetIndex,
             Engine::Entity& parent);

    JetSystemsController& Controller() const { return *controller; }
    const protos::MatchPlayer& Player() const { return player; }
    int JetIndex() const { return jetIndex; }
    /// Completes when it could fly.
    Engine::Task<> Prepare(GameplayJetData data);
    void LetBotFly();

    /// Puts it on one of its side's spawn points and returns which.
    int Place(SpawnPointSystem& places, SpawnPointType type) const;
    void Place(const SpawnPointSystem& places, int spawnPointIndex) const;

protected:
    template <class T>
    T& Part() const {
        return *controller->Get<T>();
    }
    /// What its player has brought along.
    void SetConsumables(const IEnhancementEffectFactory& effects);

    const protos::MatchInfo& match;
    const Gamemode& gamemode;

private:
    /// Where everybody fights alone, the teams share the places of both sides.
    Team SpawnSide() const;
    void SetHealth(float durability);
    void SetCountermeasure();
    void SetMissiles();

    const protos::MatchPlayer& player;
    int jetIndex;
    Engine::Ref<JetSystemsController> controller;
};

}  // namespace Stratolance::Match
