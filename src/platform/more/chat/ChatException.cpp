/*
 * Turns chat failures, and the exceptions wrapped in them, into readable text.
 */
#include "platform/more/chat/ChatException.h"

namespace Harrowen::Platform {

std::string ChatException::ToString() const {
    std::string text = "ChatException [" + std::string(Engine::EnumName(ErrorType)) + "]: " + what();
    std::string facts;
    // The first fact brings the heading and later ones a comma: operation = Join and attempts = 3
    // give " | Context: [operation, Join], [attempts, 3]". Strings are added as they are, because
    // JSON text would put them in quotes.
    for (const auto& [name, value] : Context) {
        facts += (facts.empty() ? " | Context: [" : ", [") + name + ", ";
        facts += (value.is_string() ? value.get<std::string>() : Engine::JsonText(value)) + "]";
    }
    text += facts;
    if (InnerException) text += " | InnerException: " + MessageOf(InnerException);
    return text;
}

// The pointer must not be null, since rethrowing a null exception_ptr is undefined. ToString
// checks this before it calls.
std::string MessageOf(const std::exception_ptr& failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const std::exception& error) {
        return error.what();
    } catch (...) {
        return "unknown";
    }
}

}  // namespace Harrowen::Platform
