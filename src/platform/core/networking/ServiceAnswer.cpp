/*
 * Builds the two ends of a service call: requests that change data, and the errors that ReadAnswer
 * returns when an answer failed or can't be read.
 */
#include "platform/core/networking/ServiceAnswer.h"

#include "engine/base/Uuid.h"

namespace Harrowen::Platform {

std::string MeaningOfStatus(int status) {
    switch (status) {
        case 400:
            return "bad request";
        case 401:
            return "unauthorized";
        case 404:
            return "not found";
        case 500:
            return "internal server error";
    }
    return "unexpected error: " + std::to_string(status);
}

Utilities::Error ErrorOfAnswer(const std::string& code, const PlatformResponse& response,
                               const std::string& notReadable) {
    // A reported error supplies the message. Otherwise the request itself succeeded, and
    // notReadable tells why its content was of no use.
    Utilities::Error error{code,
                           response.Error.value_or("The answer can't be read"),
                           {{"statusCode", std::to_string(response.StatusCode)}, {"response", response.RawData}}};
    if (!notReadable.empty()) error.Metadata["deserializationException"] = notReadable;
    return error;
}

PlatformRequest CountedOnce(std::string url, const Engine::Json& body, const char* method) {
    // Each call makes a new key, so a retry must send the same PlatformRequest again instead of
    // calling this twice.
    return {std::move(url), method, {}, Engine::JsonText(body), {{"Idempotency-Key", Engine::NewUuid()}}};
}

}  // namespace Harrowen::Platform
