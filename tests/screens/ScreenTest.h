#pragma once

#include <gtest/gtest.h>

#include "core/audio/AudioManager.h"
#include "data/ContentConfiguration.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Screen.h"
#include "libs/localization/LocalizationManager.h"
#include "metagame/Support.h"
#include "metagame/armsrace/MetagameArmsRaceCache.h"
#include "metagame/matchmaking/MetagameMatchmakingRequestor.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "metagame/quests/MetagameQuestsCache.h"
#include "platform/services/metagameconnection/MetagameClient.h"
#include "platform/services/metagameconnection/authentication/MetagameAuthenticationClient.h"
#include "platform/services/metagameconnection/configuration/MetagameConfigurationClient.h"
#include "protocol/account_match/end_local_match.pb.h"
#include "protocol/account_match/end_match.pb.h"
#include "protocol/economy/quest.pb.h"
#include "screens/ViewControllerFactory.h"
#include "standins/metagame/LocalServer.h"
#include "support/Await.h"
#include "support/MovedClock.h"
#include "ui/framework/SceneWireframe.h"
#include "ui/framework/overlays/KeyNavigation.h"

namespace Stratolance {

/// Clicks with the mouse on the middle of a button, found by its name among the visible ones of a view or item. Throws
/// if the game would ignore the click. Then runs until the screen that opens accepts clicks.
inline void Click(const Engine::Component& view, std::string_view name) {
    for (const Engine::Button* button : view.Owner().GetAllInChildren<Engine::Button>()) {
        if (button->Owner().Name() != name) continue;
        Engine::World& world = view.GetWorld();
        Engine::InterfaceInput& input = Engine::InterfaceInput::Of(world);
        if (!KeyNavigation::CanBePressed(*button) || input.IsSettling(button->Owner())) {
            throw std::runtime_error(std::string(name) + " is disabled, covered or too new to click on");
        }
        input.Click(KeyNavigation::CenterOf(*button));
        for (int i = 0; i < 60; ++i) world.RunFrame(0.02);
        return;
    }
    throw std::runtime_error("There is no " + std::string(name) + " to click on");
}

/// Provides everything that screens need, in a world without a window. The client connects to the server that the test
/// provides.
template <class Client>
class ScreenTestOver : public testing::Test, protected WorldWithContent, protected MetagameFixture<Client> {
protected:
    template <class... Arguments>
    explicit ScreenTestOver(Arguments&&... arguments) : MetagameFixture<Client>(std::forward<Arguments>(arguments)...) {
        Engine::Screen::Of(world).SetSize({1280, 720});
        AudioManager::Create();
    }
    void Run(int frames) {
        for (int i = 0; i < frames; ++i) world.RunFrame(0.02);
    }

    ViewControllerFactory factory{this->configs, this->collections, this->app};
    SceneWireframe wireframe{factory};
};

/// Tests screens with a server that answers only when the test says so, and with the configuration that ships with the
/// game.
class ScreenTest : public ScreenTestOver<FakeMetagameClient> {
protected:
    ScreenTest() {
        const ContentConfiguration content;
        content.SetDefaults(configs);
        configs.SetupAuthenticationConfigs(content.ClientConfig());
        // Without these, the ticks would request the race and the quests.
        caches.armsRace->SetConfigUpdated();
        caches.quests->UpdateCache(protos::GetQuestsResponse());
        ticks.Initialize();
        factory.Inject(&client, wireframe, caches, &requestors);
    }
};

/// Tests screens with a real server.
class ServedScreens : public ScreenTestOver<Harrowen::MetagameBase::MetagameClient> {
protected:
    explicit ServedScreens(const LocalServer& server)
        : ScreenTestOver(Harrowen::MetagameBase::MetagameClient::Options{server.Address(), server.Port(), 0, {}},
                         Harrowen::MetagameBase::DeviceInfo{}, std::make_unique<Quenza::QuenzaClient>()) {
        world.Time().SetWallClock(&Support::MovedClock::Now);
        // Countdowns request the language continuously, so it has to be loaded.
        Engine::Entity::Create("Texts").Add<Dravo::LocalizationManager>().SetSelectedLanguage("en-US");
    }
    ~ServedScreens() override {
        client.Destroy();
        Support::MovedClock::seconds = 0;
    }

    /// Creates a new player and logs in.
    void LogIn() {
        client.Connect();
        Support::RunUntil(world, [&] { return client.IsConnected(); });
        const auto player = Support::Await(world, requestors.authentication->Create());
        if (!player) throw std::runtime_error(player.error->ToString());
        Support::Await(world, requestors.configuration->GetConfigs(player->id, player->securityToken));
        factory.Inject(&client, wireframe, caches, &requestors);
    }
    // These functions don't update the player's caches.

    /// Loses matches against bots until they have brought this score.
    void PlayMatches(int score) {
        constexpr int OfOneMatch = 900;
        for (; score > 0; score -= OfOneMatch) PlayMatch(std::min(score, OfOneMatch));
    }
    void PlayMatch(int score, bool wins = false) {
        bool found = false, paid = false;
        const auto local = requestors.matchmaking->OnMatchLocal.Subscribe([&](const auto&) { found = true; });
        requestors.matchmaking->FindMatch("", "deathmatch");
        Support::RunUntil(world, [&] { return found; });
        protos::EndMatchArgs result;
        result.set_game_mode("deathmatch");
        if (wins) result.add_winners(0);
        auto& own = *result.add_teams()->add_players();
        own.set_player_id(caches.player->PlayerId());
        own.set_score(score);
        own.set_kills(8);
        constexpr int Duration = 240;
        Support::MovedClock::seconds += Duration;
        requestors.localMatch->EndLocalMatch(result, [&](const auto&) { paid = true; });
        Support::RunUntil(world, [&] { return paid; });
    }
};

struct ServerOfScreens {
    LocalServer server{{.content = "content", .clock = &Support::MovedClock::Now}};
};

/// Tests screens with a real server that belongs to the test.
class ServedScreenTest : protected ServerOfScreens, public ServedScreens {
protected:
    ServedScreenTest() : ServedScreens(server) {}
};

}  // namespace Stratolance
