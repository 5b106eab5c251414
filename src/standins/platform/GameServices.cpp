#include "standins/platform/GameServices.h"

#include "engine/base/Text.h"

namespace Stratolance {

GameServices::GameServices(std::vector<std::unique_ptr<LocalService>> servicesToOffer)
    : services(std::move(servicesToOffer)),
      listener("127.0.0.1", 0, [this](const Engine::HttpCall& call) { return Answer(call); }) {}

Engine::HttpAnswer GameServices::Answer(const Engine::HttpCall& call) {
    const std::vector<std::string> path = Engine::Split(call.path, "/");  // begins with an empty part
    try {
        const Engine::Json body = call.body.empty() ? Engine::Json::object() : Engine::ParseJson(call.body, "body");
        if (!body.is_object()) return Refuse(400, "not an object");
        for (auto& service : services) {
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
