/*
 * Connects the decals and paint jobs tabs to the hangar and the shop for one aircraft. Both tabs
 * share the view, the slots and the buttons; currentCustomizationActions decides which of the two
 * action objects answers a click. The constructor chooses the aircraft and creates the actions,
 * Present fills the lists and subscribes, and showing the view or switching tabs runs HandleShown,
 * which moves the camera and loads the tab. Previews go to the hangar jet through TryOn, and
 * TakeOff puts the worn paint back when the view is hidden or dismissed.
 */
#include "screens/customization/CustomizationViewController.h"

#include "core/audio/AudioManager.h"
#include "core/audio/FeedbackManager.h"
#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftData.h"
#include "data/cosmetics/DecalData.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/decals/MetagameDecalsCache.h"
#include "metagame/paintjobs/MetagamePaintJobsCache.h"
#include "screens/battlepass/BattlePassViewController.h"
#include "screens/customization/WornPaint.h"
#include "screens/hangar/scene/HangarController.h"
#include "screens/store/DivAduzPopupViewController.h"
#include "screens/store/StoreViewController.h"

namespace Stratolance {

static constexpr uint32_t CustomizationLeftSound = AudioEvents::StoreButton;

CustomizationViewController::CustomizationViewController(const ScreenServices& services)
    : ScreenServices(services),
      currentAircraft(configs.Aircrafts().GetAircraftById(caches.aircrafts->SelectedAircraftId())) {
    UseAutomaticSounds = false;
    // Without an aircraft all three action pointers stay null. Present then subscribes to nothing,
    // and the tab handlers return early, so HandleShown can use the current actions without a
    // check.
    if (!currentAircraft) return;
    decalActions = std::make_unique<DecalActions>(*this, services, *currentAircraft);
    paintJobActions = std::make_unique<PaintJobActions>(*this, services, *currentAircraft);
    currentCustomizationActions = decalActions.get();
}

void CustomizationViewController::Present() {
    if (!currentAircraft) return;
    MakeSlots();
    decalActions->SetupItemsList();
    paintJobActions->SetupItemsList();
    // Must match the decal actions that the constructor made current.
    view->ShowDecals();
    SubscribeToButtons();
    subscriptions += view->OnShown.Subscribe([this] { HandleShown(); });
    subscriptions += view->OnHidden.Subscribe([this] { TakeOff(); });
    const auto refresh = [this](const auto&) {
        // One callback serves all three caches, because the open tab may depend on more than its
        // own: decals also read their stock from the consumables. Updates are skipped while the
        // view is hidden, and HandleShown loads the tab when it appears again.
        if (view->IsActiveAndEnabled()) currentCustomizationActions->OnCacheUpdated();
    };
    subscriptions += caches.decals->AddCacheObserverCallback(refresh, true);
    subscriptions += caches.paintJobs->AddCacheObserverCallback(refresh, true);
    subscriptions += caches.consumables->AddCacheObserverCallback(refresh, true);
}

void CustomizationViewController::Dismiss() {
    TakeOff();
    IAttachableViewController::Dismiss();
}

void CustomizationViewController::MakeSlots() {
    // At least one slot exists even if the config allows no decals, because the paint jobs tab
    // uses the same slots and can have one worn item. A maximum of 0 gives one slot, 3 gives
    // three.
    const int count = std::max(configs.Decals().MaxEquipped(), 1);
    for (int i = 0; i < count; ++i) {
        auto& slot = AddRow(*view->selectedSlotPrefab, *view->selectedItemsRegion);
        // The index is taken before push_back, so it equals the slot's position in slots. The
        // callbacks read currentCustomizationActions at the time of the click, so they need no new
        // subscription when the tab changes.
        const size_t index = slots.size();
        subscriptions +=
            slot.OnSlotClicked.Subscribe([this, index] { currentCustomizationActions->HandleSlotClicked(index); });
        subscriptions +=
            slot.OnRemoveClicked.Subscribe([this, index] { currentCustomizationActions->HandleSlotRemoved(index); });
        slots.push_back(&slot);
    }
}

void CustomizationViewController::SubscribeToButtons() {
    subscriptions += view->decalsTab->OnClick.Subscribe([this](auto&) { HandleDecalTabClick(); });
    subscriptions += view->paintJobsTab->OnClick.Subscribe([this](auto&) { HandlePaintJobTabClick(); });
    subscriptions += view->useButton->OnClick.Subscribe([this] {
        if (!cooldown.LetsThrough()) return;
        FeedbackManager::PlayGeneralButton();
        currentCustomizationActions->Select();
    });
    subscriptions += view->removeButton->OnClick.Subscribe([this] {
        if (!cooldown.LetsThrough()) return;
        FeedbackManager::PlayGeneralButton();
        currentCustomizationActions->Unselect();
    });
    subscriptions += view->purchaseButton->OnClick.Subscribe([this] {
        if (!cooldown.LetsThrough()) return;
        FeedbackManager::PlayConfirmButton();
        currentCustomizationActions->Purchase();
    });
    subscriptions += view->storeButton->OnClick.Subscribe([this] {
        AudioManager::SendAudioEvent(CustomizationLeftSound);
        PresentViewController(factory.CreateStoreViewController());
    });
    subscriptions += view->battlePassButton->OnClick.Subscribe([this] {
        AudioManager::SendAudioEvent(CustomizationLeftSound);
        PresentViewController(factory.CreateBattlePassViewController());
    });
    subscriptions += view->duration->divAduzButton->OnClick.Subscribe([this] { PresentDivAduzPopup(*this, *this); });
}

// Runs when the view is shown and after each tab click. Without a hangar just the camera move is
// skipped; the tab still loads.
void CustomizationViewController::HandleShown() {
    HangarController* hangar = HangarController::Find();
    if (hangar && currentCustomizationActions == decalActions.get()) {
        hangar->CameraFocusManager->ChangeFocusToCustomizationsDecal();
    } else if (hangar) {
        hangar->CameraFocusManager->ChangeFocusToCustomizationsPaintJob();
    }
    currentCustomizationActions->HandleTabClick();
}

void CustomizationViewController::HandleDecalTabClick() {
    if (!currentAircraft) return;
    // Has to be set before HandleShown, which compares this pointer to choose the camera focus and
    // then calls the tab through it. The event comes last, when the tab is ready for its
    // listeners.
    currentCustomizationActions = decalActions.get();
    view->ShowDecals();
    HandleShown();
    FeedbackManager::PlayGeneralButton();
    OnDecalTabPresented();
}

void CustomizationViewController::HandlePaintJobTabClick() {
    if (!currentAircraft) return;
    currentCustomizationActions = paintJobActions.get();
    view->ShowPaintJobs();
    HandleShown();
    FeedbackManager::PlayGeneralButton();
    OnPaintJobTabPresented();
}

void CustomizationViewController::ShowPaintJob(const std::string& id) {
    HandlePaintJobTabClick();
    // The tab is opened first so that the paint job actions are current when the item is selected.
    // They are null if there is no aircraft.
    if (paintJobActions) paintJobActions->BringToFront(id);
}

void CustomizationViewController::TryOn(const AircraftPaint& paint) {
    HangarController* hangar = HangarController::Find();
    // The aircraft needs no check here: the callers are the action objects, which exist only if
    // there is one.
    if (hangar) hangar->HangarJet->ChangeJet(currentAircraft->prefabIdentifier, paint);
}

void CustomizationViewController::TakeOff() {
    HangarController* hangar = HangarController::Find();
    // If the hangar already shows another jet, it is left alone, because the paint below belongs
    // to this aircraft. The paint is read from the caches now, so an item equipped during the
    // visit stays on.
    if (!hangar || !currentAircraft || hangar->HangarJet->CurrentJetId() != currentAircraft->prefabIdentifier) return;
    hangar->HangarJet->ChangeCustomization(WornPaint(caches, collections, currentAircraft->id));
}

void CustomizationViewController::PurchaseCustomization(const std::string& name, const PurchaseInfo& price,
                                                        std::function<void()> purchase) {
    // The purchase callback isn't passed on here, so a player who gets more currency has to press
    // the button again.
    if (!caches.player->CanPurchase(price)) return HandleNotEnoughCurrency(*this, *this, price);
    HandleConfirmPurchase(*this, *this, name, price, std::move(purchase));
}

void CustomizationViewController::ShowNotAllowed(CustomizationNotAllowedReason reason) {
    PresentViewController(factory.CreateCustomizationNotAllowedErrorPopup(reason));
}

}  // namespace Stratolance
