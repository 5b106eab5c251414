/*
 * Listens to a jet's flares, missiles and enhancements, keeps one tally per consumable id and
 * passes each use on through its own events. The tally is raised before the event, so listeners
 * already see the new number.
 */
#include "match/jets/weapons/ConsumableSystem.h"

#include "match/jets/weapons/JetEnhancementSystem.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<ConsumableSystem> registered;

void ConsumableSystem::OnEnable() {
    subscriptions += countermeasureComponent->OnShot.Subscribe([this](const std::string& id) {
        Count(id);
        OnFlareConsumed(id);
    });
    subscriptions += missileReloadComponent->OnShot.Subscribe(
        [this](const MissileReloadComponent::Slot& slot, TargetableComponent* target) {
            Count(slot.missileId);
            OnMissileConsumed(slot.missileId, target);
        });
    subscriptions +=
        jetEnhancementSystem->OnEnhancementActivated.Subscribe([this](const std::string& id, IEnhancementEffect*) {
            Count(id);
            OnEnhancementConsumed(id);
        });
}

void ConsumableSystem::Count(const std::string& id) {
    // A use without an id isn't counted, but its event is still raised.
    if (!id.empty()) ++usedConsumables[id];
}

}  // namespace Stratolance::Match
