#pragma once

#include <exception>
#include <stdexcept>

#include "engine/base/Json.h"

namespace Harrowen::Platform {

enum class ChatErrorType {
    Unknown,
    NetworkError,
    AuthenticationFailed,
    PermissionDenied,
    Throttled,
    InvalidInput,
    ServerError,
    NotConnected,
    InitializationFailed,
    SerializationFailed,
    OperationCancelled,
    InvalidOperation,
    InvalidConfiguration,
};

/// Why the chat couldn't do what it was asked for, and what is known of the call.
class ChatException : public std::runtime_error {
public:
    using Facts = Engine::OrderedMap<std::string, Engine::Json>;

    ChatException(ChatErrorType errorType, const std::string& message, std::exception_ptr inner = {},
                  Facts context = {})
        : std::runtime_error(message),
          ErrorType(errorType),
          InnerException(std::move(inner)),
          Context(std::move(context)) {}

    std::string ToString() const;

    const ChatErrorType ErrorType;
    /// What caused it, if anything did.
    const std::exception_ptr InnerException;
    const Facts Context;
};

/// The message of any failure.
std::string MessageOf(const std::exception_ptr& failure);

}  // namespace Harrowen::Platform
