#include <gtest/gtest.h>

#include "core/IAppDelegate.h"
#include "core/audio/AudioManager.h"
#include "core/ticks/TickSystem.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "engine/ui/Screen.h"
#include "localserver/LocalServer.h"
#include "metagame/dailyrewards/MetagameDailyLoginRewardRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "metagame/requests/QueuedRequestHandler.h"
#include "platform/Runtime/Services/MetagameConnection/MetagameClient.h"
#include "platform/Runtime/Services/MetagameConnection/authentication/MetagameAuthenticationClient.h"
#include "platform/Runtime/Services/MetagameConnection/configuration/MetagameConfigurationClient.h"
#include "screens/rewards/RewardsSummaryViewController.h"
#include "screens/store/DailyLoginRewardViewController.h"
#include "support/Await.h"

using namespace Stratolance;

namespace {

/// A new player with the calendars of a real server.
class DailyLoginRewardTest : public testing::Test {
protected:
    DailyLoginRewardTest() {
        world.Time().SetWallClock([] { return Engine::DateTime::SystemNow(); });
        Engine::Screen::Of(world).SetSize({1280, 720});
        AudioManager::Create();
        client.Connect();
        Support::RunUntil(world, [&] { return client.IsConnected(); });
        const auto player = Support::Await(world, requestors.authentication->Create());
        if (!player) throw std::runtime_error(player.error->ToString());
        Support::Await(world, requestors.configuration->GetConfigs(player->id, player->securityToken));
        requestors.dailyLoginReward->GetActiveTracks();
        Support::RunUntil(world, [&] { return caches.dailyLoginRewards->GetMonthlyTrack() != nullptr; });
        factory.Inject(&client, wireframe, caches, &requestors);
        wireframe.PresentViewController(factory.CreateDailyLoginRewardViewController());
        world.RunFrame(0.02);
        view = world.FindFirst<DailyLoginRewardView>();
    }
    ~DailyLoginRewardTest() override { client.Destroy(); }

    LocalServer server{{.content = "content"}};
    Engine::World world{{.content = "content"}};
    NullAppDelegate app;
    RemoteConfigCollection configs;
    GameCollections collections{configs};
    TickSystem& ticks = Engine::Entity::Create("Ticks").Add<TickSystem>();
    MetagameCacheCollection caches{configs, collections, ticks};
    Harrowen::MetagameBase::MetagameClient client{
        {server.Address(), server.Port(), 0, {}}, {}, std::make_unique<Quenza::QuenzaClient>()};
    QueuedRequestHandler requestHandler{app, client};
    MetagameRequestorCollection requestors{client, requestHandler, caches, configs, collections, ticks};
    ViewControllerFactory factory{configs, collections, app};
    SceneWireframe wireframe{factory};
    DailyLoginRewardView* view = nullptr;
};

TEST_F(DailyLoginRewardTest, HandsOutADayOnce) {
    using State = DailyLoginRewardDay::State;
    ASSERT_EQ(view->Items().size(), 28u);
    EXPECT_TRUE(view->Items()[0]->Day().selected);
    EXPECT_EQ(view->Items()[1]->Day().state, State::Locked);
    const int64_t before = caches.player->SoftCurrency();

    view->ClaimButton().OnClick();
    view->ClaimButton().OnClick();  // a second finger
    EXPECT_TRUE(world.FindFirst<RewardsSummaryView>());
    Support::RunUntil(world, [&] { return view->Items()[0]->Day().state == State::Collected; });
    EXPECT_EQ(caches.player->SoftCurrency(), before + view->Items()[0]->Day().amount);
    EXPECT_FALSE(view->ClaimButton().Interactable());
}

TEST_F(DailyLoginRewardTest, EachCalendarHasItsTab) {
    view->OnTabClick("event");
    EXPECT_EQ(view->Items().size(), 7u);
    EXPECT_TRUE(view->ClaimButton().Interactable());
    view->OnTabClick("monthly");
    EXPECT_EQ(view->Items().size(), 28u);
}

}  // namespace
