/*
 * Builds the addresses for requests of the chat clients.
 */
#include "platform/more/chat/ChatRequests.h"

#include "engine/net/WebAddress.h"
#include "platform/core/networking/PlatformServiceHosts.h"

namespace Harrowen::Platform {

std::string ChatRequests::EnsureHttps(const std::string& url) {
    // An empty URL stays empty and doesn't become a bare scheme.
    return url.empty() || Engine::IsWebAddress(url) ? url : "https://" + url;
}

// For game "g1", player "p1" and action "register", the path consists of api, v1, game, g1,
// player, p1 and register.
std::string ChatRequests::PlayerUrl(const std::string& base, const std::string& gameId, const std::string& playerId,
                                    std::string_view action) {
    return ServiceUrl(EnsureHttps(base), {"api", "v1", "game", gameId, "player", playerId, action});
}

}  // namespace Harrowen::Platform
