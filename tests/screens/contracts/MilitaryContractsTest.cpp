/*
 * Drives the military contracts page and its purchase popup the way a player would, by clicking on
 * views and then reading the player and contract caches. The fixture logs in and loads the
 * contract summary first, because the tests look the treasury up in that cache. Answers arrive
 * while the world runs, so a test waits for a condition with Support::RunUntil before it checks
 * the result. A purchase needs EarnTreasury, Open, ClickOnTreasury and ClickOnPrice in this order.
 */
#include "data/progress/MilitaryContractsData.h"
#include "data/progress/RankData.h"
#include "engine/ui/Layout.h"
#include "engine/ui/MakeView.h"
#include "engine/ui/text/ContentText.h"
#include "engine/ui/text/Text.h"
#include "metagame/contracts/MetagameMilitaryContractsRequestor.h"
#include "screens/ScreenTest.h"
#include "screens/contracts/MilitaryContractsPurchaseViewController.h"
#include "screens/contracts/MilitaryContractsViewController.h"

using namespace Stratolance;

namespace {

class MilitaryContractsTest : public ServedScreenTest {
protected:
    MilitaryContractsTest() {
        LogIn();
        bool received = false;
        requestors.militaryContracts->GetSummary([&] { received = true; });
        Support::RunUntil(world, [&] { return received; });
    }
    /// Gives the player enough experience to unlock the contracts' page and the treasury on it.
    void EarnTreasury() {
        // Takes the higher of the two thresholds, so that one grant passes both: with 500 for the
        // contract and 300 for the page, the player gets 500.
        const int64_t experience =
            std::max(Treasury().xpToUnlockNextLevel, configs.MilitaryContractsData().RemoteConfig().minimumPlayerXp);
        PlayMatches(int(experience));
        caches.player->AddXP(experience);
    }
    void Open() {
        wireframe.PresentViewController(factory.CreateMilitaryContractsViewController());
        Run(40);
    }
    /// Contracts that the player owns come first in the list.
    void ClickOnTreasury(const char* button) {
        // The treasury is second (index 1) while nothing is owned and moves to index 0 once
        // bought. This holds only as long as the player owns no other contract.
        Click(*world.FindAll<MilitaryContractItem>().at(Treasury().IsPurchased() ? 0 : 1), button);
    }
    // Reads the cache at each call, so a test sees the new level as soon as a purchase arrives.
    const MilitaryContract& Treasury() const { return caches.militaryContracts->Contracts().at("treasury"); }
    /// Clicks the price in the popup that sells the contract or its next level.
    void ClickOnPrice() { Click(*world.FindFirst<MilitaryContractsPurchaseView>(), "softButton"); }
};

TEST_F(MilitaryContractsTest, NewPlayersSeeWhenContractsAreUnlocked) {
    Open();
    EXPECT_FALSE(world.FindFirst<MilitaryContractItem>());
    // Stays empty if no text has the wanted name, so the check below fails for a missing message
    // as well as for a blank one.
    std::string message;
    for (const Engine::Text* text : world.FindAll<Engine::Text>()) {
        if (text->Owner().Name() == "notEnoughRanksMessageText") message = text->GetText();
    }
    EXPECT_NE(message, "");
}

TEST_F(MilitaryContractsTest, AreBoughtAndUpgraded) {
    EarnTreasury();
    Open();
    EXPECT_EQ(world.FindAll<MilitaryContractItem>().size(), 3u);
    // Both are read before the purchase, which changes the balance and moves nextLevel on.
    const int64_t before = caches.player->SoftCurrency(), price = Treasury().nextLevel->price.soft;
    ClickOnTreasury("purchaseButton");
    ClickOnPrice();
    Support::RunUntil(world, [&] { return !wireframe.CurrentViewController()->IsPresentingViewController(); });
    EXPECT_EQ(Treasury().currentLevelNumber, 1);
    // With a price of 0 the balance check below would pass even if nothing had been charged.
    EXPECT_GT(price, 0);
    EXPECT_EQ(caches.player->SoftCurrency(), before - price);

    // The next level costs more than the player has.
    caches.player->AddSoftCurrency(-caches.player->SoftCurrency(), "test");
    // Enough experience for the second level, so that the empty purse is what stops the upgrade.
    caches.player->AddXP(Treasury().xpToUnlockNextLevel);
    Run(3);
    ClickOnTreasury("upgradeButton");
    ClickOnPrice();
    Run(10);
    // The popup stays open and presents another screen over itself, while the level remains 1.
    EXPECT_TRUE(wireframe.CurrentViewController()->PresentedViewController()->IsPresentingViewController());
    EXPECT_EQ(Treasury().currentLevelNumber, 1);
}

/// The answer to the purchase was lost, so the popup doesn't know that the server has accepted it.
TEST_F(MilitaryContractsTest, AContractThatIsAlreadyOwnedIsNotOfferedAgain) {
    EarnTreasury();
    Open();
    const int64_t before = caches.player->SoftCurrency(), price = Treasury().nextLevel->price.soft;
    ClickOnTreasury("purchaseButton");
    // Sent past the popup and with empty callbacks, so the popup isn't told about the result.
    requestors.militaryContracts->PurchaseContract("treasury", {}, {});
    Support::RunUntil(world, [&] { return Treasury().IsPurchased(); });
    ClickOnPrice();
    Support::RunUntil(world, [&] { return !wireframe.CurrentViewController()->IsPresentingViewController(); });
    // The price is taken once: 1000 with a price of 200 must leave 800, not 600.
    EXPECT_EQ(caches.player->SoftCurrency(), before - price);
}

TEST_F(MilitaryContractsTest, NoTextIsCutOffInAnyLanguage) {
    // The views now show real translations, whose lengths differ between languages.
    Engine::SetTextSource([](std::string_view key) { return LocalizationManager::GetLocalizedString(key); });
    const auto expectRoom = [](const Engine::Component& view, const std::string& language) {
        // The layout must be up to date before Cut() is asked, because the texts have just
        // changed.
        Engine::LayOutNow(view.Owner());
        for (const Engine::Text* text : view.Owner().GetAllInChildren<Engine::Text>()) {
            EXPECT_FALSE(text->Layout().Cut()) << language << ": " << text->GetText();
        }
    };
    MilitaryContract contract = caches.militaryContracts->Contracts().at("infirmary");
    // The time left is then a long text, and a single narrow digit stands beside it.
    contract.lastTimeCollected = Support::MovedClock::Now().AddSeconds(-143.5 * 60);
    contract.currentLevel.capacity = 7;
    contract.nextLevel->capacity = 8;
    contract.currentLevel.timeToFill = contract.nextLevel->timeToFill;
    LocalizationManager& texts = *LocalizationManager::Instance();
    texts.Initialize();
    for (const auto& language : texts.BuildTimeLanguages()) {
        bool isLoaded = false;
        // The language is selected before loading starts, and the views are made only after its
        // strings have arrived.
        texts.SetSelectedLanguage(language.id);
        texts.StartLoadLanguageStrings([&] { isLoaded = true; });
        Support::RunUntil(world, [&] { return isLoaded; });
        auto& row = Engine::MakeView<MilitaryContractItem>();
        row.Owner().SetActive(true);
        // The buttons are the only place that tells which rank a contract needs.
        for (const Rank& rank : configs.Ranks().Ranks()) {
            contract.xpToUnlockNextLevel = rank.xpNeeded;
            // Level 0 is a contract that is still to be bought, level 1 one that can be upgraded.
            for (const int level : {0, 1}) {
                contract.currentLevelNumber = level;
                row.Setup("", contract, *caches.militaryContracts, "");
                expectRoom(row, language.id);
            }
        }
        auto& upgrade = Engine::MakeView<MilitaryContractsPurchaseView>();
        upgrade.Owner().SetActive(true);
        // The contract still has level 1 and the experience of the last rank from the loop above.
        upgrade.Setup(contract, "", "");
        expectRoom(upgrade, language.id);
        // Both views go at once, so that none is left over when the next language is loaded.
        row.Owner().DestroyNow();
        upgrade.Owner().DestroyNow();
    }
}

}  // namespace
