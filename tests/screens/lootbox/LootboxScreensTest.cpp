/*
 * Exercises the loot box screens through their real view controllers, with test data written
 * straight into the caches. A test fills the caches, presents a screen, presses buttons on the
 * views it finds in the world, and lets time run before it looks at the result. Where a screen has
 * sent a request, the test itself plays the server and answers with an empty response, so it
 * decides what the player sees while the answer is still outstanding. The first test needs no
 * screen: it checks the functions that format the drop rates.
 */
#include <gmock/gmock.h>

#include "data/items/LootboxData.h"
#include "libs/clock/AppDateTime.h"
#include "libs/localization/ui/LocalizationWrapper.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/contracts/MetagameMilitaryContractsCache.h"
#include "metagame/deliveries/MetagamePendingDeliveriesCache.h"
#include "metagame/lootboxes/MetagameLootboxCache.h"
#include "protocol/economy/claim_lootbox_rewards.pb.h"
#include "protocol/economy/military_contracts.pb.h"
#include "protocol/economy/purchase_lootbox_instant_open.pb.h"
#include "protocol/economy/start_lootbox_delivery.pb.h"
#include "screens/ScreenTest.h"
#include "screens/lootbox/LootboxDropRatePopupViewController.h"
#include "screens/lootbox/LootboxInventoryViewController.h"
#include "screens/lootbox/LootboxOpeningViewController.h"
#include "screens/lootbox/LootboxPopupViewController.h"
#include "ui/framework/popups/GenericPopupViewController.h"

using namespace Stratolance;
using testing::HasSubstr;
using testing::Not;

