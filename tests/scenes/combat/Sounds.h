#pragma once

#include <vector>

#include "engine/audio/Audio.h"
#include "match/jets/state/MissileComponent.h"
#include "scenes/combat/Display.h"

/// What a fight sounds like from the player's seat.
class CombatSounds {
public:
    explicit CombatSounds(const std::vector<ShownJet>& jets);

    /// Once a frame.
    void Update();

private:
    void ListenTo(const ShownJet& shown);
    void ListenTo(Stratolance::Match::MissileComponent& missile);

    const std::vector<ShownJet>& jets;
    /// Of the player's jet.
    uint64_t source;
    /// Pooled ones that were fired at least once.
    std::vector<const Stratolance::Match::MissileComponent*> missiles;
    Engine::Subscriptions subscriptions;
    bool locked = false, warned = false;
};
