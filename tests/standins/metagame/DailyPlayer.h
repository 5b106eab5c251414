/*
 * A simulated client sends requests to the metagame by route and keeps its own copy of the account
 * in player. The requests don't update that copy, so decisions rest on the last LogIn, which
 * replaces it. PlayDay sets the order: log in, claim, fly and open boxes, claim again, count the
 * quests, log in, and then spend. A match doesn't arrive as an answer but through the push handler
 * that the constructor installs. Matches, deliveries and the end of a day move the caller's clock.
 * A refused request doesn't stop the day, but is noted in refusals.
 */
#pragma once

#include <functional>
#include <map>
#include <set>

#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftData.h"
#include "data/economy/PurchasableData.h"
#include "data/progress/RankData.h"
#include "engine/base/Uuid.h"
#include "engine/world/World.h"
#include "protocol/account_match/authenticate.pb.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/account_match/end_local_match.pb.h"
#include "protocol/account_match/find_match.pb.h"
#include "protocol/account_match/match_found.pb.h"
#include "protocol/economy/battle_pass.pb.h"
#include "protocol/economy/claim_aircraft_upgrade.pb.h"
#include "protocol/economy/claim_lootbox_rewards.pb.h"
#include "protocol/economy/inbox.pb.h"
#include "protocol/economy/military_contracts.pb.h"
#include "protocol/economy/purchase_aircraft.pb.h"
#include "protocol/economy/purchase_aircraft_upgrade.pb.h"
#include "protocol/economy/purchase_lootbox.pb.h"
#include "protocol/economy/purchase_paint_job.pb.h"
#include "protocol/economy/quest.pb.h"
#include "protocol/economy/select_aircraft.pb.h"
#include "protocol/economy/start_lootbox_delivery.pb.h"
#include "protocol/platform/login/HookContainer.h"
#include "protocol/platform/login/authenticate_args.pb.h"
#include "protocol/platform/login/authenticate_response.pb.h"
#include "protocol/platform/login/create_account_args.pb.h"
#include "protocol/platform/login/create_account_response.pb.h"
#include "protocol/social/arena.pb.h"
#include "protocol/social/arena_match.pb.h"
#include "protocol/social/leaderboard.pb.h"
#include "standins/metagame/Metagame.h"

namespace Stratolance::Local {

/// Simulates a player who plays every day, claims all rewards and buys what they can for coins, but never spends real
/// money. They fly their strongest aircraft, and save coins for the first one of each tier. They leave cup rewards
/// unclaimed, because those of the best players would distort the result. Playing advances the clock.
class DailyPlayer {
public:
    // In seconds, like the clock and the durations that are added to it.
    static constexpr int64_t Day = 24 * 3600;

    /// Something that the player can buy for coins.
    struct Aim {
        // The ID of an aircraft, the ID of an upgrade such as model:part:3, or "contract " and the
        // ID of the contract.
        std::string name;
        int64_t price = 0;
        // Holds the address of the player that made the Aim, so it must not be called after that
        // player is gone. The caller has to log in afterwards to see the effect.
        std::function<void()> buy;
        int tier = 0;  // 0 if it isn't an aircraft
    };
    // Sums over all the days that were counted, so done divided by offered is the share of quests
    // that the player finished.
    struct Quests {
        int offered = 0, done = 0;
    };

    // Creates an account and logs in to it, so that player is filled before the first PlayDay.
    // Both references are kept, so their targets must outlive this object.
    DailyPlayer(Metagame& metagame, int64_t& now) : metagame(metagame), now(now) {
        // The handler holds this, so the player must stay at its address for as long as pushes can
        // arrive. A copy of the player wouldn't receive them.
        metagame.push = [this](const std::string&, const std::string& route, const Protocol::Message& message) {
            // The route tells the type of the message, so the cast is valid only behind this
            // check. Pushes on other routes are ignored.
            if (route.ends_with("matchLocal")) match = static_cast<const protos::MatchLocalPush&>(message).match_info();
        };
        token = Ask<protos::login::CreateAccountResponse>("authenticationHandler.createAccount",
                                                          protos::login::CreateAccountArgs())
                    .security_token();
        LogIn();
    }

