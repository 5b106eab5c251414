#pragma once

#include <optional>
#include <stdexcept>
#include <string>

namespace Harrowen::Platform {

/// A failed request to the mailbox service.
class MailboxException : public std::runtime_error {
public:
    explicit MailboxException(const std::string& message, std::optional<int> status = {})
        : std::runtime_error(message), HttpStatusCode(status) {}

    std::string ToString() const {
        std::string text = std::string("MailboxException: ") + what();
        if (HttpStatusCode) text += "\nHTTP Status: " + std::to_string(*HttpStatusCode);
        return text;
    }

    /// Null if the service didn't answer.
    const std::optional<int> HttpStatusCode;
};

}  // namespace Harrowen::Platform
