/*
 * Checks that the platform's instance exists only once it has been initialised, and that it then
 * keeps the account of the last valid player id.
 */
#include "game/PlatformSetup.h"

#include <gtest/gtest.h>

#include "engine/base/Uuid.h"
#include "engine/world/World.h"
#include "platform/Runtime/HarrowenPlatformBuilder.h"

using Stratolance::PlatformSetup;

TEST(PlatformSetup, FollowsThePlayerWithoutAnyService) {
    Engine::World world;
    EXPECT_EQ(PlatformSetup::Instance(), nullptr);
    PlatformSetup::InitializePlatform();
    ASSERT_NE(PlatformSetup::Instance(), nullptr);
    const std::string player = Engine::NewUuid();
    // The last id is no UUID, so the account has to stay that of the player before.
    for (const std::string& id : {player, player, std::string("no uuid")}) {
        PlatformSetup::SetPlayerId(id);
        EXPECT_EQ(PlatformSetup::Instance()->Identification().Player().AccountId(), player);
    }
    // One session for each instance.
    EXPECT_EQ(PlatformSetup::Instance()->Identification().SessionCount(), 2);
    world.RunFor(0.1);
}
