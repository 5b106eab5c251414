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

/// Returns the currency's picture and the amount, as text with tags.
std::string PriceTag(const PurchaseInfo& price);

/// Opens the shop on top of the screen and scrolls to the section. If the screen is the shop already, only scrolls.
void HandleStoreCellClick(ViewController& screen, const ScreenServices& services, StoreCellType section);

/// Shows a popup that says that the player can't pay.
void HandleNotEnoughCurrency(ViewController& screen, const ScreenServices& services);
/// Shows a popup that says how much the player lacks, with a button that opens the shop. The price is that for the
/// player's tier.
void HandleNotEnoughCurrency(ViewController& screen, const ScreenServices& services, const PurchaseInfo& price);
/// Does the same as HandleNotEnoughCurrency on the screen below a popup, once the popup has closed. Call it before you
/// close the popup.
void HandleNotEnoughCurrencyBelow(ViewController& popup, const ScreenServices& services, const PurchaseInfo& price);

/// Calls onConfirm at once if the price is low. Otherwise asks the player first, and calls it if they agree. It isn't
/// called after the screen has closed, so it may use the screen.
void HandleConfirmPurchase(ViewController& screen, const ScreenServices& services, const std::string& itemName,
                           const PurchaseInfo& price, std::function<void()> onConfirm);

/// Returns the price as of now. Some prices change while the player thinks about them, such as that of finishing an
/// upgrade.
using CurrentPrice = std::function<PurchaseInfo()>;
/// Asks with the current price. The player pays the price of the moment when they agree, and is asked again if it has
/// risen since the question.
void HandleConfirmPurchase(ViewController& screen, const ScreenServices& services, const std::string& itemName,
                           CurrentPrice price, std::function<void(const PurchaseInfo&)> onConfirm);
/// Does the same as HandleConfirmPurchase for something that the player has bought already and now pays to finish at
/// once, such as an upgrade.
void HandleConfirmFinish(ViewController& screen, const ScreenServices& services, CurrentPrice price,
                         std::function<void(const PurchaseInfo&)> onConfirm);

}  // namespace Stratolance
