/*
 * Checks how numbers and options are read from the command line, mostly by the exact messages of
 * the exceptions. The second test binds variables to one CommandLine and parses several lists with
 * it, so variables and handlers carry over from one call to the next.
 */
#include "engine/base/CommandLine.h"

#include <cstdint>

#include <gmock/gmock.h>

using Engine::NumberArgument;

TEST(NumberArgument, ParsesIntegersAndExplainsErrors) {
    EXPECT_EQ(NumberArgument<uint16_t>("65535", "--port"), 65535);
    EXPECT_EQ(NumberArgument<int>("-3", "--frames"), -3);
    // The last text is a number but exceeds 65535, so its message names the range; -1 counts as no
    // number for an unsigned type.
    const std::pair<const char*, const char*> wrong[] = {
        {"", "--port needs a number, not \"\""},
        {"x", "--port needs a number, not \"x\""},
        {"80x", "--port needs a number, not \"80x\""},
        {"-1", "--port needs a number, not \"-1\""},
        {"70000", "--port needs a number from 0 to 65535, not \"70000\""},
    };
    for (auto& [text, message] : wrong) {
        try {
            NumberArgument<uint16_t>(text, "--port");
            ADD_FAILURE() << text;
        } catch (const std::invalid_argument& error) {
            EXPECT_STREQ(error.what(), message);
        }
    }
}

TEST(CommandLine, SetsVariablesAndExplainsMistakes) {
    bool isLoud = false;
    std::string name;
    uint16_t port = 1;
    std::vector<std::string> others;
    Engine::CommandLine line;
    line.Add("--loud", isLoud);
    line.Add("--name", name);
    line.Add("--port", port);
    // Puts a program name first, as in the arguments of main, and returns the exception's message,
    // or an empty text on success.
    const auto parse = [&](std::vector<const char*> arguments) -> std::string {
        arguments.insert(arguments.begin(), "program");
        try {
            line.Parse(int(arguments.size()), arguments.data());
            return "";
        } catch (const std::invalid_argument& error) {
            return error.what();
        }
    };
    EXPECT_EQ(parse({"--port", "80", "--loud", "--name", "--port"}), "");
    EXPECT_TRUE(isLoud);
    EXPECT_EQ(name, "--port") << "a value may look like an option";
    EXPECT_EQ(port, 80);
    EXPECT_EQ(parse({"--lou"}), "Unknown option --lou") << "the last one, too, has no missing value";
    EXPECT_EQ(parse({"--name"}), "--name needs a value");
    EXPECT_EQ(parse({"--port", "x"}), "--port needs a number, not \"x\"");
    EXPECT_EQ(parse({"file"}), "Unknown option file");
    line.AddOthers([&](const std::string& other) { others.push_back(other); });
    // Arguments are handled from left to right: file reaches the handler before -x, which looks
    // like an option, throws.
    EXPECT_EQ(parse({"file", "--loud", "-x"}), "Unknown option -x");
    EXPECT_EQ(others, std::vector<std::string>{"file"});
}
