#pragma once

#include "platform/core/networking/PlatformNetworking.h"

namespace Harrowen::Platform::Configuration {

enum class StatusCode {
    DoNotUse = -1,
    Ok,
    Cancelled,
    Unknown,
    InvalidArgument,
    DeadlineExceeded,
    NotFound,
    AlreadyExists,
    PermissionDenied,
    ResourceExhausted,
    FailedPrecondition,
    Aborted,
    OutOfRange,
    Unimplemented,
    Internal,
    Unavailable,
    DataLoss,
    Unauthenticated,
};

/// An error of the configuration service, with the details that it sent.
class ConfigurationApiException : public std::runtime_error {
public:
    /// One detail of the error.
    struct SingleError {
        std::string Type, Text;
    };

    /// Creates the exception from a failed answer. If the body can't be parsed, the exception says so.
    static ConfigurationApiException FromPlatformNetworkResponse(const PlatformResponse& response);

    StatusCode Code = StatusCode::Ok;
    std::vector<SingleError> Details;
    /// Text of the error that caused this one. Empty if there is none.
    std::string Cause;

    /// Returns a text of several lines.
    std::string ToString() const;

private:
    using std::runtime_error::runtime_error;
    /// Throws Engine::JsonError if the body can't be parsed.
    static ConfigurationApiException FromJsonString(std::string_view body);
};

}  // namespace Harrowen::Platform::Configuration
