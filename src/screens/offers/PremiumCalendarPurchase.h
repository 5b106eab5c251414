#pragma once

#include <vector>

#include "data/economy/StoreItems.h"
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

/// Shows items that were bought earlier and have arrived now: first the ceremony for the items, then the calendar if
/// there is one.
void ShowDelivered(ViewController& screen, const ScreenServices& services, RewardDeliveryPresenter& delivery,
                   std::vector<StoreDeliveredItem> items);

}  // namespace Stratolance
