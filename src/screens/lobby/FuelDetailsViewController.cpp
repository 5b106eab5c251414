#include "screens/lobby/FuelDetailsViewController.h"

#include "core/audio/AudioManager.h"
#include "core/utilities/FormatUtils.h"
#include "screens/lobby/EnergyRefill.h"

namespace Stratolance {

static const Engine::RegisterComponents<FuelDetailsView> fuelDetailsRegistered;

void FuelDetailsView::Describe(Engine::Fields& fields) {
    fields("closeButton", closeButton)("ok1Button", ok1Button)("ok2Button", ok2Button)("backdrop", backdrop);
    fields("fullTankView", fullTankView)("nonFullTankView", nonFullTankView)("unlimitedTankView", unlimitedTankView);
    fields("playerTankView", playerTankView)("playerRefillTankView", playerRefillTankView);
    fields("playerUnlimitedTankView", playerUnlimitedTankView)("timeUntilFreeFuelText", timeUntilFreeFuelText);
    fields("timeWithUnlimitedFuel", timeWithUnlimitedFuel)("buyRefillButton", buyRefillButton);
    fields("buyRefillAmount", buyRefillAmount)("chargesText", chargesText);
}

FuelDetailsViewController::FuelDetailsViewController(const ScreenServices& services) : ScreenServices(services) {
    UseAutomaticSounds = false;
    SetupView();
}

void FuelDetailsViewController::SetupView() {
    const MetagameEnergyCache& energy = *caches.energy;
    const bool unlimited = energy.HasUnlimitedEnergy(), full = !unlimited && energy.Charges() >= energy.MaxCharges();
    view->unlimitedTankView->SetActive(unlimited);
    view->fullTankView->SetActive(full);
    view->nonFullTankView->SetActive(!unlimited && !full);
    view->playerUnlimitedTankView->ShowUnlimitedFuel();
    for (auto& tank : {view->playerTankView, view->playerRefillTankView}) {
        tank->ShowNormalFuel();
        tank->SetupDivAduz(caches.player->HasDivAduzPass());
        tank->ZeroFill();
    }
    const float charge = 1.0f / float(std::max(1, energy.MaxChargesRaw()));
    view->playerRefillTankView->SetGlowFillRatio(1);
    view->playerTankView->SetFillRatio(float(energy.Charges()) * charge);
    // The one that is on its way
    view->playerTankView->SetBlinkingFillRatio(float(energy.Charges() + 1) * charge);
    view->chargesText->SetText(FormatUtils::FormatInteger(energy.Charges()) + "/" +
                               FormatUtils::FormatInteger(energy.MaxCharges()));
    const auto price = EnergyRefillPrice(*this);
    view->buyRefillButton->Owner().SetActive(price.has_value() && requestors);
    if (price) {
        view->buyRefillAmount->SetText(
            Dravo::LocalizationManager::GetLocalizedString("fuelRefillNow", PriceTag(*price)));
    }
    ShowTime();
}

void FuelDetailsViewController::ShowTime() {
    using Dravo::LocalizationManager;
    const MetagameEnergyCache& energy = *caches.energy;
    if (energy.HasUnlimitedEnergy()) {
        view->timeWithUnlimitedFuel->SetText(LocalizationManager::GetLocalizedString(
            "fuelUnlimitedTimeEndsIn", FormatUtils::TimeSpanLong(energy.UnlimitedEnergyTimeRemaining())));
    } else {
        view->timeUntilFreeFuelText->SetText(LocalizationManager::GetLocalizedString(
            "fuelNextSlotRefill", FormatUtils::TimeSpanLong(energy.FreeRechargeTimeRemaining())));
    }
}

void FuelDetailsViewController::Present() {
    AudioManager::SendAudioEvent(SoundEvents::ScreenOpened);
    subscriptions += caches.energy->AddCacheObserverCallback([this](const auto&) { SetupView(); }, true);
    subscriptions += view->OnTimePassed.Subscribe([this] { ShowTime(); });
    for (auto& button : {view->closeButton, view->backdrop, view->ok1Button, view->ok2Button}) {
        subscriptions += button->OnClick.Subscribe([this] { Close(); });
    }
    subscriptions += view->buyRefillButton->OnClick.Subscribe([this] { BuyRefill(); });
}

void FuelDetailsViewController::BuyRefill() {
    view->buyRefillButton->SetInteractable(false);
    const auto unlock = WhileAlive([this] { view->buyRefillButton->SetInteractable(true); });
    if (!BuyEnergyRefill(*this, *this, WhileAlive([this] { Close(); }), unlock)) SelfDismiss();
}

void FuelDetailsViewController::Close() {
    AudioManager::SendAudioEvent(SoundEvents::ScreenClosed);
    view->Hide(WhileAlive([this] { SelfDismiss(); }));
}

}  // namespace Stratolance
