#pragma once

#include "platform/api/notifications/Notification.h"

namespace Harrowen::Platform::Notifications {

/// The device's class for notifications. Its methods take and give the records below.
constexpr const char* NotificationManagerClass = "HarrowenNotificationManager";
/// The one for the token under which servers reach this installation.
constexpr const char* DeviceTokenRetrieverClass = "HarrowenDeviceTokenRetriever";

struct AndroidBigPictureStyle {
    std::string Picture, SummaryText;
    void Describe(Engine::Fields& f) { f("Picture", Picture)("SummaryText", SummaryText); }
};

/// A notification as the device knows it.
struct AndroidNotification {
    int Id = -1;
    std::string Channel, Title, Text, SmallIcon, LargeIcon;
    /// Unix milliseconds; delivery only when it was shown.
    int64_t FireTime = 0, DeliveryTime = -1;
    NotificationStyle Style = NotificationStyle::None;
    /// For the badge of the app's icon.
    int Number = 1;
    bool ShouldAutoCancel = true;
    /// 0xAARRGGBB; 0 for none.
    uint32_t Color = 0;
    std::optional<AndroidBigPictureStyle> BigPicture;
    /// JSON that comes back with it.
    std::string IntentData;

    void Describe(Engine::Fields& f) {
        f("Id", Id)("Channel", Channel)("Title", Title)("Text", Text)("SmallIcon", SmallIcon)("LargeIcon", LargeIcon);
        f("FireTime", FireTime)("DeliveryTime", DeliveryTime)("Style", Style)("Number", Number);
        f("ShouldAutoCancel", ShouldAutoCancel)("Color", Color)("BigPicture", BigPicture)("IntentData", IntentData);
    }
};

}  // namespace Harrowen::Platform::Notifications
