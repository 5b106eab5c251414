/*
 * Starts the metagame server from Bash scripts with various options and files, then checks its
 * exit code, its messages in the log or what it sends over HTTP. Most ports are 0, so that the
 * system picks free ones. A test that must know a port gets it from FreePort and puts it into the
 * script as a variable.
 */
#include <gtest/gtest.h>

#include "apps/RunScript.h"
#include "support/FreePort.h"

/// Scripts pass an empty name if their variable isn't set. Without a key, the server gives everything away.
TEST(MetagameServer, DoesNotStartWithAnEmptyNameForThePurchaseKey) {
    // The server is the script's last command, so its exit code is the result. A server that
    // started after all would run into RunScript's time limit, which gives 124.
    EXPECT_EQ(RunScript("metagame_server --port 0 --chat-port 0 --history-port 0 --help-port 0 --purchase-port 0 "
                        "--purchase-key ''"),
              2);
}

TEST(MetagameServer, SaysThatFriendsCannotConnectWithoutTheAddress) {
    // A certificate without its key must not bring up the hint about --address. The hint is
    // expected only once both files are there. The -e makes grep take the dashes as a pattern, not
    // as an option.
    EXPECT_EQ(RunScript(R"(
        run() { start "$1" metagame_server --port 0 --chat-port 0 --history-port 0 --help-port 0 --purchase-port 0; }
        mkdir stratolance; touch stratolance/zorv-cert.crt  # of a friend's server
        run 'Listening on'; kill $!; wait $!; ! grep -e --address log || exit 1
        touch stratolance/zorv-cert.key
        run 'Only games on this machine'; kill $!
    )"),
              0);
}

TEST(MetagameServer, TellsTheAddressWithItsPortIfGamesWouldUseAnother) {
    EXPECT_EQ(RunScript("port=" + std::to_string(Support::FreePort()) + R"(
        start "Their games connect to play.example.org:$port" metagame_server --address play.example.org --port $port \
            --chat-port 0 --history-port 0 --help-port 0 --purchase-port 0
    )"),
              0);
}

/// Friends who take turns as hosts share the server's folder, and one of them could put a link there.
TEST(MetagameServer, SendsPlayersNoOtherFileOfItsOperator) {
    // The old log is removed first, because start could otherwise find the text of the previous
    // run before the new server has emptied the file. A link in the data folder must not be
    // followed (exit code 3), but one that the operator names with --message must be, so the last
    // command has to succeed.
    EXPECT_EQ(RunScript("port=" + std::to_string(Support::FreePort()) + R"(
        run() {
            rm -f log
            start 'Listening on' metagame_server --port 0 --chat-port 0 --history-port 0 --help-port $port \
                --purchase-port 0 "$@"
        }
        sends() {
            exec 3<>/dev/tcp/127.0.0.1/$port
            printf 'GET /config HTTP/1.1\r\n\r\n' >&3
            timeout 10 grep -q "$1" <&3
        }
        echo private >key
        run
        echo hello >stratolance/message.txt; sends hello || exit 2
        ln -sf ../key stratolance/message.txt; sends private && exit 3
        kill $!; wait $!
        ln -s key named; run --message named; sends private
    )"),
              0);
}
