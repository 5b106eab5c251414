#pragma once

#include <cstdint>
#include <exception>
#include <string>
#include <string_view>

namespace Stratolance::Match {

/// Prepares text from a remote peer for a log line: quoted, escaped and cut to 200 bytes.
std::string ForLog(std::string_view text);

/// Logs messages from remote peers that can't be handled. A faulty sender must not fill the log, so only failures
/// number 1, 2, 4, 8 and so on are written.
class FailureLog {
public:
    /// owner and sender are written unescaped, so they must not contain received text. Examples: "Router", "peer 3".
    void Report(std::string_view owner, std::string_view sender, const std::exception& error);

private:
    uint32_t failures = 0;
};

}  // namespace Stratolance::Match
