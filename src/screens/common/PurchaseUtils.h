#pragma once

#include <functional>
#include <string>

#include "data/economy/Price.h"

namespace Stratolance {

class ViewController;
struct ScreenServices;

/// Sections of the shop.
enum class StoreCellType {
    Welcome,
    Offers,
    FreeItems,
    Countermeasures,
    Missiles,
    Lootboxes,
    HardCurrency,
    SoftCurrency,
    DivAduzPass,
    PremiumCalendar
};

/// The currency's picture and the amount.
std::string PriceTag(const PurchaseInfo& price);

/// Opens the shop at a section, on top of the screen. In the shop it scrolls there.
void HandleStoreCellClick(ViewController& screen, const ScreenServices& services, StoreCellType section);

/// Tells the player on top of the screen that he can't pay.
void HandleNotEnoughCurrency(ViewController& screen, const ScreenServices& services);
/// And how much he lacks, with the way to the shop. The price is that at the player's tier.
void HandleNotEnoughCurrency(ViewController& screen, const ScreenServices& services, const PurchaseInfo& price);
/// The same for a popup that makes room for it: it comes on the screen below, once the popup is gone.
void HandleNotEnoughCurrencyBelow(ViewController& popup, const ScreenServices& services, const PurchaseInfo& price);

/// Buys at once, or asks first when it is expensive. The action must not outlive the screen.
void HandleConfirmPurchase(ViewController& screen, const ScreenServices& services, const std::string& itemName,
                           const PurchaseInfo& price, std::function<void()> onConfirm);

/// For what may get another price while the player thinks about it: that of the moment in which he agrees counts. He is
/// asked again when it has become dearer.
using CurrentPrice = std::function<PurchaseInfo()>;
void HandleConfirmPurchase(ViewController& screen, const ScreenServices& services, const std::string& itemName,
                           CurrentPrice price, std::function<void(const PurchaseInfo&)> onConfirm);
/// The same for something that he has paid already, and shall have at once.
void HandleConfirmFinish(ViewController& screen, const ScreenServices& services, CurrentPrice price,
                         std::function<void(const PurchaseInfo&)> onConfirm);

}  // namespace Stratolance
