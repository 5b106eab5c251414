/*
 * Finds the price of a fuel refill and buys one for a screen. Both functions read the price from
 * the same product, so what a screen displays is also what the purchase checks. The outcome
 * arrives later through the callbacks.
 */
#include "screens/lobby/EnergyRefill.h"

#include "data/RemoteConfigCollection.h"
#include "data/economy/EnergyData.h"
#include "data/economy/PurchasableData.h"
#include "libs/localization/CapitalText.h"
#include "metagame/energy/MetagameEnergyRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"

namespace Stratolance {

std::optional<PurchaseInfo> EnergyRefillPrice(const ScreenServices& services) {
    const Product* refill =
        services.configs.Purchasables().GetProductById(services.configs.Energy().RefillPurchaseId());
    if (!refill) return std::nullopt;
    return PurchaseInfo(refill->price, services.caches.player->Tier());
}

bool BuyEnergyRefill(ViewController& screen, const ScreenServices& services, std::function<void()> bought,
                     std::function<void()> failed) {
    const auto price = EnergyRefillPrice(services);
    if (!price) return false;
    if (!services.caches.player->CanPurchase(*price)) {
        HandleNotEnoughCurrencyBelow(screen, services, *price);
        return false;
    }
    // The answer can arrive after the screen is gone, so the callback holds a reference that it
    // can test. In that case, neither `failed` nor the error popup runs.
    const auto refused = [screen = Engine::Ref(&screen), &factory = services.factory,
                          failed](const MetagameError& error) {
        if (!screen || !screen->View()) return;
        failed();
        using Dravo::LocalizationManager;
        const char* reason =
            error.code == MetagameClientErrors::NotEnoughCurrency ? "notEnoughDiamonds" : "unexpectedErrorMessage";
        screen->PresentViewController(factory.CreateNoticePopup(
            {CapitalText("purchaseFailedTitle"), LocalizationManager::GetLocalizedString(reason)}));
    };
    services.requestors->energy->BuyRefill(std::move(bought), refused);
    // True means only that the request was sent, not that the tank is full.
    return true;
}

}  // namespace Stratolance
