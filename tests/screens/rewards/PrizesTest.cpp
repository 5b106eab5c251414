/*
 * Lets a player win the prizes of the game's events and claim them on their screens. A typical
 * test moves the clock to the start of an event, earns progress by matches or requests, logs in
 * again, opens the screen and claims through ExpectPrize. That compares the cards with the growth
 * of the possessions, so what matches have paid must be in the caches before the claim starts.
 * Open makes the new screen the one that TapThrough watches. Each test ends by comparing the
 * caches with the server.
 */
#include "data/cosmetics/PaintJobData.h"
#include "data/game/IAPPiggyBankData.h"
#include "data/progress/LeaguesData.h"
#include "metagame/arena/MetagameArenaCache.h"
#include "metagame/arena/MetagameArenaRequestor.h"
#include "metagame/armsrace/MetagameArmsRaceRequestor.h"
#include "metagame/battlepass/MetagameBattlePassCache.h"
#include "metagame/battlepass/MetagameBattlePassRequestor.h"
#include "metagame/clans/MetagameClanRequestor.h"
#include "metagame/clanwars/MetagameClanWarsRequestor.h"
#include "metagame/conquest/MetagameStratoConquestCache.h"
#include "metagame/conquest/MetagameStratoConquestRequestor.h"
#include "metagame/contracts/MetagameMilitaryContractsCache.h"
#include "metagame/contracts/MetagameMilitaryContractsRequestor.h"
#include "metagame/cup/MetagameStratoCupCache.h"
#include "metagame/cup/MetagameStratoCupRequestor.h"
#include "metagame/inbox/MetagameInboxCache.h"
#include "metagame/inbox/MetagameInboxRequestor.h"
#include "metagame/leagues/MetagameLeagueRequestor.h"
#include "metagame/paintjobs/MetagamePaintJobRequestor.h"
#include "metagame/piggybank/MetagameIAPPiggyBankCache.h"
#include "metagame/piggybank/MetagameIAPPiggyBankRequestor.h"
#include "metagame/quests/MetagameQuestsCache.h"
#include "metagame/quests/MetagameQuestsRequestor.h"
#include "protocol/account_match/authenticate.pb.h"
#include "protocol/economy/get_league_info.pb.h"
#include "screens/account/InboxViewController.h"
#include "screens/armsrace/ArmsRacePopups.h"
#include "screens/armsrace/ArmsRaceViewController.h"
#include "screens/battlepass/BattlePassAircraftSelectorPopupViewController.h"
#include "screens/battlepass/BattlePassViewController.h"
#include "screens/clans/ClanWarsViewController.h"
#include "screens/conquest/StratoConquestRunPopups.h"
#include "screens/conquest/StratoConquestViewController.h"
#include "screens/contracts/MilitaryContractsViewController.h"
#include "screens/events/StratoCupRewards.h"
#include "screens/events/StratoCupViewController.h"
#include "screens/quests/QuestsViewController.h"
#include "screens/rewards/ArrivalTest.h"
#include "screens/store/IAPPiggyBankViewController.h"

using namespace Stratolance;

namespace {

/// The same player wins everything that can be won, and claims it where the game offers it.
class PrizesTest : public ArrivalTest {
protected:
    // The base constructor has already logged in, so Refresh runs for later logins only.
    PrizesTest() {
        requestors.authentication->authenticateHooks.Add(Harrowen::MetagameBase::Hook::To<&PrizesTest::Refresh>(*this));
    }

    static constexpr int64_t Hour = 3600, Day = 24 * Hour;

    template <class View>
    View& Open(std::unique_ptr<ViewController> made) {
        wireframe.PresentViewController(std::move(made));
        // TapThrough must watch the screen that was just opened, since the rewards open on top of
        // it.
        screen = Engine::Ref(wireframe.CurrentViewController());
        Run(5);
        return *world.FindFirst<View>();
    }
    /// Claims a prize. What the player receives must equal what the screens show, and must not be nothing.
    template <class Claim>
    void ExpectPrize(const std::string& what, Claim claim, int64_t alsoShown = 0) {
        SCOPED_TRACE(what);
        // The caches must be up to date here. Coins that arrive late from a match would be taken
        // for part of the prize.
        const int64_t before = Count(Owned());
        claim();
        const int64_t shown = TapThrough();
        // alsoShown is for cards that Owned doesn't count. With 100 coins and 50 points, the cards
        // show 150, which must be more than 50 and equal 100 + 50.
        EXPECT_GT(shown, alsoShown);
        EXPECT_EQ(shown, Count(Owned()) - before + alsoShown);
    }

