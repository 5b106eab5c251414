#pragma once

#include <optional>
#include <string>

#include "engine/base/Time.h"

namespace Harrowen::Platform::Notifications {

/// Whether the player lets the game send him notifications.
enum class AuthorizationStatus { NotDetermined, Denied, Authorized };

enum class NotificationStatus { Unavailable = -1, Unknown, Scheduled, Delivered };

/// Remote ones were sent by a server.
enum class NotificationSource { Unknown, Local, Remote };

/// A notification that the player has seen.
struct NotificationData {
    std::string Id, ChannelId, Title, Description;
    Engine::DateTime FireDate;
    std::optional<Engine::DateTime> DeliveryDate;
    std::string CampaignId, CustomId;
    NotificationSource Source = NotificationSource::Unknown;
};

}  // namespace Harrowen::Platform::Notifications
