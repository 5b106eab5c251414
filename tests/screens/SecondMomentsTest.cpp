/*
 * Runs screens against a local server and checks that the player's money, items and clan stay
 * right when time passes or clicks repeat. A test usually brings the player into a state with
 * requests, opens a page, then moves the clock or clicks twice while a question or an answer is
 * pending. Afterwards it compares the client's caches with the expected amounts, and often with
 * what the server tells a second client. WaitForServer has to come before such comparisons
 * whenever an answer may still be on its way.
 */
#include <array>
#include <thread>

#include "core/utilities/ClanUtils.h"
#include "data/events/EventsData.h"
#include "data/game/ConstantsData.h"
#include "libs/clock/AppDateTime.h"
#include "metagame/aircraft/MetagameAircraftRequestor.h"
#include "metagame/arena/MetagameArenaCache.h"
#include "metagame/arena/MetagameArenaRequestor.h"
#include "metagame/clans/MetagameClanCache.h"
#include "metagame/clans/MetagameClanRequestor.h"
#include "metagame/conquest/MetagameStratoConquestCache.h"
#include "metagame/conquest/MetagameStratoConquestRequestor.h"
#include "metagame/consumables/MetagameConsumableRequestor.h"
#include "metagame/decals/MetagameDecalRequestor.h"
#include "metagame/decals/MetagameDecalsCache.h"
#include "metagame/lootboxes/MetagameLootboxRequestor.h"
#include "screens/arena/ArenaSquadViewController.h"
#include "screens/clans/ClanViewController.h"
#include "screens/customization/CustomizationViewController.h"
#include "screens/inventory/InventoryViewController.h"
#include "screens/inventory/MetaItemShortcutPopupViewController.h"
#include "screens/leaderboard/LeaderboardViewController.h"
#include "screens/lootbox/LootboxPopupViewController.h"
#include "screens/profile/PlayerProfileViewController.h"
#include "screens/rewards/ArrivalTest.h"
#include "screens/store/StoreViewController.h"
#include "screens/workshop/AircraftStoreViewController.h"
#include "screens/workshop/UpgradeStoreViewController.h"
#include "screens/workshop/WorkshopViewController.h"
#include "ui/framework/popups/GenericPopupViewController.h"

using namespace Stratolance;

namespace {

/// Tests what happens after a screen has opened: time passes while a question is open, the player clicks twice, or a
/// page below is shown again.
class SecondMomentsTest : public ArrivalTest {
protected:
    // All in seconds, as the moved clock counts them.
    static constexpr int64_t Minute = 60, Hour = 60 * Minute, Day = 24 * Hour;

    SecondMomentsTest() {
        GetRich();
        Engine::Json rules = configs.Constants().ToJson();
        // Every purchase asks for confirmation.
        rules["MinHardValueToConfirmPurchase"] = rules["MinSoftValueToConfirmPurchase"] = 0;
        configs.Constants().SetDefault(rules);
    }
    // This runs after every test of the fixture, so a request that the server refuses fails a test
    // even if its own checks pass.
    ~SecondMomentsTest() override { EXPECT_EQ(app.restarts, 0) << "the server refused a request"; }

