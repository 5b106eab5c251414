#pragma once

#include <array>

#include "screens/common/FuelTankView.h"
#include "screens/common/TopBarViewController.h"
#include "screens/inventory/LoadoutView.h"

/// What all screens have from which matches start.
namespace Stratolance {

using LoadoutRows = std::array<std::pair<LoadoutView*, ConsumableType>, 3>;

/// Makes the rows of what the player takes along. A click on a place lets him choose, unless the screen is locked.
void SetupLoadouts(const LoadoutRows& rows, ViewController& screen, const ScreenServices& services,
                   const std::function<bool()>& isLocked, Engine::Subscriptions& subscriptions);

/// The player's tank; what the next match takes blinks.
void ShowMatchFuel(FuelTankView& tank, const ScreenServices& services);

}  // namespace Stratolance