    // Leaves the clock at 18:00 of the next day. With now = 100000, tomorrow is (1 + 1) * 86400 =
    // 172800, and the next day starts at 172800 + 64800 = 237600.
    void PlayDay(int matches = 8) {
        // Computed before the matches, because they and the deliveries move the clock, perhaps
        // past midnight. Computed at the end, it could then skip a day.
        const int64_t tomorrow = (now / Day + 1) * Day;
        LogIn();
        ClaimAll();
        FlyStrongestAircraft();
        for (int i = 0; i < matches; ++i) {
            Fly();
            OpenBoxes();
        }
        // Collects what the matches have earned. This has to come before CountQuests, which looks
        // at what is claimed.
        ClaimAll();
        CountQuests();
        // ClaimAll doesn't log in again, so without this the purchases would go by the balances
        // from before the last claims.
        LogIn();
        BuyForShards();
        BuyForDiamonds();
        Buy();
        now = tomorrow + 18 * 3600;
    }

    /// Uses up the day's free battles in the arena. The player always challenges the best opponent, with their five
    /// strongest aircraft. Returns true for each victory.
    std::vector<bool> FightInArena() {
        const Account account(metagame.Content(), Record());
        // A multimap, because two aircraft can have the same power, and a map would drop one of
        // them.
        std::multimap<int64_t, std::string> byPower;
        for (const std::string& id : account.OwnedAircrafts()) {
            byPower.emplace(account.AttributesOf(id).GetAircraftPower(), id);
        }
        auto arena = Ask<protos::GetArenaAnswer>("arenaHandler.getArena", protos::Response());
        // Walks from the greatest power down, so the first slot gets the strongest aircraft. With
        // fewer aircraft than slots, the remaining slots stay as they are.
        auto strongest = byPower.rbegin();
        for (auto& slot : arena.squad().slots()) {
            if (strongest == byPower.rend()) break;
            protos::UpdateAircraftOnSquadRequest choice;
            choice.set_slot_name(std::string(slot.slot_name()));
            choice.set_aircraft_id((strongest++)->second);
            Do("arenaHandler.addAircraftToSquad", choice);
        }
        std::vector<bool> victories;
        protos::SimulateArenaMatchRequest challenge;
        // Entry 0 is taken as the best opponent, so the lineup needs at least one entry.
        challenge.set_defender_player_id(std::string(arena.challenge_lineup(0).player_id()));
        // The number is read once, before the first battle. Each battle's answer brings a new
        // lineup, which gives the next opponent.
        for (int left = arena.daily_match_count_data().free_match_count(); left > 0; --left) {
            const auto battle = Ask<protos::ArenaMatchResponse>("arenaHandler.simulateMatch", challenge);
            victories.push_back(battle.winner().player_id() == playerId);
            challenge.set_defender_player_id(std::string(battle.challenge_lineup(0).player_id()));
        }
        return victories;
    }
    /// Returns the player's place and the power of the squads, such as "place 3, squads: 9120 9800 8700 (8411) 8000".
    std::string DescribeArena() {
        const auto arena = Ask<protos::GetArenaAnswer>("arenaHandler.getArena", protos::Response());
        std::string text;
        for (auto& one : arena.arena_ranking_players()) {
            // The squads ahead of the player are already in the text when the player's entry comes
            // up, so the place is put in front: " 9120 9800" becomes "place 3, squads: 9120 9800",
            // and then " (8411)" follows. The player's squad is added at any place, others only up
            // to place 10. If the player isn't in the ranking, the text has no place.
            const bool isOwn = one.player_id() == playerId;
            if (isOwn) text = "place " + std::to_string(one.position()) + ", squads:" + text;
            if (isOwn || one.position() <= 10)
                text +=
                    isOwn ? " (" + std::to_string(one.squad_power()) + ")" : " " + std::to_string(one.squad_power());
        }
        return text;
    }

