/*
 * Shows the player's lootboxes as a row of labeled slots in front of the 3D boxes in the hangar,
 * and opens a popup for the slot that is clicked. Present fixes the number of slots and creates
 * them. Observers of the caches then call Refresh, which writes all labels anew. One index links a
 * slot in shownSlots, a box in the cache and a place in the hangar: boxes come first, then empty
 * slots, then those reserved for club members. The popup that warns about full slots is separate
 * and passes the player's choice on through a callback.
 */
#include "screens/lootbox/LootboxInventoryViewController.h"

#include "core/audio/AudioManager.h"
#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/game/DivAduzData.h"
#include "data/items/LootboxData.h"
#include "data/items/LootboxUtils.h"
#include "data/progress/MilitaryContractsData.h"
#include "libs/clock/AppDateTime.h"
#include "metagame/contracts/MetagameMilitaryContractsCache.h"
#include "metagame/deliveries/MetagamePendingDeliveriesCache.h"
#include "metagame/lootboxes/MetagameLootboxCache.h"
#include "metagame/purchases/MetagamePurchaseRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "screens/contracts/MilitaryContractsViewController.h"
#include "screens/hangar/scene/HangarController.h"
#include "screens/lootbox/LootboxPopupViewController.h"
#include "screens/store/DivAduzPopupViewController.h"