namespace {

class LootboxScreensTest : public ScreenTest {
protected:
    // The screen must have put a View into the world by the end of the run, as the result is
    // dereferenced unchecked. The first view of that type is returned, so an older one of the same
    // type must be gone before the call.
    template <class View>
    View& Open(std::unique_ptr<ViewController> screen) {
        wireframe.PresentViewController(std::move(screen));
        Run(40);
        return *world.FindFirst<View>();
    }
};

TEST_F(LootboxScreensTest, ShowTheChancesOfTheBoxsContents) {
    using namespace LootboxDropRates;
    // The expectations below compare English words such as "5 items", so the language is chosen
    // before the texts are initialized.
    Engine::Entity::Create("Texts").Add<Dravo::LocalizationManager>().SetSelectedLanguage("en-US");
    LocalizationWrapper::Initialize({});
    Run(5);
    LootboxRewardsConfig config;
    config.maxSoftCurrency = 250;
    config.minSoftCurrency = 100;
    config.consumablesAmount = 5;
    EXPECT_THAT(FormatCurrencies(config), HasSubstr("100-250"));
    EXPECT_THAT(FormatCurrencies(config), Not(HasSubstr("icon-hard")));
    // An item count alone gives no text: the amount is 5 here, but no rarity is guaranteed yet.
    EXPECT_EQ(FormatGuaranteedItems(config, collections.consumables), "");

    // Two of the five items are now guaranteed to be rare, which leaves 5 - 2 = 3 for the "3 more"
    // below.
    config.guaranteedAmountByRarity["Rare"] = 2;
    config.rarityUpgradeChance["Rare"] = 0.2f;
    config.rarityUpgradeChance["Epic"] = 0.05f;
    const std::string items = FormatGuaranteedItems(config, collections.consumables);
    EXPECT_THAT(items, HasSubstr("5 items"));
    EXPECT_THAT(items, HasSubstr("x2"));
    EXPECT_THAT(items, HasSubstr("3 more"));

    const std::vector<std::string> inBox{"flare_1", "missile_fast_1", "shark_teeth", "golden_wings"};
    // Common has no chance of its own and gets what the upgrades leave: 1 - 0.2 - 0.05 = 0.75.
    // Legendary is not configured and must still be listed with zero. The space before 0.00% keeps
    // a value such as 20.00% from matching.
    const auto chance = [&](const char* rarity) {
        return FormatChanceItemsForRarity(rarity, config, inBox, collections.consumables);
    };
    EXPECT_THAT(chance("Common"), HasSubstr("75.00%"));
    EXPECT_THAT(chance("Rare"), HasSubstr("Shark teeth"));
    EXPECT_THAT(chance("Rare"), Not(HasSubstr("Golden wings")));
    EXPECT_THAT(chance("Legendary"), HasSubstr(" 0.00%"));
    EXPECT_THAT(chance("Legendary"), HasSubstr("Golden wings"));
}

TEST_F(LootboxScreensTest, OpenTheBoxInASlotButNothingForAnEmptySlot) {
    caches.lootboxes->TryAddLootbox({"box", LootboxQuality::Gold}, *caches.player);
    auto& shelf = Open<LootboxInventoryView>(factory.CreateLootboxInventoryViewController());
    auto slot = [&](int index) { return shelf.slots->Owner().Child(index).Get<LootboxSlotView>(); };
    // Stops the test if there are fewer slot views than the inventory allows, because the lines
    // below reach for them by index.
    ASSERT_GE(shelf.slots->Owner().ChildCount(), configs.Lootbox().InventoryLimit());
    // The only box lies in slot 0. The empty slot is pressed first, while no popup can be there
    // from the other one.
    slot(1)->button->Click();
    Run(5);
    EXPECT_FALSE(world.FindFirst<LootboxPopupView>());
    EXPECT_EQ(slot(0)->Owner().GetAllInChildren<Engine::Text>().back()->GetText(), "lootboxUnlock");
    slot(0)->button->Click();
    Run(40);
    auto* popup = world.FindFirst<LootboxPopupView>();
    ASSERT_TRUE(popup);
    EXPECT_FALSE(popup->speedUpButton->Owner().ActiveSelf());
    // While the box is being unlocked, items can shorten the time.
    caches.consumables->Add("skip_lootbox_30m", 1);
    // The delivery and the changed buttons are expected before the server has answered, so the
    // popup may not wait for the response.
    popup->actionButton->Click();
    Run(5);
    EXPECT_TRUE(caches.pendingDeliveries->GetLootboxPendingDelivery());
    EXPECT_TRUE(popup->speedUpButton->Owner().ActiveSelf());
    EXPECT_FALSE(popup->actionButton->Owner().ActiveSelf());

    client.Answer(protos::StartLootboxDeliveryResponse());
    // Ends the waiting time without moving the clock. The same action button, which started the
    // unlocking before, now claims the contents.
    caches.pendingDeliveries->UpdateDelivery("box", AppDateTime::UtcNow(), 0);
    Run(60);
    Click(*popup, "actionButton");
    client.Answer(protos::ClaimLootboxRewardsResponse());
    Run(5);
    EXPECT_TRUE(world.FindFirst<LootboxOpeningView>());
}

TEST_F(LootboxScreensTest, LeadToTheContractsEvenIfTheseArriveLater) {
    auto& shelf = Open<LootboxInventoryView>(factory.CreateLootboxInventoryViewController());
    EXPECT_FALSE(shelf.contractsButton->Owner().ActiveSelf());
    protos::MilitaryContractsSummaryResponse summary;
    summary.add_contracts()->set_key("munitions");
    // The contracts arrive while the shelf is already open. It isn't presented again, so the
    // button must follow the cache.
    caches.militaryContracts->UpdateCache(summary);
    Run(3);
    EXPECT_TRUE(shelf.contractsButton->Owner().ActiveSelf());
}

TEST_F(LootboxScreensTest, TellMembersTheirShorterTime) {
    caches.player->UpdateTier(2);
    caches.player->AddDivAduzPassTime(3600);
    caches.lootboxes->TryAddLootbox({"box", LootboxQuality::Bronze}, *caches.player);
    auto& shelf = Open<LootboxInventoryView>(factory.CreateLootboxInventoryViewController());
    shelf.slots->Owner().Child(0).Get<LootboxSlotView>()->button->Click();
    Run(40);
    EXPECT_THAT(world.FindFirst<LootboxPopupView>()->timeText->GetText(), HasSubstr("3 minutes 30 seconds"));
}

TEST_F(LootboxScreensTest, APlayerWhoCannotPayReturnsToTheScreenBelow) {
    Open<LootboxInventoryView>(factory.CreateLootboxInventoryViewController());
    // Taken before the popup is presented, while the shelf is still the current controller. The
    // last expectation needs it to tell whose child the new popup is.
    ViewController& shelf = *wireframe.CurrentViewController();
    auto made = factory.CreateLootboxPopupViewController();
    made->SetupPurchase(LootboxQuality::Gold);
    shelf.PresentViewController(std::move(made));
    Run(40);
    world.FindFirst<LootboxPopupView>()->actionButton->Click();
    Run(60);
    EXPECT_FALSE(world.FindFirst<LootboxPopupView>());
    ASSERT_TRUE(world.FindFirst<GenericPopupView>());
    // The message must hang on the shelf and not on the loot box popup, which has closed by now.
    EXPECT_EQ(shelf.TopPresentedViewController().ParentViewController(), &shelf);
}

TEST_F(LootboxScreensTest, StayOpenUntilThePurchaseIsShown) {
    // Enough diamonds to pay, unlike in the test above, so that the request is really sent and
    // stays unanswered until the test replies.
    caches.player->UpdatePlayerHardCurrency(1000);
    caches.lootboxes->TryAddLootbox({"box", LootboxQuality::Bronze}, *caches.player);
    auto& shelf = Open<LootboxInventoryView>(factory.CreateLootboxInventoryViewController());
    shelf.slots->Owner().Child(0).Get<LootboxSlotView>()->button->Click();
    Run(40);
    auto* popup = world.FindFirst<LootboxPopupView>();
    ASSERT_TRUE(popup);
    popup->openNowButton->Click();
    Run(5);
    // Closing is tried while the purchase is under way. The long run gives the popup time to
    // vanish if it wrongly obeyed; only the response may lead on to the opening.
    popup->closeButton->Click();
    Run(60);
    ASSERT_TRUE(world.FindFirst<LootboxPopupView>());
    client.Answer(protos::PurchaseLootboxInstantOpenResponse());
    Run(10);
    EXPECT_TRUE(world.FindFirst<LootboxOpeningView>());
}

TEST_F(LootboxScreensTest, WarnIfAllSlotsAreFullUnlessThePlayerDisablesIt) {
    std::vector<bool> flown;
    // The first pass cancels with the option off, the second plays with it on. Only playing may
    // invoke the callback, hence a single true in the list. The run at the end of a pass removes
    // the popup, so that Open finds the new one in the next.
    for (bool plays : {false, true}) {
        auto made = factory.CreateLootboxSlotsFullPopupViewController();
        made->Setup([&](bool avoidDisplay) { flown.push_back(avoidDisplay); });
        auto& popup = Open<LootboxSlotsFullPopupView>(std::move(made));
        popup.avoidShowAgainOption->SetIsOn(plays);
        (plays ? popup.playButton : popup.cancelButton)->Click();
        Run(40);
    }
    EXPECT_THAT(flown, testing::ElementsAre(true));
}

}  // namespace
