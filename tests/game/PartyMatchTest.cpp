/*
 * Plays whole matches between several complete games in one process, each game in a thread of its
 * own and connected to a server that the test starts. The test thread hands actions to a game's
 * thread, which runs them between two frames, and blocks until it has the answer. With these
 * actions, friends form a party through the buttons of hangar and lobby, get ready and fly. Then a
 * player, a connection or a network link fails, and the test checks what the others see.
 */
#include <gtest/gtest.h>

#include <future>

#include "engine/base/Files.h"
#include "engine/world/ProgramFolders.h"
#include "engine/world/World.h"
#include "game/AppDelegate.h"
#include "game/GameInitializer.h"
#include "game/RunRecord.h"
#include "libs/localization/LocalizationManager.h"
#include "match/control/client/ClientData.h"
#include "match/control/client/MatchControllerClient.h"
#include "match/hud/results/MatchEndView.h"
#include "match/net/Client.h"
#include "screens/hangar/HangarView.h"
#include "screens/lobby/LobbyViewController.h"
#include "screens/lobby/PartySetupViewController.h"
#include "standins/metagame/LocalServer.h"
#include "support/TemporaryFolder.h"
#include "ui/framework/popups/GenericPopupViewController.h"

using namespace Stratolance;
using Match::MatchControllerClient;

namespace {

/// Runs a whole game in a thread with a data folder of its own, as a separate device would. The test reads and acts
/// between its frames.
class Device {
public:
    explicit Device(const LocalServer& server) {
        std::filesystem::create_directories(data / "settings");
        Engine::ReplaceFile(data / "settings/MetagameServers.json",
                            R"({"production": "localhost:)" + std::to_string(server.Port()) + "\"}");
        // Starts last, when the settings file names the server and all members exist, because Run
        // uses them at once.
        thread = std::thread([this] { Run(); });
    }
    // Run looks at the flag between frames, so the join waits for the current frame and for the
    // end of the world. After that the data folder can be deleted.
    ~Device() {
        stop = true;
        thread.join();
    }

    // Blocks until the device's thread has run the action after a frame. The future also brings
    // back an exception from the action. There is room for one waiting action, so two threads must
    // not call this for the same device at once: the second would replace the first, whose caller
    // would wait in vain.
    template <class Action>
    auto Do(Action action) {
        std::packaged_task<decltype(action(std::declval<Engine::World&>()))(Engine::World&)> task(std::move(action));
        auto answer = task.get_future();
        {
            std::lock_guard lock(mutex);
            // A std::function needs a target that can be copied, and a packaged_task can only be
            // moved, so the lambda refers to the task. Waiting for the answer below keeps it in
            // scope until it has its result.
            next = [&task](Engine::World& world) { task(world); };
        }
        return answer.get();
    }
    // Asks in the device's thread and measures real time, as the games run in real time. The
    // deadline counts only after a failed answer, so the condition is asked at least once.
    template <class Condition>
    bool Until(Condition condition, int seconds = 150) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(seconds);
        while (!Do(condition)) {
            if (std::chrono::steady_clock::now() > end) return false;
            std::this_thread::sleep_for(std::chrono::milliseconds(20));
        }
        return true;
    }
    /// Waits until animations of new screens have ended.
    void Rest() {
        // At most one action runs after each frame, so 20 empty ones take about 20 frames, or two
        // thirds of a second at 30 frames per second.
        for (int frames = 20; frames > 0; --frames) Do([](Engine::World&) {});
    }
    template <class View>
    bool Shows() {
        return Until([](Engine::World& world) { return world.FindFirst<View>() != nullptr; });
    }

