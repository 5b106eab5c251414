/*
 * Plays whole days of the game against a local server and checks that the running game and the
 * server stay in agreement. Live moves a shared clock and leads a HangarGame through claims,
 * matches and purchases; each evening it compares what the open game shows with what a new start
 * on the same data folder shows. The Ledger outlives these runs and follows the money through the
 * analytics events, so a change without an event, or an event with a wrong sum, fails the test.
 * Only one game may exist at a time, since its end removes the recorder that the ledger holds. The
 * last test cuts a purchase off halfway and expects the next start to complete it.
 */
#include <cstdlib>
#include <map>

#include <gmock/gmock.h>

#include "analytics/AnalyticsManager.h"
#include "data/aircraft/AircraftData.h"
#include "data/cosmetics/PaintJobData.h"
#include "data/game/IAPPiggyBankData.h"
#include "data/items/MetaItemsData.h"
#include "data/store/AdsData.h"
#include "libs/analytics/SentEvents.h"
#include "match/control/records/MatchResult.h"
#include "metagame/AccountPicture.h"
#include "metagame/aircraft/MetagameAircraftRequestor.h"
#include "metagame/arena/MetagameArenaCache.h"
#include "metagame/arena/MetagameArenaRequestor.h"
#include "metagame/armsrace/MetagameArmsRaceCache.h"
#include "metagame/armsrace/MetagameArmsRaceRequestor.h"
#include "metagame/battlepass/MetagameBattlePassCache.h"
#include "metagame/battlepass/MetagameBattlePassRequestor.h"
#include "metagame/clans/MetagameClanCache.h"
#include "metagame/clans/MetagameClanRequestor.h"
#include "metagame/clanwars/MetagameClanWarsCache.h"
#include "metagame/clanwars/MetagameClanWarsRequestor.h"
#include "metagame/conquest/MetagameStratoConquestCache.h"
#include "metagame/conquest/MetagameStratoConquestRequestor.h"
#include "metagame/consumables/MetagameConsumableRequestor.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/consumables/MetagameMetaItemRequestor.h"
#include "metagame/contracts/MetagameMilitaryContractsCache.h"
#include "metagame/contracts/MetagameMilitaryContractsRequestor.h"
#include "metagame/cup/MetagameStratoCupCache.h"
#include "metagame/cup/MetagameStratoCupRequestor.h"
#include "metagame/dailyrewards/MetagameDailyLoginRewardRequestor.h"
#include "metagame/dailyrewards/MetagameDailyLoginRewardsCache.h"
#include "metagame/decals/MetagameDecalRequestor.h"
#include "metagame/decals/MetagameDecalsCache.h"
#include "metagame/deliveries/MetagameDeliveryRequestor.h"
#include "metagame/deliveries/MetagamePendingDeliveriesCache.h"
#include "metagame/energy/MetagameEnergyCache.h"
#include "metagame/energy/MetagameEnergyRequestor.h"
#include "metagame/facts/MetagameAnalyticsFacts.h"
#include "metagame/inbox/MetagameInboxRequestor.h"
#include "metagame/leagues/MetagameLeagueRequestor.h"
#include "metagame/lootboxes/MetagameLootboxCache.h"
#include "metagame/lootboxes/MetagameLootboxRequestor.h"
#include "metagame/matchmaking/MetagameMatchmakingRequestor.h"
#include "metagame/paintjobs/MetagamePaintJobRequestor.h"
#include "metagame/paintjobs/MetagamePaintJobsCache.h"
#include "metagame/piggybank/MetagameIAPPiggyBankCache.h"
#include "metagame/piggybank/MetagameIAPPiggyBankRequestor.h"
#include "metagame/player/MetagamePlayerRequestor.h"
#include "metagame/purchases/Discounts.h"
#include "metagame/purchases/MetagamePurchaseRequestor.h"
#include "metagame/quests/MetagameQuestsCache.h"
#include "metagame/quests/MetagameQuestsRequestor.h"
#include "metagame/store/MetagameFreeItemRequestor.h"
#include "metagame/store/MetagameStoreCache.h"
#include "protocol/account_match/end_local_match.pb.h"
#include "protocol/account_match/match_found.pb.h"
#include "protocol/economy/league.pb.h"
#include "protocol/platform/analytics/currency_variation.pb.h"
#include "screens/common/ItemUtils.h"
#include "screens/match/MatchCredits.h"
#include "screens/match/MatchPoints.h"
#include "standins/billing/BuyingGame.h"