    template <class View>
    View& Open(std::unique_ptr<ViewController> page) {
        // The 60 frames are 1.2 seconds of the world's time, in which the page can settle. The
        // view is then looked up by type, so the page must really contain a View.
        wireframe.PresentViewController(std::move(page));
        Run(60);
        return *world.FindFirst<View>();
    }
    /// Lets time pass while the connection stays open.
    void Pass(int64_t seconds) {
        // The clock jumps in one step and only five frames follow. The world's animations
        // therefore advance by 0.1 seconds, however many hours pass.
        Support::MovedClock::seconds += seconds;
        Run(5);
    }
    static int64_t Now() { return Support::MovedClock::Now().ToUnixSeconds(); }
    /// Waits until all earlier requests are answered.
    void WaitForServer() {
        // The boxes don't matter here. This request is sent last, so its answer shows that the
        // ones before it have been handled, and the 40 frames let the views follow.
        Finish("boxes", [&](auto done, auto failed) { requestors.lootbox->GetLootboxes(done, failed); });
        Run(40);
    }
    void Agree() {
        // A failed assertion leaves only this function, not the test that called it.
        ASSERT_TRUE(IsAsked());
        Click(*wireframe.TopMostViewController()->View(), "rightButtonComponent");
    }
    static Engine::Button& ButtonIn(const Engine::Component& view, std::string_view name) {
        for (auto* button : view.Owner().GetAllInChildren<Engine::Button>()) {
            if (button->Owner().Name() == name) return *button;
        }
        throw std::runtime_error("There is no " + std::string(name));
    }
    static std::string TextsOf(const Engine::Component& view) {
        std::string texts;
        for (auto* text : view.Owner().GetAllInChildren<Engine::Text>()) texts += text->GetText() + "\n";
        return texts;
    }
    // Any generic popup on top counts as a question, also one that only tells something.
    bool IsAsked() { return dynamic_cast<GenericPopupView*>(wireframe.TopMostViewController()->View()); }
    /// Clicks as a person does, so that the server's answer arrives in between.
    void ClickTwice(const Engine::Component& widget) {
        // The place is worked out once, before the first click. If that click replaces the widget
        // with another one, the second click hits the newcomer, which is what these tests are
        // after. Corners at (100, 40) and (300, 80) give (200, 60).
        const auto corners = Engine::RectTransform::Of(widget.Owner()).WorldCorners();
        for (int i = 0; i < 2; ++i) {
            Engine::InterfaceInput::Of(world).Click(
                {(corners[0].x + corners[2].x) / 2, (corners[0].y + corners[2].y) / 2});
            // A hundred frames advance the world by only 0.1 seconds, so the clicks stay close
            // together for the game. The sleeps give the server at least as much real time to
            // answer the first one.
            for (int frame = 0; frame < 100; ++frame) {
                world.RunFrame(0.001);
                std::this_thread::sleep_for(std::chrono::milliseconds(1));
            }
        }
        WaitForServer();
    }
    int64_t Diamonds() const { return caches.player->HardCurrency(); }
    // Asks through a client of its own, so a mistake in the test's caches can't hide itself.
    int64_t DiamondsOnTheServer() { return PlayedGame(world, server).caches.player->HardCurrency(); }
    OwnedLootbox GetBox() {
        for (;;) {
            for (const OwnedLootbox& box : caches.lootboxes->Lootboxes()) {
                if (box.quality != LootboxQuality::Tutorial) return box;  // The tutorial's box opens immediately.
            }
            // Each round plays a won match, which also moves the clock by four minutes. PlayMatch
            // leaves the caches alone, so WaitForServer has to fetch the boxes before the next
            // look.
            PlayMatch(900, true);
            WaitForServer();
        }
    }
};

TEST_P(SecondMomentsTest, UpgradesCostWhatTheServerChargesOnConfirmation) {
    // The jet rush ends while the question is open.
    const auto events = configs.Events().JetRushConfig(caches.player->Server());
    const auto& rush = *events;
    while (!rush.IsAvailable()) Pass(Hour);
    // Stops one minute before the end: if the rush has 7200 seconds left, 7140 pass. The two
    // minutes that pass during the question then cross the end.
    Pass(rush.liveOpsInfo->GetEndDate(AppDateTime::UtcNow()).ToUnixSeconds() - Now() - Minute);
    ASSERT_TRUE(rush.IsAvailable());
    auto workshop = factory.CreateWorkshopViewController();
    workshop->SetInitialTab(WorkshopView::TabUpgrades);
    auto& store = Open<UpgradeStoreView>(std::move(workshop));
    // The same button orders an upgrade or speeds up its delivery, depending on the state of the
    // part. Part 0 is the cockpit and part 1 the fuselage.
    const auto act = [&](size_t part) {
        store.parts[part]->actionButton->Click();
        Run(40);
    };
    const int64_t coins = caches.player->SoftCurrency();
    act(0);
    Pass(2 * Minute);
    Agree();
    // The first consent was given to the price of the rush, so it must not buy anything. The next
    // Agree answers a new question with the regular price.
    EXPECT_EQ(caches.player->SoftCurrency(), coins) << "the upgrade has become more expensive";
    Agree();
    WaitForServer();
    const Aircraft& jet = *configs.Aircrafts().GetAircraftById(caches.aircrafts->SelectedAircraftId());
    EXPECT_EQ(caches.player->SoftCurrency(), coins - jet.GetUpgrade("cockpit", 2)->purchaseInfo.soft);
    Pass(Minute);
    // No question is expected here. The second level has to be delivered before the next click can
    // order the third one, which the test looks for at the end.
    act(0);
    WaitForServer();

    // The player confirms a faster delivery after most of the time, or all of it, has passed.
    act(0);
    Agree();
    act(0);
    Pass(50 * Minute);
    Agree();
    WaitForServer();
    act(1);
    Agree();
    WaitForServer();  // an order that isn't answered is never complete
    act(1);
    Pass(Minute);
    // Counted after the minute has passed but before the consent, so that only a charge for the
    // finished delivery could change it.
    const int64_t diamonds = Diamonds();
    Agree();
    WaitForServer();
    EXPECT_EQ(Diamonds(), diamonds) << "the delivery was already complete";
    const auto& levels = caches.aircrafts->SelectedAircraft()->upgrades;
    EXPECT_EQ(levels.at("cockpit"), 3);
    EXPECT_EQ(levels.at("fuselage"), 2);
    ExpectThatTheServerAgrees();
}

TEST_P(SecondMomentsTest, ABoxCostsWhatRemainsOfItsTime) {
    auto popup = factory.CreateLootboxPopupViewController();
    const OwnedLootbox box = GetBox();
    popup->Setup(box);
    auto& view = Open<LootboxPopupView>(std::move(popup));
    const int64_t before = Diamonds();
    // After the first click, a button that opens the box for diamonds appears in the same place.
    ClickTwice(*view.actionButton);
    // The second click landed on the new button but was ignored: it neither asked nor paid. The
    // pending delivery below proves that the first click did work.
    EXPECT_FALSE(IsAsked());
    EXPECT_EQ(Diamonds(), before);
    ASSERT_TRUE(caches.pendingDeliveries->GetLootboxPendingDelivery());
    view.openNowButton->Click();
    Run(40);
    // The question stays open while the remaining time shrinks, and with it the price. Should the
    // client subtract the old price, its diamonds would differ from the server's at the end.
    Pass(10 * Minute);
    Agree();
    Support::RunUntil(world, [&] { return !caches.lootboxes->GetById(box.id); });
    EXPECT_EQ(Diamonds(), DiamondsOnTheServer());
}

TEST_P(SecondMomentsTest, ABoxShowsItsNormalContentsAfterTheSupplyRush) {
    while (!configs.Events().SupplyRushConfig()->IsAvailable()) Pass(Hour);
    const auto open = [&]() -> LootboxPopupView& {
        auto popup = factory.CreateLootboxPopupViewController();
        popup->SetupPurchase(LootboxQuality::Gold);
        return Open<LootboxPopupView>(std::move(popup));
    };
    LootboxPopupView& view = open();
    const std::string during = TextsOf(*view.contents);
    while (configs.Events().SupplyRushConfig()->IsAvailable()) Pass(Hour);
    Run(60);
    const std::string after = TextsOf(*view.contents);
    // The popup that stayed open must have changed by itself; comparing it only with a later one
    // would not show that.
    EXPECT_NE(after, during);
    EXPECT_EQ(after, TextsOf(*open().contents));
}

TEST_P(SecondMomentsTest, ADecalThatExpiresDuringTheQuestionIsNotReplaced) {
    const auto buy = [&](const char* aircraft) {
        Finish(aircraft, [&](auto done, auto failed) {
            requestors.purchase->PurchaseAircraft(*configs.Aircrafts().GetAircraftById(aircraft), done, failed);
        });
    };
    buy("titan");
    // One decal gets attached and the other stays in stock. Without a spare one, an unwanted
    // replacement could not be noticed.
    for (int i = 0; i < 2; ++i) {
        Finish("decal", [&](auto done, auto failed) { requestors.purchase->PurchaseDecal("bullseye", done, failed); });
    }
    requestors.decal->SelectDecal("bullseye");
    WaitForServer();
    const int stock = caches.consumables->GetAmount("bullseye");
    ASSERT_GT(stock, 0);
    // Takes whichever of the two is not selected, so the decal was attached while another aircraft
    // was the current one.
    requestors.aircraft->SelectAircraft(caches.aircrafts->SelectedAircraftId() == "titan" ? "dart" : "titan");
    auto workshop = factory.CreateWorkshopViewController();
    workshop->SetInitialTab(WorkshopView::TabCustomization);
    auto& view = Open<CustomizationView>(std::move(workshop));
    for (auto* card : view.decalScrollView->Content()->Owner().GetAllInChildren<CustomizationItem>()) {
        if (card->ItemId() == "bullseye") card->ItemSelected("bullseye");
    }
    Run(40);
    view.useButton->Click();
    Run(40);
    // A decal that expires in 3600 seconds makes 3660 pass, so it is gone for a minute when the
    // player agrees to use it.
    Pass(caches.decals->GetDecalById("bullseye")->expiresAt.ToUnixSeconds() - Now() + Minute);
    Agree();
    WaitForServer();
    // The consent was for the attached decal. Taking one from the stock needs a question of its
    // own, which is checked next.
    EXPECT_EQ(caches.consumables->GetAmount("bullseye"), stock);
    EXPECT_TRUE(IsAsked()) << "asks whether to attach a new one";
    ExpectThatTheServerAgrees();
}

TEST_P(SecondMomentsTest, FreeRunsAndAttemptsReturnAtMidnight) {
    // Days are counted in UTC. At 23:30 the remainder is 84600 and 1800 seconds are left; the next
    // line then moves on to 00:30, so that midnight can't come before the test wants it.
    const auto untilMidnight = [] { return Day - Now() % Day; };
    if (untilMidnight() < Hour) Pass(Hour);
    Finish("towers", [&](auto done, auto failed) { requestors.stratoConquest->GetSummary(done, failed); });
    const std::string tower = caches.stratoConquest->Towers().begin()->first;
    const auto play = [&] {
        Finish("start", [&](auto done, auto failed) { requestors.stratoConquest->StartRun(tower, done, failed); });
        Finish("end", [&](auto done, auto failed) { requestors.stratoConquest->EndRun(tower, done, failed); });
    };
    const auto freeRuns = [&] { return caches.stratoConquest->FindTower(tower)->FreeRunsAvailable(); };
    const auto most = freeRuns();
    while (freeRuns() > 0) play();

    Finish("arena", [&](auto done, auto failed) { requestors.arena->GetArena(done, failed); });
    const auto attempts = [&] { return caches.arena->ArenaInfo()->GetDailyMatchCountData(); };
    // The rival is read again for every fight, since the lineup in the cache may have changed with
    // the last one.
    while (attempts().CanPlay()) {
        const std::string rival = caches.arena->ArenaInfo()->challengeLineup.front().id;
        Finish("fight", [&](auto done, auto failed) { requestors.arena->SimulateMatch(rival, done, failed); });
    }
    wireframe.PresentViewController(factory.CreateArenaPurchaseAttemptPopup(attempts().paidAttemptCost));
    Run(40);

    // Midnight passes while the player is still being asked to pay for another attempt.
    Pass(untilMidnight() + 5);
    const int64_t before = Diamonds();
    Agree();
    // No request for the towers was made after midnight, so the client must have worked out the
    // new day itself.
    EXPECT_EQ(freeRuns(), most);
    Finish("start", [&](auto done, auto failed) { requestors.stratoConquest->StartRun(tower, done, failed); });
    // Neither the attempt nor the run may cost diamonds: both are free again, although the popup
    // still offered the paid one.
    EXPECT_EQ(Diamonds(), before);
    EXPECT_EQ(DiamondsOnTheServer(), before);
}

TEST_P(SecondMomentsTest, ADoubleClickDoesOnlyOneThing) {
    auto& shop = Open<StoreView>(factory.CreateStoreViewController());
    Support::RunUntil(world, [&] { return shop.IsSet(); });
    // ClickTwice needs a place on the screen, so the cell has to be scrolled into view first.
    shop.SnapTo(StoreCellType::Missiles);
    Run(50);
    const int64_t diamonds = Diamonds();
    constexpr const char* Missiles = "consumable.missile.missile_auto_aim";
    ClickTwice(shop.FindCell(Missiles)->BuyButton());
    const Product& product = *configs.Purchasables().GetProductById(Missiles);
    // Exactly one price is gone; a second purchase would subtract it twice.
    EXPECT_EQ(Diamonds(), diamonds - product.price.Value(caches.player->Tier()));

    // "Remove" and "Add" appear in the same place.
    Finish("titan", [&](auto done, auto failed) {
        requestors.purchase->PurchaseAircraft(*configs.Aircrafts().GetAircraftById("titan"), done, failed);
    });
    Finish("arena", [&](auto done, auto failed) { requestors.arena->GetArena(done, failed); });
    auto& squad = Open<ArenaSquadView>(factory.CreateArenaSquadViewController());
    squad.aircraftScroller->Content()->Owner().GetAllInChildren<AircraftItem>().back()->ItemSelected("titan");
    Run(60);
    const auto flies = [&] { return caches.arena->ArenaInfo()->squad.FindAircraft("titan").has_value(); };
    // If the second click counted, it would remove the aircraft that the first one has just added.
    // Further down the same is tried the other way round.
    ClickTwice(*squad.addButton);
    EXPECT_TRUE(flies());
    Run(30);
    ClickTwice(*squad.removeButton);
    EXPECT_FALSE(flies());
    ExpectThatTheServerAgrees();
}

TEST_P(SecondMomentsTest, ADoubleClickOrdersOnlyOneUpgrade) {
    Engine::Json rules = configs.Constants().ToJson();
    // Undoes the fixture's rule: below a million no question comes up, so both clicks reach the
    // button itself.
    rules["MinHardValueToConfirmPurchase"] = rules["MinSoftValueToConfirmPurchase"] = 1'000'000;
    configs.Constants().SetDefault(rules);
    auto workshop = factory.CreateWorkshopViewController();
    workshop->SetInitialTab(WorkshopView::TabUpgrades);
    auto& store = Open<UpgradeStoreView>(std::move(workshop));
    const int64_t diamonds = Diamonds(), coins = caches.player->SoftCurrency();
    ClickTwice(*store.parts[0]->actionButton);
    EXPECT_EQ(Diamonds(), diamonds) << "the same button then speeds it up";
    EXPECT_LT(caches.player->SoftCurrency(), coins);
    ClickTwice(*store.parts[0]->actionButton);
    // The pause must end again. A later double click is allowed to pay for the faster delivery, so
    // the button isn't blocked for good.
    EXPECT_LT(Diamonds(), diamonds) << "the time between two clicks was over";
    ExpectThatTheServerAgrees();
}

TEST_P(SecondMomentsTest, ADoubleClickUsesOnlyOneTimeSkip) {
    const OwnedLootbox box = GetBox();
    constexpr const char* Skip = "skip_lootbox_30m";
    Finish("skips", [&](auto done, auto failed) {
        // Brings the stock to exactly three, up or down: one owned skip gives a change of 2, five
        // give -2.
        requestors.consumable->ChangeConsumablesAmount(Skip, 3 - caches.consumables->GetAmount(Skip), done, failed);
    });
    Finish("items", [&](auto done, auto failed) { requestors.consumable->GetConsumables(done, failed); });
    // The box has to be unlocking, or there would be no time to skip.
    Finish("box", [&](auto done, auto failed) { requestors.lootbox->UnlockLootbox(box.id, done, failed); });
    auto popup = factory.CreateMetaItemShortcutPopupViewController();
    popup->SetupWithChest(box.quality);
    auto& view = Open<MetaItemShortcutPopupView>(std::move(popup));
    ClickTwice(ButtonIn(*view.itemListContainer, "activateButton"));
    // Three minus one; a second skip would leave one.
    EXPECT_EQ(caches.consumables->GetAmount(Skip), 2);
    EXPECT_EQ(PlayedGame(world, server).caches.consumables->GetAmount(Skip), 2);
}

/// Another player on the same server.
struct Neighbour {
    explicit Neighbour(const LocalServer& server) : game(world, server) {
        Ask([&](auto done) { game.requestors.player->ChangeXP(1'000'000, done); });
        Ask([&](auto done) { game.requestors.player->ChangeSoftCurrency(1'000'000, done); });
    }
    template <class Request>
    void Ask(Request request) {
        // Makes the neighbour's world the current one until the answer has come. Waiting here also
        // keeps isDone alive for the callback that refers to it.
        const Engine::World::Use use(world);
        bool isDone = false;
        request([&](const auto&...) { isDone = true; });
        Support::RunUntil(world, [&] { return isDone; });
    }
    /// Players have to apply to join this clan.
    static ClanDescription TheirClan(const GameCollections& collections) {
        return {.name = "Night Watch",
                .language = "en",
                .allowApplication = true,
                .badge = ClanUtils::RandomizeBadge(collections.clanBadges)};
    }
    void FoundClan() {
        Ask([&](auto done) {
            game.requestors.clan->CreateClan(TheirClan(game.collections), "NWT", done, game.failure);
        });
    }
    void Apply(const std::string& clan) {
        Ask([&](auto done) { game.requestors.clan->JoinClan(clan, "", done); });
    }
    const MetagameClan& Clan() const { return game.caches.clan->PlayerClan(); }

