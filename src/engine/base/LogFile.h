#pragma once

#include <filesystem>

namespace Engine {

/// Writes the whole log of this program into a file that only its owner can read, and leaves just warnings and errors
/// on standard error. The file of the run before is kept beside it: "log-before.txt" for "log.txt". Lines with a
/// LogSink of their own aren't in it. Returns false if the file can't be made; then nothing changes.
bool KeepLogIn(const std::filesystem::path& file);

}  // namespace Engine
