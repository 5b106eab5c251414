#include <gtest/gtest.h>

#include "apps/RunScript.h"

/// Scripts pass an empty name if their variable isn't set. Without a key, the server gives everything away.
TEST(MetagameServer, DoesNotStartWithAnEmptyNameForThePurchaseKey) {
    EXPECT_EQ(RunScript("metagame_server --port 0 --chat-port 0 --history-port 0 --help-port 0 --purchase-port 0 "
                        "--purchase-key ''"),
              2);
}

TEST(MetagameServer, SaysThatFriendsCannotConnectWithoutTheAddress) {
    EXPECT_EQ(RunScript(R"(
        run() { start "$1" metagame_server --port 0 --chat-port 0 --history-port 0 --help-port 0 --purchase-port 0; }
        mkdir stratolance; touch stratolance/zorv-cert.crt  # of a friend's server
        run 'Listening on'; kill $!; wait $!; ! grep -e --address log || exit 1
        touch stratolance/zorv-cert.key
        run 'Only games on this machine'; kill $!
    )"),
              0);
}
