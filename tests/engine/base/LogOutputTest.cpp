/*
 * Checks that logging doesn't hang the program when nobody reads its terminal. The fixture puts a
 * pseudo terminal in place of standard error, and the test plays the person in front of it by
 * writing keys and reading output. Lines that don't fit are dropped, and their number is reported
 * once output flows again.
 */
#include "engine/base/LogOutput.h"

#include <cstdio>
#include <future>
#include <string>

#include <gmock/gmock.h>
#include <poll.h>
#include <pty.h>
#include <unistd.h>

#include "engine/base/Log.h"

namespace {

/// Replaces standard error by a terminal.
class LogOnTerminal : public testing::Test {
protected:
    LogOnTerminal() {
        int program = -1;
        // Output written to program can be read from terminal, and bytes written to terminal
        // arrive as typed keys.
        EXPECT_EQ(::openpty(&terminal, &program, nullptr, nullptr, nullptr), 0);
        ::dup2(program, STDERR_FILENO);
        ::close(program);
        // Has to follow dup2, so that standard error already is the terminal.
        Engine::LogOutput::KeepStderrFromBlocking();
    }
    ~LogOnTerminal() {
        ::dup2(before, STDERR_FILENO);
        for (const int file : {before, terminal}) ::close(file);
        Engine::SetThreadLogSink(sink);
    }

    // Collects output until none has come for 100 ms.
    std::string Read() {
        std::string text;
        char part[4096];
        for (pollfd input{terminal, POLLIN, 0}; ::poll(&input, 1, 100) == 1;) {
            const ssize_t count = ::read(terminal, part, sizeof part);
            if (count <= 0) break;
            text.append(part, size_t(count));
        }
        return text;
    }

    // Member initialisers run before the constructor's body, so both this and the descriptor below
    // hold the state from before the replacement.
    Engine::LogSink* const sink = Engine::SetThreadLogSink(nullptr);
    const int before = ::dup(STDERR_FILENO);
    int terminal = -1;
};

}  // namespace

TEST_F(LogOnTerminal, DropsLinesWhileTheTerminalIsStopped) {
    constexpr std::string_view Stop = "\x13", GoOn = "\x11";         // Ctrl+S and Ctrl+Q
    for (const std::string_view key : {Stop, std::string_view()}) {  // without a key, nobody reads the terminal
        ASSERT_EQ(::write(terminal, key.data(), key.size()), ssize_t(key.size()));
        auto logging = std::async(std::launch::async, [] {
            // Both lines together take about 79 bytes, so the loop writes some 79 kB, which the
            // test relies on being more than the terminal takes unread.
            for (int i = 0; i < 1000; ++i) {
                Engine::Log(Engine::LogLevel::Error, std::string(50, 'x'));
                std::fputs("A library's message\n", stderr);
            }
        });
        const bool isDone = logging.wait_for(std::chrono::seconds(10)) == std::future_status::ready;
        EXPECT_TRUE(isDone);
        // The destructor of a future from std::async waits for its thread. Output must therefore
        // be resumed and read until the thread ends, even if it was blocked, or the test would
        // never return.
        ASSERT_EQ(::write(terminal, GoOn.data(), GoOn.size()), ssize_t(GoOn.size()));
        while (logging.wait_for(std::chrono::seconds(0)) != std::future_status::ready) Read();
        std::string text;
        // While the terminal is still full this line may be dropped too, so it is repeated until
        // it arrives.
        while (text.find("again") == std::string::npos) {
            Engine::Log(Engine::LogLevel::Error, "again");
            text += Read();
        }
        // The terminal turns each \n into \r\n. The dots around "error" stand for the brackets.
        EXPECT_THAT(text,
                    testing::ContainsRegex("\r\n[0-9]+ lines are missing here: nobody read them\r\n.error. again"));
    }
}
