/*
 * Builds the lists of local notifications from the player's cached state and the configuration.
 * ScheduleNotifications only registers callbacks; the texts and dates are worked out when the
 * notification library calls them, so they reflect the caches at that moment. The metagame
 * callback collects its list through the Add methods, each of which appends nothing if its feature
 * has nothing to announce. All dates are in UTC, and Until adds the time after which a reminder is
 * out of date.
 */
#include "game/NotificationsManager.h"

#include "core/utilities/FormatUtils.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftData.h"
#include "data/economy/EnergyData.h"
#include "data/events/EventsData.h"
#include "data/game/RemoteNotificationsData.h"
#include "data/social/ClanWarsData.h"
#include "engine/base/Text.h"
#include "libs/clock/AppDateTime.h"
#include "libs/localization/LocalizationManager.h"
#include "metagame/battlepass/MetagameBattlePassCache.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/clans/MetagameClanCache.h"
#include "metagame/clanwars/MetagameClanWarsCache.h"
#include "metagame/contracts/MetagameMilitaryContractsCache.h"
#include "metagame/cup/MetagameStratoCupCache.h"
#include "metagame/dailyrewards/MetagameDailyLoginRewardsCache.h"
#include "metagame/deliveries/MetagamePendingDeliveriesCache.h"
#include "metagame/energy/MetagameEnergyCache.h"
#include "metagame/lootboxes/MetagameLootboxCache.h"
#include "metagame/player/MetagamePlayerCache.h"

