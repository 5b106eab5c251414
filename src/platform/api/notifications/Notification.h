#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/Json.h"
#include "platform/api/Result.h"

namespace Harrowen::Platform::Notifications {

enum class NotificationStyle { None, BigPictureStyle, BigTextStyle };

/// What happens when the picture can't be loaded.
enum class NotificationImageFallback { DoNotShow, ShowWithoutImage };

/// Something that the device tells the player while the game isn't running.
struct Notification {
    std::string Title, Description;
    /// Of the app icon.
    Engine::Color Color{0, 0, 0, 0};
    std::string ChannelId;
    Engine::DateTime FireTime;
    std::string CampaignId;
    std::string AppIconId, AdditionalIconId;
    NotificationStyle Style = NotificationStyle::None;
    std::string ImageURL;
    NotificationImageFallback NotificationImageFallbackStrategy = NotificationImageFallback::DoNotShow;
    /// The game's own.
    std::string CustomId;
};

/// What is remembered of a notification until it fires.
struct ScheduledNotification {
    Engine::DateTime fireDate;
    std::string channelId, campaignId, customId;

    ScheduledNotification() = default;
    explicit ScheduledNotification(const Notification& notification)
        : fireDate(notification.FireTime),
          channelId(notification.ChannelId),
          campaignId(notification.CampaignId),
          customId(notification.CustomId) {}
    void Describe(Engine::Fields& fields) {
        fields("fireDate", fireDate)("channelId", channelId)("campaignId", campaignId)("customId", customId);
    }
};

/// Puts a notification together and refuses what no device would show.
class NotificationBuilder {
public:
    static NotificationBuilder Create(std::string title, std::string description);

    NotificationBuilder& WithDateTimeTrigger(Engine::DateTime time);
    NotificationBuilder& WithCustomChannel(std::string channelId);
    NotificationBuilder& WithCampaign(std::string campaignId);
    NotificationBuilder& WithAppIcon(std::string iconId, Engine::Color color = {0, 0, 0, 0});
    NotificationBuilder& WithAdditionalIcon(std::string iconId);
    NotificationBuilder& WithStyle(NotificationStyle style);
    NotificationBuilder& WithImageURL(std::string url, NotificationImageFallback fallback);
    NotificationBuilder& WithCustomId(std::string id);

    /// Fails with std::invalid_argument for texts that don't fit, with std::logic_error without a time.
    Result<Notification> Build() const;

private:
    Notification notification;
    bool hasTrigger = false;
};

}  // namespace Harrowen::Platform::Notifications
