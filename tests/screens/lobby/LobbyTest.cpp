/*
 * Tests the lobby and the screens reached from it against a client that queues requests until a
 * test answers them. The constructor fills the caches, opens the lobby and answers what that has
 * sent, so a test begins with an empty queue. Tests then press buttons and play the server through
 * handlers of the requestors, pushes or direct cache updates. They mostly run some frames before
 * they look at the views, at the routes still waiting for an answer or at the chosen match
 * parameters.
 */
#include <gmock/gmock.h>

#include "data/game/OnboardingConfigData.h"
#include "data/match/BotPowerCalculationData.h"
#include "data/match/EnvironmentData.h"
#include "data/match/GamemodesData.h"
#include "data/match/MatchmakingData.h"
#include "libs/analytics/SentEvents.h"
#include "match/control/client/ClientData.h"
#include "metagame/clans/MetagameClanCache.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/matchmaking/MetagameMatchParamsCache.h"
#include "metagame/matchmaking/MetagameMatchmakingRequestor.h"
#include "metagame/party/MetagamePartyCache.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/account_match/match_found.pb.h"
#include "protocol/economy/energy.pb.h"
#include "protocol/social/clan.pb.h"
#include "protocol/social/set_ready_data.pb.h"
#include "protocol/social/update_party.pb.h"
#include "screens/ScreenTest.h"
#include "screens/lobby/BattleViewController.h"
#include "screens/lobby/FuelConfirmationViewController.h"
#include "screens/lobby/FuelDetailsViewController.h"
#include "screens/lobby/GameModeSelectionViewController.h"
#include "screens/lobby/LobbyViewController.h"
#include "screens/match/GameplayInitializer.h"
#include "screens/workshop/WorkshopViewController.h"
#include "ui/framework/popups/GenericPopupViewController.h"

using namespace Stratolance;

namespace {

/// A player in the lobby, and a server that answers only when the test says so.
class LobbyTest : public ScreenTest {
protected:
    LobbyTest() {
        app.initializer = &initializer;
        initializer.Inject(wireframe, caches);
        protos::Energy energy;
        energy.set_charges(5);
        energy.set_free_recharge_started_at_unix(Engine::DateTime::SystemNow().ToUnixSeconds());
        caches.energy->UpdateCache(energy);
        caches.matchParams->Update(GameMode::Online("payload"), "desert");
        for (const char* step : {"FirstBattleStep", "SecondBattleStep"})
            caches.player->AddOnboardingStepCompleted(step);
        // The lobby is presented last, so it opens with the charges, the mode and the onboarding
        // steps already in the caches.
        wireframe.PresentViewController(factory.CreateLobbyViewController());
        Run(40);
        lobby = world.FindFirst<LobbyView>();
        // Answers the requests that report the first onboarding steps.
        while (!client.Routes().empty()) client.Answer(protos::Response());
    }

