#pragma once

#include <stdexcept>
#include <string>

namespace Harrowen::Platform::Leaderboards {

/// A failed request to the leaderboard service.
class LeaderboardException : public std::runtime_error {
public:
    static constexpr int NotFound = 404;

    /// message is used only for unexpected status codes. cause says why the answer couldn't be parsed.
    explicit LeaderboardException(int statusCode, const std::string& message = {}, std::string cause = {})
        : std::runtime_error(MessageOf(statusCode, message)), StatusCode(statusCode), Cause(std::move(cause)) {}

    const int StatusCode;
    const std::string Cause;

private:
    static std::string MessageOf(int statusCode, const std::string& message);
};

}  // namespace Harrowen::Platform::Leaderboards