    /// Returns everything that the player could buy for coins, the most expensive last. Leaves out what is still
    /// locked.
    std::vector<Aim> Aims() {
        std::vector<Aim> aims;
        const RemoteConfigCollection& configs = metagame.Content().configs;
        const Account account(metagame.Content(), Record());
        for (const Aircraft* model : configs.Aircrafts().GetAllAircraftsUntilTier(99)) {
            if (!account.IsOwned(model->id)) {
                // An aircraft with a generic currency cost is left to BuyForShards, even if it has
                // a price in coins, too.
                const bool forCoins = model->purchaseInfo.soft > 0 && !model->purchaseInfo.HasGenericCurrencyCost();
                if (forCoins && !model->IsLocked(configs.Ranks(), account)) {
                    // The function runs after this loop, so it gets its own copy of the ID. The
                    // tier lets Buy save for a better aircraft.
                    aims.push_back({model->id, model->purchaseInfo.soft, [this, id = model->id] { BuyAircraft(id); },
                                    model->tier});
                }
                continue;
            }
            AddUpgrades(*model, aims);
        }
        const auto contracts =
            Ask<protos::MilitaryContractsSummaryResponse>("militaryContractsHandler.getSummary", protos::Response());
        for (auto& contract : contracts.contracts()) {
            const protos::ContractDetails& details = contract.value();
            const int64_t price = details.next_contract_level_config().price().soft();
            // Protobuf also returns 0 if there is no configuration for a next level, so such a
            // contract is left out. A player with exactly the XP to unlock it gets the offer.
            if (price == 0 || details.xp_to_unlock() > player.player_xp()) continue;
            const char* method = details.has_contract_status() ? "upgrade" : "purchase";
            protos::MilitaryContractsPurchaseArgs args;
            args.set_contract_id(std::string(contract.key()));
            aims.push_back({"contract " + args.contract_id(), price,
                            [this, args, method] { Do(std::string("militaryContractsHandler.") + method, args); }});
        }
        // Describe and Buy rely on this order: the first aim that meets a condition is also the
        // cheapest one.
        std::ranges::sort(aims, {}, &Aim::price);
        return aims;
    }

    /// Returns everything that the player must never lose.
    std::set<std::string> Possessions() {
        // Lists each level up to the present one, so that an upgrade adds entries and removes
        // none, and an earlier set stays a subset of a later one. A part at level 3 gives entries
        // ending in :1, :2 and :3.
        std::set<std::string> all;
        for (auto& aircraft : player.aircrafts()) {
            for (auto& part : aircraft.upgrades()) {
                for (int level = 1; level <= part.value(); ++level) {
                    all.insert(std::string(aircraft.aircraft_id()) + ":" + std::string(part.key()) + ":" +
                               std::to_string(level));
                }
            }
        }
        for (auto& paintJob : player.paint_jobs())
            all.insert(std::string(paintJob.id()) + " on " + paintJob.aircraft_id());
        // The contracts come from the server at this moment, whereas the aircraft and paint jobs
        // are those of the last LogIn.
        const auto contracts =
            Ask<protos::MilitaryContractsSummaryResponse>("militaryContractsHandler.getSummary", protos::Response());
        for (auto& contract : contracts.contracts()) {
            if (!contract.value().has_contract_status()) continue;
            // Begins at 0, because a contract at level 0 already belongs to the player.
            for (int level = 0; level <= contract.value().contract_status().level(); ++level) {
                all.insert("contract " + std::string(contract.key()) + ":" + std::to_string(level));
            }
        }
        return all;
    }

