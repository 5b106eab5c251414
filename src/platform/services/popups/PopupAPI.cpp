/*
 * Requests popups and tag lists from the live-ops service and turns every outcome into a
 * ServiceReply, so failures reach the caller as values. Each request first checks the pause flag,
 * then builds its URL and parameters with RequestFor, and passes the sent task to Receive with a
 * function that extracts the value. Popups that arrive also go into a shared cache, which can be
 * read at any time without a request.
 */
#include "platform/services/popups/PopupAPI.h"

namespace Harrowen::Platform::Popups {
namespace {

struct PopupsReply {
    std::vector<Popup> popups;
    void Describe(Engine::Fields& fields) { fields("popups", popups); }
};

struct TagsReply {
    struct PopupList {
        std::vector<std::string> ids;
        void Describe(Engine::Fields& fields) { fields("ids", ids); }
    };
    Engine::OrderedMap<std::string, PopupList> tags;
    void Describe(Engine::Fields& fields) { fields("tags", tags); }
};

/// Converts the service's answer. `read` extracts the value from a successful one.
template <class Reply, class Read, class Value = std::invoke_result_t<Read, const Reply&>>
Engine::Task<ServiceReply<Value>> Receive(PlatformLogger logger, Engine::Task<PlatformNetworkResponse<Reply>> sent,
                                          Read read) {
    // The logger, the task and the reader are parameters by value, so the coroutine's own frame
    // keeps them alive during this wait. Taking them by reference could leave them dangling,
    // because the caller returns before the answer arrives.
    const PlatformNetworkResponse<Reply> response = co_await sent;
    if (response.StatusCode < 200 || response.StatusCode > 299) {
        const std::string problem = "response status code: " + std::to_string(response.StatusCode) + ". Should retry";
        logger.LogWarning(problem);
        co_return ServiceReply<Value>{{}, {response.StatusCode, problem}};
    }
    if (!response.Data) {
        logger.LogError("Request Get Popups by Ids failed to deserialize response payload data: " +
                        response.DeserializationError);
        const std::string& problem = response.DeserializationError;
        // The HTTP status was a success here, so 500 takes its place. The bare parser message goes
        // into Exception, while ErrorMessage also carries the raw answer.
        co_return ServiceReply<Value>{{}, {500, problem + " => response data: " + response.RawData, problem}};
    }
    co_return ServiceReply<Value>{read(*response.Data), {}};
}

template <class Value>
Engine::Task<ServiceReply<Value>> Paused() {
    // A coroutine, so that a refusal has the same type as a real request and callers await both
    // alike.
    co_return ServiceReply<Value>{{}, {403, "Popup API calls are paused"}};
}

}  // namespace

std::vector<std::pair<std::string, std::string>> LiveOpsPlayer::Query(const std::string& language) const {
    return {{"platform", "PLATFORM_ANDROID"}, {"language", language}, {"player_id", PlayerId}};
}

PlatformRequest PopupAPI::RequestFor(std::string_view what, const std::string& language) const {
    PlatformRequest request;
    // For game 42 and "popups", the path parts are api, v1, games, 42 and popups.
    request.Url =
        ServiceUrl(networking.Hosts().PopupsHost, {"api", "v1", "games", std::to_string(player.GameId), what});
    request.QueryParameters = player.Query(language);
    return request;
}

Engine::Task<ServiceReply<std::vector<Popup>>> PopupAPI::GetPopupsById(const std::vector<std::string>& popupIds,
                                                                       const std::string& language) const {
    // The flag is read when the method is called, so a later Pause() doesn't stop a request that
    // was already sent.
    if (isPaused) return Paused<std::vector<Popup>>();
    PlatformRequest request = RequestFor("popups", language);
    // The key is repeated for each id: "a" and "b" add ids=a and ids=b after the common
    // parameters.
    for (const std::string& id : popupIds) request.QueryParameters.emplace_back("ids", id);
    return Receive(logger, networking.SendRequest<PopupsReply>(std::move(request)),
                   [cache = cache](const PopupsReply& reply) {
                       // A newer popup replaces the one with the same identifier, and the others
                       // stay. Failed requests don't get here and leave the cache as it was.
                       for (const Popup& popup : reply.popups) (*cache)[popup.Identifier] = popup;
                       return reply.popups;
                   });
}

Engine::Task<ServiceReply<PopupAPI::Tags>> PopupAPI::GetPopupIdsWithTags(const std::string& language) const {
    if (isPaused) return Paused<Tags>();
    return Receive(logger, networking.SendRequest<TagsReply>(RequestFor("popups_tags", language)),
                   [](const TagsReply& reply) {
                       Tags tags;
                       for (const auto& [tag, popups] : reply.tags) tags[tag] = popups.ids;
                       return tags;
                   });
}

std::vector<Popup> PopupAPI::GetCachedPopups() const {
    std::vector<Popup> popups;
    for (const auto& [id, popup] : *cache) popups.push_back(popup);
    return popups;
}

}  // namespace Harrowen::Platform::Popups
