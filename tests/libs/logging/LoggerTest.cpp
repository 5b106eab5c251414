/*
 * Checks the text that reaches the world's log when messages pass through Logger and EngineLogger.
 * LogLines is attached to a fresh world in each test, and the messages are compared whole,
 * including the trailing fields.
 */
#include "libs/logging/Logger.h"

#include <gtest/gtest.h>

#include "engine/world/World.h"
#include "libs/logging/EngineLogger.h"
#include "support/LogLines.h"

using namespace Harrowen::Logging;
using Lines = std::vector<std::string>;

TEST(Logger, FillsPlaceholdersInOrderAndKeepsOtherBraces) {
    Engine::World world;
    Support::LogLines& lines = Support::LogLines::Of(world);
    Logger::SetLogger(std::make_shared<EngineLogger>());
    // Arguments are taken by position, so names and numbers in the braces don't matter: "{1}"
    // below receives the first argument. Without arguments, braces stay as they are, and an
    // inserted "{0}" isn't filled again.
    Logger::LogError("Player {playerId} failed {reason:F2} {}", 5, "badly", true);
    Logger::LogError(R"({"code": {"a":1}} of {0})");
    Logger::LogError("{1} then {body\n", "one");
    Logger::LogError("a {x} b }{", "{0}");
    EXPECT_EQ(lines.Take(),
              (Lines{"error: Player 5 failed badly True\n Fields: ", "error: {\"code\": {\"a\":1}} of {0}\n Fields: ",
                     "error: one then {body\n\n Fields: ", "error: a {0} b }{\n Fields: "}));
}

TEST(Logger, DropsMessagesBelowItsLevel) {
    Engine::World world;
    Support::LogLines& lines = Support::LogLines::Of(world);
    Logger::LogFatal("nobody listens yet");
    Logger::SetLogger(std::make_shared<EngineLogger>());
    Logger::SetLogLevel(LogLevel::Error);
    Logger::GetLogger()->LogWarning("dropped");
    Logger::LogError(std::runtime_error("broken"), "failed {0}", 1);
    // Fields of nested calls are merged into one object. This logger still writes its debug
    // message, as "info", although the level was set to Error above.
    auto logger = Logger::WithFields({{"deeplink", "stratolance://play"}})->WithFields({{"n", 1}});
    logger->LogDebug("opened");
    EXPECT_EQ(lines.Take(), (Lines{"error: failed 1. Exception: std::runtime_error: broken\n Fields ",
                                   "info: opened\n Fields: {\"deeplink\":\"stratolance://play\",\"n\":1}"}));
}
