/*
 * Shows the membership popup: the perks of one tier at a time, the time left and, for members,
 * whether the membership renews itself. The controller's constructor picks one of two views by
 * configuration and drives both through DivAduzPopupView. ShowTier is the single path into the
 * view's Setup, and it is used on opening, while browsing tiers and when the weekly price arrives.
 * displayedTier and weeklyPrice carry the state between those calls. Joining is passed on through
 * OnJoinClicked after the popup has been dismissed.
 */
#include "screens/store/DivAduzPopupViewController.h"

#include "core/audio/FeedbackManager.h"
#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/RemoteConfigCollection.h"
#include "data/game/ConstantsData.h"
#include "data/game/DivAduzData.h"
#include "engine/device/Device.h"
#include "libs/clock/AppDateTime.h"
#include "libs/localization/CapitalText.h"
#include "libs/logging/Logger.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "metagame/store/MetagamePurchasableItemsCache.h"
#include "metagame/store/MetagameStoreRequestor.h"
#include "screens/common/WebLinks.h"
#include "store/catalogue/StoreContent.h"

namespace Stratolance {
namespace {

using Dravo::LocalizationManager;

const Engine::RegisterComponents<DivAduzPopupView, DivAduzPopupNewView> registered;

/// Device class for the store's list of subscriptions, where the player can end them.
constexpr const char* SubscriptionSettings = "SubscriptionSettings";

}  // namespace

// DivAduzPopupView

void DivAduzPopupView::Describe(Engine::Fields& fields) {
    // The base class describes its own fields first, so this call has to stay when fields are
    // added.
    RegularView::Describe(fields);
    fields("closeButton", closeButton)("backdrop", backdrop)("divAduzTierSelectionPanel", divAduzTierSelectionPanel);
    fields("divAduzTierText", divAduzTierText)("divAduzNextTierButton", divAduzNextTierButton);
    fields("divAduzPreviousTierButton", divAduzPreviousTierButton)("divAduzTitleText", divAduzTitleText);
    fields("divAduzDescriptionText", divAduzDescriptionText)("divAduzPerkSuperFuelText", divAduzPerkSuperFuelText);
    fields("divAduzPerkEnhancedPerformanceText", divAduzPerkEnhancedPerformanceText);
    fields("divAduzPerkImprovedWorkshopText", divAduzPerkImprovedWorkshopText);
    fields("divAduzPerkSupplyMasteryText", divAduzPerkSupplyMasteryText);
    fields("divAduzPerkAceBonusText", divAduzPerkAceBonusText);
    fields("divAduzPerkLargerInventoryText", divAduzPerkLargerInventoryText)("membersPanel", membersPanel);
    fields("divAduzUnsubscribeDisclaimer", divAduzUnsubscribeDisclaimer)("timeLeftText", timeLeftText);
    fields("nonMembersPanel", nonMembersPanel)("divAduzNonMemberDisclaimer", divAduzNonMemberDisclaimer);
    fields("joinButton", joinButton)("eulaButton", eulaButton)("privacyButton", privacyButton);
    fields("endRenewalButton", endRenewalButton);
}

void DivAduzPopupView::OnCreate() {
    // Pairs each button with the event that it raises. The handlers copy the event pointer, which
    // points into this view, so they don't depend on this local array after OnCreate returns.
    const std::pair<Engine::Button*, Engine::Event<>*> buttons[] = {
        {joinButton.Get(), &JoinAction},
        {eulaButton.Get(), &OnEULAClicked},
        {privacyButton.Get(), &OnPrivacyClicked},
        {divAduzNextTierButton.Get(), &NextTierAction},
        {divAduzPreviousTierButton.Get(), &PreviousTierAction}};
    for (auto& [button, event] : buttons) button->OnClick.Add([event] { (*event)(); });
    endRenewalButton->OnClick.Add([] { Engine::Device::Current().Call(SubscriptionSettings, "open"); });
}

void DivAduzPopupView::Setup(const DivAduzData& divAduzData, int tier, Engine::DateTime divAduzPassUntil,
                             bool currentPlayerTier, const std::string& weeklyPrice) {
    membershipEndTime = divAduzPassUntil;
    // Membership is decided by the end time alone. The panels for members and for others appear
    // only on the player's own tier, so both are hidden while the player browses another one. The
    // title follows the membership on every tier.
    const bool member = membershipEndTime > AppDateTime::UtcNow();
    membersPanel->SetActive(currentPlayerTier && member);
    nonMembersPanel->SetActive(currentPlayerTier && !member);
    const int tiers = int(divAduzData.Perks().size());
    divAduzTierText->SetText(CapitalText("tierX", tier));
    // Tiers count from 1. With 3 tiers, the next button is off at tier 3 and the previous button
    // at tier 1. With a single tier, the whole selection panel is hidden.
    divAduzNextTierButton->SetInteractable(tier < tiers);
    divAduzPreviousTierButton->SetInteractable(tier > 1);
    divAduzTierSelectionPanel->SetActive(tiers > 1);
    divAduzTitleText->SetText(CapitalText(member ? "welcomeToTheDivAduz" : "joinTheDivAduz"));
    divAduzDescriptionText->SetText(LocalizationManager::GetLocalizedString("divAduzSimpleDescription"));
    ShowPerks(divAduzData, tier);
    ShowRenewal();
    // The price is empty until it has been fetched, and then Setup is called again. A blank text
    // avoids a plan description without a price.
    divAduzNonMemberDisclaimer->SetText(
        weeklyPrice.empty() ? ""
                            : LocalizationManager::GetLocalizedString("divAduzWeeklyPlanDescription", weeklyPrice));
}

void DivAduzPopupView::ShowPerks(const DivAduzData& divAduzData, int tier) {
    const PerkModifiers& perks = divAduzData.GetByTier(tier).modifiers;
    // A perk that gives nothing in this tier is hidden. The perk's name is appended to
    // "divAduzPerk_" to form the localization key, so the names below must match the keys.
    const auto show = [](Engine::Text& text, const char* perk, double amount) {
        text.Owner().SetActive(amount > 0);
        text.SetText(LocalizationManager::GetLocalizedString(std::string("divAduzPerk_") + perk,
                                                             FormatUtils::FormatDecimal(amount, 1)));
    };
    show(*divAduzPerkSuperFuelText, "SuperFuel", perks.extraEnergyCharges);
    // Multipliers and fractions become percentages, while charges and slots are plain counts. A
    // multiplier of 1.5 gives (1.5 - 1) * 100 = 50, and a multiplier of 1 gives 0, which hides the
    // text. A discount of 0.25 gives 25.
    show(*divAduzPerkEnhancedPerformanceText, "EnhancedPerformance", (perks.decalDurationMultiplier - 1) * 100);
    show(*divAduzPerkImprovedWorkshopText, "ImprovedWorkshop", perks.upgradeDurationDiscount * 100);
    show(*divAduzPerkSupplyMasteryText, "SupplyMastery", perks.lootboxOpeningDurationDiscount * 100);
    show(*divAduzPerkAceBonusText, "AceBonus", perks.matchSoftCurrencyBonus * 100);
    show(*divAduzPerkLargerInventoryText, "LargerInventory", perks.lootboxExtraSlots);
}

/// Shows whether the membership renews itself. Membership from items doesn't.
void DivAduzPopupView::ShowRenewal() {
    Engine::Device& device = Engine::Device::Current();
    // There are three cases. If the membership renews, the player sees the disclaimer and the
    // button that opens the store's list. If the device has the class but reports no renewal, the
    // text says so. If the device lacks the class, the general disclaimer is used, because a false
    // value says nothing there.
    const bool renews = device.Get<bool>(SubscriptionSettings, "renews");
    endRenewalButton->Owner().SetActive(renews);
    divAduzUnsubscribeDisclaimer->SetText(
        renews || !device.HasClass(SubscriptionSettings)
            ? LocalizationManager::GetLocalizedString("divAduzUnsubscribeDisclaimer", "Google")
            : LocalizationManager::GetLocalizedString("divAduzNoRenewal"));
}

void DivAduzPopupView::OnFixedStep() {
    // The player can end the renewal in the list that endRenewalButton opens and come back to this
    // popup. Asking again on every step updates the button and the text without another Setup.
    if (membersPanel->ActiveSelf()) ShowRenewal();
    const Engine::TimeSpan left = membershipEndTime - AppDateTime::UtcNow();
    // Formatting the time is skipped while the label can't be seen.
    if (!timeLeftText->Owner().ActiveInHierarchy()) return;
    // The end time is compared with the clock on each step, so the label changes to expired while
    // the popup is open. The panels and the title change only with the next Setup.
    timeLeftText->SetText(left <= Engine::TimeSpan()
                              ? CapitalText("expired")
                              : TextUtils::GetIconMesh(TextUtils::IconClock) + " " + FormatUtils::TimeSpanShort(left));
}

// DivAduzPopupViewController

DivAduzPopupViewController::DivAduzPopupViewController(const ScreenServices& services)
    : ViewControllerImplementation(services.configs.DivAduz().UseNewPopup()
                                       ? static_cast<DivAduzPopupView&>(Engine::MakeView<DivAduzPopupNewView>())
                                       : Engine::MakeView<DivAduzPopupView>()),
      ScreenServices(services) {}

void DivAduzPopupViewController::Present() {
    subscriptions += view->JoinAction.Subscribe([this] {
        // The callback may present another screen, so call it when the popup is gone.
        joining = AfterDismiss.Subscribe([this] {
            // The callback is optional. It is reached only through the join button, because
            // closing the popup in another way never makes this subscription.
            if (OnJoinClicked) OnJoinClicked();
        });
        // Close must come after the subscription above, or a dismissal that happens right away
        // would be missed.
        Close();
    });
    CloseOnClick({view->closeButton, view->backdrop});
    subscriptions += view->NextTierAction.Subscribe([this] { BrowseTiers(1); });
    subscriptions += view->PreviousTierAction.Subscribe([this] { BrowseTiers(-1); });
    subscriptions += view->OnEULAClicked.Subscribe([this] { OpenLegalPage(configs.Constants().TermsOfService()); });
    subscriptions += view->OnPrivacyClicked.Subscribe([this] { OpenLegalPage(configs.Constants().PrivacyPolicy()); });
    // Fills the popup at once with what the caches hold, so the player doesn't wait for the store.
    // Only the new popup then fetches the weekly price.
    ShowTier(caches.player->Tier());
    if (configs.DivAduz().UseNewPopup()) FetchWeeklyPrice();
}

Engine::Task<> DivAduzPopupViewController::FetchWeeklyPrice() {
    MetagameStoreRequestor& store = *requestors->store;
    // Without the store's content there is no price to look up, so the popup stays as it is,
    // without the plan description.
    if (const auto error = co_await store.GetStoreContent()) {
        Logger::LogError("GetStoreContent DivAduzPopupViewController Error :: [code: " + error->code +
                         "] [message: " + error->msg + "]");
        co_return;
    }
    while (!store.PricesLoaded()) co_await Engine::Delay(Engine::TimeSpan::FromSeconds(0.2));
    if (const auto membership = caches.purchasableItems->WeeklyMembership()) weeklyPrice = store.PriceOf(*membership);
    // Uses the displayed tier and not the player's own, because the player may have browsed to
    // another one during the wait.
    ShowTier(displayedTier);
}

void DivAduzPopupViewController::ShowTier(int tier) {
    displayedTier = tier;
    view->Setup(configs.DivAduz(), tier, caches.player->DivAduzPassUntil(), tier == caches.player->Tier(), weeklyPrice);
}

void DivAduzPopupViewController::BrowseTiers(int step) {
    const int tier = displayedTier + step;
    // With 3 tiers, a step forward from 3 and a step back from 1 are both refused, without a
    // sound. The upper limit applies only to steps forward. If the displayed tier is above the
    // number of configured tiers, the player can still step back from it.
    if (tier < 1 || (step > 0 && displayedTier >= int(configs.DivAduz().Perks().size()))) return;
    ShowTier(tier);
    FeedbackManager::PlayGeneralToggleSwitch();
}

void PresentDivAduzPopup(ViewController& screen, const ScreenServices& services) {
    auto popup = services.factory.CreateDivAduzPopupViewController();
    // The callback runs after the popup is gone and keeps only the addresses of the screen and the
    // services, so both must outlive the popup.
    popup->OnJoinClicked = [&screen, services = &services] {
        HandleStoreCellClick(screen, *services, StoreCellType::DivAduzPass);
    };
    screen.PresentViewController(std::move(popup));
}

}  // namespace Stratolance
