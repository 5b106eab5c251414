/*
 * Builds rows of buttons that change the player's account through the requestors. TesterOptions
 * checks once that there are requestors and then calls the helpers, which dereference them without
 * a check of their own. Each helper appends its rows to the same list, so the order of the calls
 * is the order on the screen. Nothing is requested while the list is built; the lambdas do that
 * when a button is pressed. They hold references and pointers to the services, the requestors and
 * the app, all of which have to outlive the rows.
 */
#include "core/IAppDelegate.h"
#include "data/RemoteConfigCollection.h"
#include "data/economy/CurrenciesData.h"
#include "data/items/ConsumablesData.h"
#include "data/progress/RankData.h"
#include "libs/clock/AppDateTime.h"
#include "metagame/aircraft/MetagameAircraftRequestor.h"
#include "metagame/armsrace/MetagameArmsRaceRequestor.h"
#include "metagame/clans/MetagameClanCache.h"
#include "metagame/clans/MetagameClanRequestor.h"
#include "metagame/clanwars/MetagameClanWarsRequestor.h"
#include "metagame/consumables/MetagameConsumableRequestor.h"
#include "metagame/decals/MetagameDecalRequestor.h"
#include "metagame/energy/MetagameEnergyRequestor.h"
#include "metagame/leagues/MetagameLeagueRequestor.h"
#include "metagame/paintjobs/MetagamePaintJobRequestor.h"
#include "metagame/piggybank/MetagameIAPPiggyBankRequestor.h"
#include "metagame/player/MetagamePlayerRequestor.h"
#include "metagame/quests/MetagameQuestsCache.h"
#include "metagame/quests/MetagameQuestsRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "screens/debug/DebugOptions.h"

