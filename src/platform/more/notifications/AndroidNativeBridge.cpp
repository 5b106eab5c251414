/*
 * Connects the game's notifications with Android by calling Java classes by name through
 * Engine::Device. Most methods convert their arguments, make one call and translate its answer.
 * What the device reports later comes through the callbacks that Listen installs, which dispatch
 * the work through threading and raise the events in heard. The constructor installs the listeners
 * for notifications and device tokens first, then brings the device's channels in line with the
 * game's list. Notification ids are integers on the device and decimal text in the game.
 */
#include "platform/more/notifications/AndroidNativeBridge.h"

#include <charconv>
#include <cmath>

#include "engine/base/Text.h"
#include "engine/device/Device.h"

namespace Harrowen::Platform::Notifications {
namespace {

constexpr const char* PostNotifications = "android.permission.POST_NOTIFICATIONS";
constexpr const char* PermissionClass = "AndroidPermission";
/// Android versions with a lower API level let all apps show notifications without permission.
constexpr int FirstLevelWithPermission = 33;

Engine::Json CallManager(const char* method, const std::vector<Engine::Json>& arguments = {}) {
    return Engine::Device::Current().Call(NotificationManagerClass, method, arguments);
}

// Accepts only a whole int. "12" gives 12, while "", "12a", " 12" and "99999999999" give null. The
// comparison with the end is needed because from_chars stops at the first foreign character
// without an error.
std::optional<int> NumberOf(const std::string& id) {
    int number = 0;
    const char* end = id.data() + id.size();
    const auto [stop, error] = std::from_chars(id.data(), end, number);
    if (error != std::errc() || stop != end) return std::nullopt;
    return number;
}

// Packs the color as 0xAARRGGBB. Opaque orange with red 1, green 0.5 and blue 0 becomes
// 0xFFFF8000.
uint32_t ToArgb(const Engine::Color& color) {
    // Clamping comes first, because converting a negative or too large float to an unsigned
    // integer is undefined.
    const auto byte = [](float part) { return uint32_t(std::nearbyint(std::clamp(part, 0.f, 1.f) * 255)); };
    return byte(color.a) << 24 | byte(color.r) << 16 | byte(color.g) << 8 | byte(color.b);
}

// Throws std::invalid_argument for the first missing field. The id is checked first, since the
// other messages name the channel by it.
void CheckChannel(const NotificationChannel& channel) {
    const std::string problem = "Cannot register notification channel";
    if (channel.Id.empty()) throw std::invalid_argument(problem + ", the channel ID is not specified.");
    const std::string ofThis = problem + ": " + channel.Id + " , the channel ";
    if (channel.Name.empty()) throw std::invalid_argument(ofThis + "Name is not set.");
    if (channel.Description.empty()) throw std::invalid_argument(ofThis + "Description is not set.");
}

/// Data that is stored with a notification and returned when it is shown or tapped.
struct IntentData {
    std::optional<std::string> campaignId, source, customId;
    void Describe(Engine::Fields& f) { f("campaign_id", campaignId)("source", source)("custom_id", customId); }
};

std::optional<std::string> UnlessEmpty(const std::string& text) {
    return text.empty() ? std::nullopt : std::optional(text);
}

}  // namespace

// Builds the form that the device takes. Values without a field of their own there, such as the
// campaign, travel as JSON text in IntentData, from which ToNotificationData reads them back.
AndroidNotification ToAndroidNotification(const Notification& notification) {
    AndroidNotification android;
    android.Channel = notification.ChannelId;
    android.Title = notification.Title;
    android.Text = notification.Description;
    android.SmallIcon = notification.AppIconId;
    android.LargeIcon = notification.AdditionalIconId;
    android.FireTime = notification.FireTime.ToUnixMilliseconds();
    android.Color = ToArgb(notification.Color);
    android.Style = notification.Style;
    // Keeps style and picture consistent. An image turns the style None into BigPictureStyle but
    // leaves any other style alone, and BigPictureStyle without an image falls back to None.
    if (!Engine::Trim(notification.ImageURL).empty()) {
        android.BigPicture = {notification.ImageURL, notification.Description};
        if (android.Style == NotificationStyle::None) android.Style = NotificationStyle::BigPictureStyle;
    } else if (android.Style == NotificationStyle::BigPictureStyle) {
        android.Style = NotificationStyle::None;
    }
    Engine::Json data{{"campaign_id", Engine::ToJson(UnlessEmpty(notification.CampaignId))}, {"source", "Local"}};
    // An empty custom id is left out, and ToNotificationData turns the missing value back into an
    // empty text.
    if (!notification.CustomId.empty()) data["custom_id"] = notification.CustomId;
    android.IntentData = Engine::JsonText(data);
    return android;
}

// The way back from the device's form. Throws a JsonError if the intent data names an unknown
// source. Within a listener that error is logged, but from TryToGetLastInteractedNotification it
// reaches the caller.
NotificationData ToNotificationData(const AndroidNotification& notification) {
    NotificationData data;
    data.Id = std::to_string(notification.Id);
    data.ChannelId = notification.Channel;
    data.Title = notification.Title;
    data.Description = notification.Text;
    data.FireDate = Engine::DateTime::FromUnixMilliseconds(notification.FireTime);
    // Zero or less means that no delivery time is known, so DeliveryDate keeps its default.
    if (notification.DeliveryTime > 0) {
        data.DeliveryDate = Engine::DateTime::FromUnixMilliseconds(notification.DeliveryTime);
    }
    if (notification.IntentData.empty()) return data;
    const auto intent = Engine::FromJson<IntentData>(notification.IntentData);
    data.CampaignId = intent.campaignId.value_or("");
    data.CustomId = intent.customId.value_or("");
    // Without a source, or without any intent data above, Source keeps its default.
    if (!intent.source) return data;
    const auto source = Engine::EnumFromName<NotificationSource>(*intent.source);
    if (!source) throw Engine::JsonError("no source of notifications: " + *intent.source);
    data.Source = *source;
    return data;
}

// Throws std::invalid_argument if a channel lacks its id, name or description.
AndroidNativeBridge::AndroidNativeBridge(const std::vector<NotificationChannel>& channels,
                                         const PlatformDeviceInfo& deviceInfo, const NotificationAnalytics& analytics)
    : deviceInfo(deviceInfo) {
    Listen(NotificationManagerClass, "getNotificationManagerImpl", {},
           [](Heard& heard, const std::string& method, const Engine::Json& argument) {
               if (method != "onSentNotification") return;
               const auto notification = Engine::FromJson<AndroidNotification>(argument);
               // The id -1 marks a notification without content, which is dropped here as in
               // TryToGetLastInteractedNotification.
               if (notification.Id != -1) heard.received.Raise(ToNotificationData(notification));
           });
    Listen(DeviceTokenRetrieverClass, "setTokenRetrievedCallback", {},
           [](Heard& heard, const std::string& method, const Engine::Json& argument) {
               if (method == "onTokenRetrieved") heard.token.Raise(Engine::FromJson<std::string>(argument));
           });
    Engine::Log(Engine::LogLevel::Info, "[Notification] Android notification bridge initialized.");
    SynchronizeChannels(channels, analytics);
    Engine::Log(Engine::LogLevel::Info, "[Notification] Android channels registered.");
}

// Calls a method of the device and passes a callback along, whose reports go to take. The callback
// holds heard only weakly and doesn't capture this, so it may be called after the bridge is gone.
template <class Take>
void AndroidNativeBridge::Listen(const char* className, const char* method, const std::vector<Engine::Json>& arguments,
                                 Take take) const {
    Engine::Device::Current().Call(className, method, arguments,
                                   [weak = std::weak_ptr(heard), threading = threading, take](
                                       std::string_view reported, const std::vector<Engine::Json>& values) {
                                       // Only the first value is passed on, or a null JSON value
                                       // if there is none.
                                       const Engine::Json argument = values.empty() ? Engine::Json() : values[0];
                                       // The name is copied into a string, because the view may be
                                       // invalid by the time the dispatched work runs.
                                       threading.Dispatch([weak, take, reported = std::string(reported), argument] {
                                           // The lock is taken when the work runs, not when the
                                           // report arrives, and keeps heard alive until take
                                           // returns.
                                           const auto alive = weak.lock();
                                           if (!alive) return;
                                           try {
                                               take(*alive, reported, argument);
                                           } catch (...) {
                                               Engine::LogCurrentException("while taking a notification of the device");
                                           }
                                       });
                                       return Engine::Json();
                                   });
}

// Makes the device's channels match the list: outdated ones are deleted, then all of the list are
// registered, including unchanged ones.
void AndroidNativeBridge::SynchronizeChannels(const std::vector<NotificationChannel>& channels,
                                              const NotificationAnalytics& analytics) const {
    // All channels are checked before the first change, so a bad one throws while the device's
    // channels are still untouched.
    for (const NotificationChannel& channel : channels) CheckChannel(channel);
    Engine::Device& device = Engine::Device::Current();
    const auto known = [&device] {
        return device.Get<std::vector<NotificationChannel>>(NotificationManagerClass, "getNotificationChannels");
    };
    for (const NotificationChannel& old : known()) {
        // Android doesn't update the settings of an existing channel, so a changed channel must be deleted first.
        if (std::ranges::find(channels, old) == channels.end()) CallManager("deleteNotificationChannel", {old.Id});
    }
    for (const NotificationChannel& channel : channels) {
        CallManager("registerNotificationChannel", {Engine::ToJson(channel)});
    }
    // Asks the device again, so the analytics get the channels as they are after the changes.
    analytics.ChannelStatus(known());
}

// Permission

Notifications::AuthorizationStatus AndroidNativeBridge::AuthorizationStatus() const {
    const auto& android = deviceInfo.System().Android;
    // Level 32 counts as authorized without a question to the device, and so does a system without
    // Android details. From level 33 on, the device decides.
    if (!android || android->APILevel < FirstLevelWithPermission) return Notifications::AuthorizationStatus::Authorized;
    const bool isGranted =
        Engine::Device::Current().Get<bool>(PermissionClass, "HasUserAuthorizedPermission", {PostNotifications});
    // There are only two outcomes here, so a permission that isn't granted reads as Denied even if
    // the player was never asked.
    return isGranted ? Notifications::AuthorizationStatus::Authorized : Notifications::AuthorizationStatus::Denied;
}

// Returns at once; the player's decision arrives later through heard.authorized.
void AndroidNativeBridge::RequestAuthorization() const {
    using enum Notifications::AuthorizationStatus;
    // If permission already exists, no event is raised, so callers shouldn't wait for one without
    // checking the status.
    if (AuthorizationStatus() == Authorized) return;
    Listen(PermissionClass, "RequestUserPermission", {PostNotifications},
           [](Heard& heard, const std::string& method, const Engine::Json&) {
               if (method == "PermissionGranted") heard.authorized.Raise(Authorized, false);
               if (method == "PermissionDenied") heard.authorized.Raise(Denied, false);
               // The second argument is true only in this case, where the player doesn't want to
               // be asked again.
               if (method == "PermissionDeniedAndDontAskAgain") heard.authorized.Raise(Denied, true);
           });
}

// Returns no token. Tokens arrive through the listener from the constructor, which raises
// heard.token.
void AndroidNativeBridge::RefreshToken() const {
    Engine::Device::Current().Call(DeviceTokenRetrieverClass, "updateDeviceToken");
}

// Notifications

std::string AndroidNativeBridge::ScheduleLocalNotification(const Notification& notification) const {
    if (notification.FireTime < Engine::DateTime::UnixEpoch()) {
        Engine::Log(Engine::LogLevel::Error, "Failed to schedule notification, it did not contain a valid FireTime");
    }
    // The returned id is the key to the notification: as text, it is what the cancel, status and
    // delivery time methods expect.
    const Engine::Json id = CallManager("scheduleNotification", {Engine::ToJson(ToAndroidNotification(notification))});
    if (!id.is_number_integer()) throw std::runtime_error("The device takes no notifications");
    return std::to_string(id.get<int>());
}

// An id that isn't a number gives an error without a call to the device. Success means only that
// the call was made, since the device's answer isn't examined.
Result<> AndroidNativeBridge::CancelScheduledNotification(const std::string& id) const {
    const auto number = NumberOf(id);
    if (!number) {
        return Result<>::Error(std::make_exception_ptr(std::invalid_argument("The id parameter is invalid.")));
    }
    CallManager("cancelPendingNotification", {*number});
    return Result<>::Success();
}

void AndroidNativeBridge::CancelAllScheduledNotifications() const {
    CallManager("cancelAllPendingNotificationIntents");
}

// Unknown stands for an unreadable id, Unavailable for a device that gives no number.
NotificationStatus AndroidNativeBridge::CheckNotificationStatus(const std::string& id) const {
    const auto number = NumberOf(id);
    if (!number) return NotificationStatus::Unknown;
    const Engine::Json status = CallManager("checkNotificationStatus", {*number});
    // The number is cast directly, so the values of NotificationStatus must match those of the
    // Java class.
    return status.is_number_integer() ? NotificationStatus(status.get<int>()) : NotificationStatus::Unavailable;
}

std::optional<Engine::DateTime> AndroidNativeBridge::PopNotificationDeliveryTime(const std::string& id) const {
    const auto number = NumberOf(id);
    const Engine::Json time = number ? CallManager("popNotificationDeliveryTime", {*number}) : Engine::Json();
    // An unreadable id, an answer that isn't an integer and -1 all mean that there is no delivery
    // time.
    if (!time.is_number_integer() || time == -1) return std::nullopt;
    // Milliseconds since 1970 need 64 bits: a time such as 1700000000000 doesn't fit into an int.
    return Engine::DateTime::FromUnixMilliseconds(time.get<int64_t>());
}

void AndroidNativeBridge::ClearNotificationsFromStatusBar() const {
    CallManager("cancelAllNotifications");
}

// Null if the device has no such notification, which it reports either as a null value or with the
// id -1.
std::optional<NotificationData> AndroidNativeBridge::TryToGetLastInteractedNotification() const {
    const Engine::Json notification = CallManager("getNotificationFromIntent");
    if (notification.is_null()) return std::nullopt;
    const auto read = Engine::FromJson<AndroidNotification>(notification);
    return read.Id == -1 ? std::nullopt : std::optional(ToNotificationData(read));
}

void AndroidNativeBridge::OpenNotificationSettings() const {
    CallManager("showNotificationSettings");
}

}  // namespace Harrowen::Platform::Notifications
