#pragma once

#include "match/control/client/ClientData.h"
#include "match/control/jets/MatchJet.h"

namespace Stratolance::Match {

/// One jet of a match on the player's machine. The player flies his own; the others are shown as the match server says,
/// or are bots when there is none.
class ClientJet : public MatchJet {
public:
    ClientJet(const char* jetTemplate, const ClientData& match, const Gamemode& gamemode, int jetIndex,
              Engine::Entity& parent);

    /// Completes when it could fly.
    Engine::Task<> Prepare(GameplayJetData data);

    /// When the match begins.
    void LetPlayerFly();
    void LetServerFly();
    void LetBotFly();
    /// Once the match server has said its last word.
    void FlyOn();

    /// For the player's own, while a match server corrects it.
    void SetCorrected(bool value);
    void Revive(int32_t invulnerabilityTick);
    void Launch(const SpawnPointSystem& places, int spawnPointIndex);
    /// For the player's own, after its return: the match server's has flown since that tick.
    void CatchUp(int32_t serverTick);
    void ApplyDamageMultiplier(float factor);

    /// How others see its pilot.
    const NameComponent& Name() const { return Part<NameComponent>(); }
    const IAircraftVisual& Aircraft() const { return *Part<JetDataComponent>().gameplayJetData.aircraftVisual; }

private:
    bool IsOwn() const { return JetIndex() == playerJetIndex; }
    void SetName();
    void ShowCustomization();

    MatchType matchType;
    int playerJetIndex;
};

}  // namespace Stratolance::Match
