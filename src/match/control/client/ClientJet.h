#pragma once

#include "match/control/client/ClientData.h"
#include "match/control/jets/MatchJet.h"

namespace Stratolance::Match {

/// A jet in the player's game. The player flies their own jet. The others are controlled by the match server or, in
/// matches without a server, by bots.
class ClientJet : public MatchJet {
public:
    ClientJet(const char* jetTemplate, const ClientData& match, const Gamemode& gamemode, int jetIndex,
              Engine::Entity& parent);

    /// Completes when the jet is ready to fly.
    Engine::Task<> Prepare(GameplayJetData data);

    /// Call one of these three when the match begins, depending on who controls the jet.
    void LetPlayerFly();
    void LetServerFly();
    void LetBotFly();

    /// Starts or stops corrections by the match server. Affects only the player's own jet in matches with a match
    /// server.
    void SetCorrected(bool value);
    void Revive(int32_t invulnerabilityTick);
    void Launch(const SpawnPointSystem& places, int spawnPointIndex);
    /// Moves the player's own jet forward after a respawn, because on the match server it has been flying since
    /// serverTick.
    void CatchUp(int32_t serverTick);
    void ApplyDamageMultiplier(float factor);

    /// Name, rank and clan of the pilot, as others see them.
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