using namespace Stratolance;

namespace {

constexpr int64_t Hour = 3600;

/// Adds up the analytics events about money, over all runs of the game. Each event must lead from the last known
/// balance to its own.
class Ledger {
public:
    // Receives the analytics events of one run and passes the money on to the ledger. It is built
    // from the caches and settings of that game, so it must not outlive them; HangarGame's
    // destructor sees to that.
    class Run final : public Support::SentEvents {
    public:
        Run(Ledger& ledger, const BuyingGame& game) : ledger(ledger), facts(game.caches) {
            AnalyticsManager::Setup(facts, game.configs);
        }
        // Events of other types fail the cast and are dropped. Overriding this one overload would
        // hide the others of the base class, hence the using declaration below.
        void SendEvent(const google::protobuf::Message& message, bool) override {
            const auto* change = dynamic_cast<const catalog::currency::CurrencyVariation*>(&message);
            if (!change) return;
            const std::string reason(change->reason());
            // One event can carry several currencies at once, so each is looked at on its own and
            // none excludes the others.
            if (change->has_hard()) ledger.Add("hard", change->hard(), reason);
            if (change->has_soft()) ledger.Add("soft", change->soft(), reason);
            // The prefix must be the same as in the names of a Picture, or Check would compare
            // with a different entry.
            for (auto& other : change->additional_currency_variation()) {
                ledger.Add("currency " + std::string(other.key()), other.value(), reason);
            }
        }
        using SentEvents::SendEvent;

    private:
        Ledger& ledger;
        MetagameAnalyticsFacts facts;
    };

    /// Records the events of the game that is running.
    std::unique_ptr<Run> run;

    /// Compares the sums with the balances that the game shows.
    void Check(const Picture& shown, const std::string& when) {
        // The first call only adopts the balances. Later calls compare, then adopt the shown value
        // even after a mismatch, so one lost event is reported once: with 500 in the books and 520
        // on show, this check fails and the next starts from 520. A currency that turns up later
        // counts from 0 and needs events that explain it.
        for (auto& [name, balance] : shown) {
            if (name != "hard" && name != "soft" && !name.starts_with("currency ")) continue;
            if (isOpen) EXPECT_EQ(sums[name], balance) << name << " " << when;
            sums[name] = balance;
        }
        isOpen = true;
    }

    /// Call it for money that no event tells of.
    void AddUntold(const std::string& currency, int64_t amount) { sums[currency] += amount; }

private:
    // The last known balance plus the variation must give the new balance: after 100, an event
    // with -30 must say 70. The event's own balance is then kept, so one wrong event doesn't make
    // all later ones fail.
    void Add(const std::string& currency, const catalog::currency::CurrencyVariationDetails& change,
             const std::string& reason) {
        if (isOpen) EXPECT_EQ(sums[currency] + change.variation(), change.balance()) << currency << ": " << reason;
        sums[currency] = change.balance();
    }

    // The last known balance by currency, under the names that a Picture uses: hard, soft, or
    // "currency " and a key.
    std::map<std::string, int64_t> sums;
    /// False until the balances of the new account are known.
    bool isOpen = false;
};

/// A run of the game that stays in the hangar. It has no screens, but sends the requests that they would send.
class HangarGame : public BuyingGame {
public:
    // The callback captures the constructor's parameter, because the member of the same name is
    // not initialized until the base class is complete.
    HangarGame(const std::filesystem::path& data, const LocalServer& server, Ledger& ledger)
        : BuyingGame(data, server,
                     [&ledger](const BuyingGame& game) { ledger.run = std::make_unique<Ledger::Run>(ledger, game); }),
          ledger(ledger) {
        // The rewards of a finished league are already part of the balance after the login, but no
        // event tells of them. They must be added before the check below, which would otherwise
        // miss them.
        if (const protos::LeagueProgressResult* result = caches.player->LeagueResult()) {
            ledger.AddUntold("hard", result->rewards().hard());
            ledger.AddUntold("soft", result->rewards().soft());
        }
        ledger.Check(LookAt(caches), "after the login");
        ticks.Initialize();
        LookAround();
    }
    // Removes the recorder before the base class takes down the caches it was built from.
    // Whichever recorder the ledger holds is removed, so a new game must be created only after the
    // old one is gone.
    ~HangarGame() { ledger.run.reset(); }