    // Takes factory, configs and collections from the base class, which is constructed before this
    // member. The wireframe and the caches follow through Inject in the constructor.
    GameplayInitializer initializer{factory, configs, collections};
    LobbyView* lobby = nullptr;
};

TEST_F(LobbyTest, SearchesOnceAndCanStartAgainAfterACancelledSearch) {
    lobby->startButton->button->Click();
    // No frame runs between the two clicks, so the second one comes before the lobby could change
    // its look. It must not send another request.
    lobby->startButton->button->Click();
    Run(5);
    EXPECT_THAT(client.Routes(), testing::ElementsAre("metagame.matchmakingHandler.findMatch"));

    requestors.matchmaking->OnMatchAwait(protos::MatchAwaitPush());
    Run(40);
    ASSERT_TRUE(world.FindFirst<MatchmakingView>());
    // An error doesn't close the search's screen. The screen shows its error view and stays until
    // the back button is pressed.
    requestors.matchmaking->OnMatchError(protos::MatchErrorPush());
    Run(5);
    MatchmakingView& search = *world.FindFirst<MatchmakingView>();
    EXPECT_TRUE(search.errorView->ActiveInHierarchy());
    search.backButton->Click();
    Run(40);
    EXPECT_FALSE(world.FindFirst<MatchmakingView>());
}

TEST_F(LobbyTest, GivesUpASearchThatTheServerDoesNotConfirm) {
    const auto givesUp = testing::Contains("metagame.matchmakingHandler.cancelMatchmaking");
    // Empties the queue, presses the start button and answers the new request. The server has then
    // accepted the request but not yet confirmed the search with OnMatchAwait.
    const auto search = [&] {
        while (!client.Routes().empty()) client.Answer(protos::Response());
        lobby->startButton->button->Click();
        Run(5);
        client.Answer(protos::Response());
    };
    search();
    // The two waits enclose the time limit: nothing is cancelled after 29, but the request is
    // there after 31 in all.
    world.RunFor(29);
    EXPECT_THAT(client.Routes(), testing::Not(givesUp));
    world.RunFor(2);
    EXPECT_THAT(client.Routes(), givesUp);
    search();
    requestors.matchmaking->OnMatchAwait(protos::MatchAwaitPush());
    // This wait is as long as the two above together, so a time limit that kept running after the
    // confirmation would show here.
    world.RunFor(31);
    EXPECT_THAT(client.Routes(), testing::Not(givesUp)) << "the search's screen has a cancel button of its own";
}

TEST_F(LobbyTest, CanStartAgainAfterTheConnectionWasLost) {
    std::vector<std::string> sent;
    // Notes each route before Answer takes it off the queue. Frames run before each look at the
    // queue, so requests that follow from an answer are caught too. The loop ends when five frames
    // bring nothing new.
    const auto answerAll = [&] {
        for (Run(5); !client.Routes().empty(); Run(5)) {
            sent.push_back(client.Routes().front());
            client.Answer(protos::Response());
        }
    };
    const char *find = "metagame.matchmakingHandler.findMatch",
               *cancel = "metagame.matchmakingHandler.cancelMatchmaking";
    lobby->startButton->button->Click();
    // The connection is lost while findMatch is still unanswered, and no frame has run since the
    // click.
    requestors.OnDisconnect();
    requestors.OnDisconnect();  // also raised for each attempt that fails
    answerAll();
    EXPECT_THAT(sent, testing::ElementsAre(find, cancel));
    // The list sent keeps growing through the test. Reconnecting must add nothing to it; only the
    // next click adds the second findMatch.
    requestors.OnReconnect();
    answerAll();
    EXPECT_THAT(sent, testing::ElementsAre(find, cancel));
    lobby->startButton->button->Click();
    answerAll();
    EXPECT_THAT(sent, testing::ElementsAre(find, cancel, find));
}

TEST_F(LobbyTest, StaysReadyIfTheConnectionBreaksForAMoment) {
    // Plays one break of the connection and returns whether the game reports the player as ready
    // again. The player is ready at first and Ben is not. During the break the player's ready data
    // are cleared, and meanwhile may change the party or press a button. The resulting party
    // arrives before OnReconnect.
    const auto isReadyAgain = [&](const std::function<void(protos::Party&)>& meanwhile) {
        protos::UpdatePartyPush push;
        push.set_party_id("ABCD");
        protos::Party& party = *push.mutable_party();
        party.set_game_mode("payload");
        party.add_members()->set_player_id(caches.player->PlayerId());
        // Calling the mutable accessor is enough to make the empty message present, and its
        // presence is what marks a member as ready.
        party.mutable_members(0)->mutable_ready_data();
        party.add_members()->set_player_id("Ben");
        client.Push("client.partyHandler.updateParty", push);
        Run(5);
        requestors.OnDisconnect();
        requestors.OnDisconnect();  // also raised for each attempt that fails
        party.mutable_members(0)->clear_ready_data();
        meanwhile(party);
        client.Push("client.partyHandler.updateParty", push);
        requestors.OnReconnect();
        // Stays false if no setReadyData is sent. If several are sent, the last one counts.
        bool ready = false;
        for (Run(5); !client.Routes().empty(); Run(5)) {
            // The argument has to be read before Answer removes the request from the queue.
            if (client.Routes().front() == "metagame.partyHandler.setReadyData")
                ready = client.Argument<protos::SetReadyDataArgs>().has_ready_data();
            client.Answer(protos::Response());
        }
        return ready;
    };
    EXPECT_TRUE(isReadyAgain([](auto&) {}));
    // Cancelling during the break counts, although the player was ready when the connection was
    // lost.
    EXPECT_FALSE(isReadyAgain([&](auto&) { lobby->cancelButton->Click(); }));
    EXPECT_FALSE(isReadyAgain([](auto& party) { party.set_game_mode("skirmish"); }));
    // RemoveLast takes out Ben, who was added second, so index 0 is still the player.
    EXPECT_FALSE(isReadyAgain([](auto& party) { party.mutable_members()->RemoveLast(); })) << "would fly alone";
}

TEST_F(LobbyTest, OffersPracticeInTheSelectedMode) {
    wireframe.PresentViewController(factory.CreateGameModeSelectionViewController());
    Run(40);
    GameModeSelectionView& modes = *world.FindFirst<GameModeSelectionView>();
    modes.skirmishModeCard->button->Click();
    modes.practiceButton->Click();
    Run(40);
    // The mode is read from the screen on top, not from the match parameters, which the fixture
    // has set to payload. If another kind of screen is on top, the cast gives null and the test
    // ends at the assertion.
    auto* practice = dynamic_cast<BattleViewController*>(wireframe.TopMostViewController());
    ASSERT_TRUE(practice);
    EXPECT_EQ(practice->CurrentGameMode(), GameMode::Practice("skirmish")) << "the lobby itself has payload selected";
}

TEST_F(LobbyTest, TheFirstPracticeTakesAnotherMapIfItsOwnWasRemoved) {
    // Chooses skirmish as the onboarding does, confirms, and returns the map that is then in the
    // match parameters. The reference is taken first because the wireframe takes over the
    // controller.
    const auto mapOfPractice = [&] {
        auto selection = factory.CreateGameModeSelectionViewController();
        GameModeSelectionViewController& modes = *selection;
        wireframe.PresentViewController(std::move(selection));
        modes.OnOnboardingSkirmishModeSelected();
        modes.View()->confirmButton->Click();
        return caches.matchParams->EnvironmentKey();
    };
    const std::string own = configs.OnboardingConfigData().OnboardingMapKey();
    EXPECT_EQ(mapOfPractice(), own);
    EnvironmentsConfig environments = configs.EnvironmentData().RemoteConfig();
    environments.maps.erase(own);
    configs.EnvironmentData().Load(environments);
    // Any remaining map will do. The edited copy no longer contains the map of the onboarding, so
    // getting that one again would fail.
    EXPECT_TRUE(environments.maps.contains(mapOfPractice()));
}

TEST_F(LobbyTest, LeavesAModeThatIsDisabledOrRequiresAHigherRank) {
    GamemodesConfig modes = configs.GamemodesData().RemoteConfig();
    // Loads the changed modes and presents a new lobby. The mode is read without running a frame,
    // so the lobby must have replaced an unsuitable one by the time it is presented.
    const auto chosenWith = [&](const GamemodesConfig& changed) {
        configs.GamemodesData().Load(changed);
        wireframe.PresentViewController(factory.CreateLobbyViewController());
        return caches.matchParams->GameMode();
    };
    // The match parameters carry over from step to step. The fixture's payload is disabled, which
    // leads to skirmish. Then skirmish requires rank 20, which leads back to payload. With every
    // mode disabled, no valid one is left.
    modes.modes["payload"].enabled = false;
    EXPECT_EQ(chosenWith(modes), GameMode::Online("skirmish"));
    modes.modes["payload"].enabled = true;
    modes.modes["skirmish"].minimumPlayerRank = 20;
    EXPECT_EQ(chosenWith(modes), GameMode::Online("payload"));
    for (auto& [key, mode] : modes.modes) mode.enabled = false;
    EXPECT_FALSE(chosenWith(modes).IsValid());
}

TEST_F(LobbyTest, NewPlayersCanPractiseModesThatAreStillLocked) {
    GamemodesConfig modes = configs.GamemodesData().RemoteConfig();
    modes.modes["freeForAll"].minimumPlayerRank = 20;
    configs.GamemodesData().Load(modes);
    auto practice = factory.CreateBattleViewController();
    BattleViewController& screen = *practice;
    // The mode is offered before the screen is presented, while this test still owns the
    // controller.
    practice->OfferPractice("freeForAll");
    wireframe.PresentViewController(std::move(practice));
    Run(40);
    EXPECT_EQ(screen.CurrentGameMode(), GameMode::Practice("freeForAll"));
    // The same mode stays closed for online matches, which shows that the required rank is in
    // force and that practice is exempt from it.
    EXPECT_FALSE(
        CanFly(GameMode::Online("freeForAll"), {wireframe, factory, caches, &requestors, configs, collections}));
}

TEST_F(LobbyTest, PracticeMatchesGetTheClanTagWithoutBrackets) {
    // The second round has a clan with an empty tag, which must stay empty and not turn into a
    // pair of brackets.
    for (const char* tag : {"ACE", ""}) {
        protos::Clan clan;
        clan.set_has_clan(true);
        clan.set_tag(tag);
        caches.clan->UpdateCache(clan);
        initializer.SetupForPractice("payload", "desert", 1);
        // No match screen is opened. SetupForPractice has filled the current client data by the
        // time it returns.
        EXPECT_EQ(Match::ClientData::Current().matchData.matchInfo.players(0).clan_tag(), tag);
    }
}

TEST_F(LobbyTest, ABubblePointsAtTheLoadoutThatIsEmpty) {
    caches.player->AddBattle(true);
    caches.consumables->ClearLoadouts();
    // Four flares are in stock, but adding them doesn't equip them, so the countermeasure loadout
    // is still empty.
    caches.consumables->Add("flare_1", 4);
    lobby->startButton->button->Click();
    Run(40);
    auto* warning = world.FindFirst<GenericPopupView>();
    ASSERT_TRUE(warning);
    Click(*warning, "rightButtonComponent");
    Run(60);
    EXPECT_TRUE(lobby->countermeasuresBubble->Owner().ActiveInHierarchy());
}

TEST_F(LobbyTest, LeavingTheLobbyCancelsTheSearch) {
    lobby->startButton->button->Click();
    wireframe.DismissViews();
    // Answers findMatch, which was still waiting when the views were dismissed. The cancellation
    // is then the only request left, whether it was sent before or after this answer.
    client.Answer(protos::Response());
    EXPECT_THAT(client.Routes(), testing::ElementsAre("metagame.matchmakingHandler.cancelMatchmaking"));
}

TEST_F(LobbyTest, LeavingThroughTheChatCancelsTheVisibleSearch) {
    lobby->startButton->button->Click();
    requestors.matchmaking->OnMatchAwait(protos::MatchAwaitPush());
    Run(20);
    client.Answer(protos::Response());
    ASSERT_TRUE(world.FindFirst<MatchmakingView>());
    wireframe.PresentViewController(factory.CreateWorkshopViewController());
    Run(5);
    // Presenting the workshop must send exactly one cancellation, however many screens react to
    // it.
    EXPECT_THAT(client.Routes(), testing::Contains("metagame.matchmakingHandler.cancelMatchmaking").Times(1));
}

TEST_F(LobbyTest, IgnoresAMatchFoundWhileTheSearchIsCancelled) {
    lobby->startButton->button->Click();
    requestors.matchmaking->OnMatchAwait(protos::MatchAwaitPush());
    Run(40);
    world.FindFirst<MatchmakingView>()->cancelButton->Click();
    // The match arrives right after the click on cancel, before a frame has run or the server has
    // answered.
    requestors.matchmaking->OnMatchLocal(protos::MatchLocalPush());
    Run(40);
    EXPECT_FALSE(world.FindFirst<MatchmakingView>());
}

/// Name of an unknown map, and of an unknown aircraft for the player.
class UnknownMatchTest : public LobbyTest, public testing::WithParamInterface<std::pair<const char*, const char*>> {};

TEST_P(UnknownMatchTest, IsCancelledAndCostsNothing) {
    lobby->startButton->button->Click();
    Run(5);
    // Takes findMatch off the queue, so the list checked below holds only what follows from the
    // match.
    client.Answer(protos::Response());
    protos::MatchLocalPush push;
    protos::MatchPlayer& own = *push.mutable_match_info()->add_players();
    own.set_id(caches.player->PlayerId());
    own.set_aircraft_id(GetParam().second);
    push.mutable_match_info()->set_gamemode_key("payload");
    push.mutable_match_info()->set_environment_key(GetParam().first);
    requestors.matchmaking->OnMatchLocal(push);
    Run(300);
    MatchmakingView& search = *world.FindFirst<MatchmakingView>();
    EXPECT_TRUE(search.errorView->ActiveInHierarchy());
    // ElementsAre also rejects any further request, so nothing but the cancellation may have been
    // sent.
    EXPECT_THAT(client.Routes(), testing::ElementsAre("metagame.matchmakingHandler.cancelMatchmaking"));
    search.backButton->Click();
    Run(40);
    EXPECT_FALSE(world.FindFirst<MatchmakingView>());
}

// Each pair has just one unknown name: the map in the first, the aircraft in the second. Either
// must be enough to cancel the match.
INSTANTIATE_TEST_SUITE_P(OfNewerServers, UnknownMatchTest,
                         testing::Values(std::pair("moon", "dart"), std::pair("desert", "aircraft of next year")));

TEST_F(LobbyTest, ReturnsToTheLobbyIfAPartyMemberIsNoLongerReady) {
    Party party;
    party.leaderId = "friend";
    // Ready data that are present but empty count as ready; only an unset value means that a
    // member is not ready.
    party.members = {{.playerId = caches.player->PlayerId(), .profile = {}, .readyData = ConsumableLoadouts()},
                     {.playerId = "friend", .profile = {}, .readyData = ConsumableLoadouts()}};
    caches.party->UpdateParty("ABCD", party);
    Run(5);
    EXPECT_TRUE(lobby->cancelButton->Owner().ActiveInHierarchy());
    // The friend leads this party, so the player can cancel being ready but can't change the mode.
    EXPECT_FALSE(lobby->gameModeButton->Interactable());
    requestors.matchmaking->OnMatchAwait(protos::MatchAwaitPush());
    Run(40);
    ASSERT_TRUE(world.FindFirst<MatchmakingView>());

    // The search has already begun when the friend stops being ready. The updated party alone must
    // close its screen, without an error or a click.
    party.members[1].readyData.reset();
    caches.party->UpdateParty("ABCD", party);
    Run(40);
    EXPECT_FALSE(world.FindFirst<MatchmakingView>());
}

TEST_F(LobbyTest, APlayerWhoReturnsFollowsTheirPartyIntoItsMatch) {
    protos::MatchFoundPush push;  // This game can't play the match, so the search's screen stays open and shows that.
    requestors.matchmaking->OnMatchFound(push);
    Run(5);
    EXPECT_FALSE(world.FindFirst<MatchmakingView>()) << "without a party, the player has cancelled the search";
    Party party;
    // The player is the only member, is not ready and has not pressed start. Being in a party is
    // what makes the second push count.
    party.members = {{.playerId = caches.player->PlayerId(), .profile = {}, .readyData = {}}};
    caches.party->UpdateParty("ABCD", party);
    requestors.matchmaking->OnMatchFound(push);
    Run(5);
    EXPECT_TRUE(world.FindFirst<MatchmakingView>());
}

TEST_F(LobbyTest, FollowsTheirPartyIntoItsMatchEvenIfAMemberIsNotReady) {
    // Created before the search is confirmed, because the event expected below is sent in response
    // to that.
    const Support::SentEvents sent;
    Party party;
    party.members = {{.playerId = caches.player->PlayerId(), .profile = {}, .readyData = ConsumableLoadouts()},
                     {.playerId = "friend", .profile = {}, .readyData = {}}};
    caches.party->UpdateParty("ABCD", party);
    requestors.matchmaking->OnMatchAwait(protos::MatchAwaitPush());
    Run(5);
    EXPECT_EQ(std::ranges::count(sent.all, "RequestedMatch", &Support::SentEvents::Event::id), 1);
    protos::MatchFoundPush push;
    push.set_match_id("match");
    push.mutable_match_info()->set_gamemode_key("payload");
    push.mutable_match_info()->set_environment_key("desert");
    protos::MatchPlayer& own = *push.mutable_match_info()->add_players();
    own.set_id(caches.player->PlayerId());
    own.set_aircraft_id("dart");
    // No frame runs before the next check, so the match data must be in place when this call
    // returns.
    requestors.matchmaking->OnMatchFound(push);
    EXPECT_EQ(Match::ClientData::Current().matchData.matchId, "match");
}

TEST_F(LobbyTest, StaysOpenIfThereIsNobodyToPractiseAgainst) {
    // Replaces the bot data with a default configuration, which leaves nobody to practise against.
    configs.BotPowerCalculationData().Load(BotPowerCalculationConfig());
    caches.matchParams->Update(GameMode::Practice("payload"), "desert");
    // The second round shows that the lobby still reacts to the start button after the question
    // was closed.
    for (int attempt = 0; attempt < 2; ++attempt) {
        lobby->startButton->button->Click();
        Run(40);
        auto* question = world.FindFirst<GenericPopupView>();
        ASSERT_TRUE(question) << attempt;
        Click(*question, "rightButtonComponent");
        Run(60);
        EXPECT_FALSE(world.FindFirst<GenericPopupView>());
    }
}

TEST_F(LobbyTest, APlayerInTheWorkshopIsNotReady) {
    Party party;
    party.leaderId = "friend";
    party.members = {{.playerId = caches.player->PlayerId(), .profile = {}, .readyData = ConsumableLoadouts()},
                     {.playerId = "friend", .profile = {}, .readyData = {}}};
    caches.party->UpdateParty("ABCD", party);
    Run(5);
    wireframe.PresentViewController(factory.CreateWorkshopViewController());
    Run(40);
    // The player was ready in the lobby, so opening the workshop has to send new ready data. Only
    // the route is checked, and other requests may be waiting beside it.
    EXPECT_THAT(client.Routes(), testing::Contains("metagame.partyHandler.setReadyData"));
}

TEST_F(LobbyTest, SaysThatFriendsCanNotJoinAFreeForAll) {
    const LobbyPartySlot& slot = *lobby->partyPreview->rightSlot;
    // Returns whether the invitation can be used and whether the text about the blocked slot is
    // visible. Online payload gives (true, false) and online freeForAll gives (false, true).
    const auto shownIn = [&](const GameMode& mode) {
        caches.matchParams->Update(mode, "desert");
        Run(2);
        return std::pair(slot.inviteCard->CanInteract(), slot.blockedText->Owner().ActiveInHierarchy());
    };
    EXPECT_EQ(shownIn(GameMode::Online("payload")), std::pair(true, false));
    EXPECT_EQ(shownIn(GameMode::Online("freeForAll")), std::pair(false, true));
    EXPECT_EQ(shownIn(GameMode::Practice("payload")), std::pair(false, false)) << "there is no invitation at all";
}

TEST_F(LobbyTest, ShowsAircraftAndOptionsOfPartyMembers) {
    Party party;
    party.leaderId = caches.player->PlayerId();
    party.members = {{.playerId = party.leaderId, .profile = {}, .readyData = {}},
                     {.playerId = "friend", .profile = {}, .readyData = {}}};
    // There is no picture for this flag, so the card has to fall back to the default one.
    party.members[1].profile.flag = "Atlantis";
    caches.party->UpdateParty("ABCD", party);
    Run(5);
    LobbyPlayer& card = *lobby->partyPreview->leftSlot->playerPreview;
    EXPECT_TRUE(std::ranges::any_of(
        card.playerNameView->Owner().GetAllInChildren<Engine::Image>(true),
        [](Engine::Image* image) { return image->GetPicture() == Engine::Sprite("Flags/default"); }));
    EXPECT_THAT(card.rankText->GetText(), testing::HasSubstr("rankAbbreviation_RKI (1)"));
    // The friend has no ready data yet, so there is no equipment to show. The area appears further
    // down, once the ready data are set.
    EXPECT_FALSE(card.equipmentArea->ActiveInHierarchy());
    EXPECT_FALSE(card.dropdown->ActiveInHierarchy());
    card.cardButton->Click();
    EXPECT_TRUE(card.kickButton->Owner().ActiveInHierarchy());
    card.kickButton->Click();
    Run(5);
    EXPECT_THAT(client.Routes(), testing::ElementsAre("metagame.partyHandler.kickPartyMember"));
    EXPECT_FALSE(card.dropdown->ActiveInHierarchy());

    party.members[1].readyData = ConsumableLoadouts();
    caches.party->UpdateParty("ABCD", party);
    Run(5);
    EXPECT_TRUE(card.equipmentArea->ActiveInHierarchy());

    card.cardButton->Click();
    // The menu was opened for "friend", and now the same card stands for someone else. If it
    // stayed open, its kick button would act on the new member.
    party.members[1].playerId = "another friend";
    caches.party->UpdateParty("ABCD", party);
    Run(5);
    EXPECT_FALSE(card.dropdown->ActiveInHierarchy()) << "this click was meant for the first member";
}

TEST_F(LobbyTest, TrialsEndAtTheHighestOpenLevelAndPayTheFirstVictoryOnce) {
    CombatTrialConfig ladder{.enabled = true, .trials = std::vector<Trial>(3)};
    for (Trial& trial : ladder.trials) {
        trial.firstWinRewards = {{RewardType::CURRENCY, "hard", 10}};
        trial.guaranteedRewards = {{RewardType::CURRENCY, "soft", 100}};
        trial.possibleRewards = {{RewardType::CURRENCY, "soft", 50}};
    }
    const ScreenServices services{wireframe, factory, caches, &requestors, configs, collections};
    CombatTrialView& trials = *lobby->combatTrialView;
    std::vector<int> chosen;
    // Listens before Setup, so the single entry expected at the end also shows that Setup itself
    // reports no change.
    const auto listening = trials.OnSelectCombatTrialChanged.Subscribe([&](int index) { chosen.push_back(index); });
    trials.Setup(services,
                 {.combatTrialConfig = ladder, .currentCombatTrialIndex = 1, .maxUnlockedCombatTrialValue = 2});
    // Trial 1 is the highest open one and lists one reward, as many as it has for a first victory.
    // Trial 0 below it lists two, as many as its guaranteed and possible rewards together.
    EXPECT_EQ(trials.simpleRewardsListView->Rewards().size(), 1u);
    // An unlocked value of 2 opens the indexes 0 and 1, so this step up from 1 changes nothing.
    // The next step goes down to 0, and the last one stays there. Only the move to 0 is reported.
    trials.UpdateCombatTrialIndex(true);
    trials.UpdateCombatTrialIndex(false);
    EXPECT_EQ(trials.simpleRewardsListView->Rewards().size(), 2u);
    trials.UpdateCombatTrialIndex(false);
    EXPECT_THAT(chosen, testing::ElementsAre(0));
}

TEST_F(LobbyTest, OffersFuelToPlayersWithoutAnyAndThenStartsTheMatch) {
    // Uses up all five charges from the fixture.
    caches.energy->Consume(5);
    caches.player->UpdatePlayerHardCurrency(10'000);
    lobby->startButton->button->Click();
    Run(40);
    EXPECT_TRUE(client.Routes().empty());
    FuelConfirmationView* question = world.FindFirst<FuelConfirmationView>();
    ASSERT_TRUE(question);
    question->refillButton->Click();
    // The second click comes before a frame has run and must not buy another refill.
    question->refillButton->Click();
    Run(5);
    ASSERT_THAT(client.Routes(), testing::ElementsAre("metagame.energyHandler.buyRefill"));
    // The tank is already full in the cache although the purchase is unanswered. The search starts
    // only after the answer below.
    EXPECT_EQ(caches.energy->Charges(), caches.energy->MaxCharges());
    client.Answer(protos::Response());
    Run(40);
    EXPECT_THAT(client.Routes(), testing::ElementsAre("metagame.matchmakingHandler.findMatch"));
    EXPECT_FALSE(world.FindFirst<FuelConfirmationView>());
}

TEST_F(LobbyTest, ShowsClubMembersThatARefillAlsoFillsTheirExtraSlots) {
    caches.player->AddDivAduzPassTime(86400);
    wireframe.CurrentViewController()->PresentViewController(factory.CreateFuelDetailsViewController());
    Run(40);
    // Returns how far the extra slots of a tank are filled. The image is found by the name of its
    // object and has to exist, since the result of the search is dereferenced.
    const auto fillOf = [](const FuelTankView& tank) {
        const auto parts = tank.Owner().GetAllInChildren<Engine::Image>();
        const auto isExtra = [](auto* part) { return part->Owner().Name() == "divAduzExtraSlotsFillImage"; };
        return (*std::ranges::find_if(parts, isExtra))->FillAmount();
    };
    const FuelDetailsView& popup = *world.FindFirst<FuelDetailsView>();
    // The popup shows two tanks: the player's own with empty extra slots, and the one after a
    // refill with full ones.
    EXPECT_EQ(fillOf(*popup.playerTankView), 0);
    EXPECT_NEAR(fillOf(*popup.playerRefillTankView), 1, 0.001f);
}

TEST_F(LobbyTest, SaysThatFuelIsOnlyABonusIfItIsOne) {
    // The message needs both conditions. With a factor of 1 fuel brings no bonus, and if a match
    // can't start without fuel, it is more than a bonus.
    const struct {
        bool isOptional;
        double factor;
        bool says;
    } cases[] = {{true, 2, true}, {true, 1, false}, {false, 2, false}};
    for (const auto& one : cases) {
        configs.Matchmaking().SetDefault(
            {{"PermitStartMatchWithoutEnergy", one.isOptional}, {"ConsumedEnergyXPMultiplier", one.factor}});
        // The popup is created after the settings are changed and is never presented, so its
        // message must be set up by the factory call.
        auto popup = factory.CreateFuelDetailsViewController();
        EXPECT_EQ(popup->View()->fuelMessage->Owner().ActiveSelf(), one.says) << one.isOptional << " " << one.factor;
    }
}

TEST_F(LobbyTest, LeadsToTheShopIfThePlayerCannotPayForFuel) {
    caches.energy->Consume(5);
    caches.player->UpdatePlayerHardCurrency(0);
    lobby->startButton->button->Click();
    Run(40);
    // With no hard currency, this click must not send a purchase. The question closes and another
    // popup takes its place.
    world.FindFirst<FuelConfirmationView>()->refillButton->Click();
    Run(60);
    EXPECT_TRUE(client.Routes().empty());
    EXPECT_FALSE(world.FindFirst<FuelConfirmationView>());
    EXPECT_TRUE(world.FindFirst<GenericPopupView>());
}

}  // namespace
