#include "standins/platform/LocalEvents.h"

#include <fstream>

namespace Stratolance {

std::optional<Engine::HttpAnswer> LocalEvents::Answer(const ServiceCall& call) {
    if (call.path != std::vector<std::string>{"events"} || call.http.method != "POST") return std::nullopt;
    const auto events = call.body.find("events");
    if (events == call.body.end() || !events->is_array()) return Refuse(400, "no events");
    if (file.empty()) return Reply(Engine::Json::object());
    constexpr size_t LongestFile = 64 << 20;
    std::error_code none;
    const auto length = std::filesystem::file_size(file, none);
    if (!none && length > LongestFile) std::filesystem::rename(file, file.string() + ".old", none);
    std::ofstream lines(file, std::ios::app);
    for (const Engine::Json& event : *events) lines << Engine::JsonText(event) << '\n';
    lines.flush();
    return lines ? Reply(Engine::Json::object()) : Refuse(500, "the events can't be written");
}

}  // namespace Stratolance
