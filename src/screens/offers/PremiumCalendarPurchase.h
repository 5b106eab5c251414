#pragma once

#include "engine/world/Task.h"

namespace Harrowen::Store::Models {
struct Product;
}

namespace Stratolance {

struct ScreenServices;

/// Whether it brings a calendar of gifts, which shows itself instead of a ceremony.
bool HoldsPremiumCalendar(const Harrowen::Store::Models::Product& product);

/// Fetches the calendar that was just bought and opens it in place of the present root screen. False when the server
/// doesn't tell of it in time; the player has it all the same.
Engine::Task<bool> PresentBoughtCalendar(const ScreenServices& services);

}  // namespace Stratolance
