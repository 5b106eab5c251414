/*
 * Takes the server away at bad moments and checks that the player loses neither rewards, fuel,
 * chat nor an invitation. The server and the game are optional members of one fixture, so a test
 * can end and begin each of them on its own. The server's database and ports stay the same, so a
 * new server knows the old accounts and the game finds it at the old address. Both use one
 * simulated clock, which advances with the frames that Run plays or when a test moves it.
 */
#include <gmock/gmock.h>

#include <atomic>

#include "core/utilities/FormatUtils.h"
#include "engine/base/Files.h"
#include "engine/ui/text/Text.h"
#include "engine/world/ProgramFolders.h"
#include "game/RunRecord.h"
#include "match/control/client/ClientData.h"
#include "match/control/client/MatchControllerClient.h"
#include "match/hud/results/MatchEndView.h"
#include "metagame/PlayedGame.h"
#include "metagame/energy/MetagameEnergyCache.h"
#include "screens/chat/ChatView.h"
#include "screens/hangar/HangarView.h"
#include "screens/lobby/LobbyViewController.h"
#include "support/FreePort.h"
#include "support/TemporaryFolder.h"
#include "ui/framework/overlays/LoadingView.h"
#include "ui/framework/popups/GenericPopupViewController.h"

using namespace Stratolance;
using Match::MatchControllerClient;

namespace {

/// A player without a screen. Their server stops while the game needs it, and starts again later.
class ServerLossTest : public testing::Test {
protected:
    ServerLossTest() {
        std::filesystem::create_directories(device / "settings");
        BeginServer();
        Engine::ReplaceFile(device / "settings/MetagameServers.json",
                            "{\"production\": \"localhost:" + std::to_string(port) + "\"}");
        BeginGame();
    }

    void BeginServer() {
        server.emplace(LocalServerOptions{.content = Engine::FindContentFolder(),
                                          .database = device / "accounts.sqlite",
                                          .port = port,
                                          .chatPort = chatPort,
                                          .clock = [this] { return Engine::DateTime(now); }});
    }
    Engine::WorldOptions Options() const {
        return {.content = Engine::FindContentFolder(), .data = device, .waitsForAnswers = true};
    }
    // Also serves as the restart that the game asks for. The old world ends first, but the record
    // stays, so what the game has noted there reaches the next run.
    void BeginGame() {
        world.emplace(Options());
        world->Time().SetWallClock([this] { return Engine::DateTime(now); });
        record.restart = false;
        RunRecord::Lend(*world, record);
        world->GetScenes().Load("StartScene");
    }
    // A restart replaces the world in the middle of this, so pointers to views must be fetched
    // again afterwards.
    void Run(float seconds) {
        constexpr int Rate = 30;
        for (int frames = int(seconds * Rate); frames > 0; --frames) {
            now += Engine::TimeSpan::TicksPerSecond / Rate;
            world->RunFrame(1.0 / Rate);
            if (record.restart) BeginGame();
        }
    }
    // Plays up to 1000 steps of 3 frames, which is 100 seconds on the simulated clock. The
    // condition is asked once more for the result, so it must tolerate repeated calls.
    template <class Condition>
    bool RunUntil(Condition reached) {
        for (int steps = 0; steps < 1000 && !reached(); ++steps) Run(0.1f);
        return reached();
    }
    template <class View>
    View* Shown() {
        return world->FindFirst<View>();
    }
    template <class View>
    bool Shows() {
        // A view behind the loading screen doesn't count yet.
        return RunUntil([this] { return Shown<View>() && !Shown<LoadingView>(); });
    }
    MatchControllerClient* Fight() {
        auto* match = Shown<MatchControllerClient>();
        // Null also while the match still loads and after it has ended.
        return match && match->Status() == Match::MatchStatus::Ongoing ? match : nullptr;
    }
    /// Takes away all jets, which ends the match with the next frame.
    void EndFight() {
        for (Match::JetSystemsController* jet : Fight()->ActiveJets()) jet->healthComponent->lives = 0;
    }

