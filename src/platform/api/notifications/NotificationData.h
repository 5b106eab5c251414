#pragma once

#include <optional>
#include <string>

#include "engine/base/Time.h"

namespace Harrowen::Platform::Notifications {

/// Whether the player allows the game to send notifications.
enum class AuthorizationStatus { NotDetermined, Denied, Authorized };

enum class NotificationStatus { Unavailable = -1, Unknown, Scheduled, Delivered };

/// Local notifications were scheduled by the game, remote ones sent by a server.
enum class NotificationSource { Unknown, Local, Remote };

/// A notification that the device has shown to the player.
struct NotificationData {
    std::string Id, ChannelId, Title, Description;
    Engine::DateTime FireDate;
    std::optional<Engine::DateTime> DeliveryDate;
    std::string CampaignId, CustomId;
    NotificationSource Source = NotificationSource::Unknown;
};

}  // namespace Harrowen::Platform::Notifications