    /// Requests what the game requests when the hangar is presented or an hour begins.
    void LookAround() {
        AskForAll(requestors, caches);
        Settle();
    }
    /// Waits for requests that are sent after a random delay, and for all answers.
    void Settle() {
        // The fixed time lets delayed requests be sent first. Only then does the marker request
        // join the queue, and its answer shows that those before it have been answered too.
        world.RunFor(12);
        bool isLast = false;
        // Waits in the queue behind all others.
        requestors.matchmaking->SampleRooms([&](const auto&) { isLast = true; });
        Support::RunUntil(world, [&] { return isLast; });
        world.RunFor(0.1);
    }
    // The clock jumps in one step, so 14 hours cost no more running time than 14 seconds. What
    // would have happened in between is not simulated.
    void Pass(int64_t seconds) {
        Support::MovedClock::seconds += seconds;
        Settle();
    }

    void Fly(bool wins);
    /// Leaves a match before its end.
    void GiveUp();
    void ClaimAll();
    void OpenBox();
    void Compete(int day);
    void Shop(int day);
    void ImproveJet();
    void Dress();
    void UseItems();

    // Errors of the requests, in the order they came. Live expects none each evening. The waits in
    // FindMatch and Fly also end as soon as there is an entry, so a refusal can't keep them
    // waiting for an answer that won't come.
    std::vector<std::string> refusals;

private:
    Ledger& ledger;

