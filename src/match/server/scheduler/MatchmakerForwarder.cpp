/*
 * Turns each status change into a PUT request whose last path segment is the operation and whose
 * JSON body describes the room. A failed request is only logged, so callers don't learn of it.
 */
#include "match/server/scheduler/MatchmakerForwarder.h"

#include "libs/logging/Logger.h"
#include "match/server/settings/Environment.h"

namespace Stratolance::Match {

void MatchmakerForwarder::Send(std::string_view operation) {
    const Environment& settings = Environment::Current();
    if (settings.matchmakerUrl.empty()) return;
    // The port is part of the host: port 7000 gives "localhost:7000".
    Request room{settings.serverId, "stratolance", "default", {"localhost:" + std::to_string(settings.port), "na"}};
    Engine::WebRequest request{
        .url = settings.matchmakerUrl + "/games/stratolance/rooms/default/room/" + std::string(operation),
        .method = "PUT",
        .headers = {{"Content-Type", "application/json"}},
        .body = Engine::ToJsonText(room)};
    requests.Send(std::move(request), [](const Engine::WebResponse& response) {
        if (!response.Ok()) Logger::LogError("[MatchmakerForwarder] Failed to send request: {error}", response.error);
    });
}

}  // namespace Stratolance::Match
