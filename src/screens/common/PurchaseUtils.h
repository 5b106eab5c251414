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

/// Shows a popup that says that the player has too few shards, and where they come from.
void HandleNotEnoughCurrency(ViewController& screen, const ScreenServices& services);
/// Shows a popup that says how much currency the player lacks to pay the price, with a button that opens the shop.
void HandleNotEnoughCurrency(ViewController& screen, const ScreenServices& services, const PurchaseInfo& price);
/// Does the same as HandleNotEnoughCurrency on the screen below a popup, once the popup has closed. Call it before you
/// close the popup.
void HandleNotEnoughCurrencyBelow(ViewController& popup, const ScreenServices& services, const PurchaseInfo& price);

/// Calls onConfirm at once if the price is low. Otherwise asks the player to confirm it first. onConfirm is never
/// called after the screen has closed, so it may use the screen.
void HandleConfirmPurchase(ViewController& screen, const ScreenServices& services, const std::string& itemName,
                           const PurchaseInfo& price, std::function<void()> onConfirm);

/// Returns the current price of something whose price can change while the player decides, such as finishing an
/// upgrade.
using CurrentPrice = std::function<PurchaseInfo()>;
/// Version of HandleConfirmPurchase for a price that can change while the player decides. onConfirm receives the price
/// at the moment when the player agrees. If it has risen since the question, the player is asked again.
void HandleConfirmPurchase(ViewController& screen, const ScreenServices& services, const std::string& itemName,
                           CurrentPrice price, std::function<void(const PurchaseInfo&)> onConfirm);
/// Localization keys of the question whether to pay for getting something at once. The message has placeholders for the
/// price.
struct FinishTexts {
    const char *title, *message;
};
/// Does the same as HandleConfirmPurchase for something that the player owns already and now pays to get at once, such
/// as an upgrade or the contents of a lootbox.
void HandleConfirmFinish(ViewController& screen, const ScreenServices& services, const FinishTexts& texts,
                         CurrentPrice price, std::function<void(const PurchaseInfo&)> onConfirm);

}  // namespace Stratolance