    // The handler keeps the bare pointer, so pass a string literal, which lives long enough for a
    // late answer. The inner parentheses make a std::string first; two character pointers could
    // not be added.
    OnFailure Refused(const char* what) {
        return [this, what](const MetagameError& error) { refusals.push_back(what + (": " + error.ToString())); };
    }
    // Subscribes before it sends the request, so that the push can't be missed. Returns nothing if
    // the request is refused, and the callers then skip their match.
    std::optional<protos::MatchInfo> FindMatch(const char* mode) {
        std::optional<protos::MatchInfo> found;
        const auto local = requestors.matchmaking->OnMatchLocal.Subscribe(
            [&](const protos::MatchLocalPush& push) { found = push.match_info(); });
        requestors.matchmaking->FindMatch("", mode, {}, {}, Refused("findMatch"));
        Support::RunUntil(world, [&] { return found || !refusals.empty(); });
        return found;
    }
    Engine::OrderedMap<std::string, int32_t> Fired() const {
        Engine::OrderedMap<std::string, int32_t> used;
        for (auto& id : caches.consumables->MissileLoadout()) {
            // Reports two shots of a missile only if at least two are owned: an amount of 5 gives
            // 2, an amount of 1 gives no entry. The result thus never uses more than the inventory
            // holds.
            if (caches.consumables->GetAmount(id) > 1) used[id] = 2;
        }
        return used;
    }
};

// Stands in for a whole match: it finds one, lets its time pass, reports a made-up result and
// credits the rewards as the screens after a match would. The player's own entry must be in the
// match, as it is used unchecked.
void HangarGame::Fly(bool wins) {
    const auto match = FindMatch("deathmatch");
    if (!match) return;
    const auto pilot = std::ranges::find(match->players(), caches.player->PlayerId(), &protos::MatchPlayer::id);
    if (pilot->consume_energy()) caches.energy->ConsumePvPEnergy();
    Pass(30);  // After this time, the player must be in the match, so the server charges the fuel.
    // Together with the 30 seconds above this makes 240, the duration that the result claims.
    Support::MovedClock::seconds += 210;

    Match::MatchResult result;
    result.gameMode = match->gamemode_key();
    result.map = match->environment_key();
    result.duration = 240;
    // The player is put into team 0, so team 1 wins when the match is to be lost.
    result.winners = {wins ? 0 : 1};
    result.teams.resize(2);
    Match::PlayerEndMatchResult& own = result.teams[0].players.emplace_back();
    own.playerId = caches.player->PlayerId();
    own.kills = 8;
    own.assists = own.totalEvades = own.evadesWithCountermeasure = 4;
    own.score = wins ? 650 : 300;
    own.validMatch = true;
    own.consumedEnergy = pilot->consume_energy();
    own.consumablesUsed = Fired();

    // Must be asked before the rewards are credited, because the match itself can fill the last
    // pass. There is room as long as one pass is below the points of its last milestone.
    const bool hasRoom = std::ranges::any_of(caches.battlePass->SortedBattlePasses(), [](auto* pass) {
        return pass->currentExperience < pass->milestones.back().points;
    });
    int64_t pointsForPasses = 0;
    bool credited = false;
    MatchCredits credits(caches, configs, collections);
    // Dog tags and pay are worked out from the result before it is sent, and the reply only
    // applies them. The reply handler refers to these locals, so the method must not return before
    // the answers are in.
    const int dogTags = configs.IAPPiggyBanks().PointsForScore(own.score);
    const Match::MatchPay pay = credits.PayOf(result);
    const auto credit = [&](const protos::EndLocalMatchResponse& reply) {
        credits.CreditRewards(reply.rewards().reward_list());
        credits.CreditResult(result, pay, dogTags);
        requestors.lootbox->GetLootboxes();
        requestors.consumable->GetConsumables();
        MatchPoints::Fetch(caches, requestors, [&](int64_t points) { pointsForPasses = points; }, [](int64_t) {});
        credited = true;
    };
    requestors.localMatch->EndLocalMatch(result.ToProto(), credit, Refused("endLocalMatch"));
    Support::RunUntil(world, [&] { return credited || !refusals.empty(); });
    caches.clanWars->Invalidate();
    caches.purchasableItems->Invalidate();
    // Also waits for the points that the reply handler has asked for; the expectation below would
    // otherwise still see 0.
    Settle();
    EXPECT_EQ(pointsForPasses > 0, hasRoom) << "a full pass gets no points";
}

// Sends no result at all. The minute that passes is longer than the 30 seconds after which the
// server charges the fuel, so the game has to charge it as well for both to agree.
void HangarGame::GiveUp() {
    const auto match = FindMatch("deathmatch");
    if (!match) return;
    caches.energy->ConsumePvPEnergy();
    Pass(60);
}

void HangarGame::ClaimAll() {
    const auto& freeItem = caches.store->FreeItem();
    if (freeItem && !freeItem->claimed) requestors.freeItem->Claim({}, Refused("free item"));
    // The ids are collected first, so that no claim is sent while the loop is still walking
    // through the cache that it may change.
    std::vector<std::string> ids;
    for (auto& quest : caches.quests->Quests()) {
        if (quest.IsComplete() && !quest.isClaimed) ids.push_back(quest.id);
    }
    for (auto& id : ids) requestors.quests->Claim(id, {}, Refused("quest"));
    Settle();
    // Asked only after the quest claims have been answered, as these can decide whether the chest
    // may be opened.
    if (caches.quests->CanOpenQuestChest()) requestors.quests->ClaimQuestChest({}, Refused("quest chest"));
    for (const char* track : {"monthly_pilot", "event_week", "premium_week"}) {
        if (caches.dailyLoginRewards->GetClaimableRewardDayFromTrack(track) < 0) continue;
        requestors.dailyLoginReward->CollectRewardFromTrack(track, {}, Refused("calendar"));
        Settle();
    }
    for (const MetagameBattlePass* pass : caches.battlePass->SortedBattlePasses()) {
        const auto milestones = pass->GetClaimableMilestones(false);
        if (milestones.empty()) continue;
        requestors.battlePass->ClaimBattlePassMultipleMilestones(pass->id, milestones, {}, Refused("battle pass"));
    }
    Settle();
    // The claims above may have marked the inbox as outdated. The letters are fetched again and
    // awaited before the loop below looks for rewards in them.
    if (caches.inbox->Dirty()) requestors.inbox->GetAll();
    Settle();
    ids.clear();
    for (auto& letter : caches.inbox->InboxMessages()) {
        if (letter.HasRewards() && !letter.IsClaimed()) ids.push_back(letter.inboxId);
    }
    for (auto& id : ids) requestors.inbox->Claim(id, {}, Refused("letter"));
    const MetagameStratoCupCache& cup = *caches.stratoCup;
    if (cup.State() == StratoCupState::Claim && cup.HasClaimableRewards() && !cup.ClaimedRewards())
        requestors.stratoCup->ClaimRewards({}, Refused("cup"));
    // Collects at most one contract per call and leaves the loop at once, so the map isn't walked
    // further after a claim.
    for (auto& [id, contract] : caches.militaryContracts->Contracts()) {
        if (contract.IsPurchased() && contract.CanCollect()) {
            requestors.militaryContracts->ClaimContract(id, {}, Refused("contract"));
            break;
        }
    }
    Settle();
}

// Takes one step per call: it starts to unlock the first box if none is under way, claims a box
// whose time is up, and does nothing while time remains. A box therefore needs two calls with
// enough time between them.
void HangarGame::OpenBox() {
    if (const MetagamePendingDelivery* delivery = caches.pendingDeliveries->GetLootboxPendingDelivery()) {
        if (delivery->TimeRemaining() <= Engine::TimeSpan()) {
            requestors.lootbox->ClaimLootboxReward(std::string(delivery->itemId), {}, Refused("box"));
        }
    } else if (!caches.lootboxes->Lootboxes().empty()) {
        requestors.lootbox->UnlockLootbox(std::string(caches.lootboxes->Lootboxes()[0].id), {}, Refused("unlock"));
    }
    Settle();
}

void HangarGame::Compete(int day) {
    if (!caches.player->HasClan() && day > 3) {
        // Filled by the answer while Settle waits. It stays empty if no clan is suggested, and
        // then nothing is joined.
        std::string clan;
        requestors.clan->GetClanSuggestions([&](const MetagameClanRequestor::Clans& clans) {
            if (!clans.empty()) clan = clans[0].id;
        });
        Settle();
        if (!clan.empty()) requestors.clan->JoinClan(clan, "", {}, Refused("clan"));
        Settle();
    }
    const MetagameClanWar* war = ShownWar(caches);
    // Claims only for a war that is over, has reached a reward level and has not been claimed yet.
    if (war && !war->claimed && war->endDate < Support::MovedClock::Now() && war->rewardLevel) {
        requestors.clanWars->ClaimRewards(war->warId, {}, Refused("war"));
        Settle();
    }
    const ArenaInfo* arena = caches.arena->ArenaInfo();
    if (arena && !arena->challengeLineup.empty() && arena->GetDailyMatchCountData().freeMatchCount > 0) {
        requestors.arena->SimulateMatch(std::string(arena->challengeLineup[0].id), {}, Refused("arena"));
        Settle();
    }
    if (!caches.stratoConquest->Towers().empty() && caches.stratoConquest->HasFreeRunAvailable()) {
        // A copy, because the three requests below need the name after answers that may change the
        // cache. The run is started, given one card and ended, and each step waits until the one
        // before has been answered.
        const std::string tower = caches.stratoConquest->Towers().begin()->first;
        requestors.stratoConquest->StartRun(tower, {}, Refused("conquest"));
        Settle();
        requestors.stratoConquest->WithdrawnCard(tower, {}, Refused("card"));
        Settle();
        requestors.stratoConquest->EndRun(tower, {}, Refused("end of conquest"));
        Settle();
    }
    if (const InnerEventInfo* event = caches.armsRace->GetActiveInnerEventInfo()) {
        const std::string race = caches.armsRace->CurrentOuterEventInfo()->outerEventUniqueId;
        const std::string id = event->innerEventUniqueId;
        // Copied like the two ids above, since a claim may change the event while the loop runs.
        const MilestoneStatus milestones = event->milestonesClaimStatus;
        for (auto& [score, claimed] : milestones) {
            if (!claimed) requestors.armsRace->ClaimMilestone(race, id, score, {}, Refused("race"));
        }
        Settle();
    }
}

// Spreads the purchases over the days so that they meet in varying combinations. The remainders
// set the rhythm: day % 28 == 5 holds on days 5, 33 and 61, day % 9 == 6 on days 6, 15 and 24.
// Short runs therefore reach only some of them.
void HangarGame::Shop(int day) {
    const auto buy = [&](const char* product) {
        const StorePurchase bought = Buy(product);
        if (bought.error) refusals.push_back(product + (": " + bought.error->ToString()));
        Support::Await(world, requestors.store->GetStoreContent(true));  // as the shop does after each purchase
        Settle();
    };
    if (day == 2) buy("divaduz.weekly");
    if (day % 28 == 5) buy("battlepass.premium");
    if (day % 28 == 5) requestors.battlePass->RefreshBattlePasses(true);
    if (day % 9 == 6) buy("offer.supply");
    if (day == 12) buy("premium_week");
    if (day == 12) requestors.dailyLoginReward->GetActiveTracks();
    if (day == 7 && !caches.aircrafts->IsOwned("titan")) buy("offer.titan");
    if (day % 20 == 15) buy("hard.pack.3");
    const MetagamePlayerCache& player = *caches.player;
    if (const AdsLimit video = configs.AdsData().GetAdsLimitByPlacement("HardCurrency"); video.enabled) {
        // No event tells of the diamonds for a video, so the ledger learns of them here, before
        // the request can change the balance.
        ledger.AddUntold("hard", video.rewardCount);
        requestors.player->IncreaseHardCurrencyWithAds(video.rewardCount, "HardCurrency", {}, Refused("video"));
        Settle();
    }
    if (day % 4 == 1 && player.HardCurrency() > 500) {
        requestors.purchase->PurchaseLootbox("Gold", {}, Refused("box for diamonds"));
        Settle();
    }
    if (day % 7 == 3 && !caches.energy->IsFull()) {
        requestors.energy->BuyRefill({}, Refused("fuel"));
        Settle();
    }
    // Buys the first aircraft that is unlocked, affordable and not owned yet, up to one tier above
    // the player's. The purchase must be answered before the aircraft can be selected, and the
    // break keeps it to one a day.
    for (const Aircraft* jet : configs.Aircrafts().GetAllAircraftsUntilTier(player.Tier() + 1)) {
        if (caches.aircrafts->IsOwned(jet->id) || !player.CanPurchase(jet->purchaseInfo)) continue;
        if (jet->IsLocked(configs.Ranks(), *caches.playerState)) continue;
        requestors.purchase->PurchaseAircraft(*jet, {}, Refused("aircraft"));
        Settle();
        requestors.aircraft->SelectAircraft(jet->id, {}, Refused("choice"));
        break;
    }
    std::string contract;
    // The loop has no break, so the last affordable contract wins. It is bought after the loop,
    // when nothing walks through the map any more.
    for (auto& [id, one] : caches.militaryContracts->Contracts()) {
        if (one.IsPurchased() || !one.nextLevel || !caches.militaryContracts->CanUpgrade(one)) continue;
        if (one.nextLevel->price.Value(player.Tier()) <= player.SoftCurrency()) contract = id;
    }
    if (!contract.empty()) requestors.militaryContracts->PurchaseContract(contract, {}, Refused("new contract"));
    Settle();
}

// Works on one part at a time: while a part for the selected aircraft is on its way, the method
// returns without buying another, and it claims the part once its time is up.
void HangarGame::ImproveJet() {
    const MetagameAircraft* jet = caches.aircrafts->SelectedAircraft();
    const Aircraft* model = configs.Aircrafts().GetAircraftById(jet->aircraftId);
    if (const auto* delivery = caches.pendingDeliveries->GetAircraftPendingDelivery(jet->aircraftId)) {
        if (delivery->TimeRemaining() > Engine::TimeSpan()) return;
        requestors.delivery->ClaimAircraftUpgrade(std::string(delivery->itemId), {}, Refused("part"));
        return Settle();
    }
    for (auto& [part, level] : jet->upgrades) {
        const auto* next = model->GetUpgrade(part, level + 1);
        if (!next || !caches.player->CanPurchase(next->purchaseInfo)) continue;
        const std::string id = AircraftPartUpgrade::BuildUpgradeConfigName(jet->aircraftId, part, level + 1);
        const PurchaseInfo price = ApplyDiscounts(configs, *caches.player, next->purchaseInfo);
        // Copies, because the update below can change the very map that the part's name refers to.
        // The break after it is needed for the same reason.
        const std::string improved = jet->aircraftId, improvedPart = part;
        const int newLevel = level + 1;
        requestors.purchase->PurchaseAircraftUpgrade(id, {}, Refused("upgrade"));
        // The game applies its purchase without waiting for the answer. In the new economy the
        // part is improved at once; otherwise a delivery begins, which a later call claims.
        if (configs.IsNewEconomyOn()) {
            caches.aircrafts->UpdateAircraftUpgradePart(improved, improvedPart, newLevel);
        } else {
            caches.pendingDeliveries->CreateDelivery(id, ItemType::AircraftUpgrade, price.deliverTime);
        }
        break;
    }
    Settle();
}

void HangarGame::Dress() {
    const std::string jet = caches.aircrafts->SelectedAircraftId();
    // A decal that lies in the inventory is worn without buying it again. A new one must have
    // arrived before it can be selected.
    if (caches.decals->AircraftHaveEmptyDecalSlot(jet) && !caches.decals->HasDecal("bullseye")) {
        if (caches.consumables->GetAmount("bullseye") == 0) {
            requestors.purchase->PurchaseDecal("bullseye", {}, Refused("decal"));
            Settle();
        }
        requestors.decal->SelectDecal("bullseye", {}, Refused("wearing a decal"));
        Settle();
    }
    // Buys at most one paint job per call: the first one that is for sale, affordable and not yet
    // owned for this aircraft.
    for (const std::string& id : configs.PaintJobs().PatternIds()) {
        const PatternConfig* pattern = configs.PaintJobs().GetPatternById(id);
        if (pattern->availableOnlyInBattlePass || pattern->IsLiveOps()) continue;
        if (caches.paintJobs->HasPaintJobByIdAndAircraftId(id, jet)) continue;
        if (!caches.player->CanPurchase(pattern->purchaseInfo)) continue;
        requestors.purchase->PurchasePaintJob(id, {}, Refused("paint job"));
        break;
    }
    Settle();
}

void HangarGame::UseItems() {
    // Using an item changes the inventory, so the ids are gathered first. Whether an item can be
    // activated is asked only when its turn comes, after the effects of the earlier ones have
    // arrived.
    std::vector<std::string> items;
    for (auto& [id, amount] : caches.consumables->Inventory()) {
        if (amount > 0 && configs.MetaItems().GetById(id)) items.push_back(id);
    }
    for (auto& id : items) {
        const MetaItemConfig* item = configs.MetaItems().GetById(id);
        if (!item->CanBeActivated(*caches.playerState)) continue;
        requestors.metaItems->ActivateItem(id, "Inventory", ItemUtils::BuildMetadataArgs(*item, caches), {},
                                           Refused("item"));
        Settle();
    }
}

/// Plays several days. Each run of the game starts in the evening, stays open overnight and ends the next evening. On
/// the first night, the seasons of the battle pass and the arena end; on the fifth, a week of the leagues.
void Live(const std::string& economy) {
    constexpr int64_t Season = 28 * 24 * Hour;
    // Moves the clock to five minutes after the start of the season's last day. Three days into a
    // season, for instance, the offset is 28 - 3 - 1 = 24 days and 5 minutes, which leads to day
    // 27 at 00:05 UTC. The offset must be 0 before this line.
    Support::MovedClock::seconds = Season - Support::MovedClock::Now().ToUnixSeconds() % Season - 24 * Hour + 300;
    TemporaryFolder folder;
    // The server reads the same moved clock as the game, so both see a day end at the same moment.
    LocalServer server({.content = "content", .profile = economy, .clock = &Support::MovedClock::Now});
    const char* wished = std::getenv("DAYS");
    // Text that is not a number gives 0 days, and then the loop plays nothing.
    const int days = wished ? std::atoi(wished) : 5;
    Ledger ledger;
    auto game = std::make_unique<HangarGame>(folder.path, server, ledger);
    for (int day = 1; day <= days; ++day) {
        SCOPED_TRACE("day " + std::to_string(day));
        game->Pass(14 * Hour);
        game->LookAround();
        game->ClaimAll();
        game->Compete(day);
        // One or two of the four matches are lost, and which ones shifts daily: on day 1 only the
        // third, as (1 + 2) % 3 is 0.
        for (int i = 0; i < 4; ++i) game->Fly((day + i) % 3 != 0);
        if (day % 5 == 0) game->GiveUp();
        game->OpenBox();
        game->Shop(day);
        game->ImproveJet();
        if (day % 3 == 0) game->Dress();
        if (day % 2 == 0) game->UseItems();
        game->Pass(5 * Hour);
        // Five hours after the first call, this one can claim the box whose unlocking began then.
        game->OpenBox();
        game->ClaimAll();
        game->LookAround();
        EXPECT_THAT(game->refusals, testing::IsEmpty());
        const Picture shown = LookAt(game->caches);
        ledger.Check(shown, "in the evening");
        // The old game must be gone before the new one is made. A plain assignment would create
        // the new one first, and the old destructor would then remove the new recorder.
        game.reset();
        game = std::make_unique<HangarGame>(folder.path, server, ledger);
        EXPECT_EQ(Differences(shown, LookAt(game->caches)), "");
        // Unix time divides evenly into days, so the remainder is the time since midnight UTC: at
        // 19:20 there are 4 hours 40 minutes left.
        const int64_t untilMidnight = 24 * Hour - Support::MovedClock::Now().ToUnixSeconds() % (24 * Hour);
        // On these days the game is closed over midnight and starts again five minutes later, so
        // the login has to bring the news. On the others it stays open and must notice the change
        // by itself.
        if (day % 5 == 0) {  // the player learns the next day what has ended
            game.reset();
            Support::MovedClock::seconds += untilMidnight + 300;
            game = std::make_unique<HangarGame>(folder.path, server, ledger);
            continue;
        }
        // The last match ends after midnight, when days, weeks and seasons end as well.
        game->Pass(untilMidnight - 120);
        game->Fly(true);
    }
    // The offset is static and outlives the test, so the next one must find it at 0 again.
    Support::MovedClock::seconds = 0;
}

}  // namespace

