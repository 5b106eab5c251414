/*
 * Checks the records PlatformLogger writes: their fields, how prefixes and metadata combine, which
 * levels are dropped and when records of other threads appear. Root builds a logger for the
 * fixture's world, and the captured lines are taken after each step. Taking them also empties the
 * capture, so each check sees only what was written since the last one.
 */
#include "platform/core/logging/PlatformLogger.h"

#include <gtest/gtest.h>

#include "support/LogLines.h"

using namespace Harrowen::Platform;

namespace {

struct PlatformLoggerTest : testing::Test {
    Engine::World world;
    Support::LogLines& lines = Support::LogLines::Of(world);
    PlatformLogger Root(PlatformLogLevel level, bool isReadable = false) {
        return PlatformLogger(PlatformThreading(world), {level, isReadable},
                              [] { return LogIdentity{"project", "bundle", "1.2", std::nullopt}; });
    }
    /// Returns the only record written since the last call.
    Engine::Json Record() {
        auto all = lines.Take();
        EXPECT_EQ(all.size(), 1u);
        // Skips whatever stands before the first brace, because only the rest of the line is JSON.
        return Engine::ParseJson(all.at(0).substr(all.at(0).find('{')));
    }
};

TEST_F(PlatformLoggerTest, WritesIdentityAndAllPrefixes) {
    world.Time().SetWallClock([] { return Engine::DateTime(2024, 5, 1, 10, 0, 0, 250); });
    // Both the logger and the call below set "both", and the call wins with "call", while "shop"
    // is inherited through the second Extend.
    PlatformLogger store = Root(PlatformLogLevel::Warn).Extend("[Store]", {{"shop", 1}, {"both", "logger"}});
    store.Extend("[Cart]").LogError(std::make_exception_ptr(std::runtime_error("full")), "Request {0} failed",
                                    {{"both", "call"}});
    Engine::Json record = Record();
    // Prefixes are joined from the outermost logger inwards, and {0} stays as it is because no
    // argument fills it.
    EXPECT_EQ(record["Message"], "[Store] [Cart] Request {0} failed");
    EXPECT_EQ(record["ClientTimestamp"], "2024-05-01T10:00:00.25Z");
    EXPECT_EQ(record["Metadata"].dump(), R"({"both":"call","shop":1})");
    EXPECT_EQ(record["ErrorMessage"], "full");
    EXPECT_EQ(record["ProjectID"], "project");
    EXPECT_TRUE(record["PlayerID"].is_null());
    EXPECT_EQ(record["SessionID"], LogSessionID());
    EXPECT_TRUE(record["Filename"].get<std::string>().ends_with("PlatformLoggerTest.cpp"));
    EXPECT_EQ(record["FunctionName"], "TestBody");

    store.LogInfo("not at this level");
    EXPECT_TRUE(lines.Take().empty());
    Root(PlatformLogLevel::Suppress).LogError("nothing at all");
    EXPECT_TRUE(lines.Take().empty());
}

/// All records of a run have the same session id, even if the game restarted itself in between.
TEST_F(PlatformLoggerTest, KeepsTheSessionIdWhenTheGameRestarts) {
    const std::string before = LogSessionID();
    // Creating a second world plays the restart; the id must not belong to a world.
    const Engine::World next;
    EXPECT_EQ(LogSessionID(), before);
}

TEST_F(PlatformLoggerTest, WritesRecordsOfOtherThreadsInTheNextFrame) {
    PlatformLogger logger = Root(PlatformLogLevel::Info, true);
    logger.SetGlobalField("build", 3);
    std::thread([&] {
        // Makes the test's world the one in use on this thread, too.
        Engine::World::Use use(world);
        // The call sets "build" to 4, but the global field from SetGlobalField takes precedence
        // and 3 is written.
        logger.LogWarning("from afar", {{"build", 4}});
    }).join();
    // The thread has already ended here, so the record is held back for the next frame and isn't
    // merely late.
    EXPECT_TRUE(lines.Take().empty());
    world.RunFrame();
    auto written = lines.Take();
    ASSERT_EQ(written.size(), 1u);
    // The readable form starts with level and message and puts the indented JSON on the lines
    // after it.
    EXPECT_TRUE(written[0].starts_with("warning: from afar\n{\n")) << written[0];
    EXPECT_NE(written[0].find("\"build\": 3"), std::string::npos);
}

}  // namespace
