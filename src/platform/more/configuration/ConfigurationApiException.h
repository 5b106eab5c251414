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

/// Why the configuration service refused a request, in its own words.
class ConfigurationApiException : public std::runtime_error {
public:
    /// One thing that the service adds.
    struct SingleError {
        std::string Type, Text;
    };

    /// Of an answer with an error; one that can't be read says so.
    static ConfigurationApiException FromPlatformNetworkResponse(const PlatformResponse& response);

    StatusCode Code = StatusCode::Ok;
    std::vector<SingleError> Details;
    /// Empty when nothing else caused it.
    std::string Cause;

    /// Several lines.
    std::string ToString() const;

private:
    using std::runtime_error::runtime_error;
    /// Throws Engine::JsonError.
    static ConfigurationApiException FromJsonString(std::string_view body);
};

}  // namespace Harrowen::Platform::Configuration
