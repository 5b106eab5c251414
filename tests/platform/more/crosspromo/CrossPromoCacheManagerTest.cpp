/*
 * Checks that the cache of cross-promotion links returns what was saved, and treats a missing or
 * damaged file as empty.
 */
#include "platform/more/crosspromo/CrossPromoCacheManager.h"

#include <gtest/gtest.h>

#include "engine/base/Files.h"
#include "platform/core/Support.h"

using namespace Harrowen::Platform;

TEST(CrossPromoCache, StoresLinksAndSurvivesADamagedFile) {
    Engine::World world;
    const std::filesystem::path root = world.Options().data / "p";
    const CrossPromoCacheManager cache(root, Support::QuietLogger());
    EXPECT_TRUE(cache.Load<CrossPromoClickLink>("links").empty());
    // Loading must not create the folder; saving does.
    EXPECT_FALSE(std::filesystem::exists(root));

    CrossPromoClickLink link;
    link.Id = "7";
    link.ExpiresAt = 100;
    cache.Save<CrossPromoClickLink>("links", {{"popup", link}});
    const CrossPromoClickLink known = cache.Load<CrossPromoClickLink>("links")["popup"];
    EXPECT_EQ(known, link);
    // A link is still valid in the very second of its expiry: with 100 as the limit, 100 passes
    // and 101 doesn't.
    EXPECT_FALSE(known.IsExpired(Engine::DateTime::FromUnixSeconds(100)));
    EXPECT_TRUE(known.IsExpired(Engine::DateTime::FromUnixSeconds(101)));

    Engine::ReplaceFile(root / "CrossPromoCache/links.json", "{");
    EXPECT_TRUE(cache.Load<CrossPromoClickLink>("links").empty());
}
