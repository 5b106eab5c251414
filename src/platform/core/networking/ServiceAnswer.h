#pragma once

#include "platform/api/Error.h"
#include "platform/api/Reply.h"
#include "platform/core/networking/PlatformNetworking.h"

namespace Harrowen::Platform {

/// Returns an explanation of the HTTP status for logs.
std::string MeaningOfStatus(int status);

/// Returns the error for a failed or unreadable answer. Its metadata holds "statusCode", "response" and, if notReadable
/// is given, "deserializationException".
Utilities::Error ErrorOfAnswer(const std::string& code, const PlatformResponse& response,
                               const std::string& notReadable = {});

template <class T>
T ReadAsDescribed(const Engine::Json& json) {
    return Engine::FromJson<T>(json);
}

/// Reads one member of a service's answer. Returns an error if the member is missing: with a default value, a damaged
/// answer would look like an empty wallet.
template <class T>
Reply<T, Utilities::Error> ReadAnswer(const std::string& errorCode, const PlatformResponse& response,
                                      const char* member, T (*read)(const Engine::Json&) = ReadAsDescribed<T>) {
    if (response.Error) return {{}, ErrorOfAnswer(errorCode, response)};
    std::string problem = std::string("no ") + member;
    try {
        const Engine::Json body = Engine::ParseJson(response.RawData);
        const auto found = body.find(member);
        if (found != body.end() && !found->is_null()) return {read(*found), {}};
    } catch (const Engine::JsonError& error) {
        problem = error.what();
    }
    return {{}, ErrorOfAnswer(errorCode, response, problem)};
}

/// Returns a request that changes data at a service. It contains an idempotency key, by which the service recognises a
/// retry, so that the change is made only once.
PlatformRequest CountedOnce(std::string url, const Engine::Json& body, const char* method = "POST");

}  // namespace Harrowen::Platform
