#pragma once

#include "engine/base/Crypto.h"

namespace Stratolance {

/// What a player enters the chat with. Only he and the server know the secret token of his login.
inline std::string ChatPassword(std::string_view securityToken) {
    return Engine::Hex(Engine::Sha256("chat " + std::string(securityToken)));
}

}  // namespace Stratolance
