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
/// {"error": why}
Engine::HttpAnswer Refuse(int status, const char* why);
/// Empty when it is absent or no text.
std::string TextOf(const Engine::Json& object, const char* member);

/// The values of one name in the query: "k=x, y" and "k=x&k=y" are the same.
std::vector<std::string> QueryValues(const Engine::HttpCall& call, std::string_view name);
/// The fallback when there is none.
int64_t QueryNumber(const Engine::HttpCall& call, std::string_view name, int64_t fallback);
/// Since 1970.
int64_t SecondsNow();

/// What whoever runs the stand-in has written into a file; none when there is no file. A mistake in it is not the
/// caller's: it throws std::runtime_error with file and line, which goes into the log, and he may ask again later.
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

/// A request to the stand-in, once its sender is known.
struct ServiceCall {
    const Engine::HttpCall& http;
    /// An empty object when there is none.
    const Engine::Json& body;
    /// The path's parts between slashes, without an empty first one.
    std::vector<std::string> path;
    /// The player who proved by the platform's headers that he asks; empty for a stranger.
    std::string player;
};

/// One of the platform's services in the stand-in: a file each.
class LocalService {
public:
    virtual ~LocalService() = default;
    /// Nothing when the path belongs to another service.
    virtual std::optional<Engine::HttpAnswer> Answer(const ServiceCall& call) = 0;
};

using ServiceList = std::vector<std::unique_ptr<LocalService>>;
/// The answer of the one that the path belongs to, for callers whom nobody knows.
Engine::HttpAnswer AnswerStranger(const ServiceList& services, const Engine::HttpCall& call);

}  // namespace Stratolance
