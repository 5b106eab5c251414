/*
 * Turns notification events into analytics events whose parameters are all text. Each public
 * method collects its parameters and hands them to Send with the option that enables the event;
 * only Send talks to IAnalytics. Events about one notification share the fields of ParametersOf,
 * while bulk events join the values of all notifications with commas. The options are evaluated
 * once, in the constructor.
 */
#include "platform/more/notifications/NotificationAnalytics.h"

#include "engine/base/EnumNames.h"
#include "engine/base/Text.h"
#include "engine/world/World.h"

namespace Harrowen::Platform::Notifications {
namespace {

std::string TruthText(bool value) {
    return value ? "True" : "False";
}
// The "Z" marks the time as UTC without converting it, so callers must pass UTC dates.
std::string DateText(Engine::DateTime date) {
    return date.ToString("s") + "Z";
}

AnalyticsParameters ParametersOf(const std::string& id, const ScheduledNotification& notification) {
    return {{"unique_id", id},
            {"channel", notification.channelId},
            {"campaign_id", notification.campaignId},
            {"custom_id", notification.customId}};
}

}  // namespace

// SendNotificationAnalytics is the main switch: if it is off, six false values replace the single
// options, and no event is sent whatever AnalyticsOptions says.
NotificationAnalytics::NotificationAnalytics(std::shared_ptr<IAnalytics> analytics,
                                             const NotificationCenterOptions& options)
    : analytics(std::move(analytics)),
      wanted(options.SendNotificationAnalytics
                 ? options.AnalyticsOptions
                 : NotificationCenterAnalyticsOptions{false, false, false, false, false, false}) {}

// The prefix is added here, so callers pass the bare name: "ChannelStatus" is sent as
// "notifications:ChannelStatus". Parameters have already been built when the option is checked.
void NotificationAnalytics::Send(bool isWanted, const char* eventId, const AnalyticsParameters& parameters) const {
    if (isWanted) analytics->SendEvent(std::string("notifications:") + eventId, parameters, false);
}

void NotificationAnalytics::PermissionStatus(AuthorizationStatus status) const {
    const bool isRefused = status != AuthorizationStatus::Authorized;
    // NotDetermined is reported as "unknown"; the other states use their enum name in lower case.
    const std::string name =
        status == AuthorizationStatus::NotDetermined ? "unknown" : Engine::ToLower(Engine::EnumName(status));
    // The preference can be left over from an earlier refusal, so it counts only while permission
    // is missing. A stored 1 with status Authorized is sent as "False". Whoever changes the
    // preference must do so before calling this method.
    const int dontAskAgain = Engine::World::Current().GetPreferences().GetInt(DontAskAgainKey);
    Send(wanted.PermissionStatus, "PermissionStatus",
         {{"status", name}, {"dont_ask_again", TruthText(isRefused && dontAskAgain != 0)}});
}

void NotificationAnalytics::ChannelStatus(const std::vector<NotificationChannel>& channels) const {
    AnalyticsParameters parameters;
    // The channel's id is the parameter's name, so of two channels with the same id only the last
    // is reported.
    for (const NotificationChannel& channel : channels) parameters[channel.Id] = TruthText(channel.Enabled());
    Send(wanted.ChannelsStatus, "ChannelStatus", parameters);
}

void NotificationAnalytics::NotificationCanceled(const std::string& id) const {
    Send(wanted.NotificationCanceled, "NotificationCanceled", {{"unique_id", id}});
}
void NotificationAnalytics::BulkNotificationsCanceled(const std::vector<std::string>& ids) const {
    // Shares its option with the event for a single cancellation. The ids "3" and "7" are sent as
    // "3,7".
    Send(wanted.NotificationCanceled, "BulkNotificationCanceled", {{"unique_ids", Engine::Join(ids, ",")}});
}

void NotificationAnalytics::NotificationScheduled(const std::string& id,
                                                  const ScheduledNotification& notification) const {
    AnalyticsParameters parameters = ParametersOf(id, notification);
    parameters["scheduled_date"] = DateText(notification.fireDate);
    Send(wanted.NotificationScheduled, "NotificationScheduled", parameters);
}

void NotificationAnalytics::BulkNotificationsScheduled(const std::vector<std::string>& ids,
                                                       const std::vector<Notification>& notifications) const {
    // Each notification adds one entry to every list, even if the value is empty, so entries at
    // the same index belong together. They match `ids` only if that list has the same order.
    std::vector<std::string> channels, campaigns, customIds, dates;
    for (const Notification& notification : notifications) {
        channels.push_back(notification.ChannelId);
        campaigns.push_back(notification.CampaignId);
        customIds.push_back(notification.CustomId);
        dates.push_back(DateText(notification.FireTime));
    }
    Send(wanted.NotificationScheduled, "BulkNotificationScheduled",
         {{"unique_ids", Engine::Join(ids, ",")},
          {"channel_ids", Engine::Join(channels, ",")},
          {"campaign_ids", Engine::Join(campaigns, ",")},
          {"custom_ids", Engine::Join(customIds, ",")},
          {"scheduled_dates", Engine::Join(dates, ",")}});
}

void NotificationAnalytics::NotificationDelivered(const std::string& id, const ScheduledNotification& notification,
                                                  Date deliveryDate, bool background) const {
    AnalyticsParameters parameters = ParametersOf(id, notification);
    parameters["background"] = TruthText(background);
    // The planned time and the time of showing are sent separately, so that delays can be seen.
    // They are equal if the caller had to use the planned time for both.
    parameters["scheduled_date"] = DateText(notification.fireDate);
    parameters["delivery_date"] = DateText(deliveryDate);
    Send(wanted.NotificationDelivered, "NotificationDelivered", parameters);
}

void NotificationAnalytics::NotificationOpened(const std::string& id, const ScheduledNotification& notification,
                                               Date deliveryDate, Date openedDate, bool background) const {
    AnalyticsParameters parameters = ParametersOf(id, notification);
    parameters["background"] = TruthText(background);
    parameters["scheduled_date"] = DateText(notification.fireDate);
    parameters["delivery_date"] = DateText(deliveryDate);
    parameters["opened_date"] = DateText(openedDate);
    Send(wanted.NotificationOpened, "NotificationOpened", parameters);
}

void NotificationAnalytics::NotificationDeliveredAbnormally(const std::string& id,
                                                            const ScheduledNotification& notification,
                                                            NotificationStatus status, std::optional<Date> deliveryDate,
                                                            bool background) const {
    // Sent under the same option as a normal delivery. The status and the date disagree here:
    // either Delivered without a date, or another status with one.
    AnalyticsParameters parameters = ParametersOf(id, notification);
    parameters["background"] = TruthText(background);
    parameters["status"] = std::string(Engine::EnumName(status));
    parameters["scheduled_date"] = DateText(notification.fireDate);
    // The text "null" keeps the parameter present when the device has no time of showing.
    parameters["delivery_date"] = deliveryDate ? DateText(*deliveryDate) : "null";
    Send(wanted.NotificationDelivered, "NotificationDeliveredAbnormally", parameters);
}

}  // namespace Harrowen::Platform::Notifications
