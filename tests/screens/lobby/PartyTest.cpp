#include <gmock/gmock.h>

#include "metagame/matchmaking/MetagameMatchParamsCache.h"
#include "metagame/matchmaking/MetagameMatchmakingRequestor.h"
#include "metagame/party/MetagamePartyCache.h"
#include "protocol/account_match/match_found.pb.h"
#include "screens/ScreenTest.h"
#include "screens/lobby/LobbyViewController.h"
#include "screens/lobby/PartySetupViewController.h"
#include "screens/match/GameplayInitializer.h"
#include "screens/profile/PlayerProfileViewController.h"
#include "support/Await.h"
#include "ui/framework/overlays/KeyNavigation.h"

using namespace Stratolance;

namespace {

/// A game with an open lobby, in a world of its own.
class PartyPlayer final : public ServedScreens {
public:
    explicit PartyPlayer(const LocalServer& server) : ServedScreens(server) {
        app.initializer = &initializer;
        LogIn();
        initializer.Inject(wireframe, caches);
        caches.matchParams->Update(GameMode::Online("payload"), "desert");
        for (const char* step : {"FirstBattleStep", "SecondBattleStep"})
            caches.player->AddOnboardingStepCompleted(step);
        requestors.matchmaking->OnMatchFound.Add(
            [this](const protos::MatchFoundPush& push) { matchId = std::string(push.match_id()); });
        wireframe.PresentViewController(factory.CreateLobbyViewController());
        Run(40);
    }
    void TestBody() override {}
    using ServedScreens::caches, ServedScreens::world;

    LobbyView& Lobby() { return *world.FindFirst<LobbyView>(); }
    /// Returns the number of party members, and how many of them are ready.
    std::pair<int, int> Members() const {
        const auto& party = caches.party->Party();
        return {caches.party->PartySize(),
                party ? int(std::ranges::count_if(party->members, &Party::Member::Ready)) : 0};
    }
    void Frame() {
        Engine::World::Use use(world);
        Run(1);
    }
    template <class Action>
    void Do(Action action) {
        Engine::World::Use use(world);
        action();
    }
    void Click(const Engine::Ref<Engine::Button>& button) {
        Do([&] { button->Click(); });
    }
    bool CanStart() { return Lobby().startButton->Owner().ActiveInHierarchy(); }
    void Disconnect() {
        Do([this] { client.Destroy(); });
    }

    std::string matchId;

private:
    GameplayInitializer initializer{factory, configs, collections};
};

class PartyTest : public testing::Test {
protected:
    template <class Condition>
    bool Until(Condition condition) {
        const auto step = [this] {
            leader->Frame();
            if (guest) guest->Frame();
        };
        const bool reached = Support::StepUntil(step, condition);
        // Changes of the caches become visible in the next frames.
        for (int i = 0; i < 5; ++i) step();
        return reached && condition();
    }
    bool BothSee(int members, int ready) {
        return Until([&] {
            const std::pair seen(members, ready);
            return leader->Members() == seen && (!guest || guest->Members() == seen);
        });
    }
    /// Waits until the server removes the member who lost the connection, which takes a minute.
    bool LeaderIsLeftAlone() {
        return Until([&] {
            ++Support::MovedClock::seconds;
            return leader->Members() == std::pair(1, 0);
        });
    }
    PartySetupView* OpenSetup(PartyPlayer& player) {
        player.Click(player.Lobby().partyPreview->rightSlot->inviteCard);
        PartySetupView* setup = nullptr;
        Until([&] { return (setup = player.world.FindFirst<PartySetupView>()) != nullptr; });
        for (int i = 0; i < 40; ++i) player.Frame();
        return setup;
    }
    /// Joins the leader's party by its code.
    void Join() {
        PartySetupView* setup = OpenSetup(*guest);
        guest->Do([&] { setup->idInputField->SetText(leader->caches.party->PartyId()); });
        guest->Click(setup->joinButton);
        Until([&] { return !guest->world.FindFirst<PartySetupView>(); });
    }

