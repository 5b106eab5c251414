/*
 * Builds the HTTP requests for deep links, installs and cross-promotion, and turns the answers
 * into results. A public method makes a request with To, Post or Installs, gives it to
 * networking.Send and passes the pending answer to Read, which extracts one member of the JSON
 * body, or to Check, which ignores the body. Both first ask FailureOf whether the response has
 * failed, so errors have the same form whichever method was called. Nothing is remembered between
 * calls, so they can come in any order.
 */
#include "platform/services/deeplink/DeepLinkApi.h"

#include <algorithm>

#include "engine/net/WebAddress.h"

namespace Harrowen::Platform {
namespace {

/// Appends an id to the URL without escaping it, because it comes from a URL, too. If the id would change the rest of
/// the path, clears the URL, so that the request fails.
PlatformRequest WithId(PlatformRequest request, const std::string& id) {
    // The cast matters where char is signed: without it, the bytes of non-ASCII letters would be
    // negative, count as less than a space and be refused. An id such as "ab/cd" is refused,
    // because it would add a path segment.
    const bool isPart = std::ranges::none_of(
        id, [](char c) { return uint8_t(c) <= ' ' || c == 127 || c == '/' || c == '?' || c == '#'; });
    // Unescaped only for the comparison; the URL gets the id as it came. URL parsers treat
    // "%2e%2e" like "..", which would remove the segment before it and address another resource.
    const std::string plain = Engine::UnescapeUrl(id);
    request.Url = isPart && plain != "." && plain != ".." ? request.Url + "/" + id : "";
    return request;
}

}  // namespace

// An exception_ptr can't be inspected directly, so the exception is thrown again and caught by its
// base class. The pointer must not be null. An exception that isn't derived from std::exception
// passes on to the caller.
std::string ReasonOf(const std::exception_ptr& failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const std::exception& error) {
        return error.what();
    }
}

PlatformRequest DeepLinkApi::To(std::initializer_list<std::string_view> path, const char* method) const {
    return {ServiceUrl(networking.Hosts().DeepLinkHost, path), method};
}

PlatformRequest DeepLinkApi::Installs(const InstalledDevice& device, const char* method) const {
    PlatformRequest request = To({"installs"}, method);
    request.QueryParameters.emplace_back("platform", device.Platform);
    // An id that isn't set is left out of the query. With Gaid "g1", Aid "a1" and no others, an
    // Android device gives platform=android, gaid=g1, aid=a1.
    for (const auto& [name, id] : {std::pair("gaid", device.Gaid), std::pair("aid", device.Aid),
                                   std::pair("idfa", device.Idfa), std::pair("idfv", device.Idfv)}) {
        if (id) request.QueryParameters.emplace_back(name, *id);
    }
    return request;
}

// `notReadable` turns a response without an Error into a failure when its body is unusable. Status
// 200 with the body {} and "no deep_link" gives "Status Code: 200, Error: no deep_link, Body: {}".
std::exception_ptr DeepLinkApi::FailureOf(const PlatformResponse& response, const std::string& notReadable) {
    if (!response.Error && notReadable.empty()) return nullptr;
    std::string why =
        "Status Code: " + std::to_string(response.StatusCode) + ", Error: " + response.Error.value_or(notReadable);
    if (!response.RawData.empty()) why += ", Body: " + response.RawData;
    return std::make_exception_ptr(std::runtime_error(why));
}

// The parameters are taken by value because the coroutine uses them after it was suspended, when a
// caller's temporary would be gone. `required` has no influence on a response that has an Error:
// that fails first.
template <class T>
DeepLinkApi::Answer<T> DeepLinkApi::Read(std::string member, Engine::Task<PlatformResponse> sent, Required required) {
    const PlatformResponse response = co_await sent;
    if (auto failure = FailureOf(response)) co_return Result<T>::Error(failure);
    std::string problem = "no " + member;
    try {
        const Engine::Json body = Engine::ParseJson(response.RawData);
        const auto found = body.find(member);
        // A member that is null counts as missing, so {"installs": null} gives an empty list where
        // only an object is required.
        if (found != body.end() && !found->is_null()) co_return Result<T>::Success(Engine::FromJson<T>(*found));
        if (body.is_object() && required == Required::Object) co_return Result<T>::Success({});
    } catch (const Engine::JsonError& error) {
        problem = error.what();
    }
    // Also reached after a JsonError, so with Nothing even an unreadable body gives an empty T.
    if (required == Required::Nothing) co_return Result<T>::Success({});
    co_return Result<T>::Error(FailureOf(response, problem));
}

DeepLinkApi::Answer<void> DeepLinkApi::Check(Engine::Task<PlatformResponse> sent) {
    const PlatformResponse response = co_await sent;
    const auto failure = FailureOf(response);
    co_return failure ? Result<>::Error(failure) : Result<>::Success();
}

DeepLinkApi::Answer<DeepLink> DeepLinkApi::GetDeepLink(const std::string& shortId) const {
    return Read<DeepLink>("deep_link", networking.Send(WithId(To({"deeplink"}), shortId)));
}
DeepLinkApi::Answer<DeepLink> DeepLinkApi::CreateDeepLink(const CreateDeepLinkRequest& request) const {
    return Read<DeepLink>("deep_link", networking.Send(Post({"deeplink"}, request)));
}

DeepLinkApi::Answer<InstallEvent> DeepLinkApi::CreateInstallEvent(const CreateInstallEventRequest& request) const {
    // A failure here would keep DeepLinkService from marking the event as sent, and it would be
    // sent again although the service had accepted it.
    return Read<InstallEvent>("install", networking.Send(Post({"install"}, request)), Required::Nothing);
}
DeepLinkApi::Answer<std::vector<InstallEvent>> DeepLinkApi::ListInstalls(const InstalledDevice& device) const {
    return Read<std::vector<InstallEvent>>("installs", networking.Send(Installs(device, "GET")), Required::Object);
}
DeepLinkApi::Answer<void> DeepLinkApi::DeleteInstalls(const InstalledDevice& device) const {
    // Uses the same query as ListInstalls, so both address the installs by the same ids.
    return Check(networking.Send(Installs(device, "DELETE")));
}

DeepLinkApi::Answer<CrossPromoClickLink> DeepLinkApi::CreateCrossPromoClickLink(
    const CreateCrossPromoClickLinkRequest& request) const {
    return Read<CrossPromoClickLink>("click_link", networking.Send(Post({"cross-promo", "click-link"}, request)));
}
DeepLinkApi::Answer<CrossPromoClickLink> DeepLinkApi::GetClickLinkById(const std::string& clickLinkId) const {
    // Use short timeouts, because the player is waiting for the game that the link has opened.
    constexpr PlatformNetworkingOptions impatient{
        .RequestTimeoutInSeconds = 5, .ExponentialBackoffMaxAttempts = 3, .MaxRetryIntervalInSeconds = 2};
    return Read<CrossPromoClickLink>(
        "click_link", networking.Send(WithId(To({"cross-promo", "click-link"}), clickLinkId), impatient));
}
DeepLinkApi::Answer<CrossPromoCampaign> DeepLinkApi::CreateCrossPromoCampaign(
    const CreateCrossPromoCampaignRequest& request) const {
    return Read<CrossPromoCampaign>("campaign", networking.Send(Post({"cross-promo", "campaign"}, request)));
}

}  // namespace Harrowen::Platform
