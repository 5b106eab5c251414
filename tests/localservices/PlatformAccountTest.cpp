/*
 * Tests that the platform keeps a player's account when it is destroyed and built again. The
 * services run beside the game, and the world needs frames for the login to make progress. World
 * and services belong to the fixture, so they outlast each platform that a test builds.
 */
#include <gtest/gtest.h>

#include "localservices/LocalServices.h"
#include "platform/Runtime/HarrowenPlatformBuilder.h"
#include "support/Await.h"

using namespace Harrowen::Platform;

namespace {

/// A game that builds the platform again and again, with the services beside it.
struct PlatformAccountTest : testing::Test {
    Engine::World world;
    Stratolance::LocalServices services;

    std::unique_ptr<HarrowenPlatform> Build() const {
        PlatformServiceHosts hosts;
        hosts.AuthenticationHost = services.Url();
        return HarrowenPlatformBuilder({}).WithServiceHosts(hosts).Build();
    }
    PlayerAccount LogIn(HarrowenPlatform& platform) {
        // Waits until the login has ended in any way. After a failure the account is empty, so the
        // checks for a token fail.
        Support::RunUntil(world, [&] { return platform.Account().Status() != AuthenticationStatus::Authenticating; });
        return platform.Account().Account().value_or(PlayerAccount());
    }
};

}  // namespace

TEST_F(PlatformAccountTest, KeepsItsAccountFromStartToStart) {
    auto platform = Build();
    const PlayerAccount made = LogIn(*platform);
    EXPECT_FALSE(made.SecurityToken.empty());
    // The old platform has to be gone before the next one starts, as with a real restart.
    platform.reset();
    platform = Build();
    const PlayerAccount known = LogIn(*platform);
    EXPECT_EQ(known.Id, made.Id);
    EXPECT_EQ(known.SecurityToken, made.SecurityToken);
}

TEST_F(PlatformAccountTest, KeepsTheOnlyTokenOfALateAnswer) {
    // Destroys the platform while its first login is still open. The 50 frames, half a second of
    // game time, let the answer arrive with no platform there, and the next one must still get a
    // token.
    Build().reset();
    for (int i = 0; i < 50; ++i) world.RunFrame(0.01);
    auto platform = Build();
    EXPECT_FALSE(LogIn(*platform).SecurityToken.empty());
}
