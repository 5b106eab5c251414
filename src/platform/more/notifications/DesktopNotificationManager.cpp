/*
 * Carries out the device's notification calls on a computer, by translating method names and JSON
 * arguments into calls of Engine::DesktopNotifications. Each scheduled notification carries its
 * whole AndroidNotification record as JSON, from which the record is rebuilt when the desktop
 * reports it as shown or clicked. Shown notifications go to the listener, which is unset until
 * getNotificationManagerImpl is called; a click is only stored until getNotificationFromIntent
 * asks for it.
 */
#include "platform/more/notifications/DesktopNotificationManager.h"

#include "engine/device/DesktopNotifications.h"
#include "engine/device/Device.h"
#include "platform/api/notifications/NotificationCenterOptions.h"
#include "platform/api/notifications/NotificationData.h"
#include "platform/more/notifications/AndroidNotification.h"

namespace Harrowen::Platform::Notifications {
namespace {

using Engine::DesktopNotification;
using Engine::Json;
using Arguments = std::vector<Json>;

constexpr const char* Sender = "platform";

// The JSON was written before the desktop had given out an id, so the id is filled in here.
// DeliveryTime keeps its stored value if the notification has no time of showing.
Json RecordOf(const DesktopNotification& shown) {
    auto record = Engine::FromJson<AndroidNotification>(shown.data);
    record.Id = shown.id;
    if (shown.shownAt) record.DeliveryTime = shown.shownAt->ToUnixMilliseconds();
    return Engine::ToJson(record);
}

class DesktopNotificationManager {
public:
    explicit DesktopNotificationManager(Engine::World& world) : desktop(Engine::DesktopNotifications::Of(world)) {
        subscriptions += desktop.Shown.Subscribe([this](const DesktopNotification& shown) {
            // The sender is compared first because RecordOf expects an AndroidNotification in the
            // data, which other senders need not put there.
            if (shown.sender == Sender && listener) listener("onSentNotification", {RecordOf(shown)});
        });
        subscriptions += desktop.Clicked.Subscribe([this](const DesktopNotification& clicked) {
            if (clicked.sender == Sender) lastClicked = RecordOf(clicked);
        });
    }

    Json Call(std::string_view method, const Arguments& arguments, const Engine::DeviceListener& newListener) {
        // A later caller replaces the listener, so events go to the newest one only. Methods
        // without a result, and unknown ones, run through to the empty Json at the end.
        if (method == "getNotificationManagerImpl") listener = newListener;
        if (method == "scheduleNotification") return Schedule(Engine::FromJson<AndroidNotification>(arguments.at(0)));
        if (method == "cancelPendingNotification") desktop.Cancel(arguments.at(0).get<int>());
        if (method == "cancelAllPendingNotificationIntents") desktop.CancelAll(Sender);
        if (method == "cancelAllNotifications") desktop.Close(Sender);
        if (method == "checkNotificationStatus") return int(StatusOf(arguments.at(0).get<int>()));
        if (method == "popNotificationDeliveryTime") return PopDeliveryTime(arguments.at(0).get<int>());
        // Reading doesn't clear the click, so repeated calls return the same notification.
        if (method == "getNotificationFromIntent") return lastClicked;
        if (method == "getNotificationChannels") return Engine::ToJson(channels);
        if (method == "registerNotificationChannel") {
            const auto channel = Engine::FromJson<NotificationChannel>(arguments.at(0));
            // Registering an id again replaces the old channel instead of adding a second one.
            Forget(channel.Id);
            channels.push_back(channel);
        }
        if (method == "deleteNotificationChannel") Forget(arguments.at(0).get<std::string>());
        return {};
    }

private:
    int Schedule(const AndroidNotification& record) {
        // The picture needs both the style and the BigPicture data; with only one of them the
        // notification is shown without it.
        const bool hasPicture = record.Style == NotificationStyle::BigPictureStyle && record.BigPicture;
        const int id = desktop.Schedule({.sender = Sender,
                                         .title = record.Title,
                                         .text = record.Text,
                                         .picture = hasPicture ? record.BigPicture->Picture : std::string(),
                                         .fireTime = Engine::DateTime::FromUnixMilliseconds(record.FireTime),
                                         .data = Engine::ToJson(record)});
        // A notification for a disabled channel is cancelled at once, but the caller still gets
        // its id. A channel that isn't registered blocks nothing.
        const auto channel = std::ranges::find(channels, record.Channel, &NotificationChannel::Id);
        if (channel != channels.end() && !channel->Enabled()) desktop.Cancel(id);
        return id;
    }
    NotificationStatus StatusOf(int id) const {
        const DesktopNotification* known = desktop.Find(id);
        if (!known) return NotificationStatus::Unknown;
        return known->shownAt ? NotificationStatus::Delivered : NotificationStatus::Scheduled;
    }
    // Returns -1 for an unknown id or one that wasn't shown, the same value as an unset
    // DeliveryTime. The time is read before Forget, after which `known` must not be used.
    int64_t PopDeliveryTime(int id) {
        const DesktopNotification* known = desktop.Find(id);
        if (!known || !known->shownAt) return -1;
        const int64_t time = known->shownAt->ToUnixMilliseconds();
        desktop.Forget(id);
        return time;
    }
    void Forget(const std::string& channel) {
        std::erase_if(channels, [&](const NotificationChannel& one) { return one.Id == channel; });
    }

    Engine::DesktopNotifications& desktop;
    Engine::DeviceListener listener;
    /// Desktops have no channels, so they are stored here until the program ends.
    std::vector<NotificationChannel> channels;
    Json lastClicked;
    Engine::Subscriptions subscriptions;
};

const Engine::WorldLocal<DesktopNotificationManager> manager;

}  // namespace

void AddDesktopNotificationManager() {
    Engine::Device& device = Engine::Device::Current();
    // A class that the device already has takes precedence, which also makes repeated calls
    // harmless.
    if (device.HasClass(NotificationManagerClass)) return;
    device.SetClass(NotificationManagerClass, [&desktop = *manager](std::string_view method, const Arguments& arguments,
                                                                    const Engine::DeviceListener& listener) {
        return desktop.Call(method, arguments, listener);
    });
}

}  // namespace Harrowen::Platform::Notifications
