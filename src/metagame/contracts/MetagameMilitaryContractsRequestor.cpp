#include "metagame/contracts/MetagameMilitaryContractsRequestor.h"

#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/contracts/MetagameMilitaryContractsCache.h"
#include "metagame/rewards/MetagameRewardApplier.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/economy/military_contracts.pb.h"

namespace Stratolance {

using ContractWithRewards = protos::MilitaryContractsDetailsWithRewardsResponse;

void MetagameMilitaryContractsRequestor::GetSummary(OnSuccess<> success, OnFailure failure) {
    auto received = [=, this](const protos::MilitaryContractsSummaryResponse& reply) {
        caches.militaryContracts->UpdateCache(reply);
        if (success) success();
    };
    Fetch<protos::MilitaryContractsSummaryResponse>(pace, 0.1f, "metagame.militaryContractsHandler.getSummary",
                                                    protos::Response(), received, std::move(failure));
}

template <class Reply>
void MetagameMilitaryContractsRequestor::Change(bool& busy, const std::string& method, const std::string& contractId,
                                                std::function<void(const Reply&)> success, OnFailure failure) {
    if (std::exchange(busy, true)) return;
    auto succeeded = [&busy, success = std::move(success)](const Reply& reply) {
        busy = false;
        success(reply);
    };
    auto failed = [&busy, failure = std::move(failure)](const MetagameError& error) {
        busy = false;
        if (failure) failure(error);
    };
    protos::MilitaryContractsPurchaseArgs args;
    args.set_contract_id(contractId);
    Request<Reply>("metagame.militaryContractsHandler." + method, args, succeeded, failed, {.enqueue = false});
}

void MetagameMilitaryContractsRequestor::Debit(const std::string& contractId, std::string_view reason) {
    const MilitaryContract* contract = caches.militaryContracts->Contracts().Find(contractId);
    if (!contract || !contract->nextLevel) return;
    Reward price;
    price.currency.hard = -contract->nextLevel->price.hard;
    price.currency.soft = -contract->nextLevel->price.soft;
    rewardApplier.ApplyReward(price, reason);
}

void MetagameMilitaryContractsRequestor::PurchaseContract(const std::string& contractId, OnSuccess<> success,
                                                          OnFailure failure) {
    auto purchased = [=, this](const protos::ContractDetails& reply) {
        Debit(contractId, "militaryContractPurchase");
        caches.militaryContracts->UpdateCache(contractId, reply);
        if (success) success();
    };
    Change<protos::ContractDetails>(purchasing, "purchase", contractId, purchased, std::move(failure));
}

void MetagameMilitaryContractsRequestor::ClaimContract(const std::string& contractId, OnSuccess<Reward> success,
                                                       OnFailure failure) {
    auto claimed = [=, this](const ContractWithRewards& reply) {
        const Reward reward = Reward::BuildReward(reply.rewards());
        rewardApplier.ApplyReward(reward, "militaryContractClaim");
        caches.militaryContracts->UpdateCache(contractId, reply.contract_details());
        if (success) success(reward);
    };
    Change<ContractWithRewards>(claiming, "claim", contractId, claimed, std::move(failure));
}

void MetagameMilitaryContractsRequestor::UpgradeContract(const std::string& contractId, OnSuccess<Reward> success,
                                                         OnFailure failure) {
    auto upgraded = [=, this](const ContractWithRewards& reply) {
        const Reward reward = Reward::BuildReward(reply.rewards());
        rewardApplier.ApplyReward(reward, "militaryContractClaim");
        Debit(contractId, "militaryContractUpgrade");
        caches.militaryContracts->UpdateCache(contractId, reply.contract_details());
        if (success) success(reward);
    };
    Change<ContractWithRewards>(upgrading, "upgrade", contractId, upgraded, std::move(failure));
}

}  // namespace Stratolance
