/*
 * Turns opened addresses into deep links by asking the service, and has the service make new ones.
 * OpenUrl extracts the short id and sends the request; Receive turns the response into a Result,
 * and Resolve stores the link and raises OnDeepLink. GenerateLink shares Receive but gives the
 * Result to its caller. Failures travel as values in the Result, not as thrown exceptions.
 */
#include "platform/Runtime/Services/DeepLink/DeepLinkService.h"

#include <algorithm>

#include "engine/base/Text.h"
#include "engine/world/World.h"

namespace Harrowen::Platform {
namespace {

Result<DeepLink> LinkFailure(const std::string& message) {
    return Result<DeepLink>::Error(std::make_exception_ptr(std::runtime_error(message)));
}
// Gives a refusal the same task type as a sent request. The message is taken by value because the
// coroutine may outlive the caller's string.
Engine::Task<Result<DeepLink>> RefuseLink(std::string message) {
    co_return LinkFailure(message);
}

}  // namespace

DeepLinkService::DeepLinkService(const PlatformNetworking& networking, const PlatformLogger& parent,
                                 const PlatformIdentification& identification, DeepLinkConfig links)
    : networking(networking),
      logger(parent.Extend("[DeepLink]")),
      identification(identification),
      config(std::move(links)) {
    Engine::World& world = Engine::World::Current();
    opened = world.OnOpenedByLink.Subscribe([this](const std::string& url) { OpenUrl(url); });
    // The link that started the program is read here separately and then takes the same way as
    // later ones.
    if (!world.launchUrl.empty()) OpenUrl(world.launchUrl);
}

std::string DeepLinkService::GetShortLinkIdFromUrl(const DeepLinkConfig& config, const std::string& url) {
    const std::string host = HostOfUrl(url);
    // The host must equal a listed domain exactly; a subdomain of one does not count.
    if (host.empty() || std::find(config.domains.begin(), config.domains.end(), host) == config.domains.end()) return {};
    const size_t path = url.find('/', url.find("://") + 3);
    if (path == url.npos) return {};
    // Cuts off query and fragment: "/l/abc?x=1" becomes "/l/abc", whose last segment "abc" is the
    // id. Without either, the length is huge and substr stops at the end of the text.
    const std::string onlyPath = url.substr(path, url.find_first_of("?#", path) - path);
    const std::vector<std::string> segments = Engine::Split(onlyPath, "/", false);
    return segments.empty() ? "" : segments.back();
}

void DeepLinkService::OpenUrl(const std::string& url) {
    const std::string shortId = GetShortLinkIdFromUrl(config, url);
    if (shortId.empty()) return;
    Resolve(this, sessionLinks,
            Receive(networking.SendRequest<Reply>({ServiceUrl(networking.Hosts().DeepLinkHost, {"deeplink", shortId})})));
}

// The weak pointer tells whether the service still exists, so the service pointer must not be
// touched before the lock succeeds. For two links of the same action, the answer that arrives last
// is kept.
Engine::Task<> DeepLinkService::Resolve(DeepLinkService* service, std::weak_ptr<Links> links,
                                        Engine::Task<Result<DeepLink>> asked) {
    const Result<DeepLink> found = co_await asked;
    const auto alive = links.lock();
    if (!alive) co_return;
    if (!found.IsSuccessful()) {
        service->logger.LogDebug("A link could not be resolved");
        co_return;
    }
    (*alive)[found.Value().ActionId] = found.Value();
    // Raised after storing, so that a listener already finds the link through SessionLink.
    service->OnDeepLink.Raise(found.Value());
}

Engine::Task<Result<DeepLink>> DeepLinkService::GenerateLink(const std::string& actionId, const Engine::Json& payload,
                                                             std::string domain, int secondsToExpire) const {
    // The given domain comes first, then the first configured one. If both are empty, the call is
    // refused without a request.
    if (domain.empty()) domain = config.DefaultDomain();
    if (domain.empty()) return RefuseLink("Domain can't be null");
    if (actionId.empty()) return RefuseLink("ActionId can't be null");
    // The payload goes out as JSON text inside a string, the form in which DeepLink::Payload
    // parses it. A negative lifetime such as -5 becomes 0, which leaves the choice to the service.
    const Engine::Json body{{"domain", domain},
                            {"platform_project_id", identification.ProjectId()},
                            {"platform_environment", ToLowercaseString(identification.Environment())},
                            {"player_account_id", identification.Player().AccountId()},
                            {"action_id", actionId},
                            {"payload", Engine::JsonText(payload)},
                            {"seconds_to_expire", std::max(secondsToExpire, 0)}};
    return Receive(networking.SendRequest<Reply>(
        {ServiceUrl(networking.Hosts().DeepLinkHost, {"deeplink"}), "POST", {}, Engine::JsonText(body), {}}));
}

Engine::Task<Result<DeepLink>> DeepLinkService::Receive(Engine::Task<PlatformNetworkResponse<Reply>> sent) {
    const PlatformNetworkResponse<Reply> response = co_await sent;
    // A response without an error still fails when it holds no link.
    if (!response.Error && response.Data && response.Data->link) {
        co_return Result<DeepLink>::Success(*response.Data->link);
    }
    // The network error goes first, the parsing error fills in when there is none. For example:
    // "Status Code: 404, Error: Not found".
    co_return LinkFailure("Status Code: " + std::to_string(response.StatusCode) +
                          ", Error: " + response.Error.value_or(response.DeserializationError));
}

}  // namespace Harrowen::Platform
