/*
 * Sells the products of popups and makes sure that the game hears of each paid order once.
 * BuyOffer() checks the popup, asks the game, stores a note about the purchase and then asks the
 * store. A payment that is reported through the event instead goes to HandlePendingPurchase(),
 * which uses the note to find the offer again, or queues the purchase while no offers are cached.
 * Both paths lower the stored supply and end in CallPurchaseCallback(), which remembers the order,
 * raises the event and deletes the note.
 */
#include "platform/services/popups/OffersManager.h"

#include "engine/base/EnumNames.h"
#include "platform/services/popups/PopupTool.h"

namespace Harrowen::Platform::Popups {
namespace {

/// Stored on the device from the start of a purchase until it is paid for.
struct PendingPurchaseCache {
    // The SKU isn't among the fields, because it is part of the key under which the note is
    // stored.
    std::string OfferId, ProductId, ProductType;
    int InitialSupply = 0, Supply = 0;

    void Describe(Engine::Fields& fields) {
        fields("OfferId", OfferId)("ProductId", ProductId)("ProductType", ProductType);
        fields("InitialSupply", InitialSupply)("Supply", Supply);
    }
};

// There is one note per SKU, since a reported payment is matched by its SKU. A new purchase of the
// same SKU replaces the earlier note.
std::string GetPendingPurchaseKey(const std::string& sku) {
    return "__harrowen_platform_offers_pending_purchase_" + sku;
}

void SavePendingPurchase(const std::string& offerId, const ProductData& product) {
    Engine::Preferences& preferences = Engine::World::Current().GetPreferences();
    preferences.SetString(GetPendingPurchaseKey(product.Sku),
                          Engine::ToJsonText(PendingPurchaseCache{offerId, product.Id, product.Type,
                                                                  product.InitialSupply, product.Supply}));
    preferences.Save();
}

void ClearPendingPurchaseCache(const std::string& sku) {
    Engine::Preferences& preferences = Engine::World::Current().GetPreferences();
    preferences.Delete(GetPendingPurchaseKey(sku));
    preferences.Save();
}

/// Returns the purchase as the game receives it, with the offer and the product that was bought.
Purchase ConvertToOfferPurchase(const Purchase& purchase, const Offer& offer, const std::string& productId) {
    Purchase sold = purchase;
    Platform::Offer& bought = sold.offer.emplace();
    bought.id = offer.Id;
    bought.rawMetadata = offer.RawMetadata;
    const auto product = std::ranges::find(offer.Products, productId, &Product::Id);
    // An offer that OfferOf() had to create lists no products. The purchase then carries only the
    // offer's id and metadata, without product, currencies or items.
    if (product == offer.Products.end()) return sold;
    bought.productId = product->Id;
    bought.productRawMetadata = product->RawMetadata;
    for (const auto& [category, amount] : product->Content.Currencies) bought.currencies.push_back({category, amount});
    for (const Item& item : product->Content.Items) {
        bought.items.push_back({item.ItemInfoId, item.Type, item.Quantity});
    }
    return sold;
}

}  // namespace

// Members are initialized in the order of their declaration, so `logger` is extended before the
// parameter is moved into `stocks`. Swapping the two members would extend a logger that has
// already been moved away. The parameter `purchases` is also empty after its move, which is why
// the body uses this->purchases.
OffersManager::OffersManager(PopupTool& tool, std::shared_ptr<Platform::Purchases> purchases, PlatformLogger logger)
    : tool(tool), purchases(std::move(purchases)), logger(logger.Extend("[OffersManager]")), stocks(std::move(logger)) {
    // Watch() instead of Subscribe(): the game handles these purchases, too, but may not have subscribed yet.
    pendingPurchases = this->purchases->PendingPurchaseSucceeded.Watch(
        [this](const Purchase& purchase) { HandlePendingPurchase(purchase); });
}

bool OffersManager::IsOffersAvailable() const {
    return tool.PopupGameHandler() != nullptr;
}

std::string OffersManager::GetLocalizedPriceFromSku(const std::string& sku) const {
    return tool.GetLocalizedPriceFromSku(sku);
}

// Availability

bool OffersManager::IsSupplyAvailable(const IPopupData& popup) {
    // A single product that is sold out makes the whole popup unavailable. A popup without
    // products counts as available.
    return std::ranges::all_of(popup.Offers, [this](const ProductData& product) { return stocks.IsInStock(product); });
}

// The game's handler is checked first. ValidateOffers() and BuyOffer() rely on that: they use
// PopupGameHandler() without another null check once this has returned an empty text.
std::string OffersManager::ReasonNotToSell(const IPopupData& popup) {
    if (!IsOffersAvailable()) return "Offers is not available";
    if (!popup.IsActive()) return "Popup is not active";
    return IsSupplyAvailable(popup) ? "" : "Offer supply not available";
}

Offer OffersManager::OfferOf(const IPopupData& popup) const {
    if (const Offer* offer = tool.Offers().FindCachedOffer(popup.OfferId)) return *offer;
    logger.LogWarning("offer " + popup.OfferId + " is missing in cache");
    Offer offer;
    offer.Id = popup.OfferId;
    // A missing date becomes the earliest or latest possible one, so it doesn't limit the offer.
    offer.StartDate = popup.StartDate.value_or(Engine::DateTime::MinValue());
    offer.EndDate = popup.EndDate.value_or(Engine::DateTime::MaxValue());
    return offer;
}

// The game judges the popup as a whole, and its verdict is repeated for each product. An accepted
// popup with three products gives three times true, so the result always has the size of
// popup.Offers.
std::vector<bool> OffersManager::ValidateOffers(const IPopupData& popup) {
    const std::string problem = ReasonNotToSell(popup);
    if (!problem.empty()) {
        logger.LogError("ValidateOffers: " + problem);
        return std::vector<bool>(popup.Offers.size(), false);
    }
    const std::vector<Popup> known = tool.CachedPopups();
    const auto found = std::ranges::find(known, popup.Id, &Popup::Identifier);
    // This is a local copy. The pointer that the game receives below is valid only during the call
    // of ValidatePopup().
    const Popup entity = found == known.end() ? popup.ToPopupEntity() : *found;
    return std::vector<bool>(popup.Offers.size(), tool.PopupGameHandler()->ValidatePopup(&entity, OfferOf(popup)));
}

// Buying

Engine::Task<> OffersManager::BuyOffer(const IPopupData& popup, const ProductData& chosen,
                                       std::function<void(bool isPaid)> answer) {
    // Each outcome below calls `answer` once. Failures also go to OnPurchaseError(), after the
    // answer.
    const std::string problem = ReasonNotToSell(popup);
    if (!problem.empty()) {
        logger.LogError("BuyOffer: " + problem);
        answer(false);
        tool.OnPurchaseError({int(PurchaseErrorType::ProductNotLoaded), problem});
        co_return;
    }
    // `popup` and `chosen` are references, and the caller's objects may be gone once this
    // coroutine has waited. Everything needed later is therefore copied before the first co_await;
    // don't use the two parameters after it.
    const ProductData product = chosen;
    const Offer offer = OfferOf(popup);
    const auto game = tool.PopupGameHandler();
    const bool canBuy = co_await game->CanBuy(product.Sku);
    if (!canBuy) {
        logger.LogError("BuyOffer: The game doesn't sell " + product.Id + " to this player");
        answer(false);
        tool.OnPurchaseError({int(PurchaseErrorType::ProductNotLoaded), "the game refuses to sell " + product.Id});
        co_return;
    }
    // The note must exist before the store is asked, because the payment may be reported even if
    // this coroutine never continues, for example after the app was closed. It is written only
    // after the game has agreed, so a refused purchase leaves none.
    SavePendingPurchase(offer.Id, product);
    const auto seller = purchases;  // keeps the object alive until it has answered
    const PurchasesReply<Purchase> reply = co_await seller->Buy(
        {.sku = product.Sku, .purchaseLocation = "popup-offers", .productId = product.Id, .offerId = offer.Id});
    if (reply) {
        // The supply is lowered before anyone is told, so a handler that asks for the stock
        // already gets the new number.
        DecreaseSupply(product);
        answer(true);
        co_return CallPurchaseCallback(*reply, offer, product.Id);
    }
    // Keep the stored purchase, because the store may still report its payment later.
    const PurchaseError& error = *reply.error;
    logger.LogError("BuyOffer Failed:" + std::string(Engine::EnumName(error.error)) + "; Reason:" + error.reason +
                    "; Product Id: " + product.Id);
    answer(false);
    tool.OnPurchaseError(
        {int(error.error), "failed to purchase offer " + offer.Id + "; purchase error: " + error.reason});
}

void OffersManager::HandlePendingPurchase(const Purchase& purchase) {
    // An order can be reported more than once, and the event raised by CallPurchaseCallback()
    // arrives here as well. Without this check the supply would be lowered again and the event
    // raised again.
    if (alreadyCalledPurchases.contains(purchase.orderId)) return;
    const std::string text = Engine::World::Current().GetPreferences().GetString(GetPendingPurchaseKey(purchase.sku));
    PendingPurchaseCache noted;
    try {
        Engine::ReadJson(text, noted);
    } catch (const Engine::JsonError& error) {
        // This is normal for purchases that weren't made in a popup.
        return logger.LogError("Error handling pending offer purchase for SKU " + purchase.sku + ": " + error.what());
    }
    // Without cached offers the lookup below can't succeed yet. The purchase waits for
    // HandleEarlyPurchases(), and its note stays stored.
    if (tool.Offers().GetCachedOffers().empty()) return earlyPurchases.push_back(purchase);
    const Offer* offer = tool.Offers().FindCachedOffer(noted.OfferId);
    if (!offer) {
        // The order isn't marked as reported and the note is kept, so another report of this
        // payment goes through the lookup again.
        return logger.LogWarning("Offer " + noted.OfferId + " not found in cache for pending purchase");
    }
    // The supply in the note dates from the start of the purchase. DecreaseSupply() takes the
    // stored number instead if that is lower.
    DecreaseSupply({noted.ProductId, purchase.sku, noted.ProductType, noted.InitialSupply, noted.Supply});
    CallPurchaseCallback(purchase, *offer, noted.ProductId);
    logger.LogDebug("Successfully handled pending offer purchase for SKU: " + purchase.sku);
}

void OffersManager::HandleEarlyPurchases() {
    // The list is emptied before the loop, because HandlePendingPurchase() appends to it again if
    // there are still no offers. Looping over the member itself would then use invalid iterators.
    for (const Purchase& purchase : std::exchange(earlyPurchases, {})) HandlePendingPurchase(purchase);
}

void OffersManager::CallPurchaseCallback(const Purchase& purchase, const Offer& offer, const std::string& productId) {
    const Purchase sold = ConvertToOfferPurchase(purchase, offer, productId);
    // Remember the order first, because this object receives the event, too.
    alreadyCalledPurchases.insert(sold.orderId);
    purchases->PendingPurchaseSucceeded.Raise(sold);
    // Deleted last, so the note still exists if the app ends while the game handles the event.
    ClearPendingPurchaseCache(sold.sku);
}

// Takes a copy, because the supply in it is overwritten before saving. With 2 stored and 5 in
// `product`, SupplyOf() gives 2 and 1 is saved; at 0 it stays 0. Unlimited products are left
// alone.
void OffersManager::DecreaseSupply(ProductData product) const {
    if (product.InitialSupply <= 0) return;
    // A negative supply would count as unknown, and the popup's own number would make the offer available again.
    product.Supply = std::max(stocks.SupplyOf(product) - 1, 0);
    stocks.SaveSharedOfferDataResource(product);
}

}  // namespace Harrowen::Platform::Popups
