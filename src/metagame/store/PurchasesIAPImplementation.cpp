#include "metagame/store/PurchasesIAPImplementation.h"

#include "engine/world/World.h"
#include "metagame/platform/PlatformSetup.h"
#include "platform/HarrowenPlatform.h"

namespace Stratolance {

namespace Platform = Harrowen::Platform;
using Harrowen::Store::ProductInfo;
using Harrowen::Store::Transaction;
using Harrowen::Store::TransactionError;

namespace {

const Engine::WorldLocal<PurchasesIAPImplementation> iapImplementation;

/// Preference that is set if any player has ever paid on this device.
constexpr const char* PayingUserKey = "Dravo.Iap.IsPayingUserCache";

/// Returns the purchases service of the current platform instance. Null if nothing is for sale.
std::shared_ptr<Platform::Purchases> CurrentPurchases() {
    const Platform::HarrowenPlatform* platform = PlatformSetup::Instance();
    return platform ? platform->Services().Purchases : nullptr;
}

TransactionError ConvertError(Platform::PurchaseErrorType error) {
    switch (error) {
        case Platform::PurchaseErrorType::UserCanceled:
            return TransactionError::Cancel;
        case Platform::PurchaseErrorType::PaymentFailed:
            return TransactionError::Fail;
        case Platform::PurchaseErrorType::PurchasePending:
            return TransactionError::Pending;
        case Platform::PurchaseErrorType::ProductAlreadyOwned:
            return TransactionError::ProductAlreadyOwned;
        case Platform::PurchaseErrorType::NoAnswer:
            return TransactionError::NoAnswer;
        default:
            return TransactionError::None;
    }
}

Transaction Failed(const Platform::PurchaseError& error, const std::string& sku, int quantity) {
    return {{false, error.reason}, sku, {}, quantity, ConvertError(error.error), false, {}};
}
Transaction Succeeded(const Platform::Purchase& purchase, bool subscription) {
    return {{true, {}},
            purchase.sku,
            purchase.orderId,
            1,
            TransactionError::None,
            subscription,
            purchase.expirationDate.value_or(Engine::DateTime())};
}

}  // namespace

Harrowen::Store::IIap& StoreIapGetter::GetIap() {
    return *iapImplementation;
}

void PurchasesIAPImplementation::Initialize(std::vector<std::string> consumableSkus, std::shared_ptr<IapPayload> given,
                                            std::vector<std::string> subscriptionSkus) {
    RequireListeners("[PURCHASES_IAP]");
    if (Initialized()) return;
    payload = std::move(given);
    initialized = true;
    if (const std::string* player = payload->Find("playerId")) PlatformSetup::SetPlayerId(*player);
    PlatformSetup::ConfigureProducts(consumableSkus, subscriptionSkus);
    PlatformSetup::ConfigureCustomPayload(payload);
    platformBuilt = PlatformSetup::Built().Subscribe([this] { SubscribeToPurchases(); });
    PlatformSetup::InitializePlatform();
    InitializedEvent({.success = true});
}

void PurchasesIAPImplementation::SetProducts(const std::vector<std::string>& consumableSkus,
                                             const std::vector<std::string>& subscriptionSkus) {
    if (!Initialized()) return;
    const auto& sold = PlatformSetup::ConfigureProducts(consumableSkus, subscriptionSkus);
    // Request products again that the phone's store didn't know at the last request.
    if (std::ranges::all_of(sold, [this](auto& product) { return FindProduct(product.sku); })) return;
    if (CurrentPurchases()) {
        RequestProducts(sold);
    } else {
        PlatformSetup::InitializePlatform();
    }
}

Engine::Task<> PurchasesIAPImplementation::RequestProducts(std::vector<Platform::ProductConfiguration> sold) {
    const auto loaded = co_await CurrentPurchases()->RequestProducts(std::move(sold));
    if (loaded.error) co_return;  // the next catalogue triggers another request
    products = loaded->products;
    UpdateProducts();
}

void PurchasesIAPImplementation::SubscribeToPurchases() {
    subscriptions.Clear();
    const auto purchases = CurrentPurchases();
    if (!purchases) return;
    // Until the phone's store has answered, use the prices of the last run.
    products = purchases->GetProductsList();
    subscriptions += purchases->ProductsLoaded.Subscribe([this] { LoadProducts(); });
    subscriptions += purchases->PendingPurchaseSucceeded.Subscribe([this](const Platform::Purchase& purchase) {
        if (!reportedOrders.insert(purchase.orderId).second) return;
        PurchaseEvent(Succeeded(purchase, purchase.expirationDate.has_value()));
    });
}

void PurchasesIAPImplementation::LoadProducts() {
    if (const auto purchases = CurrentPurchases()) products = purchases->GetProductsList();
    UpdateProducts();
}

void PurchasesIAPImplementation::SetPayload(const IapPayload& entries) {
    if (&entries == payload.get()) return;
    for (auto& [key, value] : entries) (*payload)[key] = value;
}

// Purchases

Platform::PurchaseParams PurchasesIAPImplementation::ParamsOf(const std::string& sku, const std::string& placement,
                                                              const IapPayload& parameters) const {
    Platform::PurchaseParams params{.sku = sku, .purchaseLocation = placement, .customMetadata = *payload};
    for (auto& [key, value] : parameters) params.customMetadata[key] = value;
    return params;
}

void PurchasesIAPImplementation::Buy(const std::string& sku, const std::string& placement, int quantity,
                                     const IapPayload& parameters) {
    Purchase(ParamsOf(sku, placement, parameters), quantity, false, {});
}
void PurchasesIAPImplementation::BuySubscription(const std::string& sku, const std::string& placement,
                                                 const std::vector<std::string>& replacedSkus,
                                                 const IapPayload& parameters) {
    Purchase(ParamsOf(sku, placement, parameters), 1, true, replacedSkus.empty() ? std::string() : replacedSkus[0]);
}

Engine::Task<> PurchasesIAPImplementation::Purchase(Platform::PurchaseParams params, int quantity, bool subscription,
                                                    std::string replacedSku) {
    const auto purchases = CurrentPurchases();
    if (!purchases) {
        PurchaseEvent(
            Failed({Platform::PurchaseErrorType::PaymentFailed, "Nothing is sold yet"}, params.sku, quantity));
        co_return;
    }
    const auto reply = co_await purchases->Buy(params, replacedSku);
    if (reply.error) {
        PurchaseEvent(Failed(*reply.error, params.sku, quantity));
        co_return;
    }
    MarkAsPayingUser();
    Transaction transaction = Succeeded(*reply, subscription);
    transaction.quantity = quantity;
    PurchaseEvent(transaction);
    if (subscription) SubscriptionUpdateEvent({params.sku, reply->expirationDate.value_or(Engine::DateTime())});
}

void PurchasesIAPImplementation::UpdateItems() {
    Restore();
    ItemUpdateEvent({.success = true});
}

Engine::Task<> PurchasesIAPImplementation::Restore() {
    const auto purchases = CurrentPurchases();
    if (!purchases) co_return;
    const auto reply = co_await purchases->RestorePurchases();
    if (reply.error) co_return;
    for (auto& purchase : *reply) PurchaseEvent(Succeeded(purchase, purchase.expirationDate.has_value()));
}

// Products

const Platform::Product* PurchasesIAPImplementation::FindProduct(const std::string& sku) const {
    auto found = std::ranges::find_if(products, [&](auto& product) { return product.sku == sku; });
    return found == products.end() ? nullptr : &*found;
}
std::optional<std::string> PurchasesIAPImplementation::GetItemPrice(const std::string& sku) const {
    const Platform::Product* product = FindProduct(sku);
    return product ? std::optional(product->price) : std::nullopt;
}
float PurchasesIAPImplementation::GetItemPriceNumerical(const std::string& sku) const {
    const Platform::Product* product = FindProduct(sku);
    return product ? product->priceValue : 0;
}
std::vector<ProductInfo> PurchasesIAPImplementation::GetProductsList() const {
    std::vector<ProductInfo> list;
    for (auto& product : products) {
        list.push_back({product.name, product.sku, product.price, product.currencyCode, product.priceValue,
                        std::string(Engine::EnumName(product.productType))});
    }
    return list;
}
void PurchasesIAPImplementation::UpdateProducts() {
    ProductsUpdateEvent({.success = true});
}

bool PurchasesIAPImplementation::IsPayingUser() const {
    return Engine::World::Current().GetPreferences().Has(PayingUserKey);
}
void PurchasesIAPImplementation::MarkAsPayingUser() {
    Engine::World::Current().GetPreferences().SetInt(PayingUserKey, 1);
}

}  // namespace Stratolance
