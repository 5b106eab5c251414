/*
 * Runs a ranking in which players let squads of up to five aircraft fight for each other's places.
 * Opening the arena or starting a match first settles a past season and enters the player into the
 * current board; opening it also lets rivals attack. A match then uses up an attempt, simulates
 * the fight, and exchanges the two scores if the attacker wins from below. The state is in each
 * account's arena record, which ArenaOf brings up to date, and in the `score` table, with one
 * board for each season.
 */
#include <map>

#include "engine/base/Uuid.h"
#include "engine/world/World.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/social/arena.pb.h"
#include "protocol/social/arena_match.pb.h"
#include "standins/metagame/Boards.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/Neighbours.h"
#include "standins/metagame/Routes.h"

namespace Stratolance::Local {
namespace {

constexpr const char* SquadSlots[] = {"front_top", "front_bottom", "rear_top", "rear_middle", "rear_bottom"};
constexpr int LongestBattle = 60, RememberedBattles = 10;
/// Multiplies the damage of each shot, because aircraft fight with missiles here. Three or four hits destroy an
/// aircraft, so that battles are short.
constexpr float MissileStrength = 3;
constexpr int64_t SeasonLength = 28 * Day;
/// Distance between the scores of players who follow each other in the ranking. It leaves room for all who enter
/// between them during the season.
constexpr int64_t ScoreDistance = 1'000'000;

// Numbers the seasons from the Unix epoch, so a season needs no stored start. It depends on the
// clock alone, and a clock that is set back can return to an earlier season.
int64_t ArenaSeason() {
    return UnixNow() / SeasonLength;
}
// Each season has its own board. The old one keeps its name, so SettleArenaSeason can still look
// up the final place.
std::string ArenaBoard(int64_t season = ArenaSeason()) {
    return "arena/" + std::to_string(season);
}

// Attempts kept from earlier days, plus those bought today, less those used today. With 2 kept, 1
// bought and 2 used, 1 is left.
int PaidAttemptsLeft(const localserver::ArenaRecord& arena) {
    return arena.kept_attempts() + arena.paid_attempts() - arena.paid_matches();
}

/// Fills the squad with the player's strongest aircraft. Keeps those that the player has chosen.
void FillSquad(const Account& player, localserver::ArenaRecord& arena) {
    auto& slots = *arena.mutable_squad()->mutable_slots();
    // Without a choice of their own, players get a completely new squad, so that a stronger
    // aircraft can push out a weaker one. Otherwise only empty slots are filled below.
    if (!arena.has_own_squad()) {
        for (auto& slot : slots) slot.clear_aircraft_id();
    }
    // A multimap, because several aircraft may have the same power. A map would lose all but one
    // of them.
    std::multimap<int64_t, std::string, std::greater<>> byPower;
    for (const std::string& id : player.OwnedAircrafts()) {
        byPower.emplace(player.AttributesOf(id).GetAircraftPower(), id);
    }
    for (auto& [power, id] : byPower) {
        // Aircraft that the player has placed must not appear a second time.
        if (std::ranges::find(slots, id, &protos::SquadSlot::aircraft_id) != slots.end()) continue;
        const auto empty = std::ranges::find(slots, "", &protos::SquadSlot::aircraft_id);
        if (empty != slots.end()) empty->set_aircraft_id(id);
    }
    // Tells ChoseSquadEarlier that the squad no longer comes from version 1.1.
    arena.set_is_filled(true);
}

/// Returns whether the player has chosen the squad in version 1.1. That version didn't store it, but filled squads only
/// once, with the player's first aircraft in their order.
bool ChoseSquadEarlier(const Account& player, const localserver::ArenaRecord& arena) {
    if (arena.is_filled()) return false;
    const std::vector<std::string> owned = player.OwnedAircrafts();
    const auto& slots = arena.squad().slots();
    const auto end = std::ranges::find(slots, "", &protos::SquadSlot::aircraft_id);
    const auto isFirst = [](const std::string& id, const protos::SquadSlot& slot) { return slot.aircraft_id() == id; };
    // A squad that was filled automatically is the start of the owned list, without gaps. If A, B
    // and C are owned, the slots A, B, C and two empty ones count as not chosen. A followed by C
    // differs from the list, and A, an empty slot and B has a gap, so both were chosen.
    return std::mismatch(owned.begin(), owned.end(), slots.begin(), end, isFirst).second != end ||
           std::any_of(end, slots.end(), [](auto& slot) { return !slot.aircraft_id().empty(); });
}

// Returns the record after bringing it up to date, so every access should go through here. The
// first call on a new day starts the daily counts anew, and the first one for an account creates
// the squad. That is why even functions that only read need an account they can change.
localserver::ArenaRecord& ArenaOf(Account& player) {
    localserver::ArenaRecord& arena = *player.record.mutable_arena();
    if (arena.day() != Today()) {
        arena.set_day(Today());
        // Has to come before the counts are cleared, because it's calculated from them. Paid
        // attempts thus survive midnight, while unused free ones don't.
        arena.set_kept_attempts(PaidAttemptsLeft(arena));
        arena.clear_free_matches();
        arena.clear_paid_matches();
        arena.clear_paid_attempts();
    }
    // True for a new record, which has no slots. The number and order of slots can be relied on
    // afterwards.
    if (arena.squad().slots_size() != int(std::size(SquadSlots))) {
        arena.clear_squad();
        for (const char* slot : SquadSlots) arena.mutable_squad()->add_slots()->set_slot_name(slot);
        FillSquad(player, arena);
    }
    return arena;
}

// Empty slots add nothing. A new account gets its squad on the way, through ArenaOf.
int64_t SquadPower(Account& player) {
    int64_t power = 0;
    for (auto& slot : ArenaOf(player).squad().slots()) {
        if (!slot.aircraft_id().empty()) power += player.AttributesOf(slot.aircraft_id()).GetAircraftPower();
    }
    return power;
}

/// If the player's last season has ended, sends the reward for their rank to the inbox.
void SettleArenaSeason(Request& request) {
    Account& player = request.Player();
    localserver::ArenaRecord& arena = ArenaOf(player);
    if (arena.season() == ArenaSeason()) return;
    // The stored season lies in the future, so the clock was ahead and has been set back.
    if (arena.season() > ArenaSeason()) {
        const bool isSettled = arena.settled_season() == ArenaSeason();  // while the clock was ahead
        // Leaves the record alone unless this season was settled before or the clock is known to
        // have been ahead.
        if (!isSettled && !WasClockAhead(player.record.clock(), SeasonLength)) return;
        arena.set_season(ArenaSeason());
        // Brings back the best place from before the season was settled, so that its milestones
        // aren't paid twice.
        arena.set_best_position(isSettled ? arena.settled_position() : 0);
        return;
    }
    const BoardPlace last = Boards::PlaceOf(request, ArenaBoard(arena.season()), player.Id());
    const auto& prizes = request.content.arena.seasonPrizes;
    // Takes the first prize whose range reaches the place, so the prizes have to be sorted from
    // the best place down. A player who isn't on the board has position 0 and would match the
    // first prize, which is why the position is tested again below.
    const auto prize = std::ranges::find_if(prizes, [&](auto& one) { return last.position <= one.place; });
    // The best position is set after the player's own matches. Those who only entered the ranking,
    // or were attacked, get no prize.
    const bool hasFought = arena.best_position() > 0;
    const int64_t won = hasFought && last.position > 0 && prize != prizes.end() ? prize->amount : 0;
    // After the clock was set back, a season can end twice. Only what exceeds the earlier prize is
    // paid then: after 100, a prize of 150 brings another 50.
    const int64_t paid = arena.settled_season() == arena.season() ? arena.settled_prize() : 0;
    if (won > paid) {
        protos::Rewards rewards;
        rewards.set_hard(won - paid);
        SendToInbox(player, "arena_title", "arena_season_rewards", rewards);
    }
    arena.set_settled_season(arena.season());
    arena.set_settled_position(arena.best_position());
    // Keeps the larger amount, so that a worse result in between can't lead to a second payment.
    arena.set_settled_prize(std::max(won, paid));
    arena.set_season(ArenaSeason());
    arena.clear_best_position();  // milestones can be reached again in each season
}

/// Adds the player to the season's ranking, as far up as their squad's power allows. Nobody begins in the upper half,
/// so that there is something left to win.
void AddToRanking(Request& request, const std::string& board) {
    // On a large server, reading all squads of the lower half would take seconds. So the player's squad is compared
    // with at least this many of them, at equal distances.
    constexpr int64_t EnoughToCompare = 100;
    Account& player = request.Player();
    // With 10 others, the upper half is places 1 to 5, and the squads at 6 to 10 are compared.
    const int64_t others = Boards::Size(request, board), upperHalf = (others + 1) / 2;
    // With 1000 others, every fifth place from 501 on is read, which makes 100 squads. Small
    // boards have a step of 1.
    const int64_t step = std::max<int64_t>((others - upperHalf) / EnoughToCompare, 1);
    const std::vector<BoardPlace> lowerHalf = Boards::Places(request, board, upperHalf + 1, others, step);
    const int64_t power = SquadPower(player);
    // Uses the number of stronger squads as an index into the sample, wherever they stand. If 3 of
    // 5 are stronger, the player gets the place of the fourth. Equal squads count as stronger, so
    // a newcomer lines up behind them.
    const auto stronger = size_t(std::ranges::count_if(lowerHalf, [&](const BoardPlace& place) {
        Account* other = request.Find(place.id);
        return other && SquadPower(*other) >= power;
    }));
    // Either all compared squads are stronger, or there are none to compare, as on a board with a
    // single player. The newcomer goes to the very end.
    if (stronger == lowerHalf.size()) {
        auto last = request.database.Run("SELECT MIN(value) FROM score WHERE board = ?", board);
        request.SetScore(board, player.Id(), (last.Next() ? last.Number(0) : 0) - ScoreDistance);
        return;
    }
    // No two scores may be equal, because the winner of a battle exchanges them. So the players below move down by one,
    // as far as the next score that nobody has.
    const int64_t score = lowerHalf[stronger].score;
    // The inner query finds the highest score, from the given one down, whose next lower number is
    // free. Only the scores between the two move. With 10, 9 and 7 on the board and a newcomer at
    // 10, the first two become 9 and 8, while 7 stays. As scores usually lie far apart, mostly a
    // single row changes.
    request.database.Run(
        "UPDATE score SET value = value - 1 WHERE board = ?1 AND value <= ?2 AND value >= "
        "(SELECT value FROM score AS upper WHERE board = ?1 AND value <= ?2 AND NOT EXISTS "
        "(SELECT 1 FROM score WHERE board = ?1 AND value = upper.value - 1) ORDER BY value DESC LIMIT 1)",
        board, score);
    request.SetScore(board, player.Id(), score);
}

/// Adds the player to the season's ranking. The first player of a season also adds the neighbours. Only here do
/// neighbours change their squads, so that they stay the same opponents during a season.
void EnterArena(Request& request) {
    // Has to come first, because it reads the rank on the old board and then moves the record to
    // the current season.
    SettleArenaSeason(request);
    const std::string board = ArenaBoard();
    if (Boards::Top(request, board, 1).empty()) {
        // The weakest neighbours come last, because new players start there.
        std::multimap<int64_t, std::string> byPower;
        for (auto& id : Neighbours::Choose(request, board, Neighbours::Count)) {
            Account* neighbour = request.Find(id);
            if (!neighbour) continue;
            // Upgrades come before the squad is filled, since they change the power by which
            // aircraft and neighbours are sorted.
            Neighbours::FinishUpgrades(request.content.configs, *neighbour);
            FillSquad(*neighbour, ArenaOf(*neighbour));
            byPower.emplace(SquadPower(*neighbour), id);
        }
        int64_t score = 0;
        // The weakest neighbour gets 1,000,000, the next one 2,000,000 and so on, so neighbours of
        // equal power also have different scores.
        for (auto& [power, id] : byPower) request.SetScore(board, id, score += ScoreDistance);
    }
    Account& player = request.Player();
    const bool isNew = Boards::PlaceOf(request, board, player.Id()).position == 0;
    localserver::ArenaRecord& arena = ArenaOf(player);
    // Has to run before FillSquad, which sets the mark that makes ChoseSquadEarlier return false.
    if (ChoseSquadEarlier(player, arena)) arena.set_has_own_squad(true);
    // Players who don't choose get their strongest aircraft at each visit. The others just have
    // empty slots filled, and only when they enter a season. This comes before AddToRanking, which
    // goes by the squad's power.
    if (isNew || !arena.has_own_squad()) FillSquad(player, arena);
    if (!isNew) return;
    AddToRanking(request, board);
    arena.set_attacked_at(UnixNow());  // rivals attack only from now on
}

protos::ArenaPlayerEntry DescribeArenaPlace(Request& request, const BoardPlace& place, int64_t players) {
    protos::ArenaPlayerEntry entry;
    entry.set_position(place.position);
    // Trophies belong to a place, not to a player.
    constexpr int64_t TrophiesPerPlace = 10;
    entry.set_has_trophies(true);
    // The last place has 0 trophies. Among 100 players, the first has 990.
    entry.set_trophies((players - place.position) * TrophiesPerPlace);
    entry.set_player_id(place.id);
    // If the account can't be found, the entry has just its place, trophies and id.
    if (Account* player = request.Find(place.id)) {
        entry.set_name(player->player.player_name());
        entry.set_country_code(player->player.player_flag_id());
        entry.set_xp(player->XP());
        entry.set_clan_tag(ClanTagOf(request, *player));
        entry.set_squad_power(SquadPower(*player));
    }
    return entry;
}

/// Adds the best players, the player's own place, and the opponents that they can challenge.
template <class Reply>
void DescribeRanking(Request& request, Reply& reply) {
    constexpr int Shown = 50, Challenges = 3;
    const std::string board = ArenaBoard();
    const int64_t players = Boards::Size(request, board);
    const BoardPlace own = Boards::PlaceOf(request, board, request.Player().Id());
    for (auto& place : Boards::Top(request, board, Shown)) {
        *reply.add_arena_ranking_players() = DescribeArenaPlace(request, place, players);
    }
    // Adds the player's own place only if it isn't among the best already.
    if (own.position > Shown) *reply.add_arena_ranking_players() = DescribeArenaPlace(request, own, players);
    // The best player can challenge those who follow.
    const int64_t first = own.position > 1 ? std::max<int64_t>(own.position - Challenges, 1) : 2;
    const int64_t last = own.position > 1 ? own.position - 1 : 1 + Challenges;
    for (auto& place : Boards::Places(request, board, first, last)) {
        *reply.add_challenge_lineup() = DescribeArenaPlace(request, place, players);
    }
}

protos::DailyMatchCountData DescribeAttempts(const Request& request, Account& player) {
    const localserver::ArenaRecord& arena = ArenaOf(player);
    protos::DailyMatchCountData count;
    // The operator may have lowered the number since the player's last battle.
    count.set_free_match_count(std::max(request.content.arena.freeAttempts - arena.free_matches(), 0));
    count.set_paid_match_count(PaidAttemptsLeft(arena));
    count.set_total_paid_daily_match_counter(arena.paid_attempts());
    // Counts the battles of today, whereas the number above counts the attempts bought today.
    count.set_total_daily_match_counter(arena.free_matches() + arena.paid_matches());
    count.set_time_to_reset(NextMidnight());
    count.set_paid_attempt_cost(request.content.arena.attemptPrice);
    return count;
}

protos::BattleHistoryCollection DescribeHistory(Account& player) {
    protos::BattleHistoryCollection history;
    *history.mutable_battles() = ArenaOf(player).battles();
    history.set_battle_history_max_size(RememberedBattles);
    return history;
}

protos::UpdateSquadAnswer UpdateSquad(Request& request, const protos::UpdateAircraftOnSquadRequest& args) {
    Account& player = request.Player();
    // An empty id is allowed and clears the slot. ClearSquadSlot works that way.
    if (!args.aircraft_id().empty() && !player.IsOwned(args.aircraft_id())) {
        throw Refusal(Codes::BadRequest, "The player has no aircraft " + args.aircraft_id());
    }
    protos::ArenaSquad& squad = *ArenaOf(player).mutable_squad();
    const auto place = std::ranges::find(*squad.mutable_slots(), args.slot_name(), &protos::SquadSlot::slot_name);
    if (place == squad.mutable_slots()->end())
        throw Refusal(Codes::BadRequest, "A squad has no place " + args.slot_name());
    // A copy, because the slot is overwritten below. If A is in front_top, B in rear_top and the
    // player puts B into front_top, rear_top receives A.
    const std::string before = place->aircraft_id();
    for (auto& slot : *squad.mutable_slots()) {
        // If the aircraft is in the squad already, the two exchange their slots.
        if (!args.aircraft_id().empty() && slot.aircraft_id() == args.aircraft_id()) slot.set_aircraft_id(before);
    }
    place->set_aircraft_id(args.aircraft_id());
    // From now on FillSquad keeps this choice. Clearing a slot counts as a choice too, but the
    // empty slot is filled again when the player enters the next season.
    ArenaOf(player).set_has_own_squad(true);
    protos::UpdateSquadAnswer reply;
    *reply.mutable_squad() = squad;
    return reply;
}

protos::UpdateSquadAnswer ClearSquadSlot(Request& request, const protos::UpdateAircraftOnSquadRequest& args) {
    protos::UpdateAircraftOnSquadRequest nobody = args;
    nobody.clear_aircraft_id();
    return UpdateSquad(request, nobody);
}

protos::PurchaseArenaAttemptResponse PurchaseAttempt(Request& request, const protos::Response&) {
    // Pays before the attempt is added, so if Debit throws, the player gets none. An attempt that
    // isn't used today is kept.
    request.Player().Debit(CurrencyType::Hard, request.content.arena.attemptPrice);
    localserver::ArenaRecord& arena = ArenaOf(request.Player());
    arena.set_paid_attempts(arena.paid_attempts() + 1);
    protos::PurchaseArenaAttemptResponse reply;
    *reply.mutable_daily_match_count_data() = DescribeAttempts(request, request.Player());
    return reply;
}

// An aircraft during one battle. MakeSquad sets the strings by their order here, so they have to
// stay in front. The numbers start at 0 and add up while Fight runs, and Battle copies them into
// the statistics.
struct Fighter {
    std::string playerId, slot, aircraftId;
    protos::ArenaAircraftAttributes attributes;
    // `nextShot` is in seconds since the battle began.
    double health = 0, nextShot = 0, inflicted = 0, taken = 0, evaded = 0;
};
using Squad = std::vector<Fighter>;

// Builds the fighters for the simulation and, in the same pass, the description that the game
// receives, so that both have the same attributes. Empty slots are left out, and a squad may
// therefore be empty.
Squad MakeSquad(Account& player, protos::ArenaSquadInfo& info) {
    Squad squad;
    info.set_player_id(player.Id());
    for (auto& slot : ArenaOf(player).squad().slots()) {
        if (slot.aircraft_id().empty()) continue;
        const AircraftAttributes flown = player.AttributesOf(slot.aircraft_id());
        Fighter& fighter = squad.emplace_back(Fighter{player.Id(), slot.slot_name(), slot.aircraft_id()});
        fighter.attributes.set_durability(int(flown.durability));
        fighter.attributes.set_speed(flown.speed);
        fighter.attributes.set_maneuverability(flown.maneuverability);
        fighter.attributes.set_fire_power(int(flown.firePower));
        fighter.attributes.set_dodge_chance(float(flown.GetDodgeChance()));
        // The seconds between two shots, so a lower value is better. A speed of 10 gives 2.5
        // seconds, and from a speed of 20 on it stays at 1.
        fighter.attributes.set_fire_rate(std::max(4 - flown.speed * 0.15f, 1.0f));
        fighter.attributes.set_power(flown.GetAircraftPower());
        fighter.health = fighter.attributes.durability();
        // The first shot also takes a full reload, which lets faster aircraft begin.
        fighter.nextShot = double(fighter.attributes.fire_rate());

        protos::ArenaAircraft aircraft;
        aircraft.set_slot(slot.slot_name());
        aircraft.set_aircraft_id(slot.aircraft_id());
        *aircraft.mutable_arena_aircraft_attributes() = fighter.attributes;
        for (auto& decal : player.player.decals()) {
            const bool isWorn = decal.selected() && decal.aircraft_id() == slot.aircraft_id();
            // Decals can run out, and then they aren't shown even if still selected.
            if (isWorn && !Account::HasRunOut(decal)) aircraft.add_decal_ids(decal.id());
        }
        for (auto& paintJob : player.player.paint_jobs()) {
            if (paintJob.selected() && paintJob.aircraft_id() == slot.aircraft_id())
                aircraft.set_paint_job_id(paintJob.id());
        }
        Protocol::Set(*info.mutable_arena_aircrafts(), slot.aircraft_id(), aircraft);
    }
    return squad;
}

bool IsAlive(const Fighter& fighter) {
    return fighter.health > 0;
}

/// Simulates a battle: whoever has reloaded first shoots at a random opponent. Returns the duration in seconds.
double Fight(Squad& attackers, Squad& defenders, protos::ArenaMatchResponse& reply) {
    Engine::Random& random = Engine::World::Current().Randoms();
    double time = 0;
    // Each round is one shot. The loop ends when a squad has nobody left or the time is up; if a
    // squad is empty from the start, no shot falls and the duration is 0.
    while (std::ranges::any_of(attackers, IsAlive) && std::ranges::any_of(defenders, IsAlive)) {
        Fighter* next = nullptr;
        Squad* others = nullptr;
        for (Squad* squad : {&attackers, &defenders}) {
            for (Fighter& fighter : *squad) {
                // If two are ready at the same time, the one found first shoots. That favours the
                // attackers, and within a squad the earlier slot.
                if (!IsAlive(fighter) || (next && next->nextShot <= fighter.nextShot)) continue;
                next = &fighter;
                others = squad == &attackers ? &defenders : &attackers;
            }
        }
        time = next->nextShot;
        // Tests the time before the shot, so no turn is later than the limit. The time may be
        // above it here, which the return value corrects.
        if (time > LongestBattle) break;
        next->nextShot += double(next->attributes.fire_rate());
        std::vector<Fighter*> targets;
        for (Fighter& fighter : *others) {
            if (IsAlive(fighter)) targets.push_back(&fighter);
        }
        // There is at least one target, because the loop has just found somebody alive on both
        // sides. The index must stay below the size, so this relies on Range leaving out its upper
        // bound.
        Fighter& target = *targets[size_t(random.Range(0, int(targets.size())))];
        protos::TurnData& turn = *reply.add_turn_data();
        turn.set_turn_index(reply.turn_data_size() - 1);
        turn.set_player_id(next->playerId);
        turn.set_attacker_slot(next->slot);
        turn.set_defender_slot(target.slot);
        turn.set_is_critical(random.Value() < 0.1f);
        turn.set_is_dodge(random.Value() < target.attributes.dodge_chance());
        // A fire power of 20 does 54 to 66 damage, and twice that with a critical hit. The
        // fraction is cut off.
        turn.set_damage(int(float(next->attributes.fire_power()) * MissileStrength * random.Range(0.9f, 1.1f) *
                            (turn.is_critical() ? 2 : 1)));
        // A dodged shot remains in the reply with its full damage, but costs no health. The
        // shooter still has to reload.
        if (turn.is_dodge()) {
            target.evaded += turn.damage();
            continue;
        }
        target.health -= turn.damage();
        // Counts the full damage of the shot, even if the target had less health left. The sums in
        // the statistics can therefore exceed the durability.
        target.taken += turn.damage();
        next->inflicted += turn.damage();
    }
    return std::min(time, double(LongestBattle));
}

double HealthLeft(const Squad& squad) {
    // `full` starts at 1, so that an empty squad gives 0 instead of a division by zero.
    double left = 0, full = 1;
    for (auto& fighter : squad) {
        // The last hit usually pushes the health below 0. Without the limit, destroyed aircraft
        // would reduce the share of those that survived.
        left += std::max(fighter.health, 0.0);
        full += fighter.attributes.durability();
    }
    return left / full;
}

void RememberBattle(Account& player, const protos::ArenaBattleHistory& battle) {
    auto& battles = *ArenaOf(player).mutable_battles();
    *battles.Add() = battle;
    // Moves the new battle from the end to the front, so the list runs from newest to oldest and
    // the cut below drops the oldest ones.
    std::rotate(battles.begin(), std::prev(battles.end()), battles.end());
    if (battles.size() > RememberedBattles)
        battles.DeleteSubrange(RememberedBattles, battles.size() - RememberedBattles);
}

/// The winner takes the loser's place if it is the better one.
void ExchangePlaces(Request& request, const std::string& winner, const std::string& loser) {
    const std::string board = ArenaBoard();
    // Reads both places before either score is written. Otherwise the second one would already be
    // the changed one.
    const BoardPlace better = Boards::PlaceOf(request, board, loser), worse = Boards::PlaceOf(request, board, winner);
    // A lower number is a better place. The winner keeps their place if they stood above the
    // loser.
    if (better.position > worse.position) return;
    // The two swap scores, so nobody else on the board moves.
    request.SetScore(board, winner, better.score);
    request.SetScore(board, loser, worse.score);
}

void GrantArenaMilestones(const Request& request, Account& player, int64_t position) {
    localserver::ArenaRecord& arena = ArenaOf(player);
    // 0 means that the player hasn't fought in this season. The first battle then brings all
    // milestones down to the place reached.
    const int64_t before = arena.best_position() == 0 ? INT64_MAX : arena.best_position();
    if (position >= before) return;
    protos::Rewards rewards;
    for (auto& [to, soft] : request.content.arena.milestones) {
        // Pays the milestones between the old best place and the new one. With milestones at 100,
        // 50 and 10, going from 60 to 40 pays only the one at 50.
        if (position <= to && before > to) rewards.set_soft(rewards.soft() + soft);
    }
    if (rewards.soft() > 0) SendToInbox(player, "arena_title", "arena_climb_rewards", rewards);
    // Also set when no milestone was reached. SettleArenaSeason sees from it that the player has
    // fought.
    arena.set_best_position(position);
}

/// Lets two squads fight, updates the ranking, and adds the battle to the history of both players.
protos::ArenaMatchResponse Battle(Request& request, Account& attacker, Account& defender) {
    protos::ArenaMatchResponse reply;
    Squad own = MakeSquad(attacker, *reply.add_arena_squad_info());
    Squad theirs = MakeSquad(defender, *reply.add_arena_squad_info());
    const double duration = Fight(own, theirs, reply);
    // Compares the shares of health left, which also decides battles that ran out of time. A tie
    // goes to the defender.
    const bool won = HealthLeft(own) > HealthLeft(theirs);
    const std::string& winner = won ? attacker.Id() : defender.Id();
    const std::string& loser = won ? defender.Id() : attacker.Id();
    // Only a victory of the attacker can change the ranking. The places in the reply are read
    // afterwards and show the new order.
    if (won) ExchangePlaces(request, winner, loser);

    const std::string board = ArenaBoard();
    const int64_t players = Boards::Size(request, board);
    *reply.mutable_winner() = DescribeArenaPlace(request, Boards::PlaceOf(request, board, winner), players);
    *reply.mutable_loser() = DescribeArenaPlace(request, Boards::PlaceOf(request, board, loser), players);
    reply.set_match_id(Engine::NewUuid());

    protos::ArenaBattleHistory battle;
    battle.set_id(reply.match_id());
    battle.set_season_id(std::to_string(ArenaSeason()));
    battle.set_created_at(UnixNow());
    battle.set_updated_at(UnixNow());
    *battle.mutable_winner() = reply.winner();
    *battle.mutable_loser() = reply.loser();
    protos::BattleStatistics& statistics = *battle.mutable_match_info()->mutable_battle_statistics();
    battle.mutable_match_info()->set_match_id(reply.match_id());
    *statistics.mutable_winner() = reply.winner();
    *statistics.mutable_loser() = reply.loser();
    statistics.set_match_duration(duration);
    for (const Squad* squad : {&own, &theirs}) {
        for (auto& fighter : *squad) {
            // The fighters of both squads are sorted into lists by the id of their player.
            auto& list = *Protocol::At(*statistics.mutable_aircraft_statistics(), fighter.playerId).mutable_value();
            protos::AircraftStatistics& one = *list.add_aircraft_stats();
            one.set_aircraft_id(fighter.aircraftId);
            one.set_damage_inflicted(int64_t(fighter.inflicted));
            one.set_damage_evaded(int64_t(fighter.evaded));
            one.set_damage_taken(int64_t(fighter.taken));
            one.set_power(fighter.attributes.power());
        }
    }
    RememberBattle(attacker, battle);
    RememberBattle(defender, battle);
    return reply;
}

/// While a player is away, neighbours who rank below them attack from time to time.
void LetRivalsAttack(Request& request, Account& player) {
    constexpr int64_t Peace = 6 * 3600;
    constexpr int MostAttacks = 4;
    constexpr int Rivals = 5;
    localserver::ArenaRecord& arena = ArenaOf(player);
    // If the clock was set back, the stored time lies ahead. The limit makes the time away 0
    // instead of negative.
    const int64_t since = std::min(arena.attacked_at(), UnixNow());
    // The time moves on only after a full six hours, so several short visits still add up to an
    // attack. `since` keeps the old value for the calculation below.
    if (arena.attacked_at() == 0 || UnixNow() - since >= Peace) arena.set_attacked_at(UnixNow());
    // Without a stored time there is nothing to count from. The line above has just set it for the
    // next visit.
    if (since == 0) return;
    const std::string board = ArenaBoard();
    // After 20 hours there are 3 attacks, and after a week 4.
    for (int64_t left = std::min<int64_t>((UnixNow() - since) / Peace, MostAttacks); left > 0; --left) {
        // Looks up the rivals again for each attack, because a lost battle moves the player down
        // and others are then below them.
        const std::vector<std::string> rivals =
            Neighbours::Below(request, board, Boards::PlaceOf(request, board, player.Id()).score, Rivals);
        if (rivals.empty()) return;
        const int choice = Engine::World::Current().Randoms().Range(0, int(rivals.size()));
        if (Account* rival = request.Find(rivals[size_t(choice)])) Battle(request, *rival, player);
    }
}

protos::GetArenaAnswer GetArena(Request& request, const protos::Response&) {
    Account& player = request.Player();
    // The player needs a place on the board before rivals can be found below it. The reply is
    // filled after the attacks, so that it shows their results.
    EnterArena(request);
    LetRivalsAttack(request, player);
    protos::GetArenaAnswer reply;
    *reply.mutable_squad() = ArenaOf(player).squad();
    DescribeRanking(request, reply);
    *reply.mutable_daily_match_count_data() = DescribeAttempts(request, player);
    *reply.mutable_battle_history() = DescribeHistory(player);
    reply.set_enabled(true);
    reply.set_season_id(std::to_string(ArenaSeason()));
    // The start of the next season, by the same division as in ArenaSeason.
    reply.set_season_end_date((ArenaSeason() + 1) * SeasonLength);
    reply.set_match_daily_limit(request.content.arena.freeAttempts);
    reply.set_max_match_duration_in_seconds(LongestBattle);
    reply.set_client_cache_ttl_in_seconds(5);
    reply.set_highest_achieved_position(ArenaOf(player).best_position());
    // A prize only states the last place of its range, and the first one follows from the prize
    // before. Prizes for places 1, 10 and 50 become the ranges 1 to 1, 2 to 10 and 11 to 50.
    int64_t from = 1;
    for (auto& [to, hard] : request.content.arena.seasonPrizes) {
        protos::SeasonalRewardsByRange& range = *reply.add_seasonal_rewards();
        range.set_min_rank_position(from);
        range.set_max_range_position(to);
        *range.mutable_rewards()->add_reward_list() =
            SimpleRewardOffer{"currency", CurrencyType::Hard, hard}.AsSimpleReward();
        from = to + 1;
    }
    for (auto& [position, soft] : request.content.arena.milestones) {
        *Protocol::At(*reply.mutable_ranking_milestones(), int64_t(position)).mutable_value()->add_reward_list() =
            SimpleRewardOffer{"currency", CurrencyType::Soft, soft}.AsSimpleReward();
    }
    return reply;
}

/// The game offers the opponents right above the player, and keeps its list for some minutes. Opponents who win five
/// battles meanwhile are 15 places higher, and may still be challenged.
bool MayChallenge(Request& request, const std::string& defenderId) {
    // The three places that DescribeRanking offers, plus the 15 that an opponent can have climbed.
    constexpr int64_t Farthest = 18;  // places
    const BoardPlace own = Boards::PlaceOf(request, ArenaBoard(), request.Player().Id()),
                     other = Boards::PlaceOf(request, ArenaBoard(), defenderId);
    // For opponents below the player the difference is negative, so they pass at any distance. The
    // best player depends on that, having nobody above.
    return defenderId != own.id && other.position > 0 && own.position - other.position <= Farthest;
}

protos::ArenaMatchResponse SimulateMatch(Request& request, const protos::SimulateArenaMatchRequest& args) {
    Account& player = request.Player();
    Account* opponent = request.Find(args.defender_player_id());
    localserver::ArenaRecord& arena = ArenaOf(player);
    // Comes before the test of the opponent, because in a new season nobody is on the board until
    // somebody enters. It changes the record in place, so `arena` is still valid.
    EnterArena(request);
    if (!opponent || !MayChallenge(request, opponent->Id()))
        throw Refusal(Codes::BadRequest, "There is no such opponent");
    // Uses up free attempts before paid ones. The opponent has been checked by now, so a wrong one
    // costs no attempt.
    if (arena.free_matches() < request.content.arena.freeAttempts) {
        arena.set_free_matches(arena.free_matches() + 1);
    } else if (PaidAttemptsLeft(arena) > 0) {
        arena.set_paid_matches(arena.paid_matches() + 1);
    } else {
        throw Refusal(Codes::BadRequest, "The player has no attempt left");
    }

    protos::ArenaMatchResponse reply = Battle(request, player, *opponent);
    // Reads the place after the battle, which may have changed it.
    GrantArenaMilestones(request, player, Boards::PlaceOf(request, ArenaBoard(), player.Id()).position);
    reply.set_match_daily_limit(request.content.arena.freeAttempts);
    DescribeRanking(request, reply);
    *reply.mutable_daily_match_count_data() = DescribeAttempts(request, player);
    *reply.mutable_battle_history() = DescribeHistory(player);
    return reply;
}

}  // namespace

// Lets other code settle a past season without entering the player into the new ranking.
void SettleArena(Request& request) {
    SettleArenaSeason(request);
}

void AddArenaRoutes(Routes& routes) {
    routes.Add("arenaHandler.getArena", GetArena);
    routes.Add("arenaHandler.addAircraftToSquad", UpdateSquad);
    routes.Add("arenaHandler.removeAircraftFromSquad", ClearSquadSlot);
    routes.Add("arenaHandler.simulateMatch", SimulateMatch);
    routes.Add("arenaHandler.purchaseArenaAttempt", PurchaseAttempt);
}

}  // namespace Stratolance::Local
