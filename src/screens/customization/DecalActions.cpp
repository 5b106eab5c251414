/*
 * Decides which decals the player sees for one aircraft, what each button may do, and how a decal
 * gets onto the aircraft. A decal exists in two forms: a record in the decals cache, which can
 * expire and belongs to at most one aircraft at a time, and a stock of consumables from which a
 * new one is activated. Selecting an item previews it and sets the buttons; Select then equips the
 * record, asks to move it from another aircraft, or asks to activate one from the stock. A
 * purchase adds to this by proposing the activation afterwards.
 */
#include "core/audio/FeedbackManager.h"
#include "core/utilities/FormatUtils.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftData.h"
#include "data/cosmetics/DecalData.h"
#include "data/economy/PurchasableData.h"
#include "data/game/DivAduzData.h"
#include "libs/clock/AppDateTime.h"
#include "metagame/aircraft/EquippedCosmetics.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/decals/MetagameDecalRequestor.h"
#include "metagame/decals/MetagameDecalsCache.h"
#include "metagame/purchases/MetagamePurchaseRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "screens/customization/CustomizationActions.h"
#include "screens/customization/CustomizationViewController.h"
#include "screens/customization/WornPaint.h"

namespace Stratolance {

using Reason = CustomizationNotAllowedReason;

DecalActions::DecalActions(CustomizationViewController& screen, const ScreenServices& services,
                           const Aircraft& aircraft)
    : CustomizationActions(screen, services, aircraft, "decalName_") {
    const auto isOwned = [this](const DecalConfig* decal) {
        return caches.decals->HasDecal(decal->id) || caches.consumables->GetAmount(decal->id) > 0;
    };
    auto decals = configs.Decals().DecalItems();
    // Decals that are no longer on offer stay if the player has a record or stock of them: one
    // with 2 in stock is kept, one with neither is dropped. The sort below is stable, so decals
    // that compare equal keep the order of the config.
    std::erase_if(decals, [&](const DecalConfig* decal) { return !IsOnOffer(*decal) && !isOwned(decal); });
    std::ranges::stable_sort(decals, DecalConfig::Compare());
    items.assign(decals.begin(), decals.end());
}

CustomizationActions::Look DecalActions::LookOf(const std::string& id) const {
    const Decal* decal = collections.decals.GetById(id);
    return {decal, decal ? decal->Icon() : ""};
}

CustomizationItem::State DecalActions::StateOf(const CosmeticConfig& item) const {
    CustomizationItem::State state;
    const int stock = caches.consumables->GetAmount(item.id);
    // A stock of 3 shows as "×3"; with no stock the amount stays unset.
    if (stock > 0) state.amount = "×" + FormatUtils::FormatInteger(stock);
    // The expiry of a record takes precedence. The end of the live-ops offer is shown just for
    // decals without a record.
    if (const MetagameDecal* decal = caches.decals->GetDecalById(item.id)) {
        state.isApplied = decal->IsApplied(aircraft.id);
        state.expirationTime = decal->expiresAt;
    } else if (item.IsLiveOps() && IsOnOffer(item)) {
        state.liveOpsEnd = item.liveOpsInfo->GetEndDate(AppDateTime::UtcNow());
    }
    return state;
}

size_t DecalActions::SlotCount() const {
    return size_t(configs.Decals().MaxEquipped());
}

std::vector<std::string> DecalActions::WornItems() const {
    return caches.decals->GetSelectedAndActiveDecals(aircraft.id);
}

// A decal may be selected on a different aircraft, so both tests are needed. A null record counts
// as not worn, which lets callers pass the result of a lookup directly.
static bool IsWornOn(const Aircraft& aircraft, const MetagameDecal* record) {
    return record && record->selected && record->IsApplied(aircraft.id);
}

/// If all slots are taken, the preview shows the new decal instead of the last one.
AircraftPaint DecalActions::PaintWith(const std::string& decalId) const {
    AircraftPaint paint = WornPaint(caches, collections, aircraft.id);
    // A worn decal is already in the list and would appear twice if it were added again.
    if (IsWornOn(aircraft, caches.decals->GetDecalById(decalId))) return paint;
    // With 3 slots, worn A, B, C and new D give A, B, D; worn A, B also give A, B, D, with nothing
    // removed. The test for an empty list matters when the slot count is 0: then 0 >= 0 holds, and
    // pop_back on an empty vector is undefined.
    if (!paint.decals.empty() && paint.decals.size() >= SlotCount()) paint.decals.pop_back();
    paint.decals.push_back(collections.decals.GetById(decalId));
    return paint;
}

// Anything not on offer counts as sold out. Otherwise the limit is looked up by the type of the
// consumable but compared with the stock of this one item: with a limit of 5, a stock of 5 is sold
// out and 4 isn't. Without a consumable or an entry for its type there is no limit.
bool DecalActions::IsSoldOut(const CosmeticConfig& item) const {
    if (!IsOnOffer(item)) return true;
    const ConsumableConfig* consumable = configs.Consumables().GetById(item.id);
    const int* limit =
        consumable ? configs.Purchasables().Limits().consumables.Find(Engine::EnumName(consumable->ConsumableType()))
                   : nullptr;
    return limit && caches.consumables->GetAmount(item.id) >= *limit;
}

bool DecalActions::CanUse(const CosmeticConfig& item) const {
    const MetagameDecal* record = caches.decals->GetDecalById(item.id);
    // A decal worn by another aircraft can be used too; Select then asks before it moves.
    return !IsWornOn(aircraft, record) && (record || caches.consumables->GetAmount(item.id) > 0);
}

void DecalActions::SetupItem(const CosmeticConfig& item) {
    const bool isWornHere = IsWornOn(aircraft, caches.decals->GetDecalById(item.id));
    screen.TryOn(PaintWith(item.id));

    const int tier = caches.player->Tier();
    const bool hasDivAduz = caches.player->HasDivAduzPass();
    // The cast relies on the constructor filling items with DecalConfig objects.
    const auto& decal = static_cast<const DecalConfig&>(item);
    view.nameText->SetText(NameOf(item));
    view.rarityText->SetText(Dravo::LocalizationManager::GetLocalizedString(Engine::ToLower(item.rarity)));
    // The second duration applies the modifiers for the player's tier whether or not they have the
    // pass, so the view can show both values. ConfirmActivation uses the player's actual perks
    // instead.
    view.duration->Show(Engine::TimeSpan::FromSeconds(double(decal.effectTime)),
                        Engine::TimeSpan::FromSeconds(
                            double(ApplyExtensions(configs.DivAduz().GetByTier(tier).modifiers, decal.effectTime))),
                        hasDivAduz, configs.DivAduz().Enabled(hasDivAduz, tier),
                        CustomizationUtils::BuildDurationLabel(decal));
    ShowAttributes(item.attributesIncrement, isWornHere);
    // The get action keeps its default of true, because decals can be bought repeatedly to build a
    // stock. Only soldOut limits that.
    view.ShowActions(item, tier, {.soldOut = IsSoldOut(item), .use = CanUse(item), .remove = isWornHere});
}

// Actions of the buttons

void DecalActions::ConfirmActivation(const DecalConfig& decal) {
    const int64_t seconds = ApplyExtensions(caches.player->Perks(), decal.effectTime);
    screen.PresentViewController(factory.CreateConfirmDecalActivationPopup(
        CustomizationUtils::GetShortAircraftName(configs, aircraft.id),
        FormatUtils::TimeSpanShort(Engine::TimeSpan::FromSeconds(double(seconds))),
        [this, id = decal.id] { requestors->decal->SelectDecal(id); }));
}

void DecalActions::Select() {
    const MetagameAircraft* owned = caches.aircrafts->SelectedAircraft();
    if (!owned) return;
    const std::string id = Current().id;
    // A free slot and enough stars are required in every case below, including a move from another
    // aircraft, so the player isn't asked to confirm something that would then be refused.
    if (!caches.decals->AircraftHaveEmptyDecalSlot(aircraft.id))
        return screen.ShowNotAllowed(Reason::NoAvailableDecalSlot);
    if (!AircraftHaveEnoughStarsToEquip(configs, *owned, Current()))
        return screen.ShowNotAllowed(Reason::NotEnoughStars);

    const MetagameDecal* record = caches.decals->GetDecalById(id);
    // An expired record is treated like none: a new decal has to come from the stock, and the
    // player confirms that because it uses one up.
    if (!record || record->IsExpired()) {
        if (caches.consumables->GetAmount(id) < 1) return;
        return ConfirmActivation(static_cast<const DecalConfig&>(Current()));
    }
    // No question is needed if the decal is on no aircraft or already on this one. If it is on
    // another, that aircraft loses it, so the popup names both.
    if (!record->IsApplied() || record->IsApplied(aircraft.id)) return requestors->decal->SelectDecal(id);
    screen.PresentViewController(factory.CreateConfirmDecalSwapPopup(
        CustomizationUtils::GetShortAircraftName(configs, record->aircraftId),
        CustomizationUtils::GetShortAircraftName(configs, aircraft.id), [this, id] { Swap(id); }));
}

/// If the decal has expired while the player was asked, asks again: now a new decal from their stock would be used.
void DecalActions::Swap(const std::string& decalId) {
    // Looked up again, because the record can change while the popup is open.
    const MetagameDecal* record = caches.decals->GetDecalById(decalId);
    if (record && !record->IsExpired()) return requestors->decal->SelectDecal(decalId);
    // Select may present a popup of its own, so it waits until the current one is gone. It repeats
    // all checks.
    view.StartRoutine(screen.WaitUntilNoViewIsPresented([this] { Select(); }));
}

void DecalActions::Unselect() {
    requestors->decal->UnselectDecal(Current().id);
}

void DecalActions::HandleSlotClicked(size_t slot) {
    const auto worn = WornItems();
    // Slots are filled in the order of WornItems. With 2 worn decals and 3 slots, a click on the
    // slot with index 2 does nothing.
    if (slot < worn.size()) BringToFront(worn[slot]);
}

void DecalActions::HandleSlotRemoved(size_t slot) {
    const auto worn = WornItems();
    if (slot < worn.size()) requestors->decal->UnselectDecal(worn[slot]);
}

void DecalActions::Purchase() {
    const std::string id = Current().id;
    screen.PurchaseCustomization(NameOf(Current()), Current().purchaseInfo, [this, id] {
        // The id is the one chosen at the click, since the selection may change before the reply.
        // WhileAlive drops the reply if the screen is gone by then.
        requestors->purchase->PurchaseDecal(id, screen.WhileAlive([this, id] { ProposeActivation(id); }));
    });
}

void DecalActions::ProposeActivation(const std::string& decalId) {
    view.StartRoutine(screen.WaitUntilNoViewIsPresented([this, decalId] {
        const DecalConfig* decal = configs.Decals().GetById(decalId);
        const MetagameAircraft* owned = caches.aircrafts->SelectedAircraft();
        // Everything is looked up after the wait, so the proposal fits the state at that moment.
        // If the decal can't be applied, the player isn't asked.
        if (!decal || !owned || !caches.decals->CanApplyDecal(*owned, *decal)) return;
        ConfirmActivation(*decal);
    }));
}

}  // namespace Stratolance
