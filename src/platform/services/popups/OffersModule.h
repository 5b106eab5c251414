#pragma once

#include "platform/services/popups/OfferAnalytics.h"
#include "platform/services/popups/PopupTool.h"

namespace Harrowen::Platform::Popups {

/// What happens to offers apart from popups.
struct OffersEvents {
    /// Gets all that can be sold now.
    Engine::Event<const std::vector<Offer>&> OnOffersUpdated;
    /// They were asked for, whether or not there are any.
    Engine::Event<> OnOffersReadyToRender;
    /// Gets the reason, too; empty when the game has none.
    Engine::Event<const Offer&, const std::string&> OnOfferNotValid;
};

/// Offers for screens of the game's own: those that are in stock, have a price and suit the game. Main thread only.
class OffersModule final : public OffersEvents, public Engine::Object {
public:
    /// What it refers to outlives it.
    struct Services {
        const PlatformNetworking& Networking;
        PlatformLogger Logger;
        PopupOffersAnalyticsHandler Analytics;
        const PopupTool& Tool;
    };
    OffersModule(const Services& services, std::string language);

    /// Those of the last GetOffers.
    const std::vector<Offer>& Offers() const { return offers; }
    Engine::Task<ServiceReply<std::vector<Offer>>> GetOffers();
    /// The transaction is that of the device's store. Gives an id to trace the confirmation by.
    Engine::Task<ServiceReply<std::string>> ConfirmPurchase(const std::string& offerId, const std::string& productId,
                                                            const std::string& transactionId) const;

private:
    void ProcessOffers(const std::vector<Offer>& fetched);
    /// None: it can be sold.
    std::optional<std::string> ProblemOf(const Offer& offer) const;
    std::optional<std::string> ProblemOf(const Product& product) const;

    const PopupTool& tool;
    const PlatformLogger logger;
    const OfferAnalytics analytics;
    const OffersDataSynchronizer stocks;
    const OffersAPI api;
    const std::string language;
    std::vector<Offer> offers;
};

}  // namespace Harrowen::Platform::Popups
