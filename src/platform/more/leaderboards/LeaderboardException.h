#pragma once

#include <stdexcept>
#include <string>

namespace Harrowen::Platform::Leaderboards {

/// Why the leaderboard service gave nothing.
class LeaderboardException : public std::runtime_error {
public:
    static constexpr int NotFound = 404;

    /// The message is only for statuses that the service doesn't use by itself; the cause says why the answer couldn't
    /// be read.
    explicit LeaderboardException(int statusCode, const std::string& message = {}, std::string cause = {})
        : std::runtime_error(MessageOf(statusCode, message)), StatusCode(statusCode), Cause(std::move(cause)) {}

    const int StatusCode;
    const std::string Cause;

private:
    static std::string MessageOf(int statusCode, const std::string& message);
};

}  // namespace Harrowen::Platform::Leaderboards
