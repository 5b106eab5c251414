#pragma once

#include <vector>

#include "engine/audio/Audio.h"
#include "scenes/combat/Display.h"

/// What a fight sounds like from the player's seat.
class CombatSounds {
public:
    explicit CombatSounds(const std::vector<ShownJet>& jets);

    void Explosion(Engine::Vector3 place);
    /// Once a frame.
    void Update();

private:
    /// Lets an event be heard from a place where nothing is.
    uint64_t At(Engine::Vector3 place);

    const std::vector<ShownJet>& jets;
    std::vector<uint64_t> sources;
    std::vector<Engine::SoundObject*> places;
    size_t nextPlace = 0;
    Engine::Subscriptions subscriptions;
    bool locked = false, warned = false;
};
