/*
 * Takes a picture of an account as a flat map from names to numbers and lists how two such
 * pictures differ. A caller first requests fresh data with AskForAll, lets the answers arrive in
 * the caches, and then reads them with LookAt. Differences compares the picture of a running game
 * with one taken after a new start, and an empty text means that they agree. A key that begins
 * with "~" marks a value that may drift a little between the two; the others must be equal.
 */
#pragma once

#include <algorithm>
#include <cstdlib>
#include <map>
#include <string>

#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/arena/MetagameArenaCache.h"
#include "metagame/arena/MetagameArenaRequestor.h"
#include "metagame/armsrace/MetagameArmsRaceCache.h"
#include "metagame/armsrace/MetagameArmsRaceRequestor.h"
#include "metagame/battlepass/MetagameBattlePassCache.h"
#include "metagame/battlepass/MetagameBattlePassRequestor.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/clanwars/MetagameClanWarsCache.h"
#include "metagame/clanwars/MetagameClanWarsRequestor.h"
#include "metagame/conquest/MetagameStratoConquestCache.h"
#include "metagame/conquest/MetagameStratoConquestRequestor.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/contracts/MetagameMilitaryContractsCache.h"
#include "metagame/contracts/MetagameMilitaryContractsRequestor.h"
#include "metagame/cup/MetagameStratoCupCache.h"
#include "metagame/cup/MetagameStratoCupRequestor.h"
#include "metagame/dailyrewards/MetagameDailyLoginRewardsCache.h"
#include "metagame/decals/MetagameDecalsCache.h"
#include "metagame/deliveries/MetagamePendingDeliveriesCache.h"
#include "metagame/energy/MetagameEnergyCache.h"
#include "metagame/inbox/MetagameInboxCache.h"
#include "metagame/inbox/MetagameInboxRequestor.h"
#include "metagame/lootboxes/MetagameLootboxCache.h"
#include "metagame/lootboxes/MetagameLootboxRequestor.h"
#include "metagame/paintjobs/MetagamePaintJobsCache.h"
#include "metagame/piggybank/MetagameIAPPiggyBankCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "metagame/quests/MetagameQuestsCache.h"
#include "metagame/quests/MetagameQuestsRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "metagame/store/MetagameStoreCache.h"
#include "metagame/store/MetagameStoreRequestor.h"

