/*
 * Recognises the game's own links among opened URLs, resolves them through DeepLinkApi, and
 * reports the installation. A URL goes from OpenUrl through GetShortLinkIdFromUrl and
 * ProcessDeepLink to Resolve, which remembers the link and then raises OnDeepLink. The install
 * report starts when the tracking status is resolved, and goes through SendInstallEvent to
 * FinishInstallEvent. Two marks prevent duplicates: a stored preference for an event that was
 * accepted, and a flag of the world for one that is still under way.
 */
#include "platform/services/deeplink/DeepLinkService.h"

#include <algorithm>
#include <cstring>

#include "engine/base/Preferences.h"
#include "engine/device/MachineInfo.h"
#include "engine/net/WebAddress.h"
#include "engine/world/World.h"

namespace Harrowen::Platform {
namespace {

// Set to 1 after a successful report. A missing value is read as -1 and means that nothing was
// sent, so with another key, installations that have already reported would report again.
constexpr const char* InstallEventSentKey = "Platform_DeepLinkService_InstallEventSent";

/// Shared by all platform objects of a world, because the platform may be rebuilt before the service answers.
struct InstallReport {
    // Set by SendInstallEvent and cleared by FinishInstallEvent. A path that sets it without
    // reaching FinishInstallEvent would block all later events that aren't forced.
    bool isUnderWay = false;
};
const Engine::WorldLocal<InstallReport> installReport;

std::exception_ptr LinkFailure(const std::string& message) {
    return std::make_exception_ptr(std::runtime_error(message));
}
// Lets a method that isn't a coroutine return a result it already knows, such as a refused
// argument, as a task.
template <class T>
Engine::Task<Result<T>> AnswerOf(Result<T> result) {
    co_return result;
}

}  // namespace

DeepLinkService::DeepLinkService(const Services& needs, DeepLinkConfig links)
    : services(needs), api(needs.Networking), logger(needs.Logger.Extend("[DeepLink]")), config(std::move(links)) {
    for (const std::string& domain : config.domains) {
        // GetShortLinkIdFromUrl compares the domains with what HostOfUrl returns, so a domain that
        // HostOfUrl changes could never match. It only causes a warning and stays in the list.
        if (Engine::HostOfUrl("https://" + domain) == domain) continue;
        Engine::Log(Engine::LogLevel::Warning, "[DeepLink] No link can have the domain \"" + domain +
                                                   "\". Write only its name, in small letters: links.example.com");
    }
    Engine::World& world = Engine::World::Current();
    subscriptions += world.OnOpenedByLink.Subscribe([this](const std::string& url) { OpenUrl(url); });
    if (!services.Networking.Hosts().DeepLinkHost.empty()) {
        subscriptions += services.TrackingTransparency.OnStatusResolved([this](TrackingTransparencyStatus) {
            // Consent is checked when the status arrives, not when the service is built, so a
            // refusal given in between still counts. Only Denied prevents the report; a player who
            // hasn't decided yet doesn't.
            if (services.Consent.ConsentStatus() != DataCollectionConsentStatus::Denied) SendFirstInstallEvent();
        });
    }
    // Must come after `config` is set, because OpenUrl checks the domain against it. The URL stays
    // in the world until Resolve succeeds, so after a failure the next platform object tries it
    // again.
    if (!world.launchUrl.empty()) OpenUrl(world.launchUrl);
}

// The subscribed callbacks capture `this`, so they must not outlive the service.
void DeepLinkService::End() {
    EndLife();
    subscriptions.End();
}

std::string DeepLinkService::GetShortLinkIdFromUrl(const DeepLinkConfig& config, const std::string& url) {
    const size_t scheme = url.find("://");
    if (scheme == url.npos) return {};
    // Browsers open the service's own URLs, and the service redirects them to the game by changing the scheme.
    const std::string address = "https" + url.substr(scheme);
    const std::string host = Engine::HostOfUrl(address);
    if (host.empty() || std::find(config.domains.begin(), config.domains.end(), host) == config.domains.end())
        return {};
    std::string path = address.substr(0, address.find_first_of("?#")).substr(std::strlen("https://"));
    if (path.ends_with('/')) path.pop_back();
    const size_t last = path.rfind('/');
    return last == path.npos ? "" : path.substr(last + 1);
}

void DeepLinkService::OpenUrl(const std::string& url) {
    const std::string shortId = GetShortLinkIdFromUrl(config, url);
    if (!shortId.empty()) ProcessDeepLink(shortId);
}

void DeepLinkService::ProcessDeepLink(const std::string& shortId) {
    if (Alive()) Resolve(shortId);
}

// Takes the id by value, because it is needed again after the wait. A failed request changes
// nothing and raises no event.
Engine::Task<> DeepLinkService::Resolve(std::string shortId) {
    const Result<DeepLink> found = co_await api.GetDeepLink(shortId);
    if (!found.IsSuccessful()) co_return;
    // Stored before the event is raised, so that its listeners already find the link with
    // SessionLink. A later link for the same action replaces it.
    sessionLinks[found.Value().ActionId] = found.Value();
    // Otherwise the next platform object would open the link again.
    std::string& launchUrl = Engine::World::Current().launchUrl;
    // Compares ids, because the link may not be the one that started the program, and the launch
    // URL of another link must be kept.
    if (GetShortLinkIdFromUrl(config, launchUrl) == shortId) launchUrl.clear();
    OnDeepLink.Raise(found.Value());
}

// Arguments are checked before anything is sent, and a bad one gives a failed result, not an
// exception. A domain that is given but empty is refused; it isn't replaced by the default. A
// negative lifetime such as -5 is sent as 0.
Engine::Task<Result<DeepLink>> DeepLinkService::GenerateLink(const std::string& actionId, const Engine::Json& payload,
                                                             std::optional<std::string> givenDomain,
                                                             int secondsToExpire) const {
    if (!Alive()) return AnswerOf(PlatformHasEnded<DeepLink>());
    const std::string domain = givenDomain.value_or(config.DefaultDomain());
    if (domain.empty()) return AnswerOf(Result<DeepLink>::Error(LinkFailure("Domain can't be null")));
    if (actionId.empty()) return AnswerOf(Result<DeepLink>::Error(LinkFailure("ActionId can't be null")));
    const PlatformIdentification& who = services.Identification;
    return WithReason("Failed to create the deep link: ",
                      api.CreateDeepLink({domain, who.ProjectId(), std::string(ToLowercaseString(who.Environment())),
                                          who.Player().AccountId(), actionId, Engine::JsonText(payload),
                                          std::max(secondsToExpire, 0)}));
}

InstalledDevice DeepLinkService::DescribeDevice(const PlatformDeviceInfo& deviceInfo,
                                                const TrackingTransparencyService& tracking) {
    const std::string& advertisementId = tracking.AdvertisementId();
    const auto& android = deviceInfo.System().Android;
    InstalledDevice device;
    // Everything but Android is reported as "ios", including desktop computers.
    device.Platform = deviceInfo.System().Platform == PlatformType::Android ? "android" : "ios";
    // The platform has one advertisement id, which fills both fields whatever the system is.
    device.Gaid = device.Idfa = advertisementId;
    if (android) {
        device.Aid = android->AndroidId;
    } else if (const std::string& machine = Engine::MachineInfo::Get().uniqueId; !machine.empty()) {
        device.Idfv = machine;  // otherwise nothing would identify a desktop computer
    }
    return device;
}

// Success also covers an event that was skipped because it was sent earlier or is under way.
// OnInstallEventSent is raised only after a request has really succeeded.
Engine::Task<Result<>> DeepLinkService::SendInstallEvent(bool forceSend) {
    if (!Alive()) return AnswerOf(PlatformHasEnded());
    if (!forceSend && Engine::World::Current().GetPreferences().GetInt(InstallEventSentKey, -1) == 1) {
        logger.LogDebug("Install event has been sent already");
        logger.LogDebug("Logger event should not be sent in this session");
        return AnswerOf(Result<>::Success());
    }
    // The exchange stands first so that a forced event sets the flag, too, and holds back unforced
    // ones until it has finished.
    if (std::exchange(installReport->isUnderWay, true) && !forceSend) {
        logger.LogDebug("Install event is being sent already");
        return AnswerOf(Result<>::Success());
    }
    const PlatformIdentification& who = services.Identification;
    const InstallInfo& current = who.CurrentInstall();
    logger.LogDebug("Updating device data information");
    logger.LogInfo("Sending install event");
    return FinishInstallEvent(
        this, WithReason("Failed to send install event: ",
                         api.CreateInstallEvent({who.TenantId(),
                                                 who.Player().AccountId(),
                                                 ThisDevice(),
                                                 {who.DeviceId(), who.BundleId(), current.gameVersion,
                                                  current.gameBuildNumber, current.gameInstallTimestamp * 1000}})));
}

// `service` may become empty during the wait, so it is tested before each use. The flag and the
// preference don't depend on it.
Engine::Task<Result<>> DeepLinkService::FinishInstallEvent(Engine::Ref<DeepLinkService> service,
                                                           Engine::Task<Result<InstallEvent>> sent) {
    const Result<InstallEvent> install = co_await sent;
    // Cleared before the result is checked, so that the event can be sent again after a failure.
    installReport->isUnderWay = false;
    if (!install.IsSuccessful()) co_return Result<>::Error(install.Exception());
    if (service) {
        service->logger.LogDebug("Install event sent successfully. Response=" +
                                 Engine::IndentedJsonText(Engine::ToJson(install.Value())));
    }
    Engine::Preferences& store = Engine::World::Current().GetPreferences();
    store.SetInt(InstallEventSentKey, 1);
    store.Save();
    // Raised after the preference is saved, so a listener that calls SendInstallEvent doesn't send
    // a second event.
    if (service) service->OnInstallEventSent.Raise();
    co_return Result<>::Success();
}

Engine::Task<> DeepLinkService::SendFirstInstallEvent() {
    const auto sent = SendInstallEvent();
    const Result<> result = co_await sent;
    if (result.IsSuccessful()) {
        logger.LogDebug("Install event sent successfully");
    } else {
        logger.LogError(ReasonOf(result.Exception()));
    }
}

// Leaves the stored mark as it is, so afterwards only a forced SendInstallEvent reports the
// installation again.
Engine::Task<Result<>> DeepLinkService::DeleteInstalls() const {
    if (!Alive()) co_return PlatformHasEnded();
    logger.LogDebug("Deleting install events for current device");
    const InstalledDevice device = ThisDevice();
    logger.LogInfo("Deleting install events");
    const auto deleted = WithReason("Failed to list installs from deep link: ", api.DeleteInstalls(device));
    const Result<> result = co_await deleted;
    if (result.IsSuccessful()) logger.LogDebug("Install events deleted successfully");
    co_return result;
}

}  // namespace Harrowen::Platform