namespace Stratolance {

const Engine::RegisterComponents<LootboxSlotView, LootboxInventoryView, LootboxSlotsFullPopupView> registered;

void LootboxSlotView::Describe(Engine::Fields& fields) {
    fields("button", button)("boxImage", boxImage)("readyFrame", readyFrame)("nameText", nameText);
    fields("statusText", statusText);
}

void LootboxSlotView::Show(const std::string& picture, const std::string& name, const std::string& status) {
    boxImage->Owner().SetActive(!picture.empty());
    boxImage->SetPicture(picture);
    nameText->SetText(name);
    statusText->SetText(status);
    // Clears what an earlier state left behind. Otherwise a slot that has become empty would go on
    // counting down and overwrite its text. SetupLootbox must therefore set the frame and the time
    // after calling Show.
    readyAt.reset();
    readyFrame->Owner().SetActive(false);
}

void LootboxSlotView::SetupLootbox(const Lootbox& lootbox, const MetagamePendingDelivery* delivery,
                                   Engine::TimeSpan unlockTime) {
    // A box without unlock time, such as the player's first one, is ready at once.
    const bool ready = delivery ? delivery->isClaimable : unlockTime <= Engine::TimeSpan();
    // The label has no picture, because the 3D box is visible behind it.
    Show("", lootbox.GetBoxLocalizedName(),
         ready      ? Dravo::LocalizationManager::GetLocalizedString("lootboxReady")
         : delivery ? ""
                    : Dravo::LocalizationManager::GetLocalizedString("lootboxUnlock"));
    readyFrame->Owner().SetActive(ready);
    // The status of a box that is being opened was left empty above, since OnFrame writes the
    // remaining time from readyAt.
    if (delivery && !ready) readyAt = delivery->readyAt;
}

void LootboxSlotView::OnFrame() {
    if (!readyAt) return;
    // The time stops at zero: if readyAt was 5 seconds ago, the label shows 0, not a negative
    // time. It stays there until Refresh sets up the slot again, because the delivery's
    // isClaimable decides about readiness, not this clock.
    const Engine::TimeSpan left = std::max(*readyAt - AppDateTime::UtcNow(), Engine::TimeSpan());
    statusText->SetText(TextUtils::GetIconMesh(TextUtils::IconClock) + " " + FormatUtils::TimeSpanNumeric(left));
}

void LootboxSlotView::SetupEmpty() {
    Show("", "", Dravo::LocalizationManager::GetLocalizedString("lootboxSlotEmpty"));
}

void LootboxSlotView::SetupLocked() {
    Show("icon-ace-club-gold", "", Dravo::LocalizationManager::GetLocalizedString("lootboxSlotClub"));
}

void LootboxInventoryView::Describe(Engine::Fields& fields) {
    TopBarView::Describe(fields);
    fields("slots", slots)("slotPrefab", slotPrefab)("contractsButton", contractsButton);
    fields("LootboxOnboardingBubble", LootboxOnboardingBubble);
}

// With a pass, these are the extra slots that the player has. Without one, they are the slots that
// a pass would add, so that they can be shown as locked. The result is 0 if the club isn't enabled
// for the player's tier.
size_t LootboxInventoryViewController::ClubSlots() const {
    const MetagamePlayerCache& player = *caches.player;
    if (player.HasDivAduzPass()) return size_t(player.Perks().lootboxExtraSlots);
    if (!configs.DivAduz().Enabled(false, player.Tier())) return 0;
    return size_t(configs.DivAduz().GetByTier(player.Tier()).modifiers.lootboxExtraSlots);
}

LootboxInventoryViewController::LootboxInventoryViewController(const ScreenServices& services)
    : TopBarViewControllerImplementation(services, "chests") {
    UseAutomaticSounds = false;  // the camera movement has its own sound
}

bool LootboxInventoryViewController::HasContracts() const {
    return configs.MilitaryContractsData().Enabled() && !caches.militaryContracts->Contracts().empty();
}

void LootboxInventoryViewController::Present() {
    TopBarViewControllerImplementation::Present();
    // Makes room for every box the player owns, even beyond the limit. A limit of 4 and 1 club
    // slot give 5 slots, but a player with 6 boxes gets 6.
    const size_t count =
        std::max(size_t(configs.Lootbox().InventoryLimit()) + ClubSlots(), caches.lootboxes->Lootboxes().size());
    // Without a hangar, the labels and their buttons still work. Only the lights, the camera and
    // the 3D boxes are left out.
    if (HangarController* hangar = HangarController::Find()) {
        hangar->SetLootboxLights(true);
        if (HasContracts()) {
            hangar->CameraFocusManager->ChangeFocusToLootboxInventoryWithSlot5();
        } else {
            hangar->CameraFocusManager->ChangeFocusToLootboxInventory();
        }
        hangar->LootboxInventory->SetPlaces(int(count));
        // The onboarding may have emptied the shelf. This puts the player's boxes back.
        hangar->LootboxInventory->Inject(caches, configs, collections);
        hangar->LootboxInventory->SetupCloseUp();
        // Clicks on a 3D box and on its label both end in HandleSlotClicked with the same index.
        subscriptions +=
            hangar->LootboxInventory->SlotClicked.Subscribe([this](size_t slot) { HandleSlotClicked(slot); });
        subscriptions += hangar->LootboxInventory->MilitaryContractsSlotClicked.Subscribe([this] { OpenContracts(); });
    }
    for (size_t i = 0; i < count; ++i) {
        shownSlots.push_back(&AddRow(*view->slotPrefab, view->slots->Owner()));
        // The index is captured by value, so each button keeps the number of its own slot after
        // the loop.
        subscriptions += shownSlots[i]->button->OnClick.Subscribe([this, i] { HandleSlotClicked(i); });
    }
    view->StartRoutine(ShowPlates(*view));
    // The contracts may arrive after a player who has quickly left the hangar.
    subscriptions += caches.militaryContracts->AddCacheObserverCallback(
        [this](const auto&) { view->contractsButton->Owner().SetActive(HasContracts()); });
    subscriptions += view->contractsButton->OnClick.Subscribe([this] { OpenContracts(); });
    // A label depends on the box, its delivery, and the player's pass and discount, so a change in
    // any of these three caches refreshes them all. The slots are created before this, because
    // Refresh fills only those in shownSlots.
    subscriptions += caches.lootboxes->AddCacheObserverCallback([this](const auto&) { Refresh(); });
    subscriptions += caches.pendingDeliveries->AddCacheObserverCallback([this](const auto&) { Refresh(); }, true);
    subscriptions += caches.player->AddCacheObserverCallback([this](const auto&) { Refresh(); }, true);
}

/// Fades the labels in once the camera has arrived at the boxes that they belong to.
Engine::Routine LootboxInventoryViewController::ShowPlates(LootboxInventoryView& shown) {
    constexpr float CameraSeconds = 0.6f, FadeSeconds = 0.25f;
    auto& plates = shown.slots->Owner().GetOrAdd<Engine::CanvasGroup>();
    // The labels are hidden before the wait. Otherwise they would be visible for 0.6 seconds and
    // then vanish to fade in. They are fully visible after about 0.85 seconds.
    plates.SetAlpha(0);
    co_await Engine::Seconds(CameraSeconds);
    Engine::Fade(plates, 1, FadeSeconds);
}

void LootboxInventoryViewController::Dismiss() {
    // Looks the hangar up again instead of keeping a pointer from Present, as it may not exist by
    // now.
    if (HangarController* hangar = HangarController::Find()) hangar->SetLootboxLights(false);
}

void LootboxInventoryViewController::HandleBackClick() {
    // The automatic sounds are off for this screen, so the closing sound is sent here.
    AudioManager::SendAudioEvent(AudioEvents::ScreenClose);
    TopBarViewControllerImplementation::HandleBackClick();
}

void LootboxInventoryViewController::OpenContracts() {
    // Checked here as well, because the slot in the hangar can be clicked while the button is
    // hidden. The second condition keeps a quick second click from opening another screen.
    if (!HasContracts() || IsPresentingViewController()) return;
    PresentViewController(factory.CreateMilitaryContractsViewController());
}

void LootboxInventoryViewController::Refresh() {
    const auto& boxes = caches.lootboxes->Lootboxes();
    // For pass holders, the extra slots are ordinary ones, so none is locked.
    const size_t locked = caches.player->HasDivAduzPass() ? 0 : ClubSlots();
    const float discount = caches.player->Perks().lootboxOpeningDurationDiscount;
    for (size_t i = 0; i < shownSlots.size(); ++i) {
        // A box whose quality isn't in the collection gives null and is treated like a slot
        // without a box.
        const Lootbox* looks = i < boxes.size() ? collections.lootboxes.GetById(boxes[i].quality.Id()) : nullptr;
        if (looks) {
            const LootboxQualityConfig* quality =
                configs.Lootbox().RemoteConfig().qualities.Find(boxes[i].quality.Id());
            // Without a configuration for the quality, the time is 0, which SetupLootbox shows as
            // ready if no delivery exists.
            const int64_t seconds =
                quality ? LootboxUtils::SecondsToOpen(quality->deliveryDurationSeconds, discount) : 0;
            shownSlots[i]->SetupLootbox(*looks, caches.pendingDeliveries->GetById(boxes[i].id),
                                        Engine::TimeSpan::FromSeconds(double(seconds)));
        } else if (i + locked >= shownSlots.size()) {
            // The locked slots are the last ones. With 5 slots and 1 locked, i + 1 reaches 5 only
            // at index 4. Boxes are tested first, so one that lies in a club slot stays visible
            // and can be opened.
            shownSlots[i]->SetupLocked();
        } else {
            shownSlots[i]->SetupEmpty();
        }
    }
}

void LootboxInventoryViewController::HandleSlotClicked(size_t index) {
    if (IsPresentingViewController()) return;
    const auto& boxes = caches.lootboxes->Lootboxes();
    // The cache is read at the moment of the click, so the popup gets the current box at this
    // index.
    if (index < boxes.size()) {
        auto popup = factory.CreateLootboxPopupViewController();
        popup->Setup(boxes[index]);
        return PresentViewController(std::move(popup));
    }
    // The same rule as in Refresh: with 5 slots and 1 for the club, only index 4 leads to the
    // offer. Other empty slots do nothing when clicked. If the club has no slots to offer, the
    // test fails for every index.
    const bool forMembers = !caches.player->HasDivAduzPass() && index + ClubSlots() >= shownSlots.size();
    if (forMembers) PresentDivAduzPopup(*this, *this);
}

// The warning that all slots are full

void LootboxSlotsFullPopupView::Describe(Engine::Fields& fields) {
    RegularView::Describe(fields);
    fields("closeButton", closeButton)("backdrop", backdrop)("cancelButton", cancelButton)("playButton", playButton);
    fields("avoidShowAgainOption", avoidShowAgainOption);
}

void LootboxSlotsFullPopupViewController::Present() {
    // These three ways out don't call OnPlayAction, so the state of the option is dropped.
    CloseOnClick({view->closeButton, view->backdrop, view->cancelButton});
    subscriptions += view->playButton->OnClick.Subscribe([this] { HandlePlayButton(); });
}

void LootboxSlotsFullPopupViewController::HandlePlayButton() {
    // Keeps a second click from running the action again while the popup is closing.
    if (IsClosing()) return;
    // The callback is optional. It runs before Close, so the option is read while the popup is
    // still open.
    if (OnPlayAction) OnPlayAction(view->avoidShowAgainOption->IsOn());
    Close();
}

}  // namespace Stratolance
