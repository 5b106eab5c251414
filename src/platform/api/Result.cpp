/*
 * Turns results into text, with the exception and the value appended after formatting, so that
 * braces in them aren't read as placeholders.
 */
#include "platform/api/Result.h"

#include "engine/base/TypeName.h"

namespace Harrowen::Platform {

std::string Result<>::ToString() const {
    return Engine::Format("Result: IsSuccessful={0} Exception=", IsSuccessful()) + ExceptionText();
}

std::string Result<>::ToString(const std::string& value) const {
    return Engine::Format("Result: IsSuccessful={0}, Exception={{ ", IsSuccessful()) + ExceptionText() +
           " }, Value={ " + value + " }";
}

std::string Result<>::ExceptionText() const {
    if (!failure) return "null";
    try {
        // Rethrowing makes the stored exception the current one, which is what
        // CurrentExceptionText describes.
        std::rethrow_exception(failure);
    } catch (...) {
        return Engine::CurrentExceptionText();
    }
}

}  // namespace Harrowen::Platform
