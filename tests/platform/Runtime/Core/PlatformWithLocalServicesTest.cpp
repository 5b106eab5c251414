/*
 * Starts the platform three times against one local authentication service and checks that each
 * start is logged in with the token that the first one received.
 */
#include <gtest/gtest.h>

#include "localservices/LocalServices.h"
#include "platform/Runtime/Core/HarrowenPlatform.h"
#include "support/Await.h"

using namespace Harrowen::Platform;

TEST(PlatformWithLocalServices, KeepsItsAccountOverRestarts) {
    Engine::World world;
    Stratolance::LocalServices services;
    HarrowenPlatformBuild build;
    build.hosts.AuthenticationHost = services.Url();
    std::string token;
    for (int start = 0; start < 3; ++start) {
        HarrowenPlatform platform(build);
        Support::RunUntil(world, [&] { return platform.Account().Status() != AuthenticationStatus::Authenticating; });
        ASSERT_EQ(platform.Account().Status(), AuthenticationStatus::Authenticated) << start;
        // Only start 0 sets the token, so starts 1 and 2 are compared with it.
        if (start == 0) token = platform.Account().Account()->SecurityToken;
        EXPECT_FALSE(token.empty());
        EXPECT_EQ(platform.Account().Account()->SecurityToken, token);
    }
}