// Each evening, the open game must show the same values as a new start. Set DAYS=70 in the environment to play ten
// weeks, which takes two minutes.

TEST(LivedWeeks, InTheUsualEconomy) {
    Live("");
}
TEST(LivedWeeks, InTheNewEconomy) {
    Live("new-economy");
}

/// The game ends after the payment, before the server has delivered the product.
TEST(LivedWeeks, APurchaseThatArrivesWithTheNextStartIsShownWhole) {
    const LocalServer server({.content = "content"});
    for (const char* product : {"hard.pack.1", "soft.pack.1", "divaduz.weekly", "battlepass.premium", "piggybank.1",
                                "offer.starter", "offer.titan", "offer.supply", "premium_week"}) {
        SCOPED_TRACE(product);
        // Each product gets a folder and a ledger of its own, so no balance is carried over from
        // the product before. The server is shared.
        const TemporaryFolder folder;
        Ledger ledger;
        {
            HangarGame game(folder.path, server, ledger);
            bool isClaimed = false;
            // The flag is never reset, so the hook returns false for the claim of the order and
            // for each request after it.
            game.client.spoil = [&](const Quenza::QuenzaRequest& request) {
                isClaimed |= request.route == "metagame.storeHandler.claimProductOrder";
                return !isClaimed;
            };
            const auto purchase = game.StartBuying(product);
            // Also ends when the purchase finishes without reaching the claim, which would
            // otherwise leave the loop waiting. The game is then destroyed at the end of the
            // block, before the next one opens the same folder.
            Support::RunUntil(game.world, [&] { return isClaimed || purchase.Done(); });
        }
        std::vector<Picture> shown;
        // The first start must receive the missing product and the second must show the same
        // without any help from the first. The ledger checks both, so the late delivery must also
        // be explained by its events.
        for (int start = 0; start < 2; ++start) {
            HangarGame game(folder.path, server, ledger);
            game.requestors.iapPiggyBank->Get();
            game.Settle();
            shown.push_back(LookAt(game.caches));
            ledger.Check(shown.back(), "after the delivery");
        }
        EXPECT_EQ(Differences(shown[0], shown[1]), "");
    }
}
