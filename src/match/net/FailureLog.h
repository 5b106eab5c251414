#pragma once

#include <cstdint>
#include <exception>
#include <string_view>

namespace Stratolance::Match {

/// Reports messages from outside that can't be handled. Whoever sends nonsense must not fill the log: it writes the
/// 1st, 2nd, 4th, 8th… failure, with the reason cut and escaped.
class FailureLog {
public:
    /// owner and sender are our own words, like "Router" and "peer 3".
    void Report(std::string_view owner, std::string_view sender, const std::exception& error);

private:
    uint32_t failures = 0;
};

}  // namespace Stratolance::Match
