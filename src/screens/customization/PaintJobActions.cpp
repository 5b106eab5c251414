/*
 * Offers patterns and skins for one aircraft and handles buying and wearing them. Unlike decals, a
 * paint job is owned per aircraft, has no stock or duration here, and an aircraft wears one at
 * most, so choosing another replaces it. Selecting an item previews it over the worn decals and
 * compares its attributes with the paint job it would replace. Stars are checked before equipping
 * and before buying, and the buying flag keeps a second purchase from starting while one is
 * running.
 */
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftData.h"
#include "data/cosmetics/PaintJobData.h"
#include "libs/clock/AppDateTime.h"
#include "metagame/aircraft/EquippedCosmetics.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/paintjobs/MetagamePaintJobRequestor.h"
#include "metagame/paintjobs/MetagamePaintJobsCache.h"
#include "metagame/purchases/MetagamePurchaseRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "screens/customization/CustomizationActions.h"
#include "screens/customization/CustomizationViewController.h"
#include "screens/customization/WornPaint.h"

namespace Stratolance {

PaintJobActions::PaintJobActions(CustomizationViewController& screen, const ScreenServices& services,
                                 const Aircraft& aircraft)
    : CustomizationActions(screen, services, aircraft, "paintJobName_") {
    const MetagameAircraft* strongest = caches.aircrafts->GetCurrentStrongestPlayerAircraft(configs.Aircrafts());
    // If there is no strongest aircraft, this is false, and patterns from battle passes appear
    // only if they are owned.
    const bool isStrongest = strongest && strongest->aircraftId == aircraft.id;
    // Ownership belongs to the pair of paint job and aircraft: a pattern owned for one aircraft
    // doesn't count for another.
    const auto isOwned = [&](const std::string& id) {
        return caches.paintJobs->HasPaintJobByIdAndAircraftId(id, aircraft.id);
    };
    std::vector<const PaintJobConfig*> paintJobs;
    for (const std::string& id : configs.PaintJobs().PatternIds()) {
        const PatternConfig* pattern = configs.PaintJobs().GetPatternById(id);
        // Patterns from battle passes are only offered for the player's strongest aircraft.
        const bool isShown = IsOnOffer(*pattern) && (!pattern->availableOnlyInBattlePass || isStrongest);
        if (isShown || isOwned(id)) paintJobs.push_back(pattern);
    }
    for (const SkinConfig* skin : configs.PaintJobs().GetSkinsByAircraftId(aircraft.id)) {
        if (IsOnOffer(*skin) || isOwned(skin->id)) paintJobs.push_back(skin);
    }
    // One sort covers both kinds, so patterns and skins are mixed. It is stable, so where they
    // compare equal, patterns stay ahead of skins because they were added first.
    std::ranges::stable_sort(paintJobs, PaintJobConfig::Compare());
    items.assign(paintJobs.begin(), paintJobs.end());
}

CustomizationActions::Look PaintJobActions::LookOf(const std::string& id) const {
    const PaintJob* paintJob = collections.paintJobs.GetPaintJobById(id);
    return {paintJob, paintJob ? paintJob->ThumbnailReference() : ""};
}

CustomizationItem::State PaintJobActions::StateOf(const CosmeticConfig& item) const {
    CustomizationItem::State state;
    const MetagamePaintJob* owned = caches.paintJobs->GetPaintJobByIdAndAircraftId(item.id, aircraft.id);
    state.isApplied = owned && owned->selected;
    // The end of the offer no longer matters once the paint job is owned.
    if (!owned && item.IsLiveOps() && IsOnOffer(item)) {
        state.liveOpsEnd = item.liveOpsInfo->GetEndDate(AppDateTime::UtcNow());
    }
    return state;
}

std::vector<std::string> PaintJobActions::WornItems() const {
    const MetagamePaintJob* worn = caches.paintJobs->GetSelectedPaintJobForAircraft(aircraft.id);
    // A list with one item or none, in the same form as the worn decals, so that both tabs can
    // share the slots.
    return worn ? std::vector{worn->id} : std::vector<std::string>();
}

bool PaintJobActions::CanUse(const CosmeticConfig& item) const {
    const MetagamePaintJob* owned = caches.paintJobs->GetPaintJobByIdAndAircraftId(item.id, aircraft.id);
    return owned && !owned->selected;
}

void PaintJobActions::SetupItem(const CosmeticConfig& item) {
    // Starts from what the aircraft wears and changes just the paint job, so the worn decals stay
    // visible in the preview.
    AircraftPaint paint = WornPaint(caches, collections, aircraft.id);
    paint.paintJob = collections.paintJobs.GetPaintJobById(item.id);
    screen.TryOn(paint);

    const MetagamePaintJob* worn = caches.paintJobs->GetSelectedPaintJobForAircraft(aircraft.id);
    const bool isWorn = worn && worn->id == item.id;
    const bool isOwned = caches.paintJobs->HasPaintJobByIdAndAircraftId(item.id, aircraft.id);
    // Set only if another paint job is worn, the one that this item would displace. It stays null
    // if nothing or this item is worn, or if the config doesn't know the worn one.
    const PaintJobConfig* replaced = worn && !isWorn ? configs.PaintJobs().GetById(worn->id) : nullptr;
    view.nameText->SetText(NameOf(item));
    view.rarityText->SetText(CustomizationUtils::BuildTierLabel(static_cast<const PaintJobConfig&>(item)) + " · " +
                             Dravo::LocalizationManager::GetLocalizedString("onlyForAircraft", AircraftName()));
    view.duration->Hide();
    // Shows the net change: where the worn paint job adds 5 and this one adds 8, the player sees
    // 3. With nothing to replace they see the full 8.
    ShowAttributes(replaced ? item.attributesIncrement - replaced->attributesIncrement : item.attributesIncrement,
                   isWorn);
    // A paint job can be owned once for each aircraft, so it can't be acquired again after that.
    view.ShowActions(item, caches.player->Tier(), {.get = !isOwned, .use = CanUse(item), .remove = isWorn});
}

std::string PaintJobActions::AircraftName() const {
    return CustomizationUtils::GetShortAircraftName(configs, aircraft.id);
}

bool PaintJobActions::HasEnoughStars() const {
    const MetagameAircraft* owned = caches.aircrafts->SelectedAircraft();
    // False as well if the player has no selected aircraft.
    return owned && AircraftHaveEnoughStarsToEquip(configs, *owned, Current());
}

void PaintJobActions::Select() {
    if (!HasEnoughStars()) return screen.ShowNotAllowed(CustomizationNotAllowedReason::NotEnoughStars);
    requestors->paintJob->Select(Current().id);
}

void PaintJobActions::Unselect() {
    requestors->paintJob->Unselect(Current().id);
}

void PaintJobActions::Purchase() {
    if (buying) return;
    // Checked before the price is shown, so that the player doesn't pay for a paint job they can't
    // equip yet.
    if (!HasEnoughStars()) return screen.ShowNotAllowed(CustomizationNotAllowedReason::NotEnoughStars);
    const std::string name = NameOf(Current()) + " (" + AircraftName() + ")";
    screen.PurchaseCustomization(name, Current().purchaseInfo, [this, id = Current().id] {
        // The test at the start of Purchase runs before the confirmation, when buying is still
        // false. This one sets the flag at the moment the request starts, so a second confirmation
        // sends nothing.
        if (std::exchange(buying, true)) return;
        // Used for both outcomes, so a failed purchase unlocks the button too. It accepts whatever
        // arguments either callback receives, and WhileAlive keeps it from touching a destroyed
        // object.
        const auto done = screen.WhileAlive([this](const auto&...) { buying = false; });
        requestors->purchase->PurchasePaintJob(id, done, done);
    });
}

}  // namespace Stratolance
