#pragma once

#include "engine/base/Uuid.h"
#include "platform/api/Error.h"
#include "platform/api/Reply.h"
#include "platform/core/networking/PlatformNetworking.h"

namespace Harrowen::Platform {

/// Why a service did not do what it was asked for, in words for logs.
std::string MeaningOfStatus(int status);

/// Why an answer is of no use. Its metadata holds the "statusCode", the "response", and as "deserializationException"
/// what is wrong with the text, if anything.
Utilities::Error ErrorOfAnswer(const std::string& code, const PlatformResponse& response,
                               const std::string& notReadable = {});

template <class T>
T ReadAsDescribed(const Engine::Json& json) {
    return Engine::FromJson<T>(json);
}

/// The member of an answer that a service was asked for. An answer without it has failed: nobody's money or orders are
/// gone because a text was.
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

/// A request to change something. When it is tried again because its answer got lost, the service knows it by its key
/// and counts it once.
PlatformRequest CountedOnce(std::string url, const Engine::Json& body, const char* method = "POST",
                            const std::string& key = Engine::NewUuid());

}  // namespace Harrowen::Platform
