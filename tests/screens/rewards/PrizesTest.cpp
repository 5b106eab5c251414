#include "data/cosmetics/PaintJobData.h"
#include "data/game/IAPPiggyBankData.h"
#include "data/progress/LeaguesData.h"
#include "metagame/armsrace/MetagameArmsRaceRequestor.h"
#include "metagame/battlepass/MetagameBattlePassCache.h"
#include "metagame/battlepass/MetagameBattlePassRequestor.h"
#include "metagame/contracts/MetagameMilitaryContractsCache.h"
#include "metagame/contracts/MetagameMilitaryContractsRequestor.h"
#include "metagame/cup/MetagameStratoCupRequestor.h"
#include "metagame/leagues/MetagameLeagueRequestor.h"
#include "metagame/piggybank/MetagameIAPPiggyBankCache.h"
#include "metagame/piggybank/MetagameIAPPiggyBankRequestor.h"
#include "metagame/quests/MetagameQuestsCache.h"
#include "metagame/quests/MetagameQuestsRequestor.h"
#include "protocol/economy/get_league_info.pb.h"
#include "screens/armsrace/ArmsRacePopups.h"
#include "screens/armsrace/ArmsRaceViewController.h"
#include "screens/battlepass/BattlePassAircraftSelectorPopupViewController.h"
#include "screens/battlepass/BattlePassViewController.h"
#include "screens/contracts/MilitaryContractsViewController.h"
#include "screens/events/StratoCupViewController.h"
#include "screens/quests/QuestsViewController.h"
#include "screens/rewards/ArrivalTest.h"
#include "screens/store/IAPPiggyBankViewController.h"

using namespace Stratolance;

namespace {

/// The same player wins everything that can be won, and takes it where the game offers it.
class PrizesTest : public ArrivalTest {
protected:
    static constexpr int64_t Hour = 3600, Day = 24 * Hour;

    template <class View>
    View& Open(std::unique_ptr<ViewController> made) {
        wireframe.PresentViewController(std::move(made));
        screen = wireframe.CurrentViewController();
        Run(5);
        return *world.FindFirst<View>();
    }
    /// What the claim brings is what the player sees, and something.
    template <class Claim>
    void ExpectPrize(const std::string& what, Claim claim, int64_t alsoShown = 0) {
        SCOPED_TRACE(what);
        const int64_t before = Count(Owned());
        claim();
        const int64_t shown = TapThrough();
        EXPECT_GT(shown, alsoShown);
        EXPECT_EQ(shown, Count(Owned()) - before + alsoShown);
    }

