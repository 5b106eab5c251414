#pragma once

#include "engine/base/Time.h"

namespace Dravo {

/// What the game's server, which knows the hour too, does for the application clock.
struct GameServerTime {
    /// The game brings its server with it: both go by the device's clock, and nobody else is asked. Only before the
    /// clock's first use.
    static void IsTheDevices();
    /// The hour as of now. Counts as long as no time server answers.
    static void Tell(Engine::DateTime time);
};

}  // namespace Dravo
