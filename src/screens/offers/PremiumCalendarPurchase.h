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

/// Whether it brings a calendar of gifts, which shows itself instead of a ceremony.
bool HoldsPremiumCalendar(const Harrowen::Store::Models::Product& product);

/// Fetches the calendar that was just bought and opens it in place of the present root screen. False when the server
/// doesn't tell of it in time or the player has left the screen that asks; he has it all the same.
Engine::Task<bool> PresentBoughtCalendar(ViewController& screen, const ScreenServices& services);

/// What was bought earlier: the ceremony for its items, then its calendar.
void ShowDelivered(ViewController& screen, const ScreenServices& services, RewardDeliveryPresenter& delivery,
                   std::vector<StoreDeliveredItem> items);

}  // namespace Stratolance
