/*
 * Sends signals to servers that run in the background of a script, and takes the game's reader
 * away, to check that the programs end or go on as they should. The exit code tells whether they
 * ended in good order.
 */
#include <gmock/gmock.h>

#include "apps/RunScript.h"

namespace {

const std::string StartRoom = "start 'Ready for players' match_server --local\n";
const std::string StartMetagame =
    "start 'Listening on' metagame_server --port 0 --chat-port 0 --history-port 0 --help-port 0 --purchase-port 0\n";

}  // namespace

TEST(Signals, CtrlCEndsServersThatAScriptHasStartedInTheBackgroundUnlessItUsedNohup) {
    for (const std::string& server : {StartRoom, StartMetagame}) {
        EXPECT_EQ(RunScript(server + "kill -INT $!; wait $!"), 0) << server;
        // Under nohup the server must survive the interrupt: a second later, kill -TERM still has
        // to find it, and only then does it end with 0.
        EXPECT_EQ(RunScript("with=nohup\n" + server + "kill -INT $!; sleep 1; kill -TERM $! && wait $!"), 0) << server;
    }
}

TEST(Signals, AClosedTerminalEndsARoomInGoodOrder) {
    // Repeats the signal until the process is gone, so further ones that arrive while the room is
    // closing must not spoil its exit code.
    EXPECT_EQ(RunScript(StartRoom + "while kill -HUP $!; do :; done; wait $!"), 0);
}

TEST(Signals, TheGameGoesOnWithoutAReaderOfItsMessages) {
    // The reader ends at once, so the game writes into a broken pipe. PIPESTATUS gives the game's
    // own exit code instead of the reader's.
    EXPECT_EQ(RunScript("stratolance --headless --frames 60 2>&1 | true; exit ${PIPESTATUS[0]}"), 0);
}
