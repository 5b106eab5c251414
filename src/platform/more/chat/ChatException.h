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

/// A failure of the chat, with details about the call that failed.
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
    /// The exception that caused this one. Null if there is none.
    const std::exception_ptr InnerException;
    const Facts Context;
};

/// Returns the message of any exception.
std::string MessageOf(const std::exception_ptr& failure);

}  // namespace Harrowen::Platform