    /// Returns a summary, such as "3 aircraft with 24 better parts, 1200 coins; can buy: …; wants: …".
    std::string Describe() {
        const int64_t place =
            Ask<protos::PlayerLeaderboard>("leaderboardHandler.getGlobalPlayerLeaderboard", protos::Response())
                .player()
                .position();
        int parts = 0;
        for (auto& aircraft : player.aircrafts()) {
            // Level 1 doesn't count as better, so parts at levels 1, 3 and 2 add 0 + 2 + 1 = 3.
            for (auto& part : aircraft.upgrades()) parts += part.value() - 1;
        }
        std::string text = std::to_string(player.aircrafts_size()) + " aircraft with " + std::to_string(parts) +
                           " better parts, " + std::to_string(player.paint_jobs_size()) + " paint jobs, " +
                           std::to_string(player.player_xp()) + " XP, " +
                           std::to_string(player.player_soft_currency()) + " coins, " +
                           std::to_string(player.player_hard_currency()) + " diamonds, " + std::to_string(boxesBought) +
                           " boxes bought, place " + std::to_string(place) + " of the world; can buy:";
        const auto aims = Aims();
        std::string wants;
        for (auto& aim : aims) {
            // Each aim is compared with the whole balance, so the coins may not suffice for all of
            // the listed ones together. Since the list is sorted, the first one that is too
            // expensive is the cheapest wish, and later ones are left out.
            if (aim.price <= player.player_soft_currency()) {
                text += " " + aim.name;
            } else if (wants.empty()) {
                wants = aim.name + " for " + std::to_string(aim.price);
            }
        }
        const Account account(metagame.Content(), Record());
        for (const Aircraft* model : metagame.Content().configs.Aircrafts().GetAllAircrafts()) {
            // Despite its name, this returns the cost itself, or null if there is none.
            const auto* price = model->purchaseInfo.HasGenericCurrencyCost();
            if (!price || account.IsOwned(model->id)) continue;
            wants += (wants.empty() ? "" : ", ") + model->id + " with " +
                     std::to_string(account.Balance(price->currencyId)) + " of " + std::to_string(price->cost) +
                     " shards";
        }
        return text + "; wants: " + (wants.empty() ? "nothing" : wants);
    }

    // Replaces all of player, so no reference or iterator into it may be used across this call.
    // The account is packed as a message of its own inside the login answer, hence two types with
    // the name AuthenticateResponse.
    void LogIn() {
        protos::login::AuthenticateArgs args;
        args.set_id(playerId);
        args.set_security_token(token);
        const auto reply = Ask<protos::login::AuthenticateResponse>("authenticationHandler.authenticate", args);
        player = Protocol::Unmarshal<protos::AuthenticateResponse>(reply.additional_payload()).value();
    }

    /// Plays a match and returns its result. By default, the player wins every other match.
    std::function<protos::EndMatchArgs(const protos::MatchInfo& match)> play = [this](auto&) { return Invent(); };
    // Fly takes them in turn, so the list must not be empty. With two modes, battles 0, 2 and 4
    // use the first.
    std::vector<std::string> modes{"deathmatch"};
    int battles = 0;
    std::map<std::string, Quests> quests;  // by difficulty

    protos::AuthenticateResponse player;
    std::string playerId;
    /// Requests that the server refused although it had offered them. Should stay empty.
    std::vector<std::string> refusals;
    int boxesBought = 0;

private:
    // Sends a request as this player and decodes the answer. After an error it returns an empty
    // Reply, so that loops over its entries find nothing to do.
    template <class Reply, class Args>
    Reply Ask(const std::string& route, const Args& args) {
        const auto reply = metagame.Answer(playerId, {"metagame." + route, Protocol::Encode(args), false, {}});
        if (reply.error) refusals.push_back(route + ": " + reply.error->msg);
        return reply.error ? Reply() : Protocol::Decode<Reply>(reply.body).value();
    }
    // For requests whose answer isn't needed. Their effect shows in player after the next LogIn.
    template <class Args>
    void Do(const std::string& route, const Args& args) {
        const auto reply = metagame.Answer(playerId, {"metagame." + route, Protocol::Encode(args), false, {}});
        if (reply.error) refusals.push_back(route + ": " + reply.error->msg);
    }
    // Wraps a copy of player in the record that Account takes, so that Account can tell what is
    // owned, locked or affordable. Later changes to player don't reach that copy.
    localserver::AccountRecord Record() const {
        localserver::AccountRecord record;
        *record.mutable_player() = player;
        return record;
    }