private:
    // The world is created, run and destroyed in this thread.
    void Run() {
        Engine::World world({.content = Engine::FindContentFolder(), .data = data, .realTime = true});
        RunRecord record;
        RunRecord::Lend(world, record);
        world.GetScenes().Load("StartScene");
        while (!stop) {
            world.Time().SetTargetFrameRate(30);  // Several games share this machine, so each runs at a low frame rate.
            world.RunFrame();
            std::function<void(Engine::World&)> asked;
            {
                std::lock_guard lock(mutex);
                // Emptying the slot makes the action run just once. It runs after the lock is
                // released.
                asked = std::exchange(next, {});
            }
            if (asked) asked(world);
        }
    }

    const Support::TemporaryFolder data;
    std::mutex mutex;
    std::function<void(Engine::World&)> next;
    std::atomic<bool> stop = false;
    std::thread thread;
};

// Needs a view that is on its way or already there. A failed assertion leaves just this function,
// so callers have to check for fatal failures themselves.
template <class View>
void Click(Device& device, Engine::Ref<Engine::Button> View::* button) {
    ASSERT_TRUE(device.Shows<View>());
    device.Rest();
    device.Do([=](Engine::World& world) { (world.FindFirst<View>()->*button)->Click(); });
}

// Ends with a click on the card for invitations, which opens the PartySetupView that Meet
// continues with.
void EnterLobby(Device& device) {
    ASSERT_TRUE(device.Shows<HangarView>());
    device.Rest();
    device.Do([](Engine::World& world) { world.FindFirst<HangarView>()->battleButton->button->Click(); });
    ASSERT_TRUE(device.Shows<LobbyView>());
    device.Rest();
    device.Do([](Engine::World& world) { world.FindFirst<LobbyView>()->partyPreview->rightSlot->inviteCard->Click(); });
}

std::string PartyCode(Device& device) {
    return device.Do([](Engine::World& world) { return world.FindFirst<LobbyView>()->partyIdText->GetText(); });
}

void GetReady(Device& device) {
    device.Do([](Engine::World& world) { world.FindFirst<LobbyView>()->startButton->button->Click(); });
}

/// Returns the port of the player's match if it runs on a match server. 0 before it begins.
int RemoteMatch(Engine::World& world) {
    auto* match = world.FindFirst<MatchControllerClient>();
    if (!match || match->Status() != Match::MatchStatus::Ongoing) return 0;
    // Other types of matches give 0 too, so FliesOnline doesn't mistake them for a match on a
    // server.
    return match->Match().matchType == Match::MatchType::OnlineRemote ? match->Match().port : 0;
}
// Needs a running match that lists this player, since neither search is checked for an empty
// result.
int TeamOf(Engine::World& world) {
    const Match::MatchData& match = world.FindFirst<MatchControllerClient>()->Match();
    const std::string& id = Match::ClientData::Current().playerId;
    return std::ranges::find(match.matchInfo.players(), id, &protos::MatchPlayer::id)->team_id();
}
bool FliesOnline(Engine::World& world) {
    return RemoteMatch(world) != 0;
}

// The leader's code is read after the setup view has closed, when the lobby shows the new party.
// Equal codes in both lobbies at the end prove that the guest has joined this party and not one of
// their own.
void Meet(Device& leader, Device& guest) {
    EnterLobby(leader);
    Click(leader, &PartySetupView::createButton);
    ASSERT_TRUE(leader.Until([](Engine::World& world) { return !world.FindFirst<PartySetupView>(); }));
    const std::string code = PartyCode(leader);
    EnterLobby(guest);
    ASSERT_TRUE(guest.Shows<PartySetupView>());
    guest.Do([&](Engine::World& world) { world.FindFirst<PartySetupView>()->idInputField->SetText(code); });
    Click(guest, &PartySetupView::joinButton);
    ASSERT_TRUE(guest.Until([](Engine::World& world) { return !world.FindFirst<PartySetupView>(); }));
    ASSERT_EQ(PartyCode(guest), code);
}

