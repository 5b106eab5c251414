#pragma once

#include <string>

#include "engine/base/Event.h"

namespace Dravo {

/// Id of the player on this device, stored between runs.
class PlayerProfile {
public:
    /// Empty until an id has been set.
    static std::string PlayerId();
    /// Ignores an empty id.
    static void SetPlayerId(const std::string& value);
    /// Call it if the player has no account on the current server.
    static void ForgetPlayerId();
    /// Raised after the id has changed.
    static Engine::Event<>& PlayerIdChanged();
};

}  // namespace Dravo