    // The match must have been pushed by the time findMatch returns, because play gets it right
    // afterwards.
    void Fly() {
        protos::FindMatchArgs search;
        search.set_game_mode(modes[size_t(battles) % modes.size()]);
        search.add_missiles("missile_default");
        AddBestItem("missile_strong_", *search.mutable_missiles());
        AddBestItem("missile_fast_", *search.mutable_missiles());
        AddBestItem("flare_", *search.mutable_countermeasures());
        Do("matchmakingHandler.findMatch", search);
        protos::EndLocalMatchArgs args;
        *args.mutable_result() = play(match);
        // An invented result has no duration and counts as 300 seconds, while a match of 420
        // seconds counts in full. The clock moves first, so that the result is sent at the time
        // when the match ends.
        now += std::max(args.result().duration(), 300);
        Do("localMatchHandler.endLocalMatch", args);
        // Comes last, because the mode and the invented result of a match go by the same number.
        ++battles;
    }
    protos::EndMatchArgs Invent() const {
        // Battle 0 is won, battle 1 is lost, and so on. With two modes, the first is therefore won
        // each time and the second lost.
        const bool wins = battles % 2 == 0;
        protos::EndMatchArgs report;
        report.set_game_mode(match.gamemode_key());
        report.set_map(match.environment_key());
        // The index of a team: 0 is the player's, and 1 is the empty one that is added below.
        report.add_winners(wins ? 0 : 1);
        // The reference survives the second add_teams, because a repeated field of messages holds
        // pointers, and growing doesn't move the messages.
        protos::PlayerEndMatchResult& own = *report.add_teams()->add_players();
        report.add_teams();
        own.set_player_id(playerId);
        own.set_kills(wins ? 6 : 4);
        own.set_assists(3);
        own.set_total_evades(5);
        own.set_evades_with_countermeasure(2);
        own.set_score(wins ? 700 : 450);
        return report;
    }
    /// Adds the item of the highest tier that the player owns.
    void AddBestItem(const std::string& kind, google::protobuf::RepeatedPtrField<std::string>& slots) const {
        // The IDs are compared as text, so the tiers at their ends need the same number of digits:
        // 3 is above 2, but 10 would be below both. If no such item is left, the slots stay
        // unchanged.
        std::string best;
        for (auto& item : player.consumables()) {
            const std::string id(item.item_id());
            if (id.starts_with(kind) && item.amount() > 0) best = std::max(best, id);
        }
        if (!best.empty()) *slots.Add() = best;
    }
    // Needs at least one aircraft, because the result of the search is used without a check. Of
    // equally strong ones, the first is taken.
    std::string StrongestAircraft() const {
        const Account account(metagame.Content(), Record());
        const auto power = [&](const protos::Aircraft& one) {
            return account.AttributesOf(one.aircraft_id()).GetAircraftPower();
        };
        return std::string(std::ranges::max_element(player.aircrafts(), {}, power)->aircraft_id());
    }
    // PlayDay calls this before the matches, so an aircraft bought at the end of a day is flown on
    // the next day at the earliest.
    void FlyStrongestAircraft() {
        protos::SelectAircraftArgs args;
        args.set_aircraft_id(StrongestAircraft());
        Do("aircraftHandler.selectAircraft", args);
    }

