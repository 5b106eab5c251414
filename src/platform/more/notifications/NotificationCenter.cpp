/*
 * Ties together the device bridge, the cache of scheduled notifications, image downloads, push
 * tokens and analytics. A notification to be scheduled gets its channel and image, goes to the
 * bridge and is then cached under the returned id. The cache lets the next start find out which
 * notifications were shown while the game wasn't running. Events of the device come back through
 * subscriptions made in the constructor. After End, scheduling and cancelling fail, and the
 * authorization status is Denied.
 */
#include "platform/more/notifications/NotificationCenter.h"

#include <set>

#include "engine/base/Text.h"
#include "engine/base/TypeName.h"
#include "platform/more/notifications/DesktopNotificationManager.h"

namespace Harrowen::Platform::Notifications {
namespace {

std::filesystem::path DataFolder() {
    return Engine::World::Current().Options().data;
}

// Called while the arguments of the bridge are evaluated, because the notification class must be
// registered before the bridge's constructor sets the channels on the device.
const std::vector<NotificationChannel>& WithDesktop(const NotificationCenterOptions& options) {
    AddDesktopNotificationManager();
    return options.ChannelData;
}

// Builds the record from what the device returned, so the reports don't depend on the notification
// still being in the cache.
ScheduledNotification RecordOf(const NotificationData& notification) {
    ScheduledNotification record;
    record.fireDate = notification.FireDate;
    record.channelId = notification.ChannelId;
    record.campaignId = notification.CampaignId;
    record.customId = notification.CustomId;
    return record;
}

const std::string& NameOf(const Notification& notification) {
    return notification.CustomId.empty() ? notification.Title : notification.CustomId;
}

using Ids = Result<std::vector<std::string>>;

/// Ids of the notifications that were reported as opened in this run. The device goes on returning the last one, also
/// to the next platform object.
const Engine::WorldLocal<std::set<std::string>> reportedAsOpened;

}  // namespace

NotificationCenter::NotificationCenter(const Services& services, std::shared_ptr<IAnalytics> analyticsService,
                                       NotificationCenterOptions given)
    : services(services),
      logger(services.Logger.Extend("[Notifications]")),
      options(std::move(given)),
      analytics(std::move(analyticsService), options),
      cache(DataFolder() / "ScheduledNotifications.json"),
      images(logger, services.Networking, DataFolder() / "HarrowenPlatformSDK/Notifications/ImageCache"),
      push(services.Networking),
      bridge(WithDesktop(options), services.DeviceInfo, analytics) {
    subscriptions +=
        bridge.AuthorizationChanged().Subscribe([this](Notifications::AuthorizationStatus status, bool dontAskAgain) {
            TakeAuthorization(status, dontAskAgain);
        });
    subscriptions += bridge.NotificationReceived().Subscribe(
        [this](const NotificationData& notification) { TakeReceived(notification); });
    // ReportMissed reads the expired entries, so they may be cleared only afterwards. Clearing
    // also drops those that were never shown. Saving then keeps the next start from reporting the
    // same notifications again.
    ReportLastInteraction();
    ReportMissed();
    cache.ClearExpiredNotifications();
    cache.Save();
    logger.LogInfo("Initialized.");
    analytics.PermissionStatus(AuthorizationStatus());

    if (!options.UsePushNotifications) return;
    // Tokens that arrived before the player signed in are registered now. The list is emptied
    // before the loop because TakeToken may add to waitingTokens again.
    subscriptions += services.Account.OnAuthenticated().Subscribe([this] {
        for (const std::string& token : std::exchange(waitingTokens, {})) TakeToken(token);
    });
    subscriptions += bridge.TokenRetrieved().Subscribe([this](const std::string& token) { TakeToken(token); });
    // Requested after subscribing, so that the token can't arrive unheard. Without permission no
    // token is requested here.
    if (AuthorizationStatus() == Notifications::AuthorizationStatus::Authorized) bridge.RefreshToken();
}

void NotificationCenter::End() {
    hasEnded = true;
    subscriptions.End();
}

// Events of the device

void NotificationCenter::ReportLastInteraction() const {
    const auto opened = TryGetLastInteractedNotification();
    // The insertion fails if the id was already reported in this run, which prevents a second
    // event for the same tap.
    if (!opened || !reportedAsOpened->insert(opened->Id).second) return;
    // The moment of the tap isn't known, so the current time is sent as the opening time. The
    // planned time replaces a missing delivery date.
    analytics.NotificationOpened(opened->Id, RecordOf(*opened), opened->DeliveryDate.value_or(opened->FireDate),
                                 Engine::World::Current().Time().UtcNow(), true);
}

void NotificationCenter::ReportMissed() const {
    for (const std::string& id : cache.GetExpiredNotifications()) {
        // The status must be read before the delivery time, since popping deletes data on the
        // device; the desktop manager then no longer knows the id.
        const NotificationStatus status = bridge.CheckNotificationStatus(id);
        const auto delivered = bridge.PopNotificationDeliveryTime(id);
        const bool isDelivered = status == NotificationStatus::Delivered;
        // Either sign is enough to count as shown. With status Delivered and a time, only the
        // normal event is sent. With status Delivered but no time, the planned time is used and a
        // second, abnormal event follows, as it does for a time with another status. With neither,
        // nothing is sent.
        if (!isDelivered && !delivered) continue;
        const ScheduledNotification& notification = cache.ScheduledNotifications().at(id);
        analytics.NotificationDelivered(id, notification, delivered.value_or(notification.fireDate), true);
        if (isDelivered == delivered.has_value()) continue;
        analytics.NotificationDeliveredAbnormally(id, notification, status, delivered, true);
    }
}

AuthorizationStatus NotificationCenter::AuthorizationStatus() const {
    return hasEnded ? Notifications::AuthorizationStatus::Denied : bridge.AuthorizationStatus();
}

void NotificationCenter::RequestAuthorization() const {
    if (hasEnded) return;
    logger.LogInfo("Authorization requested.");
    bridge.RequestAuthorization();
}

void NotificationCenter::TakeAuthorization(Notifications::AuthorizationStatus status, bool dontAskAgain) {
    Engine::Preferences& store = Engine::World::Current().GetPreferences();
    // Stored before the analytics call, because PermissionStatus reads this preference.
    // Subscribers are told last, when the new answer is already saved.
    store.SetInt(DontAskAgainKey, dontAskAgain);
    store.Save();
    analytics.PermissionStatus(status);
    AuthorizationChanged.Raise(status);
}

void NotificationCenter::TakeReceived(const NotificationData& notification) {
    // Only notifications scheduled on the device are tracked in the cache and reported here.
    if (notification.Source != NotificationSource::Local) return;
    // Removed and saved first, so that the next start doesn't report it again as shown in the
    // background.
    cache.Remove(notification.Id);
    cache.Save();
    auto delivered = notification.DeliveryDate;
    // Asks the device only if the event brought no date. If the device has none either, the
    // planned time is used.
    if (!delivered) delivered = bridge.PopNotificationDeliveryTime(notification.Id);
    const Engine::DateTime date = delivered.value_or(notification.FireDate);
    const ScheduledNotification record = RecordOf(notification);
    analytics.NotificationDelivered(notification.Id, record, date, false);
    // A notification shown during the game counts as opened at once. Marking its id keeps
    // ReportLastInteraction from reporting it again in this run.
    reportedAsOpened->insert(notification.Id);
    analytics.NotificationOpened(notification.Id, record, date, Engine::World::Current().Time().UtcNow(), false);
}

void NotificationCenter::TakeToken(const std::string& token) {
    if (Engine::Trim(token).empty()) {
        return logger.LogWarning("Device token is empty, aborting token register");
    }
    logger.LogDebug("Device token retrieved");
    // Registration needs the player's account, so the token waits until OnAuthenticated passes it
    // to this method again.
    if (services.Account.Status() != AuthenticationStatus::Authenticated) return waitingTokens.push_back(token);
    const PlatformIdentification& who = services.Identification;
    const RegionInfo& region = services.DeviceInfo.Region();
    const RegisterTokenRequest request{who.Player().AccountId(),
                                       token,
                                       region.LanguageCode,
                                       region.CountryCode,
                                       region.TimeZoneOffset,
                                       who.GameBuildNumber(),
                                       services.TrackingTransparency.AdvertisementId()};
    Register(logger, push.RegisterDeviceToken(services.DeviceInfo.System().Platform, who.TenantId(), request));
}

// Logger and task are taken by value because the coroutine continues after TakeToken has returned.
// Nobody waits for the result, so a failure is only logged.
Engine::Task<> NotificationCenter::Register(PlatformLogger logger, Engine::Task<Result<>> sent) {
    const Result<> result = co_await sent;
    if (!result.IsSuccessful()) logger.LogError(result.Exception(), "Error registering device token");
}

// Scheduling

Ids NotificationCenter::Schedule(std::vector<Notification>& notifications) {
    if (hasEnded) return PlatformHasEnded<std::vector<std::string>>();
    logger.LogInfo("Scheduling " + std::to_string(notifications.size()) + " notification" +
                   (notifications.size() > 1 ? "s." : "."));
    if (AuthorizationStatus() != Notifications::AuthorizationStatus::Authorized) {
        return Ids::Error(std::make_exception_ptr(
            std::logic_error("Attempting to schedule local notifications without authorization, please call "
                             "RequestAuthorization first.")));
    }
    std::vector<std::string> ids;
    for (Notification& notification : notifications) {
        try {
            // Changes the caller's list, as ResolveImage does, so analytics reports the channel
            // that was really used. The first configured channel is the default.
            if (notification.ChannelId.empty() && !options.ChannelData.empty()) {
                notification.ChannelId = options.ChannelData.front().Id;
            }
            ResolveImage(notification);
            ids.push_back(bridge.ScheduleLocalNotification(notification));
            // Cached only after the bridge has returned an id, so a failed notification leaves no
            // entry.
            cache.Add(ids.back(), ScheduledNotification(notification));
            logger.LogDebug("Scheduled notification '" + NameOf(notification) + "'");
        } catch (const std::exception&) {
            // The batch is all or nothing: if the third notification fails, the first two are
            // cancelled again. The exception is kept first, so the caller gets the original cause
            // and not the result of Cancel.
            const auto failure = std::current_exception();
            logger.LogError(failure, "Error scheduling notification '" + NameOf(notification) + "'");
            Cancel(ids);
            return Ids::Error(failure);
        }
    }
    // One write for the whole batch. On failure, Cancel saves instead if it removed something.
    cache.Save();
    return Ids::Success(std::move(ids));
}

void NotificationCenter::ResolveImage(Notification& notification) const {
    // Copied because ImageURL is overwritten below, while the messages still need the original
    // address. Empty and local addresses stay as they are.
    const std::string url = notification.ImageURL;
    if (Engine::Trim(url).empty() || NotificationImageHandler::ExistsLocally(url)) return;
    const Result<std::string> cached = images.FetchCachedImage(url);
    // Assigned before the check, so with ShowWithoutImage the notification goes on with the failed
    // result's value instead of the remote address.
    notification.ImageURL = cached.Value();
    if (cached.IsSuccessful()) return;
    const std::string problem = "Image '" + url + "' does not exist locally, ";
    if (notification.NotificationImageFallbackStrategy == NotificationImageFallback::ShowWithoutImage) {
        return logger.LogWarning(problem + "but ShowWithoutImage fallback was used.");
    }
    logger.LogError(problem + "will not schedule notification.");
    // Schedule catches this and undoes the whole batch.
    throw std::runtime_error("Missing notification image (" + url + ")");
}

Result<std::string> NotificationCenter::ScheduleLocalNotification(const Notification& notification) {
    // Uses a list of one, so single and bulk scheduling share the same path. Analytics gets the
    // element from this list, because Schedule may have filled in its channel.
    std::vector<Notification> one{notification};
    const Ids scheduled = Schedule(one);
    if (!scheduled.IsSuccessful()) return Result<std::string>::Error(scheduled.Exception());
    const std::string& id = scheduled.Value().front();
    analytics.NotificationScheduled(id, ScheduledNotification(one.front()));
    return Result<std::string>::Success(id);
}

Ids NotificationCenter::ScheduleLocalNotifications(std::vector<Notification> notifications) {
    const Ids scheduled = Schedule(notifications);
    // Success means that every notification got an id, so both lists have the equal length that
    // this event needs.
    if (scheduled.IsSuccessful()) analytics.BulkNotificationsScheduled(scheduled.Value(), notifications);
    return scheduled;
}

// Cancelling

Result<> NotificationCenter::Cancel(const std::vector<std::string>& ids) {
    // Goes on after a failure and collects all messages. For the ids "4" and "9" with only "4" in
    // the cache, "4" is removed, "9" adds an error, the cache is saved because 1 < 2, and the
    // result is an error. An empty list succeeds without saving.
    if (hasEnded) return PlatformHasEnded();
    std::string failures;
    size_t failed = 0;
    for (const std::string& id : ids) {
        Result<> cancelled = bridge.CancelScheduledNotification(id);
        // An id that isn't cached is an error even if the device accepted the call. An id that
        // occurs twice in the list therefore fails the second time.
        if (cancelled.IsSuccessful() && !cache.ScheduledNotifications().contains(id)) {
            cancelled = Result<>::Error(std::make_exception_ptr(
                std::logic_error("Cannot cancel a notification that was not scheduled first!")));
        }
        if (cancelled.IsSuccessful()) {
            cache.Remove(id);
            continue;
        }
        ++failed;
        try {
            // An exception pointer gives access to its text only by being thrown again.
            std::rethrow_exception(cancelled.Exception());
        } catch (const std::exception& error) {
            failures += Engine::ExceptionText(error) + "\n";
        }
    }
    if (failed < ids.size()) cache.Save();
    if (failed == 0) return Result<>::Success();
    return Result<>::Error(std::make_exception_ptr(std::runtime_error(failures)));
}

Result<> NotificationCenter::CancelScheduledNotification(const std::string& id) {
    const Result<> cancelled = Cancel({id});
    if (cancelled.IsSuccessful()) analytics.NotificationCanceled(id);
    return cancelled;
}

Result<> NotificationCenter::CancelScheduledNotifications(const std::vector<std::string>& ids) {
    const Result<> cancelled = Cancel(ids);
    // Sent only if all ids were cancelled; after a partial failure the caller gets the error and
    // no event is sent.
    if (cancelled.IsSuccessful()) analytics.BulkNotificationsCanceled(ids);
    return cancelled;
}

void NotificationCenter::CancelAllScheduledNotifications() {
    if (hasEnded) return;
    bridge.CancelAllScheduledNotifications();
    // Collected before the cache is cleared, since the event needs the ids. Clear also deletes the
    // file, so no Save is necessary.
    std::vector<std::string> ids;
    for (const auto& [id, notification] : cache.ScheduledNotifications()) ids.push_back(id);
    if (!ids.empty()) analytics.BulkNotificationsCanceled(ids);
    cache.Clear();
}

// Images

std::vector<NotificationImageHandler::Image> NotificationCenter::PreloadRemoteImageURLs(
    const std::vector<std::string>& urls) {
    // Gets one task for each address in the same order, so callers can match results by index,
    // also for refused ones.
    std::vector<NotificationImageHandler::Image> downloads;
    for (const std::string& url : urls) {
        const bool isEmpty = Engine::Trim(url).empty();
        if (!isEmpty && !hasEnded) {
            downloads.push_back(images.DownloadAndCacheImage(url));
            continue;
        }
        // A refusal is returned as a completed task, so callers handle it like a failed download.
        // If the center has ended, that error takes precedence over the one for an empty address.
        const Engine::TaskSource<Result<std::string>> refused;
        refused.Complete(hasEnded
                             ? PlatformHasEnded<std::string>()
                             : Result<std::string>::Error(std::make_exception_ptr(std::invalid_argument("Empty URL"))));
        downloads.push_back(refused.GetTask());
    }
    return downloads;
}

}  // namespace Harrowen::Platform::Notifications
