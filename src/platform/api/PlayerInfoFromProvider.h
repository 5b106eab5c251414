#pragma once

#include <optional>
#include <string>

#include "engine/base/Describe.h"

namespace Harrowen::Platform {

/// The player's identity at a login provider. The tokens are secrets: never log or show them.
struct PlayerInfoFromProvider {
    std::string id;
    std::string token;
    std::string accessToken;  // empty for most providers

    void Describe(Engine::Fields& fields) { fields("Id", id)("Token", token); }
};

/// Result of a sign-in at a login provider: the player, or the reason why it failed.
struct ProviderLogin {
    std::optional<PlayerInfoFromProvider> player;
    std::string problem;
};

}  // namespace Harrowen::Platform
