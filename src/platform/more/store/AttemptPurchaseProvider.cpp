/*
 * Buys a product and, if the player can't afford it, first tries to obtain the missing currency.
 * BuyProduct checks the price with AttemptBuyProduct; on InsufficientCurrencies, FindRemedy tries
 * a conversion and then an in-app purchase, possibly followed by another conversion. The Remedy
 * carries the error that stops the purchase, or what was done for it, which goes to analytics. The
 * purchase itself is left to purchases.Buy.
 */
#include "platform/more/store/AttemptPurchaseProvider.h"

#include <cmath>

#include "engine/base/Uuid.h"

namespace Harrowen::Platform::Store {
namespace {

std::vector<std::string> TypesOf(const CurrencyAmounts& currencies) {
    std::vector<std::string> types;
    for (const auto& [type, amount] : currencies) types.push_back(type);
    return types;
}

}  // namespace

StoreAnswer<Content> AttemptPurchaseProvider::BuyProduct(PurchaseParams params) {
    const Product* product = store.Cache.StoreContent.Find(params.ProductId);
    if (!product) co_return StoreReply<Content>{{}, Errors::ProductNotFound};
    co_return co_await BuyProduct(*product, std::move(params));
}

// Takes the product by value, so a change of the cached catalogue during the waits below can't
// affect this purchase.
StoreAnswer<Content> AttemptPurchaseProvider::BuyProduct(Product product, PurchaseParams params) {
    // Built before params is moved away. Its new id links the attempt with its result and with the
    // purchase info.
    const StoreAnalytics::Attempt attempt{product.Id, Engine::NewUuid(), params.Placement()};
    store.Analytics.BuyProductAttempted(attempt);
    Remedy remedy;
    remedy.Error = AttemptBuyProduct(product);
    if (remedy.Error == Errors::InsufficientCurrencies) {
        remedy = co_await FindRemedy(product.Price.Currencies, params);
    }
    if (remedy.Error) co_return StoreReply<Content>{{}, remedy.Error};

    const auto reply = co_await purchases.Buy(product, std::move(params));
    if (reply) {
        store.Analytics.BuyProductSucceeded(attempt, remedy.ConvertedCurrencies, remedy.SupplementaryIapProductId);
        SendPurchaseInfo(product, attempt.PurchaseId);
    } else {
        store.Analytics.BuyProductFailed(attempt, reply.error->Message);
    }
    co_return reply;
}

// Returns nothing if the purchase can go ahead. In-app products skip the currency check.
// ValidateProduct runs only when currency is lacking, and its error takes precedence, so no remedy
// is sought for a product that can't be bought anyway.
std::optional<Utilities::Error> AttemptPurchaseProvider::AttemptBuyProduct(const Product& product) const {
    if (product.IsIap() || store.Options.Charger->HasEnoughCurrency(product.Price.Currencies)) return std::nullopt;
    const auto error = ValidateProduct(store.Cache.StoreContent, product.Id);
    return error ? error : Errors::InsufficientCurrencies;
}

// When the player can't pay the price

Engine::Task<AttemptPurchaseProvider::Remedy> AttemptPurchaseProvider::FindRemedy(CurrencyAmounts price,
                                                                                  PurchaseParams params) {
    const auto error = co_await AttemptCurrencyConversion(price);
    // Only CurrencyConversionFailed leads to the in-app purchase. Success ends the search, and so
    // does a refusal by the player.
    if (error != Errors::CurrencyConversionFailed) co_return Remedy{{}, !error, error};
    Remedy remedy = co_await AttemptIAP(price, std::move(params));
    if (remedy.Error || store.Options.Charger->HasEnoughCurrency(price)) co_return remedy;
    // The purchase paid for the conversion, which is done now.
    const auto problem = co_await AttemptCurrencyConversion(std::move(price));
    remedy.ConvertedCurrencies = !problem;
    // Any other problem isn't treated as final here: BuyProduct goes on to purchases.Buy.
    if (problem == Errors::CurrencyConversionDeclined) remedy.Error = problem;
    co_return remedy;
}

// Returns nothing on success. Say 40 gems are missing and cost 400 coins: a player who refuses
// gets CurrencyConversionDeclined, while one who agrees but has 300 coins gets
// CurrencyConversionFailed, which lets FindRemedy offer an in-app purchase.
Engine::Task<std::optional<Utilities::Error>> AttemptPurchaseProvider::AttemptCurrencyConversion(
    CurrencyAmounts price) {
    ICurrencyConverter& converter = *store.Options.CurrencyConverter;
    const CurrencyAmounts missing = converter.MissingCurrencies(price);
    if (!converter.ExistsConversionsTo(TypesOf(missing))) co_return Errors::CurrencyConversionFailed;
    const CurrencyAmounts costs = converter.GetConversionCosts(missing);
    const std::vector<ConversionPair> conversions = converter.GetConversionPairs(missing);
    if (!co_await store.Options.ConversionConfirmationHook->ConversionConfirmationHook(conversions)) {
        store.Logger.LogError(Errors::CurrencyConversionDeclined.Message);
        co_return Errors::CurrencyConversionDeclined;
    }
    if (!store.Options.Charger->HasEnoughCurrency(costs)) {
        store.Logger.LogError(Errors::CurrencyConversionFailed.Message);
        co_return Errors::CurrencyConversionFailed;
    }
    co_await converter.ConvertCurrencies(conversions);
    co_return std::nullopt;
}

Engine::Task<AttemptPurchaseProvider::Remedy> AttemptPurchaseProvider::AttemptIAP(CurrencyAmounts price,
                                                                                  PurchaseParams params) {
    const ICurrencyConverter& converter = *store.Options.CurrencyConverter;
    CurrencyAmounts missing = converter.MissingCurrencies(price);
    if (converter.ExistsConversionsTo(TypesOf(missing))) {
        // If the missing currency can be converted from another, the player needs what the
        // conversion costs. In the example of 40 gems for 400 coins, the hook is asked for the
        // lacking coins, not for gems.
        missing = converter.MissingCurrencies(converter.GetConversionCosts(missing));
    }
    const auto chosen =
        co_await store.Options.CallIapToAcquireCurrencyHook->CallIapToAcquireCurrencyHook(std::move(missing));
    if (chosen.error) co_return Remedy{{}, false, Errors::PurchaseDeclined};
    // Changes only this copy of the parameters; BuyProduct keeps the original product id for its
    // own purchase.
    params.ProductId = *chosen;
    // Goes straight to purchases, not through BuyProduct, so it can't start another search for a
    // remedy.
    const auto bought = co_await purchases.Buy(std::move(params));
    co_return Remedy{*chosen, false, bought.error};
}

// Analytics

void AttemptPurchaseProvider::SendPurchaseInfo(const Product& product, const std::string& purchaseId) const {
    const StoreContent& catalogue = store.Cache.StoreContent;
    const ProductSku* sku = catalogue.ProductSkus.Find(product.Price.Sku);
    // Stays 0 for products paid with game currency and for an unknown SKU.
    const double referencePrice = product.IsIap() && sku ? sku->ReferencePrice : 0;
    CurrencyAmounts cost = product.Price.Currencies;
    if (product.IsIap()) {
        cost.clear();
        const RefundConversion& rate = catalogue.RefundConversion;
        // Without a positive rate the cost stays empty, which also avoids a division by zero.
        if (rate.RealMoneyValue > 0) {
            // Expresses the real price in the refund currency, rounded to the nearest whole
            // amount: 4.99 at a rate of 0.05 is 99.8 and becomes 100.
            cost[rate.CurrencyType] = std::llrint(referencePrice / rate.RealMoneyValue);
        }
    }
    store.Analytics.PurchaseInfo(
        {product.Id, purchaseId, product.Price.Sku, "", product.Content, std::move(cost), referencePrice});
}

}  // namespace Harrowen::Platform::Store
