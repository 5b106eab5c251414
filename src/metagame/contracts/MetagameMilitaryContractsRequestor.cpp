/*
 * Sends the requests that buy, claim and upgrade military contracts, and applies the answers to
 * the player's balance and to the contract cache. Purchases and upgrades go through BuyLevel,
 * which may fetch the summary first, and then through Change, while claims go straight to Change.
 * The answer handlers report, pay out and debit from the cached contract, and only then overwrite
 * it with the server's details. That order matters, because they read the old levels. The caller's
 * success callback runs last, when the cache is up to date.
 */
#include "metagame/contracts/MetagameMilitaryContractsRequestor.h"

#include "analytics/AnalyticsManager.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/contracts/MetagameMilitaryContractsCache.h"
#include "metagame/rewards/MetagameRewardApplier.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/economy/military_contracts.pb.h"

namespace Stratolance {

using ContractWithRewards = protos::MilitaryContractsDetailsWithRewardsResponse;

constexpr const char* SummaryRoute = "metagame.militaryContractsHandler.getSummary";

// Takes the level separately, because a claim reports the current level, while a purchase or an
// upgrade reports the next one. Only the first entry of the item's dictionary is named, or an
// empty string if there is none.
static AnalyticsManager::ContractLevel ReportOf(const std::string& contractId, const MilitaryContract& contract,
                                                const MilitaryContractLevelConfig& level) {
    const auto item = contract.item.ToRewardsDictionary();
    return {contractId,       item.empty() ? "" : item.begin()->first,
            level.capacity,   level.timeToFill,
            level.price.hard, level.price.soft};
}

void MetagameMilitaryContractsRequestor::GetSummary(OnSuccess<> success, OnFailure failure) {
    auto received = [=, this](const protos::MilitaryContractsSummaryResponse& reply) {
        caches.militaryContracts->UpdateCache(reply);
        success();
    };
    Fetch<protos::MilitaryContractsSummaryResponse>(pace, 0.1f, SummaryRoute, protos::Response(), received,
                                                    std::move(failure));
}

// Sends one of the contract actions, which differ in the method name but take the same arguments.
// Each action has its own busy flag, so a pending claim doesn't hold back an upgrade.
template <class Reply>
bool MetagameMilitaryContractsRequestor::Change(bool& busy, const std::string& method, const std::string& contractId,
                                                OnSuccess<Reply> success, OnFailure failure) {
    protos::MilitaryContractsPurchaseArgs args;
    args.set_contract_id(contractId);
    return RequestOnce<Reply>(busy, "metagame.militaryContractsHandler." + method, args, std::move(success),
                              std::move(failure), {.enqueue = false});
}

template <class Reply>
bool MetagameMilitaryContractsRequestor::BuyLevel(bool& busy, const std::string& method, const std::string& contractId,
                                                  OnSuccess<Reply> success, OnFailure failure) {
    // Can run after BuyLevel has returned, so busy must refer to a member of the requestor and not
    // to a local variable.
    auto buy = [=, this, &busy] {
        // The purchase may have succeeded, with only the answer lost.
        auto failed = [=, this](const MetagameError& error) {
            // Sends the next attempt through the comparison below, which finds out whether the
            // level was bought after all.
            caches.militaryContracts->Invalidate();
            failure(error);
        };
        return Change<Reply>(busy, method, contractId, success, failed);
    };
    if (!caches.militaryContracts->IsInvalidated()) return buy();
    // The level is captured before the request is sent. Example: the cache says level 2, and the
    // answer to an upgrade to 3 was lost. The next attempt captures 2, receives 3 and fails with
    // BadRequest instead of paying for level 4.
    auto compare = [=, this, level = LevelOf(contractId)](const protos::MilitaryContractsSummaryResponse& reply) {
        caches.militaryContracts->UpdateCache(reply);
        if (LevelOf(contractId) != level) return Fail(failure, MetagameClientErrors::BadRequest);
        buy();
    };
    // The result only tells whether the summary was requested. The purchase follows later, or not
    // at all if the level has changed.
    return RequestOnce<protos::MilitaryContractsSummaryResponse>(busy, SummaryRoute, protos::Response(), compare,
                                                                 failure, {.enqueue = false});
}

const MilitaryContract* MetagameMilitaryContractsRequestor::Find(const std::string& contractId) const {
    return caches.militaryContracts->Contracts().Find(contractId);
}

// A contract that isn't in the cache counts as level 0, like one that the player hasn't bought.
int MetagameMilitaryContractsRequestor::LevelOf(const std::string& contractId) const {
    const MilitaryContract* contract = Find(contractId);
    return contract ? contract->currentLevelNumber : 0;
}

void MetagameMilitaryContractsRequestor::Collect(const std::string& contractId, const Reward& reward) {
    if (reward.IsEmpty()) return;
    const auto amounts = reward.ToRewardsDictionary();
    const MilitaryContract* contract = Find(contractId);
    if (contract && !amounts.empty()) {
        // Reports the level that produced the items, so the cache must not have been updated yet.
        // Only the first amount is sent.
        AnalyticsManager::CollectedMilitaryContractRewards(ReportOf(contractId, *contract, contract->currentLevel),
                                                           contract->currentLevelNumber, int(amounts.begin()->second));
    }
    // The player gets the reward even if the contract isn't in the cache. Only the event depends
    // on it.
    rewardApplier.ApplyReward(reward, "militaryContractClaim");
}

// Must run before the cache receives the new details, because they replace nextLevel. Example: at
// level 1, with level 2 priced at 50 soft, this applies -50 soft. After the update, it would
// charge the price of level 3, or nothing if level 2 is the last.
void MetagameMilitaryContractsRequestor::Debit(const std::string& contractId, std::string_view reason) {
    const MilitaryContract* contract = Find(contractId);
    if (!contract || !contract->nextLevel) return;
    Reward price;
    price.currency.hard = -contract->nextLevel->price.hard;
    price.currency.soft = -contract->nextLevel->price.soft;
    rewardApplier.ApplyReward(price, reason);
}

bool MetagameMilitaryContractsRequestor::PurchaseContract(const std::string& contractId, OnSuccess<> success,
                                                          OnFailure failure) {
    auto purchased = [=, this](const protos::ContractDetails& reply) {
        // Until the update below, nextLevel is still the level that was just bought.
        const MilitaryContract* contract = Find(contractId);
        if (contract && contract->nextLevel) {
            AnalyticsManager::PurchasedMilitaryContract(ReportOf(contractId, *contract, *contract->nextLevel));
        }
        Debit(contractId, "militaryContractPurchase");
        caches.militaryContracts->UpdateCache(contractId, reply);
        success();
    };
    return BuyLevel<protos::ContractDetails>(purchasing, "purchase", contractId, purchased, std::move(failure));
}

bool MetagameMilitaryContractsRequestor::ClaimContract(const std::string& contractId, OnSuccess<Reward> success,
                                                       OnFailure failure) {
    auto claimed = [=, this](const ContractWithRewards& reply) {
        const Reward reward = Reward::BuildReward(reply.rewards());
        Collect(contractId, reward);
        caches.militaryContracts->UpdateCache(contractId, reply.contract_details());
        success(reward);
    };
    return Change<ContractWithRewards>(claiming, "claim", contractId, claimed, std::move(failure));
}

bool MetagameMilitaryContractsRequestor::UpgradeContract(const std::string& contractId, OnSuccess<Reward> success,
                                                         OnFailure failure) {
    auto upgraded = [=, this](const ContractWithRewards& reply) {
        const Reward reward = Reward::BuildReward(reply.rewards());
        Collect(contractId, reward);
        const MilitaryContract* contract = Find(contractId);
        if (contract && contract->nextLevel) {
            // The cached number is still the old one, so an upgrade from level 2 reports 2 + 1 =
            // 3.
            AnalyticsManager::UpgradedMilitaryContract(ReportOf(contractId, *contract, *contract->nextLevel),
                                                       contract->currentLevelNumber + 1);
        }
        Debit(contractId, "militaryContractUpgrade");
        caches.militaryContracts->UpdateCache(contractId, reply.contract_details());
        success(reward);
    };
    return BuyLevel<ContractWithRewards>(upgrading, "upgrade", contractId, upgraded, std::move(failure));
}

}  // namespace Stratolance
