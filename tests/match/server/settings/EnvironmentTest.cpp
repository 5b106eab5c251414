/*
 * Checks how settings are read from environment variables: the parsing of each type, the treatment
 * of invalid values and the time of reading. Variables belong to the whole process, so each test
 * removes those it has set. Environment::Current() depends on the world that exists at that
 * moment.
 */
#include "match/server/settings/Environment.h"

#include <gtest/gtest.h>

#include "engine/world/World.h"

using namespace Stratolance::Match;
using Engine::ThreadPriority;
using Harrowen::Logging::LogLevel;

namespace {

struct EnvironmentVariables : testing::Test {
    /// Returns what the function reads from a variable with this text.
    template <class Reader>
    auto Read(Reader read, const char* text) {
        setenv("STRATOLANCE_TEST", text, 1);
        auto value = read("STRATOLANCE_TEST");
        unsetenv("STRATOLANCE_TEST");
        return value;
    }
};

TEST_F(EnvironmentVariables, ReadsEachTypeOrNothing) {
    EXPECT_EQ(Read(Environment::GetFloat, " 2.5 "), 2.5f);
    // The comma only separates thousands, so this is 1000 times 10.
    EXPECT_EQ(Read(Environment::GetFloat, "1,000e1"), 10000.0f);
    EXPECT_EQ(Read(Environment::GetFloat, "abc"), std::nullopt);
    EXPECT_EQ(Read(Environment::GetInt, " -7 "), -7);
    EXPECT_EQ(Read(Environment::GetInt, "7.5"), std::nullopt);
    EXPECT_EQ(Read(Environment::GetBool, " False "), false);
    EXPECT_EQ(Read(Environment::GetBool, "1"), std::nullopt);
    EXPECT_EQ(Read(Environment::GetLogLevel, "warning"), LogLevel::Warning);
    // A level may be given by name or by number, and 3 is the same as "warning".
    EXPECT_EQ(Read(Environment::GetLogLevel, "3"), LogLevel::Warning);
    EXPECT_EQ(Read(Environment::GetThreadPriority, "BELOWNORMAL"), ThreadPriority::BelowNormal);
    EXPECT_EQ(Read(Environment::GetThreadPriority, "9"), std::nullopt);
    // An empty variable is an empty text, while a missing one has no value.
    EXPECT_EQ(Read(Environment::GetString, ""), "");
    EXPECT_EQ(Environment::GetString("STRATOLANCE_TEST"), std::nullopt);
}

TEST_F(EnvironmentVariables, ReportsInvalidValues) {
    setenv("VARNEL_ENABLED", "0", 1);
    setenv("PORT", "70000", 1);
    setenv("LOG_LEVEL", "", 1);
    Engine::World world;
    const Environment& settings = Environment::Current();
    // "0" is no truth value and 70000 is above the highest port, 65535, so both are listed and
    // their defaults stay. The empty LOG_LEVEL counts as not set and isn't reported.
    EXPECT_EQ(settings.ignored, (std::vector<std::string>{"VARNEL_ENABLED", "PORT"}));
    EXPECT_TRUE(settings.varnelEnabled);
    EXPECT_EQ(settings.port, 8080);
    for (const char* variable : {"VARNEL_ENABLED", "PORT", "LOG_LEVEL"}) unsetenv(variable);
}

TEST_F(EnvironmentVariables, AreReadOncePerWorld) {
    Engine::World world;
    EXPECT_EQ(Environment::Current().readyTolerance, 5);
    EXPECT_EQ(Environment::Current().stack, "default");
    setenv("READY_TOLERANCE_SECONDS", "2", 1);
    setenv("STACK", "", 1);
    // This world has already read its settings, so the new variables don't reach it.
    EXPECT_EQ(Environment::Current().readyTolerance, 5);
    {
        Engine::World next;
        EXPECT_EQ(Environment::Current().readyTolerance, 2);
        // Set but empty replaces the default text here, unlike the empty LOG_LEVEL above, which is
        // passed over.
        EXPECT_EQ(Environment::Current().stack, "");
    }
    unsetenv("READY_TOLERANCE_SECONDS");
    unsetenv("STACK");
}

}  // namespace
