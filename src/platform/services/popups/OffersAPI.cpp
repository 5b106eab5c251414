/*
 * Requests the game's offers, answers from a cached list while that is fresh, and confirms
 * purchases. GetOffers and FetchOffers share Request and Receive, and the cache pointer given to
 * Receive decides whether the answer is stored. The coroutines that wait for the service are free
 * or static functions that hold their own copies and share the cache, so they can finish after the
 * object is gone. Errors come back inside the reply, with a status code and a text.
 */
#include "platform/services/popups/OffersAPI.h"

#include <set>

#include "engine/base/Uuid.h"

namespace Harrowen::Platform::Popups {
namespace {

using OffersOrError = ServiceReply<std::vector<Offer>>;

Engine::DateTime Now() {
    return Engine::World::Current().Time().UtcNow();
}

// Gives a cached list the same type as a requested one. The list is a copy, so a later change of
// the cache doesn't affect it.
Engine::Task<OffersOrError> Known(std::vector<Offer> offers) {
    co_return OffersOrError{std::move(offers), {}};
}

bool HasRepeatedId(const std::vector<Offer>& offers) {
    std::set<std::string> ids;
    for (const Offer& offer : offers) ids.insert(offer.Id);
    return ids.size() < offers.size();
}

Engine::Task<ServiceReply<std::string>> Confirmed(Engine::Task<PlatformResponse> sent) {
    const PlatformResponse response = co_await sent;
    if (response.Error) co_return ServiceReply<std::string>{{}, {response.StatusCode, *response.Error}};
    // The id is made here; nothing of the service's answer is used except that it has no error.
    co_return ServiceReply<std::string>{Engine::NewUuid(), {}};
}

Engine::Task<ServiceReply<std::string>> NothingToConfirm() {
    co_return ServiceReply<std::string>{{}, {400, "transaction ID cannot be a null or empty value."}};
}

}  // namespace

struct OffersAPI::OffersReply {
    std::string TraceId;
    std::vector<Offer> Offers;
    void Describe(Engine::Fields& fields) { fields("TraceId", TraceId)("Offers", Offers); }
};

OffersAPI::OffersAPI(const PlatformNetworking& networking, PlatformLogger logger, LiveOpsPlayer player,
                     std::string token)
    : networking(networking), logger(std::move(logger)), player(std::move(player)), token(std::move(token)) {}

Engine::Task<OffersOrError> OffersAPI::GetOffers(const std::string& language) const {
    // An empty list is never served from the cache: while the game has no offers, each call sends
    // a request.
    if (!cache->offers.empty() && Now() < cache->expiry) return Known(cache->offers);
    return Receive(logger, cache, Request(language));
}

Engine::Task<OffersOrError> OffersAPI::FetchOffers(const std::string& language) const {
    return Receive(logger, nullptr, Request(language));
}

Engine::Task<PlatformNetworkResponse<OffersAPI::OffersReply>> OffersAPI::Request(const std::string& language) const {
    PlatformRequest request;
    request.Url = ServiceUrl(networking.Hosts().OffersManagerHost,
                             {"api", "v1", "games", std::to_string(player.GameId), "offers"});
    request.QueryParameters = player.Query(language);
    request.Headers = {{"Authorization", token}};
    return networking.SendRequest<OffersReply>(std::move(request));
}

Engine::Task<OffersOrError> OffersAPI::Receive(PlatformLogger logger, std::shared_ptr<Cache> cache,
                                               Engine::Task<PlatformNetworkResponse<OffersReply>> sent) {
    const PlatformNetworkResponse<OffersReply> response = co_await sent;
    if (response.Error) co_return OffersOrError{{}, {response.StatusCode, *response.Error}};
    std::string problem = response.DeserializationError;
    // Only lists meant for the cache are checked, so that FindCachedOffer has a single match for
    // an id. Ids a, b, a make a set of two from three offers, and the whole answer is refused.
    if (cache && response.Data && HasRepeatedId(response.Data->Offers)) problem = "two offers have the same id";
    if (!problem.empty()) {
        logger.LogError("Request Get offers Id failed to deserialize response payload data: " + problem);
        const char* text = cache ? " => response text data: " : " => response data: ";
        co_return OffersOrError{{}, {500, problem + text + response.RawData}};
    }
    logger.LogInfo("Request Get offers Id:" + response.Data->TraceId);
    // The time counts from the arrival of the answer: one that comes at 12:00 is used until just
    // before 12:10. Replies with errors don't get here, so the earlier offers stay.
    if (cache) *cache = {response.Data->Offers, Now() + Engine::TimeSpan::FromMinutes(10)};
    co_return OffersOrError{response.Data->Offers, {}};
}

// The pointer leads into the cached list, so don't keep it across a GetOffers() that may replace
// the list.
const Offer* OffersAPI::FindCachedOffer(const std::string& offerId) const {
    const auto found = std::ranges::find(cache->offers, offerId, &Offer::Id);
    return found == cache->offers.end() ? nullptr : &*found;
}

Engine::Task<ServiceReply<std::string>> OffersAPI::ConfirmPurchase(const std::string& offerId,
                                                                   const std::string& productId,
                                                                   const std::string& transactionId) const {
    if (transactionId.empty()) return NothingToConfirm();
    const Engine::Json body{{"gameId", std::to_string(player.GameId)}, {"storeTransactionId", transactionId}};
    return Confirmed(networking.Send(
        {ServiceUrl(networking.Hosts().OffersManagerHost, {"api", "v1", "players", player.PlayerId, "offers", offerId,
                                                           "products", productId, "confirm_purchase"}),
         "POST",
         {},
         Engine::JsonText(body),
         {{"Authorization", token}}}));
}

}  // namespace Harrowen::Platform::Popups
