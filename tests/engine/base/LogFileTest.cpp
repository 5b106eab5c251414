/*
 * Checks that a program's log is kept in a file, with the log of the run before beside it.
 * WriteLog plays one run and ends its process, so the tests call it in EXPECT_EXIT, which runs it
 * in a child process. They then read the files it left behind.
 */
#include "engine/base/LogFile.h"

#include <gmock/gmock.h>

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "support/TemporaryFolder.h"

namespace {

/// Writes the log of one run. Ends the process, so call it in one of its own.
void WriteLog(const std::filesystem::path& file, const char* line) {
    Engine::SetThreadLogSink(nullptr);
    Engine::KeepLogIn(file);
    Engine::Log(Engine::LogLevel::Info, line);
    Engine::Log(Engine::LogLevel::Warning, "No sound");
    // Ends without destructors or flushing of buffers, so lines count only if they were written
    // out before.
    std::_Exit(0);
}

}  // namespace

TEST(LogFile, ContainsTheLogsOfThisRunAndTheOneBefore) {
    const Support::TemporaryFolder folder;
    const std::filesystem::path file = folder / "log.txt";
    for (const char* line : {"first run", "second run"}) {
        // The pattern covers all of standard error: the warning appears there and the info line
        // doesn't.
        EXPECT_EXIT(WriteLog(file, line), testing::ExitedWithCode(0), "^\\[warning\\] No sound\n$");
    }
    const std::string now = Engine::ReadFile(file).value_or("");
    EXPECT_THAT(now, testing::HasSubstr("[info] second run\n"));
    EXPECT_THAT(now, testing::HasSubstr("[warning] No sound\n"));
    EXPECT_THAT(Engine::ReadFile(folder / "log-before.txt").value_or(""), testing::HasSubstr("[info] first run\n"));
    // Only the owner may read or write the log.
    EXPECT_EQ(std::filesystem::status(file).permissions(), std::filesystem::perms(0600));
}

TEST(LogFile, LeavesTheTargetOfALinkAlone) {
    const Support::TemporaryFolder folder;
    const std::filesystem::path file = folder / "log.txt", letter = folder / "letter.txt";
    Engine::ReplaceFile(letter, "precious");
    std::filesystem::create_symlink(letter, file);
    // A file or link can't be renamed over a directory.
    std::filesystem::create_directory(folder / "log-before.txt");  // so the link can't be renamed
    // Here the info line does show up on standard error, unlike in a run whose file can be used.
    EXPECT_EXIT(WriteLog(file, "a run"), testing::ExitedWithCode(0), "a run");
    EXPECT_EQ(Engine::ReadFile(letter), "precious");
}
