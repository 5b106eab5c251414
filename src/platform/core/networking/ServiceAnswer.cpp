#include "platform/core/networking/ServiceAnswer.h"

namespace Harrowen::Platform {

Utilities::Error ErrorOfAnswer(const std::string& code, const PlatformResponse& response,
                               const std::string& notReadable) {
    Utilities::Error error{code,
                           response.Error.value_or("The answer can't be read"),
                           {{"statusCode", std::to_string(response.StatusCode)}, {"response", response.RawData}}};
    if (!notReadable.empty()) error.Metadata["deserializationException"] = notReadable;
    return error;
}

PlatformRequest CountedOnce(std::string url, const Engine::Json& body, const char* method, const std::string& key) {
    return {std::move(url), method, {}, Engine::JsonText(body), {{"Idempotency-Key", key}}};
}

}  // namespace Harrowen::Platform