namespace Stratolance {

/// Values of the account that a run of the game shows. Times are in minutes, so that two runs may differ slightly.
using Picture = std::map<std::string, int64_t>;

/// Requests everything that the game requests when the hangar is presented or an hour begins.
inline void AskForAll(const MetagameRequestorCollection& requestors, const MetagameCacheCollection& caches) {
    // The requests are only started here. Their answers reach the caches later, so a picture taken
    // right after this call can still show old values.
    requestors.quests->Get();
    requestors.lootbox->GetLootboxes();
    requestors.militaryContracts->GetSummary();
    // The inbox is fetched only if its cache is marked as out of date, and the war only for
    // members of a clan.
    if (caches.inbox->Dirty()) requestors.inbox->GetAll();
    if (caches.player->HasClan()) requestors.clanWars->GetInfo();
    requestors.stratoCup->GetPlayerPerformance();
    requestors.stratoConquest->GetSummary();
    requestors.arena->GetArena();
    requestors.store->GetStoreContent();
    requestors.battlePass->RefreshBattlePasses(false);
    requestors.armsRace->GetArmsRaceEvents();
}

/// Returns the war that the hangar shows: the current one, or else the next one.
inline const MetagameClanWar* ShownWar(const MetagameCacheCollection& caches) {
    // The result is null if there is neither a current nor a next war, so callers must check it.
    return caches.clanWars->CurrentWar() ? caches.clanWars->CurrentWar() : caches.clanWars->NextWar();
}

// Reads only the caches and sends no request. What the account doesn't have gets no key at all,
// which Differences reports as "gone" or "nothing" and not as a change to zero.
inline Picture LookAt(const MetagameCacheCollection& caches) {
    Picture all;
    // Rounds down to whole minutes. Times of 119 and 120 seconds are a second apart but give 1 and
    // 2, which is why these values need a tolerance.
    const auto minutes = [](Engine::DateTime time) { return time.ToUnixSeconds() / 60; };
    const MetagamePlayerCache& player = *caches.player;
    all["soft"] = player.SoftCurrency();
    all["hard"] = player.HardCurrency();
    for (auto& [id, amount] : player.PlayerCurrencies()) {
        // An amount of zero is left out, so that a currency that was used up equals one that was
        // never listed. Consumables are treated in the same way below.
        if (amount != 0) all["currency " + id] = amount;
    }
    all["xp"] = player.XP();
    all["tier"] = player.Tier();
    all["wins"] = player.Wins();
    all["losses"] = player.Losses();
    all["league"] = player.LeagueIndex();
    all["member"] = player.HasDivAduzPass();
    all["pays"] = player.IsPayingUser();
    all["first diamonds"] = player.FirstHardCurrencyPack();
    all["first coins"] = player.FirstSoftCurrencyPack();
    for (auto& jet : caches.aircrafts->OwnedAircrafts()) {
        // The upgrades are part of the key, as they are text and the values are numbers. A changed
        // upgrade therefore shows up as two differences: the old key is gone and a new one has
        // appeared. The value tells whether the jet is selected.
        all["jet " + jet.aircraftId + " " + jet.UpgradesToString()] = jet.selected;
        all["jet " + jet.aircraftId + " wins"] = jet.wins;
        all["jet " + jet.aircraftId + " losses"] = jet.losses;
    }
    for (auto& [id, amount] : caches.consumables->Inventory()) {
        if (amount != 0) all["item " + id] = amount;
    }
    // Only the presence of a box counts, so boxes with the same id share one entry.
    for (auto& box : caches.lootboxes->Lootboxes()) all["box " + box.id] = 1;
    for (auto& [id, delivery] : caches.pendingDeliveries->PendingDeliveries()) {
        all["~delivery " + id] = minutes(delivery.readyAt);
    }
    for (auto& decal : caches.decals->OwnedDecals()) {
        // An expired decal counts as not owned, whether or not the cache still lists it.
        if (!decal.IsExpired()) all["decal " + decal.id] = decal.selected;
    }
    for (auto& paintJob : caches.paintJobs->OwnedPaintJobs()) {
        all["paint " + paintJob.id + " " + paintJob.aircraftId] = paintJob.selected;
    }
    all["fuel"] = caches.energy->Charges();
    all["most fuel"] = caches.energy->MaxCharges();
    // Without a free item in the store there is no key, which differs from an item that isn't
    // claimed yet.
    if (auto& item = caches.store->FreeItem()) all["free item claimed"] = item->claimed;
    all["clan"] = player.HasClan();
    for (auto& quest : caches.quests->Quests()) {
        all["quest " + quest.id] = quest.score;
        all["quest claimed " + quest.id] = quest.isClaimed;
    }
    all["quest points"] = caches.quests->QuestPoints();
    for (const MetagameBattlePass* pass : caches.battlePass->SortedBattlePasses()) {
        // The type names the pass in its keys, so a picture holds one set of values for each type.
        all["pass " + pass->type + " xp"] = pass->currentExperience;
        all["pass " + pass->type + " premium"] = pass->paidForPremium;
        all["pass " + pass->type + " to claim"] = pass->GetAvailableClaimsCount(true);
        for (auto& mission : pass->missions) {
            all["pass " + pass->type + " mission " + std::to_string(mission.slot)] = mission.score;
        }
    }
    if (const auto* race = caches.armsRace->CurrentOuterEventInfo()) {
        all["race"] = race->score;
        for (auto& event : race->innerEvents) all["race " + event.innerEventUniqueId] = event.score;
    }
    all["cup"] = caches.stratoCup->Score();
    all["cup claimed"] = caches.stratoCup->ClaimedRewards();
    for (auto& [id, tower] : caches.stratoConquest->Towers()) {
        all["tower " + id + " free runs"] = tower.FreeRunsAvailable();
        all["tower " + id + " runs"] = tower.IsOngoing();
    }
    for (auto& [id, contract] : caches.militaryContracts->Contracts()) {
        all["contract " + id] = contract.currentLevelNumber;
        // The time of collection is entered only for a purchased contract. It carries the "~"
        // because it is a time.
        if (contract.IsPurchased()) all["~contract " + id] = minutes(contract.lastTimeCollected);
    }
    if (const ArenaInfo* arena = caches.arena->ArenaInfo()) {
        all["arena free"] = arena->GetDailyMatchCountData().freeMatchCount;
        all["arena paid"] = arena->GetDailyMatchCountData().paidMatchCount;
        all["arena place"] = caches.arena->LocalPosition();
    }
    if (auto& bank = caches.iapPiggyBank->Bank()) {
        all["bank"] = bank->level;
        all["bank points"] = bank->points;
    }
    all["boost"] = player.HasRewardMultiplier();
    all["free fuel"] = caches.energy->HasUnlimitedEnergy();
    // Counts only the letters whose rewards can still be claimed. Letters without rewards may come
    // or go without a difference.
    all["gifts by letter"] = std::ranges::count_if(
        caches.inbox->InboxMessages(), [](auto& letter) { return letter.HasRewards() && !letter.IsClaimed(); });
    all["calendar"] = caches.dailyLoginRewards->GetClaimableRewardsCount();
    if (const MetagameClanWar* war = ShownWar(caches)) {
        // With the tolerance of 2, scores that are up to 2000 points apart pass, and from 3000
        // points on a difference is always reported. Between these it depends on the rounding:
        // 70999 becomes 70 and 71000 becomes 71.
        all["~war"] = war->score / 1000;  // The other members keep fighting, so the score may differ slightly.
        all["war claimed"] = war->claimed;
    }
    return all;
}

// Returns one line of text for each key that differs, which a test can print as it is.
inline std::string Differences(const Picture& shown, const Picture& anew) {
    std::string text;
    const auto tell = [&](const std::string& key, const std::string& before, const std::string& after) {
        text += "  " + key + ": " + before + ", after a new start " + after + "\n";
    };
    // The first loop finds changed and vanished keys, the second only those that are new.
    for (auto& [key, value] : shown) {
        const auto other = anew.find(key);
        if (other == anew.end()) {
            // A "~" value may be off by 2 in either direction: 100 against 102 passes and 100
            // against 103 is reported. For other keys, 100 against 101 is already a difference.
            tell(key, std::to_string(value), "gone");
        } else if (std::abs(value - other->second) > (key[0] == '~' ? 2 : 0)) {
            tell(key, std::to_string(value), std::to_string(other->second));
        }
    }
    for (auto& [key, value] : anew) {
        if (!shown.contains(key)) tell(key, "nothing", std::to_string(value));
    }
    return text;
}

}  // namespace Stratolance
