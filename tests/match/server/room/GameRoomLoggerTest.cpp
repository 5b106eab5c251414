/*
 * Checks that the room's logger neither blocks when its output isn't read nor lets one message
 * spread over several lines. The first test puts a pipe in place of the standard output and must
 * restore it before it reports anything.
 */
#include "match/server/room/GameRoomLogger.h"

#include <gmock/gmock.h>
#include <unistd.h>

using namespace Stratolance::Match;
using Harrowen::Logging::LogLevel;

TEST(GameRoomLogger, ContinuesIfNobodyReadsItsOutput) {
    int pipe[2];
    ASSERT_EQ(::pipe(pipe), 0);
    const int before = ::dup(STDOUT_FILENO);
    ::dup2(pipe[1], STDOUT_FILENO);
    GameRoomLogger logger;
    const std::string line(1000, 'x');
    // These 200 lines of 1001 bytes are about 200 kB, more than the 64 KiB that a Linux pipe holds
    // by default. A logger that waited for the reader would hang here.
    for (int i = 0; i < 200; ++i) logger.LogError(line);
    std::string read(1 << 20, ' ');
    // Emptying the pipe lets the next message through, and with it the count of the lost lines.
    read.resize(size_t(::read(pipe[0], read.data(), read.size())));
    logger.LogError("again");
    read.resize(1 << 20);
    read.resize(size_t(::read(pipe[0], read.data(), read.size())));
    ::dup2(before, STDOUT_FILENO);
    for (int file : {before, pipe[0], pipe[1]}) ::close(file);
    EXPECT_THAT(read, testing::MatchesRegex("\n[0-9]+ lines are missing here: nobody read them\nagain\n"));
}

TEST(GameRoomLogger, WritesOneLineForEachMessageOfItsLevel) {
    GameRoomLogger logger;
    logger.SetLogLevel(LogLevel::Warning);
    testing::internal::CaptureStdout();
    logger.LogInfo("dropped");
    logger.LogWarning("Room {room} has {players} players", "A", 7);
    logger.LogError("<Room> {0} left: {1}", "Eve{2}\nforged line\x1b[31m", "}");
    logger.LogError(std::runtime_error("two\nlines"), "failed");
    logger.LogFatal("");
    logger.WithFields({{"a", 1}})->LogVerbose("of another");
    EXPECT_EQ(testing::internal::GetCapturedStdout(),
              "Room A has 7 players\n"
              "<Room> Eve{2}\\nforged line\\x1b[31m left: }\n"
              "failed. Exception: std::runtime_error: two\\nlines\n"
              "\n"
              "of another\n");
}
