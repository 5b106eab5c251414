#pragma once

#include "match/jets/JetSystemsController.h"
#include "scenes/Island.h"

/// An aircraft as it is seen: drawn where its jet is between two ticks, with moving flaps, flames and vapour.
class JetLook {
public:
    JetLook(const Stratolance::Match::JetSystemsController& jet, const char* aircraft);

    Engine::Entity& Root() const { return *model.root; }
    /// Once a frame, when it stands where it is drawn.
    void Update(float seconds);

private:
    const Stratolance::Match::JetSystemsController* jet;
    IslandScene::Jet model;
    Engine::ParticleSystem* smoke;
    float roll = 0, pitch = 0, yaw = 0;
};
