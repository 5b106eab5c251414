#pragma once

#include "platform/api/notifications/Notification.h"

namespace Harrowen::Platform::Notifications {

/// Name of the device class that manages notifications; see Engine::Device. Its methods use the structures below.
constexpr const char* NotificationManagerClass = "HarrowenNotificationManager";
/// Name of the device class that returns this installation's token for push notifications.
constexpr const char* DeviceTokenRetrieverClass = "HarrowenDeviceTokenRetriever";

struct AndroidBigPictureStyle {
    std::string Picture, SummaryText;
    void Describe(Engine::Fields& f) { f("Picture", Picture)("SummaryText", SummaryText); }
};

/// A notification in the device's format.
struct AndroidNotification {
    int Id = -1;
    std::string Channel, Title, Text, SmallIcon, LargeIcon;
    /// Unix time in milliseconds. DeliveryTime is -1 until the notification has been shown.
    int64_t FireTime = 0, DeliveryTime = -1;
    NotificationStyle Style = NotificationStyle::None;
    /// Number on the badge of the app's icon.
    int Number = 1;
    bool ShouldAutoCancel = true;
    /// Format 0xAARRGGBB. 0 for the default colour.
    uint32_t Color = 0;
    std::optional<AndroidBigPictureStyle> BigPicture;
    /// JSON text that is returned when the notification is shown or tapped.
    std::string IntentData;

    void Describe(Engine::Fields& f) {
        f("Id", Id)("Channel", Channel)("Title", Title)("Text", Text)("SmallIcon", SmallIcon)("LargeIcon", LargeIcon);
        f("FireTime", FireTime)("DeliveryTime", DeliveryTime)("Style", Style)("Number", Number);
        f("ShouldAutoCancel", ShouldAutoCancel)("Color", Color)("BigPicture", BigPicture)("IntentData", IntentData);
    }
};

}  // namespace Harrowen::Platform::Notifications
