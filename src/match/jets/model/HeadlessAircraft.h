#pragma once

#include <map>
#include <memory>
#include <vector>

#include "match/jets/model/AircraftVisual.h"

namespace Stratolance::Match {

/// An aircraft's model for matches that aren't drawn. It has only weapon ports and a collider.
class ServerGameplayAircraftVisualsController : public Engine::Component, public IGameplayAircraftVisuals {
public:
    /// Creates the ports and the collider. Call it right after adding the component.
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

/// Creates models that aren't drawn. Their colliders have the same shape as the visible aircraft.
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
