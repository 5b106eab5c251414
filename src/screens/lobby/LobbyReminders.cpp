#include "screens/lobby/LobbyReminders.h"

#include "core/preferences/EnvPlayerPrefs.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/items/LootboxData.h"
#include "libs/clock/AppDateTime.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/lootboxes/MetagameLootboxCache.h"
#include "screens/lootbox/LootboxInventoryViewController.h"

namespace Stratolance {

static constexpr ConsumableType EquippedKinds[] = {ConsumableType::Missile, ConsumableType::Enhancement,
                                                   ConsumableType::Countermeasure};

static bool RemindedSince(int64_t unixSeconds, Engine::TimeSpan interval) {
    return Engine::DateTime::FromUnixSeconds(unixSeconds) >= AppDateTime::UtcNow() - interval;
}

bool LobbyReminders::CanEquip(ConsumableType type) const {
    const MetagameConsumablesCache& consumables = *services.caches.consumables;
    // What has been used up takes a place, but is of no use there.
    const bool usedUp = std::ranges::any_of(
        consumables.GetLoadout(type), [&](const std::string& itemId) { return consumables.GetAmount(itemId) == 0; });
    if (consumables.IsLoadoutFull(type) && !usedUp) return false;
    const ConsumableLoadouts unequipped = consumables.GetUnequippedConsumables(services.collections.consumables);
    const auto& items = type == ConsumableType::Missile       ? unequipped.missiles
                        : type == ConsumableType::Enhancement ? unequipped.enhancements
                                                              : unequipped.countermeasures;
    return !items.empty();
}

bool LobbyReminders::MustShowUnequippedConsumablesWarning() const {
    return services.caches.player->TotalBattles() > 0 &&
           !RemindedSince(EnvPlayerPrefs::LastConsumablesReminderTimestamp, Engine::TimeSpan::FromHours(24)) &&
           std::ranges::any_of(EquippedKinds, [this](ConsumableType type) { return CanEquip(type); });
}

ConsumableType LobbyReminders::KindToEquip() const {
    if (!showingUnequippedConsumablesBubbles) return ConsumableType::None;
    for (ConsumableType type : EquippedKinds) {
        if (CanEquip(type)) return type;
    }
    return ConsumableType::None;
}

bool LobbyReminders::Show() {
    if (!showedUnequippedConsumablesWarning && MustShowUnequippedConsumablesWarning()) {
        showedUnequippedConsumablesWarning = true;
        lobby.View()->StartRoutine(lobby.WaitUntilNoViewIsPresented([this] { ShowUnequippedConsumableWarning(); }));
        return true;
    }
    if (!showedLootboxSlotsFullWarning && MustShowLootboxSlotsFullWarning()) {
        showedLootboxSlotsFullWarning = true;
        lobby.View()->StartRoutine(lobby.WaitUntilNoViewIsPresented([this] { ShowLootboxSlotsFullWarning(); }));
        return true;
    }
    return false;
}

bool LobbyReminders::MustShowLootboxSlotsFullWarning() const {
    const auto interval =
        Engine::TimeSpan::FromMinutes(services.configs.Lootbox().DisplaySlotsFullPopupCooldownMinutes());
    return !services.caches.lootboxes->HasEmptySlot(*services.caches.player) &&
           !RemindedSince(EnvPlayerPrefs::AvoidSlotsFullReminderTimestamp, interval);
}

void LobbyReminders::ShowLootboxSlotsFullWarning() {
    auto popup = services.factory.CreateLootboxSlotsFullPopupViewController();
    ViewController* shown = popup.get();
    popup->Setup([this, shown](bool avoidNext) {
        if (avoidNext) EnvPlayerPrefs::AvoidSlotsFullReminderTimestamp = AppDateTime::UtcNow().ToUnixSeconds();
        shown->AfterDismiss.Add(start);
    });
    lobby.PresentViewController(std::move(popup));
}

void LobbyReminders::ShowUnequippedConsumableWarning() {
    using Dravo::LocalizationManager;
    const auto upper = [](const char* key) {
        return LocalizationManager::GetLocalizedStringWithPreprocessing(key,
                                                                        Dravo::LocalizationPreprocess::AllUpperCase);
    };
    auto popup = services.factory.CreateGenericPopupViewController();
    ViewController* shown = popup.get();
    const auto battle = [this, shown] {
        EnvPlayerPrefs::LastConsumablesReminderTimestamp = AppDateTime::UtcNow().ToUnixSeconds();
        shown->AfterDismiss.Add(start);
    };
    const auto equip = [this] {
        showingUnequippedConsumablesBubbles = true;
        OnEquipWanted();
    };
    popup->SetupTwoButtons(
        {upper("equip_reminder_title"), LocalizationManager::GetLocalizedString("equip_reminder_content")},
        {GenericPopupButtonColor::White, upper("battle_anyway"), battle},
        {GenericPopupButtonColor::Green, upper("equip_items"), equip}, [] {});
    lobby.PresentViewController(std::move(popup));
}

}  // namespace Stratolance
