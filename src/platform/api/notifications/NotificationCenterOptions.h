#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Describe.h"

namespace Harrowen::Platform::Notifications {

enum class NotificationImportance { None = 0, Low = 2, Default = 3, High = 4 };
enum class LockScreenVisibility { Secret = -1, Private, Public };

/// A category of notifications that the player can mute separately.
struct NotificationChannel {
    std::string Id, Name, Description;
    std::string Group;
    Notifications::NotificationImportance NotificationImportance = Notifications::NotificationImportance::Default;
    bool CanBypassDnd = false;
    bool CanShowBadge = true;
    bool EnableLights = false;
    bool EnableVibration = true;
    /// Durations in milliseconds, alternating between pause and vibration, beginning with a pause. Empty for the
    /// device's default.
    std::vector<int64_t> VibrationPattern;
    Notifications::LockScreenVisibility LockScreenVisibility = Notifications::LockScreenVisibility::Public;

    bool Enabled() const { return NotificationImportance != Notifications::NotificationImportance::None; }
    friend bool operator==(const NotificationChannel&, const NotificationChannel&) = default;
    void Describe(Engine::Fields& f) {
        f("id", Id)("name", Name)("description", Description)("group", Group)("importance", NotificationImportance);
        f("canBypassDnd", CanBypassDnd)("canShowBadge", CanShowBadge)("enableLights", EnableLights);
        f("enableVibration", EnableVibration)("vibrationPattern", VibrationPattern);
        f("lockscreenVisibility", LockScreenVisibility);
    }
};

/// Selects the analytics events that the notification centre sends.
struct NotificationCenterAnalyticsOptions {
    bool PermissionStatus = true, ChannelsStatus = true;
    bool NotificationScheduled = true, NotificationCanceled = true;
    bool NotificationOpened = true, NotificationDelivered = true;
};

struct NotificationCenterOptions {
    std::vector<NotificationChannel> ChannelData;
    bool UsePushNotifications = false;
    bool SendNotificationAnalytics = true;
    NotificationCenterAnalyticsOptions AnalyticsOptions;

    /// Creates options with these channels. If isSent is false, the notification centre sends no analytics events.
    static NotificationCenterOptions WithAnalytics(bool isSent, std::vector<NotificationChannel> channels) {
        return {std::move(channels), false, isSent, {true, isSent, isSent, isSent, isSent, isSent}};
    }
};

}  // namespace Harrowen::Platform::Notifications
