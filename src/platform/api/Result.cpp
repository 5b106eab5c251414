#include "platform/api/Result.h"

#include "engine/base/TypeName.h"

namespace Harrowen::Platform {

std::string Result<>::ToString() const {
    std::string text = failed ? "Result: IsSuccessful=False Exception=" : "Result: IsSuccessful=True Exception=";
    if (!failure) return text + "null";
    try {
        std::rethrow_exception(failure);
    } catch (...) {
        return text + Engine::CurrentExceptionText();
    }
}

}  // namespace Harrowen::Platform