    // Offers the next level of each part if it exists and costs coins. A part at level 2 gives an
    // ID ending in :3, in the same form as in Possessions.
    void AddUpgrades(const Aircraft& model, std::vector<Aim>& aims) {
        for (auto& aircraft : player.aircrafts()) {
            if (aircraft.aircraft_id() != model.id) continue;
            for (auto& part : aircraft.upgrades()) {
                const auto* next = model.GetUpgrade(std::string(part.key()), part.value() + 1);
                if (!next || next->purchaseInfo.soft <= 0) continue;
                const std::string id =
                    model.id + ":" + std::string(part.key()) + ":" + std::to_string(part.value() + 1);
                aims.push_back({id, next->purchaseInfo.soft, [this, id] { BuyUpgrade(id); }});
            }
        }
    }
    // The request names no currency, so the same one serves coins, shards and diamonds. The
    // callers have to log in afterwards.
    void BuyAircraft(const std::string& id) {
        protos::PurchaseAircraftArgs args;
        args.set_aircraft_id(id);
        Do("purchaseHandler.purchaseAircraft", args);
    }
    /// Buys an upgrade and advances the clock until it has arrived.
    void BuyUpgrade(const std::string& id) {
        protos::PurchaseAircraftUpgradeArgs args;
        args.set_upgrade_id(id);
        Do("purchaseHandler.purchaseAircraftUpgrade", args);
        LogIn();
        const auto& deliveries = player.pending_deliveries();
        const auto delivery = std::ranges::find(deliveries, id, &protos::PendingDelivery::item_id);
        // A refused purchase leads to no delivery, so there is nothing to wait for.
        if (delivery == deliveries.end()) return;
        // Waits the whole delivery time, so that the claim below is due. The iterator points into
        // player, so it must be read before the next LogIn.
        now += delivery->deliver_time();
        protos::ClaimAircraftUpgradeArgs claim;
        claim.set_upgrade_id(id);
        Do("deliveryHandler.claimAircraftUpgrade", claim);
    }
    // Unlike Aims, this also leaves out hidden aircraft. One login at the end is enough, and none
    // is needed if nothing was bought.
    void BuyForShards() {
        const RemoteConfigCollection& configs = metagame.Content().configs;
        const Account account(metagame.Content(), Record());
        bool bought = false;
        for (const Aircraft* model : configs.Aircrafts().GetAllAircrafts()) {
            const auto* price = model->purchaseInfo.HasGenericCurrencyCost();
            if (!price || account.IsOwned(model->id) || account.Balance(price->currencyId) < price->cost) continue;
            if (model->IsHidden(account) || model->IsLocked(configs.Ranks(), account)) continue;
            BuyAircraft(model->id);
            bought = true;
        }
        if (bought) LogIn();
    }
    // Buys at most one aircraft a day, namely the first in the list that the diamonds suffice for.
    // Only if there is none does it consider a box.
    void BuyForDiamonds() {
        const RemoteConfigCollection& configs = metagame.Content().configs;
        const Account account(metagame.Content(), Record());
        for (const Aircraft* model : configs.Aircrafts().GetAllAircraftsUntilTier(99)) {
            // Aircraft for shards get the price 0, so that the next line skips them.
            const int64_t price = model->purchaseInfo.HasGenericCurrencyCost() ? 0 : model->purchaseInfo.hard;
            if (price == 0 || price > player.player_hard_currency() || account.IsOwned(model->id)) continue;
            if (model->IsLocked(configs.Ranks(), account)) continue;
            BuyAircraft(model->id);
            return LogIn();
        }
        BuyBoxOfShards();
    }
    /// Buys the most expensive lootbox, which contains shards for all aircraft.
    void BuyBoxOfShards() {
        const RemoteConfigCollection& configs = metagame.Content().configs;
        const Account account(metagame.Content(), Record());
        // Once the player owns each aircraft that costs shards, the boxes are no longer bought.
        const bool lacksShards = std::ranges::any_of(configs.Aircrafts().GetAllAircrafts(), [&](auto* model) {
            return model->purchaseInfo.HasGenericCurrencyCost() && !account.IsOwned(model->id);
        });
        const int64_t price = configs.Purchasables().GetProductById("lootbox.diamond")->price.Value(account.Tier());
        if (!lacksShards || price > player.player_hard_currency()) return;
        protos::PurchaseLootboxArgs args;
        args.set_quality_id("Diamond");
        Do("purchaseHandler.purchaseLootbox", args);
        ++boxesBought;
        LogIn();
    }
    // Makes the list anew for each purchase, because the one before changes the balance and the
    // next levels, and perhaps what is locked.
    void Buy() {
        constexpr int MostADay = 5;
        for (int i = 0; i < MostADay; ++i) {
            const auto aims = Aims();
            if (aims.empty()) return;
            // The cheapest aircraft above the player's highest tier goes before anything else. If
            // it is too expensive, the player saves: with aircraft up to tier 3, 5000 coins, an
            // upgrade for 800 and a tier 4 aircraft for 9000, they buy nothing. Upgrades and
            // contracts have tier 0, so they can't be found here.
            const auto better = std::ranges::find_if(aims, [&](auto& aim) { return aim.tier > HighestTier(); });
            const Aim& next = better != aims.end() ? *better : aims[0];
            if (next.price > player.player_soft_currency()) return;
            next.buy();
            LogIn();
        }
    }
    // Returns 0 without any aircraft, and skips those that the configuration doesn't know.
    int HighestTier() const {
        int tier = 0;
        for (auto& aircraft : player.aircrafts()) {
            const Aircraft* model = metagame.Content().configs.Aircrafts().GetAircraftById(aircraft.aircraft_id());
            if (model) tier = std::max(tier, model->tier);
        }
        return tier;
    }
    // Adds to the sums, so it should run once a day. A quest counts as done when it is claimed,
    // not when its target is reached.
    void CountQuests() {
        const auto today = Ask<protos::GetQuestsResponse>("questsHandler.getQuests", protos::Response());
        for (auto& quest : today.active_quests()) {
            Quests& sum = quests[std::string(quest.difficulty())];
            ++sum.offered;
            sum.done += quest.claimed();
        }
    }

