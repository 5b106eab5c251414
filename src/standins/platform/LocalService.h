#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/net/HttpListener.h"

namespace Stratolance {

Engine::HttpAnswer Reply(const Engine::Json& body);
/// Answers with {"error": why}.
Engine::HttpAnswer Refuse(int status, const char* why);
/// Returns a member's text. Empty if the member is missing or isn't a text.
std::string TextOf(const Engine::Json& object, const char* member);

/// Returns all values of a query parameter. "k=x, y" and "k=x&k=y" are equivalent.
std::vector<std::string> QueryValues(const Engine::HttpCall& call, std::string_view name);
/// Returns the fallback if the parameter is missing or isn't a number.
int64_t QueryNumber(const Engine::HttpCall& call, std::string_view name, int64_t fallback);
/// Returns the current time in seconds since 1970.
int64_t SecondsNow();

/// Reads a JSON file that the operator wrote. Empty if there is no file. If the file has a mistake, throws
/// std::runtime_error with file and line. A JsonError would blame the client's request, and the client wouldn't retry.
template <class T = Engine::Json>
std::optional<T> ReadOwnFile(const std::filesystem::path& file) {
    const auto text = Engine::ReadFile(file);
    if (!text) return std::nullopt;
    try {
        return Engine::FromJson<T>(Engine::ParseJson(*text, file.string()));
    } catch (const Engine::JsonError& error) {
        throw std::runtime_error(error.what());
    }
}

/// A request to one of the platform services.
struct ServiceCall {
    /// Returns true if this request has the given method and path, such as "GET accounts/*/providers". Without a
    /// method, all methods match. "*" stands for one part of the path, and "**" at the end for any number of parts.
    bool Is(std::string_view route) const;

    const Engine::HttpCall& http;
    /// An empty object if the request has no body.
    const Engine::Json& body;
    /// The parts of the path between its slashes: "/api/v1" gives "api" and "v1".
    std::vector<std::string> path;
    /// Id of the player who sent the request. Empty unless the request's headers prove who it is.
    std::string player;
};

/// Base class of the platform services that run locally.
class LocalService {
public:
    virtual ~LocalService() = default;
    /// Answers a request. Empty if another service handles its path.
    virtual std::optional<Engine::HttpAnswer> Answer(const ServiceCall& call) = 0;
};

using ServiceList = std::vector<std::unique_ptr<LocalService>>;
/// Answers a request with the service that handles its path. Doesn't check who sent it.
Engine::HttpAnswer AnswerStranger(const ServiceList& services, const Engine::HttpCall& call);

}  // namespace Stratolance
