/*
 * Runs a game of chance in which the player crosses a tower's territories and risks the collected
 * rewards at each card. The run is kept in the account record, one entry per tower, and its status
 * decides which request is accepted next. StartRun takes a free run or the fee and enters
 * territory 0, and WithdrawCard then moves one territory on or hits a mine. After a mine, the
 * player pays through KeepPlaying and draws again, or gives up through EndRun. Rewards pile up in
 * the tower's entry and reach the account in EndRun.
 */
#include "engine/base/Uuid.h"
#include "engine/world/World.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/social/strato_conquest.pb.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/Routes.h"

namespace Stratolance::Local {
namespace {

// The statuses of a run that hasn't ended. Drawing and DrawingAgain allow a card, Lost allows a
// payment to continue, and EndRun accepts all four.
constexpr const char* Drawing = "DrawingCard";
constexpr const char* DrawingAgain = "DrawCardAfterContinue";
constexpr const char* Lost = "WaitingEndDecision";
constexpr const char* Won = "WaitingClaimRewards";

const protos::StratoConquestTowerConfig& TowerConfig(const Request& request, const std::string& towerId) {
    if (auto tower = Protocol::Find(request.content.conquest.towers(), towerId)) return tower->value().configs();
    throw Refusal(Codes::BadRequest, "There is no tower " + towerId);
}

// Any other status, such as the empty one of a new tower or the "Finished" of EndRun, lets a new
// run start.
bool IsRunning(const protos::StratoConquestTowerSummary& tower) {
    const std::string status = tower.status();
    return status == Lost || status == Won || status == Drawing || status == DrawingAgain;
}

/// Returns the player's state of a tower, without its configuration. Free runs are renewed each day.
protos::StratoConquestTowerSummary& TowerOf(Request& request, const std::string& towerId) {
    localserver::AccountRecord& record = request.Player().record;
    if (record.conquest_day() != Today()) {
        record.set_conquest_day(Today());
        // The -1 marks the number as outdated. Each tower gets its new number below, when it is
        // next asked for.
        for (auto& tower : *record.mutable_conquest()) tower.mutable_value()->set_free_runs_available(-1);
    }
    // Must be read before At, which adds a missing entry. A new entry has 0 free runs, just like a
    // tower whose runs are used up, so the number alone can't tell them apart.
    const bool isNew = !Protocol::Contains(record.conquest(), towerId);
    protos::StratoConquestTowerSummary& tower = *Protocol::At(*record.mutable_conquest(), towerId).mutable_value();
    if (isNew || tower.free_runs_available() < 0) {
        tower.set_free_runs_available(TowerConfig(request, towerId).amount_of_free_runs_per_day());
    }
    // Makes the field present even when it is empty, since EndRun clears it.
    tower.mutable_rewards();
    return tower;
}

protos::StratoConquestSummaryResult GetConquest(Request& request, const protos::Response&) {
    protos::StratoConquestSummaryResult reply;
    for (auto& configured : request.content.conquest.towers()) {
        // A copy, so that the configuration added for the reply doesn't end up in the player's
        // record.
        protos::StratoConquestTowerSummary tower = TowerOf(request, configured.key());
        *tower.mutable_configs() = configured.value().configs();
        Protocol::Set(*reply.mutable_towers(), configured.key(), tower);
    }
    return reply;
}

// Tiers count from 1 and rows from 0, and a tier outside the table gets the nearest row. With 5
// rows, tier 3 gets row 2 and tier 8 gets row 4.
template <class List>
const auto& RowOfTier(const List& rows, int tier) {
    if (rows.empty()) throw Refusal(Codes::BadRequest, "The tower has no prices");
    return rows[std::clamp(tier - 1, 0, rows.size() - 1)];
}

void PayConquest(Account& player, const protos::CurrencyConfig& price) {
    player.Debit(CurrencyType::Hard, price.hard());
}

/// Returns a territory's configuration: the last one if the tower had more of them when the run began.
const auto& TerritoryOf(const protos::StratoConquestTowerConfig& config, int territory) {
    return config.territories(std::clamp(territory, 0, config.territories_size() - 1));
}

/// Moves the run to a territory and collects the territory's reward.
void EnterTerritory(const protos::StratoConquestTowerConfig& config, protos::StratoConquestTowerSummary& tower,
                    int territory) {
    tower.set_current_territory(territory);
    AddRewards(TerritoryOf(config, territory).territory_reward(), *tower.mutable_rewards());
}

protos::StratoConquestStartResult StartRun(Request& request, const protos::StratoConquestTowerIdParam& args) {
    const protos::StratoConquestTowerConfig& config = TowerConfig(request, args.tower_id());
    protos::StratoConquestTowerSummary& tower = TowerOf(request, args.tower_id());
    if (IsRunning(tower)) throw Refusal(Codes::BadRequest, "The last run hasn't ended");
    protos::StratoConquestStartResult reply;
    if (tower.free_runs_available() > 0) {
        tower.set_free_runs_available(tower.free_runs_available() - 1);
        reply.mutable_paid();
    } else {
        const auto& fee = RowOfTier(config.prices().entry_fee(), request.Player().Tier());
        PayConquest(request.Player(), fee);
        reply.mutable_paid()->set_value(fee.hard());
    }
    tower.set_status(Drawing);
    tower.set_run_id(Engine::NewUuid());
    tower.set_retry_count(0);
    // Has to come before EnterTerritory, which already collects the reward of territory 0.
    tower.clear_rewards();
    EnterTerritory(config, tower, 0);
    reply.set_run_id(tower.run_id());
    return reply;
}

/// Draws the reward on a card. Half of the cards have soft currency.
protos::Rewards DrawCardReward(Request& request, int territory) {
    const CardOffer& cards = request.content.conquestCards;
    Engine::Random& random = Engine::World::Current().Randoms();
    // Range leaves out its upper bound, so the 1 makes both ends of a configured range possible.
    const auto draw = [&](const std::vector<int>& range) { return random.Range(range.at(0), range.at(1) + 1); };
    protos::Rewards reward;
    // Kind 0 is hard currency, 1 is an item, and 2 and 3 are soft currency. If no items are
    // configured, kind 1 leaves the card empty.
    const int kind = random.Range(0, 4);
    // Currency grows with each territory, items with every second one. In territory 2, a draw of
    // 20 becomes 60, and an item comes twice.
    if (kind == 0) reward.set_hard(draw(cards.hard) * (territory + 1));
    if (kind >= 2) reward.set_soft(draw(cards.soft) * (territory + 1));
    if (kind == 1 && !cards.items.empty()) {
        const std::string& item = cards.items[size_t(random.Range(0, int(cards.items.size())))];
        Protocol::Set(*reward.mutable_consumables(), item, territory / 2 + 1);
    }
    return request.Player().OfOwnTier(reward);
}

/// The game shows no mine among the cards of a golden territory, and the first territory is always safe.
bool HasMine(const protos::StratoConquestTowerConfig& config, int territory) {
    const std::string& type = TerritoryOf(config, territory).type();
    return territory > 0 && type != "jackpot" && type != "superjackpot";
}

/// Draws a card. One card of a territory is a mine, which stops the run. If the player pays to continue, they draw
/// again without the mine.
protos::StratoConquestWithdrawnCardResult WithdrawCard(Request& request,
                                                       const protos::StratoConquestTowerIdParam& args) {
    const protos::StratoConquestTowerConfig& config = TowerConfig(request, args.tower_id());
    protos::StratoConquestTowerSummary& tower = TowerOf(request, args.tower_id());
    const bool again = tower.status() == DrawingAgain;
    if (tower.status() != Drawing && !again) throw Refusal(Codes::BadRequest, "No card can be drawn now");
    const int territory = tower.current_territory();
    // A repeated draw has one card fewer, because the mine is gone. At least 1 card remains, so
    // that Range has something to draw from.
    const int cards = std::max(TerritoryOf(config, territory).number_of_cards() - again, 1);
    protos::StratoConquestWithdrawnCardResult reply;
    reply.mutable_won_reward();
    reply.set_lose(!again && HasMine(config, territory) && Engine::World::Current().Randoms().Range(0, cards) == 0);
    // These cards are for show and aren't added to the tower. The count starts at 1 to leave out
    // the drawn card: 4 cards give 3 others, and a repeated draw gives 2.
    for (int i = 1; i < cards; ++i) *reply.add_other_rewards() = DrawCardReward(request, territory);
    if (reply.lose()) {
        // The collected rewards stay in the tower, because the run goes on with them if the player
        // pays.
        tower.set_status(Lost);
        return reply;
    }
    *reply.mutable_won_reward() = DrawCardReward(request, territory);
    AddRewards(reply.won_reward(), *tower.mutable_rewards());
    // With 5 territories, a card in territory 3 leads to territory 4, and a card there wins the
    // run. Setting Drawing also ends a repeated draw, so the next territory can have a mine again.
    if (territory + 1 < config.territories_size()) {
        EnterTerritory(config, tower, territory + 1);
        tower.set_status(Drawing);
    } else {
        tower.set_status(Won);
    }
    return reply;
}

protos::Response KeepPlaying(Request& request, const protos::StratoConquestTowerIdParam& args) {
    protos::StratoConquestTowerSummary& tower = TowerOf(request, args.tower_id());
    if (tower.status() != Lost) throw Refusal(Codes::BadRequest, "The run is not lost");
    const auto& prices =
        RowOfTier(TowerConfig(request, args.tower_id()).prices().continue_fee(), request.Player().Tier());
    if (prices.price().empty()) throw Refusal(Codes::BadRequest, "The tower has no prices");
    // Each further payment in a run takes the next price, and the last price repeats. With 3
    // prices, the fourth payment finds a retry_count of 3 and takes the price at index 2.
    PayConquest(request.Player(), prices.price(std::min(tower.retry_count(), prices.price_size() - 1)));
    tower.set_retry_count(tower.retry_count() + 1);
    tower.set_status(DrawingAgain);
    return {};
}

/// Ends the run and gives the collected rewards. A player who gives up after a mine gets nothing.
protos::Rewards EndRun(Request& request, const protos::StratoConquestTowerIdParam& args) {
    protos::StratoConquestTowerSummary& tower = TowerOf(request, args.tower_id());
    // This is a copy, so it outlives the clearing of the tower's rewards below.
    const protos::Rewards collected =
        tower.status() == Lost ? protos::Rewards() : request.Player().OfOwnTier(tower.rewards());
    if (!IsRunning(tower)) throw Refusal(Codes::BadRequest, "There is no run to end");
    request.Player().Grant(collected);
    tower.set_status("Finished");
    tower.clear_rewards();
    tower.set_current_territory(0);
    tower.set_retry_count(0);
    return collected;
}

}  // namespace

void AddConquestRoutes(Routes& routes) {
    routes.Add("stratoConquestHandler.getSummary", GetConquest);
    routes.Add("stratoConquestHandler.startRun", StartRun);
    routes.Add("stratoConquestHandler.withdrawnCard", WithdrawCard);
    routes.Add("stratoConquestHandler.purchaseKeepPlaying", KeepPlaying);
    routes.Add("stratoConquestHandler.endRun", EndRun);
}

}  // namespace Stratolance::Local
