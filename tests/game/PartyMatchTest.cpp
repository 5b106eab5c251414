#include <gtest/gtest.h>
#include <unistd.h>

#include <future>

#include "engine/base/Files.h"
#include "engine/world/ProgramFolders.h"
#include "engine/world/World.h"
#include "game/RunRecord.h"
#include "match/control/client/MatchControllerClient.h"
#include "screens/hangar/HangarView.h"
#include "screens/lobby/LobbyViewController.h"
#include "screens/lobby/PartySetupViewController.h"
#include "standins/metagame/LocalServer.h"

using namespace Stratolance;
using Match::MatchControllerClient;

namespace {

/// A whole game on a device of its own: a thread with a data folder. The test looks and acts between its frames.
class Device {
public:
    Device(const std::string& name, const LocalServer& server)
        : data(std::filesystem::path(testing::TempDir()) / ("stratolance_party_" + name + std::to_string(getpid()))) {
        std::filesystem::create_directories(data / "settings");
        Engine::ReplaceFile(data / "settings/MetagameServers.json",
                            R"({"production": "localhost:)" + std::to_string(server.Port()) + "\"}");
        thread = std::thread([this] { Run(); });
    }
    ~Device() {
        stop = true;
        thread.join();
        std::filesystem::remove_all(data);
    }

    template <class Action>
    auto Do(Action action) {
        std::packaged_task<decltype(action(std::declval<Engine::World&>()))(Engine::World&)> task(std::move(action));
        auto answer = task.get_future();
        {
            std::lock_guard lock(mutex);
            next = [&task](Engine::World& world) { task(world); };
        }
        return answer.get();
    }
    template <class Condition>
    bool Until(Condition condition, int seconds = 150) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(seconds);
        while (!Do(condition)) {
            if (std::chrono::steady_clock::now() > end) return false;
            std::this_thread::sleep_for(std::chrono::milliseconds(20));
        }
        return true;
    }
    /// Until what was presented has come to rest.
    void Rest() {
        for (int frames = 40; frames > 0; --frames) Do([](Engine::World&) {});
    }
    template <class View>
    bool Shows() {
        return Until([](Engine::World& world) { return world.FindFirst<View>() != nullptr; });
    }

private:
    void Run() {
        Engine::World world({.content = Engine::FindContentFolder(), .data = data, .realTime = true});
        RunRecord record;
        RunRecord::Lend(world, record);
        world.GetScenes().Load("StartScene");
        while (!stop) {
            world.RunFrame();
            std::function<void(Engine::World&)> asked;
            {
                std::lock_guard lock(mutex);
                asked = std::exchange(next, {});
            }
            if (asked) asked(world);
        }
    }

    const std::filesystem::path data;
    std::mutex mutex;
    std::function<void(Engine::World&)> next;
    std::atomic<bool> stop = false;
    std::thread thread;
};

template <class View>
void Click(Device& device, Engine::Ref<Engine::Button> View::*button) {
    ASSERT_TRUE(device.Shows<View>());
    device.Rest();
    device.Do([=](Engine::World& world) { (world.FindFirst<View>()->*button)->Click(); });
}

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

/// The id of the match that he flies in on a server; empty before it begins.
std::string RemoteMatch(Engine::World& world) {
    auto* match = world.FindFirst<MatchControllerClient>();
    if (!match || match->Status() != Match::MatchStatus::Ongoing) return {};
    return match->Match().matchType == Match::MatchType::OnlineRemote ? match->Match().matchId : "";
}
bool FliesOnline(Engine::World& world) {
    return !RemoteMatch(world).empty();
}

/// Two friends, each with a device, who are a party in their lobbies.
class PartyMatchTest : public testing::Test {
protected:
    void Meet() {
        EnterLobby(leader);
        Click(leader, &PartySetupView::createButton);
        ASSERT_TRUE(leader.Until([](Engine::World& world) { return !world.FindFirst<PartySetupView>(); }));
        const std::string code = PartyCode(leader);
        EnterLobby(*guest);
        ASSERT_TRUE(guest->Shows<PartySetupView>());
        guest->Do([&](Engine::World& world) { world.FindFirst<PartySetupView>()->idInputField->SetText(code); });
        Click(*guest, &PartySetupView::joinButton);
        ASSERT_TRUE(guest->Until([](Engine::World& world) { return !world.FindFirst<PartySetupView>(); }));
        ASSERT_EQ(PartyCode(*guest), code);
    }

    const LocalServer server{{.content = Engine::FindContentFolder()}};
    Device leader{"leader", server};
    std::unique_ptr<Device> guest = std::make_unique<Device>("guest", server);
};

TEST_F(PartyMatchTest, FriendsFlyInTheSameMatchAndItGoesOnWhenOneOfThemIsGone) {
    ASSERT_NO_FATAL_FAILURE(Meet());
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

TEST_F(PartyMatchTest, WhoNeverArrivesIsNotWaitedForForever) {
    ASSERT_NO_FATAL_FAILURE(Meet());
    GetReady(*guest);
    GetReady(leader);
    ASSERT_TRUE(leader.Until([](Engine::World& world) { return !world.FindFirst<LobbyView>(); }));
    guest.reset();
    EXPECT_TRUE(leader.Until(FliesOnline));
}

}  // namespace
