/*
 * Checks the charges that matches cost: how they are used, return with time, are bought, and are
 * not needed while energy is unlimited or switched off. Recharging happens in frames, so a test
 * first moves the clock and then runs one. A purchase goes through the requestor, which takes the
 * price and fills the charges before the server answers.
 */
#include "data/economy/EnergyData.h"
#include "data/economy/PurchasableData.h"
#include "metagame/Support.h"
#include "metagame/energy/MetagameEnergyCache.h"
#include "metagame/energy/MetagameEnergyRequestor.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/economy/energy.pb.h"

using namespace Stratolance;
using testing::ElementsAre;

namespace {

class MetagameEnergyTest : public MetagameTest {
protected:
    MetagameEnergyTest() {
        Configure(configs.Energy(), R"({"Enabled": true, "MaxCharges": 5, "ChargesPerMatch": 1,
            "FreeRechargeDurationSeconds": 60, "RefillPurchaseId": "energy.refill"})");
        Fill(5);
    }
    void Fill(int charges) {
        protos::Energy message;
        message.set_charges(charges);
        message.set_free_recharge_started_at_unix(Now);
        energy.UpdateCache(message);
    }
    // Initialized before the constructor's body runs, which is needed because Fill already uses it
    // there.
    MetagameEnergyCache& energy = *caches.energy;
};

TEST_F(MetagameEnergyTest, RefillsOverTime) {
    energy.ConsumePvPEnergy();
    energy.ConsumePvPEnergy();
    EXPECT_EQ(energy.Charges(), 3);
    SetTime(Now + 59);
    RunFrame();
    EXPECT_EQ(energy.Charges(), 3);
    EXPECT_EQ(energy.FreeRechargeTimeRemaining(), Engine::TimeSpan::FromSeconds(1));

    // 150 seconds are worth two charges of 60, and a frame adds one at a time: 3 becomes 4, then
    // 5. The third frame adds nothing, since 5 is the maximum, and the recharge start is cleared.
    SetTime(Now + 150);
    for (int expected : {4, 5, 5}) {
        RunFrame();
        EXPECT_EQ(energy.Charges(), expected);
    }
    EXPECT_EQ(energy.FreeRechargeStartedAt(), Engine::DateTime());
}

TEST_F(MetagameEnergyTest, IsRequiredForMatches) {
    Fill(0);
    EXPECT_FALSE(energy.HasEnoughEnergyForPvP());
    energy.UpdateUnlimitedEnergy(Engine::TimeSpan::FromMinutes(10));
    // A second grant extends the first: 10 + 60 minutes make 70, or 4200 seconds. At exactly that
    // time it is over.
    energy.UpdateUnlimitedEnergy(Engine::TimeSpan::FromHours(1));
    EXPECT_EQ(energy.UnlimitedEnergyTimeRemaining(), Engine::TimeSpan::FromMinutes(70));
    EXPECT_TRUE(energy.HasEnoughEnergyForPvP());
    // A match during unlimited energy takes no charge, so the amount stays at zero instead of
    // falling below it.
    energy.ConsumePvPEnergy();
    EXPECT_EQ(energy.Charges(), 0);
    SetTime(Now + 4200);
    EXPECT_FALSE(energy.HasEnoughEnergyForPvP());

    Configure(configs.Energy(), R"({"Enabled": false})");
    EXPECT_TRUE(energy.HasEnoughEnergyForPvP());
}

TEST_F(MetagameEnergyTest, CanBeBoughtWithHardCurrency) {
    Fill(1);
    requestors.energy->BuyRefill(success, failure);
    EXPECT_THAT(failures, ElementsAre("QV-CURR-000"));
    EXPECT_EQ(energy.Charges(), 1);

    // The 30 on top of the configured price must be left over, which shows that exactly the price
    // was taken.
    caches.player->AddHardCurrency(configs.Purchasables().GetProductById("energy.refill")->price.hard + 30, "test");
    requestors.energy->BuyRefill(success, failure);
    EXPECT_EQ(energy.Charges(), 5);
    EXPECT_EQ(caches.player->HardCurrency(), 30);
    Answer(protos::Response());
    EXPECT_EQ(successes, 1);
}

}  // namespace
