/*
 * Builds the visible ships and animates their damage. ShipsShow equips the controller's ships with
 * visuals and sounds; ShipVisuals then creates a child entity with the hull and parts, and reacts
 * when parts or the ship are destroyed. Meshes come from a cache of models by name. One part index
 * is used for the ship's parts, the model's parts, the rotators and the fires, so their order has
 * to agree.
 */
#include "match/control/ships/show/ShipVisuals.h"

#include <map>

#include "engine/render/Particles.h"
#include "engine/world/EntityLoader.h"
#include "match/control/ships/ShipShape.h"
#include "match/control/ships/show/FinishLineVFX.h"
#include "match/control/ships/show/ShipAudioSystem.h"
#include "match/jets/player/SmoothMotion.h"

namespace Stratolance::Match {

using Engine::Entity;
using Engine::MeshRenderer;
using Engine::Vector3;

const Engine::RegisterComponents<SimpleRotator, ShipExplosion, ShipVisuals, ShipsShow> registered;

// SimpleRotator

void SimpleRotator::Describe(Engine::Fields& fields) {
    fields("_axis", axis)("_rotationSpeed", rotationSpeed)("_rotationRandomMax", rotationRandomMax);
    fields("_randomRotation", randomRotation)("_renderer", renderer);
}

void SimpleRotator::OnCreate() {
    if (!renderer) renderer = Get<Engine::Renderer>();
    hasRenderer = bool(renderer);
    // A speed of 0 in the fields leaves a speed that was set through SetRotationSpeed as it is.
    if (rotationSpeed != 0) actualRotation = rotationSpeed;
    if (randomRotation) actualRotation = GetWorld().Randoms().Range(rotationSpeed, rotationRandomMax);
}

void SimpleRotator::OnFrame() {
    const float delta = GetWorld().Time().Delta();
    if (slowing != 0) {
        const float slower = actualRotation + slowing * delta;
        // The product is negative while the speed still has its old direction. From 900 with a
        // slowing of -900, a frame of 0.1 seconds gives 810; once the result reaches or passes 0,
        // the rotation stops. This works for negative speeds too.
        actualRotation = slower * slowing < 0 ? slower : 0;
        if (actualRotation == 0) slowing = 0;
    }
    // Comes after the slowing, so that a rotator also runs down while it is out of view.
    if (hasRenderer && renderer && !renderer->Visible()) return;
    Owner().SetLocalRotation(Owner().LocalRotation() * Engine::Quaternion::AngleAxis(actualRotation * delta, axis));
}

// ShipExplosion

void ShipExplosion::OnEnable() {
    // The entity is a parameter and not a capture, because a coroutine keeps its parameters but
    // not the captures of its lambda.
    static constexpr auto Vanish = [](Entity& explosion) -> Engine::Routine {
        co_await Engine::Seconds{8};
        explosion.Destroy();
    };
    StartRoutine(Vanish(Owner()));
}

// ShipVisuals

namespace {

/// Models by name, and their material. All ships of a type share them.
struct Models {
    std::map<std::string, std::unique_ptr<Art::ShipModel>> byName;
    std::shared_ptr<Engine::Material> material;

