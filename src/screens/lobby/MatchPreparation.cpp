/*
 * Fills the loadout rows and the fuel tank of a screen from which a match starts, and works out
 * the bonus shown for using fuel. Nothing is stored here: the click handlers live in the caller's
 * subscriptions, and the fuel values are read afresh from caches and configs, so a caller has to
 * call ShowMatchFuel again after they change.
 */
#include "screens/lobby/MatchPreparation.h"

#include "data/RemoteConfigCollection.h"
#include "data/economy/EnergyData.h"
#include "data/match/MatchmakingData.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "screens/inventory/LoadoutViewController.h"

namespace Stratolance {

void SetupLoadouts(const LoadoutRows& rows, ViewController& screen, const ScreenServices& services,
                   const std::function<bool()>& isLocked, Engine::Subscriptions& subscriptions) {
    for (auto [loadout, type] : rows) {
        loadout->SetTitle(Dravo::LocalizationManager::GetLocalizedString(TitleKeyOf(type)));
        loadout->SetSlotCount(type == ConsumableType::Countermeasure
                                  ? MetagameConsumablesCache::MaxCountermeasureLoadoutAmount
                                  : MetagameConsumablesCache::MaxLoadoutAmount);
        // The handler outlives this call. It holds its own copy of isLocked, which it asks at each
        // click, but only references to screen and services, so both must live as long as the
        // subscriptions.
        subscriptions += loadout->OnSlotClicked.Subscribe([&screen, &services, isLocked, type = type](size_t slot) {
            if (isLocked()) return;
            auto popup = services.factory.CreateLoadoutViewController();
            if (type == ConsumableType::Missile) popup->ShowMissiles(slot);
            if (type == ConsumableType::Enhancement) popup->ShowEnhancements(slot);
            if (type == ConsumableType::Countermeasure) popup->ShowCountermeasures(slot);
            screen.PresentViewController(std::move(popup));
        });
    }
}

void ShowMatchFuel(FuelTankView& tank, const ScreenServices& services) {
    const MetagameEnergyCache& energy = *services.caches.energy;
    tank.SetupDivAduz(services.caches.player->HasDivAduzPass());
    tank.SetGlowFillRatio(0);
    // The lower bound of 1 avoids a division by zero. With 5 charges at most, 3 left and 1 per
    // match, the steady ratio is 0.4 and the blinking one 0.6.
    const float charge = 1.0f / float(std::max(1, energy.MaxChargesRaw()));
    tank.SetFillRatio(float(std::max(0, energy.Charges() - services.configs.Energy().ChargesPerMatch())) * charge);
    tank.SetBlinkingFillRatio(float(energy.Charges()) * charge);
    if (energy.HasUnlimitedEnergy()) {
        tank.ShowUnlimitedFuel();
    } else {
        tank.ShowNormalFuel();
    }
}

int FuelBonusFactor(const MatchmakingData& matchmaking) {
    return int(std::max(matchmaking.ConsumedEnergyXPMultiplier(), matchmaking.ConsumedEnergySoftCurrencyMultiplier()));
}

}  // namespace Stratolance
