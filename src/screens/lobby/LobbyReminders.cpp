/*
 * Decides before an online match whether the player should see a warning, about loadouts that
 * could be fuller or about full lootbox slots. The lobby calls Show, which presents at most one
 * popup per call. If the player chooses to fly anyway, the popup's callback adds start to
 * AfterDismiss, so the match begins once the popup has closed. If they choose to equip items,
 * OnEquipWanted is raised and KindToEquip starts to name the loadout to fill. Timestamps in
 * EnvPlayerPrefs limit repetition across lobbies, and two flags limit it within one.
 */
#include "screens/lobby/LobbyReminders.h"

#include "core/preferences/EnvPlayerPrefs.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/items/LootboxData.h"
#include "libs/clock/AppDateTime.h"
#include "libs/localization/CapitalText.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/lootboxes/MetagameLootboxCache.h"
#include "screens/lootbox/LootboxInventoryViewController.h"

namespace Stratolance {

// The order is a priority: KindToEquip returns the first match, so missiles come before
// enhancements and countermeasures.
static constexpr ConsumableType EquippedKinds[] = {ConsumableType::Missile, ConsumableType::Enhancement,
                                                   ConsumableType::Countermeasure};

// With an interval of 24 hours, a reminder 23 hours ago gives true and one 25 hours ago gives
// false.
static bool RemindedSince(int64_t unixSeconds, Engine::TimeSpan interval) {
    return Engine::DateTime::FromUnixSeconds(unixSeconds) >= AppDateTime::UtcNow() - interval;
}

bool LobbyReminders::OwnsOther(ConsumableType type) const {
    const ConsumableLoadouts unequipped =
        services.caches.consumables->GetUnequippedConsumables(services.collections.consumables);
    // The last branch takes every type that isn't a missile or an enhancement. The callers pass
    // only types from EquippedKinds.
    const auto& items = type == ConsumableType::Missile       ? unequipped.missiles
                        : type == ConsumableType::Enhancement ? unequipped.enhancements
                                                              : unequipped.countermeasures;
    return !items.empty();
}

bool LobbyReminders::CanEquip(ConsumableType type) const {
    // Both are needed: a free place in the loadout and an unequipped item to put there.
    return !services.caches.consumables->IsLoadoutFull(type) && OwnsOther(type);
}

bool LobbyReminders::MustShowUnequippedConsumablesWarning() const {
    return services.caches.player->TotalBattles() > 0 &&
           !RemindedSince(EnvPlayerPrefs::LastConsumablesReminderTimestamp, Engine::TimeSpan::FromHours(24)) &&
           std::ranges::any_of(EquippedKinds, [this](ConsumableType type) { return CanEquip(type); });
}

ConsumableType LobbyReminders::KindToEquip() const {
    if (!showingUnequippedConsumablesBubbles) return ConsumableType::None;
    // Searched anew at each call. Once the missiles are full, the next call moves on to
    // enhancements, and finally to None.
    const auto found = std::ranges::find_if(EquippedKinds, [this](ConsumableType type) { return CanEquip(type); });
    return found == std::end(EquippedKinds) ? ConsumableType::None : *found;
}

bool LobbyReminders::Show() {
    if (!showedUnequippedConsumablesWarning && MustShowUnequippedConsumablesWarning()) {
        // Set before the popup opens, so the next call skips this warning. If both apply, the
        // first call shows this one and the second call the lootbox warning.
        showedUnequippedConsumablesWarning = true;
        ShowUnequippedConsumableWarning();
        return true;
    }
    if (!showedLootboxSlotsFullWarning && MustShowLootboxSlotsFullWarning()) {
        showedLootboxSlotsFullWarning = true;
        ShowLootboxSlotsFullWarning();
        return true;
    }
    return false;
}

bool LobbyReminders::MustShowLootboxSlotsFullWarning() const {
    const auto interval =
        Engine::TimeSpan::FromMinutes(services.configs.Lootbox().DisplaySlotsFullPopupCooldownMinutes());
    // If the limit is 0, the player can't make room for lootboxes.
    return services.configs.Lootbox().InventoryLimit() > 0 &&
           !services.caches.lootboxes->HasEmptySlot(*services.caches.player) &&
           !RemindedSince(EnvPlayerPrefs::AvoidSlotsFullReminderTimestamp, interval);
}

void LobbyReminders::ShowLootboxSlotsFullWarning() {
    auto popup = services.factory.CreateLootboxSlotsFullPopupViewController();
    // The callback needs the popup after it has been moved to the lobby, so a plain pointer is
    // taken first.
    ViewController* shown = popup.get();
    popup->Setup([this, shown](bool avoidNext) {
        // The waiting time begins only if the player asks not to be reminded. The match starts in
        // either case.
        if (avoidNext) EnvPlayerPrefs::AvoidSlotsFullReminderTimestamp = AppDateTime::UtcNow().ToUnixSeconds();
        shown->AfterDismiss.Add(start);
    });
    lobby.PresentWhenFree(std::move(popup));
}

void LobbyReminders::ShowUnequippedConsumableWarning() {
    auto popup = services.factory.CreateGenericPopupViewController();
    ViewController* shown = popup.get();
    const auto battle = [this, shown] {
        // Only flying anyway starts the 24 hours. After choosing to equip items, just the flag in
        // Show prevents a repetition in this lobby.
        EnvPlayerPrefs::LastConsumablesReminderTimestamp = AppDateTime::UtcNow().ToUnixSeconds();
        shown->AfterDismiss.Add(start);
    };
    const auto equip = [this] {
        showingUnequippedConsumablesBubbles = true;
        OnEquipWanted();
    };
    popup->SetupTwoButtons(
        {CapitalText("equip_reminder_title"), Dravo::LocalizationManager::GetLocalizedString("equip_reminder_content")},
        {GenericPopupButtonColor::White, CapitalText("battle_anyway"), battle},
        {GenericPopupButtonColor::Green, CapitalText("equip_items"), equip}, [] {});
    lobby.PresentWhenFree(std::move(popup));
}

}  // namespace Stratolance
