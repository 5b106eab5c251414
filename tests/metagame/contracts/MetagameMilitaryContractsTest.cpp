/*
 * Follows a military contract on the client while it is bought, fills up, is collected and is
 * upgraded. The requestor sends these actions and passes the answers on to the contracts cache and
 * to the player's currency. Between answers the reward is computed from the clock, so moving the
 * time is enough to fill a contract. After an upgrade whose answer was lost, the requestor fetches
 * the summary first and compares levels before it buys anything.
 */
#include "metagame/Support.h"
#include "metagame/contracts/MetagameMilitaryContractsCache.h"
#include "metagame/contracts/MetagameMilitaryContractsRequestor.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "protocol/economy/military_contracts.pb.h"

using namespace Stratolance;
using testing::IsEmpty;

using MetagameMilitaryContractsTest = MetagameTest;

static const std::string Handler = "metagame.militaryContractsHandler.";

TEST_F(MetagameMilitaryContractsTest, CanBeBoughtFilledAndCollected) {
    protos::MilitaryContractsSummaryResponse summary;
    protos::ContractDetails& offered = *Protocol::At(*summary.mutable_contracts(), std::string("mine")).mutable_value();
    // The price of a contract that is not owned yet is found in its next level. Buying it takes 40
    // of the 100 soft currency and leaves 60.
    offered.mutable_next_contract_level_config()->mutable_price()->set_soft(40);
    offered.mutable_item()->set_soft(1);
    EXPECT_TRUE(caches.militaryContracts->IsInvalidated());
    requestors.militaryContracts->GetSummary(success, failure);
    world.RunFor(0.2);
    Answer(summary);
    EXPECT_FALSE(caches.militaryContracts->IsInvalidated());
    EXPECT_FALSE(caches.militaryContracts->HasFullContract());

    caches.player->AddSoftCurrency(100, "test");
    protos::ContractDetails bought = offered;
    bought.mutable_contract_status()->set_last_claim(Now + 500);  // The server's clock is ahead.
    bought.mutable_contract_level_config()->set_capacity(100);
    bought.mutable_contract_level_config()->set_time_to_full_capacity(3600);
    requestors.militaryContracts->PurchaseContract("mine", success, failure);
    // The repeated purchase is dropped while the first one waits: the price is taken once, and
    // neither success nor failure is called for it. The two successes at the end belong to the
    // summary and the first purchase.
    requestors.militaryContracts->PurchaseContract("mine", success, failure);
    Answer(bought);
    EXPECT_EQ(caches.player->SoftCurrency(), 60);

    const MilitaryContract& contract = caches.militaryContracts->Contracts().at("mine");
    // The last claim lies 500 seconds in the future. The negative time that results must count as
    // an empty contract, not as a negative reward.
    EXPECT_FALSE(contract.CanCollect());
    EXPECT_TRUE(contract.GetAccumulatedReward().IsEmpty());
    // Filling counts from Now, not from the later time the server gave: 910 of 3600 seconds give
    // 25.27 of 100, cut to 25. Counting from Now + 500 would give only 11.
    SetTime(Now + 910);
    EXPECT_EQ(contract.GetAccumulatedReward().currency.soft, 25);
    EXPECT_TRUE(caches.militaryContracts->GetNextFullContractDueTime());
    // Twice the filling time has passed, yet the reward stops at the capacity of 100.
    SetTime(Now + 7200);
    EXPECT_EQ(contract.GetAccumulatedRewardAmount(), 100);
    EXPECT_TRUE(caches.militaryContracts->HasFullContract());
    EXPECT_FALSE(caches.militaryContracts->GetNextFullContractDueTime()) << "a full contract would silence the others";

    protos::MilitaryContractsDetailsWithRewardsResponse collected;
    *collected.mutable_contract_details() = bought;
    // The claim time moves to the present, which empties the contract again. Without it the
    // contract would still count as full after the claim.
    collected.mutable_contract_details()->mutable_contract_status()->set_last_claim(Now + 7200);
    collected.mutable_rewards()->set_soft(100);
    requestors.militaryContracts->ClaimContract("mine", {}, failure);
    Answer(collected);
    EXPECT_EQ(caches.player->SoftCurrency(), 160);
    EXPECT_FALSE(caches.militaryContracts->HasFullContract());
    EXPECT_EQ(successes, 2);
    EXPECT_THAT(failures, IsEmpty());
}

/// The answer to an upgrade was lost. A second try must not buy the next level unnoticed.
TEST_F(MetagameMilitaryContractsTest, FetchesTheLevelAgainAfterALostAnswer) {
    protos::MilitaryContractsSummaryResponse summary;
    protos::ContractDetails& mine = *Protocol::At(*summary.mutable_contracts(), std::string("mine")).mutable_value();
    mine.mutable_contract_status()->set_level(0);
    mine.mutable_next_contract_level_config()->mutable_price()->set_soft(40);
    caches.militaryContracts->UpdateCache(summary);
    const auto upgrade = [&] {
        requestors.militaryContracts->UpgradeContract("mine", [this](const Reward&) { success(); }, failure);
    };
    const auto refuse = [this](const char* code) {
        client.Refuse(code);
        RunFrame();
    };
    // Compares the whole list, so it also proves that no upgrade was sent along with the summary
    // request.
    const auto isAsked = [&] { return client.Routes() == std::vector<std::string>{Handler + "getSummary"}; };
    upgrade();
    refuse("QNZ-LIB-TIMEOUT");

    // Until the server has answered, nothing is bought and the player can try again.
    for (int i = 0; i < 2; ++i) {
        upgrade();
        ASSERT_TRUE(isAsked());
        refuse("QNZ-LIB-TIMEOUT");
    }
    EXPECT_EQ(failures.size(), 3u);

    upgrade();
    // The lost upgrade did reach the server, which now reports level 1 instead of 0. The waiting
    // attempt ends as the fourth failure and sends no purchase, so the player sees the new level
    // before paying for another.
    mine.mutable_contract_status()->set_level(1);
    Answer(summary);
    EXPECT_THAT(client.requests, IsEmpty());
    EXPECT_EQ(failures.size(), 4u);
    // The server counts levels from zero and currentLevelNumber from one.
    EXPECT_EQ(caches.militaryContracts->Contracts().at("mine").currentLevelNumber, 2);

    // A regular refusal changes nothing, so the next try buys the upgrade.
    upgrade();
    refuse(MetagameClientErrors::NotEnoughCurrency);
    upgrade();
    // The summary still shows level 1, so this time the attempt goes ahead and the upgrade is the
    // only request left.
    Answer(summary);
    EXPECT_THAT(client.Routes(), testing::ElementsAre(Handler + "upgrade"));
    Answer(protos::MilitaryContractsDetailsWithRewardsResponse());
    EXPECT_EQ(successes, 1);
}
