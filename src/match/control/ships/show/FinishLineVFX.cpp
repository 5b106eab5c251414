/*
 * Places a light effect at the last point of a ship's path and emits particles around a circle
 * there. Show turns the effect along the path's last segment and picks the colour; OnFrame then
 * emits until the ship has no parts left alive.
 */
#include "match/control/ships/show/FinishLineVFX.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<FinishLineVFX> registered;

void FinishLineVFX::Describe(Engine::Fields& fields) {
    fields("attackerColor", attackerColor)("defenderColor", defenderColor)("particleSystems", particleSystems);
    fields("radius", radius)("rate", rate);
}

void FinishLineVFX::Show(const Ship& escorted) {
    const auto points = escorted.followPath->GetPathPoints();
    // The direction needs two points. With fewer, ship stays null and OnFrame emits nothing.
    if (points.size() < 2) return;
    Owner().SetPlace(points.back(), Engine::Quaternion::LookRotation(points.back() - points[points.size() - 2]));

    const PlayerJetComponent* player = ComponentsContainer<PlayerJetComponent>::First();
    const bool attacks = player && player->Get<TeamComponent>()->team == Team::TeamId1;
    for (auto& particles : particleSystems) particles->startColor = attacks ? attackerColor : defenderColor;
    ship = &escorted;
}

void FinishLineVFX::OnFrame() {
    if (!ship || ship->AlivePartCount() == 0) return;
    // At a rate of 70 and a frame of 0.02 seconds, 1.4 lights are due: one is emitted and 0.4 is
    // kept.
    lights += rate * GetWorld().Time().Delta();
    for (; lights >= 1; --lights) {
        const float angle = GetWorld().Randoms().Range(0.0f, 2 * Engine::Pi);
        const Engine::Vector3 place{std::cos(angle) * radius, std::sin(angle) * radius, 0};
        for (auto& particles : particleSystems) particles->EmitAt(Owner().Position() + Owner().Rotation() * place);
    }
}

}  // namespace Stratolance::Match