    /// Opens one lootbox at a time. The last one of a day is ready on the next.
    void OpenBoxes() {
        // The match before has moved the clock, so a box may have become claimable since the
        // previous login.
        LogIn();
        bool claimed = false;
        for (auto& delivery : player.pending_deliveries()) {
            if (delivery.item_type() != DeliveryType::Lootbox) continue;
            // This box is still on its way, so no other may be started.
            if (!delivery.claimable()) return;
            protos::ClaimLootboxRewardsArgs claim;
            claim.set_lootbox_id(delivery.item_id());
            Do("lootboxHandler.claimLootboxRewards", claim);
            claimed = true;
        }
        // Has to wait until after the loop, because LogIn replaces the list that the loop walks
        // through.
        if (claimed) LogIn();
        if (player.lootboxes().empty()) return;
        protos::StartLootboxDeliveryArgs next;
        next.set_lootbox_id(player.lootboxes(0).lootbox_id());
        Do("lootboxHandler.startLootboxDelivery", next);
    }
    void ClaimAll() {
        if (!player.free_item().claimed()) Do("freeItemHandler.claim", protos::Response());
        // Noted in the local copy, too, because PlayDay(0) calls this method twice without a login
        // in between, and would otherwise claim the item again.
        player.mutable_free_item()->set_claimed(true);
        const auto quests = Ask<protos::GetQuestsResponse>("questsHandler.getQuests", protos::Response());
        for (auto& quest : quests.active_quests()) {
            if (quest.claimed() || quest.score() < quest.target_score()) continue;
            protos::ClaimQuestArgs args;
            args.set_quest_id(quest.quest_id());
            Do("questsHandler.claimQuest", args);
        }
        const auto inbox = Ask<protos::GetPlayerInboxResponse>("inboxHandler.getAll", protos::Response());
        for (auto& message : inbox.inboxes()) {
            const bool isForTheBest = message.title() == "stratoCup";
            if (message.claimed_at() > 0 || isForTheBest) continue;
            protos::ClaimInboxArgs args;
            args.set_inbox_id(message.inbox_id());
            Do("inboxHandler.claim", args);
        }
        const auto contracts =
            Ask<protos::MilitaryContractsSummaryResponse>("militaryContractsHandler.getSummary", protos::Response());
        for (auto& contract : contracts.contracts()) {
            if (!contract.value().has_contract_status()) continue;
            protos::MilitaryContractsPurchaseArgs args;
            args.set_contract_id(std::string(contract.key()));
            // Sent without a look at whether anything is due, so an error would appear in
            // refusals.
            Do("militaryContractsHandler.claim", args);
        }
        ClaimPasses();
    }
    void ClaimPasses() {
        const auto passes =
            Ask<protos::GetActiveBattlePassesResponse>("battlePassHandler.getActiveBattlePasses", protos::Response());
        for (auto& pass : passes.battle_passes()) {
            for (auto& milestone : pass.milestones()) {
                // The first achievement stands for the whole milestone, so a completed one must
                // have at least one.
                if (!milestone.completed() || milestone.achievements(0).claimed()) continue;
                protos::ClaimMilestoneLaneArgs args;
                args.set_battle_pass_id(pass.id());
                args.set_milestone_index(milestone.index());
                args.set_lane_index(1);
                args.set_extra_data(player.aircrafts(0).aircraft_id());
                Do("battlePassHandler.claimMilestoneLane", args);
            }
        }
    }

    Metagame& metagame;
    // The caller's clock. Whoever reads the same variable sees the time move.
    int64_t& now;
    std::string token;
    protos::MatchInfo match;
};

}  // namespace Stratolance::Local
