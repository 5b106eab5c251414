/*
 * Builds the parameters of offer events and passes them to the analytics handler. The methods with
 * fixed event names mark their events with the offers module as source and go through SendEvent,
 * which adds the version before handing them over. Nothing is stored or returned here.
 */
#include "platform/services/popups/OfferAnalytics.h"

namespace Harrowen::Platform::Popups {
namespace {

constexpr const char* OffersModule = "OFFERS_MODULE";

// Flags are sent as texts with a capital letter: true becomes "True", not "1" or "true".
std::string TrueOrFalse(bool value) {
    return value ? "True" : "False";
}

}  // namespace

void OfferAnalytics::SendEvent(const std::string& name, AnalyticsParameters parameters) const {
    // The parameters are a copy, so the caller's stay unchanged. A value that the caller passed
    // under this key is replaced.
    parameters["sdk_version"] = "2.5.0";
    handler.SendEvent(name, parameters);
}

void OfferAnalytics::SendOfferValid(const std::string& offerId, bool isEnabled, bool isValid,
                                    const std::string& message) const {
    SendEvent("liveops_sdk:offers:offer_valid", {{"offer_id", offerId},
                                                 {"is_valid", TrueOrFalse(isValid)},
                                                 {"message", message},
                                                 {"enabled", TrueOrFalse(isEnabled)},
                                                 {"source", OffersModule}});
}

void OfferAnalytics::SendGetOffersSuccess(const std::string& message, int count) const {
    SendEvent("liveops_sdk:offers:on_get_offers_succeeded",
              {{"message", message}, {"offers_count", std::to_string(count)}, {"source", OffersModule}});
}

void OfferAnalytics::SendGetOffersError(const std::string& message) const {
    SendEvent("liveops_sdk:offers:on_get_offers_failed", {{"error_message", message}, {"source", OffersModule}});
}

void OfferAnalytics::SendGetOfferSuccess(const std::string& offerId) const {
    SendEvent("liveops_sdk:offers:get_offer_success", {{"offer_id", offerId}, {"source", OffersModule}});
}

}  // namespace Harrowen::Platform::Popups
