#pragma once

#include <cstdint>
#include <exception>
#include <string>
#include <string_view>

namespace Stratolance::Match {

/// Text from outside as it may stand in a log line: quoted, escaped and not too long.
std::string ForLog(std::string_view text);

/// Reports messages from outside that can't be handled. Whoever sends nonsense must not fill the log: it writes the
/// 1st, 2nd, 4th, 8th… failure.
class FailureLog {
public:
    /// owner and sender are our own words, like "Router" and "peer 3".
    void Report(std::string_view owner, std::string_view sender, const std::exception& error);

private:
    uint32_t failures = 0;
};

}  // namespace Stratolance::Match
