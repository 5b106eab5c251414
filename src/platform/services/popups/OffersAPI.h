#pragma once

#include "platform/services/popups/Offer.h"
#include "platform/services/popups/PopupAPI.h"

namespace Harrowen::Platform::Popups {

/// Fetches the game's offers from the live-ops service, and reports purchases to it. Main thread only. Running requests
/// still get their answer after this object was destroyed.
class OffersAPI {
public:
    /// `token` is a secret: never log or show it.
    OffersAPI(const PlatformNetworking& networking, PlatformLogger logger, LiveOpsPlayer player, std::string token);

    /// Returns the player's offers. Answers are cached for ten minutes; FetchOffers bypasses the cache.
    Engine::Task<ServiceReply<std::vector<Offer>>> GetOffers(const std::string& language) const;
    /// Always sends a request to the service, and doesn't change the cache.
    Engine::Task<ServiceReply<std::vector<Offer>>> FetchOffers(const std::string& language) const;
    /// Returns the offers of the last successful GetOffers(), even if they are older than ten minutes.
    const std::vector<Offer>& GetCachedOffers() const { return cache->offers; }
    /// Null if the cache doesn't contain the offer.
    const Offer* FindCachedOffer(const std::string& offerId) const;

    /// Reports a purchase to the service. transactionId is that of the device's store. Returns a new id by which the
    /// game can refer to the confirmation.
    Engine::Task<ServiceReply<std::string>> ConfirmPurchase(const std::string& offerId, const std::string& productId,
                                                            const std::string& transactionId) const;

private:
    struct Cache {
        std::vector<Offer> offers;
        Engine::DateTime expiry;
    };
    struct OffersReply;
    Engine::Task<PlatformNetworkResponse<OffersReply>> Request(const std::string& language) const;
    /// Reads the service's answer, and stores the offers in `cache`, which may be null.
    static Engine::Task<ServiceReply<std::vector<Offer>>> Receive(
        PlatformLogger logger, std::shared_ptr<Cache> cache, Engine::Task<PlatformNetworkResponse<OffersReply>> sent);

    const PlatformNetworking networking;
    const PlatformLogger logger;
    const LiveOpsPlayer player;
    const std::string token;
    const std::shared_ptr<Cache> cache = std::make_shared<Cache>();
};

}  // namespace Harrowen::Platform::Popups
