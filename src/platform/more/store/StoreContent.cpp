/*
 * Converts the store service's JSON into the catalogue and the list of pending orders. Small
 * helpers decide how strict the reading is: Member throws if a part is missing or null, FindMember
 * returns null for optional parts. The catalogue is read in a fixed order, SKUs and subscriptions
 * before products, because products take data from both.
 */
#include "platform/more/store/StoreContent.h"

#include <algorithm>

#include "engine/base/Format.h"
#include "libs/installation/DeviceInfo.h"
#include "libs/localization/LocalizationManager.h"

namespace Harrowen::Platform::Store {
namespace {

/// Reads a date whose text may be empty.
struct DateForm {
    static void Read(const Engine::Json& json, Engine::DateTime& date, Engine::JsonReader& reader) {
        // Empty text leaves the date as it was, which is its default value in a newly created
        // Product. Other values go to the reader.
        if (json != "") reader.Read(json, date);
    }
    static Engine::Json Write(const Engine::DateTime& date, const Engine::JsonWriter& writer) {
        return writer.Write(date);
    }
};

/// Null if the member is missing or null.
const Engine::Json* FindMember(const Engine::Json& record, const char* name) {
    const auto found = record.find(name);
    return found == record.end() || found->is_null() ? nullptr : &*found;
}
const Engine::Json& Member(const Engine::Json& record, const char* name) {
    if (const Engine::Json* member = FindMember(record, name)) return *member;
    // Passes the record along with the name, so the error can be traced to the entry that lacks
    // the member.
    throw Engine::JsonError(std::string("no ") + name, &record);
}
std::string SkuOf(const Engine::Json& record) {
    return Engine::FromJson<std::string>(Member(record, "sku"));
}

}  // namespace

void Product::Describe(Engine::Fields& fields) {
    fields("id", Id)("type", Type)("price", Price)("content", Content)("metadata", Metadata);
    fields("isSupplyLimited", IsSupplyLimited)("initialSupply", InitialSupply)("supply", Supply);
    fields("isTimeLimited", IsTimeLimited).As<DateForm>("availabilityStartTime", AvailabilityStart);
    fields.As<DateForm>("availabilityEndTime", AvailabilityEnd)("sectionIds", SectionIds);
}

const Product* StoreContent::Find(std::string_view productId) const {
    // Linear search that returns the first match. The pointer becomes invalid when Products is
    // changed or destroyed.
    const auto found = std::ranges::find(Products, productId, &Product::Id);
    return found == Products.end() ? nullptr : &*found;
}

StoreContent StoreContent::Read(const Engine::Json& wire) {
    const auto* texts = Dravo::LocalizationManager::Instance();
    const Engine::NumberCulture& numbers = Engine::NumberCulture::Of(
        texts ? texts->SelectedLanguage() : Dravo::Region::Locale() + "-" + Dravo::Region::Id());
    StoreContent content;
    for (const Engine::Json& record : Member(wire, "productSkus")) {
        ProductSku sku = Engine::FromJson<ProductSku>(record);
        sku.Price = Engine::FormatValue(float(sku.ReferencePrice)).ToString({}, numbers);
        // The SKU's name is the map key and isn't stored in ProductSku itself. If a SKU occurs
        // twice, the later record wins.
        content.ProductSkus[SkuOf(record)] = std::move(sku);
    }
    std::vector<std::string> subscriptions;
    // The list is optional: without it, no product counts as a subscription.
    if (const Engine::Json* records = FindMember(wire, "subscriptionSkus")) {
        std::ranges::transform(*records, std::back_inserter(subscriptions), SkuOf);
    }
    Engine::ReadJson(Member(wire, "sections"), content.Sections);
    for (const Engine::Json& record : Member(wire, "products")) {
        // Called just for their exceptions; the results are discarded. One product without a price
        // or content therefore makes the whole catalogue fail to load.
        Member(record, "price"), Member(record, "content");
        Product& product = content.Products.emplace_back(Engine::FromJson<Product>(record));
        product.IsSubscription = std::ranges::count(subscriptions, product.Price.Sku) > 0;
        // Works because ProductSkus is already complete. For a product without a listed SKU, such
        // as one sold for in-game currency, FallbackPrice stays empty.
        if (const ProductSku* sku = content.ProductSkus.Find(product.Price.Sku)) product.FallbackPrice = sku->Fallback;
    }
    Engine::ReadJson(Member(wire, "refundConversion"), content.RefundConversion);
    return content;
}

PendingOrders PendingOrders::Read(const Engine::Json& wire) {
    PendingOrders orders;
    for (const Engine::Json& record : wire) {
        const auto order = Engine::FromJson<Order>(record);
        // Tested first, so a record that has both kinds of order is read as a real-money order.
        // Its transaction id and SKU are required, and one record without them makes the whole
        // read throw.
        if (const Engine::Json* iap = FindMember(record, "iapOrder")) {
            const auto transactionId = Engine::FromJson<std::string>(Member(*iap, "transactionId"));
            // Content is optional. Null becomes nullopt, which differs from content that is
            // present but empty.
            const Engine::Json* content = FindMember(record, "content");
            orders.IapOrders.push_back({order, transactionId, SkuOf(*iap),
                                        content ? std::optional(Engine::FromJson<Content>(*content)) : std::nullopt});
        } else if (FindMember(record, "metagameOrder")) {
            orders.MetagameOrders.push_back({order});
        }
    }
    return orders;
}

}  // namespace Harrowen::Platform::Store
