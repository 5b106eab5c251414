/*
 * Keeps the list of items, their cards and the selected index in step, and pushes the result to
 * the view. The derived class supplies the items, the worn ids and the look and state of each
 * item. A click on a card passes through BringToFront to ItemSelected, which stores the new index
 * and redraws through OnCacheUpdated. The items must be filled in before SetupItemsList, because
 * cards and items are matched by index from then on.
 */
#include "screens/customization/CustomizationActions.h"

#include "core/audio/FeedbackManager.h"
#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftData.h"
#include "data/cosmetics/DecalData.h"
#include "data/cosmetics/PaintJobData.h"
#include "libs/clock/AppDateTime.h"
#include "metagame/aircraft/EquippedCosmetics.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/decals/MetagameDecalsCache.h"
#include "screens/customization/CustomizationViewController.h"

namespace Stratolance {

// Keeps only the pointer to namePrefix, so the text must outlive this object, as a string literal
// does. The screen's view must already exist.
CustomizationActions::CustomizationActions(CustomizationViewController& screen, const ScreenServices& services,
                                           const Aircraft& aircraft, const char* namePrefix)
    : ScreenServices(services), screen(screen), view(*screen.View()), aircraft(aircraft), namePrefix(namePrefix) {}

std::string CustomizationActions::NameOf(const CosmeticConfig& item) const {
    return Dravo::LocalizationManager::GetLocalizedString(namePrefix + item.id);
}

void CustomizationActions::SetupItemsList() {
    std::vector<Engine::RectTransform*> places;
    for (const CosmeticConfig* item : items) {
        CustomizationItem& card = AddRow(*view.itemPrefab, List().Content()->Owner());
        card.Setup(item->id, NameOf(*item), LookOf(item->id).picture,
                   CustomizationUtils::BuildDecalBonusLabelWithIcons(item->attributesIncrement, Engine::Color::White));
        // Must follow Setup, which resets the star fragments to 0.
        if (configs.IsNewEconomyOn()) card.SetStarFragments(item->requiredStarFragmentsToEquip);
        cardClicks += card.ItemSelected.Subscribe([this](const std::string& id) { BringToFront(id); });
        cardClicks += card.LiveOpsExpired.Subscribe([this](const std::string&) { ItemLiveOpsExpired(); });
        cards.push_back(&card);
        places.push_back(&Engine::RectTransform::Of(card.Owner()));
    }
    RefreshCardsState();
    List().SetUp(places, int(currentIndex));
}

void CustomizationActions::HandleTabClick() {
    if (!std::exchange(setup, true)) {
        const auto worn = WornItems();
        if (!worn.empty()) BringToFront(worn.front());
    }
    // BringToFront redraws only if the selection changes. This call covers later visits, an
    // aircraft that wears nothing, and a worn item that is already selected.
    OnCacheUpdated();
}

void CustomizationActions::OnCacheUpdated() {
    ShowItem();
    RefreshCardsState();
}

void CustomizationActions::ShowItem() {
    // Current() indexes the list, so it must not be reached while the list is empty.
    items.empty() ? view.HideActions() : SetupItem(Current());
    SetupSelectedItems();
}

void CustomizationActions::BringToFront(const std::string& id) {
    const auto found = std::ranges::find(items, id, &CosmeticConfig::id);
    if (found == items.end() || *found == &Current()) return;
    ItemSelected(size_t(found - items.begin()));
    List().SelectedOnClick(int(currentIndex));
}

void CustomizationActions::ItemSelected(size_t index) {
    if (index == currentIndex) return;
    // Stored before the redraw, because a refreshed card whose offer has ended raises
    // LiveOpsExpired and leads back here. The check above then stops the repetition.
    currentIndex = index;
    OnCacheUpdated();
    FeedbackManager::PlayGeneralToggleSwitch();
}

void CustomizationActions::ItemLiveOpsExpired() {
    const auto lasting = std::ranges::find_if(items, [](auto item) { return !item->IsLiveOps(); });
    if (lasting != items.end()) ItemSelected(size_t(lasting - items.begin()));
}

void CustomizationActions::RefreshCardsState() {
    for (size_t i = 0; i < cards.size(); ++i) {
        CustomizationItem::State state = StateOf(*items[i]);
        // StateOf doesn't decide the selection; it is filled in here, from the index.
        state.isSelected = i == currentIndex;
        cards[i]->Refresh(state);
    }
}

bool CustomizationActions::IsOnOffer(const CosmeticConfig& item) const {
    return !item.IsLiveOps() || item.liveOpsInfo->IsActive(AppDateTime::UtcNow());
}

// What the aircraft wears

void CustomizationActions::SetupSelectedItems() {
    const std::vector<std::string> worn = WornItems();
    const auto& slots = screen.Slots();
    for (size_t i = 0; i < slots.size(); ++i) {
        CustomizationSlotView& slot = *slots[i];
        slot.Owner().SetActive(i < SlotCount());
        // Slot i shows the i-th worn id. With 1 worn item and 2 slots, slot 1 fails the first
        // test, so worn[1] is never read.
        const bool isPreviewed = i < worn.size() && !items.empty() && worn[i] == Current().id;
        slot.SetActive(isPreviewed);
        slot.ShowRemove(isPreviewed && SlotCount() > 1);
        // An unfilled slot and an item without display info both end up with a null info, and are
        // shown as empty.
        const Look look = i < worn.size() ? LookOf(worn[i]) : Look();
        if (!look.info) {
            slot.SetEmpty();
            continue;
        }
        slot.SetItem(*look.info, look.picture, "");
        slot.SetAircraftName(false, "");
    }
}

// Attributes

void CustomizationActions::ShowAttributes(const UpgradeIncrement& change, bool isWorn) {
    const MetagameAircraft* owned = caches.aircrafts->TryGetOwnedAircraftById(aircraft.id);
    const AircraftAttributes base =
        owned ? aircraft.GetCurrentLevelAttributes(owned->upgrades) : aircraft.baseAttributes;
    // The change is a share of the level's attributes, not of the present ones. With a level value
    // of 200 and an increase of 0.05 it is 10, shown as a gain of 10, or as a loss of 10 if the
    // item is worn.
    const AircraftAttributes delta = base * change;
    const AircraftAttributes present = owned ? GetAttributesWithUpgrades(*owned, configs, caches, true, true) : base;
    view.attributes->SetAttributes(present, isWorn ? -delta : delta, configs.Aircrafts().GetAttributesMaxValues());
}

}  // namespace Stratolance
