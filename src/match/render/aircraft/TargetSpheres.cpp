/*
 * Keeps a pool of sphere entities and, in each late frame, places one at the aiming point of each
 * visible target of the AutoShootSystem. The pool only grows; surplus spheres are hidden and
 * reused.
 */
#include "match/render/aircraft/TargetSpheres.h"

#include "engine/world/EntityLoader.h"
#include "match/control/debug/CheatData.h"
#include "match/jets/weapons/AutoShootSystem.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<TargetSpheres> registered;

void TargetSpheres::OnLateFrame() {
    const bool wanted = CheatData::Instance().showTargetSphere;
    // Once spheres exist, the loop must run even with the option off, because it hides them.
    if (!wanted && spheres.empty()) return;
    auto aim = Get<AutoShootSystem>();
    const size_t count = wanted && aim ? aim->VisibleTargets().size() : 0;
    while (spheres.size() < count)
        spheres.emplace_back(&Engine::MakeFromTemplate("match/effects/TargetSphere", &Owner()));
    for (size_t i = 0; i < spheres.size(); ++i) {
        spheres[i]->SetActive(i < count);
        // Also protects the lines below from a null aim, for which count is 0.
        if (i >= count) continue;
        const TargetableComponent& target = *aim->VisibleTargets()[i];
        const Engine::Vector3 place = aim->GetLeadingPosition(target);
        const float size = 2 * aim->TargetSphereRadius(target, place);
        spheres[i]->SetPosition(place);
        spheres[i]->SetLocalScale({size, size, size});
    }
}

}  // namespace Stratolance::Match
