#pragma once

#include "screens/common/TopBarViewController.h"

namespace Stratolance {

/// Returns the price of filling the fuel tank. Empty if refills aren't sold.
std::optional<PurchaseInfo> EnergyRefillPrice(const ScreenServices& services);

/// Fills the fuel tank for diamonds, then calls `bought`. If the server refuses, calls `failed` and shows an error.
/// Returns false if refills aren't sold or the player has too few diamonds. If only diamonds are missing, the player is
/// offered the shop once `screen` has closed.
bool BuyEnergyRefill(ViewController& screen, const ScreenServices& services, std::function<void()> bought,
                     std::function<void()> failed);

}  // namespace Stratolance
