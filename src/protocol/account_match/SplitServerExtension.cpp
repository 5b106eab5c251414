/*
 * Computes a server's age by subtracting its creation time from the current time.
 */
#include "protocol/account_match/SplitServerExtension.h"

#include "engine/world/World.h"

namespace Protocol::SplitServerExtension {

Engine::TimeSpan GetAge(const protos::SplitServer& server) {
    // Going through Unix seconds drops the fraction, so the difference is in whole seconds.
    const auto now = Engine::DateTime::FromUnixSeconds(Engine::World::Current().Time().UtcNow().ToUnixSeconds());
    return now - GetCreationDate(server);
}

Engine::DateTime GetCreationDate(const protos::SplitServer& server) {
    return Engine::DateTime::FromUnixSeconds(server.creation_timestamp_unix());
}

}  // namespace Protocol::SplitServerExtension
