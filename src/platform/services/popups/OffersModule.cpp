/*
 * Fetches offers from the service and keeps those that can be sold on the game's own screens.
 * GetOffers() passes the fetched list to ProcessOffers(), which tests each offer with ProblemOf(),
 * reports the verdict to analytics and to the game's events, and collects the accepted ones in
 * `offers`. The caller receives this filtered list instead of the service's. Confirming a purchase
 * is separate and goes straight to the service.
 */
#include "platform/services/popups/OffersModule.h"

namespace Harrowen::Platform::Popups {
namespace {

constexpr const char* ModuleName = "Offers";

// The values must follow the field order of ProductData: id, SKU, type, initial supply, supply.
ProductData StockOf(const Product& product) {
    return {product.Id, product.Price.SKU, product.Type, product.InitialSupply, product.Supply};
}

// Turns seconds into whole milliseconds: a start at 2.0 and a current time of 2.25 give 250.
int64_t MillisecondsSince(double start) {
    return std::llround((Engine::World::Current().Time().RealSinceStart() - start) * 1000);
}

}  // namespace

// `api` is built from `tool` and `logger`, and `stocks` from `logger`, so both must stay declared
// before them in the class.
OffersModule::OffersModule(const Services& services, std::string language)
    : tool(services.Tool),
      logger(services.Logger.Extend("", {{"module_name", ModuleName}})),
      analytics(services.Analytics),
      stocks(logger),
      api(services.Networking, logger, tool.Config().Player, tool.Config().Options.OffersManagerApiToken),
      language(std::move(language)) {
    const double start = Engine::World::Current().Time().RealSinceStart();
    analytics.SendEvent(OfferAnalytics::BuilderCreatedWithSuccess);
    // The module is created even without a handler, but ProblemOf() then finds a problem in every
    // offer, so none is provided.
    if (tool.PopupGameHandler()) {
        analytics.SendEvent(OfferAnalytics::OffersModuleCreatedWithSuccess);
    } else {
        logger.LogInfo(
            "Builder: Offers module not initialized! You need to pass a Config with a valid implementation of "
            "IPopupGameHandler.");
        analytics.SendEvent(OfferAnalytics::OffersGameExecutorNull);
    }
    analytics.SendEvent(OfferAnalytics::SdkCreatedWithSuccess);
    analytics.SendEvent(OfferAnalytics::SDKInitializing);
    const std::string time = std::to_string(MillisecondsSince(start));
    analytics.SendEvent(OfferAnalytics::TimeToInitializeLiveopsModule, {{"module", ModuleName}, {"time", time}});
    analytics.SendEvent(OfferAnalytics::TimeToInitializeLiveopsSDK, {{"time", time}});
}

Engine::Task<ServiceReply<std::vector<Offer>>> OffersModule::GetOffers() {
    ServiceReply<std::vector<Offer>> reply = co_await api.FetchOffers(language);
    if (reply.Value) {
        ProcessOffers(*reply.Value);
        // Replaces the fetched offers with the accepted ones. On failure `offers` keeps its
        // earlier content.
        reply.Value = offers;
    } else {
        logger.LogError("Error to get offers on api error: " + reply.Error.ErrorMessage);
        analytics.SendGetOffersError(reply.Error.ErrorMessage);
    }
    // Comes after OnOffersUpdated, so a screen that draws now finds the new list in Offers().
    OnOffersReadyToRender();
    co_return reply;
}

void OffersModule::ProcessOffers(const std::vector<Offer>& fetched) {
    // An empty answer returns before `offers` is cleared: the earlier offers stay, and
    // OnOffersUpdated isn't raised.
    if (fetched.empty()) {
        constexpr const char* NoOffers = "Offers list is null or empty";
        logger.LogWarning(NoOffers);
        return analytics.SendGetOffersSuccess(NoOffers, 0);
    }
    analytics.SendGetOffersSuccess("", int(fetched.size()));
    for (const Offer& offer : fetched) analytics.SendGetOfferSuccess(offer.Id);
    offers.clear();
    for (const Offer& offer : fetched) {
        const std::optional<std::string> problem = ProblemOf(offer);
        analytics.SendOfferValid(offer.Id, offer.Enabled, !problem, problem.value_or(""));
        // Test whether there is a problem, not whether its text is empty: a rejection by the game
        // is a problem with an empty text.
        if (problem) {
            logger.LogWarning("Offer " + offer.Id + " is not valid: " + *problem);
            OnOfferNotValid(offer, *problem);
        } else if (std::ranges::find(offers, offer) == offers.end()) {
            // An offer that equals one already in the list isn't added again, although its verdict
            // was still sent to analytics.
            offers.push_back(offer);
        }
    }
    OnOffersUpdated(offers);
}

std::optional<std::string> OffersModule::ProblemOf(const Offer& offer) const {
    if (offer.Products.empty()) return "Offer " + offer.Id + " list of products is empty";
    const auto isInStock = [this](const Product& product) { return stocks.IsInStock(StockOf(product)); };
    // One product that is sold out rules out the whole offer. The check also stores the numbers of
    // products that have no entry yet.
    if (!std::ranges::all_of(offer.Products, isInStock)) {
        return "OffersManager: ValidateOffers: Offer supply not available";
    }
    const auto& game = tool.PopupGameHandler();
    // There is no popup here, so the game gets a null pointer and has to judge by the offer alone.
    // The returned text is empty but set, which still means a problem.
    if (game && !game->ValidatePopup(nullptr, offer)) return "";
    for (const Product& product : offer.Products) {
        if (auto problem = ProblemOf(product)) return problem;
    }
    return std::nullopt;
}

std::optional<std::string> OffersModule::ProblemOf(const Product& product) const {
    const std::string& sku = product.Price.SKU;
    // Also true for a SKU of nothing but spaces, tabs or line breaks.
    if (sku.find_first_not_of(" \t\r\n") == sku.npos) return "Product " + product.Id + " sku is null or empty";
    if (!tool.PopupGameHandler()) return "Missing Game Executor to convert SKU";
    // An empty price means that the product can't be shown with a price, so the offer is held
    // back.
    if (tool.GetLocalizedPriceFromSku(sku).empty()) return "Purchases didn't respond with price for SKU " + sku;
    return std::nullopt;
}

Engine::Task<ServiceReply<std::string>> OffersModule::ConfirmPurchase(const std::string& offerId,
                                                                      const std::string& productId,
                                                                      const std::string& transactionId) const {
    // This method isn't a coroutine: it logs at once and hands on the task of `api`.
    logger.LogInfo("Requesting to confirm the purchase of offer " + offerId + " and product " + productId +
                   " with transaction " + transactionId + " from the service API");
    return api.ConfirmPurchase(offerId, productId, transactionId);
}

}  // namespace Harrowen::Platform::Popups
