#include "screens/common/PurchaseUtils.h"

#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/RemoteConfigCollection.h"
#include "data/game/ConstantsData.h"
#include "screens/common/TopBarViewController.h"

namespace Stratolance {

std::string PriceTag(const PurchaseInfo& price) {
    return TextUtils::GetCurrencyIcon(price.RichTextIconName()) + " " + FormatUtils::FormatInteger(price.Cost());
}

void HandleNotEnoughCurrency(ViewController& screen, const ScreenServices& services) {
    screen.PresentViewController(services.factory.CreateNotEnoughCurrencyPopup());
}

void HandleConfirmPurchase(ViewController& screen, const ScreenServices& services, const std::string& itemName,
                           const PurchaseInfo& price, std::function<void()> onConfirm) {
    const ConstantsData& constants = services.configs.Constants();
    const int64_t cost = price.Value(services.caches.player->Tier());
    const std::string type = price.Type();
    const bool expensive = (type == CurrencyType::Hard && cost > constants.MinHardValueToConfirmPurchase()) ||
                           (type == CurrencyType::Soft && cost > constants.MinSoftValueToConfirmPurchase());
    if (!expensive) return onConfirm();
    screen.PresentViewController(
        services.factory.CreateConfirmPurchasePopup(itemName, type, cost, std::move(onConfirm), [] {}));
}

}  // namespace Stratolance
