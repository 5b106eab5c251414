/*
 * Sells contracts that produce an item over time, and hands out what they have produced. Nothing
 * runs in the background: the record holds the level and the time of the last claim, and
 * CollectProduce works out the produce from the time that has passed. Purchases and upgrades pay
 * through PayLevel, which wants enough XP as well as the price. Claims and upgrades collect
 * through CollectProduce, and their replies describe the contract as it is afterwards.
 */
#include "data/progress/MilitaryContractsData.h"
#include "protocol/account_match/base.pb.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/Routes.h"

namespace Stratolance::Local {
namespace {

const ContractOffer& ContractOf(const Request& request, const std::string& id) {
    for (auto& contract : request.content.contracts) {
        if (contract.id == id) return contract;
    }
    throw Refusal(Codes::InvalidProduct, "There is no contract " + id);
}

protos::ContractLevelConfig DescribeLevel(const ContractLevelOffer& level) {
    protos::ContractLevelConfig config;
    config.set_capacity(level.capacity);
    config.set_time_to_full_capacity(level.hours * 3600);
    config.mutable_price()->set_hard(level.hard);
    config.mutable_price()->set_soft(level.soft);
    return config;
}

// Null means that the player hasn't bought the contract.
const protos::ContractStatus* StatusOf(const Account& player, const std::string& id) {
    auto entry = Protocol::Find(player.record.contracts(), id);
    return entry ? &entry->value() : nullptr;
}

/// Returns the contract's highest level if the player's one was removed from the configuration.
const ContractLevelOffer& LevelOf(const ContractOffer& contract, const protos::ContractStatus& status) {
    // Levels count from 0, so with 3 levels a stored level of 4 gives the entry at index 2. A
    // contract needs at least one level, or the subtraction would wrap around.
    return contract.levels[std::min(size_t(status.level()), contract.levels.size() - 1)];
}

protos::ContractDetails DescribeContract(const Account& player, const ContractOffer& contract) {
    protos::ContractDetails details;
    // Without a status, the next level is 0, which is the one that PurchaseContract sells. On the
    // highest level, the fields of the next one stay unset: with 3 levels, a status of level 2
    // makes this 3.
    size_t next = 0;
    if (const protos::ContractStatus* status = StatusOf(player, contract.id)) {
        *details.mutable_contract_status() = *status;
        *details.mutable_contract_level_config() = DescribeLevel(LevelOf(contract, *status));
        next = size_t(status->level()) + 1;
    }
    if (next < contract.levels.size()) {
        *details.mutable_next_contract_level_config() = DescribeLevel(contract.levels[next]);
        details.set_xp_to_unlock(contract.levels[next].xp);
    }
    *details.mutable_item() = player.OfOwnTier(contract.item.AsRewards());
    Protocol::Set(*details.mutable_display_info(), "TitleLocalizationKey", contract.titleKey);
    return details;
}

protos::MilitaryContractsSummaryResponse GetContracts(Request& request, const protos::Response&) {
    protos::MilitaryContractsSummaryResponse reply;
    for (auto& contract : request.content.contracts) {
        Protocol::Set(*reply.mutable_contracts(), contract.id, DescribeContract(request.Player(), contract));
    }
    return reply;
}

/// Charges the price of a level, which is counted from 0. Throws a Refusal if the player can't buy it.
void PayLevel(Request& request, const ContractOffer& contract, size_t level) {
    Account& player = request.Player();
    // Both checks come before the first debit, so a level that is missing or locked costs nothing.
    if (level >= contract.levels.size()) throw Refusal(Codes::BadRequest, "The contract has no higher level");
    if (player.XP() < contract.levels[level].xp) throw Refusal(Codes::NotEnoughRank, "The contract is locked");
    player.Debit(CurrencyType::Hard, contract.levels[level].hard);
    player.Debit(CurrencyType::Soft, contract.levels[level].soft);
}

protos::ContractDetails PurchaseContract(Request& request, const protos::MilitaryContractsPurchaseArgs& args) {
    Account& player = request.Player();
    const ContractOffer& contract = ContractOf(request, args.contract_id());
    // A second purchase would replace the status and put the contract back to level 0.
    if (StatusOf(player, contract.id)) throw Refusal(Codes::BadRequest, "The player has that contract");
    PayLevel(request, contract, 0);
    protos::ContractStatus status;
    status.set_id(contract.id);
    status.set_contract_id(contract.id);
    // Production starts at the purchase, so there is nothing to claim yet. The level is left at
    // its default of 0, the one just paid for.
    status.set_last_claim(UnixNow());
    Protocol::Set(*player.record.mutable_contracts(), contract.id, status);
    return DescribeContract(player, contract);
}

protos::ContractStatus& OwnedContract(Account& player, const std::string& id) {
    if (auto entry = Protocol::Find(*player.record.mutable_contracts(), id)) return *entry->mutable_value();
    throw Refusal(Codes::BadRequest, "The player has no contract " + id);
}

/// Gives the player what the contract has produced since the last time.
protos::Rewards CollectProduce(Account& player, const ContractOffer& contract) {
    protos::ContractStatus& status = OwnedContract(player, contract.id);
    const ContractLevelOffer& level = LevelOf(contract, status);
    // With a capacity of 10 in 8 hours, a claim after 2 hours has a share of 7200 / 28800 = 0.25,
    // and the 2.5 units are cut to 2. The clamp below ends production at full capacity. The
    // minimum of 1 second avoids a division by zero for a level of 0 hours.
    const double share = double(UnixNow() - status.last_claim()) / double(std::max<int64_t>(level.hours * 3600, 1));
    const int units = int(std::clamp(share, 0.0, 1.0) * double(level.capacity));
    // A claim that is too early for a whole unit leaves the time alone. Otherwise, frequent claims
    // would keep resetting it and the contract would never yield anything.
    if (units > 0) status.set_last_claim(UnixNow());
    SimpleRewardOffer produce = contract.item;
    produce.amount *= units;
    const protos::Rewards rewards = units > 0 ? player.OfOwnTier(produce.AsRewards()) : protos::Rewards();
    player.Grant(rewards);
    return rewards;
}

protos::MilitaryContractsDetailsWithRewardsResponse ClaimContract(Request& request,
                                                                  const protos::MilitaryContractsPurchaseArgs& args) {
    const ContractOffer& contract = ContractOf(request, args.contract_id());
    protos::MilitaryContractsDetailsWithRewardsResponse reply;
    *reply.mutable_rewards() = CollectProduce(request.Player(), contract);
    *reply.mutable_contract_details() = DescribeContract(request.Player(), contract);
    return reply;
}

protos::MilitaryContractsDetailsWithRewardsResponse UpgradeContract(Request& request,
                                                                    const protos::MilitaryContractsPurchaseArgs& args) {
    Account& player = request.Player();
    const ContractOffer& contract = ContractOf(request, args.contract_id());
    // Comes first because it throws if the contract isn't owned or has no higher level, and
    // nothing has been collected by then.
    PayLevel(request, contract, size_t(OwnedContract(player, contract.id).level()) + 1);
    protos::MilitaryContractsDetailsWithRewardsResponse reply;
    *reply.mutable_rewards() = CollectProduce(player, contract);
    protos::ContractStatus& status = OwnedContract(player, contract.id);
    // The level rises only after CollectProduce, which has to use the old level's capacity and
    // hours. The time is then reset even if there was no whole unit, so the new level starts
    // empty.
    status.set_level(status.level() + 1);
    status.set_last_claim(UnixNow());
    *reply.mutable_contract_details() = DescribeContract(player, contract);
    return reply;
}

}  // namespace

void KeepContracts(const ServerContent&, Account& player, const PlayersClock& clock) {
    for (auto& contract : *player.record.mutable_contracts()) {
        protos::ContractStatus& status = *contract.mutable_value();
        // A last claim in the future would make the share in CollectProduce negative, and the
        // contract would yield nothing until the time had caught up.
        status.set_last_claim(clock.NotAhead(status.last_claim()));
    }
}

void AddContractRoutes(Routes& routes) {
    routes.Add("militaryContractsHandler.getSummary", GetContracts);
    routes.Add("militaryContractsHandler.purchase", PurchaseContract);
    routes.Add("militaryContractsHandler.claim", ClaimContract);
    routes.Add("militaryContractsHandler.upgrade", UpgradeContract);
}

}  // namespace Stratolance::Local