    // Has to be declared before the game, which is built with it and must be destroyed first.
    Engine::World world{{.content = "content"}};
    PlayedGame game;
};

TEST_P(SecondMomentsTest, ADoubleClickDecidesAboutOnlyOneApplicant) {
    std::array<Neighbour, 3> others{Neighbour(server), Neighbour(server), Neighbour(server)};
    // The neighbours have brought worlds of their own, so the test's world is put in use for the
    // rest of the test.
    const Engine::World::Use self(world);
    Finish("clan", [&](auto done, auto failed) {
        requestors.clan->CreateClan(Neighbour::TheirClan(collections), "NWT", done, failed);
    });
    const auto applicants = [&] { return caches.clan->PlayerClan().membersApplications.size(); };
    for (Neighbour& one : others) one.Apply(caches.clan->ClanId());
    auto& page = Open<ClanView>(factory.CreatePlayerClanViewController());
    WaitForServer();
    const size_t came = applicants(), members = caches.clan->PlayerClan().members.size();
    // With three applicants a row is still left after each decision, so a second click has
    // somebody to hit by mistake.
    ASSERT_GE(came, others.size());
    // Looked up anew each time, because the decided applicant's row goes away and another becomes
    // the first.
    const auto firstRow = [&]() -> ClanMemberItemView& {
        return *page.pendingGroupTransform->Owner().GetInChildren<ClanMemberItemView>();
    };
    ClickTwice(*firstRow().acceptButton);
    EXPECT_EQ(applicants(), came - 1);
    EXPECT_EQ(caches.clan->PlayerClan().members.size(), members + 1);
    Run(30);
    ClickTwice(*firstRow().rejectButton);
    EXPECT_EQ(applicants(), came - 2);

    // The clan's page also shows a name that the player has just bought.
    Finish("name", [&](auto done, auto failed) { requestors.purchase->PurchaseNameChange("Third", 0, done, failed); });
    Run(5);
    EXPECT_THAT(TextsOf(*page.membersGroupTransform), testing::HasSubstr("Third"));

    // A fresh client confirms that the server, too, has decided about two applicants and no more.
    EXPECT_EQ(PlayedGame(world, server).caches.clan->PlayerClan().membersApplications.size(), came - 2);
}

TEST_P(SecondMomentsTest, ADoubleClickDoesNotWithdrawAnApplication) {
    Neighbour leader(server);
    leader.FoundClan();
    const Engine::World::Use self(world);
    auto& page = Open<ClanView>(factory.CreateClanViewController(leader.Clan()));
    page.clanVisitorJoinButton->Click();
    WaitForServer();
    Run(30);
    // Asks the server for the clan instead of trusting the page. Finish waits for the answer, so
    // the callback can safely write to the local variable.
    const auto hasApplied = [&] {
        bool answer = false;
        Finish("clan", [&](auto done, auto failed) {
            const auto look = [&, done](const protos::Clan& clan) {
                answer = std::ranges::any_of(clan.members_applications(), [&](auto& applicant) {
                    return applicant.player_id() == caches.player->PlayerId();
                });
                done();
            };
            requestors.clan->GetClan(leader.Clan().id, look, failed);
        });
        return answer;
    };
    ASSERT_TRUE(hasApplied());
    wireframe.TopMostViewController()->OnAppBackKeyPressed();  // Closes the message that the application has been sent.
    Run(60);
    // One click is enough to withdraw. Whatever the second one lands on, it must not leave a new
    // application behind.
    ClickTwice(*page.clanVisitorCancelJoinButton);
    EXPECT_FALSE(hasApplied());
}

TEST_P(SecondMomentsTest, APageShowsWhatAPageAboveItHasChanged) {
    Finish("arena", [&](auto done, auto failed) { requestors.arena->GetArena(done, failed); });
    const auto buy = [&](const char* id) {
        Finish(id, [&](auto done, auto failed) {
            requestors.purchase->PurchaseAircraft(*configs.Aircrafts().GetAircraftById(id), done, failed);
        });
        Run(5);
    };
    auto& squad = Open<ArenaSquadView>(factory.CreateArenaSquadViewController());
    wireframe.TopMostViewController()->PresentViewController(factory.CreateStoreViewController());
    buy("titan");
    // The aircraft was bought while the store covered the squad page. Its cards are counted only
    // after the store has closed, without opening the page again.
    wireframe.TopMostViewController()->SelfDismiss();
    Run(5);
    const auto cards = squad.aircraftScroller->Content()->Owner().GetAllInChildren<AircraftItem>();
    EXPECT_EQ(cards.size(), 2u);

    auto& inventory = Open<InventoryView>(factory.CreateInventoryViewController());
    const auto title = [&] {
        return inventory.decalLoadout->Owner().GetAllInChildren<Engine::Text>(true)[0]->GetText();
    };
    const std::string before = title();
    // The inventory stays open and nobody touches it; its title has to follow the selection alone.
    requestors.aircraft->SelectAircraft("titan");
    Run(5);
    EXPECT_NE(title(), before);
}

TEST_P(SecondMomentsTest, ALeaderboardFollowsThePlayersNewFlag) {
    ticks.Initialize();
    const auto open = [&]() -> LeaderboardView& {
        return Open<LeaderboardView>(factory.CreateLeaderboardViewController(LeaderboardType::Regional));
    };
    LeaderboardView& view = open();
    Run(100);
    const std::string before = TextsOf(view);
    Finish("flag", [&](auto done, auto failed) { requestors.player->ChangeFlag("jp", done, failed); });
    // Four seconds of the world's time let the open page notice the flag and request the ranking
    // again; WaitForServer then waits for that answer.
    Run(200);
    WaitForServer();
    Run(5);
    const std::string after = TextsOf(view);
    EXPECT_NE(after, before);
    EXPECT_EQ(after, TextsOf(open()));
}

TEST_P(SecondMomentsTest, AMatchThatNoLongerExistsCanBeClicked) {
    auto& profile = Open<PlayerProfileView>(factory.CreatePlayerProfileViewController(caches.player->PlayerId()));
    // Hands the id straight to the tab's handler, as a click on an outdated entry would. The
    // profile must survive the server's answer, and the fixture checks at the end that the game
    // has not restarted.
    profile.historyTabGroup->OnEntryClicked("gone");
    WaitForServer();
    EXPECT_TRUE(world.FindFirst<PlayerProfileView>());
}

// A single value, so each test runs once.
INSTANTIATE_TEST_SUITE_P(Economy, SecondMomentsTest, testing::Values(""));

}  // namespace