namespace Stratolance {
namespace {

constexpr const char* ProductName = "Stratolance";

// The text is localized here, with the arguments filled in, so it keeps the language that was
// selected when the list was made. The end date stays unset; reminders that can become outdated
// are wrapped in Until.
template <class... Args>
Dravo::GameNotification MakeReminder(const std::string& id, Engine::DateTime at, std::string_view textKey,
                                     const Args&... arguments) {
    Dravo::GameNotification reminder;
    reminder.title = ProductName;
    reminder.analyticsId = id;
    reminder.fireUtcDate = at;
    reminder.message = Dravo::LocalizationManager::GetLocalizedString(textKey, arguments...);
    return reminder;
}

// Derives both the id and the text key from one word. "BeforeEnd" gives the id
// notification_clan_war_beforeend and the key clanWarBeforeEndNotification, so renaming a type
// changes the analytics id and needs a new text.
template <class... Args>
Dravo::GameNotification WarReminder(const std::string& type, Engine::DateTime at, const Args&... arguments) {
    return MakeReminder("notification_clan_war_" + Engine::ToLower(type), at, "clanWar" + type + "Notification",
                        arguments...);
}

/// Returns the reminder of an event so that it isn't shown after the event's end.
Dravo::GameNotification Until(Engine::DateTime end, Dravo::GameNotification reminder) {
    reminder.endUtcDate = end;
    return reminder;
}

/// Adds reminders for the start and the end of a rush event. Its name is written differently in ids (jet_rush) and in
/// localization keys (jetRush).
void AddRush(NotificationsManager::List& list, const std::optional<RepeatableRushLiveOps>& schedule,
             const std::string& id, const std::string& textKey) {
    if (!schedule || !schedule->IsValid()) return;
    // With the id jet_rush and the kind "start", this makes the id
    // notification_jet_rush_start_reminder and the key jetRushStartReminder. Both reminders expire
    // together with the event.
    const auto add = [&](const std::string& kind, Engine::DateTime at, const std::string& textEnd) {
        list.push_back(Until(schedule->GetExpiredAt(),
                             MakeReminder("notification_" + id + "_" + kind + "_reminder", at, textKey + textEnd)));
    };
    if (schedule->CanNotifyStart()) add("start", schedule->GetStartsAt(), "StartReminder");
    if (schedule->CanNotifyEnd()) add("end", schedule->GetRemindAt(), "EndReminder");
}

}  // namespace

NotificationsManager::~NotificationsManager() {
    // The registered callbacks point to this object, so they have to go before it does. If the
    // notification library is no longer valid, there is nothing to unregister from.
    if (!Dravo::Notifications::IsValid()) return;
    Dravo::Notifications::ClearRegisterLocalSchedulers();
    Dravo::Notifications::RegisterCustomRetentationMessages({});
}

void NotificationsManager::ScheduleNotifications() {
    using Dravo::Notifications;
    // Clearing comes first, so that a repeated call replaces the schedulers instead of adding to
    // them. StartManually comes last, when all the callbacks are in place.
    Notifications::ClearRegisterLocalSchedulers();
    Notifications::RegisterCustomRetentationMessages([this] { return GetRetentionNotifications(); });
    Notifications::RegisterLocalScheduler("metagame", [this] { return GetMetagameNotifications(); });
    Notifications::RegisterLocalScheduler("remote", [this] { return GetRemoteNotifications(); });
    Notifications::StartManually();
}

NotificationsManager::List NotificationsManager::GetRetentionNotifications() const {
    using Dravo::LocalizationManager;
    std::string name = caches.player->Name();
    if (name.empty()) name = LocalizationManager::GetLocalizedString("pilot");  // the name begins a sentence
    List list;
    for (int number = 1; number <= 5; ++number) {
        // The texts are retentionNotification1 to retentionNotification5. They carry an empty
        // analytics id and no date of their own, and each gets the player's name as its argument.
        list.push_back(MakeReminder("", {}, "retentionNotification" + std::to_string(number), name));
    }
    return list;
}

NotificationsManager::List NotificationsManager::GetMetagameNotifications() const {
    List list;
    AddDeliveries(list);
    AddClanWar(list);
    const MetagameEnergyCache& energy = *caches.energy;
    // The charge in progress needs only its remaining time, and each further one a full duration.
    // With 3 of 5 charges, 10 minutes remaining and 30 minutes per charge, 2 are missing and the
    // reminder is due in 10 + 30 * 1 = 40 minutes. The check for missing > 0 keeps the factor from
    // becoming -1 when the energy is full.
    if (const int missing = energy.MaxCharges() - energy.Charges(); energy.Enabled() && missing > 0) {
        const auto full = energy.FreeRechargeTimeRemaining() + configs.Energy().FreeRechargeDuration() * (missing - 1);
        list.push_back(MakeReminder("notification_full_fuel", AppDateTime::UtcNow() + full, "fullFuelNotification"));
    }
    AddDailyReward(list);
    AddRushes(list);
    AddCup(list);
    AddContractsAndPass(list);
    return list;
}

void NotificationsManager::AddDeliveries(List& list) const {
    using Dravo::LocalizationManager;
    for (auto& [itemId, delivery] : caches.pendingDeliveries->PendingDeliveries()) {
        // A delivery that can already be claimed has no future moment to announce.
        if (delivery.isClaimable) continue;
        constexpr const char* id = "notification_delivery_claimable";
        if (delivery.itemType == ItemType::AircraftUpgrade) {
            const auto upgrade = AircraftUpgradeInfo::FromId(itemId);
            // An id that can't be parsed, or an aircraft that isn't in the configuration, leaves
            // the reminder out, because its text needs both the part and the aircraft's name.
            const Aircraft* aircraft = upgrade ? configs.Aircrafts().GetAircraftById(upgrade->aircraftId) : nullptr;
            if (!aircraft) continue;
            const std::string part = LocalizationManager::GetLocalizedString(
                "upgradablePart" + FormatUtils::FirstCharToUpper(upgrade->aircraftPart));
            list.push_back(
                MakeReminder(id, delivery.readyAt, "upgradeReadyNotification", part, aircraft->GetNameLocalized()));
        } else if (delivery.itemType == ItemType::Lootbox) {
            // The delivery knows only the id of the player's own box. Its quality leads to the
            // entry in the collection that has the name, and if either lookup fails there is no
            // reminder.
            const OwnedLootbox* owned = caches.lootboxes->GetById(itemId);
            const Lootbox* box = owned ? lootboxes.GetById(owned->quality.Id()) : nullptr;
            if (box)
                list.push_back(
                    MakeReminder(id, delivery.readyAt, "chestReadyNotification", box->GetBoxLocalizedName()));
        }
    }
    // Added at most once, after the loop: the player owns boxes but none of them is being
    // unlocked. The five minutes count from the moment the list is made.
    if (!caches.lootboxes->Lootboxes().empty() && !caches.pendingDeliveries->GetLootboxPendingDelivery()) {
        list.push_back(MakeReminder("notification_forgot_unlock_lootbox",
                                    AppDateTime::UtcNow() + Engine::TimeSpan::FromMinutes(5),
                                    "forgotUnlockNotification"));
    }
}

void NotificationsManager::AddClanWar(List& list) const {
    using enum ClanWarStatus;
    const MetagameClanWar* war = caches.clanWars->CurrentWar();
    if (!war) return;
    const auto next = caches.clanWars->NextEventDate();
    if (war->status == None && next) {
        // The clan must still be eligible when the next event begins. Eligibility that ends at
        // exactly that time is enough.
        const bool hasEnoughMembers = caches.clan->PlayerClan().eligibleUntil >= *next;
        if (!hasEnoughMembers) return;
        // The end isn't known before the clan has an opponent.
        const auto& slots = configs.ClanWars().Events();
        // The longest configured duration serves as the latest possible end: with slots of 60 and
        // 1440 minutes, the reminder expires 1440 minutes after the start. The check for an empty
        // list is needed because std::ranges::max has no defined result without elements.
        const int minutes = slots.empty() ? 0 : std::ranges::max(slots, {}, &ClanWar::duration).duration;
        list.push_back(Until(next->AddMinutes(minutes), WarReminder("Start", *next)));
    } else if (war->status == Waiting && next) {
        list.push_back(Until(war->endDate, WarReminder("StartOpponent", *next, war->opponent.name)));
    } else if (war->status == Ongoing) {
        const int hours = configs.ClanWars().RemoteConfig().notificationHoursBeforeEnd;
        // The hours are used twice, for the time and in the text. With 3 hours and an end at
        // 18:00, the reminder is due at 15:00 and speaks of 3 hours.
        list.push_back(Until(war->endDate, WarReminder("BeforeEnd", war->endDate.AddHours(-hours), hours)));
        // This one is due at the very end of the war, so it can't expire then like the others. It
        // stays valid for another 12 hours.
        list.push_back(Until(war->endDate.AddHours(12), WarReminder("End", war->endDate)));
    }
}

/// Reminds the player at 21:00 UTC: today if they can still collect a reward, otherwise tomorrow.
void NotificationsManager::AddDailyReward(List& list) const {
    if (!caches.dailyLoginRewards->GetMonthlyTrack()) return;
    const Engine::DateTime now = AppDateTime::UtcNow();
    // With a reward to collect, a list made at 20:00 gives 21:00 today, and one made at 21:00
    // sharp gives 21:00 tomorrow. With nothing to collect it is tomorrow at any hour.
    Engine::DateTime evening = now.Date().AddHours(21);
    if (caches.dailyLoginRewards->GetClaimableMonthlyRewardsCount() == 0 || now >= evening)
        evening = evening.AddDays(1);
    list.push_back(
        MakeReminder("notification_daily_login_reward_reminder", evening, "dailyRewardsCollectNotification"));
}

void NotificationsManager::AddRushes(List& list) const {
    const EventsData& events = configs.Events();
    // Jet rush is the only one of the three whose configuration is looked up by the player's
    // server.
    if (auto rush = events.JetRushConfig(caches.player->Server()))
        AddRush(list, rush->liveOpsInfo, "jet_rush", "jetRush");
    if (auto rush = events.BattleRushConfig()) AddRush(list, rush->liveOpsInfo, "battle_rush", "battleRush");
    if (auto rush = events.SupplyRushConfig()) AddRush(list, rush->liveOpsInfo, "supply_rush", "supplyRush");
}

/// Adds reminders from the cup's announcement until the player has claimed the rewards.
void NotificationsManager::AddCup(List& list) const {
    const auto cup = caches.stratoCup->GetActiveCup();
    if (!cup) return;
    const RepeatableStratoCupLiveOps& schedule = *cup->liveOpsInfo;
    Engine::DateTime end = schedule.GetExpiredAt();
    // The lambda refers to the variable end itself, not to its present value. Reminders added
    // after end is changed below therefore expire with the claim period instead of the cup.
    const auto add = [&](const std::string& id, Engine::DateTime at, const char* textKey) {
        list.push_back(Until(end, MakeReminder("notification_strato_cup_" + id + "_reminder", at, textKey)));
    };
    if (schedule.CanNotifyStart()) add("start", schedule.GetStartsAt(), "stratoCupStartReminder");
    if (schedule.CanNotifyEnd()) add("end", schedule.GetRemindAt(), "stratoCupEndReminder");
    end = schedule.GetClaimExpiredAt();
    // From here on the reminders are about claiming, so they are skipped for players who have no
    // rewards or have already taken them.
    if (!caches.stratoCup->HasClaimableRewards() || caches.stratoCup->ClaimedRewards()) return;
    if (schedule.CanNotifyClaimStart()) add("claim_start", schedule.GetClaimAt(), "stratoCupClaimStartReminder");
    if (schedule.CanNotifyClaimEnd()) add("claim_end", schedule.GetRemindClaimAt(), "stratoCupClaimEndReminder");
}

void NotificationsManager::AddContractsAndPass(List& list) const {
    // This reminder has no end date, unlike those of the pass. It must stay above the pass, whose
    // checks leave the method early.
    if (const auto full = caches.militaryContracts->GetNextFullContractDueTime()) {
        list.push_back(
            MakeReminder("notification_military_contract_is_full", *full, "militaryContractIsFullNotification"));
    }
    // Only the first type in BattlePassTypes gets reminders.
    const auto* pass = caches.battlePass->GetBattlePassByType(BattlePassTypes[0]);
    const Engine::DateTime now = AppDateTime::UtcNow();
    if (!pass || pass->endDate <= now) return;
    list.push_back(Until(pass->endDate, MakeReminder("strato_pass_mission_refresh", pass->missionRefreshTime,
                                                     "stratoPassMissionRefresh")));
    // The last chance is one day before the end. For a pass that ends on the 10th at 12:00 it is
    // the 9th at 12:00, and a list made later than that leaves it out.
    if (const auto lastDay = pass->endDate.AddDays(-1); now <= lastDay) {
        list.push_back(Until(pass->endDate,
                             MakeReminder("strato_pass_last_chance_notification", lastDay, "stratoPassCloseToEnd")));
    }
}

NotificationsManager::List NotificationsManager::GetRemoteNotifications() const {
    const auto* texts = Dravo::LocalizationManager::Instance();
    List list;
    for (const RemoteNotification& remote : configs.RemoteNotificationsData().RemoteConfig().remoteNotifications) {
        // Falls back to English if the localization manager doesn't exist. A notification without
        // a text in the chosen language is skipped, as is one whose time has passed.
        const auto* text = remote.GetLocalizationDataForLanguage(texts ? texts->SelectedLanguage() : "en");
        if (!text || remote.GetFireUtcDate() < AppDateTime::UtcNow()) continue;
        Dravo::GameNotification notification;
        notification.analyticsId = remote.id;
        notification.title = text->title;
        notification.message = text->message;
        notification.pictureUrl = remote.pictureURL;
        notification.fireUtcDate = remote.GetFireUtcDate();
        // News of one day, such as a sale, would be wrong when the player returns weeks later.
        list.push_back(Until(remote.GetFireUtcDate().AddDays(1), std::move(notification)));
    }
    return list;
}

}  // namespace Stratolance
