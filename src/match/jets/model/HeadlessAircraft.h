#pragma once

#include <map>
#include <memory>
#include <vector>

#include "match/jets/model/AircraftVisual.h"

namespace Stratolance::Match {

/// The model of an aircraft that nobody looks at: the ports of its weapons and a body to hit.
class ServerGameplayAircraftVisualsController : public Engine::Component, public IGameplayAircraftVisuals {
public:
    /// Called by whoever makes the model.
    void Build(const std::string& aircraftId);

    void Setup(Engine::Entity& collisionEntity) override;
    Engine::Entity& NextMissilePortTransform(int missileCount) override;
    Engine::Entity& NextGunSlotTransform(int bulletCount) override;
    Engine::Entity& GetJetTransform() override { return Owner(); }
    CollisionReference& GetJetCollisionReference() override;
    Engine::Entity& GetModelObject() override { return Owner(); }

private:
    std::vector<Engine::Entity*> missilePorts, gunPorts;
};

/// Gives every aircraft such a model, of the same shape as the one that players see.
class HeadlessAircraftCollection : public IAircraftVisualCollection {
public:
    HeadlessAircraftCollection();
    ~HeadlessAircraftCollection() override;
    const IAircraftVisual& GetAircraftVisual(std::string_view id) const override;

private:
    class Visual;
    mutable std::map<std::string, std::unique_ptr<Visual>, std::less<>> visuals;
};

}  // namespace Stratolance::Match
