#include <cstdlib>

#include <gmock/gmock.h>

#include "engine/world/World.h"

namespace {

/// Runs a Bash script in an empty folder and returns its exit code. Its function "start" starts a program in the
/// background, by the command in $with if there is one, and waits until its log contains the given text.
int RunScript(const std::string& script) {
    const Engine::World world;
    const std::string start = R"(
        start() { $with "${@:2}" >log 2>&1 & until grep -q "$1" log; do kill -0 $! || exit 99; sleep 0.1; done; }
    )";
    const auto programs = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    setenv("FOLDER", world.Options().data.c_str(), true);
    setenv("PROGRAMS", programs.c_str(), true);
    setenv("SCRIPT", (start + script).c_str(), true);
    const int status =
        std::system(R"(cd "$FOLDER" && XDG_DATA_HOME=$PWD PORT=0 PATH=$PROGRAMS:$PATH timeout 120 bash -c "$SCRIPT")");
    return WEXITSTATUS(status);
}

const std::string StartRoom = "start 'Ready for players' match_server --local\n";
const std::string StartMetagame =
    "start 'Listening on' metagame_server --port 0 --chat-port 0 --history-port 0 --help-port 0 --purchase-port 0\n";

}  // namespace

TEST(Signals, CtrlCEndsServersThatAScriptHasStartedInTheBackgroundUnlessItUsedNohup) {
    for (const std::string& server : {StartRoom, StartMetagame}) {
        EXPECT_EQ(RunScript(server + "kill -INT $!; wait $!"), 0) << server;
        EXPECT_EQ(RunScript("with=nohup\n" + server + "kill -INT $!; sleep 1; kill -TERM $! && wait $!"), 0) << server;
    }
}

TEST(Signals, AClosedTerminalEndsARoomInGoodOrder) {
    EXPECT_EQ(RunScript(StartRoom + "while kill -HUP $!; do :; done; wait $!"), 0);
}

TEST(Signals, TheGameGoesOnWithoutAReaderOfItsMessages) {
    EXPECT_EQ(RunScript("stratolance --headless --frames 60 2>&1 | true; exit ${PIPESTATUS[0]}"), 0);
}
