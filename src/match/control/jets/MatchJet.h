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

/// Base of the jets in a match. Creates a jet from the match's description. Derived classes decide who controls it.
class MatchJet {
public:
    /// Creates an inactive entity below parent. match and gamemode must outlive this object.
    MatchJet(const char* jetTemplate, const protos::MatchInfo& match, const Gamemode& gamemode, int jetIndex,
             Engine::Entity& parent);

    JetSystemsController& Controller() const { return *controller; }
    const protos::MatchPlayer& Player() const { return player; }
    int JetIndex() const { return jetIndex; }
    /// Completes when the jet is ready to fly.
    Engine::Task<> Prepare(GameplayJetData data);
    void LetBotFly();

    /// Moves the jet to one of its spawn points and returns the point's index.
    int Place(SpawnPointSystem& places, SpawnPointType type) const;
    void Place(const SpawnPointSystem& places, int spawnPointIndex) const;

protected:
    template <class T>
    T& Part() const {
        return *controller->Get<T>();
    }
    /// Gives the jet the consumables that its player has brought along.
    void SetConsumables(const IEnhancementEffectFactory& effects);

    const protos::MatchInfo& match;
    const Gamemode& gamemode;

private:
    /// Returns the team whose spawn points the jet uses. In modes without teams, the jets are spread over the spawn
    /// points of both.
    Team SpawnSide() const;
    void SetHealth(float durability);
    void SetCountermeasure();
    void SetMissiles();

    const protos::MatchPlayer& player;
    int jetIndex;
    Engine::Ref<JetSystemsController> controller;
};

}  // namespace Stratolance::Match