    const Art::ShipModel& Get(const std::string& name) {
        // A new name first gets a null entry, which is filled once and then reused. The models are
        // held by pointer and never removed here, so the returned reference stays valid when
        // others are added.
        auto& model = byName[name];
        if (!model) model = std::make_unique<Art::ShipModel>(ShipShape::RecipeOf(name));
        return *model;
    }
};
const Engine::WorldLocal<Models> models;

MeshRenderer& Show(const std::shared_ptr<Engine::Mesh>& mesh, const char* name, Entity& parent, Vector3 position = {}) {
    // Created on first use and then shared by all these renderers, so a change to it would show on
    // every ship.
    if (!models->material) models->material = Engine::Material::Create("Lit");
    Entity& entity = Entity::Create(name, &parent);
    entity.SetLocalPosition(position);
    auto& renderer = entity.Add<MeshRenderer>();
    renderer.mesh = mesh;
    renderer.SetSharedMaterial(models->material);
    return renderer;
}

// Needs two body meshes in the model, the detailed one first. The lights are attached to the near
// mesh's entity.
void ShowBody(const Art::ShipModel& shape, Entity& parent) {
    auto& group = parent.Add<Engine::LodGroup>();
    group.radius = Length(shape.body[0]->bounds.extents);
    MeshRenderer &near = Show(shape.body[0], "Near", parent), &far = Show(shape.body[1], "Far", parent);
    group.SetLevels({{0.15f, {&near}}, {0.001f, {&far}}});
    Engine::MakeFromTemplate("match/effects/ShipLights", &near.Owner());
}

/// Makes a model fall with increasing speed, nose down. It has to reach the ground from any height within the eight
/// seconds after which the ship is removed.
Engine::Routine FallDown(Engine::Ref<Entity> model) {
    constexpr float Acceleration = 25;
    for (float speed = 0; model;) {
        co_await Engine::NextFrame{};
        const float delta = Engine::World::Current().Time().Delta();
        // The speed grows before the move. After eight seconds the model has fallen about 25 * 8 *
        // 8 / 2 = 800 units.
        speed += Acceleration * delta;
        // The model may have been destroyed while the routine waited for the frame, so the loop's
        // own check isn't enough.
        if (!model) co_return;
        model->SetPlace(model->Position() + Vector3{0, -speed * delta, 0},
                        model->Rotation() * Engine::Quaternion::Euler(4 * delta, 0, 7 * delta));
    }
}

}  // namespace

// Shows all parts of the model but not their spinners, which only ShowPart adds. It needs no Ship
// component.
void ShowShip(const std::string& name, Entity& parent) {
    const Art::ShipModel& shape = models->Get(name);
    ShowBody(shape, parent);
    for (const Art::ShipModel::Part& part : shape.parts) Show(part.mesh, "Part", parent, part.position);
}

void ShipVisuals::OnCreate() {
    model = &Entity::Create("Visuals", &Owner());
    ship->SetVisuals(model.Get());
    ShowBody(models->Get(ship->Model()), *model);
    // Both lists get their full size before ShowPart runs, because it stores rotators by index and
    // the event handlers read both lists by index.
    rotators.resize(ship->ShipParts().size());
    aftermaths.resize(ship->ShipParts().size());
    for (size_t i = 0; i < rotators.size(); ++i) ShowPart(int(i), *model);
    subscriptions += ship->OnDestroyed.Subscribe([this](auto&&...) { HandleDestroyed(); });
}

void ShipVisuals::OnStart() {
    if (SmoothMotion* motion = Motion()) motion->Add(Owner(), *model);
}

SmoothMotion* ShipVisuals::Motion() {
    auto& motions = ComponentsContainer<SmoothMotion>::ListIterator();
    return motions.empty() ? nullptr : motions.front();
}

void ShipVisuals::ShowPart(int index, Entity& parent) {
    static constexpr float PropellerSpeed = 900, AntennaSpeed = 40;
    ShipPart& shipPart = *ship->ShipParts()[size_t(index)];
    // An inactive part gets no mesh and no subscriptions, and its rotator stays null.
    if (!shipPart.Owner().ActiveSelf()) return;
    const Art::ShipModel::Part& shape = models->Get(ship->Model()).parts[size_t(index)];
    Entity& part = Show(shape.mesh, "Part", parent, shape.position).Owner();
    if (shape.spinner) {
        MeshRenderer& renderer = Show(shape.spinner, "Spinner", part, shape.spinnerPosition);
        auto& rotator = renderer.Owner().Add<SimpleRotator>();
        rotator.SetAxis(shape.spinnerAxis);
        // The axis tells the kinds of spinner apart: one that points up, such as {0, 1, 0}, turns
        // at 40 degrees per second, and one along {0, 0, 1} at 900.
        rotator.SetRotationSpeed(shape.spinnerAxis.y > 0.5f ? AntennaSpeed : PropellerSpeed);
        rotators[size_t(index)] = &rotator;
    }
    subscriptions +=
        shipPart.OnDestroyed.Subscribe([this](int which, const DamageSource*) { HandlePartDestroyed(which); });
    // The speed is captured by value, since SlowDown brings the rotator's own speed to 0 and the
    // original couldn't be read back from it.
    subscriptions += shipPart.OnRevive.Subscribe(
        [speed = shape.spinnerAxis.y > 0.5f ? AntennaSpeed : PropellerSpeed, this](int which) {
            if (auto rotator = rotators[size_t(which)].Get()) rotator->SetRotationSpeed(speed);
        });
}

void ShipVisuals::HandlePartDestroyed(int index) {
    if (auto rotator = rotators[size_t(index)].Get()) rotator->SlowDown();
    auto& aftermath = aftermaths[size_t(index)];
    // The fire is created the first time the part is destroyed. If the part is revived and
    // destroyed again, the same fire is played again.
    if (!aftermath) {
        aftermath = Engine::MakeFromTemplate("match/effects/PartFire", model.Get()).Get<Engine::ParticleSystem>();
        aftermath->Owner().SetLocalPosition(models->Get(ship->Model()).parts[size_t(index)].position);
    }
    aftermath->Play();
}

void ShipVisuals::HandleDestroyed() {
    // Created without a parent, so the explosion stays where the ship was hit while the model
    // falls.
    Engine::MakeFromTemplate("match/effects/ShipExplosion").SetPosition(Owner().Position());
    if (ship->Get<PayloadShip>()) {
        // Removed from SmoothMotion first, so that FallDown alone moves the model from here on.
        if (SmoothMotion* motion = Motion()) motion->Remove(*model);
        StartRoutine(FallDown(model));
        // The fires of a payload ship aren't stopped. They are children of the model and fall with
        // it.
        return;
    }
    for (auto& aftermath : aftermaths) {
        if (aftermath) aftermath->StopEmitting();
    }
}

// ShipsShow

void ShipsShow::OnCreate() {
    auto equip = [](Ship& ship) {
        ship.Owner().Add<ShipVisuals>();
        // Added before ShipAudioSystem, which uses the culling component as soon as it is enabled.
        ship.Owner().Add<AudioCullingComponent>();
        ship.Owner().Add<ShipAudioSystem>();
    };
    auto& controller = *Get<GameplayShipsController>();
    for (auto& ship : controller.PayloadShips()) equip(*ship);
    for (auto& ship : controller.SkirmishShips()) equip(*ship);
    // The finish lines wait for this event because Show reads the ship's path, which has to be set
    // up by then. Only active payload ships get one.
    finishLine = controller.OnSetupFinish.Subscribe([](GameplayShipsController& ships) {
        for (auto& ship : ships.ActiveShips()) {
            if (!ship->Get<PayloadShip>()) continue;
            Engine::MakeFromTemplate("match/effects/FinishLine").Get<FinishLineVFX>()->Show(*ship);
        }
    });
}

}  // namespace Stratolance::Match
