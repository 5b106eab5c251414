/*
 * Keeps a second count of the jet's items that goes down only when the server reports a use.
 * OnEnable copies the current amounts, and Take lowers them as reports come in. While the jet
 * lives, the amounts the player sees are left alone. Restore overwrites them with the server's
 * count when the jet is destroyed or revived, and again for each report that arrives while it is
 * destroyed.
 */
#include "match/jets/sync/JetStockSystem.h"

#include "match/jets/input/InputComponent.h"
#include "match/jets/state/HealthComponent.h"
#include "match/jets/state/Identity.h"
#include "match/jets/sync/JetRollbackSystem.h"
#include "match/jets/weapons/ConsumableSystem.h"
#include "match/jets/weapons/JetEnhancementSystem.h"
#include "match/net/Router.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<JetStockSystem> registered;

void JetStockSystem::OnEnable() {
    // The copies are matched to the slots by index, so they start afresh and rely on the slots
    // keeping their number and order while the system is enabled.
    missiles.clear();
    enhancements.clear();
    for (auto& slot : missileReloadComponent->Slots()) missiles.push_back(slot.ammo);
    for (auto& slot : enhancementComponent->Slots()) enhancements.push_back(slot.amount);
    countermeasures = countermeasureComponent->amount;

    Router& router = *MatchContext::Current().router;
    const JetRoutes routes(idComponent->jetIndex);
    // The event comes through JetRollbackSystem because that one keeps its route while the jet is
    // destroyed, when late shots still have to be counted.
    subscriptions += jetRollbackSystem->OnShotReported.Subscribe([this](const JetShootMissileArgs& shot) {
        if (shot.shotIndex % InputComponent::ShotsPerRequest != 0) return;  // an extra missile of an earlier shot
        auto& slots = missileReloadComponent->Slots();
        const auto slot = std::ranges::find(slots, shot.missileId, &MissileReloadComponent::Slot::missileId);
        if (slot != slots.end()) Take(missiles[size_t(slot - slots.begin())]);
    });
    subscriptions += router.RegisterRoute(routes.useFlare, [this](const Peer&, int) { Take(countermeasures); });
    subscriptions +=
        router.RegisterRoute<String>(routes.activateEnhancement, [this](const Peer&, int, const String& id) {
            const int slot = enhancementComponent->GetSlotIndex(id.value);
            // A negative index means that the jet has no such enhancement.
            if (slot >= 0) Take(enhancements[size_t(slot)]);
        });
    subscriptions += healthComponent->OnDestroyed.Subscribe([this](const DamageSource*) { Restore(); });
    subscriptions += healthComponent->OnRevived.Subscribe([this] { Restore(); });
}

void JetStockSystem::Take(int32_t& amount) {
    --amount;
    if (!healthComponent->IsAlive()) Restore();  // used just before the jet was destroyed
}

void JetStockSystem::Restore() {
    // This is a copy. The corrected slots take effect through SetSlots, unlike the enhancements
    // below, which are changed in place.
    auto slots = missileReloadComponent->Slots();
    for (size_t i = 0; i < slots.size(); ++i) {
        if (!slots[i].infinite) Correct(slots[i].missileId, slots[i].ammo, missiles[i]);
    }
    missileReloadComponent->SetSlots(std::move(slots));
    Correct(countermeasureComponent->countermeasureId, countermeasureComponent->amount, countermeasures);
    for (size_t i = 0; i < enhancements.size(); ++i) {
        auto& slot = enhancementComponent->Slots()[i];
        Correct(slot.enhancement.id, slot.amount, enhancements[i]);
    }
}

// The consumable system gets the difference: 4 shown and 3 right gives 1, while 3 shown and 5
// right gives -2. The count can fall below zero if more uses are reported than there were items,
// so it is raised to zero first.
void JetStockSystem::Correct(const std::string& id, int32_t& amount, int32_t right) {
    right = std::max(right, 0);
    if (amount == right) return;
    consumableSystem->Correct(id, amount - right);
    amount = right;
}

}  // namespace Stratolance::Match
