/*
 * Takes a purchase from its price to the player's consent, and leads a player who can't pay to the
 * shop. The confirmation functions each supply a way to build their popup, and AskForPrice decides
 * whether to show it and whether to ask again. The shortage functions show a popup whose button
 * ends in HandleStoreCellClick. Popups follow one another, so a screen waits until it presents
 * nothing before the next one opens. Delayed callbacks copy the services but refer to the screen
 * itself.
 */
#include "screens/common/PurchaseUtils.h"

#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/RemoteConfigCollection.h"
#include "data/game/ConstantsData.h"
#include "screens/common/TopBarViewController.h"
#include "screens/store/StoreViewController.h"

namespace Stratolance {

std::string PriceTag(const PurchaseInfo& price) {
    return TextUtils::GetCurrencyIcon(price.RichTextIconName()) + " " + FormatUtils::FormatInteger(price.Cost());
}

void HandleNotEnoughCurrency(ViewController& screen, const ScreenServices& services) {
    screen.PresentViewController(services.factory.CreateNotEnoughCurrencyPopup());
}

void HandleStoreCellClick(ViewController& screen, const ScreenServices& services, StoreCellType section) {
    // Scrolling the open shop avoids stacking a second one on top of it.
    if (auto* store = dynamic_cast<StoreViewController*>(&screen)) return store->SnapTo(section);
    auto store = services.factory.CreateStoreViewController();
    store->SnapTo(section);
    screen.PresentViewController(std::move(store));
}

void HandleNotEnoughCurrency(ViewController& screen, const ScreenServices& services, const PurchaseInfo& price) {
    const std::string type = price.Type();
    // Only these two currencies have a shop section to open, so other types get the general popup
    // without an amount.
    if (type != CurrencyType::Hard && type != CurrencyType::Soft) return HandleNotEnoughCurrency(screen, services);
    // The price depends on the player's tier. A price of 500 with a balance of 380 gives 120
    // missing.
    const int64_t missing =
        price.Value(services.caches.player->Tier()) - services.caches.player->GetCurrentBalanceForPurchaseInfo(price);
    const StoreCellType section =
        type == CurrencyType::Hard ? StoreCellType::HardCurrency : StoreCellType::SoftCurrency;
    // Waits until the popup has closed, since its button runs this while it is still open.
    const auto openStore = [&screen, services, section] {
        // The routine runs on the screen's view, because the popup is closing and can't carry the
        // wait.
        screen.View()->StartRoutine(screen.WaitUntilNoViewIsPresented(
            [&screen, services, section] { HandleStoreCellClick(screen, services, section); }));
    };
    screen.PresentViewController(services.factory.CreateNotEnoughCurrencyPopup(type, missing, openStore, [] {}));
}

void HandleNotEnoughCurrencyBelow(ViewController& popup, const ScreenServices& services, const PurchaseInfo& price) {
    // The parent is read now, while the popup is still presented. The routine keeps the parent and
    // not the popup, which will have closed by the time it runs.
    ViewController* below = popup.ParentViewController();
    if (!below) return;
    below->View()->StartRoutine(below->WaitUntilNoViewIsPresented(
        [below, services, price] { HandleNotEnoughCurrency(*below, services, price); }));
}

// The limits themselves don't count as expensive: with a limit of 100, a price of 100 passes and
// 101 asks. Other currencies never ask.
static bool IsExpensive(const ScreenServices& services, const PurchaseInfo& price) {
    const ConstantsData& constants = services.configs.Constants();
    const int64_t cost = price.Value(services.caches.player->Tier());
    const std::string type = price.Type();
    return (type == CurrencyType::Hard && cost > constants.MinHardValueToConfirmPurchase()) ||
           (type == CurrencyType::Soft && cost > constants.MinSoftValueToConfirmPurchase());
}

using PriceQuestion =
    std::function<std::unique_ptr<ViewController>(const PurchaseInfo& price, std::function<void()> onConfirm)>;

static void AskForPrice(ViewController& screen, const ScreenServices& services, const CurrentPrice& price,
                        const PriceQuestion& question, const std::function<void(const PurchaseInfo&)>& onConfirm) {
    // Keeps the price that the question names, so that the answer can be compared with what the
    // player saw.
    const PurchaseInfo named = price();
    if (!IsExpensive(services, named)) return onConfirm(named);
    if (screen.PresentedViewController()) return;  // a second click: the question is already open
    screen.PresentViewController(question(named, [=, &screen] {
        const PurchaseInfo now = price();
        // If the question named 50 and the price is now 45, the purchase goes on at 45. If it is
        // now 60, the player hasn't agreed to that, so the popup must close before the next
        // question or the shortage popup can open.
        if (now.Cost() <= named.Cost()) return onConfirm(now);
        screen.View()->StartRoutine(screen.WaitUntilNoViewIsPresented([=, &screen] {
            if (!services.caches.player->CanPurchase(now)) return HandleNotEnoughCurrency(screen, services, now);
            AskForPrice(screen, services, price, question, onConfirm);
        }));
    }));
}

void HandleConfirmPurchase(ViewController& screen, const ScreenServices& services, const std::string& itemName,
                           const PurchaseInfo& price, std::function<void()> onConfirm) {
    // A fixed price becomes a function that returns the same value each time, so it can't rise and
    // lead to a second question.
    HandleConfirmPurchase(
        screen, services, itemName, [price] { return price; },
        [onConfirm = std::move(onConfirm)](const PurchaseInfo&) { onConfirm(); });
}

void HandleConfirmPurchase(ViewController& screen, const ScreenServices& services, const std::string& itemName,
                           CurrentPrice price, std::function<void(const PurchaseInfo&)> onConfirm) {
    // Holds copies, because the question may be asked again long after this function has returned.
    const auto question = [services, itemName](const PurchaseInfo& named, std::function<void()> agreed) {
        const int64_t cost = named.Value(services.caches.player->Tier());
        return services.factory.CreateConfirmPurchasePopup(itemName, named.Type(), cost, std::move(agreed), [] {});
    };
    AskForPrice(screen, services, price, question, onConfirm);
}

void HandleConfirmFinish(ViewController& screen, const ScreenServices& services, const FinishTexts& texts,
                         CurrentPrice price, std::function<void(const PurchaseInfo&)> onConfirm) {
    const auto question = [services, texts](const PurchaseInfo& named, std::function<void()> agreed) {
        const int64_t cost = named.Value(services.caches.player->Tier());
        return services.factory.CreateConfirmFinishPopup(texts, named.Type(), cost, std::move(agreed));
    };
    AskForPrice(screen, services, price, question, onConfirm);
}

}  // namespace Stratolance