    LocalServer server{{.content = "content", .clock = &Support::MovedClock::Now}};
    std::unique_ptr<PartyPlayer> leader = std::make_unique<PartyPlayer>(server);
    std::unique_ptr<PartyPlayer> guest = std::make_unique<PartyPlayer>(server);
};

TEST_F(PartyTest, APartyFliesTogetherAndDoesNotWaitForLostMembers) {
    leader->Click(OpenSetup(*leader)->createButton);
    ASSERT_TRUE(Until([&] { return leader->Members() == std::pair(1, 0); }));
    Join();
    ASSERT_TRUE(BothSee(2, 0));

    // The leader gets ready with a double click, though "Cancel" appears in the same place, and then cancels.
    const Engine::Vector2 place = KeyNavigation::CenterOf(*leader->Lobby().startButton->button);
    for (int i = 0; i < 2; ++i) {
        leader->Do([&] { Engine::InterfaceInput::Of(leader->world).Click(place); });
        ASSERT_TRUE(BothSee(2, 1));
    }
    EXPECT_FALSE(leader->CanStart());
    leader->Click(leader->Lobby().cancelButton);
    ASSERT_TRUE(BothSee(2, 0));
    EXPECT_TRUE(leader->CanStart());

    // The guest loses the connection while the leader waits for them.
    leader->Click(leader->Lobby().startButton->button);
    ASSERT_TRUE(BothSee(2, 1));
    guest->Disconnect();
    guest.reset();
    ASSERT_TRUE(LeaderIsLeftAlone());
    EXPECT_TRUE(leader->CanStart());
    EXPECT_EQ(leader->matchId, "");

    // Another player joins, and both find the same match.
    guest = std::make_unique<PartyPlayer>(server);
    Join();
    ASSERT_TRUE(BothSee(2, 0));
    guest->Click(guest->Lobby().startButton->button);
    ASSERT_TRUE(BothSee(2, 1));
    leader->Click(leader->Lobby().startButton->button);
    ASSERT_TRUE(Until([&] { return !leader->matchId.empty() && !guest->matchId.empty(); }));
    // The part of the id after the slash differs for each player.
    const auto match = [](const std::string& id) { return id.substr(0, id.find('/')); };
    EXPECT_EQ(match(leader->matchId), match(guest->matchId));
    EXPECT_TRUE(BothSee(2, 0));
}

TEST_F(PartyTest, PlayersWhoAreRemovedOrLeftByTheLeaderContinueAlone) {
    leader->Click(OpenSetup(*leader)->createButton);
    ASSERT_TRUE(Until([&] { return leader->Members() == std::pair(1, 0); }));
    Join();
    ASSERT_TRUE(BothSee(2, 0));
    auto friendOfGuest = std::make_unique<PartyPlayer>(server);
    ++Support::MovedClock::seconds;  // new accounts at the address of a player who was removed can't join

    // The guest has opened a profile.
    guest->Click(guest->Lobby().partyPreview->localPlayerPreview->cardButton);
    for (int i = 0; i < 40; ++i) guest->Frame();
    const LobbyPlayer& card = *leader->Lobby().partyPreview->leftSlot->playerPreview;
    leader->Click(card.cardButton);
    leader->Click(card.kickButton);
    ASSERT_TRUE(Until([&] { return guest->Members() == std::pair(0, 0) && leader->Members() == std::pair(1, 0); }));
    EXPECT_TRUE(guest->Lobby().startButton->Owner().ActiveSelf()) << "the lobby below the profile is updated";
    EXPECT_TRUE(guest->world.FindFirst<PlayerProfileView>());

    // The leader leaves the party while another guest is ready.
    guest = std::move(friendOfGuest);
    Join();
    ASSERT_TRUE(BothSee(2, 0));
    guest->Click(guest->Lobby().startButton->button);
    ASSERT_TRUE(BothSee(2, 1));
    std::swap(leader, guest);
    guest->Disconnect();
    guest.reset();
    ASSERT_TRUE(LeaderIsLeftAlone());
    EXPECT_TRUE(leader->CanStart());
    EXPECT_TRUE(leader->Lobby().gameModeButton->Interactable());
}

}  // namespace