    /// Moves the clock to the next time that has this offset in a repeating period.
    static void GoTo(int64_t first, int64_t period, int64_t offset) {
        // With a first time of 0, a period of 100, an offset of 10 and the clock at 250, since is
        // 240 and the clock moves by 100 - 40 = 60 to 310. If it already stands on the offset, it
        // moves a whole period. Before the first time, the remainder can be negative, and the
        // clock then lands on the offset one period later than needed.
        const int64_t since = Support::MovedClock::Now().ToUnixSeconds() - first - offset;
        Support::MovedClock::seconds += period - since % period;
    }
    /// Logs in again, which updates what matches have paid meanwhile.
    void LogInAgain() {
        // The hook set in the constructor passes the answer to Refresh.
        const auto player = Support::Await(world, requestors.authentication->Authenticate());
        ASSERT_TRUE(player) << player.error->ToString();
    }
    void Refresh(const protos::AuthenticateResponse& login) {
        caches.player->UpdateCache(login);
        caches.consumables->UpdateCache(login.consumables());
        caches.paintJobs->UpdateCache(login.paint_jobs());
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

TEST_P(PrizesTest, DeliversEachLevelOfTheBattlePass) {
    // One hour into a period of 28 days, counted from the Unix epoch, almost the whole period
    // remains to be played.
    GoTo(0, 28 * Day, Hour);
    FetchPasses();
    // Looks up the pass at each use, so no reference is kept while FetchPasses updates the cache.
    const auto pass = [&]() -> const MetagameBattlePass& { return *caches.battlePass->SortedBattlePasses().at(0); };
    BuyForMoney(pass().premiumProductId);
    while (!pass().milestones.back().completed) {
        PlayMatches(9000);
        FetchPasses();
    }
    // Brings in what the matches paid, so it isn't counted with the first prize.
    LogInAgain();
    BattlePassView& view = Open<BattlePassView>(factory.CreateBattlePassViewController());
    for (int level = 0; level < int(pass().milestones.size()); ++level) {
        for (int lane : {BattlePassLanes::Free, BattlePassLanes::Premium}) {
            ExpectPrize("level " + std::to_string(level) + " lane " + std::to_string(lane), [&] {
                view.ClaimMilestoneLaneRequestAction(pass().id, level, lane);
                Run(3);
                // Some milestones first ask for an aircraft, and the popup has to be confirmed
                // before the prize can arrive.
                if (auto* choice = world.FindFirst<BattlePassAircraftSelectorPopupView>())
                    choice->confirmButton->Click();
            });
        }
    }
    ExpectThatTheServerAgrees();
}

/// The player owns all paint jobs, so the milestone has to bring something else.
TEST_P(PrizesTest, ReplacesAPaintJobThatIsAlreadyOwned) {
    GoTo(0, 28 * Day, Hour);
    FetchPasses();
    const auto pass = [&]() -> const MetagameBattlePass& { return *caches.battlePass->SortedBattlePasses().at(0); };
    const auto isLook = [&](const MetagameMilestone& one) {
        return one.TryGetPaintJob(BattlePassLanes::Free, configs.PaintJobs()) != nullptr;
    };
    // The index of the first milestone with a paint job in the free lane. If there is none, it
    // equals the number of milestones, and the call of at below throws.
    const auto level = std::ranges::find_if(pass().milestones, isLook) - pass().milestones.begin();
    while (!pass().milestones.at(size_t(level)).completed) {
        PlayMatches(3000);
        FetchPasses();
    }
    // Unlocked before the login, which brings the paint jobs into the cache, so they are part of
    // the count taken before the claim.
    Finish("looks", [&](auto done, auto failed) { requestors.paintJob->UnlockAllPaintJobs(done, failed); });
    LogInAgain();
    BattlePassView& view = Open<BattlePassView>(factory.CreateBattlePassViewController());
    ExpectPrize("look", [&] { view.ClaimMilestoneLaneRequestAction(pass().id, int(level), BattlePassLanes::Free); });
    ExpectThatTheServerAgrees();
}

TEST_P(PrizesTest, DeliversTheRewardsOfQuestsAndTheirBoxes) {
    MetagameQuestsRequestor& quests = *requestors.quests;
    const MetagameQuestsCache& cache = *caches.quests;
    QuestsView& view = Open<QuestsView>(factory.CreateQuestsViewController());
    constexpr int Boxes = 4;  // After this number of boxes, their cycle starts again.
    while (cache.QuestChestCycleCount() < Boxes) {
        Finish("new quests", [&](auto done, auto failed) { quests.ResetQuest(done, failed); });
        const std::vector<MetagameQuest> today = cache.Quests();
        ASSERT_FALSE(today.empty());
        for (const MetagameQuest& quest : today) {
            // Sets the score to its target, so the quest can be claimed without playing.
            Finish(quest.templateId,
                   [&](auto done, auto failed) { quests.SetQuestScore(quest.id, quest.targetScore, done, failed); });
            ExpectPrize(quest.templateId, [&] { view.OnClaimQuestClicked(quest.id); });
        }
        // Boxes are opened as soon as they are available, so the cycle count that ends the outer
        // loop goes up.
        while (cache.CanOpenQuestChest()) {
            ExpectPrize("box " + std::to_string(cache.QuestChestCycleCount()),
                        [&] { view.questBoxClaimButton->Click(); });
        }
    }
    ExpectThatTheServerAgrees();
}

TEST_P(PrizesTest, DeliversWhatMilitaryContractsProduce) {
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
    Open<MilitaryContractsView>(factory.CreateMilitaryContractsViewController());
    for (size_t i = 0; i < ids.size(); ++i) {
        // The items are searched for again each time, since a claim may rebuild the list. The
        // index only walks through them: which contract an item belongs to doesn't matter here.
        ExpectPrize("contract", [&] { Click(*world.FindAll<MilitaryContractItem>().at(i), "collectButton"); });
    }
    ExpectThatTheServerAgrees();
}

TEST_P(PrizesTest, DeliversTheCupsRewards) {
    GetRich();
    constexpr int64_t FirstCup = 1'704'448'800;
    GoTo(FirstCup, 14 * Day, Hour);
    PlayMatches(9000);
    // Four days later, the clock is still within the same period of 14 days, and the claim button
    // must be active by now.
    Support::MovedClock::seconds += 4 * Day;
    LogInAgain();
    Finish("cup", [&](auto done, auto failed) { requestors.stratoCup->GetPlayerPerformance(done, failed); });
    const MetagameStratoCupCache& cup = *caches.stratoCup;
    // The rows are added up independently of the cached total: if rows of 100 and 200 are achieved
    // and one of 400 isn't, 300 is promised.
    int64_t promised = 0;
    for (auto& row : AccumulateAllRewardsRanges(cup.GetActiveCup()->rewardRanges, cup.AchievedRewards())) {
        if (row.isAchieved) promised += row.rewards.currency.soft;
    }
    EXPECT_EQ(cup.Rewards().currency.soft, promised);
    StratoCupView& view = Open<StratoCupView>(factory.CreateStratoCupViewController());
    ASSERT_TRUE(view.claimButton->Interactable());
    ExpectPrize("cup", [&] { view.claimButton->Click(); });
    ExpectThatTheServerAgrees();
}

TEST_P(PrizesTest, DeliversEachMilestoneOfTheArmsRace) {
    // The Unix epoch was a Thursday, so weeks counted from four days later start on Monday, and
    // the clock goes to Monday at 01:00 UTC.
    GoTo(4 * Day, 7 * Day, Hour);
    const MetagameArmsRaceCache& race = *caches.armsRace;
    const auto claimAll = [&](ArmsRaceMilestonesView& milestones, const std::vector<MilestoneReward>& prizes) {
        for (size_t i = 0; i < prizes.size(); ++i) {
            int64_t points = 0;  // Points for the race are shown on a card as well.
            // A prize of 100 coins and 30 points gives 30 here: the cards add up to 130, and the
            // possessions grow by 100.
            for (auto& one : prizes[i].rewards) points += one.IsOuterEventScore() ? one.amount : 0;
            ExpectPrize(
                "at " + std::to_string(prizes[i].score),
                [&] { milestones.Owner().GetAllInChildren<EventMilestoneCardView>()[i]->button->Click(); }, points);
        }
    };
    FetchRace();
    const std::vector<MilestoneReward> outer = race.GetArmsRaceOuterEventConfig()->outerEventMilestoneRewards;
    // Claimed prizes of inner events can bring points for the outer one. The loop ends when its
    // score reaches the last milestone.
    while (race.CurrentOuterEventInfo()->score < outer.back().score) {
        const InnerEvent* event = race.GetInnerEventConfig(*race.GetActiveInnerEventInfo());
        // Matches are played only in events that score match_kill, and the others are skipped.
        if (event->scoreActions.contains("match_kill")) {
            // Copied, because the race is fetched again.
            const std::vector<MilestoneReward> prizes = event->milestoneRewards;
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
    // The outer milestones are in a popup. TapThrough has to watch the popup itself, because the
    // screen below would count as presenting something for as long as the popup is open.
    screen = Engine::Ref(wireframe.TopMostViewController());
    claimAll(*world.FindFirst<ArmsRaceOuterMilestonesPopupView>()->milestones, outer);
    ExpectThatTheServerAgrees();
}

TEST_P(PrizesTest, DeliversTheRewardOfEachLeaguePromotion) {
    int divisions = 0;
    for (auto& tier : configs.Leagues().Leagues()) divisions += int(tier.divisions.size());
    MetagameLeagueRequestor& leagues = *requestors.leagues;
    // There is no promotion from the last division: with 3 divisions, the loop covers 0 and 1.
    for (int league = 0; league + 1 < divisions; ++league) {
        const std::string what = "league " + std::to_string(league);
        Finish(what, [&](auto done, auto failed) { leagues.SetLeagueIndex(league, done, failed); });
        Finish(what, [&](auto done, auto failed) { leagues.SetLeagueScore(1'000'000, done, failed); });
        ExpectPrize(what, [&] {
            // The week passes inside the claim, because the next request brings the reward, and
            // the count taken before the claim must not include it.
            Support::MovedClock::seconds += 7 * Day;
            Finish(what, [&](auto done, auto failed) { leagues.RunGetLeagueInfo(done, failed); });
            ASSERT_TRUE(caches.player->LeagueChanged());
            screen->PresentViewController(factory.CreateLeagueChangeViewController());
        });
        // Even a score of a million moves the player up by just one division.
        EXPECT_EQ(caches.player->LeagueIndex(), league + 1);
    }
    ExpectThatTheServerAgrees();
}

TEST_P(PrizesTest, DeliversTheContentsOfEachPiggyBank) {
    using Harrowen::Store::Fakes::IAPPopup;
    for (int level = 0; configs.IAPPiggyBanks().GetBankConfigByLevel(level); ++level) {
        const IAPPiggyBankConfig bank = *configs.IAPPiggyBanks().GetBankConfigByLevel(level);
        Finish("points",
               [&](auto done, auto failed) { requestors.iapPiggyBank->AddPoints(bank.pointsMaxAmount, done, failed); });
        // From the second round on, this also proves that the last purchase moved the player to
        // the next bank.
        ASSERT_EQ(caches.iapPiggyBank->Bank()->level, level);
        auto& view = Open<IAPPiggyBankView>(factory.CreateIAPPiggyBankViewController());
        ExpectPrize("bank " + std::to_string(level), [&] {
            view.OnPurchase();
            // A bank without a sku asks for no payment, so there is no popup to wait for.
            if (bank.sku.empty()) return;
            Support::RunUntil(world, [&] { return world.FindFirst<IAPPopup>(); });
            world.FindFirst<IAPPopup>()->Answer(true);
        });
    }
    ExpectThatTheServerAgrees();
}

/// Rewards that were never claimed arrive in the inbox, and so do the arena's prizes.
TEST_P(PrizesTest, DeliversTheGiftsInTheInbox) {
    GoTo(0, 28 * Day, Hour);
    FetchPasses();
    BuyForMoney(caches.battlePass->SortedBattlePasses().at(0)->premiumProductId);
    FetchRace();
    const MetagameArmsRaceCache& race = *caches.armsRace;
    // Moves on to an event in which matches score, so they can reach milestones that stay
    // unclaimed.
    while (!race.GetInnerEventConfig(*race.GetActiveInnerEventInfo())->scoreActions.contains("match_kill")) {
        Finish("next event",
               [&](auto done, auto failed) { requestors.armsRace->MigrateToNextInnerEvent(done, failed); });
        FetchRace();
    }
    PlayMatches(9000);
    // Called before the battle to get the lineup, and again after the clock has moved, when the
    // prize is due.
    const auto enterArena = [&] {
        Finish("arena", [&](auto done, auto failed) { requestors.arena->GetArena(done, failed); });
    };
    enterArena();
    Finish("battle", [&](auto done, auto failed) {
        requestors.arena->SimulateMatch(caches.arena->ArenaInfo()->challengeLineup.at(0).id, done, failed);
    });
    // 28 days cover the rest of the pass's period and of the race's week, so both end with prizes
    // unclaimed.
    Support::MovedClock::seconds += 28 * Day;
    LogInAgain();
    FetchPasses();
    FetchRace();
    enterArena();

    Finish("inbox", [&](auto done, auto failed) { requestors.inbox->GetAll(done, failed); });
    std::vector<std::pair<std::string, std::string>> letters;
    for (const MetagameInbox& letter : caches.inbox->InboxMessages()) {
        // Letters without rewards would fail in ExpectPrize, which requires a card with an amount.
        if (letter.HasRewards()) letters.emplace_back(letter.title, letter.inboxId);
    }
    using testing::Pair;
    EXPECT_THAT(letters, testing::IsSupersetOf({Pair("arena_title", testing::_), Pair("arms_race_title", testing::_),
                                                Pair("battlePass", testing::_)}));
    InboxView& view = Open<InboxView>(factory.CreateInboxViewController());
    for (auto& [title, id] : letters) ExpectPrize(title, [&] { view.OnInboxClaimClick(id); });
    ExpectThatTheServerAgrees();
}

TEST_P(PrizesTest, DeliversTheRewardsOfEachConquest) {
    GetRich();
    MetagameStratoConquestRequestor& conquest = *requestors.stratoConquest;
    Finish("conquest", [&](auto done, auto failed) { conquest.GetSummary(done, failed); });
    std::vector<std::string> towers;
    for (auto& [id, tower] : caches.stratoConquest->Towers()) towers.push_back(id);
    ASSERT_FALSE(towers.empty());
    for (const std::string& id : towers) {
        const auto status = [&] { return caches.stratoConquest->FindTower(id)->status; };
        Finish(id, [&](auto done, auto failed) { conquest.StartRun(id, done, failed); });
        while (status() != StratoConquestTowerCache::StateWaitingClaimRewards) {
            Finish(id, [&](auto done, auto failed) {
                // A run that waits for a decision is continued for a price, which GetRich has
                // provided for. So it goes on until its rewards can be claimed.
                if (status() == StratoConquestTowerCache::StateWaitingEndDecision) {
                    conquest.PurchaseKeepPlaying(id, done, failed);
                } else {
                    conquest.WithdrawnCard(id, done, failed);
                }
            });
            Run(1);
        }
        Open<StratoConquestView>(factory.CreateStratoConquestViewController(id, true));
        Support::RunUntil(world, [&] { return world.FindFirst<StratoConquestFinishedRunPopupView>(); });
        ExpectPrize(id, [&] { world.FindFirst<StratoConquestFinishedRunPopupView>()->claimButton->Click(); });
    }
    ExpectThatTheServerAgrees();
}

TEST_P(PrizesTest, DeliversTheBoxesOfAClanWar) {
    GetRich();
    MetagameClanWarsRequestor& wars = *requestors.clanWars;
    Finish("clan",
           [&](auto done, auto failed) { requestors.clan->CreateClan({.name = "Night Owls"}, "OWL", done, failed); });
    // The order matters: points are added before the war is finished, and its result is fetched
    // after that and before the screen opens.
    Finish("war", [&](auto done, auto failed) { wars.CreateClanWar(0, 0, 60, done, failed); });
    Finish("points", [&](auto done, auto failed) { wars.AddWarPoints(100'000, done, failed); });
    Finish("end", [&](auto done, auto failed) { wars.FinishClanWar(done, failed); });
    Finish("result", [&](auto done, auto failed) { wars.UpdateInfoById("", done, failed); });
    auto& view = Open<ClanWarsView>(factory.CreateClanWarsViewController(""));
    ExpectPrize("war", [&] { view.claimRewardButton->Click(); });
    ExpectThatTheServerAgrees();
}

// The derived fixture needs its own instantiation for its tests to run. The tests of ArrivalTest
// are not repeated here, although PrizesTest derives from it.
INSTANTIATE_TEST_SUITE_P(Economies, PrizesTest, testing::Values("", "new-economy"),
                         [](const auto& economy) { return economy.param.empty() ? "Normal" : "New"; });

}  // namespace
