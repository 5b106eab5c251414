#pragma once

#include <array>

#include "screens/common/FuelTankView.h"
#include "screens/common/TopBarViewController.h"
#include "screens/inventory/LoadoutView.h"

/// Functions for the screens from which the player starts a match.
namespace Stratolance {

class MatchmakingData;

/// The three loadout rows of a screen, each with the kind of item that it shows.
using LoadoutRows = std::array<std::pair<LoadoutView*, ConsumableType>, 3>;

/// Sets up the loadout rows. A click on a slot opens the popup that fills it, unless isLocked returns true.
void SetupLoadouts(const LoadoutRows& rows, ViewController& screen, const ScreenServices& services,
                   const std::function<bool()>& isLocked, Engine::Subscriptions& subscriptions);

/// Shows the player's fuel. The part that the next match takes blinks.
void ShowMatchFuel(FuelTankView& tank, const ScreenServices& services);

/// Returns the factor by which a match that costs fuel earns more: the larger one of those for coins and XP, without
/// its decimals.
int FuelBonusFactor(const MatchmakingData& matchmaking);

}  // namespace Stratolance