/// A copy of the game's content with other values in some files. The server's matches start sooner than usual, because
/// creating them takes less time here.
class ChangedContent {
public:
    ChangedContent() {
        LinkEachOf(original, folder);
        Change("scenes/Scenes/Server/StartScene.json", [](Engine::Json& scene) {
            for (auto& component : scene["entities"][0]["components"]) {
                if (component.is_object() && component["type"] == "MatchServer") component["matchStartDelay"] = 4000;
            }
        });
    }

    // Turns each linked folder on the way to the file into a real folder of links, so the original
    // content stays as it is. For "configuration/client.json", "configuration" becomes real and
    // its other entries stay links. The edit starts from the original file, so a second change of
    // the same file would drop the first.
    template <class Edit>
    void Change(const std::filesystem::path& file, Edit edit) {
        std::filesystem::path place = folder, from = original;
        for (const auto& part : file) {
            if (std::filesystem::is_symlink(place)) LinkEachOf(from, place);
            place /= part;
            from /= part;
        }
        Engine::Json json = Engine::ParseJson(Engine::ReadFile(from).value());
        edit(json);
        // Without the link, the new text can't end up in the original file.
        std::filesystem::remove(place);
        Engine::ReplaceFile(place, Engine::JsonText(json));
    }

    const Support::TemporaryFolder folder;

private:
    // Needs a link or an empty folder at the place, because remove throws if a folder has entries.
    static void LinkEachOf(const std::filesystem::path& from, const std::filesystem::path& place) {
        std::filesystem::remove(place);
        std::filesystem::create_directory(place);
        for (auto& entry : std::filesystem::directory_iterator(from)) {
            std::filesystem::create_symlink(entry, place / entry.path().filename());
        }
    }

    // Has to be absolute, since a relative target of a link would be looked up from the link's own
    // folder.
    const std::filesystem::path original = std::filesystem::canonical(Engine::FindContentFolder());
};

/// Two friends, each on a device of their own, who form a party.
class PartyMatchTest : public testing::Test {
protected:
    explicit PartyMatchTest(float patience = 30) : server({.content = content.folder, .matchPatience = patience}) {}

    // The order of these members matters: the server reads the content, and the devices read the
    // server's port. They are destroyed the other way round, so the games end before their server.
    const ChangedContent content;
    const LocalServer server;
    Device leader{server};
    // A pointer, so that a test can end the guest's whole game in the middle of a match.
    std::unique_ptr<Device> guest = std::make_unique<Device>(server);
};

TEST_F(PartyMatchTest, FriendsFlyTogetherAndTheMatchContinuesWithoutOne) {
    ASSERT_NO_FATAL_FAILURE(Meet(leader, *guest));
    GetReady(*guest);
    GetReady(leader);
    ASSERT_TRUE(leader.Until(FliesOnline));
    ASSERT_TRUE(guest->Until(FliesOnline));
    EXPECT_EQ(leader.Do(RemoteMatch), guest->Do(RemoteMatch));

    guest.reset();
    EXPECT_TRUE(leader.Until(
        [](Engine::World& world) { return world.FindFirst<MatchControllerClient>()->PlayersDisconnected() == 1; }));
    EXPECT_TRUE(leader.Do(FliesOnline));
}

TEST_F(PartyMatchTest, APlayerWhoIsThrownOutIsTold) {
    ASSERT_NO_FATAL_FAILURE(Meet(leader, *guest));
    leader.Rest();
    leader.Do([](Engine::World& world) {
        const LobbyPlayer& card = *world.FindFirst<LobbyView>()->partyPreview->leftSlot->playerPreview;
        card.cardButton->Click();
        card.kickButton->Click();
    });
    EXPECT_TRUE(guest->Until([](Engine::World& world) {
        const std::string message = Dravo::LocalizationManager::GetLocalizedString("partyKickToast");
        return std::ranges::any_of(world.FindAll<Engine::Text>(),
                                   [&](auto* text) { return text->GetText() == message; });
    }));
}

