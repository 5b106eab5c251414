#include "screens/lobby/FuelConfirmationViewController.h"

#include "data/RemoteConfigCollection.h"
#include "data/match/MatchmakingData.h"
#include "screens/lobby/EnergyRefill.h"

namespace Stratolance {

const Engine::RegisterComponents<FuelConfirmationView> registered;

void FuelConfirmationView::Describe(Engine::Fields& fields) {
    fields("closeButton", closeButton)("backdrop", backdrop)("playButton", playButton)("refillButton", refillButton);
    fields("playerRefillTankView", playerRefillTankView)("fuelMessage", fuelMessage);
    fields("buyRefillAmount", buyRefillAmount);
}

void FuelConfirmationViewController::SetupView(std::function<void()> action) {
    onPlay = std::move(action);
    const MetagameEnergyCache& energy = *caches.energy;
    FuelTankView& tank = *view->playerRefillTankView;
    tank.ShowNormalFuel();
    tank.SetupDivAduz(caches.player->HasDivAduzPass());
    tank.ZeroFill();
    tank.SetFillRatio(float(energy.Charges()) / float(std::max(1, energy.MaxChargesRaw())));
    const MatchmakingData& matches = configs.Matchmaking();
    view->fuelMessage->SetText(Dravo::LocalizationManager::GetLocalizedString(
        "fuelConfirmationMessage",
        int(std::max(matches.ConsumedEnergyXPMultiplier(), matches.ConsumedEnergySoftCurrencyMultiplier()))));
    const auto price = EnergyRefillPrice(*this);
    view->refillButton->Owner().SetActive(price.has_value());
    if (price) view->buyRefillAmount->SetText(PriceTag(*price));
}

void FuelConfirmationViewController::Present() {
    CloseOnClick({view->closeButton, view->backdrop});
    subscriptions += view->playButton->OnClick.Subscribe([this] { Play(); });
    subscriptions += view->refillButton->OnClick.Subscribe([this] { RefillAndPlay(); });
}

void FuelConfirmationViewController::Play() {
    AfterDismiss.Add(onPlay);
    Close();
}

void FuelConfirmationViewController::RefillAndPlay() {
    SetLocked(true);
    if (!BuyEnergyRefill(*this, *this, WhileAlive([this] { Play(); }), WhileAlive([this] { SetLocked(false); }))) {
        Close();
    }
}

void FuelConfirmationViewController::SetLocked(bool locked) {
    view->playButton->SetInteractable(!locked);
    view->refillButton->SetInteractable(!locked);
}

}  // namespace Stratolance
