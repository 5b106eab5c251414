/*
 * Checks that messages below the level are dropped and that the others take exactly one line each,
 * with line breaks and escape characters written as text.
 */
#include "match/server/room/GameRoomLogger.h"

#include <gtest/gtest.h>

using namespace Stratolance::Match;
using Harrowen::Logging::LogLevel;

TEST(GameRoomLogger, WritesOneLineForEachMessageOfItsLevel) {
    GameRoomLogger logger;
    logger.SetLogLevel(LogLevel::Warning);
    testing::internal::CaptureStdout();
    logger.LogInfo("dropped");
    logger.LogWarning("Room {room} has {players} players", "A", 7);
    // Braces inside an argument stay as they are: "{2}" is not taken for another placeholder.
    logger.LogError("<Room> {0} left: {1}", "Eve{2}\nforged line\x1b[31m", "}");
    logger.LogError(std::runtime_error("two\nlines"), "failed");
    logger.LogFatal("");
    // The expected output contains this verbose message, so the Warning level doesn't hold for the
    // logger that WithFields returns.
    logger.WithFields({{"a", 1}})->LogVerbose("of another");
    EXPECT_EQ(testing::internal::GetCapturedStdout(),
              "Room A has 7 players\n"
              "<Room> Eve{2}\\nforged line\\x1b[31m left: }\n"
              "failed. Exception: std::runtime_error: two\\nlines\n"
              "\n"
              "of another\n");
}