TEST_F(PartyMatchTest, TheMatchGoesOnWithoutTheConnectionToTheAccount) {
    ASSERT_NO_FATAL_FAILURE(Meet(leader, *guest));
    GetReady(*guest);
    GetReady(leader);
    ASSERT_TRUE(leader.Until(FliesOnline));
    const auto game = [](Engine::World& world) { return world.FindFirst<AppDelegate>()->Game(); };
    leader.Do([&](Engine::World& world) { game(world)->ForceDisconnect(); });
    // These 100 frames, over three seconds, would give the game time to reconnect, which it must
    // not do during a match.
    for (int i = 0; i < 5; ++i) leader.Rest();
    EXPECT_FALSE(leader.Do([&](Engine::World& world) { return game(world)->IsConnected(); }));
    EXPECT_TRUE(leader.Do(FliesOnline));
}

struct AbsentFriendTest : PartyMatchTest {
    // The server waits with a patience of 2 instead of 30, so the match soon starts without the
    // missing guest.
    AbsentFriendTest() : PartyMatchTest(2) {}
};

TEST_F(AbsentFriendTest, TheMatchStartsWithoutThem) {
    ASSERT_NO_FATAL_FAILURE(Meet(leader, *guest));
    GetReady(*guest);
    GetReady(leader);
    ASSERT_TRUE(leader.Until([](Engine::World& world) { return !world.FindFirst<LobbyView>(); }));
    guest.reset();
    EXPECT_TRUE(leader.Until(FliesOnline));
}

TEST(FriendsTest, TwoPartiesMeetAndADisconnectedPlayerReturnsToTheHangar) {
    ChangedContent content;
    // The match is short and counts from its first seconds.
    content.Change("configuration/client.json", [](Engine::Json& client) {
        for (auto& mode : client["gamemodes"]["modes"]) {
            mode["match_duration"] = 14;
            mode["minimum_play_time_to_score_in_seconds"] = 1;
        }
    });
    // Only the server reads the changed content. The devices load the usual one.
    const LocalServer server{{.content = content.folder}};
    Device ann(server), ben(server), cid(server), dan(server);
    // The parties form at the same time. Each device is still used by one thread alone, as Do
    // requires.
    auto others = std::async(std::launch::async, [&] { Meet(cid, dan); });
    Meet(ann, ben);
    others.get();
    // ASSERT_NO_FATAL_FAILURE would notice failures of this thread only, but the second party met
    // in another one.
    ASSERT_FALSE(testing::Test::HasFatalFailure());
    for (Device* one : {&ann, &ben, &cid, &dan}) GetReady(*one);
    for (Device* one : {&ann, &ben, &cid, &dan}) ASSERT_TRUE(one->Until(FliesOnline));
    for (Device* one : {&ben, &cid, &dan}) EXPECT_EQ(one->Do(RemoteMatch), ann.Do(RemoteMatch));
    EXPECT_EQ(ann.Do(TeamOf), ben.Do(TeamOf));
    EXPECT_EQ(cid.Do(TeamOf), dan.Do(TeamOf));
    EXPECT_NE(ann.Do(TeamOf), cid.Do(TeamOf));

    const auto simulate = [](Device& device, const Engine::LinkConditions& link) {
        device.Do([&](Engine::World& world) { world.FindFirst<Match::Client>()->Simulate(link); });
    };
    // Ben's link is merely poor, so he has to see the end of the match. Dan's loses everything, so
    // he has to get a popup that leads back to the hangar.
    simulate(ben, {.loss = 0.05f, .delay = 100, .jitter = 50});
    simulate(dan, {.loss = 1});
    ASSERT_TRUE(dan.Shows<GenericPopupView>());
    dan.Rest();
    dan.Do([](Engine::World& world) {
        world.FindFirst<GenericPopupView>()->Owner().GetInChildren<Engine::Button>()->Click();
    });
    ASSERT_TRUE(dan.Shows<HangarView>());
    for (Device* one : {&ann, &ben, &cid}) EXPECT_TRUE(one->Shows<Match::MatchEndView>());
}

}  // namespace
