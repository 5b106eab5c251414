#include <gmock/gmock.h>

#include "apps/RunScript.h"
#include "engine/world/ProgramFolders.h"

/// The built game is replaced by a script that prints the folder.
TEST(DataFolder, CountsFromThePlayersFolderUnlessEarlierVersionsCreatedItInTheCheckout) {
    setenv("PLAY", (Engine::FindContentFolder().parent_path() / "play").c_str(), true);
    EXPECT_EQ(RunScript(R"(
        unset DISPLAY WAYLAND_DISPLAY
        mkdir -p player game/{tools,build/play/bin,made}
        cp "$PLAY" game
        echo '#!/bin/sh' >game/tools/build
        printf '#!/bin/sh\n[ -z "$3" ] || realpath -m "$3"' >game/build/play/bin/stratolance
        chmod +x game/tools/build game/build/play/bin/stratolance
        cd player
        result=0
        check() {
            folder=$(../game/play --headless --data "$1") && [ "$folder" = "$2" ] && return
            echo "--data '$1' is '$folder', not '$2'"
            result=1
        }
        check new "$FOLDER/player/new"
        check 'her new one' "$FOLDER/player/her new one"
        check made "$FOLDER/game/made"
        check "$FOLDER/made" "$FOLDER/made"
        check . "$FOLDER/player"
        touch ../game/auth.json
        check . "$FOLDER/game"
        check '' ''
        exit $result
    )"),
              0);
}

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

TEST(DataFolder, CanBeginWithTheHomeFolderInIcons) {
    EXPECT_EQ(RunScript(R"(
        mkdir -p home '~/made'
        for name in new made; do HOME=$PWD/home stratolance --headless --frames 1 --data "~/$name" || exit; done
        [ -e home/new ] && [ ! -e '~/new' ] && [ ! -e home/made ]
    )"),
              0);
}
