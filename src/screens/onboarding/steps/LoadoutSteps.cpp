/*
 * Leads the player on the loadout screen to equip at least one missile, one enhancement and one
 * countermeasure. Changes of the view and of the consumables cache both end in UpdateStepState,
 * which first switches off the old highlights and hint, then completes the step or works out new
 * ones from the current state. The stored refs serve only to switch off later what was lit.
 */
#include "screens/onboarding/steps/LoadoutSteps.h"

#include "data/GameCollections.h"
#include "match/hud/controls/ControlNames.h"
#include "metagame/consumables/MetagameConsumablesCache.h"

namespace Stratolance {

const RegisterSteps<EquipConsumablesInventoryStep> registered;

void EquipConsumablesInventoryStep::Listen() {
    // Highlights from an earlier visit belong to an earlier view, so the list starts empty.
    highlights.clear();
    listening += screen->OnViewUpdated.Subscribe([this] { UpdateStepState(); });
    listening += OnboardingController().Caches().consumables->AddCacheObserverCallback(
        [this](const auto&) { UpdateStepState(); }, true);
}

void EquipConsumablesInventoryStep::ExecuteStep() {
    if (HasBattled()) return Completed();
    if (HasCompleted("FirstBattleStep")) ShowSoon();
}

void EquipConsumablesInventoryStep::UpdateStepState() {
    if (!screen || !screen->View()) return;
    for (auto& highlight : highlights) {
        if (highlight) highlight->SetActive(false);
    }
    highlights.clear();
    if (hint) hint->SetActive(false);
    const MetagameConsumablesCache& consumables = *OnboardingController().Caches().consumables;
    // One item of each kind is enough; the loadouts needn't be full. With one missile, one
    // enhancement and no countermeasure, the step goes on.
    if (!consumables.MissileLoadout().empty() && !consumables.EnhancementLoadout().empty() &&
        !consumables.CountermeasureLoadout().empty()) {
        return Completed();
    }
    UpdateSlotHighlights(consumables.GetUnequippedConsumables(OnboardingController().ConsumableCollection()));
    for (auto& highlight : highlights) highlight->SetActive(true);
    UpdateHint();
}

void EquipConsumablesInventoryStep::UpdateHint() {
    const ConsumableType type = screen->ConsumableType();
    // A full loadout needs no hint. The previous one stays hidden, because UpdateStepState hides
    // it before it calls this.
    if (OnboardingController().Caches().consumables->IsLoadoutFull(type)) return;
    const LoadoutPopupView& view = *screen->View();
    const auto show = [this, type](OnboardingBubble& bubble, const char* message) {
        bubble.Setup(TitleKeyOf(type), Match::NameControls(message, Match::ControlsOnWhite));
        bubble.SetActive(true);
        hint = &bubble;
    };
    if (type == ConsumableType::Missile) show(*view.missilePopup, "tutorialIntroduceLoadoutStepDialog2");
    if (type == ConsumableType::Enhancement) show(*view.enhancementPopup, "tutorialIntroduceLoadoutStepDialog3");
    if (type == ConsumableType::Countermeasure) show(*view.countermeasurePopup, "tutorialIntroduceLoadoutStepDialog4");
}

void EquipConsumablesInventoryStep::Completed() {
    for (auto& highlight : highlights) {
        if (highlight) highlight->SetActive(false);
    }
    if (hint) hint->SetActive(false);
    ScreenStep::Completed();
}

void EquipConsumablesInventoryStep::UpdateSlotHighlights(const ConsumableLoadouts& unequipped) {
    const MetagameConsumablesCache& consumables = *OnboardingController().Caches().consumables;
    LoadoutPopupView& view = *screen->View();
    struct Kind {
        ConsumableType type;
        const std::vector<std::string>& items;
        LoadoutView& panel;
    };
    const Kind kinds[] = {{ConsumableType::Missile, unequipped.missiles, *view.missileLoadout},
                          {ConsumableType::Enhancement, unequipped.enhancements, *view.enhancementLoadout},
                          {ConsumableType::Countermeasure, unequipped.countermeasures, *view.countermeasureLoadout}};
    auto has = [](const Kind& kind, const std::string& id) {
        return std::find(kind.items.begin(), kind.items.end(), id) != kind.items.end();
    };
    // The select button lights up only if the chosen item isn't equipped yet and its loadout has
    // room.
    for (const Kind& kind : kinds) {
        if (has(kind, screen->ConsumableId()) && !consumables.IsLoadoutFull(kind.type)) {
            highlights.emplace_back(&HighlightOf(*view.selectButton));
        }
    }
    // Handles only the first kind, in the order above, that has an empty loadout and something to
    // put into it. If another kind is on display, its panel is lit, so that the player switches to
    // it; otherwise the slots of its unequipped items are. With missiles equipped and the other
    // two loadouts empty, only enhancements are pointed out, provided that the player owns some.
    for (const Kind& kind : kinds) {
        if (kind.items.empty() || !consumables.GetLoadout(kind.type).empty()) continue;
        if (kind.type != screen->ConsumableType()) {
            highlights.emplace_back(&HighlightOf(kind.panel));
            return;
        }
        for (auto& entry : screen->Slots().Entries()) {
            if (has(kind, entry.consumable->id)) highlights.emplace_back(&HighlightOf(*entry.slot));
        }
        return;
    }
}

}  // namespace Stratolance
