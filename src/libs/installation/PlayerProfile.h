#pragma once

#include <string>

#include "engine/base/Event.h"

namespace Dravo {

/// The id of the player on this device, kept between runs.
class PlayerProfile {
public:
    /// Empty until the player has one.
    static std::string PlayerId();
    /// An empty id is ignored.
    static void SetPlayerId(const std::string& value);
    /// Raised when there is another id.
    static Engine::Event<>& PlayerIdChanged();
};

}  // namespace Dravo
