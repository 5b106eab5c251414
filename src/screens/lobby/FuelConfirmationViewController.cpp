/*
 * Offers a choice between playing with too little fuel and buying a refill first. SetupView stores
 * the action and fills the popup, and Present connects the buttons. Both ways into the match end
 * in Play, which leaves the action to run after the popup's dismissal.
 */
#include "screens/lobby/FuelConfirmationViewController.h"

#include "data/RemoteConfigCollection.h"
#include "screens/lobby/EnergyRefill.h"
#include "screens/lobby/MatchPreparation.h"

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
    // The divisor is kept at 1 or more, so a maximum of 0 can't divide by zero. With 3 charges and
    // a raw maximum of 5, the ratio is 0.6.
    tank.SetFillRatio(float(energy.Charges()) / float(std::max(1, energy.MaxChargesRaw())));
    view->fuelMessage->SetText(Dravo::LocalizationManager::GetLocalizedString("fuelConfirmationMessage",
                                                                              FuelBonusFactor(configs.Matchmaking())));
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
    // The action has to be in place before Close starts the dismissal.
    AfterDismiss.Add(onPlay);
    Close();
}

void FuelConfirmationViewController::RefillAndPlay() {
    // Both buttons stay locked until the server answers, so a second tap can't buy again or start
    // the match early. A refusal unlocks them.
    SetLocked(true);
    if (!BuyEnergyRefill(*this, *this, WhileAlive([this] { Play(); }), WhileAlive([this] { SetLocked(false); }))) {
        // No request was sent, so the popup closes without starting the match.
        Close();
    }
}

void FuelConfirmationViewController::SetLocked(bool locked) {
    view->playButton->SetInteractable(!locked);
    view->refillButton->SetInteractable(!locked);
}

}  // namespace Stratolance
