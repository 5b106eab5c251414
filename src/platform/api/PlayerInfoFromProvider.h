#pragma once

#include <optional>
#include <string>

#include "engine/base/Describe.h"

namespace Harrowen::Platform {

/// The player's identity at a login provider. The tokens are secrets: never log or show them.
struct PlayerInfoFromProvider {
    std::string id;
    std::string token;
    std::string accessToken;  // only some providers have one

    void Describe(Engine::Fields& fields) { fields("Id", id)("Token", token); }
};

/// Who the player is, or why that is not known.
struct ProviderLogin {
    std::optional<PlayerInfoFromProvider> player;
    std::string problem;
};

}  // namespace Harrowen::Platform
