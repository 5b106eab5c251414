/*
 * Finds the service for a request and offers helpers for reading requests and writing answers.
 * AnswerStranger parses the body, splits the path and asks the services in the order of the list;
 * each compares routes with ServiceCall::Is and returns nothing if the request isn't its own. The
 * first answer wins, so the order matters where routes overlap.
 */
#include "standins/platform/LocalService.h"

#include <charconv>

#include "engine/base/Text.h"

namespace Stratolance {

Engine::HttpAnswer Reply(const Engine::Json& body) {
    return {.body = Engine::JsonText(body)};
}

Engine::HttpAnswer Refuse(int status, const char* why) {
    return {.status = status, .body = Engine::JsonText({{"error", why}})};
}

std::string TextOf(const Engine::Json& object, const char* member) {
    const auto found = object.find(member);
    return found != object.end() && found->is_string() ? found->get<std::string>() : std::string();
}

std::vector<std::string> QueryValues(const Engine::HttpCall& call, std::string_view name) {
    std::vector<std::string> values;
    for (const auto& [key, joined] : call.query) {
        if (key != name) continue;
        for (std::string& value : Engine::Split(joined, ", ", false)) values.push_back(std::move(value));
    }
    return values;
}

int64_t QueryNumber(const Engine::HttpCall& call, std::string_view name, int64_t fallback) {
    const std::string_view text = call.Query(name);
    // from_chars leaves the fallback untouched if the text is empty, doesn't start with a number
    // or is out of range. It stops at the first other character: "12abc" gives 12.
    std::from_chars(text.data(), text.data() + text.size(), fallback);
    return fallback;
}

int64_t SecondsNow() {
    return Engine::DateTime::SystemNow().ToUnixSeconds();
}

bool ServiceCall::Is(std::string_view route) const {
    const size_t space = route.find(' ');
    if (space != route.npos && http.method != route.substr(0, space)) return false;
    // Without a method, space is npos and adding 1 gives 0, so the whole route is split.
    std::vector<std::string> parts = Engine::Split(route.substr(space + 1), "/");
    const bool isOpen = parts.back() == "**";
    if (isOpen) parts.pop_back();
    if (isOpen ? path.size() < parts.size() : path.size() != parts.size()) return false;
    return std::equal(parts.begin(), parts.end(), path.begin(),
                      [](const std::string& part, const std::string& given) { return part == "*" || part == given; });
}

Engine::HttpAnswer AnswerStranger(const ServiceList& services, const Engine::HttpCall& call) {
    // The first part is empty: the path begins with a slash.
    const std::vector<std::string> path = Engine::Split(call.path, "/");
    // A JsonError becomes a 400 even if a service throws it, not just for a mistake in the body.
    try {
        const Engine::Json body = call.body.empty() ? Engine::Json::object() : Engine::ParseJson(call.body, "body");
        if (!body.is_object()) return Refuse(400, "not an object");
        for (auto& service : services) {
            // The call refers to the request and the parsed body without copying them, so a
            // service mustn't keep it after Answer returns. The player stays empty because nobody
            // has checked who sent the request.
            if (auto answer = service->Answer({call, body, {path.begin() + 1, path.end()}, {}})) {
                return std::move(*answer);
            }
        }
    } catch (const Engine::JsonError& error) {
        return Refuse(400, error.what());
    }
    return Refuse(404, "no such route");
}

}  // namespace Stratolance
