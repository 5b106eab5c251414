#pragma once

#include "platform/services/popups/Offer.h"
#include "platform/services/popups/PopupAPI.h"

namespace Harrowen::Platform::Popups {

/// Gets the game's offers from the service that has them, and tells it what was bought. Main thread only; answers still
/// come when it has ended.
class OffersAPI {
public:
    /// The token is a secret.
    OffersAPI(const PlatformNetworking& networking, PlatformLogger logger, LiveOpsPlayer player, std::string token);

    /// For ten minutes the last ones, if there were any.
    Engine::Task<ServiceReply<std::vector<Offer>>> GetOffers(const std::string& language) const;
    /// As the service has them now; the last ones stay.
    Engine::Task<ServiceReply<std::vector<Offer>>> FetchOffers(const std::string& language) const;
    /// The last ones, until there are new ones.
    const std::vector<Offer>& GetCachedOffers() const { return cache->offers; }
    /// Null when it isn't among them.
    const Offer* FindCachedOffer(const std::string& offerId) const;

    /// The transaction is that of the device's store. Gives an id to trace the confirmation by.
    Engine::Task<ServiceReply<std::string>> ConfirmPurchase(const std::string& offerId, const std::string& productId,
                                                            const std::string& transactionId) const;

private:
    struct Cache {
        std::vector<Offer> offers;
        Engine::DateTime expiry;
    };
    struct OffersReply;
    Engine::Task<PlatformNetworkResponse<OffersReply>> Request(const std::string& language) const;
    /// Without a cache they are only passed on.
    static Engine::Task<ServiceReply<std::vector<Offer>>> Receive(
        PlatformLogger logger, std::shared_ptr<Cache> cache, Engine::Task<PlatformNetworkResponse<OffersReply>> sent);

    const PlatformNetworking networking;
    const PlatformLogger logger;
    const LiveOpsPlayer player;
    const std::string token;
    const std::shared_ptr<Cache> cache = std::make_shared<Cache>();
};

}  // namespace Harrowen::Platform::Popups
