/*
 * Describes store products in analytics events, from the offer through its display to a purchase
 * attempt and the outcome. Each public method passes its product to OfferEvent, which fills in the
 * fields they share, then appends any details of its own step and sends the event. OfferContent
 * and OfferId condense the product's content and metadata into text, and cope with metadata that
 * can't be read.
 */
#include "analytics/AnalyticsEvent.h"
#include "data/economy/StoreItemMetadata.h"
#include "store/catalogue/StoreContent.h"

namespace Stratolance {
namespace {

/// Returns the content of a product, such as "hard:100|missiles:missile_1:20".
std::string OfferContent(const Harrowen::Store::Models::Content& content) {
    std::string text;
    auto add = [&](const std::string& part) { text += (text.empty() ? "" : "|") + part; };
    for (auto& item : content.items) {
        const auto facts = StoreItemMetadata::Read(item.metadata);
        // An item without readable metadata is left out, so the text can list fewer items than the
        // product has.
        if (!facts) continue;
        // The aircraft id is tested first, so a duration counts only for items with an aircraft.
        // With a duration of 3600 such an item becomes DivAduzPass:3600s, without its aircraft id.
        // With 0 it gives reward key, aircraft and upgrade level.
        if (facts->aircraftId.empty()) {
            add(facts->rewardKey + ":" + facts->productKey + ":" + std::to_string(facts->amount));
        } else if (facts->durationInSeconds >= 1) {
            add("DivAduzPass:" + std::to_string(facts->durationInSeconds) + "s");
        } else {
            add(facts->rewardKey + ":" + facts->aircraftId + ":" + std::to_string(facts->upgradeLevel));
        }
    }
    for (auto& currency : content.currencies) {
        if (currency.amount > 0) add(currency.type + ":" + std::to_string(currency.amount));
    }
    return text;
}

std::string OfferId(const std::string& metadata) {
    // With these arguments parse returns a discarded value instead of throwing on malformed or
    // empty text. That isn't an object, so the result is IdNotFound.
    const Engine::Json json = Engine::Json::parse(metadata, nullptr, false);
    if (!json.is_object() || !json.contains("offerId")) return "IdNotFound";
    const Engine::Json& id = json["offerId"];
    // An id that isn't text is written as JSON, so the number 42 gives 42.
    return id.is_string() ? id.get<std::string>() : id.dump();
}

AnalyticsEvent OfferEvent(const char* id, const AnalyticsManager::StoreProduct& product) {
    AnalyticsEvent event(id);
    event("ProductId", product.id)("OfferId", OfferId(product.metadata))("SKU", product.price.sku);
    event("AvailabilityStart", product.availabilityStart.ToUnixSeconds());
    event("AvailabilityEnd", product.availabilityEnd.ToUnixSeconds())("Type", product.type);
    event("Content", OfferContent(product.content))("DiscountRatio", product.discountRatio);
    return event;
}

}  // namespace

void AnalyticsManager::ReportOffer(const StoreProduct& product) {
    OfferEvent("StoreOfferContent", product).Send();
}
void AnalyticsManager::ReportOfferFromStore(const StoreProduct& product) {
    OfferEvent("StoreOfferDisplay", product).Send();
}
void AnalyticsManager::BuyProductAttempt(const StoreProduct& product, const std::string& placement) {
    OfferEvent("BuyProductAttempt", product)("Placement", placement).Send();
}
void AnalyticsManager::BuyProductSucceeded(const StoreProduct& product, const std::string& placement, float usdPrice) {
    OfferEvent("BuyProductSucceeded", product)("Placement", placement)("Price", usdPrice).Send();
}
void AnalyticsManager::BuyProductFailed(const StoreProduct& product, const std::string& placement,
                                        const std::string& code, const std::string& error) {
    OfferEvent("BuyProductFailed", product)("Placement", placement)("Code", code)("Error", error).Send();
}
void AnalyticsManager::ReportOfferPopupDisplayed(const StoreProduct& product, const std::string& reminderType) {
    OfferEvent("OfferPopupDisplayed", product)("ReminderType", reminderType).Send();
}

}  // namespace Stratolance