    /// To the next time that lies so far in one of the periods that follow each other.
    static void GoTo(int64_t first, int64_t period, int64_t offset) {
        const int64_t since = Support::MovedClock::Now().ToUnixSeconds() - first - offset;
        Support::MovedClock::seconds += period - since % period;
    }
    void LogInAgain() {
        const auto player = Support::Await(world, requestors.authentication->Authenticate());
        ASSERT_TRUE(player) << player.error->ToString();
    }
    void FetchPasses() {
        bool received = false;
        requestors.battlePass->RefreshBattlePasses(true, [&](bool) { received = true; });
        Support::RunUntil(world, [&] { return received; });
    }
    void FetchRace() {
        Finish("arms race", [&](auto done, auto failed) { requestors.armsRace->GetArmsRaceEvents(done, failed); });
    }
};

TEST_P(PrizesTest, BringsEachLevelOfTheBattlePass) {
    GoTo(0, 28 * Day, Hour);
    FetchPasses();
    const auto pass = [&]() -> const MetagameBattlePass& { return *caches.battlePass->SortedBattlePasses().at(0); };
    BuyForMoney(pass().premiumProductId);
    while (!pass().milestones.back().completed) {
        PlayMatches(9000);
        FetchPasses();
    }
    LogInAgain();
    BattlePassView& view = Open<BattlePassView>(factory.CreateBattlePassViewController());
    const auto isLook = [&](int level, int lane) {
        return pass().milestones[size_t(level)].TryGetPaintJob(lane, configs.PaintJobs()) != nullptr;
    };
    // Paint jobs come first, as boxes may hold the same ones.
    for (bool looks : {true, false}) {
        for (int level = 0; level < int(pass().milestones.size()); ++level) {
            for (int lane : {BattlePassLanes::Free, BattlePassLanes::Premium}) {
                if (isLook(level, lane) != looks) continue;
                ExpectPrize("level " + std::to_string(level) + " lane " + std::to_string(lane), [&] {
                    view.ClaimMilestoneLaneRequestAction(pass().id, level, lane);
                    Run(3);
                    if (looks) world.FindFirst<BattlePassAircraftSelectorPopupView>()->ConfirmAction();
                });
            }
        }
    }
}

TEST_P(PrizesTest, BringsWhatQuestsAndTheirBoxesHold) {
    MetagameQuestsRequestor& quests = *requestors.quests;
    const MetagameQuestsCache& cache = *caches.quests;
    QuestsView& view = Open<QuestsView>(factory.CreateQuestsViewController());
    constexpr int Boxes = 4;  // until they begin again
    while (cache.QuestChestCycleCount() < Boxes) {
        Finish("new quests", [&](auto done, auto failed) { quests.ResetQuest(done, failed); });
        const std::vector<MetagameQuest> today = cache.Quests();
        ASSERT_FALSE(today.empty());
        for (const MetagameQuest& quest : today) {
            Finish(quest.templateId,
                   [&](auto done, auto failed) { quests.SetQuestScore(quest.id, quest.targetScore, done, failed); });
            ExpectPrize(quest.templateId, [&] { view.OnClaimQuestClicked(quest.id); });
        }
        while (cache.CanOpenQuestChest()) {
            ExpectPrize("box " + std::to_string(cache.QuestChestCycleCount()),
                        [&] { view.questBoxClaimButton->Click(); });
        }
    }
    ExpectThatTheServerAgrees();
}

TEST_P(PrizesTest, BringsWhatMilitaryContractsProduce) {
    GetRich();
    MetagameMilitaryContractsRequestor& contracts = *requestors.militaryContracts;
    Finish("contracts", [&](auto done, auto failed) { contracts.GetSummary(done, failed); });
    std::vector<std::string> ids;
    for (auto& [id, contract] : caches.militaryContracts->Contracts()) ids.push_back(id);
    ASSERT_FALSE(ids.empty());
    for (const std::string& id : ids) {
        Finish(id, [&](auto done, auto failed) { contracts.PurchaseContract(id, done, failed); });
    }
    Support::MovedClock::seconds += Day;
    auto& view = Open<MilitaryContractsView>(factory.CreateMilitaryContractsViewController());
    for (const std::string& id : ids) ExpectPrize(id, [&] { view.CollectAction(id); });
    ExpectThatTheServerAgrees();
}

TEST_P(PrizesTest, BringsTheCupsPrizes) {
    GetRich();
    constexpr int64_t FirstCup = 1'704'448'800;
    GoTo(FirstCup, 14 * Day, Hour);
    PlayMatches(9000);
    Support::MovedClock::seconds += 4 * Day;
    LogInAgain();
    Finish("cup", [&](auto done, auto failed) { requestors.stratoCup->GetPlayerPerformance(done, failed); });
    StratoCupView& view = Open<StratoCupView>(factory.CreateStratoCupViewController());
    ASSERT_TRUE(view.claimButton->Interactable());
    ExpectPrize("cup", [&] { view.claimButton->Click(); });
}

TEST_P(PrizesTest, BringsEachMilestoneOfTheArmsRace) {
    GoTo(4 * Day, 7 * Day, Hour);
    const MetagameArmsRaceCache& race = *caches.armsRace;
    const auto claimAll = [&](ArmsRaceMilestonesView& milestones, const std::vector<MilestoneReward>& prizes) {
        for (size_t i = 0; i < prizes.size(); ++i) {
            int64_t points = 0;  // for the race are shown, too
            for (auto& one : prizes[i].rewards) points += one.IsOuterEventScore() ? one.amount : 0;
            ExpectPrize(
                "at " + std::to_string(prizes[i].score),
                [&] { milestones.Owner().GetAllInChildren<EventMilestoneCardView>()[i]->button->Click(); }, points);
        }
    };
    FetchRace();
    const std::vector<MilestoneReward> outer = race.GetArmsRaceOuterEventConfig()->outerEventMilestoneRewards;
    while (race.CurrentOuterEventInfo()->score < outer.back().score) {
        const InnerEvent* event = race.GetInnerEventConfig(*race.GetActiveInnerEventInfo());
        if (event->scoreActions.contains("match_kill")) {
            const std::vector<MilestoneReward> prizes = event->milestoneRewards;  // the race is fetched anew
            PlayMatches(9000);
            LogInAgain();
            FetchRace();
            ArmsRaceView& view = Open<ArmsRaceView>(factory.CreateArmsRaceViewController());
            claimAll(*view.innerEventMilestones, prizes);
        }
        Finish("next event",
               [&](auto done, auto failed) { requestors.armsRace->MigrateToNextInnerEvent(done, failed); });
        FetchRace();
    }
    ArmsRaceView& view = Open<ArmsRaceView>(factory.CreateArmsRaceViewController());
    view.outerEventMilestoneButton->Click();
    Run(5);
    screen = wireframe.TopMostViewController();
    claimAll(*world.FindFirst<ArmsRaceOuterMilestonesPopupView>()->milestones, outer);
}

TEST_P(PrizesTest, BringsWhatEachLeaguePaysForRisingOutOfIt) {
    int divisions = 0;
    for (auto& tier : configs.Leagues().Leagues()) divisions += int(tier.divisions.size());
    MetagameLeagueRequestor& leagues = *requestors.leagues;
    for (int league = 0; league + 1 < divisions; ++league) {
        const std::string what = "league " + std::to_string(league);
        Finish(what, [&](auto done, auto failed) { leagues.SetLeagueIndex(league, done, failed); });
        Finish(what, [&](auto done, auto failed) { leagues.SetLeagueScore(1'000'000, done, failed); });
        ExpectPrize(what, [&] {
            Support::MovedClock::seconds += 7 * Day;
            Finish(what, [&](auto done, auto failed) { leagues.RunGetLeagueInfo(done, failed); });
            ASSERT_TRUE(caches.player->LeagueChanged());
            screen->PresentViewController(factory.CreateLeagueChangeViewController());
        });
        EXPECT_EQ(caches.player->LeagueIndex(), league + 1);
    }
    ExpectThatTheServerAgrees();
}

TEST_P(PrizesTest, BringsWhatEachPiggyBankHolds) {
    using Harrowen::Store::Fakes::IAPPopup;
    for (int level = 0; configs.IAPPiggyBanks().GetBankConfigByLevel(level); ++level) {
        const IAPPiggyBankConfig bank = *configs.IAPPiggyBanks().GetBankConfigByLevel(level);
        Finish("points",
               [&](auto done, auto failed) { requestors.iapPiggyBank->AddPoints(bank.pointsMaxAmount, done, failed); });
        ASSERT_EQ(caches.iapPiggyBank->Bank()->level, level);
        auto& view = Open<IAPPiggyBankView>(factory.CreateIAPPiggyBankViewController());
        ExpectPrize("bank " + std::to_string(level), [&] {
            view.OnPurchase();
            if (bank.sku.empty()) return;
            Support::RunUntil(world, [&] { return world.FindFirst<IAPPopup>(); });
            world.FindFirst<IAPPopup>()->Answer(true);
        });
    }
    ExpectThatTheServerAgrees();
}

INSTANTIATE_TEST_SUITE_P(Economies, PrizesTest, testing::Values("", "new-economy"),
                         [](const auto& economy) { return economy.param.empty() ? "Normal" : "New"; });

}  // namespace