namespace Stratolance {
namespace {

using Rows = std::vector<SettingRowData>;

void AddMoneyOptions(Rows& rows, const ScreenServices& services) {
    MetagamePlayerRequestor& player = *services.requestors->player;
    // Returns the action for one button. The amount is copied into it, because the parameter is
    // gone when the button is pressed, while the requestor is only referred to.
    const auto coins = [&player](int64_t amount) { return [&player, amount] { player.ChangeSoftCurrency(amount); }; };
    const auto diamonds = [&player](int64_t amount) {
        return [&player, amount] { player.ChangeHardCurrency(amount); };
    };
    rows.push_back(
        DebugActions("Coins", {{"0", coins(0)}, {"10,000", coins(10'000)}, {"1,000,000", coins(1'000'000)}}));
    rows.push_back(DebugActions("Diamonds", {{"Debt", diamonds(-100)}, {"0", diamonds(0)}, {"1,000", diamonds(1000)}}));
    // Reads the list of currencies at the press, so it uses the configuration of that moment. Each
    // id gets its own call: three ids make three calls of 100, and an empty list makes none.
    const auto addShards = [&player, configs = &services.configs] {
        for (const std::string& shard : configs->Currencies().GetCurrencyIds()) player.GiveGenericCurrency(shard, 100);
    };
    // Works like addShards, with one call per configured consumable. The pointer is taken from the
    // requestor's holder here, so the lambda doesn't depend on the helper's local variables.
    const auto addItems = [consumables = &*services.requestors->consumable, configs = &services.configs] {
        for (const ConsumableConfig& item : configs->Consumables().RemoteConfig().consumables) {
            consumables->ChangeConsumablesAmount(item.id, 10);
        }
    };
    rows.push_back(DebugActions("Add", {{"100 of each shard", addShards}, {"10 of each item", addItems}}));
}

void AddUnlockOptions(Rows& rows, const ScreenServices& services) {
    MetagameRequestorCollection& all = *services.requestors;
    rows.push_back(DebugActions("Unlock", {{"All", [&all] { all.player->UnlockAll(); }},
                                           {"Aircraft", [&all] { all.aircraft->UnlockAllAircrafts(); }}}));
    rows.push_back(DebugActions("Unlock looks", {{"Paint", [&all] { all.paintJob->UnlockAllPaintJobs(); }},
                                                 {"Decals", [&all] { all.decal->UnlockAll(); }}}));
}

void AddProgressOptions(Rows& rows, const ScreenServices& services) {
    MetagameRequestorCollection& all = *services.requestors;
    const MetagameCacheCollection& caches = services.caches;
    // Looks up the rank at the press, so repeated presses can climb further once the cache knows
    // the new rank. Does nothing if the player's rank is unknown or if no rank follows it.
    const auto nextRank = [&all, &caches, configs = &services.configs] {
        const Rank* rank = caches.player->Rank();
        const Rank* next = rank ? configs->Ranks().GetNext(*rank) : nullptr;
        if (next) all.player->ChangeXP(next->xpNeeded);
    };
    rows.push_back(DebugActions("Experience", {{"0", [&all] { all.player->ChangeXP(0); }}, {"Next rank", nextRank}}));
    // The time is taken when the button is pressed, not when the row is built. With 0 days the
    // expiration is that very moment, which ends the membership; with 30 it lies 30 days ahead.
    const auto club = [&all](int days) {
        return [&all, days] { all.player->SetDivAduzExpiration(AppDateTime::UtcNow().AddDays(days)); };
    };
    rows.push_back(DebugActions("Ace club", {{"Ends", club(0)}, {"30 days", club(30)}}));
    rows.push_back(DebugActions("Rewards", {{"x2, 5 min", [&all] { all.player->AddRewardsMultiplierDouble5Min(); }},
                                            {"x2, 1 h", [&all] { all.player->AddRewardsMultiplierDouble1Hour(); }},
                                            {"x3, 1 h", [&all] { all.player->AddRewardsMultiplierTriple1Hour(); }}}));
    // Gives every cached quest its own target as its score. The loop runs over a copy of the list,
    // because SetQuestScore may lead to a change of the cached quests, which would invalidate the
    // iteration.
    const auto fulfil = [&all, &caches] {
        for (const MetagameQuest& quest : std::vector(caches.quests->Quests())) {
            all.quests->SetQuestScore(quest.id, quest.targetScore);
        }
    };
    rows.push_back(DebugActions("Quests", {{"New ones", [&all] { all.quests->ResetQuest(); }}, {"Fulfil", fulfil}}));
    rows.push_back(DebugActions("Piggy bank", {{"+100", [&all] { all.iapPiggyBank->AddPoints(100); }},
                                               {"Level 1", [&all] { all.iapPiggyBank->ChangeLevel(1); }},
                                               {"Level 2", [&all] { all.iapPiggyBank->ChangeLevel(2); }}}));
    // The league index counts from 0, so the fifth league is 4.
    rows.push_back(DebugActions("League", {{"First", [&all] { all.leagues->SetLeagueIndex(0); }},
                                           {"Fifth", [&all] { all.leagues->SetLeagueIndex(4); }},
                                           {"5,000 points", [&all] { all.leagues->SetLeagueScore(5000); }}}));
}

// Takes the requestor itself instead of the services, as these rows need nothing else. The caller
// has to make sure that it exists.
void AddEnergyOptions(Rows& rows, MetagameEnergyRequestor& energy) {
    rows.push_back(
        DebugActions("Fuel", {{"Full", [&energy] { energy.Refill(); }}, {"Empty", [&energy] { energy.Empty(); }}}));
    rows.push_back(DebugActions("One charge",
                                {{"+1", [&energy] { energy.Increase(); }}, {"-1", [&energy] { energy.Decrease(); }}}));
    rows.push_back(DebugActions("Unlimited fuel", {{"5 min", [&energy] { energy.AddUnlimitedEnergy5Min(); }},
                                                   {"1 h", [&energy] { energy.AddUnlimitedEnergy1h(); }},
                                                   {"4 h", [&energy] { energy.AddUnlimitedEnergy4h(); }}}));
}

void AddClanOptions(Rows& rows, const ScreenServices& services) {
    // Membership is checked when the list is built, not at a press. A player who joins a clan
    // later gets these rows from the next call of TesterOptions.
    if (!services.caches.clan->HasClan()) return;
    MetagameRequestorCollection& all = *services.requestors;
    rows.push_back(DebugActions("Clan honor", {{"0", [&all] { all.clan->ChangeScore(0); }},
                                               {"3,000", [&all] { all.clan->ChangeScore(3000); }}}));
    rows.push_back(DebugActions("Clan league", {{"Bronze", [&all] { all.clan->ChangeLeague("bronze"); }},
                                                {"Gold", [&all] { all.clan->ChangeLeague("gold"); }}}));
    const auto begin = [&all] {
        // Takes the time once, so that hour and minute belong together. With two readings around
        // 10:59 and 11:00 the war could be given 10:00 as its start.
        const Engine::DateTime now = AppDateTime::UtcNow();
        all.clanWars->CreateClanWar(now.Hour(), now.Minute(), 60);
    };
    rows.push_back(DebugActions("Clan war", {{"Begin", begin},
                                             {"+1,000", [&all] { all.clanWars->AddWarPoints(1000); }},
                                             {"End", [&all] { all.clanWars->FinishClanWar(); }}}));
}

}  // namespace

std::vector<SettingRowData> TesterOptions(const ScreenServices& services, IAppDelegate& app) {
    Rows rows;
    // Guards all the helpers below, which rely on the requestors being there.
    if (!services.requestors) return rows;
    AddMoneyOptions(rows, services);
    AddUnlockOptions(rows, services);
    AddProgressOptions(rows, services);
    AddEnergyOptions(rows, *services.requestors->energy);
    AddClanOptions(rows, services);
    // Adds a row for one migration. The request is a pointer to a member function of the arms race
    // requestor, so the three migrations share this code and must have the same parameters. The
    // restart is passed as the first callback, because the game shows the new event state after a
    // fresh start; the second argument stays empty.
    const auto migrate = [&rows, &services, &app](const char* name, auto request) {
        // The row outlives this function, so the action copies the requestors pointer and the
        // member pointer. The reference to rows is used just while the list is being filled.
        rows.push_back(DebugActions(name, {{"Run", [all = services.requestors, &app, request] {
                                                (*all->armsRace.*request)([&app] { app.RestartGame(); }, {});
                                            }}}));
    };
    migrate("Migrate From Event", &MetagameArmsRaceRequestor::MigrateFromEvent);
    migrate("Migrate To Next Inner Event", &MetagameArmsRaceRequestor::MigrateToNextInnerEvent);
    migrate("Migrate To Next Outer Event", &MetagameArmsRaceRequestor::MigrateToNextOuterEvent);
    return rows;
}

}  // namespace Stratolance
