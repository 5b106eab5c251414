/*
 * Builds aircraft models that hold just weapon ports and a trigger collider. A collection hands
 * out one look per aircraft id, and the look creates an entity below the given parent, whose Build
 * fills it from a shape. Shapes are computed once per id and shared by the whole process behind a
 * lock. Build must run before the other methods of the model, because they index its port lists
 * and dereference the CollisionReference that it adds.
 */
#include "match/jets/model/HeadlessAircraft.h"

#include <mutex>

#include "art/JetModel.h"
#include "data/game/GameUtils.h"
#include "engine/physics/Collider.h"
#include "match/jets/state/CollisionReference.h"

namespace Stratolance::Match {

using Engine::Entity;
using Engine::Vector3;

const Engine::RegisterComponents<ServerGameplayAircraftVisualsController> registered;

namespace {

/// The parts of an aircraft's shape that matches need. It never changes, so all rooms of a server share it.
struct Shape {
    std::vector<Vector3> gunPorts, missilePorts;
    std::shared_ptr<const Engine::CollisionMesh> hull;

    explicit Shape(const Art::JetModel& model)
        : gunPorts(model.gunPorts),
          missilePorts(model.missilePorts),
          hull(std::make_shared<Engine::CollisionMesh>(model.hull)) {}

    static std::shared_ptr<const Shape> Of(const std::string& aircraftId) {
        static std::mutex lock;
        static std::map<std::string, std::shared_ptr<const Shape>> shapes;
        std::lock_guard guard(lock);
        // A new id inserts a null pointer, which the next line fills while the lock is still held,
        // so two rooms that ask at once build the shape only once. If building throws, the entry
        // stays null and the next call tries again.
        auto& shape = shapes[aircraftId];
        if (!shape) shape = std::make_shared<Shape>(Art::JetModel(Art::JetRecipe::For(aircraftId)));
        return shape;
    }
};

std::vector<Entity*> MakePorts(const char* name, const std::vector<Vector3>& places, Entity& model) {
    std::vector<Entity*> ports;
    for (Vector3 place : places) {
        Entity& port = Entity::Create(name, &model);
        port.SetLocalPosition(place);
        ports.push_back(&port);
    }
    // Turn divides by the number of ports, so the list must not be empty. An aircraft without
    // ports fires from the origin of its model.
    if (ports.empty()) ports.push_back(&model);
    return ports;
}

// The cast to unsigned keeps the index valid when the counter has become negative: with 4 ports, 5
// gives port 1 and -1 gives 4294967295 % 4 = port 3.
size_t Turn(int count, size_t ports) {
    return size_t(uint32_t(count)) % ports;
}

}  // namespace

void ServerGameplayAircraftVisualsController::Build(const std::string& aircraftId) {
    const auto shape = Shape::Of(aircraftId);
    Owner().SetLayer(int(Layer::Plane));
    auto& collider = Owner().Add<Engine::MeshCollider>();
    collider.SetMesh(shape->hull);
    collider.SetConvex(true);
    collider.SetTrigger(true);
    Owner().Add<CollisionReference>();
    gunPorts = MakePorts("GunPort", shape->gunPorts, Owner());
    missilePorts = MakePorts("MissilePort", shape->missilePorts, Owner());
}

void ServerGameplayAircraftVisualsController::Setup(Entity& collisionEntity) {
    GetJetCollisionReference().owner = &collisionEntity;
}
Entity& ServerGameplayAircraftVisualsController::NextMissilePortTransform(int missileCount) {
    return *missilePorts[Turn(missileCount, missilePorts.size())];
}
Entity& ServerGameplayAircraftVisualsController::NextGunSlotTransform(int bulletCount) {
    return *gunPorts[Turn(bulletCount, gunPorts.size())];
}
CollisionReference& ServerGameplayAircraftVisualsController::GetJetCollisionReference() {
    return *Owner().Get<CollisionReference>();
}

class HeadlessAircraftCollection::Visual : public IAircraftVisual {
public:
    explicit Visual(std::string id) : id(std::move(id)) {}

    const std::string& Id() const override { return id; }
    // Nothing is awaited here, so the ports and the collider exist before the task delivers the
    // model.
    Engine::Task<Engine::Ref<Entity>> NewGameplayModel(Entity& parent) const override {
        Entity& model = Entity::Create("Aircraft", &parent);
        model.Add<ServerGameplayAircraftVisualsController>().Build(id);
        co_return &model;
    }

private:
    std::string id;
};

HeadlessAircraftCollection::HeadlessAircraftCollection() = default;
HeadlessAircraftCollection::~HeadlessAircraftCollection() = default;

// Creates a look on the first request for an id, without checking that the id is known. The map
// holds pointers, so references returned earlier stay valid while it grows.
const IAircraftVisual& HeadlessAircraftCollection::GetAircraftVisual(std::string_view id) const {
    auto known = visuals.find(id);
    if (known == visuals.end()) {
        known = visuals.emplace(std::string(id), std::make_unique<Visual>(std::string(id))).first;
    }
    return *known->second;
}

}  // namespace Stratolance::Match
