#pragma once

#include <functional>
#include <string>

#include "data/economy/Price.h"

namespace Stratolance {

class ViewController;
struct ScreenServices;

/// The currency's picture and the amount.
std::string PriceTag(const PurchaseInfo& price);

/// Tells the player on top of the screen that he can't pay.
void HandleNotEnoughCurrency(ViewController& screen, const ScreenServices& services);

/// Buys at once, or asks first when it is expensive. The action must not outlive the screen.
void HandleConfirmPurchase(ViewController& screen, const ScreenServices& services, const std::string& itemName,
                           const PurchaseInfo& price, std::function<void()> onConfirm);

}  // namespace Stratolance
