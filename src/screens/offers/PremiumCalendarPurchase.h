#pragma once

#include "engine/world/Task.h"

namespace Harrowen::Store::Models {
struct Product;
}

namespace Stratolance {

struct ScreenServices;
class RewardDeliveryPresenter;
class ViewController;

/// True if the product includes a premium calendar. After the purchase, show the calendar instead of the reward
/// ceremony.
bool HoldsPremiumCalendar(const Harrowen::Store::Models::Product& product);

/// Fetches the premium calendar that was just bought and opens it in place of the current root screen. Returns false if
/// the server doesn't send it in time or the player has left the given screen. They own the calendar in any case.
Engine::Task<bool> PresentBoughtCalendar(ViewController& screen, const ScreenServices& services);

/// Shows what was bought earlier and has arrived now: first the ceremony for the items, then the calendar if there is
/// one. Waits until nothing else is open on the screen. If another screen has shown the items by then, does nothing.
void ShowLateDeliveries(ViewController& screen, const ScreenServices& services, RewardDeliveryPresenter& delivery);

}  // namespace Stratolance
