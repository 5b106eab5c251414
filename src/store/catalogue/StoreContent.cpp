/*
 * Converts the metagame server's store messages into the plain model types and looks up products
 * in the result. The ToModel overload for a whole store builds new objects from the message, with
 * ProductOf combining a product's own message with the store-wide SKU lists. Orders have their own
 * overload, which reuses the one for Content.
 */
#include "store/catalogue/StoreContent.h"

#include <algorithm>

#include "protocol/platform/store/order.pb.h"
#include "protocol/platform/store/store_content.pb.h"

namespace Harrowen::Store::Models {

Content ToModel(const protos::v1::Content& message) {
    Content content;
    for (auto& currency : message.currencies()) content.currencies.push_back({currency.name(), currency.amount()});
    for (auto& item : message.items()) content.items.push_back({item.id(), item.metadata()});
    return content;
}

namespace {

// Takes the whole store message as well, because the subscription flag and the fallback price are
// recorded there by SKU and not in the product's message.
Product ProductOf(const protos::v1::Product& message, const protos::v1::StoreContent& store) {
    Product product;
    product.id = message.id();
    product.type = message.type();
    product.price.sku = message.price().sku();
    for (auto& currency : message.price().currencies()) {
        product.price.currencies.push_back({currency.name(), currency.amount()});
    }
    product.content = ToModel(message.content());
    product.metadata = message.metadata();
    product.isSupplyLimited = message.is_supply_limited();
    product.initialSupply = message.initial_supply();
    product.supply = message.supply();
    product.isTimeLimited = message.is_time_limited();
    product.discountRatio = message.discount_ratio();
    // A protobuf time is whole seconds plus nanoseconds, while TimeSpan counts steps of 100 ns:
    // 500,000,000 nanos become 5,000,000 steps, half a second. A remainder below 100 ns is
    // dropped.
    auto instant = [](const auto& time) {
        return Engine::DateTime::FromUnixSeconds(time.seconds()) + Engine::TimeSpan(time.nanos() / 100);
    };
    // Protobuf reads a missing time as second 0, which would be a date in 1970. The check leaves
    // the member at its default instead.
    if (message.has_availability_start_time()) product.availabilityStart = instant(message.availability_start_time());
    if (message.has_availability_end_time()) product.availabilityEnd = instant(message.availability_end_time());

    auto isThisSku = [&](auto& entry) { return entry.sku() == product.price.sku; };
    product.isSubscription = std::ranges::any_of(store.subscription_skus(), isThisSku);
    auto sold = std::ranges::find_if(store.product_skus(), isThisSku);
    if (sold != store.product_skus().end()) product.fallbackPrice = sold->fallback_price();
    return product;
}

void AddOnce(std::vector<std::string>& list, const std::string& sku) {
    if (std::ranges::find(list, sku) == list.end()) list.push_back(sku);
}

}  // namespace

StoreContent ToModel(const protos::v1::StoreContent& message) {
    StoreContent store;
    for (auto& section : message.sections()) {
        store.sections.push_back(std::make_shared<StoreSection>(StoreSection{section.metadata()}));
    }
    for (auto& product : message.products()) {
        store.products.push_back(std::make_shared<Product>(ProductOf(product, message)));
    }
    // Subscriptions must be collected first, because the next loop leaves their SKUs out of the
    // consumables. If the subscription SKUs are a and the product SKUs are a, b, b, then
    // subscriptionSkus holds a and consumableSkus holds b once.
    for (auto& entry : message.subscription_skus()) AddOnce(store.subscriptionSkus, entry.sku());
    for (auto& entry : message.product_skus()) {
        const bool subscription =
            std::ranges::find(store.subscriptionSkus, entry.sku()) != store.subscriptionSkus.end();
        if (!subscription) AddOnce(store.consumableSkus, entry.sku());
    }
    return store;
}

// If several products share an id, the first in the server's order is returned. The shared pointer
// keeps the product alive even after a newer catalogue has replaced this one.
std::shared_ptr<const Product> StoreContent::GetProduct(std::string_view productId) const {
    auto found = std::ranges::find_if(products, [&](auto& product) { return product->id == productId; });
    return found == products.end() ? nullptr : *found;
}

std::shared_ptr<const Product> StoreContent::GetProductWithSku(std::string_view sku) const {
    auto found = std::ranges::find_if(products, [&](auto& product) { return product->price.sku == sku; });
    return found == products.end() ? nullptr : *found;
}

std::vector<IapOrder> ToModel(const google::protobuf::RepeatedPtrField<protos::v1::Order>& orders) {
    std::vector<IapOrder> unclaimed;
    for (auto& order : orders) {
        if (!order.has_iap_order() || order.claimed()) continue;
        unclaimed.push_back({order.product_id(), ToModel(order.content()), order.iap_order().transaction_id(),
                             order.iap_order().sku()});
    }
    return unclaimed;
}

}  // namespace Harrowen::Store::Models