    // Leaves the player in the search, before a match has been found.
    void LookForMatch() {
        ASSERT_TRUE(Shows<HangarView>());
        Run(2);
        Shown<HangarView>()->battleButton->button->Click();
        ASSERT_TRUE(Shows<LobbyView>());
        Run(1);
        Shown<LobbyView>()->startButton->button->Click();
        ASSERT_TRUE(Shows<MatchmakingView>());
    }
    std::string Texts() {
        std::string all;
        for (auto* text : world->FindAll<Engine::Text>()) all += text->GetText() + "\n";
        return all;
    }
    /// Reads the player's account from the server. Ends the player's game first.
    template <class Look>
    void LookAtAccount(Look look) {
        // The second world uses the same data folder, so it logs in as the same player. The server
        // has to run at this point.
        world.reset();
        Engine::World other(Options());
        other.Time().SetWallClock([this] { return Engine::DateTime(now); });
        PlayedGame game(other, *server);
        look(game.caches);
    }

    const Support::TemporaryFolder device;
    // Atomic, because the server may ask for the time in another thread than the one that runs the
    // frames.
    std::atomic<int64_t> now{Engine::DateTime(2026, 3, 3).Ticks()};
    const uint16_t port = Support::FreePort(), chatPort = Support::FreePort();
    std::optional<LocalServer> server;
    RunRecord record;
    // Declared last, so the game ends before the record, the server and the clock that it uses.
    std::optional<Engine::World> world;
};

TEST_F(ServerLossTest, PaysForAMatchOnceTheServerIsBack) {
    ASSERT_NO_FATAL_FAILURE(LookForMatch());
    ASSERT_TRUE(RunUntil([this] { return Fight(); }));
    server.reset();
    now += Engine::TimeSpan::FromMinutes(3).Ticks();  // A match that has just begun earns nothing.
    EndFight();
    EXPECT_TRUE(RunUntil([this] {
        auto* end = Shown<Match::MatchEndView>();
        // IsConnected is a function that may not be set yet, so it is tested before it is called.
        return end && end->Rewards().IsConnected && !end->Rewards().IsConnected();
    })) << "the player would wait for their rewards";
    // Continues through the results into the hangar, where a popup reports the lost connection.
    ASSERT_TRUE(RunUntil([this] {
        // Clicks again in each step until the results have led to the popup.
        if (auto* end = Shown<Match::MatchEndView>()) end->OnContinueClick();
        return Shown<GenericPopupView>();
    }));
    BeginServer();
    Shown<GenericPopupView>()->Owner().GetInChildren<Engine::Button>()->OnClick();
    ASSERT_TRUE(Shows<HangarView>());
    Run(1);  // The rewards come with the server's answer to the report.
    // Collected now, because LookAtAccount ends the world with all its texts.
    const std::string shown = Texts();
    LookAtAccount([&](const MetagameCacheCollection& caches) {
        EXPECT_EQ(caches.player->TotalBattles(), 1);
        // The line break marks the end of the number, so that 150 isn't found in 1500.
        EXPECT_THAT(shown, testing::HasSubstr(FormatUtils::FormatInteger(caches.player->SoftCurrency()) + "\n"));
    });
}

TEST_F(ServerLossTest, TheChatReconnects) {
    ASSERT_TRUE(Shows<HangarView>());
    Shown<HangarView>()->topBar->OnButtonClicked("chat");
    const auto talks = [this] {
        auto* chat = Shown<ChatView>();  // It greets new players once it is connected.
        return chat && chat->disclaimerButton->Owner().ActiveInHierarchy();
    };
    ASSERT_TRUE(RunUntil(talks));
    server.reset();
    Run(4);  // short enough for the game to reconnect by itself
    BeginServer();
    // Makes sure that the chat had really lost its connection. Otherwise the next line would prove
    // nothing.
    ASSERT_FALSE(talks());
    EXPECT_TRUE(RunUntil(talks));
}

TEST_F(ServerLossTest, AnInterruptedSearchCostsNoFuel) {
    ASSERT_NO_FATAL_FAILURE(LookForMatch());
    server.reset();
    Run(1);
    BeginServer();
    Run(20);
    // The search stays open and shows its error, though the server is back.
    EXPECT_TRUE(Shown<MatchmakingView>()->errorView->ActiveSelf());
    LookAtAccount([](const MetagameCacheCollection& caches) { EXPECT_TRUE(caches.energy->IsFull()); });
}

/// The player opens an invitation to a party at an inconvenient moment.
class LinkInBetweenTest : public ServerLossTest {
protected:
    void OpenInvitation() { world->OnOpenedByLink("stratolance://play?team=abc123"); }
    /// Opens the invitation while a popup says that there is no connection, and then starts the server again.
    void OpenInvitationWithoutConnection() {
        ASSERT_TRUE(Shows<HangarView>());
        server.reset();
        ASSERT_TRUE(RunUntil([this] { return Shown<GenericPopupView>(); }));
        OpenInvitation();
        Run(1);
        EXPECT_FALSE(Shown<LobbyView>());
        BeginServer();
    }
};

TEST_F(LinkInBetweenTest, WaitsForTheEndOfTheMatch) {
    ASSERT_NO_FATAL_FAILURE(LookForMatch());
    ASSERT_TRUE(RunUntil([this] { return Fight(); }));
    OpenInvitation();
    Run(1);
    // The invitation must not have ended the match.
    ASSERT_TRUE(Fight());
    EXPECT_FALSE(Shown<LobbyView>());
    EndFight();
    EXPECT_TRUE(RunUntil([this] {
        if (auto* end = Shown<Match::MatchEndView>()) end->OnContinueClick();
        return Shown<LobbyView>();
    }));
}

TEST_F(LinkInBetweenTest, WaitsUntilThePlayerTriesToConnectAgain) {
    ASSERT_NO_FATAL_FAILURE(OpenInvitationWithoutConnection());
    Shown<GenericPopupView>()->Owner().GetInChildren<Engine::Button>()->OnClick();
    EXPECT_TRUE(Shows<LobbyView>());
}

TEST_F(LinkInBetweenTest, WaitsUntilTheGameConnectsByItself) {
    ASSERT_NO_FATAL_FAILURE(OpenInvitationWithoutConnection());
    world->OnPause(false);  // the player returns to the game's window
    EXPECT_TRUE(Shows<LobbyView>());
}

TEST_F(LinkInBetweenTest, EndsTheSearchForAMatch) {
    ASSERT_NO_FATAL_FAILURE(LookForMatch());
    OpenInvitation();
    // Leaves time in which a search that secretly goes on could still lead to a match.
    Run(30);
    EXPECT_FALSE(Shown<MatchmakingView>());
    EXPECT_TRUE(Shown<LobbyView>());
    EXPECT_FALSE(Fight());
    LookAtAccount([](const MetagameCacheCollection& caches) { EXPECT_TRUE(caches.energy->IsFull()); });
}

TEST_F(LinkInBetweenTest, DoesNotInterruptAMatchThatIsLoading) {
    ASSERT_NO_FATAL_FAILURE(LookForMatch());
    // The id is known before the fight begins. From this moment the invitation has to wait, while
    // a search without a match gives way to it.
    ASSERT_TRUE(RunUntil([] { return !Match::ClientData::Current().matchData.matchId.empty(); }));
    OpenInvitation();
    EXPECT_TRUE(RunUntil([this] { return Fight(); }));
    EXPECT_FALSE(Shown<LobbyView>());
    // The record outlives the world, so the link is still there for the next start.
    EXPECT_NE(record.launchUrl, "") << "the invitation has to open after the match";
}

}  // namespace
