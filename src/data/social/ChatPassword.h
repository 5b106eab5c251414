#pragma once

#include "engine/base/Crypto.h"

namespace Stratolance {

/// Returns the player's password for the chat server. It is derived from the secret token of their login, which only
/// they and the metagame server know.
inline std::string ChatPassword(std::string_view securityToken) {
    return Engine::Hex(Engine::Sha256("chat " + std::string(securityToken)));
}

}  // namespace Stratolance
