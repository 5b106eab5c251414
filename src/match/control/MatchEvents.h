#pragma once

#include "data/match/Team.h"
#include "match/jets/state/Damage.h"

/// Events of jets and ships that the match server sends to all players' games. Each type is sent on its own route (see
/// Router).
namespace Stratolance::Match {

using SchemeSerialization::Scheme;

/// Sent on the route "jetDestroyed".
struct JetDestroyedArgs {
    DamageSource source;
    int32_t jetIndex = 0;

    void OnSerialize(Scheme& scheme) { scheme.SetAll(source, jetIndex); }
};

/// Sent on the route "jetEvaded" when a missile has missed a jet.
struct JetEvadedArgs {
    bool countermeasure = false;
    int32_t jetIndex = 0;

    void OnSerialize(Scheme& scheme) { scheme.SetAll(countermeasure, jetIndex); }
};

/// Sent on the route "jetEnhancementUsed".
struct JetEnhancementArgs {
    std::string enhancementId;
    int32_t jetIndex = 0;

    void OnSerialize(Scheme& scheme) { scheme.SetAll(enhancementId, jetIndex); }
};

/// Sent on the route "respawnJet".
struct RespawnJetArgs {
    int32_t jetIndex = 0;
    int32_t spawnPointIndex = 0;

    void OnSerialize(Scheme& scheme) { scheme.SetAll(jetIndex, spawnPointIndex); }
};

/// Sent on the route "shipDestroyed".
struct ShipDestroyArgs {
    std::string shipName, shipLabel;
    Team shipTeam = Team::None;
    DamageSource damageSource;

    void OnSerialize(Scheme& scheme) {
        scheme.SetAs<int32_t>(shipTeam);
        scheme.SetAll(shipName, shipLabel, damageSource);
    }
};

/// Sent on the route "ship#2/damagePart", where 2 is the ship's id.
struct ShipDamagePartArgs {
    int32_t partIndex = 0;
    DamageSource damageSource;
    float amount = 0;

    void OnSerialize(Scheme& scheme) { scheme.SetAll(partIndex, damageSource, amount); }
};

/// Everything that a game needs to show another player's jet. Currently not sent.
struct JetCreateArgs {
    std::string id, playerName, matchJetDataJson, playerCountryCode;
    int64_t playerXp = 0;
    int32_t spawnIndex = 0, score = 0;
    Engine::Quaternion rotation;
    Engine::Vector3 position;
    Team team = Team::None;

    void OnSerialize(Scheme& scheme) {
        scheme.SetAll(id, playerName, matchJetDataJson, playerCountryCode, playerXp, spawnIndex, score, rotation,
                      position);
        scheme.SetAs<int32_t>(team);
    }
};

}  // namespace Stratolance::Match
