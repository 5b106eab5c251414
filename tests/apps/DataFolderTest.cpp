/*
 * Runs the real programs in Bash scripts to check which folder they take for their data and that
 * two services can't share one.
 */
#include <gmock/gmock.h>

#include "apps/RunScript.h"

// The second service names another file in the first one's folder and must end with 1. If it kept
// running, timeout would return 124.
TEST(DataFolder, BelongsToOnePlatformServiceOnly) {
    EXPECT_EQ(RunScript(R"(
        mkdir other
        start 'Listening on' platform_services 0
        timeout 10 platform_services 0 stratolance/other.json
        [ $? = 1 ] || exit 2
        start 'Listening on' platform_services 0 other/platform_services.json
    )"),
              0);
}

// The quotes keep the shell from expanding the tilde. A folder that is really called ~/made
// exists, so it is used instead of one in the home folder.
TEST(DataFolder, CanBeginWithTheHomeFolderInIcons) {
    EXPECT_EQ(RunScript(R"(
        mkdir -p home '~/made'
        for name in new made; do HOME=$PWD/home stratolance --headless --frames 1 --data "~/$name" || exit; done
        [ -e home/new ] && [ ! -e '~/new' ] && [ ! -e home/made ]
    )"),
              0);
}
