#pragma once

#include <filesystem>

namespace Engine {

/// Writes this program's log to a file that only its owner can read; standard error then only receives warnings and
/// errors. The previous run's file is kept beside it: "log-before.txt" for "log.txt". Lines that go to a LogSink aren't
/// written to the file. Returns false if the file can't be created; the log then stays on standard error.
bool KeepLogIn(const std::filesystem::path& file);

}  // namespace Engine
