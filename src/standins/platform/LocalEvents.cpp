/*
 * Appends reports from games to text files. Answer brings both kinds of report into the form of a
 * JSON array, so that Append can write one element per line whichever it gets. Each call opens the
 * file anew and turns the state of the stream into the HTTP status.
 */
#include "standins/platform/LocalEvents.h"

#include <fstream>

namespace Stratolance {

std::optional<Engine::HttpAnswer> LocalEvents::Answer(const ServiceCall& call) {
    if (call.Is("POST v1/metrics")) return Append("metrics.txt", Engine::Json::array({call.body}));
    if (!call.Is("POST events")) return std::nullopt;
    const auto events = call.body.find("events");
    if (events == call.body.end() || !events->is_array()) return Refuse(400, "no events");
    Engine::Json lines = *events;
    const Engine::Json installation = call.body.value("installation", Engine::Json());
    for (Engine::Json& event : lines) {
        // Events from before the first login have no player, so only this tells whose they are.
        if (event.is_object() && installation.is_string()) event["installation"] = installation;
    }
    return Append("events.txt", lines);
}

Engine::HttpAnswer LocalEvents::Append(const char* name, const Engine::Json& lines) const {
    if (folder.empty()) return Reply(Engine::Json::object());
    const std::filesystem::path file = folder / name;
    constexpr size_t LongestFile = 64 << 20;
    std::error_code none;
    const auto length = std::filesystem::file_size(file, none);
    // The length is checked before writing, so a file may pass the limit by one request and is
    // moved at the next. If there is no file yet, the error code is set and nothing is renamed.
    if (!none && length > LongestFile) std::filesystem::rename(file, file.string() + ".old", none);
    std::ofstream stream(file, std::ios::app);
    for (const Engine::Json& line : lines) stream << Engine::JsonText(line) << '\n';
    stream.flush();
    return stream ? Reply(Engine::Json::object()) : Refuse(500, "the file can't be written");
}

}  // namespace Stratolance
