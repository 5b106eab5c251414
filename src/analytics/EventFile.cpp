/*
 * Collects an event's parameters into a JSON object and streams it to the opened file.
 */
#include "analytics/EventFile.h"

#include <stdexcept>

#include "engine/base/Json.h"

namespace Stratolance {

EventFile::EventFile(const std::filesystem::path& path) : file(path, std::ios::app) {
    if (!file) throw std::runtime_error("Can't write " + path.string());
}

void EventFile::LogEvent(const std::string& eventId, const Dravo::AnalyticsParameters& parameters, bool) {
    Engine::Json values = Engine::Json::object();
    for (auto& [key, value] : parameters) values[key] = value;
    // Flushing after each line lets a reader see events while the game is still running.
    file << Engine::JsonText({{"event", eventId}, {"parameters", values}}) << std::endl;
}

}  // namespace Stratolance
