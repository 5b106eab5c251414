#pragma once

#include "screens/common/TopBarViewController.h"

namespace Stratolance {

/// What filling the tank costs the player; null when it isn't sold.
std::optional<PurchaseInfo> EnergyRefillPrice(const ScreenServices& services);

/// Fills the tank for diamonds. Without enough of them the screen's parent shows the way to the shop; false then. A
/// refusal by the server is told on the screen, after failed.
bool BuyEnergyRefill(ViewController& screen, const ScreenServices& services, std::function<void()> bought,
                     std::function<void()> failed);

}  // namespace Stratolance
