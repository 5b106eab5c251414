/*
 * Shows the state of the fuel tank in a popup and sells refills for diamonds or a watched video.
 * SetupView draws everything from the energy cache and runs again whenever that cache reports a
 * change, so the handlers for purchases and videos don't redraw the tanks themselves. Between
 * those changes, each frame updates the remaining time and the video offer through
 * HandleTimePassed.
 */
#include "screens/lobby/FuelDetailsViewController.h"

#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/RemoteConfigCollection.h"
#include "data/match/MatchmakingData.h"
#include "data/store/AdsData.h"
#include "metagame/energy/MetagameEnergyRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "screens/lobby/EnergyRefill.h"
#include "screens/lobby/MatchPreparation.h"
#include "screens/store/ads/AdsLimiter.h"

namespace Stratolance {

const Engine::RegisterComponents<FuelDetailsView> registered;

void FuelDetailsView::Describe(Engine::Fields& fields) {
    fields("closeButton", closeButton)("ok1Button", ok1Button)("ok2Button", ok2Button)("backdrop", backdrop);
    fields("fullTankView", fullTankView)("nonFullTankView", nonFullTankView)("unlimitedTankView", unlimitedTankView);
    fields("playerTankView", playerTankView)("playerRefillTankView", playerRefillTankView);
    fields("playerUnlimitedTankView", playerUnlimitedTankView)("timeUntilFreeFuelText", timeUntilFreeFuelText);
    fields("timeWithUnlimitedFuel", timeWithUnlimitedFuel)("buyRefillButton", buyRefillButton);
    fields("buyRefillAmount", buyRefillAmount)("chargesText", chargesText)("adsRefillButton", adsRefillButton);
    fields("fuelMessage", fuelMessage);
}

FuelDetailsViewController::FuelDetailsViewController(const ScreenServices& services) : ScreenServices(services) {
    SoundsAtClick = true;
    FadeOutSeconds = UsualFadeOut;
    // Fills the popup right away, before Present subscribes to anything.
    SetupView();
}

void FuelDetailsViewController::SetupView() {
    const MetagameEnergyCache& energy = *caches.energy;
    // Unlimited fuel takes precedence over a full tank, so exactly one of the three groups below
    // is active. With limited fuel, 5 charges of 5 count as full and 4 of 5 don't.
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
    // Share of the tank that one charge takes, measured against the raw maximum. With a raw
    // maximum of 5 and 7 slots in total, a charge is 0.2 and a refill reaches 1.4. A player with 3
    // charges sees 0.6 filled and the blinking part end at 0.8.
    const float charge = 1.0f / float(std::max(1, energy.MaxChargesRaw()));
    view->playerRefillTankView->SetGlowFillRatio(1);
    // The glow ends before the extra slots of club members, which a refill fills, too.
    view->playerRefillTankView->SetFillRatio(float(energy.MaxCharges()) * charge);
    view->playerTankView->SetFillRatio(float(energy.Charges()) * charge);
    // The next charge to arrive blinks.
    view->playerTankView->SetBlinkingFillRatio(float(energy.Charges() + 1) * charge);
    view->chargesText->SetText(FormatUtils::FormatInteger(energy.Charges()) + "/" +
                               FormatUtils::FormatInteger(energy.MaxCharges()));
    const int bonus = FuelBonusFactor(configs.Matchmaking());
    view->fuelMessage->Owner().SetActive(configs.Matchmaking().PermitStartMatchWithoutEnergy() && bonus > 1);
    view->fuelMessage->SetText(Dravo::LocalizationManager::GetLocalizedString("fuelConfirmationMessage", bonus));
    const auto price = EnergyRefillPrice(*this);
    view->buyRefillButton->Owner().SetActive(price.has_value());
    if (price) {
        view->buyRefillAmount->SetText(
            Dravo::LocalizationManager::GetLocalizedString("fuelRefillNow", PriceTag(*price)));
    }
    view->adsRefillButton->SetCaption(
        Dravo::LocalizationManager::GetLocalizedString("watchAd", TextUtils::GetIconMesh(TextUtils::IconGas)));
    OfferVideo();
    ShowTime();
}

// Shows the video button if videos are enabled for this placement, and makes it clickable only if
// one can be watched now: the tank isn't at its maximum, the limit isn't reached and a video is
// available.
void FuelDetailsViewController::OfferVideo() {
    const std::string name = energyRefillAdPlacement.GetName();
    // The pointers are tested first because `ads` and `adsLimiter` can be null. `offered` starts
    // with `enabled`, so it doesn't touch them in that case either.
    const bool enabled = ads && adsLimiter && configs.AdsData().Config().enabled &&
                         configs.AdsData().GetAdsLimitByPlacement(name).enabled;
    const bool offered = enabled && caches.energy->Charges() != caches.energy->MaxCharges() &&
                         adsLimiter->IsPossibleToWatchAds(name) && ads->HasVideoAvailable(energyRefillAdPlacement);
    view->adsRefillButton->Owner().SetActive(enabled);
    view->adsRefillButton->SetInteractable(offered);
    // This method runs every frame, so analytics are sent only when the offer changes. Going from
    // false to true sends one event, and the following frames with true send none. As the field
    // starts as false, a popup that opens without a video sends nothing.
    if (std::exchange(videoOffered, offered) != offered) {
        energyRefillAdPlacement.SendPresentationAnalytics(offered, "");
    }
}

// Counts the video towards the limit, then requests the configured number of charges. Both steps
// use the same placement name.
void FuelDetailsViewController::HandleVideoWatched() {
    const std::string name = energyRefillAdPlacement.GetName();
    adsLimiter->IncrementWatchedAds(name);
    requestors->energy->IncreaseEnergyWithAds(configs.AdsData().GetAdsLimitByPlacement(name).rewardCount, name);
}

void FuelDetailsViewController::HandleTimePassed() {
    ShowTime();
    // Without a limiter, the video button was already hidden by SetupView, so there is nothing to
    // refresh.
    if (!adsLimiter) return;
    // The limiter is updated first so that OfferVideo decides by its current state.
    adsLimiter->Update();
    OfferVideo();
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
    subscriptions += caches.energy->AddCacheObserverCallback([this](const auto&) { SetupView(); }, true);
    subscriptions += view->OnTimePassed.Subscribe([this] { HandleTimePassed(); });
    CloseOnClick({view->closeButton, view->backdrop, view->ok1Button, view->ok2Button});
    // `ads` needs no check here, as the button is clickable only while a video is offered, which
    // requires `ads`.
    subscriptions += view->adsRefillButton->OnClick.Subscribe([this] { ads->ShowVideo(energyRefillAdPlacement); });
    // The reward depends on the placement reporting success, not on the click that starts the
    // video.
    subscriptions += energyRefillAdPlacement.OnSuccess.Subscribe([this] { HandleVideoWatched(); });
    subscriptions += view->buyRefillButton->OnClick.Subscribe([this] { BuyRefill(); });
}

void FuelDetailsViewController::BuyRefill() {
    // Prevents a second purchase while the first is under way. SetupView may run in the meantime,
    // but it only shows or hides this button and doesn't unlock it.
    view->buyRefillButton->SetInteractable(false);
    const auto unlock = WhileAlive([this] { view->buyRefillButton->SetInteractable(true); });
    // Success goes back and a refusal unlocks the button. If no request was sent, the popup
    // dismisses itself, which the shop offer for missing diamonds waits for.
    if (!BuyEnergyRefill(*this, *this, WhileAlive([this] { Back(); }), unlock)) SelfDismiss();
}

}  // namespace Stratolance
