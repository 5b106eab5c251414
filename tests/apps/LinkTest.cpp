/*
 * Checks that a second start of the game hands its link to the one already running, which then
 * shows the lobby.
 */
#include <gmock/gmock.h>

#include "apps/RunScript.h"

// The link is sent as soon as the socket exists, which may be long before the game can act on it.
TEST(Link, OpensEvenIfItArrivesWhenTheGameHasJustBeenStarted) {
    EXPECT_EQ(RunScript(R"(
        stratolance --headless --events events >log 2>&1 &
        until [ -S stratolance/links.socket ]; do kill -0 $! || exit 99; sleep 0.01; done
        stratolance 'stratolance://play?team=FRIEND' || exit 98
        until grep -q LobbyView events; do kill -0 $! || exit 97; sleep 0.1; done
    )"),
              0);
}
