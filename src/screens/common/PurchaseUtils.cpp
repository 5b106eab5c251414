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
    if (auto* store = dynamic_cast<StoreViewController*>(&screen)) return store->SnapTo(section);
    auto store = services.factory.CreateStoreViewController();
    store->SnapTo(section);
    screen.PresentViewController(std::move(store));
}

void HandleNotEnoughCurrency(ViewController& screen, const ScreenServices& services, const PurchaseInfo& price) {
    const std::string type = price.Type();
    if (type != CurrencyType::Hard && type != CurrencyType::Soft) return HandleNotEnoughCurrency(screen, services);
    const int64_t missing =
        price.Value(services.caches.player->Tier()) - services.caches.player->GetCurrentBalanceForPurchaseInfo(price);
    const StoreCellType section =
        type == CurrencyType::Hard ? StoreCellType::HardCurrency : StoreCellType::SoftCurrency;
    // The popup is still there when its button is pressed.
    const auto openStore = [&screen, services, section] {
        screen.View()->StartRoutine(screen.WaitUntilNoViewIsPresented(
            [&screen, services, section] { HandleStoreCellClick(screen, services, section); }));
    };
    screen.PresentViewController(services.factory.CreateNotEnoughCurrencyPopup(type, missing, openStore, [] {}));
}

void HandleNotEnoughCurrencyBelow(ViewController& popup, const ScreenServices& services, const PurchaseInfo& price) {
    ViewController* below = popup.ParentViewController();
    if (!below) return;
    below->View()->StartRoutine(below->WaitUntilNoViewIsPresented(
        [below, services, price] { HandleNotEnoughCurrency(*below, services, price); }));
}

static bool IsExpensive(const ScreenServices& services, const PurchaseInfo& price) {
    const ConstantsData& constants = services.configs.Constants();
    const int64_t cost = price.Value(services.caches.player->Tier());
    const std::string type = price.Type();
    return (type == CurrencyType::Hard && cost > constants.MinHardValueToConfirmPurchase()) ||
           (type == CurrencyType::Soft && cost > constants.MinSoftValueToConfirmPurchase());
}

void HandleConfirmPurchase(ViewController& screen, const ScreenServices& services, const std::string& itemName,
                           const PurchaseInfo& price, std::function<void()> onConfirm) {
    if (!IsExpensive(services, price)) return onConfirm();
    const int64_t cost = price.Value(services.caches.player->Tier());
    screen.PresentViewController(
        services.factory.CreateConfirmPurchasePopup(itemName, price.Type(), cost, std::move(onConfirm), [] {}));
}

void HandleConfirmFinish(ViewController& screen, const ScreenServices& services, const PurchaseInfo& price,
                         std::function<void()> onConfirm) {
    if (!IsExpensive(services, price)) return onConfirm();
    const int64_t cost = price.Value(services.caches.player->Tier());
    screen.PresentViewController(services.factory.CreateConfirmFinishPopup(price.Type(), cost, std::move(onConfirm)));
}

}  // namespace Stratolance
