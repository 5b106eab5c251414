#pragma once

#include "platform/services/popups/OfferAnalytics.h"
#include "platform/services/popups/PopupTool.h"

namespace Harrowen::Platform::Popups {

/// Events about offers that the game shows outside of popups.
struct OffersEvents {
    /// The argument contains all offers that can be sold now.
    Engine::Event<const std::vector<Offer>&> OnOffersUpdated;
    /// Raised after each GetOffers(), even if it failed or there are no offers.
    Engine::Event<> OnOffersReadyToRender;
    /// The second argument is the reason. It is empty if the game has rejected the offer.
    Engine::Event<const Offer&, const std::string&> OnOfferNotValid;
};

/// Provides offers for the game's own screens. Contains only those that are in stock, have a price and are accepted by
/// the game. Main thread only.
class OffersModule final : public OffersEvents, public Engine::Object {
public:
    /// All references must outlive the module.
    struct Services {
        const PlatformNetworking& Networking;
        PlatformLogger Logger;
        PopupOffersAnalyticsHandler Analytics;
        const PopupTool& Tool;
    };
    OffersModule(const Services& services, std::string language);

    /// Returns the offers of the last successful GetOffers().
    const std::vector<Offer>& Offers() const { return offers; }
    Engine::Task<ServiceReply<std::vector<Offer>>> GetOffers();
    /// Reports a purchase to the service. `transactionId` comes from the device's store. Returns a new id by which the
    /// game can refer to the confirmation.
    Engine::Task<ServiceReply<std::string>> ConfirmPurchase(const std::string& offerId, const std::string& productId,
                                                            const std::string& transactionId) const;

private:
    void ProcessOffers(const std::vector<Offer>& fetched);
    /// Returns why the offer can't be sold. Unset if it can.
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
