#pragma once

#include "engine/base/Time.h"

namespace Dravo {

/// Lets the game's server provide the time for AppDateTime.
struct GameServerTime {
    /// Makes AppDateTime use the device's clock without contacting any server. Call it before the clock's first use in
    /// a match server, whose operator sets the clock, and if the game runs its built-in server, which uses the same
    /// clock.
    static void UseDeviceClock();
    /// Sets the current time. From now on, AppDateTime follows it instead of time servers, because the game's server
    /// sets all dates that players wait for. Ignores impossible times.
    static void Tell(Engine::DateTime time);
};

}  // namespace Dravo
